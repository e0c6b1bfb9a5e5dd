/*
 * Edits a unit vector by pointing, and draws it as a hand in a circle. User input, restored state
 * and XML all pass through SetVector, which normalises under the window's write lock. Only
 * pointing posts a notification here.
 */
#include "controls/YVector2DEditor.h"

using Kind = YSystemEvent::Kind;

YVector2DEditor::YVector2DEditor(YControl* parent, YString name, const YValueRef<Vector>& vector)
    : YControl(parent, std::move(name)) {
    placing.ratio = {0, 0};
    SetVector(vector);
}

void YVector2DEditor::SetVector(const YValueRef<Vector>& vector) {
    const YWindowWriter lock(*this);
    vector_.Take(vector);
    const Vector given = vector_.Get();
    const bool isFinite = std::isfinite(given.x) && std::isfinite(given.y);
    // Writes back only when normalising changed something: (3, 4) becomes (0.6, 0.8), while an
    // infinite or NaN part gives the default vector.
    if (const Vector unit = isFinite ? given.Normalized() : Vector{}; unit != given)
        vector_.Set(unit);
    Invalidate();
}

YPoint YVector2DEditor::GetCentre() const {
    const YRect rect = GetRect();
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
}

void YVector2DEditor::PointTo(YPoint point) {
    // Only the direction counts, not the distance: from centre (32, 32), pointing at (35, 36)
    // gives (3, 4), stored as (0.6, 0.8).
    const YPoint way = point - GetCentre();
    SetVector(Vector{static_cast<double>(way.x), static_cast<double>(way.y)});
    PostNotify();
}

YSize YVector2DEditor::MeasureContent() {
    constexpr int kSize = 64;
    return {ScaleX(kSize), ScaleY(kSize)};
}

void YVector2DEditor::Paint(YDrawer& drawer) {
    constexpr int kCircleOpacity = 120, kDot = 3;
    constexpr double kHand = 1.5;
    const YColor color = drawer.GetColor(YStdColor::Highlight);
    const YColor faded = drawer.GetColor(YStdColor::Shape).Faded(kCircleOpacity);
    const YPoint centre = GetCentre();
    const int radius = std::min(GetSize().width, GetSize().height) / 2;
    const Vector vector = GetVector();
    drawer.RepeatLine([&](int inset) { drawer.Circle(centre, radius - inset, faded); });
    // Screen y also points down, so nothing is flipped. With centre (32, 32) and radius 32, (0.6,
    // 0.8) ends at (51.2, 57.6); a zero vector leaves only the dot in the circle.
    const YPointF hand[] = {{static_cast<double>(centre.x), static_cast<double>(centre.y)},
                            {centre.x + radius * vector.x, centre.y + radius * vector.y}};
    drawer.DrawPolyline(hand, color, YColorOp::Alphablend, kHand);
    drawer.FillCircle(centre, drawer.ScaleX(kDot), color);
}

bool YVector2DEditor::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind != Kind::LeftDown && event.kind != Kind::MouseMove)
        return YControl::ProcessSystemEvent(event);
    // Moves count only while the left button is held, but are consumed either way.
    if (IsPressed(native::Button::Left))
        PointTo(event.point - GetWindowPosition());
    return true;
}

bool YVector2DEditor::SaveState(YXMLItem& item) const {
    // Keeps SetVector from changing the vector between the reading of x and of y.
    const YWindowReader lock(*this);
    YControl::SaveState(item);
    item.SetAttributeDouble(u"x", GetVector().x);
    item.SetAttributeDouble(u"y", GetVector().y);
    return true;
}

void YVector2DEditor::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YControl::RestoreState(item);
    // An absent attribute keeps its present part, and the pair is normalised again: (0, 1) with
    // only x = 1 stored becomes about (0.71, 0.71).
    const Vector present = GetVector();
    SetVector(Vector{item.GetAttributeDouble(u"x", present.x), item.GetAttributeDouble(u"y", present.y)});
}

void YVector2DEditor::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    if (const YString* value = item.FindAttribute(u"value"))
        SetVector(Vector::Parse(*value));
}
