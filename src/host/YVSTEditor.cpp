/*
 * Runs the plug-in's editor inside a window of a VST 2.4 host. The editor needs regular turns,
 * which come from the host's Idle or, until the host has called that once, from a timer that Open
 * starts and Close stops. Both ways end in RunTurn. Open also records the window and the room in
 * it, because Resize needs both later.
 */
#include "host/YVSTEditor.h"

#include "host/YHostKey.h"
#include "platform/vst2/LibraryEnd.h"
#include "platform/window/HostWindows.h"

namespace {
constexpr int kTickMs = 20;
constexpr int kTicksToWait = 10;  // 0.2 s
}  // namespace

Vst2::YEditorSize YVSTEditor::GetSize() {
    if (!plugin_.CreateEditor())
        return {};
    const auto [width, height] = plugin_.GetEditor()->GetSize();
    return {width, height};
}

bool YVSTEditor::Open(std::uintptr_t parentWindow) {
    const YHostMessenger::YEditorCall call(messenger_);
    if (!plugin_.CreateEditor() || !plugin_.GetEditor()->AttachTo(parentWindow))
        return false;
    parentWindow_ = parentWindow;
    room_ = plugin_.GetEditor()->GetSize();
    // Counted anew at each opening: ticks 1 to 10 only count down, and the eleventh, about 220 ms
    // after Open, is the first to run a turn.
    ticksToWait_ = kTicksToWait;
    if (!isServed_)
        timer_.Start(kTickMs);
    return true;
}

void YVSTEditor::Resize(YAudioPluginEditor::Size size, bool hasRoom) {
    const auto makeRoom = [&] {
        return native::ResizeHostWindows(parentWindow_, {room_.width, room_.height}, {size.width, size.height});
    };
    // The windows come first: if they can't be resized, room_ and the editor both keep the old
    // size and still match.
    if (!hasRoom && !YGuard("YVSTEditor::Resize", false, makeRoom))
        return;
    room_ = size;
    plugin_.GetEditor()->SetSize(size);
}

void YVSTEditor::Close() {
    // Stops before the editor is detached, so that no tick gives it a turn afterwards.
    timer_.Stop();
    const YHostMessenger::YEditorCall call(messenger_);
    if (YAudioPluginEditor* editor = plugin_.GetEditor())
        editor->Detach();
}

void YVSTEditor::Idle() {
    isServed_ = true;
    timer_.Stop();
    RunTurn();
}

void YVSTEditor::RunTurnForHost() {
    if (LibraryEnd::HasCome())  // and the host's loop goes on
        return timer_.Stop();
    if (ticksToWait_ > 0)
        ticksToWait_--;
    else
        YGuard("YVSTEditor::RunTurnForHost", [this] { RunTurn(); });
}

void YVSTEditor::RunTurn() {
    const YHostMessenger::YEditorCall call(messenger_);
    if (YAudioPluginEditor* editor = plugin_.GetEditor())
        editor->RunTurn();
}

bool YVSTEditor::OnKey(bool isDown, const Vst2::VstKeyCode& key) {
    const YHostMessenger::YEditorCall call(messenger_);
    YAudioPluginEditor* editor = plugin_.GetEditor();
    return editor && YSendHostKey(*editor, isDown, key.virtualKey, key.character);
}
