// The objects that tests go through one by one: the samples, and one that has everything.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

inline constexpr const char* kEverything = "tests/everything.srz";

inline std::string ContentOf(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

inline std::vector<std::string> ObjectFiles() {
    std::vector<std::string> files{kEverything};
    for (const auto& entry : std::filesystem::directory_iterator("samples"))
        if (entry.path().extension() == ".srz") files.push_back(entry.path().string());
    return files;
}

inline std::string NameOfObjectFile(const testing::TestParamInfo<std::string>& file) {
    return std::filesystem::path(file.param).stem().string();
}
