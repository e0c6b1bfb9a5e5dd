#pragma once

#include <array>
#include <span>

// Values of a curve at x, x + step, x + 2 * step … for each element of the destination. Coefficients begin with the
// one of the highest power.
void YEvalQuadraticRamp(const std::array<double, 3>& coefficients, std::span<double> out, double x, double step);
void YEvalQuadraticRamp(const std::array<double, 3>& coefficients, std::span<float> out, double x, double step);
void YEvalCubicRamp(const std::array<double, 4>& coefficients, std::span<double> out, double x, double step);
void YEvalCubicRamp(const std::array<double, 4>& coefficients, std::span<float> out, double x, double step);
void YEvalQuarticRamp(const std::array<double, 5>& coefficients, std::span<double> out, double x, double step);
void YEvalQuarticRamp(const std::array<double, 5>& coefficients, std::span<float> out, double x, double step);

// A parabola over g(x) = offset + scale * sqrt(max(0, slope * x + start)): one half of a quadratic Bézier curve.
struct YRootOfX {
    double offset = 0;
    double scale = 1;
    double slope = 1;
    double start = 0;
};
void YEvalQuadraticRootRamp(const std::array<double, 3>& coefficients, const YRootOfX& root, std::span<double> out,
                            double x, double step);
void YEvalQuadraticRootRamp(const std::array<double, 3>& coefficients, const YRootOfX& root, std::span<float> out,
                            double x, double step);
