#include "controls/YHelpInfo.h"

#include "controls/YComboEdit.h"
#include "controls/YKnob.h"
#include "controls/YProgressBar.h"
#include "controls/YSplitter.h"
#include "controls/YSwitcher.h"
#include "controls/YTabSet.h"
#include "controls/YTracker.h"
#include "controls/YValueButton.h"
#include "controls/YVector2DEditor.h"
#include "controls/YWindowRecord.h"
#include "controls/YZoomer.h"

// The texts about the use of the standard controls stand together, since many of them share their lines.

void YWriteHelpInfo(YXMLItem& item, const YString& name, const YString& description,
                    std::initializer_list<YHelpLine> usage) {
    item.SetAttribute(u"controlname", YTranslate(name));
    item.SetAttribute(u"control", YTranslate(description));
    for (const YHelpLine& line : usage)
        if (line.applies)
            item.AddSubItem(u"controlitem").SetText(YTranslate(line.text));
}

namespace {

constexpr YString kDrag = u"<control>Click/drag using left mouse button</control> to change the value.";
constexpr YString kPull = u"<control>Drag up or down using left mouse button</control> to change the value.";
constexpr YString kDefault = u"<control>Right mouse button</control> selects default value.";
constexpr YString kFine =
    u"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using <control>middle mouse "
    u"button</control> or using <control>left mouse button while holding Ctrl</control> modify the value more "
    u"accurately.";
constexpr YString kEnds =
    u"<control>Home key</control> configures minimal possible value, conversely <control>end key</control> sets a "
    u"maximal one.";
constexpr YString kToHost = u"After a click they belong to your music program until you press Tab.";
constexpr YString kRestore =
    u"<control>Esc or Backspace keys</control> restore the original value when hit during dragging.";
constexpr YString kType = u"<control>Shift + left mouse button</control> lets you edit the value as text.";

}  // namespace

void YProgressBar::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Progress-bar",
                   u"Progress-bar shows the state during a time-consuming operation. The operation shall finish when "
                   u"the percentage reaches 100%.");
}

void YEdit::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Edit",
                   u"Edit control provides standard way to specify any kind of text string. It can have limited length "
                   u"or limited set of allowed characters. ",
                   {{u"<control>Shift+arrows/home/end</control> modifies selection."},
                    {u"<control>Ctrl+C</control> copies the selected text to the clipboard."},
                    {u"<control>Ctrl+V</control> pastes text from the clipboard, replacing the selected text or "
                     u"inserting it into current cursor position."},
                    {u"<control>Ctrl+A</control> selects the whole text."},
                    {u"<control>Ctrl+Tab</control> inserts a tabulator character. This combination is provided because "
                     u"tab key alone moves keyboard focus to the next control."}});
}

void YComboEdit::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Combo-edit",
                   u"Combo-edit control is editable like normal editor, however you can use button located on the "
                   u"right side to show a menu containing predefined values.",
                   {{u"<control>Up or Down key</control> or a click on the button shows the menu."}});
}

void YSwitcher::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Switcher",
        u"Switcher is an alternative to tracker or knob controls, but it has only a limited set of values.",
        {{u"<control>Left mouse button</control> shows a menu with list of all possible values. This function might be "
          u"unavailable in certain cases when the number of possible values is too high."},
         {u"<control>Up</control> and <control>down</control> arrow keys, <control>buttons</control> in the control "
          u"and <control>mouse-wheel</control> increase or decrease the value."}});
}

void YTracker::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    const YString description =
        u"Tracker (also known as a slider) is an alternative to common knob control. However the tracker is typically "
        u"quite small, easy to use and capable of quite high precision and in most cases provides immediate text or "
        u"similar representation of value you are editing.";
    if (!GetMaximum())
        return YWriteHelpInfo(item, u"Tracker", description,
                              {{kDrag},
                               {kDefault},
                               {kFine},
                               {kEnds},
                               {kToHost, GetWindowRecord().isEmbedded},
                               {kRestore},
                               {kType, allowsTyping}});
    YWriteHelpInfo(
        item, u"Interval tracker", description,
        {{u"<control>Click/drag using left mouse button</control> to change the bottom limit."},
         {u"<control>Shift + left mouse button</control> lets you edit the bottom value as text.", allowsTyping},
         {u"<control>Click/drag using right mouse button</control> to change the top limit."},
         {u"<control>Shift + right mouse button</control> lets you edit the top value as text.", allowsTyping},
         {u"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using <control>middle "
          u"mouse button</control> or using <control>left mouse button while holding Ctrl</control> modify the "
          u"bottom limit more accurately."},
         {kRestore},
         {u"<control>Home key</control> configures minimal possible value, conversely <control>End key</control> sets "
          u"the maximal one to the bottom limit. Hold <control>Alt key</control> to apply these to the top limit."}});
}

void YRotator::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Knob", u"Knob is an alternative to trackers, which simulates physical knobs.",
                   {{kPull},
                    {kDefault},
                    {u"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using "
                     u"<control>left mouse button while holding Ctrl</control> modify the value more accurately."},
                    {kEnds},
                    {kToHost, GetWindowRecord().isEmbedded},
                    {kRestore},
                    {kType, allowsTyping}});
}

void YValueButton::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Value button",
                   u"Value button is an alternative to the tracker and its main advantage is that it is very small. In "
                   u"some cases the button simply serves as a clickable item and a menu is shown when clicked. However "
                   u"mouse wheel and other controls still do work.",
                   {{kPull},
                    {kDefault},
                    {kFine},
                    {kEnds},
                    {kToHost, GetWindowRecord().isEmbedded},
                    {u"<control>Shift + left mouse button</control> or <control>double-click using left mouse "
                     u"button</control> lets you edit the value as text.",
                     allowsTyping}});
}

void YZoomer::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Zoomer", u"Zoomer provides a simple way to zoom and move in an enlargeable view. ",
        {{u"<control>Plus (+) button</control> zooms in."},
         {u"<control>Minus (-) button</control> zooms out."},
         {u"<control>One (1) button</control> zooms to default ratio, which typically means full zoom-out."}});
}

void YTabSet::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Tab-set",
        u"Tab-set is typically used wherever there is too much to edit, but not enough space to fit. It can also be "
        u"used to switch between possible alternatives.",
        {{u"<control>Left mouse button</control> selects a tab."},
         {u"<control>Right mouse button</control> shows a menu containing all of the tabs. This can be useful when "
          u"there are too many of them and they cannot fit in the control."},
         {u"<control>Left and right arrows</control> select neighboring tab."},
         {u"Click on one of the buttons on the border to scroll in the control and show currently invisible tabs."}});
}

void YSplitter::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Splitter", u"Splitter is typically used to subdivide an area between multiple editors. ",
        {{u"<control>Drag a separator</control> to resize a row or column."},
         {u"<control>Drag a crossing of two separators</control> to resize all affected rows and columns."}});
}

void YVector2DEditor::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Vector editor", u"Vector editor is a simple control used to specify a 2D vector.",
                   {{u"<control>Click/drag using left mouse button</control> to set the vector direction."}});
}
