// What dialogs and views rely on in the objects that they show as grids.
#include <gtest/gtest.h>

#include <memory>

#include "control/control.h"
#include "resources/resources.h"
#include "tests/engine/compiled.h"

namespace {

struct Case {
    const char* name;
    int columns;
    // Controls that are found by name.
    std::vector<const char*> controls = {};
};
const Case kCases[] = {
    {"view_column_fields", 9, {"get_row", "name", "type", "var_row", "var_name", "var_type", "var_dec"}},
    {"view_column_fields_crosstab",
     9,
     {"get_row", "name", "type", "var_row", "var_name", "var_type", "var_dec"}},
    {"view_column_fields_external",
     9,
     {"get_row", "name", "type", "var_row", "var_name", "var_type", "var_dec"}},
    {"zvo(column_fields)", 6, {"get_row", "name"}},
    {"zvo(modify_result_set)", 7},
    {"preview_empty", 1},
    {"zvo(xml_attributes)", 4, {"b_expr"}},
    {"zvo(zvp_attributes)", 2},
    {"zvo(nest_args)", 3},
    {"zvo(sp_update)", 4},
    {"zvo(select_columns)", 2},
    {"zvo(select_conditions)", 4},
    {"zvo(select_group)", 1},
    {"zvo(select_order)", 2},
    {"zvo(select_arguments)", 2},
    {"typ(crosstab)", 1, {"r1", "r2", "r3"}},
    {"typ(sort_expr)", 2, {"r1", "r2", "r3"}},
    {"zvo(report_governor)", 9},
    {"zvo(codetbl)", 2, {"display_t", "data_t"}},
    {"zvo(es_codetbl)", 2, {"display_t", "data_t"}},
    {"zvo(es_checkbox)", 8, {"option_t", "text_t", "data_label_t", "onlabel", "offlabel", "otherlabel"}},
    {"zvo(es_edit)", 16, {"option_t", "elimit_t", "ecase_t", "format", "eaccelerator_t"}},
    {"zvo(es_radio)", 4, {"option_t", "eacross_t"}},
    {"zvo(es_listbox)", 11, {"option_t", "elimit_t", "ecase_t", "eaccelerator_t"}},
    {"zvo(es_ddzv)",
     18,
     {"options_t", "ezevoform", "edisplaycolumn", "edatacolumn", "ezevoform_t", "edisplaycolumn_t",
      "edatacolumn_t", "elimit_t", "ecase_t", "eaccelerator_t", "edddlines_t", "eddzvwidth_t", "percent_t"}},
    {"es_names", 1, {"zvname"}},
    {"zvo(es_emmasks)", 6, {"emask_t", "etest_t"}},
    {"zvo(es_emoptions)",
     12,
     {"options_t", "etype", "etype_t", "eaccelerator_t", "espinincrement_t", "spin_range_t", "espinmin_t",
      "espinmax_t"}},
};

TEST(BuiltInObjects, HaveWhatTheirUsersRelyOn) {
    for (const Case& each : kCases) {
        const Compiled object(zveCompile(zvBuiltInObject(each.name)));
        ASSERT_TRUE(object) << each.name << " line " << zveLastError().line << ": " << zveLastError().text;
        EXPECT_EQ(zveDescribe(object.get(), "zevoform.column.count"), std::to_string(each.columns))
            << each.name;
        for (const std::string control : each.controls)
            EXPECT_NE(zveDescribe(object.get(), control + ".x"), "!") << each.name << " " << control;
    }
    EXPECT_TRUE(zvBuiltInObject("zvo(unknown)").empty());
}

TEST(BuiltInObjects, HaveListsThatTheirDialogsFill) {
    const HWND grid = CreateWindowEx(0, "kxzv90", "zvo(es_ddzv)", WS_POPUP | WS_VISIBLE, 0, 0, 500, 300,
                                     nullptr, nullptr, nullptr, nullptr);
    ASSERT_EQ(zveSendMessage(grid, ZVEM_INSERT_ROW, 0, 0), 1);
    for (const char* column : {"ezevoform", "edisplaycolumn", "edatacolumn"}) {
        const auto list =
            reinterpret_cast<HWND>(zveSendMessage(grid, ZVEM_CHILD, 0, reinterpret_cast<LPARAM>(column)));
        ASSERT_TRUE(list) << column;
        for (const char* name : {"staff", "orders", "places"})
            zveSetItemString(list, zveSendMessage(list, ZVEM_INSERT_ROW, 0, 0), 1, name);
        EXPECT_EQ(zveSendMessage(list, ZVEM_SORT, 0, 0), 0);
        std::string first;
        EXPECT_EQ(zveGetItemString(list, 1, 1, &first), 0);
        EXPECT_EQ(first, "orders");
        EXPECT_EQ(zveModify(list, "zvname.font.weight=700"), "");
    }
    DestroyWindow(grid);
}

}  // namespace
