/*
 * Shows the folders of a preset document as a tree beside the presets of the selected folder, and
 * edits them through buttons. Rows and tree items refer into the shared document_, so an action
 * first keeps its own pointer to it. One that changes something then asks the user where needed
 * and hands a change to Edit, which finds the same item in the newest document, applies the change
 * there and shows a copy of the result. ShowDocument, SelectItem and ShowFolder then run in this
 * order. A question may outlast the window, so registration is checked before members are used
 * again.
 */
#include "presets/editor/PresetWindow.h"

#include "controls/YDialogButtons.h"
#include "controls/YLayoutSide.h"
#include "controls/YRenderer.h"
#include "controls/YSplitter.h"
#include "io/YStdFileStream.h"
#include "lists/YFileDialog.h"
#include "lists/YFileListBox.h"
#include "presets/YPresetDocument.h"
#include "presets/editor/YPresetMenu.h"
#include "presets/editor/YPresetTrade.h"
#include "style/YStyle.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

// The parent is fetched first, as the item is gone after Delete. Edit selects the answered folder
// afterwards. The document itself has no parent and must not be given here.
const YXMLItem& DeleteItem(YXMLItem& item) {
    YXMLItem& folder = *item.GetParent();
    item.Delete();
    return folder;
}

// Tries the wish as it is, then numbers from 2: beside "Bass" and "Bass 2", the wish "Bass"
// becomes "Bass 3". Trimming keeps a wish that ends in a space, such as the proposed "New folder
// ", from having two before its number.
YString FindFreeFolderName(const YXMLItem& folder, const YString& wish) {
    YString name = wish;
    for (int number = 2; folder.FindSubItemWithAttribute(u"Directory", u"Name", name); number++)
        name = YFormat(u"{0} {1}", wish.TrimmedCopy(), number);
    return name;
}

// These answer nothing, too, when the owner has been closed meanwhile.
std::optional<YString> AskFolderName(YControl& owner, const YString& question, const YString& name) {
    const auto entered = YShowEditText(&owner, {.info = YContentDataRef::FromText(YTranslate(question)), .text = name});
    return YWindows::Get()->IsRegisteredWindow(&owner) ? entered : std::nullopt;
}

// Both modes use the same name, and so begin where the user was last.
std::optional<YString> AskFile(YControl& owner, YFileDialog::Mode mode, const YString& caption,
                               const YString& proposal = {}) {
    const std::vector<YFileFilter> filters{{YTranslate(u"Preset directories"), {u"ypresets"}}};
    YFileDialog dialog(&owner, u"ExportPresets", mode, YTranslate(caption), filters);
    if (mode == YFileDialog::Mode::Save)
        dialog.SetFileName(YAddExtension(proposal, u"ypresets"));
    if (dialog.ShowModal() != static_cast<int>(YModalValue::Ok) || !YWindows::Get()->IsRegisteredWindow(&owner))
        return {};
    return dialog.GetFilePath();
}

}  // namespace

// The pictures of presets are made when their rows come into view.
class YPresetManagerBase::PresetWindow::Row : public YListRow {
public:
    // Both references must outlive the row: the preset belongs to the shown document, the look to
    // the window.
    Row(const YXMLItem& preset, const YPresetLook& look) : preset(preset), look_(look) {}

    const YXMLItem& preset;

    YString GetText() const override { return YGetPresetCaption(preset); }
    YContentDataRef GetContent(const YControl& list, bool) const override {
        // Captions are made anew for each call. A picture is made once and kept until ShowFolder
        // replaces the rows, hence the mutable field.
        if (look_.HasNames())
            return look_.GetContent(preset, list);
        if (!picture_)
            picture_ = look_.GetContent(preset, list);
        return *picture_;
    }

private:
    const YPresetLook& look_;
    mutable std::optional<YContentDataRef> picture_;
};

