/*
 * Builds menu rows by putting texts and icons into mark-up templates, which YSTML then draws. The
 * constructors for texts and pictures format a template, pass it through MakeContent and end in
 * the constructor that takes finished content. A sub-menu is reached through a weak link, with an
 * owning pointer beside it when it belongs to the row.
 */
#include "lists/YMenuItem.h"

#include "controls/YSTML.h"
#include "lists/YMenu.h"

namespace {

constexpr char16_t kIcon[] = u"<img icon={0} align=center valign=center>";
// Number 0 is the key under which MakeContent puts the picture into the image table.
constexpr char16_t kPicture[] = u"<img number=0 align=center valign=center>";
// The first cell has a fixed width even when it is empty, which keeps the texts of rows with and
// without icons in line.
constexpr char16_t kRow[] =
    u"<tr padding=0 cellspaces=3 height=100%>"
    u"<td valign=center width=MaxStdIconSizeX padding=3>{0}</td><td valign=center>{1}</td></tr>";
constexpr char16_t kRowWithDescription[] =
    u"<tr padding=0 cellspaces=3 height=100%>"
    u"<td valign=center width=MaxStdIconSizeX padding=3>{0}</td>"
    u"<td valign=center autosize=1><p><b>{1}</b><p>{2}</td></tr>";

YString GetIconCell(std::optional<YStdIcon> icon) { return icon ? YFormat(kIcon, YEnumName(*icon)) : YString(); }

YContentDataRef MakeContent(const YString& markup, std::shared_ptr<const YBitmap> picture = {}) {
    YSTMLImageTable pictures;
    if (picture)
        pictures.Insert(0, std::move(picture));
    YContentDataRef content = YContentDataRef::FromDrawer(std::make_unique<YSTML>(markup, false, std::move(pictures)));
    content.Edit().borderX = content.Edit().borderY = 0;
    return content;
}

}  // namespace

YMenuItem::YMenuItem(YContentDataRef content, int id) : id(id), content(std::move(content)) {}
YMenuItem::YMenuItem(const YString& text, std::optional<YStdIcon> icon, int id)
    : YMenuItem(MakeContent(YFormat(kRow, GetIconCell(icon), text)), id) {}
YMenuItem::YMenuItem(const YString& title, const YString& description, std::optional<YStdIcon> icon, int id)
    : YMenuItem(MakeContent(YFormat(kRowWithDescription, GetIconCell(icon), title, description)), id) {}
YMenuItem::YMenuItem(const YString& text, std::shared_ptr<const YBitmap> picture, int id)
    : YMenuItem(MakeContent(YFormat(kRow, kPicture, text), std::move(picture)), id) {}
// Stands here because deleting the owned sub-menu needs the whole YMenu, which the header only
// declares.
YMenuItem::~YMenuItem() = default;

std::unique_ptr<YMenuItem> YMenuItem::MakeSeparator() {
    YContentDataRef line = MakeContent(u"<hline>");
    line.Edit().alignment = {YAlign::Start, YAlign::Centre};
    auto separator = std::make_unique<YMenuItem>(std::move(line));
    separator->isEnabled = false;
    return separator;
}

void YMenuItem::SetSubmenu(std::unique_ptr<YMenu> menu) {
    // The link is taken before the move, which leaves menu null.
    submenu_ = menu ? menu->GetLink() : std::weak_ptr<YMenu>();
    ownSubmenu_ = std::move(menu);
}

void YMenuItem::ShowSubmenu(const YMenu& menu) {
    // A sub-menu that the row owned ends here, so the menu passed must be a different one.
    ownSubmenu_.reset();
    submenu_ = menu.GetLink();
}
