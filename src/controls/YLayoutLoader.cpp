/*
 * Turns a tree of XML elements into controls, layouts and values by looking up names in three
 * tables of factory functions. Load lets a control read its own attributes, then CreateChildren
 * walks the elements below it: a layout element adds a layout to the same control, a control
 * element adds a child and goes back through Load. An inner control is therefore complete before
 * the outer one goes on. Values come last, through CreateValue. The tables are built on first use,
 * and of the three only the one for controls can change afterwards, by Register.
 */
#include "controls/YLayoutLoader.h"

#include <cmath>

#include "controls/YCheckBox.h"
#include "controls/YComboEdit.h"
#include "controls/YKnob.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutCorner.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YLayoutSwitch.h"
#include "controls/YMultiLineEdit.h"
#include "controls/YProgressBar.h"
#include "controls/YRepeaterButton.h"
#include "controls/YSTMLObject.h"
#include "controls/YScrollBar.h"
#include "controls/YSplitter.h"
#include "controls/YStatic.h"
#include "controls/YStaticMultiLine.h"
#include "controls/YSwitcher.h"
#include "controls/YTabSet.h"
#include "controls/YTracker.h"
#include "controls/YVector2DEditor.h"
#include "controls/YZoomer.h"
#include "core/YLocale.h"
#include "core/YStringMap.h"
#include "core/YThread.h"
#include "io/YUnitValues.h"
#include "io/YValueChoice.h"
#include "lists/YDirectoryTreeControl.h"
#include "lists/YFileListBox.h"
#include "lists/YMenuBar.h"
#include "lists/YTreeControl.h"
#include "windows/YColorEditor.h"
#include "windows/YColorSelectButton.h"

