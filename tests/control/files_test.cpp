// Rows saved for other programs, and taken in again.
#include <sys/stat.h>
#include <zlib.h>

#include <cstring>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

#include "control/data/unzip.h"
#include "control/output/rows_format.h"
#include "control/output/workbook_format.h"
#include "control/output/zip.h"
#include "control/window/control_window.h"
#include "engine/format/display_format.h"
#include "long_work.h"
#include "running.h"
#include "runtime/drawing/drawing.h"
#include "runtime/formats/locale_formats.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"
#include "win32/testing_dialogs.h"

namespace {

constexpr const char* kObject =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
    "table(column=(type=long name=id)column=(type=char(40) name=label)column=(type=decimal(2) name=price)"
    "column=(type=date name=day)column=(type=time name=hour)column=(type=datetime name=moment)"
    "column=(type=number name=ratio))\r\n"
    "data(1,\"quotes ~\" and ' and ~~, tab\tand; line\r\nend\",-1234567890123.45,\"1987-02-28\",\"23:59:59\","
    "\"2024-02-29 00:00:00\",0.30000000000000004, 2,\"Ümläut €, 雪 <b>&amp;\",0.25,null,null,null,null, "
    "3,\"\",null,\"2000-01-01\",null,\"1999-12-31 23:59:59\",123456789.12345679, 4,\" blanks "
    "\",1,null,\"00:00:00\",null,1e+20)\r\n";

std::string ContentOf(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string AllCells(HWND control) {
    std::string all;
    for (long row = 1; row <= zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0); ++row)
        for (int column = 1; column <= 7; ++column) {
            std::string cell;
            const bool isNull = zveGetItemString(control, row, column, &cell) != 0;
            all += isNull ? "-|" : '[' + cell + "]|";
        }
    return all;
}

long Save(const Running& running, WPARAM form, const std::string& path) {
    return zveSendMessage(running.control, ZVEM_SAVE_ROWS, form, reinterpret_cast<LPARAM>(path.c_str()));
}
long Import(const Running& running, const std::string& path) {
    return running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(path.c_str()));
}

TEST(Files, BringRowsOutAndInAgain) {
    const TemporaryFolder folder;
    const Running running(kObject);
    for (const char* name : {"rows.txt", "rows.csv", "rows.xml", "rows.xlsx"}) {
        SCOPED_TRACE(name);
        const std::string path = folder / name;
        ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, path), 0);
        const Running other(kObject);
        other.send(ZVEM_DELETE_ALL);
        EXPECT_EQ(Import(other, path), 4) << zveLastMessage(other.control);
        std::string written = AllCells(running.control);
        if (path.ends_with(".xlsx")) std::erase(written, '\r');  // there a line ends with one character
        EXPECT_EQ(AllCells(other.control), written);
        EXPECT_EQ(other.send(ZVEM_MODIFIED_COUNT), 4);
    }
}

TEST(Files, HoldWhatPeopleSeeInEachRow) {
    const TemporaryFolder folder;
    constexpr const char* kArrears =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\nsummary(height=20)\r\n"
        "table(column=(type=number name=due dbname=\"tenant.due\")"
        "column=(type=number name=paid dbname=\"paid\")"
        "retrieve=\"SELECT due, sum(amount) AS paid FROM tenant\")\r\n"
        "compute(band=detail name=owed expression=\"due - paid\")\r\n"
        "compute(band=detail name=unseen expression=\"due\" visible=\"0\")\r\n"
        "compute(band=detail name=sheet expression=\"'Page ' + page()\")\r\n"
        "compute(band=summary name=total expression=\"sum(paid for all)\")\r\n"
        "data(0.30000000000000004,8098.5599999999995,)\r\n";
    const Running running(kArrears), other(kArrears);
    for (const char* name : {"rows.csv", "rows.txt", "rows.xlsx", "rows.xml"}) {
        ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, folder / name), 0);
        EXPECT_EQ(Import(other, folder / name), 1) << name;
        EXPECT_EQ(zveLastMessage(other.control), "") << name;
    }
    const std::string written = ContentOf(folder / "rows.csv");
    EXPECT_TRUE(written.ends_with("due,paid,owed\r\n0.30000000000000004,8098.56,-8098.26\r\n")) << written;
    EXPECT_NE(ContentOf(folder / "rows.xml").find("<owed>-8098.2"), std::string::npos);
}

TEST(Files, SayTheSameWhetherPagesWereMadeOrNot) {
    const TemporaryFolder folder;
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=700)\r\n"
        "table(column=(type=long name=n)column=(type=long name=p compute=\"page() * 10 + pagecount()\")"
        "column=(type=long name=s compute=\"sum(n for page)\"))\r\ndata(1,2,3,)\r\n"
        "column(band=detail id=2 name=p x=\"0\" y=\"0\" width=\"90\" height=\"16\")\r\n");
    std::map<const char*, std::string> before;
    constexpr const char* kCsv = "rows.csv";
    for (const char* name : {kCsv, "rows.sql", "rows.xml", "rows.html"}) {
        ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, folder / name), 0);
        before[name] = ContentOf(folder / name);
    }
    EXPECT_TRUE(before[kCsv].ends_with("n,p,s\r\n1,11,6\r\n2,11,6\r\n3,11,6\r\n")) << before[kCsv];
    zveModify(running.control, "zevoform.print.preview=yes");
    PumpMessages();
    zveModify(running.control, "zevoform.print.preview=no");
    ASSERT_EQ(running.text(3, 2), "33");
    for (const auto& [name, content] : before) {
        ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, folder / name), 0);
        EXPECT_EQ(ContentOf(folder / name), content) << name;
    }
    EXPECT_EQ(running.text(3, 2), "33");
}

TEST(Files, TellWhichRulesTheirRowsBreak) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=number name=ph "
        "validation=\"ph < 15\" validationmsg=\"'No pH: ' + getText()\")column=(type=long name=n "
        "validation=\"n > 0\"))\r\ndata(99,1,)\r\n");
    for (const auto& [rows, told] :
         {std::pair("7,1\n,2\n", ""),
          {"7,1\n70.5,0\n",
           "A new row breaks a rule, row 2 of the file: No pH: 70.5\n"
           "\"0\" breaks the validation rule of n."},
          {"7,0\n8,1\n80,1\n",
           "2 new rows break a rule.\nRow 1 of the file: \"0\" breaks the validation rule of n.\n"
           "Row 3 of the file: No pH: 80"}}) {
        std::ofstream(path) << rows;
        EXPECT_GT(Import(running, path), 1);
        EXPECT_EQ(zveLastMessage(running.control), told);
    }
    std::ofstream(path) << "20,1\n21,1\n22,1\n23,1\n24,1\n25,1\n26,1\n27,1\n28,1\n29,1\n30,1\n31,1\n32,1\n";
    EXPECT_EQ(Import(running, path), 13);
    const std::string told = zveLastMessage(running.control);
    EXPECT_TRUE(told.ends_with("\nRow 12 of the file: No pH: 31\nAnd 1 more.")) << told;
}

// As if somebody had typed them.
TEST(Files, PassTheRulesOfTheCellsThatTheyFill) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    struct {
        const char *type, *style, *text, *value, *told;
    } const cases[] = {
        {"char(1) values=\"Cash\tC/Debit card\tD/\"", "ddlb.limit=0", "cash", "C", ""},
        {"char(1) values=\"Cash\tC/Debit card\tD/\"", "ddlb.limit=0", "X", "X",
         "\"X\" isn't among the values of it."},
        {"char(9) values=\"Cash\tC/\"", "ddlb.limit=0 ddlb.allowedit=yes", "Cheque", "Cheque", ""},
        {"long values=\"One\t2/Two\t1/\"", "radiobuttons.columns=2", "2", "2", ""},
        {"long values=\"2\t1/1\t2/\"", "radiobuttons.columns=2", "2", "2", ""},
        {"long values=\"One\t2/Two\t1/\"", "radiobuttons.columns=2", "Two", "1", ""},
        {"long values=\"001369\t37/000037\t12/\"", "ddlb.limit=0", "000037", "12", ""},
        {"long values=\"001369\t37/000037\t12/\"", "ddlb.limit=0", "37", "37", ""},
        {"long values=\"001369\t37/000037\t12/\"", "ddlb.limit=0 ddlb.allowedit=yes", "000012", "",
         "\"000012\" isn't among the values of it."},
        {"long", "ddzv.name=dd_departments ddzv.datacolumn=dept_id ddzv.displaycolumn=dept_name", "Sales",
         "500", ""},
        {"long", "ddzv.name=dd_departments ddzv.datacolumn=dept_id ddzv.displaycolumn=dept_name", "9999",
         "9999", "\"9999\" isn't among the values of it."},
        {"long", "ddzv.name=department_grid ddzv.datacolumn=dept_id ddzv.displaycolumn=location", "Lyon", "",
         "\"Lyon\" stands for several values of it. Choose one from the list."},
        {"char(9)",
         "ddzv.name=department_grid ddzv.datacolumn=dept_id ddzv.displaycolumn=location ddzv.allowedit=yes",
         "lyon", "", "\"lyon\" stands for several values of it. Choose one from the list."},
        {"char(9) values=\"Yes\tY/Yes\tJ/No\tN/\"", "ddlb.limit=0", "Yes", "Y", ""},
        {"char(1)", "checkbox.text=\"Active\" checkbox.on=\"A\" checkbox.off=\"T\"", "active", "A", ""},
        {"char(1)", "checkbox.text=\"Active\" checkbox.on=\"A\" checkbox.off=\"T\"", "B", "B",
         "\"B\" isn't among the values of it."},
        {"char(9)", "edit.limit=0 edit.case=upper", "Straße", "STRASSE", ""},
        {"char(9)", "edit.limit=4", "Five5", "Five5", "it takes only 4 characters."},
        {"char(9)", "editmask.mask=\"###-####\"", "555-1234", "5551234", ""},
        {"char(10)", "editmask.mask=\"(###) ###-####\"", "508-555-1234", "5085551234", ""},
        {"char(9)", "editmask.mask=\"###-####\"", "none", "none", "\"none\" can't be a value of it."},
        {"time", "editmask.mask=\"hh:mm\"", "-25:10:00", "-25:10:00", "\"-25:10:00\" is no time of a day."},
        {"long", "editmask.mask=\"##0\" editmask.spin=yes editmask.spinrange=\"1~~~~50\"", "51", "51",
         "it must be at most 50."},
    };
    for (const auto& [type, style, text, value, told] : cases) {
        SCOPED_TRACE(std::string(style) + ": " + text);
        const Running running("release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=" +
                              std::string(type) +
                              " name=it))\r\ncolumn(band=detail id=1 name=it tabsequence=10 x=\"0\" y=\"0\" "
                              "width=\"90\" height=\"16\" " +
                              style + ")");
        std::ofstream(path) << "it\n" << text << '\n';
        EXPECT_EQ(Import(running, path), 1);
        EXPECT_EQ(running.text(1, 1), value);
        const std::string expected =
            *told ? std::string("A new row breaks a rule, row 2 of the file: ") + told : "";
        EXPECT_EQ(zveLastMessage(running.control), expected);
    }
}

