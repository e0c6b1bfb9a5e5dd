#pragma once

#include "controls/YCheckBoxGroup.h"
#include "controls/YPanel.h"
#include "io/YValueRef.h"
#include "presets/YPresetManagerT.h"
#include "windows/YColorEditorField.h"

class YCheckBox;
class YEdit;
class YTracker;

// Mixes a colour: by hand, from a palette, by its parts or as a text. Notifies whenever the user has changed it.
class YColorEditor : public YPanel {
public:
    explicit YColorEditor(YControl* parent, YString name = {}, const YValueRef<YColor>& color = YColor::Grey(255));

    YColor GetColor() const { return color_.Get(); }
    void SetColor(const YValueRef<YColor>& color);  // notifies nobody; see YValueRef::Take

    // Its presets hold one colour each.
    void StorePresetSettings(YXMLItem& preset);
    void LoadPresetSettings(const YXMLItem& preset);

    YSize MeasureContent() override;
    void Paint(YDrawer& drawer) override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;  // the colour only with savesChildren
    void LoadFromXml(const YXMLItem& item) override;

private:
    void AddClipboardButtons();
    void AddPalette();
    void AddParts();
    YTracker& AddTracker(const YString& name, int& value, std::function<void()> onChange);

    void Show(YColor color, YHSV hsv);  // in every control
    void Change(YColor color);          // by the user
    void ChangeHSV(YHSV hsv);           // by the user, too; keeps the alpha
    void Copy() const;
    void Paste();

    YValueRef<YColor> color_;
    std::array<int, 4> channels_{};  // red, green, blue, alpha
    std::array<int, 3> hsv_{};
    YColorEditorField& field_;
    YControlList trackers_;
    std::vector<YCheckBox*> stripBoxes_;
    YCheckBoxGroup stripGroup_;
    YEdit* hex_ = nullptr;
    YPresetManagerT<YColorEditor> presetManager_{*this, u"ycolor"};
};
