#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <sstream>
#include <string>
#include <vector>

#include "support/TestHome.h"

inline const TestHome emptyHome;  // plug-ins read what their user has chosen

// The libraries that every test here is run with.
inline std::vector<std::string> TestedPlugins() {
    const char* others = std::getenv("QUELLFORM_PLUGINS");
    std::istringstream paths(others ? others : QUELLFORM_TESTED_PLUGINS);
    std::vector<std::string> plugins;
    for (std::string path; std::getline(paths, path, ':');)
        plugins.push_back(path);
    return plugins;
}

inline std::string PluginName(const testing::TestParamInfo<std::string>& plugin) {
    return std::filesystem::path(plugin.param).stem().string();
}
