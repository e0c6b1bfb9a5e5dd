/*
 * Lets one parameter of the host move several others, either directly or as a switch or trigger
 * that travels over time. Changes by the host enter at OnHostChange, the user's at Edit, and both
 * end in settings_, which FindSetting ties to the host's parameters. Without a switch, Apply moves
 * the targets at once; with one, MoveSwitch sets a direction and ProcessMotion moves them step by
 * step. While learning, no targets are moved from here, and RecordParameterChange collects them
 * until EndLearning. The state lock guards the settings, and methods take it again inside one
 * another, so it has to allow that.
 */
#include "adapter/YMultiParameter.h"

#include <algorithm>
#include <cmath>

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "io/YClipboard.h"

namespace {

constexpr char16_t kClipboardFormat[] = u"ArvenlabMultiParameter";

// The text of a multiparameter may be that of its first target, which may be a multiparameter as well, or the same
// one. Each text is made only once on such a way.
class TextGuard {
public:
    // Each multiparameter takes two bits, 2 * index_ for its value and 2 * index_ + 1 for its
    // first target, so 32 bits serve the indexes 0 to 15.
    explicit TextGuard(int text) : bit_(1u << text), isFirst_((texts_ & bit_) == 0) { texts_ |= bit_; }
    ~TextGuard() {
        // Only the guard that set the bit clears it. If an inner one did, the text could be
        // entered again while the outer one is still at work.
        if (isFirst_)
            texts_ &= ~bit_;
    }
    TextGuard(const TextGuard&) = delete;
    TextGuard& operator=(const TextGuard&) = delete;
    explicit operator bool() const { return isFirst_; }

private:
    // Each thread has its own bits, as two threads may make the same text at once.
    static thread_local unsigned texts_;
    unsigned bit_;
    bool isFirst_;
};
thread_local unsigned TextGuard::texts_ = 0;

// A parameter whose texts the multiparameter makes.
template <auto getText, auto parseText>
class TextParameter : public ParameterBaseCustom {
public:
    TextParameter(YAudioPlugin& plugin, YParameterInfo& record, const YString& group, int orderKey,
                  const YMultiParameter& owner)
        : ParameterBaseCustom(plugin, record, group, orderKey), owner_(owner) {}

    YString GetParameterValueNameFrom01(int, double position) const override { return (owner_.*getText)(position); }
    std::optional<double> ParseParameterValueName(int, const YString& text) const override {
        return (owner_.*parseText)(text);
    }

private:
    const YMultiParameter& owner_;
};
using ValueParameter = TextParameter<&YMultiParameter::GetValueText, &YMultiParameter::ParseValueText>;
using FirstTargetParameter =
    TextParameter<&YMultiParameter::GetFirstTargetText, &YMultiParameter::ParseFirstTargetText>;

void KeepLearned(YMultiParameterSettings& settings) {
    for (YMultiParameterParameter& target : settings.targets)
        target.enabled = target.HasLearned();
    settings.KeepTargets([](const YMultiParameterParameter& target) { return target.enabled; });
}

}  // namespace

// The order keys and the order of the calls decide which numbers the host gives to the parameters.
void YMultiParameter::AddParameters() {
    const bool isReduced = plugin_.GetEdition().reduced;
    const int valueKey = isReduced ? 30 : 0;
    const int firstTargetKey = isReduced ? 30 : 3;
    constexpr int kFurtherTargetsKey = 71;

    const YString group = u"MultiParameter " + YString::FromInteger(index_ + 1);
    HostParameter& value = hostParameters_[kValue];
    value.record.SetFloat(group, {}, {}, 0, 1, 0.5, YUnit::Percent);
    value.record.randomisable = false;
    value.automation = &plugin_.AddAutomationAdapter(
        std::make_unique<ValueParameter>(plugin_, value.record, YString(), valueKey, *this));
    for (int column = 0; column < kColumns; column++)
        AddRange(0, column, group, firstTargetKey);
    HostParameter& time = hostParameters_[kSwitchTime];
    time.record.SetFloat(u"Switch time", {}, {}, 0, YMultiParameterSettings::kMaxSwitchTime, 1, YUnit::TimeMs);
    time.record.randomisable = false;
    time.automation = &plugin_.AddParameter(time.record, group, firstTargetKey);
    for (int row = 1; row < kRows; row++)
        for (int column = 0; column < kColumns; column++)
            AddRange(row, column, group, kFurtherTargetsKey);

    for (int i = 0; i < kHostParameters; i++) {
        // The callbacks hold this, so the object must stay where it is while the parameters can
        // call them.
        hostParameters_[i].automation->onChange = [this, i] { OnHostChange(i); };
        hostParameters_[i].automation->isStored = [this, i] { return IsStored(i); };
    }
}

