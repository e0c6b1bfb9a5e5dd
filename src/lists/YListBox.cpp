/*
 * Fills a list box and its rows from layout XML: each "item" element becomes a row, and other
 * elements are skipped.
 */
#include "lists/YListBox.h"

#include "lists/YCheckMark.h"

void YListBoxItem::LoadFromXml(const YXMLItem& item) {
    content.Edit().LoadFromXml(item);
    SetCheck(YReadCheckMark(item));
    // The present value is the fallback, so a missing attribute changes nothing.
    hasCheckBox = item.GetAttributeInt(u"hascheckbox", hasCheckBox) != 0;
    isEnabled = item.GetAttributeInt(u"enabled", isEnabled) != 0;
    isSelected = item.GetAttributeInt(u"selected", isSelected) != 0;
}

void YListBox::LoadFromXml(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YListBoxT::LoadFromXml(item);
    std::vector<std::unique_ptr<YListBoxItem>> rows;
    for (const auto& element : item.GetSubItems()) {
        if (element->GetName() != u"item")
            continue;
        YContentDataRef content;
        // Defaults, set before the row reads its element.
        content.Edit().textFlags = YTextFlags::SingleLine;
        content.Edit().alignment = {YAlign::Start, YAlign::Centre};
        rows.push_back(std::make_unique<YListBoxItem>(std::move(content)));
        rows.back()->LoadFromXml(*element);
    }
    AddItems(std::move(rows));
    // After the rows are there, as an index outside the list is ignored.
    SetSelected(static_cast<int>(item.GetAttributeInt(u"selected", -1)));
}
