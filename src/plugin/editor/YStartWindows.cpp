#include "plugin/editor/YStartWindows.h"

#include <cstdio>

#include "controls/YLayoutLoader.h"
#include "core/YLock.h"
#include "graphs/editor/YGraphEditor.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "lists/YFileSelector.h"
#include "plugin/YUserSettings.h"
#include "style/YTexturedStyle.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

YLock lock;  // hosts may open two editors at the same moment

// A missing or damaged file chooses nothing: then the style has its own colours.
YXMLItem LoadStyleConfiguration(const YString& folder) {
    YXMLItem configuration;
    try {
        configuration.LoadFile(YCombinePath(folder, u"Style.cfg"));
    } catch (const YException&) {
        configuration = YXMLItem();
    }
    return configuration;
}

void Start() {
    YModule& module = YGetModuleInstance();
    const YString folder = module.GetModuleDataPath();
    auto system = std::make_unique<YWindowSystemNative>();
    auto style = std::make_unique<YTexturedStyle>();
    style->ApplyConfiguration(LoadStyleConfiguration(folder));
    auto windows = std::make_unique<YWindows>(std::move(system), std::move(style));
    windows->tabletMode = YUserSettings::GetTabletMode();
    windows->asksBeforeLoss = YUserSettings::GetConfirmationEnabled();
    windows->stateFolder = folder;
    YLayoutLoader::Register(u"grapheditor",
                            [](YControl& parent) -> YControl& { return parent.AddChild<YGraphEditor>(YString()); });
    YLayoutLoader::Register(u"fileselector",
                            [](YControl& parent) -> YControl& { return parent.AddChild<YFileSelector>(); });
    // Registered behind the fonts, which so outlive the windows. Only the module ends these: a host may call exit()
    // while they are shown.
    module.AtRelease([started = windows.get()] { delete started; });
    windows.release();
}

}  // namespace

bool YStartWindows() {
    const YLockGuard guard(lock);
    if (YWindows::Get())
        return true;
    static bool isReported = false;
    try {
        Start();
        return true;
    } catch (const std::exception& failure) {
        if (!std::exchange(isReported, true))
            std::fprintf(stderr, "The editor can't open: %s\n", failure.what());
        return false;
    }
}
