#pragma once

#include "controls/YPanel.h"
#include "io/YFileFilter.h"

class YDirectoryTreeControl;
class YFileListBox;

struct YFileSelectorParts {
    bool folders = true;  // else only the files of the root are there
    bool folderButtons = true;
    bool folderIcons = true;
    bool fileButtons = true;
    bool fileIcons = true;  // unless the first filters let a single extension pass: all would be the same
    bool captions = false;
};

// A tree of folders with the files of the selected one beside it.
class YFileSelector : public YPanel {
public:
    // The root is the highest folder that can be reached, and is made when it is missing; the empty one holds all
    // disks. No filter lets all files pass.
    explicit YFileSelector(YControl* parent, YString name = {}, YString rootPath = {},
                           std::vector<YFileFilter> filters = {}, const YFileSelectorParts& parts = {});

    // Posted, but a click on the file that is already selected calls onFileClicked at once.
    YEvent<YOnNotifyParams> onFolderChanged;
    YEvent<YOnNotifyParams> onFileClicked;    // or selected by a key
    YEvent<YOnNotifyParams> onFileActivated;  // by a double click

    const YString& GetRootPath() const { return rootPath_; }
    YString GetCurrentPath() const;
    YString GetCurrentDirectory() const;     // the same, relative to the root
    YString GetSelectedFileName() const;     // empty: none
    void SelectFolder(const YString& path);  // or the nearest one that exists
    void SelectFile(const YString& name);
    void SetFilters(std::vector<YFileFilter> filters);
    void Relist();  // keeps the selected file

    void SetMinVisibleRows(int rows);
    YControl& GetFocusControl() const;  // where keys select a file

    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;

private:
    void AddFolders(YControl& parent, const YFileSelectorParts& parts);
    void AddFiles(YControl& parent, const YFileSelectorParts& parts);
    void FollowFolder();

    const YString rootPath_;
    std::vector<YFileFilter> filters_;
    YDirectoryTreeControl* folders_ = nullptr;
    YFileListBox* files_ = nullptr;
};
