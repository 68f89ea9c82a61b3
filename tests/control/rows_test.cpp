#include <random>

#include "control/layout/height_index.h"
#include "running.h"
#include "tests/content.h"
#include "tests/temporary_folder.h"

namespace {

TEST(HeightIndex, FindSlotsAsAPlainListDoes) {
    std::mt19937 random(7);
    control::HeightIndex heights;
    std::vector<int> plain;
    for (int step = 0; step < 40'000; ++step) {
        const long at = plain.empty() ? 0 : static_cast<long>(random() % plain.size());
        const int height = static_cast<int>(random() % 50);
        const unsigned what = random() % 8;
        if (what < 3) {
            heights.append(height);
            plain.push_back(height);
        } else if (what < 5) {
            heights.insert(at, height);
            plain.insert(plain.begin() + at, height);
        } else if (!plain.empty() && what == 5) {
            heights.erase(at);
            plain.erase(plain.begin() + at);
        } else if (!plain.empty()) {
            heights.set(at, height);
            plain[static_cast<std::size_t>(at)] = height;
        }
        if (step % 500 || plain.empty()) continue;
        ASSERT_EQ(heights.count(), static_cast<long>(plain.size()));
        std::int64_t top = 0;
        for (std::size_t slot = 0; slot < plain.size(); top += plain[slot++]) {
            ASSERT_EQ(heights.top(static_cast<long>(slot)), top);
            ASSERT_TRUE(!plain[slot] || heights.at(top).slot == static_cast<long>(slot));
        }
        ASSERT_EQ(heights.total(), top);
    }
}

TEST(Rows, ChangesKeepStatesAndOriginals) {
    const Running running("employee_list");
    const long count = running.retrieve();
    const std::string name = running.text(2, 2);
    EXPECT_EQ(zveSetItemString(running.control, 2, 2, "Somebody"), 0);
    EXPECT_EQ(running.send(ZVEM_INSERT_ROW, 1), 1);
    EXPECT_EQ(running.text(3, 2), "Somebody");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
    EXPECT_EQ(running.send(ZVEM_DELETE_ROW, 1), 1);
    EXPECT_EQ(running.send(ZVEM_DELETED_COUNT), 0);  // it was never in the database
    EXPECT_EQ(running.send(ZVEM_DELETE_ROW, 1), 1);
    EXPECT_EQ(running.send(ZVEM_DELETED_COUNT), 1);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), count - 1);
}

TEST(Rows, AreFoundFilteredAndSortedByExpressions) {
    const Running running("employee_list");
    const long count = running.retrieve();
    const std::string last = running.text(count, 2);
    const std::string condition = "emp_name = \"" + last + "\"";
    EXPECT_EQ(zveFind(running.control, condition, 1, 9999), count);
    EXPECT_EQ(zveFind(running.control, condition, count - 1, 1), 0);
    EXPECT_EQ(zveFind(running.control, condition, 0, 9999), count);
    EXPECT_EQ(zveFind(running.control, condition, count + 1, count), 0);
    EXPECT_LT(zveFind(running.control, "emp_name = ", 1, 1), 0);

    EXPECT_LT(running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("emp_name = ")), 0);
    EXPECT_LT(running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("nobody A")), 0);
    EXPECT_EQ(running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(condition.c_str())), 0);
    EXPECT_EQ(running.send(ZVEM_FILTER), 0);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 1);
    EXPECT_EQ(running.send(ZVEM_FILTERED_COUNT), count - 1);
    EXPECT_EQ(running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("")), 0);
    EXPECT_EQ(running.send(ZVEM_FILTER), 0);
    EXPECT_EQ(running.text(count, 2), last) << "rows come back to their places";
    EXPECT_EQ(running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("salary D emp_name A")), 0);
    EXPECT_EQ(running.send(ZVEM_SORT), 0);
    for (long row = 2; row <= count; ++row)
        EXPECT_GE(std::stod(running.text(row - 1, 6)), std::stod(running.text(row, 6)));
    for (int time = 1; time <= 2; ++time)
        EXPECT_EQ(running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("")), 0);
    EXPECT_EQ(running.send(ZVEM_SORT), 0);
    EXPECT_EQ(running.text(1, 1), "1") << "without an order they stand as they came";
}

