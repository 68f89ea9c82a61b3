// Columns, rows and controls that people move and size.
#include "editing.h"

namespace {

const std::string kMovable = R"source(release 9;
zevoform(units=1)
header(height=40)
detail(height=30)
table(column=(type=char(10) name=a))
text(band=header name=title text="Title" x="10" y="5" width="80" height="20" moveable=1 resizeable=1)
text(band=header name=fixed text="Fixed" x="200" y="5" width="80" height="20")
text(band=detail name=star text="*" x="200" y="5" width="40" height="18" moveable=1 resizeable=1)
column(band=detail id=1 name=a tabsequence=10 x="10" y="5" width="100" height="18" moveable=1)
)source";

TEST(Grid, ColumnsAreSizedAndMovedByTheirHeaders) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW);
    MousePress(running.control, 115, 8);  // behind the line between the columns
    MouseMove(running.control, 135, 8);
    MouseRelease(running.control, 135, 8);
    EXPECT_EQ(NumberOf(running, "code.width"), 120);
    EXPECT_EQ(NumberOf(running, "code_t.width"), 120);
    EXPECT_EQ(NumberOf(running, "kind.x"), 134);
    EXPECT_EQ(NumberOf(running, "day_t.x"), 238);
    EXPECT_EQ(zveModify(running.control, "kind_t.width=50"), "");
    EXPECT_EQ(NumberOf(running, "kind.width"), 50);
    EXPECT_EQ(NumberOf(running, "day.x"), 188);

    MousePress(running.control, 200, 8);
    MouseMove(running.control, 100, 8);
    MouseMove(running.control, 20, 8);
    MouseRelease(running.control, 20, 8);
    EXPECT_EQ(NumberOf(running, "day.x"), 10);
    EXPECT_EQ(NumberOf(running, "code_t.x"), 114);
    EXPECT_EQ(NumberOf(running, "kind.x"), 238);
    SetFocus(running.control);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 1);
    KeyPress(VK_TAB, MK_SHIFT);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 3);

    zveSetItemString(running.control, 1, 1, "Some rather long code");
    zveFitColumns(running.control, 1, 64000);
    EXPECT_GT(NumberOf(running, "code.width"), 110);
    EXPECT_LT(NumberOf(running, "day.width"), 60);
}

TEST(Grid, RowsAreSizedByTheirEdgesUnlessSomethingInterrupts) {
    const Running running(kSmall);
    for (int i = 0; i < 5; ++i) running.send(ZVEM_INSERT_ROW);
    const auto drag = [&](int from, int to, const std::function<void()>& meanwhile) {
        MousePress(running.control, 300, from);
        MouseMove(running.control, 300, to);
        if (meanwhile) meanwhile();
        MouseRelease(running.control, 300, to);
    };
    drag(60, 70, nullptr);
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 20);  // the object doesn't allow it
    EXPECT_EQ(zveModify(running.control, "zevoform.row.resize=1"), "");
    int told = 0;
    Running::heard = [&](int code) { told += code == ZVEN_OBJECT_CHANGED; };
    drag(60, 70, nullptr);
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 30);
    EXPECT_EQ(NumberOf(running, "code.height"), 26);
    EXPECT_EQ(NumberOf(running, "code_t.height"), 16);
    EXPECT_EQ(told, 1);

    drag(80, 100, [] { ReleaseCapture(); });
    drag(80, 100, [&] { EnableWindow(running.control, false), EnableWindow(running.control, true); });
    SetFocus(running.control);
    drag(80, 100, [] { KeyPress(VK_ESCAPE); });
    drag(80, 100, [&] { running.send(ZVEM_DELETE_ALL); });
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 30);
    EXPECT_EQ(told, 1);

    // Twice as large, and scrolled while it is dragged.
    for (int i = 0; i < 40; ++i) running.send(ZVEM_INSERT_ROW);
    running.send(ZVEM_GO_TO_ROW, 1);
    EXPECT_EQ(zveModify(running.control, "zevoform.zoom=200"), "");
    drag(100, 120, [&] { zveSendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0); });
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 30);  // its row isn't in sight any more
    drag(160, 120, nullptr);
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 10);
    drag(80, 0, nullptr);
    EXPECT_GT(NumberOf(running, "code.height"), 0);
    drag(82, 90, [&] { DestroyWindow(running.control); });
}

