// The sheet of a column's properties, driven as a person does.
#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/column_specifications.h"
#include "dialogs/columns/display_format.h"
#include "dialogs/columns/edit_style.h"
#include "dialogs/columns/edit_style_cells.h"
#include "dialogs/columns/edit_style_panes.h"
#include "dialogs/columns/expression_parts.h"
#include "dialogs/columns/tool_function.h"
#include "dialogs/columns/validation.h"
#include "engine/format/display_format.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "host/testing_propertyview.h"
#include "painter/commands/command.h"
#include "propmodel/property.h"
#include "propmodel/running_column.h"
#include "runtime/edit_mask/masked_field.h"
#include "runtime/runtime.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"

namespace {

using enum edit_style::Id;

void Choose(HWND page, int list, const std::string& text) {
    const LRESULT row = SendDlgItemMessage(page, list, CB_FINDSTRINGEXACT, static_cast<WPARAM>(-1),
                                           reinterpret_cast<LPARAM>(text.c_str()));
    ASSERT_GE(row, 0) << text;
    SendDlgItemMessage(page, list, CB_SETCURSEL, static_cast<WPARAM>(row), 0);
    SendMessage(page, WM_COMMAND, MAKELONG(list, CBN_SELCHANGE),
                reinterpret_cast<LPARAM>(GetDlgItem(page, list)));
}

// As typed into the cell, with all that follows.
void Type(HWND page, int grid, long row, int column, const std::string& text) {
    const HWND control = GetDlgItem(page, grid);
    SetFocus(control);
    UpdateWindow(control);
    zveSetCurrentCell(control, row, column);
    zveSetEditText(control, text);
    zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0);
}

void Toggle(HWND page, int pane, int column) {
    const HWND control = GetDlgItem(page, pane);
    SetFocus(control);
    UpdateWindow(control);
    zveSetCurrentCell(control, 1, column);
    KeyPress(VK_SPACE);
}

// One of each kind.
const PZV_EDITSTYLE kStyles[] = {
    {.style = kEditStyle | zve::EDIT_LOWER_CASE | zve::EDIT_CODE_TABLE | zve::EDIT_REQUIRED,
     .format = "@@",
     .focusRectangle = true,
     .limit = 12,
     .accelerator = "k"},
    {.style = kDropDownListStyle | zve::LIST_UPPER_CASE | zve::LIST_SORTED, .limit = 3},
    {.style = kDropDownChildStyle | zve::CHILD_AUTO_RETRIEVE,
     .childObject = "dd_departments",
     .displayColumn = "name",
     .dataColumn = "id",
     .percentWidth = 150,
     .lines = 7},
    {.style = kCheckBoxStyle | zve::CHECK_BOX_THREE_STATES, .values = "Yes//No\tY/Yes//No\tN/Yes//No\t?/"},
    {.style = kRadioButtonsStyle | zve::RADIO_SCALED, .limit = 2},
    {.style = kEditMaskStyle | zve::MASK_SPINS, .spinRange = "1~10", .limit = 2, .type = 4},
};

TEST(EditStyles, AreWhatTheirCellsSay) {
    for (const PZV_EDITSTYLE& style : kStyles) {
        PZV_EDITSTYLE taken{.style = style.style & kAnyEditStyle, .type = style.type};
        pzvReadCells(pzvCellsOf(style), taken);
        EXPECT_EQ(taken, style) << std::hex << style.style;
    }
}

// What a row of the property view offers.
struct Offered final : IKX_ChoiceList {
    void Clear() override { items.clear(); }
    void AddItem(std::string_view item, bool) override { items.emplace_back(item); }
    void RemoveItem(std::string_view) override {}
    void SelectItem(std::string_view) override {}
    std::vector<std::string> items;
};

class ColumnSheet : public ProgramTest {
  protected:
    ColumnSheet() : painter(open("employee_card")) {
        EXPECT_TRUE(kxvmDbConnect(database, {.database = folder / "catalogue.db", .create = true}));
        app->transaction = &database;
    }
    ~ColumnSheet() override { app->transaction = nullptr; }

    static const PZV_PROPERTY& rowOf(const PZV_ITEM& item, std::string_view name) {
        const std::vector<const PZV_PROPERTY*> rows = pzvPropertiesOf(item);
        return **std::ranges::find(rows, name, &PZV_PROPERTY::name);
    }
    // The button in a row of the property view.
    std::optional<std::string> press(std::string_view column, std::string_view row,
                                     const std::function<void(HWND)>& act) const {
        PZV_CHOSEN chosen;
        const PZV_ITEM item{*painter, chosen, &Control(*painter, column)};
        return During([&] { return rowOf(item, row).more.press(item, painter->designWindow); }, act);
    }
    std::vector<std::string> choices(std::string_view column, std::string_view row) const {
        PZV_CHOSEN chosen;
        const PZV_ITEM item{*painter, chosen, &Control(*painter, column)};
        Offered list;
        rowOf(item, row).more.choices(item, list);
        return list.items;
    }
    std::string value(std::string_view column, zve::PropertyId property) const {
        return std::string(Control(*painter, column).value(property));
    }

    const TemporaryFolder folder;
    KX_TRANSACTION database;
    PZV_PAINTER* painter;
};

