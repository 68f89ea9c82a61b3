#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <sstream>

#include "control/output/zip.h"
#include "database/writing.h"
#include "long_work.h"
#include "newobject/newobject.h"
#include "running.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"
#include "win32/testing_dialogs.h"

namespace {

// Stock of a shop, with names that need quotes.
constexpr const char* kTable =
    "CREATE TABLE \"order stock\" (id INTEGER PRIMARY KEY, \"group\" VARCHAR(40), price DECIMAL(10,2), "
    "since DATE, hidden VARCHAR(10) DEFAULT 'kept')";

std::string ObjectWith(const std::string& options, const std::string& idOptions = "key=yes identity=yes") {
    return "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
           "table(column=(type=long " +
           idOptions +
           " name=id dbname=\"order stock.id\")"
           "column=(type=char(40) update=yes updatewhereclause=yes name=label dbname=\"order stock.group\")"
           "column=(type=decimal(2) update=yes updatewhereclause=yes name=price dbname=\"order stock.price\")"
           "column=(type=date update=yes updatewhereclause=yes name=since dbname=\"order stock.since\")"
           " retrieve=\"SELECT id, ~\"group~\", price, since FROM ~\"order stock~\" ORDER BY id\""
           " update=\"order stock\" " +
           options + ")\r\n";
}

class Update : public testing::Test {
  protected:
    Update() {
        EXPECT_TRUE(kxvmDbConnect(other, {.database = file, .create = true})) << other.errorText;
        run(kTable);
        run("INSERT INTO \"order stock\" VALUES (1, 'lamps', 39.9, '2024-05-31', 'a'),"
            "(2, NULL, 0.1, NULL, 'b'), (3, 'chairs', 120, '2023-01-01', 'c')");
    }

    void run(const std::string& sql) {
        EXPECT_TRUE(kxvmDbPrepare(other, sql) && kxvmDbExecute(other)) << other.errorText;
        kxvmDbRollback(other);
    }
    std::string table() {
        EXPECT_TRUE(kxvmDbPrepare(other,
                                  "SELECT group_concat(id || ' ' || ifnull(\"group\", '-') || ' ' || "
                                  "ifnull(price, '-') || ' ' || ifnull(since, '-') || ' ' || hidden, "
                                  "'; ') FROM (SELECT * FROM \"order stock\" ORDER BY id)"));
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbExecute(other) && kxvmDbFetch(other, row)) << other.errorText;
        kxvmDbRollback(other);
        return std::get<std::string>(row.at(0));
    }
    // A control over the table's rows.
    std::unique_ptr<Running> open(const std::string& options,
                                  const std::string& id = "key=yes identity=yes") {
        auto running = std::make_unique<Running>(ObjectWith(options, id));
        EXPECT_TRUE(kxvmDbConnect(*running->db, {.database = file}));
        EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
        return running;
    }

    const TemporaryFolder folder;
    const std::string file = folder / "stock.db";
    KX_TRANSACTION other;
};

long Changes(const Running& running) {
    return running.send(ZVEM_MODIFIED_COUNT) + running.send(ZVEM_DELETED_COUNT);
}

TEST_F(Update, OfAButtonTellsWhenTheCommitIsRefused) {
    run("CREATE TABLE note (id INTEGER REFERENCES \"order stock\" (id) DEFERRABLE INITIALLY DEFERRED)");
    run("INSERT INTO note VALUES (2)");
    const Running running(ObjectWith("updatewhere=0") +
                          "button(band=background name=b_save text=\"Save\" enabled=yes action=\"13\" "
                          "x=\"400\" y=\"100\" width=\"80\" height=\"20\")\r\n");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 3);
    ASSERT_TRUE(kxvmDbBeginTrans(*running.db));
    EXPECT_EQ(running.send(ZVEM_DELETE_ROW, 2), 1);
    MouseClick(running.control, 440, 110);
    EXPECT_NE(zveLastMessage(running.control), "");
    EXPECT_EQ(Changes(running), 1) << "it is still to be saved";
    EXPECT_FALSE(kxvmDbInTransaction(*running.db));
}

TEST_F(Update, WritesWhatChangedAndCountsItAsSavedOnceItIsCommitted) {
    const auto running = open("updatewhere=1");
    zveSetItemString(running->control, 1, 2, "Ä \"quoted\" 'lamp' ~ ?");
    zveSetItemString(running->control, 2, 3, "0.3");
    running->send(ZVEM_DELETE_ROW, 3);
    const long added = running->send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running->control, added, 4, "2020-02-29");
    ASSERT_TRUE(kxvmDbBeginTrans(*running->db));
    EXPECT_EQ(running->send(ZVEM_UPDATE), 4) << zveLastMessage(running->control);
    EXPECT_EQ(running->send(ZVEM_UPDATE), 0);  // nothing is written twice
    EXPECT_EQ(Changes(*running), 4);
    EXPECT_TRUE(kxvmDbCommit(*running->db));
    EXPECT_EQ(Changes(*running), 0);
    EXPECT_EQ(running->text(added, 1), "3");
    EXPECT_EQ(table(), "1 Ä \"quoted\" 'lamp' ~ ? 39.9 2024-05-31 a; 2 - 0.3 - b; 3 - - 2020-02-29 kept");
}

TEST_F(Update, KeepsEveryStateWhenItIsNotCommitted) {
    struct {
        const char* name;
        std::function<void(KX_TRANSACTION&)> end;
    } const ends[] = {
        {"rollback", [](KX_TRANSACTION& db) { kxvmDbRollback(db); }},
        {"disconnect", [](KX_TRANSACTION& db) { kxvmDbDisconnect(db); }},
        {"failed commit",
         [](KX_TRANSACTION& db) {
             EXPECT_TRUE(kxvmDbPrepare(db, "INSERT INTO note VALUES (77)") && kxvmDbExecute(db));
             EXPECT_FALSE(kxvmDbCommit(db));
         }},
    };
    run("CREATE TABLE note (id INTEGER REFERENCES \"order stock\" (id) DEFERRABLE INITIALLY DEFERRED)");
    const std::string before = table();
    for (const auto& end : ends) {
        SCOPED_TRACE(end.name);
        const auto running = open("updatewhere=1");
        zveSetItemString(running->control, 1, 2, "x");
        running->send(ZVEM_DELETE_ROW, 2);
        const long added = running->send(ZVEM_INSERT_ROW, 0);
        zveSetItemString(running->control, added, 2, "new");
        ASSERT_TRUE(kxvmDbBeginTrans(*running->db));
        EXPECT_EQ(running->send(ZVEM_UPDATE), 3);
        end.end(*running->db);
        EXPECT_EQ(Changes(*running), 3);
        EXPECT_EQ(running->text(added, 1), "");
        EXPECT_EQ(table(), before);
        EXPECT_TRUE(kxvmDbConnect(*running->db, {.database = file}));
        EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
        EXPECT_EQ(Changes(*running), 0);
        run("DELETE FROM \"order stock\"");
        run("INSERT INTO \"order stock\" VALUES (1, 'lamps', 39.9, '2024-05-31', 'a'),"
            "(2, NULL, 0.1, NULL, 'b'), (3, 'chairs', 120, '2023-01-01', 'c')");
    }
}

// Another program changes the first row's price; ours its label. Then both are told, or neither needs it.
TEST_F(Update, RefusesRowsThatAnotherProgramChanged) {
    struct {
        const char* options;
        const char* theirs;
        std::string told;  // nothing: both changes stand
    } const cases[] = {
        {"updatewhere=0", "price = 1", {}},
        {"updatewhere=1", "price = 1", "another value of price"},
        {"updatewhere=2", "price = 1", {}},
        {"updatewhere=2", "\"group\" = 'theirs'", "another value of label"},
        {"updatewhere=0", "id = id + 100", "changed or deleted in the database"},
        {"updatewhere=1", "hidden = 'other'", {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(each.options) + ' ' + each.theirs);
        const auto running = open(each.options);
        zveSetItemString(running->control, 2, 2, "fine");
        zveSetItemString(running->control, 3, 2, "ours");
        run(std::string("UPDATE \"order stock\" SET ") + each.theirs + " WHERE id = 3");
        const std::string theirs = table();
        const bool isRefused = !each.told.empty();
        EXPECT_EQ(running->send(ZVEM_UPDATE) < 0, isRefused);
        EXPECT_EQ(Changes(*running), isRefused ? 2 : 0);
        if (isRefused) {
            EXPECT_EQ(table(), theirs);
            EXPECT_EQ(running->send(ZVEM_CURRENT_ROW), 3);
            const std::string told = zveLastMessage(running->control);
            EXPECT_TRUE(told.starts_with("Row 3: ")) << told;
            EXPECT_NE(told.find(each.told), told.npos) << told;
            EXPECT_NE(told.find("put back what this one had (label: \"chairs\")"), told.npos) << told;
            zveSetItemString(running->control, 3, 2, "chairs");
            EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        }
        run("DELETE FROM \"order stock\" WHERE id > 2");
        run("UPDATE \"order stock\" SET \"group\" = NULL WHERE id = 2");
        run("INSERT INTO \"order stock\" VALUES (3, 'chairs', 120, '2023-01-01', 'c')");
    }
}

TEST_F(Update, TellsWhichOfSeveralWithOneNameARowHad) {
    std::string object = ObjectWith("updatewhere=1");
    const std::string name = "name=label ";
    object.insert(object.find(name), "values=\"Smith\tlamps/Smith\tchairs/Jones\ttables/\" ");
    const Running running(object +
                          "column(band=detail id=2 name=label tabsequence=1 x=\"1\" y=\"1\" "
                          "height=\"16\" width=\"90\" ddlb.limit=0 ddlb.allowedit=yes)\r\n");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 3);
    zveSetItemString(running.control, 1, 2, "tables");
    zveSetItemString(running.control, 3, 2, "tables");
    run("UPDATE \"order stock\" SET \"group\" = 'theirs' WHERE id = 3");
    EXPECT_LT(running.send(ZVEM_UPDATE), 0);
    const std::string told = zveLastMessage(running.control);
    EXPECT_NE(told.find("(label: \"Smith\", stored as \"chairs\")"), told.npos) << told;
    ASSERT_EQ(running.send(ZVEM_CURRENT_ROW), 3);
    SetFocus(running.control);
    KeyPress('A', MK_CONTROL);
    TypeText("chairs");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
}

