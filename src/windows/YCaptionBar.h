#pragma once

#include <vector>

#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "style/YStyleDefinition.h"

class YButton;

// The bar with the buttons above a captioned control; the background of the control shows through it. The style updates
// the bar whenever it prepares the control. The bar's panel is a child of the control.
class YCaptionBar : public YObject {
public:
    explicit YCaptionBar(YControl& captioned);
    static YCaptionBar* Find(const YControl& captioned);  // null when it has none
    static YCaptionBar& Get(YControl& captioned);         // made at the first use
    static void Delete(YControl& captioned);

    void Update(const YStyleCaption* caption);  // null hides it
    YRect GetTextRect() const;                  // what the buttons leave, in the coordinates of the control
    YRect GetWholeRect() const;
    YButton* GetExtraButton(size_t index) const { return index < extra_.size() ? extra_[index] : nullptr; }

private:
    void ShowButton(YButton*& button, bool isShown, YStdIcon icon, std::function<void()> action);
    void OnHelpButtonClick();
    void OnHelpButtonRightClick();
    void ShowExtraButton(size_t index);
    void Place(YButton& button, YSide side = YSide::Right);
    void OnDoubleClick();

    YControl& captioned_;
    YPanel* panel_;
    YButton *close_ = nullptr, *maximize_ = nullptr, *minimize_ = nullptr, *collapse_ = nullptr, *help_ = nullptr;
    std::vector<YButton*> extra_;  // by the places of the control's own caption buttons
};
