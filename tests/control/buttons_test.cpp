// Buttons on the running object.
#include "editing.h"

namespace {

TEST(Buttons, DoWhatTheyAreForWhenTheyAreReleased) {
    const Running running(R"(release 9;
zevoform(units=1 color=16777215 processing=0)
header(height=30 color="536870912")
detail(height=20 color="536870912")
table(column=(type=char(10) name=code))
column(band=detail id=1 name=code tabsequence=10 x="10" y="2" height="16" width="100")
button(band=header name=b_add text="Add" enabled=yes action="11" x="10" y="4" height="20" width="60")
button(band=header name=b_delete text="Delete" enabled=yes action="10" x="80" y="4" height="20" width="60")
)");
    MouseClick(running.control, 30, 12);
    MouseClick(running.control, 30, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 2);
    MousePress(running.control, 30, 12);
    MouseMove(running.control, 300, 12);
    MouseRelease(running.control, 300, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 2);
    Running::heard = [&](int code) {
        if (code == ZVEN_BUTTON_CLICKED) zveSetActionCode(running.control, 1);
    };
    MouseClick(running.control, 100, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 2);
    EXPECT_EQ(zveGetClickedObject(running.control), "b_delete\t1");
    Running::heard = nullptr;
    MouseClick(running.control, 100, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 1);
}

TEST(Buttons, OfARowAreForThatRowThoughItScrollsOrGoes) {
    const std::string source = RowWith(
        "",
        "button(band=detail name=b_delete text=\"Delete\" action=\"10\" x=\"200\" y=\"2\" height=\"16\" "
        "width=\"60\")\n");
    const Running twice(source);
    MouseDoubleClick(twice.control, 220, 10);
    EXPECT_EQ(twice.send(ZVEM_ROW_COUNT), 2);
    const Running low(source, {300, 60});  // half of the second row shows
    MouseClick(low.control, 220, 50);
    EXPECT_EQ(low.send(ZVEM_ROW_COUNT), 2);
    EXPECT_EQ(low.text(2, 1), "5");
    // Its lowest pixel, too, which it loses to rounding where it scrolls to
    const Running larger(source, {400, 84});
    zveModify(larger.control, "zevoform.zoom=130");
    MouseClick(larger.control, 290, 74);
    EXPECT_EQ(larger.send(ZVEM_ROW_COUNT), 2);
}

TEST(Buttons, WorkOnPagesThatShowThem) {
    for (const bool areShown : {true, false}) {
        const Running running(
            "release 9;\r\nzevoform(units=1 print.preview.buttons=" + std::string(areShown ? "yes" : "no") +
            ")\r\nheader(height=30)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))"
            "\r\nbutton(band=header name=b_leave text=\"Leave\" enabled=yes action=\"16\" "
            "x=\"200\" y=\"4\" width=\"80\" height=\"20\")\r\n");
        zveModify(running.control, "zevoform.print.preview=yes zevoform.print.preview.zoom=50");
        PumpMessages();
        MouseClick(running.control, 12 + 120, 12 + 7);
        EXPECT_EQ(zveDescribe(running.control, "zevoform.print.preview"), areShown ? "no" : "yes");
    }
}

TEST(Buttons, BehindTheRowsWorkWhereNothingCoversThem) {
    std::string source = kSmall;
    source +=
        "button(band=background name=b_first text=\"First\" x=\"400\" y=\"20\" width=\"80\" "
        "height=\"20\" action=\"6\")\r\n"
        "text(band=background name=mark text=\"Draft\" x=\"500\" y=\"0\" width=\"80\" height=\"300\")\r\n";
    const Running running(source);
    for (int i = 0; i < 3; ++i) running.send(ZVEM_INSERT_ROW);
    running.send(ZVEM_GO_TO_ROW, 3);
    MouseClick(running.control, 440, 30);
    EXPECT_EQ(zveGetClickedObject(running.control), "b_first\t1");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    // A picture behind the rows doesn't keep anybody from choosing a row.
    MouseClick(running.control, 540, 45);
    EXPECT_EQ(zveGetClickedObject(running.control), "mark\t2");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
}

}  // namespace
