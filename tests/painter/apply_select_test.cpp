// The layout of the samples is fitted to other SELECTs of their database.
#include "painter/editing/apply_select.h"

#include <algorithm>
#include <map>

#include "control/paper.h"
#include "database/database.h"
#include "database/select.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/lists.h"
#include "engine/source/saved_rows_refit.h"
#include "generate/data_source.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/rich_text_fields.h"
#include "painter/editing/table_columns.h"

#include "tests/objects.h"
#include "tests/painter/opened_object.h"
#include "tests/samples.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

class ApplySelect : public testing::Test {
  protected:
    ApplySelect() {
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
        opened.app.transaction = &transaction;
    }
    bool apply(const std::string& select, const std::string& arguments = {}) {
        return pzvApplySelect(*opened.painter, opened.window, select, arguments);
    }
    const zve::Element& table() const {
        return *opened.painter->object->source->object.first(zve::Section::TABLE);
    }
    std::string columns() const {
        std::string names;
        for (const zve::Element& column : table().children)
            names += std::string(column.value("name")) + (column.flag("key") ? "* " : " ");
        return names;
    }

    KX_TRANSACTION transaction;
    OpenedObject opened;
    MessageBoxAnswers boxes;
};

struct Case {
    const char* sample;
    const char* select;
    const char* columns;  // keys with an asterisk
    const char* updated;
    std::size_t messages;
};
const Case kCases[] = {
    // In another order, one less and two more.
    {"employee_list",
     "SELECT employee.salary, employee.emp_name, employee.emp_id, employee.sex, employee.photo_file, "
     "employee.status, employee.hire_date FROM employee",
     "salary emp_name emp_id* sex photo_file status hire_date ", "employee", 0},
    // Under other names.
    {"employee_list",
     "SELECT emp_name AS who, emp_id AS no, status, dept_id, hire_date, salary pay FROM employee",
     "emp_name emp_id* status dept_id hire_date salary ", "employee", 0},
    // Whose rows would be changed is no longer plain.
    {"employee_list",
     "SELECT emp_id, emp_name, dept_name, status, employee.dept_id, hire_date, salary FROM employee, "
     "department",
     "emp_id emp_name dept_name status dept_id hire_date salary ", "", 1},
    // Nor is it where several rows can be one.
    {"employee_list",
     "SELECT DISTINCT employee.emp_id, employee.emp_name, employee.status, employee.dept_id, "
     "employee.hire_date, employee.salary FROM employee",
     "emp_id emp_name status dept_id hire_date salary ", "", 1},
    // They aren't without their key, which a computed field counts.
    {"employee_list", "SELECT emp_name, status, dept_id, hire_date, salary FROM employee",
     "emp_name status dept_id hire_date salary ", "", 2},
    {"department_grid",
     "SELECT department.dept_id, count(*) AS staff, department.dept_name, department.location FROM "
     "department",
     "dept_id* staff dept_name location ", "department", 0},
    // The column of a large object isn't read with the rows.
    {"order_entry", "SELECT status, order_id, customer_id, order_date, emp_id FROM sales_order",
     "status order_id* customer_id order_date emp_id delivery_note ", "sales_order", 0},
};

TEST_F(ApplySelect, FitsLayoutsAndIsOneStep) {
    for (const Case& each : kCases) {
        SCOPED_TRACE(each.select);
        ASSERT_TRUE(pzvOpenFile(*opened.painter, std::string("samples/") + each.sample + ".srz"));
        const std::string before = Written(*opened.painter);
        const std::size_t told = boxes.shown().size();
        ASSERT_TRUE(apply(each.select));
        EXPECT_EQ(columns(), each.columns);
        EXPECT_EQ(table().value("update"), each.updated);
        EXPECT_EQ(boxes.shown().size() - told, each.messages) << boxes.shown().back().text;
        for (const auto& [id, control] : opened.painter->controls)
            if (control->kind == PZV_KIND::COLUMN) {
                const int number = control->number("id");
                EXPECT_EQ(control->name,
                          table().children.at(static_cast<std::size_t>(number - 1)).value("name"));
            }
        opened.painter->undoStack->Undo();
        EXPECT_FALSE(opened.painter->undoStack->CanUndo());
        EXPECT_EQ(Written(*opened.painter), before);
    }
}

// What would be saved where: "employee: emp_id*+ emp_name+ dept_name", keys with an asterisk.
std::string Saved(const zve::Element& table) {
    std::string text = std::string(table.value("update")) + ':';
    for (const zve::Element& column : table.children)
        text += ' ' + std::string(column.value("name")) + (column.flag("key") ? "*" : "") +
                (column.flag("identity") ? "=" : "") + (column.flag("update") ? "+" : "");
    return text;
}

