#include <gtest/gtest.h>

#include <cstdlib>
#include <new>
#include <random>

#include "effect/EffectFixture.h"

#ifndef __SANITIZE_ADDRESS__  // which brings allocation functions of its own

// Counts what this thread allocates, for the whole test program.
static thread_local int allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// Hosts automate parameters on the audio thread.
TEST(Effect, AllocatesNothingWhileItPlaysAndParametersMove) {
    EffectFixture host;
    host.Play(EffectFixture::Noise(), 512);
    constexpr int kBlock = 64;
    std::vector<float> input(kBlock);
    std::vector<float> output(kBlock);
    const float* inputs[] = {input.data(), input.data()};
    float* outputs[] = {output.data(), output.data()};
    std::minstd_rand random(1);
    std::uniform_real_distribution<double> positions;

    for (int block = 0; block < 2000; block++) {
        auto& parameters = host.effect.GetDescription().parameters;
        YParameterInfo& parameter = parameters[random() % parameters.size()];
        const double value = parameter.GetValueAt(positions(random));
        const int before = allocations;
        parameter.value = value;
        host.effect.UpdateProcessing();
        host.effect.Process(inputs, outputs, kBlock);
        ASSERT_EQ(allocations, before) << parameter.name.ToUtf8() << " at " << value << ", block " << block;
    }
}

#endif
