/*
 * Keeps one colour in step across the field, the trackers, the palette, the hex text, the
 * clipboard and the presets. Apart from presets, what the user does ends in Change or ChangeHSV,
 * which work out the other form of the colour, pass both to Show and then notify. SetColor also
 * goes through Show but stays silent. color_ holds the colour itself, while channels_ and hsv_ are
 * the numbers that the trackers edit in place, so Show has to refresh them together.
 */
#include "windows/YColorEditor.h"

#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YEdit.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YStatic.h"
#include "controls/YTracker.h"
#include "io/YClipboard.h"
#include "io/YValueNumber.h"
#include "presets/editor/YPresetButtons.h"
#include "windows/YColorButton.h"
#include "windows/YColorPicture.h"

namespace {

constexpr char16_t kClipboardFormat[] = u"ArvenlabColor";

constexpr YColor kPalette[] = {{128, 128, 128}, {255, 0, 0},     {255, 255, 0}, {0, 255, 0}, {0, 255, 255}, {0, 0, 255},
                               {255, 0, 255},   {255, 255, 255}, {0, 0, 0},     {128, 0, 0}, {128, 128, 0}, {0, 128, 0},
                               {0, 128, 128},   {0, 0, 128},     {128, 0, 128}, {64, 64, 64}};

// Grey has no hue and black no saturation either: the user finds them where he left them.
YHSV ToHSV(YColor color, const std::array<int, 3>& before) {
    YHSV hsv = color.ToHSV();
    // With hue 85 and saturation 200 before, black keeps both, while a grey of 128 keeps the hue
    // 85 and takes its own saturation 0.
    if (hsv.value == 0 || hsv.saturation == 0)
        hsv.hue = static_cast<uint8_t>(before[0]);
    if (hsv.value == 0)
        hsv.saturation = static_cast<uint8_t>(before[1]);
    return hsv;
}

}  // namespace

YColorEditor::YColorEditor(YControl* parent, YString name, const YValueRef<YColor>& color)
    : YPanel(parent, std::move(name)), field_(AddChild<YColorEditorField>(u"field")) {
    options.savesChildren = false;
    SetHelp(
        YTranslate(u"<name>Color editor</name> mixes a color. Choose one in the field or from the palette, or set its "
                   u"parts. <value>Hue</value>, <value>Saturation</value> and <value>Value</value> also choose what "
                   u"the strip beside the field changes. <value>Hex</value> takes the color as a text when you press "
                   u"enter."));
    AddClipboardButtons();
    YAddRandomButton(*this, presetManager_);
    const auto makePicture = [](const YXMLItem& preset, const YControl& shownBy) {
        const YColor colors[] = {YParseHexColor(preset.GetAttribute(u"value"))};
        return YMakeColorPicture(colors, shownBy);
    };
    YAddPresetButtons(*this, presetManager_, {.look = {.makePicture = makePicture}});
    // Loading a preset sets the colour through SetColor, which is silent, so the owner is told
    // here.
    presetManager_.onPresetLoaded.AddHandler(this, [this](const YOnNotifyParams&) { PostNotify(); });

    AddPalette();
    AddLayout<YLayoutLeft>().Add(field_);
    // No loop arises: ChangeHSV sets the field again by SetHSV, and that does not notify.
    field_.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { ChangeHSV(field_.GetHSV()); });
    AddParts();
    // Runs after all the parts are added, since it reaches only the children that exist by now.
    for (const auto& child : GetChildren())
        child->options.usesParentHelp = true;
    // Has to come last: Show writes to the hex edit and the trackers, which AddParts has made.
    SetColor(color);
}

