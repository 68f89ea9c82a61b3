#include <algorithm>
#include <fstream>

#include "engine/access/rewrite.h"
#include "painter/editing/edit.h"
#include "painter/editing/groups.h"
#include "painter/object/bands.h"
#include "painter/object/expressions.h"
#include "painter/parts/columns.h"
#include "surface/objects.h"
#include "tests/painter/opened_object.h"
#include "win32/testing_dialogs.h"

namespace {

class OpenedSource : public testing::Test {
  protected:
    void open(const std::string& content) {
        ASSERT_TRUE(pzvOpenSource(painter, "release 9;" + content)) << zveLastError().text;
    }
    void openForm(const std::string& controls, const std::string& table = "table(unbound=\"yes\")") {
        open("zevoform(units=1 )header(height=30 )detail(height=100 )" + table + controls);
    }

    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
};

TEST_F(OpenedSource, KeepsWhatTheSurfaceDoesNotShow) {
    openForm(
        "column(band=detail id=1 alignment=\"2\" tabsequence=32766 border=\"5~tif(a=1,5,0)\" x=\"10\" "
        "y=\"5\" "
        "height=\"20\" width=\"90~t2*45\" format=\"[general]~t'0.0'\" protect=\"1\" name=A tag=\"\" "
        "visible=\"0\" resizeable=1 slideup=directlyabove hidesnaked=1 height.autosize=yes "
        "editmask.spin=yes editmask.mask=\"##\" editmask.spinrange=\"1~~9\" editmask.spinincr=3 "
        "font.height=\"-9\" font.escapement=\"900\" font.weight=\"400~t700\" background.color=\"1~t2\" )",
        "table(column=(type=long name=a dbname=\"t.a\" ) unbound=\"yes\")");
    const PZV_CONTROL* control = opened.control("a");
    ASSERT_TRUE(control);
    EXPECT_EQ(control->number("visible"), 0);
    EXPECT_EQ(control->expression("width"), "2*45");
    EXPECT_EQ(control->slidesUp(), PZV_SLIDEUP::DIRECTLYABOVE);
    EXPECT_EQ(control->value("editmask.spinrange"), "1~9");
    EXPECT_EQ(kxDrawGetTabOrder(painter.surface, control->gob), 0);
}

TEST_F(OpenedSource, LeavesOutTextsOfNegativeSizeOnly) {
    openForm(
        "text(band=detail name=gone text=\"x\" x=\"9\" y=\"9\" width=\"-1\" height=\"9\" )"
        "rectangle(band=detail name=kept x=\"9\" y=\"9\" width=\"-1\" height=\"9\" )"
        "rectangle(band=detail name=far x=\"2147483647\" y=\"2147483647\" width=\"2147483647\" height=\"9\" "
        ")");
    EXPECT_FALSE(opened.control("gone"));
    EXPECT_TRUE(opened.control("kept"));
    EXPECT_TRUE(opened.control("far"));
}

TEST_F(OpenedSource, GivesNoControlTheNameOfALaterOne) {
    openForm(
        "text(band=detail text=\"unnamed\" )text(band=detail name=T_1 text=\"named\" )"
        "text(band=detail name=t_1 text=\"again\" )");
    ASSERT_TRUE(opened.control("t_1"));
    EXPECT_EQ(kxDrawGetText(painter.surface, opened.control("t_1")->gob), "named");
    EXPECT_TRUE(opened.control("t_2"));
    EXPECT_TRUE(opened.control("t_3"));
}

TEST_F(OpenedSource, WritesTheNamesThatExpressionsUse) {
    openForm(
        "compute(band=detail expression=\"1\" )text(band=detail name=twice text=\"a\" )"
        "text(band=detail name=twice text=\"b\" )column(band=detail id=1 )column(band=detail id=1 )",
        "table(column=(type=long name=a dbname=\"t.a\" ) unbound=\"yes\")");
    const PZV_COMPILED written(zveCompile(Written(painter)));
    ASSERT_TRUE(written);
    EXPECT_EQ(painter.controls.size(), 5u);
    for (const auto& [id, control] : painter.controls)
        EXPECT_TRUE(written->object.control(control->name)) << control->name;
    EXPECT_TRUE(opened.control("compute_1"));
}

TEST_F(OpenedSource, KnowsAComputedFieldByItsNewType) {
    openForm(
        "compute(band=detail name=user expression=\"c\" x=\"1\" y=\"1\" width=\"50\" height=\"15\" )"
        "compute(band=detail name=c expression=\"1 + 1\" x=\"1\" y=\"1\" width=\"50\" height=\"15\" )");
    const int number = pzvExpressionType(painter, "c");
    pzvEditControls(painter, PZVSTEP_CHANGE, {opened.control("c")},
                    [](PZV_SAVEDCONTROL& control) { control.set("expression", "'text'"); });
    const int text = pzvExpressionType(painter, "'text'");
    EXPECT_EQ(pzvExpressionType(painter, "c"), text);
    EXPECT_EQ(opened.control("user")->resultType, text);
    painter.undoStack->Undo();
    EXPECT_EQ(pzvExpressionType(painter, "c"), number);
    EXPECT_EQ(opened.control("user")->resultType, number);
}

TEST_F(OpenedSource, CountsLargeObjectsAmongTheColumns) {
    openForm(
        "tableblob(band=detail id=1 name=photo x=\"1\" y=\"1\" width=\"50\" height=\"15\" )"
        "column(band=detail id=2 x=\"1\" y=\"1\" width=\"50\" height=\"15\" edit.limit=0 )",
        "table(column=(type=blob name=picture dbname=\"t.picture\" )column=(type=long name=a dbname=\"t.a\" "
        ") "
        "unbound=\"yes\")");
    const PZV_CONTROL* column = opened.control("a");
    ASSERT_TRUE(column) << "it is called after its column";
    EXPECT_EQ(pzvTableColumnOf(painter, *column)->name, "a");
    EXPECT_NE(pzvExpressionType(painter, "#2 + 1"), 0) << "expressions count them, too";
}

TEST_F(OpenedSource, DrawsColumnsByTheirEditStyle) {
    openForm(
        "column(band=detail id=1 name=list border=\"0\" x=\"1\" y=\"1\" width=\"50\" height=\"15\" "
        "ddlb.limit=0 ddlb.useasborder=yes )"
        "column(band=detail id=1 name=boxed border=\"2\" x=\"1\" y=\"1\" width=\"50\" height=\"15\" "
        "editmask.mask=\"#\" editmask.spin=yes )"
        "column(band=detail id=1 name=plain border=\"0\" x=\"1\" y=\"1\" width=\"50\" height=\"15\" "
        "edit.limit=0 )",
        "table(column=(type=long name=a dbname=\"a\" ) unbound=\"yes\")");
    const std::pair<const char*, int> borders[] = {{"list", 7}, {"boxed", 2}, {"plain", 0}};
    for (const auto& [name, border] : borders) {
        SCOPED_TRACE(name);
        const HGOB field = pzvColumnField(painter, opened.control(name)->gob);
        EXPECT_EQ(kxDrawGetTextAccent(painter.surface, field), border);
    }
}

TEST_F(OpenedSource, NumbersGraphsAsTheEngineDoes) {
    openForm(
        "graph(band=foreground name=pie graphtype=\"17\" legend=\"9\" x=\"0\" y=\"0\" width=\"9\" "
        "height=\"9\" "
        "values=\"1\" category=\"date('2024-01-31')\" category.maxvaldatetime=\"2024-12-31\" "
        "category.frame=\"0\" "
        "category.majortic=\"3\" legend.dispattr.textcolor=\"77\" title.dispattr.alignment=\"1\" )"
        "graph(band=foreground name=odd graphtype=\"99\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" )");
    const ZVE_GRAPH* pie = kxDrawGraphGetHandle(painter.surface, opened.control("pie")->gob);
    ASSERT_TRUE(pie);
    EXPECT_EQ(pie->type, 14);
    EXPECT_EQ(pie->legend, 4);
    EXPECT_EQ(pie->texts[kGraphPieLabels].textColor, 77u);
    EXPECT_EQ(pie->texts[kGraphTitle].alignment, 2);
    const ZVE_GRAPHAXIS& category = pie->axes[kCategoryAxis];
    EXPECT_EQ(category.dataType, 4);
    EXPECT_EQ(category.frame, 5);
    EXPECT_EQ(category.majorTic, 2);
    ASSERT_TRUE(category.maxValDateTime);
    EXPECT_EQ(category.maxValDateTime->date, (zve::Date{2024, 12, 31}));
    EXPECT_EQ(kxDrawGraphGetHandle(painter.surface, opened.control("odd")->gob)->type, 7);
}

TEST_F(OpenedSource, ReadsTableAndBands) {
    open(
        "zevoform(units=1 processing=3 )header[1](height=5 )header[2](height=6 )detail(height=10 )"
        "table(column=(type=long dbname=\"employee.emp_name\" )column=(type=long dbname=\"max(salary)\" )"
        "column=(type=long compute=\"1 + 1\" ) unbound=\"yes\")"
        "group(level=1 header.height=7 trailer.height=8 by=(\"dept_id\", \"region\" ) )");
    const PZV_OBJECTDEF& object = *painter.object;
    ASSERT_EQ(object.table.columns.size(), 3u);
    EXPECT_EQ(object.table.columns[0].name, "1=emp_name");
    EXPECT_EQ(object.table.columns[1].name, "2=");
    EXPECT_EQ(object.table.columns[2].name, "3=1 + 1");
    EXPECT_EQ(object.style, PZV_STYLE::FORM) << "there is no graph to show";
    ASSERT_EQ(object.headers.size(), 2u);
    EXPECT_EQ(pzvFindHeaderBand(painter, object.headers[1]), 1);
    ASSERT_EQ(object.groups.size(), 1u);
    const auto height = [&](HSECTION band) { return kxDrawGetSectionHeight(painter.surface, band); };
    EXPECT_EQ(height(object.headers[1]), 6);
    EXPECT_EQ(height(object.groups[0].header), 7);
    EXPECT_EQ(height(object.groups[0].trailer), 8);
    EXPECT_EQ(kxDrawGetSectionText(painter.surface, object.groups[0].header),
              " 1: Header group dept_id, region");
}

struct Change final : IKX_Undo {
    HRESULT Undo() override { return S_OK; }
    HRESULT Redo() override { return S_OK; }
    std::string Describe() const override { return "Change"; }
};

TEST_F(OpenedSource, ReplacesTheObjectOrLeavesIt) {
    const std::string path = testing::TempDir() + "some.dir.x";
    std::ofstream(path + ".SRZ") << "release 9;zevoform()detail(height=9 )table(unbound=\"yes\")";
    openForm("text(band=detail name=first text=\"\" )");
    EXPECT_TRUE(painter.isNew && painter.modified);
    painter.undoStack->Push(std::make_shared<Change>());

    EXPECT_FALSE(pzvOpenFile(painter, path + ".gone"));
    EXPECT_FALSE(pzvOpenSource(painter, "release"));
    EXPECT_TRUE(opened.control("first"));
    EXPECT_TRUE(painter.undoStack->CanUndo());

    ASSERT_TRUE(pzvOpenFile(painter, path + ".SRZ"));
    EXPECT_FALSE(opened.control("first"));
    EXPECT_FALSE(painter.undoStack->CanUndo()) << "what it would change is gone";
    EXPECT_TRUE(painter.boundToFile);
    EXPECT_FALSE(painter.isNew || painter.modified);
    EXPECT_EQ(painter.objectName, path + ".SRZ");
}

TEST_F(OpenedSource, ManyTimesLeavesOneObject) {
    for (int i = 0; i < 100; ++i)
        ASSERT_TRUE(pzvOpenFile(painter, i % 2 ? "samples/order_entry.srz" : "samples/sales_crosstab.srz"));
    std::size_t gobs = 0;
    for (HGOB gob = kxDrawGetGobFirst(painter.surface); gob; gob = kxDrawGetGobNext(painter.surface, gob))
        ++gobs;
    EXPECT_EQ(gobs, painter.controls.size());
    EXPECT_EQ(painter.names.size(), painter.controls.size());
}

TEST(CodeTable, ListsDisplayTexts) {
    const std::pair<const char*, std::vector<std::string>> tables[] = {
        {"", {}},
        {"Female\tF/Male\tM/", {"Female", "Male"}},
        {"/yes//no\ta//b/plain", {"yes/no", "plain"}},
    };
    for (const auto& [values, texts] : tables) EXPECT_EQ(pzvSplitCodeTable(values), texts) << values;
}

TEST(Groups, ExpressionsFollowTheirNumbers) {
    const struct {
        const char* before;
        int gone, left;
        const char* after;
    } cases[] = {
        {"sum(a for group 2) / sum(a for GROUP  3)", 1, 2, "sum(a for group 1) / sum(a for GROUP  2)"},
        {"sum(a for group 1)", 2, 2, "sum(a for group 1)"},
        {"'for group 2' + string(sum(a for group 2))", 1, 1, "'for group 2' + string(sum(a for group 1))"},
        {"sum(a for group 1)", 1, 1, "sum(a for group 1)"},
        {"sum(a for group 2)", 2, 1, "/* sum(a for group 2) */"},
        {"/* sum(a for group 2) */", 2, 1, "/* sum(a for group 2) */"},
        {"sum(a for group 2) + 'open", 1, 1, "sum(a for group 2) + 'open"},
    };
    for (const auto& [before, gone, left, after] : cases)
        EXPECT_EQ(zve::withoutGroup(before, gone, left), after) << before;
}

TEST(Groups, DeletingOneRenumbersWhatNamesTheOthers) {
    const std::string object =
        "release 9;zevoform(units=1 )detail(height=20 )footer(height=20 )"
        "table(column=(type=long name=a dbname=\"a\" validation=\"a < sum(a for group 2)\" ) unbound=\"yes\" "
        "filter=\"a < sum(a for group 2)\" sort=\"sum(a for group 2) A a D \" )"
        "group(level=1 header.height=20 trailer.height=0 by=(\"a\" ) )"
        "group(level=2 header.height=20 trailer.height=0 by=(\"a\" ) sort=\"sum(a for group 2) A \" )"
        "compute(band=footer name=total expression=\"sum(a for group 2)\" x=\"0\" y=\"0\" width=\"40\" "
        "height=\"15\" )"
        "compute(band=header.2 name=own expression=\"a + 1\" x=\"0\" y=\"0\" width=\"40\" height=\"15\" )"
        "compute(band=footer name=twice expression=\"own * 2\" x=\"50\" y=\"0\" width=\"40\" height=\"15\" )";
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    const MessageBoxAnswers boxes;
    ASSERT_TRUE(pzvOpenSource(painter, object)) << zveLastError().text;
    pzvDeleteGroup(painter, 0);
    EXPECT_EQ(opened.control("total")->value("expression"), "sum(a for group 1)");
    EXPECT_EQ(painter.object->table.filter, "a < sum(a for group 1)");
    EXPECT_EQ(painter.object->table.sort.at(0).expression, "sum(a for group 1)");
    EXPECT_EQ(painter.object->groups.at(0).sort.at(0).expression, "sum(a for group 1)");
    EXPECT_EQ(Written(painter).find("for group 2"), std::string::npos);
    EXPECT_TRUE(boxes.shown().empty());

    pzvDeleteGroup(painter, 0);
    EXPECT_EQ(opened.control("total")->value("expression"), "/* sum(a for group 1) */");
    EXPECT_EQ(painter.object->table.filter, "/* a < sum(a for group 1) */");
    EXPECT_EQ(painter.object->table.sort, (std::vector<ZVE_SORTKEY>{{"a", true}}));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(std::ranges::count(boxes.shown()[0].text, '\n'), 4)
        << "total, validation, filter, sort order, and twice what stood in the group: "
        << boxes.shown()[0].text;
}

TEST(Groups, GraphsGoOnWithTheRowsOfTheirGroup) {
    std::string object =
        "release 9;zevoform(units=1 )detail(height=20 )table(column=(type=long name=a dbname=\"a\" ) )";
    for (const char* level : {"1", "2", "3"})
        object += std::string("group(level=") + level + " header.height=20 trailer.height=0 by=(\"a\" ) )";
    for (const char* range : {"-1", "0", "1", "2", "3"})
        object += std::string("graph(band=foreground name=g") + (*range == '-' ? "page" : range) +
                  " range=" + range + " height=\"50\" width=\"50\" )";
    object += "ole(band=foreground name=ole3 range=3 x=\"0\" y=\"0\" height=\"50\" width=\"50\" )";
    OpenedObject opened;
    ASSERT_TRUE(pzvOpenSource(*opened.painter, object)) << zveLastError().text;
    const MessageBoxAnswers boxes;
    const auto ranges = [&] {
        std::string text;
        for (const char* name : {"gpage", "g0", "g1", "g2", "g3", "ole3"})
            text += std::to_string(opened.control(name)->number("range")) + ' ';
        return text;
    };
    pzvDeleteGroup(*opened.painter, 1);
    EXPECT_EQ(ranges(), "-1 0 1 2 2 2 ");
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(boxes.shown()[0].text.ends_with(": g2")) << boxes.shown()[0].text;
    pzvDeleteGroup(*opened.painter, 1);
    EXPECT_EQ(ranges(), "-1 0 1 1 1 1 ") << "the group around it";
    opened.painter->undoStack->Undo();
    opened.painter->undoStack->Undo();
    EXPECT_EQ(ranges(), "-1 0 1 2 3 3 ");
}

TEST(Groups, DeletingOneTellsWhatReckonsWithAnotherNow) {
    const std::string object =
        "release 9;zevoform(units=1 )detail(height=20 )footer(height=20 )"
        "table(column=(type=long name=a dbname=\"a\" ) unbound=\"yes\" )"
        "group(level=1 header.height=20 trailer.height=0 by=(\"a\" ) )"
        "group(level=2 header.height=20 trailer.height=0 by=(\"a\" ) )"
        "compute(band=detail name=share expression=\"sum(a for group 2) / sum(a for group 1)\" x=\"0\" "
        "y=\"0\" width=\"40\" height=\"15\" )"
        "compute(band=detail name=part expression=\"sum(a for group 2)\" x=\"50\" y=\"0\" width=\"40\" "
        "height=\"15\" )";
    OpenedObject opened;
    const MessageBoxAnswers boxes;
    ASSERT_TRUE(pzvOpenSource(*opened.painter, object)) << zveLastError().text;
    pzvDeleteGroup(*opened.painter, 0);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(boxes.shown()[0].text.ends_with(": share")) << boxes.shown()[0].text;
}

}  // namespace
