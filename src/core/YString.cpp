/*
 * Keeps a text as a pointer, a length and an owned flag; owned characters stand behind a counted
 * header that copies share. Methods that write get their memory from Unshare, which makes the
 * block this text's own, and those that change the length then set it and the new terminator
 * themselves. The trims and filters look for something to change first, so an untouched text stays
 * shared. The path helpers at the end build on Mid and on searches that give -1 for nothing found.
 */
#include "core/YString.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>
#include <new>
#include <ostream>

#include "core/YCharFilter.h"
#include "core/YUtf.h"

// Stands in front of the characters of an owned text.
struct YString::Block {
    std::atomic<int32_t> users;
    uint32_t room;  // characters, terminator included

    // The characters follow the header in the same allocation, so one free ends both.
    char16_t* Text() { return reinterpret_cast<char16_t*>(this + 1); }
};

namespace {

// Takes in the control characters as well, but not wider spaces such as U+00A0.
bool IsSpace(char16_t c) { return c <= u' '; }
bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }
char16_t Lower(char16_t c) { return c >= u'A' && c <= u'Z' ? c + 32 : c; }
char16_t Upper(char16_t c) { return c >= u'a' && c <= u'z' ? c - 32 : c; }

bool EqualNoCase(std::u16string_view a, std::u16string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

}  // namespace

// Steps back from the characters to their header. Valid only while owned_ is true, since a
// constant has no header.
YString::Block* YString::GetBlock() const { return reinterpret_cast<Block*>(const_cast<char16_t*>(text_)) - 1; }

YString::YString(std::u16string_view text) {
    // An empty text keeps pointing at the constant u"" and allocates nothing.
    if (!text.empty())
        Append(text);
}

YString::YString(std::string_view utf8) : YString(std::u16string_view(YUtf16FromUtf8(utf8))) {}

YString::YString(const YString& other) noexcept : text_(other.text_), length_(other.length_), owned_(other.owned_) {
    // Relaxed is enough: the other text is a user already, so the count can't reach zero
    // meanwhile.
    if (owned_)
        GetBlock()->users.fetch_add(1, std::memory_order_relaxed);
}

// Takes over the other's place in the user count. Without the reset below, both destructors would
// give up the same place.
YString::YString(YString&& other) noexcept : text_(other.text_), length_(other.length_), owned_(other.owned_) {
    other.text_ = u"";
    other.length_ = 0;
    other.owned_ = false;
}

YString& YString::operator=(const YString& other) noexcept { return *this = YString(other); }

// The swap hands the old text to the source, whose destructor releases it; moving a text to itself
// changes nothing.
YString& YString::operator=(YString&& other) noexcept {
    std::swap(text_, other.text_);
    std::swap(length_, other.length_);
    std::swap(owned_, other.owned_);
    return *this;
}

// Leaves text_ and owned_ as they are, so the caller must be ending or about to overwrite them.
// Whoever takes the count from 1 to 0 frees the block.
void YString::Release() noexcept {
    Block* block = GetBlock();
    if (block->users.fetch_sub(1, std::memory_order_acq_rel) == 1)
        std::free(block);
}

// Returns characters that no other text uses. A sole user with enough room keeps its block;
// otherwise the size goes up to a power of two, so that repeated appending seldom allocates.
// Adding one character to three needs 5 with the terminator: 8 + 10 = 18 bytes become 32, which is
// room for 12. Pointers taken from the text earlier may be dead afterwards.
char16_t* YString::Unshare(size_t room) {
    const size_t needed = std::max<size_t>(room, length_) + 1;
    // Acquire pairs with the decrement in Release: what a former user did with the block is over
    // before this text writes to it.
    const bool alone = owned_ && GetBlock()->users.load(std::memory_order_acquire) == 1;
    if (alone && GetBlock()->room >= needed)
        return const_cast<char16_t*>(text_);

    const size_t size = std::bit_ceil(sizeof(Block) + needed * sizeof(char16_t));
    // realloc carries header and characters along. When it fails, the old block still stands and
    // the throw leaves the text as it was.
    void* memory = alone ? std::realloc(GetBlock(), size) : std::malloc(size);
    if (!memory)
        throw std::bad_alloc();
    Block* block = static_cast<Block*>(memory);
    if (!alone) {
        new (block) Block{{1}, 0};
        std::memcpy(block->Text(), text_, length_ * sizeof(char16_t));
        // Only now, with the characters copied, may the old block go.
        if (owned_)
            Release();
    }
    block->room = static_cast<uint32_t>((size - sizeof(Block)) / sizeof(char16_t));
    block->Text()[length_] = 0;
    text_ = block->Text();
    owned_ = true;
    return block->Text();
}

