/*
 * Builds the popup menu for an envelope and the listed points, and carries out what its controls
 * ask for. The rows are filled from a copy of the envelope taken at opening. Changes to the listed
 * points then go through Change, which asks the graph for its editor again and turns down an
 * envelope whose number of points is no longer pointCount_. That check keeps the indices in
 * points_ within range, and they must stay ascending for distributing and deleting. The pictures
 * of the point types are drawn here too, by evaluating a small envelope of each type.
 */
#include "graphs/editor/YEnvelopeGraphMenu.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "controls/YButtonWithInfo.h"
#include "controls/YCheckBoxWithInfo.h"
#include "controls/YDialogButtons.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YSelector.h"
#include "controls/YStatic.h"
#include "core/YException.h"
#include "core/YRandom.h"
#include "core/YStringFormatRef.h"
#include "graphics/YStroke.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

constexpr int kIconSize = 40, kBorder = 8;  // pixels before scaling

YString DescribeType(YEnvelopePointType type) {
    static constexpr std::u16string_view kDescriptions[] = {
        u"Fastest, minimal curvature freedom.",
        u"Fast, average curvature freedom.",
        u"Very slow, very high curvature freedom.",
        u"Normal speed, curvature adjustable in both axes.",
        u"Double curved shape.",
        u"Fast, no curvature, provides smooth connection between neighboring segments.",
        u"Fast, no curvature, provides smooth connection between neighboring segments.",
        u"Stairs-like image, curvature controls number of stairs.",
        u"Pulses, curvature controls number of pulses.",
        u"Saw, curvature controls number of saw teeth.",
        u"Triangles, curvature controls number of triangles.",
        u"Sines, curvature controls number of waves.",
    };
    // Catches a type added without a text, but not a wrong order: the entries are picked by the
    // number of the enum value.
    static_assert(std::size(kDescriptions) == YEnumCount<YEnvelopePointType>);
    return YTranslate(YString(kDescriptions[static_cast<int>(type)]));
}

YString GetTitle(size_t listed, size_t all) {
    if (listed == all)
        return YTranslate(u"Properties of all points");
    return listed == 1 ? YTranslate(u"Point properties") : YFormat(YTranslate(u"Properties of {0} points"), listed);
}

// Check boxes and buttons in one line.
class Row {
public:
    // The row holds just references, while the layout and the controls belong to the owner. That
    // is why a temporary such as Row(panel).Add(types) will do for a line with one control.
    explicit Row(YControl& owner) : owner_(owner), layout_(owner.AddLayout<YLayoutTop>()) {}

    YCheckBox& AddCheckBox(const YString& name, const YString& title, const YString& info, bool isOn,
                           std::function<void(bool)> set) {
        auto& box = owner_.AddChild<YCheckBoxWithInfo>(name, YTranslate(title), YTranslate(info),
                                                       isOn ? YCheckBoxState::On : YCheckBoxState::Off);
        box.onNotify.AddHandler(&box, [&box, set = std::move(set)](const YOnNotifyParams&) { set(box.IsOn()); });
        layout_.Add(box);
        return box;
    }
    YButton& AddButton(const YString& name, const YString& title, const YString& info, YStdIcon icon,
                       std::function<void()> click) {
        auto& button = owner_.AddChild<YButtonWithInfo>(name, YTranslate(title), YTranslate(info), icon,
                                                        [click = std::move(click)](const YOnClickParams&) { click(); });
        layout_.Add(button);
        return button;
    }
    void Add(YControl& control) { layout_.Add(control); }

private:
    YControl& owner_;
    YLayout& layout_;
};

}  // namespace

