// The same rows on real servers, which KX_TEST_SERVERS names: "QPSQL 127.0.0.1 5432 user password database"
// and so on, with a semicolon between two. .ci/servers starts them. Their database is only used for what
// begins with "kx".
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <span>
#include <sstream>

#include "control/criteria/criteria.h"
#include "control/data/arrivals.h"
#include "control/data/saved_tables.h"
#include "database/cursor.h"
#include "database/native_handle.h"
#include "database/patience.h"
#include "database/quoting.h"
#include "database/time_zone.h"
#include "database/writing.h"
#include "engine/format/display_format.h"
#include "engine/source/writer.h"
#include "newobject/newobject.h"
#include "runtime/catalogue/catalogue.h"
#include "tests/control/long_work.h"
#include "tests/control/running.h"
#include "tests/servers/servers.h"
#include "tests/temporary_folder.h"

namespace {

class Servers : public testing::TestWithParam<Server> {
  protected:
    void SetUp() override {
        ASSERT_NE(GetParam().login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
        ASSERT_TRUE(connect(other)) << other.errorText;
        const bool isPostgres = GetParam().isPostgres();
        const std::string table = kxvmDbQuoteName(other, "kx Stock");
        run("DROP TABLE IF EXISTS " + table);
        run("CREATE TABLE " + table + " (id " +
            (isPostgres ? "serial PRIMARY KEY, " : "int AUTO_INCREMENT PRIMARY KEY, ") +
            kxvmDbQuoteName(other, "group") +
            " varchar(40), price decimal(12,2), open boolean, big bigint, rate " +
            (isPostgres ? "real" : "float") + ", since date, at time, changed " +
            (isPostgres ? "timestamp" : "datetime(6)") + ", code char(5))");
        run("INSERT INTO " + table + " (" + kxvmDbQuoteName(other, "group") +
            ", price, open, big, rate, since, at, changed, code) VALUES "
            "('lamps', 1234567890.12, true, 9007199254740993, 0.1, '2024-05-31', '13:05:07', "
            "'2024-05-31 13:05:07.123656', 'ab'), (NULL, 0.1, false, NULL, NULL, NULL, NULL, NULL, NULL), "
            "('chairs', 120, NULL, -1, 2.5, '2023-01-01', '00:00:00', '1999-12-31 23:59:59.999999', 'xyz')");
    }
    void TearDown() override {
        if (other.connection) run("DROP TABLE IF EXISTS " + kxvmDbQuoteName(other, "kx Stock"));
    }

    static bool connect(KX_TRANSACTION& transaction) {
        return kxvmDbConnect(transaction, GetParam().login, GetParam().password);
    }
    void run(const std::string& sql) {
        EXPECT_TRUE(kxvmDbPrepare(other, sql) && kxvmDbExecute(other)) << sql << '\n' << other.errorText;
    }
    std::string answer(const std::string& sql) {
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbPrepare(other, sql) && kxvmDbExecute(other) && kxvmDbFetch(other, row))
            << sql << '\n'
            << other.errorText;
        return row.empty() || !std::holds_alternative<std::string>(row[0]) ? ""
                                                                           : std::get<std::string>(row[0]);
    }
    std::string labels() {
        const std::string group = kxvmDbQuoteName(other, "group"), table = kxvmDbQuoteName(other, "kx Stock");
        return answer(GetParam().isPostgres()
                          ? "SELECT string_agg(coalesce(" + group + ", '-'), ' ' ORDER BY id) FROM " + table
                          : "SELECT group_concat(coalesce(" + group +
                                ", '-') ORDER BY id SEPARATOR ' ') FROM " + table);
    }
    std::string object(const std::string& retrieve, const std::string& options = "updatewhere=1") const {
        std::string columns;
        for (const auto& [type, name] :
             std::initializer_list<std::pair<const char*, const char*>>{{"char(40)", "group"},
                                                                        {"decimal(2)", "price"},
                                                                        {"long", "open"},
                                                                        {"decimal(0)", "big"},
                                                                        {"real", "rate"},
                                                                        {"date", "since"},
                                                                        {"time", "at"},
                                                                        {"datetime", "changed"},
                                                                        {"char(5)", "code"}})
            columns += std::string("column=(type=") + type + " update=yes updatewhereclause=yes name=c_" +
                       name + " dbname=\"kx Stock." + name + "\")";
        return "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
               "table(column=(type=long key=yes identity=yes name=id dbname=\"kx Stock.id\")" +
               columns + " retrieve=\"" + zveEscapeText(retrieve) + "\" update=\"kx Stock\" " + options +
               " arguments=((\"price\", number), (\"names\", stringlist)))\r\n";
    }
    std::unique_ptr<Running> open(const std::string& options = "updatewhere=1") {
        auto running = std::make_unique<Running>(
            object("SELECT * FROM " + kxvmDbQuoteName(other, "kx Stock") + " ORDER BY id", options));
        EXPECT_TRUE(connect(*running->db)) << running->db->errorText;
        EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
        return running;
    }

    // An object over a table as the program lays it out.
    static std::unique_ptr<Running> openTable(const std::string& select) {
        KX_TRANSACTION db;
        EXPECT_TRUE(connect(db)) << db.errorText;
        std::string error;
        const std::string source = zveSyntaxFromSQL(db, select, {}, "style(type=tabular)", error);
        EXPECT_NE(source, "") << error;
        auto running = std::make_unique<Running>(source);
        EXPECT_TRUE(connect(*running->db)) << running->db->errorText;
        EXPECT_GE(running->retrieve(), 0) << zveLastMessage(running->control);
        return running;
    }
    // The column's place in the object.
    static int column(const Running& running, const std::string& name) {
        const int found = zveFindColumnRef(running.control, name);
        EXPECT_GT(found, 0) << name;
        return found;
    }

    KX_TRANSACTION other;
};

TEST_P(Servers, ConnectionsAreEncryptedWhereTheServerCanAndRefusedWhereTheyMustBe) {
    const bool isPostgres = GetParam().isPostgres();
    if (!isPostgres) {
        KX_DBROW row;
        ASSERT_TRUE(kxvmDbPrepare(other, "SHOW STATUS LIKE 'Ssl_cipher'") && kxvmDbExecute(other) &&
                    kxvmDbFetch(other, row));
        EXPECT_NE(std::get<std::string>(row[1]), "");
    }
    KX_DBLOGIN plain = GetParam().login;
    if (!isPostgres) plain.port = std::atoi(std::getenv("KX_TEST_PLAIN_PORT"));
    const std::string certificate = std::getenv("KX_TEST_CERTIFICATE");
    const struct {
        bool encrypted;
        std::string options;
        bool connects;
    } cases[] = {
        {false, "", true},
        {true, "", false},
        {false, isPostgres ? "sslmode=verify-ca;sslrootcert=" + certificate : "SSL_CA=" + certificate, false},
        {false, "nonsense=1", false},
    };
    for (const auto& [encrypted, options, connects] : cases) {
        plain.encrypted = encrypted;
        plain.options = options;
        KX_TRANSACTION db;
        EXPECT_EQ(kxvmDbConnect(db, plain, GetParam().password), connects) << encrypted << options;
        EXPECT_EQ(db.errorText.empty(), connects);
    }
}

// It listens, and that is all.
TEST_P(Servers, AnswerAtTheirPortAlsoByTheUsualNameOfThisComputer) {
    KX_DBLOGIN login = GetParam().login;
    login.host = "localhost";
    KX_TRANSACTION transaction;
    EXPECT_TRUE(kxvmDbConnect(transaction, login, GetParam().password)) << transaction.errorText;
}

TEST_P(Servers, NobodyHasToWaitForAServerThatIsSilent) {
    const int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in place{
        .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof place;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&place), size), 0);
    ASSERT_EQ(listen(silent, 5), 0);
    getsockname(silent, reinterpret_cast<sockaddr*>(&place), &size);
    KX_DBLOGIN login = GetParam().login;
    login.port = ntohs(place.sin_port);
    KX_TRANSACTION db;
    int questions = 0;
    EXPECT_FALSE(kxvmDbConnect(db, login, GetParam().password, [&] { return ++questions < 5; }));
    EXPECT_EQ(questions, 5);
    EXPECT_FALSE(db.connection);
    EXPECT_TRUE(kxvmDbConnect(db, GetParam().login, GetParam().password, [] { return true; }))
        << db.errorText;
    close(silent);
}

std::string RowOf(const Running& running, long row) {
    std::string text;
    for (int column = 1; column <= 10; ++column) text += running.text(row, column) + '|';
    return text;
}

TEST_P(Servers, LetRowsTakeEachOthersKeys) {
    const auto running = open();
    const std::string before = labels();
    const auto trade = [&](int first, int second) {
        zveSetItemLong(running->control, 1, 1, first);
        zveSetItemLong(running->control, 2, 1, second);
        EXPECT_EQ(running->send(ZVEM_UPDATE), 2) << zveLastMessage(running->control);
    };
    trade(2, 1);
    EXPECT_NE(labels(), before);
    trade(1, 2);
    EXPECT_EQ(labels(), before);

    run("DROP TABLE IF EXISTS kx_prices");
    run("CREATE TABLE kx_prices (price decimal(12,2) PRIMARY KEY)");
    run("INSERT INTO kx_prices VALUES (1), (2.5)");
    const auto prices = openTable("SELECT price FROM kx_prices ORDER BY price");
    zveSetItemString(prices->control, 1, 1, "2.5");
    zveSetItemString(prices->control, 2, 1, "1");
    EXPECT_EQ(prices->send(ZVEM_UPDATE), 2) << zveLastMessage(prices->control);
    run("DROP TABLE kx_prices");
}

// In whatever way they do it: then a file without the key begins with the next column.
TEST_P(Servers, TellWhichKeysTheyDraw) {
    const struct {
        const char* key;
        bool isDrawn = true;
    } ofPostgres[] = {{"bigserial"},
                      {"int GENERATED ALWAYS AS IDENTITY"},
                      {"int GENERATED BY DEFAULT AS IDENTITY"},
                      {"int DEFAULT nextval('kx_numbers')"},
                      {"uuid DEFAULT gen_random_uuid()"},
                      {"uuid DEFAULT '6e9d4b43-0000-0000-0000-000000000000'", false},
                      {"int", false}},
      ofMariaDb[] = {{"int AUTO_INCREMENT"},
                     {"int DEFAULT nextval(kx_numbers)"},
                     {"uuid DEFAULT uuid()"},
                     {"int DEFAULT 7", false},
                     {"int", false}};
    run("DROP SEQUENCE IF EXISTS kx_numbers");
    run("CREATE SEQUENCE kx_numbers");
    const auto all = GetParam().isPostgres() ? std::span(ofPostgres, std::size(ofPostgres))
                                             : std::span(ofMariaDb, std::size(ofMariaDb));
    for (const auto& [key, isDrawn] : all) {
        SCOPED_TRACE(key);
        run("DROP TABLE IF EXISTS kx_key");
        run("CREATE TABLE kx_key (id " + std::string(key) + " PRIMARY KEY, station int, high int)");
        EXPECT_EQ(kxvmDbDrawnColumns(other, {"kx_key", {}}).columns,
                  isDrawn ? std::vector<std::string>{"id"} : std::vector<std::string>());
    }
    run("DROP TABLE kx_key");
    run("DROP SEQUENCE kx_numbers");
}

// Each takes the other's code; answers how many are saved.
long TradeShifts() {
    Running shifts(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
        "table(column=(type=char(5) key=yes update=yes name=code dbname=\"code\")"
        "column=(type=char(9) update=yes name=name dbname=\"name\")"
        " retrieve=\"SELECT code, name FROM kx_shift ORDER BY code\" update=\"kx_shift\" updatewhere=0"
        " updatekeyinplace=no)\r\n");
    EXPECT_TRUE(kxvmDbConnect(*shifts.db, Servers::GetParam().login, Servers::GetParam().password));
    EXPECT_EQ(shifts.retrieve(), 2);
    zveSetItemString(shifts.control, 1, 1, "b");
    zveSetItemString(shifts.control, 2, 1, "a");
    return shifts.send(ZVEM_UPDATE);
}

// One of them is deleted and inserted again.
TEST_P(Servers, KeepWhatIsNotShownWhereTextsAsKeysChangePlaces) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string picture = isPostgres ? "'\\x00ff'" : "x'00ff'";
    const std::pair<std::string, std::string> columns[] = {
        {"price decimal(12,2)", "1234567890.12"},
        {"open boolean", "true"},
        {"since date", "'2024-05-31'"},
        {"at time", "'13:05:07'"},
        {isPostgres ? "changed timestamptz" : "changed timestamp(6)", "'2024-05-31 13:05:07.123456'"},
        {isPostgres ? "picture bytea" : "picture blob", picture},
        {isPostgres ? "more jsonb" : "more json", "'[1]'"},
        {isPostgres ? "rate real" : "rate float", "0.1"},
        {"exact double precision", "0.30000000000000004"},
        {"big bigint", "9007199254740993"},
        {"bits bit(3)", "b'101'"},
        {"unknown varchar(9) DEFAULT 'known'", "NULL"},
        {isPostgres ? "days int[]" : "days set('Mo', 'Tu')", isPostgres ? "'{1,2}'" : "'Mo,Tu'"},
        {isPostgres ? "length interval" : "length year", isPostgres ? "'1 day 02:03:04'" : "2024"},
        {isPostgres ? "number uuid" : "number binary(3)",
         isPostgres ? "'6f1c3d7e-0000-4000-8000-000000000001'" : "x'410042'"}};
    std::string table, values;
    for (const auto& [column, value] : columns) {
        table += ", " + column;
        values += ", " + value;
    }
    run("DROP TABLE IF EXISTS kx_shift");
    run("CREATE TABLE kx_shift (code char(5) PRIMARY KEY, name varchar(9)" + table +
        ", twice decimal(12,2) GENERATED ALWAYS AS (price * 2) STORED)");
    for (const std::string code : {"'a'", "'b'"})
        run("INSERT INTO kx_shift VALUES (" + code + ", " + code + values + ", DEFAULT)");
    EXPECT_EQ(TradeShifts(), 2);
    EXPECT_EQ(answer("SELECT name FROM kx_shift WHERE code = 'a'"), "b");
    for (const auto& [column, value] : columns) {
        const std::string name = column.substr(0, column.find(' '));
        EXPECT_EQ(answer("SELECT concat(count(" + name + "), count(DISTINCT " + name + ")) FROM kx_shift"),
                  value == "NULL" ? "00" : "21")
            << column;
    }
    run("DROP TABLE kx_shift");
}

