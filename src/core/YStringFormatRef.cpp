/*
 * Reads the template once, copying its literal characters to the result and noting where each
 * numbered placeholder stood. Each argument is then inserted at its noted position, and the
 * positions of later arguments behind it move along. The number methods turn their value into text
 * by the placeholder's format and pass it to ArgString, which alone moves on to the next argument.
 */
#include "core/YStringFormatRef.h"

#include "core/YTemplateReader.h"

struct YStringFormatRef::Placeholder : YTemplateReader::Placeholder {
    int position = -1;  // in the result; -1 when the template doesn't use this number
    int order = 0;      // among those that stand at the same position
};

YStringFormatRef::YStringFormatRef(std::u16string_view format)
    : placeholders_(std::make_unique<Placeholder[]>(YTemplateReader::kMaxArguments)) {
    result_.Reserve(static_cast<int>(format.size()) + 16);
    YTemplateReader reader(format);
    YTemplateReader::Placeholder found;
    while (!reader.AtEnd()) {
        // Next gives a literal character, or zero when it has filled in a placeholder.
        if (const char16_t literal = reader.Next(found)) {
            result_.AppendChar(literal);
            continue;
        }
        argumentCount_ = std::max(argumentCount_, found.number + 1);
        Placeholder& placeholder = placeholders_[found.number];
        static_cast<YTemplateReader::Placeholder&>(placeholder) = found;
        // The reset also keeps a repeated number from counting itself in the order below.
        placeholder.position = -1;  // the last place of a repeated number counts
        placeholder.order = 0;
        for (int i = 0; i < argumentCount_; i++)
            placeholder.order += placeholders_[i].position == result_.GetLength();
        placeholder.position = result_.GetLength();
    }
}

// Stands here because the array's deletion needs the complete Placeholder.
YStringFormatRef::~YStringFormatRef() = default;

YStringFormatRef& YStringFormatRef::ArgString(std::u16string_view text) {
    // Surplus arguments are dropped. One whose number the template leaves out is used up without
    // inserting anything.
    if (nextArgument_ >= argumentCount_)
        return *this;
    const Placeholder& placeholder = placeholders_[nextArgument_++];
    if (placeholder.position < 0)
        return *this;
    result_.Insert(placeholder.position, text);
    for (int i = nextArgument_; i < argumentCount_; i++) {
        Placeholder& later = placeholders_[i];
        // In "{1}{0}" both stand at 0, with orders 0 and 1. Inserting "A" for 0 leaves 1 where it
        // is, so "B" lands in front: "BA".
        const bool behind = later.position > placeholder.position ||
                            (later.position == placeholder.position && later.order > placeholder.order);
        if (behind)
            later.position += static_cast<int>(text.size());
    }
    return *this;
}

YStringFormatRef& YStringFormatRef::ArgInt64(int64_t value) {
    // The limit keeps the index inside the table when there are too many arguments; ArgString then
    // ignores the value.
    const Placeholder& format = placeholders_[std::min(nextArgument_, YTemplateReader::kMaxArguments - 1)];
    const YString number = YString::FromInteger(value, format.hexadecimal ? 16 : 10, format.digits, format.fill);
    return ArgString(format.plusSign && value > 0 ? YString(u"+") + number : number);
}

YStringFormatRef& YStringFormatRef::ArgUInt64(uint64_t value) {
    const Placeholder& format = placeholders_[std::min(nextArgument_, YTemplateReader::kMaxArguments - 1)];
    const YString number = YString::FromUInt64(value, format.hexadecimal ? 16 : 10, format.digits, format.fill);
    return ArgString(format.plusSign && value > 0 ? YString(u"+") + number : number);
}

YStringFormatRef& YStringFormatRef::ArgDouble(double value) {
    const Placeholder& format = placeholders_[std::min(nextArgument_, YTemplateReader::kMaxArguments - 1)];
    const YString number = YString::FromDouble(value, format.decimals);
    return ArgString(format.plusSign && value > 1e-20 ? YString(u"+") + number : number);
}

YString YStringFormatRef::GetResult() const { return result_; }
