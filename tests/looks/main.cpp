#include <gtest/gtest.h>

#include "win32/win32.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const Win32Session session(argc, argv);
    return RUN_ALL_TESTS();
}
