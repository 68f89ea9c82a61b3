// Rows that an object keeps, when its table gets other columns.
#include "engine/source/saved_rows_refit.h"

#include "engine/object/model.h"
#include "tests/engine/compiled.h"

namespace {

std::string Source(const std::string& columns, const std::string& rows) {
    return "release 9;\r\nzevoform()\r\ntable(" + columns + ")\r\n" + rows;
}

TEST(SavedRows, FollowTheColumnsOfTheTable) {
    const std::string one = "column=(type=long name=a ) ";
    const std::string text = "column=(type=char(9) name=b ) ";
    const std::string computed = "column=(type=long compute=\"a + 1\" name=c ) ";
    const std::string rows = "data(1,\"x, ~\"y~\")\", 2,null,)";
    struct Case {
        std::string after;
        std::vector<int> formers;
        std::string rows;
    };
    const Case cases[] = {
        {text + one + computed, {2, 1, 3}, "data(\"x, ~\"y~\")\",1, null,2, )"},
        {one + one + text + computed, {1, 0, 2, 3}, "data(1,null,\"x, ~\"y~\")\", 2,null,null, )"},
        {text + computed, {2, 3}, "data(\"x, ~\"y~\")\", null, )"},
        {computed, {3}, ""},
    };
    const Compiled before = compile(Source(one + text + computed, rows));
    ASSERT_TRUE(before);
    for (const Case& each : cases) {
        const Compiled after = compile(Source(each.after, ""));
        ASSERT_TRUE(after);
        EXPECT_EQ(zve::savedRowsFor(before->object, after->object, each.formers), each.rows);
    }
}

}  // namespace
