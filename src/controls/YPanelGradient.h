#pragma once

#include "controls/YStatic.h"

// A text on a surface that goes from one colour at the top to another at the bottom, with lines at its edges. A press
// on it notifies.
class YPanelGradient : public YStatic {
public:
    YPanelGradient(YControl* parent, YString name, YContentDataRef content);

    // A colour of the style, made brighter or darker, or one of its own.
    struct Tint {
        YStdColor color = YStdColor::Light;
        float brightness = 1;
        std::optional<YColor> own;
        bool operator==(const Tint&) const = default;
    };
    void SetColors(const Tint& top, const Tint& bottom);
    struct Lines {
        std::optional<Tint> left, top, right, bottom;
        bool operator==(const Lines&) const = default;
    };
    void SetLines(const Lines& lines) { Change(lines_, lines); }

    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;

private:
    Tint top_;
    Tint bottom_{.color = YStdColor::Dark};
    Lines lines_;
};

struct YPanelGradientRed : YPanelGradient {
    YPanelGradientRed(YControl* parent, YString name, YContentDataRef content);
};
struct YPanelGradientBlack : YPanelGradient {
    YPanelGradientBlack(YControl* parent, YString name, YContentDataRef content, bool hasWideBorder = false);
};
