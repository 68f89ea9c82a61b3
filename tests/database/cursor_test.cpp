/*
 * Runs read cursors against a real SQLite file and checks what they deliver, what they lock and
 * how they end. CursorTest connects and fills a table; a test then opens a cursor and passes it
 * with a Writer to kxvmDbFetchRows, which hands over the cells of a row and then calls endRow. The
 * answer of endRow decides whether fetching goes on, so tests pause a read, or disturb it midway,
 * through Writer::afterRow. kxvmDbWhileWaiting offers a similar hook for the time in which the
 * database works without a row to show. Whether a lock is left behind shows in othersCanWrite,
 * which uses a connection of its own.
 */
#include "database/cursor.h"
#include "database/quoting.h"
#include "database/reads.h"

#include "tests/temporary_folder.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

// Follows the primary key, so rows can come one by one without a sort.
constexpr const char* kAllRows = "SELECT id, name FROM pay ORDER BY id";
// Has to sort 200 * 200 * 200 = 8,000,000 combinations before its first row, which leaves time to
// interrupt it while there is none.
constexpr const char* kLongSort =
    "SELECT a.id, a.name || b.name || c.id AS n FROM pay a, pay b, pay c ORDER BY n";

// Writes each row down as text, and then does what the test wants.
class Writer : public IKX_DBSINK {
  public:
    std::vector<std::string> rows;
    // Called once the row is in `rows`, so rows.size() already counts it. False pauses the read.
    std::function<bool()> afterRow = [] { return true; };

    void addNull() override { row += "null|"; }
    void addInteger(std::int64_t number) override { row += std::to_string(number) + "|"; }
    // The tilde tells a real from an integer in the text: 0.5 becomes "~0.500000|".
    void addReal(double number) override { row += "~" + std::to_string(number) + "|"; }
    // Blobs arrive here as well. Appending the view keeps zero bytes, which a C string would lose.
    void addText(std::string_view text) override { row.append(text) += "|"; }
    bool endRow() override {
        // Leaves `row` empty for the next row, before the callback gets to act.
        rows.push_back(std::exchange(row, {}));
        return afterRow();
    }

  private:
    std::string row;
};

class CursorTest : public testing::Test {
  protected:
    // Declared before the login, which takes its path from it, and before the transaction, so that
    // the folder is destroyed after the transaction.
    TemporaryFolder folder;
    KX_DBLOGIN login{.database = (folder / "pay.db").string(), .create = true};
    // On the heap, so that a test can delete the transaction while a read is running.
    std::unique_ptr<KX_TRANSACTION> db = std::make_unique<KX_TRANSACTION>();

    void SetUp() override {
        ASSERT_TRUE(connected()) << db->errorText;
        ASSERT_TRUE(
            run(*db, "CREATE TABLE pay (id INTEGER PRIMARY KEY, name TEXT, rate DOUBLE, photo BLOB)"));
        // Rows 1 to 200, named Zoë1 to Zoë200, with rate and photo null. The ë takes two bytes in
        // UTF-8.
        ASSERT_TRUE(run(*db,
                        "WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200)"
                        " INSERT INTO pay SELECT i, 'Zoë' || i, NULL, NULL FROM n"));
    }

    // Can be called again after a test has disconnected; an open connection is kept.
    bool connected() { return db->connection || kxvmDbConnect(*db, login); }
    static bool run(KX_TRANSACTION& on, const std::string& sql) {
        return kxvmDbPrepare(on, sql) && kxvmDbExecute(on);
    }
    // A second connection tries to change the same file. Outside WAL mode, a read still open on
    // the first one makes this fail.
    bool othersCanWrite() {
        KX_TRANSACTION other;
        return kxvmDbConnect(other, login) && run(other, "UPDATE pay SET rate = 1");
    }
};