TEST_P(Servers, LoseNothingWhereTextsAsKeysCantChangePlaces) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string unseen =
        isPostgres ? "id int GENERATED ALWAYS AS IDENTITY" : "id int INVISIBLE DEFAULT 7";
    for (const std::string& column : {unseen, std::string("id int DEFAULT 1")}) {
        run("DROP TABLE IF EXISTS kx_seat");
        run("DROP TABLE IF EXISTS kx_shift");
        run("CREATE TABLE kx_shift (code char(5) PRIMARY KEY, name varchar(9), " + column + ")");
        run("INSERT INTO kx_shift (code, name) VALUES ('a', 'a'), ('b', 'b')");
        run("CREATE TABLE kx_seat (code char(5), FOREIGN KEY (code) REFERENCES kx_shift (code) ON DELETE " +
            std::string(column == unseen ? "RESTRICT" : "CASCADE") + ")");
        if (column != unseen) run("INSERT INTO kx_seat VALUES ('a'), ('b')");
        EXPECT_LT(TradeShifts(), 0) << column;
        EXPECT_EQ(answer("SELECT concat(count(*), '') FROM kx_seat"), column == unseen ? "0" : "2");
    }
    run("DROP TABLE kx_seat");
    run("DROP TABLE kx_shift");
}

TEST_P(Servers, BeginNewRowsWithTheTicksOfTheirTableAndKeepWhatPeopleSee) {
    run("DROP TABLE IF EXISTS kx_book");
    run("CREATE TABLE kx_book (id int PRIMARY KEY, lent boolean NOT NULL DEFAULT true, sold boolean NOT NULL "
        "DEFAULT true, kind char(1) DEFAULT 'Y', word varchar(9) DEFAULT 'it''s', code smallint DEFAULT -1, "
        "price decimal(5,2) DEFAULT 1.25, made varchar(9) DEFAULT (lower('YES')), made2 int DEFAULT (0 + "
        "1))");
    const auto running = openTable("SELECT * FROM kx_book");
    const std::array<std::array<const char*, 4>, 8> boxes{{{"lent", "1", "0", "1"},
                                                           {"sold", "1", "0", "1"},
                                                           {"kind", "Y", "N", "Y"},
                                                           {"word", "it's", "no", "it's"},
                                                           {"code", "-1", "0", "-1"},
                                                           {"price", "1.25", "0", "1.25"},
                                                           {"made", "yes", "no", ""},
                                                           {"made2", "1", "0", ""}}};
    for (const auto& [name, on, off, shown] : boxes)
        EXPECT_EQ(zveModify(running->control, std::string(name) + ".checkbox.on=\"" + on + "\" " + name +
                                                  ".checkbox.off=\"" + off + '"'),
                  "");
    const long row = running->send(ZVEM_INSERT_ROW);
    for (const auto& [name, on, off, shown] : boxes)
        EXPECT_EQ(running->text(row, column(*running, name)), shown) << name;
    zveSetItemString(running->control, row, column(*running, "id"), "1");
    zveSetItemString(running->control, row, column(*running, "sold"), "0");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT concat(count(*), '') FROM kx_book WHERE lent AND NOT sold AND kind = 'Y' AND "
                     "made = 'no' AND made2 = 0"),
              "1");
    run("DROP TABLE kx_book");
}

TEST_P(Servers, KeepWhatWasTypedAndFindTheRowAgain) {
    const auto running = open();
    EXPECT_EQ(RowOf(*running, 1).substr(0, 87),
              "1|lamps|1234567890.12|1|9007199254740993|0.1|2024-05-31|13:05:07|2024-05-31 13:05:07.12");
    EXPECT_EQ(RowOf(*running, 2), "2||0.10|0|||||||");
    const char* const values[] = {
        "Ä \\ 'x' \"y\" ?",    "0.35", "0", "-9007199254740993", "0.7", "2020-02-29", "23:59:59",
        "2020-02-29 01:02:03", "q"};
    for (const long row : {1, 2, 3})
        for (int column = 2; column <= 10; ++column) {
            zveSetItemString(running->control, row, column, values[column - 2]);
            EXPECT_EQ(running->send(ZVEM_UPDATE), row != 2 || column != 4)
                << column << ' ' << zveLastMessage(running->control);
        }
    const long added = running->send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running->control, added, 3, "5");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(added, 1), "4");
    const std::string before = RowOf(*running, 1);
    EXPECT_EQ(running->retrieve(), 4);
    EXPECT_EQ(RowOf(*running, 1), before);
    for (int row = 0; row < 4; ++row) running->send(ZVEM_DELETE_ROW, 1);
    EXPECT_EQ(running->send(ZVEM_UPDATE), 4) << zveLastMessage(running->control);
}

TEST_P(Servers, ShowWhatJoinedTablesHaveForTheSavedValues) {
    run("DROP TABLE IF EXISTS kx_line");
    run("DROP TABLE IF EXISTS kx_article");
    run("CREATE TABLE kx_article (code varchar(9) PRIMARY KEY, price decimal(8,2))");
    run("CREATE TABLE kx_line (id int PRIMARY KEY, code varchar(9), pieces int)");
    run("INSERT INTO kx_article VALUES ('pen', 1.5), ('ink', 4)");
    run("INSERT INTO kx_line VALUES (1, 'pen', 2), (2, 'ink', 3)");
    const Running lines(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable("
        "column=(type=long update=yes key=yes name=id dbname=\"kx_line.id\")"
        "column=(type=char(9) update=yes name=code dbname=\"kx_line.code\")"
        "column=(type=long update=yes name=pieces dbname=\"kx_line.pieces\")"
        "column=(type=decimal(2) name=price dbname=\"kx_article.price\")"
        "column=(type=decimal(2) name=total dbname=\"total\")"
        "retrieve=\"SELECT l.id, l.code, l.pieces, a.price, l.pieces * a.price AS total FROM kx_line l LEFT "
        "JOIN kx_article a ON a.code = l.code WHERE l.id > :least OR a.price > 5 ORDER BY l.id\" "
        "arguments=((\"least\", number)) update=\"kx_line\")\r\n");
    EXPECT_TRUE(connect(*lines.db));
    EXPECT_EQ(lines.retrieve({std::int64_t{0}}), 2) << zveLastMessage(lines.control);
    zveSetItemString(lines.control, 1, 2, "ink");
    zveSetItemString(lines.control, 2, 2, "gone");
    lines.send(ZVEM_INSERT_ROW, 0);
    for (const auto& [column, value] : {std::pair(1, "3"), {2, "pen"}, {3, "7"}})
        zveSetItemString(lines.control, 3, column, value);
    EXPECT_EQ(lines.send(ZVEM_UPDATE), 3) << zveLastMessage(lines.control);
    const auto shown = [&] { return RowOf(lines, 1) + RowOf(lines, 2) + RowOf(lines, 3); };
    const std::string saved = shown();
    EXPECT_EQ(lines.retrieve({std::int64_t{0}}), 3);
    EXPECT_EQ(saved, shown());
    EXPECT_NE(saved.find("10.50"), saved.npos) << saved;
    run("DROP TABLE kx_line");
    run("DROP TABLE kx_article");
}

TEST_P(Servers, RefuseTheSecondOfTwoChanges) {
    const auto first = open("updatewhere=2"), second = open("updatewhere=2");
    zveSetItemString(first->control, 1, 2, "first");
    zveSetItemString(second->control, 1, 2, "second");
    ASSERT_TRUE(kxvmDbBeginTrans(*first->db));
    EXPECT_EQ(first->send(ZVEM_UPDATE), 1) << zveLastMessage(first->control);
    EXPECT_LT(second->send(ZVEM_UPDATE), 0);  // the row is locked
    EXPECT_TRUE(zveLastMessage(second->control).ends_with("Try again in a moment."))
        << zveLastMessage(second->control);
    EXPECT_TRUE(kxvmDbCommit(*first->db));
    EXPECT_LT(second->send(ZVEM_UPDATE), 0);
    EXPECT_EQ(zveLastMessage(second->control),
              "Row 1: The database has another value of c_group than the one that was retrieved. Retrieve to "
              "see what is there now.");
    EXPECT_EQ(second->text(1, 2), "second");
    EXPECT_EQ(second->send(ZVEM_MODIFIED_COUNT), 1);
    EXPECT_EQ(labels(), "first - chairs");
    if (GetParam().isPostgres()) {  // MariaDB takes them for the same by itself
        run("CREATE COLLATION IF NOT EXISTS kx_same "
            "(provider = icu, locale = 'und-u-ks-level2', deterministic = false)");
        run("ALTER TABLE \"kx Stock\" ALTER \"group\" TYPE varchar(40) COLLATE kx_same");
    }
    const auto letters = open("updatewhere=1");
    zveSetItemString(letters->control, 3, 3, "1");
    run("UPDATE " + kxvmDbQuoteName(other, "kx Stock") + " SET " + kxvmDbQuoteName(other, "group") +
        " = 'Chairs' WHERE id = 3");
    EXPECT_LT(letters->send(ZVEM_UPDATE), 0);
    // The same change by both is no conflict when only the key counts.
    const auto third = open("updatewhere=0");
    zveSetItemString(third->control, 1, 2, "same");
    run("UPDATE " + kxvmDbQuoteName(other, "kx Stock") + " SET " + kxvmDbQuoteName(other, "group") +
        " = 'same' WHERE id = 1");
    EXPECT_EQ(third->send(ZVEM_UPDATE), 1) << zveLastMessage(third->control);
}

TEST_P(Servers, TakeArgumentsAndLists) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    const Running running(object("SELECT * FROM " + table +
                                 " WHERE (:price IS NULL OR price * 2 > :price) AND " + group +
                                 " IN (:names) AND big < :price"));
    ASSERT_TRUE(connect(*running.db));
    const auto names = std::make_shared<zve::ValueList>();
    names->items = {zve::Value(std::string("lamps")), zve::Value(std::string("chairs"))};
    EXPECT_EQ(running.retrieve({zve::Decimal{2395, 1}, zve::List(names)}), 1)
        << zveLastMessage(running.control);
    for (const char* name : {"' OR 1 = 1 -- ", "\\' OR 1 = 1 -- ", "\\"}) {
        names->items = {zve::Value(std::string(name))};
        EXPECT_EQ(running.retrieve({zve::Value(), zve::List(names)}), 0) << zveLastMessage(running.control);
    }
}

TEST_P(Servers, ChangeNothingForASelect) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    const std::string remove = "DELETE FROM " + table;
    const bool isPostgres = GetParam().isPostgres();
    run("DROP FUNCTION IF EXISTS kx_clear");
    run(isPostgres ? "CREATE FUNCTION kx_clear() RETURNS int LANGUAGE sql AS $$ " + remove + "; SELECT 1 $$"
                   : "CREATE FUNCTION kx_clear() RETURNS int BEGIN " + remove + "; RETURN 1; END");
    std::vector<std::string> harmful = {remove, "SELECT 1; " + remove, "SELECT kx_clear()",
                                        "SELECT 1; COMMIT; " + remove, "SELECT 1 -- ';\r; COMMIT; " + remove};
    if (isPostgres)
        harmful.insert(
            harmful.end(),
            {"WITH gone AS (" + remove + " RETURNING id) SELECT id FROM gone",
             "SELECT $$ ' $$; COMMIT; " + remove + " --'", "SELECT E'\\''; COMMIT; " + remove + " --'",
             "/* /* */ SELECT ' */ SELECT 1; COMMIT; " + remove + " -- '", "COMMIT; " + remove});
    else
        harmful.insert(harmful.end(),
                       {"SELECT 1 /*!50000 INTO OUTFILE '/tmp/kx' */", "/*! " + remove + " */"});
    for (const std::string& sql : harmful) {
        const Running running(object(sql));
        ASSERT_TRUE(connect(*running.db));
        running.retrieve({zve::Value(0.5), zve::Value()});
        kxvmDbDescribeSelect(*running.db, sql);
        EXPECT_EQ(labels(), "lamps - chairs") << sql;
    }
    // A read leaves an open transaction as it was.
    const auto running = open();
    ASSERT_TRUE(kxvmDbBeginTrans(*running->db));
    zveSetItemString(running->control, 1, 2, "new; 'lamps'");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
    EXPECT_TRUE(kxvmDbCommit(*running->db)) << running->db->errorText;
    EXPECT_EQ(labels(), "new; 'lamps' - chairs");
    EXPECT_TRUE(kxvmDbDescribeSelect(other, "SELECT 'a;b' || 'c' AS x, " + group + " FROM " + table + ";"));
    EXPECT_EQ(other.columns.size(), 2U) << other.errorText;
}

