#include "controls/YCaptionButton.h"
#include "controls/YControl.h"
#include "controls/YWindowRecord.h"

// Windows as controls: captions, showing and closing, moving and resizing.

YString YControl::GetCaption() const { return caption_; }
void YControl::SetCaption(const YString& text, YCaptionType type) { caption_ = text, captionType_ = type; }
void YControl::SetCaptionType(YCaptionType type) { captionType_ = type; }
void YControl::SetCaptionButtons(YCaptionButtons buttons) { captionButtons_ = buttons; }
void YControl::SetCaptionContent(const YContentDataRef&) {}
YContentDataRef YControl::GetCaptionContent() const { return captionContent_; }
YCaptionButton& YControl::AddCaptionButton(std::unique_ptr<YCaptionButton> button) {
    return *extraCaptionButtons_.emplace_back(std::move(button));
}
void YControl::ClearCaptionButtons() {}
void YControl::UpdateHelpButton() {}
void YControl::OnCloseButton() {}
void YControl::OnMaximizeButton() {}
void YControl::OnMinimizeButton() {}
void YControl::OnCollapseButton() {}
void YControl::MakeTopLevelWindow(YControl*, const YString&, YPoint, YSize) {}
void YControl::SetOwner(YControl*) {}
void YControl::EndWindow() {}
void YControl::ShowWindow() {}
void YControl::HideWindow() {}
int YControl::ShowModal() { return 0; }
void YControl::ShowModeless() {}
void YControl::OpenModeless() {}
void YControl::CloseWindow(int) {}
void YControl::CloseTree() {}
void YControl::CloseAll() {}
bool YControl::QueryClose() { return true; }
void YControl::OnClosed() {}
void YControl::ActivateWindow() {}
YControl* YControl::FindShownDialog() const { return nullptr; }
YControl* YControl::FindBlockingDialog() const { return nullptr; }
bool YControl::IsWindowVisible() const { return false; }
bool YControl::IsMaximized() const { return false; }
void YControl::Maximize() {}
void YControl::Restore() {}
void YControl::Minimize() {}
bool YControl::CanMinimize() const { return false; }
void YControl::ProcessWindowMessages() {}
void YControl::SetScreenPosition(YPoint) {}
void YControl::SetWindowPosition(YPoint) {}
void YControl::SetWindowRect(const YRect&) {}
void YControl::CenterOnScreen() {}
YRect YControl::GetScreenWorkArea() const { return {}; }
void YControl::SetNativeParent(uintptr_t) {}
void YControl::SyncWithNativeWindow(bool) {}
void YControl::ApplyWindowSize(YSize) {}
void YControl::OnNativeResized(YSize, YSize) {}
YSize YControl::GetTrackSizeLimit() const { return maximalSize_; }
YDragEdges YControl::HitTestBorder(YPoint) const { return {}; }
void YControl::BeginResize(YPoint, YDragEdges) {}
void YControl::BeginMove(YPoint) {}
bool YControl::TrackWindowDrag(YPoint) { return false; }
bool YControl::EndWindowDrag(YPoint) { return false; }
bool YControl::ProcessUnhandledEvent(const YSystemEvent&) { return false; }
void YControl::AddOkCancelRow(bool) {}
YControl& YControl::AddLabeledRow(const YContentDataRef&, YControl& child) { return child; }