// As a new object would be, with what the person chose for columns that are still the same ones.
TEST_F(ApplySelect, SavesOnlyWhatWasReadFromTheTable) {
    struct UpdateCase {
        const char* before;
        const char* chosen;  // property=value of the last column, or nothing
        const char* after;
        const char* saved;
        std::size_t told;
    };
    const UpdateCase cases[] = {
        {"emp_id, salary FROM employee", "", "emp_id, salary * 12 AS salary FROM employee",
         "employee: emp_id*+ salary", 1},
        {"emp_id, emp_name FROM employee", "", "emp_id, upper(emp_name) AS emp_name FROM employee",
         "employee: emp_id*+ emp_name", 1},
        {"emp_id, salary FROM employee", "", "emp_id, max(salary) AS salary FROM employee GROUP BY emp_id",
         ": emp_id salary", 1},
        {"emp_id, emp_name FROM employee", "", "e.emp_id, e.emp_name FROM employee e, employee m",
         ": emp_id emp_name", 1},
        {"emp_id, emp_name FROM employee", "",
         "emp_id, emp_name FROM employee UNION SELECT emp_id, emp_name FROM employee", ": emp_id emp_name",
         1},
        // The person's own.
        {"emp_id, emp_name FROM employee", "update=no", "emp_name, sex, emp_id FROM employee",
         "employee: emp_name sex+ emp_id*+", 0},
        {"emp_name, emp_id AS id FROM employee", "identity=yes", "dept_id AS id, dept_name FROM department",
         "department: id*+ dept_name+", 1},
        {"emp_name, emp_id AS id FROM employee", "identity=yes", "emp_id AS id, sex FROM employee",
         "employee: id*=+ sex+", 0},
    };
    for (const UpdateCase& each : cases) {
        SCOPED_TRACE(each.after);
        std::string error;
        const std::string source = pzvSyntaxOfSource(transaction, std::string("SELECT ") + each.before, "",
                                                     "style(type=tabular)", error);
        ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
        if (const std::string chosen = each.chosen; !chosen.empty())
            pzvEditDesign(*opened.painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
                const std::size_t equals = chosen.find('=');
                object.need(zve::Section::TABLE)
                    .children.back()
                    .set(zve::findProperty(chosen.substr(0, equals)), chosen.substr(equals + 1));
            });
        const std::size_t told = boxes.shown().size();
        ASSERT_TRUE(apply(std::string("SELECT ") + each.after));
        EXPECT_EQ(Saved(table()), each.saved);
        EXPECT_EQ(boxes.shown().size() - told, each.told);
    }
}

TEST_F(ApplySelect, OfAReportSavesNothing) {
    opened.painter->companionMode = true;
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    ASSERT_TRUE(apply(std::string(table().value("retrieve")) + " WHERE 1 < 2"));
    EXPECT_EQ(Saved(table()), ": emp_id emp_name status dept_id hire_date salary");
    EXPECT_TRUE(boxes.shown().empty());
}

TEST_F(ApplySelect, KeepsHowRowsAreFoundAgainForWhenUpdatesAreAllowedAgain) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    pzvEditDesign(*opened.painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::TABLE).set("updatewhere", "2"); });
    ASSERT_TRUE(apply("SELECT emp_name, salary FROM employee"));
    EXPECT_EQ(table().value("update"), "");
    ASSERT_TRUE(apply("SELECT emp_id, emp_name, salary FROM employee"));
    EXPECT_EQ(table().value("update"), "employee");
    EXPECT_EQ(table().value("updatewhere"), "2");
}

// What was typed there would be gone after the next save, without a word.
TEST_F(ApplySelect, LetsNobodyTypeIntoWhatIsComputedNow) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    const std::string select(table().value("retrieve"));
    const int place = opened.control("salary")->number("tabsequence");
    ASSERT_GT(place, 0);
    std::string yearly = select;
    yearly.replace(yearly.find("employee.salary"), 15, "employee.salary * 12 AS salary");
    ASSERT_TRUE(apply(yearly));
    EXPECT_EQ(opened.control("salary")->number("tabsequence"), 0);
    ASSERT_TRUE(apply(select));
    EXPECT_GE(opened.control("salary")->number("tabsequence"), place);
}

TEST_F(ApplySelect, LeavesFieldsToReadAsTheyAreWhileNothingCanBeSaved) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    const std::string select(table().value("retrieve"));
    ASSERT_TRUE(apply(select + " UNION ALL " + select));
    ASSERT_TRUE(apply(select));
    EXPECT_TRUE(opened.control("emp_id")->flag("edit.displayonly"));
    EXPECT_EQ(opened.control("emp_id")->number("tabsequence"), 0);
}

// Also where the columns stay as they are.
TEST_F(ApplySelect, TellsWhatAMissingArgumentLeavesInvalid) {
    ASSERT_TRUE(
        pzvOpenSource(*opened.painter,
                      "release 9;zevoform(units=1 )detail(height=20 )table(column=(type=long name=emp_id "
                      "dbname=\"employee.emp_id\" )retrieve=\"SELECT emp_id FROM employee WHERE emp_id > "
                      ":least\" arguments=((\"least\", number)) language=\"Who?\" )compute(band=detail "
                      "name=c expression=\"emp_id - least\" x=\"2\" y=\"0\" width=\"40\" height=\"15\" )"));
    ASSERT_TRUE(apply("SELECT emp_id FROM employee WHERE emp_id > 3"));
    EXPECT_EQ(opened.control("c")->value("expression"), "/* emp_id - least */");
    ASSERT_EQ(boxes.shown().size(), 1u);
    ASSERT_TRUE(apply("SELECT emp_id FROM employee", "((\"least\", number))"));
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_EQ(boxes.shown()[1].text, "Warning: argument 'least' not referenced in SELECT.");
}

