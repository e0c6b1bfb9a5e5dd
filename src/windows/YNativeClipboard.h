#pragma once

#include "core/YEvent.h"
#include "io/YClipboard.h"
#include "platform/window/Desktop.h"

// The clipboard that all programs of the desktop share.
class YNativeClipboard : public YClipboard {
public:
    explicit YNativeClipboard(native::Desktop& desktop) : desktop_(desktop) {}

    void SetText(const YString& text) override;
    YString GetText() override;
    void AwaitText(YEventTarget& target, std::function<void()> act) override;
    void Continue();  // after each Wake, which also tells that an awaited text is there
    YSharedBufferRef GetData(const YString& format) override;

private:
    void PutData(const YString& format, const YSharedBufferRef& bytes) override;

    native::Desktop& desktop_;
    std::shared_ptr<native::ClipboardRequest> text_;  // which somebody awaits
    std::unique_ptr<YEvent<YOnNotifyParams>> onText_;
};
