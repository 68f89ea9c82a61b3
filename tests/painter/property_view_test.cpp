// The property view in its place in the program.
#include "host/testing_propertyview.h"
#include "tests/host/made_up_object.h"
#include "tests/painter/program.h"

namespace {

// ZEVOFORM_PICTURES names the folder in which to keep the picture.
TEST_F(ProgramTest, ShowsAnObjectWithEveryKindOfProperty) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);

    EventLog log;
    const KX_TYPELIST types{MakeObjectWithAllKinds("salary_t", log)};
    const auto publisher = painter->registry->QueryService<IKX_Publisher>();
    publisher->Publish(nullptr, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
    PumpMessages();
    EXPECT_GT(types.front().use_count(), 1) << "no view keeps the object";
    if (const char* folder = std::getenv("ZEVOFORM_PICTURES")) {
        EXPECT_TRUE(SaveWindowPicture(app->frameWindow, std::string(folder) + "/program-properties.png"));
    }
    EXPECT_TRUE(close());
    EXPECT_EQ(types.front().use_count(), 1) << "the view has gone and keeps the object";
}

HWND PropertyViewIn(HWND parent) {
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (!IsRectEmpty(PropertyRowRect(window, "Tag"))) return window;
        if (const HWND found = PropertyViewIn(window)) return found;
    }
    return nullptr;
}

TEST_F(ProgramTest, UndoesTheLastStepFromAFieldInWhichNothingIsTyped) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "title_t");
    const HWND view = PropertyViewIn(document);
    ASSERT_TRUE(view);
    const RECT tag = PropertyRowRect(view, "Tag");
    MouseClick(view, tag.right - 60, (tag.top + tag.bottom) / 2);
    TypeText("mine");
    KeyPress(VK_RETURN);
    ASSERT_EQ(Control(*painter, "title_t").value("tag"), "mine");
    KeyPress('Z', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(Control(*painter, "title_t").value("tag"), "");
    TypeText("other");
    KeyPress('Z', MK_CONTROL);
    PumpMessages();
    EXPECT_FALSE(painter->undoStack->CanUndo()) << "what is being typed is taken back in its field";
    EXPECT_TRUE(painter->undoStack->CanRedo());
}

}  // namespace
