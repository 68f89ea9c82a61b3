// New objects as a person first sees them.
#include <algorithm>
#include <set>

#include "control/crosstab/dialog.h"
#include "dialogs/columns/expression_parts.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/presentation/graph_data.h"
#include "dialogs/presentation/group_report.h"
#include "dialogs/presentation/picking.h"
#include "dialogs/presentation/wrap_height.h"
#include "engine/source/writer.h"
#include "engine/source/written_order.h"
#include "generate/composite.h"
#include "generate/save.h"
#include "painter/editing/edit.h"
#include "painter/editing/graph_data.h"
#include "painter/editing/new_control.h"
#include "painter/load/new_object.h"
#include "runtime/runtime.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/samples.h"
#include "win32/testing_dialogs.h"

namespace {

constexpr const char* kStyles[] = {"type=tabular",
                                   "type=tabular report=yes",
                                   "type=grid",
                                   "type=form",
                                   "type=form vertical_size=600",
                                   "type=group report=yes",
                                   "type=label",
                                   "type=crosstab",
                                   "type=graph",
                                   "type=nested",
                                   "type=ole",
                                   "type=richtext"};

std::string StyleText(std::string_view style) {
    std::string text = "style(" + std::string(style) + ") text(font.height=-9 font.face=\"Arial\" border=0)";
    if (style.starts_with("type=group")) text += " group( 2) title(\"Employee report\")";
    if (style.starts_with("type=nested")) text += pzvPlaceCompositeReports({"sales_graph"});
    return text;
}

class NewObject : public testing::Test {
  protected:
    NewObject() {
        const std::string file = SampleDatabase();
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = file})) << transaction.errorText;
    }

    // No text of the object is wider or higher than its box, by the surface's own measure.
    void expectWholeTexts(const std::string& source) {
        const PZV_COMPILED object(zveCompile(source));
        ASSERT_TRUE(object) << zveLastError().text << '\n' << source;
        EXPECT_EQ(zve::writeObject(object->object), source);
        pzvOpenCompiled(*opened.painter, object.get(), PZV_ORIGIN::CREATED);
        EXPECT_EQ(Written(*opened.painter), source);
        const HWND surface = opened.painter->surface;
        for (const auto& [id, control] : opened.painter->controls) {
            if (control->kind != PZV_KIND::TEXT) continue;
            int height = 0;
            int width = 0;
            ASSERT_TRUE(kxDrawTextSize(surface, control->value("text"),
                                       kxDrawGetTextFont(surface, control->gob), &height, &width));
            EXPECT_LE(width, control->number("width")) << control->value("text");
            EXPECT_LE(height, control->number("height")) << control->value("text");
        }
    }

    KX_TRANSACTION transaction;
    OpenedObject opened;
};

TEST_F(NewObject, ShowsEveryTextWhole) {
    for (const std::string style : kStyles)
        for (const KX_DBTABLE& table : kxvmDbTableList(transaction)) {
            SCOPED_TRACE(style + " of " + table.name);
            std::string error;
            const std::string source =
                zveSyntaxFromSQL(transaction, "SELECT * FROM " + table.name, {}, StyleText(style), error);
            EXPECT_EQ(error, "");
            expectWholeTexts(source);
        }
}

TEST_F(NewObject, TurnsThePageForAWideForm) {
    const std::pair<const char*, int> cases[] = {
        {"SELECT * FROM employee", 0},
        {"SELECT * FROM employee JOIN customer ON emp_id = customer_id", 1},
    };
    for (const auto& [select, orientation] : cases) {
        std::string error;
        const PZV_COMPILED made(
            zveCompile(zveSyntaxFromSQL(transaction, select, {}, StyleText("type=form"), error)));
        ASSERT_TRUE(made) << error;
        EXPECT_EQ(made->object.first(zve::Section::OBJECT)->number("print.orientation"), orientation)
            << select;
    }
}

// Other programs read these files, too: what a saved one always says, a new one does.
TEST_F(NewObject, SaysWhatTheSamplesSay) {
    using Names = std::vector<std::string>;
    const struct {
        const char *style, *sample, *select;
        std::set<std::string> onlyInSample;
    } rows[] = {{"type=richtext",
                 "samples/welcome_letter.srz",
                 "SELECT emp_name, hire_date FROM employee",
                 {"compute"}},
                {"type=graph",
                 "samples/sales_graph.srz",
                 "SELECT category, unit_price FROM product",
                 {"series", "category.dispattr.displayexpression", "cellpadding"}}};
    for (const auto& row : rows) {
        std::string error;
        const PZV_COMPILED made(
            zveCompile(zveSyntaxFromSQL(transaction, row.select, {}, StyleText(row.style), error)));
        const PZV_COMPILED saved(zveCreateFromEntryName(row.sample));
        ASSERT_TRUE(made && saved) << error;
        const auto add = [&](std::string_view name, Names& names) {
            if (!row.onlyInSample.contains(std::string(name)) && (names.empty() || names.back() != name))
                names.emplace_back(name);
        };
        const auto sectionsOf = [&](const zve::Object& object) {
            Names names;
            for (const zve::Element& element : object.elements) add(keywordOf(element.section), names);
            return names;
        };
        const auto namesOf = [&](const zve::Element& element) {
            Names names;
            for (const zve::Attribute& attribute : element.attributes) add(attribute.name(), names);
            return names;
        };
        EXPECT_EQ(sectionsOf(made->object), sectionsOf(saved->object)) << row.sample;
        for (const zve::Element& element : made->object.elements)
            if (element.section != zve::Section::TABLE) {
                EXPECT_EQ(namesOf(element), namesOf(*saved->object.first(element.section)))
                    << row.sample << ' ' << keywordOf(element.section);
            }
    }
}

