#include <gtest/gtest.h>

#include "surface/surface.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const Win32Session session(argc, argv);
    KXZVD_Init(nullptr);
    return RUN_ALL_TESTS();
}
