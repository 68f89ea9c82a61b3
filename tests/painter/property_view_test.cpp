// The property view in its place in the program.
#include "control/control.h"
#include "dialogs/columns/expression_parts.h"
#include "engine/format/display_format.h"
#include "host/commands.h"
#include "host/frame/program.h"
#include "host/testing_propertyview.h"
#include "propmodel/session.h"
#include "runtime/runtime.h"
#include "tests/host/made_up_object.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"

namespace {

// ZEVOFORM_PICTURES names the folder in which to keep the picture.
TEST_F(ProgramTest, ShowsAnObjectWithEveryKindOfProperty) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);

    EventLog log;
    const KX_TYPELIST types{MakeObjectWithAllKinds("salary_t", log)};
    const auto publisher = painter->registry->QueryService<IKX_Publisher>();
    publisher->Publish(nullptr, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
    PumpMessages();
    EXPECT_GT(types.front().use_count(), 1) << "no view keeps the object";
    if (const char* folder = std::getenv("ZEVOFORM_PICTURES")) {
        EXPECT_TRUE(SaveWindowPicture(app->frameWindow, std::string(folder) + "/program-properties.png"));
    }
    EXPECT_TRUE(close());
    EXPECT_EQ(types.front().use_count(), 1) << "the view has gone and keeps the object";
}

HWND PropertyViewIn(HWND parent, std::string_view row = "Tag") {
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (!IsRectEmpty(PropertyRowRect(window, row))) return window;
        if (const HWND found = PropertyViewIn(window, row)) return found;
    }
    return nullptr;
}

struct Lists final : IKX_Subscriber {
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM) override {
        if (event == KXPL_LIST) shown = reinterpret_cast<KX_LISTREQUEST*>(wParam)->list;
        return S_OK;
    }
    std::shared_ptr<IKX_PropertyList> shown;
};

TEST_F(ProgramTest, ShowsWhatAHostSetsThroughAProperty) {
    Lists lists;
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvPublisherOf(*painter).Subscribe(&lists);
    Click(*painter, "emp_name");
    ASSERT_TRUE(lists.shown);
    const auto type = PZV_PROPERTYSESSION::of(*painter).typeOf(Control(*painter, "emp_name").id);
    const auto set = [&](std::string_view property, std::string_view value) {
        return dynamic_cast<IMT_VariableModify&>(*type->GetVariable(property)).SetValue(value);
    };
    EXPECT_EQ(lists.shown->FindEntry("Tag")->GetValue(), "");
    ASSERT_EQ(set("Tag", "host's"), S_OK);
    EXPECT_EQ(lists.shown->FindEntry("Tag")->GetValue(), "host's");
    EXPECT_FALSE(lists.shown->FindEntry("ddlb.Sorted"));
    ASSERT_EQ(set("EditStyle", "2"), S_OK);
    EXPECT_TRUE(lists.shown->FindEntry("ddlb.Sorted"));
    pzvPublisherOf(*painter).Unsubscribe(&lists);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, SeveralControlsShowOnlyWhatAllOfThemCanBeGiven) {
    Lists lists;
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    pzvPublisherOf(*painter).Subscribe(&lists);
    Click(*painter, "dept_name");
    ASSERT_TRUE(lists.shown);
    EXPECT_TRUE(lists.shown->FindEntry("EditStyle"));
    EXPECT_FALSE(lists.shown->FindEntry("X")->IsEnabled());
    for (const char* other : {"dept_id", "dept_name_t"}) {
        SCOPED_TRACE(other);
        Click(*painter, "dept_name");
        Click(*painter, other, MK_CONTROL);
        for (const char* row : {"EditStyle", "Edit.Name", "SampleFormat"})
            EXPECT_FALSE(lists.shown->FindEntry(row)) << row;
        ASSERT_TRUE(lists.shown->FindEntry("X"));
        EXPECT_FALSE(lists.shown->FindEntry("X")->IsEnabled()) << "fields stand in columns of the grid";
        EXPECT_TRUE(lists.shown->FindEntry("Y")->IsEnabled());
    }
    pzvPublisherOf(*painter).Unsubscribe(&lists);
    EXPECT_TRUE(close());
}

constexpr int kRoomForAllRows = 2400;

