/*
 * Reads mark-up from front to back and reports it through OnText, OnElement and OnEncoding. rest_
 * is a view of what is still unread, and each Read method removes what it has used. Parse takes
 * text and tags in turn until the input ends or a callback answers true, which is passed up to
 * stop it. Names go through a small cache, whose entries point into the text, so the text must
 * stay alive while it is parsed.
 */
#include "io/YMLParser.h"

#include <algorithm>
#include <array>
#include <functional>

#include "core/YException.h"
#include "io/YInvalidFile.h"
#include "io/YMLEntities.h"

namespace {

constexpr size_t kKnownNames = 256;
constexpr int kMaxAttributes = 10'000'000;  // in a document; each takes much more memory than text

// The cast keeps bytes from 128 on, parts of longer UTF-8 characters, from being negative and
// counting as white space.
bool IsSpace(char c) { return static_cast<unsigned char>(c) <= ' '; }
bool IsLineEnd(char c) { return c == '\n' || c == '\r' || c == '\0'; }

constexpr auto kEndsToken = [] {  // by byte; most of a document is read through it
    std::array<bool, 256> ends{};
    for (int byte = 0; byte <= ' '; byte++)
        ends[static_cast<size_t>(byte)] = true;
    for (const char delimiter : {'<', '>', '"', '/', '!', '='})
        ends[static_cast<size_t>(delimiter)] = true;
    return ends;
}();

// The '\0' that Peek answers at the end counts as white space, not as a delimiter. ReadTag then
// tries a start tag and fails for want of a name.
bool IsDelimiter(char c) { return !IsSpace(c) && kEndsToken[static_cast<unsigned char>(c)]; }

// Joins the words by single blanks; white space at either end becomes one, too.
std::string CollapseSpaces(std::string_view text) {
    std::string collapsed;
    collapsed.reserve(text.size());
    bool spaceBefore = false;
    for (char c : text) {
        if (!IsSpace(c))
            collapsed += c;
        else if (!spaceBefore)
            collapsed += ' ';
        spaceBefore = IsSpace(c);
    }
    return collapsed;
}

YString DecodeText(std::string_view text) {
    std::string decoded = CollapseSpaces(text);
    YMLEntities::Decode(decoded);
    return YString(decoded);
}

YString DecodeValue(std::string_view value) {
    char16_t plain[64];  // nearly all values are short and hold nothing but ASCII
    if (value.size() <= std::size(plain)) {
        bool isPlain = true;
        for (size_t i = 0; i < value.size(); i++) {
            const auto byte = static_cast<unsigned char>(value[i]);
            // A control character, a byte from 128 on or an "&" needs the slower way below.
            isPlain &= byte >= ' ' && byte < 128 && byte != '&';
            plain[i] = byte;
        }
        if (isPlain)
            return YString(std::u16string_view(plain, value.size()));
    }
    std::string decoded(value);
    // Before decoding, so that raw line ends vanish while a line feed written as "&#10;" is kept.
    std::erase_if(decoded, IsLineEnd);
    YMLEntities::Decode(decoded);
    return YString(decoded);
}

}  // namespace

bool YMLParser::IsName(std::u16string_view name) {
    const auto ends = [](char16_t c) { return c < kEndsToken.size() && kEndsToken[c]; };
    // A leading "?" is refused because ReadStartTag would take such an element for an instruction
    // like "<?xml".
    return !name.empty() && name[0] != u'?' && std::ranges::none_of(name, ends);
}

bool YMLParser::Parse(std::string_view utf8) {
    rest_ = utf8;
    attributeCount_ = 0;
    ForgetNames();
    bool anyMarkup = false;
    while (!ReadText() && !rest_.empty()) {
        anyMarkup = true;
        if (ReadTag())
            break;
    }
    // The entries point into text that may not outlive this call.
    names_.reset();
    return anyMarkup;
}

bool YMLParser::ReadText() {
    const std::string_view text = rest_.substr(0, rest_.find('<'));
    rest_.remove_prefix(text.size());
    return !text.empty() && OnText(DecodeText(text));
}

bool YMLParser::ReadTag() {
    rest_.remove_prefix(1);
    const char next = Peek();
    if (next == '/')
        return ReadEndTag();
    if (next == '!')
        return ReadDeclaration();
    if (!IsDelimiter(next))
        return ReadStartTag();
    rest_.remove_prefix(1);
    return false;
}

bool YMLParser::ReadStartTag() {
    const YString name = FindName(ReadToken());
    if (name.IsEmpty())
        YRaiseInvalidFile(u"No element name found.");
    const bool closesItself = ReadAttributes();
    SortAttributes();
    // "<a/>" is reported as a start and then an end; if the start already answers true, the end is
    // left out.
    if (name[0] != u'?')
        return OnElement(name, attributes_, false) || (closesItself && OnElement(name, {}, true));

    for (const YAttribute& attribute : attributes_)
        if (YSameName(attribute.name, u"encoding")) {
            // Parsing continues with whatever text OnEncoding answers in place of the unread rest.
            rest_ = OnEncoding(attribute.value, rest_);
            ForgetNames();  // they lie in the former text, which may be gone
        }
    return false;
}

bool YMLParser::ReadEndTag() {
    rest_.remove_prefix(1);
    const YString name = FindName(ReadToken());
    Expect('>', u"Invalid closing element syntax.");
    return OnElement(name, {}, true);
}

