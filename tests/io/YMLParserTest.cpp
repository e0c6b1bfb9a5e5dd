/*
 * Runs the markup parser over short texts and compares what it reports with an expected
 * transcript, then checks the message of each kind of syntax error. The parser calls OnElement and
 * OnText while Parse runs, and the listener turns these calls into one string, so order and
 * content are compared together.
 */
#include "io/YMLParser.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/YException.h"

namespace {

// Writes down what it hears: "+name a=1;", "-name" and "'text'".
class Listener : public YMLParser {
public:
    std::string heard;

protected:
    // Returning true ends the parsing: "<a><stop/><b>" is heard as "+a+stop", with neither "-stop"
    // nor "+b" after it. An element that closes itself is otherwise reported twice, first opening
    // and then closing.
    bool OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) override {
        heard += (closing ? "-" : "+") + name.ToUtf8();
        for (const YAttribute& attribute : attributes)
            heard += " " + attribute.name.ToUtf8() + "=" + attribute.value.ToUtf8() + ";";
        return name == u"stop";
    }
    bool OnText(const YString& text) override {
        heard += "'" + text.ToUtf8() + "'";
        return false;
    }
};

}  // namespace

TEST(MarkUp, TellsTagsAndTexts) {
    // Attribute names match without regard to case and the last one wins, so x=1, x=2 and X=3
    // leave only X=3. A character reference that can't be resolved stays as it was written.
    // 4294967329 is 2^32 + 33 and would turn into "!" if the number wrapped at 32 bits. White
    // space shrinks to one space, but a line break written as &#10; stays.
    struct {
        YString text;
        const char* heard;
    } cases[] = {
        {u"<p><b>Tablet</b> mode<p>Good", "+p+b'Tablet'-b' mode'+p'Good'"},
        {u"<td padding=0 valign=center >1</td>", "+td padding=0; valign=center;'1'-td"},
        {u"<img icon = \"a b\" id=x/>", "+img icon=a b; id=x;-img"},
        {u"a \n\t b <i> c", "'a b '+i' c'"},
        {u"<a x='1' x=2 X=\"3\">", "+a X=3;"},
        {u"<a b=/><c d=>", "+a b=;-a+c d=;"},
        {u"<a x=\"1\r\n 2\"/>", "+a x=1 2;-a"},
        {u"<a x='1 > \"0\"' y=\"'\"/>", "+a x=1 > \"0\"; y=';-a"},
        {u"R&amp;B &lt;&GT; &amp;lt; AT&T &#10;|", "'R&B <> &lt; AT&T \n|'"},
        {u"&lt", "'<'"},
        {u"&#233;&#xe9;&#xE9;&#0233; &#8364;&#127925;&#x1F3B5; &#101;&#09;|", "'éééé €\U0001F3B5\U0001F3B5 e\t|'"},
        {u"&#0;&#x1F;&#xD83C;&#xDFB5;&#99999999;&#x110000;&#4294967329;&#100000000;&#-1;&#x;&#;&#",
         "'&#0;&#x1F;&#xD83C;&#xDFB5;&#99999999;&#x110000;&#4294967329;&#100000000;&#-1;&#x;&#;&#'"},
        {u"<?xml version=\"1.0\"?><!DOCTYPE a><!-- <b> -- --><![CDATA[ 1 < 2 &amp; ]]>", "'1 < 2 &amp;'"},
        {u"<![IGNORE[ <b> ]]>Größe \u20ac", "'Größe €'"},
        {u"<a><stop/><b>", "+a+stop"},
        {u"1 > 0 / 2 = \"x\"!", "'1 > 0 / 2 = \"x\"!'"},
        {u"", ""},
    };
    for (const auto& [text, heard] : cases) {
        Listener listener;
        listener.Parse(text);
        EXPECT_EQ(listener.heard, heard) << text;
    }
}

TEST(MarkUp, SaysWhatIsWrong) {
    // An element left open is no error to the parser, so only broken syntax is listed here.
    struct {
        YString text;
        const char* message;
    } cases[] = {
        {u"text <", "No element name found."},
        {u"<a / b>", "Invalid element finishing sequence."},
        {u"<a \"b\">", "Special character found where attribute expected."},
        {u"<a b>", "Invalid character found where attribute expected."},
        {u"<a b=1", "Invalid character found where attribute expected."},
        {u"<?xml ? a>", "Invalid special element sequence."},
        {u"</a b>", "Invalid closing element syntax."},
        {u"<a b=\"1>", "No ending delimiter found."},
        {u"<!-- a >", "No ending delimiter found."},
    };
    for (const auto& [text, message] : cases) {
        try {
            Listener().Parse(text);
            ADD_FAILURE() << text;
        } catch (const YException& failure) {
            EXPECT_EQ(failure.what(), std::string("Invalid file contents. ") + message) << text;
        }
    }
}
