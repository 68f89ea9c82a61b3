#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>

#include "painter/frame/entry.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // The user's own settings stay out of it.
    std::string folder = std::filesystem::temp_directory_path() / "painter-test-XXXXXX";
    if (!mkdtemp(folder.data())) return 1;
    setenv("ZEVOFORM_CONFIG", folder.c_str(), 1);
    int result = 0;
    {
        const Win32Session session(argc, argv);
        PZV_Startup();
        result = RUN_ALL_TESTS();
    }
    std::filesystem::remove_all(folder);
    return result;
}
