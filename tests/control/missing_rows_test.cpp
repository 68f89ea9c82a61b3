// Where rows are missing, whoever stands for all of them brings them or says why not.
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "control/all_rows.h"
#include "long_work.h"
#include "running.h"
#include "tests/content.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/temporary_folder.h"

namespace {

constexpr long kRows = 5000;

// The rows come as needed; an error ends them in that row.
std::string Numbers(const std::string& with = "", long error = 0) {
    return "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=n "
           "dbname=\"n\") retrieve.asneeded=yes retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL "
           "SELECT n + 1 FROM c WHERE n < " +
           std::to_string(kRows) + ") SELECT CASE WHEN n = " + std::to_string(error) +
           " THEN abs(-9223372036854775807 - 1) ELSE n END AS n FROM c\" " + with +
           ")\r\ncolumn(band=detail id=1 x=\"0\" y=\"0\" width=\"90\" height=\"18\" name=n)\r\n";
}

class MissingRows : public testing::Test {
  protected:
    // How many rows the file has; the reason when it wasn't written.
    std::string save(HWND control) const {
        const std::string path = folder / "rows.csv";
        std::filesystem::remove(path);
        const auto text = reinterpret_cast<LPARAM>(path.c_str());
        const long saved = zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_CSV, text);
        EXPECT_EQ(saved == 0, std::filesystem::exists(path));
        if (saved < 0) return zveLastMessage(control);
        const std::string content = ContentOf(path);
        return std::to_string(std::ranges::count(content, '\n') - 1);  // under the columns' names
    }
    const TemporaryFolder folder;
};

TEST_F(MissingRows, AreMissedWhereverTheOthersGo) {
    struct {
        const char* name;
        long error;
        void (*end)(const Running& running);
        const char* saves;  // how many rows, or part of the reason
    } const cases[] = {
        {"error", 1500, [](const Running&) {}, "overflow"},
        {"limit", 0, [](const Running& running) { zveEndRetrieve(running.control, "The limit."); },
         "The limit."},
        {"no connection", 0, [](const Running& running) { running.send(ZVEM_TRANSACTION_GONE); },
         "connection"},
        {"the person", 0, [](const Running& running) { zveEndRetrieve(running.control); }, "1000"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        const Running running(Numbers("sort=\"n A \"", each.error)), other(Numbers()), third(Numbers());
        int seen = 0;
        Running::heard = [&](int code) {
            if (code == ZVEN_RETRIEVE_ROW && ++seen == 1000) each.end(running);
        };
        running.retrieve();
        Running::heard = nullptr;
        ASSERT_TRUE(zveShareData(running.control, other.control));
        std::string block;
        ASSERT_TRUE(zveReportDataStore(running.control, &block));
        ASSERT_TRUE(zveReportDataLoad(third.control, block));
        for (const HWND control : {running.control, other.control, third.control}) {
            EXPECT_NE(save(control).find(each.saves), std::string::npos) << save(control);
            EXPECT_NE(zveStatusText(control), "");
        }
    }
}

TEST_F(MissingRows, ComeOnceTheyAreNeeded) {
    const char* const all = "5000";
    const Running running(Numbers()), other(Numbers());
    ASSERT_LT(running.retrieve(), kRows);
    // Who stops it meanwhile keeps those that wait.
    int seen = 0;
    Running::heard = [&](int code) {
        if (code == ZVEN_RETRIEVE_ROW && ++seen == 1000) zveEndRetrieve(running.control);
    };
    EXPECT_NE(save(running.control), all);
    EXPECT_FALSE(std::filesystem::exists(folder / "rows.csv"));
    EXPECT_EQ(save(running.control), all);

    running.retrieve();
    EXPECT_EQ(zveRowsMove(running.control, 1, kRows, other.control, 0, ZVE_COPY_ROWS), 0);
    EXPECT_EQ(other.send(ZVEM_ROW_COUNT), kRows);
    running.retrieve();
    EXPECT_EQ(running.send(ZVEM_DELETE_ALL), 0);
    EXPECT_EQ(running.send(ZVEM_DELETED_COUNT), kRows);
    running.retrieve();
    EXPECT_EQ(std::ranges::count(zveDescribe(running.control, "zevoform.data"), '\n'), kRows);
}

// Rows that wait in a file keep others from writing to it until they are taken aside.
TEST_F(MissingRows, LockNobodyOutAfterACancel) {
    std::string object = Numbers();
    object.insert(object.find(" END AS n") + 4, " + (SELECT 0 * count(*) FROM employee)");
    const Running running(object);
    ASSERT_LT(running.retrieve(), kRows);
    int seen = 0;
    Running::heard = [&](int code) {
        if (code != ZVEN_RETRIEVE_ROW || ++seen > 1000) return;
        if (seen == 100) std::this_thread::sleep_for(std::chrono::milliseconds(30));
        if (seen < 1000) PumpMessages();
        if (seen == 1000) zveEndRetrieve(running.control);
    };
    EXPECT_NE(save(running.control), "5000");
    Running::heard = nullptr;

    KX_TRANSACTION other;
    ASSERT_TRUE(kxvmDbConnect(other, {.database = SampleDatabase()}));
    for (int pause = 0; pause < 20; ++pause) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        PumpMessages();
    }
    EXPECT_TRUE(kxvmDbPrepare(other, "UPDATE employee SET emp_id = emp_id") && kxvmDbExecute(other))
        << other.errorText;
}

