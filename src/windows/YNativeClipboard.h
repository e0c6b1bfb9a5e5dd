#pragma once

#include "io/YClipboard.h"
#include "platform/window/Desktop.h"

// The clipboard that all programs of the desktop share.
class YNativeClipboard : public YClipboard {
public:
    explicit YNativeClipboard(native::Desktop& desktop) : desktop_(desktop) {}

    void SetText(const YString& text) override;
    YString GetText() override;
    void SetData(const YString& format, const YSharedBufferRef& bytes) override;
    YSharedBufferRef GetData(const YString& format) override;

private:
    native::Desktop& desktop_;
};