TEST_F(Update, NothingIsPutBackByEmptyingACell) {
    const Running running(ObjectWith("updatewhere=1") +
                          "column(band=detail id=2 name=label tabsequence=1 x=\"1\" y=\"1\" "
                          "height=\"16\" width=\"90\" edit.limit=0)\r\n");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 3);
    const auto typeInto = [&](long row, const char* text) {
        SetFocus(running.control);
        zveSetCurrentCell(running.control, row, 2);
        KeyPress('A', MK_CONTROL);
        *text ? TypeText(text) : KeyPress(VK_DELETE);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    };
    typeInto(1, "ours");
    typeInto(2, "ours");
    run("UPDATE \"order stock\" SET \"group\" = 'theirs' WHERE id = 2");
    EXPECT_LT(running.send(ZVEM_UPDATE), 0);
    typeInto(2, "");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);

    const long row = running.send(ZVEM_INSERT_ROW);
    typeInto(row, "a word");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
    typeInto(row, "");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 0) << "as empty as it was made";
    typeInto(1, "");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(table(), "1  39.9 2024-05-31 a; 2 theirs 0.1 - b; 3 chairs 120 2023-01-01 c");
}

TEST_F(Update, AnEmptiedNameOfAnotherRowIsNoValueUnlessOneHasIt) {
    run("CREATE TABLE shelf (code VARCHAR(9) PRIMARY KEY)");
    run("CREATE TABLE room (code VARCHAR(9) PRIMARY KEY)");
    run("INSERT INTO shelf VALUES ('a')");
    run("INSERT INTO room VALUES ('a'), ('')");
    run("CREATE TABLE find (id INTEGER PRIMARY KEY, shelf VARCHAR(9) REFERENCES shelf, "
        "room VARCHAR(9) REFERENCES room(code), note VARCHAR(9))");
    run("INSERT INTO find VALUES (1, 'a', 'a', 'a')");
    std::string error;
    const Running running(zveSyntaxFromSQL(other, "SELECT * FROM find", {}, "style(type=grid)", error));
    kxvmDbRollback(other);
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 1) << error;
    for (const int column : {2, 3, 4}) zveSetItemString(running.control, 1, column, "");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_TRUE(kxvmDbPrepare(other, "SELECT quote(shelf) || quote(room) || quote(note) FROM find"));
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbExecute(other) && kxvmDbFetch(other, row));
    kxvmDbRollback(other);
    EXPECT_EQ(row.at(0), KX_DBVALUE("NULL''''"));
    run("CREATE TABLE label (shelf VARCHAR(9) PRIMARY KEY REFERENCES shelf)");
    EXPECT_TRUE(kxvmDbNeverEmpty(other, {"label", {}}).empty()) << "SQLite would take a row without its key";
    kxvmDbRollback(other);
}

TEST_F(Update, ARowThatWasntDeletedKeepsNoneOfTheOthersBack) {
    const auto running = open("updatewhere=1");
    zveSetItemString(running->control, 1, 2, "fine");
    zveSetItemString(running->control, 3, 2, "ours");
    running->send(ZVEM_DELETE_ROW, 3);
    run("UPDATE \"order stock\" SET \"group\" = 'theirs' WHERE id = 3");
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_NE(zveLastMessage(running->control).find("The row wasn't deleted"), std::string::npos);
    EXPECT_EQ(running->text(3, 2), "chairs");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
}

TEST_F(Update, ARowThatWasntDeletedIsBackInItsPlace) {
    const auto running = open("updatewhere=1");
    running->send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("id D"));
    running->send(ZVEM_SORT);
    ASSERT_EQ(running->text(1, 1), "3");
    for (const long row : {1, 1}) running->send(ZVEM_DELETE_ROW, row);
    run("UPDATE \"order stock\" SET \"group\" = 'theirs' WHERE id = 2");
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_TRUE(zveLastMessage(running->control).starts_with("Row 1: "));
    EXPECT_EQ(running->text(1, 1), "2");
    EXPECT_EQ(running->text(2, 1), "1");
}

// Any program may have written any text into any column.
TEST_F(Update, LeavesValuesThatNobodyUnderstandsAsTheyAre) {
    run("CREATE TABLE odd (id INTEGER PRIMARY KEY, name VARCHAR(9), day DATE, moment DATETIME, at TIME, "
        "price "
        "DECIMAL(8,2), part DOUBLE, qty INTEGER)");
    run("INSERT INTO odd VALUES (1, 'a', '03/07/1985', '2024-05-31T10:00:00Z', '9:05', '12 EUR', 'half', "
        "'few'), (2, 'a', '', '', ' ', '', '', ''), (3, 'a', 'unknown', '2024-05-31 10:00:00+02:00', "
        "'10:00', "
        "1.5, 0.1, 7.5), (4, 'a', 45123, 1717149600, 0.5, NULL, NULL, NULL), "
        "(5, 'a', NULL, NULL, '25:10:00.000', NULL, NULL, NULL)");
    const std::string all =
        "SELECT group_concat(quote(day) || quote(moment) || quote(at) || quote(price) || quote(part) || "
        "quote(qty)) FROM odd";
    const auto cell = [&](const std::string& sql) {
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbPrepare(other, sql) && kxvmDbExecute(other) && kxvmDbFetch(other, row));
        kxvmDbRollback(other);
        return std::get<std::string>(row.at(0));
    };
    const std::string before = cell(all);
    std::string error;
    const Running running(
        zveSyntaxFromSQL(other, "SELECT * FROM odd ORDER BY id", {}, "style(type=tabular)", error));
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 5) << error;
    std::string shown;
    for (int column = 3; column <= 8; ++column) shown += running.text(1, column) + '|';
    EXPECT_EQ(shown, "03/07/1985|2024-05-31 10:00:00|9:05|12 EUR|half|few|");
    for (const long row : {1, 2, 3, 4, 5}) zveSetItemString(running.control, row, 2, "b");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 5) << zveLastMessage(running.control);
    EXPECT_EQ(cell(all), before);
    zveSetItemString(running.control, 1, 3, "1985-07-03");
    zveSetItemString(running.control, 3, 3, nullptr);
    EXPECT_EQ(running.send(ZVEM_UPDATE), 2) << zveLastMessage(running.control);
    EXPECT_EQ(cell("SELECT group_concat(ifnull(day, '-'), ' ') FROM odd"), "1985-07-03  - 45123 -");
}

// Many programs keep moments as seconds, and some columns don't say what they hold.
TEST_F(Update, ShowsAndSavesRowsAgainWhoseNumbersStandAmongDatesOrTexts) {
    const struct {
        const char* column;
        std::vector<std::string> values;
    } cases[] = {
        {"DATETIME", {"1706780000", "1706780000.5", "'2024-02-01 10:00:00'"}},
        {"DATE", {"45000", "'2024-02-01'"}},
        {"TIME", {"0.5", "'10:00:00'"}},
        {"TIME", {"'25:10:00'", "'24:00'", "'-01:00:00'"}},
        {"", {"5", "'abc'", "7.5", "'007'", "'7'"}},
        {"", {"'abc'", "7.5", "0.1", "12", "'012'", "0.0000001"}},
        {"", {"5", "'7'", "'7.5'", "'x'"}},
        {"", {"7.25", "'7.5'", "'7'"}},
    };
    for (const auto& [column, values] : cases) {
        SCOPED_TRACE(column + (' ' + values.front()));
        run("DROP TABLE IF EXISTS log");
        run(std::string("CREATE TABLE log (id INTEGER PRIMARY KEY, name VARCHAR(9), seen ") + column + ")");
        for (const std::string& value : values) run("INSERT INTO log (seen) VALUES (" + value + ")");
        std::string error;
        const Running running(
            zveSyntaxFromSQL(other, "SELECT * FROM log ORDER BY id", {}, "style(type=tabular)", error));
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        const long count = running.retrieve();
        ASSERT_EQ(count, static_cast<long>(values.size())) << error;
        for (const char* name : {"a", "b"}) {
            for (long row = 1; row <= count; ++row) zveSetItemString(running.control, row, 2, name);
            EXPECT_EQ(running.send(ZVEM_UPDATE), count) << zveLastMessage(running.control);
            for (long row = 1; row <= count; ++row) {
                const std::string& value = values[static_cast<std::size_t>(row) - 1];
                const std::string text = value[0] == '\'' ? value.substr(1, value.size() - 2) : value;
                EXPECT_EQ(running.text(row, 3), text);
            }
        }
    }
}

TEST_F(Update, FindsRowsWhoseKeysAreNumbersAndTexts) {
    run("CREATE TABLE part (code PRIMARY KEY, name VARCHAR(9))");
    run("INSERT INTO part VALUES (5, 'a'), ('007', 'a'), (7.5, 'a'), ('x', 'a')");
    std::string error;
    const Running running(
        zveSyntaxFromSQL(other, "SELECT * FROM part ORDER BY rowid", {}, "style(type=tabular)", error));
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 4) << error;
    EXPECT_EQ(running.text(2, 1), "007");
    for (long row = 1; row <= 4; ++row) zveSetItemString(running.control, row, 2, "b");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 4) << zveLastMessage(running.control);
}

TEST_F(Update, TakesWhatTheDatabaseMadeOfItsValues) {
    run("DROP TABLE \"order stock\"");
    run("CREATE TABLE \"order stock\" (id INTEGER PRIMARY KEY, \"group\" VARCHAR(40) DEFAULT 'Bonn', "
        "price DECIMAL(10,2), since DATE)");
    run("CREATE TRIGGER day AFTER UPDATE OF price ON \"order stock\" BEGIN "
        "UPDATE \"order stock\" SET since = '2024-05-31' WHERE id = new.id; END");
    run("INSERT INTO \"order stock\" (id) VALUES (1), (2), (3)");
    const auto running = open("updatewhere=1");
    const long row = running->send(ZVEM_INSERT_ROW);
    for (const char* price : {"1", "2", "3"}) {
        zveSetItemString(running->control, row, 3, price);
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(running->text(row, 2), "Bonn");
    }
    EXPECT_EQ(running->text(row, 4), "2024-05-31");
    // Taken back with the rest when the transaction is.
    ASSERT_TRUE(kxvmDbBeginTrans(*running->db));
    zveSetItemString(running->control, 1, 3, "9");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1);
    EXPECT_EQ(running->text(1, 4), "2024-05-31");
    kxvmDbRollback(*running->db);
    EXPECT_EQ(running->text(1, 4), "");
    EXPECT_EQ(Changes(*running), 1);
}

