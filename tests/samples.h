// The samples for tests. Each program has copies of its own, so that no test changes what people get.
#pragma once

#include <string>

#include "tests/temporary_folder.h"

struct SampleFolder : TemporaryFolder {
    SampleFolder() { std::filesystem::copy(MADE_SAMPLES, path); }
    static std::string file(const char* name) {
        static const SampleFolder own;
        return own / name;
    }
};

inline std::string SampleLibrary() {
    return SampleFolder::file("samples.kxl");
}
inline std::string SampleDatabase() {
    return SampleFolder::file("samples.db");
}
