/*
 * Lists the targets of a multiparameter and edits the selected one. The controls are made once and
 * bound to the draft by lambdas that look up the selected target at each read or write, so another
 * selection needs no new controls, only Actualise. The shape is the exception: it is edited in
 * shape_, a copy that ShowShape takes out of the draft and TakeShape puts back. Handlers change
 * the draft and then call Notify; sending the draft to the multiparameter is left to others.
 */
#include "adapter/editor/YMultiParameterTargets.h"

#include "adapter/editor/MultiParameterHelp.h"
#include "adapter/editor/RangeModeHelp.h"
#include "adapter/editor/YEditorWindow.h"
#include "adapter/editor/YSelectParameter.h"
#include "adapter/editor/YTargetValue.h"
#include "controls/YAnyWidth.h"
#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YSelector.h"
#include "controls/YTracker.h"
#include "graphs/editor/YEnvelopeEditorControl.h"
#include "io/YUnitValues.h"
#include "io/YValueChoice.h"
#include "windows/YMessageBox.h"

YMultiParameterTargets::YMultiParameterTargets(YControl* parent, YEditorWindow& window, const YAudioPlugin& plugin,
                                               YMultiParameterDraft& draft)
    : YPanel(parent, u"MultiParamParameters"), window_(window), plugin_(plugin), draft_(draft) {
    SetCaption(YTranslate(u"Parameters"), YCaptionType::Normal);
    SetHelp(YTranslate(MultiParameterHelp::kParameters));
    // AddList runs first, as its result is the argument of YAddDetails. Actualise comes last
    // because it uses the pointers that both steps set.
    AddDetails(YAddDetails(*this, AddList()));
    Actualise();
}

void YMultiParameterTargets::AddDetails(YControl& area) {
    parameter_ = &area.AddChild<YAnyWidth<YButton>>(u"Parameter", YContentDataRef());
    parameter_->SetHelp(YTranslate(MultiParameterHelp::kParameter));
    parameter_->onClick.AddHandler(this, &YMultiParameterTargets::ChooseParameter);
    area.AddLayout<YLayoutTop>().Add(*parameter_);

    // Both pages are made now and Actualise shows one of them: this one without banks, the other
    // with banks.
    rangePage_ = &area.AddChild<YContainer>(u"Normal");
    AddRange(*rangePage_);
    AddShape(*rangePage_);
    bankPage_ = &area.AddChild<YContainer>(u"Bank");
    // BindTarget reads and also assigns through what the lambda returns, so the lambda has to name
    // a reference as its return type.
    bankPage_->AddLayout<YLayoutTop>().Add(
        AddCheckBox(*bankPage_, u"Interpolate", u"Interpolate values", MultiParameterHelp::kInterpolateValues,
                    draft_.BindTarget<bool>([](Target& target) -> bool& { return target.interpolates; })));
    auto& pages = area.AddLayout<YLayoutVertical>();
    pages.Add(*rangePage_);
    pages.Add(*bankPage_);
}

YControl& YMultiParameterTargets::AddList() {
    constexpr int kRows = 4;
    auto& area = AddChild<YContainer>(u"ListArea");

    auto& buttons = area.AddLayout<YLayoutBottom>();
    const auto add = [&](const YString& name, YStdIcon icon, const YString& help,
                         void (YMultiParameterTargets::*act)()) {
        auto& button = area.AddChild<YButton>(name, YContentDataRef::FromPicture(icon));
        button.SetHelp(YTranslate(help));
        button.onClick.AddHandler(this, act);
        buttons.Add(button);
    };
    add(u"add", YStdIcon::Add, MultiParameterHelp::kAdd, &YMultiParameterTargets::Add);
    add(u"delete", YStdIcon::Delete, MultiParameterHelp::kDelete, &YMultiParameterTargets::Delete);

    list_ = &area.AddChild<YListBoxT<YStringListBoxItem>>(u"List");
    list_->itemChecks = true;
    list_->SetMinVisibleRows(kRows);
    list_->onSelectionChanged.AddHandler(this, &YMultiParameterTargets::SelectTarget);
    // ChangeTarget works on the selected target, but a box can be clicked in a row that isn't
    // selected. So that row is selected for a moment and the list's selection is put back
    // afterwards. With row 0 selected and the box of row 2 clicked, the draft goes to 2, records
    // the change for index 2 and returns to 0.
    list_->onItemCheckChanged.AddHandler(this, [this](const YOnItemParams<YListRow*>& params) {
        const bool isOn = params.item->GetCheck() != YCheckBoxState::Off;
        draft_.Select(list_->FindItem(*params.item));
        draft_.ChangeTarget([=](Target& target) { target.enabled = isOn; });
        draft_.Select(list_->GetSelected());
        Notify();
    });
    area.SetClientControl(list_);
    area.options.usesParentHelp = list_->options.usesParentHelp = true;
    return area;
}