// Nobody can write them, but who saves a price wants to see the sum.
TEST_F(Update, ShowsWhatTheDatabaseComputesFromWhatWasSaved) {
    run("CREATE TABLE item (id INTEGER PRIMARY KEY, price DECIMAL(10,2), sum DECIMAL(10,2) AS (price * 3))");
    run("INSERT INTO item (id, price) VALUES (1, 2)");
    std::string error;
    const Running running(zveSyntaxFromSQL(other, "SELECT * FROM item", {}, "style(type=grid)", error));
    kxvmDbRollback(other);
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 1) << error;
    zveSetItemString(running.control, 1, 2, "5");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(1, 3), "15");
}

TEST_F(Update, ShowsNoValuesOfAnotherRowWithTheSameKey) {
    run("CREATE TABLE item (code VARCHAR(9) PRIMARY KEY, price DECIMAL(10,2))");
    run("INSERT INTO item VALUES (NULL, 1)");  // which this database takes for different keys
    std::string error;
    const Running running(zveSyntaxFromSQL(other, "SELECT * FROM item", {}, "style(type=grid)", error));
    kxvmDbRollback(other);
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 1) << error;
    const long added = running.send(ZVEM_INSERT_ROW);
    zveSetItemString(running.control, added, 2, "5");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(added, 2), "5");
}

TEST_F(Update, ShowsWhatTheDatabaseFilledInWhereTheCursorIs) {
    run("CREATE TRIGGER label AFTER UPDATE OF price ON \"order stock\" BEGIN "
        "UPDATE \"order stock\" SET \"group\" = 'priced' WHERE id = new.id; END");
    const Running running(ObjectWith("updatewhere=1", "key=yes") +
                          "column(band=detail id=2 name=label tabsequence=10 x=\"4\" y=\"2\" height=\"16\" "
                          "width=\"90\" edit.limit=0)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    EXPECT_EQ(running.retrieve(), 3) << zveLastMessage(running.control);
    SetFocus(running.control);
    EXPECT_EQ(zveSetCurrentCell(running.control, 1, 2), 0);
    zveSetItemString(running.control, 1, 3, "9");
    EXPECT_EQ(zveGetEditText(running.control), "lamps");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(zveGetEditText(running.control), "priced");
}

// A column that isn't the table's own may be marked to be saved, too.
TEST_F(Update, SavesRowsThatItCannotReadBack) {
    const auto running = open("updatewhere=0");
    run("ALTER TABLE \"order stock\" DROP COLUMN since");
    zveSetItemString(running->control, 1, 2, "ours");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(Changes(*running), 0);
}

// What counts as saved stands in the table.
TEST_F(Update, RefusesWhatTheObjectDoesNotSave) {
    const std::string all = ObjectWith("updatewhere=0");
    const auto without = [](std::string text, std::string_view part) {
        return text.erase(text.find(part), part.size());
    };
    const std::string noPrice =
        all.substr(0, all.find("name=label")) + without(all.substr(all.find("name=label")), "update=yes ");
    struct {
        std::string source;
        int column;  // that is set
        std::string told;
    } const cases[] = {
        {without(all, " update=\"order stock\""), 2,
         "The object has no table to update: its update properties name none."},
        {noPrice, 3, "The object doesn't save price."},
    };
    const std::string before = table();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.told);
        const Running running(each.source);
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        ASSERT_EQ(running.retrieve(), 3);
        for (const long row : {2L, running.send(ZVEM_INSERT_ROW, 0)}) {
            zveSetItemString(running.control, row, each.column, "7");
            EXPECT_LT(running.send(ZVEM_UPDATE), 0);
            EXPECT_EQ(zveLastMessage(running.control), "Row " + std::to_string(row) + ": " + each.told);
            EXPECT_EQ(Changes(running), 1);
            zveSetItemString(running.control, row, each.column, row == 2 ? "0.1" : nullptr);
            if (each.column == 2) zveSetItemString(running.control, row, each.column, nullptr);
        }
        EXPECT_EQ(table(), before);
    }
}

TEST_F(Update, ComparesBytesAsBytes) {
    run("CREATE TABLE item (id BLOB PRIMARY KEY, name VARCHAR(20), qty INTEGER)");
    run("INSERT INTO item VALUES (x'FF00C1', 'one', 1), (x'6162', x'6F6C64', 1.5), (x'6163', 'three', 3)");
    std::string error;
    const Running running(
        zveSyntaxFromSQL(other, "SELECT * FROM item ORDER BY qty", {}, "style(type=grid)", error));
    kxvmDbRollback(other);
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 3) << error;
    EXPECT_EQ(running.text(2, 3), "1.5") << "as it is, also among whole numbers";
    EXPECT_EQ(zveDescribe(running.control, "evaluate('sum(qty for all)',1)"), "5.5");
    zveSetItemString(running.control, 1, 2, "first");
    zveSetItemString(running.control, 2, 3, "2");
    running.send(ZVEM_DELETE_ROW, 3);
    EXPECT_EQ(running.send(ZVEM_UPDATE), 3) << zveLastMessage(running.control);
    running.send(ZVEM_DELETE_ROW, 1);
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(other, "SELECT group_concat(hex(id) || hex(name) || qty) FROM item") &&
                kxvmDbExecute(other) && kxvmDbFetch(other, row));
    kxvmDbRollback(other);
    EXPECT_EQ(row, KX_DBROW{std::string("61626F6C642")});
}

TEST_F(Update, LeavesMarksThatNoTableHas) {
    std::string source = ObjectWith("updatewhere=1");
    source.insert(source.find(" retrieve="), "column=(type=char(1) name=mark dbname=\"mark\")");
    source.replace(source.find(" FROM"), 5, ", 'N' AS mark FROM");
    const Running running(source);
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 3);
    zveSetItemString(running.control, 1, 5, "Y");
    zveSetItemString(running.control, 3, 5, "Y");
    zveSetItemString(running.control, 3, 2, "tables");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(Changes(running), 0);
    EXPECT_EQ(running.text(1, 5) + running.text(2, 5) + running.text(3, 5), "YNY");
    EXPECT_TRUE(table().ends_with("3 tables 120 2023-01-01 c")) << table();
}

TEST_F(Update, SavesAnImportedRowOfWhichAChangeIsTakenBack) {
    const auto running = open("updatewhere=0");
    const std::string file = folder / "rows.txt";
    std::ofstream(file) << "9\tshelves\t5\t2024-01-01\n";
    ASSERT_EQ(running->send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(file.c_str())), 1);
    zveSetItemString(running->control, 4, 2, "tables");
    zveSetItemString(running->control, 4, 2, "shelves");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_TRUE(table().ends_with(" shelves 5 2024-01-01 kept")) << table();
}

// Whatever the table puts where a file says nothing.
TEST_F(Update, SavesNothingWhereAFileNamesAColumnAndLeavesItEmpty) {
    run("CREATE TABLE stock (id INTEGER PRIMARY KEY, title VARCHAR(40), pieces INT DEFAULT 5, "
        "least INT NOT NULL DEFAULT 7, since TIMESTAMP DEFAULT CURRENT_TIMESTAMP)");
    const auto stored = [&](const std::string& content, const char* typed) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes "
            "name=id dbname=\"stock.id\")column=(type=char(40) update=yes name=title "
            "dbname=\"stock.title\")column=(type=long update=yes name=pieces dbname=\"stock.pieces\")"
            "column=(type=long update=yes name=least dbname=\"stock.least\")"
            "column=(type=datetime update=yes name=since dbname=\"stock.since\") "
            "retrieve=\"SELECT id, title, pieces, least, since FROM stock\" update=\"stock\" "
            "updatewhere=0)\r\n");
        EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        const std::string rows = folder / "rows.csv";
        std::ofstream(rows) << content;
        EXPECT_EQ(running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(rows.c_str())), 1);
        if (typed) {
            zveSetItemString(running.control, 1, 3, typed);
            zveSetItemString(running.control, 1, 3, "");
        }
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        EXPECT_EQ(running.retrieve(), 1);
        run("DELETE FROM stock");
        return running.text(1, 1) + '|' + running.text(1, 2) + '|' + running.text(1, 3) + '|' +
               running.text(1, 4) + (running.text(1, 5).empty() ? "" : "|now");
    };
    EXPECT_EQ(stored("id,title,pieces,least,since\n,nails,,,\n", nullptr), "1|nails||7|now");
    EXPECT_EQ(stored("id,title,pieces,least\n,nails,,\n", "3"), "1|nails||7|now");
    EXPECT_EQ(stored("title,pieces\nnails\n", nullptr), "1|nails||7|now") << "as spreadsheets end rows";
    EXPECT_EQ(stored("title\nnails\n", nullptr), "1|nails|5|7|now");
}

// A spreadsheet with the same cells.
std::string SheetOf(const std::string& text) {
    std::string rows, file;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        rows += "<row>";
        std::istringstream cells(line);
        for (std::string cell; std::getline(cells, cell, ';');)
            rows += (cell < "A" ? "<c><v>" : "<c t='str'><v>") + cell + "</v></c>";
        rows += "</row>";
    }
    control::Zip zip;
    for (const auto& [name, content] : std::initializer_list<std::pair<const char*, std::string>>{
             {"xl/workbook.xml", "<workbook><sheets><sheet r:id='a'/></sheets></workbook>"},
             {"xl/_rels/workbook.xml.rels",
              "<Relationships><Relationship Id='a' Target='s.xml'/></Relationships>"},
             {"xl/s.xml", "<worksheet><sheetData>" + rows + "</sheetData></worksheet>"}}) {
        zip.begin(file, name);
        zip.write(file, content);
    }
    zip.finish(file);
    return file;
}