TEST_F(ApplySelect, GivesNewColumnsWhatTheDatabasesUsersAgreedOn) {
    KX_TRANSACTION own;
    const TemporaryFolder folder;
    ASSERT_TRUE(kxvmDbConnect(own, {.database = (folder / "a.db").string(), .create = true}));
    const auto run = [&](std::initializer_list<const char*> statements) {
        for (const char* sql : statements)
            ASSERT_TRUE(kxvmDbPrepare(own, sql) && kxvmDbExecute(own)) << own.errorText;
    };
    run({"CREATE TABLE t (a INTEGER, b INTEGER, c VARCHAR(9))",
         "CREATE TABLE kxcat_rules (name, expression, message)",
         "CREATE TABLE kxcat_columns (table_name, column_name, format, edit_style, rule_name, initial)",
         "INSERT INTO kxcat_rules VALUES ('positive', '@col > 0 or \"@b\" = \"\"', '''Not '' + @col')",
         "INSERT INTO kxcat_columns VALUES ('T', 'b', '#,##0', NULL, 'positive', '5')"});
    opened.app.transaction = &own;
    ASSERT_TRUE(pzvOpenSource(*opened.painter,
                              "release 9;zevoform(units=1 )detail(height=20 )table(column=(type=long name=a "
                              "dbname=\"t.a\" )retrieve=\"SELECT a FROM t\" )"));
    ASSERT_TRUE(apply("SELECT a, b, c FROM t"));
    const zve::Element& b = table().children.at(1);
    EXPECT_EQ(b.value("validation"), " real(gettext())  > 0 or \"@b\" = \"\"");
    EXPECT_EQ(b.value("validationmsg"), "'Not ' +  gettext() ");
    EXPECT_EQ(b.value("initial"), "5");
    EXPECT_EQ(opened.control("b")->value("format"), "#,##0");
    EXPECT_FALSE(table().children.at(2).has("validation"));
    EXPECT_EQ(pzvNewRichTextField(*opened.painter, "b").value("format"), "#,##0") << "as in a letter";
    // Their tables needn't say sizes.
    ASSERT_TRUE(apply("SELECT a, b FROM t"));
    run({"ALTER TABLE kxcat_columns ADD width", "ALTER TABLE kxcat_columns ADD height",
         "INSERT INTO kxcat_columns (table_name, column_name, width, height) VALUES ('t', 'c', 457, 160)"});
    ASSERT_TRUE(apply("SELECT a, b, c FROM t"));
    const RECT c = kxDrawGetGobPlace(opened.painter->surface, opened.control("c")->gob).rect;
    EXPECT_EQ(c.right - c.left, 100);
    EXPECT_EQ(c.bottom - c.top, 40);
}

// Otherwise people could only type what the tables took before.
TEST_F(ApplySelect, GivesColumnsTheTypesThatTheirTablesHaveNow) {
    const TemporaryFolder folder;
    const auto table = [&](const char* name, const char* columns) {
        KX_TRANSACTION own;
        ASSERT_TRUE(kxvmDbConnect(own, {.database = (folder / name).string(), .create = true}));
        ASSERT_TRUE(kxvmDbPrepare(own, std::string("CREATE TABLE t (id INTEGER PRIMARY KEY, ") + columns) &&
                    kxvmDbExecute(own));
    };
    table("before.db", "street VARCHAR(40), code INTEGER)");
    table("now.db", "street VARCHAR(80), code VARCHAR(9))");
    const std::string select = "SELECT id, street, code FROM t";
    for (const char* change : {"", " WHERE id > 1"}) {
        KX_TRANSACTION before, now;
        ASSERT_TRUE(kxvmDbConnect(before, {.database = (folder / "before.db").string()}));
        ASSERT_TRUE(kxvmDbConnect(now, {.database = (folder / "now.db").string()}));
        std::string error;
        ASSERT_TRUE(
            pzvOpenSource(*opened.painter, pzvSyntaxOfSource(before, select, "", "style(type=form)", error)));
        opened.app.transaction = &now;
        ASSERT_TRUE(apply(select + change));
        EXPECT_EQ(this->table().children.at(1).value("type"), "char(80)");
        EXPECT_EQ(opened.control("street")->number("edit.limit"), 80);
        EXPECT_EQ(this->table().children.at(2).value("type"), "char(9)");
        EXPECT_EQ(opened.control("code")->number("edit.limit"), 9);
        opened.app.transaction = &transaction;
    }
}

// Each field still shows what it showed, however its SELECT is written now.
TEST_F(ApplySelect, KeepsFieldsWithTheirValues) {
    const auto itemsByName = [&] {
        const KX_SELECT select = kxdbReadSelect(table().value("retrieve")).value();
        const std::vector<int> filled = zve::filledColumns(opened.painter->object->source->object);
        std::map<std::string, std::string> items;
        for (std::size_t i = 0; i < select.columns.size(); ++i)
            items.emplace(table().children.at(static_cast<std::size_t>(filled[i] - 1)).value("name"),
                          select.columns[i].expression);
        return items;
    };
    const std::function<void(KX_SELECT&)> changes[] = {
        [](KX_SELECT& select) { std::ranges::reverse(select.columns); },
        [](KX_SELECT& select) { select.columns.erase(select.columns.begin()); },
        [](KX_SELECT& select) { select.columns.insert(select.columns.begin(), {"1 + 1"}); },
        [](KX_SELECT& select) {
            for (std::size_t i = 0; i < select.columns.size(); ++i)
                select.columns[i].alias = "other" + std::to_string(i);
        },
    };
    int count = 0;
    for (const std::string& file : SampleFiles())
        for (const auto& change : changes) {
            SCOPED_TRACE(file + " " + std::to_string(&change - changes));
            ASSERT_TRUE(pzvOpenFile(*opened.painter, file));
            auto select = kxdbReadSelect(table().value("retrieve"));
            if (!select || opened.painter->style() == PZV_STYLE::CROSSTAB || select->columns.size() < 2)
                continue;
            const auto before = itemsByName();
            change(*select);
            ASSERT_TRUE(apply(kxdbWriteSelect(*select), std::string(table().value("arguments"))));
            const auto after = itemsByName();
            for (const auto& [name, item] : before) {
                const bool isShown = std::ranges::any_of(
                    select->columns, [&](const auto& column) { return column.expression == item; });
                EXPECT_EQ(isShown, after.contains(name)) << name;
                if (after.contains(name)) {
                    EXPECT_EQ(after.at(name), item);
                }
            }
            ++count;
        }
    EXPECT_GT(count, 40);
}

