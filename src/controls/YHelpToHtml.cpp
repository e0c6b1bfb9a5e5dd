#include "controls/YHelpToHtml.h"

#include <algorithm>

#include "controls/YContentData.h"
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

// How people call an icon, where its own name isn't the word for it.
constexpr struct {
    std::u16string_view icon, name;
} kIconNames[] = {{u"left", u"left arrow"}, {u"right", u"right arrow"},  {u"up", u"up arrow"},
                  {u"down", u"down arrow"}, {u"clipboardcopy", u"copy"}, {u"clipboardpaste", u"paste"}};

YString GetIconName(std::span<const YAttribute> attributes) {
    for (const YAttribute& attribute : attributes) {
        if (!YSameName(attribute.name, u"icon"))
            continue;
        for (const auto& [icon, name] : kIconNames)
            if (YSameName(attribute.value, icon))
                return YString::FromConstant(name);
        return YEscapeMarkup(attribute.value.ToLower());
    }
    return {};
}

class Converter : YMLParser {
public:
    explicit Converter(const YString& picture) : picture_(picture) {}
    YString Convert(const YString& help) {
        Parse(help);
        return html_;
    }

private:
    bool OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) override {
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
            else
                StartName(GetIconName(attributes));
        }
        return false;
    }
    bool OnText(const YString& text) override {
        const YString trimmed = text.TrimmedCopy();
        if (trimmed.View().starts_with(u"button"))  // other ones say their name themselves
            html_.Append(icon_);
        html_.Append(YEscapeMarkup(text));
        if (trimmed.IsEmpty())
            return false;
        icon_ = {};
        endsSentence_ = std::u16string_view(u".!?").find(trimmed[trimmed.GetLength() - 1]) != std::u16string_view::npos;
        endsWithArticle_ = YSameName(trimmed.Mid(trimmed.GetLength() - 3, 3), u"the");
        return false;
    }

    // An icon within a sentence: "the save" button.
    void StartName(const YString& icon) {
        if (!endsWithArticle_)
            html_.Append(endsSentence_ ? YString(u"The") : YString(u"the"));
        icon_ = endsWithArticle_ ? icon : u" " + icon;
        endsSentence_ = endsWithArticle_ = false;
    }

    const YString& picture_;
    YString icon_;  // its name, until the text behind it shows whether it needs one
    YString html_;
    bool endsSentence_ = true;
    bool endsWithArticle_ = false;
};

}  // namespace

YString YHelpToHtml(const YString& help, const YString& picture) {
    try {
        return Converter(picture).Convert(help);
    } catch (const YException&) {  // no mark-up: a text that came with a preset
        return YEscapeMarkup(help);
    }
}
