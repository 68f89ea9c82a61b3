// The property view in its place in the program.
#include "engine/format/display_format.h"
#include "host/testing_propertyview.h"
#include "runtime/runtime.h"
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

HWND PropertyViewIn(HWND parent, std::string_view row = "Tag") {
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (!IsRectEmpty(PropertyRowRect(window, row))) return window;
        if (const HWND found = PropertyViewIn(window, row)) return found;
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

TEST_F(ProgramTest, TheEndOfAnAxisIsTypedAsThePersonsCountryWritesIt) {
    PZV_PAINTER* painter = open("sales_graph");
    ASSERT_TRUE(painter);
    const PZV_CONTROL& control = *pzvControlOf(*painter, painter->object->graphOnly);
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    constexpr int kRoomForAllRows = 1600;
    MoveWindow(app->frameWindow, 0, 0, 1000, kRoomForAllRows, true);
    PumpMessages();
    const HWND view = PropertyViewIn(document, "MaximumValue");
    ASSERT_TRUE(view);
    const auto enter = [&](std::string_view name, const std::string& text) {
        const RECT row = PropertyRowRect(view, name);
        MouseClick(view, row.right - 40, (row.top + row.bottom) / 2);
        KeyPress('A', MK_CONTROL);
        TypeText(text);
        KeyPress(VK_RETURN);
        PumpMessages();
    };
    enter("Axis", "Value");
    const RECT scale = PropertyRowRect(view, "AutoScale");
    MouseClick(view, scale.left + (scale.right - scale.left) * 6 / 10, (scale.top + scale.bottom) / 2);
    PumpMessages();
    enter("MaximumValue", "100.000");
    zve::setFormatSettings(before);
    EXPECT_EQ(control.value("values.maximumvalue"), "100000");
}

}  // namespace
