// Columns are renamed, moved and deleted; all that refers to them follows.
#include "engine/access/rewrite.h"

#include <gtest/gtest.h>

namespace {

using enum zve::Section;

struct Case {
    zve::Section section;
    zve::PropertyId property;
    std::string before;
    std::string renamed, moved, without;  // column 2, "Größe": is called size, stands third, is gone
};

const Case kCases[] = {
    {COMPUTE, "expression", "größe * #2 + id", "size * #2 + id", "größe * #3 + id", "/* größe * #2 + id */"},
    {COMPUTE, "expression", "id /* no */ + #2", "id /* no */ + #2", "id /* no */ + #3",
     "/* id /* no * / + #2 */"},
    {TABLE, "sort", "Größe D upper(id) A ", "size D upper(id) A ", "Größe D upper(id) A ", "upper(id) A "},
    {GROUP, "by", R"(("#2","id"))", R"(("#2","id"))", R"(("#3" , "id" ))", R"(("id" ))"},
    {GROUP, "by", R"(("größe"))", R"(("size" ))", R"(("größe"))", R"(("" ))"},
    {REPORT, "nest_arguments", R"((("größe"),("id")))", R"((("size" ),("id" )))", R"((("größe"),("id")))",
     R"(((" " ),("id" )))"},
    {OLE, "groupby", "größe, max(id, 2)", "size, max(id, 2)", "größe, max(id, 2)", "max(id, 2)"},
    {SPARSE, "names", "größe\tid\t2", "size\tid\t2", "größe\tid\t3", "id"},
    {TABLEBLOB, "keyclause", "größe = :größe and a <> ':größe'", "größe = :size and a <> ':größe'",
     "größe = :größe and a <> ':größe'", "größe = :größe and a <> ':größe'"},
    {TABLEBLOB, "keyclause", "a = :2", "a = :2", "a = :3", "a = :2"},
    {HTMLGEN, "selflinkargs", R"(a='größe + "&"'|b="id")", R"(a='size + "&"'|b="id")",
     R"(a='größe + "&"'|b="id")", R"(b="id")"},
    {TABLE, "update.method.arguments", R"((("größe",column=("größe",orig,in)),("x",unused)))",
     R"((("größe",column=("size",orig,in)),("x",unused)))",
     R"((("größe",column=("größe",orig,in)),("x",unused)))",
     R"((("größe",column=("größe",orig,in)),("x",unused)))"},
    {COLUMN, "id", "2", "2", "3", "2"},
    {TEXT, "text", "größe #2", "größe #2", "größe #2", "größe #2"},
};

std::string Followed(const Case& each, const zve::ColumnChanges& changes) {
    zve::Element element(each.section);
    element.set(each.property, each.before);
    const bool isOther =
        zve::rewriteExpressions(element, [&](const std::string& expression, const zve::Use&) {
            return zve::followColumns(expression, changes);
        });
    EXPECT_EQ(isOther, element.value(each.property) != each.before);
    return std::string(element.value(each.property));
}

TEST(Rewrite, FollowsColumnsWhereverAnObjectRefersToThem) {
    for (const Case& each : kCases) {
        SCOPED_TRACE(each.before);
        EXPECT_EQ(Followed(each, zve::renamed("Größe", "size")), each.renamed);
        EXPECT_EQ(Followed(each, {{}, {1, 3}}), each.moved);
        EXPECT_EQ(Followed(each, {{{"größe", ""}}, {1, 0}}), each.without);
    }
}

}  // namespace
