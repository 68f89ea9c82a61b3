// A report with thousands of reports in it, each a row with texts and with a list behind one of its columns,
// beside the same rows in one report. Told are the time and the memory that it takes, and the memory after it
// was retrieved ten times, as each change of a design does.
//
//     bench_control_nested
#include "pay_report.h"

namespace {

constexpr const char* kFont = " height=\"16\" font.face=\"Arial\" font.height=\"-9\"";

std::string Column(int number, const std::string& name) {
    return "column(band=detail id=" + std::to_string(number) + " name=" + name + " x=\"" +
           std::to_string(number * 90) + "\" y=\"1\" width=\"86\"" + kFont;
}

std::string Staff(const std::string& condition) {
    std::string table, controls;
    int number = 0;
    for (const std::string name : {"first", "last", "street", "city", "phone", "note"}) {
        table += "column=(type=char(40) name=" + name + " dbname=\"" + name + "\")";
        controls += Column(++number, name) + ")\r\n";
    }
    return "release 9;\r\nzevoform(units=1)\r\ndetail(height=18)\r\ntable(" + table +
           "column=(type=long name=dept dbname=\"dept\") retrieve=\"SELECT first, last, street, city, phone, "
           "note, dept FROM staff" +
           condition + ")\r\n" + controls + Column(++number, "dept") +
           " ddzv.name=departments ddzv.displaycolumn=name ddzv.datacolumn=id ddzv.autoretrieve=yes)\r\n";
}

const std::string kDepartments =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=18)\r\ntable(column=(type=long name=id dbname=\"id\")"
    "column=(type=char(20) name=name dbname=\"name\") retrieve=\"SELECT id, name FROM department\")\r\n" +
    Column(2, "name") + ")\r\n";

const std::string kOuter =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=22 height.autosize=yes)\r\ntable(column=(type=long "
    "name=id dbname=\"id\") retrieve=\"SELECT id FROM staff\")\r\nreport(band=detail name=inner "
    "dataobject=\"one\" x=\"0\" y=\"1\" width=\"800\" height=\"20\" height.autosize=yes "
    "nest_arguments=((\"id\")))\r\n";

void Fill(KX_TRANSACTION& db, int count) {
    const std::string numbers = "WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ";
    const std::string statements[] = {
        "DROP TABLE IF EXISTS staff",
        "DROP TABLE IF EXISTS department",
        "CREATE TABLE department (id INTEGER PRIMARY KEY, name VARCHAR(20))",
        numbers + "500) INSERT INTO department SELECT i, 'Department ' || i FROM n",
        "CREATE TABLE staff (id INTEGER PRIMARY KEY, first TEXT, last TEXT, street TEXT, city TEXT, phone "
        "TEXT, note TEXT, dept INTEGER)",
        numbers + std::to_string(count) +
            ") INSERT INTO staff SELECT i, 'First ' || i, 'Last ' || i, 'Street ' || i, 'City ' || i, 'Phone "
            "' "
            "|| i, 'Note ' || i, i % 500 + 1 FROM n"};
    for (const std::string& sql : statements)
        if (!kxvmDbPrepare(db, sql) || !kxvmDbExecute(db)) GiveUp(db.errorText.c_str());
    kxvmDbCommit(db);
}

struct Figures {
    double milliseconds = 0, megabytes = 0, later = 0;
};

Figures Measure(const std::string& source, KX_TRANSACTION& db, int count) {
    constexpr int kChanges = 9;
    const HWND parent = makeParent();
    ZVE_OBJECT* object = zveCompile(source);
    if (!object) GiveUp(zveLastError().text.c_str());
    const std::string library = "objects";
    zveSetLibraryList(object, {&library, 1});
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL, 0, 0, kWidth,
                                         kHeight, parent, 5007, nullptr, object);
    zveSetTransObject(control, &db);
    const double before = megabytes();
    const auto retrieve = [&] {
        const long rows = zveSendMessage(control, ZVEM_RETRIEVE, 1, 0);
        const long nested = zveSendMessage(control, ZVEM_NESTED_COUNT, 0, 0);
        if (rows != count || (source == kOuter && nested != count)) GiveUp(zveLastMessage(control).c_str());
    };
    Figures figures{.milliseconds = Milliseconds(retrieve), .megabytes = megabytes() - before};
    figures.milliseconds = std::min(figures.milliseconds, BestOf(kChanges, retrieve));
    figures.later = megabytes() - before;
    DestroyWindow(parent);
    return figures;
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = GetTempPath() + "rows.db", .create = true})) return 1;
    zveSetEntryReader([](const std::string&, std::string_view entry) -> std::optional<std::string> {
        return entry == "one" ? Staff(" WHERE id = :wanted\" arguments=((\"wanted\", number))")
                              : kDepartments;
    });
    std::printf("reports   within: ms     MB  later   in one: ms     MB  later   each report: ms     KB\n");
    for (const int count : Sizes({500, 1000, 2000, 4000})) {
        Fill(db, count);
        const Figures within = Measure(kOuter, db, count);
        const Figures one = Measure(Staff("\""), db, count);
        std::printf("%7d %12.0f %6.0f %6.0f %12.0f %6.0f %6.0f %17.3f %6.1f\n", count, within.milliseconds,
                    within.megabytes, within.later, one.milliseconds, one.megabytes, one.later,
                    within.milliseconds / count, within.later * 1000 / count);
    }
}
