#pragma once

#include <atomic>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

class YCharFilter;

// The one text type of the library: UTF-16, cheap to copy. A copy shares the text; whoever changes it first gets a
// text of its own. A text made from a u"constant" only points at it. Operations that only read take a
// std::u16string_view, which a YString turns into by itself.
class YString {
public:
    constexpr YString() noexcept = default;
    template <size_t N>
    constexpr YString(const char16_t (&constant)[N]) noexcept  // a literal: it must outlive every copy
        : text_(constant), length_(N - 1) {}
    template <size_t N>
    YString(char16_t (&buffer)[N]) : YString(std::u16string_view(buffer)) {}
    explicit YString(std::u16string_view text);
    explicit YString(std::string_view utf8);  // text from outside; YUtf.h tells what becomes of broken bytes
    explicit YString(const char* utf8) : YString(std::string_view(utf8 ? utf8 : "")) {}
    YString(const YString& other) noexcept;
    YString(YString&& other) noexcept;
    YString& operator=(const YString& other) noexcept;
    YString& operator=(YString&& other) noexcept;
    constexpr ~YString() {
        if (owned_)
            Release();
    }

    // A constant that is known only as a view: zero-terminated and there for the whole run.
    static constexpr YString FromConstant(std::u16string_view constant) noexcept;
    static YString FromChar(char16_t character) { return YString(std::u16string_view(&character, 1)); }

    // Numbers never depend on the locale.
    static YString FromInteger(int64_t value, int radix = 10, int digits = 0, char16_t fill = u' ');
    static YString FromUInt64(uint64_t value, int radix = 10, int digits = 0, char16_t fill = u' ');
    static YString FromPointer(const void* address);  // 16 hexadecimal digits
    // Below 10, precision counts decimals ("%.2f"); from 10 on, significant digits ("%.12g").
    static YString FromDouble(double value, int precision);
    // Reads a leading number, 0 when there is none; charactersRead tells how much of the text it took.
    int64_t ToInt64(int radix = 10, int* charactersRead = nullptr) const;
    double ToDouble() const;

    bool IsEmpty() const { return length_ == 0; }
    int GetLength() const { return static_cast<int>(length_); }
    char16_t operator[](int index) const { return text_[index]; }
    const char16_t* c_str() const { return text_; }
    std::u16string_view View() const { return {text_, length_}; }
    operator std::u16string_view() const { return View(); }
    std::string ToUtf8() const;
    std::string ToAscii() const;  // accents folded away; other characters keep their low byte

    void Reserve(int characters);
    YString& Append(std::u16string_view text);
    YString& AppendChar(char16_t character);
    YString& AppendNewline() { return AppendChar(u'\n'); }
    YString& AppendRepeatedChar(char16_t character, int count);
    YString& Insert(int position, std::u16string_view text);  // position is limited to the text
    void Clear() { *this = YString(); }

    void Remove(int index, int count);
    int ReplaceChar(char16_t character, std::u16string_view replacement);
    int ReplaceAllNoCase(std::u16string_view find, std::u16string_view replacement);
    void Trim();  // removes spaces and control characters at both ends; the next two at one
    void TrimLeft();
    void TrimRight();
    YString TrimmedCopy() const;
    void TrimLeftSpacesAndDigits();
    void TrimRightSpacesAndDigits();
    void RemoveControlCharacters();  // keeps tab and line feed
    void RemoveWhiteSpace();
    void ReplaceControlCharsBySpaces();
    void Filter(const YCharFilter& filter);  // keeps what the filter accepts
    YString ToUpper() const;                 // ASCII letters only
    YString ToLower() const;

    YString Mid(int start, int count) const;                // what there is of that range
    int FindChar(char16_t character, int start = 0) const;  // -1 when there is none; so do the next two
    int FindLastChar(char16_t character, int start = INT32_MAX) const;
    int FindNoCase(std::u16string_view text, int start = 0) const;
    bool IsAllDigits() const;

    // Names of elements, settings and parameters match without regard to accents and ASCII case.
    static int Compare(std::u16string_view a, std::u16string_view b);        // accents folded, case matters
    static int CompareNoCase(std::u16string_view a, std::u16string_view b);  // both folded
    static uint32_t HashNoCase(std::u16string_view text);                    // equal for names that match
    // How alike two names are, by their words; INT32_MAX when every word of one is in the other.
    static int WordMatchScore(std::u16string_view a, std::u16string_view b);

    friend bool operator==(const YString& a, const YString& b) { return a.View() == b.View(); }
    friend bool operator==(const YString& a, std::u16string_view b) { return a.View() == b; }
    friend bool operator==(const YString& a, const char16_t* b) { return a.View() == b; }
    friend YString operator+(const YString& a, std::u16string_view b) { return YString(a).Append(b); }
    friend std::ostream& operator<<(std::ostream& out, const YString& text);

private:
    struct Block;
    constexpr YString(const char16_t* text, uint32_t length, bool owned) noexcept
        : text_(text), length_(length), owned_(owned) {}
    Block* GetBlock() const;
    char16_t* Unshare(size_t room);  // makes the text writable, with room for so many characters
    void Release() noexcept;
    template <class Keep>
    void KeepIf(Keep keep);

    const char16_t* text_ = u"";
    uint32_t length_ = 0;
    bool owned_ = false;  // false: a constant that is never written or freed
};

constexpr YString YString::FromConstant(std::u16string_view constant) noexcept {
    return YString(constant.data(), static_cast<uint32_t>(constant.size()), false);
}

inline bool YSameName(std::u16string_view a, std::u16string_view b) { return YString::CompareNoCase(a, b) == 0; }
YString YJoinWithDash(const YString& a, const YString& b);  // "a - b", or the one that isn't empty
char16_t YFoldAccent(char16_t character);                   // 'é' becomes 'e'
int YHexDigitValue(char16_t digit);                         // raises for anything else

// Parts of a path as text. '/' separates folders, and '\' does in paths that don't begin with '/': those come from
// elsewhere.
int YFindLastSeparator(std::u16string_view path);  // -1 when there is none
YString YGetFileName(const YString& path);
YString YRemoveFileExtension(const YString& path);  // the file's name without its last ".type"
YString YGetFileExtension(const YString& path);
YString YChangeFileExtension(const YString& path, std::u16string_view extension);
