/*
 * Makes a folder with a name of its own and removes it with all its content when the object goes;
 * names given to its methods are relative to that folder.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

// An empty folder for one test.
class TestFolder {
public:
    explicit TestFolder(const std::filesystem::path& place = std::filesystem::temp_directory_path()) {
        // mkdtemp writes over the six X in place, so it needs a string that can be changed.
        std::string name = (place / "quellform-XXXXXX").string();
        path_ = mkdtemp(name.data());
    }
    ~TestFolder() { std::filesystem::remove_all(path_); }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

    // A file that can't be opened gives an empty string.
    std::string ReadFile(const std::string& name) const {
        std::ifstream file(*this / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void WriteFile(const std::string& name, const std::string& content) const {
        std::ofstream(*this / name, std::ios::binary) << content;
    }
    // Counts folders too, but not what lies in them.
    int CountFiles() const { return static_cast<int>(std::distance(std::filesystem::directory_iterator(path_), {})); }

private:
    std::string path_;
};
