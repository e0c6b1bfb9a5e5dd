#pragma once

#include "core/YString.h"

// Reads the placeholders of message templates for those who fill them and those who scan with them.
class YTemplateReader {
public:
    static constexpr int kMaxArguments = 32;

    struct Placeholder {
        int number = 0;
        bool hexadecimal = false;
        bool plusSign = false;
        int digits = 0;
        char16_t fill = u' ';
        int decimals = 4;
    };

    explicit YTemplateReader(std::u16string_view format) : format_(format) {}

    bool AtEnd() const { return position_ >= format_.size(); }
    // The next literal character, or 0 when a placeholder comes next and was read.
    char16_t Next(Placeholder& placeholder);
    char16_t Peek() const { return AtEnd() ? 0 : format_[position_]; }

private:
    int ReadNumber(int maxCharacters);
    Placeholder ReadPlaceholder();

    std::u16string_view format_;
    size_t position_ = 0;
};