YEnvelopeGraphMenu::YEnvelopeGraphMenu(YGraphEditor& editor, YEnvelopeGraph& graph, YPoint place,
                                       std::vector<int> points, bool offersInsertion)
    : YWindowMenu(u"EnvelopeMenu"), graph_(graph), place_(place), points_(std::move(points)) {
    const YEnvelope envelope = graph.CopyEnvelope();
    pointCount_ = envelope.points.size();
    SetOwner(&editor);
    SetCaption(GetTitle(points_.size(), pointCount_), YCaptionType::Normal);
    const int besideX = ScaleX(kBorder), besideY = ScaleY(kBorder);
    AddLayout<YLayoutOccupyBorder>(besideX, besideY, besideX, besideY);
    const YOkCancelButtons buttons(*this, false);

    AddCurveRows(envelope, editor.HasGrid());
    Row row(*this);
    // The editor is asked for again at the click, as the graph may have none by then. The button
    // is off once the count reaches the maximum: with 64 allowed, 63 points still permit one more.
    if (offersInsertion)
        row.AddButton(u"Insert", u"Insert point", u"Creates a point at mouse position.", YStdIcon::Pencil,
                      [this] {
                          if (YGraphEditor* shown = graph_.GetEditor())
                              graph_.InsertPoint(*shown, place_);
                          CloseWindow(1);
                      })
            .SetEnabled(static_cast<int64_t>(pointCount_) < graph.maximumPoints);
    row.AddButton(u"StepSequencer", u"Step sequencer", u"Generates the envelope from step sequencer.",
                  YStdIcon::Process, [this] {
                      CloseWindow(1);
                      if (YGraphEditor* shown = graph_.GetEditor())
                          graph_.ShowStepSequencer(*shown);
                  });
    // AddPointRows reads the first listed point, which an empty list does not have.
    if (!points_.empty())
        AddPointRows(envelope);
}

void YEnvelopeGraphMenu::AddCurveRows(const YEnvelope& envelope, YAxes grid) {
    Row row(*this);
    row.AddCheckBox(u"DrawingMode", u"Drawing mode",
                    u"Drawing mode hides smoothing and curvatures and lets you draw the shape.", envelope.drawingMode,
                    [this](bool isOn) { Change([=](YEnvelope& curve) { curve.drawingMode = isOn; }); })
        .placing.ratio.width = 150;  // for the longer text
    // Ticked if the listed points are locked without exception; with a mixture it starts off, and
    // ticking it locks the whole list. all_of is also true for an empty list, but then the box is
    // not added.
    const bool areLocked = std::ranges::all_of(points_, [&](int i) { return envelope.points[i].Has(Point::Locked); });
    if (!points_.empty())
        row.AddCheckBox(u"Locked", u"Locked", u"Locked points cannot be moved or changed.", areLocked,
                        [this](bool isOn) { SetFlag(Point::Locked, isOn); });

    const YString help = u"In snap to grid mode most operations are moved to the nearest grid.";
    if (grid.x)
        AddGridButton(
            Row(*this).AddCheckBox(u"SnaptogridX", u"Snap to grid X", help, envelope.snapToGridX,
                                   [this](bool isOn) { Change([=](YEnvelope& curve) { curve.snapToGridX = isOn; }); }),
            YAxis::X);
    if (grid.y)
        AddGridButton(
            Row(*this).AddCheckBox(u"SnaptogridY", u"Snap to grid Y", help, envelope.snapToGridY,
                                   [this](bool isOn) { Change([=](YEnvelope& curve) { curve.snapToGridY = isOn; }); }),
            YAxis::Y);
}

void YEnvelopeGraphMenu::AddPointRows(const YEnvelope& envelope) {
    Row row(*this);
    // The two ends stay in place, so there must be a third point to move.
    if (points_.size() > 2)
        row.AddButton(u"Distribute", u"Distribute points", u"Makes all points equally spaced.", YStdIcon::Process,
                      [this] { Change([this](YEnvelope& curve) { Distribute(curve); }); });
    row.AddButton(u"Randomize", u"Randomize", u"Modifies Y coordinates slightly.", YStdIcon::Process,
                  [this] { Change([this](YEnvelope& curve) { Randomize(curve); }); });
    row.AddButton(u"Clear", u"Clear points", u"Deletes all points.", YStdIcon::Delete, [this] { Clear(); })
        .SetEnabled(graph_.minimumPoints < static_cast<int64_t>(pointCount_));
    // The panels show the values of the first listed point, while a change made in them goes to
    // the whole list.
    AddCurvature(envelope.points[points_.front()]);
    AddSmoothing(envelope.points[points_.front()]);
}