TEST_F(CursorTest, CellsArriveAsTheDatabaseHasThemForTheValuesGiven) {
    ASSERT_TRUE(run(*db, "UPDATE pay SET rate = 0.5, photo = x'410042' WHERE id = 7"));
    // Values go to the question marks in order: the text finds row 7 by its name, the integer row
    // 9 by its id.
    const auto cursor =
        kxvmDbOpen(*db, "SELECT * FROM pay WHERE name = ? OR id = ?", {std::string("Zoë7"), std::int64_t{9}});
    ASSERT_TRUE(cursor) << db->errorText;
    Writer writer;
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_END);
    // The length has to be given because of the zero byte: 2 for the id, 6 for the name, 10 for
    // the rate and 4 for the photo make 22.
    EXPECT_EQ(writer.rows,
              (std::vector<std::string>{std::string("7|Zoë7|~0.500000|A\0B|", 22), "9|Zoë9|null|null|"}));
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_END);
    EXPECT_EQ(writer.rows.size(), 2u) << "a read at its end must not begin again";
}

TEST_F(CursorTest, SeveralReadsAndAWriteRunOnOneTransaction) {
    Writer outer;
    std::size_t inner = 0;
    ASSERT_TRUE(kxvmDbBeginTrans(*db));
    // Each outer row opens a read of three rows on the same transaction, 200 * 3 = 600 in the end.
    // The first 50 rows also update the table that the outer read is still walking through.
    outer.afterRow = [&] {
        const auto nested = kxvmDbOpen(*db, "SELECT id FROM pay WHERE id <= ?", {std::int64_t{3}});
        Writer rows;
        EXPECT_EQ(kxvmDbFetchRows(*nested, rows), KXDB_END);
        inner += rows.rows.size();
        const bool written =
            outer.rows.size() > 50 || run(*db, "UPDATE pay SET rate = coalesce(rate, 0) + 1");
        EXPECT_TRUE(written) << db->errorText;
        // False at row 50 alone: the first fetch stops there for the commit, and the second goes
        // on with row 51.
        return outer.rows.size() != 50;
    };
    const auto cursor = kxvmDbOpen(*db, kAllRows);
    EXPECT_EQ(kxvmDbFetchRows(*cursor, outer), KXDB_MORE);
    EXPECT_TRUE(kxvmDbCommit(*db)) << db->errorText;
    EXPECT_EQ(kxvmDbFetchRows(*cursor, outer), KXDB_END) << "a save leaves the reads running";
    EXPECT_EQ(outer.rows.size(), 200u);
    EXPECT_EQ(inner, 600u);
}

TEST_F(CursorTest, APausedReadHoldsNothingAfterARollback) {
    Writer writer;
    writer.afterRow = [] { return false; };
    const auto cursor = kxvmDbOpen(*db, kAllRows);
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_MORE);
    EXPECT_TRUE(kxvmDbRollback(*db));
    EXPECT_TRUE(othersCanWrite());
    // KXDB_END would make the single row look like the whole result.
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_FAILED) << "who goes on hears that rows are missing";
    EXPECT_EQ(writer.rows.size(), 1u);
}

TEST_F(CursorTest, RowsThatWereTakenAsideKeepNobodyFromWriting) {
    // Gives 100 rows blobs of 20,000 bytes each, so about 2 MB have to be set aside, with reals
    // and nulls among them.
    ASSERT_TRUE(run(*db, "UPDATE pay SET rate = 0.5, photo = zeroblob(20000) WHERE id > 100"));
    Writer whole, writer;
    const std::string sql = "SELECT * FROM pay ORDER BY id";
    // The same query read in one go, to compare with the one that is interrupted. The unnamed
    // cursor lasts until the end of this statement.
    ASSERT_EQ(kxvmDbFetchRows(*kxvmDbOpen(*db, sql), whole), KXDB_END);
    const auto cursor = kxvmDbOpen(*db, sql);
    // The count is a total, not an addition: fetch(40) after fetch(20) brings 20 more rows.
    const auto fetch = [&](std::size_t count) {
        writer.afterRow = [&writer, count] { return writer.rows.size() < count; };
        return kxvmDbFetchRows(*cursor, writer);
    };
    EXPECT_EQ(fetch(20), KXDB_MORE);
    EXPECT_TRUE(kxvmDbHasMore(*cursor));
    EXPECT_FALSE(othersCanWrite());
    int asked = 0;
    // Breaks off when asked for the 50th time. The rows taken so far must be neither lost nor
    // repeated when fetching goes on.
    EXPECT_FALSE(kxvmDbTakeAside(*cursor, [&] { return ++asked < 50; }));
    EXPECT_EQ(fetch(40), KXDB_MORE) << "people may scroll meanwhile";
    EXPECT_TRUE(kxvmDbTakeAside(*cursor, [] { return true; }));
    EXPECT_TRUE(othersCanWrite());
    // A rollback ends a read that still depends on the database, but this one has all its rows
    // already.
    EXPECT_TRUE(kxvmDbRollback(*db));
    EXPECT_TRUE(kxvmDbHasMore(*cursor));
    EXPECT_EQ(fetch(1000), KXDB_END);
    // The rows are those of the time of reading, although othersCanWrite has set each rate to 1 in
    // between.
    EXPECT_EQ(writer.rows, whole.rows);
    EXPECT_FALSE(kxvmDbHasMore(*cursor));
}

