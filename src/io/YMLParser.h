#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/YString.h"

struct YAttribute {
    YString name;
    YString value;
};

// Reads mark-up and calls a derived class for each tag and each piece of text. It needs no root element and takes
// values without quotes. White space in texts counts as one blank; line ends in quoted values are dropped.
class YMLParser {
public:
    virtual ~YMLParser() = default;

    // False when there is no mark-up in the text. What can't be read raises.
    bool Parse(std::string_view utf8);
    bool Parse(const YString& text) { return Parse(text.ToUtf8()); }

    // Whether an element or attribute of this name is read as it was written.
    static bool IsName(std::u16string_view name);

protected:
    // A start tag, or an end tag when it is closing; <br/> is both. The attributes are sorted by name and may be moved
    // away; of two with one name the later one counts. True ends the parse.
    virtual bool OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) = 0;
    // Starts or ends with a blank where white space parts it from the tag. True ends the parse.
    virtual bool OnText(const YString&) { return false; }
    // Behind <?xml encoding="…"?>: answers the rest of the document as UTF-8, which must last until the parse ends.
    virtual std::string_view OnEncoding(const YString&, std::string_view rest) { return rest; }

private:
    struct KnownName {
        std::string_view utf8;  // within the text that is read
        YString name;
    };

    bool ReadText();
    bool ReadTag();
    bool ReadStartTag();
    bool ReadEndTag();
    bool ReadDeclaration();
    bool ReadSection();
    bool ReadAttributes();  // true when the tag closes itself
    YString ReadValue();
    void SortAttributes();

    char Peek();  // the next character that is no white space; 0 at the end
    void Expect(char character, const YString& otherwise);
    std::string_view ReadToken();
    std::string_view ReadUntil(std::string_view stop);  // moves behind the stop, too
    YString FindName(std::string_view utf8);            // names repeat, so their texts are shared
    void ForgetNames();

    std::string_view rest_;
    std::vector<YAttribute> attributes_;
    int attributeCount_ = 0;  // so far in the document
    std::unique_ptr<KnownName[]> names_;
};
