// People type into the running control: real keys, real clicks.
#include <cstdlib>

#include "running.h"

namespace {

void savePicture(const Running& running, const std::string& name) {
    const char* folder = std::getenv("CONTROL_PICTURES");
    if (!folder) return;
    PumpMessages();
    EXPECT_TRUE(SaveWindowPicture(running.parent(), std::string(folder) + "/edit_" + name + ".png"));
}

void goTo(const Running& running, long row, int column) {
    SetFocus(running.control);
    EXPECT_EQ(zveSetCurrentCell(running.control, row, column), 0);
}

TEST(Editing, TypedTextIsPendingUntilItIsAccepted) {
    const Running running("order_entry");
    running.retrieve();
    std::vector<int> codes;
    std::string oldValue, newText;
    Running::heard = [&](int code) {
        codes.push_back(code);
        if (code != ZVEN_ITEM_CHANGING) return;
        oldValue = running.text(1, 2);
        newText = zveGetEditText(running.control);
    };
    const std::string before = running.text(1, 2);
    goTo(running, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    EXPECT_EQ(running.text(1, 2), before);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "17");
    EXPECT_EQ(oldValue, before);
    EXPECT_EQ(newText, "17");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
    codes.clear();
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_TRUE(codes.empty());
    savePicture(running, "text");
}

TEST(Editing, WhoeverRefusesKeepsFieldAndCellAsTheyAre) {
    const Running running("order_entry");
    running.retrieve();
    const std::string before = running.text(1, 2);
    goTo(running, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    Running::heard = [&](int code) {
        if (code == ZVEN_ITEM_CHANGING || code == ZVEN_OWN_DIALOG) zveSetActionCode(running.control, 1);
    };
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_NE(zveSetCurrentCell(running.control, 2, 2), 0);
    EXPECT_EQ(running.text(1, 2), before);
    EXPECT_EQ(zveGetEditText(running.control), "17");
    TypeText("x");  // no number at all
    Running::heard = [&](int code) {
        if (code == ZVEN_OWN_DIALOG) zveSetActionCode(running.control, 3);
    };
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), before);
    EXPECT_EQ(zveGetEditText(running.control), before);
}

TEST(Editing, TabLeadsThroughTheCellsAndOut) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    std::vector<int> columns;
    bool isOut = false;
    Running::heard = [&](int code) { isOut |= code == ZVEN_TAB_OUT; };
    SetFocus(running.control);
    while (!isOut && columns.size() < 20) {
        columns.push_back(static_cast<int>(running.send(ZVEM_CURRENT_COLUMN)));
        KeyPress(VK_TAB);
    }
    EXPECT_EQ(columns, (std::vector<int>{2, 3, 4, 5, 6, 7, 9}));  // the number is protected
}

TEST(Editing, EachStyleHasItsEditor) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    for (int column : {2, 5, 6, 7, 9}) {
        goTo(running, 1, column);
        savePicture(running, "card_" + std::to_string(column));
    }
    goTo(running, 1, 4);
    EXPECT_EQ(running.text(1, 4), "A");
    KeyPress(VK_SPACE);
    EXPECT_EQ(running.text(1, 4), "T");
    goTo(running, 1, 3);
    savePicture(running, "card_3");
    goTo(running, 1, 5);
    KeyPress(VK_F4);
    savePicture(running, "card_list");
    KeyPress(VK_DOWN);
    KeyPress(VK_RETURN);
    savePicture(running, "card_picked");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
}

}  // namespace
