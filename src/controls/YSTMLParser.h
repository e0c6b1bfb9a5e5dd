#pragma once

#include "controls/YSTMLParagraph.h"
#include "controls/YSTMLTableRow.h"
#include "io/YMLParser.h"

// Builds the parts of a rich text while its mark-up is read. Elements that it doesn't know may be tag sets, which a
// text defines itself: <tagset name=name><b><cred></tagset>, later <name>Gain</name>.
class YSTMLParser : private YMLParser {
public:
    YSTMLParser(YSTMLContainer& root, bool singleLine) : root_(root), container_(&root), singleLine_(singleLine) {}
    void Read(const YString& markup);

private:
    struct Tag {
        YString name;
        std::vector<YAttribute> attributes;
        bool closing;
    };
    struct TagSet {
        YString name;
        std::vector<Tag> tags;
    };

    bool OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) override;
    bool OnText(const YString& text) override;
    void Apply(const YString& name, std::span<const YAttribute> attributes, bool closing);
    bool ApplyStyle(const YString& name, const YSTMLAttributes& attributes, bool closing);
    bool ApplyParagraph(const YString& name, const YSTMLAttributes& attributes, bool closing);
    bool ApplyTable(const YString& name, const YSTMLAttributes& attributes, bool closing);
    bool ApplyObject(const YString& name, const YSTMLAttributes& attributes, bool closing);
    void Replay(const YString& name, bool closing);

    void StartParagraph();
    void StartRun();  // in the present look
    void AddPicture(std::unique_ptr<YSTMLObject> picture);
    template <class Object>
    void AddObject(const YSTMLAttributes& attributes);
    YSTMLTableRow* OpenRow();
    void CloseRow();
    void AddListItem(int64_t size);

    YSTMLContainer& root_;
    YSTMLContainer* container_;            // takes what comes next; null between the cells of a row
    YSTMLParagraph* paragraph_ = nullptr;  // null: the next text begins one
    std::vector<YSTMLTableRow*> rows_;     // open ones
    int deeperRows_ = 0;                   // open ones, too, but only paragraphs are left of them
    const bool singleLine_;

    std::vector<std::optional<YStdFont>> fonts_{std::nullopt};
    std::vector<std::optional<YStdColor>> colors_{std::nullopt};
    std::vector<uint8_t> alphas_{255};
    int highlights_ = 0;
    YTextFlags alignment_ = YTextFlags::Justify;

    std::vector<TagSet> tagSets_;
    bool definesTagSet_ = false;
    int replayDepth_ = 0;
    int replayedTags_ = 0;
};
