#include "controls/YHelpToHtml.h"

#include <algorithm>

#include "controls/YContentData.h"
#include "io/YMLEntities.h"
#include "io/YMLParser.h"

namespace {

struct Element {
    std::u16string_view tag, opening, closing;
};
constexpr Element kElements[] = {
    {u"p", u"<br />", u""},          {u"l1", u"<h2>", u"</h2>"}, {u"l2", u"<h1>", u"</h1>"},
    {u"l3", u"<h1>", u"</h1>"},      {u"b", u"<b>", u"</b>"},    {u"i", u"<i>", u"</i>"},
    {u"s", u"<small>", u"</small>"}, {u"li", u"<li>", u"</li>"}, {u"hline", u"<hr />", u""},
};
constexpr std::u16string_view kClasses[] = {u"name",      u"shortcut", u"shortcutnop", u"control", u"value", u"range",
                                            u"reference", u"symbol",   u"example",     u"cred",    u"cblue", u"cgreen"};

class Converter : YMLParser {
public:
    explicit Converter(const YString& picture) : picture_(picture) {}
    YString Convert(const YString& help) {
        Parse(help);
        return html_;
    }

private:
    bool OnElement(const YString& name, std::span<YAttribute>, bool closing) override {
        const auto isName = [&](std::u16string_view tag) { return YSameName(name, tag); };
        if (const auto* element = std::ranges::find_if(kElements, isName, &Element::tag);
            element != std::end(kElements)) {
            html_.Append(closing ? element->closing : element->opening);
            endsSentence_ |= isName(u"p");
        } else if (const auto* mark = std::ranges::find_if(kClasses, isName); mark != std::end(kClasses)) {
            html_.Append(closing ? YString(u"</span>") : YFormat(u"<span class=\"{0}\">", YString(*mark)));
        } else if (isName(u"img") && !closing) {
            if (!picture_.IsEmpty())
                html_.Append(picture_);
            else if (!endsWithArticle_)
                html_.Append(endsSentence_ ? YString(u"The") : YString(u"the"));
            endsSentence_ = false;
        }
        return false;
    }
    bool OnText(const YString& text) override {
        html_.Append(YEscapeHtml(text));
        const YString trimmed = text.TrimmedCopy();
        if (trimmed.IsEmpty())
            return false;
        endsSentence_ = std::u16string_view(u".!?").find(trimmed[trimmed.GetLength() - 1]) != std::u16string_view::npos;
        endsWithArticle_ = YSameName(trimmed.Mid(trimmed.GetLength() - 3, 3), u"the");
        return false;
    }

    const YString& picture_;
    YString html_;
    bool endsSentence_ = true;
    bool endsWithArticle_ = false;
};

}  // namespace

YString YEscapeHtml(const YString& text) {
    std::string utf8;
    YMLEntities::Escape(text, utf8);
    return YString(utf8);
}

YString YHelpToHtml(const YString& help, const YString& picture) {
    try {
        return Converter(picture).Convert(help);
    } catch (const YException&) {  // no mark-up: a text that came with a preset
        return YEscapeHtml(help);
    }
}