TEST_P(Servers, RunTheirProcedures) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    const std::string dear = kxvmDbQuoteName(other, "kx dear");
    for (const std::string& name : {dear, std::string("kx_add")})
        run((isPostgres ? "DROP ROUTINE IF EXISTS " : "DROP PROCEDURE IF EXISTS ") + name);
    const std::string select =
        "SELECT id, " + group + " FROM " + table + " WHERE price >= least_price ORDER BY id";
    run(isPostgres ? "CREATE FUNCTION " + dear +
                         "(least_price numeric) RETURNS TABLE (a int, b varchar) LANGUAGE "
                         "sql AS $$ " +
                         select + " $$"
                   : "CREATE PROCEDURE " + dear + "(IN least_price decimal(12,2)) " + select);
    const std::string insert = "INSERT INTO " + table + " (" + group + ") VALUES (label)";
    run(isPostgres
            ? "CREATE PROCEDURE kx_add(INOUT key_ int, IN label varchar) LANGUAGE plpgsql AS $$ BEGIN " +
                  insert + " RETURNING id INTO key_; END $$"
            : "CREATE PROCEDURE kx_add(INOUT key_ int, IN label varchar(40)) BEGIN " + insert +
                  "; SET key_ = last_insert_id(); END");
    for (const KX_DBPROCEDURE& procedure : kxvmDbProcedureList(other)) {
        if (procedure.name != "kx_add") continue;
        const std::vector<KX_DBPROCEDUREARG> known = kxvmDbProcedureArgs(other, procedure);
        ASSERT_EQ(known.size(), 2U);
        EXPECT_TRUE(known[0].takes && known[0].answers && known[1].takes && !known[1].answers);
    }
    int index = 0;
    const std::string described =
        zveSelectToSQL(other, "1 execute kx dear;1 least_price = :least", {{{"least", 1}}}, index);
    EXPECT_EQ(zveColumnsOfSelect(other, described).size(), isPostgres ? 2U : 0U) << other.errorText;
    std::string error;
    const std::string laid = zveSyntaxFromProcedure(other, described, {}, "style(type=tabular)", error);
    EXPECT_EQ(laid.find("tabsequence=20") != laid.npos, isPostgres) << "people enter what procedures save";
    EXPECT_EQ(
        zveColumnsOfSelect(other, isPostgres ? "CALL kx_add(NULL, 'x')" : "CALL kx_add(@a, 'x')").size(), 0U);
    EXPECT_EQ(labels(), "lamps - chairs") << "a procedure isn't run to see its columns";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes update=yes name=id)column=(type=char(40) update=yes name=label)"
        " procedure=\"1 execute kx dear;1 least_price = :least\" arguments=((\"least\", number))"
        " insert.method.type=SP insert.method=\"kx_add;1\" "
        "insert.method.arguments=((\"key_\",column=(\"id\",new,inout)),(\"label\",column=(\"label\",new,in)))"
        ")\r\n");
    ASSERT_TRUE(connect(*running.db));
    EXPECT_EQ(running.retrieve({zve::Value(0.5)}), 2) << zveLastMessage(running.control);
    EXPECT_EQ(running.retrieve({zve::Decimal{1205, 1}}), 1) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(1, 2), "lamps");
    for (const char* id : {"4", "5"}) {
        const long added = running.send(ZVEM_INSERT_ROW, 0);
        zveSetItemString(running.control, added, 2, "it's \\ new");
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        EXPECT_EQ(running.text(added, 1), id);
    }
    EXPECT_EQ(labels(), "lamps - chairs it's \\ new it's \\ new");
}

TEST_P(Servers, TellWhichColumnOfWhichTableIsRead) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    ASSERT_TRUE(kxvmDbDescribeSelect(other, "SELECT s.price AS rate, s.price * 2 AS price, t.id FROM " +
                                                table + " s JOIN " + table + " t USING (id)"))
        << other.errorText;
    const std::pair<std::string, std::string> expected[] = {
        {"kx Stock", "price"}, {"", ""}, {"kx Stock", "id"}};
    ASSERT_EQ(other.columns.size(), std::size(expected));
    for (std::size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(std::pair(other.columns[i].table, other.columns[i].stored), expected[i]) << i;
}

// Whoever declares a procedure anew may put its arguments in another order.
TEST_P(Servers, TakeArgumentsByTheirNames) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    for (const char* name : {"kx_some", "kx_save", "kx_remove"})
        run(std::string(isPostgres ? "DROP ROUTINE IF EXISTS " : "DROP PROCEDURE IF EXISTS ") + name);
    const std::string some =
        "SELECT id, " + group + " FROM " + table + " WHERE id BETWEEN first_id AND last_id";
    run(isPostgres ? "CREATE FUNCTION kx_some(first_id int, last_id int) RETURNS TABLE (a int, b varchar)"
                     " LANGUAGE sql AS $$ " +
                         some + " $$"
                   : "CREATE PROCEDURE kx_some(first_id int, last_id int) " + some);
    const auto declare = [&](const std::string& head, const std::string& body) {
        run("CREATE PROCEDURE " + head + (isPostgres ? " LANGUAGE sql AS $$ " + body + " $$" : ' ' + body));
    };
    declare("kx_save(label varchar(40), key_ int)",
            "UPDATE " + table + " SET " + group + " = label WHERE id = key_");
    declare("kx_remove(key_ int)", "DELETE FROM " + table + " WHERE id = key_");
    const auto object = [&](const std::string& arguments, const std::string& saved) {
        return "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
               "table(column=(type=long key=yes update=yes name=id)column=(type=char(40) update=yes "
               "name=label)"
               " procedure=\"1 execute kx_some;1 " +
               arguments +
               "\" update.method.type=SP update.method=\"kx_save;1\" "
               "update.method.arguments=((\"key_\",column=(\"id\",new,in)),(\"label\",column=(\"" +
               saved +
               "\",new,in))) delete.method.type=SP delete.method=\"kx_remove;1\" "
               "delete.method.arguments=((\"key_\",column=(\"id\",new,in))))\r\n";
    };
    const Running running(object("last_id = 2, first_id = 1", "label"));
    ASSERT_TRUE(connect(*running.db));
    EXPECT_EQ(running.retrieve(), 2) << zveLastMessage(running.control);
    zveSetItemString(running.control, 1, 2, "tables");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(labels(), "tables - chairs");
    run("DROP PROCEDURE kx_save");
    declare("kx_save(key_ int, label varchar(40))",
            "UPDATE " + table + " SET " + group + " = label WHERE id = key_");
    zveSetItemString(running.control, 1, 2, "7");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(labels(), "7 - chairs");
    // The row that was retrieved goes, whatever its key was changed to.
    zveSetItemString(running.control, 1, 1, "3");
    running.send(ZVEM_DELETE_ROW, 1);
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(labels(), "- chairs");

    const Running wrong(object("last = 2, first_id = 1", "label"));
    ASSERT_TRUE(connect(*wrong.db));
    EXPECT_EQ(wrong.retrieve(), -1);
    EXPECT_NE(std::string(zveLastMessage(wrong.control)).find("last"), std::string::npos);

    const Running lacking(object("first_id = 2, last_id = 3", "gone"));
    ASSERT_TRUE(connect(*lacking.db));
    EXPECT_EQ(lacking.retrieve(), 2);
    zveSetItemString(lacking.control, 2, 2, "lost");
    EXPECT_EQ(lacking.send(ZVEM_UPDATE), -1);
    EXPECT_NE(std::string(zveLastMessage(lacking.control)).find("\"label\""), std::string::npos);
    EXPECT_EQ(labels(), "- chairs");
}

// Whoever maps the arguments may leave out what a procedure answers, wherever it stands.
TEST_P(Servers, RunProceduresWhoseAnswersNobodyWaitsFor) {
    const bool isPostgres = GetParam().isPostgres();
    run(isPostgres ? "DROP ROUTINE IF EXISTS kx_name" : "DROP PROCEDURE IF EXISTS kx_name");
    const std::string change = "UPDATE " + kxvmDbQuoteName(other, "kx Stock") + " SET " +
                               kxvmDbQuoteName(other, "group") + " = label WHERE id = key_; ";
    run(std::string("CREATE PROCEDURE kx_name(OUT done int, IN key_ int, IN label varchar(40), OUT told ") +
        (isPostgres ? "varchar) LANGUAGE plpgsql AS $$ BEGIN " + change + "done := 1; told := 'ok'; END $$"
                    : "varchar(40)) BEGIN " + change + "SET done = 1, told = 'ok'; SELECT 7; SELECT 8; END"));
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes name=id)column=(type=char(40) update=yes name=label)"
        "column=(type=char(40) name=told) retrieve=\"" +
        zveEscapeText("SELECT id, " + kxvmDbQuoteName(other, "group") + ", code FROM " +
                      kxvmDbQuoteName(other, "kx Stock") + " ORDER BY id") +
        "\" update.method.type=SP update.method=\"kx_name;1\" "
        "update.method.arguments=((\"done\",unused),(\"key_\",column=(\"id\",new,in)),"
        "(\"label\",column=(\"label\",new,in)),(\"told\",column=(\"told\",new,out))))\r\n");
    ASSERT_TRUE(connect(*running.db));
    EXPECT_EQ(running.retrieve(), 3) << zveLastMessage(running.control);
    zveSetItemString(running.control, 1, 2, "tables");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    EXPECT_EQ(labels(), "tables - chairs");
    EXPECT_EQ(running.text(1, 3), "ok");
    const std::pair<const char*, const char*> results[] = {
        {"1", isPostgres ? "1" : "7"}, {"2", isPostgres ? nullptr : "8"}, {"3", nullptr}};
    for (const auto& [number, value] : results) {
        const Running reading(std::string("release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
                                          "table(column=(type=long name=seven) procedure=\"") +
                              number +
                              " execute kx_name;1 done = null, key_ = 2, label = 'read', told = null\")\r\n");
        ASSERT_TRUE(connect(*reading.db));
        EXPECT_EQ(reading.retrieve(), value ? 1 : -1) << zveLastMessage(reading.control);
        EXPECT_EQ(reading.text(1, 1), value ? value : "");
    }
}

TEST_P(Servers, ReadProceduresThatAnswerInWhatTheyTake) {
    const bool isPostgres = GetParam().isPostgres();
    run(isPostgres ? "DROP ROUTINE IF EXISTS kx_grow" : "DROP PROCEDURE IF EXISTS kx_grow");
    run(isPostgres ? "CREATE PROCEDURE kx_grow(IN step int, INOUT size_ int) LANGUAGE plpgsql AS $$ BEGIN "
                     "size_ := size_ * 10 + step; END $$"
                   : "CREATE PROCEDURE kx_grow(IN step int, INOUT size_ int) BEGIN "
                     "SET size_ = size_ * 10 + step; SELECT size_; END");
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=size_) "
        "procedure=\"1 execute kx_grow;1 step = 2, size_ = :size\" arguments=((\"size\", number)))\r\n");
    ASSERT_TRUE(connect(*running.db));
    EXPECT_EQ(running.retrieve({zve::Value(std::int64_t{4})}), 1) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(1, 1), "42");
    run("DROP PROCEDURE kx_grow");
    EXPECT_EQ(running.retrieve({zve::Value(std::int64_t{4})}), -1) << "a call that fails is no empty answer";
}

TEST_P(Servers, TellWhatMayReadTablesThatNobodyNames) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    run("CREATE VIEW kx_prices AS SELECT price FROM " + table);
    run(std::string("CREATE FUNCTION kx_count() RETURNS bigint ") +
        (GetParam().isPostgres() ? "LANGUAGE sql AS 'SELECT count(*) FROM " + table + "'"
                                 : "READS SQL DATA RETURN (SELECT count(*) FROM " + table + ")"));
    const std::pair<std::string, bool> kSelects[] = {{"SELECT price FROM " + table, true},
                                                     {"SELECT price FROM kx_prices", true},
                                                     {"SELECT kx_count()", true},
                                                     {"SELECT name FROM kx_person", false}};
    for (const auto& [select, reads] : kSelects) {
        control::SavedSince since(select, kxvmDbDialect(other));
        control::NoteSaved("kx Stock");
        EXPECT_EQ(since.any(other), reads) << select << other.errorText;
    }
    run("DROP FUNCTION kx_count");
    run("DROP VIEW kx_prices");
}

TEST_P(Servers, LetTheProgramLiveAndStopWhileTheyWork) {
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long name=a) "
        "retrieve=\"SELECT " +
        std::string(GetParam().isPostgres() ? "1 FROM pg_sleep(20)" : "SLEEP(20)") + "\")\r\n");
    ASSERT_TRUE(connect(*running.db));
    const auto begun = std::chrono::steady_clock::now();
    const AtFirstLook look([&] { return zveEndRetrieve(running.control), true; });
    running.retrieve();
    EXPECT_TRUE(look.happened());
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));
    EXPECT_EQ(zveLastMessage(running.control), "");
    EXPECT_TRUE(kxvmDbPrepare(*running.db, "SELECT 1") && kxvmDbExecute(*running.db))
        << running.db->errorText;
}

TEST_P(Servers, LoseNothingWhenTheyGoAway) {
    const auto running = open();
    const auto kill = [&] {
        if (GetParam().isPostgres())
            answer(
                "SELECT CAST(count(pg_terminate_backend(pid)) AS text) FROM pg_stat_activity WHERE pid <> "
                "pg_backend_pid() "
                "AND datname = current_database()");
        else
            run("KILL " + answer("SELECT CAST(max(id) AS char) FROM information_schema.processlist WHERE id "
                                 "<> connection_id() AND user = substring_index(user(), '@', 1)"));
    };
    for (int i = 0; i < 100; ++i)
        zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW, 0), 2, "new");
    zveSetItemString(running->control, 1, 2, "changed");
    {
        const AtFirstLook look([&] { return kill(), true; });
        const Impatient impatient;
        EXPECT_LT(running->send(ZVEM_UPDATE), 0);
        EXPECT_TRUE(look.happened());
    }
    EXPECT_EQ(zveLastMessage(running->control), "The connection to the database was lost.");
    EXPECT_EQ(running->send(ZVEM_MODIFIED_COUNT), 101);
    EXPECT_EQ(labels(), "lamps - chairs");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 101) << zveLastMessage(running->control);

    const Running reading(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long name=a) "
        "retrieve=\"SELECT " +
        std::string(GetParam().isPostgres() ? "1 FROM pg_sleep(20)" : "SLEEP(20)") + "\")\r\n");
    ASSERT_TRUE(connect(*reading.db));
    const AtFirstLook look([&] { return kill(), true; });
    EXPECT_LT(reading.retrieve(), 0);
    EXPECT_EQ(zveLastMessage(reading.control), "The connection to the database was lost.");
}