TEST(Files, HoldSqlThatMakesTheSameRows) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.sql", database = folder / "rows.db";
    const Running running(kObject);
    for (const bool connected : {true, false}) {
        if (!connected) kxvmDbDisconnect(*running.db);
        ASSERT_EQ(Save(running, ZVE_SAVED_SQL, path), 0);
        KX_TRANSACTION db;
        ASSERT_TRUE(kxvmDbConnect(db, {.database = database, .create = true}));
        std::string sql = ContentOf(path);
        for (std::size_t end; (end = sql.find(");\r\n")) != std::string::npos; sql.erase(0, end + 4))
            ASSERT_TRUE(kxvmDbPrepare(db, sql.substr(0, end + 1)) && kxvmDbExecute(db)) << db.errorText;
        kxvmDbRollback(db);
        const Running reading(std::string(kObject).replace(std::string(kObject).find("name=ratio))"), 12,
                                                           "name=ratio) retrieve=\"SELECT * FROM rows\")"));
        zveSetTransObject(reading.control, &db);
        EXPECT_EQ(reading.retrieve(), 4) << zveLastMessage(reading.control);
        EXPECT_EQ(AllCells(reading.control), AllCells(running.control));
        zveSetTransObject(reading.control, nullptr);
        kxvmDbDisconnect(db);
        std::filesystem::remove(database);
    }
}

TEST(Files, EndCleanlyWhenControlOrTransactionGo) {
    struct {
        void (*act)(Running& running);
        bool isWhole;
    } const happenings[] = {
        {[](Running& running) { DestroyWindow(running.control); }, false},
        {[](Running& running) {
             running.send(ZVEM_TRANSACTION_GONE);
             running.db.reset();
         },
         true},
        {[](Running& running) { kxvmDbDisconnect(*running.db); }, true},
        {[](Running& running) { running.send(ZVEM_DELETE_ALL); }, true},
    };
    for (const auto& happening : happenings) {
        Running running("employee_list");
        ASSERT_GT(running.retrieve(), 20);
        const auto control = control::ControlWindow::of(running.control);
        const auto columns = control->report.shownColumns();
        const auto format = control::SqlStatements(columns, "t", control->transaction);
        std::string written;
        const bool isWhole =
            control::WriteRows(control->report, columns, *format, written, [&](long row, long) {
                if (row == 10) happening.act(running);
                return control->window != nullptr;
            });
        EXPECT_EQ(isWhole, happening.isWhole);
    }
}

constexpr const char* kEntry = "PK\1\2";

// The last file of the archive, or the last one before `end`, by what its directory says.
std::string SheetOf(const std::string& zip, std::size_t end = std::string::npos) {
    const std::size_t entry = zip.rfind(kEntry, end);
    const auto number = [&](std::size_t at) {
        std::uint32_t read = 0;
        std::memcpy(&read, zip.data() + at, sizeof read);
        return read;
    };
    const std::size_t begin = number(entry + 42), name = begin + 30;
    EXPECT_EQ(zip.substr(begin, 4), "PK\3\4");
    std::string content(number(entry + 24), '\0');
    z_stream stream{};
    inflateInit2(&stream, -15);
    stream.next_in =
        reinterpret_cast<Bytef*>(const_cast<char*>(zip.data() + name + (number(begin + 26) & 0xFFFF)));
    stream.avail_in = number(entry + 20);
    stream.next_out = reinterpret_cast<Bytef*>(content.data());
    stream.avail_out = static_cast<uInt>(content.size());
    EXPECT_EQ(inflate(&stream, Z_FINISH), Z_STREAM_END);
    inflateEnd(&stream);
    EXPECT_EQ(crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size())),
              number(entry + 16));
    return content;
}

TEST(Files, HoldASpreadsheetWithNumbersAndDates) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xlsx";
    const Running running(kObject);
    ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, path), 0);
    const std::string sheet = SheetOf(ContentOf(path));
    for (const char* cell : {"<v>31836</v>", "<v>45351</v>", "<v>-1234567890123.45</v>",
                             ">Ümläut €, 雪 &lt;b&gt;&amp;amp;<", "<c r=\"D3\"/>", "; line&#10;end<"})
        EXPECT_NE(sheet.find(cell), std::string::npos) << cell;
}

// Programs read numbers with 15 digits, and have a way to write characters that XML lacks.
TEST(Files, KeepInASpreadsheetWhatItsCellsWouldLose) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xlsx";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(40) name=label)"
        "column=(type=decimal(2) name=account)column=(type=decimal(16) name=share))\r\n"
        "column(band=detail id=3 name=share format=\"#,##0.00####\")\r\n"
        "data(\"a\u0001b_x0041_c\",1234567890123456.78,33.1666666666666667)\r\n");
    ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, path), 0);
    const std::string file = ContentOf(path), sheet = SheetOf(file);
    EXPECT_NE(SheetOf(file, file.rfind(kEntry) - 1).find("\"#,##0.00####\""), std::string::npos);
    for (const char* text :
         {">a_x0001_b_x005F_x0041_c<", ">1234567890123456.78</t>", "<v>33.1666666666666667</v>"})
        EXPECT_NE(sheet.find(text), std::string::npos) << text;
}

// So do databases write down when a row was added, and people sort and filter by that.
TEST(Files, HoldMomentsInASpreadsheetAsSuchAlsoWithTheirMicroseconds) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xlsx";
    const std::string object =
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=datetime name=added))\r\n";
    const Running running(object +
                          "data(\"2026-12-30 23:59:59.999999\",\"1997-04-07 16:56:14.123457\","
                          "\"2078-01-01 00:00:00.000001\",\"2026-06-01 12:00:00\")\r\n");
    ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, path), 0);
    const std::string sheet = SheetOf(ContentOf(path));
    EXPECT_EQ(sheet.find("inlineStr", sheet.find("r=\"A2\"")), std::string::npos) << sheet;
    const Running other(object);
    EXPECT_EQ(Import(other, path), 4);
    for (long row = 1; row <= 4; ++row) EXPECT_EQ(other.text(row, 1), running.text(row, 1));
}

TEST(Files, HoldLengthsOfTimeInASpreadsheetAsNumbers) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xlsx";
    const std::string object = "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=time name=worked))\r\n";
    const Running running(object + "data(\"36:00:00\",\"-06:00:00\",\"12:00:00\")\r\n");
    ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, path), 0);
    const std::string sheet = SheetOf(ContentOf(path));
    for (const char* cell : {"s=\"3\"><v>1.5</v>", "s=\"3\"><v>-0.25</v>", "s=\"2\"><v>0.5</v>"})
        EXPECT_NE(sheet.find(cell), std::string::npos) << sheet;
    const Running other(object);
    EXPECT_EQ(Import(other, path), 3);
    for (long row = 1; row <= 3; ++row) EXPECT_EQ(other.text(row, 1), running.text(row, 1));
}

TEST(Files, LookInASpreadsheetAsInTheirCells) {
    const struct {
        zve::Type type;
        const char *format, *code;
    } cases[] = {
        {zve::Type::Number, "[general]", "General"},
        {zve::Type::Number, "[general] €;[BLUE]", "General\" €\";[blue]-General\" €\""},
        {zve::Type::Number, "0.00%", "0.00%"},
        {zve::Type::Number, "#,##0.##", "#,##0.0#"},
        {zve::Type::Number, "#,##0.00 €;[RED]", "#,##0.00\" €\";[red]-#,##0.00\" €\""},
        {zve::Type::Number, "0;(0);none;unknown", "0;(0);\"none\""},
        {zve::Type::Decimal, "[currency]", "$#,##0.00;($#,##0.00)"},
        {zve::Type::Long, "00000", "00000"},
        {zve::Type::Long, "0 Tage", "0\" Tage\""},
        {zve::Type::String, "@@@-@@", "General"},
        {zve::Type::Date, "[general]", "mm\"/\"dd\"/\"yyyy"},
        {zve::Type::Date, "dd.mm.yy hh:mm", "dd.mm.yy"},
        {zve::Type::Date, "jjj", "mm\"/\"dd\"/\"yyyy"},
        {zve::Type::Time, "h:mm am/pm", "h:mm AM/PM"},
        {zve::Type::Time, "h:mm:ss,f", "h:mm:ss.0"},
        {zve::Type::DateTime, "d. mmmm yyyy 'at' hh:mm:ss.ff", "d. mmmm yyyy\" at \"hh:mm:ss.00"},
    };
    for (const auto& [type, format, code] : cases) EXPECT_EQ(control::WorkbookFormat(format, type), code);
}

// "0.##" has a point for each number there, and none for 5 here.
TEST(Files, ShowWholeNumbersInASpreadsheetWithoutAPoint) {
    const struct {
        const char *format, *plain;  // null: all numbers look the same
        int fraction, percents;
    } cases[] = {
        {"#,##0.##", "#,##0", 2, 0},  {"0.#%;(0.##%) 'i.#'", "0%;(0%) 'i.#'", 1, 1},
        {"0.0#", nullptr, 0, 0},      {"0.##E+00", nullptr, 0, 0},
        {"[general]", nullptr, 0, 0},
    };
    for (const auto& [format, plain, fraction, percents] : cases) {
        const auto whole = control::WholeNumbersIn(format);
        ASSERT_EQ(whole.has_value(), plain != nullptr) << format;
        if (!whole) continue;
        EXPECT_EQ(whole->format, plain);
        EXPECT_EQ(std::pair(whole->fraction, whole->percents), std::pair(fraction, percents)) << format;
    }
}

