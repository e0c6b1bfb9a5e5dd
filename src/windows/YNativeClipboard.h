#pragma once

#include "io/YClipboard.h"
#include "platform/window/Desktop.h"

// The clipboard that all programs of the desktop share.
class YNativeClipboard : public YClipboard {
public:
    explicit YNativeClipboard(native::Desktop& desktop) : desktop_(desktop) {}

    void SetText(const YString& text) override;
    YString GetText() override;
    YSharedBufferRef GetData(const YString& format) override;

private:
    void PutData(const YString& format, const YSharedBufferRef& bytes) override;

    native::Desktop& desktop_;
};
