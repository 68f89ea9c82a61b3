// Wizards whose rows come from a stored procedure. Not every server tells its columns: then the person does.
#include <stdlib.h>

#include <algorithm>
#include <stdexcept>

#include "dialogs/datasource/procedures.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/wizards.h"
#include "tests/servers/servers.h"
#include "tests/temporary_folder.h"

namespace {

// Runs the stored procedure wizard against a real database, once for each server that servers()
// lists. Before a test, the fixture connects, hands its transaction to the app and creates two
// procedures: kx_staff takes nothing, kx_paid takes an int called lowest. The tests then walk the
// wizard's calls in order: init, pick a procedure by its number, read the call text, finish.
// Whether the columns come from the server or are typed in depends on what the server answers.
class ProcedureWizard : public WizardTest, public testing::WithParamInterface<Server> {
  protected:
    static void SetUpTestSuite() {
        // The user's own settings stay out of it.
        static const TemporaryFolder settings;
        // The folder is static, so its path outlives the suite's single set-up and stays valid for
        // the tests that follow. The 1 replaces a value that is already set.
        setenv("ZEVOFORM_CONFIG", settings.path.c_str(), 1);
    }
    void SetUp() override {
        // A failed ASSERT leaves SetUp at once, so nothing is created without a connection and the
        // test body doesn't run.
        ASSERT_NE(GetParam().login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
        ASSERT_TRUE(kxvmDbConnect(transaction, GetParam().login, GetParam().password))
            << transaction.errorText;
        app->transaction = &transaction;
        // The first SELECT names the columns for both rows. kx_paid returns the same two rows
        // whatever lowest is.
        const std::string rows =
            "SELECT 1 AS dept, 'Ann' AS name, 10.5 AS pay UNION ALL SELECT 2, 'Bob', 20.5";
        make("kx_staff", "", rows);
        make("kx_paid", "lowest int", rows);
    }
    ~ProcedureWizard() override {
        // The sheets must hear of the disconnect while the transaction still exists: members are
        // destroyed only after this body, and the app's pointer is cleared before that.
        kxsysSendToSheets(app, KXFM_DISCONNECTING, 0, reinterpret_cast<LPARAM>(&transaction));
        app->transaction = nullptr;
    }

    void run(const std::string& sql) {
        // A statement that fails to prepare isn't executed. The failure is noted, but the test
        // goes on.
        EXPECT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction))
            << sql << transaction.errorText;
    }
    void make(const std::string& name, const std::string& takes, const std::string& select) {
        const bool isPostgres = GetParam().isPostgres();
        // Procedures outlive a test on the server, so one left from an earlier run goes first, or
        // the CREATE would fail.
        run((isPostgres ? "DROP ROUTINE IF EXISTS " : "DROP PROCEDURE IF EXISTS ") + name);
        // PostgreSQL gives rows back from a function with declared columns, and the $$ quotes let
        // 'Ann' keep its own. The others take the bare SELECT as the body.
        run(isPostgres ? "CREATE FUNCTION " + name + '(' + takes +
                             ") RETURNS TABLE (dept int, name varchar, pay numeric) LANGUAGE sql AS $$ " +
                             select + " $$"
                       : "CREATE PROCEDURE " + name + '(' + takes + ") " + select);
    }
    // By its line, from 1.
    static int numberOf(const std::string& name) {
        // Counts the line ends before the name. In "kx_paid\r\nkx_staff\r\n", kx_staff starts at 9
        // with one '\n' before it, so its number is 2. With the line end in the search, a longer
        // name that begins alike doesn't match.
        const std::string list = TextFromWizard("kxpzv_zv_proclist", false, 0);
        const std::size_t place = list.find(name + "\r\n");
        if (place == list.npos) throw std::out_of_range(name + " isn't among " + list);
        return static_cast<int>(std::count(list.begin(), list.begin() + static_cast<long>(place), '\n')) + 1;
    }

    KX_TRANSACTION transaction;
    const MessageBoxAnswers boxes;
};

