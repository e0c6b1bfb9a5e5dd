#include "io/YConfiguration.h"

#include <cstdio>

#include "io/YFile.h"
#include "io/YFileLock.h"
#include "io/YModule.h"
#include "io/YPath.h"

namespace {

constexpr YString kRootName = u"Configuration";

// False when there is a file that can't be read.
bool Load(const YString& path, YXMLItem& document) {
    try {
        if (YFile::Exists(path))
            document.LoadFile(path);
        return true;
    } catch (const YException&) {
        return false;
    }
}

YXMLItem LoadOrEmpty(const YString& path) {
    YXMLItem document(kRootName);
    Load(path, document);
    return document;
}

void Change(const YString& path, const YConfigurationChange& change) {
    YFile::CreatePath(YGetPathDirectory(path));
    const YFileLock lock(path);
    YXMLItem document(kRootName);
    if (!Load(path, document))
        std::rename(YPathToBytes(path).c_str(), YPathToBytes(path + u".bak").c_str());
    change(document);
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
