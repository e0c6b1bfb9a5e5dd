#pragma once

#include <cstdlib>

#include "support/TestFolder.h"

// An empty home for the user, so no test sees or changes the real one.
class TestHome : public TestFolder {
public:
    TestHome() {
        const std::string home = *this / "home";
        std::filesystem::create_directory(home);
        setenv("HOME", home.c_str(), 1);
        for (const char* variable : {"XDG_DATA_HOME", "XDG_CONFIG_HOME"})
            unsetenv(variable);
    }
};
