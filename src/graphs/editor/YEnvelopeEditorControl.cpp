/*
 * Wraps a graph editor around one curve, with percent axes and, on request, preset buttons.
 * SetEnvelope hands the curve to the graph and rebuilds what depends on its ranges; the
 * constructor goes through it too. Changes that the graph reports are forwarded to onNotify.
 * Presets are shown as small pictures of their curves, and those made for other ranges aren't
 * listed.
 */
#include "graphs/editor/YEnvelopeEditorControl.h"

#include <cmath>

#include "graphics/YStroke.h"
#include "presets/editor/YPresetButtons.h"

namespace {

std::unique_ptr<YAxisRendererPercents> MakeAxis(double from, double to) {
    constexpr int kStep = 20;
    const auto percent = [](double value) { return static_cast<int>(std::lround(100 * value)); };
    return std::make_unique<YAxisRendererPercents>(percent(from), percent(to), kStep);
}

// Only presets that were made for the same ranges suit a curve.
bool HasSameRanges(const YXMLItem& preset, const YEnvelope& envelope) {
    constexpr double kLargestDifference = 1e-9;
    const auto isSame = [&](std::u16string_view name, double present) {
        return std::abs(preset.GetAttributeDouble(name, present) - present) < kLargestDifference;
    };
    return isSame(u"minx", envelope.minX) && isSame(u"maxx", envelope.maxX) && isSame(u"miny", envelope.minY) &&
           isSame(u"maxy", envelope.maxY);
}

// The curve in a thin frame.
std::shared_ptr<const YAlphaMask> DrawPreset(const YXMLItem& preset, YEnvelope envelope, YSize size) {
    constexpr double kThickness = 1.0 / 28;  // of the height
    constexpr uint8_t kFrame = 32;
    // The present points go before the preset is read into the copy, so none of them can show up
    // in the picture.
    envelope.points.clear();
    YXMLArchive archive(preset);
    envelope.Serialize(archive);
    YEnvelopeComputer computer(envelope);
    // For 48 by 48 pixels the border is 3 and both extents are 41, so the curve runs from pixel 3
    // to 44.
    const int border = size.height / 14, width = size.width - 1 - 2 * border, height = size.height - 1 - 2 * border;
    std::vector<YPointF> points;
    for (int i = 0; i <= width; i++) {
        const double value = computer.Evaluate(std::lerp(envelope.minX, envelope.maxX, static_cast<double>(i) / width));
        const double fromTop = (envelope.maxY - value) / (envelope.maxY - envelope.minY);
        points.push_back({static_cast<double>(border + i), border + height * fromTop});
    }
    auto mask = std::make_shared<YAlphaMask>(YStrokePolyline(points, size.height * kThickness, size.ToRect()));
    // The first and last rows step through each pixel, the others jump from the left edge to the
    // right. Both sizes must exceed 1, or the modulo or the step would be by zero. The maximum
    // keeps the curve where it meets the frame.
    for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x += y % (size.height - 1) ? size.width - 1 : 1)
            mask->GetRow(y)[x] = std::max(mask->GetRow(y)[x], kFrame);
    return mask;
}

}  // namespace

YEnvelopeEditorControl::YEnvelopeEditorControl(YControl* parent, YString name, YEnvelope* envelope, YLock* dataLock)
    : YControl(parent, std::move(name)), editor_(AddChild<YGraphEditor>(u"Graph")) {
    SetControlType(YControlType::Empty);
    options.tabStop = false;
    editor_.SetControlType(YControlType::NoBackground);
    editor_.placing.minimalClientSize = {300, 200};
    SetClientControl(&editor_);
    SetEnvelope(envelope, dataLock);
    editor_.AddGraph(graph_, true);
    graph_.onChange.Forward(onNotify);
}

void YEnvelopeEditorControl::SetEnvelope(YEnvelope* envelope, YLock* dataLock) {
    const YWindowWriter lock(*this);
    graph_.SetEnvelope(envelope, dataLock);
    // Read after the graph has the new curve. Without one it falls back to its own, so the axes
    // get ranges even then.
    const YGraphRanges ranges = graph_.GetRanges();
    xAxis_ = MakeAxis(ranges.minX, ranges.maxX);
    yAxis_ = MakeAxis(ranges.minY, ranges.maxY);
    // The editor holds bare pointers, and the assignments above have destroyed the former
    // renderers, so both are replaced under the same lock.
    editor_.xAxis.renderer = xAxis_.get();
    editor_.yAxis.renderer = yAxis_.get();
    SetEnabled(envelope != nullptr);
    editor_.RequestLayout();
}

void YEnvelopeEditorControl::AddPresetButtons(YControl& captioned) {
    YPresetLook look;
    // Both callbacks copy the curve when they are called, so they follow a later SetEnvelope.
    look.makePicture = [this](const YXMLItem& preset, const YControl& shownBy) {
        constexpr int kSize = 48;
        return YContentDataRef::FromPicture(
            DrawPreset(preset, graph_.CopyEnvelope(), {shownBy.ScaleX(kSize), shownBy.ScaleY(kSize)}));
    };
    look.isListed = [this](const YXMLItem& preset) { return HasSameRanges(preset, graph_.CopyEnvelope()); };
    YAddPresetButtons(captioned, presetManager_, {.look = std::move(look)});
}