// A statement, or only the commit, takes as long as nobody waits.
TEST_P(Servers, TakeBackWhatIsCancelledWhileItIsSaved) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    const auto isSleeping = [&] {
        return answer(isPostgres ? "SELECT CAST(count(*) AS text) FROM pg_stat_activity WHERE wait_event = "
                                   "'PgSleep'"
                                 : "SELECT CAST(count(*) AS char) FROM information_schema.processlist WHERE "
                                   "state = 'User sleep'") != "0";
    };
    const auto isCancelled = [&] { return isSleeping() && pressCancel(); };
    const auto isLost = [&] {
        return isSleeping() &&
               answer(
                   "SELECT CAST(pg_terminate_backend(pid) AS text) FROM pg_stat_activity WHERE "
                   "wait_event = 'PgSleep'") == "true";
    };
    const struct {
        bool onlyCommit;
        std::function<bool()> act;
        long answer;
        std::string_view message;
    } cases[] = {
        {false, isCancelled, -1, "The work was stopped."},
        {true, isCancelled, -1, "The work was stopped."},
        {true, isLost, ZVE_UNSURE, "The connection was lost while the database was saving."},
    };
    if (isPostgres)
        run("CREATE OR REPLACE FUNCTION kx_wait() RETURNS trigger LANGUAGE plpgsql AS "
            "$$ BEGIN PERFORM pg_sleep(20); RETURN NEW; END $$");
    for (const auto& each : cases) {
        SCOPED_TRACE(each.message);
        if (each.onlyCommit && !isPostgres) break;  // the other one has nothing that waits for a commit
        run(!isPostgres ? "CREATE TRIGGER kx_wait BEFORE UPDATE ON " + table + " FOR EACH ROW DO SLEEP(20)"
            : each.onlyCommit ? "CREATE CONSTRAINT TRIGGER kx_wait AFTER UPDATE ON " + table +
                                    " DEFERRABLE INITIALLY DEFERRED FOR EACH ROW EXECUTE FUNCTION kx_wait()"
                              : "CREATE TRIGGER kx_wait BEFORE UPDATE ON " + table +
                                    " FOR EACH ROW EXECUTE FUNCTION kx_wait()");
        const auto running = open();
        zveSetItemString(running->control, 1, 2, "changed");
        const auto begun = std::chrono::steady_clock::now();
        {
            const AtFirstLook look(each.act);
            const Impatient impatient;
            EXPECT_EQ(running->send(ZVEM_UPDATE), each.answer);
            EXPECT_TRUE(look.happened());
        }
        EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(9));
        EXPECT_TRUE(zveLastMessage(running->control).starts_with(each.message))
            << zveLastMessage(running->control);
        EXPECT_EQ(running->send(ZVEM_MODIFIED_COUNT), 1);
        EXPECT_EQ(labels(), "lamps - chairs");
        run("DROP TRIGGER kx_wait" + (isPostgres ? " ON " + table : ""));
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(labels(), "changed - chairs");
        run("UPDATE " + table + " SET " + kxvmDbQuoteName(other, "group") + " = 'lamps' WHERE id = 1");
    }
}

// The cancel may meet any statement, and the time between two.
TEST_P(Servers, KnowWhatWasSavedWhenItWasCancelled) {
    KX_TRANSACTION db;
    ASSERT_TRUE(connect(db)) << db.errorText;
    const std::string set = "UPDATE " + kxvmDbQuoteName(db, "kx Stock") + " SET " +
                            kxvmDbQuoteName(db, "group") + " = ? WHERE id = 1";
    int inARow = 0;
    for (int moment = 0; inARow < 10; ++moment) {
        SCOPED_TRACE(moment);
        ASSERT_LT(moment, 2000);
        const std::string before = labels(), text = std::to_string(moment);
        const auto end = std::chrono::steady_clock::now() + moment * std::chrono::microseconds(100);
        bool isSaved = false;
        {
            KX_DBWRITING writing(db, [&] { return std::chrono::steady_clock::now() < end; });
            KX_TRANSACTION& used = writing.transaction;
            isSaved = kxvmDbBeginTrans(used) && kxvmDbPrepare(used, set) && kxvmDbExecute(used, {text}) &&
                      kxvmDbCommit(used);
            if (!isSaved) kxvmDbRollback(used);
            inARow = isSaved && !writing.whyOver() ? inARow + 1 : 0;
        }
        EXPECT_FALSE(kxvmDbIsLost(db));
        EXPECT_EQ(labels(), isSaved ? text + " - chairs" : before) << db.errorText;
    }
}

// Columns of every type, with values that no other type has.
struct Typed {
    const char* type;
    const char* values[2];
    const char* shown = nullptr;  // the first one, where it isn't as the server writes it
};
constexpr Typed kPostgresTypes[] = {
    {"inet", {"'10.0.0.1'", "'10.0.0.0/8'"}},
    {"cidr", {"'10.0.0.0/8'", "NULL"}},
    {"date", {"'0044-03-15 BC'", "'infinity'"}, ""},
    {"timestamp", {"'2024-05-31 13:05:07.123456'", "'0044-03-15 01:02:03 BC'"}},
    {"timestamptz", {"'2024-05-31 13:05:07.123456'", "'infinity'"}},
    {"time", {"'13:05:07.123456'", "'24:00'"}},
    {"timetz", {"'13:05:07.5+03'", "NULL"}},
    {"bit(12)", {"B'101010101010'", "B'000000000001'"}},
    {"boolean", {"true", "false"}, "1"},
    {"numeric", {"10 / 3.0", "'NaN'"}},
    {"numeric(38,10)", {"1234567890123456789012345678.0123456789", "-1"}},
    {"numeric(50,5)", {"123456789012345678901234567890123456789012345.12345", "1"}, "1.2345678901234567e+44"},
    {"bigint", {"-9223372036854775807", "9223372036854775807"}},
    {"real", {"0.1", "'NaN'"}},
    {"real", {"'NaN'", "'Infinity'"}},
    {"double precision", {"0.1", "1e300"}},
    {"double precision", {"'-Infinity'", "'NaN'"}},
    {"money", {"-1234.5", "NULL"}, "-1234.50"},
    {"uuid", {"'a0eebc99-9c0b-4ef8-bb6d-6bb9bd380a11'", "NULL"}},
    {"json", {"'{\"a\": 1}'", "NULL"}},
    {"jsonb", {"'{\"a\": 1}'", "NULL"}},
    {"xml", {"'<a/>'", "NULL"}},
    {"interval", {"'1 day 02:03:00'", "NULL"}},
    {"int[]", {"'{1,2}'", "'{}'"}},
    {"point", {"'(1,2)'", "NULL"}},
    {"char(5)", {"'ab'", "''"}, "ab"},
    {"bytea", {"'\\x00ff'", "NULL"}, nullptr},
};
constexpr Typed kMariaTypes[] = {
    {"date", {"'0000-00-00'", "'2024-00-00'"}, ""},
    {"datetime(6)", {"'2024-05-31 13:05:07.123456'", "'0000-00-00'"}},
    {"timestamp NULL", {"'2024-05-31 13:05:07'", "NULL"}},
    {"time(6)", {"'13:05:07.123456'", "'838:59:59'"}},
    {"time", {"'-01:02:03'", "'01:02:03'"}},
    {"year", {"2024", "NULL"}},
    {"bit(12)", {"2730", "1"}, "2730"},
    {"boolean", {"true", "false"}, "1"},
    {"decimal(38,10)", {"1234567890123456789012345678.0123456789", "-1"}},
    {"decimal(65,30)",
     {"12345678901234567890123456789012345.123456789012345678901234567890", "1"},
     "1.234567890123457e+34"},
    {"bigint", {"-9223372036854775807", "9223372036854775807"}},
    {"bigint unsigned", {"18446744073709551615", "0"}},
    {"float", {"12345.67", "0.1"}},
    {"double", {"0.1", "1e300"}},
    {"uuid", {"'a0eebc99-9c0b-4ef8-bb6d-6bb9bd380a11'", "NULL"}},
    {"json", {"'{\"a\": 1}'", "NULL"}},
    {"inet6", {"'::1'", "NULL"}},
    {"enum('a', 'b')", {"'a'", "NULL"}},
    {"set('a', 'b')", {"'a,b'", "''"}},
    {"varchar(20) COLLATE utf8mb4_bin", {"'Größe'", "''"}},
    {"char(5)", {"'ab'", "''"}},
    {"varbinary(9)", {"x'00ff'", "NULL"}, nullptr},
};

TEST_P(Servers, SaveRowsWithValuesOfAllTypes) {
    const bool isPostgres = GetParam().isPostgres();
    const std::span<const Typed> types = isPostgres ? std::span<const Typed>(kPostgresTypes) : kMariaTypes;
    if (!isPostgres) run("SET sql_mode = ''");
    std::string definition, rows[2], whole;
    for (std::size_t i = 0; i < types.size(); ++i) {
        const std::string name = "c" + std::to_string(i);
        definition += ", " + name + ' ' + types[i].type;
        for (const int row : {0, 1}) rows[row] += std::string(", ") + types[i].values[row];
        whole += ", coalesce(CAST(" + name + (isPostgres ? " AS text), '-')" : " AS char), '-')");
    }
    run("DROP TABLE IF EXISTS kx_types");
    run("CREATE TABLE kx_types (id int PRIMARY KEY, label varchar(20)" + definition + ")");
    for (const int row : {0, 1})
        run("INSERT INTO kx_types VALUES (" + std::to_string(row) + ", 'old'" + rows[row] + ")");
    const auto inDatabase = [&](int row) {
        return answer("SELECT concat_ws('|'" + whole + ") FROM kx_types WHERE id = " + std::to_string(row));
    };
    const std::string before[] = {inDatabase(0), inDatabase(1)};

    const auto running = openTable("SELECT * FROM kx_types ORDER BY id");
    for (std::size_t i = 0; i < types.size(); ++i) {
        const Typed& type = types[i];
        const std::string_view value = type.values[0];
        const bool isQuoted = value[0] == '\'' || value[0] == 'B';
        const std::size_t begin = value.find('\'') + 1;
        const std::string written(isQuoted ? value.substr(begin, value.size() - begin - 1) : value);
        const bool isBytes = std::string_view(type.type).starts_with("bytea") ||
                             std::string_view(type.type).starts_with("varb");
        if (isBytes || std::string_view(type.type) == "numeric") continue;
        EXPECT_EQ(running->text(1, column(*running, "c" + std::to_string(i))),
                  type.shown ? type.shown : written)
            << type.type;
    }
    for (const long row : {1, 2}) zveSetItemString(running->control, row, column(*running, "label"), "new");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 2) << zveLastMessage(running->control);
    for (const int row : {0, 1}) EXPECT_EQ(inDatabase(row), before[row]);
    EXPECT_EQ(answer("SELECT min(label) FROM kx_types"), "new");

    // Which column is it, when a row can't be found again?
    for (std::size_t i = 0; HasFailure() && i < types.size(); ++i) {
        const auto one = openTable("SELECT id, label, c" + std::to_string(i) + " FROM kx_types ORDER BY id");
        for (const long row : {1, 2}) zveSetItemString(one->control, row, 2, std::to_string(i).c_str());
        EXPECT_EQ(one->send(ZVEM_UPDATE), 2) << types[i].type << ' ' << zveLastMessage(one->control);
    }
    run("DROP TABLE kx_types");
}

TEST_P(Servers, TakeLengthsOfTimeWhereTheirColumnsHoldThem) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    const auto running = std::make_unique<Running>(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long key=yes name=id "
        "dbname=\"kx Stock.id\") column=(type=time update=yes updatewhereclause=yes name=at "
        "dbname=\"kx Stock.at\") retrieve=\"" +
        zveEscapeText("SELECT id, at FROM " + table + " ORDER BY id") +
        "\" update=\"kx Stock\" updatewhere=1)\r\ncolumn(band=detail id=2 name=at tabsequence=10 x=\"10\" "
        "y=\"2\" height=\"16\" width=\"100\" edit.limit=0)\r\n");
    EXPECT_TRUE(connect(*running->db)) << running->db->errorText;
    EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
    constexpr int at = 2;
    const auto type = [&](const char* text) {
        SetFocus(running->control);
        EXPECT_EQ(zveSetCurrentCell(running->control, 1, at), 0);
        KeyPress('A', MK_CONTROL);
        TypeText(text);
        return running->send(ZVEM_ACCEPT_EDIT);
    };
    Running::heard = [&](int code) {
        if (code == ZVEN_OWN_DIALOG) zveSetActionCode(running->control, 1);
    };
    if (isPostgres) {
        EXPECT_LT(type("123:59"), 0);
        return;
    }
    for (const auto& [typed, kept] : {std::pair("123:59", "123:59:00"), {"-2:30", "-02:30:00"}}) {
        EXPECT_EQ(type(typed), 0);
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(answer("SELECT CAST(at AS char) FROM `kx Stock` WHERE id = 1"), kept);
        EXPECT_EQ(running->retrieve(), 3);
        EXPECT_EQ(running->text(1, at), kept);
    }
    const std::string file = GetTempPath() + "worked.csv";
    std::ofstream(file) << "id,at\n8,30:15:00\n";
    EXPECT_EQ(running->send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(file.c_str())), 1);
    EXPECT_EQ(zveLastMessage(running->control), "");
    EXPECT_EQ(running->text(4, at), "30:15:00");
}