void YEnvelopeGraphMenu::AddCurvature(const Point& first) {
    YPanel& panel = AddChild<YPanel>(u"Curvature");
    panel.SetCaption(YTranslate(u"Curvature"), YCaptionType::Small);
    AddLayout<YLayoutTop>().Add(panel);
    auto& types = panel.AddChild<YSelector>(u"Value");
    types.SetFont(YStdFont::Small);
    // Added in enum order, so the position of an item equals the number of its type, which Select
    // and GetSelected rely on.
    for (int i = 0; i < YEnumCount<YEnvelopePointType>; i++) {
        const auto type = static_cast<YEnvelopePointType>(i);
        types.AddItem(YContentDataRef::FromTextAndPicture(
            YTranslate(YEnumName(type)), DrawTypeIcon(type, ScaleX(kIconSize)), YContentData::PictureSide::Above));
    }
    // Selected before the handler is attached, so that opening the menu cannot write the type of
    // the first point to the others.
    types.Select(static_cast<int>(first.type));
    auto& description =
        panel.AddChild<YStatic>(u"Description", YContentDataRef::FromText(DescribeType(first.type)), true);
    types.onNotify.AddHandler(this, [this, &types, &description](const YOnNotifyParams&) {
        const auto type = static_cast<YEnvelopePointType>(types.GetSelected());
        description.SetContent(YContentDataRef::FromText(DescribeType(type)));
        ChangePoints([=](Point& point) { point.type = type; });
    });
    Row(panel).Add(types);
    Row(panel).Add(description);
    Row(panel).AddButton(u"Clear", u"Clear curvature", u"Makes the curvature default value, thus straight line.",
                         YStdIcon::Delete, [this] { ChangePoints([](Point& point) { point.cx = point.c = 0; }); });
}

void YEnvelopeGraphMenu::AddSmoothing(const Point& first) {
    YPanel& panel = AddChild<YPanel>(u"Smoothing");
    panel.SetCaption(YTranslate(u"Smoothing"), YCaptionType::Small);
    AddLayout<YLayoutTop>().Add(panel);
    Row row(panel);
    row.AddCheckBox(u"LockSides", u"Lock sides", u"If enabled, the smoothing factor will be equal on both sides.",
                    first.Has(Point::LockSides), [this](bool isOn) { SetFlag(Point::LockSides, isOn); });
    row.AddCheckBox(u"Proportional", u"Proportional",
                    u"If enabled, the smoothing area size will be defined by the smaller side.",
                    first.Has(Point::Proportional), [this](bool isOn) { SetFlag(Point::Proportional, isOn); });
    Row(panel).AddCheckBox(u"FasterSmoothness", u"Faster smoothing",
                           u"Enables slightly faster algorithm, which can however often cause unnecessary curving.",
                           first.smoothingType == YEnvelopeSmoothingType::Cubic, [this](bool isOn) {
                               const auto type = isOn ? YEnvelopeSmoothingType::Cubic : YEnvelopeSmoothingType::Bezier;
                               ChangePoints([=](Point& point) { point.smoothingType = type; });
                           });
    Row(panel).AddButton(u"Clear", u"Clear smoothing", u"Makes the smoothing length zero, thus disabled.",
                         YStdIcon::Delete,
                         [this] { ChangePoints([](Point& point) { point.smoothX1 = point.smoothX2 = 0; }); });
}

void YEnvelopeGraphMenu::AddGridButton(YControl& box, YAxis axis) {
    auto& button = box.AddChild<YButton>(u"Menu", YContentDataRef::FromPicture(YStdIcon::Process),
                                         [this, axis](const YOnClickParams&) { ShowGridMenu(axis); });
    button.SetControlType(YControlType::NoBackground);
    button.ApplyStyleDefaultSize();
    button.placing.ratio = {0, 0};
    button.placing.alignment = {YAlign::Centre, YAlign::Centre};
    box.AddLayout<YLayoutRight>().Add(button);
}

