#pragma once

#include <functional>

#include "core/YEventTarget.h"
#include "core/YSharedBuffer.h"
#include "io/YXMLItem.h"

// What is copied in one place and pasted in another: a text, or bytes under the name of their format. Each copy
// replaces whatever was there. GUI thread.
class YClipboard : public YObject {
public:
    // The system's clipboard; until a window system supplies it, one that only this library sees.
    static YClipboard& Get();
    static void Install(YClipboard* clipboard);  // null brings back the library's own

    virtual void SetText(const YString& text) = 0;
    virtual YString GetText() = 0;  // raises when there is none; so does GetData
    // For a text that the user pastes. Another program may take its time: `act` is called as soon as GetText can
    // answer, at once or later, and never when the target ends before.
    virtual void AwaitText(YEventTarget& target, std::function<void()> act);
    void SetData(const YString& format, const YSharedBufferRef& bytes);  // empty bytes leave the clipboard as it is
    virtual YSharedBufferRef GetData(const YString& format) = 0;

    void SetDocument(const YString& format, const YXMLItem& document);
    void GetDocument(const YString& format, YXMLItem& document);  // on failure the document is what it was

protected:
    virtual void PutData(const YString& format, const YSharedBufferRef& bytes) = 0;
    [[noreturn]] static void RaiseNoData();
};