// Some programs write what looks the same in other ways.
TEST(Files, ReadTheSpreadsheetsOfOtherPrograms) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xlsx";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(40) name=label)"
        "column=(type=datetime name=day)column=(type=time name=at)"
        "column=(type=long name=lot values=\"01369\t12/00012\t5/\"))\r\n"
        "column(id=4 name=lot band=detail tabsequence=10 ddlb.limit=0)\r\n");
    const std::string kFailedCells =
        "2 cells have an error or a formula without a result, the first one is A1. They are empty here.";
    const struct {
        const char *settings, *cells, *read;  // null: refused
    } cases[] = {
        {"", "<c t='e'><v>#N/A</v></c><c><f>A1</f></c><c t='str'><f>B1</f><v/></c>", "  "},
        {"", "<c t='s'><v>0</v></c><c><v>45351.75</v></c><c><v>0.5</v></c>",
         "a_b 2024-02-29 18:00:00 12:00:00"},
        {"<workbookPr date1904='1'/>", "<c r='B2'><v>43889</v></c>", " 2024-02-29 00:00:00 "},
        {"", "<c t='d'><v>2024-02-29T18:00:00</v></c>", "2024-02-29 18:00:00  "},
        {"", "<c s='1'><v>43832</v></c>", "01/02/2020  "},
        {"", "<c s='2'><v>1.5</v></c><c/><c s='2'><v>1.1041666666666667</v></c>", "36:00:00  26:30:00"},
        {"", "<c s='4'><v>-0.5</v></c><c/><c s='4'><v>-1E-17</v></c>", "-12:00:00  00:00:00"},
        {"", "<c s='5'><v>1.5</v></c><c/><c s='5'><v>1.5</v></c>", "12:00:00  12:00:00"},
        {"<fileVersion appName='xl'/>", "<c s='2'><v>2</v></c><c><v>1</v></c>",
         "48:00:00 1900-01-01 00:00:00 "},
        {"", "<c/><c><v>1</v></c>", " 1900-01-01 00:00:00 "},
        {"<fileVersion appName='Calc'/>", "<c/><c><v>2</v></c>", " 1900-01-01 00:00:00 "},
        {"", "<c><v>1.1000000000000001</v></c>", "1.1  "},
        {"", "<c><v>1E-4</v></c>", "0.0001  "},
        {"", "<c t='str'><v>1E-4</v></c>", "1E-4  "},
        {"", "<c><v>1</v></c></row><row><c r='A3' s='1'/><c r='B3' s='1'/>", "1  "},
        {"", "<c r='C2'><v>1e300</v></c>", nullptr},
        {"", "<c/><c t='str'><v>2026</v></c>", nullptr},
        {"", "<c><v>1234567890123456</v></c>", "1234567890123456  "},
        {"", "<c><v>1.234567890123456E+15</v></c>", "1234567890123456  "},
        {"", "<c s='3'><v>12</v></c>", "00012  "},
        {"", "<c s='3'><v>-12</v></c>", "-00012  "},
        {"", "<c r='D1' s='3'><v>12</v></c>", "   5"},
        {"", "<c r='D1' t='str'><v>00012</v></c>", "   5"},
        // More digits than a floating number has.
        {"", "<c s='3'><v>340123450000000018</v></c><c r='D1' s='3'><v>9007199254740993</v></c>",
         "340123450000000018   9007199254740993"},
        {"", "<c/><c><v>45351.999999999985</v></c><c><v>0.9999999999</v></c>",
         " 2024-02-29 23:59:59.999000 23:59:59.999000"},
        {"", "<c/><c><v>45351.99999999999272</v></c>", " 2024-03-01 00:00:00 "},
    };
    for (const auto& [settings, cells, read] : cases) {
        SCOPED_TRACE(cells);
        control::Zip zip;
        std::string file;
        const auto add = [&](const char* name, const std::string& content) {
            zip.begin(file, name);
            zip.write(file, content);
        };
        add("xl/workbook.xml",
            "<workbook>" + std::string(settings) + "<sheets><sheet r:id='a'/></sheets></workbook>");
        add("xl/_rels/workbook.xml.rels",
            "<Relationships><Relationship Id='a' Target='s.xml'/></Relationships>");
        add("xl/sharedStrings.xml", "<sst><si><r><t>a_x005F_</t></r><r><t>b</t></r></si></sst>");
        add("xl/styles.xml",
            "<styleSheet><numFmts><numFmt numFmtId='170' formatCode='[h]:mm'/>"
            "<numFmt numFmtId='171' formatCode='00000'/>"
            "<numFmt numFmtId='172' formatCode='[Magenta]hh:mm'/></numFmts><cellXfs><xf numFmtId='0'/>"
            "<xf numFmtId='14'/><xf numFmtId='170'/><xf numFmtId='171'/><xf numFmtId='46'/>"
            "<xf numFmtId='172'/></cellXfs></styleSheet>");
        add("xl/s.xml",
            "<worksheet><sheetData><row>" + std::string(cells) + "</row></sheetData></worksheet>");
        zip.finish(file);
        std::ofstream(path, std::ios::binary) << file;
        running.send(ZVEM_DELETE_ALL);
        EXPECT_EQ(Import(running, path), read ? 1 : -1) << zveLastMessage(running.control);
        const bool hasFailed = std::string_view(cells).find("<f>") != std::string_view::npos;
        EXPECT_EQ(zveLastMessage(running.control) == kFailedCells, hasFailed);
        if (read) {
            const std::string lot = running.text(1, 4);
            EXPECT_EQ(running.text(1, 1) + ' ' + running.text(1, 2) + ' ' + running.text(1, 3) +
                          (lot.empty() ? "" : ' ' + lot),
                      read);
        }
    }
}

// As people write them, while the names of a table have plain letters.
TEST(Files, HeadingsWithAccentsMeanTheirColumns) {
    const TemporaryFolder folder;
    const std::string path = folder / "films.csv";
    std::ofstream(path)
        << "C\u00f3digo;T\u00edtulo original;T\u00edtulo;A\u00f1o\n03311;Die Nacht;La noche;1961\n";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(9) name=codigo)column=(type=char(40) "
        "name=titulo)column=(type=char(40) name=titulo_original)column=(type=long name=ano)"
        "column=(type=long name=a\u00f1o))\r\n"
        "text(band=header name=titulo_original_t text=\"Titulo original\")\r\n");
    EXPECT_EQ(Import(running, path), 1) << zveLastMessage(running.control);
    std::string row;
    for (int column = 1; column <= 5; ++column) row += running.text(1, column) + ';';
    EXPECT_EQ(row, "03311;La noche;Die Nacht;;1961;");
}

TEST(Files, AHeadingThatNamesNoColumnsIsTold) {
    const struct {
        const char *content, *type, *told;
    } cases[] = {
        {"Nr;Nazwa\n07;Bory\n08;Las 2", "char(9)",
         "The first line, which begins with \"Nr\", doesn't name the columns and came in as a row."},
        {"Nr;Nazwa\n07;Bory", "long",
         "Row 1: \"Nr\" can't be a value of code. If this line is a heading, it has to name the columns."},
        {"Ann;Ulm\nBob;Bonn\nEve;Ulm 2", "char(9)", ""},
        {"Ann;Am Markt\nBob;Weg 5\nEve;Ring 7", "char(9)", ""},
        {"Ann;Ulm", "char(9)", ""},
        {"07;Bory\n08;Las", "char(9)", ""}};
    const TemporaryFolder folder;
    const std::string path = folder / "districts.csv";
    for (const auto& [content, type, told] : cases) {
        SCOPED_TRACE(content);
        std::ofstream(path) << content;
        const Running running("release 9;\r\nzevoform(units=1)\r\ntable(column=(type=" + std::string(type) +
                              " name=code)column=(type=char(20) name=name))\r\n");
        Import(running, path);
        EXPECT_EQ(zveLastMessage(running.control), told);
    }
}

TEST(Files, HeadingsThatDifferByAccentsKeepTheirColumns) {
    const struct {
        const char *column, *content, *came;
    } cases[] = {{"ano", "A\u00f1o;Ano;Name\nyear;ring;Bob", "ring;Bob"},
                 {"l\u00e4n", "L\u00e5n;L\u00e4n;Name\nloan;county;Bob", "county;Bob"},
                 {"l\u00e4n", "L\u00e5n;Name;Note\nloan;Bob;x", ";Bob"}};
    const TemporaryFolder folder;
    const std::string path = folder / "people.csv";
    for (const auto& [column, content, came] : cases) {
        SCOPED_TRACE(content);
        std::ofstream(path) << content;
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(9) name=" + std::string(column) +
            ")column=(type=char(20) name=name)column=(type=char(9) name=note))\r\n");
        Import(running, path);
        EXPECT_EQ(running.text(1, 1) + ';' + running.text(1, 2), came);
    }
}