void YEnvelopeGraphMenu::ShowGridMenu(YAxis axis) {
    constexpr int kFewest = 3, kMost = 16;
    const auto units = axis == YAxis::X ? &YEnvelope::overrideUnitsX : &YEnvelope::overrideUnitsY;
    const int present = graph_.CopyEnvelope().*units;
    gridMenu_ = std::make_unique<YMenu>(this);
    const auto add = [&](const YString& text, int count) {
        // The number in use gets the tick: 0 ticks the entry that disables the override, 4 ticks
        // the 4, and a stored 20 would leave the whole menu unticked.
        YMenuItem& item = gridMenu_->Add(text, count == present ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, count);
        item.onChosen.AddHandler(
            this, [=, this](const YOnNotifyParams&) { Change([=](YEnvelope& curve) { curve.*units = count; }); });
    };
    add(YTranslate(u"Disable"), 0);
    for (int count = kFewest; count <= kMost; count++)
        add(YString::FromInteger(count), count);
    gridMenu_->ShowModeless();
}

void YEnvelopeGraphMenu::Open() {
    // place_ is relative to the editor, so its origin on the screen is added. The graph must have
    // an editor here, as the pointer is used unchecked; ShowPointMenu opens the menu right after
    // making it.
    const YPoint place = graph_.GetEditor()->GetScreenOrigin() + place_;
    SetWindowPosition(place);
    PrepareShow();
    SetScreenPosition(place);
    ShowModeless();
}

void YEnvelopeGraphMenu::Change(const std::function<void(YEnvelope&)>& change) {
    YGraphEditor* editor = graph_.GetEditor();
    if (!editor)
        return;
    graph_.Edit(*editor, [&](YEnvelope& envelope) {
        // False tells Edit that nothing was changed. The check sees the number of points alone, so
        // points moved meanwhile are still accepted.
        if (envelope.points.size() != pointCount_)
            return false;
        change(envelope);
        return true;
    });
}

void YEnvelopeGraphMenu::ChangePoints(const std::function<void(Point&)>& change) {
    Change([&](YEnvelope& envelope) {
        for (int i : points_)
            change(envelope.points[i]);
    });
}

void YEnvelopeGraphMenu::SetFlag(uint8_t flag, bool isOn) {
    // Touches that one bit and leaves the others: flags 5 with flag 4 switched off become 1, and
    // switched on again 5.
    ChangePoints([=](Point& point) { point.flags = isOn ? point.flags | flag : point.flags & ~flag; });
}

void YEnvelopeGraphMenu::Distribute(YEnvelope& envelope) {
    const double first = envelope.points[points_.front()].x, last = envelope.points[points_.back()].x;
    // Five points from 0 to 1 get 0.25, 0.5 and 0.75 between the ends. A fixed or locked point
    // keeps its x but still uses up its step, so the others are placed as if it had moved.
    for (size_t i = 1; i + 1 < points_.size(); i++)
        if (Point& point = envelope.points[points_[i]]; !(point.flags & (Point::FixedX | Point::Locked)))
            point.x = std::lerp(first, last, static_cast<double>(i) / (points_.size() - 1));

    // Some may have passed others, which aren't listed.
    const std::vector<Point> moved = envelope.points;
    // order[i] is the old index of the point that goes to place i. Take x values 0, 0.1, 0.2 and 1
    // with 0, 1 and 3 listed: point 1 moves to 0.5 and passes point 2, order becomes 0, 2, 1, 3,
    // and the new list is 0, 2, 3, ascending again.
    std::vector<int> order(moved.size());
    std::iota(order.begin(), order.end(), 0);
    // Stable, so points with the same x, as in a vertical step, keep their order and the step its
    // direction.
    std::ranges::stable_sort(order, {}, [&](int i) { return moved[i].x; });
    std::vector<int> listed;
    for (int i = 0; i < std::ssize(order); i++) {
        envelope.points[i] = moved[order[i]];
        if (std::ranges::binary_search(points_, order[i]))
            listed.push_back(i);
    }
    points_ = std::move(listed);
}