// A format for numbers would stand there itself in place of each text.
TEST_F(ApplySelect, ShowsValuesOfAnotherTypeAsNewFieldsDo) {
    const auto create = [&](const std::string& select) {
        std::string error;
        const std::string source = pzvSyntaxOfSource(transaction, select, "", "style(type=tabular)", error);
        ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
    };
    const std::string group = " FROM employee GROUP BY dept_id";
    for (const char* expression : {"max(hire_date)", "max(emp_name)"}) {
        SCOPED_TRACE(expression);
        const std::string select = std::string("SELECT dept_id, ") + expression + group;
        create(select);
        const auto fieldOfSecond = [&] {
            return opened.control(table().children.at(1).value("name"))->source;
        };
        const auto expected = fieldOfSecond();
        create("SELECT dept_id, avg(salary)" + group);
        ASSERT_NE(fieldOfSecond()->value("format"), expected->value("format"));
        ASSERT_TRUE(apply(select));
        EXPECT_EQ(fieldOfSecond()->value("format"), expected->value("format"));
        EXPECT_EQ(zve::editStyleOf(*fieldOfSecond()), zve::editStyleOf(*expected));
    }
}

TEST_F(ApplySelect, GivesNewFieldsOfAFormTheSizeThatItsOthersHave) {
    const std::string some = "SELECT emp_id, notes", all = some + ", emp_name, sex", from = " FROM employee";
    const auto create = [&](const std::string& select) {
        std::string error;
        const std::string source = pzvSyntaxOfSource(transaction, select, "", "style(type=form)", error);
        ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
    };
    const auto sizeOf = [&](const char* name) {
        const RECT rect = kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob).rect;
        return std::pair(rect.right - rect.left, rect.bottom - rect.top);
    };
    create(all + from);
    const auto expected = std::pair(sizeOf("emp_name"), sizeOf("sex"));
    create(some + from);
    ASSERT_TRUE(apply(all + from));
    EXPECT_EQ(std::pair(sizeOf("emp_name"), sizeOf("sex")), expected);
}

TEST_F(ApplySelect, LetsRowsGrowWithTheLongTextsOfANewColumn) {
    const std::pair<const char*, bool> cases[] = {{"style(type=tabular)", true},
                                                  {"style(type=label)", false}};
    for (const auto& [style, grows] : cases) {
        std::string error;
        const std::string source =
            pzvSyntaxOfSource(transaction, "SELECT emp_id, hire_date FROM employee", "", style, error);
        ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
        ASSERT_TRUE(apply("SELECT emp_id, hire_date, notes FROM employee"));
        const PZV_COMPILED written = pzvWrittenObject(*opened.painter);
        EXPECT_EQ(written->object.first(zve::Section::DETAIL)->flag("height.autosize"), grows) << style;
    }
}

TEST_F(ApplySelect, LetsPeopleTypeAsMuchAsAColumnTakes) {
    KX_TRANSACTION own;
    ASSERT_TRUE(kxvmDbConnect(own, {.database = ":memory:", .create = true}));
    const auto run = [&](const char* sql) {
        EXPECT_TRUE(kxvmDbPrepare(own, sql) && kxvmDbExecute(own)) << own.errorText;
    };
    run("CREATE TABLE shop (id INTEGER PRIMARY KEY, name VARCHAR(40), city VARCHAR(40))");
    std::string error;
    ASSERT_TRUE(pzvOpenSource(*opened.painter, pzvSyntaxOfSource(own, "SELECT id, name, city FROM shop", "",
                                                                 "style(type=form)", error)));
    const auto limit = [&](const char* name) { return opened.control(name)->number("edit.limit"); };
    ASSERT_EQ(limit("name"), 40);
    const auto choose = [](PZV_SAVEDCONTROL& control) { control.set("edit.limit", "10"); };
    pzvEditControls(*opened.painter, PZVSTEP_CHANGE, {opened.control("city")}, choose);
    run("DROP TABLE shop");
    run("CREATE TABLE shop (id INTEGER PRIMARY KEY, title VARCHAR(80), town VARCHAR(80))");
    opened.app.transaction = &own;
    EXPECT_TRUE(apply("SELECT id, title, town FROM shop"));
    EXPECT_EQ(limit("name"), 80);
    EXPECT_EQ(limit("city"), 10) << "somebody's choice";
    pzvRetypeTableColumn(*opened.painter, 2, "char(20)");
    EXPECT_EQ(limit("name"), 20);
    opened.app.transaction = &transaction;
}

