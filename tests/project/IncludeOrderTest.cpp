/*
 * Keeps the dependencies between source folders running one way. The test walks the source tree,
 * finds the floor of a file's folder with FloorOf, and compares it with the floor of what the file
 * includes in quotes. Includes in angle brackets are passed over.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

namespace {

namespace fs = std::filesystem;

// The rooms from the ground up. Folders in one row know each other.
const std::vector<std::vector<std::string>> kRooms = {
    {"core"},
    {"io"},
    {"signal"},
    {"graphs"},
    {"presets"},
    {"modulators"},
    {"plugin"},
    {"sixbands"},
    {"effect"},
    {"adapter"},
    {"platform/window"},
    {"graphics"},
    {"style", "windows", "controls", "lists", "presets/editor"},
    {"graphs/editor"},
    {"modulators/editor"},
    {"plugin/editor"},
    {"sixbands/editor"},
    {"effect/editor"},
    {"adapter/editor"},
    {"platform/vst2"},
    {"platform/vst3"},
    {"host"},
};

// Gives the row of the folder, or -1 if it stands in none. The whole path must match: "presets" is
// on floor 4, "presets/editor" on floor 12.
int FloorOf(const std::string& folder) {
    for (size_t floor = 0; floor < kRooms.size(); floor++)
        if (std::ranges::count(kRooms[floor], folder))
            return static_cast<int>(floor);
    return -1;
}

}  // namespace

TEST(Project, EveryFileIncludesOnlyRoomsBeforeItsOwn) {
    const fs::path root = fs::path(QUELLFORM_SOURCES) / "src";
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root)) {
        if (!entry.is_regular_file())
            continue;
        const std::string file = fs::relative(entry.path(), root).string();
        const int floor = FloorOf(fs::path(file).parent_path().string());
        EXPECT_GE(floor, 0) << file << " stands in no room";

        std::ifstream text(entry.path());
        for (std::string line; std::getline(text, line);) {
            if (!line.starts_with("#include \""))
                continue;
            // The opening `#include "` takes 10 characters. With "io/YModule.h" the closing quote
            // is at 22, so 22 - 10 = 12 characters are cut out.
            const std::string included = line.substr(10, line.find('"', 10) - 10);
            const int includedFloor = FloorOf(fs::path(included).parent_path().string());
            EXPECT_TRUE(includedFloor >= 0 && includedFloor <= floor) << file << " includes " << included;
        }
    }
}
