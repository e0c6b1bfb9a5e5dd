/*
 * Shows a list of controllers and edits the selected one through controls that look up its record
 * when they are used, so a change of selection needs no rebuilding. Row, record and the two
 * learning bitsets share one index. Messages arrive through Learn, which writes channel and number
 * into the records that are learning; SelectRow then ends the learning of those already taught.
 * Actualise brings the list, the target button and the values up to date.
 */
#include "adapter/editor/YControllerPanel.h"

#include "adapter/editor/ControllerHelp.h"
#include "adapter/editor/YControllerControls.h"
#include "adapter/editor/YEditorWindow.h"
#include "adapter/editor/YSelectParameter.h"
#include "adapter/editor/YTargetValue.h"
#include "controls/YAnyWidth.h"
#include "controls/YButton.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YTracker.h"

YControllerPanel::YControllerPanel(YControl* parent, const Texts& texts, YEditorWindow& window,
                                   YAudioEffectPluginToAudioPluginAdapter& plugin, std::vector<Record> records,
                                   YRelaxed<bool>& isOn)
    : YPanel(parent, YString(texts.name)), window_(window), plugin_(plugin), records_(std::move(records)), isOn_(isOn) {
    SetCaption(YTranslate(YString(texts.caption)), YCaptionType::Normal);
    SetHelp(YTranslate(texts.help));
    YAddEnableButton(*this, {[this] { return isOn_.Get(); },
                             [this](bool on) {
                                 isOn_ = on;
                                 plugin_.userEdits.Raise();
                                 SetChildrenEnabled(on);
                             }});
    // The list has to exist first: AddDetails is given it, and Actualise needs the list as well as
    // the target button.
    AddList(YString(texts.listName));
    AddDetails(YAddDetails(*this, *list_));
    Actualise();
}

void YControllerPanel::AddList(const YString& name) {
    constexpr int kRows = 6;
    list_ = &AddChild<YListBoxT<YControllerListBoxItem>>(name);
    list_->itemChecks = true;
    list_->options.usesParentHelp = true;
    list_->SetMinVisibleRows(kRows);
    for (const Record& record : records_)
        list_->Add(*record.enabled);
    list_->onSelectionChanged.AddHandler(this, &YControllerPanel::SelectRow);
    list_->onItemCheckChanged.AddHandler(this, [this](const YOnItemParams<YListRow*>& params) {
        const int index = list_->FindItem(*params.item);
        window_.SendToHost(*records_[index].enabled);
        list_->SetSelected(index, true);  // whoever switches one on wants to teach it
    });
}

void YControllerPanel::AddDetails(YControl& area) {
    target_ = &area.AddChild<YAnyWidth<YButton>>(u"Parameter", YContentDataRef());
    target_->SetHelp(YTranslate(ControllerHelp::kParameterButton));
    target_->onClick.AddHandler(this, &YControllerPanel::ChooseTarget);
    area.AddLayout<YLayoutTop>().Add(*target_);

    const auto add = [&area](const YString& name) {
        auto& panel = area.AddChild<YPanel>(name);
        panel.SetCaption(YTranslate(name), YCaptionType::Small);
        panel.AddLayout<YLayoutGrid>(4).columnGroup = 2;
        area.AddLayout<YLayoutTop>().Add(panel);
        return &panel;
    };
    source_ = add(u"MIDI");
    YAddLearnButton(*source_, {[this] { return learns_[GetSelected()]; },
                               [this](bool learns) {
                                   learns_[GetSelected()] = learns;
                                   // Whoever presses the switch starts afresh: without the taught
                                   // mark, learning goes on when another row is selected.
                                   isTaught_[GetSelected()] = false;
                               }});
    YAddChannel(*source_, [this]() -> YRelaxed<int>& { return *GetRecord().channel; });
    values_ = add(u"Values");
}