TEST_F(CursorTest, WhoReadsRowsThatOthersHaveChangedSinceReadsWhyNothingCanBeWritten) {
    // In WAL mode a reader keeps its own view of the data and doesn't block a writer.
    ASSERT_TRUE(run(*db, "PRAGMA journal_mode = wal") &&
                kxvmDbCommit(*db));  // others can write while it reads
    Writer writer;
    writer.afterRow = [] { return false; };
    const auto cursor = kxvmDbOpen(*db, kAllRows);
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_MORE);
    EXPECT_TRUE(othersCanWrite());
    // The paused read still sees the state before the other's change. SQLite doesn't let a
    // connection write on top of an outdated view, and the user is told so in plain words.
    EXPECT_FALSE(kxvmDbBeginTrans(*db));
    EXPECT_EQ(db->errorText, "Somebody else is changing the same data. Try again in a moment.");
}

TEST_F(CursorTest, WhateverEndsAReadEndsItCleanlyAtARowAndInASort) {
    // Lives outside the loops so that an action can drop it while it is being fetched from.
    KX_DBCURSOROWNER cursor;
    const struct {
        const char* name;
        std::function<void()> act;
        bool isLoss;  // the rest can't come any more
    } ends[] = {
        {"stop", [] {}, false},
        {"drop the cursor", [&] { cursor.reset(); }, false},
        {"roll back", [&] { EXPECT_TRUE(kxvmDbRollback(*db)); }, true},
        {"disconnect", [&] { kxvmDbDisconnect(*db); }, true},
        {"delete the transaction", [&] { db = std::make_unique<KX_TRANSACTION>(); }, true},
    };
    // Each ending is tried twice, after the first row and within the sort, always with an
    // uncommitted DELETE pending.
    for (const auto& end : ends) {
        for (const bool sorting : {false, true}) {
            SCOPED_TRACE(end.name + std::string(sorting ? " in a sort" : " at a row"));
            // The rounds that disconnect or replace the transaction leave no connection behind.
            ASSERT_TRUE(connected());
            ASSERT_TRUE(kxvmDbBeginTrans(*db)) << db->errorText;
            ASSERT_TRUE(run(*db, "DELETE FROM pay WHERE id = 200"));
            // A second open read that is never fetched from: the ending has to cope with it too.
            const auto bystander = kxvmDbOpen(*db, kAllRows);
            cursor = kxvmDbOpen(*db, sorting ? kLongSort : kAllRows);
            // Taken beforehand, as `cursor` is empty once an action has reset it, while the fetch
            // is still at work on the object.
            KX_DBCURSOR& running = *cursor;
            Writer writer;
            const auto act = [&] {
                end.act();
                return false;
            };
            // During the sort no row arrives, so only the waiting hook gets a chance to act.
            if (sorting) kxvmDbWhileWaiting(running, act);
            writer.afterRow = act;
            const KX_DBFETCHED answer = kxvmDbFetchRows(running, writer);
            // Without a loss, a read stopped at a row can go on and answers KXDB_MORE; one stopped
            // in its sort has delivered nothing and answers KXDB_END.
            EXPECT_EQ(answer, end.isLoss ? KXDB_FAILED : sorting ? KXDB_END : KXDB_MORE);
            EXPECT_EQ(writer.rows.size(), sorting ? 0u : 1u);
            cursor.reset();
            // Needed where the action left the transaction open. The result is ignored, as the
            // other rounds may have nothing to undo.
            kxvmDbRollback(*db);
            EXPECT_TRUE(othersCanWrite());
        }
    }
    ASSERT_TRUE(connected());
    Writer all;
    EXPECT_EQ(kxvmDbFetchRows(*kxvmDbOpen(*db, kAllRows), all), KXDB_END);
    // Row 200 was deleted in each round, so finding 200 rows shows that no round kept its DELETE.
    EXPECT_EQ(all.rows.size(), 200u) << "what wasn't committed is undone";
}

