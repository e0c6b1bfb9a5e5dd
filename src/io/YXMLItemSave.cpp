/*
 * Writes an item's tree as XML and packs bytes into an item's text. Save has the Writer build the
 * whole document as one UTF-8 string, checks it against the limits, encodes it and only then
 * touches the stream. The other Save functions wrap that one with a file or a compressor.
 * WriteBinary sends bytes through an optional compressor and a hexadecimal stream into the text,
 * and EmbedDocument feeds it a saved document.
 */
#include <algorithm>

#include "io/YEncoding.h"
#include "io/YHexaStream.h"
#include "io/YMLEntities.h"
#include "io/YMemoryStream.h"
#include "io/YStdFileStream.h"
#include "io/YXMLItem.h"
#include "io/YZLibStream.h"

namespace {

// Without this cap, an element 900 levels deep would put 900 tabs before each of its lines.
constexpr int kMaxIndent = 32;
constexpr size_t kLineLength = 60;  // texts go on in the next line at the first blank behind it

// Write and WriteContent call each other down the tree and append to the same string, so the stack
// grows with the depth of the tree.
class Writer {
public:
    explicit Writer(YXMLLayout layout) : isIndented_(layout == YXMLLayout::Indented) {}

    void Write(const YXMLItem& item, int depth) {
        // The root has depth 0, so depths 0 to 999 pass. The tree builder accepts just as many
        // levels, so what is written here doesn't fail there for its depth.
        if (depth == YXMLItem::kMaxDepth)
            YRaise(u"Too many elements stand inside each other.");
        const std::string name = EncodeName(item.GetName());
        count++;
        Indent(depth);
        bytes += '<';
        bytes += name;
        for (const YAttribute& attribute : item.GetAttributes())
            WriteAttribute(attribute);
        if (item.GetSubItems().empty() && item.GetText().IsEmpty()) {
            bytes += "/>";
        } else {
            bytes += '>';
            WriteContent(item, depth);
            Indent(depth);
            bytes += "</";
            bytes += name;
            bytes += '>';
        }
        // In the compact layout, a root with two empty children becomes "<a><b/>", "<c/>" and
        // "</a>", each ending its line; anything deeper runs on without breaks.
        if (isIndented_ || depth < 2)
            bytes += '\n';
    }

    std::string bytes;
    int count = 0;  // of elements

private:
    // A name that can't be read again would cost the whole document.
    static std::string EncodeName(const YString& name) {
        if (name.IsEmpty())
            YRaise(u"XML entity cannot have empty name.");
        if (!YMLParser::IsName(name))
            YRaise(u"\"{0}\" cannot be the name of an XML entity.", name);
        return name.ToUtf8();
    }

    void Indent(int depth) {
        if (isIndented_)
            bytes.append(static_cast<size_t>(std::min(depth, kMaxIndent)), '\t');
    }

    void WriteAttribute(const YAttribute& attribute) {
        bytes += ' ';
        bytes += EncodeName(attribute.name);
        bytes += "=\"";
        YMLEntities::Escape(attribute.value, bytes);
        bytes += '"';
    }

    void WriteContent(const YXMLItem& item, int depth) {
        if (isIndented_) {
            bytes += '\n';
            WriteLines(item.GetText(), depth + 1);
        } else {
            YMLEntities::Escape(item.GetText(), bytes);
        }
        // The text stands before all sub-items, wherever its pieces stood between them in a
        // document that was read.
        for (const auto& subItem : item.GetSubItems())
            Write(*subItem, depth + 1);
    }

    void WriteLines(std::u16string_view text, int depth) {
        while (!text.empty()) {
            // In a text of 100 characters with blanks at 55 and 63, the search starts at 60 and
            // finds 63: the line gets 63 characters and the next one the 36 behind the blank.
            // Without a further blank, find returns npos, and the minimum takes the whole rest.
            const size_t end = std::min(text.find(u' ', kLineLength), text.size());
            Indent(depth);
            YMLEntities::Escape(text.substr(0, end), bytes);
            bytes += '\n';
            // The blank at the break is dropped, as the line break takes its place. The minimum
            // matters for the last line, where end + 1 would lie behind the text.
            text.remove_prefix(std::min(end + 1, text.size()));
        }
    }

    bool isIndented_;
};

}  // namespace

void YXMLItem::Save(YStream& stream, YXMLLayout layout, const YString& encoding) const {
    const YEncoding::Codec& codec = YEncoding::FindCodec(encoding);
    Writer writer(layout);
    writer.bytes = "<?xml version=\"1.0\" encoding=\"" + encoding.ToUtf8() + "\"?>\n";
    writer.Write(*this, 0);
    // These are the limits of the reader, so a document that it would refuse for its size isn't
    // written. The size is that of the UTF-8 text, before the codec changes it.
    if (writer.bytes.size() > kMaxSize || writer.count > kMaxCount)
        YRaise(u"The document is too large.");
    if (codec.GetName() != u"utf8")
        writer.bytes = codec.Encode(YString(writer.bytes));
    // Nothing reaches the stream before this line; a bad name or too large a tree raises while it
    // is still untouched.
    codec.WriteHeader(stream);
    stream.Write(writer.bytes.data(), writer.bytes.size());
}

void YXMLItem::SaveFile(const YString& path, YXMLLayout layout, const YString& encoding) const {
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    Save(file, layout, encoding);
    file.Close();
}

void YXMLItem::SaveCompressed(YStream& stream, const YString& encoding) const {
    YZLibStream compressed(stream, YZLibStream::Mode::Compress);
    Save(compressed, YXMLLayout::Compact, encoding);
    // Finish writes the end of the zlib stream. Without it the data stays cut off, and reading it
    // raises.
    compressed.Finish();
}

void YXMLItem::SaveCompressedFile(const YString& path, const YString& encoding) const {
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    SaveCompressed(file, encoding);
    file.Close();
}

void YXMLItem::WriteBinary(std::span<const std::byte> bytes, bool compress) {
    YMemoryStream digits;
    YHexaStream binary(digits);
    if (compress) {
        YZLibStream compressed(binary, YZLibStream::Mode::Compress);
        compressed.Write(bytes.data(), bytes.size());
        // The compressor must hand over its last bytes before the digits are taken below, or the
        // text would miss its end.
        compressed.Finish();
    } else {
        binary.Write(bytes.data(), bytes.size());
    }
    const auto text = digits.Span();
    text_ = YString(std::string_view(reinterpret_cast<const char*>(text.data()), text.size()));
}

void YXMLItem::WriteBinaryStream(YStream& stream, bool compress) {
    YMemoryStream bytes;
    stream.Seek(0);
    stream.CopyTo(bytes);
    WriteBinary(bytes.Span(), compress);
}

// The text holds a complete document with its own declaration. LoadEmbeddedDocument has to be
// called with the same choice of compression, as the text doesn't record it.
void YXMLItem::EmbedDocument(const YXMLItem& document, bool compress) {
    YMemoryStream bytes;
    document.Save(bytes, YXMLLayout::Indented);
    WriteBinary(bytes.Span(), compress);
}
