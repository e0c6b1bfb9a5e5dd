#pragma once

// Keeps this library loaded until the process ends, for code that may still run when the host has unloaded it.
void YKeepLibraryLoaded();