void YString::Reserve(int characters) { Unshare(static_cast<size_t>(std::max(characters, 0))); }

std::string YString::ToUtf8() const { return YUtf8FromUtf16(View()); }

std::string YString::ToAscii() const {
    std::string ascii(length_, '\0');
    std::ranges::transform(View(), ascii.begin(), [](char16_t c) { return static_cast<char>(YFoldAccent(c)); });
    return ascii;
}

YString& YString::Append(std::u16string_view text) { return Insert(GetLength(), text); }

YString& YString::AppendChar(char16_t character) {
    char16_t* end = Unshare(length_ + 1) + length_;
    end[0] = character;
    end[1] = 0;
    length_++;
    return *this;
}

YString& YString::AppendRepeatedChar(char16_t character, int count) {
    if (count > 0)
        Append(std::u16string(static_cast<size_t>(count), character));
    return *this;
}

// Moves the tail up together with its terminator and fills the gap: "XY" at 1 in "abcd" moves four
// characters from 1 to 3 and gives "aXYbcd".
YString& YString::Insert(int position, std::u16string_view text) {
    if (text.empty())
        return *this;
    // The extra user forces Unshare to build a new block, so the view still points at living,
    // unchanged characters during the copy below.
    const YString keep = text.data() >= text_ && text.data() <= text_ + length_ ? *this : YString();  // part of itself
    const size_t at = static_cast<size_t>(std::clamp(position, 0, GetLength()));
    char16_t* characters = Unshare(length_ + text.size());
    std::memmove(characters + at + text.size(), characters + at, (length_ - at + 1) * sizeof(char16_t));
    std::memcpy(characters + at, text.data(), text.size() * sizeof(char16_t));
    length_ += static_cast<uint32_t>(text.size());
    return *this;
}

// Moves the rest down with its terminator. A range that starts outside the text, or an empty one,
// returns before Unshare; the trims rely on that when they find nothing.
void YString::Remove(int index, int count) {
    if (index < 0 || index >= GetLength() || count <= 0)
        return;
    count = std::min(count, GetLength() - index);
    char16_t* at = Unshare(length_) + index;
    std::memmove(at, at + count, (length_ - index - count + 1) * sizeof(char16_t));
    length_ -= static_cast<uint32_t>(count);
}

// The result grows apart from this text, so the replacement may be a view into it.
int YString::ReplaceChar(char16_t character, std::u16string_view replacement) {
    int replaced = 0;
    YString result;
    for (char16_t c : View()) {
        if (c == character) {
            result.Append(replacement);
            replaced++;
        } else {
            result.AppendChar(c);
        }
    }
    if (replaced)
        *this = std::move(result);
    return replaced;
}

// The search goes on behind each match in the old text, so a replacement that contains the
// searched text isn't replaced again. FindNoCase gives -1 for an empty search text, which keeps
// this loop from running forever.
int YString::ReplaceAllNoCase(std::u16string_view find, std::u16string_view replacement) {
    int replaced = 0;
    int done = 0;
    YString result;
    for (int at; (at = FindNoCase(find, done)) >= 0; replaced++) {
        result.Append(View().substr(done, at - done)).Append(replacement);
        done = at + static_cast<int>(find.size());
    }
    if (replaced)
        *this = std::move(result.Append(View().substr(done)));
    return replaced;
}

// Asks about some characters twice, so keep must give the same answer for the same character.
template <class Keep>
void YString::KeepIf(Keep keep) {
    const auto dropped = std::ranges::find_if_not(View(), keep);
    if (dropped == View().end())
        return;
    char16_t* characters = Unshare(length_);
    char16_t* end = std::remove_if(characters, characters + length_, [&](char16_t c) { return !keep(c); });
    *end = 0;
    length_ = static_cast<uint32_t>(end - characters);
}

// With the right end gone first, TrimLeft has fewer characters to move.
void YString::Trim() {
    TrimRight();
    TrimLeft();
}

void YString::TrimLeft() { Remove(0, static_cast<int>(std::ranges::find_if_not(View(), IsSpace) - View().begin())); }

void YString::TrimRight() {
    int length = GetLength();
    while (length > 0 && IsSpace(text_[length - 1]))
        length--;
    Remove(length, GetLength() - length);
}

YString YString::TrimmedCopy() const {
    YString copy = *this;
    copy.Trim();
    return copy;
}