void YColorEditor::AddClipboardButtons() {
    const auto add = [this](const YString& name, YStdIcon icon, const YString& help, std::function<void()> action) {
        auto button = std::make_unique<YCaptionButton>(name, YContentDataRef::FromPicture(icon));
        button->help = YTranslate(help);
        button->onClick.AddHandler(this, [action = std::move(action)](const YOnNotifyParams&) { action(); });
        AddCaptionButton(std::move(button));
    };
    add(u"copy", YStdIcon::ClipboardCopy, u"<name><img icon=clipboardcopy> Copy button</name> copies the color.",
        [this] { Copy(); });
    add(u"paste", YStdIcon::ClipboardPaste,
        u"<name><img icon=clipboardpaste> Paste button</name> takes over the copied color.", [this] { Paste(); });
}

void YColorEditor::AddPalette() {
    constexpr int kColumns = 8;
    // Eight columns put the 16 colours into two rows.
    auto& grid = AddLayout<YLayoutGrid>(kColumns);
    for (const YColor color : kPalette) {
        auto& button = AddChild<YColorButton>(YString(), color);
        button.onClick.AddHandler(this, [this, color](const YOnClickParams&) { Change(color); });
        grid.Add(button);
    }
}

YTracker& YColorEditor::AddTracker(const YString& name, int& value, std::function<void()> onChange) {
    constexpr int kLargest = 255, kDefault = 128, kWidth = 140;
    // The number works on the caller's variable by its address, so the variable must live as long
    // as the tracker; here these are elements of channels_ and hsv_. By the time onChange runs,
    // the new number is already in the array.
    auto number = std::make_unique<YValueNumber<int>>(&value, 0, kLargest);
    number->SetDefault(kDefault);
    number->SetSteps(1, 10);
    auto& tracker = AddChild<YTracker>(name, std::move(number));
    tracker.placing.minimalClientSize.width = kWidth;
    tracker.onNotify.AddHandler(this, [onChange = std::move(onChange)](const YOnNotifyParams&) { onChange(); });
    trackers_.Add(&tracker);
    return tracker;
}

void YColorEditor::AddParts() {
    auto& grid = AddLayout<YLayoutGrid>(2);
    // The order must match the one in which Show fills channels_, as the index ties name, tracker
    // and number together.
    const YString channels[] = {u"Red", u"Green", u"Blue", u"Alpha"};
    for (size_t i = 0; i < channels_.size(); i++) {
        grid.Add(AddChild<YStatic>(channels[i] + u"label", YContentDataRef::FromText(YTranslate(channels[i]))));
        grid.Add(AddTracker(channels[i], channels_[i], [this] {
            Change({channels_[0], channels_[1], channels_[2], channels_[3]});
        }));
    }
    // The index is also cast to YColorEditorField::Part, so names, hsv_ and that enum must share
    // one order. Hue starts switched on because the field starts with it in the strip.
    const YString parts[] = {u"Hue", u"Saturation", u"Value"};
    for (size_t i = 0; i < hsv_.size(); i++) {
        auto& box = AddChild<YCheckBox>(parts[i] + u"label", YContentDataRef::FromText(YTranslate(parts[i])),
                                        i == 0 ? YCheckBoxState::On : YCheckBoxState::Off);
        box.placing.ratio.width = 0;
        stripGroup_.Add(box);
        stripBoxes_.push_back(&box);
        // The box is a child and outlives this function, so its reference may be kept. A box that
        // goes off does nothing; the one that is on chooses the strip.
        box.onNotify.AddHandler(this, [this, &box, i](const YOnNotifyParams&) {
            if (box.IsOn())
                field_.SetStripPart(static_cast<YColorEditorField::Part>(i));
        });
        grid.Add(box);
        grid.Add(AddTracker(parts[i], hsv_[i], [this] {
            ChangeHSV({static_cast<uint8_t>(hsv_[0]), static_cast<uint8_t>(hsv_[1]), static_cast<uint8_t>(hsv_[2])});
        }));
    }
    hex_ = &AddChild<YEdit>(u"hex");
    // The text is read at enter and not at each key, since half a text is no colour yet. Show then
    // writes it back in the form of ToText.
    hex_->onEnter.AddHandler(this, [this](const YOnNotifyParams&) { Change(YParseHexColor(hex_->GetText())); });
    AddLabeledRow(YContentDataRef::FromText(YTranslate(u"Hex")), *hex_);
}

