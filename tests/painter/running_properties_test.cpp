// Properties of an object that runs in an engine's control, as a host shows them.
#include <gtest/gtest.h>

#include "control/control.h"
#include "propmodel/running.h"
#include "tests/painter/driven_dialogs.h"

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
    EXPECT_EQ(change.SetValue(""), S_OK);
    EXPECT_EQ(value(), "");
    EXPECT_EQ(change.SetValue("Again"), S_OK);
    EXPECT_EQ(value(), "Again");

    dynamic_cast<IMT_VariableModify&>(*PZV_MTCreateText(registry, control, "notes_t")->GetVariable("text"))
        .SetValue("By a type that is gone");
    EXPECT_EQ(undo->Undo(), S_OK);
    EXPECT_EQ(value(), "Again");

    EXPECT_EQ(dynamic_cast<IKX_PropertySet&>(*type).QueryProperty("kx_help"), "Zevoform_text");
    // What it is painted on shows only where the text isn't transparent.
    ASSERT_EQ(zveDescribe(control, "notes_t.background.mode"), "1");
    dynamic_cast<IMT_VariableModify&>(*type->GetVariable("background.color")).SetValue("255");
    EXPECT_EQ(zveDescribe(control, "notes_t.background.mode"), "0");
    undo->Undo();
    EXPECT_EQ(zveDescribe(control, "notes_t.background.mode"), "1");

    EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*type->GetVariable("Name")).SetValue("remarks_t"), S_OK);
    EXPECT_EQ(type->GetName(), "remarks_t");
    EXPECT_EQ(value(), "Again") << "it is still the same text";
    EXPECT_EQ(undo->Undo(), S_OK);
    EXPECT_EQ(zveDescribe(control, "notes_t.text"), "Again");

    const auto visible = type->GetVariable("visible");
    EXPECT_TRUE(During([&] { return dynamic_cast<IKX_VariableExprHandler&>(*visible).EditExpression(true); },
                       [](HWND dialog) {
                           constexpr int kText = 110;
                           SetDlgItemText(dialog, kText, "if(salary > 1,1,0)");
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(visible->GetExpression(&expression), S_OK);
    EXPECT_EQ(expression, "if(salary > 1,1,0)");
    DestroyWindow(parent);
}