YPresetManagerBase::PresetWindow::PresetWindow(YControl& owner, YPresetManagerBase& manager, YPresetLook look)
    : YWindow(&owner, manager.GetPrefix() + u"presets", YTranslate(u"Presets")),
      manager_(manager),
      look_(std::move(look)) {
    SetHelp(YTranslate(u"<name>Preset management window</name> provides management for your presets."));
    const YCloseButtonBar closeBar(*this);
    auto& splitter = AddChild<YSplitter>(u"splitter", false);
    SetClientControl(&splitter);
    tree_ = &splitter.AddChild<YTreeControlT<PresetTree>>(u"tree");
    list_ = &splitter.AddChild<YListBoxT<Row>>(u"listbox");
    splitter.SetDimensions(2, 1);
    splitter.FillCells();
    AddFolders();
    AddPresets();
    list_->SetFocus();

    auto document = std::make_shared<YXMLItem>();
    try {
        *document = manager_.ReadDocument();
    } catch (const YException& failure) {
        // The window then shows an empty document, and the message waits until ShowModeless has
        // brought the window up.
        failure_ = failure.GetMessage();
    }
    ShowDocument(std::move(document), nullptr);
    SelectCurrentPreset();
}

YButton& YPresetManagerBase::PresetWindow::AddButton(YLayout& row, const YString& name, const YString& caption,
                                                     YStdIcon icon, void (PresetWindow::*action)()) {
    // The button becomes a child of the tree or the list that owns the layout, so both can have an
    // "add" and a "delete".
    YControl& list = row.GetOwner();
    auto& button = list.AddChild<YButton>(name, YContentDataRef::FromTextAndPicture(YTranslate(caption), icon));
    // Actions may throw, as ShowLoss does on purpose; YShowFailure is what stands between them and
    // the click.
    button.onClick.AddHandler(
        this, [this, action](const YOnClickParams&) { YShowFailure(*this, [&] { (this->*action)(); }); });
    button.options.usesParentHelp = true;
    row.Add(button);
    return button;
}

void YPresetManagerBase::PresetWindow::AddFolders() {
    tree_->SetCaption(YTranslate(u"Folders"), YCaptionType::Small);
    tree_->SetHelp(YTranslate(
        u"<name>Folders tree</name> lets you organize your presets into any number of folders. Use the buttons at the "
        u"bottom to create, rename or delete subfolders.<p><control>Export</control> saves the selected folder as a "
        u"file. <control>Import</control> adds such a file as a new folder, beside the selected one if that holds "
        u"presets, otherwise inside it."));
    tree_->onSelectionChanged.AddHandler(this, [this](const YOnNotifyParams&) {
        // A refill for the folder already shown would drop the row selected in it and clear
        // isNewImport_.
        if (&GetFolder() != shownFolder_)
            ShowFolder();
    });
    auto& row = tree_->AddLayout<YLayoutBottom>();
    tree_->MoveLayoutToFront(row);
    AddButton(row, u"add", u"Add", YStdIcon::Add, &PresetWindow::AddFolder);
    // Braces are evaluated from left to right, so Rename is added before Delete. Both are kept
    // because ShowFolder disables them for the root, while Add, Export and Import work there too.
    folderButtons_ = {&AddButton(row, u"rename", u"Rename", YStdIcon::Process, &PresetWindow::RenameFolder),
                      &AddButton(row, u"delete", u"Delete", YStdIcon::Delete, &PresetWindow::DeleteFolder)};
    AddButton(row, u"export", u"Export", YStdIcon::Save, &PresetWindow::ExportFolder).options.tabStop = false;
    AddButton(row, u"import", u"Import", YStdIcon::Load, &PresetWindow::ImportFolder).options.tabStop = false;
    for (YButton* button : folderButtons_)
        button->options.tabStop = false;
}