TEST_F(ApplySelect, TakesTheHeadingOfAGoneColumnAlong) {
    std::string error;
    const std::string source =
        pzvSyntaxOfSource(transaction, "SELECT dept_id, min(salary), max(salary) FROM employee GROUP BY 1",
                          "", "style(type=tabular)", error);
    ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
    const std::string before = Written(*opened.painter);
    const std::string gone(table().children.at(1).value("name"));
    const std::string kept(table().children.at(2).value("name"));
    ASSERT_TRUE(opened.control(gone + "_t"));
    ASSERT_TRUE(apply("SELECT dept_id, max(salary) FROM employee GROUP BY 1"));
    EXPECT_FALSE(opened.control(gone) || opened.control(gone + "_t"));
    EXPECT_TRUE(opened.control(kept) && opened.control(kept + "_t"));
    opened.painter->undoStack->Undo();
    EXPECT_EQ(Written(*opened.painter), before);
}

TEST_F(ApplySelect, TakesAlongTheHeadingsOfRowsSideBySide) {
    std::string error;
    const std::string source = pzvSyntaxOfSource(transaction, "SELECT emp_id, salary FROM employee", "",
                                                 "style(type=tabular) zevoform(rows_per_detail=2)", error);
    ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
    const auto headings = [&] {
        return std::ranges::count_if(opened.painter->controls,
                                     [](const auto& entry) { return entry.second->kind == PZV_KIND::TEXT; });
    };
    ASSERT_EQ(headings(), 4);
    ASSERT_TRUE(apply("SELECT emp_id FROM employee"));
    EXPECT_EQ(headings(), 2);
}

TEST_F(ApplySelect, SaysThatNewColumnsHaveNoFieldsWhereRowsStandSideBySide) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/phone_list.srz"));
    ASSERT_TRUE(apply("SELECT customer_name FROM customer"));
    EXPECT_TRUE(boxes.shown().empty());
    ASSERT_TRUE(apply("SELECT product_name FROM product"));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_NE(boxes.shown()[0].text.find("Column tool"), std::string::npos) << boxes.shown()[0].text;
    EXPECT_FALSE(opened.control("product_name"));
}

TEST_F(ApplySelect, LaysNewFieldsAndTheirHeadingsWhereTextsThatStayLeaveRoom) {
    const std::pair<const char*, const char*> cases[] = {
        {"order_entry", "SELECT customer_id, customer_name, phone FROM customer"},
        {"employee_card", "SELECT product_id, product_name, unit_price FROM product"},
        {"employee_list", "SELECT product_id, product_name, unit_price FROM product"}};
    for (const auto& [sample, select] : cases) {
        ASSERT_TRUE(pzvOpenFile(*opened.painter, std::string("samples/") + sample + ".srz"));
        ASSERT_TRUE(apply(select));
        const HWND surface = opened.painter->surface;
        int fields = 0;
        for (const auto& [id, field] : opened.painter->controls) {
            if (field->kind != PZV_KIND::COLUMN) continue;
            ++fields;
            EXPECT_TRUE(opened.control(field->name + "_t")) << field->name;
            const KXDRAW_PLACE own = kxDrawGetGobPlace(surface, field->gob);
            EXPECT_LE(own.rect.right, zvePaperWidth(*opened.painter->object->source)) << field->name;
            for (const auto& [otherId, other] : opened.painter->controls) {
                const KXDRAW_PLACE place = kxDrawGetGobPlace(surface, other->gob);
                RECT common;
                EXPECT_FALSE(other != field && place.section == own.section &&
                             IntersectRect(&common, place.rect, own.rect))
                    << sample << ": " << field->name << " lies over " << other->name;
            }
        }
        EXPECT_EQ(fields, 3);
    }
}

TEST_F(ApplySelect, LaysHeadingsOfTwoLinesBelowALineThatStays) {
    std::string error;
    const std::string source =
        pzvSyntaxOfSource(transaction, "SELECT emp_name FROM employee", "", "style(type=tabular)", error);
    ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
    ASSERT_TRUE(apply("SELECT count(*) AS number_of_all_products FROM product"));
    const auto placeOf = [&](const char* name) {
        return kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob);
    };
    const RECT line = placeOf("heading_line").rect, heading = placeOf("number_of_all_products_t").rect;
    EXPECT_TRUE(heading.top > line.bottom || heading.bottom < line.top);
}

TEST_F(ApplySelect, GivesANewColumnOfALabelALineOfItsOwn) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/customer_labels.srz"));
    ASSERT_TRUE(apply(std::string(table().value("retrieve")).replace(0, 7, "SELECT phone, ")));
    const HWND surface = opened.painter->surface;
    const RECT phone = kxDrawGetGobPlace(surface, opened.control("phone")->gob).rect;
    const RECT country = kxDrawGetGobPlace(surface, opened.control("country_c")->gob).rect;
    EXPECT_EQ(phone.left, country.left);
    EXPECT_EQ(phone.right, country.right);
    EXPECT_GE(phone.top, country.bottom);
    EXPECT_LE(phone.bottom, kxDrawGetSectionPlaces(surface)[0].end);
}

