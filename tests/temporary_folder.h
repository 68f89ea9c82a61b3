// A folder for a test's files, gone with the test.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

struct TemporaryFolder {
    const std::filesystem::path path = [] {
        std::string name = (std::filesystem::temp_directory_path() / "kxtestXXXXXX").string();
        return std::filesystem::path(mkdtemp(name.data()));
    }();

    TemporaryFolder() = default;
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    std::filesystem::path operator/(const char* name) const { return path / name; }
};
