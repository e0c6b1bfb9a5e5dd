#pragma once

// How many blocks of memory this thread has asked for so far, in all loaded libraries.
long AllocationCount();
