#include <fstream>
#include <sstream>

#include "control/crosstab/dialog.h"
#include "control/dialogs/sort_and_filter.h"
#include "engine/source/writer.h"
#include "looks/units.h"
#include "newobject/newobject.h"
#include "tests/content.h"
#include "tests/control/long_work.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

struct Definition {
    std::string select, rows, columns, values;
};
const std::string kSales =
    "SELECT category, country, order_date, quantity, customer.city FROM sales_order, sales_order_item, "
    "product, "
    "customer WHERE sales_order.order_id = sales_order_item.order_id AND sales_order_item.product_id = "
    "product.product_id AND sales_order.customer_id = customer.customer_id";

struct Destroy {
    void operator()(ZVE_OBJECT* object) const { zveDestroyObject(object); }
};
using Object = std::unique_ptr<ZVE_OBJECT, Destroy>;

std::string SourceOf(const Definition& definition) {
    KX_TRANSACTION db;
    EXPECT_TRUE(kxvmDbConnect(db, {.database = SampleDatabase()}));
    std::string error;
    const std::string base = zveSyntaxFromSQL(db, definition.select, {}, "style(type=crosstab)", error) +
                             " crosstab(band = foreground columns = \"" + zveEscapeText(definition.columns) +
                             "\" rows = \"" + zveEscapeText(definition.rows) + "\" values = \"" +
                             zveEscapeText(definition.values) + "\")";
    const Object described(zveCompile(base));
    EXPECT_TRUE(described) << error << zveLastError().text;
    const Object built(zveBuildCrosstab(*described, nullptr, error));
    EXPECT_TRUE(built) << error;
    return built ? zve::writeObject(built->object) : std::string();
}

// The cells of a result, row by row.
std::vector<std::string> InSql(KX_TRANSACTION& db, const std::string& sql) {
    std::vector<std::string> cells;
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    while (kxvmDbFetch(db, row))
        for (const KX_DBVALUE& value : row) {
            const auto* number = std::get_if<std::int64_t>(&value);
            const auto* text = std::get_if<std::string>(&value);
            cells.push_back(number ? std::to_string(*number) : text ? *text : "");
        }
    kxvmDbRollback(db);
    return cells;
}

std::string TextOf(const Running& running, const std::string& control) {
    return zveDescribe(running.control, control + ".text");
}

long Save(const Running& running, const std::string& path) {
    return zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_BY_NAME,
                          reinterpret_cast<LPARAM>(path.c_str()));
}

}  // namespace