TEST_F(ColumnSheet, ChangesStyleAndFormatInOneStep) {
    const std::string before = Written(*painter);
    press("emp_name", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Picture(sheet, "column_edit");
        Choose(page, kStyle, "DropDownList");
        Type(page, kListPane, 1, 1, "20");
        constexpr int kLastOption = 11;
        zveSetCurrentCell(GetDlgItem(page, kListPane), 1, kLastOption);
        KeyPress(VK_TAB);
        EXPECT_TRUE(IsChild(GetDlgItem(page, kCodes), GetFocus())) << "Tab leads on to the code table";
        Type(page, kCodes, 1, 1, "None");
        Press(page, kAdd);
        Type(page, kCodes, 2, 1, "Office");
        Type(page, kCodes, 2, 2, "1");
        for (const char* text : {"Home", "2"}) {
            KeyPress(VK_TAB);
            TypeText(text);
        }
        KeyPress(VK_RETURN);
        EXPECT_EQ(zveSendMessage(GetDlgItem(page, kCodes), ZVEM_ROW_COUNT, 0, 0), 4);
        KeyPress(VK_TAB);
        KeyPress(VK_TAB);
        EXPECT_FALSE(IsChild(GetDlgItem(page, kCodes), GetFocus())) << "from an empty row Tab leads out";
        Picture(sheet, "column_list");
        SendMessage(sheet, PSM_SETCURSEL, 1, 0);
        const HWND formats = Holder(sheet, display_format::kSample);
        SetDlgItemText(formats, display_format::kFormat, "(@@@)");
        SetDlgItemText(formats, display_format::kSample, "555");
        Press(formats, display_format::kTest);
        EXPECT_EQ(GetDlgItemText(formats, display_format::kResult), "(555)");
        Picture(sheet, "column_format");
        PressSheet(sheet, PSBTN_OK);
    });
    EXPECT_EQ(value("emp_name", "ddlb.limit"), "20");
    EXPECT_EQ(value("emp_name", "format"), "(@@@)");
    EXPECT_NE(Written(*painter).find("None\tNone/Office\t1/Home\t2/"), std::string::npos);
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());
}

TEST_F(ColumnSheet, LookingAtAnotherKindCostsNothing) {
    const std::string before = Written(*painter);
    const MessageBoxAnswers told;
    for (const char* column : {"emp_name", "status", "dept_id", "hire_date"})
        press(column, "EditStyle", [&](HWND sheet) {
            const HWND page = Holder(sheet, kEditPane);
            const std::string own = GetDlgItemText(page, kStyle);
            Choose(page, kStyle, "DropDownList");
            Choose(page, kStyle, own);
            PressSheet(sheet, PSBTN_OK);
        });
    EXPECT_EQ(Written(*painter), before);

    press("emp_name", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane), pane = GetDlgItem(page, kEditPane);
        SetFocus(pane);
        zveSetCurrentCell(pane, 1, 1);
        TypeText("x");  // no limit, but nobody sees it any more
        Choose(page, kStyle, "DropDownList");
        PressSheet(sheet, PSBTN_OK);
    });
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(value("emp_name", "ddlb.limit"), "0");
}

TEST_F(ColumnSheet, APaneShowsItsOptionsWhileAnotherHadTheFocus) {
    const std::map<std::string, int> panes = {{"Edit", kEditPane},         {"Check Box", kCheckBoxPane},
                                              {"DropDownList", kListPane}, {"DropDownZevoform", kChildPane},
                                              {"Edit Mask", kMaskPane},    {"Radio Buttons", kRadioPane}};
    const MessageBoxAnswers told;
    for (const auto& [from, left] : panes)
        for (const auto& [to, shown] : panes) {
            SCOPED_TRACE(from + " to " + to);
            press("emp_name", "EditStyle", [&](HWND sheet) {
                const HWND page = Holder(sheet, kEditPane);
                Choose(page, kStyle, from);
                SetFocus(GetDlgItem(page, left));
                zveSetCurrentCell(GetDlgItem(page, left), 1, 1);
                Choose(page, kStyle, to);
                EXPECT_EQ(zveSendMessage(GetDlgItem(page, shown), ZVEM_ROW_COUNT, 0, 0), 1);
                PressSheet(sheet, PSBTN_OK);
                PressSheet(sheet, PSBTN_CANCEL);
            });
        }
}

TEST_F(ColumnSheet, LeavesWhatNobodyChanged) {
    close();
    for (const KX_LISTEDENTRY& sample : kxvmLibListEntries(".srz")) {
        painter = open(sample.name);
        ASSERT_TRUE(painter) << sample.name;
        std::vector<std::string> columns;
        for (const auto& [id, control] : painter->controls)
            if (control->source && control->source->section == zve::Section::COLUMN)
                columns.push_back(control->name);
        const std::string before = Written(*painter);
        for (const std::string& column : columns) {
            SCOPED_TRACE(sample.name + " " + column);
            press(column, "Format", [&](HWND sheet) {
                for (const WPARAM page : {2, 0}) SendMessage(sheet, PSM_SETCURSEL, page, 0);
                Picture(sheet, "column_" + column);
                PressSheet(sheet, PSBTN_OK);
                EXPECT_FALSE(IsWindow(sheet) && IsWindowVisible(sheet));
            });
            EXPECT_FALSE(painter->undoStack->CanUndo());
        }
        EXPECT_EQ(Written(*painter), before);
        close();
    }
}

HWND PropertyView(HWND window) {
    if (!IsRectEmpty(PropertyRowRect(window, "EditStyle"))) return window;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (const HWND found = PropertyView(child)) return found;
    return nullptr;
}

// A value that is chosen from a list has the button beside it.
TEST_F(ColumnSheet, OpensFromThePropertyView) {
    MoveWindow(app->frameWindow, 0, 0, 1200, 1800, true);  // room for all its rows
    Click(*painter, "emp_name");
    const HWND view = PropertyView(app->frameWindow);
    ASSERT_TRUE(view);
    const RECT row = PropertyRowRect(view, "EditStyle");
    const int middle = (row.top + row.bottom) / 2;
    MouseClick(view, row.right - 40, middle);
    Picture(app->frameWindow, "column_door");
    bool opened = false;
    const auto click = [&] { return MouseClick(view, row.right - 10, middle); };
    During(click, [&](HWND sheet) { opened = Holder(sheet, kEditPane) != nullptr; });
    EXPECT_TRUE(opened);
}

TEST_F(ColumnSheet, TriesTheMaskAndRefusesOneThatTakesNothing) {
    MessageBoxAnswers answers;
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "Edit Mask");
        SetDlgItemText(page, kMask, "#,##0.0");
        kxvmEditMaskSetValue(GetDlgItem(page, kTest), "1234.5");
        EXPECT_EQ(kxvmEditMaskGetText(GetDlgItem(page, kTest)), "1,234.5");
        Picture(sheet, "column_mask");
        SetDlgItemText(page, kMask, "---");
        PressSheet(sheet, PSBTN_OK);
        ASSERT_TRUE(IsWindowVisible(sheet));
        SetDlgItemText(page, kMask, "#,##0");
        PressSheet(sheet, PSBTN_OK);
    });
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "Specified edit mask is invalid.");
    EXPECT_EQ(value("salary", "editmask.mask"), "#,##0");
}

