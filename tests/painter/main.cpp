#include <gtest/gtest.h>
#include <stdlib.h>

#include "painter/frame/entry.h"
#include "tests/temporary_folder.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // The user's own settings stay out of it, and how the country writes numbers.
    const TemporaryFolder settings;
    setenv("ZEVOFORM_CONFIG", settings.path.c_str(), 1);
    const Win32Session session(argc, argv);
    WriteProfileString("intl", "sDecimal", ".");
    PZV_Startup();
    return RUN_ALL_TESTS();
}
