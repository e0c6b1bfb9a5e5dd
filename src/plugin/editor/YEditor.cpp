#include "plugin/editor/YEditor.h"

#include <algorithm>
#include <utility>

#include "controls/YWindowRecord.h"
#include "plugin/YUserSettings.h"

namespace {

constexpr int kTicksToAnswer = 10;

struct Building {
    explicit Building(bool& flag) : flag(flag), before(std::exchange(flag, true)) {}
    ~Building() { flag = before; }  // also when it raises
    bool& flag;
    bool before;
};

}  // namespace

YAudioPlugin::YEditor::YEditor(YAudioPlugin& plugin) : YControl(nullptr, u"Editor"), plugin_(plugin) {
    SetControlType(YControlType::Window);
    YWindowOptions& how = GetWindowOptions();
    how.savesFile = false;  // what its controls show belongs to the project
    how.closesOnEscape = how.centred = false;
}

void YAudioPlugin::YEditor::RecreateEditor(YSize size) {
    needsContent_ = true;
    nextSize_ = size;
}

void YAudioPlugin::YEditor::RequestSize(YSize size) {
    const bool isWaiting = ticksToAnswer_ > 0;  // for a size that nobody wants any more
    if (!isAttached_ || (size == hostSize_ && !isWaiting))
        return;
    plugin_.host->ChangeEditorSize(size.width, size.height);
    ticksToAnswer_ = kTicksToAnswer;
}

void YAudioPlugin::YEditor::TakeHostSize(YSize size) {
    hostSize_ = size;
    ticksToAnswer_ = 0;
    const Building building(isBuilding_);
    FitInto(size);
    SetWindowRect(size.Raised(GetMinimalSize()).ToRect());
}

void YAudioPlugin::YEditor::OnNativeResized(YSize, YSize now) {
    if (GetWindowRecord().drag == YWindowRecord::Drag::Resize)  // else it follows its content
        wantedSize_ = now;
    if (!isBuilding_)
        RequestSize(now);
}

YSize YAudioPlugin::YEditor::ChooseSize() {
    const YAudioPluginEditor::Size chosen = YUserSettings::GetDefaultEditorSize(plugin_.productName);
    const YSize start = GetStartSize();
    const YSize next = std::exchange(nextSize_, {});
    wantedSize_ = next.width > 0     ? next
                  : chosen.width > 0 ? YSize{chosen.width, chosen.height}
                                     : YSize{ScaleX(start.width), ScaleY(start.height)};
    return wantedSize_.Limited(GetRoom()).Raised(GetMinimalSize());
}

YSize YAudioPlugin::YEditor::GetRoom() const {
    constexpr int kHostFrameWidth = 16;
    return YSizeOf(GetScreenWorkArea()) - YSize{kHostFrameWidth, plugin_.hostFrameHeight};
}

void YAudioPlugin::YEditor::BuildContent() {
    const Building building(isBuilding_);
    needsContent_ = false;
    if (!GetChildren().empty()) {
        ForgetContent();
        DeleteChildren();
        SetMinimalSize({});
    }
    CreateContent();
    GetWindowRecord().minimalSizesValid = false;
    PrepareShow();
    FitInto(GetRoom());
}

void YAudioPlugin::YEditor::OnTimer() {
    // A dialog may belong to a control that would end, and its answer matters to the code that waits for it.
    // A host that closes the editor would not hear which size it asks for.
    if (needsContent_ && isAttached_ && !FindShownDialog()) {
        BuildContent();
        const YSize size = ChooseSize();
        if (size == hostSize_ && ticksToAnswer_ == 0)
            TakeHostSize(size);  // the content has asked for others meanwhile
        else
            RequestSize(size);
    }
    if (ticksToAnswer_ > 0 && GetWindowRecord().drag == YWindowRecord::Drag::None && --ticksToAnswer_ == 0)
        TakeHostSize(hostSize_);  // the host has refused
    plugin_.ProcessUpdate();
    OnTick();
    if (plugin_.userEdits.Get() == toldEdits_)
        return;  // without a question for the buttons, which takes long on a display that is far away
    const YModifiers buttons = GetKeyboardModifiers();
    if (!buttons.LeftButton() && !buttons.MiddleButton() && !buttons.RightButton())
        TellUserEdits();
}

void YAudioPlugin::YEditor::TellUserEdits() {
    if (plugin_.userEdits.HasChanged(toldEdits_))
        plugin_.host->ReportChange();
}

void YAudioPlugin::YEditor::UpdateEdits() { HoldParameters(isAttached_ ? GetHeldParameters() : std::vector<int>()); }

void YAudioPlugin::YEditor::HoldParameters(std::vector<int> parameters) {
    const std::vector<int> before = std::exchange(heldParameters_, std::move(parameters));
    const auto isIn = [](const std::vector<int>& list, int index) { return std::ranges::count(list, index) > 0; };
    for (const int index : heldParameters_)
        if (!isIn(before, index))
            plugin_.host->BeginEdit(index);
    for (const int index : before)
        if (!isIn(heldParameters_, index))
            plugin_.host->EndEdit(index);
}