// Amounts with cents could never be typed through it.
TEST_F(ColumnSheet, NamesTheDecimalsThatSomebodyWritesBehindACommaInAMask) {
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    MessageBoxAnswers answers;
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "Edit Mask");
        for (const char* mask : {"######,00", "###.###,00", "###,###.00"}) {
            SetDlgItemText(page, kMask, mask);
            PressSheet(sheet, PSBTN_OK);
        }
    });
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*painter, chosen, &Control(*painter, "salary")};
    EXPECT_FALSE(pzvSetValue(item, rowOf(item, "Editmask.Mask"), "######,00"));
    zve::setFormatSettings(before);
    ASSERT_EQ(answers.shown().size(), 2u);
    EXPECT_EQ(answers.shown()[0].text, "In a format decimals stand behind a point: ######.00");
    EXPECT_EQ(answers.shown()[1].text, "In a format decimals stand behind a point: ###,###.00");
    EXPECT_EQ(value("salary", "editmask.mask"), "###,###.00");
}

TEST_F(ColumnSheet, AnOlderMaskWithACommaLetsPeopleLook) {
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "Edit Mask");
        SetDlgItemText(page, kMask, "######,00");
        PressSheet(sheet, PSBTN_OK);
    });
    ASSERT_EQ(value("salary", "editmask.mask"), "######,00");
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    const MessageBoxAnswers answers;
    press("salary", "EditStyle", [&](HWND sheet) { PressSheet(sheet, PSBTN_OK); });
    zve::setFormatSettings(before);
    EXPECT_TRUE(answers.shown().empty());
}

TEST_F(ColumnSheet, AMaskHasADialogOfItsOwn) {
    enum { kType = 1, kSpin = 5, kIncrement, kTable, kLowest = 9, kHighest };
    press("salary", "EditStyle", [&](HWND sheet) {
        Choose(Holder(sheet, kEditPane), kStyle, "Edit Mask");
        PressSheet(sheet, PSBTN_OK);
    });
    const std::string before = Written(*painter);
    MessageBoxAnswers answers({IDOK, IDCANCEL});
    press("salary", "Editmask.Mask", [&](HWND dialog) { Press(dialog, IDOK); });
    EXPECT_EQ(Written(*painter), before);
    press("salary", "Editmask.Mask", [&](HWND dialog) {
        const LRESULT names = SendDlgItemMessage(dialog, kName, CB_GETCOUNT, 0, 0);
        EXPECT_EQ(names, 1) << "masks for numbers only";
        EXPECT_EQ(zveDescribe(GetDlgItem(dialog, kMaskPane), "ecodetable.checkbox.text"), "Use Code Table");
        Choose(dialog, kName, "Amount");
        EXPECT_EQ(GetDlgItemText(dialog, kMask), "###,###,##0.00");
        SetDlgItemText(dialog, kMask, "#####");
        EXPECT_EQ(GetDlgItemText(dialog, kName), "") << "it isn't the named one any more";
        Toggle(dialog, kMaskPane, kSpin);
        Type(dialog, kMaskPane, 1, kLowest, "11");
        Type(dialog, kMaskPane, 1, kHighest, "10");
        Press(dialog, IDOK);
        Type(dialog, kMaskPane, 1, kLowest, "1");
        Type(dialog, kMaskPane, 1, kIncrement, "2");
        const HWND field = GetDlgItem(dialog, kTest);
        kxvmEditMaskSetValue(field, "7");
        kxvmEditMaskStep(field, 3);
        EXPECT_EQ(kxvmEditMaskGetValue(field), "10");
        Toggle(dialog, kMaskPane, kTable);
        Press(dialog, IDOK);
        Toggle(dialog, kMaskPane, kTable);
        Picture(dialog, "mask");
        Press(dialog, IDOK);
    });
    ASSERT_EQ(answers.shown().size(), 2u);
    EXPECT_EQ(answers.shown()[0].text, "Spin range is invalid.");
    EXPECT_EQ(answers.shown()[1].text, "Spin control will not function properly without display values.");
    EXPECT_EQ(value("salary", "editmask.spinrange"), "1~10");
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(ColumnSheet, ANamedStyleKeepsItsNameWhileAnotherKindIsLookedAt) {
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kName, "Amount");
        Choose(page, kStyle, "DropDownList");
        EXPECT_EQ(GetDlgItemText(page, kName), "");
        Choose(page, kStyle, "Edit Mask");
        EXPECT_EQ(GetDlgItemText(page, kName), "Amount");
        PressSheet(sheet, PSBTN_OK);
    });
    EXPECT_EQ(value("salary", "edit.name"), "Amount");
}

TEST_F(ColumnSheet, AMaskWithANameIsTheOneThatTheDatabaseHasNow) {
    press("salary", "EditStyle", [&](HWND sheet) {
        Choose(Holder(sheet, kEditPane), kStyle, "Edit Mask");
        Choose(Holder(sheet, kEditPane), kName, "Amount");
        PressSheet(sheet, PSBTN_OK);
    });
    PZV_EDITSTYLE style = *kxvmGetEditStyle(database, "Amount");
    style.format = "#,##0.000";
    ASSERT_TRUE(kxvmSaveEditStyle(database, pzvDefinitionOf(style, false)));
    press("salary", "Editmask.Mask", [&](HWND dialog) {
        EXPECT_EQ(GetDlgItemText(dialog, kMask), style.format);
        EXPECT_EQ(GetDlgItemText(dialog, kName), "Amount");
        Press(dialog, IDOK);
    });
    EXPECT_EQ(value("salary", "editmask.mask"), style.format);
}

TEST_F(ColumnSheet, AMaskThatTheColumnHasOtherwiseIsNoNamedOne) {
    press("salary", "EditStyle", [&](HWND sheet) {
        Choose(Holder(sheet, kEditPane), kName, "Amount");
        PressSheet(sheet, PSBTN_OK);
    });
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*painter, chosen, &Control(*painter, "salary")};
    ASSERT_TRUE(pzvSetValue(item, rowOf(item, "Editmask.Required"), "yes"));
    EXPECT_EQ(value("salary", "edit.name"), "");
    press("salary", "EditStyle", [&](HWND sheet) { PressSheet(sheet, PSBTN_OK); });
    EXPECT_EQ(value("salary", "editmask.required"), "yes");
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(value("salary", "edit.name"), "Amount");
}

