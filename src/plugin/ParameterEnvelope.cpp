#include "plugin/ParameterEnvelope.h"

#include <algorithm>
#include <cmath>

#include "core/YStringFormatRef.h"
#include "io/YUnit.h"
#include "plugin/YPlugin.h"

using Point = YEnvelope::Point;

// Beside the middle, so that it shows as 50 %, and far enough from it to count as a change. Hosts send it as a float,
// and some keep it in their projects as a text of six digits.
static constexpr float kReset = 0.500004f;

static double GetShare(double value, double from, double to) {
    return to > from ? std::clamp((value - from) / (to - from), 0.0, 1.0) : 0;
}

ParameterEnvelope::ParameterEnvelope(YAudioPlugin& plugin, YPlugin& effect, const YSpecialParameterInfo& curve)
    : YAudioPluginAutomation(plugin, curve.name, kPoints * kProperties, curve.orderKey),
      effect_(effect),
      envelope_(*curve.envelope),
      isHeld_(curve.isHeld),
      isDrawn_(curve.isDrawn) {
    if (curve.onChange)
        curve.onChange->AddHandler(this, [this](const YOnNotifyParams&) { SendChanges(); });
    OnStateLoaded();
}

void ParameterEnvelope::OnStateLoaded() {
    ForgetBlocked();
    for (int place = 0; place < GetCount(); place++) {
        known_[place] = GetParameter(place);
        drawn_[place] = false;
    }
}

// What the host wanted of a stopped point is over once somebody else has changed the curve.
void ParameterEnvelope::ForgetBlocked() {
    YLockGuard guard(effect_.GetLock());
    blocked_ = {};
}

// Each step of a drag moves only some points. The others may have lost digits that no document keeps.
void ParameterEnvelope::SendChanges() {
    constexpr double kRounding = 1e-9;
    ForgetBlocked();
    for (int place = 0; place < GetCount(); place++) {
        const double position = GetParameter(place);
        if (std::abs(known_[place] - position) <= kRounding)
            continue;
        known_[place] = position;
        drawn_[place] = true;
        SendAutomationValue(place, position);
    }
}

std::vector<int> ParameterEnvelope::GetHeldParameters() {
    std::vector<int> held;
    const bool isHeld = isHeld_ && *isHeld_ && (*isHeld_)();
    for (int place = 0; place < GetCount(); place++) {
        if (!isHeld)
            drawn_[place] = false;
        else if (drawn_[place])
            held.push_back(GetFirstIndex() + place);
    }
    return held;
}

bool ParameterEnvelope::HasPoint(size_t index) const {
    return index < envelope_.points.size() && (!isDrawn_ || *isDrawn_);
}

void ParameterEnvelope::SetParameter(int place, double position) {
    const bool isReset = static_cast<float>(position) == kReset;
    {
        YLockGuard guard(effect_.GetLock());
        const size_t index = place / kProperties;
        if (!HasPoint(index))
            return;
        Point& point = envelope_.points[index];
        if (point.Has(Point::Locked))
            return;
        switch (place % kProperties) {
            case X:
                if (isReset)
                    blocked_[index] = {};
                else
                    MovePoint(index, envelope_.minX + position * (envelope_.maxX - envelope_.minX));
                break;
            case Y:
                if (!point.Has(Point::FixedY))
                    point.y = YEnvelope::Round(
                        std::lerp(envelope_.minY, envelope_.maxY,
                                  isReset ? GetShare(point.x, envelope_.minX, envelope_.maxX) : position));
                break;
            case Curvature:
                point.c = YEnvelope::Round(2 * position - 1);
                break;
            case Smoothness:
                point.smoothX1 = point.smoothX2 = YEnvelope::Round(position);
                break;
        }
    }
    known_[place] = isReset ? position : GetParameter(place);  // the next stroke tells where it stands
    effect_.RequestUpdate();
    MarkChanged();
}

// A host that moves several points tells them one by one. So one that a neighbour stopped goes on when that one moves.
void ParameterEnvelope::MovePoint(size_t index, double x) {
    PlacePoint(index, x);
    const auto goOn = [this](size_t i) {
        if (blocked_[i].wanted != blocked_[i].x && envelope_.points[i].x == blocked_[i].x)
            PlacePoint(i, blocked_[i].wanted);
    };
    for (size_t i = index; i-- > 0;)
        goOn(i);
    for (size_t i = index + 1; i < std::min<size_t>(kPoints, envelope_.points.size()); i++)
        goOn(i);
    envelope_.NormalizePoints();
}

// A point stays between its neighbours.
void ParameterEnvelope::PlacePoint(size_t index, double x) {
    constexpr double kSmallestGap = 1e-10;
    std::vector<Point>& points = envelope_.points;
    if (points[index].Has(Point::FixedX))
        return;
    const double wanted = x;
    if (index + 1 < points.size())
        x = std::min(x, points[index + 1].x - kSmallestGap);
    if (index > 0)
        x = std::max(x, points[index - 1].x + kSmallestGap);
    x = YEnvelope::Round(x);
    points[index].x = x;
    blocked_[index] = {x, wanted};
    known_[index * kProperties + X] = GetParameter(static_cast<int>(index) * kProperties + X);
}

double ParameterEnvelope::GetParameter(int place) const {
    YLockGuard guard(effect_.GetLock());
    return HasPoint(place / kProperties) ? *GetStoredPosition(place) : GetParameterDefaultValue(place);
}

std::optional<double> ParameterEnvelope::GetStoredPosition(int place) const {
    YLockGuard guard(effect_.GetLock());
    const size_t index = place / kProperties;
    if (index >= envelope_.points.size())
        return {};
    const Point& point = envelope_.points[index];
    switch (place % kProperties) {
        case X:
            return GetShare(point.x, envelope_.minX, envelope_.maxX);
        case Y:
            return GetShare(point.y, envelope_.minY, envelope_.maxY);
        case Curvature:
            return GetShare(point.c, -1, 1);
        default:
            return point.smoothX1;
    }
}

double ParameterEnvelope::GetParameterDefaultValue(int place) const {
    static constexpr double kDefaults[] = {kReset, kReset, 0.5, 0};
    return kDefaults[place % kProperties];
}

YString ParameterEnvelope::GetParameterName(int place) const {
    static constexpr std::u16string_view kNames[] = {u"Point {0} X", u"Point {0} Y", u"Point {0} curvature",
                                                     u"Point {0} smoothness"};
    return YFormat(YString::FromConstant(kNames[place % kProperties]), place / kProperties + 1);
}

YString ParameterEnvelope::GetParameterValueNameFrom01(int place, double position) const {
    YLockGuard guard(effect_.GetLock());
    if (place / kProperties >= static_cast<int>(envelope_.points.size()))
        return {};
    return YFormatPercent(place % kProperties == Curvature ? 2 * position - 1 : position);
}

std::optional<double> ParameterEnvelope::ParseParameterValueName(int place, const YString& text) const {
    const std::optional<double> value = YUnit::Percent.read(text);
    if (!value)
        return {};
    return std::clamp(place % kProperties == Curvature ? (*value + 1) / 2 : *value, 0.0, 1.0);
}
