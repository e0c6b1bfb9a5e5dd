#pragma once

// What may be typed into an edit field, character by character.
class YCharFilter {
public:
    enum CharClass { Letters = 1, Digits = 2, Punctuation = 4, HexLetters = 8, Others = 16 };

    constexpr YCharFilter(bool (*accepts)(char16_t), int classes) : accepts_(accepts), classes_(classes) {}

    bool Accepts(char16_t character) const { return accepts_(character); }
    int GetCharClasses() const { return classes_; }  // a summary of the accepted characters, bits of CharClass

    static const YCharFilter AllFilter;
    static const YCharFilter LettersFilter;
    static const YCharFilter AlphaFilter;        // letters, digits, space, '-' and '.'
    static const YCharFilter AlphaStrictFilter;  // letters and digits
    static const YCharFilter IntegerHexaFilter;
    static const YCharFilter IntegerFilter;
    static const YCharFilter FloatFilter;

private:
    bool (*accepts_)(char16_t);
    int classes_;
};
