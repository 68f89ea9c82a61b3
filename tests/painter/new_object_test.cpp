// New objects as a person first sees them.
#include <filesystem>

#include "database/database.h"
#include "engine/source/writer.h"
#include "newobject/newobject.h"
#include "tests/painter/opened_object.h"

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
    if (style.starts_with("type=nested")) text += " report(dataobject=\"sales_graph\")";
    return text;
}

class NewObject : public testing::Test {
  protected:
    NewObject() {
        const std::string file = std::filesystem::path(SAMPLES).replace_extension("db");
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = file})) << transaction.errorText;
    }

    // No text of the object is wider or higher than its box, by the surface's own measure.
    void expectWholeTexts(const std::string& source) {
        const PZV_COMPILED object(zveCompile(source));
        ASSERT_TRUE(object) << zveLastError().text << '\n' << source;
        EXPECT_EQ(zve::writeObject(object->object), source);
        pzvOpenCompiled(*opened.painter, object.get(), PZV_ORIGIN::CREATED);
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

// Only what can be found again by its key is written back, and only to the column that it came from.
TEST_F(NewObject, UpdatesTheTableThatItsRowsAreOf) {
    struct Case {
        const char* select;
        const char* updated;
    };
    constexpr Case kCases[] = {
        {"SELECT emp_id, emp_name FROM employee", "employee"},
        {"SELECT employee.*, salary / 12 AS monthly FROM employee WHERE dept_id = :dept", "employee"},
        {"SELECT emp_name FROM employee", ""},
        {"SELECT emp_id, salary AS notes FROM employee", ""},
        {"SELECT emp_id, (salary) FROM employee", ""},
        {"SELECT DISTINCT emp_id FROM employee", ""},
        {"SELECT a.emp_id, b.emp_name FROM employee a, employee b", ""},
        {"SELECT emp_id, dept_name FROM employee JOIN department USING (dept_id)", ""},
    };
    for (const Case& each : kCases) {
        std::string error;
        const PZV_COMPILED object(
            zveCompile(zveSyntaxFromSQL(transaction, each.select, {}, "style(type=grid)", error)));
        ASSERT_TRUE(object) << each.select << error;
        EXPECT_EQ(object->object.first(zve::Section::TABLE)->value("update"), each.updated) << each.select;
    }
}

TEST_F(NewObject, SaysWhyItCannotBeLaidOut) {
    std::string error;
    EXPECT_EQ(zveSyntaxFromSQL(transaction, "SELECT a FROM nowhere", {}, "style(type=grid)", error),
              "");
    EXPECT_NE(error.find("nowhere"), std::string::npos) << error;
    EXPECT_EQ(zveSyntaxFromSQL(transaction, "SELECT 1", {}, "style(type=odd)", error), "");
    EXPECT_NE(error.find("odd"), std::string::npos) << error;
}

}  // namespace
