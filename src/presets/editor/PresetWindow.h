#pragma once

#include "controls/YWindow.h"
#include "lists/YListBox.h"
#include "lists/YTreeControl.h"
#include "presets/editor/PresetTree.h"
#include "presets/editor/YPresetLook.h"

class YButton;

// The folders of a preset document beside the presets of one of them, with buttons for all that can be done. The file
// may change at any time, so every action changes the newest document, and the window shows it once it was saved.
class YPresetManagerBase::PresetWindow : public YWindow {
public:
    PresetWindow(YControl& owner, YPresetManagerBase& manager, YPresetLook look);

    void ShowNewDocument();  // after others have changed it

    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void ShowModeless() override;

private:
    using Document = std::shared_ptr<YXMLItem>;  // actions keep the one that they began with
    class Row;
    // Answers the preset or folder that is selected afterwards.
    using Change = std::function<const YXMLItem&(YXMLItem& item)>;

    void AddFolders();
    void AddPresets();
    YButton& AddButton(YLayout& row, const YString& name, const YString& caption, YStdIcon icon,
                       void (PresetWindow::*action)());

    void ShowDocument(Document document, const YXMLItem* selected);
    void ShowFolder();
    int MeasureWidest() const;
    void SelectItem(const YXMLItem& item);
    void SelectCurrentPreset();
    const YXMLItem& GetFolder() const;
    bool IsImported(const YXMLItem& folder) const;  // by the last import
    const YXMLItem* GetPreset() const;              // null in an empty list

    // Both answer false when the window has been closed meanwhile.
    bool Ask(const YString& question);
    bool Edit(const YXMLItem& item, const Change& change);
    [[noreturn]] void ShowLoss(const YXMLItem& item);  // another program has taken it away
    void Finish();

    void LoadPreset();
    void AddPreset();
    void ReplacePreset();
    void DeletePreset();
    void AddFolder();
    void RenameFolder();
    void DeleteFolder();
    void ExportFolder();
    void ImportFolder();

    YPresetManagerBase& manager_;
    YPresetLook look_;
    Document document_;
    const YXMLItem* shownFolder_ = nullptr;  // whose presets stand in the list
    bool isNewImport_ = false;               // selected by its import, not by the user
    std::shared_ptr<const YXMLItem> importedFolder_;
    YString failure_;  // why it couldn't be read

    YTreeControlT<PresetTree>* tree_ = nullptr;
    YListBoxT<Row>* list_ = nullptr;
    std::vector<YButton*> folderButtons_;  // for all folders but the first
    std::vector<YButton*> presetButtons_;  // for a preset
};
