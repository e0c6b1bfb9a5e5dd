/*
 * Reads and changes two XML settings files, one in the module's data folder and one in the user's.
 * Loading takes no lock and yields whatever could be read. Saving is a full cycle under a lock:
 * read the latest file, apply the caller's change, write everything back.
 */
#include "io/YConfiguration.h"

#include "io/YFile.h"
#include "io/YFileLock.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"

namespace {

constexpr YString kRootName = u"Configuration";

// False when the file is damaged. Raises when the system can't read it: then nobody knows what it holds.
bool Load(const YString& path, YXMLItem& document) {
    // A missing file is not a damaged one, so Change makes no backup of it.
    if (YFile::IsMissing(path))
        return true;
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    return document.LoadRemains(file);
}

YXMLItem LoadOrEmpty(const YString& path) {
    YXMLItem document(kRootName);
    // The answer of Load is dropped: the remains of a damaged file will do here, as nothing is
    // written back.
    YGuard("LoadConfiguration", [&] { Load(path, document); });
    return document;
}

void Change(const YString& path, const YConfigurationChange& change) {
    YFile::CreatePath(YGetPathDirectory(path));
    // Held from before the reading until after the saving; otherwise two programs could start from
    // the same state, and the later save would undo the earlier change.
    const YFileLock lock(path);
    YXMLItem document(kRootName);
    // If this or the change raises, SaveFile isn't reached and the settings stay as they were.
    if (!Load(path, document))
        YFile::BackUp(path);
    change(document);
    // Undoes any new name that the change gave to the root.
    document.SetName(kRootName);
    document.SaveFile(path, YXMLLayout::Indented);
}

}  // namespace

YString YGetGlobalConfigurationPath() {
    return YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"GlobalConfiguration.xml");
}

YString YGetPluginConfigurationPath() {
    return YCombinePath(YFile::GetSystemPath(YSystemFolder::UserData), u"YPluginConfiguration.xml");
}

YXMLItem YLoadGlobalConfiguration() { return LoadOrEmpty(YGetGlobalConfigurationPath()); }
YXMLItem YLoadPluginConfiguration() { return LoadOrEmpty(YGetPluginConfigurationPath()); }

void YSaveGlobalConfiguration(const YConfigurationChange& change) { Change(YGetGlobalConfigurationPath(), change); }
void YSavePluginConfiguration(const YConfigurationChange& change) { Change(YGetPluginConfigurationPath(), change); }