TEST_F(ProgramTest, OffersTheFormatsOfAColumnForItAlone) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    MoveWindow(app->frameWindow, 0, 0, 1000, kRoomForAllRows, true);
    PumpMessages();
    const auto choosesFormat = [&] {
        const std::string before(Control(*painter, "hire_date").value("format"));
        const HWND view = PropertyViewIn(document);
        const RECT row = PropertyRowRect(view, "Format");
        MouseClick(view, row.right - 60, (row.top + row.bottom) / 2);
        for (const int key : {VK_F1 + 3, int(VK_DOWN), int(VK_DOWN), int(VK_RETURN)}) KeyPress(key);
        return Control(*painter, "hire_date").value("format") != before;
    };
    Click(*painter, "hire_date");
    Click(*painter, "emp_name", MK_CONTROL);
    EXPECT_FALSE(choosesFormat()) << "names have others";
    Click(*painter, "title_t");
    Click(*painter, "hire_date");
    EXPECT_TRUE(choosesFormat());
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, SeveralControlsOpenTheExpressionThatOneOfThemHas) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    MoveWindow(app->frameWindow, 0, 0, 1000, kRoomForAllRows, true);
    PumpMessages();
    const PZV_CONTROL& salary = Control(*painter, "salary");
    const std::string expression(salary.expression("color"));
    ASSERT_FALSE(expression.empty());
    for (const char* other : {"emp_name", "title_t"}) {
        SCOPED_TRACE(other);
        Click(*painter, "status_t");
        Click(*painter, other);
        Click(*painter, "salary", MK_CONTROL);
        const HWND view = PropertyViewIn(document);
        const RECT row = PropertyRowRect(view, "Color");
        std::string shown;
        During([&] { return MouseClick(view, row.right - 10, (row.top + row.bottom) / 2), 0; },
               [&shown](HWND dialog) {
                   shown = GetDlgItemText(dialog, expression::kText);
                   Press(dialog, IDOK);
               });
        EXPECT_EQ(shown, expression);
        EXPECT_EQ(salary.expression("color"), expression);
        EXPECT_EQ(Control(*painter, other).expression("color"), "") << "the person only looked at it";
    }
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, WhoLeavesAPropertysListAsItOpenedChangesNothing) {
    PZV_PAINTER* painter = open("order_entry");
    ASSERT_TRUE(painter);
    MoveWindow(app->frameWindow, 0, 0, 1000, kRoomForAllRows, true);
    PumpMessages();
    const auto looks = [&] {
        const HWND view = PropertyViewIn(document);
        const RECT row = PropertyRowRect(view, "Pointer");
        MouseClick(view, row.left + 40, (row.top + row.bottom) / 2);
        for (const int key : {VK_F1 + 3, int(VK_TAB)}) KeyPress(key);
        PumpMessages();
    };
    Click(*painter, "p_truck");
    looks();
    EXPECT_FALSE(painter->undoStack->CanUndo());

    const auto picture = PZV_PROPERTYSESSION::of(*painter).typeOf(Control(*painter, "p_truck").id);
    ASSERT_EQ(dynamic_cast<IMT_VariableModify&>(*picture->GetVariable("Pointer")).SetValue("Cross!"), S_OK);
    Click(*painter, "b_next", MK_CONTROL);
    looks();
    EXPECT_EQ(Control(*painter, "p_truck").value("pointer"), "Cross!") << "the others have none";
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, TellsWhyAValueIsRefusedAlsoWhenAClickIntoTheLayoutEndsIt) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    MoveWindow(app->frameWindow, 0, 0, 1000, kRoomForAllRows, true);
    PumpMessages();
    Click(*painter, "title_t");
    const HWND view = PropertyViewIn(document);
    const RECT row = PropertyRowRect(view, "Width");
    MouseClick(view, row.right - 60, (row.top + row.bottom) / 2);
    TypeText("12a");
    Click(*painter, "emp_name");
    EXPECT_EQ(host::ActiveDocument()->message, "Type a number.");
    Click(*painter, "title_t");
    EXPECT_EQ(host::ActiveDocument()->message, "Ready");
}

TEST_F(ProgramTest, UndoesTheLastStepFromAFieldInWhichNothingIsTyped) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "title_t");
    const HWND view = PropertyViewIn(document);
    ASSERT_TRUE(view);
    const RECT tag = PropertyRowRect(view, "Tag");
    MouseClick(view, tag.right - 60, (tag.top + tag.bottom) / 2);
    TypeText("mine");
    KeyPress(VK_RETURN);
    ASSERT_EQ(Control(*painter, "title_t").value("tag"), "mine");
    KeyPress('Z', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(Control(*painter, "title_t").value("tag"), "");
    TypeText("other");
    KeyPress('Z', MK_CONTROL);
    PumpMessages();
    EXPECT_FALSE(painter->undoStack->CanUndo()) << "what is being typed is taken back in its field";
    EXPECT_TRUE(painter->undoStack->CanRedo());
}

TEST_F(ProgramTest, AFontsSizeIsTypedAlsoRightAfterAProperty) {
    const PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "title_t");
    const HWND view = PropertyViewIn(document);
    const RECT tag = PropertyRowRect(view, "Tag");
    MouseClick(view, tag.right - 60, (tag.top + tag.bottom) / 2);
    // Until they know what can be done, nobody gets into the toolbars' boxes.
    while (!host::ActiveDocument()->toolbar.isKnown) PumpMessages();
    // The size stands beside the text, by whose width it goes.
    const HWND text = kxsysGetToolbarControl(app, document, IDM_TOOLBAR_TEXTBOX);
    RECT place;
    GetWindowRect(text, &place);
    POINT size{place.left + static_cast<int>(1.95 * (place.right - place.left)),
               (place.top + place.bottom) / 2};
    ScreenToClient(GetParent(text), &size);
    MouseClick(GetParent(text), size.x, size.y);
    KeyPress(VK_CONTROL);  // comes before the letter
    KeyPress('A', MK_CONTROL);
    TypeText("23");
    KeyPress(VK_RETURN);
    PumpMessages();
    EXPECT_EQ(Control(*painter, "title_t").value("font.height"), "-23");
    EXPECT_NE(Control(*painter, "emp_name").value("font.height"), "-23");
}

