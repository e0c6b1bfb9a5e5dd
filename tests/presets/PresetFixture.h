/*
 * Gives preset tests a manager over a target with one number, and a temporary folder in which its
 * file lies. Store and GetNames go through the manager, while WriteDocument changes the file
 * behind its back, as another program would.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "presets/YPresetDocument.h"
#include "presets/YPresetManagerT.h"
#include "support/TestFolder.h"

// An object with one setting, and a user without any files.
class PresetFixture : public testing::Test {
protected:
    struct Target {
        void StorePresetSettings(YXMLItem& preset) {
            preset.SetAttributeInt(u"Value", value);
            YXMLArchive archive(preset, YXMLArchive::Mode::Save);
            manager->SerializeCurrentPresetIndex(archive);
        }
        void LoadPresetSettings(const YXMLItem& preset) {
            // Copied first, because the archive below reads from this copy and preset itself is
            // const.
            settings = preset;
            value = static_cast<int>(preset.GetAttributeInt(u"Value"));
            YXMLArchive archive(settings, YXMLArchive::Mode::Load);
            manager->SerializeCurrentPresetIndex(archive);
        }
        int value = 0;
        YXMLItem settings;  // all that was loaded last
        YPresetManagerBase* manager = nullptr;
    };

    PresetFixture() {
        // The manager is already built at this point, so the folder counts for the paths that it
        // looks up from now on.
        setenv("XDG_DATA_HOME", (user / "").c_str(), 1);
        target.manager = &manager;
    }

    void WriteDocument(const std::string& content) {
        std::filesystem::create_directory(user / "Arvenlab");
        user.WriteFile(file, content);
    }
    void Store(int value, const YString& name) {
        target.value = value;
        manager.StoreNewPreset(name);
    }
    std::vector<std::string> GetNames() const {
        const YXMLItem document = manager.ReadDocument();
        std::vector<std::string> names;
        for (const YXMLItem* preset : YCollectPresets(document))
            names.push_back(YGetPresetCaption(*preset).ToUtf8());
        return names;
    }

    const TestFolder user;
    const std::string file = "Arvenlab/Testpresets.xml";
    // Declared before manager, which takes a reference to it; the constructor then sets the
    // pointer that leads back.
    Target target;
    YPresetManagerT<Target> manager{target, u"Test"};
};
