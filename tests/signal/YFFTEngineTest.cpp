/*
 * Checks the layout, the scale and the way back of a Fourier transform of real samples. Samples
 * are written into the engine's own buffer after SetSize; Forward turns them into the spectrum and
 * Inverse brings them back to the buffer. A spectrum has as many floats as the frame: bin 0, then
 * the bin at half the size, then pairs of real and imaginary parts.
 */
#include "signal/YFFTEngine.h"

#include <gmock/gmock.h>

#include <complex>

#include "signal/Signals.h"

TEST(FFTEngine, PutsEachFrequencyIntoItsPlace) {
    constexpr int size = 64;
    // A cosine of amplitude 1 shares its strength between a positive and a negative frequency, so
    // it shows size / 2 = 32. Bin 0 and bin 32 have no such partner and show 64. Bin 5 has its
    // real part at place 10 and its imaginary part at 11.
    struct {
        int bin;
        int place;
        float value;
    } cases[] = {{0, 0, size}, {size / 2, 1, size}, {1, 2, size / 2}, {5, 10, size / 2}, {31, 62, size / 2}};
    YFFTEngine engine;
    engine.SetSize(size);
    for (const auto& [bin, place, value] : cases) {
        std::ranges::copy(MakeCosine(size, bin, size), engine.GetSamples().begin());
        engine.Forward();
        for (int i = 0; i < size; i++)
            EXPECT_NEAR(engine.GetSpectrum()[i], i == place ? value : 0, 1e-4) << "bin " << bin << ", place " << i;
    }
}

TEST(FFTEngine, FindsStrengthAndPhaseOfEachFrequency) {
    YFFTEngine engine;
    for (int size : {4, 8, 16, 256}) {
        engine.SetSize(size);
        const std::vector<float> noise = MakeNoise(size);
        std::ranges::copy(noise, engine.GetSamples().begin());
        engine.Forward();
        const std::span<const float> spectrum = engine.GetSpectrum();
        for (int bin = 0; bin <= size / 2; bin++) {
            std::complex<double> expected;
            // The plain sum of the definition, with a negative exponent, which also fixes the sign
            // of the imaginary parts.
            for (int i = 0; i < size; i++)
                expected += std::polar<double>(1, -2 * std::numbers::pi * bin * i / size) * double{noise[i]};
            const bool isReal = bin == 0 || bin == size / 2;
            // The two real bins sit at places 0 and 1, where the index 2 * bin would miss the
            // upper one.
            const std::complex<double> found =
                isReal ? spectrum[bin > 0] : std::complex<double>(spectrum[2 * bin], spectrum[2 * bin + 1]);
            EXPECT_LT(std::abs(found - expected), 1e-5) << "bin " << bin << " of " << size;
        }
    }
}

TEST(FFTEngine, MagnitudesDoNotDependOnThePhase) {
    constexpr int size = 64;
    YFFTEngine engine;
    engine.SetSize(size);
    // The delays turn the phase by up to 0.7 of a period, moving strength between the real and the
    // imaginary part.
    for (int delay = 0; delay < 16; delay++) {
        for (int i = 0; i < size; i++)
            engine.GetSamples()[i] = std::cos(2 * std::numbers::pi * 3 * (i - delay) / size);
        engine.Forward();
        std::vector<float> magnitudes(size / 2);
        YGetMagnitudes(magnitudes, engine.GetSpectrum());
        for (int bin = 0; bin < size / 2; bin++)
            EXPECT_NEAR(magnitudes[bin], bin == 3 ? size / 2 : 0, 1e-4) << "bin " << bin << ", delay " << delay;
    }
}

TEST(FFTEngine, ComesBackFromTheSpectrum) {
    YFFTEngine engine;
    // The sizes go up and down, so nothing left from an earlier size may disturb the next.
    for (int size : {4, 2048, 64, 32768, 8192}) {
        engine.SetSize(size);
        const std::vector<float> noise = MakeNoise(size);
        std::ranges::copy(noise, engine.GetSamples().begin());
        engine.Forward();
        engine.Inverse();
        // Neither direction scales, so a round trip multiplies the samples by the size.
        for (int i = 0; i < size; i++)
            ASSERT_NEAR(engine.GetSamples()[i] / size, noise[i], 1e-6) << i << " of " << size;
    }
}

TEST(FFTEngine, SilenceStaysAboveZero) {
    YFFTEngine engine;
    engine.SetSize(16);
    // No samples were written: after SetSize the buffer has to hold silence already.
    engine.Forward();
    EXPECT_THAT(engine.GetSpectrum(), testing::Each(1e-15f));
}