// MariaDB has them in its columns of times.
TEST(Rows, CountLengthsOfTimeAsTheOthers) {
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=time name=worked))\r\n"
        "data(\"30:15:00\",\"123:59:59.000000\",\"-02:30:00\",\"08:00:00\",)\r\n");
    const auto evaluated = [&](const std::string& expression) {
        return zveDescribe(running.control, "evaluate('" + expression + "',1)");
    };
    const auto shown = [&] {
        std::string all;
        for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row) all += running.text(row, 1) + ' ';
        return all;
    };
    EXPECT_EQ(evaluated("sum(hour(worked) * 60 + minute(worked) for all)"), "9584");
    EXPECT_EQ(evaluated("string(max(worked for all)) + string(min(worked for all))"), "123:59:59-02:30:00");
    EXPECT_EQ(running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("worked A")), 0);
    EXPECT_EQ(running.send(ZVEM_SORT), 0);
    EXPECT_EQ(shown(), "-02:30:00 08:00:00 30:15:00 123:59:59 ");
    EXPECT_EQ(running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("worked > time(\"10:00:00\")")), 0);
    EXPECT_EQ(running.send(ZVEM_FILTER), 0);
    EXPECT_EQ(shown(), "30:15:00 123:59:59 ");
}

TEST(Rows, GroupsAreSortedByWhatTheySayThemselves) {
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=team) column=(type=long name=pay) sort=\"team A\")\r\n"
        "group(level=1 by=(\"team\") sort=\"sum(pay for group 1) D\")\r\n"
        "group(level=2 by=(\"pay\") sort=\"pay D\")\r\n"
        "data(\"a\",1,\"b\",5,\"a\",3,\"c\",4,\"d\",2,)\r\n");
    EXPECT_EQ(running.send(ZVEM_SORT), 0);
    std::string order;
    for (long row = 1; row <= 5; ++row) order += running.text(row, 1) + running.text(row, 2) + ' ';
    EXPECT_EQ(order, "b5 a3 a1 c4 d2 ");
}

TEST(Rows, SubtotalsCountOnceForEachOfTheirGroups) {
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=team) column=(type=long name=pay))\r\n"
        "group(level=1 by=(\"team\"))\r\n"
        "compute(band=detail name=subtotal expression=\"sum(pay for group 1)\")\r\n"
        "data(\"a\",1,\"a\",3,\"b\",5,)\r\n");
    EXPECT_EQ(zveDescribe(running.control, "evaluate('sum(subtotal)',1)"), "9");
    EXPECT_EQ(zveDescribe(running.control, "evaluate('sum(subtotal + 0)',1)"), "13");
}

TEST(Rows, DeletedOnesComeBackTogether) {
    const Running running("employee_list");
    const long count = running.retrieve();
    const std::string before = zveDescribe(running.control, "zevoform.data");
    running.send(ZVEM_DELETE_ALL);
    EXPECT_EQ(zveRestoreRows(running.control, 1, count + 1), 0);
    EXPECT_EQ(zveRestoreRows(running.control, 1, count), 1);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.data"), before);
}

TEST(Rows, SharedOnesShowInBothControlsUntilSwitchedOff) {
    const Running first("employee_list"), second("employee_list");
    const long count = first.retrieve();
    ASSERT_TRUE(zveShareData(first.control, second.control));
    zveSetItemString(first.control, 1, 2, "Shared");
    EXPECT_EQ(second.text(1, 2), "Shared");
    zveShareDataOff(second.control);
    zveSetItemString(first.control, 1, 2, "Own");
    EXPECT_EQ(second.text(1, 2), "Shared");
    EXPECT_EQ(second.send(ZVEM_ROW_COUNT), count);
}

