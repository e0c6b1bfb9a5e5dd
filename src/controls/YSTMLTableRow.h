#pragma once

#include "controls/YSTMLObject.h"

// What stands in one place of a row.
class YSTMLTableCell : public YSTMLContainer {
public:
    void Read(const YSTMLAttributes& attributes);

    int GetHeight(const YSTMLContext& context, YSize room) const override;
    YSize Measure(const YSTMLContext& context, int width) const override;
    int GetMinimalWidth(const YSTMLContext& context) const override;
    int GetMinimalHeight(const YSTMLContext& context) const override;
    void Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const override;

    bool IsShared() const { return !autoSize && width.kind == YSTMLSize::Kind::Percent; }
    int GetInset() const { return padding_ + border_; }

    YSTMLSize width{YSTMLSize::Kind::Percent};  // 0 percent: an equal share of what the others leave
    bool autoSize = false;                      // as wide as its content
    YVerticalObjectLayout vertical = YVerticalObjectLayout::Top;

private:
    int padding_ = 2;
    int border_ = 0;
    uint8_t borderAlpha_ = 255;
    YSTMLFill fill_;
};

// Cells side by side.
class YSTMLTableRow : public YSTMLItem {
public:
    void Read(const YSTMLAttributes& attributes);
    YSTMLTableCell& AddCell() { return *cells_.emplace_back(std::make_unique<YSTMLTableCell>()); }
    YSTMLTableCell* GetLastCell() const { return cells_.empty() ? nullptr : cells_.back().get(); }
    void FixShares();  // of the cells that name none, once all are there

    int GetHeight(const YSTMLContext& context, YSize room) const override;
    YSize Measure(const YSTMLContext& context, int width) const override;
    int GetMinimalWidth(const YSTMLContext& context) const override;
    int GetMinimalHeight(const YSTMLContext& context) const override;
    void Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const override;
    bool IsMultiLine() const override;

private:
    int GetInset() const { return padding_ + border_; }
    int GetGaps() const;  // all that is no cell
    bool HasFixedHeight() const { return height_.IsGiven() && height_.kind != YSTMLSize::Kind::Percent; }
    std::vector<int> GetFixedWidths(const YSTMLContext& context) const;  // 0 for cells that share the rest
    std::vector<int> GetWidths(const YSTMLContext& context, int width) const;

    std::vector<std::unique_ptr<YSTMLTableCell>> cells_;
    YSTMLSize height_;
    int padding_ = 0;
    int cellSpace_ = 0;
    int border_ = 0;
    uint8_t borderAlpha_ = 255;
};
