#include <chrono>
#include <fstream>

#include "running.h"
#include "runtime/library/library.h"
#include "tests/samples.h"
#include "tests/temporary_folder.h"

namespace {

constexpr const char* kObject =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
    "table(column=(type=long name=id)column=(type=char(40) name=label)column=(type=decimal(2) name=price)"
    "column=(type=date name=day)column=(type=time name=hour)column=(type=datetime name=moment)"
    "column=(type=number name=ratio))\r\n";

// All that a cell can hold, and the text after which a careless reader would stop.
void Fill(HWND control) {
    const char* texts[] = {"quotes \" and ' and ~ and ~\" ~t",
                           "Ümläut €, 雪",
                           "line\r\nend\tand tab",
                           "",
                           "null",
                           "data(1,2) ) \""};
    for (const char* text : texts) {
        const long row = zveSendMessage(control, ZVEM_INSERT_ROW, 0, 0);
        zveSetItemString(control, row, 2, text);
        zveSetItemLong(control, row, 1, -7 * row);
        zveSetItemString(control, row, 3, "-1234567890123.45");
        if (row % 2) continue;  // the others keep their nulls
        zveSetItemString(control, row, 4, "0987-02-28");
        zveSetItemString(control, row, 5, "23:59:59.000001");
        zveSetItemString(control, row, 6, "2024-02-29 00:00:00");
        zveSetItemNumber(control, row, 7, 0.1 + 0.2);
    }
}

std::string AllCells(const Running& running) {
    std::string all;
    for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row)
        for (int column = 1; column <= 7; ++column) {
            std::string cell;
            const bool isNull = zveGetItemString(running.control, row, column, &cell) != 0;
            all += isNull ? "-|" : '[' + cell + "]|";
        }
    return all;
}

TEST(KeptRows, ComeBackFromABlockAndFromAReportFile) {
    const Running running(kObject);
    Fill(running.control);

    const std::string rows = AllCells(running);
    std::string block;
    ASSERT_TRUE(zveReportDataStore(running.control, &block));
    const Running again(kObject);
    ASSERT_TRUE(zveReportDataLoad(again.control, block));
    EXPECT_EQ(AllCells(again), rows);
    EXPECT_EQ(again.send(ZVEM_MODIFIED_COUNT), 0);
    EXPECT_EQ(again.send(ZVEM_CURRENT_ROW), 1);

    const TemporaryFolder folder;
    const std::string file = folder / "rows.qrf";
    ASSERT_TRUE(zveReportDataStore(running.control, file));
    std::unique_ptr<ZVE_OBJECT, decltype(&zveDestroyObject)> object(zveCreateFromEntryName(file),
                                                                    zveDestroyObject);
    ASSERT_TRUE(object) << zveLastError().text;
    const Running opened(zveDescribe(object.get(), "zevoform.syntax"));
    EXPECT_EQ(AllCells(opened), rows);
}

TEST(KeptRows, BringTheirArgumentsAlong) {
    constexpr const char* kAsking =
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=long name=n) retrieve=\"SELECT 5 WHERE :name "
        "IS NULL AND 'B' IN (:names) AND :day > '2023'\" "
        "arguments=((\"name\", string),(\"names\", stringlist),(\"day\", date)))\r\n";
    const Running running(kAsking), again(kAsking);
    auto names = std::make_shared<zve::ValueList>();
    names->items = {std::string("A \"x~\", ("), std::string("B")};
    ASSERT_EQ(running.retrieve({zve::Value(), zve::List(names), zve::Date{2024, 2, 29}}), 1)
        << zveLastMessage(running.control);
    std::string block, same;
    ASSERT_TRUE(zveReportDataStore(running.control, &block));
    ASSERT_TRUE(zveReportDataLoad(again.control, block));
    EXPECT_EQ(zveDescribe(again.control, "evaluate('string(day, \"yyyy-mm-dd\")',1)"), "2024-02-29");
    ASSERT_TRUE(zveReportDataStore(again.control, &same));
    EXPECT_EQ(same, block);
}

