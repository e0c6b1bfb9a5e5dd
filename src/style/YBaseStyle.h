#pragma once

#include "style/YRenderer_YBitmap.h"
#include "style/YStyle.h"
#include "style/YStyleDefinition.h"

// A style whose fonts, pictures, colours and sizes come from a definition, and the geometry that follows from them.
class YBaseStyle : public YStyle {
public:
    const YBitmap* GetIcon(YStdIcon icon) const override;
    const YBitmap* GetBitmap(YStdBitmap bitmap) const override;
    YFont* GetFont(YStdFont font) const override;
    const YCursor* GetCursor(YStdCursor cursor) const override;
    YColor GetColor(YStdColor color) const override;
    YColor GetColor(YStdColor color, const YControl& control, YDrawState state) const override;
    int GetMetric(YStdMetric metric) const override;
    uint8_t GetTextShadowAlpha(const YControl& control) const override;
    int ScaleX(int length) const override;
    int ScaleY(int length) const override;
    YRenderer& GetRenderer() override { return renderer_; }
    YSize GetBorder(const YControl& control) const override;
    YSize GetTypeMinimalSize(const YControl& control) const override;
    YSize GetTypeDefaultSize(const YControl& control) const override;
    void PrepareControl(YControl& control) override;  // decides whether its content is inverted

protected:
    uint8_t FadeByState(uint8_t alpha, YDrawState state) const;
    const YStyleDefinition::Type& TypeOf(const YControl& control) const;

    std::unique_ptr<const YStyleDefinition> definition_ = std::make_unique<YStyleDefinition>();  // empty until loaded

private:
    YRenderer_YBitmap renderer_;
};
