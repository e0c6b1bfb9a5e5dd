#pragma once

#include <cstdint>

// The library's one source of random choices. Any thread may draw; two that draw at once may get the same number.
class YRandom {
public:
    static int Draw();                   // 0..65535
    static double Draw01();              // 0..1 in steps of 1/32767
    static uint64_t NewSeed();           // for an object that makes its own random numbers
    static void SetSeed(uint32_t seed);  // the same seed gives the same draws again
};