void YString::TrimLeftSpacesAndDigits() {
    int start = 0;
    while (start < GetLength() && (IsSpace(text_[start]) || IsDigit(text_[start])))
        start++;
    Remove(0, start);
}

void YString::TrimRightSpacesAndDigits() {
    int length = GetLength();
    while (length > 0 && (IsSpace(text_[length - 1]) || IsDigit(text_[length - 1])))
        length--;
    Remove(length, GetLength() - length);
}

void YString::RemoveControlCharacters() {
    KeepIf([](char16_t c) { return c > 31 || c == u'\t' || c == u'\n'; });
}

void YString::RemoveWhiteSpace() {
    KeepIf([](char16_t c) { return !IsSpace(c); });
}

void YString::ReplaceControlCharsBySpaces() {
    // Whichever Unshare runs second returns the same pointer, as the block is this text's own by
    // then.
    if (std::ranges::any_of(View(), [](char16_t c) { return c < u' '; }))
        std::replace_if(Unshare(length_), Unshare(length_) + length_, IsSpace, u' ');
}

void YString::Filter(const YCharFilter& filter) {
    KeepIf([&](char16_t c) { return filter.Accepts(c); });
}

YString YString::ToUpper() const {
    YString copy = *this;
    // Parts the copy from the block it shares with this text before anything is written.
    char16_t* characters = copy.Unshare(length_);
    std::transform(characters, characters + length_, characters, Upper);
    return copy;
}

YString YString::ToLower() const {
    YString copy = *this;
    char16_t* characters = copy.Unshare(length_);
    std::transform(characters, characters + length_, characters, Lower);
    return copy;
}

// A range that covers the whole text gives a sharing copy; a shorter one gets characters of its
// own, and substr cuts a count that goes past the end.
YString YString::Mid(int start, int count) const {
    if (start < 0 || start >= GetLength() || count <= 0)
        return {};
    if (start == 0 && count >= GetLength())
        return *this;
    return YString(View().substr(start, count));
}

int YString::FindChar(char16_t character, int start) const {
    if (start < 0 || start >= GetLength())
        return -1;
    return static_cast<int>(View().find(character, start));
}

// The cast turns npos into -1; a start beyond the end begins at the last character.
int YString::FindLastChar(char16_t character, int start) const {
    return start < 0 ? -1 : static_cast<int>(View().rfind(character, start));
}

// Folds ASCII case but not accents. When the searched text is the longer one, last is negative and
// the loop doesn't run.
int YString::FindNoCase(std::u16string_view text, int start) const {
    const int last = GetLength() - static_cast<int>(text.size());
    if (text.empty() || start < 0)
        return -1;
    for (int at = start; at <= last; at++)
        if (EqualNoCase(View().substr(at, text.size()), text))
            return at;
    return -1;
}

bool YString::IsAllDigits() const { return std::ranges::all_of(View(), IsDigit); }

std::ostream& operator<<(std::ostream& out, const YString& text) { return out << text.ToUtf8(); }

YString YJoinWithDash(const YString& a, const YString& b) {
    if (a.IsEmpty() || b.IsEmpty())
        return a.IsEmpty() ? b : a;
    return a + u" - " + b;
}

int YFindLastSeparator(std::u16string_view path) {
    return static_cast<int>(path.find_last_of(path.starts_with(u'/') ? u"/" : u"/\\"));
}

// Without a separator, -1 + 1 is 0 and the whole path is the name.
YString YGetFileName(const YString& path) { return path.Mid(YFindLastSeparator(path) + 1, path.GetLength()); }

YString YRemoveFileExtension(const YString& path) {
    // Cutting the folders off first keeps a dot in a folder's name from counting.
    const YString name = YGetFileName(path);
    const int dot = name.FindLastChar(u'.');
    return dot < 0 ? name : name.Mid(0, dot);
}

YString YGetFileExtension(const YString& path) {
    const YString name = YGetFileName(path);
    const int dot = name.FindLastChar(u'.');
    return dot < 0 ? YString() : name.Mid(dot + 1, name.GetLength());
}

// The dot must stand behind the last separator: in "a.b/c" it is at 1 and the separator at 3, so
// "txt" gives "a.b/c.txt". The extension is passed without its dot.
YString YChangeFileExtension(const YString& path, std::u16string_view extension) {
    const int dot = path.FindLastChar(u'.');
    return path.Mid(0, dot > YFindLastSeparator(path) ? dot : path.GetLength()) + u"." + extension;
}