TEST_P(Servers, RefuseAValueThatDoesntFitInsteadOfAnotherOne) {
    if (!GetParam().isPostgres()) run("SET GLOBAL sql_mode = ''");
    const auto running = open();
    if (!GetParam().isPostgres()) run("SET GLOBAL sql_mode = default");
    zveSetItemString(running->control, 1, column(*running, "c_price"), "12345678901234");
    EXPECT_EQ(running->send(ZVEM_UPDATE), -1);
    EXPECT_EQ(running->retrieve(), 3);
    EXPECT_EQ(running->text(1, column(*running, "c_price")), "1234567890.12");
}

// An object may be older than the dates of its table.
TEST_P(Servers, KeepTheDayThatAPersonWroteIntoATextThatBecameADate) {
    const bool isPostgres = GetParam().isPostgres();
    run("DROP TABLE IF EXISTS kx_tidied");
    run("CREATE TABLE kx_tidied (id int PRIMARY KEY, day varchar(20), seen varchar(20))");
    run("INSERT INTO kx_tidied VALUES (1, '2026-05-01', '2026-05-01 10:00:00'), (2, NULL, NULL)");
    const auto running = openTable("SELECT * FROM kx_tidied ORDER BY id");
    for (const std::string& change :
         {"day " + std::string(isPostgres ? "TYPE date USING day::date" : "date"),
          "seen " + std::string(isPostgres ? "TYPE timestamp USING seen::timestamp" : "datetime")})
        run("ALTER TABLE kx_tidied " + std::string(isPostgres ? "ALTER " : "MODIFY ") + change);
    const zve::FormatSettings before = zve::formatSettings();
    zve::FormatSettings british = before;
    british.shortDate = "dd/mm/yyyy";
    zve::setFormatSettings(british);
    EXPECT_EQ(running->retrieve(), 2) << zveLastMessage(running->control);
    const auto type = [&](long row, const char* day, const char* seen) {
        zveSetItemString(running->control, row, 2, day);
        zveSetItemString(running->control, row, 3, seen);
    };
    type(1, "05/06/2026", "03/04/2026 12:30");
    type(2, "2026-06-07", "5.6.26");
    const long added = running->send(ZVEM_INSERT_ROW);
    zveSetItemString(running->control, added, 1, "3");
    type(added, "04/03/2026", "2026-05-01 10:00:00");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(1, 2), "2026-06-05");
    const auto row = [&](int id) {
        const std::string day = "CAST(day AS char(10))", seen = "CAST(seen AS char(19))";
        return answer("SELECT concat(" + day + ", ' ', " + seen +
                      ") FROM kx_tidied WHERE id = " + std::to_string(id));
    };
    EXPECT_EQ(row(1), "2026-06-05 2026-04-03 12:30:00");
    EXPECT_EQ(row(2), "2026-06-07 2026-06-05 00:00:00");
    EXPECT_EQ(row(3), "2026-03-04 2026-05-01 10:00:00");

    zveSetItemString(running->control, 1, 2, "05/13/2026");
    EXPECT_EQ(running->send(ZVEM_UPDATE), -1);
    EXPECT_TRUE(std::string(zveLastMessage(running->control)).starts_with("Row 1: \"05/13/2026\" can't be "))
        << zveLastMessage(running->control);
    zve::setFormatSettings(before);
    run("DROP TABLE kx_tidied");
}

// A table may demand more than an object has.
TEST_P(Servers, FillInTheRestOfANewRowWhereTheyAlwaysDid) {
    if (GetParam().isPostgres()) return;
    run("DROP TABLE IF EXISTS kx_demanding");
    run("CREATE TABLE kx_demanding (id int AUTO_INCREMENT PRIMARY KEY, label varchar(9), n int NOT NULL, "
        "price decimal(8,2) NOT NULL, code char(3) NOT NULL, note text NOT NULL, kind enum('a', 'b') NOT "
        "NULL, "
        "marks set('a', 'b') NOT NULL, since date NOT NULL, seen datetime NOT NULL, bits bit(4) NOT NULL, "
        "twice int AS (n * 2), places int NOT NULL DEFAULT 4)");
    const auto running = openTable("SELECT id, label FROM kx_demanding");
    const auto save = [&] {
        zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW), 2, "ours");
        return running->send(ZVEM_UPDATE);
    };
    EXPECT_EQ(save(), -1) << "a strict one never did";
    run("SET sql_mode = '', GLOBAL sql_mode = ''");
    run("INSERT INTO kx_demanding (label) VALUES ('theirs')");
    EXPECT_EQ(save(), 2) << zveLastMessage(running->control);
    run("SET GLOBAL sql_mode = default");
    EXPECT_EQ(
        answer("SELECT CAST(count(DISTINCT n, price, code, note, kind, marks, since, seen, bits, twice, "
               "places) AS char) FROM kx_demanding"),
        "1");
    run("DROP TABLE kx_demanding");
}

TEST_P(Servers, KeepAllDigitsOfADecimal) {
    run("DROP TABLE IF EXISTS kx_digits");
    run("CREATE TABLE kx_digits (id int PRIMARY KEY, n decimal(38,10))");
    run("INSERT INTO kx_digits VALUES (1, 0)");
    const auto running = openTable("SELECT * FROM kx_digits");
    for (const char* number : {"1234567890123456789012345678.0123456789", "-0.0000000001",
                               "9999999999999999999999999999.9999999999"}) {
        zveSetItemString(running->control, 1, 2, number);
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(answer(std::string("SELECT CAST(n AS ") + (GetParam().isPostgres() ? "text" : "char") +
                         ") FROM kx_digits"),
                  number);
        EXPECT_EQ(running->text(1, 2), number);
    }
    run("DROP TABLE kx_digits");
}

TEST_P(Servers, KeepAllDigitsOfASingleNumber) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string single = isPostgres ? " real" : " float";
    run("DROP TABLE IF EXISTS kx_singles");
    EXPECT_FALSE(kxvmDbPrepare(other, "SELECT price FROM kx_singles WHERE id = 1"));
    run("CREATE TABLE kx_singles (id int PRIMARY KEY, price" + single + ", rate" + single + ')');
    run("INSERT INTO kx_singles VALUES (1, 12345.67, 0.1), (2, 12345.7, -1234567.9), (3, NULL, 3e38)");
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(other, "SELECT price FROM kx_singles WHERE id = 1") && kxvmDbExecute(other) &&
                kxvmDbFetch(other, row));
    EXPECT_EQ(row, KX_DBROW{12345.67});
    const struct {
        const char* select;
        int price, rate;
    } cases[] = {
        {"SELECT * FROM kx_singles ORDER BY id", 2, 3},
        {"SELECT rate, id, price -- each\nFROM kx_singles ORDER BY 2", 3, 1},
        {"SELECT s.id, s.price AS id2, rate price FROM kx_singles s ORDER BY s.id;", 2, 3},
        {"SELECT DISTINCT s.* FROM kx_singles s JOIN kx_singles t ON t.id >= s.id ORDER BY id", 2, 3},
        {"SELECT id, price, rate, count(*) FROM kx_singles GROUP BY id, price, rate ORDER BY id", 2, 3},
        {"SELECT * FROM (SELECT id, rate AS price, price AS rate FROM kx_singles) x ORDER BY id", 3, 2},
    };
    for (const auto& [select, price, rate] : cases) {
        SCOPED_TRACE(select);
        const auto running = openTable(select);
        EXPECT_EQ(running->text(1, price), "12345.67");
        EXPECT_EQ(running->text(2, price), "12345.7");
        EXPECT_EQ(running->text(3, price), "");
        EXPECT_EQ(running->text(2, rate), "-1234567.9");
    }
    const auto running = openTable("SELECT * FROM kx_singles ORDER BY id");
    for (const long row : {1, 2, 3}) zveSetItemString(running->control, row, 3, "16777.217");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(1, 3), "16777.217");
    EXPECT_EQ(running->retrieve(), 3);
    EXPECT_EQ(running->text(3, 3), "16777.217");
    run("DROP TABLE kx_singles");
}

// PostgreSQL reads and writes them in the form of its own country, whatever the program speaks.
TEST_P(Servers, SaveAndFindAmountsOfMoneyInEveryCountry) {
    if (!GetParam().isPostgres()) return;
    const std::string database = "ALTER DATABASE " + GetParam().login.database;
    for (const char* country : {"C", "nl_NL.UTF-8", "de_DE.UTF-8", "fr_FR.UTF-8"}) {
        SCOPED_TRACE(country);
        run("DROP TABLE IF EXISTS kx_money");
        run("CREATE TABLE kx_money (id serial PRIMARY KEY, label varchar(9), amount money)");
        run("INSERT INTO kx_money (amount) VALUES (CAST(-12345.67 AS numeric)), (CAST(0.1 AS numeric)), "
            "(NULL)");
        run(database + " SET lc_monetary = '" + country + "'");
        const auto amounts = [&] {
            return answer(
                "SELECT string_agg(CAST(CAST(amount AS numeric) AS text), ' ' ORDER BY id) FROM kx_money");
        };
        const auto running = openTable("SELECT * FROM kx_money ORDER BY id");
        EXPECT_EQ(running->text(1, 3), "-12345.67");
        zveSetItemString(running->control, 1, 2, "other");
        zveSetItemString(running->control, 2, 3, "1234.56");
        zveSetItemString(running->control, 3, 3, "99.95");
        zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW), 3, "-0.05");
        EXPECT_EQ(running->send(ZVEM_UPDATE), 4) << zveLastMessage(running->control);
        EXPECT_EQ(amounts(), "-12345.67 1234.56 99.95 -0.05");
        EXPECT_EQ(running->text(2, 3), "1234.56");

        run("DROP PROCEDURE IF EXISTS kx_pay");
        run("CREATE PROCEDURE kx_pay(key_ int, INOUT paid money) LANGUAGE plpgsql AS $$ BEGIN "
            "UPDATE kx_money SET amount = paid WHERE id = key_; END $$");
        KX_DBROW answers;
        EXPECT_TRUE(kxvmDbCall(*running->db, "kx_pay",
                               {{"key_", std::int64_t{3}}, {"paid", std::string("2345.67"), true, true}},
                               answers))
            << running->db->errorText;
        EXPECT_EQ(answers, KX_DBROW{std::string("2345.67")});
        EXPECT_EQ(amounts(), "-12345.67 1234.56 2345.67 -0.05");
        run("UPDATE kx_money SET amount = CAST(99.95 AS numeric) WHERE id = 3");

        std::string error;
        const Running asked(
            zveSyntaxFromSQL(other, "SELECT id FROM kx_money WHERE amount IN (:n, CAST(99.95 AS money))", {},
                             "style(type=tabular)", error));
        ASSERT_TRUE(connect(*asked.db));
        EXPECT_EQ(asked.retrieve({zve::Value(std::string("1234.56"))}), 2) << zveLastMessage(asked.control);
    }
    run(database + " RESET lc_monetary");
    run("DROP PROCEDURE kx_pay");
    run("DROP TABLE kx_money");
}

TEST_P(Servers, FindARowByAllDigitsOfItsNumber) {
    run("DROP TABLE IF EXISTS kx_digits");
    run("CREATE TABLE kx_digits (n decimal(24,0), price decimal(24,2))");
    run("INSERT INTO kx_digits VALUES (12345678901234567890, 1), (12345678901234567000, 0.1), "
        "(3, 12345678901234567890.12)");
    const struct {
        const char *column, *number;
    } cases[] = {
        {"n", "12345678901234567890"}, {"price", "0.10"}, {"price", "12345678901234567890.12"}, {"n", "3.0"}};
    for (const auto& [column, number] : cases) {
        std::string error;
        const std::string wanted = std::string(column) + " FROM kx_digits WHERE " + column + " = :n";
        const Running running(zveSyntaxFromSQL(other, "SELECT " + wanted, {}, "style(type=tabular)", error));
        ASSERT_TRUE(connect(*running.db));
        EXPECT_EQ(running.retrieve({zve::numberFromPlainText(number)}), 1)
            << number << zveLastMessage(running.control);
    }
    run("DROP TABLE kx_digits");
}

// A host has written something, and opens an object.
TEST_P(Servers, KeepAnOpenTransactionWhenASelectIsWrong) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=a) retrieve=\"SELECT nothing\")\r\n");
    ASSERT_TRUE(connect(*running.db));
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    ASSERT_TRUE(kxvmDbBeginTrans(*running.db) && kxvmDbPrepare(*running.db, "DELETE FROM " + table) &&
                kxvmDbExecute(*running.db));
    EXPECT_LT(running.retrieve(), 0);
    EXPECT_TRUE(kxvmDbCommit(*running.db)) << running.db->errorText;
    EXPECT_EQ(labels(), "");
}

