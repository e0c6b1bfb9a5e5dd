/*
 * Passes a host's view calls on to the one editor that the plug-in owns. Opening creates and
 * attaches the editor, then names this view to the adapter; closing detaches it only while the
 * adapter still holds this view as the shown one. A host may ask for sizes before it opens
 * anything, so those calls create the editor, too.
 */
#include "host/YVST3View.h"

#include "host/YHostKey.h"

using Vst3::YViewSize;

YVST3View::~YVST3View() {
    Detach();
    adapter_->ForgetView(*this);
}

bool YVST3View::Open(std::uintptr_t parentWindow) {
    const YHostMessenger::YEditorCall call(*adapter_);
    if (!adapter_->GetPlugin().CreateEditor() || !GetEditor()->AttachTo(parentWindow))
        return false;
    // Comes last, so that a failed opening leaves the adapter's view as it was.
    adapter_->SetView(*this);
    return true;
}

// Another view may show the editor by now.
void YVST3View::Close() {
    const YHostMessenger::YEditorCall call(*adapter_);
    if (adapter_->ForgetView(*this))
        GetEditor()->Detach();
}

void YVST3View::Idle() {
    const YHostMessenger::YEditorCall call(*adapter_);
    GetEditor()->RunTurn();
}

int YVST3View::GetEventDescriptor() { return GetEditor()->GetEventDescriptor(); }

YViewSize YVST3View::GetSize() {
    if (!adapter_->GetPlugin().CreateEditor())
        return {};
    const auto [width, height] = GetEditor()->GetSize();
    return {width, height};
}

YViewSize YVST3View::GetSmallestSize() {
    if (!adapter_->GetPlugin().CreateEditor())
        return {};
    const auto [width, height] = GetEditor()->GetSmallestSize();
    return {width, height};
}

void YVST3View::SetSize(YViewSize size) {
    // Creates nothing: without an editor the size is dropped.
    if (YAudioPluginEditor* editor = GetEditor())
        editor->SetSize({size.width, size.height});
}

bool YVST3View::OnKey(bool isDown, char16_t character, int keyCode) {
    const YHostMessenger::YEditorCall call(*adapter_);
    YAudioPluginEditor* editor = GetEditor();
    return editor && YSendHostKey(*editor, isDown, keyCode, character);
}
