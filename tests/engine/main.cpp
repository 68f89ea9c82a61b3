#include <gtest/gtest.h>

#include <clocale>

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    std::setlocale(LC_CTYPE, "");  // as in each program with windows
    return RUN_ALL_TESTS();
}
