// Cells with a box, or with buttons for their values.
#include "editing.h"

namespace {

TEST(Editing, WhoeverTakesAClickForADragKeepsTheCellAsItIs) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(1) name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "checkbox.on=\"A\" checkbox.off=\"D\")\r\ndata(\"D\",\"D\",)\r\n");
    MouseClick(running.control, 18, 10);
    EXPECT_EQ(running.text(1, 1), "A");
    Running::heard = [&](int code) {
        if (code == ZVEN_CLICK) zveSetActionCode(running.control, 1);
    };
    MouseClick(running.control, 18, 30);
    EXPECT_EQ(running.text(2, 1), "D");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
    EXPECT_EQ(running.send(ZVEM_CLICKED_ROW), 2);
    EXPECT_EQ(running.send(ZVEM_CLICKED_COLUMN), 1);
}

TEST(Editing, ABoxWhoseStatesHaveNoValuesKeepsTheCell) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "checkbox.text=\"\" checkbox.on=\"\" checkbox.off=\"\")\r\ndata(1,)\r\n");
    MouseClick(running.control, 18, 10);
    EXPECT_EQ(running.text(1, 1), "1");
}

TEST(Editing, ArrowsLeadThroughButtonsBelowEachOtherAndNoFurther) {
    const Running running(kShown);
    GoTo(running, 1, 4);
    const std::string below = running.text(2, 4);
    for (int i = 0; i < 4; ++i) {
        KeyPress(VK_DOWN);
        EXPECT_EQ(running.text(1, 4), "L");
    }
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    EXPECT_EQ(running.text(2, 4), below);
    for (int i = 0; i < 4; ++i) KeyPress(VK_UP);
    EXPECT_EQ(running.text(1, 4), "S");
    KeyPress(VK_SPACE);
    EXPECT_EQ(running.text(1, 4), "S") << "it only confirms the button";
}

TEST(Editing, ArrowsStayInARecordWhereButtonsStandSideBySide) {
    for (const bool isForm : {true, false}) {
        const Running running(
            "release 9;\nzevoform(units=1)\ndetail(height=50)\n"
            "table(column=(type=char(1) name=kind values=\"Home\tH/Work\tW/Guest\tG/\"))\n"
            "column(band=detail id=1 name=kind tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"200\" "
            "radiobuttons.columns=3)\n"
            "text(band=detail text=\"Plate\" x=\"0\" height=\"16\" width=\"80\" y=\"" +
            std::string(isForm ? "22" : "2") + "\")\ndata(\"H\",\"H\",)\n");
        GoTo(running, 1, 1);
        KeyPress(VK_DOWN);
        EXPECT_EQ(running.text(1, 1), isForm ? "W" : "H");
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), isForm ? 1 : 2);
    }
}

TEST(Editing, ArrowsLeadThroughTheRowsWithCtrlOrWhereNobodyCanChoose) {
    for (const char* change : {"zevoform.readonly=yes", "zevoform.print.preview=yes", "size.protect=\"1\"",
                               "size.protect=\"0~tif(getrow()=1,1,0)\"", ""}) {
        SCOPED_TRACE(change);
        const Running running(kShown);
        GoTo(running, 1, 4);
        zveModify(running.control, change);
        KeyPress(VK_DOWN, *change ? 0 : MK_CONTROL);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
        EXPECT_EQ(running.text(1, 4), "S");
    }
}

TEST(Editing, AClickChoosesTheButtonUnderThePointerThoughItsRowScrolls) {
    const Running running(kShown, {400, 160});
    GoTo(running, 1, 1);
    MouseClick(running.control, 20, 61);
    EXPECT_EQ(running.text(1, 4), "L");
    MouseClick(running.control, 20, 141);
    EXPECT_EQ(running.text(2, 4), "S");
}

}  // namespace