bool YMultiParameter::IsShownBy(const YAudioPluginAutomation& parameter) const {
    if (std::ranges::any_of(hostParameters_, [&](const HostParameter& own) { return own.automation == &parameter; }))
        return true;
    YLockGuard guard(plugin_.locks.state);
    // A parameter may cover several indexes: with a first index of 40 and a count of 4, a first
    // target at 42 gives place 2, which is inside.
    const int place = settings_.targets[0].index - parameter.GetFirstIndex();
    return settings_.valueMode == YMultiParameterValueMode::ByFirstParameter && place >= 0 &&
           place < parameter.GetCount();
}

void YMultiParameter::AddRange(int row, int column, const YString& group, int orderKey) {
    static constexpr std::u16string_view kNames[] = {u"Value", u"MaxValue", u"Range"};
    static constexpr double kDefaults[] = {0.5, 0.5, 1};
    const YString name = row == 0 ? YString(kNames[column]) : YFormat(u"Parameter {0} {1}", row + 1, kNames[column]);
    auto& [record, automation] = hostParameters_[kRanges + row * kColumns + column];
    record.SetFloat(name, {}, {}, 0, 1, kDefaults[column], YUnit::Percent);
    record.randomisable = row > 0;
    // Only value and maxValue of the first target are shown in that target's own words. Its range
    // and the further rows are plain percentages.
    automation = row == 0 && column < 2 ? &plugin_.AddAutomationAdapter(std::make_unique<FirstTargetParameter>(
                                              plugin_, record, group, orderKey, *this))
                                        : &plugin_.AddParameter(record, group, orderKey);
}

// Where the settings hold what a parameter of the host shows; null for a target that isn't there.
double* YMultiParameter::FindSetting(int hostParameter) {
    if (hostParameter == kValue)
        return &settings_.value;
    if (hostParameter == kSwitchTime)
        return &settings_.switchTime;
    // With three columns, kRanges + 4 gives row 1 and column 1, the maxValue of the second target.
    // The address holds only until the targets change, so it must be used under the same lock.
    const size_t row = (hostParameter - kRanges) / kColumns;
    if (row >= settings_.targets.size())
        return nullptr;
    YParameterRange& range = settings_.targets[row].range;
    return std::array{&range.value, &range.maxValue, &range.width}[(hostParameter - kRanges) % kColumns];
}

bool YMultiParameter::IsStored(int hostParameter) {
    YLockGuard guard(plugin_.locks.state);
    const bool isUsed = isLearning_ ? GetSettings().IsUsed() : settings_.IsUsed();  // a copy only where it must be
    return isUsed && FindSetting(hostParameter);
}

void YMultiParameter::OnHostChange(int hostParameter) {
    constexpr double kSmallestChange = 1e-7;  // hosts keep single floats
    YLockGuard guard(plugin_.locks.state);
    const double value = hostParameters_[hostParameter].record.value;
    double* setting = FindSetting(hostParameter);
    // The new value is stored even if the change is too small to count. 0.1 kept as a single float
    // is off by about 1.5e-9, far below the limit, so getting it back doesn't press a switch.
    const bool isChange = setting && std::abs(std::exchange(*setting, value) - value) > kSmallestChange;
    if (hostParameter != kValue)
        settings_.ResetCatchUp();
    else if (!settings_.HasSwitch())
        Apply();
    else if (isChange && !isApplying_)
        MoveSwitch(value >= 0.5);  // now: a pad is hit and released within one block
}

