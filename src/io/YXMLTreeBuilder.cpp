/*
 * Builds a tree from what the mark-up parser reports. Opening tags add an item and step into it,
 * closing tags step back to the parent, and text goes to the item that is open at that moment. The
 * depth rises and falls with current_; it is back at zero when the root is closed, by which
 * IsComplete tells a whole document from one that was cut off.
 */
#include "io/YXMLTreeBuilder.h"

#include <iterator>

#include "io/YEncoding.h"
#include "io/YInvalidFile.h"

bool YXMLTreeBuilder::OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) {
    if (!closing) {
        Open(name, attributes);
        return false;
    }
    // No item is open when a closing tag comes before the first element.
    if (!current_ || !YSameName(current_->name_, name))
        YRaiseInvalidFile(u"Invalid closing element name.");
    current_ = current_->parent_;
    depth_--;
    return depth_ == 0;  // nothing counts behind the root
}

void YXMLTreeBuilder::Open(const YString& name, std::span<YAttribute> attributes) {
    // The old value is compared, so the 1001st level raises. The counter has risen by then, which
    // keeps IsComplete false.
    if (depth_++ == YXMLItem::kMaxDepth)
        YRaiseInvalidFile(u"Too many elements stand inside each other.");
    if (++count_ > YXMLItem::kMaxCount)
        YRaise(YErrorCode::Data, u"The document is too large.");
    // The first element fills the caller's root instead of adding a child to it.
    if (current_)
        current_ = &current_->AddSubItem(name);
    else
        current_ = &root_;
    current_->name_ = name;
    current_->attributes_.assign(std::make_move_iterator(attributes.begin()),
                                 std::make_move_iterator(attributes.end()));
    hasElement_ = true;
}

bool YXMLTreeBuilder::OnText(const YString& text) {
    const YString trimmed = text.TrimmedCopy();
    if (trimmed.IsEmpty())
        return false;
    if (!current_)
        YRaise(YErrorCode::Data, u"Text outside of any element.");
    // Pieces of text around sub-items are joined by one blank: "one", an element and "two" give
    // "one two".
    if (current_->text_.IsEmpty())
        current_->text_ = trimmed;
    else
        current_->text_.Append(u" ").Append(trimmed);
    return false;
}

std::string_view YXMLTreeBuilder::OnEncoding(const YString& name, std::string_view rest) {
    // A declaration counts only before the first element, and only until a text has been
    // converted.
    if (hasElement_ || !converted_.empty())
        return rest;
    if (YSameName(name, u"us-ascii") || YSameName(name, u"ascii"))
        return rest;  // UTF-8 without the other characters, which stand there as numbers
    const YEncoding::Codec& codec = YEncoding::FindCodec(name);
    if (codec.GetName() == u"utf8" || codec.GetName() == u"utf16")  // UTF-16 was converted by its mark
        return rest;
    // The returned view points into this member, so the text must stay here unchanged while the
    // parser reads on.
    converted_ = codec.Decode(rest).ToUtf8();
    return converted_;
}
