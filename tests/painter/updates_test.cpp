// How the rows of the open object are saved.
#include "painter/load/updates.h"

#include "control/control.h"
#include "database/database.h"
#include "dialogs/datasource/procedures.h"
#include "dialogs/datasource/update_procedures.h"
#include "dialogs/datasource/update_properties.h"
#include "newobject/newobject.h"
#include "painter/editing/edit.h"
#include "painter/load/client_area.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/samples.h"
#include "win32/testing_dialogs.h"

namespace {

class Updates : public testing::Test {
  protected:
    Updates() {
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
        opened.app.transaction = &transaction;
        EXPECT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    }
    const PZV_TABLEDEF& table() const { return opened.painter->object->table; }
    void run(const std::string& sql) {
        EXPECT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction)) << transaction.errorText;
    }

    KX_TRANSACTION transaction;
    OpenedObject opened;
    MessageBoxAnswers boxes;
};

using enum update_properties::Id;

TEST_F(Updates, GoWhereThePersonSays) {
    const std::string before = Written(*opened.painter);
    const auto edit = [&](const std::function<void(HWND)>& act) {
        During([&] { return pzvEditUpdateProperties(*opened.painter), 0; }, act);
    };
    edit([](HWND dialog) { Press(dialog, IDOK); });
    EXPECT_EQ(Written(*opened.painter), before);
    edit([&](HWND dialog) {
        const auto isAllowed = [&](int id) { return IsWindowEnabled(GetDlgItem(dialog, id)); };
        EXPECT_EQ(SendDlgItemMessage(dialog, kTable, CB_GETCOUNT, 0, 0), 1);
        SendDlgItemMessage(dialog, kKeys, LB_SETSEL, FALSE, -1);
        SendMessage(dialog, WM_COMMAND, kKeys | LBN_SELCHANGE << 16, 0);
        EXPECT_FALSE(isAllowed(IDOK)) << "rows can't be found again";
        Press(dialog, kPrimaryKey);
        EXPECT_TRUE(isAllowed(IDOK));
        EXPECT_EQ(SendDlgItemMessage(dialog, kKeys, LB_GETSELCOUNT, 0, 0), 1);
        SetDlgItemText(dialog, kTable, "department");
        Press(dialog, IDOK);
        ASSERT_EQ(boxes.shown().size(), 1u) << "its columns are another table's";
        SetDlgItemText(dialog, kTable, "nowhere");
        Press(dialog, IDOK);
        ASSERT_EQ(boxes.shown().size(), 2u);
        EXPECT_NE(boxes.shown()[1].text.find("Table 'nowhere' not found."), std::string::npos);
        SetDlgItemText(dialog, kTable, "EMPLOYEE");
        SendDlgItemMessage(dialog, kUpdated, LB_SETSEL, FALSE, -1);
        SendDlgItemMessage(dialog, kUpdated, LB_SETSEL, TRUE, 1);
        Press(dialog, kAnew);
        Press(dialog, kByUpdatable);
        Picture(dialog, "update_properties");
        Press(dialog, IDOK);
    });
    EXPECT_EQ(boxes.shown().size(), 2u);
    EXPECT_EQ(table().updateTable, "EMPLOYEE");
    EXPECT_EQ(table().updateWhere, 1);
    EXPECT_TRUE(table().columns[0].key && !table().columns[0].update && table().columns[1].update);
    const auto canType = [&](const char* name) { return opened.control(name)->number("tabsequence") > 0; };
    EXPECT_TRUE(canType("emp_name"));
    EXPECT_FALSE(canType("salary")) << "nobody would save it";
    edit([](HWND dialog) {
        Press(dialog, kAllow);
        Press(dialog, IDOK);
    });
    EXPECT_EQ(table().updateTable, "");
    EXPECT_FALSE(table().columns[0].key || table().columns[1].update);
    opened.painter->undoStack->Undo();
    EXPECT_EQ(table().updateTable, "EMPLOYEE");
}