// Brings a parameter of the host in line with the settings; answers whether it moved.
bool YMultiParameter::ShowToHost(int hostParameter) {
    auto& [record, automation] = hostParameters_[hostParameter];
    const double* setting = FindSetting(hostParameter);
    const double before = record.value;
    // Without a setting, as for a row beyond the last target, the parameter goes back to its
    // default.
    record.SetValue(setting ? *setting : record.defaultValue);
    if (record.value == before)
        return false;
    automation->MarkChanged();
    return true;
}

YMultiParameter::Changes YMultiParameter::ShowToHost() {
    Changes changes;
    for (int i = 0; i < kHostParameters; i++)
        changes[i] = ShowToHost(i);
    return changes;
}

YMultiParameterSettings YMultiParameter::GetSettings() const {
    YLockGuard guard(plugin_.locks.state);
    YMultiParameterSettings settings = settings_;
    // The copy shows what EndLearning would leave, while settings_ keeps the targets that may
    // still learn.
    if (isLearning_)
        KeepLearned(settings);
    return settings;
}

void YMultiParameter::Edit(const std::function<void(YMultiParameterSettings&)>& change) {
    Changes changes;
    plugin_.userEdits.Raise();
    {
        YLockGuard guard(plugin_.locks.state);
        const YMultiParameterMode before = settings_.mode;
        const bool hadSwitch = settings_.HasSwitch();
        change(settings_);
        if (settings_.mode != before) {
            // With a switch the targets follow position, otherwise value, so the new mode starts
            // from whichever they followed before.
            settings_.Rest(hadSwitch ? settings_.position : settings_.value);
            settings_.ClearEqualBanks();
        }
        Prepare(settings_);
        changes = ShowToHost();
    }
    // Sent only after the lock has been released; changes carries over which ones moved, and the
    // others send nothing.
    for (int i = 0; i < kHostParameters; i++)
        if (changes[i])
            hostParameters_[i].automation->SendAllAutomation();
}

void YMultiParameter::FindTargets() {
    YLockGuard guard(plugin_.locks.state);
    FindTargets(settings_);
    ShowToHost();
    // The start positions are listed by index, so a new list of parameters needs new ones.
    if (isLearning_)
        startPositions_ = GetAllPositions();
}

void YMultiParameter::FindTargets(YMultiParameterSettings& settings) const {
    for (YMultiParameterParameter& target : settings.targets)
        target.index = plugin_.FindParameterIndex(target.name);
    settings.KeepTargets([](const YMultiParameterParameter& target) { return target.index >= 0; });
    // A target that isn't found may still be left in the first place, and other methods use
    // targets[0] without asking, so it gets index 0 instead of a negative one.
    if (settings.targets[0].index < 0)
        settings.targets[0].index = 0;
    Prepare(settings);
}

void YMultiParameter::Prepare(YMultiParameterSettings& settings) const {
    if (settings.HasBanks())
        settings.FillBanks([this](int parameter) { return plugin_.GetParameter(parameter); });
    settings.Prepare();
}

void YMultiParameter::Load(YMultiParameterSettings settings) {
    FindTargets(settings);
    YLockGuard guard(plugin_.locks.state);
    std::swap(settings_, settings);  // the old ones end without the lock
    // Loading ends a learning without keeping what it has collected.
    isLearning_ = false;
    ShowToHost();
}

void YMultiParameter::StoreBank(int bank) {
    Edit([&](YMultiParameterSettings& settings) {
        for (YMultiParameterParameter& target : settings.targets)
            target.banks[bank] = static_cast<float>(plugin_.GetParameter(target.index));
    });
}

void YMultiParameter::Copy() const {
    YXMLItem item(u"MultiParameter");
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    GetSettings().Serialize(archive);
    YClipboard::Get().SetDocument(kClipboardFormat, item);
}

