/*
 * Keeps one copied item, a text or bytes, and builds documents on top of bytes. Get returns the
 * installed clipboard or else one held in memory. SetData sorts out empty bytes before PutData
 * stores the rest; SetDocument saves XML into a memory stream and goes through SetData, and
 * GetDocument takes the way back.
 */
#include "io/YClipboard.h"

#include <optional>

#include "io/YMemoryStream.h"

namespace {

class MemoryClipboard : public YClipboard {
public:
    void SetText(const YString& text) override {
        // An empty name makes GetData refuse every format, so bytes_ needs no change.
        format_.Clear();
        text_ = text;
    }
    YString GetText() override {
        if (!text_)
            RaiseNoData();
        return *text_;
    }
    YSharedBufferRef GetData(const YString& format) override {
        if (format_.IsEmpty() || format != format_)
            RaiseNoData();
        return bytes_;
    }

private:
    void PutData(const YString& format, const YSharedBufferRef& bytes) override {
        text_.reset();
        format_ = format;
        bytes_ = bytes;
    }

    // Optional, so that a copied empty text still counts as one.
    std::optional<YString> text_;
    YString format_;
    YSharedBufferRef bytes_;
};

YClipboard* installedClipboard = nullptr;

}  // namespace

YClipboard& YClipboard::Get() {
    static MemoryClipboard own;
    return installedClipboard ? *installedClipboard : own;
}

// Only the pointer is kept: the clipboard must live for as long as it is installed.
void YClipboard::Install(YClipboard* clipboard) { installedClipboard = clipboard; }

// For clipboards whose GetText can answer at once: act has already run when this returns.
void YClipboard::AwaitText(YEventTarget&, std::function<void()> act) { act(); }

void YClipboard::SetData(const YString& format, const YSharedBufferRef& bytes) {
    if (!bytes.Span().empty())
        PutData(format, bytes);
}

void YClipboard::SetDocument(const YString& format, const YXMLItem& document) {
    YMemoryStream stream;
    document.Save(stream, YXMLLayout::Indented);
    SetData(format, stream.ShareBuffer());
}

void YClipboard::GetDocument(const YString& format, YXMLItem& document) {
    YMemoryStream stream(GetData(format));
    // Bytes that can't be loaded as a document count as no data.
    if (!document.Load(stream))
        RaiseNoData();
}

void YClipboard::RaiseNoData() { YRaise(u"No data present in clipboard."); }
