// What is called so, what names it, and what becomes of both on the clipboard.
#include "painter/object/names.h"

#include <algorithm>

#include "painter/editing/clipboard.h"
#include "painter/editing/edit.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/table_columns.h"
#include "tests/content.h"
#include "tests/painter/opened_object.h"
#include "win32/system.h"
#include "win32/testing_dialogs.h"

namespace {

// Three bands without a table; each test adds its own columns and fields to this text.
const std::string kBands =
    "release 9;zevoform(units=1 )header(height=20 )detail(height=60 )footer(height=20 )";
// Ends with the bracket that closes the control, so it has to come last.
const std::string kPlace = " x=\"2\" y=\"2\" width=\"40\" height=\"15\" )";

std::string Field(const std::string& name, const std::string& expression) {
    return "compute(band=detail name=" + name + " expression=\"" + expression + "\"" + kPlace;
}
// A chain of uses: aa needs the column a, bb needs aa, and cc needs both fields.
const std::string kFields = Field("aa", "a * 2") + Field("bb", "aa + 1") + Field("cc", "bb + aa");

// A missing control gives "none", so that a check can tell it from an empty expression.
std::string Expression(const OpenedObject& opened, std::string_view name) {
    const PZV_CONTROL* control = opened.control(name);
    return control ? std::string(control->value("expression")) : "none";
}

void Select(const OpenedObject& opened, std::initializer_list<const char*> names) {
    std::vector<HGOB> gobs;
    // Each name has to exist, as the control is used unchecked.
    for (const char* name : names) gobs.push_back(opened.control(name)->gob);
    pzvSelectGobs(*opened.painter, gobs);
}

TEST(Names, WhatUsedACutFieldWorksAgainOnceItIsPasted) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenSource(
        painter, kBands +
                     "table(column=(type=long name=a dbname=\"a\" ) unbound=\"yes\" filter=\"aa > 1\" "
                     "sort=\"aa A a D \" )group(level=1 header.height=0 trailer.height=0 by=(\"aa\" ) )" +
                     kFields))
        << zveLastError().text;
    const std::string first = Written(painter);
    // A copy taken before the cut, to compare the restored table with.
    const PZV_TABLEDEF table = painter.object->table;
    const MessageBoxAnswers boxes;
    Select(opened, {"aa"});
    pzvCutControls(painter);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(std::ranges::count(boxes.shown()[0].text, '\n'), 4)
        << "bb, cc, the filter, the sort order and the group:\n"
        << boxes.shown()[0].text;
    // An expression that lost its field is kept as a comment, so its text is still there to be
    // revived by a paste. The sort order just loses the key aa and keeps a, which is descending.
    EXPECT_EQ(painter.object->table.filter, "/* aa > 1 */");
    EXPECT_EQ(painter.object->table.sort, (std::vector<ZVE_SORTKEY>{{"a", true}}));
    EXPECT_EQ(Expression(opened, "bb"), "/* aa + 1 */");

    // The name aa is free again, so the pasted field gets it back and the filter, the sort order,
    // the group and both expressions work as before.
    pzvPasteControls(painter);
    EXPECT_EQ(painter.object->table, table);
    EXPECT_EQ(painter.object->groups[0].by, std::vector<std::string>{"aa"});
    EXPECT_EQ(Expression(opened, "bb"), "aa + 1");
    EXPECT_EQ(Expression(opened, "cc"), "bb + aa");
    // Now aa is taken, so this paste makes a second field. The expressions go on meaning the first
    // one.
    pzvPasteControls(painter);
    EXPECT_EQ(Expression(opened, "bb"), "aa + 1") << "a copy changes nothing";
    while (painter.undoStack->CanUndo()) painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), first);
    // Only the cut had something to tell; pasting and undoing showed no box.
    EXPECT_EQ(boxes.shown().size(), 1u);
}

