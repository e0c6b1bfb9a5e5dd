/*
 * Builds a row that shows one bank's number, four command buttons and a value button for each
 * target, and keeps the value buttons in step with the draft. Commands aren't carried out here: a
 * command button hands its Command to the callback that the constructor was given. A value button
 * reads and writes the draft, and its notification is passed on through onNotify. The place of a
 * value button among its container's children is the index of its target; AddValue, Actualise and
 * OnFocusEntered all rest on that.
 */
#include "adapter/editor/YMultiParameterBank.h"

#include <algorithm>

#include "adapter/editor/MultiParameterHelp.h"
#include "adapter/editor/YTargetValue.h"
#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "controls/YStatic.h"
#include "controls/YValueButton.h"

YMultiParameterBank::YMultiParameterBank(YControl* parent, const YAudioPlugin& plugin, YMultiParameterDraft& draft,
                                         int bank, std::function<void(Command)> act)
    : YPanel(parent, YFormat(u"Bank{0}", bank), false),
      plugin_(plugin),
      draft_(draft),
      bank_(bank),
      act_(std::move(act)) {
    constexpr int kNumberWidth = 24;
    SetControlType(YControlType::NoBackground);
    placing.ratio.height = 0;
    auto& row = AddLayout<YLayoutTop>();
    auto& number = AddChild<YStatic>(u"Number", YContentDataRef::FromText(YString::FromInteger(bank + 1)));
    number.placing.minimalClientSize.width = kNumberWidth;
    number.placing.ratio.width = 0;
    row.Add(number);
    AddButton(row, u"Load", YContentDataRef::FromPicture(YStdIcon::Load), MultiParameterHelp::kLoad, Command::Load);
    AddButton(row, u"Save", YContentDataRef::FromPicture(YStdIcon::Save), MultiParameterHelp::kSave, Command::Save);
    AddButton(row, u"Random", YContentDataRef::FromText(u"R"), MultiParameterHelp::kRandom, Command::Randomize);
    AddButton(row, u"Process", YContentDataRef::FromPicture(YStdIcon::Process), MultiParameterHelp::kProcess,
              Command::Move);
    auto& values = AddChild<YContainer>(u"values");
    values_ = &values.AddLayout<YLayoutTop>();
    row.Add(values);
    Actualise();
}

void YMultiParameterBank::AddButton(YLayout& row, const YString& name, YContentDataRef content, const YString& help,
                                    Command command) {
    auto& button = AddChild<YButton>(name, std::move(content), [=, this](const YOnClickParams&) { act_(command); });
    button.SetHelp(YTranslate(help));
    button.placing.ratio.width = 0;
    row.Add(button);
}

void YMultiParameterBank::AddValue() {
    constexpr int kWidth = 50;
    // The new button takes the number of those already there as its target's index, so with two
    // buttons present it belongs to target 2.
    const size_t target = values_->GetOwner().GetChildren().size();
    // Holds copies of the target and bank numbers and nothing of this object, since the draft
    // keeps the change and runs it again on the multiparameter's own settings in Send. The target
    // may be gone there, and null then leaves the settings as they are.
    const auto find = [=, bank = bank_](YMultiParameterSettings& settings) -> float* {
        return target < settings.targets.size() ? &settings.targets[target].banks[bank] : nullptr;
    };
    const auto getTarget = [=, this] {
        const auto& targets = draft_.GetSettings().targets;
        return target < targets.size() ? targets[target].index : -1;
    };
    const auto get = [=, this] {
        const auto& targets = draft_.GetSettings().targets;
        return target < targets.size() ? targets[target].banks[bank_] : 0.0;
    };
    const auto set = [=, this](double position) {
        draft_.Change([=](YMultiParameterSettings& settings) {
            if (float* value = find(settings))
                *value = static_cast<float>(position);
        });
    };
    const auto getDefault = [=, this] { return plugin_.GetParameterDefaultValue(getTarget()); };
    auto& button = values_->GetOwner().AddChild<YValueButton>(
        YString::FromInteger(bank_),
        std::make_unique<YTargetValue>(plugin_, getTarget, YValueRef<double>(get, set), getDefault));
    button.placing.minimalClientSize.width = kWidth;
    button.placing.ratio.width = 0;
    button.onNotify.Forward(onNotify);
    values_->Add(button);
}

void YMultiParameterBank::Actualise() {
    const size_t count = draft_.GetSettings().targets.size();
    YControl& values = values_->GetOwner();
    // Buttons go from the end, so those that stay keep matching the index they captured.
    while (values.GetChildren().size() > count)
        values.DeleteChild(*values.GetChildren().back());
    while (values.GetChildren().size() < count)
        AddValue();
    for (const auto& value : values.GetChildren())
        value->Actualise();
}

void YMultiParameterBank::OnFocusEntered(YControl& focused) {
    const auto& values = values_->GetOwner().GetChildren();
    // The command buttons aren't in this container, so focus on one of them selects nothing.
    const auto value = std::ranges::find(values, &focused, &std::unique_ptr<YControl>::get);
    if (value == values.end())
        return;
    draft_.Select(static_cast<int>(value - values.begin()));
    Notify();
}

void YMultiParameterBank::Paint(YDrawer& drawer) {
    constexpr int kStrongest = 90;  // the number stays readable on it
    // Scales 0 to 255 down to an alpha of at most 90: 255 gives 90 and 128 gives 45. It multiplies
    // first, because highlight_ / 255 in integers would be 0 for anything below 255.
    if (highlight_ > 0)
        drawer.FillRectangle(GetRect(), GetColor(YStdColor::Highlight).WithAlpha(highlight_ * kStrongest / 255));
}
