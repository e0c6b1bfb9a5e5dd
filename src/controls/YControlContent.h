#pragma once

#include "controls/YControl.h"

// A control that shows one content. Most standard controls are one.
class YControlContent : public YControl {
public:
    YControlContent(YControl* parent, YString name, YContentDataRef content = {});

    virtual YContentDataRef GetContent() const;
    void SetContent(YContentDataRef content);
    YContentData& EditContent() { return content_.Edit(); }  // followed by Invalidate or InvalidateMinimalSizes

    YSize MeasureContent() override;
    int ComputePlasticSize(YAxis axis, int otherLength) override;
    void PaintBackground(YDrawer& drawer) override;
    void Paint(YDrawer& drawer) override;
    void LoadFromXml(const YXMLItem& item) override;

protected:
    virtual void OnContentChanged(YContentDataRef&) {}

private:
    YContentDataRef content_;
};