// Texts spin through a code table only, numbers also without one.
TEST_F(ColumnSheet, AMaskThatIsForTextsNoMoreNeedsNoCodeTable) {
    enum { kType = 1, kSpin = 5 };
    const MessageBoxAnswers answers;
    for (const bool hasCodes : {false, true}) {
        PZV_EDITSTYLE style{.style = kEditMaskStyle, .name = "Steps", .type = int(zve::Type::String)};
        EXPECT_TRUE(During([&] { return pdoColEditMaskDialog(app->frameWindow, "Masks", style, {}); },
                           [&](HWND dialog) {
                               Toggle(dialog, kMaskPane, kSpin);
                               EXPECT_TRUE(IsWindowVisible(GetDlgItem(dialog, kCodes)));
                               if (hasCodes) Type(dialog, kCodes, 1, 1, "7");
                               Type(dialog, kMaskPane, 1, kType, "Number");
                               EXPECT_EQ(IsWindowVisible(GetDlgItem(dialog, kCodes)), hasCodes);
                               Press(dialog, IDOK);
                           }));
        EXPECT_TRUE(style.style & zve::MASK_SPINS);
        EXPECT_EQ((style.style & zve::MASK_CODE_TABLE) != 0, hasCodes);
    }
    EXPECT_TRUE(answers.shown().empty()) << answers.shown()[0].text;
}

TEST_F(ColumnSheet, TriesAlsoWhetherAFullMaskLeadsOn) {
    constexpr int kAutoSkip = 4;
    PZV_EDITSTYLE style{.style = kEditMaskStyle, .format = "##", .type = int(zve::Type::String)};
    During([&] { return pdoColEditMaskDialog(app->frameWindow, "Masks", style, {}); },
           [&](HWND dialog) {
               const HWND field = GetDlgItem(dialog, kTest);
               for (const bool skips : {false, true}) {
                   SetFocus(field);
                   kxvmEditMaskSetValue(field, "");
                   TypeText("12");
                   EXPECT_EQ(GetFocus() != field, skips);
                   Toggle(dialog, kMaskPane, kAutoSkip);
               }
           });
}

TEST_F(ColumnSheet, AHostKeepsMasksUnderNamesOfItsOwn) {
    enum { kType = 1, kFocusRectangle = 3 };
    const MessageBoxAnswers answers;
    PZV_EDITSTYLE style{.style = kEditStyle, .name = "Phone", .focusRectangle = true};
    std::vector<std::string> asked;
    const auto edit = [&](bool isEditable, const std::function<void(HWND)>& act) {
        const auto isFree = [&](const std::string& name) { return asked.push_back(name), name != "Phone"; };
        return During(
            [&] {
                return pdoColEditMaskDialog(app->frameWindow, "Masks", style, {isEditable, isFree});
            },
            act);
    };
    EXPECT_TRUE(edit(true, [](HWND dialog) {
        EXPECT_EQ(GetDlgItemText(dialog, kMask), "XXXXXXXXXXXXXXXXXXXX");
        Toggle(dialog, kMaskPane, kFocusRectangle);
        Type(dialog, kMaskPane, 1, kType, "Date");
        EXPECT_EQ(GetDlgItemText(dialog, kMask), "mm/dd/yy");
        Press(dialog, IDOK);
        EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kName));
        SetDlgItemText(dialog, kName, "Day");
        SetDlgItemText(dialog, kMask, "");
        Press(dialog, IDOK);
        SetDlgItemText(dialog, kMask, "yyyy");
        Picture(dialog, "host_mask");
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(asked, (std::vector<std::string>{"Phone", "Day", "Day"}));
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].caption, "Masks");
    const PZV_EDITSTYLE expected{.style = kEditMaskStyle,
                                 .format = "yyyy",
                                 .name = "Day",
                                 .focusRectangle = true,
                                 .type = int(zve::Type::Date)};
    EXPECT_EQ(style, expected);
    EXPECT_TRUE(edit(false, [](HWND dialog) {
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, kName)));
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(style, expected);
    EXPECT_EQ(asked.size(), 3u);
}

TEST_F(ColumnSheet, StoresASpinRangeThatEveryCountryReads) {
    enum { kSpin = 5, kLowest = 9, kHighest };
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "Edit Mask");
        Toggle(page, kMaskPane, kSpin);
        Type(page, kMaskPane, 1, kLowest, "1,5");
        Type(page, kMaskPane, 1, kHighest, "1.000");
        std::string shown;
        zveGetItemString(GetDlgItem(page, kMaskPane), 1, kLowest, &shown);
        EXPECT_EQ(shown, "1,5");
        kxvmEditMaskStep(GetDlgItem(page, kTest), -1);
        EXPECT_EQ(kxvmEditMaskGetValue(GetDlgItem(page, kTest)), "1.50");
        PressSheet(sheet, PSBTN_OK);
    });
    zve::setFormatSettings(before);
    EXPECT_EQ(value("salary", "editmask.spinrange"), "1.5~1000");
}

TEST_F(ColumnSheet, StoresCodesThatEveryCountryReads) {
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    const MessageBoxAnswers answers;
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "DropDownList");
        Type(page, kCodes, 1, 1, "High");
        Type(page, kCodes, 1, 2, "60.000");
        Press(page, kAdd);
        Type(page, kCodes, 2, 1, "Low");
        Type(page, kCodes, 2, 2, "little");
        PressSheet(sheet, PSBTN_OK);
        ASSERT_TRUE(IsWindowVisible(sheet));
        Type(page, kCodes, 2, 2, "1.234,5");
        PressSheet(sheet, PSBTN_OK);
    });
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*painter, chosen, &Control(*painter, "salary")};
    const std::string shown = pzvTellValue(item, rowOf(item, "Values"));
    zve::setFormatSettings(before);
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "'little' can't be a value of the column.");
    EXPECT_NE(Written(*painter).find("High\t60000/Low\t1234.5/"), std::string::npos);
    EXPECT_EQ(shown, "High\t60000/Low\t1234,5/");
}