// Files of others have no column for it. A number that people give is in them.
TEST_F(Update, FillsAKeyThatTheDatabaseNumbersOnlyFromFilesThatHaveIt) {
    run("CREATE TABLE drawn (id INTEGER PRIMARY KEY AUTOINCREMENT, station INT, high INT, low INT)");
    run("CREATE TABLE given (id INTEGER PRIMARY KEY, station INT, high INT, low INT)");
    run("CREATE TABLE given_names (id INTEGER PRIMARY KEY, station VARCHAR(20), high INT, low INT)");
    run("CREATE TABLE drawn_names (id INTEGER PRIMARY KEY AUTOINCREMENT, station VARCHAR(20), high INT, low "
        "INT)");
    run("CREATE TABLE drawn_texts (id TEXT DEFAULT (hex(randomblob(16))) PRIMARY KEY, station VARCHAR(20), "
        "high INT, low INT)");
    const struct {
        const char *table, *content;
        std::vector<int> answers;
        const char* row;
    } cases[] = {{"drawn", "Place;Max\n444;30\n", {IDYES}, "-|444|30|-"},
                 {"drawn", "Place;Max;Min\n444;30;20\n", {IDYES}, "-|444|30|20"},
                 {"drawn", "Place;Max;Min;;\n444;30;20;;\n", {IDYES}, "-|444|30|20"},
                 {"drawn", "Place;high;low\n444;30;20\n", {IDYES}, "-|444|30|20"},
                 {"drawn", "Place;high;low\n444;30;20\n", {IDNO}, "-|-|30|20"},
                 {"drawn", "Nr;station;high\n7;444;30\n", {IDYES}, "7|444|30|-"},
                 {"drawn", "high;id;station\n30;7;444\n", {}, "7|444|30|-"},
                 {"drawn", "Nr;Place;Max;Min\n7;444;30;20\n", {IDYES}, "7|444|30|20"},
                 {"drawn", "444;30\n", {}, "-|444|30|-"},
                 {"drawn", "7;444;30\n8;444;31;20\n", {}, "7|444|30|-"},
                 {"given", "Nr;Place;Max\n7;444;30\n", {IDYES}, "7|444|30|-"},
                 {"given", "7;444;30\n", {}, "7|444|30|-"},
                 {"given", "7;444;30\n8;445;31\n8;446;32\n", {}, "7|444|30|-"},  // by mistake
                 {"given", "444;30\n444;31\n445;29\n445;30\n", {}, "-|444|30|-"},
                 {"given", "Place;Max;Min\n444;30;20\n444;31;21\n", {IDYES}, "-|444|30|20"},
                 {"given", "Place;high;low\n444;30;20\n444;31;21\n", {IDYES}, "-|444|30|20"},
                 {"given_names", "Bonn;30\n", {}, "-|Bonn|30|-"},
                 {"given_names", "7;30\n8a;31\n", {}, ""},
                 {"drawn_names", "7;Bonn;30\n", {}, "7|Bonn|30|-"},
                 {"drawn_names", "Bonn;30\n", {}, "-|Bonn|30|-"},
                 {"drawn_names", "1;444\n2;445\n", {}, "1|444|-|-"},
                 {"drawn_names", "53111;30\n53115;31\n", {}, "-|53111|30|-"},
                 {"drawn_texts", "Bonn;30\n", {}, "-|Bonn|30|-"},
                 {"drawn", ";444;30\n;445;31\n", {}, "-|444|30|-"},
                 {"drawn", ";444;30\n", {}, "-|444|30|-"},
                 {"drawn", "Nr;Place;Max\n;444;30\n", {IDYES}, "-|444|30|-"},
                 {"drawn_names", "5;Bonn;30\n9;Ulm;31\n", {}, "5|Bonn|30|-"}};
    const auto typeOf = [](const std::string& table, const std::string& column) -> std::string {
        const bool isText =
            column == "station" ? table.ends_with("s") : column == "id" && table == "drawn_texts";
        return isText ? "char(32)" : "long";
    };
    for (std::size_t i = 0; i < 2 * std::size(cases); ++i) {
        const auto& [table, content, answers, row] = cases[i / 2];
        const std::string path = folder / (i % 2 ? "weather.xlsx" : "weather.csv");
        SCOPED_TRACE(path + '\n' + content);
        std::ofstream(path, std::ios::binary) << (i % 2 ? SheetOf(content) : content);
        std::string columns;
        for (const std::string name : {"id", "station", "high", "low"})
            columns += "column=(type=" + typeOf(table, name) + (name == "id" ? " key" : " update") +
                       "=yes name=" + name + " dbname=\"" + table + '.' + name + "\")";
        const Running running("release 9;\r\nzevoform(units=1)\r\ntable(" + columns + " update=\"" + table +
                              "\" updatewhere=0)\r\n");
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        const ChooserAnswers chosen({path});
        const MessageBoxAnswers said(answers);
        EXPECT_EQ(running.send(ZVEM_IMPORT) > 0, *row != '\0') << zveLastMessage(running.control);
        EXPECT_EQ(said.shown().size(), answers.size());
        std::string came;
        for (int column = 1; column <= 4 && *row; ++column) {
            std::string cell;
            const bool isNull = zveGetItemString(running.control, 1, column, &cell) != 0;
            came += (column > 1 ? "|" : "") + (isNull ? "-" : cell);
        }
        EXPECT_EQ(came, row);
    }
}

TEST_F(Update, TellsWhichValuesOfNewRowsTheObjectDoesNotSave) {
    std::string source = ObjectWith("updatewhere=0");
    source.replace(source.find("update=yes updatewhereclause=yes name=price"), 10, "update=no");
    const Running running(source);
    const std::string file = folder / "rows.txt";
    for (const auto& [price, told] :
         {std::pair("5", "The object doesn't save the values of price."), {"", ""}}) {
        std::ofstream(file) << "9\tshelves\t" << price << "\t2024-01-01\n";
        ASSERT_EQ(running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(file.c_str())), 1);
        EXPECT_EQ(zveLastMessage(running.control), told);
        const Running other(source);
        const long last = running.send(ZVEM_ROW_COUNT);
        EXPECT_EQ(zveRowsMove(running.control, last, last, other.control, 1, ZVE_COPY_ROWS), 0);
        EXPECT_EQ(zveLastMessage(other.control), told) << "copied";
    }
}

TEST_F(Update, ShowsBoxesOfNewRowsFromTheStartAsTheTableHasThem) {
    run("CREATE TABLE book (id INTEGER PRIMARY KEY, title VARCHAR(40), lent BOOLEAN NOT NULL DEFAULT TRUE, "
        "kind CHAR(4) DEFAULT 'it''s', code INT DEFAULT -1, far INT DEFAULT 5, made INT DEFAULT (0 + 1))");
    struct {
        const char *column, *type, *on, *off, *shown, *stored;
    } const cases[] = {
        {"lent", "long", "1", "0", "1", "1"},
        {"lent", "long", "0", "1", "1", "1"},
        {"lent", "long initial=\"0\"", "1", "0", "0", "0"},
        {"lent", "long", nullptr, nullptr, "", "1"},  // no box: the table fills it in later
        {"kind", "char(4)", "it's", "no", "it's", "it's"},
        {"code", "long", "-1", "0", "-1", "-1"},
        {"far", "long", "1", "0", "", "0"},
        {"made", "long", "1", "0", "", "0"},
    };
    for (const auto& [column, type, on, off, shown, stored] : cases) {
        SCOPED_TRACE(std::string(column) + ' ' + type);
        const std::string name = column;
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes "
            "name=id dbname=\"book.id\")column=(type=char(40) update=yes name=title dbname=\"book.title\")"
            "column=(update=yes name=box dbname=\"book." +
            name + "\" type=" + type + ") retrieve=\"SELECT id, title, " + name +
            " FROM book\" update=\"book\" updatewhere=0)\r\ncolumn(band=detail id=3 name=box "
            "tabsequence=10 x=\"4\" y=\"2\" height=\"16\" width=\"90\")\r\n");
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        ASSERT_EQ(running.retrieve(), 0);
        const auto states = [&] {
            return "box.checkbox.on=\"" + std::string(on) + "\" box.checkbox.off=\"" + off + '"';
        };
        ASSERT_EQ(zveModify(running.control, on ? states() : ""), "");
        const long row = running.send(ZVEM_INSERT_ROW);
        EXPECT_EQ(running.text(row, 3), shown);
        EXPECT_EQ(running.send(ZVEM_UPDATE), 0) << "nobody typed there";
        zveSetItemString(running.control, row, 2, "typed");
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        EXPECT_EQ(running.text(row, 3), stored);
        const std::string rows = folder / "rows.txt";
        std::ofstream(rows) << "title\nimported\n";
        EXPECT_EQ(running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(rows.c_str())), 1);
        EXPECT_EQ(running.text(row + 1, 3), shown);
        run("DELETE FROM book");
    }
}

// Typed rows as well as those of a file. Only the database knows what it would put there.
TEST_F(Update, SavesABoxWithoutATickAsPeopleSeeIt) {
    run("CREATE TABLE book (id INTEGER PRIMARY KEY, title VARCHAR(40), lent BOOLEAN NOT NULL DEFAULT (0 + "
        "1))");
    const auto stored = [&](const std::string& box, const std::string& column) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes "
            "name=id dbname=\"book.id\")column=(type=char(40) update=yes name=title dbname=\"book.title\")"
            "column=(type=long name=lent dbname=\"book.lent\" " +
            column + ") retrieve=\"SELECT id, title, lent FROM book\" update=\"book\" updatewhere=0)\r\n" +
            "column(band=detail id=3 name=lent x=\"4\" y=\"2\" height=\"16\" width=\"90\" " + box + ")\r\n");
        EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        EXPECT_EQ(running.retrieve(), 0) << zveLastMessage(running.control);
        const long typed = running.send(ZVEM_INSERT_ROW);
        running.send(ZVEM_INSERT_ROW);  // in which nobody types
        zveSetItemString(running.control, typed, 2, "typed");
        const std::string rows = folder / "rows.txt";
        std::ofstream(rows) << "\timported\t\n";
        EXPECT_EQ(running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(rows.c_str())), 1);
        // What fails leaves the rows as they were.
        run("CREATE TRIGGER full BEFORE INSERT ON book WHEN new.title = 'imported' BEGIN "
            "SELECT raise(ABORT, 'full'); END");
        EXPECT_EQ(running.send(ZVEM_UPDATE), -1);
        EXPECT_EQ(running.text(typed, 3), "");
        run("DROP TRIGGER full");
        EXPECT_EQ(running.send(ZVEM_UPDATE), 2) << zveLastMessage(running.control);
        const std::string shown = running.text(typed, 3) + running.text(3, 3);
        run("DELETE FROM book");
        return shown;
    };
    const std::string states = "checkbox.on=\"1\" checkbox.off=\"0\" ";
    for (const auto& [box, column, shown] : std::initializer_list<std::array<const char*, 3>>{
             {"tabsequence=10", "update=yes", "00"},
             {"tabsequence=10 checkbox.other=\"2\" checkbox.threestates=yes", "update=yes", "00"},
             // Nothing is an answer of its own there.
             {"tabsequence=10 checkbox.other=\"\" checkbox.threestates=yes", "update=yes", "11"},
             // Nobody can answer.
             {"tabsequence=0", "update=yes", "11"},
             {"tabsequence=10 protect=\"1\"", "update=yes", "11"},
             {"tabsequence=10 visible=\"0\"", "update=yes", "11"},
             {"tabsequence=10", "update=no", "11"}})
        EXPECT_EQ(stored(states + box, column), shown) << box << ' ' << column;
}