TEST_P(Servers, ShareFormatsBetweenTheirUsers) {
    if (!GetParam().isPostgres()) return;  // MariaDB's users have their rights for a whole database
    run("DROP TABLE IF EXISTS kxcat_formats");
    run("DROP ROLE IF EXISTS kx_colleague");
    run("CREATE ROLE kx_colleague");
    const std::size_t first = kxvmLoadFormatCatalog(other).size();
    ASSERT_TRUE(kxvmAddDisplayFormat(other, {"Ours", "0.000", KXFK_NUMBER})) << other.errorText;
    KX_TRANSACTION colleague;
    ASSERT_TRUE(connect(colleague));
    ASSERT_TRUE(kxvmDbPrepare(colleague, "SET ROLE kx_colleague") && kxvmDbExecute(colleague));
    EXPECT_TRUE(kxvmAddDisplayFormat(colleague, {"Theirs", "0.0", KXFK_NUMBER})) << colleague.errorText;
    EXPECT_EQ(kxvmLoadFormatCatalog(colleague).size(), first + 2);

    run("REVOKE ALL ON kxcat_formats FROM PUBLIC");
    ASSERT_TRUE(kxvmAddDisplayFormat(other, {"Kept back", "0.000", KXFK_NUMBER})) << other.errorText;
    colleague.catalogues.reset();
    for (const bool isTold : {true, false}) {
        EXPECT_EQ(kxvmLoadFormatCatalog(colleague).size(), first);
        EXPECT_EQ(colleague.errorCode != 0, isTold) << colleague.errorText;
    }
    run("DROP TABLE kxcat_formats");

    // As earlier versions left it.
    run("CREATE TABLE kxcat_formats (kind char(1), place int, name text, format text, PRIMARY KEY (kind, "
        "name))");
    run("INSERT INTO kxcat_formats VALUES ('P', 1, 'First', '@')");
    ASSERT_TRUE(kxvmAddDisplayFormat(other, {"Ours", "0.000", KXFK_NUMBER})) << other.errorText;
    colleague.catalogues.reset();
    EXPECT_EQ(kxvmLoadFormatCatalog(colleague).size(), 2u) << colleague.errorText;
    run("DROP TABLE kxcat_formats");
    run("DROP ROLE kx_colleague");
}

TEST_P(Servers, KeepEditStylesWithLongCodeTables) {
    KX_DBLOGIN login = GetParam().login;
    if (GetParam().isPostgres()) {
        run("DROP TABLE IF EXISTS kxcat_edit_styles");
    } else {
        // As MariaDB itself comes, letters take four bytes of a key.
        run("DROP DATABASE IF EXISTS kx_styles");
        run("CREATE DATABASE kx_styles CHARACTER SET utf8mb4");
        login.database = "kx_styles";
    }
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, login, GetParam().password)) << db.errorText;
    std::vector<PZV_ESDEFROW> rows{
        {.name = "Länder", .first = "2", .code = KXSC_DROPDOWNLIST, .isNew = true}};
    for (int i = 0; i < 400; ++i)
        for (const char* text : {"Österreich ", "AT"})
            rows.push_back({.name = "Länder", .first = text + std::to_string(i), .code = KXSC_DROPDOWNLIST});
    ASSERT_TRUE(kxvmSaveEditStyle(db, rows)) << db.errorText;
    const std::string saved = kxvmGetEditStyle(db, "Länder")->values;
    EXPECT_TRUE(saved.starts_with("Österreich 0\tAT0/") && saved.ends_with("Österreich 399\tAT399/"))
        << saved;
    run(GetParam().isPostgres() ? "DROP TABLE kxcat_edit_styles" : "DROP DATABASE kx_styles");
}

// Also texts that are longer than a row may be there.
TEST_P(Servers, TakeTheStatementsThatRowsAreSavedAs) {
    run("DROP TABLE IF EXISTS kx_saved");
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(32766) name=a)"
        "column=(type=char(9000) name=b)column=(type=char(9000) name=c) update=\"kx_saved\")\r\n"
        "data(\"x\",\"y\",\"z\")\r\n");
    ASSERT_TRUE(connect(*running.db));
    const TemporaryFolder folder;
    const std::string path = folder / "rows.sql";
    ASSERT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0);
    std::ifstream file(path);
    for (std::string statement, line; std::getline(file, line);) {
        statement += line;
        if (line.ends_with(");\r")) run(std::exchange(statement, {}));
    }
    EXPECT_EQ(answer("SELECT concat(a, b, c) FROM kx_saved"), "xyz");
    run("DROP TABLE kx_saved");
}

TEST_P(Servers, SaveIntoTheTableThatWasRead) {
    run("DROP SCHEMA IF EXISTS kx_archive" + std::string(GetParam().isPostgres() ? " CASCADE" : ""));
    run("CREATE SCHEMA kx_archive");
    run("DROP TABLE IF EXISTS kx_customer");
    for (const char* table : {"kx_customer", "kx_archive.kx_customer", "kx_archive.only_there"}) {
        run(std::string("CREATE TABLE ") + table + " (id int PRIMARY KEY, name varchar(20))");
        run(std::string("INSERT INTO ") + table + " VALUES (1, 'old')");
    }
    for (const char* table : {"kx_archive.kx_customer", "kx_archive.only_there"}) {
        const auto running = openTable(std::string("SELECT * FROM ") + table);
        zveSetItemString(running->control, 1, 2, "new");
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(answer(std::string("SELECT name FROM ") + table), "new");
    }
    EXPECT_EQ(answer("SELECT name FROM kx_customer"), "old");
    const auto running = openTable("SELECT c.id, c.name FROM kx_customer c");
    zveSetItemString(running->control, 1, 2, "mine");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT name FROM kx_customer"), "mine");
    run("DROP TABLE kx_customer");
    run("DROP SCHEMA kx_archive" + std::string(GetParam().isPostgres() ? " CASCADE" : ""));
}

TEST_P(Servers, SaveRowsOfOneOfTheTablesThatAreRead) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    run("CREATE TABLE kx_sale (id int PRIMARY KEY, stock_id int, total decimal(8,2), sold date)");
    run("INSERT INTO kx_sale VALUES (7, 1, 10.5, '2024-05-31'), (8, 3, 2, NULL)");
    std::string error;
    const std::string laid =
        zveSyntaxFromSQL(other,
                         "SELECT kx_sale.id, total, sold, price FROM kx_sale JOIN " + table +
                             " ON stock_id = " + table + ".id ORDER BY kx_sale.id",
                         {}, "style(type=grid)", error);
    const std::unique_ptr<ZVE_OBJECT, decltype(&zveDestroyObject)> object(zveCompile(laid), zveDestroyObject);
    ASSERT_TRUE(object) << error;
    zve::Element& sale = object->object.need(zve::Section::TABLE);
    sale.set("update", "kx_sale");
    sale.children[0].set("key", "yes");
    for (const int column : {1, 2}) sale.children[static_cast<std::size_t>(column)].set("update", "yes");
    const Running running(zve::writeObject(object->object));
    ASSERT_TRUE(connect(*running.db));
    ASSERT_EQ(running.retrieve(), 2) << zveLastMessage(running.control);
    zveSetItemString(running.control, 1, 2, "11.25");
    zveSetItemString(running.control, 2, 3, "2024-06-01");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 2) << zveLastMessage(running.control);
    EXPECT_EQ(running.retrieve(), 2);
    EXPECT_EQ(running.text(1, 2) + ' ' + running.text(2, 3), "11.25 2024-06-01");
    run("DROP TABLE kx_sale");
}

TEST_P(Servers, TellWhatAColumnCanBeDeclaredAs) {
    if (GetParam().isPostgres()) run("CREATE TYPE pg_temp.\"kx Mood\" AS ENUM ('fine')");
    const std::vector<KX_DBTYPENAME> types = kxvmDbTypeList(other);
    ASSERT_FALSE(types.empty());
    EXPECT_EQ(types.back().name.find("kx Mood") != std::string::npos, GetParam().isPostgres());
    for (const KX_DBTYPENAME& type : types) {
        const char* const size = type.hasDecimals ? "(9, 2)" : type.hasLength ? "(9)" : "";
        run("CREATE TEMPORARY TABLE kx_typed (a " + type.name + size + ")");
        run("DROP TABLE kx_typed");
    }
}

TEST_P(Servers, DescribeWhatPeopleCanType) {
    const bool isPostgres = GetParam().isPostgres();
    if (isPostgres) run("CREATE TYPE kx_mood AS ENUM ('glad', 'melancholy')");
    run(std::string("CREATE TABLE kx_day (id bigint PRIMARY KEY, mood ") +
        (isPostgres ? "kx_mood" : "enum('glad', 'melancholy')") +
        ", twice int GENERATED ALWAYS AS (id * 2) STORED)");
    std::string error;
    const std::string laid = zveSyntaxFromSQL(other, "SELECT * FROM kx_day", {}, "style(type=grid)", error);
    EXPECT_NE(laid.find("type=char(10)"), laid.npos) << laid;
    EXPECT_EQ(laid.find("#,##0"), laid.npos) << "keys of every width show alike";
    EXPECT_NE(laid.find("tabsequence=20"), laid.npos);
    EXPECT_EQ(laid.find("tabsequence=30"), laid.npos) << "nobody can write what the database computes";
    run("DROP TABLE kx_day");
    if (isPostgres) run("DROP TYPE kx_mood");
}

// The person's time zone, as long as it lives.
class Zone {
  public:
    explicit Zone(const char* name) { setenv("TZ", name, 1); }
    ~Zone() { had_ ? setenv("TZ", former_.c_str(), 1) : unsetenv("TZ"); }
    Zone(const Zone&) = delete;
    Zone& operator=(const Zone&) = delete;

  private:
    const bool had_ = std::getenv("TZ");
    const std::string former_ = had_ ? std::getenv("TZ") : "";
};

TEST_P(Servers, ShowMomentsInThePersonsTimeZone) {
    const Zone zone("Asia/Kolkata");  // the same distance in all seasons
    KX_TRANSACTION db;
    EXPECT_TRUE(connect(db));
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(
                    db, GetParam().isPostgres()
                            ? "SELECT CAST(to_timestamp(0) AT TIME ZONE current_setting('TimeZone') AS text)"
                            : "SELECT CAST(from_unixtime(0) AS char)") &&
                kxvmDbExecute(db) && kxvmDbFetch(db, row))
        << db.errorText;
    EXPECT_EQ(std::get<std::string>(row.at(0)).substr(0, 19), "1970-01-01 05:30:00");
}

// Nobody waits for a locked row for ever because of it.
TEST_P(Servers, BeginASessionAlsoWhereTheyDontKnowTheTimeZone) {
    const bool isPostgres = GetParam().isPostgres();
    for (const auto& [name, isTold] :
         {std::pair("Europe/Nowhere", false), {"Asia/Kolkata", false}, {"America/New_York", true}}) {
        SCOPED_TRACE(name);
        if (isPostgres && isTold) continue;  // it knows this one
        const Zone zone(name);
        KX_TRANSACTION db;
        ASSERT_TRUE(connect(db)) << db.errorText;
        EXPECT_EQ(!kxvmDbZoneFault(db).empty(), isTold) << kxvmDbZoneFault(db);
        KX_DBROW row;
        ASSERT_TRUE(kxvmDbPrepare(db, isPostgres ? "SHOW lock_timeout"
                                                 : "SELECT CAST(@@innodb_lock_wait_timeout AS char)") &&
                    kxvmDbExecute(db) && kxvmDbFetch(db, row))
            << db.errorText;
        EXPECT_EQ(std::get<std::string>(row.at(0)),
                  std::to_string(kDbSecondsForLocks) + (isPostgres ? "s" : ""));
    }
}

TEST_P(Servers, SaveARowAgainWhoseValuesTheyFilledInOrRounded) {
    const std::string odd = kxvmDbQuoteName(other, "odd.name");
    run("DROP TABLE IF EXISTS kx_filled");
    run("CREATE TABLE kx_filled (id int PRIMARY KEY, city varchar(20) DEFAULT 'Bonn', price decimal(8,1), " +
        odd + " varchar(9), since timestamp NULL DEFAULT CURRENT_TIMESTAMP, more " +
        (GetParam().isPostgres() ? "text[] DEFAULT '{}')" : "bit(1) DEFAULT b'1')"));
    const auto running = openTable("SELECT * FROM kx_filled");
    const long row = running->send(ZVEM_INSERT_ROW);
    zveSetItemString(running->control, row, 1, "7");
    zveSetItemString(running->control, row, 3, "2.25");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(row, 2), "Bonn");
    zveSetItemString(running->control, row, 4, "odd");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT " + odd + " FROM kx_filled"), "odd");
    const std::string file = GetTempPath() + "empty_city.csv";
    std::ofstream(file) << "id,city,since,more\n8,,,\n";
    EXPECT_EQ(running->send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(file.c_str())), 1);
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT count(*) FROM kx_filled WHERE city IS NULL AND since IS NOT NULL AND id = 8"),
              "1");
    EXPECT_EQ(answer("SELECT count(*) FROM kx_filled WHERE more IS NULL AND id = 8"), "1");
    run("DROP TABLE kx_filled");
}

TEST_P(Servers, SaveANewRowAgainWhoseKeyTheyMade) {
    const struct {
        const char *postgres, *maria;
        const char* typed = nullptr;
    } keys[] = {
        {"id uuid DEFAULT gen_random_uuid(), PRIMARY KEY (id)", "id uuid DEFAULT uuid(), PRIMARY KEY (id)"},
        {"id uuid DEFAULT gen_random_uuid(), PRIMARY KEY (id)", "id uuid DEFAULT uuid(), PRIMARY KEY (id)",
         ""},
        {"id serial, made timestamptz DEFAULT now(), PRIMARY KEY (id, made)",
         "id int AUTO_INCREMENT, made datetime(6) DEFAULT now(6), PRIMARY KEY (id, made)"},
        {"id int PRIMARY KEY", "id int AUTO_INCREMENT PRIMARY KEY", "0"},
    };
    for (const auto& [postgres, maria, typed] : keys) {
        SCOPED_TRACE(maria);
        run("DROP TABLE IF EXISTS kx_made");
        run(std::string("CREATE TABLE kx_made (note varchar(9), ") +
            (GetParam().isPostgres() ? postgres : maria) + ")");
        const auto running = openTable("SELECT * FROM kx_made");
        const long row = running->send(ZVEM_INSERT_ROW);
        if (typed) zveSetItemString(running->control, row, 2, typed);
        for (const char* note : {"new", "again"}) {
            zveSetItemString(running->control, row, 1, note);
            EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
            EXPECT_EQ(answer("SELECT note FROM kx_made"), note);
        }
    }
    run("DROP TABLE kx_made");
}

