#pragma once

#include "io/YXMLItem.h"

// Builds the tree of a document while its mark-up is read.
class YXMLTreeBuilder : public YMLParser {
public:
    explicit YXMLTreeBuilder(YXMLItem& root) : root_(root) {}

    bool HasElement() const { return hasElement_; }
    bool IsComplete() const { return hasElement_ && depth_ == 0; }  // nothing is missing at its end

protected:
    bool OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) override;
    bool OnText(const YString& text) override;
    std::string_view OnEncoding(const YString& name, std::string_view rest) override;

private:
    void Open(const YString& name, std::span<YAttribute> attributes);

    YXMLItem& root_;
    YXMLItem* current_ = nullptr;
    int depth_ = 0;
    int count_ = 0;
    bool hasElement_ = false;
    std::string converted_;
};
