
#include "painter/editing/column_map.h"

#include <algorithm>

#include "generate/export_file.h"
#include "painter/editing/tab_order.h"
#include "painter/editing/table_columns.h"
#include "tests/content.h"
#include "tests/painter/opened_object.h"
#include "win32/testing_dialogs.h"

namespace {

constexpr const char* kGrid =
    "release 9;zevoform(units=1 processing=1 )header(height=20 )detail(height=20 )"
    "table(column=(type=long name=a dbname=\"a\" )column=(type=long name=b dbname=\"b\" ) unbound=\"yes\" "
    "filter=\"a > 1\" sort=\"a A b D \" )"
    "group(level=1 header.height=0 trailer.height=0 by=(\"a\" ) )"
    "text(band=header name=a_t text=\"A\" x=\"2\" y=\"0\" width=\"40\" height=\"15\" )"
    "text(band=header name=b_t text=\"B\" x=\"60\" y=\"0\" width=\"40\" height=\"15\" )"
    "column(band=detail id=1 name=a x=\"2\" y=\"0\" width=\"48\" height=\"15\" edit.limit=0 )"
    "column(band=detail id=2 name=b x=\"60\" y=\"0\" width=\"40\" height=\"15\" edit.limit=0 )"
    "compute(band=footer name=sum_a expression=\"sum(a for all)\" x=\"120\" y=\"0\" width=\"40\" "
    "height=\"15\" )"
    "compute(band=footer name=sum_b expression=\"sum(b for all)\" x=\"120\" y=\"0\" width=\"40\" "
    "height=\"15\" )";

TEST(TabOrder, StaysWhenItIsOnlyLookedAt) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    const std::string column = "id=1 height=\"10\" width=\"50\" edit.limit=0 tabsequence=";
    ASSERT_TRUE(pzvOpenSource(painter,
                              "release 9;zevoform(units=1 )header(height=30 )detail(height=60 )"
                              "table(column=(type=long name=amount dbname=\"amount\" ) unbound=\"yes\")"
                              "column(band=header name=above " +
                                  column + "0 )column(band=detail name=first " + column +
                                  "5 )column(band=detail name=second " + column + "32766 )"));
    for (int drawn = 0; drawn < 2; ++drawn) {
        pzvToggleTabOrder(painter);
        ASSERT_TRUE(painter.tabOrderMode);
        pzvToggleTabOrder(painter);
        EXPECT_FALSE(painter.undoStack->CanUndo()) << drawn;
        pzvRedrawControl(painter, *opened.control("first"));
    }
}

TEST(ColumnMap, RepairsWhatNamedAColumnThatIsGone) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenSource(painter, kGrid)) << zveLastError().text;
    const PZV_OBJECTDEF& object = *painter.object;
    const MessageBoxAnswers boxes;
    pzvDeleteTableColumn(painter, 1);

    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(std::ranges::count(boxes.shown()[0].text, '\n'), 3)
        << "sum_a, the filter, the order, the group";
    EXPECT_FALSE(opened.control("a"));
    EXPECT_FALSE(opened.control("a_t")) << "it stood in the grid's column";
    ASSERT_TRUE(opened.control("b") && opened.control("b_t"));
    EXPECT_EQ(opened.control("b")->number("id"), 1);
    EXPECT_EQ(opened.control("sum_a")->value("expression"), "/* sum(a for all) */");
    EXPECT_EQ(opened.control("sum_b")->value("expression"), "sum(b for all)");
    EXPECT_EQ(object.table.filter, "/* a > 1 */");
    EXPECT_EQ(object.table.sort, (std::vector<ZVE_SORTKEY>{{"b", true}}));
    EXPECT_EQ(object.groups[0].by, std::vector<std::string>{""});

    pzvSetTableColumns(painter, PZVSTEP_CHANGE, pzvTableColumns(painter));
    EXPECT_EQ(boxes.shown().size(), 1u) << "nothing more is wrong";
}