// What the database does to the others when a row goes or gets another key is nobody else's change.
TEST_P(Servers, SaveRowsThatReferToEachOther) {
    run("DROP TABLE IF EXISTS kx_staff");
    run("CREATE TABLE kx_staff (id int PRIMARY KEY, boss int, note varchar(9), "
        "FOREIGN KEY (boss) REFERENCES kx_staff (id) ON DELETE SET NULL)");
    run("INSERT INTO kx_staff VALUES (1, NULL, 'a'), (2, 1, 'b'), (3, 1, 'c'), (4, 1, 'd')");
    const auto running = openTable("SELECT * FROM kx_staff ORDER BY id"),
               other = openTable("SELECT * FROM kx_staff");
    running->send(ZVEM_DELETE_ROW, 1);
    running->send(ZVEM_DELETE_ROW, 1);
    zveSetItemString(running->control, 1, 3, "new");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT max(concat(id, ' ', coalesce(boss, 0), ' ', note)) FROM kx_staff WHERE id = 3"),
              "3 0 new");
    EXPECT_EQ(running->text(1, 2), "");
    // Others still hear of it.
    other->send(ZVEM_DELETE_ROW, 1);
    zveSetItemString(other->control, 3, 3, "late");
    zveSetItemString(other->control, 2, 3, "late");
    EXPECT_EQ(other->send(ZVEM_UPDATE), -1);
    EXPECT_EQ(answer("SELECT max(note) FROM kx_staff"), "new");
    run("DROP TABLE kx_staff");
}

TEST_P(Servers, NameTheColumnThatRefersToNothingBesideOneCalledLikeTheTable) {
    run("DROP TABLE IF EXISTS kx_hours, kx_kind");
    run("CREATE TABLE kx_kind (code varchar(3) PRIMARY KEY)");
    run("CREATE TABLE kx_hours (id int PRIMARY KEY, kx_hours int, kind varchar(3), "
        "FOREIGN KEY (kind) REFERENCES kx_kind (code))");
    run("INSERT INTO kx_hours VALUES (1, 8, NULL)");
    const auto running = openTable("SELECT * FROM kx_hours");
    zveSetItemString(running->control, 1, 3, "OVT");
    EXPECT_LT(running->send(ZVEM_UPDATE), 0);
    EXPECT_EQ(running->send(ZVEM_CURRENT_COLUMN), 3) << zveLastMessage(running->control);
    run("DROP TABLE kx_hours, kx_kind");
}

TEST_P(Servers, FindARowAgainWhoseKeyATriggerHasReplaced) {
    const bool isPostgres = GetParam().isPostgres();
    run("DROP TABLE IF EXISTS kx_made");
    run("CREATE TABLE kx_made (code varchar(9) PRIMARY KEY, note varchar(9))");
    if (isPostgres) {
        run("CREATE OR REPLACE FUNCTION kx_code() RETURNS trigger LANGUAGE plpgsql AS $$ BEGIN "
            "NEW.code := 'K-' || replace(NEW.code, 'K-', ''); RETURN NEW; END $$");
        run("CREATE TRIGGER kx_code BEFORE INSERT OR UPDATE ON kx_made FOR EACH ROW EXECUTE FUNCTION "
            "kx_code()");
    } else {
        run("CREATE TRIGGER kx_code BEFORE INSERT ON kx_made FOR EACH ROW SET NEW.code = concat('K-', "
            "NEW.code)");
    }
    const auto running = openTable("SELECT * FROM kx_made");
    const long row = running->send(ZVEM_INSERT_ROW);
    for (const char* code : {"1", isPostgres ? "2" : "K-1"}) {
        zveSetItemString(running->control, row, 1, code);
        for (const char* note : {"new", "again"}) {
            zveSetItemString(running->control, row, 2, note);
            EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
            EXPECT_EQ(answer("SELECT concat(code, ' ', note) FROM kx_made"),
                      running->text(row, 1) + ' ' + note);
        }
    }
    EXPECT_EQ(running->text(row, 1), isPostgres ? "K-2" : "K-1");
    // Where nothing is a key there is none to ask for.
    run("ALTER TABLE kx_made DROP " + std::string(isPostgres ? "CONSTRAINT kx_made_pkey" : "PRIMARY KEY"));
    EXPECT_EQ(
        zveModify(running->control,
                  "code.key=no code.update=yes code.updatewhereclause=yes zevoform.table.updatewhere=1"),
        "");
    zveSetItemString(running->control, row, 2, "third");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    run("DROP TABLE kx_made");
    if (isPostgres) run("DROP FUNCTION kx_code");
}

// MariaDB tells its key only to those who may write it.
TEST_P(Servers, SaveANewRowAlsoOfWhoMayNotWriteItsKey) {
    if (GetParam().isPostgres()) return;
    run("CREATE OR REPLACE TABLE kx_made (id uuid DEFAULT uuid() PRIMARY KEY, note varchar(9))");
    run("CREATE OR REPLACE USER kx_guest IDENTIFIED BY 'guest'");
    run("GRANT SELECT, INSERT (note) ON kx_made TO kx_guest");
    const auto running = openTable("SELECT * FROM kx_made");
    KX_DBLOGIN guest = GetParam().login;
    guest.user = "kx_guest";
    ASSERT_TRUE(kxvmDbConnect(*running->db, guest, "guest")) << running->db->errorText;
    zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW), 2, "new");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT note FROM kx_made"), "new");
    run("DROP USER kx_guest");
    run("DROP TABLE kx_made");
}

TEST_P(Servers, SaveANewRowAlsoOfWhoMayNotTickItsBox) {
    const bool isPostgres = GetParam().isPostgres();
    run("DROP TABLE IF EXISTS kx_book");
    run("CREATE TABLE kx_book (id int PRIMARY KEY, lent boolean DEFAULT true, isFirst boolean GENERATED "
        "ALWAYS AS (id = 1) STORED)");
    run(isPostgres ? "CREATE ROLE kx_clerk LOGIN" : "CREATE OR REPLACE USER kx_clerk IDENTIFIED BY 'clerk'");
    run("GRANT SELECT, INSERT (id) ON kx_book TO kx_clerk");
    const auto running = openTable("SELECT id, lent, isFirst FROM kx_book");
    for (const char* box : {"lent", "isFirst"})
        for (const char* property : {".update=yes", ".tabsequence=9", ".checkbox.on=1", ".checkbox.off=0"})
            EXPECT_EQ(zveModify(running->control, std::string(box) + property), "");
    const auto add = [&](const char* id) {
        const long row = running->send(ZVEM_INSERT_ROW);
        zveSetItemString(running->control, row, column(*running, "id"), id);
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    };
    add("1");
    KX_DBLOGIN clerk = GetParam().login;
    clerk.user = "kx_clerk";
    ASSERT_TRUE(kxvmDbConnect(*running->db, clerk, "clerk")) << running->db->errorText;
    add("2");
    EXPECT_EQ(answer("SELECT concat(count(*), '') FROM kx_book WHERE lent"), "2");
    run("DROP TABLE kx_book");
    run(isPostgres ? "DROP ROLE kx_clerk" : "DROP USER kx_clerk");
}

TEST_P(Servers, TakeAnEmptiedCellForNoValueWhereTheyHaveNoEmptyText) {
    const bool isPostgres = GetParam().isPostgres();
    run("DROP TABLE IF EXISTS kx_emptied");
    if (isPostgres) run("DROP TYPE IF EXISTS kx_mood");
    if (isPostgres) run("CREATE TYPE kx_mood AS ENUM ('glad')");
    run(std::string("CREATE TABLE kx_emptied (id int PRIMARY KEY, note varchar(9), code uuid, mood ") +
        (isPostgres ? "kx_mood, sizes int[], doc json" : "enum('glad'), sizes enum('1', ''), doc json") +
        ")");
    run(std::string(
            "INSERT INTO kx_emptied VALUES (1, 'a', 'a0eebc99-9c0b-4ef8-bb6d-6bb9bd380a11', 'glad', ") +
        (isPostgres ? "'{1}', '{}')" : "'1', '{}')"));
    const auto running = openTable("SELECT * FROM kx_emptied");
    for (const int column : {2, 3, 4, 5, 6}) {
        zveSetItemString(running->control, 1, column, "");
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << column << zveLastMessage(running->control);
    }
    EXPECT_EQ(
        answer("SELECT concat(note IS NULL, code IS NULL, mood IS NULL, sizes IS NULL, doc IS NULL) FROM "
               "kx_emptied"),
        isPostgres ? "ftttt" : "01101");
    run("DROP TABLE kx_emptied");
    if (isPostgres) run("DROP TYPE kx_mood");
}

TEST_P(Servers, TakeAnEmptiedNameOfAnotherRowForNoValueUnlessOneHasIt) {
    run("DROP TABLE IF EXISTS kx_emptied");
    for (const char* name : {"kx_shelf", "kx_room"}) {
        run(std::string("DROP TABLE IF EXISTS ") + name);
        run(std::string("CREATE TABLE ") + name + " (code varchar(9) PRIMARY KEY)");
        run(std::string("INSERT INTO ") + name + " VALUES ('a')");
    }
    run("INSERT INTO kx_room VALUES ('')");
    run("CREATE TABLE kx_emptied (id int PRIMARY KEY, shelf varchar(9), room varchar(9), "
        "FOREIGN KEY (shelf) REFERENCES kx_shelf (code), FOREIGN KEY (room) REFERENCES kx_room (code))");
    run("INSERT INTO kx_emptied VALUES (1, 'a', 'a')");
    const auto running = openTable("SELECT * FROM kx_emptied");
    for (const int column : {2, 3}) zveSetItemString(running->control, 1, column, "");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT concat(coalesce(shelf, 'nothing'), coalesce(room, '!')) FROM kx_emptied"),
              "nothing");
    for (const char* name : {"kx_emptied", "kx_shelf", "kx_room"}) run(std::string("DROP TABLE ") + name);
}

// MariaDB may have an empty text there all the same, for one that it didn't know.
TEST_P(Servers, SaveARowWhoseEnumHasNoneOfItsValues) {
    if (GetParam().isPostgres()) return;
    run("CREATE OR REPLACE TABLE kx_emptied (id int PRIMARY KEY, note varchar(9), mood enum('glad'))");
    run("INSERT IGNORE INTO kx_emptied VALUES (1, 'a', 'sad')");
    const auto running = openTable("SELECT * FROM kx_emptied");
    zveSetItemString(running->control, 1, 2, "b");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    run("DROP TABLE kx_emptied");
}

TEST_P(Servers, SaveInEveryModeOfTheirLanguage) {
    if (GetParam().isPostgres()) return;
    for (const char* mode : {"ORACLE", "ANSI", "NO_BACKSLASH_ESCAPES"}) {
        SCOPED_TRACE(mode);
        run(std::string("SET GLOBAL sql_mode = '") + mode + '\'');
        const auto running = open();
        run("SET GLOBAL sql_mode = default");
        const std::string text = std::string("it's \\ ") + mode;
        zveSetItemString(running->control, 1, 2, text.c_str());
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(labels(), text + " - chairs");
    }
}

TEST_P(Servers, TellThatTheyKeepARowAsItWas) {
    if (!GetParam().isPostgres()) return;  // no trigger of MariaDB can without saying so
    run("CREATE OR REPLACE FUNCTION kx_keep() RETURNS trigger LANGUAGE plpgsql AS $$ BEGIN RETURN NULL; END "
        "$$");
    run("CREATE TRIGGER kx_keep BEFORE UPDATE OR DELETE ON \"kx Stock\" FOR EACH ROW EXECUTE FUNCTION "
        "kx_keep()");
    for (const char* options : {"updatewhere=0", "updatewhere=1"})
        for (const bool deletes : {false, true}) {
            const auto running = open(options);
            if (deletes)
                running->send(ZVEM_DELETE_ROW, 1);
            else
                zveSetItemString(running->control, 1, 2, "ours");
            EXPECT_EQ(running->send(ZVEM_UPDATE), -1);
            EXPECT_NE(zveLastMessage(running->control).find("kept the row"), std::string::npos)
                << zveLastMessage(running->control);
        }
    run("DROP FUNCTION kx_keep CASCADE");
}

TEST_P(Servers, SaveARowThatATriggerPutsIntoAnotherTable) {
    if (!GetParam().isPostgres()) return;  // no trigger of MariaDB can
    run("DROP TABLE IF EXISTS kx_all CASCADE");
    run("CREATE TABLE kx_all (id serial PRIMARY KEY, price decimal(8,1), code uuid, note json)");
    run("CREATE TABLE kx_part () INHERITS (kx_all)");
    run("CREATE OR REPLACE FUNCTION kx_put() RETURNS trigger AS $$ BEGIN "
        "IF new.id <> 70 THEN new.note := '{}'; END IF; "
        "IF new.price > 0 THEN INSERT INTO kx_part VALUES (new.*); END IF; RETURN NULL; END $$ LANGUAGE "
        "plpgsql");
    run("CREATE TRIGGER kx_put BEFORE INSERT ON kx_all FOR EACH ROW EXECUTE FUNCTION kx_put()");
    for (const char* key : {"", "70"})
        for (const char* price : {"2.25", "-2.25"}) {
            SCOPED_TRACE(std::string(key) + ' ' + price);
            const auto running = openTable("SELECT * FROM kx_all");
            const long row = running->send(ZVEM_INSERT_ROW);
            int column = 0;
            for (const char* value : {key, price, "A0EEBC999C0B4EF8BB6D6BB9BD380A11", "{\"a\":  1}"})
                if (++column; *value) zveSetItemString(running->control, row, column, value);
            EXPECT_EQ(running->send(ZVEM_UPDATE) == 1, *price != '-') << zveLastMessage(running->control);
            if (*price == '-') continue;
            zveSetItemString(running->control, row, 2, "3.5");
            EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        }
    run("DROP TABLE kx_all CASCADE");
    run("DROP FUNCTION kx_put");
}

