#pragma once

#include <memory>
#include <vector>

#include "controls/YAxis.h"
#include "core/YObject.h"

class YControl;
class YXMLItem;

enum class YMeasure { Minimal, Current };  // the smallest sizes, or the present ones

// What the layouts of a control need, added up from the outermost to the innermost.
struct YLayoutNeeds {
    YSize used;      // taken by the bands of the layouts so far
    YSize required;  // what the room that is left must have
    // Room that a layout keeps free towards the next one, and that goes away when nothing follows.
    int spareLeft = 0;
    int spareTop = 0;
    int spareRight = 0;
    int spareBottom = 0;

    // What goes away when nothing follows at all. Between two bands that meet then, one gap stays.
    YSize GetSpares() const {
        const auto together = [](int a, int b) { return a > 0 && b > 0 ? std::min(a, b) : a + b; };
        return {together(spareLeft, spareRight), together(spareTop, spareBottom)};
    }
    void ClearSpares() { spareLeft = spareTop = spareRight = spareBottom = 0; }
};

// Places some children of a control in a part of its client area and leaves the rest to the next layout. The client
// control fills what is left in the end; children without a layout keep their position. Made by YControl::AddLayout.
class YLayout : public YObject {
public:
    explicit YLayout(YControl& owner) : owner_(owner) {}
    ~YLayout() override;
    YLayout(const YLayout&) = delete;
    YLayout& operator=(const YLayout&) = delete;

    // Controls are placed in the order in which they come. A layout only holds children of its owner.
    virtual void Add(YControl& control);
    virtual void Remove(YControl& control);  // raises when it is not in this layout

    // Places the controls and answers what is left of the area.
    virtual YRect Arrange(const YRect& area) = 0;
    virtual void Measure(YLayoutNeeds& needs, YMeasure measure) = 0;
    virtual YAxes GetAdaptFlags() const { return {}; }  // along which axes its controls can use more room

    virtual void LoadFromXml(const YXMLItem& item);
    // What a control's own element tells this layout about it; called after Add.
    virtual void LoadControlAttributes(YControl&, const YXMLItem&) {}

    YControl& GetOwner() const { return owner_; }
    int extraSpace = 0;       // added to the style's space between controls
    int defaultBorderX = -1;  // given to every control that is added; -1: it keeps its own
    int defaultBorderY = -1;

protected:
    int GetSpace() const;  // 0 without controls
    int GetStyleSpace() const;
    void AddControl(YControl& control);
    void RemoveControl(YControl& control);
    static void SetLength(YControl& control, YAxis axis, int length);  // before it is placed

    std::vector<YControl*> controls_;

private:
    YControl& owner_;
};