// Also what no control shows, and what is an expression only beside a value.
TEST(ColumnMap, TellsOfGraphsAndPropertiesThatLostTheirColumn) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenSource(
        painter,
        "release 9;zevoform(units=1 )header(height=20 )detail(height=20 color=\"0~tif(b > 1, 1, 2)\" )"
        "table(column=(type=long name=a dbname=\"a\" )column=(type=long name=b dbname=\"b\" ) "
        "unbound=\"yes\" )"
        "text(band=detail name=t text=\"A\" color=\"0~tif(b > 1, 1, 2)\" x=\"2\" y=\"0\" width=\"40\" "
        "height=\"15\" )graph(band=footer name=g category=\"b\" values=\"sum(a for graph)\" x=\"2\" y=\"0\" "
        "width=\"90\" height=\"15\" )"))
        << zveLastError().text;
    const std::string before = Written(painter);
    const MessageBoxAnswers boxes;
    pzvDeleteTableColumn(painter, 2);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(std::ranges::count(boxes.shown()[0].text, '\n'), 1) << "the graph, and both colors at once";
    EXPECT_EQ(opened.control("g")->value("category"), "/* b */");
    const std::string gone = "color=\"0~t/* if(b > 1, 1, 2) */\"";
    const std::string after = Written(painter);
    EXPECT_NE(after.find("detail(height=20 " + gone), std::string::npos) << after;
    EXPECT_NE(after.find("text=\"A\" " + gone), std::string::npos) << after;
    EXPECT_TRUE(zveCompile(Written(painter)));
    painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
}

TEST(ColumnMap, FollowsNamesAndNumbersAlikeAndBack) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenSource(
        painter,
        "release 9;zevoform(units=1 )header(height=20 )detail(height=60 )"
        "table(column=(type=long name=Salary dbname=\"a\" validation=\"#2 > 0\" )column=(type=long "
        "dbname=\"b\" )"
        "column=(type=long compute=\"#1 * 2\" name=twice )unbound=\"yes\" filter=\"#2 > 1\" sort=\"#2 A \" )"
        "column(band=detail id=1 name=salary x=\"2\" y=\"0\" width=\"48\" height=\"15\" edit.limit=0 )"
        "column(band=detail id=2 x=\"60\" y=\"0\" width=\"40\" height=\"15\" edit.limit=0 )"
        "compute(band=detail name=c expression=\"salary + #2 + twice\" x=\"120\" y=\"0\" width=\"40\" "
        "height=\"15\" )tableblob(band=detail id=2 table=\"t\" keyclause=\"a = :salary\" clientname=\"Note "
        "of\" "
        "x=\"2\" y=\"30\" height=\"20\" width=\"30\" name=blob_1 )sparse(names=\"salary\" )"))
        << zveLastError().text;
    const std::string before = Written(painter);
    const MessageBoxAnswers boxes;
    pzvRenameTableColumn(painter, 1, "pay");
    pzvRenameTableColumn(painter, 2, "rest");
    pzvInsertTableColumn(painter, 1);
    const zve::Object& design = painter.object->source->object;
    EXPECT_EQ(opened.control("c")->value("expression"), "pay + #3 + twice");
    EXPECT_EQ(opened.control("rest")->number("id"), 3);
    EXPECT_EQ(opened.control("blob_1")->value("keyclause"), "a = :pay");
    EXPECT_EQ(opened.control("blob_1")->value("clientname"), "Note of") << "it never was an expression";
    EXPECT_EQ(design.first(zve::Section::SPARSE)->value("names"), "pay");
    EXPECT_EQ(design.first(zve::Section::TABLE)->value("sort"), "#3 A ");
    EXPECT_EQ(design.first(zve::Section::TABLE)->value("filter"), "#3 > 1");
    EXPECT_EQ(design.tableColumn(2)->value("validation"), "#3 > 0");
    EXPECT_EQ(design.tableColumn(4)->value("compute"), "#2 * 2");
    for (int step = 0; step < 3; ++step) painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
    EXPECT_FALSE(opened.control("rest"));
    EXPECT_FALSE(painter.names.contains("rest")) << "the name is free again";
    EXPECT_TRUE(boxes.shown().empty());
}

TEST(ExportFile, NamesItsEntryAndReportsFailure) {
    const OpenedObject opened;
    const std::string path = testing::TempDir() + "exported.srz";
    const std::pair<const char*, std::string> names[] = {{"some.kxl(entry)", "entry"},
                                                         {"/a.b/file.SRZ", "file"},
                                                         {"/a.b/report.qrf", "Untitled"},
                                                         {"", "Untitled"}};
    for (const auto& [object, entry] : names) {
        opened.painter->objectName = object;
        ASSERT_TRUE(pzvWriteExportFile(*opened.painter, path, "release 9;", true));
        EXPECT_EQ(ContentOf(path), "$KXExportHeader$" + entry + ".srz\r\nrelease 9;");
    }
    EXPECT_FALSE(pzvWriteExportFile(*opened.painter, testing::TempDir() + "no/such/folder/x.srz", "", true));
}

}  // namespace
