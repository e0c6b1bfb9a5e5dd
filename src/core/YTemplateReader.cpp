/*
 * Splits a template into literal characters and placeholders, one with each call of Next. All
 * methods move the same position forward, and a malformed placeholder raises instead of passing as
 * text.
 */
#include "core/YTemplateReader.h"

#include "core/YException.h"

// Cuts out at most that many characters before converting, so further digits stay for the next
// read. Without a digit it answers 0.
int YTemplateReader::ReadNumber(int maxCharacters) {
    int length = 0;
    const auto number = YString(format_.substr(position_, maxCharacters)).ToInt64(10, &length);
    position_ += length;
    return static_cast<int>(number);
}

YTemplateReader::Placeholder YTemplateReader::ReadPlaceholder() {
    Placeholder placeholder;
    placeholder.number = ReadNumber(3);
    if (placeholder.number < 0 || placeholder.number >= kMaxArguments)
        throw YException(u"Formatting string has an invalid argument number.");
    while (!AtEnd()) {
        const char16_t c = format_[position_++];
        switch (c) {
            case u'}':
                return placeholder;
            case u'+':
                placeholder.plusSign = true;
                break;
            case u'x':
                placeholder.hexadecimal = true;
                break;
            case u'.':
                // A minus would be read along, and decimals can't be negative.
                placeholder.decimals = std::max(ReadNumber(2), 0);
                break;
            case u' ':
            case u'0':
                // The character is itself the fill, and the width follows: "{0;03x}" means three
                // hexadecimal digits filled with 0.
                placeholder.fill = c;
                placeholder.digits = ReadNumber(2);
                break;
            default:
                break;  // ';' and ':' only separate
        }
    }
    throw YException(u"Formatting string ends in an argument specification.");
}

char16_t YTemplateReader::Next(Placeholder& placeholder) {
    // Callers check AtEnd first; nothing here does.
    const char16_t c = format_[position_++];
    // A doubled brace stands for a literal one: "{{0}}" yields {, 0 and }.
    const bool doubled = !AtEnd() && (c == u'}' || (c == u'{' && Peek() == u'{'));
    if (doubled)
        return format_[position_++];
    if (c != u'{')
        return c;
    placeholder = ReadPlaceholder();
    return 0;
}
