#pragma once

#include "controls/YContentData.h"
#include "controls/YSTMLItem.h"

// A rich text: paragraphs with fonts and colours, tables, lists, pictures and lines, written in a mark-up of its own:
//   <p>Lifts <b>quiet</b> sounds.<li>one</li><li>two</li><p><img icon=save> <cred>Red</cred>
// Texts from outside go through YEscapeMarkup first.
class YSTML : public YContentDrawer {
public:
    // Raises when the mark-up can't be read.
    explicit YSTML(const YString& markup, bool singleLine = false, YSTMLImageTable images = {});

    std::unique_ptr<YContentDrawer> Clone() const override { return std::make_unique<YSTML>(*this); }
    YSize GetNaturalSize(const YContentData& content, YDrawer& drawer) const override;
    int GetNaturalHeight(const YContentData& content, YDrawer& drawer) const override;
    int GetMinimalWidth(const YContentData& content, YDrawer& drawer) const override;
    int GetWidthForHeight(const YContentData& content, YDrawer& drawer, int height) const override;
    YSize GetSizeForWidth(const YContentData& content, YDrawer& drawer, int width) const override;
    bool IsMultiLine() const override { return root_->IsMultiLine(); }
    void Paint(const YContentData& content, YDrawer& drawer, const YRect& rect) const override;

private:
    YSTMLContext MakeContext(const YContentData& content, YDrawer& drawer) const;

    std::shared_ptr<const YSTMLContainer> root_;
    YSTMLImageTable images_;
};