TEST(Rows, SharedOnesShowTheirOwnReports) {
    const std::string object =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=60 height.autosize=yes)\r\n"
        "table(column=(type=long name=dept_id) arguments=((\"least\", number)) "
        "retrieve=\"SELECT dept_id FROM department WHERE dept_id > :least\")\r\n"
        "report(band=detail dataobject=staff_list nest_arguments=((\"dept_id\")) x=\"0\" y=\"0\" "
        "width=\"600\" height=\"30\" height.autosize=yes name=staff)\r\n";
    const TemporaryFolder folder;
    const auto shown = [&](const Running& running) {
        const std::string file = folder / "rows.html";
        EXPECT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(file.c_str())), 0);
        return ContentOf(file);
    };
    const Running first(object), second(object);
    first.retrieve({200.0});
    second.retrieve({0.0});
    ASSERT_TRUE(zveShareData(first.control, second.control));
    EXPECT_EQ(shown(second), shown(first));
    first.retrieve({300.0});
    EXPECT_EQ(shown(second), shown(first));
    zveShareDataOff(second.control);
    EXPECT_EQ(shown(second), shown(first));
}

TEST(Rows, AreSharedOnlyWithObjectsThatHaveTheirColumns) {
    const Running few(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n");
    const Running many("employee_list");
    EXPECT_FALSE(zveShareData(few.control, many.control));
    many.retrieve();
    ASSERT_TRUE(zveShareData(many.control, few.control));
    EXPECT_EQ(few.send(ZVEM_INSERT_ROW, 1), 1);
}

TEST(Rows, LeaveACurrentOneWhateverComesAndGoesElsewhere) {
    const Running first("employee_list"), second("employee_list");
    ASSERT_TRUE(zveShareData(first.control, second.control));
    const long count = first.retrieve();
    EXPECT_GT(second.send(ZVEM_CURRENT_ROW), 0);
    EXPECT_EQ(second.send(ZVEM_GO_TO_ROW, count), count);
    zveSetEditText(second.control, "typed");
    EXPECT_EQ(first.send(ZVEM_DELETE_ROW, count), 1);
    EXPECT_EQ(second.send(ZVEM_CURRENT_ROW), count - 1);
    EXPECT_EQ(second.send(ZVEM_ACCEPT_EDIT), 0);

    const Running other("employee_list");
    EXPECT_EQ(zveRowsMove(first.control, 1, 2, other.control, 1, ZVE_MOVE_ROWS), 0);
    EXPECT_EQ(first.send(ZVEM_CURRENT_ROW), 1);
    EXPECT_EQ(other.send(ZVEM_CURRENT_ROW), 1);
}

TEST(Rows, AreNoLongerSelectedOnceOthersCame) {
    const Running running("employee_list");
    running.retrieve();
    zveSendMessage(running.control, ZVEM_SELECT_ROW, 1, 3);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.selected"), "1");
    const auto begins = [&](const char* path, long row) {
        return zveDescribe(running.control, path).starts_with(running.text(row, 1) + '\t');
    };
    EXPECT_TRUE(begins("zevoform.selected.data", 3));
    EXPECT_TRUE(begins("zevoform.data", 1));
    running.retrieve();
    EXPECT_EQ(zveDescribe(running.control, "zevoform.selected"), "");
}

TEST(Rows, ThatAreSelectedGoOneAfterTheOther) {
    const Running running("employee_list");
    running.retrieve();
    for (const long row : {2, 5, 6}) zveSendMessage(running.control, ZVEM_SELECT_ROW, 1, row);
    const std::string stays = running.text(4, 1), next = running.text(7, 1);
    running.send(ZVEM_GO_TO_ROW, 6);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(running.send(ZVEM_DELETE_ROW), 1);
    EXPECT_EQ(running.text(3, 1), stays);
    EXPECT_EQ(running.text(4, 1), next);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.selected.data"), "");
}

TEST(Rows, TakeAndGiveCellsInEveryForm) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(20) name=a)column=(type=number name=b)column=(type=datetime name=c)"
        "column=(type=date name=d)column=(type=time name=e)column=(type=decimal(2) name=f)"
        "column=(type=long name=g))\r\ndata(\"\",0,null,null,null,0,0)\r\n");
    const HWND control = running.control;
    struct {
        int column;
        const char* given;
        const char* kept;  // null: it can't hold that
    } const cases[] = {{1, "7", "7"},
                       {2, "1", "1"},
                       {2, "x", nullptr},
                       {3, "2024-02-29 23:59:58", "2024-02-29 23:59:58"},
                       {4, "2024-02-29", "2024-02-29"},
                       {4, "2024-02-30", nullptr},
                       {5, "07:05:00", "07:05:00"},
                       {6, "12.34", "12.34"},
                       {7, "-5", "-5"},
                       {1, nullptr, nullptr}};
    for (const auto& each : cases) {
        EXPECT_EQ(zveSetItemString(control, 1, each.column, each.given), 0);
        std::string text;
        EXPECT_EQ(zveGetItemString(control, 1, each.column, &text), each.kept ? 0 : ZVE_NO_VALUE);
        EXPECT_EQ(text, each.kept ? each.kept : "") << each.column;
    }
    double number = 0;
    zve::DateTime moment;
    EXPECT_EQ(zveSetItemDateTime(control, 1, 5, {{}, {0, 10, 0}}), 0);
    EXPECT_EQ(running.text(1, 5), "00:10:00");
    EXPECT_EQ(zveGetItemDateTime(control, 1, 4, &moment), ZVE_NO_VALUE);
    EXPECT_EQ(zveGetItemDateTime(control, 1, 3, &moment), 0);
    EXPECT_EQ(moment.time.second, 58);
    EXPECT_EQ(zveSetItemDecimal(control, 1, 2, {125, 2}), 0);
    EXPECT_EQ(zveGetItemNumber(control, 1, 2, &number), 0);
    EXPECT_EQ(number, 1.25);

    // No such row, no such column, and no such control.
    const struct {
        HWND control;
        long row;
        int column;
    } nowhere[] = {{control, 0, 1}, {control, 2, 1}, {control, 1, 8}, {running.parent(), 1, 1}};
    for (const auto& [window, row, column] : nowhere) {
        std::string text;
        EXPECT_EQ(zveGetItemString(window, row, column, &text), ZVE_NO_VALUE);
        EXPECT_EQ(zveGetItemStringLength(window, row, column), ZVE_NO_VALUE);
        EXPECT_EQ(zveGetItemNumber(window, row, column, &number), ZVE_NO_VALUE);
        EXPECT_LT(zveSetItemNumber(window, row, column, 1), 0);
        EXPECT_LT(zveSetCurrentCell(window, row, column), 0);
    }
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 1);
}

