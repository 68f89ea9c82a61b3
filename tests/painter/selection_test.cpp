// What others hear of the selection.
#include "painter/selection/selection.h"
#include "host/commands.h"
#include "painter/editing/tab_order.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"

namespace {

struct Listener final : IKX_Subscriber {
    HRESULT Notify(unsigned event, WPARAM, LPARAM) override {
        if (event == PZVE_SELECTIONCHANGED) ++changes;
        return S_OK;
    }
    int changes = 0;
};

TEST(Selection, TellsOfEachChangeOnce) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/order_entry.srz"));
    Listener listener;
    pzvPublisherOf(painter).Subscribe(&listener);
    const auto changes = [&](auto&& act) {
        listener.changes = 0;
        act();
        return listener.changes;
    };
    const HGOB first = pzvTopLevelGobs(painter).front();
    EXPECT_EQ(changes([&] { pzvSelectControl(painter, first); }), 1);
    EXPECT_EQ(changes([&] { pzvSelectControl(painter, first); }), 0);
    EXPECT_EQ(changes([&] { pzvSelectByCommand(painter, PZV_SELECT::ALL); }), 1);
    EXPECT_EQ(changes([&] { pzvTabToControl(painter, true); }), 1);
    EXPECT_EQ(changes([&] { pzvToggleTabOrder(painter); }), 1) << "the numbers need the whole surface";
    EXPECT_EQ(changes([&] { pzvToggleTabOrder(painter); }), 0);
    pzvPublisherOf(painter).Unsubscribe(&listener);
}

}  // namespace

TEST_F(ProgramTest, EditingAGroupSelectsItsHeader) {
    PZV_PAINTER* painter = open("salaries_by_department");
    ASSERT_TRUE(painter);
    pzvSelectByCommand(*painter, PZV_SELECT::ALL);
    ASSERT_TRUE(painter->current);
    SendMessage(document, WM_COMMAND, IDM_EDIT_GROUP, 0);
    PumpMessages();
    EXPECT_FALSE(painter->current);
    EXPECT_EQ(painter->selectedBand, painter->object->groups[0].header);
    EXPECT_TRUE(close());
}