namespace {

using MakeLayout = YLayout& (*)(YControl& owner);
using MakeValue = std::unique_ptr<YValue> (*)();

// The numbers are template arguments, so that each combination is a plain function that fits
// MakeLayout. YLayoutGrid with 1 becomes a grid that starts with one column.
template <class Layout, int... arguments>
YLayout& AddLayout(YControl& owner) {
    return owner.AddLayout<Layout>(arguments...);
}

// The child starts with an empty name; its element is read later, in Load.
template <class Control>
YControl& AddControl(YControl& parent) {
    return parent.AddChild<Control>(YString());
}
// For controls that are made with a content besides the name; it starts as empty text.
template <class Control>
YControl& AddWithText(YControl& parent) {
    return parent.AddChild<Control>(YString(), YContentDataRef::FromText({}));
}

// Start and range are template arguments because a MakeValue pointer can't carry captured numbers.
// What has to be computed at run time or needs a further call gets a lambda of its own in the
// table.
template <class Value, auto start, auto minimum, auto maximum>
std::unique_ptr<YValue> Number() {
    return std::make_unique<Value>(start, minimum, maximum);
}
// E{} is the enumeration's value 0, so the choice starts there whatever that enumerator is called.
template <class E>
std::unique_ptr<YValue> Choice() {
    return std::make_unique<YValueEnum<E>>(E{});
}

const YStringMap<MakeLayout>& GetLayouts() {
    static const YStringMap<MakeLayout> layouts = [] {
        YStringMap<MakeLayout> map;
        map.Set(u"grid", AddLayout<YLayoutGrid, 1>);
        map.Set(u"top", AddLayout<YLayoutTop>);
        map.Set(u"left", AddLayout<YLayoutLeft>);
        map.Set(u"right", AddLayout<YLayoutRight>);
        map.Set(u"bottom", AddLayout<YLayoutBottom>);
        map.Set(u"corner", AddLayout<YLayoutCorner>);
        map.Set(u"vertical", AddLayout<YLayoutVertical>);
        map.Set(u"horizontal", AddLayout<YLayoutHorizontal>);
        map.Set(u"overlay", AddLayout<YLayoutSwitch>);
        map.Set(u"occupyborder", AddLayout<YLayoutOccupyBorder>);
        return map;
    }();
    return layouts;
}

// Not const like the other two tables, since Register adds to it. As a static inside a function it
// is built by the first call, so a Register that runs while other source files are still being
// initialized already finds the table with its own tags.
YStringMap<YLayoutLoader::MakeControl>& GetControls() {
    static YStringMap<YLayoutLoader::MakeControl> controls = [] {
        YStringMap<YLayoutLoader::MakeControl> map;
        map.Set(u"control", AddControl<YControl>);
        map.Set(u"panel", AddControl<YPanel>);
        map.Set(u"container", AddControl<YContainer>);
        map.Set(u"static", AddWithText<YStatic>);
        map.Set(u"multilinestatic", [](YControl& parent) -> YControl& {
            return parent.AddChild<YStaticMultiLine>(YString(), YString(), YTextFlags::Middle);
        });
        map.Set(u"button", AddWithText<YButton>);
        map.Set(u"repeaterbutton", AddWithText<YRepeaterButton>);
        map.Set(u"checkbox", AddWithText<YCheckBox>);
        map.Set(u"comboedit", AddControl<YComboEdit>);
        map.Set(u"edit", AddControl<YEdit>);
        map.Set(u"multilineedit", AddControl<YMultiLineEdit>);
        map.Set(u"tabset", AddControl<YTabSet>);
        map.Set(u"listbox", AddControl<YListBox>);
        map.Set(u"treecontrol", AddControl<YTreeControl>);
        map.Set(u"menubar", AddControl<YMenuBar>);
        map.Set(u"progressbar", AddControl<YProgressBar>);
        map.Set(u"scrollbar",
                [](YControl& parent) -> YControl& { return parent.AddChild<YScrollBar>(YString(), YAxis::Y); });
        map.Set(u"tracker", AddControl<YTracker>);
        map.Set(u"rotator", AddControl<YRotator>);
        map.Set(u"knob", AddControl<YKnob>);
        map.Set(u"zoomer", AddControl<YZoomer>);
        map.Set(u"splitter",
                [](YControl& parent) -> YControl& { return parent.AddChild<YSplitter>(YString(), false); });
        map.Set(u"switcher", AddControl<YSwitcher>);
        map.Set(u"coloreditor", AddControl<YColorEditor>);
        map.Set(u"colorselectbutton", AddControl<YColorSelectButton>);
        map.Set(u"directorytree", AddControl<YDirectoryTreeControl>);
        map.Set(u"filelistbox", AddControl<YFileListBox>);
        map.Set(u"vector2deditor", AddControl<YVector2DEditor>);
        return map;
    }();
    return controls;
}

// The numbers are what a value has before CreateValue lets it read the settings of its element.
const YStringMap<MakeValue>& GetValues() {
    static const YStringMap<MakeValue> values = [] {
        YStringMap<MakeValue> map;
        map.Set(u"int", Number<YValueNumber<int>, 0, 0, 100>);
        map.Set(u"int32", Number<YValueNumber<int>, 0, 0, 100>);
        map.Set(u"int64", Number<YValueNumber<int64_t>, int64_t{0}, 0, 100>);
        map.Set(u"int16", Number<YValueNumber<short>, short{0}, short{0}, short{100}>);
        map.Set(u"float", Number<YValueNumber<float>, 0.0f, 0.0f, 100.0f>);
        map.Set(u"double", Number<YValueNumber<double>, 0.0, 0.0, 100.0>);
        map.Set(u"stepdouble", []() -> std::unique_ptr<YValue> { return std::make_unique<YValueStepDouble>(); });
        map.Set(u"percents", Number<YValuePercents, 0.0, 0.0, 1.0>);
        map.Set(u"signalgeneratorshape", Number<YValueSignalGeneratorShape, 5.0, 0.0, 15.0>);
        map.Set(u"frequency", Number<YValueFrequency, 1000.0, 20.0, 20000.0>);
        map.Set(u"frequencylog", []() -> std::unique_ptr<YValue> {
            // Counts in powers of ten: the limits are about 1.3 and 4.3, for 20 and 20000, and the
            // start of 2.0 stands for 100.
            return std::make_unique<YValueFrequencyLog>(2.0, std::log10(20), std::log10(20000));
        });
        map.Set(u"frequencylinear", Number<YValueFrequencyLinear, 1000.0, 20.0, 20000.0>);
        map.Set(u"volume", Number<YValueVolume, 1.0, 0.0, 1.0>);
        map.Set(u"panorama", Number<YValuePan, 0.0, -1.0, 1.0>);
        map.Set(u"pitch", Number<YValuePitch, 1.0, 0.25, 4.0>);
        map.Set(u"timems", []() -> std::unique_ptr<YValue> {
            auto value = std::make_unique<YValueTimeMS>(1.0, 0.0, 1.0);
            value->SetSteps(0.001, 0.01);
            return value;
        });
        map.Set(u"stdicon", Choice<YStdIcon>);
        map.Set(u"stdbitmap", Choice<YStdBitmap>);
        map.Set(u"stdcursor", Choice<YStdCursor>);
        map.Set(u"stdfont", Choice<YStdFont>);
        map.Set(u"stdcolor", Choice<YStdColor>);
        map.Set(u"horizontalobjectlayout", Choice<YHorizontalObjectLayout>);
        map.Set(u"verticalobjectlayout", Choice<YVerticalObjectLayout>);
        map.Set(u"language", Choice<YLocale::Language>);
        map.Set(u"country", Choice<YLocale::Country>);
        map.Set(u"threadpriority", Choice<YThread::Priority>);
        map.Set(u"controltype", Choice<YControlType>);
        map.Set(u"captiontype", Choice<YCaptionType>);
        map.Set(u"modalvalue", Choice<YModalValue>);
        map.Set(u"checkboxstate", Choice<YCheckBoxState>);
        return map;
    }();
    return values;
}

// Layout names are looked up first, so they win over a control tag of the same name. The recursion
// for a layout passes the same parent on, because a layout is no control: what stands inside it
// becomes children of that parent, and a layout within a layout is one more layout of the parent.
void CreateChildren(YControl& parent, const YXMLItem& element, bool isInLayout) {
    for (const auto& item : element.GetSubItems()) {
        if (const MakeLayout* make = GetLayouts().Find(item->GetName())) {
            (*make)(parent).LoadFromXml(*item);
            CreateChildren(parent, *item, true);
        } else if (const auto* makeControl = GetControls().Find(item->GetName())) {
            YControl& control = (*makeControl)(parent);
            // Builds everything below the control before the layout gets it.
            YLayoutLoader::Load(control, *item);
            // The client control of the parent stays out of the layouts, even when its element
            // stands inside one.
            if (!isInLayout || parent.GetClientControl() == &control)
                continue;
            // There is at least one, as isInLayout is true only after a layout was made for this
            // parent. If a top element holds a knob, then a left element, then an edit, the edit
            // goes into the left layout.
            YLayout& layout = *parent.GetLayouts().back();  // the one that was made last, also by an element inside
            layout.Add(control);
            layout.LoadControlAttributes(control, *item);
        }
    }
}

}  // namespace