void YMultiParameterTargets::AddRange(YControl& page) {
    auto& grid = page.AddLayout<YLayoutGrid>(4);
    auto mode = std::make_unique<YValueEnum<YRangeMode>>(
        draft_.BindTarget<YRangeMode>([](Target& target) -> YRangeMode& { return target.range.mode; }));
    rangeMode_ = &page.AddChild<YSelector>(u"RangeMode", std::move(mode));
    rangeMode_->SetHelp(YTranslate(kRangeModeHelp));
    page.AddLabeledRow(YContentDataRef::FromText(YTranslate(u"Range mode")), *rangeMode_);
    rangeMode_->placing.columns = 3;
    // The selector spans three of the four columns. The two cells it covers besides its own are
    // skipped, so that the next row begins in the first column.
    grid.SkipCells(2);
    rangeMode_->onNotify.Forward(onNotify);

    // The pointer to a field lets one lambda serve both value and maxValue. The parameter's index
    // is asked for at each use, since another target may be selected by then, and the default is
    // what a freshly made YParameterRange holds.
    const auto makePosition = [this](double YParameterRange::*field) {
        return std::make_unique<YTargetValue>(
            plugin_, [this] { return draft_.GetTarget().index; },
            draft_.BindTarget<double>([=](Target& target) -> double& { return target.range.*field; }),
            [=] { return YParameterRange().*field; });
    };
    value_ = &AddPosition(page, u"Value", u"Value", MultiParameterHelp::kValue, makePosition(&YParameterRange::value),
                          RangeColumn::Value);
    maxValue_ = &AddPosition(page, u"MaxValue", u"Maximal value", MultiParameterHelp::kMaximalValue,
                             makePosition(&YParameterRange::maxValue), RangeColumn::MaxValue);
    auto width = std::make_unique<YValuePercents>(
        draft_.BindTarget<double>([](Target& target) -> double& { return target.range.width; }), 0, 1);
    width->SetDefault(YParameterRange().width);
    depth_ = &AddPosition(page, u"Depth", u"Depth", MultiParameterHelp::kDepth, std::move(width), RangeColumn::Width);

    grid.SkipCells(3);
    grid.Add(AddCheckBox(page, u"Invert", u"Invert", MultiParameterHelp::kInvert,
                         draft_.BindTarget<bool>([](Target& target) -> bool& { return target.inverts; })));
    useFirstRange_ =
        &AddCheckBox(page, u"UseFirstRange", u"Use first parameter's range", MultiParameterHelp::kUseFirstRange,
                     draft_.BindTarget<bool>([](Target& target) -> bool& { return target.usesFirstRange; }));
    grid.Add(*useFirstRange_, 2);
}

YControl& YMultiParameterTargets::AddPosition(YControl& page, const YString& name, const YString& label,
                                              const YString& help, std::unique_ptr<YValue> value, RangeColumn column) {
    auto& tracker = page.AddChild<YTracker>(name, std::move(value));
    tracker.SetHelp(YTranslate(help));
    tracker.onNotify.Forward(onNotify);
    page.AddLabeledRow(YContentDataRef::FromText(YTranslate(label)), tracker);
    // The record is looked up when the window asks for it, so it belongs to the target selected
    // then and not to the one selected when the tracker was made.
    window_.HoldWhilePressed(tracker,
                             [=, this] { return draft_.GetOriginal().GetRangeRecord(draft_.GetSelected(), column); });
    return tracker;
}

