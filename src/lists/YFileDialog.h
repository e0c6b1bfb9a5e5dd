#pragma once

#include "controls/YWindow.h"
#include "io/YFileFilter.h"

class YButton;
class YDirectoryTreeControl;
class YEdit;
class YFileListBox;

// Asks for a file to open or to save. ShowModal answers 1 when GetFilePath is the one.
class YFileDialog : public YWindow {
public:
    enum class Mode { Open, Save };
    // The name keeps the folder where the user was last. The root is the highest folder that he can reach; the empty
    // one holds all disks.
    YFileDialog(YControl* owner, YString name, Mode mode, const YString& caption, std::vector<YFileFilter> filters,
                const YString& rootPath = {});

    YString GetFilePath() const;
    YString GetFileName() const;  // with the extension that its filter asks for
    YString GetCurrentDirectory() const;
    void SetCurrentDirectory(const YString& path);  // or the nearest one that exists
    void SetFileName(const YString& name);

    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;

private:
    void AddPath();
    void AddFiles(const YString& rootPath);
    void AddFileName();
    void AddFilters();

    void SetFilter(int index);
    void ShowFilterMenu();
    void GoToPath();
    void ShowFolder();
    void ShowFileName();
    void Accept();
    std::span<const YFileFilter> GetFilter() const;  // the present one; none: all files

    Mode mode_;
    std::vector<YFileFilter> filters_;
    int filter_ = 0;
    YEdit* path_ = nullptr;
    YDirectoryTreeControl* tree_ = nullptr;
    YFileListBox* files_ = nullptr;
    YEdit* fileName_ = nullptr;  // when saving
    YButton* filterButton_ = nullptr;
};
