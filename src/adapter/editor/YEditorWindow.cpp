#include "adapter/editor/YEditorWindow.h"

#include "controls/YCheckBox.h"
#include "controls/YControlValue.h"
#include "controls/YLayoutClient.h"
#include "controls/YPanel.h"
#include "controls/YSelector.h"

namespace {

template <class Visit>
void VisitAll(YControl& control, const Visit& visit) {
    visit(control);
    for (const auto& child : control.GetChildren())
        VisitAll(*child, visit);
}

}  // namespace

YEditorWindow::YEditorWindow(YControl& owner, YString name, const YString& caption,
                             YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YWindow(&owner, std::move(name), caption), plugin_(plugin) {
    options.savesChildren = false;  // they show the settings of the sound
    plugin.stateLoads.HasChanged(stateLoads_);
    plugin.parameterChanges.HasChanged(parameterChanges_);
}

void YEditorWindow::Open() {
    ShowWindow();
    ActivateWindow();
}

// The counters are read before the values: what changes meanwhile is shown by the next tick.
void YEditorWindow::Follow() {
    const bool isLoaded = plugin_.stateLoads.HasChanged(stateLoads_);
    const bool isMoved = plugin_.parameterChanges.HasChanged(parameterChanges_);
    if (isLoaded) {
        VisitAll(*this, [](YControl& control) {
            if (auto* value = dynamic_cast<YControlValue*>(&control))
                value->EndDrag();
        });
        ShowEverything();
    } else if (isMoved) {
        ShowMoved();
    }
    OnTick();
}

void YEditorWindow::ShowValues() {
    VisitAll(*this, [](YControl& control) {
        const auto* value = dynamic_cast<YControlValue*>(&control);
        if (value ? !value->IsPressed() : dynamic_cast<YCheckBox*>(&control) || dynamic_cast<YSelector*>(&control))
            control.Actualise();
    });
}

void YEditorWindow::SendToHost(const YParameterInfo& record) {
    if (const int index = FindHostParameter(record); index >= 0)
        plugin_.SendAutomation(index, plugin_.GetParameter(index));
}

void YEditorWindow::SendToHost(YControl& control, std::function<const YParameterInfo*()> getRecord) {
    control.onNotify.AddHandler(this, [this, getRecord](const YOnNotifyParams&) { SendToHost(*getRecord()); });
    if (const auto* value = dynamic_cast<YControlValue*>(&control))
        HoldWhilePressed(*value, std::move(getRecord));
}

void YEditorWindow::HoldWhilePressed(const YControlValue& control, std::function<const YParameterInfo*()> getRecord) {
    holders_.push_back({&control, std::move(getRecord)});
}

std::vector<int> YEditorWindow::GetHeldParameters() const {
    std::vector<int> held;
    for (const Holder& holder : holders_)
        if (const YParameterInfo* record = holder.control->IsPressed() ? holder.getRecord() : nullptr)
            if (const int index = FindHostParameter(*record); index >= 0)
                held.push_back(index);
    return held;
}

void YEditorWindow::TellEditor() {
    plugin_.stateLoads.Raise();
    stateLoads_++;  // not what others load meanwhile
}

void YEditorWindow::ReportEdits() {
    VisitAll(*this, [this](YControl& control) {
        if (dynamic_cast<YControlValue*>(&control) || dynamic_cast<YSelector*>(&control))
            control.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { plugin_.userEdits.Raise(); });
    });
}

int YEditorWindow::FindHostParameter(const YParameterInfo& record) const {
    for (const auto& automation : plugin_.GetAutomationAdapters())
        if (const auto* parameter = dynamic_cast<const ParameterMainBase*>(automation.get()))
            if (&parameter->GetRecord() == &record)
                return parameter->GetFirstIndex();
    return -1;
}

YControl& YAddDetails(YControl& panel, YControl& list) {
    constexpr int kListWidth = 250, kListShare = 30;  // in percent; there is room for the longest name
    auto& details = panel.AddChild<YContainer>(u"Details");
    details.options.isHelpSection = details.options.usesParentHelp = true;
    details.placing.ratio.width = 100 - kListShare;
    list.placing.ratio.width = kListShare;
    list.placing.minimalClientSize.width = kListWidth;
    auto& row = panel.AddLayout<YLayoutHorizontal>();
    row.Add(list);
    row.Add(details);
    return details;
}
