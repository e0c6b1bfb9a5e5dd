/*
 * Keeps every text in the flat list entries_, together with its tree group, and fills the visible
 * rows from there whenever a group is selected. There are two layouts: a single list, and a
 * splitter with tree and list. Both lists share one set of rows, and the first text with a group
 * switches to the splitter. The window adds buttons and double clicks, which both end in Accept.
 */
#include "lists/YStringListBoxWithTree.h"

#include "controls/YDialogButtons.h"
#include "controls/YSplitter.h"
#include "controls/YWindowRecord.h"

namespace {

constexpr YSize kHalf{200, 200}, kWhole{300, 200};

std::unique_ptr<YTreeControlItem> MakeGroup(const YString& name) {
    return std::make_unique<YTreeControlItem>(YContentDataRef::FromText(name));
}

// GetValue casts list rows to this type unchecked, so no other kind of row may be added to the
// lists.
struct Row : YStringListBoxItem {
    Row(YString text, int value) : YStringListBoxItem(std::move(text)), value(value) {}
    int value;
};

}  // namespace

YStringListBoxWithTree::YStringListBoxWithTree(YControl* parent, YString name, const YString& rootCaption)
    : YContainer(parent, std::move(name)),
      splitter_(AddChild<YSplitter>(u"splitter", false)),
      tree_(splitter_.AddChild<YTreeControl>(u"tree")),
      list_(splitter_.AddChild<List>(u"list")),
      singleList_(AddChild<List>(u"listsingle")) {
    tree_.placing.minimalClientSize = list_.placing.minimalClientSize = kHalf;
    singleList_.placing.minimalClientSize = kWhole;
    // With shared rows, whatever is added through list_ appears in the single list as well.
    singleList_.SetRows(list_.GetRows());
    splitter_.SetDimensions(2, 1);
    splitter_.FillCells();
    splitter_.SetVisible(false);
    SetClientControl(&singleList_);

    // The root is selected before the handler is added. Texts without a group belong to the root,
    // so AddString shows them at once.
    tree_.SetSelected(&tree_.SetRoot(MakeGroup(rootCaption)));
    tree_.onSelectionChanged.AddHandler(this, [this](const YOnNotifyParams&) { ShowGroup(); });
}

void YStringListBoxWithTree::AddString(std::span<const YString> path, int value) {
    if (path.empty())
        return;
    // The path A, B, x puts x into group B below A; the path x alone puts it into the root.
    YTreeItem& group = GetGroup(path.first(path.size() - 1));
    entries_.push_back({&group, path.back(), value});
    // Texts of other groups wait in entries_ until ShowGroup fetches them.
    if (&group == tree_.GetSelected())
        list_.GetRows()->Add(std::make_unique<Row>(path.back(), value));
}

YTreeItem& YStringListBoxWithTree::GetGroup(std::span<const YString> path) {
    YTreeItem* group = tree_.GetRoot();
    for (const YString& name : path) {
        // A group that exists under this name is used again, so paths with the same beginning
        // share their groups.
        YTreeItem* next = group->FindChild(name);
        group = next ? next : &group->AddItem(MakeGroup(name));
    }
    // Happens once, at the first text that has a group. From then on GetList answers the list in
    // the splitter.
    if (!path.empty() && !splitter_.IsVisible()) {
        singleList_.SetVisible(false);
        splitter_.SetVisible(true);
        SetClientControl(&splitter_);
    }
    return *group;
}

void YStringListBoxWithTree::ShowGroup() {
    const YWindowWriter lock(*this);
    List::Rows& rows = *list_.GetRows();
    rows.Clear();
    for (const Entry& entry : entries_)
        if (entry.group == tree_.GetSelected())
            rows.Add(std::make_unique<Row>(entry.text, entry.value));
    list_.SetSelected(0);
    list_.Actualise();
}

YStringListBoxWithTree::List& YStringListBoxWithTree::GetList() const {
    return splitter_.IsVisible() ? list_ : singleList_;
}

std::optional<int> YStringListBoxWithTree::GetValue() const {
    const YWindowReader lock(*this);
    const YStringListBoxItem* row = GetList().GetCurrentItem();
    return row ? std::optional(static_cast<const Row*>(row)->value) : std::nullopt;
}

void YStringListBoxWithTree::SetValue(int value) {
    const YWindowWriter lock(*this);
    const auto entry = std::ranges::find(entries_, value, &Entry::value);
    if (entry == entries_.end())
        throw YException(u"Unknown item to set.");
    tree_.SetSelected(static_cast<YTreeControlItem*>(entry->group));
    tree_.EnsureVisible(*entry->group);
    // Called directly, so the rows of the group are there before one is selected, whatever the
    // tree reported.
    ShowGroup();
    // ShowGroup keeps the order of entries_, so the row is the number of earlier entries in the
    // same group. For groups A, B, A, A the fourth entry stands in row 2.
    const auto place = std::count_if(entries_.begin(), entry, [&](const Entry& e) { return e.group == entry->group; });
    GetList().SetSelected(static_cast<int>(place));
}

YStringListBoxWithTreeWindow::YStringListBoxWithTreeWindow(YControl* owner, YString name, const YString& title,
                                                           const YString& rootCaption)
    : YStringListBoxWithTree(nullptr, std::move(name), rootCaption) {
    MakeTopLevelWindow(owner, title);
    options.savesChildren = false;
    SetCaptionButtons({.help = false});
    const YOkCancelButtons buttons(*this);
    // The button must not close the dialog by itself: Accept does so only when a text is picked.
    buttons.ok.modalValue = YModalValue::None;
    buttons.ok.onClick.AddHandler(this, [this](const YOnClickParams&) { Accept(); });
    // Both lists need the handler, since the texts added later decide which one is shown.
    for (List* list : {&list_, &singleList_})
        list->OnMouseClick(YMouseClick::LeftDouble).AddHandler(this, [this, list](const YOnClickParams& click) {
            if (list->IsOnCurrentItem(click))
                Accept();
        });
}

int YStringListBoxWithTreeWindow::ShowModal() {
    GetList().SetFocus();
    return YStringListBoxWithTree::ShowModal();
}

void YStringListBoxWithTreeWindow::Accept() {
    if (GetValue())
        CloseWindow(static_cast<int>(YModalValue::Ok));
}