YControl& YMultiParameterTargets::AddCheckBox(YControl& page, const YString& name, const YString& text,
                                              const YString& help, YValueRef<bool> value) {
    auto& box =
        page.AddChild<YCheckBox>(name, YContentDataRef::FromText(YTranslate(text)), YCheckedWhen(std::move(value)));
    box.SetHelp(YTranslate(help));
    box.onNotify.Forward(onNotify);
    return box;
}

void YMultiParameterTargets::AddShape(YControl& page) {
    shapePanel_ = &page.AddChild<YPanel>(u"ShapePanel");
    shapePanel_->SetCaption(YTranslate(u"Shape"), YCaptionType::Small);
    shapePanel_->SetHelp(YTranslate(MultiParameterHelp::kShape));
    auto& enable = shapePanel_->AddCaptionButton(
        std::make_unique<YCaptionButton>(u"Enable", YContentDataRef::FromPicture(YStdIcon::Enable)));
    enable.isBeforeText = enable.switchable = true;
    // The button writes to the draft through this binding, so its click handler has only to
    // notify.
    enable.switched = draft_.BindTarget<bool>([](Target& target) -> bool& { return target.hasShape; });
    enable.onClick.AddHandler(this, [this](const YOnItemParams<YCaptionButton*>&) { Notify(); });
    // The editor works on shape_ through the pointer. What is drawn there reaches the draft only
    // when TakeShape copies it.
    shapeEditor_ = &shapePanel_->AddChild<YEnvelopeEditorControl>(u"Shape", &shape_);
    shapeEditor_->GetGraph().GetEditor()->SetHelp(shapePanel_->GetHelp());
    shapeEditor_->onNotify.AddHandler(this, &YMultiParameterTargets::TakeShape);
    shapeEditor_->AddPresetButtons(*shapePanel_);
    shapePanel_->SetClientControl(shapeEditor_);
    page.SetClientControl(shapePanel_);
}

void YMultiParameterTargets::Actualise() {
    const bool hasBanks = draft_.GetSettings().HasBanks(), isFirst = draft_.GetSelected() == 0;
    const Target& target = draft_.GetTarget();
    // The envelope is handed over only when another target is selected, so a refresh that follows
    // TakeShape doesn't set it again in the editor that has just changed it.
    if (shownShape_ != draft_.GetSelected())
        ShowShape();
    ShowList();
    parameter_->SetContent(YContentDataRef::FromText(GetNameOf(target)));
    rangePage_->SetVisible(!hasBanks);
    bankPage_->SetVisible(hasBanks);

    // The first target has no other to take a range from, so its own counts even if usesFirstRange
    // is set. If the second target uses the first range, its mode, value, maximal value and depth
    // are all disabled. With a range of its own, the interval mode enables the maximal value, and
    // any other mode enables the depth instead.
    const bool hasOwnRange = isFirst || !target.usesFirstRange, isInterval = target.range.mode == YRangeMode::Interval;
    useFirstRange_->SetEnabled(!isFirst);
    rangeMode_->SetEnabled(hasOwnRange);
    value_->SetEnabled(hasOwnRange);
    maxValue_->SetEnabled(hasOwnRange && isInterval);
    depth_->SetEnabled(hasOwnRange && !isInterval);
    shapePanel_->SetChildrenEnabled(target.hasShape);
    window_.ShowValues();
    Invalidate();
}

// The rows are only made anew when there is another number of them: the list keeps its place.
void YMultiParameterTargets::ShowList() {
    const std::vector<Target>& targets = draft_.GetSettings().targets;
    const int count = static_cast<int>(targets.size());
    // Removing at index count takes the rows behind the last target: with 5 rows and 3 targets,
    // index 3 is removed twice.
    while (list_->GetItemCount() > count)
        list_->RemoveItemAt(count);
    while (list_->GetItemCount() < count)
        list_->Add(YString());
    for (int i = 0; i < count; i++) {
        // Text and check are written anew for every row, because a row may stand for another
        // target after one was added or deleted.
        YStringListBoxItem& row = list_->GetItemAt(i);
        row.text = GetNameOf(targets[i]);
        row.SetCheck(targets[i].enabled ? YCheckBoxState::On : YCheckBoxState::Off);
    }
    // Should this raise onSelectionChanged, SelectTarget finds the list and the draft in agreement
    // and returns, so a refresh doesn't bring on another.
    list_->SetSelected(draft_.GetSelected());
    list_->Actualise();
}