void YPresetManagerBase::PresetWindow::AddPresets() {
    list_->SetCaption(YTranslate(u"Presets"), YCaptionType::Small);
    list_->SetHelp(
        YTranslate(u"<name>Presets list</name> contains all presets available in the selected folder. "
                   u"<control>Double-click</control> a preset, press <control>Enter</control> or use the "
                   u"<control>Load</control> button to load it.<p><control>Add</control> stores the current settings "
                   u"as a new preset, <control>Replace</control> in place of the selected one. To rename or move a "
                   u"preset, load it, select its new folder and add it there. Then open this window again and delete "
                   u"the old one."));
    list_->SetItemHeight(0);
    list_->SetComputeColumnCount(true);
    list_->placing.minimalClientSize = {150, 300};
    const auto load = [this](const YOnNotifyParams&) { YShowFailure(*this, [this] { LoadPreset(); }); };
    list_->OnMouseClick(YMouseClick::LeftDouble).AddHandler(this, [this, load](const YOnClickParams& click) {
        // A double-click beside the current row must not load that row.
        if (list_->IsOnCurrentItem(click))
            load(click);
    });
    list_->onEnterPressed.AddHandler(this, load);
    auto& row = list_->AddLayout<YLayoutBottom>();
    list_->MoveLayoutToFront(row);
    // Add is left out of presetButtons_, as it must stay enabled in an empty list.
    presetButtons_ = {&AddButton(row, u"load", u"Load", YStdIcon::Load, &PresetWindow::LoadPreset)};
    AddButton(row, u"add", u"Add", YStdIcon::Add, &PresetWindow::AddPreset);
    presetButtons_.push_back(&AddButton(row, u"replace", u"Replace", YStdIcon::Process, &PresetWindow::ReplacePreset));
    presetButtons_.push_back(&AddButton(row, u"delete", u"Delete", YStdIcon::Delete, &PresetWindow::DeletePreset));
    for (YButton* button : presetButtons_)
        button->options.tabStop = false;
}

// What is shown.

void YPresetManagerBase::PresetWindow::ShowDocument(Document document, const YXMLItem* selected) {
    const YWindowWriter lock(*this);
    YXMLItem open;
    // The state has to be taken from the old tree, before SetRoot replaces it.
    tree_->SaveState(open);
    list_->RemoveAllItems();
    // Rows are gone by now, but the old tree items still refer to the old document. Holding it in
    // before keeps it alive until SetRoot has replaced them.
    const Document before = std::exchange(document_, std::move(document));
    auto& root = tree_->SetRoot(std::make_unique<PresetTree>(*document_));
    if (before)
        tree_->RestoreState(open);
    // This stays selected when SelectItem finds no folder for its item.
    tree_->SetSelected(&root);
    SelectItem(selected ? *selected : *document_);
}

void YPresetManagerBase::PresetWindow::ShowNewDocument() {
    // Reading comes first: if it throws, the window keeps the document it has. The selection is
    // then looked up in the new one, first the preset, then its folder; when both are gone, the
    // null leads to the root.
    const auto document = std::make_shared<YXMLItem>(manager_.ReadDocument());
    const YXMLItem* preset = GetPreset();
    const YXMLItem* found = preset ? YFindPresetItem(*document, *preset) : nullptr;
    ShowDocument(document, found ? found : YFindPresetItem(*document, GetFolder()));
}

// Takes an item of the shown document. A folder is selected itself; for a preset its parent is
// selected in the tree and then its row in the list.
void YPresetManagerBase::PresetWindow::SelectItem(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    const bool isPreset = YSameName(item.GetName(), u"preset") && item.GetParent();
    if (PresetTree* folder = tree_->GetRoot()->Find(isPreset ? *item.GetParent() : item)) {
        tree_->SetSelected(folder);
        tree_->EnsureVisible(*folder);
    }
    // The rows must belong to the chosen folder before one can be searched for. A preset that the
    // look doesn't list has no row, so the loop selects nothing.
    ShowFolder();
    for (int i = 0; i < list_->GetItemCount() && isPreset; i++)
        if (&list_->GetItemAt(i).preset == &item)
            list_->SetSelected(i);
}