TEST_F(Update, TakesABoxThatAFileLeavesEmptyForNoAnswer) {
    for (const auto& [byItself, saved] : {std::pair("'Y'", "|Y|Y"), {"('Y' || '')", "|Y|N"}}) {
        run(std::string(
                "CREATE TABLE call (id INTEGER PRIMARY KEY, fitter VARCHAR(40), paid CHAR(1) DEFAULT ") +
            byItself + ")");
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes "
            "name=id dbname=\"call.id\")column=(type=char(40) update=yes name=fitter dbname=\"call.fitter\")"
            "column=(type=char(1) update=yes name=paid dbname=\"call.paid\") "
            "retrieve=\"SELECT id, fitter, paid FROM call\" update=\"call\" updatewhere=0)\r\n"
            "column(band=detail id=3 name=paid x=\"4\" y=\"2\" height=\"16\" width=\"90\" tabsequence=10 "
            "checkbox.on=\"Y\" checkbox.off=\"N\")\r\n");
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        const std::string rows = folder / "rows.csv";
        for (const char* content : {"fitter,paid\nAnna,\nBruno,Y\n", "fitter\nCarla\n"}) {
            std::ofstream(rows) << content;
            EXPECT_GT(running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(rows.c_str())), 0);
        }
        EXPECT_EQ(running.send(ZVEM_UPDATE), 3) << zveLastMessage(running.control);
        EXPECT_EQ(running.retrieve(), 3);
        EXPECT_EQ(running.text(1, 3) + '|' + running.text(2, 3) + '|' + running.text(3, 3), saved)
            << byItself;
        run("DROP TABLE call");
    }
}

TEST_F(Update, AsksNothingOfHiddenRowsThatNobodyCanAnswer) {
    run("CREATE TABLE book (id INTEGER PRIMARY KEY, title VARCHAR(40), lent BOOLEAN DEFAULT (0 + 1))");
    for (const auto& [field, shown] : {std::pair("checkbox.on=\"1\" checkbox.off=\"0\"", "0"),
                                       {"checkbox.on=\"1\" checkbox.off=\"0\" protect=\"1\"", "1"},
                                       {"checkbox.on=\"1\" checkbox.off=\"0\" visible=\"0\"", "1"},
                                       {"edit.required=yes protect=\"1\"", "1"}}) {
        SCOPED_TRACE(field);
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes name=id "
            "dbname=\"book.id\")column=(type=char(40) update=yes name=title dbname=\"book.title\")"
            "column=(type=long update=yes name=lent dbname=\"book.lent\")"
            "retrieve=\"SELECT id, title, lent FROM book\" update=\"book\" updatewhere=0)\r\n"
            "column(band=detail id=3 name=lent tabsequence=10 x=\"4\" y=\"2\" height=\"16\" width=\"90\" " +
            std::string(field) + ")\r\n");
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        ASSERT_EQ(running.retrieve(), 0);
        zveSetItemString(running.control, running.send(ZVEM_INSERT_ROW), 2, "new");
        running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("title = 'old'"));
        EXPECT_EQ(running.send(ZVEM_FILTER), 0);
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(""));
        running.send(ZVEM_FILTER);
        EXPECT_EQ(running.retrieve(), 1);
        EXPECT_EQ(running.text(1, 3), shown);
        run("DELETE FROM book");
    }
}

// A refusal that names nothing would come again with each later update.
TEST_F(Update, ShowsARefusedRowThatAFilterHides) {
    const auto running = open("updatewhere=0");
    run("DELETE FROM \"order stock\" WHERE id = 2");
    zveSetItemString(running->control, 2, 2, "ours");
    running->send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("id <> 2"));
    running->send(ZVEM_FILTER);
    ASSERT_EQ(running->send(ZVEM_ROW_COUNT), 2);
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_TRUE(zveLastMessage(running->control).starts_with("Row 2: "));
    EXPECT_EQ(running->text(running->send(ZVEM_CURRENT_ROW), 2), "ours");
}

// One that somebody else changed is another matter.
TEST_F(Update, TakesADeletionForDoneWhoseRowIsGone) {
    const auto running = open("updatewhere=1");
    run("DELETE FROM \"order stock\" WHERE id = 1");
    run("UPDATE \"order stock\" SET price = 121 WHERE id = 3");
    zveSetItemString(running->control, 2, 2, "ours");
    running->send(ZVEM_DELETE_ROW, 1);
    EXPECT_EQ(running->send(ZVEM_UPDATE), 2) << zveLastMessage(running->control);
    running->send(ZVEM_DELETE_ROW, 2);
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_EQ(table(), "2 ours 0.1 - b; 3 chairs 121 2023-01-01 c");
}

// Nobody said how many decimals it has.
TEST_F(Update, KeepsTheDecimalsOfAColumnWithoutScale) {
    run("DROP TABLE \"order stock\"");
    run("CREATE TABLE \"order stock\" (id INTEGER PRIMARY KEY, \"group\" TEXT, price NUMERIC, since DATE)");
    run("INSERT INTO \"order stock\" VALUES (1, 'a', 2.5, NULL)");
    std::string error;
    const std::string described =
        zveSyntaxFromSQL(other, "SELECT id, price FROM \"order stock\"", {}, "style(type=tabular)", error);
    const std::string narrow =
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long key=yes name=id "
        "dbname=\"id\")"
        "column=(type=decimal(0) update=yes name=price dbname=\"price\") retrieve=\"SELECT id, price FROM "
        "~\"order stock~\"\" update=\"order stock\" updatewhere=1)\r\n";
    for (const std::string& source : {described, narrow}) {
        const Running running(source);
        EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        EXPECT_EQ(running.retrieve(), 1) << error;
        EXPECT_EQ(running.text(1, 2), "2.5");
    }
}

// It computes with doubles: 0.1 + 0.2 is a bit more than 0.3 there.
TEST_F(Update, FindsAnAmountThatTheDatabaseComputed) {
    run("UPDATE \"order stock\" SET price = 0.1 + 0.2 WHERE id = 2");
    const auto running = open("updatewhere=1"), late = open("updatewhere=1");
    EXPECT_EQ(running->text(2, 3), "0.3");
    for (const auto& each : {&running, &late}) zveSetItemString((*each)->control, 2, 3, "0.31");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_LT(late->send(ZVEM_UPDATE), 0);
}

// Such as a number of an account.
TEST_F(Update, TellsWhenTheDatabaseWouldShortenANumber) {
    const std::string before = table();
    const auto running = open("updatewhere=1");
    zveSetItemString(running->control, 2, 3, "12345678901234567890");
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_EQ(zveLastMessage(running->control),
              "Row 2: The database doesn't keep all digits of 12345678901234567890.");
    EXPECT_EQ(running->text(2, 3), "12345678901234567890");
    EXPECT_EQ(table(), before);
    zveSetItemString(running->control, 2, 3, "1234567890123.45");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1);
}

// A slip in many tables: SQLite knows no such type, and takes what it can for a number.
TEST_F(Update, TellsWhenTheDatabaseWouldTakeACodeForANumber) {
    run("CREATE TABLE part (id INTEGER PRIMARY KEY, code STRING, price DECIMAL(9, 2))");
    run("INSERT INTO part VALUES (1, 'A12', 2.5)");
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long key=yes name=id "
        "dbname=\"id\")column=(type=char(20) update=yes name=code dbname=\"code\")"
        "column=(type=char(20) update=yes name=price dbname=\"price\") "
        "retrieve=\"SELECT id, code, price FROM part\" update=\"part\")\r\n");
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    EXPECT_EQ(running.retrieve(), 1) << zveLastMessage(running.control);
    for (const std::string code : {"00456", "1e5"}) {
        zveSetItemString(running.control, 1, 2, code.c_str());
        EXPECT_LT(running.send(ZVEM_UPDATE), 0);
        EXPECT_EQ(zveLastMessage(running.control),
                  "Row 1: The database doesn't keep all digits of " + code + '.');
        EXPECT_EQ(running.text(1, 2), code);
    }
    for (const char* code : {"456", "A013", "1.5"}) {
        zveSetItemString(running.control, 1, 2, code);
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        EXPECT_EQ(running.text(1, 2), code);
    }
    zveSetItemString(running.control, 1, 3, "3.50");  // the same amount to the table
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    // So is "CURRENCY", which is no type either.
    for (const auto& [typed, amount] : std::initializer_list<std::pair<const char*, const char*>>{
             {"3.50", "3.5"}, {"1000.00", "1000"}, {".25", "0.25"}, {"12 ", "12"}, {"100", "100"}}) {
        zveSetItemString(running.control, 1, 2, typed);
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        EXPECT_EQ(running.text(1, 2), amount);
    }
}

// As an object says it that was made where sums have any number of decimals.
TEST_F(Update, KeepsTheDigitsThatATotalHas) {
    run("CREATE TABLE total (id INTEGER PRIMARY KEY, amount NUMERIC)");
    run("INSERT INTO total VALUES (1, 3675.480000000005)");
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long key=yes name=id "
        "dbname=\"id\")"
        "column=(type=decimal(16) update=yes updatewhereclause=yes name=amount dbname=\"amount\") "
        "retrieve=\"SELECT id, amount FROM total\" update=\"total\" updatewhere=1)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    EXPECT_EQ(running.retrieve(), 1);
    EXPECT_EQ(running.text(1, 2), "3675.48");
    zveSetItemString(running.control, 1, 2, "3675.5");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
}