// The pointer to member names a field of Record, and the lambdas apply it to the selected record
// when they are called. One tracker thus serves all rows, and the host is told of the parameter
// that belongs to the row selected then.
YControl& YControllerPanel::AddPosition(std::u16string_view name, std::u16string_view label, const YString& help,
                                        YParameterInfo* Record::*position) {
    const auto getTarget = [this] { return GetRecord().target->Get(); };
    YValueRef<double> reference([=, this] { return (GetRecord().*position)->value.Get(); },
                                [=, this](double value) { (GetRecord().*position)->SetValue(value); });
    auto value = std::make_unique<YTargetValue>(plugin_, getTarget, reference,
                                                [=, this] { return (GetRecord().*position)->defaultValue; });
    auto& tracker = values_->AddChild<YTracker>(YString(name), std::move(value));
    tracker.SetHelp(YTranslate(help));
    values_->AddLabeledRow(YContentDataRef::FromText(YTranslate(YString(label))), tracker);
    window_.SendToHost(tracker, [=, this] { return GetRecord().*position; });
    return tracker;
}

void YControllerPanel::Select(int index, bool learns) {
    list_->SetSelected(index);
    list_->EnsureVisible(index);
    // Written after the selection: a SelectRow set off by it could otherwise clear the flag
    // through an old taught mark.
    learns_[index] = learns;
    Actualise();
}

// What is played now is meant for the new one.
void YControllerPanel::SelectRow() {
    // With rows 0 and 2 learning and only row 2 taught, row 0 keeps learning and row 2 stops.
    learns_ &= ~isTaught_;
    Actualise();
}

void YControllerPanel::Learn(YMIDIControllers::LastPlayed::Message message) {
    for (size_t i = 0; i < records_.size(); i++) {
        if (!learns_[i])
            continue;
        *records_[i].channel = message.channel;
        *records_[i].number = message.number;
        plugin_.userEdits.Raise();
    }
    // Taught rows go on learning, so a further message overwrites the first until the selection
    // changes.
    isTaught_ = learns_;
    // Channel and number are on view for the selected record alone.
    if (learns_[GetSelected()])
        Actualise();
}

void YControllerPanel::EndLearning() {
    if (learns_.none())
        return;
    learns_.reset();
    Invalidate();
}

void YControllerPanel::ChooseTarget() {
    // Taken before the dialog opens, so the answer goes to this record; records_ keeps its size,
    // and the reference stays valid.
    Record& record = GetRecord();
    const std::optional<int> target = YSelectParameter(plugin_, *this, *record.target);
    if (!target)
        return;
    // Looked up before the lock is taken, which then covers just the two assignments. Name and
    // target change under it together, so another holder of the lock never sees the new name with
    // the old target.
    const YString name = plugin_.GetParameterID(*target);
    {
        YLockGuard guard(plugin_.locks.state);
        *record.targetName = name;
        *record.target = *target;
    }
    record.enabled->SetValue(1);
    window_.SendToHost(*record.enabled);
    plugin_.userEdits.Raise();
    Actualise();
}

void YControllerPanel::Actualise() {
    ShowNames();
    SetChildrenEnabled(isOn_);
    window_.ShowValues();
    Invalidate();
}

// The names are copied: nobody paints while holding up the sound.
void YControllerPanel::ShowNames() {
    std::vector<YString> names;
    {
        YLockGuard guard(plugin_.locks.state);
        for (const Record& record : records_)
            names.push_back(*record.targetName);
    }
    for (size_t i = 0; i < names.size(); i++) {
        const int target = *records_[i].target;
        // The multiparameter's own name comes first, then the stored one, and if that is empty the
        // ID of the parameter.
        if (const YString own = plugin_.multiParameters.FindName(target); !own.IsEmpty())
            names[i] = own;
        else if (names[i].IsEmpty())
            names[i] = plugin_.GetParameterID(target);
        list_->GetItemAt(static_cast<int>(i)).text = names[i];
    }
    list_->Actualise();
    target_->SetContent(YContentDataRef::FromText(names[GetSelected()]));
}
