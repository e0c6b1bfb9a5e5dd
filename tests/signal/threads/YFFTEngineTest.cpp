/*
 * Lets four threads set up engines of 4 to 32768 points at once and checks one transform of each
 * size.
 */
#include "signal/YFFTEngine.h"

#include <thread>

#include "signal/Signals.h"
#include "signal/YSignalWindow.h"

// Hosts load several projects at once.
TEST(FFTEngine, SeveralThreadsMayPlanAtTheSameTime) {
    // The threads are joined when the vector is destroyed, at the end of the test.
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; i++)
        threads.emplace_back([] {
            for (int size = 4; size <= 32768; size *= 2) {
                YFFTEngine engine;
                engine.SetSize(size);
                std::ranges::copy(YSignalWindow::GetHann(size, true).GetValues(), engine.GetSamples().begin());
                engine.Forward();
                // The first value is the sum of the samples, and a Hann window averages 0.5, so it
                // is size / 2.
                EXPECT_NEAR(engine.GetSpectrum()[0] / size, 0.5, 1e-4) << size;
            }
        });
}