// The row keeps what the object doesn't show, and others refer to it.
TEST_F(Update, ChangesKeysWithoutLosingTheirRows) {
    run("CREATE TABLE note (id INTEGER REFERENCES \"order stock\" ON DELETE CASCADE ON UPDATE CASCADE)");
    run("INSERT INTO note VALUES (1)");
    for (const char* options : {"updatekeyinplace=yes", "updatekeyinplace=no"})
        for (const char* id : {"key=yes update=yes", "key=yes identity=yes"}) {
            SCOPED_TRACE(std::string(options) + ' ' + id);
            const auto running = open(options, id);
            // The first two take each other's.
            const std::pair<long, long> keys[] = {{1, 2}, {2, 1}, {3, 10}};
            for (const auto& [row, key] : keys)
                zveSetItemLong(running->control, row, 1, static_cast<int>(key));
            EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
            EXPECT_EQ(table(), "1 - 0.1 - b; 2 lamps 39.9 2024-05-31 a; 10 chairs 120 2023-01-01 c");
            for (const auto& [row, key] : keys)
                zveSetItemLong(running->control, row, 1, static_cast<int>(row));
            EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
            EXPECT_EQ(table(), "1 lamps 39.9 2024-05-31 a; 2 - 0.1 - b; 3 chairs 120 2023-01-01 c");
        }
    KX_DBROW notes;
    EXPECT_TRUE(kxvmDbPrepare(other, "SELECT count(*) FROM note WHERE id = 1") && kxvmDbExecute(other) &&
                kxvmDbFetch(other, notes));
    kxvmDbRollback(other);
    EXPECT_EQ(notes, KX_DBROW{std::int64_t{1}}) << "it followed its row there and back";
    const auto running = open("updatewhere=0", "key=yes");
    zveSetItemLong(running->control, 1, 1, 10);
    EXPECT_LT(running->send(ZVEM_UPDATE), 0) << "its key isn't for being changed";

    run("CREATE TABLE line (bill INT, place INT CHECK (place < 100), PRIMARY KEY (bill, place))");
    run("INSERT INTO line VALUES (40001, 1), (40001, 2)");
    const Running lines(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes update=yes name=bill dbname=\"line.bill\")"
        "column=(type=long key=yes update=yes name=place dbname=\"line.place\") "
        "retrieve=\"SELECT bill, place FROM line\" update=\"line\" updatewhere=0)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*lines.db, {.database = file}));
    EXPECT_EQ(lines.retrieve(), 2);
    for (const int row : {1, 2}) zveSetItemLong(lines.control, row, 2, 3 - row);
    EXPECT_EQ(lines.send(ZVEM_UPDATE), 2) << zveLastMessage(lines.control);
}

TEST_F(Update, LetsTextsAsKeysChangePlacesOnlyWhileAllRowsAreThere) {
    run("CREATE TABLE place (code VARCHAR(9) PRIMARY KEY, name TEXT, note TEXT DEFAULT 'new', "
        "size INT AS (length(name)))");
    run("INSERT INTO place VALUES ('a', 'first', 'first'), ('b', 'second', 'second'), ('c', 'third', "
        "'third')");
    const auto turn = [&](const std::string& inPlace, const std::string& meanwhile) {
        const Running places(
            "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
            "table(column=(type=char(9) key=yes update=yes name=code dbname=\"code\")"
            "column=(type=char(9) update=yes name=name dbname=\"name\")"
            " retrieve=\"SELECT code, name FROM place ORDER BY code\" update=\"place\" updatewhere=0"
            " updatekeyinplace=" +
            inPlace + ")\r\n");
        EXPECT_TRUE(kxvmDbConnect(*places.db, {.database = file}));
        EXPECT_EQ(places.retrieve(), 3);
        const std::string next[] = {places.text(2, 1), places.text(3, 1), places.text(1, 1)};
        for (const int row : {1, 2, 3}) zveSetItemString(places.control, row, 1, next[row - 1].c_str());
        if (!meanwhile.empty()) run(meanwhile);
        const long saved = places.send(ZVEM_UPDATE);
        places.retrieve();
        return std::to_string(saved) + ' ' + places.text(1, 2) + ' ' + places.text(2, 2);
    };
    EXPECT_EQ(turn("no", ""), "3 third first");
    KX_DBROW lost;
    EXPECT_TRUE(kxvmDbPrepare(other, "SELECT count(*) FROM place WHERE note IS NOT name") &&
                kxvmDbExecute(other) && kxvmDbFetch(other, lost));
    kxvmDbRollback(other);
    EXPECT_EQ(lost, KX_DBROW{std::int64_t{0}}) << "what the object doesn't show goes with its row";
    EXPECT_EQ(turn("yes", "DELETE FROM place WHERE code = 'a'"), "-1 first second");
    run("INSERT INTO place VALUES ('a', 'third', 'third')");
    EXPECT_EQ(turn("no", "UPDATE place SET name = name || '!'"), "3 second! third!");
    run("CREATE TABLE seat (place REFERENCES place ON DELETE CASCADE ON UPDATE CASCADE)");
    run("INSERT INTO seat VALUES ('a'), ('b'), ('c')");
    EXPECT_EQ(turn("no", ""), "-1 second! third!");
    KX_DBROW seats;
    EXPECT_TRUE(kxvmDbPrepare(other, "SELECT count(*) FROM seat") && kxvmDbExecute(other) &&
                kxvmDbFetch(other, seats));
    kxvmDbRollback(other);
    EXPECT_EQ(seats, KX_DBROW{std::int64_t{3}}) << "they would go with the row";
}

// What the database then does to the others is nobody else's change.
TEST_F(Update, DeletesARowToWhichOthersRefer) {
    run("CREATE TABLE staff (id INTEGER PRIMARY KEY, boss INT REFERENCES staff ON DELETE SET NULL, note "
        "TEXT)");
    run("INSERT INTO staff VALUES (1, NULL, 'a'), (2, 1, 'b'), (3, 1, 'c')");
    for (const int where : {1, 2}) {
        run("UPDATE staff SET boss = (SELECT min(id) FROM staff) WHERE boss IS NULL AND id = 3");
        const Running staff(
            "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
            "table(column=(type=long key=yes name=id dbname=\"id\")"
            "column=(type=long update=yes updatewhereclause=yes name=boss dbname=\"boss\")"
            "column=(type=char(9) update=yes updatewhereclause=yes name=note dbname=\"note\") "
            "retrieve=\"SELECT id, boss, note FROM staff ORDER BY id\" update=\"staff\" updatewhere=" +
            std::to_string(where) + ")\r\n");
        EXPECT_TRUE(kxvmDbConnect(*staff.db, {.database = file}));
        EXPECT_EQ(staff.retrieve(), 4 - where);
        staff.send(ZVEM_DELETE_ROW, 1);
        zveSetItemString(staff.control, 1, 3, "new");
        EXPECT_EQ(staff.send(ZVEM_UPDATE), 2) << zveLastMessage(staff.control);
        EXPECT_EQ(staff.text(1, 2), "");
    }
}

// As the next retrieval would show them, but for marks, which are nowhere else.
TEST_F(Update, ShowsWhatJoinedTablesAndExpressionsHaveForTheSavedValues) {
    run("CREATE TABLE article (code TEXT PRIMARY KEY, price DECIMAL(8,2))");
    run("CREATE TABLE line (id INTEGER PRIMARY KEY, code TEXT, pieces INT)");
    run("INSERT INTO article VALUES ('pen', 1.5), ('ink', 4)");
    run("INSERT INTO line VALUES (1, 'pen', 2), (2, 'pen', 3), (9, 'pen', 90)");
    const Running lines(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes identity=yes name=id dbname=\"line.id\")"
        "column=(type=char(9) update=yes updatewhereclause=yes name=code dbname=\"line.code\")"
        "column=(type=long update=yes updatewhereclause=yes name=pieces dbname=\"line.pieces\")"
        "column=(type=decimal(2) name=price dbname=\"article.price\")"
        "column=(type=number name=total dbname=\"total\")column=(type=long name=chosen dbname=\"chosen\")"
        "column=(type=long name=soFar dbname=\"soFar\")"
        "retrieve=\"SELECT l.id, l.code, pieces, a.price, pieces * a.price AS total, 0 AS chosen, "
        "sum(pieces) OVER (ORDER BY l.id) AS soFar FROM line l"
        " LEFT JOIN article a ON a.code = l.code WHERE l.id = 1 OR pieces < :most ORDER BY l.id\""
        " arguments=((\"most\", number)) update=\"line\" updatewhere=1)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*lines.db, {.database = file}));
    EXPECT_EQ(lines.retrieve({std::int64_t{50}}), 2);
    zveSetItemString(lines.control, 1, 2, "ink");
    zveSetItemString(lines.control, 1, 6, "1");
    zveSetItemString(lines.control, 2, 2, "gone");
    lines.send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(lines.control, 3, 2, "ink");
    zveSetItemString(lines.control, 3, 3, "7");
    EXPECT_EQ(lines.send(ZVEM_UPDATE), 3) << zveLastMessage(lines.control);
    std::string shown;
    for (long row = 1; row <= 3; ++row)
        for (const int column : {2, 4, 5, 6, 7})
            shown += lines.text(row, column) + (column == 7 ? "; " : " ");
    EXPECT_EQ(shown, "ink 4 8 1 2; gone   0 5; ink 4 28 0 ; ");
    EXPECT_EQ(Changes(lines), 0);
}

// Objects may say that the sire's name is saved, too, though both names are the same column.
TEST_F(Update, GivesNoRowTheValuesOfAnotherThatShowsBesideIt) {
    run("CREATE TABLE dog (id INTEGER PRIMARY KEY, name TEXT, sire INT)");
    run("INSERT INTO dog VALUES (1, 'Rex', NULL), (2, 'Hector', 1)");
    const Running dogs(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes name=id dbname=\"dog.id\")"
        "column=(type=char(9) update=yes updatewhereclause=yes name=name dbname=\"dog.name\")"
        "column=(type=char(9) update=yes updatewhereclause=yes name=sire_name dbname=\"dog.name\")"
        "retrieve=\"SELECT dog.id, dog.name, sire.name FROM dog JOIN dog sire ON sire.id = dog.sire\""
        " update=\"dog\" updatewhere=1)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*dogs.db, {.database = file}));
    EXPECT_EQ(dogs.retrieve(), 1);
    zveSetItemString(dogs.control, 1, 2, "Hasso");
    EXPECT_EQ(dogs.send(ZVEM_UPDATE), 1) << zveLastMessage(dogs.control);
    EXPECT_EQ(dogs.text(1, 2) + ' ' + dogs.text(1, 3), "Hasso Rex");
    zveSetItemString(dogs.control, 1, 3, "Rex II");
    EXPECT_LT(dogs.send(ZVEM_UPDATE), 0);
    EXPECT_NE(std::string(zveLastMessage(dogs.control)).find("doesn't save sire_name"), std::string::npos)
        << zveLastMessage(dogs.control);
    EXPECT_EQ(dogs.retrieve(), 1);
    EXPECT_EQ(dogs.text(1, 2) + ' ' + dogs.text(1, 3), "Hasso Rex");
}

TEST_F(Update, TellsThatARowHasNoneOfTheTableThatIsUpdated) {
    run("CREATE TABLE teacher (id INTEGER PRIMARY KEY, name TEXT)");
    run("CREATE TABLE course (id INTEGER PRIMARY KEY, teacher_id INT)");
    run("INSERT INTO course VALUES (1, NULL)");
    const Running courses(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes name=id dbname=\"teacher.id\")"
        "column=(type=char(9) update=yes name=name dbname=\"teacher.name\")"
        "retrieve=\"SELECT t.id, name FROM course LEFT JOIN teacher t ON teacher_id = t.id\""
        " update=\"teacher\" updatewhere=0)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*courses.db, {.database = file}));
    EXPECT_EQ(courses.retrieve(), 1);
    zveSetItemString(courses.control, 1, 2, "Ann");
    EXPECT_LT(courses.send(ZVEM_UPDATE), 0);
    EXPECT_NE(std::string(zveLastMessage(courses.control)).find("No row of teacher belongs to this one"),
              std::string::npos)
        << zveLastMessage(courses.control);
}

// There all values that were retrieved tell the rows apart.
TEST_F(Update, DeletesAndChangesRowsWithoutAKeyWhereSomeReferToOthers) {
    run("CREATE TABLE staff (id INTEGER PRIMARY KEY, boss INT REFERENCES staff)");
    run("INSERT INTO staff VALUES (1, NULL), (2, 1), (3, 1)");
    const Running staff(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=long update=yes updatewhereclause=yes name=id dbname=\"id\")"
        "column=(type=long update=yes updatewhereclause=yes name=boss dbname=\"boss\") "
        "retrieve=\"SELECT id, boss FROM staff ORDER BY id\" update=\"staff\" updatewhere=1)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*staff.db, {.database = file}));
    EXPECT_EQ(staff.retrieve(), 3);
    staff.send(ZVEM_DELETE_ROW, 3);
    zveSetItemString(staff.control, 2, 2, "2");
    EXPECT_EQ(staff.send(ZVEM_UPDATE), 2) << zveLastMessage(staff.control);
}

// Its key is free for others then.
TEST_F(Update, GivesNoRowTheChangesOfOneThatIsGone) {
    const struct {
        const char* what;
        std::function<void(const Running&)> takeKey;
    } cases[] = {
        {"a changed key", [](const Running& running) { zveSetItemLong(running.control, 1, 1, 3); }},
        {"a new row's key",
         [](const Running& running) {
             zveSetItemLong(running.control, running.send(ZVEM_INSERT_ROW, 1), 1, 3);
         }},
        {"the database's own",
         [](const Running& running) {
             zveSetItemString(running.control, running.send(ZVEM_INSERT_ROW, 1), 2, "new");
         }},
    };
    for (const auto& [what, takeKey] : cases) {
        SCOPED_TRACE(what);
        const auto running = open("updatewhere=0", "key=yes update=yes");
        zveSetItemString(running->control, 3, 2, "of the third");
        takeKey(*running);
        run("DELETE FROM \"order stock\" WHERE id = 3");
        const std::string before = table();
        EXPECT_LT(running->send(ZVEM_UPDATE), 0);
        EXPECT_EQ(table(), before);
        run("INSERT OR REPLACE INTO \"order stock\" VALUES (3, 'chairs', 120, '2023-01-01', 'c')");
    }
}

TEST_F(Update, FindsANewRowAgainByTheKeyThatTheDatabaseMade) {
    const auto running = open("updatewhere=1", "key=yes");
    const long added = running->send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running->control, added, 2, "new");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(added, 1), "4");
    zveSetItemString(running->control, added, 2, "changed");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
}

// A date with a time, as other programs may have written it.
TEST_F(Update, FindsARowWhoseDateHasAnotherForm) {
    run("UPDATE \"order stock\" SET since = '2023-01-01 00:00:00' WHERE id = 3");
    const auto running = open("updatewhere=1");
    EXPECT_EQ(running->text(3, 4), "2023-01-01");
    zveSetItemString(running->control, 3, 2, "changed");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
}

// Nothing says what its columns hold, and a column may take capitals for small letters.
TEST_F(Update, FindsTheRowsOfATableWithoutTypes) {
    run("DROP TABLE \"order stock\"");
    run("CREATE TABLE \"order stock\" (id INTEGER PRIMARY KEY, \"group\" COLLATE NOCASE, price, since)");
    run("INSERT INTO \"order stock\" VALUES (1, 'a', 39.9, NULL), (2, 'b', 2, '2024-05-31'), (3, 'c', 3, "
        "NULL)");
    const auto running = open("updatewhere=1");
    for (const long row : {1, 2}) zveSetItemString(running->control, row, 4, "2020-02-29");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 2) << zveLastMessage(running->control);
    zveSetItemString(running->control, 3, 4, "2020-02-29");
    run("UPDATE \"order stock\" SET \"group\" = 'C' WHERE id = 3");
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
}

TEST_F(Update, TellsWhatTheDatabaseRefuses) {
    run("CREATE UNIQUE INDEX one ON \"order stock\" (\"group\")");
    const auto running = open("updatewhere=0");
    zveSetItemString(running->control, 1, 2, "tables");
    zveSetItemString(running->control, 2, 2, "chairs");
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_NE(zveLastMessage(running->control).find("UNIQUE"), std::string::npos);
    EXPECT_EQ(running->send(ZVEM_CURRENT_ROW), 2);
    EXPECT_EQ(Changes(*running), 2);

    const auto keyless = open("updatewhere=0", "");
    zveSetItemString(keyless->control, 1, 2, "x");
    EXPECT_LT(keyless->send(ZVEM_UPDATE), 0);  // it would have changed all rows

    run("CREATE TABLE note (id INTEGER REFERENCES \"order stock\" (id))");
    run("INSERT INTO note VALUES (2)");
    const auto referenced = open("updatewhere=0");
    referenced->send(ZVEM_DELETE_ROW, 1);
    referenced->send(ZVEM_DELETE_ROW, 1);
    EXPECT_LT(referenced->send(ZVEM_UPDATE), 0);
    EXPECT_EQ(referenced->send(ZVEM_CURRENT_ROW), 1);
    EXPECT_EQ(referenced->text(1, 1), "2");
    EXPECT_EQ(referenced->send(ZVEM_UPDATE), 1);  // of the other one
}

TEST_F(Update, LeadsToTheColumnThatTheDatabaseNames) {
    run("CREATE UNIQUE INDEX one ON \"order stock\" (price)");
    const Running running(ObjectWith("updatewhere=0") +
                          "column(band=detail id=2 tabsequence=10 x=\"2\" height=\"16\" width=\"50\")\r\n"
                          "column(band=detail id=3 tabsequence=20 x=\"60\" height=\"16\" width=\"50\")\r\n");
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 3);
    zveSetItemString(running.control, 2, 3, "39.9");
    EXPECT_LT(running.send(ZVEM_UPDATE), 0);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 3) << zveLastMessage(running.control);
}