TEST_F(ApplySelect, HeadsAColumnThatComesBackAsBefore) {
    std::string error;
    const std::string both = "SELECT emp_id, salary FROM employee";
    ASSERT_TRUE(
        pzvOpenSource(*opened.painter, pzvSyntaxOfSource(transaction, both, "", "style(type=grid)", error)));
    const std::string before(opened.control("emp_id_t")->value("text"));
    ASSERT_TRUE(apply("SELECT salary FROM employee"));
    ASSERT_FALSE(opened.control("emp_id_t"));
    ASSERT_TRUE(apply(both));
    EXPECT_EQ(opened.control("emp_id_t")->value("text"), before);
}

// What a person made of a heading stays, and goes for those of new columns, too.
TEST_F(ApplySelect, HeadsNewColumnsLikeTheOthers) {
    const std::string select = "SELECT dept_id, emp_id, emp_name, salary FROM employee";
    const std::string more = "SELECT dept_id, hire_date, emp_id, emp_name, salary, status FROM employee";
    for (const char* style : {"style(type=tabular)", "style(type=group) group(1)", "style(type=form)"}) {
        SCOPED_TRACE(style);
        std::string error;
        const auto open = [&](const std::string& source) {
            return pzvOpenSource(*opened.painter, pzvSyntaxOfSource(transaction, source, "", style, error));
        };
        const auto placeOf = [&](const char* name) {
            return kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob);
        };
        ASSERT_TRUE(open(more)) << error;
        const std::string usual(opened.control("hire_date_t")->value("text"));
        ASSERT_TRUE(open(select)) << error;
        pzvEditControls(*opened.painter, PZVSTEP_CHANGE,
                        {opened.control("dept_id_t"), opened.control("salary_t")},
                        [](PZV_SAVEDCONTROL& text) {
                            text.set("text", "Mine");
                            text.set("font.italic", "1");
                        });
        pzvDeleteControl(*opened.painter, opened.control("emp_id_t")->id);
        if (PZV_CONTROL* const line = opened.control("heading_line"))
            pzvEditControls(*opened.painter, PZVSTEP_CHANGE, {line},
                            [](PZV_SAVEDCONTROL& drawn) { drawn.place.rect.left = 0; });
        const std::string before = Written(*opened.painter);
        ASSERT_TRUE(apply(more));
        EXPECT_FALSE(opened.control("emp_id_t"));
        EXPECT_EQ(opened.control("salary_t")->value("text"), "Mine");
        const KXDRAW_PLACE like = placeOf("salary_t");
        for (const char* name : {"hire_date", "status"}) {
            const std::string heading = std::string(name) + "_t";
            ASSERT_TRUE(opened.control(heading));
            EXPECT_EQ(opened.control(heading)->value("font.italic"), "1");
            const KXDRAW_PLACE own = placeOf(heading.c_str()), field = placeOf(name);
            EXPECT_EQ(own.section, like.section);
            const bool isBeside = own.section == field.section;
            EXPECT_EQ(isBeside ? own.rect.top : own.rect.left, isBeside ? field.rect.top : field.rect.left);
            if (isBeside)
                EXPECT_LE(own.rect.right, field.rect.left);
            else
                EXPECT_EQ(own.rect.bottom, like.rect.bottom);
        }
        EXPECT_EQ(opened.control("hire_date_t")->value("text"), usual);
        if (opened.control("heading_line")) {
            EXPECT_EQ(placeOf("heading_line").rect.right, placeOf("status").rect.right);
        }
        const std::string after = Written(*opened.painter);
        opened.painter->undoStack->Undo();
        EXPECT_EQ(Written(*opened.painter), before);
        opened.painter->undoStack->Redo();
        EXPECT_EQ(Written(*opened.painter), after);
        ASSERT_TRUE(apply(select));
        EXPECT_EQ(Written(*opened.painter), before);
        ASSERT_TRUE(apply(more));
        EXPECT_EQ(Written(*opened.painter), after);
    }
}

TEST_F(ApplySelect, KeepsNewColumnsOnThePaperWhereTheirLineHasRoom) {
    const auto leftOfNew = [&](const char* title) {
        std::string error;
        const std::string source =
            pzvSyntaxOfSource(transaction, "SELECT emp_id FROM employee", "", "style(type=tabular)", error);
        EXPECT_TRUE(pzvOpenSource(*opened.painter, source + title)) << error;
        EXPECT_TRUE(apply("SELECT emp_id, hire_date FROM employee"));
        return kxDrawGetGobPlace(opened.painter->surface, opened.control("hire_date")->gob).rect.left;
    };
    const int usual = leftOfNew("");
    const int paper = zvePaperWidth(*opened.painter->object->source);
    EXPECT_EQ(leftOfNew("text(band=footer text=\"Staff\" x=\"0\" y=\"0\" height=\"60\" width=\"9000\")"),
              usual);
    EXPECT_EQ(leftOfNew("text(band=header text=\"\" x=\"0\" y=\"0\" height=\"16\" width=\"9000\")"), usual);
    EXPECT_EQ(leftOfNew("line(band=detail x1=\"0\" y1=\"85\" x2=\"9000\" y2=\"85\")"), usual);
    // Something stands where the field or its heading would.
    EXPECT_GT(leftOfNew("line(band=detail x1=\"0\" y1=\"40\" x2=\"9000\" y2=\"40\")"), paper);
    EXPECT_GT(leftOfNew("text(band=header text=\"Staff\" x=\"0\" y=\"0\" height=\"90\" width=\"9000\")"),
              paper);
}