// Targets for which nobody has chosen a parameter have no name of their own.
YString YMultiParameterTargets::GetNameOf(const Target& target) const {
    return target.name.IsEmpty() ? plugin_.GetParameterID(target.index) : target.name;
}

void YMultiParameterTargets::ShowShape() {
    // Remembered for the comparison in Actualise. Add and Delete call this method themselves,
    // because another target can come to stand at the same index: when index 1 of 3 is deleted, 1
    // stays selected but holds the former target 2.
    shownShape_ = draft_.GetSelected();
    shape_ = draft_.GetTarget().shape;
    // Needed although the address is the same, since the contents of shape_ have been replaced.
    shapeEditor_->SetEnvelope(&shape_);
}

void YMultiParameterTargets::TakeShape() {
    // Captures a copy, because the change runs again in Send, when shape_ may already hold the
    // shape of another target.
    draft_.ChangeTarget([shape = shape_](Target& target) { target.shape = shape; });
    Notify();
}

void YMultiParameterTargets::SelectTarget() {
    if (list_->GetSelected() == draft_.GetSelected())
        return;
    draft_.Select(list_->GetSelected());
    Notify();
}

void YMultiParameterTargets::Add() {
    const std::optional<int> parameter = YSelectParameter(plugin_, *this, 0);
    if (!parameter)
        return;
    // Set up once and copied into the change, so the draft and the multiparameter insert the same
    // target.
    Target added;
    added.Init(plugin_, *parameter);
    // A new target goes right behind the selected one: with target 1 selected its place is 2. In
    // settings that count as empty it becomes the first.
    const int place = draft_.GetSettings().IsEmpty() ? 0 : draft_.GetSelected() + 1;
    draft_.Change([=](YMultiParameterSettings& settings) {
        // Asked again of the settings at hand, as the change also runs on those of the
        // multiparameter. Targets that empty settings still hold make way for the new one.
        if (settings.IsEmpty())
            settings.targets.clear();
        // The multiparameter's list may have become shorter than the draft's, and inserting beyond
        // its end would be undefined; the target then goes to the end.
        const auto end = std::min<size_t>(place, settings.targets.size());
        settings.targets.insert(settings.targets.begin() + static_cast<int>(end), added);
    });
    // Has to follow the change: before it, Select would have held a place behind the last target
    // back to that target.
    draft_.Select(place);
    ShowShape();
    Notify();
}

void YMultiParameterTargets::Delete() {
    // The rest of the panel relies on there being a selected target, as GetTarget indexes the list
    // without a check.
    if (draft_.GetSettings().targets.size() < 2) {
        const YString text = YTranslate(u"There must be at least one parameter for each multiparameter.");
        return YMessageBoxError(YContentDataRef::FromText(text), this);
    }
    draft_.Change([index = draft_.GetSelected()](YMultiParameterSettings& settings) {
        // The limits are tested again where the change runs, since the multiparameter may have
        // lost targets in the meantime. In the draft, Change then holds the selection to the list:
        // after the last of 3 is deleted it goes from 2 to 1.
        if (settings.targets.size() > 1 && index < static_cast<int>(settings.targets.size()))
            settings.targets.erase(settings.targets.begin() + index);
    });
    ShowShape();
    Notify();
}

void YMultiParameterTargets::ChooseParameter() {
    const std::optional<int> parameter = YSelectParameter(plugin_, *this, draft_.GetTarget().index);
    if (!parameter)
        return;
    // Init runs on the draft's target and again on the multiparameter's. The lambda reaches
    // plugin_ through this, so the panel has to live until the change is sent or forgotten.
    draft_.ChangeTarget([this, parameter](Target& target) {
        target.Init(plugin_, *parameter);
        // Choosing a parameter also turns the target on, even if its box was cleared before.
        target.enabled = true;
    });
    Notify();
}