TEST_F(CursorTest, WhileTheDatabaseWorksOtherStatementsFailAndTheReadGoesOn) {
    const auto other = kxvmDbOpen(*db, kAllRows);
    // Millions of combinations for a single row keep the database busy long enough for the hook to
    // be called.
    const auto cursor = kxvmDbOpen(*db, "SELECT count(*) FROM pay a, pay b, pay c WHERE a.id + b.id > c.id");
    Writer writer;
    Writer otherWriter;
    int waited = 0;
    kxvmDbWhileWaiting(*cursor, [&] {
        ++waited;
        EXPECT_FALSE(run(*db, "DELETE FROM pay"));
        EXPECT_FALSE(kxvmDbCommit(*db));
        EXPECT_FALSE(kxvmDbOpen(*db, kAllRows));
        EXPECT_EQ(kxvmDbFetchRows(*other, otherWriter), KXDB_FAILED);
        return true;
    });
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_END);
    // Had the hook never run, the expectations inside it would have been skipped unnoticed.
    EXPECT_GT(waited, 0);
    EXPECT_EQ(writer.rows.size(), 1u);
    // The refused fetch has cost this read nothing: it still delivers all 200 rows, which also
    // shows that the DELETE did not happen.
    EXPECT_EQ(kxvmDbFetchRows(*other, otherWriter), KXDB_END);
    EXPECT_EQ(otherWriter.rows.size(), 200u);
}

TEST_F(CursorTest, WhatCannotBeReadTellsWhy) {
    for (const char* sql : {"SELECT nothing FROM pay", "SELECT ?", "", "-- nothing"}) {
        const auto cursor = kxvmDbOpen(*db, sql);
        Writer writer;
        // A statement may fail on opening, with a code on the transaction, or only on fetching;
        // both count.
        EXPECT_TRUE(!cursor ? db->errorCode != 0 : kxvmDbFetchRows(*cursor, writer) == KXDB_FAILED) << sql;
    }
    // Rows 1 and 2 arrive. Row 3 asks for the absolute value of the smallest 64-bit integer, which
    // has no positive counterpart, so the error comes in the middle of the read and the cursor
    // carries its text.
    const auto cursor =
        kxvmDbOpen(*db, "SELECT CASE WHEN id < 3 THEN id ELSE abs(-9223372036854775808) END FROM pay");
    Writer writer;
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_FAILED);
    EXPECT_EQ(writer.rows.size(), 2u);
    EXPECT_NE(kxvmDbCursorError(*cursor).text.find("overflow"), std::string::npos);
}

TEST_F(CursorTest, NamesMeanTheSameInAllQuotes) {
    // The doubled quote stands for one only within double quotes; brackets and backticks take it
    // as it is.
    for (const char* word : {"[my \"pay]", "`my \"pay`", "\"my \"\"pay\""})
        EXPECT_EQ(kxvmDbNameIn(*db, word), "my \"pay");
}

// They write from within a SELECT, or reach into the program's memory.
TEST_F(CursorTest, HarmfulFunctionsAreRefused) {
    // A real full-text table, so that optimize has something to work on and is not refused merely
    // for lack of a target.
    ASSERT_TRUE(run(*db, "CREATE VIRTUAL TABLE letters USING fts4(content)"));
    for (const char* text : {"one", "two"})
        ASSERT_TRUE(run(*db, std::string("INSERT INTO letters VALUES ('") + text + "')"));
    const std::pair<const char*, KX_DBROW> harmful[] = {
        {"SELECT optimize(letters) FROM letters", {}},
        {"SELECT * FROM pragma_optimize(-1)", {}},
        {"SELECT fts3_tokenizer('simple')", {}},
        {"SELECT fts3_tokenizer('simple', ?)", {KX_DBBYTES{"AAAAAAAA"}}},
        {"SELECT fts3_tokenizer(?, ?)", {std::string("simple"), KX_DBBYTES{"AAAAAAAA"}}},
        {"SELECT load_extension('x')", {}},
    };
    for (const auto& [sql, values] : harmful) {
        Writer writer;
        const auto cursor = kxvmDbOpen(*db, sql, values);
        EXPECT_TRUE(!cursor || kxvmDbFetchRows(*cursor, writer) == KXDB_FAILED) << sql;
    }
    Writer writer;
    // Ordinary full-text search must still work, or refusing everything would pass as well.
    kxvmDbFetchRows(*kxvmDbOpen(*db, "SELECT content FROM letters WHERE content MATCH 'two'"), writer);
    EXPECT_EQ(writer.rows, std::vector<std::string>{"two|"});
}