TEST_F(ApplySelect, PutsANewColumnWhereAnotherOneWentOnFullPaper) {
    const auto placeOf = [&](const char* name) {
        return kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob).rect;
    };
    for (const auto& [column, fits] : {std::pair("sex", true), std::pair("notes", false)}) {
        SCOPED_TRACE(column);
        std::string error;
        ASSERT_TRUE(
            pzvOpenSource(*opened.painter,
                          pzvSyntaxOfSource(transaction, "SELECT emp_id, hire_date, emp_name FROM employee",
                                            "", "style(type=tabular)", error)))
            << error;
        const int paper = zvePaperWidth(*opened.painter->object->source);
        pzvEditControls(*opened.painter, PZVSTEP_CHANGE, {opened.control("emp_name")},
                        [&](PZV_SAVEDCONTROL& last) { last.place.rect.right = paper; });
        const RECT gone = placeOf("hire_date");
        ASSERT_TRUE(apply(std::string("SELECT emp_id, emp_name, ") + column + " FROM employee"));
        EXPECT_EQ(placeOf(column).left == gone.left, fits);
        EXPECT_EQ(placeOf(column).right > paper, !fits);
        EXPECT_EQ(placeOf((std::string(column) + "_t").c_str()).left, placeOf(column).left);
    }
}

// Behind it, it would need sheets of its own, also when the column has gone elsewhere.
TEST_F(ApplySelect, LetsTheLineBelowTheHeadingsEndWithThePaper) {
    const std::string select = "SELECT emp_id, emp_name FROM employee";
    std::string error;
    ASSERT_TRUE(pzvOpenSource(*opened.painter,
                              pzvSyntaxOfSource(transaction, select, "", "style(type=tabular)", error) +
                                  "line(band=detail x1=\"0\" y1=\"40\" x2=\"9000\" y2=\"40\")"))
        << error;
    const auto end = [&](const char* name) {
        return kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob).rect.right;
    };
    const int before = end("heading_line"), paper = zvePaperWidth(*opened.painter->object->source);
    ASSERT_TRUE(apply("SELECT emp_id, emp_name, hire_date FROM employee"));
    ASSERT_GT(end("hire_date"), paper);
    EXPECT_EQ(end("heading_line"), paper);
    ASSERT_TRUE(apply(select));
    EXPECT_EQ(end("heading_line"), before);
}

TEST_F(ApplySelect, LetsTheLineBelowTheHeadingsFollowFieldsThatNeedSeveralSheets) {
    const std::string few = "SELECT customer_name, city", tables = " FROM employee, customer";
    const std::string all =
        few + ", country, emp_name, photo_file, notes, customer_id, phone, emp_id, salary, hire_date, status";
    std::string error;
    ASSERT_TRUE(pzvOpenSource(*opened.painter,
                              pzvSyntaxOfSource(transaction, all + tables, "", "style(type=tabular)", error)))
        << error;
    const auto end = [&](const char* name) {
        return kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob).rect.right;
    };
    ASSERT_GT(end("status"), zvePaperWidth(*opened.painter->object->source));
    ASSERT_EQ(end("heading_line"), end("status"));
    ASSERT_TRUE(apply(all + ", sex" + tables));
    EXPECT_EQ(end("heading_line"), end("sex"));
    ASSERT_TRUE(apply(few + tables));
    EXPECT_EQ(end("heading_line"), end("city"));
}

TEST_F(ApplySelect, KeepsHeadingsAboveTheirFieldsInTheBand) {
    std::string error;
    const char* const select = "SELECT emp_id, emp_name, salary FROM employee";
    ASSERT_TRUE(pzvOpenSource(*opened.painter,
                              pzvSyntaxOfSource(transaction, select, "", "style(type=form)", error)));
    const auto move = [&](const char* name, const RECT& rect) {
        pzvEditControls(*opened.painter, PZVSTEP_CHANGE, {opened.control(name)},
                        [&](PZV_SAVEDCONTROL& moved) { moved.place.rect = rect; });
    };
    move("emp_id_t", {20, 20, 80, 37});
    move("emp_id", {20, 40, 110, 57});
    move("emp_name_t", {20, 70, 80, 87});
    move("emp_name", {20, 90, 210, 107});
    pzvDeleteControl(*opened.painter, opened.control("salary_t")->id);
    move("salary", {220, 2, 310, 19});
    ASSERT_TRUE(apply("SELECT emp_id, emp_name, salary, status FROM employee"));
    const auto topOf = [&](const char* name) {
        return kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob).rect.top;
    };
    EXPECT_EQ(topOf("status_t"), topOf("emp_id_t"));
    EXPECT_EQ(topOf("status"), topOf("emp_id"));
}

TEST_F(ApplySelect, HeadsNoNewColumnWhereOthersHaveNoHeadings) {
    std::string error;
    ASSERT_TRUE(pzvOpenSource(*opened.painter, pzvSyntaxOfSource(transaction, "SELECT emp_id FROM employee",
                                                                 "", "style(type=tabular)", error)));
    pzvDeleteControl(*opened.painter, opened.control("emp_id_t")->id);
    const std::size_t before = opened.painter->controls.size();
    ASSERT_TRUE(apply("SELECT emp_id, salary FROM employee"));
    EXPECT_EQ(opened.painter->controls.size(), before + 1);
}

