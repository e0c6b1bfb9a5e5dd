/*
 * Reads and writes the preset document, with the factory presets in its place when nothing can be
 * read. Edit holds a lock from before the reading until after the saving, so that no other Edit
 * comes between, while Read takes none. Load tells Edit whether the file was damaged, which
 * decides on a backup.
 */
#include "presets/YPresetFile.h"

#include "io/YFile.h"
#include "io/YFileLock.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "presets/YPresetDocument.h"

YXMLItem YPresetFile::Read() const {
    YXMLItem document;
    Load(document);
    return document;
}

YPresetFile::Outcome YPresetFile::Edit(const std::function<bool(YXMLItem& document)>& change) const {
    YFile::CreatePath(YGetPathDirectory(path));
    const YFileLock lock(path);
    YXMLItem document;
    const bool isWhole = Load(document);
    if (!change(document))
        return {};
    const YString backup = isWhole ? YString() : YFile::BackUp(path);
    document.SaveFile(path, YXMLLayout::Indented);
    return {true, backup};
}

bool YPresetFile::Load(YXMLItem& document) const {
    bool isWhole = true;
    if (!YFile::IsMissing(path)) {
        YStdFileStream file(path, YStdFileStream::Mode::Read);
        isWhole = document.LoadRemains(file);
    }
    // A missing file leaves the name empty and so gives the factory document. A whole file without
    // presets stays as it is, but a damaged one without any counts as lost.
    const bool isLost = document.GetName().IsEmpty() || (!isWhole && YCollectPresets(document).empty());
    if (isLost)
        document = MakeFactoryDocument();
    return isWhole;
}

YXMLItem YPresetFile::MakeFactoryDocument() const {
    YXMLItem document;
    const bool hasPresets = !factoryResource.IsEmpty() && YHasModuleInstance() &&
                            YGetModuleInstance().GetResources().HasResource(factoryResource);
    if (hasPresets) {
        YMemoryStream stream = YGetModuleInstance().GetResources().GetResource(factoryResource).GetMemoryStream();
        document.Load(stream);
        // Compressing takes marks away, so it has to come before marking.
        YCompressPresets(document);
        YMarkExchangeIndex(document, true, 0);  // they aren't the user's own
    }
    document.SetName(rootName);
    return document;
}
