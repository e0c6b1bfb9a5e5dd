#include "controls/YComboEdit.h"

#include "controls/YButton.h"
#include "lists/YMenu.h"
#include "platform/window/Keys.h"

YComboEdit::YComboEdit(YControl* parent, YString name, YString text) : YEdit(parent, std::move(name), std::move(text)) {
    auto& button = AddChild<YButton>(u"Menu", YContentDataRef::FromPicture(YStdIcon::Down),
                                     [this](const YOnClickParams&) { ShowMenu(); });
    button.options.usesParentHelp = true;
    AddEdgeButton(button);
}

void YComboEdit::SetItems(std::vector<YString> texts) {
    const YWindowWriter lock(*this);
    items_ = std::move(texts);
}

void YComboEdit::ShowMenu() {
    auto menu = std::make_unique<YMenu>(this);
    {
        const YWindowReader lock(*this);
        for (int i = 0; i < std::ssize(items_); i++)
            menu->Add(YContentDataRef::FromText(items_[i]), i);
    }
    menu->onClosed.AddHandler(this, [this, &menu = *menu](const YOnNotifyParams&) {
        if (const YMenuItem* chosen = menu.GetChosenItem())  // the others may be new ones by now
            SetText(chosen->content->GetText());
    });
    menu->ShowModeless();
    list_ = std::move(menu);
}

bool YComboEdit::ProcessSystemEvent(const YSystemEvent& event) {
    const bool isDown = event.kind == YSystemEvent::Kind::KeyDown,
               isKey = isDown || event.kind == YSystemEvent::Kind::KeyUp;
    if (!isKey || (event.key != native::kUp && event.key != native::kDown))
        return YEdit::ProcessSystemEvent(event);
    if (isDown)
        ShowMenu();
    return true;
}

void YComboEdit::LoadFromXml(const YXMLItem& item) {
    YEdit::LoadFromXml(item);
    std::vector<YString> texts;
    if (const YXMLItem* items = item.FindSubItem(u"items"))
        for (const auto& entry : items->GetSubItems())
            if (YSameName(entry->GetName(), u"item"))
                texts.push_back(entry->GetRequiredAttribute(u"text"));
    SetItems(std::move(texts));
}
