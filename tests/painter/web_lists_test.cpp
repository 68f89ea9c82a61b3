#include "generate/web_lists.h"

#include <gtest/gtest.h>

#include "generate/script_file.h"
#include "tests/content.h"
#include "tests/temporary_folder.h"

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

KX_CALL CallFor(const std::vector<std::string>& names, const std::vector<std::string>& values) {
    return {{names, values, std::string("?")}, {}};
}

TEST(ScriptFiles, AreMadeAsScriptsOrderThem) {
    const TemporaryFolder folder;
    const std::string path = (folder / "ordered functions.js").string();
    KX_CALL first =
        CallFor({"commonfunctions", "NumberFunctions", "unknown", "JSFileName"}, {"TRUE", "no", "yes", path});
    ASSERT_TRUE(kxzv_gen_jsfile(first));
    EXPECT_EQ(first.result, KX_CALLVALUE(1));
    EXPECT_EQ(first.arguments[2], KX_CALLVALUE(std::string()));
    EXPECT_NE(ContentOf(path).find("isNumber:"), std::string::npos);
    EXPECT_EQ(ContentOf(path).find("round:"), std::string::npos);
    EXPECT_EQ(pzvRegEnumJSFiles().back(), "ordered functions.js");

    // What a call doesn't name stays as it was.
    KX_CALL second = CallFor({"ClientEvents", "JSFileName"}, {"yes", path});
    ASSERT_TRUE(kxzv_gen_jsfile(second));
    EXPECT_NE(ContentOf(path).find("isNumber:"), std::string::npos);
    EXPECT_NE(ContentOf(path).find("addEventListener"), std::string::npos);
}

TEST(ScriptFiles, TellWhyThereIsNone) {
    const struct {
        std::vector<std::string> names, values;
        const char* error;
    } cases[] = {
        {{"CommonFunctions"}, {"yes"}, "Output File Name Cannot be empty"},
        {{"JSFileName"}, {"/no such folder/a.js"}, "Could not open Output File"},
    };
    for (const auto& one : cases) {
        KX_CALL call = CallFor(one.names, one.values);
        ASSERT_TRUE(kxzv_gen_jsfile(call));
        EXPECT_EQ(call.result, KX_CALLVALUE(-1));
        EXPECT_EQ(call.arguments[2], KX_CALLVALUE(std::string(one.error)));
    }
    KX_CALL uneven = CallFor({"CommonFunctions", "JSFileName"}, {"yes"});
    EXPECT_FALSE(kxzv_gen_jsfile(uneven));
}

}  // namespace