TEST_F(Update, LeadsToTheNamedColumnThoughAnotherIsCalledLikeTheTable) {
    run("CREATE TABLE price (id INTEGER PRIMARY KEY, price INT, code VARCHAR(9) UNIQUE)");
    run("INSERT INTO price VALUES (1, 10, 'A'), (2, 20, 'B')");
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=long key=yes name=id dbname=\"price.id\")"
        "column=(type=long update=yes name=price dbname=\"price.price\")"
        "column=(type=char(9) update=yes name=code dbname=\"price.code\")"
        " retrieve=\"SELECT id, price, code FROM price ORDER BY id\" update=\"price\" updatewhere=0)\n"
        "column(band=detail id=2 tabsequence=10 x=\"2\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=3 tabsequence=20 x=\"60\" height=\"16\" width=\"50\")\n");
    EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
    ASSERT_EQ(running.retrieve(), 2);
    zveSetItemString(running.control, 2, 3, "A");
    EXPECT_LT(running.send(ZVEM_UPDATE), 0);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 3) << zveLastMessage(running.control);
}

TEST_F(Update, LeadsToAChangedCellWhereTheDatabaseNamesNoColumn) {
    run("CREATE TABLE member (id INTEGER PRIMARY KEY, town TEXT, name TEXT, fee INT, "
        "CONSTRAINT member_fee_check CHECK (fee < 1000), CONSTRAINT short CHECK (length(name) < 9))");
    run("INSERT INTO member VALUES (1, 'Aachen', 'Ada', 10), (2, 'Bonn', 'Ben', 20)");
    std::string source =
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=long key=yes name=id dbname=\"member.id\")"
        "column=(type=char(20) update=yes name=town dbname=\"member.town\")"
        "column=(type=char(20) update=yes name=name dbname=\"member.name\")"
        "column=(type=long update=yes name=fee dbname=\"member.fee\")"
        " retrieve=\"SELECT id, town, name, fee FROM member ORDER BY id\" update=\"member\" updatewhere=0)\n";
    for (const char* id : {"2", "3", "4"})
        source += std::string("column(band=detail id=") + id + " tabsequence=" + id + "0 x=\"" + id +
                  "0\" height=\"16\" width=\"9\")\n";
    const struct {
        std::vector<std::pair<int, const char*>> typed;
        int column;
    } cases[] = {{{{4, "5000"}}, 4}, {{{2, "Bern"}, {4, "5000"}}, 4}, {{{3, "Ben the Long"}}, 3}};
    for (const auto& [typed, column] : cases) {
        const Running running(source);
        EXPECT_TRUE(kxvmDbConnect(*running.db, {.database = file}));
        ASSERT_EQ(running.retrieve(), 2);
        for (const auto& [place, text] : typed) zveSetItemString(running.control, 2, place, text);
        zveSetCurrentCell(running.control, 1, 2);
        EXPECT_LT(running.send(ZVEM_UPDATE), 0);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
        EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), column) << zveLastMessage(running.control);
    }
}