TEST_P(Servers, SaveRowsOfAViewThatAddsOthersUp) {
    if (!GetParam().isPostgres()) return;  // no trigger of MariaDB can
    run("DROP TABLE IF EXISTS kx_paid CASCADE");
    run("CREATE TABLE kx_paid (id int, price int)");
    run("INSERT INTO kx_paid VALUES (1, 2), (1, 3), (2, 4)");
    run("CREATE VIEW kx_sums AS SELECT id, sum(price)::int AS price FROM kx_paid GROUP BY id");
    run("CREATE OR REPLACE FUNCTION kx_pay() RETURNS trigger AS $$ BEGIN "
        "DELETE FROM kx_paid WHERE id = new.id; INSERT INTO kx_paid VALUES (new.*); RETURN new; END $$ "
        "LANGUAGE plpgsql");
    run("CREATE TRIGGER kx_pay INSTEAD OF INSERT OR UPDATE ON kx_sums FOR EACH ROW EXECUTE FUNCTION "
        "kx_pay()");
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes update=yes name=id dbname=\"kx_sums.id\")"
        "column=(type=long update=yes name=price dbname=\"kx_sums.price\")"
        "retrieve=\"SELECT id, price FROM kx_sums ORDER BY id\" update=\"kx_sums\" updatewhere=0)\r\n");
    ASSERT_TRUE(connect(*running.db));
    ASSERT_EQ(running.retrieve({}), 2) << zveLastMessage(running.control);
    const long row = running.send(ZVEM_INSERT_ROW, 1);
    for (const int column : {1, 2}) zveSetItemString(running.control, row, column, "9");
    zveSetItemString(running.control, 3, 2, "8");
    EXPECT_EQ(running.send(ZVEM_UPDATE), 2) << zveLastMessage(running.control);
    EXPECT_EQ(answer("SELECT string_agg(id || '=' || price, ' ' ORDER BY id) FROM kx_sums"), "1=5 2=8 9=9");
    run("DROP TABLE kx_paid CASCADE");
    run("DROP FUNCTION kx_pay");
}

// Some of MariaDB's tables keep what was written when a later row fails.
TEST_P(Servers, TellWhatIsSavedInATableWithoutTransactions) {
    if (GetParam().isPostgres()) return;
    for (const char* engine : {"MyISAM", "Aria", "MEMORY"}) {
        SCOPED_TRACE(engine);
        run("DROP TABLE IF EXISTS kx_plain");
        run(std::string(
                "CREATE TABLE kx_plain (id int PRIMARY KEY, name varchar(20) DEFAULT 'new') ENGINE ") +
            engine);
        run("INSERT INTO kx_plain VALUES (1, 'one'), (2, 'two'), (3, 'three')");
        const auto running = openTable("SELECT * FROM kx_plain ORDER BY id");
        running->send(ZVEM_DELETE_ROW, 3);
        zveSetItemString(running->control, 1, 2, "first");
        for (const char* id : {"4", "2"})
            zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW, 0), 1, id);
        EXPECT_EQ(running->send(ZVEM_UPDATE), ZVE_SOME_SAVED);
        const std::string told = zveLastMessage(running->control);
        EXPECT_TRUE(told.starts_with("Row 4: Duplicate entry")) << told;
        EXPECT_TRUE(told.ends_with("before: 3 rows are saved.")) << told;
        EXPECT_EQ(running->send(ZVEM_MODIFIED_COUNT) + running->send(ZVEM_DELETED_COUNT), 1);
        EXPECT_EQ(running->text(3, 2), "new") << "as the database filled it in";
        zveSetItemString(running->control, 4, 1, "5");
        EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
        EXPECT_EQ(answer("SELECT group_concat(id, name ORDER BY id SEPARATOR ' ') FROM kx_plain"),
                  "1first 2two 4new 5new");
    }
    run("DROP TABLE kx_plain");
}

TEST_P(Servers, WriteNothingBehindARefusalIntoATableWithoutTransactions) {
    if (GetParam().isPostgres()) return;
    run("DROP TABLE IF EXISTS kx_plain");
    run("CREATE TABLE kx_plain (id int PRIMARY KEY, name varchar(20), note varchar(20)) ENGINE MyISAM");
    run("INSERT INTO kx_plain VALUES (1, 'one', ''), (2, 'two', ''), (3, 'three', '')");
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes update=yes name=id dbname=\"kx_plain.id\")"
        "column=(type=char(20) update=yes name=name dbname=\"kx_plain.name\")"
        "column=(type=char(20) name=note dbname=\"kx_plain.note\")"
        " retrieve=\"SELECT * FROM kx_plain ORDER BY id\" update=\"kx_plain\")\r\n");
    ASSERT_TRUE(connect(*running.db));
    EXPECT_EQ(running.retrieve(), 3);
    zveSetItemLong(running.control, 1, 1, 9);  // goes first
    zveSetItemString(running.control, 2, 2, "second");
    zveSetItemString(running.control, 3, 3, "isn't saved");
    EXPECT_EQ(running.send(ZVEM_UPDATE), ZVE_SOME_SAVED);
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 2);
    EXPECT_EQ(answer("SELECT group_concat(id, name ORDER BY id SEPARATOR ' ') FROM kx_plain"),
              "2two 3three 9one");
    run("DROP TABLE kx_plain");
}

// Also where nothing takes back what was written.
TEST_P(Servers, WriteNothingWhereAKeyStandsForSeveralRows) {
    const std::vector<std::string> engines =
        GetParam().isPostgres() ? std::vector<std::string>{""}
                                : std::vector<std::string>{"", " ENGINE MyISAM", " ENGINE Aria"};
    for (const std::string& engine : engines) {
        SCOPED_TRACE(engine);
        run("DROP TABLE IF EXISTS kx_several");
        run("CREATE TABLE kx_several (shelf varchar(9), name varchar(20))" + engine);
        run("INSERT INTO kx_several VALUES ('A', 'lamp'), ('A', 'lamp'), ('A', 'lamp')");
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(9) key=yes "
            "update=yes name=shelf dbname=\"kx_several.shelf\")column=(type=char(20) update=yes name=name "
            "dbname=\"kx_several.name\") retrieve=\"SELECT shelf, name FROM kx_several\" "
            "update=\"kx_several\")\r\n");
        ASSERT_TRUE(connect(*running.db));
        for (const bool deletes : {true, false}) {
            EXPECT_EQ(running.retrieve(), 3);
            if (deletes)
                running.send(ZVEM_DELETE_ROW, 1);
            else
                zveSetItemString(running.control, 1, 2, "chair");
            EXPECT_EQ(running.send(ZVEM_UPDATE), -1);
            EXPECT_EQ(zveLastMessage(running.control),
                      "Row 1: The key columns stand for several rows of the table.");
            EXPECT_EQ(answer("SELECT concat(count(*), min(name)) FROM kx_several"), "3lamp");
        }
    }
    run("DROP TABLE kx_several");
}

TEST_P(Servers, FindRowsByKeysOfBytes) {
    const bool isPostgres = GetParam().isPostgres();
    const auto bytes = [&](const std::string& digits) {
        return isPostgres ? "'\\x" + digits + '\'' : "x'" + digits + '\'';
    };
    run("DROP TABLE IF EXISTS kx_bytes");
    run(std::string("CREATE TABLE kx_bytes (id ") + (isPostgres ? "bytea" : "binary(4)") +
        " PRIMARY KEY, name varchar(20))");
    run("INSERT INTO kx_bytes VALUES (" + bytes("00000001") + ", 'a'), (" + bytes("FF00C127") + ", 'b'), (" +
        bytes("61626364") + ", 'c')");
    const auto running = openTable("SELECT * FROM kx_bytes ORDER BY name");
    for (const long row : {1, 2, 3}) zveSetItemString(running->control, row, 2, "new");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
    for (const long row : {2, 1}) running->send(ZVEM_DELETE_ROW, row);
    EXPECT_EQ(running->send(ZVEM_UPDATE), 2) << zveLastMessage(running->control);
    EXPECT_EQ(answer("SELECT concat(count(*), min(name)) FROM kx_bytes"), "1new");
    run("DROP TABLE kx_bytes");
}

TEST_P(Servers, SaveARowThatCannotBeReadBack) {
    const auto running = open("updatewhere=0");
    run("ALTER TABLE " + kxvmDbQuoteName(other, "kx Stock") + " DROP COLUMN code");
    zveSetItemString(running->control, 1, 2, "ours");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(labels(), "ours - chairs");
}

TEST_P(Servers, SaveARowWhoseDayBecameAMoment) {
    const auto running = open();
    const std::string table = kxvmDbQuoteName(other, "kx Stock");
    run("ALTER TABLE " + table +
        (GetParam().isPostgres() ? " ALTER since TYPE timestamptz" : " MODIFY since datetime"));
    run("UPDATE " + table + " SET since = '9999-12-31 10:00' WHERE id = 1");
    EXPECT_EQ(running->retrieve(), 3);
    zveSetItemString(running->control, 1, 2, "ours");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
}

TEST_P(Servers, SaveARowWhoseLetterBecameATruthValue) {
    run("DROP TABLE IF EXISTS kx_active");
    run("CREATE TABLE kx_active (id int PRIMARY KEY, active char(1), city varchar(9))");
    run("INSERT INTO kx_active VALUES (1, '1', 'Bonn'), (2, '0', 'Bern'), (3, NULL, 'Basel')");
    const auto running = openTable("SELECT * FROM kx_active ORDER BY id");
    run(GetParam().isPostgres() ? "ALTER TABLE kx_active ALTER active TYPE boolean USING active = '1'"
                                : "ALTER TABLE kx_active MODIFY active boolean");
    EXPECT_EQ(running->retrieve(), 3);
    for (const long row : {1, 2, 3}) zveSetItemString(running->control, row, 3, "Ulm");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 3) << zveLastMessage(running->control);
    run("UPDATE kx_active SET active = false WHERE id = 1");
    zveSetItemString(running->control, 1, 3, "Ahlen");
    EXPECT_EQ(running->send(ZVEM_UPDATE), -1) << "somebody else has changed it";
    run("DROP TABLE kx_active");
}

TEST_P(Servers, AnswerAgainAfterAnIdleSessionWasLost) {
    const auto running = open();
    const std::string own = GetParam().isPostgres() ? "SELECT CAST(pg_backend_pid() AS text)"
                                                    : "SELECT CAST(connection_id() AS char)";
    KX_DBROW session;
    ASSERT_TRUE(kxvmDbPrepare(*running->db, own) && kxvmDbExecute(*running->db) &&
                kxvmDbFetch(*running->db, session));
    kxvmDbRollback(*running->db);
    EXPECT_TRUE(kxvmDbNativeHandle(*running->db));
    bool isClosed = false;
    kxvmDbWhenClosing(*running->db, [&] { isClosed = true; });
    const std::string id = std::get<std::string>(session.at(0));
    if (GetParam().isPostgres())
        run("SELECT pg_terminate_backend(" + id + ", 5000)");
    else
        run("KILL " + id);
    EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
    EXPECT_TRUE(isClosed) << "others may not use the lost session's handle";
}

// The server's process lives, and says nothing any more.
class Silence {
  public:
    explicit Silence(const std::string& pid) : pid_(std::stoi(pid)) {
        kill(pid_, SIGSTOP);
        for (std::string state; state != "T";)
            std::ifstream("/proc/" + pid + "/stat") >> state >> state >> state;
    }
    ~Silence() { kill(pid_, SIGCONT); }
    Silence(const Silence&) = delete;
    Silence& operator=(const Silence&) = delete;

  private:
    pid_t pid_;
};

TEST_P(Servers, NeverStopTheProgramWhenTheyFallSilent) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string own = isPostgres ? "SELECT CAST(pg_backend_pid() AS text)" : "SELECT @@pid_file";
    const std::function<void(Running&)> uses[] = {
        [](Running& running) { EXPECT_LT(running.retrieve(), 0); },
        [](Running& running) { EXPECT_TRUE(kxvmDbTableList(*running.db).empty()); },
        [](Running& running) { kxvmDbDisconnect(*running.db); },
    };
    for (const auto& use : uses) {
        SCOPED_TRACE(&use - uses);
        const auto running = open();
        KX_DBROW session;
        ASSERT_TRUE(kxvmDbPrepare(*running->db, own) && kxvmDbExecute(*running->db) &&
                    kxvmDbFetch(*running->db, session));
        std::string pid = std::get<std::string>(session.at(0));
        if (!isPostgres) std::ifstream(pid) >> pid;
        const auto begun = std::chrono::steady_clock::now();
        {
            const Silence silence(pid);
            const AtFirstLook look(pressCancel);
            use(*running);
        }
        EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));
        PumpMessages();  // until then all is refused that belonged to what was cancelled
        if (!running->db->connection) continue;
        EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
    }
}

INSTANTIATE_TEST_SUITE_P(Named, Servers, testing::ValuesIn(servers()),
                         [](const auto& each) { return each.param.login.kind; });

}  // namespace