TEST_F(ColumnSheet, LeadsToTheCodeWithoutADisplayValue) {
    const MessageBoxAnswers answers;
    press("emp_name", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "Radio Buttons");
        Type(page, kCodes, 1, 1, "Adult");
        Press(page, kAdd);
        Press(page, kAdd);
        Type(page, kCodes, 3, 1, "Student");
        PressSheet(sheet, PSBTN_OK);
        ASSERT_TRUE(IsWindowVisible(sheet));
        TypeText("Child");
        PressSheet(sheet, PSBTN_OK);
    });
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "Display values must be entered.");
    EXPECT_NE(Written(*painter).find("Adult\tAdult/Child\tChild/Student\tStudent/"), std::string::npos);
}

TEST_F(ColumnSheet, StoresStatesOfACheckBoxThatEveryCountryReads) {
    enum { kOn = 6, kOff };
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    const MessageBoxAnswers answers;
    press("salary", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane);
        Choose(page, kStyle, "Check Box");
        Type(page, kCheckBoxPane, 1, kOn, "1,5");
        Type(page, kCheckBoxPane, 1, kOff, "little");
        PressSheet(sheet, PSBTN_OK);
        ASSERT_TRUE(IsWindowVisible(sheet));
        Type(page, kCheckBoxPane, 1, kOff, "1.000");
        PressSheet(sheet, PSBTN_OK);
    });
    EXPECT_EQ(value("salary", "checkbox.on"), "1.5");
    EXPECT_EQ(value("salary", "checkbox.off"), "1000");
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*painter, chosen, &Control(*painter, "salary")};
    const PZV_PROPERTY& on = rowOf(item, "Checkbox.on");
    EXPECT_EQ(pzvTellValue(item, on), "1,5");
    EXPECT_TRUE(on.more.set(item, on, "2,25"));
    EXPECT_FALSE(on.more.set(item, on, "much"));
    zve::setFormatSettings(before);
    EXPECT_EQ(value("salary", "checkbox.on"), "2.25");
    ASSERT_GE(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "'little' can't be a value of the column.");
}

// Every kind of quote, and the letter that stands before quotes in the object's source.
TEST_F(ColumnSheet, KeepsAValidationLetterByLetter) {
    const std::string rule = "salary > 0 and emp_name <> \"O'Brien~~\"";
    const std::string message = "'\"' + emp_name + '\" isn~'t paid'";
    const std::string before = Written(*painter);
    MessageBoxAnswers answers;
    press("salary", "Format", [&](HWND sheet) {
        SendMessage(sheet, PSM_SETCURSEL, 2, 0);
        const HWND page = Holder(sheet, expression::kText);
        SetDlgItemText(page, expression::kText, "salary >");
        SetDlgItemText(page, validation::kMessage, "1 + 1");
        Press(page, expression::kVerify);
        SetDlgItemText(page, expression::kText, rule);
        PressSheet(sheet, PSBTN_OK);
        ASSERT_TRUE(IsWindowVisible(sheet));
        SetDlgItemText(page, validation::kMessage, message);
        Press(page, expression::kVerify);
        Picture(sheet, "column_validation");
        PressSheet(sheet, PSBTN_OK);
    });
    ASSERT_EQ(answers.shown().size(), 3u) << "nothing is said of a message whose rule is wrong";
    EXPECT_EQ(answers.shown()[1].text, "Validation message must result in a string.");
    EXPECT_EQ(answers.shown()[2].text, "Expression is valid.");
    const int number = Control(*painter, "salary").number("id");
    const auto written = zveCompile(Written(*painter));
    const zve::Element& column = *written->object.tableColumn(number);
    EXPECT_EQ(column.value("validation"), rule);
    EXPECT_EQ(column.value("validationmsg"), message);
    zveDestroyObject(written);
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);
}

// A value from the list that drops down in a cell.
std::vector<std::string> ListOf(HWND grid, int column) {
    const auto list =
        reinterpret_cast<HWND>(zveSendMessage(grid, ZVEM_CHILD, static_cast<WPARAM>(column), 0));
    std::vector<std::string> rows(static_cast<std::size_t>(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0)));
    for (long row = 1; std::string & text : rows) zveGetItemString(list, row++, 1, &text);
    return rows;
}

TEST_F(ColumnSheet, OffersObjectsAndTheirColumns) {
    const MessageBoxAnswers answers;
    press("emp_name", "EditStyle", [&](HWND sheet) {
        const HWND page = Holder(sheet, kEditPane), pane = GetDlgItem(page, kChildPane);
        Choose(page, kStyle, "DropDownZevoform");
        const std::vector<std::string> objects = ListOf(pane, 1);
        EXPECT_TRUE(std::ranges::is_sorted(objects));
        EXPECT_EQ(std::ranges::count(objects, "employee_list"), 1);
        Type(page, kChildPane, 1, 1, "employee_list");
        const std::vector<std::string> columns = ListOf(pane, 2);
        EXPECT_EQ(columns, ListOf(pane, 3));
        EXPECT_EQ(std::ranges::count(columns, "salary"), 1);
        EXPECT_EQ(std::ranges::count(columns, "salary_total"), 1);
        Type(page, kChildPane, 1, 2, "emp_name");
        Type(page, kChildPane, 1, 3, "emp_id");
        Picture(sheet, "column_child");
        PressSheet(sheet, PSBTN_OK);
    });
    EXPECT_TRUE(answers.shown().empty());
    EXPECT_EQ(value("emp_name", "ddzv.name"), "employee_list");
    EXPECT_EQ(value("emp_name", "ddzv.datacolumn"), "emp_id");
}

