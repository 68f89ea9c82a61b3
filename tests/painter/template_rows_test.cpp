// Rows that go out by the template which the painter offers, and come in again.
#include "control/control.h"
#include "engine/object/model.h"
#include "engine/source/saved_rows_refit.h"
#include "painter/object/compiled.h"
#include "tests/objects.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "views/template/new_template.h"

namespace {

class TemplateRows : public ProgramTest {
  protected:
    TemplateRows() {
        const std::string database = SampleDatabase();
        EXPECT_TRUE(kxvmDbConnect(db_, {.database = database}));
        parent_ =
            CreateWindowEx(0, "STATIC", "", WS_POPUP, 0, 0, 900, 700, nullptr, nullptr, nullptr, nullptr);
    }
    ~TemplateRows() override { DestroyWindow(parent_); }

    // With the template as the one for its export.
    PZV_COMPILED sample(const std::string& name) {
        xmltemplate::Document offered = xmltemplate::newDefaultTemplate(*open(name));
        offered.name = "offered";
        ZVE_XMLTEMPLATES templates;
        templates.store(offered.stored());
        EXPECT_TRUE(close());
        const std::string library = SampleLibrary();
        PZV_COMPILED object(zveCreateFromLibrary({&library, 1}, name));
        zveSetLibraryList(object.get(), {&library, 1});
        zve::Element& settings = object->object.need(zve::Section::EXPORT_XML);
        zveWriteTemplates(templates, settings);
        settings.set("usetemplate", offered.name);
        return object;
    }
    HWND run(PZV_COMPILED object) {
        const HWND control =
            zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 900, 700, parent_, 7, nullptr, object.release());
        zveSetTransObject(control, &db_);
        return control;
    }
    static long retrieve(HWND control, double argument = 0) {
        const PZVT_ARGVALUES arguments{{zve::Value(argument)}};
        return zveSendMessage(control, ZVEM_RETRIEVE, 1, reinterpret_cast<LPARAM>(&arguments));
    }
    static long save(HWND control, const std::string& path) {
        return zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_XML, reinterpret_cast<LPARAM>(path.c_str()));
    }

    const TemporaryFolder folder_;

  private:
    KX_TRANSACTION db_;
    HWND parent_;
};

// Of all columns that have values of their own.
std::string AllCells(HWND control) {
    std::string all;
    const zve::Object& object = zveGetControlObject(control)->object;
    for (long row = 1; row <= zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0); ++row) {
        for (const int column : zve::filledColumns(object)) {
            std::string cell;
            const bool isNull = zveGetItemString(control, row, column, &cell) != 0;
            all += isNull ? "-|" : '[' + cell + "]|";
        }
        all += '\n';
    }
    return all;
}

int CountOf(const std::string& text, const std::string& part) {
    int count = 0;
    for (std::size_t at = 0; (at = text.find(part, at)) != text.npos; at += part.size()) ++count;
    return count;
}

TEST_F(TemplateRows, StandUnderTheirOwnGroup) {
    const HWND control = run(sample("salaries_by_department"));
    const long rows = retrieve(control);
    const std::string path = folder_ / "rows.xml";
    ASSERT_EQ(save(control, path), 0);
    const std::string xml = ContentOf(path);
    std::string department;
    std::string expected;
    for (long row = 1; row <= rows; ++row) {
        std::string next;
        zveGetItemString(control, row, 1, &next);
        if (next != department) expected += next + '|';
        department = next;
    }
    std::string written;
    for (std::size_t at = 0; (at = xml.find("<dept_name>", at)) != xml.npos;) {
        at += std::string("<dept_name>").size();
        written += xml.substr(at, xml.find('<', at) - at) + '|';
    }
    EXPECT_EQ(written, expected);
    EXPECT_EQ(CountOf(xml, "<emp_name>"), rows);
}

TEST_F(TemplateRows, OfCrosstabsSayAllCategories) {
    const HWND control = run(sample("sales_crosstab"));
    const long rows = retrieve(control);
    const std::string path = folder_ / "rows.xml";
    ASSERT_EQ(save(control, path), 0);
    const std::string xml = ContentOf(path);
    const zve::Object& object = zveGetControlObject(control)->object;
    const long categories = static_cast<long>(object.tableColumnCount()) - 3;
    EXPECT_GT(categories, 1);
    EXPECT_EQ(CountOf(xml, "<category>Desks</category><sum_amount>"), rows);
    EXPECT_EQ(CountOf(xml, "<sum_amount>"), rows * categories);
}

TEST_F(TemplateRows, ComeBackFromEverySample) {
    const std::map<std::string, double> arguments{{"employee_card", 1}, {"staff_list", 100}};
    const std::string path = folder_ / "rows.xml";
    for (const std::string& file : SampleFiles()) {
        const std::string name = std::filesystem::path(file).stem();
        SCOPED_TRACE(name);
        const auto argument = arguments.find(name);
        const HWND control = run(sample(name));
        const auto take = [&] {
            return retrieve(control, argument == arguments.end() ? 0 : argument->second);
        };
        const bool asks = name == "find_employees";
        asks ? During(take, [](HWND dialog) { Press(dialog, IDOK); }) : take();
        const long rows = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
        // Nobody puts rows into a crosstab, and a composite has none of its own.
        if (name == "sales_crosstab" || name == "sales_overview") continue;
        ASSERT_GT(rows, 0);
        const std::string cells = AllCells(control);
        EXPECT_EQ(save(control, path), 0) << zveLastMessage(control);
        for (const char* chosen : {"offered", ""}) {
            zveModify(control, "zevoform.import.xml.usetemplate='" + std::string(chosen) + "'");
            zveSendMessage(control, ZVEM_DELETE_ALL, 0, 0);
            EXPECT_EQ(zveSendMessage(control, ZVEM_IMPORT, 0, reinterpret_cast<LPARAM>(path.c_str())), rows)
                << chosen << zveLastMessage(control);
            EXPECT_EQ(AllCells(control), cells) << chosen;
        }
    }
}

}  // namespace