// Without a current preset the selection changes only if the list is empty. With no presets at the
// root and some in "Bass", the first listed one is selected there.
void YPresetManagerBase::PresetWindow::SelectCurrentPreset() {
    if (const YXMLItem* preset = manager_.FindCurrentPreset(*document_))
        return SelectItem(*preset);
    const std::vector<YXMLItem*> presets = YCollectPresets(*document_);
    const auto first =
        std::ranges::find_if(presets, [this](const YXMLItem* preset) { return look_.IsListed(*preset); });
    if (list_->GetItemCount() == 0 && first != presets.end())
        SelectItem(**first);
}

void YPresetManagerBase::PresetWindow::ShowFolder() {
    const YWindowWriter lock(*this);
    const YXMLItem& folder = GetFolder();
    shownFolder_ = &folder;
    // Showing another folder ends the special state of a fresh import, so ImportFolder sets the
    // flag only after Edit has come through here.
    isNewImport_ = false;
    std::vector<std::unique_ptr<Row>> rows;
    for (const auto& item : folder.GetSubItems())
        if (look_.IsListed(*item))
            rows.push_back(std::make_unique<Row>(*item, look_));
    list_->RemoveAllItems();
    list_->AddItems(std::move(rows));
    list_->SetColumnWidth(MeasureWidest());
    // The root has no parent that could hold it under another name or lose it, so it can't be
    // renamed or deleted.
    for (YButton* button : folderButtons_)
        button->SetEnabled(folder.GetParent() != nullptr);
    for (YButton* button : presetButtons_)
        button->SetEnabled(list_->GetItemCount() > 0);
}

// Unscaled. Pictures are equally wide.
int YPresetManagerBase::PresetWindow::MeasureWidest() const {
    constexpr int kSpace = 14, kWhole = 1000;
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*list_);
    // Measuring a row makes its picture, so with pictures only the first row is measured and the
    // others wait until they are needed.
    const int count = look_.HasNames() ? list_->GetItemCount() : std::min(1, list_->GetItemCount());
    int widest = 0;
    for (int i = 0; i < count; i++)
        widest = std::max(widest, list_->GetItemAt(i).GetContent(*list_, false)->GetNaturalSize(*drawer).width);
    // Turns scaled pixels back into unscaled ones: if ScaleX(1000) gives 1500, a widest row of 300
    // becomes 300 * 1000 / 1500 + 14 = 214. The inner max keeps the divisor from being zero.
    return widest * kWhole / std::max(1, ScaleX(kWhole)) + kSpace;
}

// Answers the document itself when nothing is selected. The reference lasts only as long as that
// document, which ShowDocument may release, so actions hold a Document beside it.
const YXMLItem& YPresetManagerBase::PresetWindow::GetFolder() const {
    const PresetTree* folder = tree_->GetSelected();
    return folder ? folder->folder : *document_;
}

// importedFolder_ points into the document shown when it was set, which may have been replaced
// since. The folder is therefore looked up in the present document before addresses are compared.
bool YPresetManagerBase::PresetWindow::IsImported(const YXMLItem& folder) const {
    return importedFolder_ && YFindPresetItem(*document_, *importedFolder_) == &folder;
}

const YXMLItem* YPresetManagerBase::PresetWindow::GetPreset() const {
    const Row* row = list_->GetCurrentItem();
    return row ? &row->preset : nullptr;
}

// After an import the loaded preset counts as loaded since, so that the next one isn't added to somebody else's.
bool YPresetManagerBase::PresetWindow::SaveState(YXMLItem& item) const {
    item.SetAttributeInt(u"currentpreset", isNewImport_ ? -1 : int{manager_.currentPresetIndex});
    item.SetAttributeInt(u"isimported", IsImported(GetFolder()));
    return YWindow::SaveState(item);
}

