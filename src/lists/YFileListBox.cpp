#include "lists/YFileListBox.h"

#include "io/YFile.h"

void YFileListBox::SetFolder(const YString& path, std::span<const YFileFilter> filters) {
    YStringList files;
    try {
        files = YFile::GetFileList(path, {.relativeTo = path, .filters = filters});
    } catch (const YException&) {
    }
    const YString extension = YGetSingleExtension(filters);
    std::vector<std::unique_ptr<YFileListBoxItem>> rows;
    for (const YString& file : files)
        rows.push_back(std::make_unique<YFileListBoxItem>(file, YRemoveExtension(file, extension)));
    const YWindowWriter lock(*this);
    RemoveAllItems();
    AddItems(std::move(rows));
}

YString YGetSingleExtension(std::span<const YFileFilter> filters) {
    const bool isSingle = filters.size() == 1 && filters.front().extensions.GetCount() == 1;
    return isSingle ? filters.front().extensions[0] : YString();
}

YString YRemoveExtension(const YString& fileName, const YString& extension) {
    const std::u16string_view name = fileName;
    const size_t dot = name.rfind(u'.');
    const bool hasIt =
        !extension.IsEmpty() && dot != name.npos && dot > 0 && YSameName(name.substr(dot + 1), extension);
    return hasIt ? YString(name.substr(0, dot)) : fileName;
}