TEST_F(NewObject, HoldsWhatAPlacedOleControlCanHold) {
    std::string error;
    const PZV_COMPILED made(zveCompile(
        zveSyntaxFromSQL(transaction, "SELECT * FROM employee", {}, StyleText("type=ole"), error)));
    ASSERT_TRUE(made) << error;
    pzvOpenCompiled(*opened.painter, made.get(), PZV_ORIGIN::CREATED);
    const zve::Element& alone = *made->object.first(zve::Section::OLE);
    const PZV_SAVEDCONTROL placed = pzvNewOle(*opened.painter);
    constexpr zve::PropertyId kSaid[] = {"clientname", "activation", "displaytype", "contentsallowed",
                                         "linkupdateoptions"};
    for (const zve::PropertyId property : kSaid)
        EXPECT_EQ(alone.value(property), placed.record.value(property)) << nameOf(property);
    EXPECT_EQ(alone.value("clientname"), "untitled");
}

// Other programs read these files, too.
TEST_F(NewObject, SaysWhatSavedOnesSayInTheirOrder) {
    const auto namesOf = [](const zve::Element& element) {
        std::string names;
        for (const zve::Attribute& attribute : element.attributes) names.append(attribute.name()) += ' ';
        return names;
    };
    for (const std::string style : kStyles) {
        if (style == "type=richtext") continue;
        SCOPED_TRACE(style);
        std::string error;
        const PZV_COMPILED object(
            zveCompile(zveSyntaxFromSQL(transaction, "SELECT * FROM employee", {}, StyleText(style), error)));
        ASSERT_TRUE(object) << error;
        for (const zve::Element& element : object->object.elements) {
            if (!element.children.empty()) continue;
            zve::Element again(element.section);
            for (const zve::Attribute& attribute : element.attributes)
                again.set(attribute.property, attribute.value, attribute.expression);
            zve::addUsualAttributes(again);
            EXPECT_EQ(namesOf(element), namesOf(again));
        }
        const zve::Element& header = *object->object.first(zve::Section::OBJECT);
        EXPECT_EQ(header.has("grid.lines"), style == "type=grid");
        EXPECT_EQ(header.has("label.sheet") && header.value("label.shape") == "rectangle",
                  style == "type=label");
    }
}

// Tables of any width, long names, names that repeat, and columns that no text can show.
TEST_F(NewObject, ShowsDescribedColumnsWhole) {
    for (const int count : {0, 1, 12, 80}) {
        std::vector<ZVE_NEWCOLUMN> columns;
        for (int i = 0; i < count; ++i) {
            const std::string name =
                i % 3 ? "c" + std::to_string(i) : "a_rather_long_name_of_column_" + std::to_string(i);
            constexpr std::uint8_t kTypes[] = {1, 2, 3, 4, 5, 10, 11, 12, 13};
            columns.push_back({name, kTypes[i % 9], static_cast<std::uint32_t>(i * i), 2});
        }
        for (const std::string style : kStyles) {
            SCOPED_TRACE(style + " with " + std::to_string(count) + " columns");
            std::string error;
            expectWholeTexts(zveSyntaxFromDescription(columns, {}, {}, StyleText(style), error));
            EXPECT_EQ(error, "");
        }
    }
}

TEST_F(NewObject, KeepsTheHeadingsOfACrosstabWhenAColumnIsNarrowed) {
    const struct {
        const char *values, *columns, *level;
    } cases[] = {
        {"max(salary for crosstab)", "hire_date", "hire_date"},
        {"count(sex for crosstab)", "dayName(hire_date)", "dayname_hire_date"},
        {"count(sex for crosstab), sum(salary for crosstab)", "dayName(hire_date)", "dayname_hire_date"}};
    for (const auto& [values, columns, level] : cases) {
        SCOPED_TRACE(values);
        std::string error;
        const std::string base =
            zveSyntaxFromSQL(transaction, "SELECT dept_id, sex, salary, hire_date FROM employee", {},
                             StyleText("type=crosstab"), error) +
            " crosstab(band=foreground rows=\"dept_id\" columns=\"" + zveEscapeText(columns) +
            "\" values=\"" + values + "\")";
        const PZV_COMPILED described(zveCompile(base));
        ASSERT_TRUE(described) << zveLastError().text;
        const PZV_COMPILED object(zveBuildCrosstab(*described, nullptr, error));
        ASSERT_TRUE(object) << error;
        pzvOpenCompiled(*opened.painter, object.get(), PZV_ORIGIN::CREATED);
        const HWND surface = opened.painter->surface;
        const auto place = [&](const char* name) {
            return kxDrawGetGobPlace(surface, opened.control(name)->gob).rect;
        };
        const auto left = place("columns_t").left;
        EXPECT_EQ(place(level).left, left);
        for (const std::size_t column : {1, 2}) {
            const int before = kxDrawGetColumns(surface)[column].separator;
            MouseMove(surface, before, 2);
            MousePress(surface, before, 2);
            MouseMove(surface, before - 30, 2, MK_LBUTTON);
            MouseRelease(surface, before - 30, 2);
            EXPECT_EQ(kxDrawGetColumns(surface)[column].separator, before - 30);
        }
        EXPECT_EQ(place("columns_t").left, left);
        EXPECT_EQ(place(level).left, left);
        RECT common{};
        const bool hasOneValue = opened.control("values_t");
        EXPECT_FALSE(hasOneValue && IntersectRect(&common, place("values_t"), place("columns_t")));
    }
}