TEST_F(ApplySelect, LeavesWhatThePersonWroteOverAColumn) {
    std::string error;
    ASSERT_TRUE(pzvOpenSource(*opened.painter,
                              pzvSyntaxOfSource(transaction, "SELECT emp_id, salary, sex FROM employee", "",
                                                "style(type=tabular)", error)))
        << error;
    pzvEditControls(*opened.painter, PZVSTEP_CHANGE, {opened.control("salary_t")},
                    [](PZV_SAVEDCONTROL& control) { control.set("text", "Ask the boss"); });
    ASSERT_TRUE(apply("SELECT emp_id FROM employee"));
    EXPECT_TRUE(opened.control("salary_t"));
    EXPECT_FALSE(opened.control("sex_t"));
}

// Of another table nothing is the same: all begins as in a new object.
TEST_F(ApplySelect, LaysOutWhatHasNothingToStandBeside) {
    for (const char* style : {"tabular", "form"}) {
        SCOPED_TRACE(style);
        const auto create = [&](const std::string& select) {
            std::string error;
            const std::string source =
                pzvSyntaxOfSource(transaction, select, "", std::string("style(type=") + style + ')', error);
            ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << error;
        };
        const auto leftAndStop = [&](const char* name) {
            return std::pair(kxDrawGetGobPlace(opened.painter->surface, opened.control(name)->gob).rect.left,
                             opened.control(name)->number("tabsequence"));
        };
        const std::string select = "SELECT dept_id, dept_name, location FROM department";
        create(select);
        const auto first = leftAndStop("dept_id"), last = leftAndStop("location");
        create("SELECT emp_id, emp_name, salary, hire_date FROM employee");
        ASSERT_TRUE(apply(select));
        EXPECT_EQ(leftAndStop("dept_id"), first);
        EXPECT_EQ(leftAndStop("location"), last);
    }
}

TEST_F(ApplySelect, HeadsTheColumnsOfAGridThatHasLostAllOthers) {
    const std::string select = "SELECT dept_id, dept_name FROM department";
    const auto heading = [&](const std::string& created) {
        std::string error, looks;
        EXPECT_TRUE(pzvOpenSource(*opened.painter,
                                  pzvSyntaxOfSource(transaction, created, "", "style(type=grid)", error)));
        EXPECT_TRUE(apply(select));
        const PZV_CONTROL* const text = opened.control("dept_id_t");
        for (const char* property : {"text", "alignment", "font.face", "font.weight", "background.color"})
            looks += std::string(text ? text->value(zve::findProperty(property)) : "") + '|';
        return looks;
    };
    EXPECT_EQ(heading("SELECT emp_id, salary FROM employee"), heading(select));
}

TEST_F(ApplySelect, TellsOfTextsThatNameARemovedColumn) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/welcome_letter.srz"));
    std::string select(table().value("retrieve"));
    const std::string names = columns();
    ASSERT_TRUE(
        apply("SELECT e.emp_name, d.dept_name, d.location, e.hire_date FROM employee e"
              " JOIN department d USING (dept_id)"));
    EXPECT_EQ(columns(), names);
    ASSERT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
    opened.painter->undoStack->Undo();
    const std::string name = "department.dept_name";
    ASSERT_NE(select.find(name + ", "), select.npos) << select;
    select.erase(select.find(name + ", "), name.size() + 2);
    ASSERT_TRUE(apply(select));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(boxes.shown()[0].text, "Compute expression: 'dept_name' is no longer valid.");
}

TEST_F(ApplySelect, LeavesWhatTheSamplesSay) {
    for (const std::string& file : SampleFiles()) {
        SCOPED_TRACE(file);
        ASSERT_TRUE(pzvOpenFile(*opened.painter, file));
        const std::string select(table().value("retrieve"));
        if (select.empty() || opened.painter->style() == PZV_STYLE::CROSSTAB) continue;
        EXPECT_TRUE(apply(select, std::string(table().value("arguments"))));
        EXPECT_FALSE(opened.painter->undoStack->CanUndo());
    }
}

TEST_F(ApplySelect, ChangesOnlyTheTextWhenTheColumnsStay) {
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    std::string expected = Written(*opened.painter);
    const std::string select(table().value("retrieve"));
    expected.insert(expected.find(select) + select.size(), " WHERE employee.salary > :least");
    EXPECT_FALSE(apply(select + " WHERE employee.salary > :least"));
    EXPECT_FALSE(apply("SELECT nothing FROM nowhere"));
    EXPECT_FALSE(apply("SELECT CAST(emp_name AS BLOB) AS b FROM employee"));
    ASSERT_EQ(boxes.shown().size(), 3u);
    EXPECT_EQ(boxes.shown()[2].text, "SELECT column has unsupported data type.\r\n\r\nb");
    EXPECT_FALSE(opened.painter->undoStack->CanUndo());

    ASSERT_TRUE(apply(select + " WHERE employee.salary > :least", "((\"least\", number))"));
    EXPECT_EQ(zve::parseArguments(table().value("arguments")).entries.size(), 1u);
    ASSERT_TRUE(apply(select + " WHERE employee.salary > 1"));
    EXPECT_FALSE(table().has("arguments"));
    expected.replace(expected.find(":least"), 6, "1");
    EXPECT_EQ(Written(*opened.painter), expected);
}

}  // namespace