// Only a person who chooses the file can say it.
TEST(Files, AskWhatHeadingsMeanThatDoNotNameTheColumns) {
    const struct {
        const char* content;
        std::vector<int> answers;  // none: nobody is asked
        const char* rows;
    } cases[] = {{"Codice;Nome\n07;Miele\n08;Cera 2", {IDYES}, "07|Miele|-\n08|Cera 2|-\n"},
                 {"Codice;Nome\n07;Miele", {IDNO}, "Codice|Nome|-\n07|Miele|-\n"},
                 {"Codice;Nome\n07;Miele", {IDCANCEL}, ""},
                 {"Codice;Nome;Prezzo\nA;Miele;5", {IDYES}, "A|Miele|5\n"},  // "Prezzo" is no number
                 {"Codice;Nome;Prezzo;\nA;Miele;5;", {IDYES}, "A|Miele|5\n"},
                 {"Codice;Nome;Prezzo\nA;Miele;5", {IDNO}, ""},
                 {"Codice;Nome;Prezzo 2025\nA;Miele;5", {IDYES}, "A|Miele|5\n"},
                 {"Ann;5a\nBob;7", {}, "Ann|5a|-\nBob|7|-\n"},
                 {"Ann;Miele;\nBob;Cera;7", {}, "Ann|Miele|-\nBob|Cera|7\n"},
                 {"price;Codice;Nome\n5;A;Miele", {IDYES}, "A|Miele|5\n"},
                 {"Codice;price\nA;5", {IDYES}, "A|-|5\n"},
                 {"Codice;descr;price\nA;Miele;5", {IDYES}, "A|Miele|5\n"},
                 {"Codice;descr;price\nA;Miele;5", {IDNO}, "-|Miele|5\n"},
                 {"price;descr;Codice\n5;Miele;A", {}, "-|Miele|5\n"},
                 {"sku;descr;price;Note\nA;Miele;5;x", {}, "A|Miele|5\n"},
                 {"descr;sku\nMiele;07", {}, "07|Miele|-\n"},
                 {"Ann;Am Markt\nBob;Weg 5\nEve;Ring 7", {}, "Ann|Am Markt|-\nBob|Weg 5|-\nEve|Ring 7|-\n"},
                 {"07;Miele;5\n08;Cera;6", {}, "07|Miele|5\n08|Cera|6\n"},
                 {"Ann;Bonn;Weg\nBob;Kiel;Ring", {}, ""},  // no heading has "Ring" for a number
                 {"Codice;Nome;Prezzo", {}, ""},
                 {"sku;descr;Note\nA;Miele;x", {}, "A|Miele|-\n"},
                 {"sku;descr;Prezzo\nA;Miele;5", {IDYES}, "A|Miele|5\n"}};
    const TemporaryFolder folder;
    const std::string path = folder / "jars.csv";
    for (const auto& [content, answers, rows] : cases) {
        SCOPED_TRACE(content);
        std::ofstream(path) << content;
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(9) name=sku)"
            "column=(type=char(20) name=descr)column=(type=long name=price))\r\n");
        const ChooserAnswers chosen({path});
        const MessageBoxAnswers said(answers);
        running.send(ZVEM_IMPORT);
        EXPECT_EQ(said.shown().size(), answers.size());
        std::string came;
        for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row)
            for (int column = 1; column <= 3; ++column) {
                std::string cell;
                came += zveGetItemString(running.control, row, column, &cell) ? "-" : cell;
                came += column < 3 ? '|' : '\n';
            }
        EXPECT_EQ(came, rows);
    }
}

// Of a long one they don't wait for the end.
TEST(Files, AskAboutTheHeadingsOfSpreadsheets) {
    const std::string table = "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(9) name=";
    std::string rows = "data(";
    for (int row = 10; row < 50; ++row)
        rows += (row > 10 ? ", \"" : "\"") + std::to_string(row) + "\",\"Miele\"";
    const Running theirs(table + "codice)column=(type=char(20) name=nome))\r\n" + rows + ")\r\n");
    const Running ours(table + "sku)column=(type=char(20) name=descr))\r\n");
    const TemporaryFolder folder;
    const std::string path = folder / "jars.xlsx";
    ASSERT_EQ(Save(theirs, ZVE_SAVED_BY_NAME, path), 0);
    const ChooserAnswers chosen({path, path});
    const MessageBoxAnswers said({IDCANCEL, IDYES});
    EXPECT_EQ(ours.send(ZVEM_IMPORT), 0);
    EXPECT_EQ(ours.send(ZVEM_IMPORT), 40);
    EXPECT_EQ(said.shown().size(), 2u);
    EXPECT_EQ(ours.text(1, 1) + ours.text(40, 2), "10Miele");
}

// Each file is read in one country's way, or refused.
TEST(Files, OfAnotherCountryKeepTheirValues) {
    const char* const object =
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=long name=id)"
        "column=(type=decimal(2) name=price)column=(type=date name=day))\r\n";
    const struct {
        const char *content, *read;  // the second row
        const char* told;
    } cases[] = {
        {"id;price;day\n1;1.234,5;31.12.2010\n2;1.234;03.04.2010", "2 1234 2010-04-03", ""},
        {"id,price,day\n1,0.25,12/31/2010\n2,1.23,03/04/2010", "2 1.23 2010-03-04", ""},
        {"id,price\n1,0.25\n2,1.234", "", "Row 3: \"1.234\" can't be a value of price."},
        {"id\tprice\n1\t7\n2\t1.5", "2 1.5 ", ""},
        {"id,price,a,b,c\n1,2,3,4,5\n2,3,4,5,6", "2 3 ",
         "There is no column for \"a\", \"b\", \"c\". What stands below was left out."},
        {"id,price,colour\n1,2,red\n2,3,blue", "2 3 ",
         "There is no column for \"colour\". What stands below was left out."},
        {"id;price\n1;7\n2;1\u202f234,5", "2 1234.5 ", ""},
        {"id;price\n1;7\n2;1'234.5", "2 1234.5 ", ""},
        {"sep=;\r\nid;price\r\n1;7\r\n2;1,5", "2 1.5 ", ""},
        {"sep=;\nid;price\n1;7\n2;x", "", "Row 3: \"x\" can't be a value of price."},
        {"id;price\n1;7\n2;-1.234,50 \u20ac", "2 -1234.50 ", ""},
        {"id;price\n1;7\n2;1.234,- \u20ac", "2 1234.00 ", ""},
        {"id,price\n1,7\n2,.5", "2 0.5 ", ""},
        {"1,2\n2,3,,x", "2 3 ",
         "Line 2 has more cells than there are columns. What is too much was left out."},
        {"id,price\n1,2\n2,\"3\n", "", "Line 3: a quote is opened and never closed."},
    };
    const zve::FormatSettings before = zve::formatSettings();
    zve::FormatSettings german = before;
    german.shortDate = "dd.mm.yyyy";
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    zve::setFormatSettings(german);
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    for (const auto& [content, read, told] : cases) {
        SCOPED_TRACE(content);
        std::ofstream(path) << content;
        const Running running(object);
        EXPECT_EQ(Import(running, path), *read ? 2 : -1);
        EXPECT_EQ(*read ? running.text(2, 1) + ' ' + running.text(2, 2) + ' ' + running.text(2, 3) : "",
                  read);
        EXPECT_EQ(zveLastMessage(running.control), told);
    }
    zve::setFormatSettings(before);
    const struct {
        const char *content, *day;
    } others[] = {{"id;price;day\n1;0,25;05/06/2019", "2019-06-05"},  // as whoever writes the comma does
                  {"id\tprice\tday\n1\t7\t03.04.1980", "1980-04-03"},
                  {"id,price,day\n1,7,3.4.80 ", "1980-04-03"},
                  {"id,price,day\n1,7,12.25.2026", "2026-12-25"},
                  {"id,price,day\n1,7,20261228", "2026-12-28"}};
    for (const auto& [content, day] : others) {
        std::ofstream(path) << content;
        const Running running(object);
        EXPECT_EQ(Import(running, path), 1);
        EXPECT_EQ(running.text(1, 3), day) << content;
    }
}

// Other programs there write the letters of Windows, the digits of the country, and hundreds of thousands.
TEST(Files, OfOtherProgramsComeInAsTheirCountryWritesThem) {
    const struct {
        const char *locale, *content, *read;
    } cases[] = {
        {"pl_PL",
         "who;price\n\xa3\xf3"
         "d\x9f;1234,5",
         "Łódź 1234.5 "},
        {"ja_JP", "who,price\n\x93\x8c\x8b\x9e,5", "東京 5 "},
        {"he_IL", "price,who\n5,\xf9\xec\xe5\xed", "שלום 5 "},
        {"de_DE", "who;price\nM\xfcller;5", "Müller 5 "},
        {"ja_JP", "who,price\nM\xfc,5", "Mü 5 "},
        {"en_US", "who\tprice\n\"Basic\" shelf, white\t5", "\"Basic\" shelf, white 5 "},
        {"en_US", "who,price\n\"Say \"\"no\"\", twice\" ,5", "Say \"no\", twice 5 "},
        {"en_IN", "who\tprice\nO’Brien\t₹12,34,567.50", "O’Brien 1234567.50 "},
        {"ar_EG", "who;price;day\nx;١٢٫٥;٣/٤/٢٠٢٤", "x 12.5 2024-04-03"},
    };
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    for (const auto& [locale, content, read] : cases) {
        SCOPED_TRACE(read);
        kxvmUseLocaleFormats(locale);
        std::ofstream(path) << content;
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=char(20) name=who)"
            "column=(type=decimal(2) name=price)column=(type=date name=day))\r\n");
        EXPECT_EQ(Import(running, path), 1);
        EXPECT_EQ(running.text(1, 1) + ' ' + running.text(1, 2) + ' ' + running.text(1, 3), read);
    }
    zve::setFormatSettings({});
}