TEST(Crosstab, SumsUpAsTheDatabaseDoes) {
    const Running running(SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"}));
    const std::string from = kSales.substr(kSales.find(" FROM"));
    const auto countries = InSql(*running.db, "SELECT DISTINCT country" + from + " ORDER BY 1");
    const auto categories = InSql(*running.db, "SELECT DISTINCT category" + from + " ORDER BY 1");
    ASSERT_EQ(running.retrieve(), std::ssize(countries));
    EXPECT_EQ(running.send(ZVEM_MAY_INSERT), 0);
    for (long row = 1; row <= std::ssize(countries); ++row) {
        const std::string country = countries[static_cast<std::size_t>(row) - 1];
        EXPECT_EQ(running.text(row, 1), country);
        for (std::size_t i = 0; i < categories.size(); ++i) {
            const std::string value = i ? "sum_quantity_" + std::to_string(i + 1) : "sum_quantity";
            EXPECT_EQ(std::vector{running.text(row, zveFindColumnRef(running.control, value))},
                      InSql(*running.db, "SELECT sum(quantity)" + from + " AND country = '" + country +
                                             "' AND category = '" + categories[i] + "'"));
        }
        EXPECT_EQ(std::vector{running.text(row, zveFindColumnRef(running.control, "sum_quantity_total"))},
                  InSql(*running.db, "SELECT sum(quantity)" + from + " AND country = '" + country + "'"));
    }
    EXPECT_EQ(std::vector{zveDescribe(running.control, "evaluate('all_sum_quantity_2',1)")},
              InSql(*running.db, "SELECT sum(quantity)" + from + " AND category = '" + categories[1] + "'"));
}

TEST(Crosstab, HasARuleOverAllItsTotals) {
    const Running running(SourceOf({kSales, "quantity", "order_date", "sum(quantity for crosstab)"}));
    ASSERT_GT(running.retrieve(), 0);
    constexpr int kGap = 50;
    EXPECT_NEAR(std::stoi(zveDescribe(running.control, "total_line_2.x2")),
                std::stoi(zveDescribe(running.control, "all_sum_quantity_total.x")), kGap);
}

// So it stands on each sheet.
TEST(Crosstab, HasANameOverAllItsColumns) {
    const std::pair<const char*, const char*> cases[] = {
        {"sum(quantity for crosstab)", "sum_quantity"},
        {"sum(quantity for crosstab), count(quantity for crosstab)", "count_quantity"}};
    for (const auto& [values, last] : cases) {
        const Running running(SourceOf({kSales, "country", "category", values}));
        ASSERT_GT(running.retrieve(), 0);
        const auto endOf = [&](const std::string& control) {
            return std::stoi(zveDescribe(running.control, control + ".x")) +
                   std::stoi(zveDescribe(running.control, control + ".width"));
        };
        constexpr int kGap = 50, kRounding = 2;
        EXPECT_NEAR(endOf("columns_t"), std::stoi(zveDescribe(running.control, "sum_quantity_total.x")), kGap)
            << values;
        EXPECT_NEAR(endOf("category"), endOf(last), kRounding) << "a value over all that belongs to it";
    }
}

TEST(Crosstab, HasAWholeNameAlsoOverASingleColumn) {
    const Running running(SourceOf(
        {kSales, "country", "if(quantity > 0, 'sold', 'returned')", "count(quantity for crosstab)"}));
    ASSERT_GT(running.retrieve(), 0);
    EXPECT_GT(std::stoi(zveDescribe(running.control, "columns_t.width")),
              std::stoi(zveDescribe(running.control, "count_quantity.width")));
}

TEST(Crosstab, HasANameOverAllItsColumnsWhateverStandsBesideIt) {
    const std::string source = SourceOf({kSales, "country", "year(order_date), category",
                                         "sum(quantity for crosstab), count(quantity for crosstab)"});
    const std::string beside = "text(band=header text=\"Sales\" y=\"16\" height=\"56\" name=title ";
    std::string centred = source;
    const std::size_t name = centred.find("name=columns_t");
    centred.replace(centred.rfind("alignment=\"0\"", name), 13, "alignment=\"2\"");
    for (const std::string& changed : {source, source + beside + "x=\"3000\" width=\"400\")",
                                       source + beside + "x=\"0\" width=\"3000\")", centred}) {
        const Running running(changed);
        ASSERT_GT(running.retrieve(), 0);
        const auto number = [&](const char* property) {
            return std::stoi(zveDescribe(running.control, property));
        };
        EXPECT_GT(number("columns_t.width"), 10 * number("sum_quantity.width"));
    }
    const Running running(source + beside + "x=\"1170\" width=\"352\")");
    ASSERT_GT(running.retrieve(), 0);
    EXPECT_LE(std::stoi(zveDescribe(running.control, "columns_t.width")), 1170 - 782);
}

TEST(Crosstab, TakesNoSheetForTheEmptyEndOfAHeading) {
    for (const char* place : {"x=\"18\" width=\"5000\"", "x=\"400\" width=\"4450\""}) {
        const Running running(SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"}) +
                              "compute(band=header name=since expression=\"'Until today'\" y=\"0\" "
                              "height=\"60\" " +
                              place + ")");
        ASSERT_GT(running.retrieve(), 0);
        zveModify(running.control, "zevoform.print.orientation=1 zevoform.print.preview=yes");
        EXPECT_EQ(zveDescribe(running.control, "evaluate('pagecountacross()',1)"), "1") << place;
    }
}

TEST(Crosstab, KeepsTheFilterOfAPersonUntilHeChangesIt) {
    const Running running(SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"}));
    const long all = running.retrieve();
    const auto filter = [&](const std::string& condition) {
        EXPECT_EQ(running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(condition.c_str())), 0);
        running.send(ZVEM_FILTER);
    };
    filter("country <> \"" + running.text(1, 1) + '"');
    for (int i = 0; i < 2; ++i) EXPECT_EQ(running.retrieve(), all - 1);
    filter("");
    EXPECT_EQ(running.retrieve(), all);
}

TEST(Crosstab, AsksWhatAFilterMeansWhereARowHasSeveralValues) {
    const Running running(SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"}));
    ASSERT_GT(running.retrieve(), 0);
    const MessageBoxAnswers answers({IDOK, IDNO});
    During([&] { return running.send(ZVEM_SET_FILTER); },
           [&](HWND dialog) {
               using enum control::filter_question::Id;
               const auto offers = [&](const char* name) {
                   return SendDlgItemMessage(dialog, kName, CB_FINDSTRINGEXACT, static_cast<WPARAM>(-1),
                                             reinterpret_cast<LPARAM>(name)) >= 0;
               };
               EXPECT_FALSE(offers("category"));
               EXPECT_TRUE(offers("country") && offers("sum_quantity_2") && offers("sum_quantity_total"));
               for (const char* typed : {"category = 'x'", "sum_quantity > 5", "sum_quantity_total > 5"}) {
                   SetDlgItemText(dialog, kCondition, typed);
                   Press(dialog, IDOK);
               }
           });
    EXPECT_EQ(answers.shown().size(), 2u);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.table.filter"), "sum_quantity_total > 5");
    for (const auto& [typed, questions] : {std::pair("sum_quantity > 5 and sum_quantity < 900", 1u),
                                           {"sum_quantity > 5 or sum_quantity_2 > 5", 0u}}) {
        const MessageBoxAnswers agreed({IDYES, IDYES});
        During([&] { return running.send(ZVEM_SET_FILTER); },
               [&, typed = typed](HWND dialog) {
                   SetDlgItemText(dialog, control::filter_question::kCondition, typed);
                   Press(dialog, IDOK);
               });
        EXPECT_EQ(agreed.shown().size(), questions) << typed;
        EXPECT_EQ(zveDescribe(running.control, "zevoform.table.filter"), typed);
    }
}

TEST(Crosstab, NamesOfValuesThatTakeOneLineStandSideBySide) {
    const Running running(SourceOf({"SELECT country, city, customer_id * 1.5 price FROM customer", "country",
                                    "city", "sum(price for crosstab), count(price for crosstab)"}));
    for (const char* property : {".y", ".height"})
        EXPECT_EQ(zveDescribe(running.control, "count_price_t" + std::string(property)),
                  zveDescribe(running.control, "sum_price_t" + std::string(property)));
}

TEST(Crosstab, ShowsTheLongTextsOfItsRowsWhole) {
    const Running running(SourceOf({kSales, "city", "category", "sum(quantity for crosstab)"}));
    for (const char* growing : {"zevoform.detail.height.autosize", "city.height.autosize"})
        EXPECT_EQ(zveDescribe(running.control, growing), "yes") << growing;
}

// Ten comes after nine, and null before both; an outer value stands once over all that belong to it.
TEST(Crosstab, OrdersValuesAsTheirTypes) {
    const Running running(SourceOf(
        {"SELECT 'a' AS name, 10 AS number, 'x' AS part, 1 AS amount UNION ALL SELECT 'a', 9, 'x', 2 "
         "UNION ALL SELECT 'b', 9, 'y', 4 UNION ALL SELECT 'b', NULL, 'y', 8",
         "name", "long(number), part", "sum(long(amount) for crosstab), count(amount for crosstab)"}));
    ASSERT_EQ(running.retrieve(), 2) << zveLastMessage(running.control);
    EXPECT_EQ(TextOf(running, "long_number"), "");
    EXPECT_EQ(TextOf(running, "long_number_2"), "9");
    EXPECT_EQ(TextOf(running, "long_number_4"), "10");
    EXPECT_EQ(TextOf(running, "part_3"), "y");
    EXPECT_EQ(running.text(2, 1), "b");
    EXPECT_EQ(running.text(2, zveFindColumnRef(running.control, "sum_long_amount")), "8");
    EXPECT_EQ(running.text(2, zveFindColumnRef(running.control, "sum_long_amount_total")), "12");
}

// Whoever made the object couldn't know how many the rows would have.
TEST(Crosstab, ShowsAmountsWithTwoDecimalsAtLeast) {
    const Object described(
        zveCompile("release 9;\r\nzevoform(units=1)\r\ntable(column=(type=long "
                   "name=year)column=(type=decimal(16) name=pay))\r\n"
                   "crosstab(band=foreground columns=\"year\" rows=\"year\" values=\"sum(pay for crosstab), "
                   "avg(pay for crosstab)\")\r\n"));
    ASSERT_TRUE(described) << zveLastError().text;
    std::string error;
    const Object built(zveBuildCrosstab(*described, nullptr, error));
    ASSERT_TRUE(built) << error;
    EXPECT_EQ(built->object.control("sum_pay")->value("format"), "#,##0.00##############");
    EXPECT_EQ(built->object.control("avg_pay")->value("format"), "#,##0.00");
}

// As measured ones may be. What is reckoned from prices and rates is money.
TEST(Crosstab, ShowsSumsOfSmallNumbers) {
    const Object described(
        zveCompile("release 9;\r\nzevoform(units=1)\r\ntable(column=(type=number name=amp "
                   "dbname=\"probe.amp\")column=(type=number name=pay dbname=\"pay\"))\r\n"
                   "crosstab(band=foreground columns=\"1\" rows=\"1\" values=\"sum(amp for crosstab), "
                   "avg(amp for crosstab), sum(pay for crosstab), sum(amp * pay for crosstab)\")\r\n"));
    ASSERT_TRUE(described) << zveLastError().text;
    std::string error;
    const Object built(zveBuildCrosstab(*described, nullptr, error));
    ASSERT_TRUE(built) << error;
    EXPECT_EQ(built->object.control("sum_amp")->value("format"), "#,##0.00##########");
    for (const char* money : {"avg_amp", "sum_pay", "sum_amp_pay"})
        EXPECT_EQ(built->object.control(money)->value("format"), "#,##0.00") << money;
}

TEST(Crosstab, HasNoColumnsWithoutRows) {
    const Running running(
        SourceOf({kSales + " AND 1 = 0", "country", "category", "sum(quantity for crosstab)"}));
    EXPECT_EQ(running.retrieve(), 0);
    EXPECT_EQ(TextOf(running, "category"), "!");
    EXPECT_EQ(TextOf(running, "country_t"), "Country");
}

// Nobody could look at it, and it would take the program's time and memory.
TEST(Crosstab, TellsWhenItWouldBeTooLarge) {
    const auto across = [](int columns) {
        return SourceOf({"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < " +
                             std::to_string(columns) + ") SELECT n, 1 AS one FROM c",
                         "one", "n", "count(n for crosstab)"});
    };
    const Running large(across(2000));
    EXPECT_EQ(large.retrieve(), 1);
    const Running running(across(2001));
    EXPECT_EQ(running.retrieve(), -1);
    EXPECT_EQ(zveLastMessage(running.control),
              "The crosstab would be too large: it would have 2001 columns of values for 1 rows.");
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 0);
}

// Somebody may have written the file by hand.
TEST(Crosstab, MayLackItsTable) {
    const Running running(
        "release 9;zevoform(processing=4 )detail(height=60 )"
        "crosstab(band=foreground columns=\"name\" rows=\"\" values=\"\" )");
    EXPECT_TRUE(IsWindow(running.control));
    EXPECT_LE(running.retrieve(), 0);
}

TEST(Crosstab, DamagedWidthsLeaveItsColumnsInOrder) {
    std::string source = SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"});
    const std::string before = "width=\"";
    for (std::size_t at = 0; (at = source.find(before, at)) != std::string::npos;)
        source.insert(at += before.size(), "1999999");
    const Running running(source);
    ASSERT_GT(running.retrieve(), 0);
    const auto left = [&](const std::string& name) {
        return std::stol(zveDescribe(running.control, name + ".x"));
    };
    EXPECT_LT(left("sum_quantity"), left("sum_quantity_2"));
    EXPECT_LT(left("sum_quantity_2"), left("sum_quantity_3"));
}

// What an expression says of a value holds for the one in the same column.
TEST(Crosstab, ExpressionsSpeakOfTheirOwnColumn) {
    std::string source = SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"});
    const std::string before = "name=all_sum_quantity ";
    source.insert(source.find(before) + before.size(),
                  "pointer=\"a~tif(category = 'Desks' and sum_quantity > 0, 'b', 'c')\" ");
    const Running running(source);
    ASSERT_GT(running.retrieve(), 0);
    EXPECT_EQ(zveDescribe(running.control, "all_sum_quantity_2.pointer"),
              "\"a\tif(\"Desks\" = 'Desks' and sum_quantity_2 > 0, 'b', 'c')\"");
}

// It stands there once, and must not pass the first column off as the whole.
TEST(Crosstab, AGraphShowsAllColumns) {
    std::string source = SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"});
    source.insert(source.find("text(band=header"),
                  "graph(band=summary name=gr range=0 graphtype=\"7\" category=\"country\" "
                  "values=\"sum(sum_quantity for graph), count(country for graph)\")\r\n");
    const Running running(source);
    ASSERT_GT(running.retrieve(), 0);
    const std::string values = zveDescribe(running.control, "gr.values");
    EXPECT_TRUE(
        values.starts_with("sum(sum_quantity for graph) /* Chairs sum(sum_quantity) */, "
                           "sum(sum_quantity_2 for graph) /* Desks "))
        << values;
    EXPECT_TRUE(values.ends_with(", count(country for graph)")) << values;
    EXPECT_EQ(zveDescribe(running.control, "gr.legend"), "4") << "who could tell the columns apart?";
}

TEST(Crosstab, ColumnsToComeHaveTheWidthThatAPersonGaveOne) {
    const Running running(SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"}));
    ASSERT_EQ(zveModify(running.control, "sum_quantity.resizeable=1"), "");
    ASSERT_GT(running.retrieve(), 0);
    const auto measure = [&](const std::string& path) {
        return looks::UnitsToPixelsX(looks::kOwnUnits, 96, std::stoi(zveDescribe(running.control, path)));
    };
    const int width = measure("sum_quantity.width");
    const int edge = measure("sum_quantity_2.x") + measure("sum_quantity_2.width");
    MousePress(running.control, edge, 5);
    MouseMove(running.control, edge + 60, 5);
    MouseRelease(running.control, edge + 60, 5);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.syntax.modified"), "yes");
    EXPECT_NEAR(measure("sum_quantity.width"), width, 1) << "the others wait for the next rows";
    ASSERT_GT(running.retrieve(), 0);
    EXPECT_NEAR(measure("sum_quantity.width"), width + 60, 2);
    EXPECT_NEAR(measure("sum_quantity_2.width"), width + 60, 2);
}

// Rows that come later fill the columns that there are.
TEST(Crosstab, ColumnsOfAStaticOneStay) {
    const std::string numbers = "SELECT 'a' AS name, 10 AS number UNION ALL SELECT 'b', 9";
    const Running base(
        "release 9;\r\nzevoform()\r\ntable(column=(type=char(32766) name=name) "
        "column=(type=long name=number) retrieve=\"" +
        numbers + "\")");
    const Object crosstab(zveCompile(SourceOf({numbers, "name", "number", "count(name for crosstab)"})));
    EXPECT_FALSE(zveBuildStaticCrosstab(base.control, *crosstab));
    ASSERT_EQ(base.retrieve(), 2);
    const Object built(zveBuildStaticCrosstab(base.control, *crosstab));
    ASSERT_TRUE(built);
    std::string source = zve::writeObject(built->object);
    EXPECT_EQ(source.find("crosstab.repeat"), std::string::npos);
    source.replace(source.find(numbers), numbers.size(), "SELECT 'a', 10 UNION ALL SELECT 'a', 11");
    const Running running(source);
    EXPECT_EQ(TextOf(running, "number"), "9");
    const TemporaryFolder folder;
    const std::string path = folder / "kept.csv";
    ASSERT_EQ(Save(running, path), 0);
    EXPECT_TRUE(ContentOf(path).ends_with("name,9,10,count_name_total\r\n")) << "before any retrieval, too";
    ASSERT_EQ(running.retrieve(), 1);
    EXPECT_EQ(running.text(1, zveFindColumnRef(running.control, "count_name")), "");
    EXPECT_EQ(running.text(1, zveFindColumnRef(running.control, "count_name_2")), "1");
    EXPECT_EQ(running.text(1, zveFindColumnRef(running.control, "count_name_total")), "1");
    EXPECT_EQ(zveStatusText(running.control), "1 row belongs to no column, and is in no total");
}

// What a person changed stays when the definition changes, and what follows from the definition follows it.
// The person asks for fixed columns.
bool fixesColumns() {
    const HWND dialog = GetActiveWindow();
    if (GetWindowText(dialog) != "Crosstab Definition") return false;
    CheckDlgButton(dialog, control::crosstab_dialog::kDynamic, 0);
    PostMessage(dialog, WM_COMMAND, IDOK, 0);
    return true;
}

TEST(Crosstab, DefinedAnewIsTheFormerOneWhenStopped) {
    const std::string source = SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"});
    enum { kFinishes, kCancels, kDestroys };
    for (const int end : {kFinishes, kCancels, kDestroys}) {
        const Running running(source);
        const long count = running.retrieve();
        const std::string rows = zveDescribe(running.control, "zevoform.data");
        bool isAsked = false;
        const AtFirstLook look([&] {
            if (!isAsked) {
                isAsked = fixesColumns();
                return false;
            }
            if (end == kFinishes) return true;
            if (GetWindowText(GetActiveWindow()) != "Crosstab") return false;
            return end == kCancels ? pressCancel() : DestroyWindow(running.parent());
        });
        const Impatient impatient;
        EXPECT_EQ(zveCrosstabDialog(running.control), end == kFinishes);
        EXPECT_TRUE(look.happened());
        if (end == kDestroys) continue;
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), count);
        EXPECT_EQ(zveDescribe(running.control, "zevoform.data"), rows);
        EXPECT_EQ(zveDescribe(running.control, "zevoform.syntax.modified"), end == kFinishes ? "yes" : "no");
    }
}

