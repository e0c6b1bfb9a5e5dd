#pragma once

#include "controls/YWindow.h"
#include "lists/YFileSelector.h"

class YButton;
class YEdit;

// Asks for a file to open or to save. ShowModal answers 1 when the user has chosen one, and GetFilePath which.
class YFileDialog : public YWindow {
public:
    enum class Mode { Open, Save };
    // Dialogs of the same name open in the folder where the user was last. The root is the highest folder that he can
    // reach; the empty one holds all disks.
    YFileDialog(YControl* owner, YString name, Mode mode, const YString& caption, std::vector<YFileFilter> filters,
                const YString& rootPath = {}, const YFileSelectorParts& parts = {});

    YString GetFilePath() const;
    YString GetFileName() const;                        // with the extension that its filter asks for
    YString GetCurrentDirectory() const;                // relative to the root
    void SetCurrentDirectory(const YString& fullPath);  // or the nearest one that exists
    void SetFileName(const YString& name);              // proposes one, whatever was chosen last time

    YControl& GetCustomArea() const { return *custom_; }  // above the buttons, for whatever else a caller asks

    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;

private:
    void AddCustomArea();
    void AddFilters();
    void AddFileName();
    void AddPath();
    void AddFiles(const YString& rootPath, const YFileSelectorParts& parts);

    void SetFilter(int index);
    void ShowFilterMenu();
    bool GoToPath();  // false: the tree doesn't reach the typed folder
    void RefuseFolder();
    void ShowPath();
    void ShowFileName(const YString& name);
    void ShowSelectedFile();
    bool HasTypedFolder() const;  // as a part of the name
    void Accept();
    std::vector<YFileFilter> GetFilter() const;  // the present one; none: all files

    Mode mode_;
    std::vector<YFileFilter> filters_;
    int filter_ = 0;
    std::optional<YString> proposedName_;
    YEdit* path_ = nullptr;
    YFileSelector* selector_ = nullptr;
    YEdit* fileName_ = nullptr;  // when saving
    YButton* filterButton_ = nullptr;
    YControl* custom_ = nullptr;
};