// Where nothing in the file tells what "1.250" is.
TEST(Files, WithNumbersThatCouldBeTwoSayHowTheyWereRead) {
    const struct {
        char decimalPoint;
        const char *type, *content, *read;
        bool isTold;
    } cases[] = {
        {'.', "decimal(3)", "it;x\n1.250;", "1.250", true},
        {',', "decimal(3)", "it;x\n1.250;", "1.250", true},
        {'.', "long", "it;x\n1.250;", "1250", true},
        {'.', "decimal(2)", "it;x\n1.234;", "1234", true},
        {'.', "number", "it;x\n1.250;", "1.25", true},
        {',', "number", "it;x\n1.250;", "1250", true},
        {'.', "number", "it;x\n1.250;\n0,5;", "1250", false},
        {',', "number", "it\tx\n1.250\t", "1.25", true},
        {'.', "number", "it\tx\n1.250\t", "1.25", false},
        {',', "decimal(2)", "it\tx\n1.250\t", "1250", true},
        {',', "decimal(2)", "it\tx\n1.250\t\n0.5\t", "1.25", false},
        {',', "decimal(3)", "it\tx\n1.250\t", "1.250", true},
        {'.', "decimal(2)", "it\tx\n1.250\t", "1.25", false},
        {',', "decimal(4)", "it\tx\n1.250\t", "1.250", true},
        {',', "number", "it,x\n1.250,", "1.25", false},
        {'.', "number", "it,x\n\"1,250\",", "1250", true},
        {',', "decimal(4)", "it;x\n1,250;", "1.250", true},
        {',', "decimal(2)", "it;x\n1,250;", "1.25", true},
        {',', "long", "it;x\n1,250;", "1250", true},
    };
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    for (const auto& [decimalPoint, type, content, read, isTold] : cases) {
        SCOPED_TRACE(std::string(type) + ' ' + content);
        zve::FormatSettings settings;
        settings.decimalPoint = decimalPoint;
        settings.thousandsSeparator = decimalPoint == '.' ? ',' : '.';
        zve::setFormatSettings(settings);
        std::ofstream(path) << content;
        const Running running("release 9;\r\nzevoform(units=1)\r\ntable(column=(type=" + std::string(type) +
                              " name=it)column=(type=char(9) name=x))\r\n");
        EXPECT_GT(Import(running, path), 0);
        EXPECT_EQ(running.text(1, 1), read);
        EXPECT_EQ(!zveLastMessage(running.control).empty(), isTold) << zveLastMessage(running.control);
    }
    zve::setFormatSettings({});
}

TEST(Files, WithDatesThatCouldBeTwoSayHowTheyWereRead) {
    constexpr const char* kMay = "Tuesday, May 12, 2026";
    const struct {
        const char* ownDate;
        char decimalPoint;
        const char *content, *read, *told;
    } cases[] = {
        {"yyyy-mm-dd", '.', "it,x\n05/12/2026,", "2026-05-12", kMay},
        {"yyyy-mm-dd", '.', "it,x\n05/12/2026,\n31/12/2026,", "2026-12-05", ""},
        {"yyyy-mm-dd", '.', "it,x\n05.12.2026,", "2026-12-05", ""},
        {"yyyy-mm-dd", ',', "it;x\n05/12/2026;", "2026-12-05", "Saturday, December 5, 2026"},
        {"mm/dd/yyyy", '.', "it;x\n05/12/2026;", "2026-05-12", kMay},
        {"mm/dd/yyyy", '.', "it;x\n05/12/2026;\n31/12/2026;", "2026-12-05", ""},
        {"dd/mm/yyyy", '.', "it;x\n05/12/2026;", "2026-12-05", ""},
        {"mm/dd/yyyy", '.', "it,x\n05/12/2026,", "2026-05-12", ""},
        {"dd/mm/yyyy", '.', "it,x\n05/12/2026,", "2026-12-05", ""},
    };
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    for (const auto& [ownDate, decimalPoint, content, read, told] : cases) {
        SCOPED_TRACE(std::string(ownDate) + ' ' + content);
        zve::FormatSettings settings;
        settings.shortDate = ownDate;
        settings.decimalPoint = decimalPoint;
        zve::setFormatSettings(settings);
        std::ofstream(path) << content;
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=date name=it)"
            "column=(type=char(9) name=x))\r\n");
        EXPECT_GT(Import(running, path), 0);
        EXPECT_EQ(running.text(1, 1), read);
        const std::string sentence =
            "\"05/12/2026\" was read as " + std::string(told) + ", and the other dates in the same way.";
        EXPECT_EQ(zveLastMessage(running.control), *told ? sentence : "");
    }
    zve::setFormatSettings({});
}

// What stands there then was compared with nothing.
TEST(Files, TellOfListsThatCannotBeRead) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    const Running running("employee_list");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = folder / "a.db", .create = true}));
    for (const auto& [list, told] :
         {std::pair("dd_departments",
                    "Not all rows of the list dd_departments came: no such table: department"),
          {"gone", "The list gone can't be read."},
          {"none", ""}}) {
        ASSERT_EQ(zveModify(running.control, std::string("dept_id.ddzv.name=") + list), "");
        std::ofstream(path) << "emp_id,dept_id\n1,9999\n";
        EXPECT_EQ(Import(running, path), 1);
        EXPECT_EQ(zveLastMessage(running.control), told);
        std::ofstream(path) << "emp_id,dept_id\n1,Sales\n";
        EXPECT_LT(Import(running, path), 0);
        EXPECT_TRUE(std::string(zveLastMessage(running.control)).ends_with(told));
    }
}

TEST(Files, SayWhatDidNotComeIn) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    const Running running(kObject);
    std::ofstream(path) << "id,price,price\n1,2,3";
    running.send(ZVEM_DELETE_ALL);
    EXPECT_EQ(Import(running, path), 1);
    EXPECT_EQ(running.text(1, 3), "2");
    EXPECT_EQ(zveLastMessage(running.control),
              "The file has more than one column \"price\". Only the first one came in.");

    std::ofstream(path) << "id,ratio\n1,12345678901234567890";
    EXPECT_LT(Import(running, path), 0) << "a real number would be another one";
}

TEST(Files, OfRowsThatAnObjectLacksAreNotWritten) {
    const TemporaryFolder folder;
    const Running running("release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=20)\r\n");
    for (const char* name : {"a.csv", "a.txt", "a.xlsx", "a.sql"}) {
        EXPECT_EQ(Save(running, ZVE_SAVED_BY_NAME, folder / name), -1) << name;
        EXPECT_FALSE(std::filesystem::exists(folder / name));
    }
    EXPECT_EQ(Save(running, ZVE_SAVED_BY_NAME, folder / "a.html"), 0);
}

TEST(Files, UnpackOnlyWhatTheMemoryHasRoomFor) {
    const std::string content(1 << 20, ' ');
    control::Zip zip;
    std::string file;
    zip.begin(file, "a");
    zip.write(file, content);
    zip.finish(file);
    const auto goesOn = [] { return true; };
    control::UnzipRoom room{.left = content.size() + 5};
    EXPECT_EQ(control::UnzippedFile(file, "a", room, goesOn), content);
    EXPECT_FALSE(room.isExceeded);
    EXPECT_FALSE(control::UnzippedFile(file, "a", room, goesOn));
    EXPECT_TRUE(room.isExceeded);
}

TEST(Files, ThatAreDamagedSpreadsheetsAreRefusedOrRead) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xlsx";
    const Running running(kObject);
    ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, path), 0);
    const std::string whole = ContentOf(path);
    int refused = 0;
    for (std::size_t at = 0; at < whole.size(); at += 7) {
        std::string damaged = whole;
        damaged[at] = static_cast<char>(~damaged[at]);
        std::ofstream(path, std::ios::binary) << damaged;
        running.send(ZVEM_DELETE_ALL);
        const long came = Import(running, path);
        EXPECT_EQ(std::max(came, 0L), running.send(ZVEM_ROW_COUNT));
        refused += came < 0;
    }
    EXPECT_GT(refused, 0);
    std::ofstream(path, std::ios::binary) << whole.substr(0, whole.size() / 2);
    EXPECT_LT(Import(running, path), 0);
}

TEST(Files, FollowTheExportTemplate) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml";
    const std::string xml =
        R"(<?xml version="1.0" standalone="yes"?><!--staff--><staff total="total" label="Staff">)"
        R"(<department name="dept_name~tdept_name &lt;> 'Sales'">)"
        R"(<person __kxband="detail" id="~temp_name"><pay>salary</pay>)"
        R"(<raised>salary * 2</raised><![CDATA[rich~tsalary > 5000]]></person>)"
        R"(</department></staff>)";
    const std::string object =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(40) name=dept_name)column=(type=char(40) name=emp_name)column=(type=number "
        "name=salary))\r\n"
        "data(\"IT\",\"Ann\",6000, \"IT\",\"Bob\",4000, \"Sales\",\"Cid & Co\",3000)\r\n"
        "group(level=1 header.height=0 trailer.height=0 by=(\"dept_name\"))\r\n"
        "column(band=detail id=1 x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=dept_name)\r\n"
        "column(band=detail id=2 x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=emp_name)\r\n"
        "column(band=detail id=3 x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=salary)\r\n"
        "compute(band=summary expression=\"sum(salary for all)\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" "
        "name=total)\r\n"
        "report(band=detail dataobject=\"none\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=staff)\r\n"
        "export.xml(headgroups=\"1\" usetemplate=\"staff\" template=(name=\"staff\" xml=\"" +
        zveEscapeText(xml) +
        "\"))\r\n"
        "import.xml(usetemplate=\"none~t'sta' + 'ff'\")\r\n";
    const Running running(object);
    ASSERT_EQ(Save(running, ZVE_SAVED_XML, path), 0);
    EXPECT_EQ(ContentOf(path),
              "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?><!--staff--><staff "
              "total=\"13000\" label=\"Staff\"><department "
              "name=\"IT\">"
              "<person id=\"Ann\"><pay>6000</pay><raised>12000</raised><![CDATA[rich]]></person>"
              "<person id=\"Bob\"><pay>4000</pay><raised>8000</raised></person></department>"
              "<department><person id=\"Cid &amp; "
              "Co\"><pay>3000</pay><raised>6000</raised></person></department></staff>");
    EXPECT_EQ(Import(running, path), 3);
    EXPECT_EQ(running.text(4, 1) + running.text(5, 2) + running.text(6, 3), "ITBob3000");
}

TEST(Files, AreInTheEncodingOfTheirTemplate) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml";
    for (const std::string encoding : {"ISO-8859-1", "UTF-16LE", "UCS-4BE", "IBM037", "US-ASCII", "none"}) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(40) name=label))\r\ndata(\"Größe\x01 € 雪\")\r\n"
            "column(band=detail id=1 x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=label)\r\n"
            "export.xml(usetemplate=\"t\" template=(name=\"t\" encoding=\"" +
            encoding +
            "\" xml=\"<a><b __kxband=~\"detail~\" x=~\"label~\"><![CDATA[~~tlabel]]></b></a>\"))\r\n"
            "import.xml(usetemplate=\"t\")\r\n");
        ASSERT_EQ(Save(running, ZVE_SAVED_XML, path), 0);
        if (encoding == "ISO-8859-1") {
            EXPECT_EQ(ContentOf(path),
                      "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?><a><b x=\"Gr\xF6\xDF"
                      "e &#8364; &#38634;\"><![CDATA[Gr\xF6\xDF"
                      "e ]]>&#8364;<![CDATA[ ]]>&#38634;<![CDATA[]]></b></a>");
        }
        EXPECT_EQ(Import(running, path), 1) << encoding;
        EXPECT_EQ(running.text(2, 1), "Größe € 雪") << encoding;
    }
}