TEST_F(ProgramTest, TheStatusBarTellsABandsHeightAsItsPropertiesDo) {
    const PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    MouseClick(painter->surface, 300, kxDrawGetSectionPlaces(painter->surface)[0].end + 5);
    PumpMessages();
    EXPECT_EQ(host::ActiveDocument()->status.panes[3].text, "h: 0.667") << "pixels are coarser";
}

TEST_F(ProgramTest, TheEndOfAnAxisIsTypedAsThePersonsCountryWritesIt) {
    PZV_PAINTER* painter = open("sales_graph");
    ASSERT_TRUE(painter);
    const PZV_CONTROL& control = *pzvControlOf(*painter, painter->object->graphOnly);
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    MoveWindow(app->frameWindow, 0, 0, 1000, kRoomForAllRows, true);
    PumpMessages();
    const HWND view = PropertyViewIn(document, "MaximumValue");
    ASSERT_TRUE(view);
    const auto enter = [&](std::string_view name, const std::string& text) {
        const RECT row = PropertyRowRect(view, name);
        MouseClick(view, row.right - 40, (row.top + row.bottom) / 2);
        KeyPress('A', MK_CONTROL);
        TypeText(text);
        KeyPress(VK_RETURN);
        PumpMessages();
    };
    enter("Axis", "Value");
    const RECT scale = PropertyRowRect(view, "AutoScale");
    MouseClick(view, scale.left + (scale.right - scale.left) * 6 / 10, (scale.top + scale.bottom) / 2);
    PumpMessages();
    enter("MaximumValue", "100.000");
    zve::setFormatSettings(before);
    EXPECT_EQ(control.value("values.maximumvalue"), "100000");
}

// Commands act where the focus is: with a preview beside the design that is not always the view used last.
class BesideRows : public ProgramTest {
  public:
    BesideRows() {
        kxdtsSetStandardLogin({.database = SampleDatabase()});
        painter = open("employee_list");
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
        Click(*painter, "title_t");
        rows = PreviewOf(*painter);
        SetFocus(rows);
        zveSetCurrentCell(rows, 1, 2);
        KeyPress('A', MK_CONTROL);
        TypeText("Xavier");
        zveSendMessage(rows, ZVEM_ACCEPT_EDIT, 0, 0);
        PumpMessages();
    }
    ~BesideRows() override {
        const MessageBoxAnswers unsaved({IDNO, IDNO});
        close();
    }
    void enterTag() {
        const HWND view = PropertyViewIn(document);
        const RECT tag = PropertyRowRect(view, "Tag");
        MouseClick(view, tag.right - 60, (tag.top + tag.bottom) / 2);
        PumpMessages();
    }
    void command(unsigned id) const {
        SendMessage(document, WM_COMMAND, id, 0);
        PumpMessages();
    }
    std::string typed() const {
        std::string text;
        zveGetItemString(PreviewOf(*painter), 1, 2, &text);
        return text;
    }
    long count() const { return zveSendMessage(PreviewOf(*painter), ZVEM_ROW_COUNT, 0, 0); }

    PZV_PAINTER* painter = nullptr;
    HWND rows = nullptr;
};

TEST_F(BesideRows, RowsAreDeletedOnlyInTheViewWithTheFocus) {
    const long before = count();
    enterTag();
    for (const unsigned id : {IDM_DELETE_ROW, IDM_DELETE_ALL_ROWS, IDM_ROW}) command(id);
    EXPECT_EQ(count(), before);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_DELETE_ROW));
    SetFocus(rows);
    command(IDM_DELETE_ROW);
    EXPECT_EQ(count(), before - 1);
}

TEST_F(BesideRows, ATextIsPastedWhereItIsTypedAndTakenBackThere) {
    OpenClipboard(nullptr);
    EmptyClipboard();
    SetClipboardData(CF_TEXT, "mine");
    CloseClipboard();
    enterTag();
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PASTE));
    PumpMessages();
    KeyPress(VK_RETURN);
    EXPECT_EQ(Control(*painter, "title_t").value("tag"), "mine");
    command(IDM_UNDO);
    EXPECT_EQ(Control(*painter, "title_t").value("tag"), "");
    EXPECT_EQ(typed(), "Xavier");
}

TEST_F(BesideRows, WhatAToolbarChangedIsTakenBackFirst) {
    const std::string before(Control(*painter, "title_t").value("border"));
    enterTag();
    command(IDM_BORDER_BOX);
    EXPECT_NE(Control(*painter, "title_t").value("border"), before);
    command(IDM_UNDO);
    EXPECT_EQ(Control(*painter, "title_t").value("border"), before);
    EXPECT_EQ(typed(), "Xavier");
}

}  // namespace