// Texts that a list has for values, crosstabs, and reports within reports.
TEST(KeptRows, BringBackAllThatShows) {
    const TemporaryFolder folder;
    const auto page = [&](const Running& running) {
        const std::string path = folder / "page.html";
        zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                       reinterpret_cast<LPARAM>(path.c_str()));
        std::ifstream file(path, std::ios::binary);
        return std::string{std::istreambuf_iterator<char>(file), {}};
    };
    constexpr const char* kPlace = " x=\"0\" y=\"0\" width=\"400\" height=\"20\" height.autosize=yes)\r\n";
    std::string everywhere =
        "release 9;\r\nzevoform(units=1)\r\nheader(height=20)\r\nsummary(height=20)\r\ndetail(height=20)\r\n"
        "table(column=(type=long name=id) retrieve=\"SELECT dept_id FROM department\")\r\n"
        "group(level=1 header.height=20 trailer.height=20 by=(\"id\"))\r\n";
    for (const std::string band : {"header", "trailer.1", "summary"})
        everywhere += "report(dataobject=\"dd_departments\" band=" + band + " name=in_" + band[0] + kPlace;
    const KX_LIBRARYPTR library = kxvmLibOpen(SampleLibrary());
    ASSERT_TRUE(kxvmLibObjectSave(*library, "everywhere", {everywhere, {}, {}, {}}));
    const std::string whole =
        "release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=20 height.autosize=yes)\r\n"
        "table(unbound=\"yes\")\r\nreport(band=detail dataobject=\"everywhere\" name=all";
    ASSERT_TRUE(kxvmLibObjectSave(*library, "whole", {whole + kPlace, {}, {}, {}}));
    for (const char* sample :
         {"employee_list", "sales_crosstab", "department_staff", "sales_overview", "everywhere", "whole"}) {
        SCOPED_TRACE(sample);
        const Running running(sample), again(sample);
        running.retrieve();
        std::string block;
        ASSERT_TRUE(zveReportDataStore(running.control, &block));
        EXPECT_NE(page(again), page(running));
        ASSERT_TRUE(zveReportDataLoad(again.control, block));
        EXPECT_EQ(page(again), page(running));

        const std::string file = folder / "report.qrf";
        ASSERT_TRUE(zveReportDataStore(running.control, file));
        ZVE_OBJECT* object = zveCreateFromEntryName(file);
        ASSERT_TRUE(object);
        const Running opened(zveDescribe(object, "zevoform.syntax"));
        zveDestroyObject(object);
        EXPECT_EQ(page(opened), page(running));

        // As a design is written together with the rows of its preview.
        const std::string library = SampleLibrary();
        ZVE_OBJECT* design = zveCreateFromLibrary({&library, 1}, sample);
        ASSERT_TRUE(design);
        zveKeepReportData(running.control, design);
        const Running written(zveDescribe(design, "zevoform.syntax"));
        zveDestroyObject(design);
        EXPECT_EQ(page(written), page(running));
        // Also when somebody has counted the pages of one of them.
        zveModify(written.control, "zevoform.print.preview=yes");
        while (zveDescribe(written.control, "evaluate('pagecount()',1)") == "0") PumpMessages();
        EXPECT_EQ(page(written), page(running));
    }
}