TEST(Grid, HalvesScrollApart) {
    const Running running(kSmall, {200, 200});
    running.send(ZVEM_INSERT_ROW);
    const auto places = [&] {
        return std::pair(NumberOf(running, "zevoform.horizontalscrollposition"),
                         NumberOf(running, "zevoform.horizontalscrollposition2"));
    };
    const auto clicked = [&](int x) {
        MouseClick(running.control, x, 8);
        return zveGetClickedObject(running.control).substr(0, 4);
    };
    // The width is 318.
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLSPLIT=110"), "");
    EXPECT_EQ(places(), std::pair(0, 110));
    EXPECT_EQ(clicked(150), "kind");
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLPOSITION2=220"), "");
    EXPECT_EQ(clicked(50), "code");
    EXPECT_EQ(clicked(150), "day_");
    zveSendMessage(running.control, WM_MOUSEWHEEL, MAKEWPARAM(MK_SHIFT, 120), MAKELPARAM(150, 50));
    EXPECT_EQ(places(), std::pair(0, 160));
    // The cell that becomes current comes into sight, and takes the other half along where it must.
    SetFocus(running.control);
    EXPECT_EQ(zveSetCurrentCell(running.control, 1, 2), 0);
    EXPECT_LE(places().second, 114);
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLPOSITION=1000"), "");
    EXPECT_EQ(places().second, places().first + 110);
    EXPECT_GT(places().first, 100);

    // People drag the box between the bars; Escape and a double click take it back.
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLPOSITION2=110 zevoform.zoom=200"), "");
    RECT client;
    GetClientRect(running.control, &client);
    MousePress(running.control, 2, client.bottom - 5);
    MouseMove(running.control, 100, client.bottom - 5);
    MouseRelease(running.control, 100, client.bottom - 5);
    EXPECT_EQ(NumberOf(running, "zevoform.horizontalscrollsplit"), 50);
    MouseDoubleClick(running.control, 102, client.bottom - 5);
    EXPECT_EQ(NumberOf(running, "zevoform.horizontalscrollsplit"), 0);
}

TEST(Controls, AreMovedAndSizedWhereTheObjectAllowsIt) {
    const Running running(kMovable, {600, 400});
    for (int i = 0; i < 40; ++i) running.send(ZVEM_INSERT_ROW);
    int told = 0;
    Running::heard = [&](int code) { told += code == ZVEN_OBJECT_CHANGED; };
    const auto drag = [&](POINT from, POINT to, const std::function<void()>& meanwhile = nullptr) {
        MousePress(running.control, from.x, from.y);
        MouseMove(running.control, to.x, to.y);
        if (meanwhile) meanwhile();
        MouseRelease(running.control, to.x, to.y);
    };
    const auto places = [&](const std::string& name) {
        std::vector<int> all;
        for (const char* each : {".x", ".y", ".width", ".height"})
            all.push_back(NumberOf(running, (name + each).c_str()));
        return all;
    };
    using Places = std::vector<int>;
    drag({40, 15}, {60, 19});
    EXPECT_EQ(places("title"), (Places{30, 9, 80, 20}));
    drag({110, 20}, {140, 20});
    EXPECT_EQ(places("title"), (Places{30, 9, 110, 20}));
    drag({60, 20}, {0, 200});  // not out of its band
    EXPECT_EQ(places("title"), (Places{0, 20, 110, 20}));
    EXPECT_EQ(told, 3);
    drag({220, 15}, {240, 15});
    EXPECT_EQ(places("fixed"), (Places{200, 5, 80, 20}));
    drag({60, 84}, {90, 84});  // marks text in the cell
    EXPECT_EQ(places("a"), (Places{10, 5, 100, 18}));
    drag({10, 84}, {30, 84});
    EXPECT_EQ(places("a"), (Places{30, 5, 100, 18}));

    told = 0;
    drag({220, 84}, {250, 84}, [] { ReleaseCapture(); });
    SetFocus(running.control);
    drag({220, 84}, {250, 84}, [] { KeyPress(VK_ESCAPE); });
    drag({220, 84}, {250, 84}, [&] { EXPECT_EQ(zveModify(running.control, "star.text='+'"), ""); });
    drag({220, 84}, {250, 84}, [&] { running.send(ZVEM_GO_TO_ROW, 40); });
    EXPECT_EQ(places("star"), (Places{200, 5, 40, 18}));
    EXPECT_EQ(told, 0);

    // Twice as large, and scrolled by a row while it is dragged: it goes to where the pointer is.
    running.send(ZVEM_GO_TO_ROW, 1);
    EXPECT_EQ(zveModify(running.control, "zevoform.zoom=200 zevoform.detail.height=60"), "");
    drag({430, 220}, {450, 120}, [&] { SendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0); });
    EXPECT_EQ(places("star"), (Places{210, 15, 40, 18}));
    EXPECT_EQ(told, 1);
    drag({450, 120}, {470, 120}, [&] { DestroyWindow(running.control); });
}

}  // namespace
