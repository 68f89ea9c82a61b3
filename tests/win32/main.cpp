#include <gtest/gtest.h>
#include <stdlib.h>

#include "tests/temporary_folder.h"
#include "win32/win32.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // The user's own settings stay out of it.
    const TemporaryFolder settings;
    setenv("ZEVOFORM_CONFIG", settings.path.c_str(), 1);
    const Win32Session session(argc, argv);
    return RUN_ALL_TESTS();
}