TEST_F(Update, TellsWhenATableLeavesANewRowOut) {
    run("CREATE TRIGGER rule BEFORE INSERT ON \"order stock\" BEGIN "
        "INSERT INTO \"order stock\" SELECT 9, new.\"group\", 1, NULL, '' WHERE new.\"group\" = 'elsewhere';"
        "SELECT RAISE(IGNORE); END");
    const std::string before = table();
    for (const std::string id : {"key=yes identity=yes", "key=yes update=yes"})
        for (const std::string label : {"nowhere", "elsewhere"}) {
            SCOPED_TRACE(id + ' ' + label);
            const auto running = open("updatewhere=0", id);
            const long added = running->send(ZVEM_INSERT_ROW, 0);
            const bool isThere = label == "elsewhere";
            // The third row has a key of its own.
            if (id.ends_with("update=yes")) zveSetItemLong(running->control, added, 1, isThere ? 9 : 3);
            zveSetItemString(running->control, added, 2, label.c_str());
            EXPECT_EQ(running->send(ZVEM_UPDATE) == 1, isThere) << zveLastMessage(running->control);
            EXPECT_EQ(Changes(*running), isThere ? 0 : 1);
            EXPECT_EQ(table() != before, isThere);
            run("DELETE FROM \"order stock\" WHERE id = 9");
        }
}

// The ids of the rows, as SQL filters and sorts them.
std::string InOrder(const std::map<std::string, std::string>& rows, const std::string& filter,
                    const std::string& order) {
    KX_TRANSACTION db;
    KX_DBROW ids(1);
    std::string list;
    for (const auto& [id, label] : rows) list += (list.empty() ? "[[" : ",[") + id + ",\"" + label + "\"]";
    const std::string sql =
        "SELECT group_concat(id, ' ') || ' ' FROM (SELECT value ->> 0 AS id, value ->> 1 AS label FROM "
        "json_each(?) WHERE " +
        (filter.empty() ? "1" : filter) + " ORDER BY label " + (order.ends_with('D') ? "DESC" : "") +
        ", id DESC)";
    EXPECT_TRUE(kxvmDbConnect(db, {.database = ":memory:", .create = true}) && kxvmDbPrepare(db, sql) &&
                kxvmDbExecute(db, {list + ']'}) && kxvmDbFetch(db, ids))
        << db.errorText;
    const auto* const text = std::get_if<std::string>(&ids[0]);
    return text ? *text : "";
}

// Whatever is done to the rows, the table is the same afterwards as when it is done in SQL.
TEST_F(Update, AgreesWithSqlAfterAnyEdits) {
    std::mt19937 random(12);
    const auto running = open("updatewhere=1", "key=yes update=yes");
    std::map<std::string, std::string> rows{{"1", "lamps"}, {"2", ""}, {"3", "chairs"}};
    int next = 100;
    for (int step = 0; step < 1500; ++step) {
        const long count = running->send(ZVEM_ROW_COUNT);
        const long row = count ? static_cast<long>(random() % static_cast<unsigned>(count)) + 1 : 0;
        const std::string text = "t" + std::to_string(random() % 50), id = std::to_string(next);
        const unsigned what = random() % 12;
        if (what < 3) {
            const long added = running->send(ZVEM_INSERT_ROW, row);
            zveSetItemString(running->control, added, 1, id.c_str());
            zveSetItemString(running->control, added, 2, text.c_str());
            rows[id] = text, ++next;
        } else if (what < 7 && row) {
            zveSetItemString(running->control, row, 2, text.c_str());
            rows[running->text(row, 1)] = text;
        } else if (what == 7 && count > 1 && random() % 2) {  // two rows take each other's keys
            const long other = row % count + 1;
            const std::string one = running->text(row, 1), two = running->text(other, 1);
            std::swap(rows[one], rows[two]);
            zveSetItemString(running->control, row, 1, two.c_str());
            zveSetItemString(running->control, other, 1, one.c_str());
        } else if (what == 7 && row) {
            rows[id] = rows[running->text(row, 1)], ++next;
            rows.erase(running->text(row, 1));
            zveSetItemString(running->control, row, 1, id.c_str());
        } else if (what < 10 && row) {
            rows.erase(running->text(row, 1));
            running->send(ZVEM_DELETE_ROW, row);
        } else if (what == 10) {
            const std::string order = random() % 2 ? "label A" : "label D";
            const std::string filter = random() % 2 ? "label > 't3'" : "";
            running->send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>((order + " id D").c_str()));
            running->send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(filter.c_str()));
            running->send(random() % 2 ? ZVEM_SORT : ZVEM_FILTER);
            running->send(ZVEM_FILTER);
            std::string ids;
            for (long shown = 1; shown <= running->send(ZVEM_ROW_COUNT); ++shown)
                ids += running->text(shown, 1) + ' ';
            ASSERT_EQ(ids, InOrder(rows, filter, order));
        } else if (random() % 10 == 0) {
            ASSERT_GE(running->send(ZVEM_UPDATE), 0) << zveLastMessage(running->control);
            ASSERT_EQ(Changes(*running), 0);
        }
    }
    ASSERT_GE(running->send(ZVEM_UPDATE), 0) << zveLastMessage(running->control);
    std::map<std::string, std::string> stored;
    KX_DBROW row;
    ASSERT_TRUE(kxvmDbPrepare(other, "SELECT CAST(id AS TEXT), ifnull(\"group\", '') FROM \"order stock\"") &&
                kxvmDbExecute(other));
    while (kxvmDbFetch(other, row)) stored[std::get<std::string>(row[0])] = std::get<std::string>(row[1]);
    EXPECT_EQ(stored, rows);
}

TEST_F(Update, IsWholeOrNothingWhateverHappensMeanwhile) {
    struct {
        const char* name;
        std::function<bool(Running&)> act;
        bool isSaved;
    } const happenings[] = {
        {"stop", [](Running&) { return pressCancel(); }, false},
        {"destroy", [](Running& running) { return DestroyWindow(running.control), true; }, false},
        {"roll back", [](Running& running) { return kxvmDbRollback(*running.db), true; }, false},
        {"disconnect", [](Running& running) { return kxvmDbDisconnect(*running.db), true; }, false},
        {"delete the transaction",
         [](Running& running) {
             running.send(ZVEM_TRANSACTION_GONE, reinterpret_cast<LPARAM>(running.db.get()));
             running.db.reset();
             return true;
         },
         false},
        {"other wishes",
         [](Running& running) {
             EXPECT_LT(running.send(ZVEM_DELETE_ROW, 1), 0);
             EXPECT_LT(running.send(ZVEM_UPDATE), 0);
             EXPECT_LT(zveSetItemString(running.control, 1, 2, "late"), 0);
             EXPECT_FALSE(kxvmDbPrepare(*running.db, "DELETE FROM \"order stock\""));
             EXPECT_FALSE(kxvmDbCommit(*running.db));
             return true;
         },
         true},
    };
    for (const auto& happening : happenings) {
        SCOPED_TRACE(happening.name);
        const auto running = open("updatewhere=0");
        const std::string before = table();
        constexpr int kAdded = 100;
        for (int i = 0; i < kAdded; ++i)
            zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW, 0), 2, "new");
        const AtFirstLook look([&] { return happening.act(*running); });
        const Impatient impatient;
        EXPECT_EQ(running->send(ZVEM_UPDATE), happening.isSaved ? kAdded : -1);
        EXPECT_TRUE(look.happened());
        EXPECT_EQ(std::ranges::count(table(), ';'), happening.isSaved ? 2 + kAdded : 2);
        EXPECT_EQ(Changes(*running), happening.isSaved || !IsWindow(running->control) ? 0 : kAdded);
    }
}

TEST_F(Update, CanBeCancelledAtAnyMoment) {
    const auto running = open("updatewhere=0");
    bool isInTime = true;
    for (int moment = 0; isInTime; ++moment) {
        SCOPED_TRACE(moment);
        ASSERT_LT(moment, 100);
        const std::string before = table();
        zveSetItemString(running->control, 1, 2, std::to_string(moment).c_str());
        {
            const AtFirstLook look(
                [moment, looks = 0]() mutable { return ++looks > moment && pressCancel(); });
            const Impatient impatient;
            isInTime = running->send(ZVEM_UPDATE) < 0;
            EXPECT_EQ(look.happened(), isInTime);
        }
        EXPECT_EQ(table() == before, isInTime);
        EXPECT_EQ(Changes(*running), isInTime);
        EXPECT_EQ(running->send(ZVEM_UPDATE), isInTime) << zveLastMessage(running->control);
    }
}

// Another program holds the database.
TEST_F(Update, WaitsForALockUntilThePersonCancels) {
    const auto running = open("updatewhere=0");
    zveSetItemString(running->control, 1, 2, "new");
    ASSERT_TRUE(kxvmDbBeginTrans(other));
    const Impatient impatient;
    const auto duringTheWait = [](const std::function<bool()>& act) {
        return [act, looks = 0]() mutable { return ++looks > 3 && act(); };
    };
    {
        const AtFirstLook look(duringTheWait(pressCancel));
        EXPECT_EQ(running->send(ZVEM_UPDATE), -1);
        EXPECT_TRUE(look.happened());
        EXPECT_EQ(zveLastMessage(running->control), "The work was stopped.");
        EXPECT_EQ(Changes(*running), 1);
    }
    const AtFirstLook look(duringTheWait([&] { return kxvmDbRollback(other); }));
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_TRUE(look.happened());
}

}  // namespace