void YMultiParameter::Paste() {
    YXMLItem item;
    YClipboard::Get().GetDocument(kClipboardFormat, item);
    YXMLArchive archive(item, YXMLArchive::Mode::Load);
    YMultiParameterSettings settings;
    settings.value = hostParameters_[kValue].record.value;
    settings.Serialize(archive);
    Load(std::move(settings));
    // Load doesn't pass through Edit, so the edit is counted and the host is told here, for all
    // parameters and not just those that moved.
    plugin_.userEdits.Raise();
    SendToHost();
}

void YMultiParameter::SendToHost() const {
    for (const HostParameter& parameter : hostParameters_)
        parameter.automation->SendAllAutomation();
}

void YMultiParameter::Apply() {
    YLockGuard guard(plugin_.locks.state);
    if (!settings_.HasSwitch())
        MoveTargets([this](size_t target) { return settings_.GetPosition(target, settings_.value); });
}

// Needs the state lock. A target may be a multiparameter that leads back here, and isApplying_
// ends such a circle. While learning nothing is moved, so this parameter's own moves aren't taken
// for ones to learn.
template <class GetPosition>
void YMultiParameter::MoveTargets(const GetPosition& getPosition) {
    if (isLearning_ || isApplying_)
        return;
    isApplying_ = true;
    for (size_t i = 0; i < settings_.targets.size(); i++)
        if (settings_.targets[i].moves)
            plugin_.MoveParameter(settings_.targets[i].index, getPosition(i), GetValueParameter().GetFirstIndex());
    isApplying_ = false;
}

YString YMultiParameter::GetValueText(double value) const {
    YLockGuard guard(plugin_.locks.state);
    const TextGuard text(2 * index_);
    // If multiparameter 1 shows 2 and 2 shows 1, the second arrival at 1 finds its bit set and
    // answers with its own number.
    if (settings_.valueMode == YMultiParameterValueMode::ByFirstParameter && text)
        return plugin_.GetParameterValueNameFrom01(settings_.targets[0].index, settings_.GetPosition(0, value));
    // Banks count from 1: with 5 of them 0.5 stands for bank 3, as 0.5 * 4 + 1, and 0.6 lies
    // between two at 3.4.
    if (settings_.HasBanks())
        return YString::FromDouble(value * (settings_.bankCount - 1) + 1, 2);
    return YFormatPercent(value);
}

YString YMultiParameter::GetPresentText() const {
    YLockGuard guard(plugin_.locks.state);
    const TextGuard text(2 * index_);
    if (settings_.valueMode == YMultiParameterValueMode::ByFirstParameter && text)
        return plugin_.GetParameterValueName(settings_.targets[0].index);
    // GetValueText asks for the same bit, which this guard still holds, so it can't turn to the
    // first target.
    return GetValueText(hostParameters_[kValue].record.value);
}

std::optional<double> YMultiParameter::ParseValueText(const YString& text) const {
    YLockGuard guard(plugin_.locks.state);
    const TextGuard parsing(2 * index_);
    if (settings_.valueMode == YMultiParameterValueMode::ByFirstParameter && parsing) {
        const std::optional<double> position = plugin_.ParseParameterValueName(settings_.targets[0].index, text);
        if (!position)
            return {};
        const std::optional<double> source = settings_.FindSource(*position);
        return source ? source : FindRoundedEnd(*position);
    }
    const std::optional<double> number = YReadNumber(text);
    if (!number)
        return {};
    // The reverse of GetValueText: with 5 banks, 3 gives (3 - 1) / 4 = 0.5, and without banks 50
    // gives 0.5. Numbers beyond the ends are held to 0 or 1.
    return std::clamp(settings_.HasBanks() ? (*number - 1) / (settings_.bankCount - 1) : *number * 0.01, 0.0, 1.0);
}

