#include "host/YVSTEditor.h"

#include "host/YHostKey.h"
#include "platform/window/HostWindows.h"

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
    return true;
}

void YVSTEditor::Resize(YAudioPluginEditor::Size size, bool hasRoom) {
    const auto makeRoom = [&] {
        return native::ResizeHostWindows(parentWindow_, {room_.width, room_.height}, {size.width, size.height});
    };
    if (!hasRoom && !YGuard("YVSTEditor::Resize", false, makeRoom))
        return;
    room_ = size;
    plugin_.GetEditor()->SetSize(size);
}

void YVSTEditor::Close() {
    const YHostMessenger::YEditorCall call(messenger_);
    if (YAudioPluginEditor* editor = plugin_.GetEditor())
        editor->Detach();
}

void YVSTEditor::Idle() {
    const YHostMessenger::YEditorCall call(messenger_);
    if (YAudioPluginEditor* editor = plugin_.GetEditor())
        editor->RunTurn();
}

bool YVSTEditor::OnKey(bool isDown, const Vst2::VstKeyCode& key) {
    const YHostMessenger::YEditorCall call(messenger_);
    YAudioPluginEditor* editor = plugin_.GetEditor();
    return editor && YSendHostKey(*editor, isDown, key.virtualKey, key.character);
}