// A packed one could fill the memory.
TEST(Files, HoldPicturesThatFitUnpacked) {
    const TemporaryFolder folder;
    const std::string path = folder / "a.svgz";
    for (const std::size_t blanks : {1u, 80u << 20}) {
        const gzFile file = gzopen(path.c_str(), "wb1");
        const std::string picture = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"9\" height=\"9\">" +
                                    std::string(blanks, ' ') + "</svg>";
        gzwrite(file, picture.data(), static_cast<unsigned>(picture.size()));
        gzclose(file);
        EXPECT_EQ(kxvmPictureLoad({.file = path}) != nullptr, blanks == 1);
        EXPECT_EQ(LoadPictureFile(path) != nullptr, blanks == 1);
    }
}

// Else a drawing that shows itself would end the program, and one that names a device would stop it.
TEST(Files, OfPicturesOpenNoOthers) {
    const TemporaryFolder folder;
    const std::string own = folder / "own.svg", other = folder / "red.svg", sheet = folder / "red.css";
    std::ofstream(other) << "<svg width='9' height='9'><rect width='9' height='9' fill='red'/></svg>";
    std::ofstream(sheet) << "rect { fill: red }";
    const std::string image = "<image width='9' height='9' xlink:href='";
    // The same red drawing, and one that names the file.
    const std::string red =
        "PHN2ZyB3aWR0aD0nOScgaGVpZ2h0PSc5Jz48cmVjdCB3aWR0aD0nOScgaGVpZ2h0PSc5JyBmaWxsPSdyZWQnLz48L3N2Zz4=";
    const struct {
        std::string before, content;
        COLORREF color;
    } cases[] = {
        {"", image + "red.svg'/>", RGB(0, 0, 255)},
        {"", image + other + "'><g/></image>", RGB(0, 0, 255)},
        {"", image + "file://" + other + "'/>", RGB(0, 0, 255)},
        {"<!DOCTYPE svg [<!ENTITY other '" + other + "'>]>", image + "&other;'/>", RGB(0, 0, 255)},
        {"<?xml-stylesheet type=\"text/css\" href=\"" + sheet + "\"?>", "", RGB(0, 0, 255)},
        {"", image + "own.svg'/>", RGB(0, 0, 255)},
        {"", image + "/dev/zero'/>", RGB(0, 0, 255)},
        {"", image + "data:image/svg+xml;base64," + red + "'/>", RGB(255, 0, 0)},
        {"", "<defs><g id='a'><rect width='9' height='9' fill='#f00'/></g></defs><use xlink:href='#a'/>",
         RGB(255, 0, 0)},
    };
    for (const auto& [before, content, color] : cases) {
        std::ofstream(own)
            << before
            << "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' "
               "width='9' height='9'><rect width='9' height='9' fill='blue'/>"
            << content << "</svg>";
        const PictureOwner picture = kxvmPictureLoad({own});
        ASSERT_TRUE(picture) << before << content;
        const HDC dc = CreateCompatibleDC(nullptr);
        SelectObject(dc, picture->bitmap);
        EXPECT_EQ(GetPixel(dc, 4, 4), color) << before << content;
        DeleteDC(dc);
    }
}

TEST(Files, RefuseATemplateThatNestsWithoutEnd) {
    const TemporaryFolder folder;
    std::string deep;
    for (int i = 0; i < 20000; ++i) deep += "<a>";
    for (int i = 0; i < 20000; ++i) deep += "</a>";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(40) name=label))\r\n"
        "data(\"a\")\r\nexport.xml(usetemplate=\"t\" template=(name=\"t\" xml=\"" +
        deep + "\"))\r\n");
    EXPECT_LT(Save(running, ZVE_SAVED_XML, folder / "rows.xml"), 0);
    EXPECT_EQ(zveLastMessage(running.control), "The export template nests its elements too deep.");
    EXPECT_FALSE(std::filesystem::exists(folder / "rows.xml"));
}

TEST(Files, TellWhatTheirXmlMayHold) {
    const TemporaryFolder folder;
    const std::string path = folder / "my rows.xml", schema = folder / "my rows.xsd",
                      type = folder / "my rows.dtd";
    const auto save = [&](const std::string& settings) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(40) name=label))\r\ndata(\"a\",\"b\")\r\n"
            "column(band=detail id=1 name=label)\r\n"
            "export.xml(usetemplate=\"t\" " +
            settings +
            " template=(name=\"t\" xml=\"<all><r __kxband='detail' x='label'><l>label</l></r></all>\" "
            "options=\"<options><schema><prefix>p</prefix><uri>urn:r</uri><rootname>both</rootname></schema>"
            "</options>\"))\r\nimport.xml(usetemplate=\"t\")\r\n");
        const long result = ::Save(running, ZVE_SAVED_XML, path);
        if (result == 0) {
            EXPECT_EQ(Import(running, path), 2);
            EXPECT_EQ(zveLastMessage(running.control), "");
            EXPECT_EQ(running.text(4, 1), "b");
        }
        return result;
    };
    const std::string
        declaration = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>",
        rows = "<r x=\"a\"><l>a</l></r><r x=\"b\"><l>b</l></r></all>",
        elements =
            "<!ELEMENT all (r*)>\n<!ELEMENT l (#PCDATA)>\n<!ELEMENT r (l)>\n"
            "<!ATTLIST r x CDATA #IMPLIED>\n",
        described =
            "<xs:schema xmlns:xs=\"http://www.w3.org/2001/XMLSchema\" targetNamespace=\"urn:r\" "
            "xmlns:p=\"urn:r\">\n"
            "<xs:element name=\"all\"><xs:complexType><xs:sequence><xs:element ref=\"p:r\" "
            "minOccurs=\"0\" maxOccurs=\"unbounded\"/></xs:sequence></xs:complexType></xs:element>\n"
            "<xs:element name=\"l\"><xs:complexType mixed=\"true\"></xs:complexType></xs:element>\n"
            "<xs:element name=\"r\"><xs:complexType><xs:sequence><xs:element ref=\"p:l\"/>"
            "</xs:sequence><xs:attribute name=\"x\"/></xs:complexType></xs:element>\n"
            "</xs:schema>";
    ASSERT_EQ(save("metadatatype=2 savemetadata=0"), 0);
    EXPECT_EQ(ContentOf(path), declaration + "<!DOCTYPE all [" + elements + "]><all>" + rows);
    ASSERT_EQ(save("metadatatype=1 savemetadata=0"), 0);
    EXPECT_EQ(ContentOf(path),
              declaration + "<both>" + described + "<all xmlns=\"urn:r\">" + rows + "</both>");
    EXPECT_FALSE(std::filesystem::exists(type) || std::filesystem::exists(schema));

    for (int i = 0; i < 2; ++i) ASSERT_EQ(save("metadatatype=2 savemetadata=1"), 0);
    EXPECT_EQ(ContentOf(path), declaration + "<!DOCTYPE all SYSTEM \"my%20rows.dtd\"><all>" + rows);
    EXPECT_TRUE(ContentOf(type).ends_with("-->\n" + elements));
    ASSERT_EQ(save("metadatatype=1 savemetadata=1"), 0);
    EXPECT_NE(ContentOf(path).find("xsi:schemaLocation=\"urn:r my%20rows.xsd\">" + rows), std::string::npos);
    EXPECT_TRUE(ContentOf(schema).ends_with("-->\n" + described));

    std::ofstream(schema) << "<somebody's/>";
    std::ofstream(path) << "older";
    EXPECT_EQ(save("metadatatype=1 savemetadata=1"), -1);
    EXPECT_EQ(ContentOf(schema) + ContentOf(path), "<somebody's/>older");
}

TEST(Files, OfTheWebShowTextsAsTheObjectDoes) {
    const struct {
        std::string said, style, text;  // of a cell, besides where its text stands
    } cases[] = {
        {"text(text=\"A1  B2\" ", "white-space:pre-wrap;", "A1  B2"},
        {"text(text=\"both\" font.underline=1 font.strikethrough=1 ", "underline line-through;", "both"},
        {"text(text=\"boxed\" border=2 ", "border:1px solid black;", "boxed"},
        {"text(text=\"total\" border=4 ", "border-bottom:1px solid black;", "total"},
        {"groupbox(text=\"People\" border=2 ", ";", "People"},
        {"column(id=1 checkbox.text=\"Paid\" checkbox.on=\"Y\" checkbox.off=\"N\" ", ";", "&#9744; Paid"},
    };
    const TemporaryFolder folder;
    for (const auto& [said, style, text] : cases) {
        const Running running(
            "release 9;\r\nzevoform(units=1 color=8388608)\r\ndetail(height=40)\r\n"
            "table(column=(type=char(1) name=paid values=\"yes\tY/no\tN/\"))\r\ndata(null)\r\n" +
            said + "band=detail name=one x=\"0\" y=\"0\" width=\"90\" height=\"16\")");
        ASSERT_EQ(Save(running, ZVE_SAVED_BY_NAME, folder / "a.html"), 0);
        const std::string page = ContentOf(folder / "a.html");
        EXPECT_NE(page.find("body { background: #000080 }"), std::string::npos);
        EXPECT_NE(page.find(style + "\">" + text + "</td>"), std::string::npos) << page;
        EXPECT_EQ(page.find("border", page.find("<td")) == std::string::npos,
                  style.find("border") == std::string::npos);
    }
}