TEST_F(NewObject, HasRoomForLongValues) {
    const std::pair<ZVE_NEWCOLUMN, const char*> cases[] = {
        {{"it", std::uint8_t(zve::Type::Number)}, "-163.238192363746"},
        {{"it", std::uint8_t(zve::Type::Real)}, "-163.238192363746"},
        {{"it", std::uint8_t(zve::Type::Decimal)}, "4006381333931"},
        {{"it", std::uint8_t(zve::Type::String), 34}, "MT84MALT011000012345MTLCAST001S"}};
    for (const auto& [column, text] : cases) {
        std::string error;
        const PZV_COMPILED made(
            zveCompile(zveSyntaxFromDescription({&column, 1}, {}, {}, StyleText("type=tabular"), error)));
        ASSERT_TRUE(made) << error;
        pzvOpenCompiled(*opened.painter, made.get(), PZV_ORIGIN::CREATED);
        const PZV_CONTROL& control = *opened.control("it");
        const HWND surface = opened.painter->surface;
        int height = 0, width = 0;
        kxDrawTextSize(surface, text, kxDrawGetTextFont(surface, control.gob), &height, &width);
        EXPECT_LT(width, control.number("width")) << text;
    }
}

// Also where the heading of one would fit into a single line again, and widen it alone.
TEST_F(NewObject, SharesAllOfThePageBetweenLongTexts) {
    std::vector<ZVE_NEWCOLUMN> columns;
    for (const char* name : {"responsible_person", "a", "b", "c", "d", "e", "f", "last"})
        columns.push_back({name, std::uint8_t(zve::Type::String), 40});
    std::string error;
    const PZV_COMPILED made(
        zveCompile(zveSyntaxFromDescription(columns, {}, {}, StyleText("type=tabular"), error)));
    ASSERT_TRUE(made) << error;
    pzvOpenCompiled(*opened.painter, made.get(), PZV_ORIGIN::CREATED);
    const PZV_CONTROL& last = *opened.control("last");
    constexpr double kLandscape = 960, kUnitsPerPixel = 32.0 / 7;
    const double left = kLandscape - (last.number("x") + last.number("width")) / kUnitsPerPixel;
    EXPECT_LT(left, columns.size());
    EXPECT_GT(left, -1);
}

// Only what can be found again by its key is written back, and only to the column that it came from.
TEST_F(NewObject, UpdatesTheTableThatItsRowsAreOf) {
    struct Case {
        const char* select;
        const char* updated;
        const char* second = nullptr;  // column of it
    };
    constexpr Case kCases[] = {
        {"SELECT emp_id, emp_name FROM employee", "employee"},
        {"SELECT employee.*, salary / 12 AS monthly FROM employee WHERE dept_id = :dept", "employee"},
        {"SELECT emp_name FROM employee", ""},
        {"SELECT emp_id, salary AS notes FROM employee", "employee", "employee.salary"},
        {"SELECT emp_id, (salary) FROM employee", "employee", "employee.salary"},
        {"SELECT DISTINCT emp_id FROM employee", ""},
        {"SELECT a.emp_id, b.emp_name FROM employee a, employee b", ""},
        {"SELECT emp_id, dept_name FROM employee JOIN department USING (dept_id)", ""},
        {"SELECT e.emp_id FROM main.[Employee] AS e", "main.employee"},
        {"WITH both AS (SELECT e.emp_id FROM employee e, department) SELECT emp_id FROM both", ""},
        {"WITH employee AS (SELECT e.emp_id FROM main.employee e, department) SELECT emp_id FROM employee",
         ""},
    };
    for (const Case& each : kCases) {
        std::string error;
        const PZV_COMPILED object(
            zveCompile(zveSyntaxFromSQL(transaction, each.select, {}, "style(type=grid)", error)));
        ASSERT_TRUE(object) << each.select << error;
        EXPECT_EQ(object->object.first(zve::Section::TABLE)->value("update"), each.updated) << each.select;
        if (!each.second) continue;
        EXPECT_EQ(object->object.first(zve::Section::TABLE)->children[1].value("dbname"), each.second);
    }
}

TEST(ResultColumns, HaveNamesThatAreFreeAndFitForExpressions) {
    const KX_DBCOLUMN columns[] = {{"id", "shop", KXDB_LONG, 0, 0, false},
                                   {"ID", "town", KXDB_LONG, 0, 0, false},
                                   {"sum(pay)", "", KXDB_DOUBLE, 0, 0, true},
                                   {"max(pay)", "", KXDB_DOUBLE, 0, 0, true},
                                   {"2nd name", "", KXDB_CHAR, 9, 0, false}};
    EXPECT_EQ(zveResultColumnNames(columns),
              (std::vector<std::string>{"id", "town_ID", "compute", "compute_2", "c_2nd_name"}));
}

TEST(ResultColumns, AreCalledByWordsThatSayWhatTheyAre) {
    const PZV_COMPILED object(zveCompile(
        "release 9;\r\nzevoform()\r\ntable(column=(type=long name=part_no dbname=\"parts.part_no\")"
        "column=(type=long name=part_id dbname=\"parts.part_id\")"
        "column=(type=char(9) name=part_name dbname=\"parts.part_name\")"
        "column=(type=date name=VALID_FROM dbname=\"parts.VALID_FROM\"))\r\n"));
    ASSERT_TRUE(object);
    EXPECT_EQ(zveLabelsOf(*object->object.first(zve::Section::TABLE)),
              (std::vector<std::string>{"Part no", "ID", "Name", "Valid from"}));
}

TEST_F(NewObject, SaysWhyItCannotBeLaidOut) {
    std::string error;
    EXPECT_EQ(zveSyntaxFromSQL(transaction, "SELECT a FROM nowhere", {}, "style(type=grid)", error), "");
    EXPECT_NE(error.find("nowhere"), std::string::npos) << error;
    EXPECT_EQ(zveSyntaxFromSQL(transaction, "SELECT 1", {}, "style(type=odd)", error), "");
    EXPECT_NE(error.find("odd"), std::string::npos) << error;
}

// ---- The way from a person's choice to an object ----

class NewObjectFlow : public NewObject {
  protected:
    NewObjectFlow() { opened.app.transaction = &transaction; }

