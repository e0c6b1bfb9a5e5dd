/*
 * Paints small alpha masks for signal shapes and harmonics, pixel by pixel, and builds their runs
 * once the last pixel is written.
 */
#include "modulators/editor/YSignalPictures.h"

#include <cmath>

#include "graphics/YStroke.h"

// The cycle must not be empty, as each column reads a sample from it.
std::shared_ptr<const YAlphaMask> YDrawSignalShape(std::span<const float> cycle, YSize size) {
    constexpr uint8_t kFilled = 255 / 3;
    constexpr double kThickness = 1.0 / 25;  // of the picture's height
    const int middle = size.height / 2;
    std::vector<YPointF> curve;
    // Of 256 samples on 54 columns, column 27 takes number 128. A value of 1 lands on row 0.
    for (int x = 0; x < size.width; x++)
        curve.push_back({static_cast<double>(x), middle * (1.0 - cycle[cycle.size() * x / size.width])});
    auto mask = std::make_shared<YAlphaMask>(
        YStrokePolyline(curve, size.height * kThickness, YRect::OfSize(size.width, size.height)));
    for (int x = 0; x < size.width; x++) {
        // With an even height, -1 lands one row below the picture: 24 of 24 becomes 23.
        const int row = std::clamp(static_cast<int>(std::lround(curve[x].y)), 0, size.height - 1);
        // The maximum keeps the stroke where it is stronger than the filling.
        for (int y = std::min(row, middle); y <= std::max(row, middle); y++)
            mask->GetRow(y)[x] = std::max(mask->GetPixel(x, y), kFilled);
    }
    mask->BuildRuns();
    return mask;
}

std::shared_ptr<const YAlphaMask> YDrawHarmonics(YSize size) {
    constexpr double kLevels[] = {1, 0.55, 0.75, 0.4, 0.25, 0.35, 0.15};
    constexpr int kBars = std::size(kLevels);
    auto mask = std::make_shared<YAlphaMask>();
    mask->Create(size.width, size.height);
    // Each bar leaves its last column clear: at width 70 the first fills columns 0 to 8.
    for (int bar = 0; bar < kBars; bar++)
        for (int y = static_cast<int>(size.height * (1 - kLevels[bar])); y < size.height; y++)
            for (int x = bar * size.width / kBars; x < (bar + 1) * size.width / kBars - 1; x++)
                mask->GetRow(y)[x] = 255;
    mask->BuildRuns();
    return mask;
}
