/*
 * Fills a buffer with values of a polynomial at evenly spaced points, either of x itself or of a
 * square root of x. The public functions differ in degree and element type and hand over to two
 * templates, which compute in double and convert each result at the end. An empty destination is
 * left as it is.
 */
#include "signal/YRamps.h"

#include <algorithm>
#include <cmath>

#include "signal/YVectorClones.h"

namespace {

// Horner's scheme, highest power first: coefficients 1, 2, 3 at x = 2 give 1, then 1 * 2 + 2 = 4,
// then 4 * 2 + 3 = 11.
template <size_t N>
[[gnu::always_inline]] inline double EvaluatePolynomial(const std::array<double, N>& coefficients, double x) {
    double value = coefficients[0];
    for (size_t i = 1; i < N; i++)
        value = value * x + coefficients[i];
    return value;
}

// Coefficients come by value, so that writing doubles to `out` can't change them. Being inlined,
// the loop is compiled under the attributes of each caller.
template <size_t N, class T>
[[gnu::always_inline]] inline void FillRamp(std::array<double, N> coefficients, std::span<T> out, double x,
                                            double step) {
    const int count = static_cast<int>(out.size());
    // The point is computed from i instead of adding up steps: rounding errors don't pile up, and
    // no element depends on the one before.
    for (int i = 0; i < count; i++)
        out[i] = static_cast<T>(EvaluatePolynomial(coefficients, x + i * step));
}

template <class T>
[[gnu::always_inline]] inline void FillRootRamp(std::array<double, 3> coefficients, YRootOfX root, std::span<T> out,
                                                double x, double step) {
    const int count = static_cast<int>(out.size());
    for (int i = 0; i < count; i++) {
        // The radicand may fall below zero, at the start of a curve by mere rounding; it then
        // counts as 0 where the root would give NaN. With the default root, x = 4 gives g = 2, and
        // coefficients 1, 2, 3 give 11.
        const double radicand = root.slope * (x + i * step) + root.start;
        const double g = root.offset + root.scale * std::sqrt(radicand > 0 ? radicand : 0.0);
        out[i] = static_cast<T>(EvaluatePolynomial(coefficients, g));
    }
}

}  // namespace

QUELLFORM_VECTOR_CLONES void YEvalQuadraticRamp(const std::array<double, 3>& coefficients, std::span<double> out,
                                                double x, double step) {
    FillRamp(coefficients, out, x, step);
}
// Just the result is rounded to float; x and step stay double, which keeps long ramps exact.
QUELLFORM_VECTOR_CLONES void YEvalQuadraticRamp(const std::array<double, 3>& coefficients, std::span<float> out,
                                                double x, double step) {
    FillRamp(coefficients, out, x, step);
}

QUELLFORM_VECTOR_CLONES void YEvalCubicRamp(const std::array<double, 4>& coefficients, std::span<double> out, double x,
                                            double step) {
    FillRamp(coefficients, out, x, step);
}
QUELLFORM_VECTOR_CLONES void YEvalCubicRamp(const std::array<double, 4>& coefficients, std::span<float> out, double x,
                                            double step) {
    FillRamp(coefficients, out, x, step);
}

QUELLFORM_VECTOR_CLONES void YEvalQuarticRamp(const std::array<double, 5>& coefficients, std::span<double> out,
                                              double x, double step) {
    FillRamp(coefficients, out, x, step);
}
QUELLFORM_VECTOR_CLONES void YEvalQuarticRamp(const std::array<double, 5>& coefficients, std::span<float> out, double x,
                                              double step) {
    FillRamp(coefficients, out, x, step);
}

// The root is passed on as a copy too, for the same reason as the coefficients.
QUELLFORM_VECTOR_CLONES void YEvalQuadraticRootRamp(const std::array<double, 3>& coefficients, const YRootOfX& root,
                                                    std::span<double> out, double x, double step) {
    FillRootRamp(coefficients, root, out, x, step);
}
QUELLFORM_VECTOR_CLONES void YEvalQuadraticRootRamp(const std::array<double, 3>& coefficients, const YRootOfX& root,
                                                    std::span<float> out, double x, double step) {
    FillRootRamp(coefficients, root, out, x, step);
}