// The list can find its row only after the tree has chosen the folder. The preset that is loaded wins over both, but
// not over a folder without presets that was chosen since: the next one belongs there.
void YPresetManagerBase::PresetWindow::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    for (YControl* later : {static_cast<YControl*>(list_), static_cast<YControl*>(tree_)}) {
        later->options.savesState = false;
        YWindow::RestoreState(item);
        later->options.savesState = true;
        ShowFolder();
    }
    // The pointer shares ownership of the whole document but points at the folder, so the folder
    // stays valid after document_ changes.
    if (item.GetAttributeInt(u"isimported"))
        importedFolder_ = {document_, &GetFolder()};
    // With 4 saved and 7 current, a preset was loaded since. With 4 in both, none was. A saved -1
    // from a fresh import differs from any index of a loaded preset.
    const bool isLoadedSince = item.GetAttributeInt(u"currentpreset", -1) != manager_.currentPresetIndex &&
                               manager_.FindCurrentPreset(*document_);
    // Only a subfolder without presets of its own keeps the restored selection, and only if
    // nothing was loaded since.
    if (isLoadedSince || GetFolder().HasSubItem(u"preset") || !GetFolder().GetParent())
        SelectCurrentPreset();
}

void YPresetManagerBase::PresetWindow::ShowModeless() {
    YWindow::ShowModeless();
    // A document that couldn't be read is never handed on to the exchange.
    if (!failure_.IsEmpty())
        return YMessageBoxError(YContentDataRef::FromText(failure_), this);
    YExchangePresetsWhenDue(*this, manager_, *document_,
                            [this] { YShowFailure(*this, [this] { ShowNewDocument(); }); });
}

// What the buttons do.

bool YPresetManagerBase::PresetWindow::Ask(const YString& question) {
    // The window is checked after the box has closed, since it may have gone while the question
    // was open.
    return YMessageBoxQuestion(YContentDataRef::FromText(YTranslate(question)), this, true) &&
           YWindows::Get()->IsRegisteredWindow(this);
}

// The item is from the shown document and serves to find its counterpart in the newest one. The
// caller must hold the shown document, because ShowDocument replaces it before this returns.
bool YPresetManagerBase::PresetWindow::Edit(const YXMLItem& item, const Change& change) {
    const auto changed = std::make_shared<YXMLItem>();
    const YXMLItem* selected = nullptr;
    const YPresetFile::Outcome outcome = manager_.EditDocument([&](YXMLItem& document) {
        YXMLItem* found = YFindPresetItem(document, item);
        // Nobody's newer state is overwritten: without a counterpart the change isn't called, and
        // the action ends in ShowLoss.
        if (!found)
            return false;
        // Has to be found before the change, which may rename the folder it is in.
        const YXMLItem* current = manager_.FindCurrentPreset(document);
        const YXMLItem& next = change(*found);
        YCompressPresets(document);
        // The change may have deleted the current preset, so its address is searched for among the
        // remaining ones before it is dereferenced.
        if (std::ranges::count(YCollectPresets(document), current) > 0)
            manager_.SetCurrentPreset(*current);  // its folder may have a new name
        *changed = document;
        // The answered item lives in the document being edited. The window shows the copy, so the
        // selection must be found again in it.
        selected = YFindPresetItem(*changed, next);
        return true;
    });
    // ShowLoss throws, so nothing below runs without a result.
    if (!outcome)
        ShowLoss(item);
    ShowDocument(changed, selected);
    YShowPresetBackup(*this, outcome);
    return YWindows::Get()->IsRegisteredWindow(this);
}

// The next action finds what there is now.
void YPresetManagerBase::PresetWindow::ShowLoss(const YXMLItem& item) {
    const bool isPreset = YSameName(item.GetName(), u"preset");
    ShowNewDocument();
    throw YException(isPreset ? YTranslate(u"This preset has been removed meanwhile.")
                              : YTranslate(u"This folder has been renamed or removed meanwhile."));
}