    std::string style(int code) {
        std::string text;
        EXPECT_TRUE(pzvPreviewStyle(&opened.app, code, text, opened.window));
        return text;
    }
    PZV_QUICKTABLE table(const std::string& name) {
        return {{name, {}},
                kxvmDbColumnList(transaction, {name, {}}),
                kxvmDbPrimaryKeys(transaction, {name, {}})};
    }
    // The first column of the result's first row; "-" without a row.
    std::string firstValue(const std::string& sql) {
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction))
            << sql << transaction.errorText;
        if (!kxvmDbFetch(transaction, row)) return "-";
        const auto* text = std::get_if<std::string>(&row[0]);
        return text ? *text : std::to_string(std::get<std::int64_t>(row[0]));
    }
};

TEST_F(NewObjectFlow, StyleTextsSayWhatPreferencesSay) {
    const auto set = [](const char* key, const char* value) {
        kxvmProfileSetString("zevo form", key, value);
    };
    set("new_grid_text_border", "3d raised");
    set("new_form_wrap_height", "1000");
    EXPECT_NE(style(11).find("style(type=tabular)"), std::string::npos);
    EXPECT_NE(style(-11).find("style(type=tabular report=yes)"), std::string::npos);
    EXPECT_NE(style(5).find("background.mode=0 background.color=67108864 border=6"), std::string::npos);
    EXPECT_NE(style(-3).find(pzvIsImperial() ? "vertical_size=400" : "vertical_size=1000"),
              std::string::npos);
    EXPECT_NE(style(6).find("print.preview.buttons=yes"), std::string::npos);
    for (const char* key : {"new_grid_text_border", "new_form_wrap_height"}) set(key, "");
    EXPECT_EQ(style(3).find("vertical_size"), std::string::npos);
}

TEST_F(NewObjectFlow, ShowsAnUnsavedObject) {
    ASSERT_TRUE(pzvCreateNewObjectFromSQL(*opened.painter, "SELECT * FROM product", PZV_NEWSTYLE::GRID));
    EXPECT_TRUE(opened.painter->isNew);
    EXPECT_TRUE(pzvHasChanges(*opened.painter));
    ASSERT_TRUE(pzvCreateNewObjectFromSQL(*opened.painter, "SELECT * FROM product", PZV_NEWSTYLE::GRAPH));
    EXPECT_EQ(opened.painter->current, opened.painter->object->graphOnly);
    EXPECT_EQ(pzvControlOf(*opened.painter, opened.painter->current)->value("category"), "category");
}

TEST_F(NewObjectFlow, AGraphIsCalledAfterItsData) {
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvCreateNewObjectFromSQL(painter, "SELECT * FROM product", PZV_NEWSTYLE::GRAPH));
    const auto showBy = [&](const char* category) {
        During([&] { pzvAskNewGraphData(painter, painter.object->graphOnly); },
               [&](HWND dialog) {
                   SetDlgItemText(dialog, graph_data::kCategory, category);
                   Press(dialog, IDOK);
               });
        return std::string(pzvControlOf(painter, painter.object->graphOnly)->value("title"));
    };
    EXPECT_EQ(showBy("category"), "Unit price by Category");
    EXPECT_EQ(showBy("product_name"), "Unit price by Name");
    EXPECT_EQ(pzvControlOf(painter, painter.object->graphOnly)->value("category.label"), "Name");
    EXPECT_EQ(showBy("left(category, 1)"), "Unit price by Category");
    EXPECT_EQ(showBy("category + product_name"), "Unit price by category + product_name");
    EXPECT_EQ(showBy("product_name"), "Unit price by Name");
    PZV_CONTROL* graph = pzvControlOf(painter, painter.object->graphOnly);
    pzvEditControls(painter, PZVSTEP_CHANGE, {graph},
                    [](PZV_SAVEDCONTROL& control) { control.set("title", "Prices"); });
    EXPECT_EQ(showBy("category"), "Prices");
}

TEST_F(NewObjectFlow, AGraphShowsWhatItsSelectHasCounted) {
    const std::pair<const char*, const char*> cases[] = {
        {"SELECT country, count(*) AS customers FROM customer GROUP BY country", "sum(customers for graph)"},
        {"SELECT country, (SELECT count(*) FROM sales_order o WHERE o.customer_id = c.customer_id) AS orders"
         " FROM customer c",
         "sum(orders for graph)"},
        {"SELECT country, n FROM (SELECT country, count(*) AS n FROM customer GROUP BY country)",
         "sum(n for graph)"},
        {"SELECT CAST(strftime('%Y', order_date) AS INTEGER) AS year, count(*) AS orders FROM sales_order"
         " GROUP BY 1",
         "sum(orders for graph)"},
        {"SELECT unit_price, count(*) AS products FROM product GROUP BY 1", "sum(products for graph)"},
        {"SELECT emp_name, CAST(strftime('%Y', hire_date) AS INTEGER) AS year FROM employee",
         "count(1 for graph)"},
        {"SELECT country FROM customer", "count(1 for graph)"},
    };
    for (const auto& [select, values] : cases) {
        ASSERT_TRUE(pzvCreateNewObjectFromSQL(*opened.painter, select, PZV_NEWSTYLE::GRAPH)) << select;
        EXPECT_EQ(pzvControlOf(*opened.painter, opened.painter->current)->value("values"), values);
    }
}