// The text of an end or a bank is rounded, so it may stand for a position a hair beyond all that can be reached.
std::optional<double> YMultiParameter::FindRoundedEnd(double firstPosition) const {
    const auto getDistance = [=, this](double source) {
        return std::abs(settings_.GetPosition(0, source) - firstPosition);
    };
    // Only the ends and, with banks, the place of each bank are tried: 5 banks give 0, 0.25, 0.5,
    // 0.75 and 1.
    const int steps = settings_.HasBanks() ? settings_.bankCount - 1 : 1;
    double nearest = 0;
    for (int i = 1; i <= steps; i++)
        if (const double source = static_cast<double>(i) / steps; getDistance(source) < getDistance(nearest))
            nearest = source;
    const int target = settings_.targets[0].index;
    // The place counts only if its own text reads back as the very same position. Say the target
    // shows whole percents and an end lies at 0.334: its text is 33 %, which reads as 0.33. A
    // typed 33 % then finds that end, while a typed 20 % finds nothing.
    const YString text = plugin_.GetParameterValueNameFrom01(target, settings_.GetPosition(0, nearest));
    return plugin_.ParseParameterValueName(target, text) == firstPosition ? std::optional(nearest) : std::nullopt;
}

YString YMultiParameter::GetFirstTargetText(double position) const {
    YLockGuard guard(plugin_.locks.state);
    // A bit of its own, so that the value's text and this one don't block each other.
    const TextGuard text(2 * index_ + 1);
    return text ? plugin_.GetParameterValueNameFrom01(settings_.targets[0].index, position) : YFormatPercent(position);
}

std::optional<double> YMultiParameter::ParseFirstTargetText(const YString& text) const {
    YLockGuard guard(plugin_.locks.state);
    const TextGuard parsing(2 * index_ + 1);
    if (parsing)
        return plugin_.ParseParameterValueName(settings_.targets[0].index, text);
    const std::optional<double> share = YUnit::Percent.read(text);
    return share ? std::optional(std::clamp(*share, 0.0, 1.0)) : std::nullopt;
}

bool YMultiParameter::IsInMotion() const {
    YLockGuard guard(plugin_.locks.state);
    // Learning halts a motion but leaves its direction set.
    return settings_.direction != 0 && settings_.HasSwitch() && !isLearning_;
}

bool YMultiParameter::IsSwitchOn() const {
    YLockGuard guard(plugin_.locks.state);
    if (settings_.mode != YMultiParameterMode::Switch)
        return false;
    // On its way a switch counts as what it heads for, so a toggle at 0.2 while it rises sends it
    // back down.
    return settings_.direction != 0 ? settings_.direction > 0 : settings_.position >= 0.5;
}

void YMultiParameter::ToggleSwitch() {
    YLockGuard guard(plugin_.locks.state);
    // IsSwitchOn is false for a trigger, so each toggle presses it.
    if (settings_.HasSwitch())
        MoveSwitch(!IsSwitchOn());
}

// A trigger that is pressed on its way back rises again.
void YMultiParameter::MoveSwitch(bool isOn) {
    const bool isTrigger = settings_.mode == YMultiParameterMode::Trigger;
    const int direction = isOn ? 1 : -1;
    const double end = isOn ? 1 : 0;
    const bool isThere = settings_.direction == 0 ? settings_.position == end : settings_.direction == direction;
    // A trigger ignores the release; a switch ignores an order to go where it stands or is already
    // heading.
    if (isTrigger ? !isOn : isThere)
        return;
    if (settings_.direction != direction) {  // a wheel presses a trigger many times while it rises
        settings_.direction = direction;
        // From 0.4 up to 1 the way is 0.6, and position stays 0.4. If a target stands 0.9 from its
        // end, position goes back to 0.1 instead; downwards the same way starts at 0.9.
        settings_.position = end - direction * FindWayTo(end);
        settings_.ResetCatchUp();
    }
    // A trigger's value falls back to 0 at once, so the next 1 from the host is a change again and
    // OnHostChange presses it.
    settings_.value = isTrigger ? 0 : end;
    ShowToHost(kValue);
}

// From where the switch is, or further back: a target that stands elsewhere needs its time, too.
double YMultiParameter::FindWayTo(double end) const {
    double way = std::abs(end - settings_.position);
    for (size_t i = 0; i < settings_.targets.size(); i++)
        if (const YMultiParameterParameter& target = settings_.targets[i]; target.moves)
            way = std::max(way, std::abs(plugin_.GetParameter(target.index) - settings_.GetPosition(i, end)));
    return std::min(way, 1.0);
}