TEST(KeptRows, StillWaitToBeSavedInAReportFile) {
    const TemporaryFolder folder;
    const std::string file = folder / "rows.qrf";
    const auto connect = [&](const Running& running) {
        return kxvmDbConnect(*running.db, {.database = folder / "rows.db", .create = true});
    };
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes "
        "update=yes name=id dbname=\"item.id\")column=(type=char(50) update=yes updatewhereclause=yes "
        "name=name "
        "dbname=\"item.name\") retrieve=\"SELECT id, name FROM item ORDER BY id\" update=\"item\" "
        "updatewhere=1)\r\n");
    ASSERT_TRUE(connect(running));
    for (const char* sql : {"CREATE TABLE item (id INTEGER PRIMARY KEY, name VARCHAR(50))",
                            "INSERT INTO item VALUES (1, 'a'), (2, 'b'), (3, 'c'), (4, 'd')"})
        ASSERT_TRUE(kxvmDbPrepare(*running.db, sql) && kxvmDbExecute(*running.db)) << running.db->errorText;
    ASSERT_EQ(running.retrieve(), 4);
    zveSetItemString(running.control, 1, 2, "Changed ~\" name");
    zveSetItemString(running.control, 2, 2, "hidden");
    zveSetItemString(running.control, 3, 2, "changed too");
    running.send(ZVEM_DELETE_ROW, 3);
    zveSetItemString(running.control, running.send(ZVEM_INSERT_ROW, 0), 2, "new");
    std::ofstream(folder / "rows.txt") << "id\tname\n9\timported\n";
    ASSERT_EQ(running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>((folder / "rows.txt").c_str())), 1);
    zveSetItemString(running.control, 5, 2, "changed at once");
    running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("name <> 'hidden'"));
    running.send(ZVEM_FILTER);
    ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                             reinterpret_cast<LPARAM>(file.c_str())),
              0);
    ZVE_OBJECT* object = zveCreateFromEntryName(file);
    ASSERT_TRUE(object);
    std::string rows = std::exchange(object->object.savedRows, {});
    const Running opened(zveDescribe(object, "zevoform.syntax"));
    zveDestroyObject(object);
    ASSERT_TRUE(connect(opened));
    zveAddSavedRows(opened.control, std::move(rows));
    EXPECT_EQ(opened.send(ZVEM_ROW_COUNT), 4);
    EXPECT_EQ(opened.send(ZVEM_MODIFIED_COUNT), 4);
    zveSetItemString(opened.control, 4, 2, "imported");
    EXPECT_EQ(opened.send(ZVEM_DELETED_COUNT), 1);
    ASSERT_EQ(zveRestoreRows(opened.control, 1, 1), 1);
    EXPECT_EQ(opened.text(1, 2), "changed too");
    EXPECT_EQ(opened.send(ZVEM_MODIFIED_COUNT), 5);
    opened.send(ZVEM_DELETE_ROW, 1);
    EXPECT_EQ(opened.send(ZVEM_UPDATE), 5) << zveLastMessage(opened.control);
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(*running.db, "SELECT group_concat(id || name) FROM item") &&
                kxvmDbExecute(*running.db) && kxvmDbFetch(*running.db, row));
    EXPECT_EQ(row, KX_DBROW{std::string("1Changed ~\" name,2hidden,4d,5new,9imported")});
}

// The next retrieval may bring others.
TEST(KeptRows, LeaveACrosstabTheColumnsThatComeWithItsRows) {
    const Running running("sales_crosstab");
    running.retrieve();
    const TemporaryFolder folder;
    const std::string file = folder / "report.qrf";
    ASSERT_TRUE(zveReportDataStore(running.control, file));
    ZVE_OBJECT* object = zveCreateFromEntryName(file);
    ASSERT_TRUE(object);
    const Running opened(zveDescribe(object, "zevoform.syntax"));
    zveDestroyObject(object);
    const auto columns = [](const Running& shown) {
        return std::stoi(zveDescribe(shown.control, "zevoform.column.count"));
    };
    const int before = columns(running);
    EXPECT_EQ(columns(opened), before);
    ASSERT_TRUE(kxvmDbBeginTrans(*opened.db) &&
                kxvmDbPrepare(*opened.db,
                              "UPDATE product SET category = 'New one' WHERE product_id = "
                              "(SELECT min(product_id) FROM sales_order_item)") &&
                kxvmDbExecute(*opened.db));
    opened.retrieve();
    kxvmDbRollback(*opened.db);
    EXPECT_EQ(columns(opened), before + 1);
}