TEST_F(NewObjectFlow, AGraphSaysWhatItHas) {
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvCreateNewObjectFromSQL(painter, "SELECT * FROM product", PZV_NEWSTYLE::GRAPH));
    const auto graph = [&]() -> PZV_CONTROL& { return *pzvControlOf(painter, painter.object->graphOnly); };
    const auto says = [&](zve::PropertyId property) { return graph().source->has(property); };
    EXPECT_FALSE(says("pie.dispattr.font.height"));
    pzvEditControls(painter, PZVSTEP_CHANGE, {&graph()}, [](PZV_SAVEDCONTROL& control) {
        control.set("legend.dispattr.font.height", "-11");
        control.set("graphtype", "17");
    });
    EXPECT_EQ(graph().value("pie.dispattr.font.height"), "-11");

    EXPECT_FALSE(says("category.maximumvalue"));
    PZV_WIZARDREQUEST request;
    request.graphCategory = "unit_price";
    pzvApplyGraphData(painter, painter.object->graphOnly, request);
    EXPECT_TRUE(says("category.maximumvalue"));
    EXPECT_TRUE(says("values.minimumvalue"));
}

TEST_F(NewObjectFlow, GroupsRowsAsThePersonSays) {
    using enum picking::Id;
    const auto create = [&](const std::function<void(HWND)>& act) {
        return During(
            [&] {
                return pzvCreateNewObjectFromSQL(*opened.painter, "SELECT * FROM product",
                                                 PZV_NEWSTYLE::GROUP);
            },
            act);
    };
    const MessageBoxAnswers answers;
    const auto define = [](HWND sheet) {
        const HWND page = Holder(sheet, kAdd);
        zveSendMessage(GetDlgItem(page, kSource), ZVEM_GO_TO_ROW, 0, 3);
        Press(page, kAdd);
        Press(page, kNewPage);
        Picture(sheet, "group_report");
    };
    EXPECT_FALSE(create([&](HWND sheet) {
        PressSheet(sheet, PSBTN_OK);
        EXPECT_EQ(answers.shown().size(), 1u) << "a group is needed";
    }));
    ASSERT_TRUE(create([&](HWND sheet) {
        define(sheet);
        PressSheet(sheet, PSBTN_OK);
    }));
    EXPECT_EQ(opened.control("title_t")->value("text"), "Product Report") << "nobody said otherwise";
    ASSERT_TRUE(create([&](HWND sheet) {
        define(sheet);
        SendMessage(sheet, PSM_SETCURSEL, 1, 0);
        const HWND page = GetParent(GetFocus());
        EXPECT_EQ(GetDlgItemText(page, group_report::kTitle), "Product Report");
        SetDlgItemText(page, group_report::kTitle, "The \"new\"\r\nproducts");
        Picture(sheet, "group_report_title");
        PressSheet(sheet, PSBTN_OK);
    }));
    const std::vector<PZV_GROUP>& groups = opened.painter->object->groups;
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(groups[0].by, std::vector{opened.painter->object->table.columns[2].name});
    EXPECT_TRUE(groups[0].newPage);
    EXPECT_EQ(opened.control("title_t")->value("text"), "The \"new\"\nproducts");
    expectWholeTexts(Written(*opened.painter));
}

TEST_F(NewObject, SavesNothingIntoTheRowThatIsAnothers) {
    std::string error;
    const std::string source = zveSyntaxFromSQL(
        transaction,
        "SELECT e.emp_id, (SELECT b.hire_date FROM employee b WHERE b.emp_id = e.dept_id) AS "
        "other FROM employee e",
        {}, "style(type=tabular)", error);
    EXPECT_NE(source.find("updatewhereclause=no name=other"), std::string::npos) << source;
}

// Prices of one piece say nothing together; what all pieces cost does.
TEST_F(NewObject, TotalsAmountsOnly) {
    std::string error;
    const std::string source = zveSyntaxFromSQL(
        transaction,
        "SELECT i.order_id, i.unit_price, i.quantity * i.unit_price AS price, i.quantity * i.unit_price "
        "FROM sales_order_item i",
        "", "style(type=group report=yes) group( 1)", error);
    for (const char* total : {"sum(price for group 1)", "sum(compute for all)"})
        EXPECT_NE(source.find(total), std::string::npos) << error << source;
    EXPECT_EQ(source.find("sum(unit_price"), std::string::npos);
}

TEST_F(NewObject, ShowsLongNamesOfGroupsWhole) {
    std::string error;
    const PZV_COMPILED made(
        zveCompile(zveSyntaxFromSQL(transaction,
                                    "SELECT d.dept_name, e.emp_id, e.hire_date FROM department d, employee e "
                                    "WHERE e.dept_id = d.dept_id",
                                    "", "style(type=group report=yes) group( 1)", error)));
    ASSERT_TRUE(made) << error;
    const auto width = [&](const char* name) { return made->object.control(name)->number("width"); };
    EXPECT_GT(width("dept_name"), 3 * width("hire_date")) << "there is room on the page";
}

TEST_F(NewObject, GoesOnBelowWhereAGroupIsWiderThanItsSheet) {
    const struct {
        const char* groups;
        std::vector<std::string> below;  // the first of each further row
    } cases[] = {{"group( 1 2 3 4 5 6)", {"street"}}, {"group( 1 2) group( 3 5 4 6)", {}}};
    std::vector<ZVE_NEWCOLUMN> columns;
    for (const auto& [name, length] : {std::pair("order_no", 8),
                                       {"company", 60},
                                       {"street", 50},
                                       {"city", 30},
                                       {"state", 2},
                                       {"zip", 5},
                                       {"plant", 60}})
        columns.push_back({.name = name, .type = int(zve::Type::String), .length = std::uint32_t(length)});
    columns.push_back({.name = "quantity", .type = int(zve::Type::Long)});
    for (const auto& [groups, below] : cases) {
        std::string error;
        const PZV_COMPILED made(zveCompile(zveSyntaxFromDescription(
            columns, {}, {}, std::string("zevoform(units=1) style(type=group report=yes) ") + groups,
            error)));
        ASSERT_TRUE(made) << error;
        std::vector<std::string> found;
        std::string band;
        double top = 0, bottom = 0;
        for (const ZVE_CONTROL& field : made->object.elements) {
            if (field.section != zve::Section::COLUMN || !field.value("band").starts_with("header."))
                continue;
            const std::string name(field.value("name"));
            const bool isBelow = field.value("band") == band && field.number("y") >= bottom;
            if (isBelow) found.push_back(name);
            if (field.value("band") != band || isBelow) top = field.number("y");
            band = field.value("band");
            bottom = top + field.number("height");
            EXPECT_EQ(field.number("y"), top) << name;
            EXPECT_EQ(made->object.control(name + "_t")->number("y"), top) << name;
            EXPECT_LE(field.number("x") + field.number("width"), 698) << name;
            EXPECT_EQ(field.has("slideup"), !found.empty()) << name << " makes room for long texts above";
        }
        const zve::Element& group = *made->object.first(zve::Section::GROUP);
        EXPECT_GE(group.number("header.height"), below.empty() ? 0 : bottom) << groups;
        EXPECT_EQ(found, below) << groups;
    }
}

