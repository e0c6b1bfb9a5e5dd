/*
 * Fills a menu with one pictured item per signal shape, followed by two commands for presets.
 * Shapes and commands share one range of identifiers, so the number of shapes must not exceed
 * kPresets, which is 100.
 */
#include "modulators/editor/YSignalShapeMenu.h"

#include "io/YUnit.h"
#include "modulators/YSignalShapeTable.h"
#include "modulators/editor/YSignalPictures.h"

YSignalShapeMenu::YSignalShapeMenu(YControl& owner, int shape) : YMenu(&owner, u"SignalTypeMenu") {
    constexpr int kColumns = 2;
    constexpr YSize kPicture{54, 25};
    SetColumnCount(kColumns);
    // Scaled before drawing, so that the masks are made in the size of the screen's pixels.
    const YSize size{ScaleX(kPicture.width), ScaleY(kPicture.height)};
    for (int i = 0; i < YSignalShapeTable::kShapes; i++) {
        YContentDataRef content = YContentDataRef::FromTextAndPicture(
            YString(YSignalShapeNames[i]), YDrawSignalShape(YSignalShapeTable::Get(i), size));
        AddItem(std::make_unique<YMenuItem>(std::move(content), i));
    }
    // A shape's number serves directly as the identifier of the item to select.
    SetSelected(shape);
    AddSeparator();
    AddSeparator();
    AddItem(std::make_unique<YMenuItem>(YTranslate(u"Presets"), YTranslate(u"Shows preset manager window."),
                                        YStdIcon::Process, kPresets));
    AddItem(std::make_unique<YMenuItem>(YTranslate(u"Randomize"),
                                        YTranslate(u"Generates random settings using presets."), YStdIcon::Process,
                                        kRandomize));
}
