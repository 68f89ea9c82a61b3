/*
 * Prepares the window session and the picture module, then runs the registered tests.
 */
#include <gtest/gtest.h>

#include "pictures_module.h"
#include "surface/surface.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const Win32Session session(argc, argv);
    static const PicturesModule module;
    KXZVD_Init(&module);
    return RUN_ALL_TESTS();
}
