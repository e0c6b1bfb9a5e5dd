/*
 * Paints the bands as numbered points with their bars and pictures, and saves and loads them as a
 * state. Paint takes one copy of the bands and hands each visible one to PaintBand, which calls
 * PaintWidth for the bar; drag_ decides whether a readout is shown. GetPlace turns a band into a
 * pixel for painting and for the mouse alike, so what is seen is what is hit. Changes to the
 * equalizer go through its Change call.
 */
#include "sixbands/editor/BandGraphType.h"

#include <cmath>

#include "core/YStringFormatRef.h"
#include "graphics/YClipGuard.h"
#include "graphs/editor/YGraphEditor.h"

using BandGraph = YEqualizerBase::BandGraphType;

namespace {

// Neighbours differ most.
YColor GetBandColor(int band) {
    // Six bands use hues 0 to 160, which fit the byte. A band number of 8 would reach 256 and wrap
    // to the hue of band 0.
    constexpr int kHueStep = 32, kSaturation = 130, kValue = 235;
    YColor color = YColor::Grey(0);
    color.FromHSV({static_cast<uint8_t>(band * kHueStep), kSaturation, kValue});
    return color;
}

}  // namespace

YPoint BandGraph::GetPlace(const YBandPoint& band) const {
    return {static_cast<int>(std::lround(GetMapping().ToPixelX(band.x))),
            static_cast<int>(std::lround(GetMapping().ToPixelY(band.y)))};
}

void BandGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    const std::vector<YBandPoint> bands = equalizer_.CopyBands();
    // From last to first, so that the lower number lies on top where points overlap. Find likewise
    // prefers the lower number among bands that are on.
    for (int i = static_cast<int>(bands.size()) - 1; i >= 0; i--)
        if (editor.GetPlot().Contains(GetPlace(bands[i])))
            PaintBand(editor, drawer, bands[i], i);
    // The band number may be used as an index only while a part is held; otherwise it is -1.
    if (drag_.part == Hit::Part::Point)
        editor.ShowReadout(editor.GetPointText({bands[drag_.band].x, bands[drag_.band].y}));
    else if (drag_.part == Hit::Part::Width)
        editor.ShowReadout(YFormat(u"Q\n{0;.2}", YBandPoint::ToQ(bands[drag_.band].width)));
}

void BandGraph::PaintBand(const YGraphEditor& editor, YDrawer& drawer, const YBandPoint& band, int index) const {
    constexpr int kOpacity = 230, kOffOpacity = 170, kPictureOpacity = 120;
    const YPoint place = GetPlace(band);
    const int radius = editor.ScaleX(kRadius);
    const YColor color = GetBandColor(index).WithAlpha(band.enabled ? kOpacity : kOffOpacity);
    if (band.enabled) {
        if (band.HasWidth())
            PaintWidth(editor, drawer, band, color);
        drawer.FillCircle(place, radius, color);
        const YBitmap& picture = *pictures_.Get(band.type);
        const int above = place.y - radius - picture.GetHeight();
        // The picture stands above the point unless it would cross the top of the plot. With a
        // radius of 7 and a height of 10, a point 12 pixels below the top would need 17, so its
        // picture goes below.
        const int top = above < editor.GetPlot().top ? place.y + radius : above;
        drawer.BitBlt(YRect::At({place.x - picture.GetWidth() / 2, top}, picture.GetWidth(), picture.GetHeight()),
                      picture, {}, kPictureOpacity);
    } else {
        drawer.RepeatLine([&](int inset) { drawer.Circle(place, radius - inset, color); });
    }
    drawer.AlignedTextOut(
        drawer.GetFont(YStdFont::Small), {place.x - radius, place.y - radius, place.x + radius, place.y + radius},
        YString::FromInteger(index + 1), YTextFlags::Centre | YTextFlags::Middle | YTextFlags::SingleLine,
        band.enabled ? YColor::Grey(0) : color);
}

void BandGraph::PaintWidth(const YGraphEditor& editor, YDrawer& drawer, const YBandPoint& band, YColor color) const {
    // Only the middle of the point is known to lie in the plot; the bar can reach past its edge.
    const YClipGuard clip(drawer, editor.GetPlot());
    constexpr int kShortest = 10, kLongest = 50, kMark = 3;  // pixels before scaling
    const YPoint place = GetPlace(band);
    const int radius = editor.ScaleX(kRadius), mark = editor.ScaleY(kMark), thickness = drawer.GetLineWidth();
    // Measured from the middle of the point. At scale 1 a width of 0.5 gives 7 + 30 = 37 pixels,
    // and a width of 1 gives 57.
    const int length =
        radius + static_cast<int>(std::lround(std::lerp(kShortest, kLongest, band.width) * editor.GetPixelScale()));
    for (const int side : {-1, 1}) {
        // The braces matter: over a list minmax returns values, while with two temporaries as
        // arguments it would return references that dangle. For the left side it also puts the
        // outer end first.
        const auto [from, to] = std::minmax({place.x + side * (radius + 1), place.x + side * length});
        drawer.FillRectangle({from, place.y, to, place.y + thickness - 1}, color);
        // The mark stands at the outer end, which is the smaller x at the left and the larger at
        // the right.
        const int end = side < 0 ? from : to - thickness + 1;
        drawer.FillRectangle({end, place.y - mark, end + thickness - 1, place.y - 1}, color);
        drawer.FillRectangle({end, place.y + thickness, end + thickness - 1, place.y + mark + thickness - 1}, color);
    }
}

void BandGraph::GetHelpText(YXMLItem& item) const {
    static constexpr std::u16string_view kLines[] = {
        u"<control>Left mouse button</control> can be used to drag a <i>point</i> or <i>point width</i>. Hold "
        u"<control>Ctrl</control> for more accuracy. Hold <control>Shift</control> to keep X coordinate and move just "
        u"with Y. Hold <control>Alt</control> to keep Y coordinate and move just with X.",
        u"<control>Left mouse button double-click</control> enables or disables the point.",
        u"<control>Mouse wheel</control> modifies a <i>point width</i>. Hold <control>Ctrl</control> for more "
        u"accuracy.",
        u"<control>Right mouse button</control> can be used to change filter type of a band."};
    for (const std::u16string_view line : kLines)
        item.AddSubItem(u"controlitem").SetText(YTranslate(YString(line)));
}

bool BandGraph::SaveState(YXMLItem& item) const {
    YPullPointList<YBandPoint> copy;
    // The archive works on a list of its own, filled from a copy, so the equalizer itself is not
    // touched while saving.
    copy.points = equalizer_.CopyBands();
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    copy.SerializePoints(archive);
    return true;
}

// Bands that the state lacks stay as they are: there are always six.
void BandGraph::LoadState(const YXMLItem& item) {
    // All bands are loaded within one change, not band by band.
    equalizer_.Change([&](YEqualizerProcessor& equalizer) {
        YXMLArchive archive(item);
        equalizer.bands.SerializeFixedPoints(archive);
    });
}
