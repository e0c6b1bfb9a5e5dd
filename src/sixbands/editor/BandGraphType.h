#pragma once

#include "graphs/editor/YGraphWithRanges.h"
#include "sixbands/editor/YBandPictures.h"
#include "sixbands/editor/YSharedEqualizer.h"

// The bands of an equalizer as numbered points that the user pulls around. The bar beside a point makes its band wider
// or narrower, a double click switches a band on or off, and a click with the right button asks for its window.
//
// What is dragged is known by its number: the host may move the same band at any time.
class YEqualizerBase::BandGraphType : public YGraphWithRanges<YGraph> {
public:
    BandGraphType(YSharedEqualizer& equalizer, const YBandPictures& pictures)
        : equalizer_(equalizer), pictures_(pictures) {}
    ~BandGraphType() override { EndDrag(); }

    YEvent<YOnItemParams<int>> onPointClick;  // posted with the band

    void EndDrag();

    YGraphRanges GetRanges() const override { return equalizer_.GetRanges(); }
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleMouse(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> HitTest(const YGraphEditor& editor, YPoint point) const override;
    void GetHelpText(YXMLItem& item) const override;
    bool SaveState(YXMLItem& item) const override;
    void LoadState(const YXMLItem& item) override;

private:
    static constexpr int kRadius = 7;  // pixels before scaling

    struct Hit {
        enum class Part { Nothing, Point, Width };
        Part part = Part::Nothing;
        int band = -1;
        int side = 1;                 // of the bar; -1 at the left
        bool isClickedTwice = false;  // the release switches it, unless it is pulled
    };

    YPoint GetPlace(const YBandPoint& band) const;
    void PaintBand(const YGraphEditor& editor, YDrawer& drawer, const YBandPoint& band, int index) const;
    void PaintWidth(const YGraphEditor& editor, YDrawer& drawer, const YBandPoint& band, YColor color) const;

    // BandGraphTypeInput.cpp
    Hit Find(const YGraphEditor& editor, YPoint place) const;
    void StartDrag(YGraphEditor& editor, const Hit& hit, YPoint place);
    bool PressAgain(YGraphEditor& editor, YPoint place);  // of a double click
    void DoubleClick();                                   // its release
    int AddBand(YPoint place);                            // answers which, or -1 when all are on
    bool Move(YGraphEditor& editor, const YSystemEvent& event);
    void DragPoint(const YSystemEvent& event);
    void DragWidth(YGraphEditor& editor, const YSystemEvent& event);
    bool ReleaseRight(YGraphEditor& editor, YPoint place);
    bool TurnWheel(YGraphEditor& editor, const YSystemEvent& event);

    YSharedEqualizer& equalizer_;
    const YBandPictures& pictures_;
    Hit drag_;
    YPoint last_;     // where the mouse was
    int pulled_ = 0;  // pixels, outwards by the bar
    Hit rightPress_;
};
