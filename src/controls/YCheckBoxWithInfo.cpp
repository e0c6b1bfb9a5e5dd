/*
 * Joins title and explanation into one mark-up text for a check box.
 */
#include "controls/YCheckBoxWithInfo.h"

YCheckBoxWithInfo::YCheckBoxWithInfo(YControl* parent, YString name, const YString& title, const YString& info,
                                     const YValueRef<YCheckBoxState>& state)
    : YCheckBox(parent, std::move(name), YContentDataRef::FromMarkup(YFormat(u"<b>{0}</b><p>{1}", title, info)),
                state) {
    // Aligns the content that the base constructor has taken.
    EditContent().alignment = {YAlign::Start, YAlign::Centre};
}
