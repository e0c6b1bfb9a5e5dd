#include "plugin/editor/YEditorInHost.h"

#include "controls/YWindowRecord.h"
#include "core/YEventProcessor.h"
#include "plugin/editor/YStartWindows.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

constexpr int kTickMs = 50;
constexpr int kMostRounds = 10;  // of dialogs whose end opens others

int attachedEditors = 0;  // inside a HostCall

YWindowSystemNative& GetSystem() { return static_cast<YWindowSystemNative&>(YWindows::Get()->GetSystem()); }
native::Desktop& GetDesktop() { return GetSystem().GetDesktop(); }

// The code behind each dialog has run when this returns, the innermost first.
void EndDialogs(YControl& window) {
    for (int round = 0; round < kMostRounds; round++) {
        YControl* dialog = window.FindBlockingDialog();
        if (!dialog)
            return;
        GetSystem().EndDialogs(*dialog->GetWindowRecord().owner);
        if (window.FindBlockingDialog() == dialog)  // no code waits for this one, as with a menu
            dialog->CloseAll();
    }
}

}  // namespace

std::unique_ptr<YAudioPluginEditor> YEditorInHost::Make(YAudioPlugin& plugin, MakeWindow make) {
    if (!YStartWindows())
        return nullptr;
    const native::HostCall call(GetDesktop());
    std::unique_ptr<YAudioPlugin::YEditor> window = make(plugin);
    window->MakeTopLevelWindow(nullptr, plugin.productName);
    window->BuildContent();
    window->SetWindowRect(window->ChooseSize().ToRect());
    return std::unique_ptr<YAudioPluginEditor>(new YEditorInHost(std::move(window)));
}

YEditorInHost::~YEditorInHost() {
    const native::HostCall call(GetDesktop());
    Detach();
    window_->ForgetContent();
    window_.reset();
}

bool YEditorInHost::AttachTo(uintptr_t hostWindow) {
    const native::HostCall call(GetDesktop());
    Detach();
    window_->SetNativeParent(hostWindow);
    window_->isAttached_ = true;
    attachedEditors++;
    window_->hostSize_ = window_->GetSize();
    window_->toldEdits_ = window_->plugin_.userEdits.Get();  // what was loaded meanwhile is nobody's edit
    window_->plugin_.SetEditorOpen(true);
    window_->SetTimer(kTickMs);
    window_->ShowWindow();
    return true;
}

void YEditorInHost::Detach() {
    if (!window_->isAttached_)
        return;
    const native::HostCall call(GetDesktop());
    window_->isAttached_ = false;
    window_->UpdateEdits();
    EndDialogs(*window_);
    // In a turn, so that a question which a last handler asks can't keep the host waiting.
    GetDesktop().RunTurn([] { YGlobalEventProcessor().ProcessPending(); });
    EndDialogs(*window_);
    window_->KillTimer();
    window_->HideWindow();  // which ends what learns, and that is an edit
    window_->TellUserEdits();
    window_->plugin_.SetEditorOpen(false);
    window_->SetNativeParent(0);
    if (--attachedEditors == 0)
        YGlobalEventProcessor().EndPumping();
}

YAudioPluginEditor::Size YEditorInHost::GetSize() {
    const native::HostCall call(GetDesktop());
    const YSize size = window_->GetSize();
    return {size.width, size.height};
}

YAudioPluginEditor::Size YEditorInHost::GetSmallestSize() {
    const native::HostCall call(GetDesktop());
    const YSize size = window_->GetMinimalSize();
    return {size.width, size.height};
}

void YEditorInHost::SetSize(Size size) {
    const native::HostCall call(GetDesktop());
    const YSize given{size.width, size.height};
    if (window_->ticksToAnswer_ == 0 && given != window_->GetSize())  // the user has pulled at the host's window
        window_->wantedSize_ = given;
    window_->TakeHostSize(given);
}

// In a turn of its own: the host must not wait for a dialog that a key opens.
bool YEditorInHost::OnKey(bool isDown, int virtualKey, char16_t character) {
    using Kind = YSystemEvent::Kind;
    const native::HostCall call(GetDesktop());
    std::vector<YSystemEvent> events;
    const auto add = [&](YSystemEvent event) {
        event.point = window_->GetPointerInWindow();
        event.modifiers = window_->GetKeyboardModifiers();
        events.push_back(event);
    };
    if (isDown && character)
        add({.kind = Kind::Character, .character = character});
    if (virtualKey)
        add({.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .key = virtualKey});

    const auto isUsed = std::make_shared<bool>(false);
    GetDesktop().RunTurn([window = window_.get(), events = std::move(events), isUsed]() mutable {
        for (const YSystemEvent& event : std::exchange(events, {})) {
            const bool before = std::exchange(*isUsed, true);  // what opens a dialog uses the key
            YControl* dialog = window->FindBlockingDialog();
            *isUsed = (dialog ? dialog : window)->SendSystemEvent(event) || before;
        }
    });
    return *isUsed;
}

// What was moved leaves behind this turn: by then the host must know whether a hand still holds it.
void YEditorInHost::RunTurn() {
    GetSystem().RunTurn();
    const native::HostCall call(GetDesktop());
    window_->UpdateEdits();
    GetDesktop().FollowHost(GetSystem().GetNativeWindow(*window_));
}

int YEditorInHost::GetEventDescriptor() { return GetDesktop().Descriptor(); }