TEST(Files, TakeInTheWordsOfOtherProgramsForTicks) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    std::ofstream(path) << "paid,label\nTRUE,a\nf,f\nt,t\nfalse,b\n1,c\n";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=paid)"
        "column=(type=char(9) name=label))\r\ncolumn(band=detail id=1 name=paid tabsequence=10 x=\"0\" "
        "y=\"2\" "
        "height=\"16\" width=\"90\" checkbox.on=\"1\" checkbox.off=\"0\")\r\n");
    ASSERT_EQ(Import(running, path), 5) << zveLastMessage(running.control);
    std::string cells;
    for (int row = 1; row <= 5; ++row) cells += running.text(row, 1) + running.text(row, 2) + ' ';
    EXPECT_EQ(cells, "1a 0f 1t 0b 1c ");
}

TEST(Files, TakeInWhatOtherProgramsWrite) {
    struct {
        const char* content;
        const char* cells;  // id, label, price, day, of the last row; or the message
    } const cases[] = {
        {"id;label;price;day\n7;\"a;\"\"b\"\"\";1,234.50;31 Dec 2024\n", "7 a;\"b\" 1234.50 2024-12-31"},
        {"price\tid\n5\t8", "8  5 "},
        {"label\na;b, c", " a;b, c  "},
        {"id,price\n2.9999999999999996,0.30000000000000004", "3  0.30 "},
        {"1,x,2,2024-02-29\r\n\r\n9,y,3,2/28/2023\r\n", "9 y 3 2023-02-28"},
        {"\xFF\xFEi\0d\0,\0l\0a\0b\0e\0l\0\n\0"
         "1\0,\0\xC4\0",
         "1 Ä  "},
        {"id,label\n1,\xC4pfel", "1 Äpfel  "},
        {"id,label\nt,a", "Row 2: \"t\" can't be a value of id."},
        {"id,label\n1,a\n\"x\",b", "Row 3: \"x\" can't be a value of id."},
        {"1,a,2,2024-02-30", "Row 1: \"2024-02-30\" can't be a value of day. There is no such day."},
        {"1,a,2,49-03-12", "Row 1: \"49-03-12\" can't be a value of day. Write the year with four digits."},
        {"", ""},
    };
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    for (const auto& each : cases) {
        SCOPED_TRACE(each.content);
        const bool isWide = std::string_view(each.content).starts_with("\xFF");
        std::ofstream(path, std::ios::binary)
            .write(each.content, isWide ? 26 : static_cast<long>(std::strlen(each.content)));
        const Running running(kObject);
        running.send(ZVEM_DELETE_ALL);
        const long came = Import(running, path), count = running.send(ZVEM_ROW_COUNT);
        if (came < 0) {
            EXPECT_EQ(zveLastMessage(running.control), each.cells);
            EXPECT_EQ(count, 0);
            continue;
        }
        EXPECT_EQ(came, count);
        EXPECT_EQ(count ? running.text(count, 1) + ' ' + running.text(count, 2) + ' ' +
                              running.text(count, 3) + ' ' + running.text(count, 4)
                        : "",
                  each.cells);
    }
}

// Of which each row has the values of its group, whichever stands first.
std::string LargeDocument(int groups, int rowsEach) {
    std::string xml = "<?xml version=\"1.0\"?>\n<!DOCTYPE all [<!ENTITY who \"Ann\">]>\n<all>\n";
    for (int group = 0; group < groups; ++group) {
        xml += "<!-- <g> --><g price=\"1.5\">";
        for (int row = 0; row < rowsEach; ++row)
            xml += "<r t=\">\"><id>" + std::to_string(row) + "</id><label><![CDATA[</r>]]></label></r>\n";
        xml += "<day>2024-02-0" + std::to_string(group + 1) + "</day></g>\n";
    }
    return xml + "</all>";
}

TEST(Files, TakeInDocumentsLargerThanAnybodyReadsAtOnce) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml";
    const std::string templates =
        "import.xml(usetemplate=\"r\")\r\nexport.xml(template=(name=\"r\" xml=\"<all><g price='price'>"
        "<day>day</day><r __kxband='detail'><id>id</id><label>label</label></r></g></all>\"))\r\n"
        "column(band=detail id=1 name=id) column(band=detail id=2 name=label) column(band=detail id=3 "
        "name=price) column(band=detail id=4 name=day)";
    const Running running(kObject + templates);
    const auto take = [&](const std::string& document) {
        std::ofstream(path, std::ios::binary) << document;
        running.send(ZVEM_DELETE_ALL);
        return Import(running, path);
    };
    const std::string document = LargeDocument(3, 2000);
    ASSERT_EQ(take(document), 6000) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(1, 2) + running.text(1, 3) + running.text(1, 4), "</r>1.52024-02-01");
    EXPECT_EQ(running.text(6000, 1) + ' ' + running.text(6000, 4), "1999 2024-02-03");
    struct {
        const char* what;
        const char* by;
        const char* error;
    } const faults[] = {
        {"<id>1500</id>", "<id>&#0;</id>", "Line 1504: \"&#0;\" is no character."},
        {"<id>1500</id>", "<id>many</id>", "Row 1501: \"many\" can't be a value of id."},
        {"</all>", "</g>", "The document has no single root element that holds all others."},
    };
    for (const auto& fault : faults) {
        std::string damaged = document;
        damaged.replace(damaged.find(fault.what), std::strlen(fault.what), fault.by);
        EXPECT_LT(take(damaged), 0) << fault.by;
        EXPECT_EQ(zveLastMessage(running.control), fault.error);
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 0);
    }
}

// With and without a template; also taken apart as large ones are.
TEST(Files, InXmlSayByPlacesWhatIsWhat) {
    const struct {
        std::string shape, document, cells;
    } cases[] = {
        {"<all><r __kxband='detail'><a><name>label</name></a><b><name>id</name></b></r></all>",
         "<r><a><name>A</name></a><b><name>1</name></b></r>", "1A "},
        {"<all><r __kxband='detail'><n>id</n><n>label</n><n>Label</n></r></all>", "<r><n>1</n><n>A</n></r>",
         "1A "},
        {"<all><r __kxband='detail' x='Label' y='~tLABEL'><id>#1</id></r></all>",
         "<r x='no' y='A'><id>1</id></r>", "1A "},
        {"",
         "<g><r><id>1</id></r><r><id>2</id></r><label>A</label></g><g><label>B</label><r><id>3</id></r></g>",
         "1A 2A 3B "},
        {"", "<g><label>A</label><r><id>1</id></r></g>", "1A "},
        {"", "<r><id>1</id><more><label>A</label></more></r><r><id>2</id></r>", "1A 2 "},
        {"", "<r><id>1</id><s><x><id>7</id></x><x><id>8</id></x></s></r><r><id>2</id></r>", "1 2 "},
        {"", "<r><id>1</id></r><s><id>2</id></s>", "1 2 "},
        {"", "<r><other>1</other></r>", ""},
    };
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml";
    for (const auto& [shape, document, cells] : cases)
        for (const std::size_t padding : {0, 1 << 17}) {
            SCOPED_TRACE(document);
            std::ofstream(path) << "<all><!--" << std::string(padding, ' ') << "-->" << document << "</all>";
            const Running running(kObject + ("import.xml(usetemplate=\"t\") export.xml(template=(name=\"t\" "
                                             "xml=\"" +
                                             zveEscapeText(shape) + "\"))"));
            running.send(ZVEM_DELETE_ALL);
            EXPECT_EQ(Import(running, path), std::ranges::count(cells, ' '));
            std::string read;
            for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row)
                read += running.text(row, 1) + running.text(row, 2) + ' ';
            EXPECT_EQ(read, cells);
            EXPECT_EQ(zveLastMessage(running.control).empty(), !cells.empty());
        }
}

// Also taken apart as large ones are.
TEST(Files, InXmlMayCallTheirNamespacesByOtherPrefixes) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml";
    for (const char* document :
         {"<p:all xmlns:p='urn:a' xmlns:q='urn:b'><p:r q:x='7'><p:l>A</p:l><p:m/></p:r></p:all>",
          "<o:all xmlns:o='urn:a' xmlns:p='urn:b'><o:r p:x='7'><o:l>A</o:l><o:m/></o:r></o:all>",
          "<all xmlns:z='urn:b' xmlns='urn:a'><r z:x='7'><l>A</l><z:m/></r></all>",
          "<p:all xmlns='urn:b' xmlns:z='urn:b' xmlns:p='urn:a'><p:r "
          "z:x='7'><p:l>A</p:l><z:m/></p:r></p:all>"})
        for (const std::size_t padding : {0, 1 << 17}) {
            SCOPED_TRACE(document);
            std::ofstream(path) << std::string(document).insert(std::string_view(document).find('>') + 1,
                                                                std::string(padding, ' '));
            const Running running(
                kObject + std::string("import.xml(usetemplate=\"t\") export.xml(template=(name=\"t\" xml=\""
                                      "<p:all xmlns:p='urn:a' xmlns:q='urn:b'><p:r __kxband='detail' "
                                      "q:x='~~tid'><p:l>label</p:l></p:r></p:all>\"))"));
            running.send(ZVEM_DELETE_ALL);
            EXPECT_EQ(Import(running, path), 1);
            EXPECT_EQ(running.text(1, 1) + running.text(1, 2), "7A");
            EXPECT_NE(zveLastMessage(running.control).find(":m\"."), std::string::npos);
        }
}

