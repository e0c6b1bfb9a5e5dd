#include <algorithm>

#include "io/YDocumentEncoding.h"
#include "io/YMLEntities.h"
#include "io/YStdFileStream.h"
#include "io/YXMLItem.h"
#include "io/YZLibStream.h"

namespace {

constexpr int kMaxIndent = 32;
constexpr size_t kLineLength = 60;  // texts go on in the next line at the first blank behind it

class Writer {
public:
    explicit Writer(YXMLLayout layout) : isIndented_(layout == YXMLLayout::Indented) {}

    void Write(const YXMLItem& item, int depth) {
        if (item.GetName().IsEmpty())
            YRaise(u"XML entity cannot have empty name.");
        const std::string name = item.GetName().ToUtf8();
        Indent(depth);
        utf8 += '<';
        utf8 += name;
        for (const YAttribute& attribute : item.GetAttributes())
            WriteAttribute(attribute);
        if (item.GetSubItems().empty() && item.GetText().IsEmpty()) {
            utf8 += "/>";
        } else {
            utf8 += '>';
            WriteContent(item, depth);
            Indent(depth);
            utf8 += "</";
            utf8 += name;
            utf8 += '>';
        }
        if (isIndented_ || depth < 2)
            utf8 += '\n';
    }

    std::string utf8;

private:
    void Indent(int depth) {
        if (isIndented_)
            utf8.append(static_cast<size_t>(depth), '\t');
    }

    void WriteAttribute(const YAttribute& attribute) {
        utf8 += ' ';
        utf8 += attribute.name.ToUtf8();
        utf8 += "=\"";
        YMLEntities::Escape(attribute.value, utf8);
        utf8 += '"';
    }

    void WriteContent(const YXMLItem& item, int depth) {
        if (isIndented_) {
            utf8 += '\n';
            WriteLines(item.GetText(), depth + 1);
        } else {
            YMLEntities::Escape(item.GetText(), utf8);
        }
        for (const auto& subItem : item.GetSubItems())
            Write(*subItem, isIndented_ ? std::min(depth + 1, kMaxIndent) : depth + 1);
    }

    void WriteLines(std::u16string_view text, int depth) {
        while (!text.empty()) {
            const size_t end = std::min(text.find(u' ', kLineLength), text.size());
            Indent(depth);
            YMLEntities::Escape(text.substr(0, end), utf8);
            utf8 += '\n';
            text.remove_prefix(std::min(end + 1, text.size()));
        }
    }

    bool isIndented_;
};

}  // namespace

void YXMLItem::Save(YStream& stream, YXMLLayout layout, const YString& encoding) const {
    Writer writer(layout);
    writer.utf8 = "<?xml version=\"1.0\" encoding=\"" + encoding.ToUtf8() + "\"?>\n";
    writer.Write(*this, 0);
    const std::string bytes = YEncodeDocument(std::move(writer.utf8), encoding);
    stream.Write(bytes.data(), bytes.size());
}

void YXMLItem::SaveFile(const YString& path, YXMLLayout layout, const YString& encoding) const {
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    Save(file, layout, encoding);
    file.Close();
}

void YXMLItem::SaveCompressed(YStream& stream, const YString& encoding) const {
    YZLibStream compressed(stream, YZLibStream::Mode::Compress);
    Save(compressed, YXMLLayout::Compact, encoding);
    compressed.Finish();
}

void YXMLItem::SaveCompressedFile(const YString& path, const YString& encoding) const {
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    SaveCompressed(file, encoding);
    file.Close();
}