TEST_F(NewObject, ShowsMeasuredValuesWhole) {
    const ZVE_NEWCOLUMN measured{.name = "value", .type = int(zve::Type::Number)};
    for (const char* style : {"tabular", "grid", "form"}) {
        std::string error;
        const PZV_COMPILED made(zveCompile(zveSyntaxFromDescription(
            {&measured, 1}, {}, {}, "style(type=" + std::string(style) + ')', error)));
        ASSERT_TRUE(made) << error;
        pzvOpenCompiled(*opened.painter, made.get(), PZV_ORIGIN::CREATED);
        const PZV_CONTROL& value = *opened.control("value");
        const PZV_CONTROL& label = *opened.control("value_t");  // whose digits are as wide
        int height = 0, width = 0;
        ASSERT_TRUE(kxDrawTextSize(opened.painter->surface, "-9.85536563672972e-09",
                                   kxDrawGetTextFont(opened.painter->surface, label.gob), &height, &width));
        EXPECT_LE(width, value.number("width")) << style;
    }
}

TEST_F(NewObject, KeepsAmountsOnOneSheet) {
    for (const auto& [style, count, page] : {std::tuple("tabular", 6, 960), {"grid", 5, 698}}) {
        std::vector<ZVE_NEWCOLUMN> columns;
        for (int i = 1; i <= count; ++i)
            columns.push_back({.name = "v" + std::to_string(i), .type = int(zve::Type::Number)});
        std::string error;
        const PZV_COMPILED made(zveCompile(zveSyntaxFromDescription(
            columns, {}, {}, "zevoform(units=1) style(type=" + std::string(style) + ')', error)));
        ASSERT_TRUE(made) << error;
        pzvOpenCompiled(*opened.painter, made.get(), PZV_ORIGIN::CREATED);
        const PZV_CONTROL& last = *opened.control(columns.back().name);
        EXPECT_LE(last.number("x") + last.number("width"), page) << style;
    }
}

TEST_F(NewObject, ShowsNumbersOfThousandsOfPagesWhole) {
    std::string error;
    const PZV_COMPILED made(
        zveCompile(zveSyntaxFromSQL(transaction, "SELECT dept_id, salary FROM employee", "",
                                    "style(type=group report=yes) group( 1)", error)));
    ASSERT_TRUE(made) << error;
    pzvOpenCompiled(*opened.painter, made.get(), PZV_ORIGIN::CREATED);
    const PZV_CONTROL& page = *opened.control("page_no");
    int height = 0, width = 0;
    ASSERT_TRUE(kxDrawTextSize(opened.painter->surface, "Page 1576 of 1577",
                               kxDrawGetTextFont(opened.painter->surface, page.gob), &height, &width));
    EXPECT_LE(width * 21 / 20, page.number("width")) << "screens draw letters wider than paper does";
}

TEST_F(NewObject, ShowsAllColumnsOnALabelAndClosesItsGaps) {
    std::vector<ZVE_NEWCOLUMN> columns;
    for (const auto& [name, length] :
         {std::pair("company", 60), {"contact", 40}, {"street", 50}, {"city", 30}, {"state", 2}, {"zip", 5}})
        columns.push_back({.name = name, .type = int(zve::Type::String), .length = std::uint32_t(length)});
    const struct {
        const char* label;
        std::vector<int> lines;  // of each column
    } cases[] = {{"label.width=3000 label.height=1500", {0, 1, 2, 3, 4, 5}},
                 {"label.width=2625 label.height=1000", {0, 1, 2, 3, 3, 3}},
                 {"label.width=4000 label.height=1000", {0, 1, 2, 3, 3, 3}},
                 {"label.width=1750 label.height=200", {0, 0, 0, 0, 0, 0}}};
    for (const auto& [label, lines] : cases) {
        std::string error;
        const PZV_COMPILED made(zveCompile(zveSyntaxFromDescription(
            columns, {}, {}, "style(type=label) zevoform(units=2 " + std::string(label) + ")", error)));
        ASSERT_TRUE(made) << error;
        std::vector<int> found;
        double top = -1, right = 0;
        for (const ZVE_NEWCOLUMN& column : columns) {
            const ZVE_CONTROL* const field = made->object.control(column.name);
            ASSERT_TRUE(field) << label << column.name;
            const bool isNewLine = field->number("y") > top;
            found.push_back(found.empty() ? 0 : found.back() + isNewLine);
            EXPECT_TRUE(isNewLine || field->number("x") > right) << label << column.name;
            EXPECT_TRUE(field->flag("height.autosize")) << label << column.name;
            EXPECT_EQ(field->has("slideup"), found.back() > 0) << label << column.name;
            top = field->number("y");
            right = field->number("x") + field->number("width");
        }
        EXPECT_EQ(found, lines) << label;
    }
}