void YColorEditor::SetColor(const YValueRef<YColor>& color) {
    const YWindowWriter lock(*this);
    color_.Take(color);
    // The hue and saturation shown so far go in, so that setting a grey or black does not throw
    // the trackers back to 0.
    Show(GetColor(), ToHSV(GetColor(), hsv_));
}

void YColorEditor::Show(YColor color, YHSV hsv) {
    const YWindowWriter lock(*this);
    color_.Set(color);
    // Both arrays must be filled before ActualiseAll, because the trackers take their numbers from
    // them.
    channels_ = {color.red, color.green, color.blue, color.alpha};
    hsv_ = {hsv.hue, hsv.saturation, hsv.value};
    trackers_.ActualiseAll();
    field_.SetHSV(hsv);
    hex_->SetText(color.ToText());
    Invalidate();
}

void YColorEditor::Change(YColor color) {
    Show(color, ToHSV(color, hsv_));
    PostNotify();
}

// The parts stay as the hand sets them: a dark colour could not tell them exactly.
void YColorEditor::ChangeHSV(YHSV hsv) {
    // Starting from the present colour rather than a new one carries its alpha over.
    YColor color = GetColor();
    color.FromHSV(hsv);
    Show(color, hsv);
    PostNotify();
}

void YColorEditor::Copy() const {
    YXMLItem item(u"YColor");
    // The colour travels as hex text in an XML item; Paste relies on the same format name and the
    // same place of the text.
    item.SetText(GetColor().ToText());
    try {
        YClipboard::Get().SetDocument(kClipboardFormat, item);
    } catch (const YException&) {  // the clipboard keeps what it has
    }
}

void YColorEditor::Paste() {
    YXMLItem item;
    try {
        YClipboard::Get().GetDocument(kClipboardFormat, item);
    } catch (const YException&) {  // something else was copied
        // The colour stays as it is, and nobody is notified.
        return;
    }
    Change(YParseHexColor(item.GetText()));
}

// The attribute name is shared with LoadPresetSettings and with the pictures of the preset menu.
void YColorEditor::StorePresetSettings(YXMLItem& preset) { preset.SetAttribute(u"value", GetColor().ToText()); }

void YColorEditor::LoadPresetSettings(const YXMLItem& preset) {
    if (const YString* color = preset.FindAttribute(u"value"))
        SetColor(YParseHexColor(*color));
}

YSize YColorEditor::MeasureContent() {
    // This asks for a patch of at least 32 x 32 units in which Paint can show the colour.
    constexpr int kSide = 32;
    return {ScaleX(kSide), ScaleY(kSide)};
}

// In the room that its controls leave, so that their texts can be read on every colour.
void YColorEditor::Paint(YDrawer& drawer) { drawer.FillRectangle(GetClientRect(), GetColor()); }

bool YColorEditor::SaveState(YXMLItem& item) const {
    YPanel::SaveState(item);
    item.SetAttribute(u"color", GetColor().ToText());
    return true;
}

void YColorEditor::RestoreState(const YXMLItem& item) {
    YPanel::RestoreState(item);
    // The colour is saved in any case but read back only on request. It is set after the panel has
    // restored its children, so that Show brings them all to this one colour.
    if (!options.savesChildren)
        return;
    if (const YString* color = item.FindAttribute(u"color"))
        SetColor(YParseHexColor(*color));
    // The field keeps its strip part apart from the boxes, so it is set to match the box that is
    // on.
    for (size_t i = 0; i < stripBoxes_.size(); i++)
        if (stripBoxes_[i]->IsOn())
            field_.SetStripPart(static_cast<YColorEditorField::Part>(i));
}

void YColorEditor::LoadFromXml(const YXMLItem& item) {
    YPanel::LoadFromXml(item);
    if (const YString* color = item.FindAttribute(u"color"))
        SetColor(YParseHexColor(*color));
}