TEST(Names, PastedFieldsStillMeanEachOther) {
    OpenedObject from, to;
    ASSERT_TRUE(pzvOpenSource(
        *from.painter, kBands + "table(column=(type=long name=a dbname=\"a\" ) unbound=\"yes\" )" + kFields));
    // Here "aa" is a column that nobody shows.
    ASSERT_TRUE(pzvOpenSource(
        *to.painter,
        kBands + "table(column=(type=char(9) name=aa dbname=\"aa\" )column=(type=long name=a dbname=\"a\" ) "
                 "unbound=\"yes\" )"));
    // Chosen in reverse, so fields that use others come before the ones they use.
    Select(from, {"cc", "bb", "aa"});
    ASSERT_TRUE(pzvCopyControls(*from.painter));
    const MessageBoxAnswers boxes;
    pzvPasteControls(*to.painter);
    EXPECT_EQ(boxes.shown().size(), 0u);
    // The name aa belongs to a column here, so the pasted field is called compute_1. The
    // expressions of bb and cc have to follow it, or they would mean the column of characters.
    EXPECT_EQ(Expression(to, "compute_1"), "a * 2");
    EXPECT_EQ(Expression(to, "bb"), "compute_1 + 1");
    EXPECT_EQ(Expression(to, "cc"), "bb + compute_1");
    ASSERT_TRUE(to.control("cc"));
    EXPECT_NE(to.control("cc")->resultType, 0);
}

TEST(Names, PastedFieldsWithoutNamesKeepTheirExpressions) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    const std::string table = "table(column=(type=long name=a dbname=\"a\" ) unbound=\"yes\" )";
    ASSERT_TRUE(pzvOpenSource(painter, kBands + table));
    // Any number but this process's own, so that the clipboard looks as if another program had
    // filled it.
    const DWORD otherProcess = GetCurrentProcessId() + 1;
    ASSERT_TRUE(OpenClipboard(nullptr));
    // The first format holds the bytes of the process number, the second the source text that the
    // controls are read from.
    SetClipboardData(RegisterClipboardFormat("PZVCLIP90"),
                     {reinterpret_cast<const char*>(&otherProcess), sizeof otherProcess});
    SetClipboardData(RegisterClipboardFormat("PZVCLIP90 source"),
                     kBands + table + "compute(band=detail expression=\"a * 2\"" + kPlace);
    CloseClipboard();
    pzvPasteControls(painter);
    // The field came without a name and gets one, but its expression stays as it was.
    EXPECT_EQ(Expression(opened, "compute_1"), "a * 2");
}

TEST(Names, PastedFieldsMeanTheSameColumnsByNumber) {
    OpenedObject from, to;
    const std::string a = "column=(type=long name=a dbname=\"a\" )",
                      b = "column=(type=long name=b dbname=\"b\" )";
    ASSERT_TRUE(pzvOpenSource(*from.painter, kBands + "table(" + a + b + "unbound=\"yes\" )" +
                                                 Field("aa", "#1 * 2") + Field("bb", "#2 * 2")));
    // Here b is the first column, not the second, and there is no a.
    ASSERT_TRUE(pzvOpenSource(*to.painter, kBands + "table(" + b + "column=(type=long name=c dbname=\"c\" )" +
                                               "unbound=\"yes\" )"));
    Select(from, {"aa", "bb"});
    ASSERT_TRUE(pzvCopyControls(*from.painter));
    const MessageBoxAnswers boxes;
    pzvPasteControls(*to.painter);
    // The number follows the column: #2 meant b, which is #1 here. Left alone, it would have meant
    // c.
    EXPECT_EQ(Expression(to, "bb"), "#1 * 2");
    // No column here stands for a, so aa is left out and one box tells so.
    EXPECT_EQ(Expression(to, "aa"), "none");
    EXPECT_EQ(boxes.shown().size(), 1u);
}