TEST(Rows, GiveDecimalsOfEveryNumber) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=number name=a)column=(type=real name=b)column=(type=char(9) name=c))\r\n"
        "data(0.3,0.00000125,\"-7.50\")\r\n");
    struct {
        std::int64_t units;
        int scale;
    } const expected[] = {{3, 1}, {125, 8}, {-750, 2}};
    for (int column = 1; column <= 3; ++column) {
        zve::Decimal number;
        ASSERT_EQ(zveGetItemDecimal(running.control, 1, column, &number), 0) << column;
        EXPECT_EQ(number.units, expected[column - 1].units);
        EXPECT_EQ(number.scale, expected[column - 1].scale);
    }
}

// A database that computes with real numbers answers 0.30000000000000004.
TEST(Rows, ShowComputedAmountsWithoutTheRestOfTheComputation) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=decimal(2) name=a)column=(type=decimal(2) name=b)column=(type=decimal(2) name=c)"
        "column=(type=decimal(16) name=d) "
        "retrieve=\"SELECT 0.1 + 0.2, 12345678901234.56, 10000000000000.01, 0.8 - 0.0000000000000001\")\r\n");
    ASSERT_EQ(running.retrieve(), 1);
    EXPECT_EQ(
        zveDescribe(running.control,
                    "evaluate('string(a) + \" \" + string(b) + \" \" + string(c) + \" \" + string(d)', 1)"),
        "0.3 12345678901234.56 10000000000000.01 0.8");
}

}  // namespace
