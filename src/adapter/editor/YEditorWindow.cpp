/*
 * Keeps an open window in step with a sound that others may change, and passes the user's edits on
 * to the host. Follow compares two counters of the plug-in with the window's own copies: a load
 * ends the drags and shows everything anew, mere moves of parameters lead to ShowMoved. In the
 * other direction, controls registered with SendToHost send the plug-in's current value when they
 * notify, and the list of holders tells which parameters are under a pressed control. The panels
 * sit in a scroller, which FitScreen limits to the work area of the screen.
 */
#include "adapter/editor/YEditorWindow.h"

#include "controls/YCheckBox.h"
#include "controls/YControlValue.h"
#include "controls/YLayoutClient.h"
#include "controls/YScroller.h"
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
    : YWindow(&owner, std::move(name), caption),
      plugin_(plugin),
      frame_(AddChild<YScroller>(u"panels", YAxes{}, YControlType::Empty)) {
    frame_.GetContainer().options.isHelpSection = false;
    frame_.options.usesParentHelp = frame_.GetContainer().options.usesParentHelp = true;
    SetClientControl(&frame_);
    options.savesChildren = false;  // the controls show the settings of the sound
    // Starts from the present counts, so that the first Follow reacts to what came after the
    // construction and not to older loads.
    stateLoads_ = plugin.stateLoads.Get();
    parameterChanges_ = plugin.parameterChanges.Get();
}

YControl& YEditorWindow::GetPanels() const { return frame_.GetContainer(); }

void YEditorWindow::Open() {
    PrepareShow();
    FitScreen();
    ShowWindow();
    ActivateWindow();
}

// Also called later: content and scale may change while the window is open.
void YEditorWindow::FitScreen() {
    // Remembered before the early return below, for Follow compares with it on each tick and would
    // otherwise call this again and again.
    fittedPanels_ = GetPanels().GetMinimalSize();
    const YSize screen = YSizeOf(GetScreenWorkArea()), least = GetMinimalSize();
    // What the window needs around the frame is taken off the screen first. With a screen height
    // of 1000, a window minimum of 700 and a frame minimum of 640, 60 go to the rest and the frame
    // gets 940.
    if (!frame_.FitInto(screen - (least - frame_.GetMinimalSize())))
        return;
    YSize size = GetSize().Limited(screen);
    // The variable least dates from before FitInto, while GetMinimalSize is asked again here. A
    // window that was 400 wide at a minimum of 400 follows a new minimum of 420; one that the user
    // had widened to 500 keeps that, as far as the screen allows.
    for (const YAxis axis : {YAxis::X, YAxis::Y})
        if (GetSize()[axis] == least[axis])  // the window stays as small as it can be
            size[axis] = GetMinimalSize()[axis];
    const YPoint corner = GetPosition();
    SetWindowRect(size.ToRect().MovedBy(corner));
    SetScreenPosition(corner);
}

// The counters are read before the values: what changes meanwhile is shown by the next tick.
void YEditorWindow::Follow() {
    const bool isLoaded = plugin_.stateLoads.HasChanged(stateLoads_);
    const bool isMoved = plugin_.parameterChanges.HasChanged(parameterChanges_);
    // A load takes precedence: ShowEverything covers moved parameters as well, so ShowMoved is
    // left out. Drags have to end first, since ShowValues passes over a control that is still
    // pressed.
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
    if (GetPanels().GetMinimalSize() != fittedPanels_)  // the display takes its time to tell of its screens
        FitScreen();
}

void YEditorWindow::ShowValues() {
    VisitAll(*this, [](YControl& control) {
        const auto* value = dynamic_cast<YControlValue*>(&control);
        // A value control is refreshed unless it is pressed, since that would pull it from under
        // the user's hand. Check boxes and selectors are refreshed in any case, other controls are
        // left alone.
        if (value ? !value->IsPressed() : dynamic_cast<YCheckBox*>(&control) || dynamic_cast<YSelector*>(&control))
            control.Actualise();
    });
}

// Sends the value that the plug-in has now, so a change must have reached the plug-in before this
// is called. Does nothing for a record without a host parameter.
void YEditorWindow::SendToHost(const YParameterInfo& record) {
    if (const int index = FindHostParameter(record); index >= 0)
        plugin_.SendAutomation(index, plugin_.GetParameter(index));
}

void YEditorWindow::SendToHost(YControl& control, std::function<const YParameterInfo*()> getRecord) {
    // The handler asks for the record at the time of the change, so one control can serve whatever
    // is selected then. It dereferences the answer: unlike in GetHeldParameters, null is not
    // allowed here. It keeps its own copy of getRecord, because the original is moved on below.
    control.onNotify.AddHandler(this, [this, getRecord](const YOnNotifyParams&) { SendToHost(*getRecord()); });
    if (const auto* value = dynamic_cast<YControlValue*>(&control))
        HoldWhilePressed(*value, std::move(getRecord));
}

void YEditorWindow::HoldWhilePressed(const YControlValue& control, std::function<const YParameterInfo*()> getRecord) {
    // Keeps a bare pointer and no entry is removed again, so the control has to live as long as
    // GetHeldParameters may be called.
    holders_.push_back({&control, std::move(getRecord)});
}

std::vector<int> YEditorWindow::GetHeldParameters() const {
    std::vector<int> held;
    // The record is asked for only while the control is pressed. Null and records that the host
    // doesn't see are skipped; two pressed controls with the same record give its index twice.
    for (const Holder& holder : holders_)
        if (const YParameterInfo* record = holder.control->IsPressed() ? holder.getRecord() : nullptr)
            if (const int index = FindHostParameter(*record); index >= 0)
                held.push_back(index);
    return held;
}

void YEditorWindow::TellEditor() {
    plugin_.stateLoads.Raise();
    // Counts just the own step instead of reading the counter again. If both stood at 7 and
    // somebody else loads, Raise leads to 9 while the copy becomes 8, so the next Follow still
    // notices the other load.
    stateLoads_++;  // not what others load meanwhile
}

void YEditorWindow::ReportEdits() {
    VisitAll(*this, [this](YControl& control) {
        if (dynamic_cast<YControlValue*>(&control) || dynamic_cast<YSelector*>(&control))
            control.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { plugin_.userEdits.Raise(); });
    });
}

int YEditorWindow::FindHostParameter(const YParameterInfo& record) const {
    // Compares addresses, not contents: a copy of a record is never found. Index 0 is a valid
    // answer, which is why the callers test for >= 0.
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
    // The shares add up to 100. Of a width of 1000 the list gets 300; of 800 it would get 240,
    // where its minimum of 250 takes over.
    details.placing.ratio.width = 100 - kListShare;
    list.placing.ratio.width = kListShare;
    list.placing.minimalClientSize.width = kListWidth;
    auto& row = panel.AddLayout<YLayoutHorizontal>();
    row.Add(list);
    row.Add(details);
    return details;
}
