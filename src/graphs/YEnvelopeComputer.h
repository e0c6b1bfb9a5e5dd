#pragma once

#include <array>
#include <limits>
#include <span>
#include <vector>

#include "graphs/YEnvelope.h"

// Turns a drawn curve into segments that are evaluated fast, one x at a time or as a ramp. It is rebuilt as a whole
// whenever the curve changes, and remembers where it was read last: one reader at a time.
class YEnvelopeComputer {
public:
    // One piece of the curve. Those who need many values at once may take the pieces and evaluate them themselves.
    struct Item {
        enum class Kind : uint8_t { Polynomial, Double, Bezier, Power, Stairs, Pulses, Saw, Triangles, Sines };

        double endX;    // the next piece begins here
        double startX;  // the shapes below run over u = x - startX
        Kind kind = Kind::Polynomial;
        // Polynomial: a0 + a1 u + … + a4 u^4. Double: two of them, the second from u = split on.
        // Bezier: a0 + a1 t + a2 t^2 with t = u / (k + sqrt(k^2 + g u)), k = a3, g = a4.
        // The others: see WithFormula in the source file.
        std::array<double, 10> a{};
        double split = 0;

        double GetValue(double x) const;
        double GetSlopeLeft(double x) const;
        double GetSlopeRight(double x) const;

    private:
        double GetSlope(double x, double near) const;
    };

    static constexpr double kSamePlace = 1e-8;  // points closer than this make a jump

    YEnvelopeComputer() = default;
    explicit YEnvelopeComputer(const YEnvelope& envelope) { Build(envelope); }

    // Raises "Invalid control point type." for a point whose type doesn't exist; the old curve stays then. Allocates
    // only for more points than ever before. Where a smooth piece rises above both of its ends, it goes at most
    // `mostSwing` above the straight way between them.
    void Build(const YEnvelope& envelope, double mostSwing = std::numeric_limits<double>::infinity());
    void Reserve(size_t points);  // so many don't allocate at all
    bool IsEmpty() const { return items_.empty(); }
    void Clear() { items_.clear(); }

    double Evaluate(double x);
    void FillFloat(std::span<float> out, double x, double step) { Fill(out, x, step); }  // at x, x + step, …
    void FillDouble(std::span<double> out, double x, double step) { Fill(out, x, step); }
    std::span<const Item> GetItems() const { return items_; }
    double GetZeroFrom() const;  // the curve is zero from here to its end; 1.7e308 when it doesn't end in zero

    static int GetRepeatCount(double curvature);  // of stairs, pulses and the other repeating shapes, 1 to 64

private:
    template <class T>
    void Fill(std::span<T> out, double x, double step);
    void MoveTo(double x);

    std::vector<Item> items_;  // the last one never ends
    std::vector<Item> spare_;  // where the next curve is built
    int index_ = 0;            // of the item that was read last
};