TEST_F(ColumnSheet, ListsWhatTheColumnsSay) {
    using column_specifications::kGrid;
    enum { kInitial = 3, kRuleCell };
    constexpr long kSalary = 7;
    const PZV_COMMAND* command = pzvFindCommand(IDM_COLUMN_LIST);
    const auto run = [&] { command->run(*painter, {IDM_COLUMN_LIST}); };
    const MessageBoxAnswers answers;
    During(run, [](HWND dialog) { Press(dialog, IDOK); });
    EXPECT_FALSE(painter->undoStack->CanUndo());
    During(run, [&](HWND dialog) {
        std::string type;
        zveGetItemString(GetDlgItem(dialog, kGrid), 2, 2, &type);
        EXPECT_EQ(type, "char(50)");
        Type(dialog, kGrid, kSalary, kInitial, "100");
        Type(dialog, kGrid, kSalary, kRuleCell, "salary >");
        Picture(dialog, "column_list_dialog");
        Press(dialog, IDOK);
        ASSERT_TRUE(IsWindowVisible(dialog));
        Type(dialog, kGrid, kSalary, kRuleCell, "salary > 0");
        Press(dialog, IDOK);
    });
    EXPECT_EQ(answers.shown().size(), 1u);
    painter->companionMode = true;
    During(run, [&](HWND dialog) {
        std::string name;
        zveGetItemString(GetDlgItem(dialog, kGrid), kSalary, 1, &name);
        EXPECT_EQ(name, "salary") << "reports look at their columns";
        Picture(dialog, "companion_columns");
    });
    painter->companionMode = false;
    const PZV_TABLECOLUMN& column = painter->object->table.columns[kSalary - 1];
    EXPECT_EQ(column.initial, "100");
    EXPECT_EQ(column.validation, "salary > 0");
    painter->undoStack->Undo();
    EXPECT_FALSE(painter->undoStack->CanUndo());
}

// From the row of the paper size.
TEST_F(ColumnSheet, ThePrintPageOpensFromThePropertyView) {
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*painter, chosen};
    const std::vector<const PZV_PROPERTY*> rows = pzvPropertiesOf(item);
    const auto row = std::ranges::find(rows, "Print.Paper.Size", &PZV_PROPERTY::name);
    const auto open = [&] { return (*row)->more.press(item, painter->designWindow); };
    During(open, [](HWND sheet) { PressSheet(sheet, PSBTN_OK); });
    EXPECT_FALSE(painter->undoStack->CanUndo());
    During(open, [](HWND sheet) {
        const int kAcross = 124;
        SetDlgItemText(Holder(sheet, kAcross), kAcross, "2");
        PressSheet(sheet, PSBTN_OK);
    });
    const ZVE_PRINTSETTINGS print = zveGetObjectSettings(painter->object->source.get()).print;
    EXPECT_EQ(print.columns, 2);
    EXPECT_GT(print.columnWidth, 0);
}

TEST_F(ColumnSheet, LabelsAreSetUpInOneDialog) {
    PZV_PAINTER* labels = open("customer_labels");
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*labels, chosen};
    const std::vector<const PZV_PROPERTY*> rows = pzvPropertiesOf(item);
    const auto row = std::ranges::find(rows, "redoLabel.Name", &PZV_PROPERTY::name);
    const auto edit = [&](const std::function<void(HWND)>& act) {
        During([&] { return (*row)->more.press(item, labels->designWindow); }, act);
        return zveGetObjectSettings(labels->object->source.get()).label;
    };
    const std::string before = Written(*labels);
    const ZVE_LABELSETTINGS present = edit([](HWND dialog) { Press(dialog, IDOK); });
    EXPECT_EQ(Written(*labels), before);
    const ZVE_LABELSETTINGS changed = edit([](HWND dialog) {
        const int kDown = 161;
        SetDlgItemText(dialog, kDown, "4");
        Picture(dialog, "labels");
        Press(dialog, IDOK);
    });
    EXPECT_EQ(changed.rows, 4);
    EXPECT_EQ(changed.width, present.width);
    labels->undoStack->Undo();
    EXPECT_EQ(Written(*labels), before);
}

TEST_F(ColumnSheet, AHostThatKnowsNoKindHearsWhichOneWasChosen) {
    const MessageBoxAnswers answers;
    const auto format = During([&] { return shFormatDlg(app->frameWindow, "Formats"); },
                               [&](HWND dialog) {
                                   SetDlgItemText(dialog, display_format::kFormat, "#,##0;[RED]-#,##0");
                                   SetDlgItemText(dialog, display_format::kSample, "-5");
                                   Press(dialog, display_format::kTest);
                                   Picture(dialog, "formats");
                                   Choose(dialog, display_format::kType, "date");
                                   EXPECT_EQ(GetWindowText(dialog), "Display Date Formats");
                                   SetDlgItemText(dialog, display_format::kFormat, "yyyy-mm");
                                   SetDlgItemText(dialog, display_format::kSample, "13/31/2020");
                                   Press(dialog, display_format::kTest);
                                   EXPECT_EQ(GetDlgItemText(dialog, display_format::kResult), "");
                                   Press(dialog, IDOK);
                               });
    EXPECT_EQ(format, "d,yyyy-mm");
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "Month does not fall into proper range.");
}