TEST(Files, TellWhatAnImportFoundInThem) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml", trace = folder / "found.txt", own = folder / "own.txt";
    std::ofstream(path) << "<all><r><id>5</id><colour>red</colour></r><r id='6'><label/></r></all>";
    std::ofstream(own) << "a letter";
    const std::string remark = "There is no column for \"colour\", \"r@id\". What stands there was left out.";
    const auto run = [&](const std::string& settings) {
        const Running running(kObject + ("import.xml(" + settings + ")\r\n"));
        EXPECT_EQ(Import(running, path), 2);
        const std::string message = zveLastMessage(running.control);
        EXPECT_TRUE(message.starts_with(remark)) << message;
        return message.substr(remark.size());
    };
    for (int i = 0; i < 2; ++i) EXPECT_EQ(run("trace=yes tracefile=\"found.txt\""), "");
    EXPECT_EQ(ContentOf(trace), "Trace of an XML import\r\nFile: " + path +
                                    "\r\nTemplate: none\r\nNo column: colour\r\nRow 1: id=\"5\"\r\n"
                                    "No column: r@id\r\nRow 2: label=null\r\n2 rows came in.\r\n");
    EXPECT_EQ(run("trace=yes"), "");
    EXPECT_EQ(ContentOf(path + ".log"), ContentOf(trace));
    EXPECT_NE(run("trace=yes tracefile=\"" + own + "\""), "");
    EXPECT_EQ(ContentOf(own), "a letter");
    std::filesystem::create_directory(folder / "else");
    EXPECT_EQ(run("trace=yes tracefile=\"" + (folder / "else" / "new.txt").string() + "\""), "");
    EXPECT_TRUE(std::filesystem::is_empty(folder / "else"));
    EXPECT_EQ(ContentOf(folder / "new.txt"), ContentOf(trace));
    EXPECT_EQ(run("trace=yes tracefile=\"else/.profile\""), "");
    EXPECT_FALSE(std::filesystem::exists(folder / ".profile"));
    EXPECT_EQ(run("tracefile=\"none.txt\""), "");
    EXPECT_FALSE(std::filesystem::exists(folder / "none.txt"));

    std::ofstream(path) << "<all><r><id>5</id><a/><b/><c/><d/><e/><f/><g/></r></all>";
    const Running running(kObject);
    EXPECT_EQ(Import(running, path), 1);
    EXPECT_EQ(zveLastMessage(running.control),
              "There is no column for \"a\", \"b\", \"c\", \"d\", \"e\" and 2 "
              "more. What stands there was left out.");
}

TEST(Files, InXmlSayWhatTheirEntitiesStandFor) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.xml";
    const struct {
        const char *entities, *text, *read;  // null: refused
    } cases[] = {
        {"<!ENTITY co 'Sons &amp;\n &more;'><!ENTITY more 'Co'>", "<![CDATA[A]]> &co;!", "A Sons &\n Co!"},
        {"<!ENTITY co SYSTEM 'secret.txt'>", "&co;", nullptr},
        {"<!ENTITY co '<b>Sons</b>'>", "&co;", nullptr},
        {"<!ENTITY co '&co;&co;'>", "&co;", nullptr},
        {"", "&co;", nullptr},
    };
    for (const auto& [entities, text, read] : cases) {
        std::ofstream(path) << "<!DOCTYPE all [" << entities << "]><all><r><label>" << text
                            << "</label></r></all>";
        const Running running(kObject);
        running.send(ZVEM_DELETE_ALL);
        EXPECT_EQ(Import(running, path), read ? 1 : -1) << entities;
        EXPECT_EQ(read ? running.text(1, 2) : "", read ? read : "");
        EXPECT_EQ(zveLastMessage(running.control).find("\"co\"") == std::string::npos, read != nullptr);
    }
}

// A pipe would keep the program waiting for good.
TEST(Files, ThatAreNoneAreNotRead) {
    const TemporaryFolder folder;
    for (const char* name : {"a.png", "a.srz", "a.csv", "b.xml.log"})
        ASSERT_EQ(mkfifo((folder / name).c_str(), 0600), 0);
    EXPECT_FALSE(kxvmPictureLoad({.file = folder / "a.png"}));
    EXPECT_FALSE(LoadPictureFile((folder / "a.png").string()));
    EXPECT_FALSE(zveCreateFromEntryName(folder / "a.srz"));
    std::ofstream(folder / "b.xml") << "<all><r><id>5</id></r></all>";
    const Running running(kObject + std::string("import.xml(trace=yes)\r\n"));
    EXPECT_LT(Import(running, folder / "a.csv"), 0);
    EXPECT_EQ(Import(running, folder / "b.xml"), 1);
    EXPECT_TRUE(std::filesystem::is_fifo(folder / "b.xml.log"));
}

TEST(Files, AreChosenByThePerson) {
    const TemporaryFolder folder;
    const std::string pdf = folder / "rows.pdf", page = folder / "rows.html",
                      lost = folder / "no folder" / "a.csv";
    const ChooserAnswers answers({pdf, page, lost, ""});
    const Running running(kObject);
    EXPECT_EQ(running.send(ZVEM_SAVE_ROWS), 0);
    EXPECT_TRUE(ContentOf(pdf).starts_with("%PDF"));
    EXPECT_EQ(running.send(ZVEM_SAVE_ROWS), 0);
    EXPECT_TRUE(ContentOf(page).starts_with("<!DOCTYPE html>"));
    EXPECT_NE(zveLastMessage(running.control).find(page), std::string::npos);
    EXPECT_EQ(running.send(ZVEM_SAVE_ROWS), -1);
    EXPECT_FALSE(zveLastMessage(running.control).empty());
    EXPECT_LT(running.send(ZVEM_SAVE_ROWS), -1);
    EXPECT_EQ(running.send(ZVEM_IMPORT), 0);
    EXPECT_EQ(answers.shown().size(), 5u);
}

TEST(Files, AndTheClipboardTakeTheRowsThatAreSelected) {
    const Running running("price_list");
    const auto placeOf = [&](long row) {
        int y = 0;
        do MouseClick(running.control, 60, y += 5);
        while (y < 600 && running.send(ZVEM_CLICKED_ROW) != row);
        return y;
    };
    const auto selected = [&] { return zveDescribe(running.control, "zevoform.selected.data"); };
    const int fourth = placeOf(4);
    placeOf(2);
    EXPECT_EQ(selected(), "");
    MouseClick(running.control, 60, fourth, MouseButton::Left, MK_SHIFT);
    EXPECT_EQ(std::ranges::count(selected(), '\n'), 3);
    EXPECT_TRUE(selected().starts_with("2\tFloor lamp\t"));
    EXPECT_NE(selected().find("\t249.5\r\n"), std::string::npos);
    kxvmUseLocaleFormats("de_DE");
    EXPECT_NE(selected().find("\t249,5\r\n"), std::string::npos);
    zve::setFormatSettings({});
}

// Tab behind the last row begins one by itself, and people leave it so.
constexpr const char* kMenu = R"source(release 9;
zevoform(units=1 print.paper.size=9)
detail(height=20) summary(height=20)
table(column=(type=char(10) name=dish) column=(type=char(10) name=kind initial="main")
 column=(type=long name=portions initial="200"))
data("soup","starter",30,"pie","main",40,)
group(level=1 by=("kind") header.height=20 trailer.height=20)
column(band=detail id=1 name=dish tabsequence=10 x="0" y="0" width="90" height="16")
column(band=detail id=3 name=portions tabsequence=20 x="100" y="0" width="90" height="16")
compute(band=trailer.1 expression="sum(portions for group 1)" x="0" y="0" width="90" height="16")
compute(band=summary expression="string(count(dish for all)) + '/' + string(rowcount()) + '/' + string(sum(portions for all))"
 x="0" y="0" width="90" height="16"))source";

// What leaves the control, in each way.
std::string AllOutput(const Running& running) {
    const TemporaryFolder folder;
    std::string all;
    for (const WPARAM form : {ZVE_SAVED_TEXT, ZVE_SAVED_CSV, ZVE_SAVED_SPREADSHEET, ZVE_SAVED_HTML,
                              ZVE_SAVED_XML, ZVE_SAVED_SQL, ZVE_SAVED_REPORT}) {
        EXPECT_EQ(Save(running, form, folder / "rows"), 0);
        all += ContentOf(folder / "rows") + '\n';
    }
    std::string block;
    EXPECT_TRUE(zveReportDataStore(running.control, &block));
    all += block + zveDescribe(running.control, "zevoform.data");
    control::Report& report = control::ControlWindow::of(running.control)->report;
    const win32::WindowDC dc(running.control);
    report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
    control::PageContents page;
    for (long number = 0; number < report.pages.count(); ++number) {
        report.pages.place(dc, number, 1, page);
        for (const control::Placed& one : page.rows) all += one.look.text + '|';
    }
    return all;
}

TEST(Files, AndPaperLeaveOutRowsThatOnlyBeganByThemselves) {
    const Running running(kMenu), sharing(kMenu);
    ASSERT_TRUE(zveShareData(running.control, sharing.control));
    const std::string filled = AllOutput(running);
    ASSERT_NE(filled.find("2/2/70"), std::string::npos);
    long before = 2;
    Running::heard = [&](int code) {
        if (code == ZVEN_TAB_OUT) running.send(ZVEM_INSERT_ROW, std::exchange(before, 0));
    };
    SetFocus(running.control);
    for (const long last : {2, 3}) {
        zveSetCurrentCell(running.control, last, 3);
        KeyPress(VK_TAB);
    }
    ASSERT_EQ(running.send(ZVEM_ROW_COUNT), 4);
    EXPECT_EQ(zveSetCurrentCell(running.control, 4, 1), 0);
    TypeText("ca");
    {
        const Impatient impatient;
        long looks = 0, hidden = 0;
        const AtFirstLook look([&] {
            ++looks;
            hidden += running.send(ZVEM_ROW_COUNT) != 4 || running.text(4, 3) != "200";
            return false;
        });
        EXPECT_EQ(AllOutput(running), filled);
        EXPECT_EQ(AllOutput(sharing), filled);
        EXPECT_GT(looks, 0);
        EXPECT_EQ(hidden, 0);
    }
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(4, 1), "ca");
    EXPECT_NE(AllOutput(running).find("3/3/270"), std::string::npos);
    zveSetItemString(running.control, 4, 1, nullptr);  // as Undo does
    EXPECT_EQ(AllOutput(running), filled);
    // Blank labels skip those that are used up.
    EXPECT_EQ(running.send(ZVEM_INSERT_ROW, 1), 1);
    EXPECT_NE(AllOutput(running).find("2/3/270"), std::string::npos);
    running.send(ZVEM_DELETE_ROW, 1);
    // Blank forms are printed so.
    for (const long row : {3, 1}) running.send(ZVEM_DELETE_ROW, row);
    EXPECT_NE(AllOutput(running).find("0/2/400"), std::string::npos);
}

}  // namespace
