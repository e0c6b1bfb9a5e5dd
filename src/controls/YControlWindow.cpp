/*
 * Turns a control into a native top-level window, ties it to an owner, and shows, hides, closes
 * and destroys it. MakeTopLevelWindow comes first; showing and closing then run down the tree of
 * owned windows, while activation looks for a dialog that stands in the way. The window record
 * carries the state they share: the owner links, the result, and shownAs, which decides whether a
 * window comes back with its owner. A modal dialog lives between ShowModal, which waits in a loop
 * of the window system, and CloseWindow, which ends that loop.
 */
#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

// The life of windows and dialogs.

namespace {

// HideWindow takes results up to 1 as accepted, so with savesOnlyAccepted a dialog that ends with
// 2 doesn't save its state.
constexpr int kUnanswered = 2;  // how a dialog ends that was closed

using ShownAs = YWindowRecord::ShownAs;

YWindowSystem& GetSystem() { return YWindows::Get()->GetSystem(); }

// The result of an earlier showing is cleared, and shownAs is set before ShowWindow, which would
// turn Nothing into a plain Window. closesWhenInactive stays off until the dialog has been
// activated, so that it can't close while it is still opening.
void ShowDialog(YControl& dialog, ShownAs shownAs) {
    YWindowRecord& window = dialog.GetWindowRecord();
    const bool closesWhenInactive = std::exchange(window.options.closesWhenInactive, false);
    window.modalResult = 0;
    window.shownAs = shownAs;
    dialog.ShowWindow();
    dialog.ActivateWindow();
    window.options.closesWhenInactive = closesWhenInactive;
}

}  // namespace

void YControl::MakeTopLevelWindow(YControl* owner, const YString& caption, YPoint position, YSize size) {
    YWindows* windows = YWindows::Get();
    if (!windows)
        YRaise(YErrorCode::NotReady, u"Style resources have not been loaded.");
    // The window gets a lock of its own, which has to be in place before the writer below is
    // built.
    window_->lock = std::make_shared<YERWLock>();
    const YWindowWriter lock(*this);
    SetOwner(owner);
    if (controlType_ == YControlType::Empty || controlType_ == YControlType::NoBackground ||
        controlType_ == YControlType::Control)
        controlType_ = YControlType::Window;
    if (captionType_ == YCaptionType::None)
        captionType_ = YCaptionType::Large;
    caption_ = caption;
    position_ = position;
    // At least one pixel each way: a size of 0 by 0 becomes 1 by 1.
    size_ = YSize{ScaleX(size.width), ScaleY(size.height)}.Raised({1, 1});
    options.tabStop = false;
    isVisible_ = false;
    window_->resizable = {true, true};

    windows->GetSystem().CreateNativeWindow(*this, size_.ToRect().MovedBy(position_));
    // Set only after the native window exists: if its creation throws, EndWindow has nothing to
    // destroy.
    window_->isNative = true;
    windows->AddWindow(*this);
    AddFallbackHandler();
}

// Keeps both directions of the link in step: the owner here and the list of owned windows there. A
// control given as owner stands for its top-level window, null detaches, and a new owner passes on
// its style.
void YControl::SetOwner(YControl* owner) {
    const YWindowWriter lock(*this);
    YWindowRecord& window = GetWindowRecord();
    owner = owner ? owner->topLevel_ : nullptr;
    if (owner == window.owner)
        return;
    if (window.owner)
        std::erase(window.owner->window_->owned, topLevel_);
    window.owner = owner;
    if (!owner)
        return;
    owner->window_->owned.push_back(topLevel_);
    SetStyle(owner->window_->style);
}

// What a derived class saves is gone by now: only a window that was closed before keeps its state.
void YControl::EndWindow() {
    window_->options.savesFile = false;
    // Without YWindows there is no window system to call, and the native steps are left out.
    const bool isNative = window_->isNative && YWindows::Get();
    // SetOwner(nullptr) takes the window out of this list, which is what ends the loop.
    while (!window_->owned.empty()) {
        YControl& owned = *window_->owned.back();
        owned.SetOwner(nullptr);
        owned.CloseAll();
    }
    if (isNative) {
        if (isVisible_) {  // the controls don't hear of it: the values that they show are gone, too
            ReleaseMouse();
            GetSystem().Hide(*this);
            isVisible_ = false;
        }
        GetSystem().DestroyNativeWindow(*this);
        // From here on ShowModal, if its loop is still running for this window, learns that the
        // window has ended.
        YWindows::Get()->RemoveWindow(*this);
        window_->isNative = false;
    }
    SetOwner(nullptr);
}

void YControl::ShowWindow() {
    const YWindowWriter lock(*this);
    if (!window_ || !window_->isNative)
        return;
    if (window_->shownAs == ShownAs::Nothing)
        window_->shownAs = ShownAs::Window;
    isVisible_ = true;
    SyncWithNativeWindow(false);
    if (window_->isReady)
        RequestLayout();
    else
        PrepareShow();
    GetSystem().Show(*this);  // before it gets the keys, which a menu takes otherwise than a window
    // In a host the keys are the song's until the user turns to a control.
    if (!window_->focused && !window_->isEmbedded && previousInRing_)
        previousInRing_->FocusNext();
    // A copy, as showing a window may change the list. Windows that were hidden with their owner
    // still have their shownAs and come back; closed ones have Nothing and stay away.
    for (YControl* owned : std::vector(window_->owned))
        if (owned->window_->shownAs != ShownAs::Nothing)
            owned->ShowWindow();
}