TEST_F(CursorTest, ASelectOnlyReads) {
    const std::string other = (folder / "other.db").string();
    // Several of these look like reads: a comment says SELECT, RETURNING delivers rows, WITH
    // introduces a DELETE, and a second statement hides behind a semicolon. Numbered and @
    // parameters are refused too.
    const std::string harmful[] = {
        "DELETE FROM pay",
        "/* SELECT */ DELETE FROM pay",
        "UPDATE pay SET rate = 2 RETURNING id",
        "WITH gone AS (SELECT 7 AS id) DELETE FROM pay WHERE id IN gone RETURNING id",
        "SELECT 1; DELETE FROM pay",
        "CREATE TABLE made (id)",
        "ATTACH '" + other + "' AS other",
        "PRAGMA user_version = 5",
        "BEGIN",
        "SELECT @a",
        "SELECT ?5",
        "KXSELECT(VERSION(400) TABLE(NAME=\"pay\"))",
        "",
    };
    for (const std::string& sql : harmful) {
        // Every way to look at a SELECT must refuse them: fetching rows, listing the columns and
        // describing it. The plus turns the lambdas into function pointers, so that the list has a
        // single type.
        for (const auto read : {+[](KX_TRANSACTION&on, const std::string&text) {
                                    const auto cursor = kxvmDbOpen(on, text);
                                    Writer writer;
                                    return cursor && kxvmDbFetchRows(*cursor, writer) != KXDB_FAILED;
                                },
                                +[](KX_TRANSACTION&on, const std::string&text) {
                                    return !kxvmDbResultColumns(on, text).empty();
                                },
                                kxvmDbDescribeSelect}) {
            EXPECT_FALSE(read(*db, sql)) << sql;
            EXPECT_NE(db->errorText, "") << sql;
            // This is SQLite's text for success, which would show up if a refusal were reported
            // without an error of its own.
            EXPECT_NE(db->errorText, "not an error") << sql;
        }
    }
    EXPECT_FALSE(std::filesystem::exists(other));
    // The counterpart that must be accepted: a leading comment, WITH, a semicolon inside a string
    // and another at the very end.
    const auto cursor =
        kxvmDbOpen(*db,
                   "-- how many\nWITH a AS (VALUES (1)) SELECT count(*), max(rate), 'a;b', "
                   "(SELECT user_version FROM pragma_user_version), (SELECT count(*) FROM sqlite_schema) "
                   "FROM pay;");
    ASSERT_TRUE(cursor) << db->errorText;
    Writer writer;
    EXPECT_EQ(kxvmDbFetchRows(*cursor, writer), KXDB_END);
    // Also proves that nothing above took effect: 200 rows are left, no rate was set, user_version
    // is still 0 and `pay` is the only entry in the schema.
    EXPECT_EQ(writer.rows, std::vector<std::string>{"200|null|a;b|0|1|"});
    writer.rows.clear();
    // Just the first question mark is a parameter. Those in comments need no value, the apostrophe
    // in "it's" opens no string, and the line break within the quotes is kept.
    const auto commented = kxvmDbOpen(*db, "SELECT ? -- it's :v, ?\n, 'a\n  b' /* ? */", {std::int64_t{7}});
    ASSERT_TRUE(commented) << db->errorText;
    EXPECT_EQ(kxvmDbFetchRows(*commented, writer), KXDB_END);
    EXPECT_EQ(writer.rows, std::vector<std::string>{"7|a\n  b|"});
}

}  // namespace
