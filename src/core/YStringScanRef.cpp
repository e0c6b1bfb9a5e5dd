/*
 * Matches a text against a template in the constructor and hands out the captured pieces
 * afterwards. Each piece is stored under its argument number, and the Read methods go through
 * these numbers from 0 with a common index. They convert only when called, since the template
 * doesn't know the type of the variable.
 */
#include "core/YStringScanRef.h"

#include "core/YTemplateReader.h"

struct YStringScanRef::Capture {
    YString text;
    bool hexadecimal = false;
};

namespace {

// Control characters count as well, and so does the 0 that Peek answers at the end of a template.
bool IsSpace(char16_t c) { return c <= u' '; }

}  // namespace

YStringScanRef::YStringScanRef(std::u16string_view format, const YString& text)
    : captures_(std::make_unique<Capture[]>(YTemplateReader::kMaxArguments)) {
    YTemplateReader reader(format);
    YTemplateReader::Placeholder placeholder;
    const int length = text.GetLength();
    int at = 0;
    // A placeholder for which no text is left isn't met: "5," meets just one of "{0},{1}".
    while (!reader.AtEnd() && at < length) {
        const char16_t literal = reader.Next(placeholder);
        if (!literal) {  // takes everything up to what follows the placeholder
            // The last placeholder has 0 behind it and so ends at a space: "{0},{1}" takes "1" and
            // "2" out of "1,2 x".
            const char16_t stop = reader.Peek();
            const int start = at;
            while (at < length && (IsSpace(stop) ? !IsSpace(text[at]) : text[at] != stop))
                at++;
            // ReadPlaceholder lets no number past kMaxArguments, so the index fits.
            captures_[placeholder.number] = {text.Mid(start, at - start), placeholder.hexadecimal};
            placeholdersMet_++;
        } else if (IsSpace(literal)) {
            // A space in the template wants at least one in the text; after that, runs of
            // different lengths match.
            if (!IsSpace(text[at]))
                return;
            while (at < length && IsSpace(text[at]))
                at++;
            while (!reader.AtEnd() && IsSpace(reader.Peek()))
                reader.Next(placeholder);
        } else if (text[at++] != literal) {
            return;
        }
    }
}

// Defined here, where Capture is complete and can be deleted.
YStringScanRef::~YStringScanRef() = default;

bool YStringScanRef::IsHexadecimal() const {
    return readIndex_ < placeholdersMet_ && captures_[readIndex_].hexadecimal;
}

YStringScanRef& YStringScanRef::ReadInt64(int64_t& value) {
    if (readIndex_ < placeholdersMet_) {
        const Capture& capture = captures_[readIndex_++];
        value = capture.text.ToInt64(capture.hexadecimal ? 16 : 10);
    }
    return *this;
}

YStringScanRef& YStringScanRef::ReadInt32(int32_t& value) {
    if (readIndex_ >= placeholdersMet_)
        return *this;
    const Capture& capture = captures_[readIndex_];
    int charactersRead = 0;
    value = static_cast<int32_t>(capture.text.ToInt64(capture.hexadecimal ? 16 : 10, &charactersRead));
    if (charactersRead > 0)
        readIndex_++;
    else
        placeholdersMet_ = readIndex_;
    return *this;
}

YStringScanRef& YStringScanRef::ReadDouble(double& value) {
    if (readIndex_ < placeholdersMet_)
        value = captures_[readIndex_++].text.ToDouble();
    return *this;
}

YStringScanRef& YStringScanRef::ReadString(YString& value) {
    if (readIndex_ < placeholdersMet_)
        value = captures_[readIndex_++].text;
    return *this;
}