void YMultiParameter::StopSwitch() {
    YLockGuard guard(plugin_.locks.state);
    if (!settings_.HasSwitch())
        return;
    // MoveSwitch has already set value to the end it aimed at, or to 0 for a trigger. No target is
    // moved here.
    settings_.Rest(settings_.value);
    ShowToHost(kValue);
}

void YMultiParameter::ProcessMotion(int samples) {
    constexpr double kCatchUp = 2;  // times as fast as the switch
    YLockGuard guard(plugin_.locks.state);
    if (!IsInMotion())
        return;
    // 512 samples at a rate of 48000 and a switch time of 0.5 give 512 / 24000, about 0.021 of the
    // way. A time of 0 gives an infinite step, which the clamp below turns into the end.
    const double step = samples / (settings_.switchTime * sampleRate_);
    const double last = settings_.position;
    const double end = settings_.direction > 0 ? 1 : 0;
    settings_.position = std::clamp(last + settings_.direction * step, 0.0, 1.0);
    // The clamp makes the end exact, so == can find it. A trigger that has reached 1 falls from
    // the next call on. The direction changes before the targets move, which is why they use the
    // end kept above.
    if (settings_.position == end)
        settings_.direction = end == 1 && settings_.mode == YMultiParameterMode::Trigger ? -1 : 0;
    // CatchUp gets where the target really is, where the settings place it before and after this
    // step and at the end, and twice the step for one that has to catch up.
    MoveTargets([&](size_t i) {
        YMultiParameterParameter& target = settings_.targets[i];
        return target.CatchUp(plugin_.GetParameter(target.index), settings_.GetPosition(i, last),
                              settings_.GetPosition(i, settings_.position), settings_.GetPosition(i, end),
                              kCatchUp * step);
    });
    // Read back only after all have moved, since a target that is itself a multiparameter may have
    // moved another one.
    for (YMultiParameterParameter& target : settings_.targets)
        if (target.moves)
            target.EndStep(plugin_.GetParameter(target.index));
}

std::vector<double> YMultiParameter::GetAllPositions() const {
    std::vector<double> positions(plugin_.GetTotalParameterCount());
    for (size_t i = 0; i < positions.size(); i++)
        positions[i] = plugin_.GetParameter(static_cast<int>(i));
    return positions;
}

void YMultiParameter::StartLearning(bool clear) {
    Edit([&](YMultiParameterSettings& settings) {
        startPositions_ = GetAllPositions();
        const bool mustMove = clear || !settings.IsUsed();
        // One target stays even after clearing, because targets[0] is used without asking.
        if (clear)
            settings.targets.resize(1);
        for (YMultiParameterParameter& target : settings.targets)
            target.StartLearning(plugin_.GetParameter(target.index), mustMove);
    });
    // Set only after Edit, so RecordParameterChange learns nothing from what Edit itself sends to
    // the host.
    isLearning_ = true;
}

void YMultiParameter::EndLearning() {
    isLearning_ = false;
    Edit(KeepLearned);
}

void YMultiParameter::RecordParameterChange(int index, double position) {
    YLockGuard guard(plugin_.locks.state);
    if (settings_.valueMode == YMultiParameterValueMode::ByFirstParameter && index == settings_.targets[0].index)
        GetValueParameter().MarkChanged();  // its text is that target's
    // Its own value is left out, or the multiparameter would become a target of itself.
    if (!isLearning_ || index == GetValueParameter().GetFirstIndex())
        return;
    auto target = std::ranges::find(settings_.targets, index, &YMultiParameterParameter::index);
    if (target == settings_.targets.end())
        target = settings_.targets.insert(target, YMultiParameterParameter());
    // A first target without a name may have index 0: a move of parameter 0 then lands on it,
    // while parameter 5 gets a new target at the end. The start comes from the positions noted
    // earlier, as the parameter has already moved by now.
    if (target->name.IsEmpty()) {  // new, or one for which nobody had chosen a parameter
        target->Init(plugin_, index);
        target->StartLearning(startPositions_[index], true);
    }
    target->Learn(position);
}
