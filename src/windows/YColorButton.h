#pragma once

#include "controls/YButton.h"

// A button that shows a colour.
class YColorButton : public YButton {
public:
    explicit YColorButton(YControl* parent, YString name = {}, const YValueRef<YColor>& color = {});

    YColor GetColor() const { return color_.Get(); }
    void SetColor(const YValueRef<YColor>& color);  // also where it is kept; see YValueRef::Take

    YSize MeasureContent() override;
    void Paint(YDrawer& drawer) override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    YValueRef<YColor> color_;
};