void YPresetManagerBase::PresetWindow::Finish() {
    // Edit has just selected the added or replaced preset, so this makes it the current one.
    if (const YXMLItem* preset = GetPreset())
        manager_.SetCurrentPreset(*preset);
    CloseWindow(static_cast<int>(YModalValue::Cancel));
}

void YPresetManagerBase::PresetWindow::LoadPreset() {
    // Keeps the preset below valid even when ShowLoss puts another document in the window.
    const Document document = document_;
    const YXMLItem* preset = GetPreset();
    if (!preset)
        return;
    // Loads what the file holds now, not what the window showed when the preset was selected.
    YXMLItem now = manager_.ReadDocument();
    const YXMLItem* found = YFindPresetItem(now, *preset);
    if (!found)
        ShowLoss(*preset);
    manager_.LoadPreset(*found);
    manager_.SetCurrentPreset(*found);
}

void YPresetManagerBase::PresetWindow::AddPreset() {
    const Document document = document_;
    const YXMLItem& folder = GetFolder();
    // Presets shown as pictures get an empty name, which still counts as an answer; only an
    // unanswered question stops here.
    const auto name = look_.HasNames() ? YAskPresetName(*this, manager_, list_->GetItemCount()) : YString();
    if (!name || !YWindows::Get()->IsRegisteredWindow(this))
        return;
    const YXMLItem preset = manager_.MakePreset(*name);
    const auto add = [&](YXMLItem& found) -> const YXMLItem& {
        return found.AddSubItem(std::make_unique<YXMLItem>(preset));
    };
    if (Edit(folder, add))
        Finish();
}

void YPresetManagerBase::PresetWindow::ReplacePreset() {
    const Document document = document_;
    const YXMLItem* preset = GetPreset();
    if (!preset)
        return;
    const YString question =
        look_.HasNames()
            ? YTranslate(u"Are you sure you want to replace the preset \"{0}\" with the current settings?")
            : YTranslate(u"Are you sure you want to replace the selected preset with the current settings?");
    YXMLItem settings = manager_.MakePreset({});  // a host may load others while it asks
    if (!Ask(YFormat(question, YGetPresetCaption(*preset))))
        return;
    // The settings were made without a name, so the old one is carried over. A preset that has no
    // such attribute passes none on.
    if (const YString* name = preset->FindAttribute(u"name"))
        settings.SetAttribute(u"name", *name);  // also an empty one
    // Assigning to the item keeps its place in the folder and its address, which Edit relies on to
    // recognize the current preset. The settings are moved out, so this change can run only once.
    const auto replace = [&](YXMLItem& found) -> const YXMLItem& { return found = std::move(settings); };
    if (Edit(*preset, replace))
        Finish();
}

void YPresetManagerBase::PresetWindow::DeletePreset() {
    const Document document = document_;
    const YXMLItem* preset = GetPreset();
    // Remembered because Edit fills the list again. Deleting row 4 of five leaves four rows, and
    // min(4, 3) selects the new last one; deleting row 1 selects the one that followed it. An
    // empty list gives -1.
    const int row = list_->GetSelected();
    if (preset && Ask(u"Are you sure you want to delete the selected preset?") && Edit(*preset, DeleteItem))
        list_->SetSelected(std::min(row, list_->GetItemCount() - 1));
}

void YPresetManagerBase::PresetWindow::AddFolder() {
    const Document document = document_;
    const YXMLItem& folder = GetFolder();
    const auto name = AskFolderName(*this, u"Enter name of the new folder", YTranslate(u"New folder "));
    if (name)
        Edit(folder, [&](YXMLItem& found) -> const YXMLItem& {
            // The new folder has no name yet while a free one is sought, so it can't clash with
            // itself.
            YXMLItem& added = found.AddSubItem(u"Directory");
            added.SetAttribute(u"Name", FindFreeFolderName(found, *name));
            return added;
        });
}