bool YMLParser::ReadDeclaration() {
    rest_.remove_prefix(1);
    const char next = Peek();
    if (next == '[')
        return ReadSection();
    // A comment may contain ">", so it ends only at "-->"; other declarations end at the first
    // ">".
    ReadUntil(next == '-' ? "-->" : ">");
    return false;
}

bool YMLParser::ReadSection() {
    rest_.remove_prefix(1);
    // Stands behind "<![", so what precedes the next "[" is the section's kind. Sections other
    // than CDATA are read, too, but only to get past them. References in the text are not decoded.
    const bool isText = YSameName(YString(ReadUntil("[")).TrimmedCopy(), u"CDATA");
    const YString text = YString(CollapseSpaces(ReadUntil("]]>"))).TrimmedCopy();
    return isText && !text.IsEmpty() && OnText(text);
}

bool YMLParser::ReadAttributes() {
    attributes_.clear();
    for (;;) {
        const char next = Peek();
        if (next == '>') {
            rest_.remove_prefix(1);
            return false;
        }
        if (next == '/') {
            rest_.remove_prefix(1);
            Expect('>', u"Invalid element finishing sequence.");
            return true;
        }
        if (IsDelimiter(next))
            YRaiseInvalidFile(u"Special character found where attribute expected.");
        const YString name = FindName(ReadToken());
        // The closing "?>" of an instruction arrives here as a name that begins with "?".
        if (name.View().starts_with(u'?')) {
            Expect('>', u"Invalid special element sequence.");
            return true;
        }
        if (Peek() != '=')
            YRaiseInvalidFile(u"Invalid character found where attribute expected.");
        rest_.remove_prefix(1);
        if (++attributeCount_ > kMaxAttributes)
            YRaise(YErrorCode::Data, u"The document is too large.");
        YString value = ReadValue();
        // A name can become empty when FindName removes its broken bytes. Its value had to be read
        // all the same to get past it.
        if (!name.IsEmpty())
            attributes_.push_back({name, std::move(value)});
    }
}

YString YMLParser::ReadValue() {
    const char quote = Peek();
    if (quote != '"' && quote != '\'')
        return DecodeValue(ReadToken());
    rest_.remove_prefix(1);
    return DecodeValue(ReadUntil({&quote, 1}));
}

void YMLParser::SortAttributes() {
    const auto isBefore = [](const YAttribute& a, const YAttribute& b) {
        return YString::CompareNoCase(a.name, b.name) < 0;
    };
    // Looks for neighbours that are not strictly ascending, which finds wrong order and repeated
    // names alike.
    if (std::ranges::adjacent_find(attributes_, std::not_fn(isBefore)) == attributes_.end())
        return;  // saved documents are sorted already
    // Of repeated names the last one wins. From a=1 b=2 a=3, reversing and stable sorting make a=3
    // a=1 b=2, and unique keeps a=3 b=2.
    std::ranges::reverse(attributes_);
    std::ranges::stable_sort(attributes_, isBefore);
    const auto repeated = std::ranges::unique(attributes_, std::not_fn(isBefore));
    attributes_.erase(repeated.begin(), repeated.end());
}

// Also removes the white space before the character it answers, but not the character itself.
char YMLParser::Peek() {
    const auto* next = std::ranges::find_if_not(rest_, IsSpace);
    rest_.remove_prefix(static_cast<size_t>(next - rest_.begin()));
    return rest_.empty() ? '\0' : rest_.front();
}

void YMLParser::Expect(char character, const YString& otherwise) {
    if (Peek() != character)
        YRaiseInvalidFile(otherwise);
    rest_.remove_prefix(1);
}

std::string_view YMLParser::ReadToken() {
    Peek();
    // The token is empty when a delimiter or the end comes next, and callers have to expect that.
    const auto* end = std::ranges::find_if(rest_, [](char c) { return kEndsToken[static_cast<unsigned char>(c)]; });
    const std::string_view token(rest_.begin(), end);
    rest_.remove_prefix(token.size());
    return token;
}

std::string_view YMLParser::ReadUntil(std::string_view stop) {
    const size_t end = rest_.find(stop);
    if (end == rest_.npos)
        YRaiseInvalidFile(u"No ending delimiter found.");
    const std::string_view text = rest_.substr(0, end);
    rest_.remove_prefix(end + stop.size());
    return text;
}

// Fresh entries have an empty key, which never matches because FindName turns empty names away
// first.
void YMLParser::ForgetNames() { names_ = std::make_unique<KnownName[]>(kKnownNames); }

YString YMLParser::FindName(std::string_view utf8) {
    if (utf8.empty())
        return {};
    // Length, first and last byte are quick to get: "id" gives 2 * 53 + 105 * 7 + 100 * 31 = 3941
    // and so place 101. Names that share a place only displace each other, since the whole name is
    // compared.
    const size_t hash =
        utf8.size() * 53 + static_cast<unsigned char>(utf8.front()) * 7 + static_cast<unsigned char>(utf8.back()) * 31;
    KnownName& known = names_[hash % kKnownNames];
    if (known.utf8 != utf8) {
        // Only what can be written and read again: broken bytes hide delimiters, and halves of characters become
        // nothing.
        std::string name = YString(utf8).ToUtf8();
        // Replacing broken bytes may bring delimiters to light that ReadToken could not see, so
        // they are removed from the name.
        std::erase_if(name, [](char c) { return kEndsToken[static_cast<unsigned char>(c)]; });
        known = {utf8, YString(name)};
    }
    return known.name;
}
