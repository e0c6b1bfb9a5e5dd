#include "host/YVSTEditor.h"

#include "host/YHostKey.h"

Vst2::YEditorSize YVSTEditor::GetSize() {
    if (!plugin_.CreateEditor())
        return {};
    const auto [width, height] = plugin_.GetEditor()->GetSize();
    return {width, height};
}

bool YVSTEditor::Open(std::uintptr_t parentWindow) {
    const YHostMessenger::YEditorCall call(messenger_);
    return plugin_.CreateEditor() && plugin_.GetEditor()->AttachTo(parentWindow);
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
