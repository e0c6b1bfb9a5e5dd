/*
 * Builds the content of a button as a table row in mark-up, with the icon in a cell of fixed width
 * and the title above the explanation in the next.
 */
#include "controls/YButtonWithInfo.h"

YButtonWithInfo::YButtonWithInfo(YControl* parent, YString name, const YString& title, const YString& info,
                                 std::optional<YStdIcon> icon, std::function<void(const YOnClickParams&)> onClicked)
    : YButton(parent, std::move(name), {}, std::move(onClicked)) {
    // Without an icon the cell is empty but still there, so the texts keep their place.
    const YString picture = icon ? YFormat(u"<img icon={0} align=center valign=center>", YEnumName(*icon)) : YString();
    SetContent(
        YContentDataRef::FromMarkup(YFormat(u"<tr padding=0 cellspaces=0 height=100%>"
                                            u"<td valign=center width=MaxStdIconSizeX padding=3>{0}</td>"
                                            u"<td valign=center autosize=1><p><b>{1}</b><p>{2}</td></tr>",
                                            picture, title, info)));
    // Must follow SetContent, because YButton centres content in OnContentChanged.
    EditContent().alignment = {YAlign::Start, YAlign::Centre};
}
