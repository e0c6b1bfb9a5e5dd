#include "style/YRenderer_YBitmap.h"

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "style/YDrawerUsingStyle.h"

namespace {

constexpr uint32_t kLayer = YTag("YBCP");

YBitmap& MakeLayer(YControl& control) {
    YBitmap* layer = YRenderer_YBitmap::GetLayer(control);
    if (!layer) {
        auto made = std::make_unique<YBitmap>();
        layer = made.get();
        control.attachments.SetOwned(kLayer, std::move(made));
    }
    const YSize size = control.GetSize();
    layer->Create(size.width, size.height, YBitmap::Kind::System);
    return *layer;
}

// What the nearest ancestor that paints has painted there.
void CopyFromBelow(const YControl& control, YBitmap& layer, const YRect& part) {
    YPoint corner = part.TopLeft() + control.GetOffset();
    const YControl* below = control.GetParent();
    while (below && below->GetControlType() == YControlType::Empty) {
        corner = corner + below->GetOffset();
        below = below->GetParent();
    }
    const YBitmap* source = below ? YRenderer_YBitmap::GetLayer(*below) : nullptr;
    if (source)
        layer.BitBlt(part, *source, corner, 255, YColorOp::Copy);
    else if (control.GetControlType() != YControlType::Window)
        layer.FillRectangle(part, YColor::Grey(0), YColorOp::Copy);
}

}  // namespace

YBitmap* YRenderer_YBitmap::GetLayer(const YControl& control) { return control.attachments.Get<YBitmap>(kLayer); }

void YRenderer_YBitmap::PaintControl(YControl& control, const YRect& part) {
    if (control.GetControlType() == YControlType::Empty)
        return;
    YBitmap& layer = MakeLayer(control);
    layer.SetClipRect(part);
    CopyFromBelow(control, layer, part);
    YDrawerUsingStyle drawer(layer, control, control.GetStyle());
    control.PaintBackground(drawer);
    if (!control.IsCollapsed())
        control.Paint(drawer);
    layer.ResetClipRect();
    control.GetWindowRecord().image.BitBlt(part.MovedBy(control.GetWindowPosition()), layer, part.TopLeft(), 255,
                                           YColorOp::Copy);
}

std::unique_ptr<YDrawer> YRenderer_YBitmap::LendDrawer(YControl& control) {
    return std::make_unique<YDrawerUsingStyle>(nothing_, control, control.GetStyle());
}

void YRenderer_YBitmap::ReleaseControl(YControl& control) { control.attachments.Remove(kLayer); }