void YEnvelopeGraphMenu::Randomize(YEnvelope& envelope) const {
    constexpr double kStrongest = 0.1;  // of the range, up or down
    const YGraphRanges ranges = graph_.GetRanges();
    // The draw from 0 to 1 is stretched to -1 to 1: with a range of 2 and a draw of 0.75, y rises
    // by 2 * 0.1 * 0.5 = 0.1. Another click starts from the moved values, so the shifts add up.
    for (int i : points_)
        if (Point& point = envelope.points[i]; !(point.flags & (Point::FixedY | Point::Locked)))
            point.y += (ranges.maxY - ranges.minY) * kStrongest * (2 * YRandom::Draw01() - 1);
}

void YEnvelopeGraphMenu::Clear() {
    CloseWindow(1);
    constexpr size_t kStraight = 2;  // points
    // The question is asked if the whole envelope is listed and has more than two points. A part
    // of it is deleted without asking.
    const bool isDrawn = points_.size() == pointCount_ && pointCount_ > kStraight;
    const std::vector<Point> drawn = graph_.CopyEnvelope().points;
    const auto isSameCurve = [&] {  // a slider may have moved all of it up or down
        const auto isSame = [](double a, double b) { return std::abs(a - b) < 1e-4; };
        const std::vector<Point> now = graph_.CopyEnvelope().points;
        // Heights are compared relative to the first point, so a curve moved up by 0.2 as a whole
        // still counts as the same. Differing counts make the ranges unequal, and now[0] is read
        // just when there is a pair to compare.
        return std::ranges::equal(now, drawn, [&](const Point& a, const Point& b) {
            return a.type == b.type && isSame(a.x, b.x) && isSame(a.c, b.c) && isSame(a.y - now[0].y, b.y - drawn[0].y);
        });
    };
    // The order matters: the menu may be gone by the time the question is answered, so its pointer
    // is looked up first, and isSameCurve, which reads graph_ through it, comes after.
    if (isDrawn && (!YConfirmLoss(u"Are you sure you want to delete the drawn curve?", graph_.GetEditor(), true) ||
                    !YWindows::Get()->IsRegisteredWindow(this) || !isSameCurve()))
        return;  // also when the graph has got another curve meanwhile, or the editor is gone
    Change([this](YEnvelope& envelope) {
        // Goes from the back, so that an erasure does not shift the indices still to come: 1, 3, 4
        // are taken as 4, 3, 1. Points with a fixed coordinate stay.
        for (size_t i = points_.size(); i-- > 0;)
            if (!(envelope.points[points_[i]].flags & (Point::FixedX | Point::FixedY)))
                envelope.points.erase(envelope.points.begin() + points_[i]);
    });
}

std::shared_ptr<const YAlphaMask> YEnvelopeGraphMenu::DrawTypeIcon(YEnvelopePointType type, int size) {
    using Type = YEnvelopePointType;
    // Size 40 gives a border of 2 and a length of 35, so 36 samples run from pixel 2 to pixel 37.
    const int border = size / 14;
    // The comparison counts on the repeating types standing at the end of the enum, from Stairs
    // on.
    const double bending = type >= Type::Stairs  ? 0.22  // three repeats
                           : type == Type::Power ? 0.3
                                                 : 0.6;
    YEnvelope envelope;
    // The outer points lead the smooth types into the picture and out of it.
    for (const auto& [x, y] : {YPointF{-0.5, 0.4}, {0, 0}, {1, 1}, {1.5, 0.6}}) {
        Point point{.x = x, .y = y, .c = -bending, .cx = bending};
        point.type = type;
        envelope.points.push_back(point);
    }
    YEnvelopeComputer computer(envelope);
    const int length = size - 1 - 2 * border;
    std::vector<YPointF> points;
    // place runs from 0 to 1, though the points reach from -0.5 to 1.5. Pixels count downwards, so
    // at size 40 the value 0 lies at y 37 and the value 1 at y 2.
    for (int i = 0; i <= length; i++) {
        const double place = static_cast<double>(i) / length;
        points.push_back({border + place * length, size - 1 - border - computer.Evaluate(place) * length});
    }

    constexpr double kThickness = 1.0 / 28;  // of the icon
    return std::make_shared<YAlphaMask>(YStrokePolyline(points, size * kThickness, YRect::OfSize(size, size)));
}
