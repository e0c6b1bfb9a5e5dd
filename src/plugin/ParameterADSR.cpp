#include "plugin/ParameterADSR.h"

#include <cmath>

#include "core/YRandom.h"
#include "plugin/YPlugin.h"

namespace {

constexpr YUnit kNumber = {[](double value) { return YString::FromDouble(value, 6); }, YReadNumber};
constexpr double kLongest = 10;  // seconds

constexpr struct {
    YModulatorSetting setting;
    double YADSR::*field;  // null: it isn't the envelope's
} kRows[] = {
    {{u"Delay", &YUnit::TimeMs, 0, kLongest, true}, &YADSR::delay},
    {{u"Attack", &YUnit::TimeMs, 0, kLongest, true}, &YADSR::attack},
    {{u"Hold", &YUnit::TimeMs, 0, kLongest, true}, &YADSR::hold},
    {{u"Decay", &YUnit::TimeMs, 0, kLongest, true}, &YADSR::decay},
    {{u"Release", &YUnit::TimeMs, 0, kLongest, true}, &YADSR::release},
    {{u"Sustain", &YUnit::Percent}, &YADSR::sustain},
    {{u"Smoothing", &YUnit::Percent}, &YADSR::smoothing},
    {{u"Attack shape", &YUnit::Percent, -1, 1}, &YADSR::attackShape},
    {{u"Decay shape", &YUnit::Percent, -1, 1}, &YADSR::decayShape},
    {{u"Release shape", &YUnit::Percent, -1, 1}, &YADSR::releaseShape},
    {{u"Reserved", &kNumber}, nullptr},
};

}  // namespace

ParameterADSR::ParameterADSR(YAudioPlugin& plugin, YPlugin& effect, const YSpecialParameterInfo& modulator)
    : ParameterModulator(plugin, effect, modulator, std::size(kRows)), adsr_(static_cast<YADSR&>(*modulator.object)) {
    if (modulator.onChange)
        modulator.onChange->AddHandler(this, [this](const YOnNotifyParams&) { SendAllAutomation(); });
}

const YModulatorSetting& ParameterADSR::GetSetting(int place) const { return kRows[place].setting; }

double ParameterADSR::GetValue(int place) const {
    const auto field = kRows[place].field;
    const YLockGuard effect(GetEffect().GetLock());
    const YLockGuard guard(adsr_.lock);
    return field ? adsr_.*field : reserved_;
}

void ParameterADSR::SetValue(int place, double value) {
    const auto field = kRows[place].field;
    const YLockGuard effect(GetEffect().GetLock());
    const YLockGuard guard(adsr_.lock);
    if (field)
        adsr_.*field = value;
    else
        reserved_ = value;
}

void ParameterADSR::Randomize(double) {
    const auto draw = [] { return YRandom::Draw01(); };
    const auto drawSmall = [] { return std::pow(YRandom::Draw01(), 2); };
    const auto drawShape = [&] { return drawSmall() * (YRandom::Draw() & 1 ? -1 : 1); };
    const YLockGuard effect(GetEffect().GetLock());
    const YLockGuard guard(adsr_.lock);
    adsr_.attack = 0.1 * drawSmall();
    adsr_.hold = 0.01 * drawSmall();
    adsr_.decay = 0.1 * drawSmall();
    adsr_.release = kLongest * drawSmall();
    adsr_.sustain = draw();
    adsr_.smoothing = drawSmall();
    adsr_.attackShape = drawShape();
    adsr_.decayShape = drawShape();
    adsr_.releaseShape = drawShape();
    RequestUpdate();
}