TEST_F(NewObject, LeavesRoomOnALabelForAnAddressOfSeveralLines) {
    const auto topWith = [&](std::uint32_t length) {
        const ZVE_NEWCOLUMN columns[] = {
            {.name = "name", .type = int(zve::Type::String), .length = 60},
            {.name = "address", .type = int(zve::Type::String), .length = length}};
        std::string error;
        const PZV_COMPILED made(zveCompile(zveSyntaxFromDescription(
            columns, {}, {}, "style(type=label) zevoform(units=2 label.width=2500 label.height=1500)",
            error)));
        return made->object.control("name")->number("y");
    };
    constexpr double kQuarter = 375;
    EXPECT_GT(topWith(60), kQuarter);
    EXPECT_LT(topWith(200), kQuarter);
}

TEST_F(NewObject, ClosesNoGapOnALabelByANumberThatSeemsToBeTheMissingOne) {
    std::vector<ZVE_NEWCOLUMN> columns;
    for (const auto& [name, type] : {std::pair("name", zve::Type::String),
                                     {"house", zve::Type::Long},
                                     {"postcode", zve::Type::Long},
                                     {"city", zve::Type::String},
                                     {"since", zve::Type::Date},
                                     {"until", zve::Type::Date}})
        columns.push_back({.name = name, .type = std::uint8_t(type), .length = 30});
    std::string error;
    const PZV_COMPILED made(zveCompile(zveSyntaxFromDescription(
        columns, {}, {}, "style(type=label) zevoform(units=2 label.width=8000 label.height=200)", error)));
    ASSERT_TRUE(made) << error;
    std::string sliding;
    for (const ZVE_NEWCOLUMN& column : columns)
        if (made->object.control(column.name)->flag("slideleft")) sliding += column.name + ' ';
    EXPECT_EQ(sliding, "house city since ");
}

TEST_F(NewObjectFlow, CrossesWhatIsChosenByKeys) {
    using enum control::crosstab_dialog::Id;
    ASSERT_TRUE(During(
        [&] {
            return pzvCreateNewObjectFromSQL(*opened.painter, "SELECT dept_id, sex, salary FROM employee",
                                             PZV_NEWSTYLE::CROSSTAB);
        },
        [](HWND dialog) {
            for (const int to : {kToRows, kToColumns, kToValues}) {
                Press(dialog, to);
                SetFocus(GetDlgItem(dialog, kSource));
                KeyPress(VK_DOWN);
            }
            Press(dialog, kToValues);
            SetFocus(GetDlgItem(dialog, kValues));
            KeyPress(VK_UP);
            Press(dialog, kRemove);
            Press(dialog, kToValues);
            During([&] { Press(dialog, kEdit); },
                   [](HWND expression) {
                       SetDlgItemText(expression, expression::kText, "avg(salary for crosstab)");
                       Press(expression, IDOK);
                   });
            Press(dialog, IDOK);
        }));
    const zve::Element* crosstab = opened.painter->object->source->object.first(zve::Section::CROSSTAB);
    ASSERT_TRUE(crosstab);
    EXPECT_EQ(crosstab->value("rows"), "dept_id");
    EXPECT_EQ(crosstab->value("columns"), "sex");
    EXPECT_EQ(crosstab->value("values"), "sum(salary for crosstab), avg(salary for crosstab)");
}