TEST(Crosstab, KeepsItsLooksWhenItIsDefinedAnew) {
    const Object before(zveCompile(SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"})));
    ASSERT_EQ(zveModify(before.get(),
                        "category.color='254' country.color='255' country_t.text='Land' "
                        "zevoform.table.sort='country D' zevoform.detail.height='300'"),
              "");
    zve::Element title(zve::Section::TEXT);
    title.set("band", "header");
    title.set("name", "title");
    title.set("text", "Sales");
    before->object.elements.insert(before->object.elements.end() - 1, title);
    before->object.forgetNames();
    ZVE_OBJECT base = zveCrosstabSource(*before);
    base.object.need(zve::Section::CROSSTAB).set("values", "max(quantity for crosstab)");
    std::string error;
    const Object after(zveBuildCrosstab(base, before.get(), error));
    ASSERT_TRUE(after) << error;
    const auto told = [&](const char* path) { return zveDescribe(after.get(), path); };
    EXPECT_EQ(told("category.color"), "254");
    EXPECT_EQ(told("country.color"), "255");
    EXPECT_EQ(told("country_t.color"), zveDescribe(before.get(), "country_t.color"));
    EXPECT_EQ(told("country_t.text"), "Land");
    EXPECT_EQ(told("title.text"), "Sales");
    EXPECT_EQ(told("zevoform.detail.height"), "300");
    EXPECT_EQ(told("values_t.text"), "Maximum of quantity");
    EXPECT_EQ(told("sum_quantity.id"), "!");
    EXPECT_EQ(told("zevoform.table.sort"), "country D ");
}

TEST(Crosstab, KeepsItsGroupsWhenItIsDefinedAnew) {
    std::string source = SourceOf({kSales, "country, city", "category", "sum(quantity for crosstab)"});
    source.insert(source.find("text(band=header"),
                  "group(level=1 header.height=0 trailer.height=0 by=(\"city\" ))\r\n"
                  "group(level=2 header.height=0 trailer.height=80 by=(\"country\" ))\r\n"
                  "compute(band=trailer.2 name=subtotal expression=\"sum(sum_quantity for group 2)\" "
                  "crosstab.repeat=yes)\r\n");
    const Object before(zveCompile(source));
    ASSERT_TRUE(before) << zveLastError().text;
    ASSERT_EQ(zveModify(before.get(), "subtotal.x=" + zveDescribe(before.get(), "sum_quantity.x")), "");
    const struct {
        const char *rows, *columns, *values, *told, *subtotal;
    } cases[] = {
        {"country, city", "category", "sum(quantity for crosstab)", "", "sum(sum_quantity for group 2)"},
        {"country", "category", "sum(quantity for crosstab)", "Group by city",
         "sum(sum_quantity for group 1)"},
        {"city", "country", "sum(quantity for crosstab)", "Group by country", "!"},
        {"country, city", "category", "max(quantity for crosstab)", "subtotal", "!"}};
    for (const auto& [rows, columns, values, told, subtotal] : cases) {
        ZVE_OBJECT base = zveCrosstabSource(*before);
        base.object.need(zve::Section::CROSSTAB).set("rows", rows);
        base.object.need(zve::Section::CROSSTAB).set("columns", columns);
        base.object.need(zve::Section::CROSSTAB).set("values", values);
        std::string left;
        const Object after(zveBuildCrosstab(base, before.get(), left));
        ASSERT_TRUE(after);
        EXPECT_EQ(left.empty(), !*told) << left;
        EXPECT_NE(left.find(told), std::string::npos) << left;
        EXPECT_EQ(zveDescribe(after.get(), "subtotal.expression"), subtotal);
        const Running running(zve::writeObject(after->object));
        ASSERT_GT(running.retrieve(), 0);
        if (*subtotal == '!') continue;
        EXPECT_EQ(zveDescribe(running.control, "subtotal_2.x"),
                  zveDescribe(running.control, "sum_quantity_2.x"));
    }
}

TEST(Crosstab, TellsOfTheOrderAndTheFilterThatItLosesWhenItIsDefinedAnew) {
    const Object before(
        zveCompile(SourceOf({kSales, "country, city", "category", "sum(quantity for crosstab)"})));
    ASSERT_EQ(zveModify(before.get(),
                        "zevoform.table.sort='country A, city D' zevoform.table.filter='city = \"Rome\"'"),
              "");
    ZVE_OBJECT base = zveCrosstabSource(*before);
    base.object.need(zve::Section::CROSSTAB).set("rows", "country");
    std::string told;
    const Object after(zveBuildCrosstab(base, before.get(), told));
    ASSERT_TRUE(after);
    EXPECT_EQ(zveDescribe(after.get(), "zevoform.table.sort"), "country A ");
    EXPECT_NE(told.find("Sort by city\r\n"), std::string::npos) << told;
    EXPECT_NE(told.find("Filter city = \"Rome\"\r\n"), std::string::npos) << told;
}

TEST(Crosstab, KeepsAllOfItWhenASourceColumnIsRenamed) {
    std::string source = SourceOf({kSales, "country", "category", "sum(quantity for crosstab)"});
    source.insert(source.find("text(band=header"),
                  "group(level=1 header.height=0 trailer.height=80 by=(\"country\" ))\r\n"
                  "compute(band=trailer.1 name=subtotal expression=\"sum(sum_quantity for group 1)\" "
                  "crosstab.repeat=yes)\r\n");
    const Object before(zveCompile(source));
    ASSERT_TRUE(before) << zveLastError().text;
    ASSERT_EQ(zveModify(before.get(), "country.color='255' sum_quantity.color='254'"), "");
    ZVE_OBJECT base = zveCrosstabSource(*before);
    for (zve::Element& column : base.object.need(zve::Section::TABLE).children) {
        if (column.value("name") == "country") column.set("name", "land");
        if (column.value("name") == "quantity") column.set("name", "pieces");
    }
    base.object.need(zve::Section::CROSSTAB).set("rows", "land");
    base.object.need(zve::Section::CROSSTAB).set("values", "sum(pieces for crosstab)");
    std::string told;
    const Object after(zveBuildCrosstab(base, before.get(), told));
    ASSERT_TRUE(after);
    EXPECT_EQ(told, "");
    EXPECT_EQ(zveDescribe(after.get(), "land.color"), "255");
    EXPECT_EQ(zveDescribe(after.get(), "land_t.text"), "Land");
    EXPECT_EQ(zveDescribe(after.get(), "sum_pieces.color"), "254");
    EXPECT_EQ(zveDescribe(after.get(), "subtotal.expression"), "sum(sum_pieces for group 1)");
}

TEST(Crosstab, KeepsItsColumnsWhenAHeadingAboveThemIsWidened) {
    const Running running("sales_crosstab");
    ASSERT_GT(running.retrieve(), 0);
    const auto widths = [&] { return zveDescribe(running.control, "columns_t.width\tsum_amount.width\t"); };
    const std::string before = widths();
    const std::string cell = before.substr(before.find('\n'));
    EXPECT_EQ(zveModify(running.control, "columns_t.width=700"), "");
    EXPECT_EQ(widths(), "700" + cell);
    EXPECT_EQ(zveModify(running.control, "columns_t.width=" + before.substr(0, before.find('\n'))), "");
    EXPECT_EQ(widths(), before);
}

TEST(Crosstab, IsSavedAsItShows) {
    const Running running("sales_crosstab");
    ASSERT_GT(running.retrieve(), 0);
    const TemporaryFolder folder;
    const std::string path = folder / "sales.csv";
    ASSERT_EQ(Save(running, path), 0);
    std::ifstream file(path);
    std::string headings, row;
    std::getline(file, headings);
    EXPECT_EQ(headings,
              "\xEF\xBB\xBF"
              "country,Chairs,Desks,Lighting,Storage,sum_amount_total\r");
    double total = 0;
    while (std::getline(file, row)) {
        std::stringstream cells(row.substr(row.find(',') + 1));
        double sum = 0;
        for (std::string cell; std::getline(cells, cell, ',');) {
            EXPECT_LE(cell.size(), cell.find('.') + 4) << cell;
            sum += std::atof(cell.c_str());
            total = std::atof(cell.c_str());
        }
        EXPECT_NEAR(sum, 2 * total, 0.001) << row;
    }
}

// "sum_amount" would read as the sum of all.
TEST(Crosstab, IsSavedWithAHeadingOverWhatHasNoValue) {
    const std::string sales =
        "SELECT 'a' AS shop, 2024 AS year, 'red' AS kind, 1 AS amount UNION ALL SELECT 'a', 2024, null, 2 "
        "UNION ALL SELECT 'a', 2024, '', 3";
    const std::pair<const char*, const char*> cases[] = {
        {"kind", "shop,(none),(empty),red,sum_amount_total\r\na,2,3,1,6\r\n"},
        {"year, kind", "shop,2024 (none),2024 (empty),2024 red,sum_amount_total\r\na,2,3,1,6\r\n"}};
    const TemporaryFolder folder;
    for (const auto& [columns, saved] : cases) {
        const Running running(SourceOf({sales, "shop", columns, "sum(amount for crosstab)"}));
        ASSERT_EQ(running.retrieve(), 1) << zveLastMessage(running.control);
        ASSERT_EQ(Save(running, folder / "shops.csv"), 0);
        EXPECT_EQ(ContentOf(folder / "shops.csv").substr(3), saved);
    }
}

TEST(Crosstab, IsSavedWithComputedFields) {
    std::string source =
        SourceOf({"SELECT 'a' AS shop, 'red' AS kind, 1 AS amount UNION ALL SELECT 'a', "
                  "'blue', 3",
                  "shop", "kind", "sum(amount for crosstab)"});
    source.insert(source.find("text(band=header"),
                  "compute(band=detail name=share x=\"900\" width=\"90\" height=\"16\" format=\"0%\" "
                  "expression=\"sum_amount / sum_amount_total\" crosstab.repeat=yes)\r\n"
                  "compute(band=detail name=points x=\"1000\" width=\"90\" height=\"16\" "
                  "expression=\"100 * share\" crosstab.repeat=yes)\r\n"
                  "compute(band=detail name=twice x=\"1900\" width=\"90\" height=\"16\" "
                  "expression=\"2 * sum_amount_total\")\r\n");
    const Running running(source);
    ASSERT_EQ(running.retrieve(), 1) << zveLastMessage(running.control);
    const TemporaryFolder folder;
    ASSERT_EQ(Save(running, folder / "shops.csv"), 0);
    EXPECT_EQ(ContentOf(folder / "shops.csv").substr(3),
              "shop,blue,red,sum_amount_total,blue share,red share,blue points,red points,twice\r\n"
              "a,3,1,4,0.75,0.25,75,25,8\r\n");
    ASSERT_EQ(Save(running, folder / "shops.xml"), 0);
    EXPECT_NE(ContentOf(folder / "shops.xml").find("<share_2 heading=\"red share\">0.25</share_2>"),
              std::string::npos);
}

TEST(Crosstab, HeadingsOnWebPagesStandOverTheirOwnColumns) {
    const Running running(SourceOf(
        {"SELECT 'A' AS ward, 2019 AS year, 'red' AS list, 1 AS votes UNION ALL SELECT 'A', 2019, 'blue', 2 "
         "UNION ALL SELECT 'A', 2024, 'red', 3 UNION ALL SELECT 'A', 2024, 'blue', 4",
         "ward", "year,list", "sum(votes for crosstab)"}));
    ASSERT_GT(running.retrieve(), 0);
    const TemporaryFolder folder;
    ASSERT_EQ(Save(running, folder / "votes.html"), 0);
    const std::string page = ContentOf(folder / "votes.html");
    for (const char* year : {">2019</td>", ">2024</td>"}) {
        const std::size_t end = page.find(year);
        ASSERT_NE(end, std::string::npos) << page;
        const std::string cell = page.substr(page.rfind("<td", end), 16);
        EXPECT_EQ(cell, "<td colspan=\"2\" ") << year;
    }
}

// "country" is a column, too.
TEST(Crosstab, SaysInXmlWhichColumnIsWhich) {
    const Running running(
        SourceOf({"SELECT 'a' AS country, 'country' AS part, 1 AS amount UNION ALL SELECT "
                  "'a', '<\"~t\">', 2",
                  "country", "part", "sum(long(amount) for crosstab)"}));
    ASSERT_EQ(running.retrieve(), 1) << zveLastMessage(running.control);
    const TemporaryFolder folder;
    const std::string path = folder / "sales.xml";
    ASSERT_EQ(Save(running, path), 0);
    const std::string all = ContentOf(path);
    EXPECT_EQ(all.substr(all.find("<row>")),
              "<row><country>a</country>"
              "<sum_long_amount heading=\"&lt;&quot;~t&quot;&gt;\">2</sum_long_amount>"
              "<sum_long_amount_2 heading=\"country\">1</sum_long_amount_2>"
              "<sum_long_amount_total>3</sum_long_amount_total></row></Zevoform>");
}
