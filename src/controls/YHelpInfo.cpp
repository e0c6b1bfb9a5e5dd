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
constexpr YString kDefault = u"<control>Right mouse button</control> selects default value.";
constexpr YString kFine =
    u"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using <control>middle mouse "
    u"button</control> or using <control>left mouse button while holding Ctrl</control> modifies the value more "
    u"accurately.";
constexpr YString kEnds =
    u"<control>Home key</control> sets the minimal possible value, <control>end key</control> the maximal one.";
constexpr YString kRestore =
    u"<control>Esc or Backspace keys</control> restore the original value when hit during dragging.";
constexpr YString kType = u"<control>Shift + left mouse button</control> lets you edit the value as text.";

}  // namespace

void YProgressBar::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Progress-bar",
                   u"Progress-bar shows how far a longer operation is. It ends when the percentage reaches 100%.");
}

void YEdit::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Edit",
                   u"Edit control takes any kind of text. Its length or the allowed characters may be limited.",
                   {{u"<control>Shift+arrows/home/end</control> modifies the selection."},
                    {u"<control>Ctrl+C</control> copies the selected text to the clipboard."},
                    {u"<control>Ctrl+V</control> pastes text from the clipboard. It replaces the selected text or is "
                     u"inserted at the cursor."},
                    {u"<control>Ctrl+A</control> selects the whole text."},
                    {u"<control>Ctrl+Tab</control> inserts a tabulator character. The tab key alone moves the keyboard "
                     u"focus to the next control."}});
}

void YComboEdit::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Combo-edit",
                   u"Combo-edit control is editable like a normal edit. The button on its right side shows a menu with "
                   u"predefined values.",
                   {{u"<control>Up or Down key</control> or a click on the button shows the menu."}});
}

void YSwitcher::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Switcher", u"Switcher is an alternative to tracker or knob controls for a limited set of values.",
        {{u"<control>Left mouse button</control> shows a menu with all possible values, unless there are too many."},
         {u"<control>Up</control> and <control>down</control> arrow keys, <control>buttons</control> in the control "
          u"and <control>mouse-wheel</control> increase or decrease the value."}});
}

void YTracker::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    const YString description =
        u"Tracker (also known as slider) is an alternative to the common knob. It is small, easy to use and precise, "
        u"and in most cases it shows the value as text.";
    if (!GetMaximum())
        return YWriteHelpInfo(item, u"Tracker", description,
                              {{kDrag}, {kDefault}, {kFine}, {kEnds}, {kRestore}, {kType, allowsTyping}});
    YWriteHelpInfo(
        item, u"Interval tracker", description,
        {{u"<control>Click/drag using left mouse button</control> to change the bottom limit."},
         {u"<control>Shift + left mouse button</control> lets you edit the bottom value as text.", allowsTyping},
         {u"<control>Click/drag using right mouse button</control> to change the top limit."},
         {u"<control>Shift + right mouse button</control> lets you edit the top value as text.", allowsTyping},
         {u"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using <control>middle "
          u"mouse button</control> or using <control>left mouse button while holding Ctrl</control> modifies the "
          u"bottom limit more accurately."},
         {kRestore},
         {u"<control>Home key</control> sets the bottom limit to the minimal possible value, <control>End "
          u"key</control> to the maximal one. Hold <control>Alt key</control> to do this to the top limit."}});
}

void YRotator::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Knob", u"Knob is an alternative to trackers that works like a physical knob.",
                   {{kDrag},
                    {kDefault},
                    {u"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using "
                     u"<control>left mouse button while holding Ctrl</control> modifies the value more accurately."},
                    {kEnds},
                    {kRestore},
                    {kType, allowsTyping}});
}

void YValueButton::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Value button",
                   u"Value button is a very small alternative to the tracker. Some value buttons show a menu when you "
                   u"click them; mouse wheel and keys work there, too.",
                   {{kDrag},
                    {kDefault},
                    {kFine},
                    {kEnds},
                    {u"<control>Shift + left mouse button</control> or <control>double-click using left mouse "
                     u"button</control> lets you edit the value as text.",
                     allowsTyping}});
}

void YZoomer::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Zoomer", u"Zoomer enlarges and moves a view.",
                   {{u"<control>Plus (+) button</control> zooms in."},
                    {u"<control>Minus (-) button</control> zooms out."},
                    {u"<control>One (1) button</control> shows everything."}});
}

void YTabSet::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Tab-set",
        u"Tab-set is used where there is too much to fit into the space. It can also switch between alternatives.",
        {{u"<control>Left mouse button</control> selects a tab."},
         {u"<control>Right mouse button</control> shows a menu with all tabs. This is useful when they do not all fit "
          u"into the control."},
         {u"<control>Left and right arrows</control> select the neighboring tab."},
         {u"The buttons on the border scroll to the tabs that do not fit."}});
}

void YSplitter::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(
        item, u"Splitter", u"Splitter divides an area between several editors.",
        {{u"<control>Drag a separator</control> to resize a row or column."},
         {u"<control>Drag a crossing of two separators</control> to resize all affected rows and columns."}});
}

void YVector2DEditor::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, u"Vector editor", u"Vector editor specifies a direction and a distance.",
                   {{u"<control>Click/drag using left mouse button</control> to set the vector direction."}});
}