void YControl::HideWindow() {
    const YWindowWriter lock(*this);
    if (!window_ || !window_->isNative || !isVisible_)
        return;
    // Brings position_ up to date before the state is saved.
    SyncWithNativeWindow(false);
    const YWindowOptions& how = window_->options;
    if (how.savesFile && (!how.savesOnlyAccepted || window_->modalResult <= 1))
        SaveStateToFile();
    for (YControl* owned : std::vector(window_->owned))
        owned->HideWindow();
    ReleaseMouse();
    GetSystem().Hide(*this);
    isVisible_ = false;
    NotifyHidden();
}

int YControl::ShowModal() {
    ShowDialog(*this, ShownAs::Modal);
    GetSystem().RunModalLoop(*this);
    const YWindows* windows = YWindows::Get();
    // Looks up the pointer alone: the object may be gone, so no member may be touched before this
    // test.
    if (!windows || !windows->IsRegisteredWindow(this))  // it ended while its loop ran
        return kUnanswered;
    HideWindow();
    window_->shownAs = ShownAs::Nothing;
    if (window_->owner)
        window_->owner->ActivateWindow();
    return window_->modalResult;
}

void YControl::ShowModeless() { ShowDialog(*this, ShownAs::Modeless); }

void YControl::OpenModeless() {
    // Named with its class, so that this version runs even where a derived class has its own.
    YControl::ShowModeless();
    UpdateWindowNow();
}

// For a modal dialog this only ends the loop; ShowModal then hides it and returns the result. A
// modeless one needs its result before CloseTree, because HideWindow reads it to decide about
// saving.
void YControl::CloseWindow(int result) {
    YControl& window = *topLevel_;
    if (window.window_->shownAs == ShownAs::Modal)
        return GetSystem().EndModal(window, result);
    if (window.window_->shownAs == ShownAs::Modeless)
        window.window_->modalResult = result;
    window.CloseTree();
}

void YControl::CloseTree() {
    for (YControl* owned : std::vector(window_->owned))
        owned->CloseTree();
    if (window_->shownAs == ShownAs::Modal)  // its loop must not wait for a window that nobody sees
        GetSystem().EndModal(*this, kUnanswered);
    window_->shownAs = ShownAs::Nothing;  // also when it is hidden: it must not come back with its owner
    // A window that was hidden already is only marked as closed, and OnClosed isn't called for it.
    if (!isVisible_)
        return;
    HideWindow();
    if (window_->owner)
        window_->owner->ActivateWindow();
    OnClosed();
}

// Unlike CloseTree, this leaves kUnanswered as the result of modeless dialogs, too.
void YControl::CloseAll() {
    for (YControl* owned : std::vector(window_->owned))
        owned->CloseAll();
    if (window_->IsDialog())
        CloseWindow(kUnanswered);
    else
        CloseTree();
}

bool YControl::QueryClose() {
    if (!GetWindowOptions().asksBeforeClosing)
        return true;
    // Fetched before the question, during which the window may end; afterwards only the pointer is
    // compared with the registered windows.
    const YControl* window = topLevel_;
    const YString question = YTranslate(u"Are you sure you want to close the application?");
    return YMessageBoxQuestion(YContentDataRef::FromText(question), this, true) &&
           YWindows::Get()->IsRegisteredWindow(window);
}

void YControl::OnClosed() { onClosed.Post(YGlobalEventProcessor(), {.sender = this}); }

// If a dialog blocks this window, the dialog is activated in its place.
void YControl::ActivateWindow() {
    if (!GetWindowRecord().isNative || !topLevel_->isVisible_)
        return;
    const YControl* dialog = FindBlockingDialog();
    GetSystem().Activate(dialog ? *dialog->topLevel_ : *topLevel_);
}

// Dialogs owned directly come before those further down the tree; null if none is showing.
YControl* YControl::FindShownDialog() const {
    const std::vector<YControl*>& owned = GetWindowRecord().owned;
    for (YControl* window : owned)
        if (window->window_->IsDialog() && window->IsShowing())
            return window;
    for (const YControl* window : owned)
        if (YControl* dialog = window->FindShownDialog())
            return dialog;
    return nullptr;
}

// A dialog blocks what lies below it, up to the next dialog.
YControl* YControl::FindBlockingDialog() const {
    // Climbs to the nearest dialog, or else to the window without an owner. Say a main window owns
    // a tool window and dialog D, and D owns dialog E: from the tool window the way goes up to the
    // main window, then down to D and on to E, which blocks. From E it finds nothing, so E is
    // free.
    const YControl* window = topLevel_;
    while (!window->window_->IsDialog() && window->window_->owner)
        window = window->window_->owner;
    YControl* top = nullptr;
    while (YControl* dialog = (top ? top : window)->FindShownDialog())
        top = dialog;
    return top;
}

bool YControl::IsWindowVisible() const { return GetWindowRecord().isNative && GetSystem().IsVisible(*topLevel_); }

void YControl::ProcessWindowMessages() {
    if (GetWindowRecord().isNative)
        GetSystem().ProcessPendingMessages();
}

void YControl::SetNativeParent(uintptr_t hostWindow) {
    const YWindowWriter lock(*this);
    YWindowRecord& window = GetWindowRecord();
    const bool isShown = topLevel_->isVisible_;
    // With 0 the window is hidden before it leaves its host and stays hidden. With a host, one
    // that was visible is shown again after it has been attached.
    if (!hostWindow)
        topLevel_->HideWindow();
    GetSystem().AttachToHostWindow(*topLevel_, hostWindow);
    window.isEmbedded = hostWindow != 0;
    if (hostWindow && isShown)
        GetSystem().Show(*topLevel_);
}