TEST_P(ProcedureWizard, EndsInAnObjectThatShowsItsRows) {
    for (const PZV_NEWSTYLE style : kAllStyles) {
        if (style == PZV_NEWSTYLE::NESTED) continue;  // it has no rows of its own
        SCOPED_TRACE(static_cast<int>(style));
        CallWizard("kxpzv_storedproc_init");
        const int number = numberOf("kx_staff");
        EXPECT_NE(TextFromWizard("kxpzv_zv_getspsource", number).find("Ann"), std::string::npos);
        const std::string call = TextFromWizard("kxpzv_get_execsyn", number, "");
        // Without arguments the call ends in a space right after ";1".
        EXPECT_TRUE(call.starts_with("1 execute ") && call.ends_with("kx_staff;1 ")) << call;
        const bool tellsColumns = CallWizard("kxpzv_zv_getspcolnames", call) != KX_CALLVALUE(KX_NULLTEXT());
        EXPECT_EQ(tellsColumns, GetParam().isPostgres());
        // The typed columns follow the SELECT's order. The doubled backslash sends a backslash and
        // a t, not a tab character.
        PZV_PAINTER* painter = finish(
            style, tellsColumns ? WizardSource{call}
                                : WizardSource{"dept,long,\\tname,string,30,\\tpay,decimal,2", 1, call});
        ASSERT_TRUE(painter);
        const HWND preview = PreviewOf(*painter);
        ASSERT_TRUE(preview);
        EXPECT_GT(rowsIn(preview), 0);
    }
    // The text is read only when the check fails, so an empty list is never indexed.
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

TEST_P(ProcedureWizard, KnowsWhatAProcedureTakes) {
    EXPECT_EQ(CallWizard("kxpzv_zv_canidentifysystemprocs"), KX_CALLVALUE(true));
    CallWizard("kxpzv_storedproc_init");
    const std::string call = TextFromWizard("kxpzv_get_execsyn", numberOf("kx_paid"), "");
    EXPECT_TRUE(call.ends_with("kx_paid;1 lowest = :lowest")) << call;
    // Set before finish, since here the painter's arguments are checked and not its rows.
    kxsysProfileSetString(app, PZV_PREFERENCES, "PreviewOnNew", "no");
    const PZV_PAINTER* painter = finish(PZV_NEWSTYLE::GRID, {"dept,long,", 1, call});
    ASSERT_TRUE(painter);
    // The argument is named without the colon it has in the call.
    EXPECT_EQ(painter->object->table.arguments, (PZV_ARGLIST{{{"lowest", 1}}}));
    EXPECT_EQ(TextFromWizard("kxpzv_get_execsyn", 1, ""), "") << "the next wizard begins anew";
}

TEST_P(ProcedureWizard, LetsAHostPickAProcedure) {
    // pzvPickProc doesn't return until its dialog closes, so act works the dialog meanwhile, and
    // pick hands back the result.
    const auto pick = [&](const std::function<void(HWND)>& act) {
        return During([&] { return pzvPickProc(app->frameWindow, app, "Payroll"); }, act);
    };
    EXPECT_FALSE(pick([](HWND dialog) { Press(dialog, IDCANCEL); }));
    const auto picked = pick([](HWND dialog) {
        const HWND list = GetDlgItem(dialog, procedures::kProcedures);
        // From -1 the search starts at the top of the list.
        const LRESULT row =
            SendMessage(list, LB_FINDSTRING, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>("kx_paid"));
        SendMessage(list, LB_SETCURSEL, static_cast<WPARAM>(row), 0);
        // LB_SETCURSEL doesn't notify the parent, so the change a person's click would cause is
        // sent by hand.
        SendMessage(dialog, WM_COMMAND, MAKELONG(procedures::kProcedures, LBN_SELCHANGE),
                    reinterpret_cast<LPARAM>(list));
        Press(dialog, IDOK);
    });
    ASSERT_TRUE(picked);
    EXPECT_TRUE(picked->call.ends_with("kx_paid;1 lowest = :lowest")) << picked->call;
    EXPECT_EQ(picked->callArguments, (PZV_ARGLIST{{{"lowest", 1}}}));
}

// The server's kind becomes part of the test's name, so kinds must differ and hold only letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(Named, ProcedureWizard, testing::ValuesIn(servers()),
                         [](const auto& server) { return server.param.login.kind; });

}  // namespace