TEST_F(Updates, OfARunningObjectAreTheHosts) {
    const Running running("employee_list");
    ASSERT_GT(running.retrieve(), 0);
    const auto edit = [&](const std::function<void(HWND)>& act) {
        return During([&] { return pzvUpdate(running.parent(), &opened.app, running.control, "Staff"); },
                      act);
    };
    const auto tells = [&](const char* path) { return zveDescribe(running.control, path); };
    const std::string before = tells("zevoform.syntax");
    EXPECT_TRUE(edit([](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_EQ(tells("zevoform.syntax"), before);
    EXPECT_TRUE(edit([](HWND dialog) {
        Press(dialog, kAllow);
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(tells("#1.key"), "no");
    EXPECT_EQ(tells("zevoform.table.updatetable"), "employee") << "for when it is updated again";
    EXPECT_EQ(zveModify(running.control, "emp_name.updatewhereclause=no"), "");
    EXPECT_TRUE(edit([&](HWND dialog) {
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, kTable)));
        Press(dialog, kAllow);
        SendDlgItemMessage(dialog, kUpdated, LB_SETSEL, TRUE, 1);
        SendDlgItemMessage(dialog, kKeys, LB_SETSEL, TRUE, 0);
        SetDlgItemText(dialog, kTable, "department");
        Press(dialog, kByUpdatable);
        Press(dialog, IDOK);
        SetDlgItemText(dialog, kTable, "employee");
        Press(dialog, IDOK);
    }));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(boxes.shown()[0].caption, "Staff");
    EXPECT_EQ(tells("emp_name.updatewhereclause"), "yes") << "else nobody sees what others changed meanwhile";
    EXPECT_TRUE(kxvmDbBeginTrans(*running.db));
    EXPECT_EQ(zveSetItemString(running.control, 1, 2, "Somebody Else"), 0);
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_TRUE(kxvmDbRollback(*running.db));
    opened.app.transaction = nullptr;
    EXPECT_FALSE(pzvUpdate(running.parent(), &opened.app, running.control, "Staff"));
}

// Over two tables a new object is laid out to be read.
TEST_F(Updates, LetPeopleTypeIntoColumnsThatBecomeUpdateable) {
    std::string error;
    const std::string source =
        zveSyntaxFromSQL(transaction,
                         "SELECT employee.emp_id, emp_name, hire_date, salary, dept_name FROM employee"
                         " JOIN department ON employee.dept_id = department.dept_id",
                         {}, "style(type=grid)", error);
    const PZV_COMPILED object(zveCompile(source));
    ASSERT_TRUE(object) << error;
    pzvOpenCompiled(*opened.painter, object.get(), PZV_ORIGIN::CREATED);
    const auto field = [&](const char* name) -> const PZV_CONTROL& { return *opened.control(name); };
    pzvEditControls(*opened.painter, PZVSTEP_CHANGE, {opened.control("salary")},
                    [](PZV_SAVEDCONTROL& control) { control.set("tabsequence", "32766"); });
    const std::string before = Written(*opened.painter);
    During([&] { return pzvEditUpdateProperties(*opened.painter), 0; },
           [](HWND dialog) {
               Press(dialog, kAllow);
               SetDlgItemText(dialog, kTable, "employee");
               for (const int place : {1, 2, 3}) SendDlgItemMessage(dialog, kUpdated, LB_SETSEL, TRUE, place);
               Press(dialog, kPrimaryKey);
               Press(dialog, IDOK);
           });
    EXPECT_EQ(table().updateTable, "employee");
    EXPECT_EQ(field("emp_name").number("tabsequence"), 10);
    EXPECT_FALSE(field("emp_name").flag("edit.displayonly"));
    EXPECT_TRUE(field("emp_name").flag("edit.autoselect"));
    EXPECT_EQ(field("hire_date").value("editmask.mask"), "[shortdate]");
    EXPECT_EQ(field("salary").number("tabsequence"), 32766) << "the person wanted it so";
    EXPECT_TRUE(field("dept_name").flag("edit.displayonly")) << "it is another table's";
    During([&] { return pzvEditUpdateProperties(*opened.painter), 0; },
           [](HWND dialog) {
               SendDlgItemMessage(dialog, kUpdated, LB_SETSEL, FALSE, 1);
               Press(dialog, IDOK);
           });
    EXPECT_EQ(field("emp_name").number("tabsequence"), 0) << "what is typed there wouldn't be saved";
    opened.painter->undoStack->Undo();
    opened.painter->undoStack->Undo();
    EXPECT_EQ(Written(*opened.painter), before);
}

TEST_F(Updates, TakeNoColumnsOfAnotherRowOfTheirTable) {
    std::string error;
    const std::string source =
        zveSyntaxFromSQL(transaction,
                         "SELECT boss.emp_id, boss.emp_name, employee.emp_id, employee.emp_name FROM employee"
                         " JOIN employee boss ON boss.emp_id = employee.emp_id - 1",
                         {}, "style(type=grid)", error);
    const PZV_COMPILED object(zveCompile(source));
    ASSERT_TRUE(object) << error;
    pzvOpenCompiled(*opened.painter, object.get(), PZV_ORIGIN::CREATED);
    During([&] { return pzvEditUpdateProperties(*opened.painter), 0; },
           [](HWND dialog) {
               const auto select = [&](int list, bool isSelected, int place) {
                   SendDlgItemMessage(dialog, list, LB_SETSEL, isSelected, place);
               };
               Press(dialog, kAllow);
               SetDlgItemText(dialog, kTable, "employee");
               select(kUpdated, true, 1);
               select(kUpdated, true, 3);
               Press(dialog, kPrimaryKey);
               Press(dialog, IDOK);
               select(kUpdated, false, 1);
               Press(dialog, IDOK);
           });
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_NE(boxes.shown()[0].text.find("Column 'boss.emp_name' is not in table 'employee'."),
              std::string::npos)
        << boxes.shown()[0].text;
    std::string saved;
    for (const PZV_TABLECOLUMN& column : table().columns)
        saved += column.key ? 'k' : column.update ? 'u' : '-';
    EXPECT_EQ(saved, "--ku");
}

// The standard's catalogue, where the embedded database has none.
TEST_F(Updates, CallProceduresWithColumnsOfTheirNames) {
    run("ATTACH DATABASE ':memory:' AS information_schema");
    run("CREATE TABLE information_schema.routines (routine_schema, routine_name, routine_definition,"
        " routine_type, specific_name)");
    run("CREATE TABLE information_schema.parameters (specific_schema, specific_name,"
        " ordinal_position INT, parameter_name, data_type, parameter_mode)");
    run("INSERT INTO information_schema.routines VALUES ('sys', 'other', NULL, 'PROCEDURE', 'o'),"
        " ('dbo', 'save', 'begin', 'PROCEDURE', 's')");
    run("INSERT INTO information_schema.parameters VALUES ('dbo', 's', 1, '@EMP_ID', 'int', 'INOUT'),"
        " ('dbo', 's', 2, '@note', 'varchar', 'IN'), ('dbo', 's', 3, '@why', 'varchar', 'IN')");
    using enum update_procedures::Id;
    const auto edit = [&](const std::function<void(HWND)>& act) {
        During([&] { return pzvEditUpdateProcedures(*opened.painter), 0; }, act);
    };
    edit([](HWND sheet) {
        const HWND page = Holder(sheet, kArguments), rows = GetDlgItem(page, kArguments);
        During([&] { return Press(page, kProcedure), 0; },
               [](HWND dialog) {
                   EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, IDOK)));
                   EXPECT_EQ(SendDlgItemMessage(dialog, procedures::kProcedures, LB_GETCOUNT, 0, 0), 1);
                   SendDlgItemMessage(dialog, procedures::kProcedures, LB_SETCURSEL, 0, 0);
                   SendMessage(dialog, WM_COMMAND, procedures::kProcedures | LBN_SELCHANGE << 16, 0);
                   Picture(dialog, "select_procedure");
                   Press(dialog, IDOK);
               });
        EXPECT_EQ(GetDlgItemText(page, kName), "dbo.save;1");
        EXPECT_EQ(zveSendMessage(rows, ZVEM_ROW_COUNT, 0, 0), 3);
        zveSetItemString(rows, 2, 2, "emp_name");
        SendMessage(page, WM_COMMAND, kArguments | ZVEN_ITEM_CHANGED << 16, reinterpret_cast<LPARAM>(rows));
        Picture(sheet, "update_procedures");
        PressSheet(sheet, PSBTN_OK);
    });
    const ZVE_UPDATEMETHOD& method = table().updateMethod;
    EXPECT_EQ(method.procedure, "dbo.save;1");
    ASSERT_EQ(method.arguments.size(), 3u);
    EXPECT_EQ(method.arguments[0],
              (ZVE_UPDATEMETHOD::Argument{"@EMP_ID", ZVE_ARGUMENTSOURCE::COLUMN, "emp_id", false,
                                          ZVE_ARGUMENTDIRECTION::INOUT}));
    EXPECT_EQ(method.arguments[1].value, "emp_name");
    EXPECT_EQ(method.arguments[2].source, ZVE_ARGUMENTSOURCE::UNUSED);
    EXPECT_EQ(table().insertMethod, ZVE_UPDATEMETHOD{});
    edit([](HWND sheet) {
        Press(Holder(sheet, kReset), kReset);
        PressSheet(sheet, PSBTN_OK);
    });
    EXPECT_EQ(Written(*opened.painter).find("method"), std::string::npos);
}

}  // namespace
