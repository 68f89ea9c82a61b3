#include "generate/web_lists.h"

#include <gtest/gtest.h>

namespace {

TEST(WebLists, KnowEachEntryOnce) {
    const std::vector<std::string> before = pzvRegEnumJSFiles();
    for (const char* file : {"/pages/my common.js", "C:\\scripts\\MY COMMON.JS", "http://a?b=1;c#d/e.js"})
        EXPECT_TRUE(pzvRegAddJSFile(file)) << file;
    std::vector<std::string> expected = before;
    expected.insert(expected.end(), {"my common.js", "http://a?b=1;c#d/e.js"});
    EXPECT_EQ(pzvRegEnumJSFiles(), expected);
    EXPECT_FALSE(pzvRegAddJSFile(""));
    EXPECT_TRUE(pzvRegAddResourceBase("http://host/base/"));
    EXPECT_EQ(pzvRegEnumResourceBases().back(), "http://host/base/");
}

}  // namespace