TEST_F(NewObjectFlow, CrossesWhatThePersonDrags) {
    using enum control::crosstab_dialog::Id;
    const auto create = [&](const std::function<void(HWND)>& act) {
        return During(
            [&] {
                return pzvCreateNewObjectFromSQL(*opened.painter, "SELECT dept_id, sex, salary FROM employee",
                                                 PZV_NEWSTYLE::CROSSTAB);
            },
            act);
    };
    EXPECT_FALSE(create([](HWND dialog) { Press(dialog, IDCANCEL); }));
    ASSERT_TRUE(create([](HWND dialog) {
        DragRow(dialog, kSource, 1, kRows);
        DragRow(dialog, kSource, 2, kColumns);
        DragRow(dialog, kSource, 3, kValues);
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(opened.painter->style(), PZV_STYLE::CROSSTAB);
    const zve::Element* crosstab = opened.painter->object->source->object.first(zve::Section::CROSSTAB);
    ASSERT_TRUE(crosstab);
    EXPECT_EQ(crosstab->value("rows"), "dept_id");
    EXPECT_EQ(crosstab->value("columns"), "sex");
    EXPECT_EQ(crosstab->value("values"), "sum(salary for crosstab)");
    expectWholeTexts(Written(*opened.painter));
}

// What a person types never becomes part of the statement itself.
TEST_F(NewObjectFlow, QuickSelectsAreSafeAndJoined) {
    std::string reason;
    PZV_QUICKSELECT select;
    EXPECT_EQ(pzvQuickSelectSql(transaction, select, reason), "");
    EXPECT_NE(reason, "");

    select.tables = {table("department"), table("employee")};
    const int name = static_cast<int>(select.tables[0].columns.size()) + 1;
    select.columns = {name};
    select.order = name;
    select.criteria[0] = {1, "=", "Research"};
    EXPECT_EQ(firstValue(pzvQuickSelectSql(transaction, select, reason)), "Adrian Lindqvist") << reason;
    select.criteria[0].value = "x' OR '1' = '1";
    EXPECT_EQ(firstValue(pzvQuickSelectSql(transaction, select, reason)), "-") << reason;
    select.criteria[0] = {0, "=", "1 OR 1 = 1"};
    EXPECT_EQ(pzvQuickSelectSql(transaction, select, reason), "");
    EXPECT_NE(reason.find("1 OR 1 = 1"), std::string::npos);
    const auto& columns = select.tables[1].columns;
    const auto hired = std::ranges::find(columns, "hire_date", &KX_DBCOLUMN::name) - columns.begin();
    select.criteria[0] = {name - 1 + static_cast<int>(hired), "<", "31.12.2010"};
    EXPECT_NE(pzvQuickSelectSql(transaction, select, reason).find("< '2010-12-31'"), std::string::npos);
    // A moment of the last day is still within it.
    select.tables[1].columns[static_cast<std::size_t>(hired)].type = KXDB_DATETIME;
    select.criteria[0].comparison = "<=";
    EXPECT_NE(pzvQuickSelectSql(transaction, select, reason).find("< '2011-01-01'"), std::string::npos);

    select = {};
    select.tables = {table("department"), table("product")};
    select.columns = {0};
    EXPECT_EQ(pzvQuickSelectSql(transaction, select, reason), "");
    EXPECT_NE(reason.find("product"), std::string::npos);
}

// Who isn't allowed to ask this can ask something else.
TEST_F(NewObjectFlow, ARefusedQuickSelectStays) {
    using quick_select::kTables;
    int asked = 0;
    const auto mayAsk = [&](HWND, const std::string&) { return ++asked > 1; };
    EXPECT_TRUE(During([&] { return pzvQuickSelectDialog(nullptr, transaction, mayAsk); },
                       [](HWND dialog) {
                           SetFocus(GetDlgItem(dialog, kTables));
                           KeyPress(VK_RETURN);
                           KeyPress(VK_RETURN);
                           EXPECT_TRUE(IsWindowVisible(dialog));
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(asked, 2);
}

TEST_F(NewObjectFlow, QuickSelectsAreMadeByKeys) {
    using quick_select::kTables;
    const MessageBoxAnswers answers;
    const auto select = During([&] { return pzvQuickSelectDialog(nullptr, transaction); },
                               [](HWND dialog) {
                                   SetFocus(GetDlgItem(dialog, kTables));
                                   KeyPress(VK_DOWN);
                                   KeyPress(VK_RETURN);
                                   EXPECT_TRUE(IsWindowVisible(dialog))
                                       << "the columns want to be seen first";
                                   KeyPress(VK_RETURN);
                               });
    EXPECT_TRUE(answers.shown().empty());
    EXPECT_TRUE(select && select->find("FROM " + kxvmDbTableList(transaction)[1].name) != std::string::npos);
}

TEST_F(NewObjectFlow, QuickSelectsShowTheColumnsThatWereClicked) {
    using quick_select::kTables, quick_select::kColumns;
    const auto select = During([&] { return pzvQuickSelectDialog(nullptr, transaction); },
                               [](HWND dialog) {
                                   SetFocus(GetDlgItem(dialog, kTables));
                                   KeyPress(VK_RETURN);
                                   SetFocus(GetDlgItem(dialog, kColumns));
                                   KeyPress(VK_DOWN);
                                   KeyPress(VK_SPACE);
                                   Press(dialog, IDOK);
                               });
    const PZV_QUICKTABLE table = pzvReadTable(transaction, kxvmDbTableList(transaction)[0]);
    EXPECT_EQ(select,
              "SELECT " + table.table.name + '.' + table.columns[1].name + "\nFROM " + table.table.name);
}

TEST_F(NewObjectFlow, QuickSelectsGoOnWhereThePersonLeftOff) {
    using enum quick_select::Id;
    constexpr int kValue = kCriteria + 2;
    const MessageBoxAnswers answers;
    PZV_QUICKSELECT begun;
    const auto select = [&](const std::function<void(HWND)>& act) {
        return During([&] { return pzvQuickSelectDialog(nullptr, transaction, {}, &begun); }, act);
    };
    const auto first = select([](HWND dialog) {
        SetFocus(GetDlgItem(dialog, kTables));
        KeyPress(VK_RETURN);
        SetFocus(GetDlgItem(dialog, kColumns));
        KeyPress(VK_DOWN);
        KeyPress(VK_SPACE);
        SetFocus(GetDlgItem(dialog, kCriteria));
        KeyPress(VK_DOWN);
        SetDlgItemText(dialog, kValue, "three");
        Press(dialog, IDOK);
        EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kValue)) << "what is wrong is typed anew";
        SetDlgItemText(dialog, kValue, "3");
        Press(dialog, IDOK);
    });
    ASSERT_TRUE(first && first->find("= 3") != std::string::npos) << first.value_or("");
    EXPECT_EQ(select([](HWND dialog) { Press(dialog, IDOK); }), first);
}

TEST_F(NewObjectFlow, KeysLeadIntoTheTitleOfAGroupReport) {
    using picking::kAdd;
    std::string style;
    During([&] { return pzvGroupSheet(nullptr, {"dept_id"}, "Staff", style); },
           [](HWND sheet) {
               const HWND columns = Holder(sheet, kAdd);
               SetFocus(GetDlgItem(columns, kAdd));
               KeyPress(VK_SPACE);
               KeyPress(VK_TAB, MK_CONTROL);
               TypeText("Departments");
               PressSheet(sheet, PSBTN_OK);
           });
    EXPECT_NE(style.find("Departments"), std::string::npos) << style;
}

TEST_F(NewObjectFlow, ASelectFollowsTheNamesThatItsArgumentsGet) {
    using arguments::kRows;
    std::string sql = "SELECT emp_id FROM employee WHERE emp_name > :first AND salary > :least";
    PZV_ARGLIST arguments;
    EXPECT_TRUE(During([&] { return pzvAskArguments(nullptr, transaction, sql, arguments); },
                       [](HWND dialog) {
                           SetFocus(GetDlgItem(dialog, kRows));
                           TypeText("from");
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(sql, "SELECT emp_id FROM employee WHERE emp_name > :from AND salary > :least");
    ASSERT_EQ(arguments.entries.size(), 2u);
    EXPECT_EQ(arguments.entries[0].name, "from");
    EXPECT_EQ(arguments.entries[1].name, "least");
}

}  // namespace