// Only who sees rows come says when he has enough of them.
TEST_F(MissingRows, AreMissedWhenNobodyStoppedThemOnTheWay) {
    const Running running(Numbers());
    ASSERT_LT(running.retrieve(), kRows);
    zveEndRetrieve(running.control);
    EXPECT_NE(save(running.control).find("stopped before all rows came"), std::string::npos);
}

TEST_F(MissingRows, StillWaitAfterACancelledRetrieval) {
    const Running running(Numbers("arguments=((\"unused\", number))"));
    const long first = running.retrieve({1.0});
    ASSERT_LT(first, kRows);
    const long answer =
        During([&] { return running.send(ZVEM_RETRIEVE); }, [](HWND dialog) { Press(dialog, IDCANCEL); });
    EXPECT_LT(answer, 0);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), first);
    EXPECT_EQ(save(running.control), "5000");
}

TEST_F(MissingRows, AreNoneWhenAStopCameWithTheLastRow) {
    const Running running(Numbers("sort=\"n A \""));
    int seen = 0;
    Running::heard = [&](int code) {
        if (code == ZVEN_RETRIEVE_ROW && ++seen == kRows) zveEndRetrieve(running.control, "The limit.");
    };
    EXPECT_EQ(running.retrieve(), kRows);
    EXPECT_EQ(save(running.control), "5000");
}

TEST_F(MissingRows, AlsoOfReportsWithin) {
    Running running("department_staff");
    const auto filter = [&](const char* text) {
        EXPECT_EQ(running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(text)), 0);
    };
    filter("dept_name = 'Research'");
    ASSERT_EQ(running.retrieve(), 1);
    const long before = running.send(ZVEM_NESTED_COUNT);
    running.send(ZVEM_TRANSACTION_GONE);
    filter("");
    running.send(ZVEM_FILTER);
    EXPECT_GT(running.send(ZVEM_ROW_COUNT), 1);
    EXPECT_NE(save(running.control).find("connection"), std::string::npos) << save(running.control);
    zveSetTransObject(running.control, running.db.get());
    EXPECT_EQ(save(running.control), std::to_string(running.send(ZVEM_ROW_COUNT)));
    EXPECT_GT(running.send(ZVEM_NESTED_COUNT), before);
}

// ---- What a person cancels

// "3 1 2": the first rows that show.
std::string FirstRows(const Running& running) {
    std::string text = std::to_string(running.send(ZVEM_ROW_COUNT)) + ':';
    for (long row = 1; row <= 5; ++row) text += ' ' + running.text(row, 1);
    return text;
}

TEST_F(MissingRows, CancelLeavesOrderAndConditionAsTheyWere) {
    const auto ask = [](const Running& running, UINT message, const char* text) {
        EXPECT_EQ(running.send(message, reinterpret_cast<LPARAM>(text)), 0);
    };
    for (const auto& [message, apply, text] :
         {std::tuple(ZVEM_SET_SORT, ZVEM_SORT, "n A"), {ZVEM_SET_FILTER, ZVEM_FILTER, "n < 9"}}) {
        const Running running(Numbers("sort=\"n D \" filter=\"n < 4000\""));
        ASSERT_EQ(running.retrieve(), kRows - 1001);
        const std::string before = FirstRows(running);
        ask(running, message, text);
        {
            const AtFirstLook look(pressCancel);
            const Impatient impatient;
            EXPECT_EQ(running.send(apply), ZVE_CANCELLED);
            EXPECT_TRUE(look.happened());
        }
        EXPECT_EQ(FirstRows(running), before);
        running.retrieve();
        EXPECT_EQ(FirstRows(running), before) << "and it doesn't come back";
    }
}

TEST_F(MissingRows, CancelTellsNothingOfWhatWasntFound) {
    const Running running(Numbers());
    running.retrieve();
    const AtFirstLook look(pressCancel);
    const Impatient impatient;
    EXPECT_EQ(zveFind(running.control, "n = 4000", 1, kRows), ZVE_CANCELLED);
}

TEST_F(MissingRows, TellsWhenTheSortingOfARetrievalWasCancelled) {
    const Running running(Numbers("sort=\"n D \""));
    const AtFirstLook look([&] {
        if (running.send(ZVEM_ROW_COUNT) < kRows) return false;
        zveEndRetrieve(running.control);
        return true;
    });
    const Impatient impatient;
    EXPECT_EQ(running.retrieve(), kRows);
    EXPECT_NE(zveStatusText(running.control).find("not sorted"), std::string::npos);
}

// What the layout refers to would move.
TEST(TextsAlone, GetNoTableWhenTheyAreSorted) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntext(band=detail name=t text=\"A\")\r\n");
    const std::string before = zveDescribe(running.control, "zevoform.syntax");
    running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("1 = 1"));
    for (const UINT message : {ZVEM_SORT, ZVEM_FILTER}) running.send(message);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.syntax"), before);
}

}  // namespace