TEST_F(ColumnSheet, CommandsOfTheHostFormatAndReckonWithTheSelection) {
    painter = open("employee_list");
    const auto choose = [&](unsigned command, const std::function<void(HWND)>& act) {
        bool isEnabled = false;
        During(
            [&] {
                isEnabled = ChooseMenuCommand(app->frameWindow, command);
                PumpMessages();
            },
            act);
        return isEnabled;
    };
    Click(*painter, "emp_name_t");
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_DISPLAY_FORMAT));
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_FUNCTION));
    Click(*painter, "salary");
    const MessageBoxAnswers answers;
    EXPECT_TRUE(choose(IDM_DISPLAY_FORMAT, [&](HWND dialog) {
        EXPECT_EQ(GetWindowText(dialog), "Display Number Formats");
        EXPECT_EQ(GetDlgItemText(dialog, display_format::kFormat), value("salary", "format"));
        SetDlgItemText(dialog, display_format::kFormat, "[nonsense]");
        Press(dialog, IDOK);
        ASSERT_TRUE(IsWindowVisible(dialog));
        SetDlgItemText(dialog, display_format::kFormat, "0.0%");
        Picture(dialog, "number_formats");
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(value("salary", "format"), "0.0%");
    for (const char* other : {"salary_total", "hire_date"}) {
        SCOPED_TRACE(other);
        Click(*painter, "emp_name_t");
        Click(*painter, other);
        Click(*painter, "salary", MK_CONTROL);
        const std::string before = Written(*painter);
        EXPECT_TRUE(choose(IDM_DISPLAY_FORMAT, [&](HWND dialog) {
            EXPECT_EQ(GetDlgItemText(dialog, display_format::kFormat), "") << "they have several";
            Press(dialog, IDOK);
        }));
        EXPECT_EQ(Written(*painter), before);
    }
    EXPECT_TRUE(choose(IDM_FUNCTION, [](HWND dialog) {
        constexpr int kMax = 4;
        SendDlgItemMessage(dialog, tool_function::kFunctions, LB_SETCURSEL, kMax, 0);
        Picture(dialog, "functions");
        Press(dialog, IDOK);
    }));
    EXPECT_NE(Written(*painter).find("max(salary for "), std::string::npos);
}

TEST_F(ColumnSheet, ANewFormatIsOfferedEverywhere) {
    const MessageBoxAnswers answers;
    press("salary", "Format", [&](HWND sheet) {
        const HWND page = Holder(sheet, display_format::kSample);
        const auto add = [&](const char* name, const char* format) {
            SetDlgItemText(page, display_format::kFormat, format);
            SetDlgItemText(page, display_format::kName, name);
            Press(page, display_format::kAdd);
        };
        add("Cents", "0.00 c");
        add("cents", "0.0");
        add("Red", "[nonsense]");
        add("In bars", "'|'0'|'");
    });
    EXPECT_EQ(answers.shown().size(), 2u) << "a name that is taken, and a format that is none";
    EXPECT_EQ(value("salary", "format"), "#,##0.00") << "the sheet was cancelled";
    const std::string offered = shGetFormats(app->frameWindow, "Formats", int(zve::Type::Number));
    EXPECT_TRUE(offered.starts_with("Items=General|")) << offered;
    EXPECT_NE(offered.find("|Cents\tValues=[general]|"), std::string::npos) << offered;
    EXPECT_TRUE(offered.ends_with("|0.00 c")) << offered;
    EXPECT_EQ(choices("salary", "Format").back(), "In bars\t'|'0'|'");
}

TEST_F(ColumnSheet, TriesAValueAsThePersonWritesIt) {
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    press("salary", "Format", [&](HWND sheet) {
        const HWND page = Holder(sheet, display_format::kSample);
        SetDlgItemText(page, display_format::kFormat, "#,##0.00");
        SetDlgItemText(page, display_format::kSample, "1234,5");
        Press(page, display_format::kTest);
        EXPECT_EQ(GetDlgItemText(page, display_format::kResult), "1.234,50");
    });
    zve::setFormatSettings(before);
}

// Quotes of both kinds, and the letter that stands before them in assignments.
TEST_F(ColumnSheet, AHostMovesFormatAndValidationOfARunningColumn) {
    const MessageBoxAnswers answers;
    const HWND running = CreateWindowEx(0, "kxzv90", "zvo(column_fields)", WS_CHILD, 0, 0, 100, 100,
                                        app->frameWindow, nullptr, nullptr, nullptr);
    EXPECT_EQ(pzvDescribeValidation(running, "initial"), PZV_VALIDATION());
    const PZV_VALIDATION validation{"initial <> \"O'Brien~~\"", "'\"' + initial + '\" isn~'t it'"};
    EXPECT_TRUE(pzvModifyValidation(running, "initial", validation));
    EXPECT_EQ(pzvDescribeValidation(running, "#3"), validation);
    EXPECT_TRUE(pzvModifyFormat(running, "#3", "'~' @'"));
    EXPECT_EQ(pzvDescribeFormat(running, "initial"), "'~' @'");
    EXPECT_EQ(zveModify(running, "initial.format=\"@~t'@@'\""), "");
    EXPECT_EQ(pzvDescribeFormat(running, "initial"), "@");
    EXPECT_TRUE(pzvModifyFormat(running, "initial", "(@)"));
    EXPECT_EQ(zveDescribe(running, "initial.format"), "\"(@)\t'@@'\"");
    EXPECT_FALSE(pzvModifyFormat(running, "nobody", "@"));
    EXPECT_EQ(answers.shown().size(), 2u) << "the reason and the assignment";
    DestroyWindow(running);
}

TEST_F(ColumnSheet, AHostMovesTheEditStyleOfARunningColumn) {
    const MessageBoxAnswers answers;
    const Running running("employee_list");
    for (PZV_EDITSTYLE style : kStyles) {
        SCOPED_TRACE(style.style);
        style.name = "5\" or 'so' ~";
        if (style.style & (kDropDownListStyle | kRadioButtonsStyle)) style.values = "O'Neil\t1/~\"B\"\t2/";
        EXPECT_TRUE(pzvModifyEditStyle(running.control, "#2", style, "(@)"));
        style.columnName = "emp_name";
        style.type = int(zve::Type::String);
        style.focusRectangle |= !(style.style & (kEditStyle | kEditMaskStyle));  // others can't be without
        EXPECT_EQ(pzvDescribeEditStyle(running.control, "emp_name"), style);
        EXPECT_EQ(pzvDescribeFormat(running.control, "emp_name"), "(@)");
    }
    EXPECT_TRUE(answers.shown().empty());
    EXPECT_FALSE(pzvModifyEditStyle(running.control, "nobody", kStyles[0], "(@)"));
    EXPECT_EQ(answers.shown().size(), 2u) << "the reason and the assignment";
}

// What the host's control shows is changed by Apply and OK, and by nothing else.
TEST_F(ColumnSheet, AHostShowsThePagesOfARunningColumn) {
    const MessageBoxAnswers answers;
    const Running running("employee_list");
    const HWND control = running.control;
    EXPECT_FALSE(pzvRunningColumn(control, "emp_name_t", "Staff"));
    const auto field = pzvRunningColumn(control, "salary_total", "Staff");
    ASSERT_TRUE(field);
    EXPECT_TRUE(zve::isNumeric(static_cast<zve::Type>(field->draft.type)));
    const auto column = pzvRunningColumn(control, "salary", "Staff");
    ASSERT_TRUE(column);
    PZV_COLUMNDRAFT& draft = column->draft;
    int applied = 0;
    PZV_SHEET<PZV_EDITSTYLEPAGE> style{.record = pzvEditStylePage(draft), .apply = [&](const auto&) {
                                           ++applied;
                                           return pzvModifyEditStyle(control, "salary", draft.style,
                                                                     draft.format);
                                       }};
    PZV_SHEET<PZV_FORMATPAGE> format{.record = {.draft = &draft}, .apply = [&](const auto&) {
                                         ++applied;
                                         return pzvModifyFormat(control, "salary", draft.format);
                                     }};
    PZV_SHEET<PZV_VALIDATIONPAGE> validation{.record = {.draft = &draft}, .apply = [&](const auto&) {
                                                 ++applied;
                                                 return pzvModifyValidation(control, "salary",
                                                                            *draft.validation);
                                             }};
    const PROPSHEETPAGE pages[] = {
        forms::PageOf(PZV_EDITSTYLEPAGEID, "Edit Style", PZV_PropColEditStyleProc, style),
        forms::PageOf(PZV_FORMATPAGEID, "Format", PZV_PSXfmtdDlgProc, format),
        forms::PageOf(PZV_VALIDATIONPAGEID, "Validation", PZV_PSXvalDlgProc, validation)};
    PROPSHEETHEADER sheet;
    sheet.hwndParent = running.parent();
    sheet.pszCaption = "salary";
    sheet.ppsp = pages;
    During([&] { return PropertySheet(sheet); },
           [&](HWND dialog) {
               Choose(Holder(dialog, kEditPane), kStyle, "Edit Mask");
               PressSheet(dialog, PSBTN_APPLYNOW);
               EXPECT_EQ(pzvDescribeEditStyle(control, "salary").format, "###,###.00");
               SendMessage(dialog, PSM_SETCURSEL, 2, 0);
               const HWND page = Holder(dialog, expression::kText);
               SetFocus(GetDlgItem(page, expression::kText));
               TypeText("nobody < ");
               Press(page, expression::kVerify);
               SetDlgItemText(page, expression::kText, "salary > dept_id");
               Picture(dialog, "running_column");
               PressSheet(dialog, PSBTN_OK);
           });
    EXPECT_EQ(applied, 2) << "of each page that was changed";
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].caption, "Staff");
    EXPECT_EQ(pzvDescribeValidation(control, "salary").rule, "salary > dept_id");
}

