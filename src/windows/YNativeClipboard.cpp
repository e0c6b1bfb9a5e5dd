/*
 * Carries text and named formats between the library and the clipboard of the desktop. Text can be
 * read directly by GetText, or first requested by AwaitText; then Continue calls the waiting
 * action once the request has ended, and GetText takes the result from that request.
 */
#include "windows/YNativeClipboard.h"

void YNativeClipboard::SetText(const YString& text) {
    std::u16string withZero(text.View());
    // The zero marks the end of the text; GetText cuts at the first one it finds.
    withZero.push_back(u'\0');
    desktop_.SetClipboard(native::Desktop::kText16, std::as_bytes(std::span(withZero)));
}

void YNativeClipboard::AwaitText(YEventTarget& target, std::function<void()> act) {
    constexpr std::chrono::milliseconds kMoment(50);  // others answer in it; our host can't, as it waits for us
    // A new wait replaces an older one, whose action is then not called any more.
    onText_.reset();
    text_ = desktop_.RequestClipboard(native::Desktop::kText16);
    if (text_->HasEnded(kMoment))
        return act();
    onText_ = std::make_unique<YEvent<YOnNotifyParams>>();
    onText_->AddHandler(&target, [act = std::move(act)](const YOnNotifyParams&) { act(); });
}

void YNativeClipboard::Continue() {
    if (!text_ || !text_->HasEnded())
        return;
    // Moved out first, so an action may call AwaitText again without destroying the event that is
    // calling it.
    const auto onText = std::move(onText_);
    if (!onText || !onText->CallHandlers())
        text_.reset();
}

YString YNativeClipboard::GetText() {
    // A finished request is used up by one call. Without one, or while it is still running, the
    // clipboard is asked directly.
    const auto awaited = text_ && text_->HasEnded() ? std::move(text_) : nullptr;
    const auto bytes = awaited ? desktop_.GetClipboard(native::Desktop::kText16, *awaited)
                               : desktop_.GetClipboard(native::Desktop::kText16);
    if (!bytes)
        RaiseNoData();
    // Counts whole units: 7 bytes give 3, and the last byte is left out.
    std::u16string text(bytes->size() / sizeof(char16_t), u'\0');
    std::ranges::copy(std::span(*bytes).first(text.size() * sizeof(char16_t)),
                      std::as_writable_bytes(std::span(text)).begin());
    // Without a zero, find gives npos and the whole text is kept.
    return YString(std::u16string_view(text).substr(0, text.find(u'\0')));
}

void YNativeClipboard::PutData(const YString& format, const YSharedBufferRef& bytes) {
    desktop_.SetClipboard(desktop_.ClipboardFormat(format.ToUtf8()), bytes.Span());
}

YSharedBufferRef YNativeClipboard::GetData(const YString& format) {
    const auto bytes = desktop_.GetClipboard(desktop_.ClipboardFormat(format.ToUtf8()));
    if (!bytes)
        RaiseNoData();
    return YSharedBufferRef(*bytes);
}
