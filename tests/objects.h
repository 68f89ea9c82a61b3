// The objects that tests go through one by one: the samples, and one that has everything.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

#include "tests/content.h"

inline constexpr const char* kEverything = "tests/everything.srz";

inline std::vector<std::string> SampleFiles() {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator("samples"))
        if (entry.path().extension() == ".srz") files.push_back(entry.path().string());
    std::ranges::sort(files);
    return files;
}

inline std::vector<std::string> ObjectFiles() {
    std::vector<std::string> files = SampleFiles();
    files.emplace_back(kEverything);
    return files;
}

inline std::string NameOfObjectFile(const testing::TestParamInfo<std::string>& file) {
    return std::filesystem::path(file.param).stem().string();
}