TEST_F(ColumnSheet, HasOneFormatPageForAComputedField) {
    press("monthly_c", "Format", [&](HWND sheet) {
        EXPECT_FALSE(Holder(sheet, kEditPane));
        SetDlgItemText(Holder(sheet, display_format::kSample), display_format::kFormat, "(@@@)");
        PressSheet(sheet, PSBTN_OK);
    });
}

TEST_F(ColumnSheet, APasswordHidesWhatItShows) {
    const auto toggle = [&] {
        press("emp_name", "EditStyle", [&](HWND sheet) {
            const HWND page = Holder(sheet, kEditPane);
            MouseClick(GetDlgItem(page, kEditPane), 260, 91);
            PressSheet(sheet, PSBTN_OK);
        });
    };
    toggle();
    EXPECT_EQ(value("emp_name", "format"), "'*****';'*****'");
    toggle();
    EXPECT_EQ(value("emp_name", "format"), "[general]");
}

TEST_F(ColumnSheet, KeepsANamedStyleInTheCatalogue) {
    MessageBoxAnswers answers;
    app->transaction = nullptr;
    kxdtsSetStandardLogin({.database = folder / "catalogue.db"});
    press("emp_name", "Edit.Name", [&](HWND dialog) {
        Press(dialog, IDOK);
        SetDlgItemText(dialog, kName, "Amount");
        Press(dialog, IDOK);
        ASSERT_TRUE(IsWindowVisible(dialog));
        SetDlgItemText(dialog, kName, "Short");
        Choose(dialog, kStyle, "Check Box");
        Choose(dialog, kStyle, "Edit");
        Type(dialog, kEditPane, 1, 1, "5");
        Picture(dialog, "named_style");
        Press(dialog, IDOK);
    });
    ASSERT_EQ(answers.shown().size(), 2u);
    EXPECT_EQ(answers.shown()[0].text, "Need edit style name.");
    EXPECT_EQ(answers.shown()[1].text, "Edit style already exist.");
    EXPECT_EQ(app->transaction, nullptr) << "it was connected for the dialog only";
    kxdtsSetStandardLogin({});
    EXPECT_EQ(value("emp_name", "edit.name"), "Short");
    const auto kept = kxvmGetEditStyle(database, "Short");
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->limit, 5);
}

TEST_F(ColumnSheet, AHostKeepsANamedStyleInTheCatalogue) {
    const MessageBoxAnswers answers;
    const auto define = [&](const char* name, const std::function<void(HWND)>& act) {
        return During([&] { return pdxColEditStyleDialog(app->frameWindow, "Styles", name); }, act);
    };
    EXPECT_EQ(define("Code",
                     [](HWND dialog) {
                         Type(dialog, kEditPane, 1, 1, "5");
                         Press(dialog, IDOK);
                     }),
              "Code");
    EXPECT_EQ(define("Code", [](HWND dialog) { Press(dialog, IDCANCEL); }), std::nullopt);
    EXPECT_EQ(define("", [](HWND dialog) { Press(dialog, IDOK); }), std::nullopt);
    const auto kept = kxvmGetEditStyle(database, "Code");
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->limit, 5);
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].caption, "Styles");
    for (const auto& [name, before] : KX_EDITSTYLECATALOG(kxvmLoadEditStyleCatalog(database))) {
        EXPECT_EQ(define(name.c_str(), [](HWND dialog) { Press(dialog, IDOK); }), name);
        EXPECT_EQ(kxvmGetEditStyle(database, name), before);
    }
}

TEST_F(ColumnSheet, TheCatalogueKeepsEveryKindOfStyle) {
    for (PZV_EDITSTYLE style : kStyles) {
        style.name = std::to_string(style.style);
        ASSERT_TRUE(kxvmSaveEditStyle(database, pzvDefinitionOf(style, true))) << database.errorText;
        const auto kept = kxvmGetEditStyle(database, style.name);
        ASSERT_TRUE(kept);
        EXPECT_EQ(pzvCellsOf(*kept), pzvCellsOf(style)) << std::hex << style.style;
    }
}

}  // namespace
