/*
 * Fills the area between a curve and a base row, in one colour or in a gradient. The curve is
 * first cut to the columns near the clip rectangle, then the parts above and below the base are
 * each split into rectangles. These don't overlap, so a translucent colour is blended only once at
 * each pixel.
 */
#include "graphs/editor/YFillCurve.h"

#include <cmath>
#include <vector>

namespace {

// The columns that can be seen, with rows that stay near the clip rectangle. What is no number lies below everything.
class VisibleCurve {
public:
    VisibleCurve(const YDrawer& drawer, std::span<const float> rows, int left)
        : clip_(drawer.GetClipRect()), left_(left) {
        // Keeps one column beyond the clip on each side. With left at 10 and the clip from 50, the
        // first column kept is 39, at pixel 49. The wide integers keep the differences from
        // overflowing.
        const int64_t first = std::max<int64_t>(0, int64_t{clip_.left} - 1 - left);
        const int64_t end = std::min<int64_t>(rows.size(), int64_t{clip_.right} + 2 - left);
        // Leaves rows_ empty, so Count is 0 and nothing is filled.
        if (first >= end || clip_.IsEmpty())
            return;
        rows_ = rows.subspan(first, end - first);
        left_ += static_cast<int>(first);
    }

    int Count() const { return static_cast<int>(rows_.size()); }
    int GetPixel(int column) const { return left_ + column; }
    float At(int column) const {
        constexpr float kMargin = 100;
        const float top = clip_.top - kMargin, bottom = clip_.bottom + kMargin;
        // A comparison with NaN is false and so ends at the bottom; std::clamp would let it
        // through to the cast to int. The limits also keep huge values within the range of int.
        return rows_[column] < bottom ? std::max(rows_[column], top) : bottom;
    }

private:
    YRect clip_;
    std::span<const float> rows_;
    int left_;
};

// Covers the area below a line of heights with rectangles: each begins where the line rises and ends where it falls
// below that height again. Calls fill(firstColumn, lastColumn, lowerHeight, upperHeight).
void CoverHeights(int count, auto heightAt, auto fill) {
    struct Step {
        int column;
        int height;
    };
    // Open rectangles, their heights strictly rising towards the back. Heights 2, 3, 1 give
    // fill(1, 1, 2, 3), fill(0, 1, 1, 2) and fill(0, 2, 0, 1).
    std::vector<Step> steps;
    // The extra round at count has height 0 and closes whatever is still open.
    for (int column = 0; column <= count; column++) {
        const int height = column < count ? std::max(0, heightAt(column)) : 0;
        int start = column;
        while (!steps.empty() && steps.back().height > height) {
            const Step step = steps.back();
            steps.pop_back();
            // The lower height also spans the columns of the closed step, so its rectangle begins
            // there.
            start = step.column;
            fill(step.column, column - 1, std::max(height, steps.empty() ? 0 : steps.back().height), step.height);
        }
        if (height > (steps.empty() ? 0 : steps.back().height))
            steps.push_back({start, height});
    }
}

}  // namespace

void YFillCurve(YDrawer& drawer, std::span<const float> rows, int left, int baseRow, YColor color) {
    YFillCurve(drawer, rows, left, {baseRow, color}, {baseRow, color});
}

void YFillCurve(YDrawer& drawer, std::span<const float> rows, int left, const YFillEnd& base, const YFillEnd& far) {
    const VisibleCurve curve(drawer, rows, left);
    const auto colorAt = [&](int row) {
        // Equal rows would divide by zero; fill takes the plain branch for them and never asks
        // here.
        const double part = std::clamp((row - base.row) / double(far.row - base.row), 0.0, 1.0);
        const auto mix = [part](uint8_t from, uint8_t to) {
            return static_cast<uint8_t>(
                std::lround(std::lerp(static_cast<double>(from), static_cast<double>(to), part)));
        };
        return YColor(mix(base.color.red, far.color.red), mix(base.color.green, far.color.green),
                      mix(base.color.blue, far.color.blue), mix(base.color.alpha, far.color.alpha));
    };
    const auto fill = [&](const YRect& rect) {
        if (base.color == far.color || base.row == far.row)
            drawer.FillRectangle(rect, base.color);
        else
            drawer.FillRectangleGradient(rect, colorAt(rect.top), colorAt(rect.bottom), YGradient::Vertical);
    };
    const auto rowAt = [&](int column) { return static_cast<int>(std::floor(curve.At(column) + 0.5f)); };
    // Counts both the base row and the curve's own: base 100 and row 97 give height 4, filled from
    // 97 to 100.
    const auto heightAt = [&](int column) { return base.row - rowAt(column) + 1; };
    CoverHeights(curve.Count(), heightAt, [&](int first, int last, int lower, int upper) {
        fill({curve.GetPixel(first), base.row - upper + 1, curve.GetPixel(last), base.row - lower});
    });
    // A curve on the base row gets depth 0, as the first pass has already filled that row.
    const auto depthAt = [&](int column) { return rowAt(column) > base.row ? rowAt(column) - base.row + 1 : 0; };
    CoverHeights(curve.Count(), depthAt, [&](int first, int last, int lower, int upper) {
        fill({curve.GetPixel(first), base.row + lower, curve.GetPixel(last), base.row + upper - 1});
    });
}