void YPresetManagerBase::PresetWindow::RenameFolder() {
    const Document document = document_;
    const YXMLItem& folder = GetFolder();
    // Asked before the change, because afterwards the old name no longer leads to the folder.
    const bool isImported = IsImported(folder);
    const auto name = AskFolderName(*this, u"Enter new name of the folder", folder.GetAttribute(u"Name"));
    const auto rename = [&](YXMLItem& found) -> const YXMLItem& {
        // Its own name must not count as taken, or "Bass" renamed to "Bass" would become "Bass 2".
        found.RemoveAttribute(u"Name");
        found.SetAttribute(u"Name", FindFreeFolderName(*found.GetParent(), *name));
        return found;
    };
    // The order matters: rename reads the name, so it must exist, and GetFolder answers the
    // renamed folder only after Edit has shown it.
    if (name && Edit(folder, rename) && isImported)
        importedFolder_ = {document_, &GetFolder()};
}

void YPresetManagerBase::PresetWindow::DeleteFolder() {
    const Document document = document_;
    const YXMLItem& folder = GetFolder();
    if (Ask(u"Are you sure you want to delete the selected folder including all presets and subfolders?"))
        Edit(folder, DeleteItem);
}

void YPresetManagerBase::PresetWindow::ExportFolder() {
    const Document document = document_;
    const YXMLItem& folder = GetFolder();
    YString name = folder.GetParent() ? folder.GetAttribute(u"Name") : YTranslate(u"Default");
    // A slash would read as part of a path, so "Bass/Lead" is proposed as "Bass-Lead".
    name.ReplaceChar(u'/', u"-");
    const auto path = AskFile(*this, YFileDialog::Mode::Save, u"Export preset directory", name);
    if (!path)
        return;
    // Others may have changed the folder. Where the file has gone or is damaged, what is shown may be all that is left.
    YXMLItem now;
    // A read that fails, is incomplete or yields a document without a name makes this false, and
    // the folder on display is saved instead. The same happens when the folder isn't found in the
    // file.
    const bool isWhole = YGuard("PresetWindow::ExportFolder", false, [&] {
        YStdFileStream file(manager_.GetFile().path, YStdFileStream::Mode::Read);
        return now.LoadRemains(file) && !now.GetName().IsEmpty();
    });
    const YXMLItem* found = isWhole ? YFindPresetItem(now, folder) : nullptr;
    (found ? *found : folder).SaveFile(*path, YXMLLayout::Indented);
}

void YPresetManagerBase::PresetWindow::ImportFolder() {
    const Document document = document_;
    const YXMLItem& selected = GetFolder();
    // A folder from the last import counts even if it holds only subfolders, so a second import
    // lands beside the first and not inside it. The root has no parent, so there the import goes
    // inside.
    const bool isBeside = selected.GetParent() && (selected.HasSubItem(u"preset") || IsImported(selected));
    const YXMLItem& folder = isBeside ? *selected.GetParent() : selected;
    const auto path = AskFile(*this, YFileDialog::Mode::Open, u"Import preset directory");
    if (!path)
        return;
    // Loaded before Edit, so a file that can't be read leaves the presets untouched.
    YXMLItem imported = YLoadPresetFolder(*path);
    const auto add = [&](YXMLItem& found) -> const YXMLItem& {
        // The name is chosen within the change, as it must be free in the newest folder, not just
        // in the one shown.
        imported.SetAttribute(u"Name", FindFreeFolderName(found, YRemoveFileExtension(*path)));
        return found.AddSubItem(std::make_unique<YXMLItem>(std::move(imported)));
    };
    if (Edit(folder, add)) {
        importedFolder_ = {document_, &GetFolder()};
        isNewImport_ = true;
    }
}
