#pragma once

// For code that may still run when the host has unloaded the library. It stays until the process ends.
void YKeepLibraryLoaded();