TEST(Names, AreFreeOnlyWhenNoExpressionCouldMeanAnother) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenSource(
        painter, kBands +
                     "table(column=(type=long name=a dbname=\"a\" )column=(type=long name=b dbname=\"b\" ) "
                     "arguments=((\"since\", date)) unbound=\"yes\" )" +
                     Field("aa", "a * 2")))
        << zveLastError().text;
    // Taken are the names of fields, columns and arguments, whatever their case: "B" clashes with
    // the column b and "Since" with the argument. "1a" fails because it begins with a digit.
    for (const char* taken : {"aa", "a", "B", "Since", "data", "1a"})
        EXPECT_FALSE(pzvValidateName(painter, taken, true)) << taken;
    EXPECT_TRUE(pzvValidateName(painter, "c", true));
    // The last argument is the number of the column that is being named, so that b doesn't clash
    // with itself.
    EXPECT_TRUE(pzvValidateName(painter, "b", true, 2)) << "its own column";

    // Places a control with an empty rectangle, as a plain click gives, and returns the name it
    // got. This relies on the new control being the current one afterwards.
    const auto placed = [&](PZV_KIND tool) {
        pzvChooseTool(painter, tool);
        pzvPlaceWithTool(painter, {200, 30, 200, 30});
        return pzvControlOf(painter, painter.current)->name;
    };
    EXPECT_EQ(placed(PZV_KIND::TODAY), "date_1");
    EXPECT_EQ(placed(PZV_KIND::PAGE), "page_1");
}

TEST(Names, ADuplicatedGridColumnKeepsItsWidth) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(
        pzvOpenSource(painter,
                      "release 9;zevoform(units=1 processing=1 )header(height=20 )detail(height=20 )"
                      "table(column=(type=long name=a dbname=\"a\" ) unbound=\"yes\" )"
                      "column(band=detail id=1 name=a x=\"2\" y=\"0\" width=\"148\" height=\"15\" )"));
    // Measures the column and the field in it, as one could change without the other.
    const auto width = [&](const PZV_CONTROL& control) {
        int left = 0, wide = 0;
        kxDrawColumnPosition(painter.surface, control.gridColumn, &left, &wide);
        const RECT rect = kxDrawGetGobPlace(painter.surface, control.gob).rect;
        return std::pair(wide, rect.right - rect.left);
    };
    const auto before = width(*opened.control("a"));
    Select(opened, {"a"});
    // Each round copies what the paste before has left selected, so even an error of one pixel
    // would add up and show.
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(pzvCopyControls(painter));
        pzvPasteControls(painter);
        EXPECT_EQ(width(*pzvControlOf(painter, painter.current)), before) << i;
    }
}

TEST(Names, LargeObjectsBringTheirColumnAndTakeItAlong) {
    // The table is left open on purpose, so that the blob column can be added for one object and
    // left out for the other.
    const std::string table = "table(column=(type=long name=id dbname=\"id\" )";
    const std::string blob = "column=(type=blob name=blob_1 dbname=\"staff.photo\" )";
    OpenedObject from, to;
    ASSERT_TRUE(pzvOpenSource(*from.painter, kBands + table + blob +
                                                 " unbound=\"yes\" )tableblob(band=detail id=2 name=blob_1 "
                                                 "table=\"staff\" keyclause=\"id = :id\"" +
                                                 kPlace))
        << zveLastError().text;
    ASSERT_TRUE(pzvOpenSource(*to.painter, kBands + table + " unbound=\"yes\" )"));
    const std::string first = Written(*from.painter);
    Select(from, {"blob_1"});
    pzvCutControls(*from.painter);
    // The column served only the control that was cut, so it goes along with it and just id is
    // left.
    EXPECT_EQ(from.painter->object->source->object.tableColumnCount(), 1u);
    // One cut is pasted twice: into an object that never had the column, then back into the one
    // that lost it. Both have to get it as their second column, and the control's id has to point
    // there.
    for (OpenedObject* opened : {&to, &from}) {
        pzvPasteControls(*opened->painter);
        const zve::Object& object = opened->painter->object->source->object;
        ASSERT_EQ(object.tableColumnCount(), 2u);
        EXPECT_EQ(object.tableColumn(2)->value("dbname"), "staff.photo");
        EXPECT_EQ(opened->control("blob_1")->number("id"), 2);
    }
    while (from.painter->undoStack->CanUndo()) from.painter->undoStack->Undo();
    // Undoing the paste and the cut brings back the column too, with exactly the text from before.
    EXPECT_EQ(Written(*from.painter), first);
}

}  // namespace