TEST(KeptRows, StayWithoutTheReportsWithWhichNobodyWaited) {
    const Running opened(
        "release 9; zevoform(units=1) detail(height=40) table(column=(type=long name=dept_id "
        "dbname=\"dept_id\") retrieve=\"SELECT dept_id FROM department\") report(band=detail name=staff "
        "dataobject=staff_list x=\"0\" y=\"0\" width=\"600\" height=\"30\" nest_arguments=((\"dept_id\"))) "
        "data(100,200,) nested(\"1\", \"staff\", \"release 9; table(column=(type=long name=a))\") "
        "missingreports(\"The retrieval was stopped before all rows came.\", \"yes\")");
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(100);
    while (std::chrono::steady_clock::now() < end) PumpMessages();
    EXPECT_EQ(opened.send(ZVEM_NESTED_COUNT), 0);
}

TEST(KeptRows, TellEachDamagedByte) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=long name=id)column=(type=char(9) name=b))\r\n"
        "data(1,\"one\",2,\"two\",)\r\n");
    std::string block;
    ASSERT_TRUE(zveReportDataStore(running.control, &block));
    const TemporaryFolder folder;
    const std::string file = folder / "rows.qrf";
    ASSERT_TRUE(zveReportDataStore(running.control, file));
    std::ifstream in(file, std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(in), {}};
    const auto eachDamage = [](const std::string& text, const auto& fails) {
        for (std::size_t i = 0; i < text.size(); ++i) {
            std::string damaged = text;
            damaged[i] = static_cast<char>(damaged[i] ^ 4);
            EXPECT_TRUE(fails(damaged)) << i;
            EXPECT_TRUE(fails(text.substr(0, i))) << i;
        }
    };
    eachDamage(block,
               [&](const std::string& damaged) { return !zveReportDataLoad(running.control, damaged); });
    EXPECT_EQ(running.text(2, 2), "two");
    eachDamage(whole, [&](const std::string& damaged) {
        std::ofstream(file, std::ios::binary) << damaged;
        return !zveCreateFromEntryName(file);
    });
    const Running other("employee_list");
    EXPECT_FALSE(zveReportDataLoad(other.control, block));
    EXPECT_FALSE(zveReportDataStore(running.control, std::string(folder / "no folder" / "rows.qrf")));
    EXPECT_FALSE(zveLastMessage(running.control).empty());
}

TEST(KeptRows, MoveWithinAndBetweenControls) {
    const Running running("price_list");
    const Running other(
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=long name=id)column=(type=char(40) "
        "name=b))\r\n");
    const auto order = [](const Running& shown) {
        std::string ids;
        for (long row = 1; row <= shown.send(ZVEM_ROW_COUNT); ++row) ids += shown.text(row, 1) + ' ';
        return ids;
    };
    EXPECT_EQ(order(running), "1 2 3 4 5 ");
    struct {
        long first, last, before;
        const char* order;
    } const moves[] = {
        {1, 2, 6, "3 4 5 1 2 "}, {5, 5, 1, "2 3 4 5 1 "}, {2, 3, 3, "2 3 4 5 1 "}, {4, 99, 2, "2 5 1 3 4 "}};
    for (const auto& move : moves) {
        EXPECT_EQ(
            zveRowsMove(running.control, move.first, move.last, running.control, move.before, ZVE_MOVE_ROWS),
            0);
        EXPECT_EQ(order(running), move.order);
    }
    EXPECT_EQ(running.send(ZVEM_DELETED_COUNT), 0);
    EXPECT_EQ(zveRowsMove(running.control, 1, 2, other.control, 1, ZVE_COPY_ROWS), 0);
    EXPECT_EQ(zveRowsMove(running.control, 1, 1, other.control, 2, ZVE_MOVE_ROWS), 0);
    EXPECT_EQ(order(other), "2 2 5 ");
    EXPECT_EQ(order(running), "5 1 3 4 ");
    EXPECT_EQ(other.text(1, 2), "Floor lamp");
    EXPECT_LT(zveRowsMove(running.control, 9, 9, other.control, 1, ZVE_COPY_ROWS), 0);
}

}  // namespace
