// Properties of an object that runs in an engine's control, as a host shows them.
#include <gtest/gtest.h>

#include "control/control.h"
#include "dialogs/columns/expression_parts.h"
#include "propmodel/running.h"
#include "tests/painter/driven_dialogs.h"

namespace {

class RunningProperties : public testing::Test {
  protected:
    RunningProperties() {
        told = 0;
        WNDCLASS description;
        description.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
            if (message != WM_COMMAND) return DefWindowProc(window, message, wParam, lParam);
            told += HIWORD(wParam) == 0x935;
            return 0;
        };
        description.lpszClassName = "RunningPropertiesParent";
        RegisterClass(description);
        parent = CreateWindowEx(0, "RunningPropertiesParent", "", WS_POPUP | WS_VISIBLE, 0, 0, 900, 700,
                                nullptr, nullptr, nullptr, nullptr);
        control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE, 0, 0, 900, 700, parent, 7, nullptr,
                                  zveCreateFromEntryName("samples/employee_card.srz"));
        registry->RegisterService(undo);
    }
    ~RunningProperties() override { DestroyWindow(parent); }

    static inline int told = 0;
    HWND parent = nullptr, control = nullptr;
    const std::shared_ptr<KXServiceRegistry> registry = std::make_shared<KXServiceRegistry>();
    const std::shared_ptr<IKX_UndoStack> undo = kxdevUndoStackCreate();
};

TEST_F(RunningProperties, TakeNumbersAndFlags) {
    ASSERT_TRUE(control);
    const auto type = PZV_MTCreateText(registry, control, "notes_t");
    const auto width = type->GetVariable("width"), visible = type->GetVariable("visible");
    EXPECT_EQ(width->GetType(), type);
    EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*width).SetValueFromLong(321), S_OK);
    long told = 0;
    EXPECT_EQ(width->GetValueAsLong(&told), S_OK);
    EXPECT_EQ(told, 321);
    for (const bool isShown : {false, true}) {
        EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*visible).SetValueFromBool(isShown), S_OK);
        EXPECT_EQ(zveDescribe(control, "notes_t.visible"), isShown ? "1" : "0");
    }
}

TEST_F(RunningProperties, ReadAndChangeTheObject) {
    ASSERT_TRUE(control);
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
    EXPECT_EQ(zveDescribe(control, "notes_t.background.mode"), "2");
    undo->Undo();
    EXPECT_EQ(zveDescribe(control, "notes_t.background.mode"), "1");

    // An expression chooses it for each row.
    const auto ground = type->GetVariable("background.color");
    EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*ground).SetExpression("if(salary > 1, 255, 65280)"), S_OK);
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
                           SetDlgItemText(dialog, expression::kText, "if(salary > 1,1,0)");
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(visible->GetExpression(&expression), S_OK);
    EXPECT_EQ(expression, "if(salary > 1,1,0)");
}

// The view shows no rows for these; a host asks for them by their names.
TEST_F(RunningProperties, HaveWhatOnlyHostsAskFor) {
    ASSERT_TRUE(control);
    const auto mask = PZV_MTCreateEditMask(registry, control, "hire_date");
    const auto edit = PZV_MTCreateEdit(registry, control, "emp_name");
    const struct {
        IMT_TypeQuery& type;
        const char *property, *path, *before, *after, *described;
    } rows[] = {{*mask, "Editmask.SpinRange", "hire_date.editmask.spinrange", "1980-01-01~~2099-12-31",
                 "2000-01-01~~2001-01-01", "2000-01-01~~2001-01-01"},
                {*edit, "Edit.IMEMode", "emp_name.edit.imemode", "0", "2", "2"},
                {*edit, "TabSequence", "emp_name.tabsequence", "20", "70", "70"},
                {*edit, "Id", "emp_name.id", "2", "2", "2"}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.property);
        const auto variable = row.type.GetVariable(row.property);
        ASSERT_TRUE(variable);
        EXPECT_EQ(dynamic_cast<IKX_PropertySet&>(*variable).QueryProperty("kx_format"), "none");
        std::string value;
        EXPECT_EQ(variable->GetValue(&value), S_OK);
        EXPECT_EQ(value, row.before);
        for (const std::string& given : {value, std::string(row.after)}) {
            EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*variable).SetValue(given), S_OK);
            EXPECT_EQ(variable->GetValue(&value), S_OK);
            EXPECT_EQ(value, given);
        }
        EXPECT_EQ(zveDescribe(control, row.path), row.described);
        undo->Undo();
        EXPECT_EQ(variable->GetValue(&value), S_OK);
        EXPECT_EQ(value, row.before);
    }
    // Its arguments are those of its SELECT.
    EXPECT_FALSE(PZV_MTCreateZV(registry, control)->GetVariable("Nest_Arguments"));
    EXPECT_TRUE(PZV_MTCreateZV(registry, control)->GetVariable("Print.DocumentName"));
}

}  // namespace
