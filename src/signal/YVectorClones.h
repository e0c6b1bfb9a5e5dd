#pragma once

// Stands before a function whose loops are worth compiling twice, for AVX2 and for any processor; the right one is
// picked when the library loads. Both give the same results. Loops become vector code when they run over contiguous
// floats, call only inline functions and choose with ?: between values that are already computed, in a folder that
// CMakeLists.txt marks as AUDIO. "g++ -fopt-info-vec" tells which ones do.
#ifdef __SANITIZE_THREAD__  // can't start a program whose functions are picked at load time
#define QUELLFORM_VECTOR_CLONES
#else
#define QUELLFORM_VECTOR_CLONES __attribute__((target_clones("avx2", "default")))
#endif
