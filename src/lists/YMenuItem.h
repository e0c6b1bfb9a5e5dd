#pragma once

#include <optional>

#include "core/YEvent.h"
#include "lists/YListRow.h"

class YMenu;

// One row of a menu. Texts are mark-up: whatever comes from outside, such as the name of a preset, goes through
// YEscapeMarkup. Icons and texts of all rows stand below each other.
class YMenuItem : public YListRow {
public:
    explicit YMenuItem(YContentDataRef content, int id = 0);
    explicit YMenuItem(const YString& text, std::optional<YStdIcon> icon = {}, int id = 0);
    YMenuItem(const YString& title, const YString& description, std::optional<YStdIcon> icon, int id);
    YMenuItem(const YString& text, std::shared_ptr<const YBitmap> picture, int id);
    ~YMenuItem() override;
    static std::unique_ptr<YMenuItem> MakeSeparator();

    int id;  // what the menu answers when it is chosen; not -1
    YContentDataRef content;
    YEvent<YOnNotifyParams> onChosen;  // posted, with the item as sender

    // The menu that opens beside the row. One that ShowSubmenu gets belongs to somebody else, and may end at any time.
    YMenu* GetSubmenu() const { return submenu_.lock().get(); }
    void SetSubmenu(std::unique_ptr<YMenu> menu);
    void ShowSubmenu(const YMenu& menu);

    YContentDataRef GetContent(const YControl&, bool) const override { return content; }

private:
    std::unique_ptr<YMenu> ownSubmenu_;
    std::weak_ptr<YMenu> submenu_;
};
