// Properties of an object that runs in an engine's control, as a host shows them.
#include <gtest/gtest.h>

#include "control/control.h"
#include "propmodel/running.h"

TEST(RunningProperties, ReadAndChangeTheObject) {
    static int told = 0;
    WNDCLASS description;
    description.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
        if (message != WM_COMMAND) return DefWindowProc(window, message, wParam, lParam);
        told += HIWORD(wParam) == 0x935;
        return 0;
    };
    description.lpszClassName = "RunningPropertiesParent";
    ASSERT_TRUE(RegisterClass(description));
    const HWND parent = CreateWindowEx(0, "RunningPropertiesParent", "", WS_POPUP | WS_VISIBLE, 0, 0, 900,
                                       700, nullptr, nullptr, nullptr, nullptr);
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE, 0, 0, 900, 700, parent, 7,
                                         nullptr, zveCreateFromEntryName("samples/employee_card.srz"));
    ASSERT_TRUE(control);
    const auto registry = std::make_shared<KXServiceRegistry>();
    const auto undo = kxdevUndoStackCreate();
    registry->RegisterService(undo);

    const auto type = PZV_MTCreateText(registry, control, "notes_t");
    EXPECT_FALSE(type->GetVariable("HTML.Link"));
    const auto text = type->GetVariable("text");
    ASSERT_TRUE(text);
    auto& change = dynamic_cast<IMT_VariableModify&>(*text);
    const auto value = [&] {
        std::string told;
        EXPECT_EQ(text->GetValue(&told), S_OK);
        return told;
    };
    const std::string quoted = "it's \"b\" ~ \xC3\xBC";
    ASSERT_EQ(change.SetValue(quoted), S_OK);
    EXPECT_EQ(value(), quoted);
    EXPECT_EQ(told, 1);
    ASSERT_EQ(change.SetExpression("'a~~' + \"b\""), S_OK);
    std::string expression;
    EXPECT_EQ(text->GetExpression(&expression), S_OK);
    EXPECT_EQ(expression, "'a~~' + \"b\"");
    EXPECT_EQ(value(), quoted);
    EXPECT_EQ(change.SetExpression("if("), E_FAIL);
    undo->Undo();
    undo->Undo();
    EXPECT_EQ(value(), "Notes");
    DestroyWindow(parent);
}