void YLayoutLoader::Load(YControl& control, const YXMLItem& element) {
    control.LoadFromXml(element);
    CreateChildren(control, element, false);
    // Has to wait for CreateChildren, which makes the controls inside the splitter.
    if (auto* splitter = dynamic_cast<YSplitter*>(&control))
        splitter->FillCells();
    // The elements for the value and its maximum have no entry in the built-in tables, so
    // CreateChildren passes over them and they are picked up here, the value before its maximum.
    if (auto* shown = dynamic_cast<YControlValue*>(&control)) {
        if (const YXMLItem* value = element.FindSubItem(u"value"))
            shown->SetValue(CreateValue(*value));
        if (const YXMLItem* maximum = element.FindSubItem(u"maxvalue"))
            shown->SetMaximum(CreateValue(*maximum));
    }
}

// The type chooses the kind of value with its start and range; the settings of the element are
// read on top of that. A volume, for example, begins at 1.0 within 0 to 1.
std::unique_ptr<YValue> YLayoutLoader::CreateValue(const YXMLItem& element) {
    const MakeValue* make = GetValues().Find(element.GetRequiredAttribute(u"type"));
    if (!make)
        return nullptr;
    std::unique_ptr<YValue> value = (*make)();
    value->ReadSettingsXml(element);
    return value;
}

// Works for elements that are loaded from then on. A tag that is also the name of a layout is
// never reached, since CreateChildren asks for layouts first.
void YLayoutLoader::Register(const YString& tag, MakeControl make) { GetControls().Set(tag, std::move(make)); }
