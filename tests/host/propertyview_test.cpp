#include <gtest/gtest.h>

#include "engine/format/display_format.h"
#include "host/frame/status_bar.h"
#include "host/testing_propertyview.h"
#include "runtime/formats/locale_formats.h"
#include "tests/host/made_up_object.h"
#include "win32/testing.h"
#include "win32/testing_choosers.h"
#include "win32/testing_typing.h"

namespace {

struct Site final : IVS_ViewSite {
    bool QueryShown() override { return true; }
    void StateChanged() override {}
    void ViewGone() override {}
    void BringForward() override {}
    void SetTitle(std::string_view) override {}
    void SetSubtitle(std::string_view text) override { subtitle = text; }
    void Withdraw() override { withdrawn = true; }
    void Present() override { withdrawn = false; }
    std::string subtitle;
    bool withdrawn = false;
};

class PropertyViewTest : public testing::Test {
  protected:
    PropertyViewTest() {
        WNDCLASS description;
        description.lpfnWndProc = DefWindowProc;
        description.lpszClassName = "KXTESTFRAME";
        RegisterClass(description);
        frame_ = CreateWindowEx(0, "KXTESTFRAME", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 300, 900,
                                nullptr, nullptr, nullptr, nullptr);
        registry_->RegisterService(publisher_);
        registry_->RegisterService(undo_);
        publisher_->Subscribe(owner_.get());
        view_ = kxdevPropertyViewCreate(registry_, site_, frame_);
        resize(300, 900);
        window_ = view_->GetWindowHandle();
    }
    ~PropertyViewTest() override {
        view_->DestroyView();
        DestroyWindow(frame_);
        PumpMessages();
    }

    void resize(int width, int height) {
        MoveWindow(frame_, 0, 0, width, height, true);
        view_->SetRect({0, 0, width, height});
        PumpMessages();
    }
    void select(const KX_TYPELIST& types) {
        publisher_->Publish(nullptr, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
    }
    // On the value, or on the sign of its expression.
    void click(std::string_view name, int fromRight = 60) {
        const RECT row = PropertyRowRect(window_, name);
        ASSERT_GT(row.bottom, row.top) << name;
        MouseClick(window_, row.right - fromRight, (row.top + row.bottom) / 2);
    }
    // A click on the name selects the whole value.
    void retype(std::string_view name, std::string_view text) {
        click(name, 280);
        TypeText(text);
    }
    bool isShown(std::string_view name) {
        const RECT row = PropertyRowRect(window_, name);
        return row.bottom > row.top;
    }

    EventLog log_;
    std::shared_ptr<MadeUpOwner> owner_ = std::make_shared<MadeUpOwner>(log_);
    std::shared_ptr<MadeUpObject> object_ = MakeObjectWithAllKinds("salary_t", log_);
    std::shared_ptr<KXServiceRegistry> registry_ = std::make_shared<KXServiceRegistry>();
    std::shared_ptr<IKX_Publisher> publisher_ = kxdevPublisherCreate();
    std::shared_ptr<IKX_UndoStack> undo_ = kxdevUndoStackCreate();
    std::shared_ptr<Site> site_ = std::make_shared<Site>();
    HWND frame_ = nullptr;
    std::shared_ptr<IVS_ViewWindow> view_;
    HWND window_ = nullptr;
};

TEST_F(PropertyViewTest, EachEditReachesThePropertyAndThenTheOwner) {
    select({object_});
    EXPECT_EQ(site_->subtitle, "salary_t");
    EXPECT_FALSE(isShown("hidden"));
    struct Case {
        const char* row;
        const char* typed;  // null: a click does it
        const char* value;
    };
    for (const Case& edit : std::initializer_list<Case>{{"Tag", "main", "main"},
                                                        {"Visible", nullptr, "0"},
                                                        {"border", "ra", "6"},
                                                        {"background.color", "255, 0, 0", "255"},
                                                        {"background.color", "window text", "33554432"},
                                                        {"Pen.Width", "12", "12"},
                                                        {"Filename", "a.png", "a.png"},
                                                        {"Pointer", "Cross", "Cross!"},
                                                        {"X", "2.5", "2.5"},
                                                        {"Font.Height", "14", "-14"},
                                                        {"Font.Weight", nullptr, "400"},
                                                        {"Color", "#0000ff", "16711680"},
                                                        {"Font.CharSet", "s", "symbol!"},
                                                        {"SpinMin", "2026-02-01", "2026-02-01"}}) {
        log_.clear();
        if (edit.typed) {
            retype(edit.row, edit.typed);
            KeyPress(VK_RETURN);
        } else {
            click(edit.row);
        }
        const std::string change = std::string(edit.row) + "=" + edit.value;
        EXPECT_EQ(log_, (EventLog{"set " + change, "changed " + change})) << edit.row;
    }
    EXPECT_EQ((*object_)["X"].value, "2.5");
}

TEST_F(PropertyViewTest, NumbersAndDatesAreTypedAsTheUserWritesThem) {
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    select({object_});
    for (const auto& [row, typed, value] :
         {std::array{"X", "2,5", "2.5"}, {"SpinMin", "1.2.2026", "2026-02-01"}}) {
        retype(row, typed);
        KeyPress(VK_RETURN);
        EXPECT_EQ(owner_->list->FindEntry(row)->GetValue(), value);
    }
    zve::setFormatSettings(before);
}

TEST_F(PropertyViewTest, AddedRowsReachTheOwnerOnly) {
    owner_->onChange = [this](IKX_PropertyEntry& entry) {
        // What the owner sets is no edit.
        if (entry.GetName() == "Format") owner_->list->FindEntry("sampleformat")->SetValue("1,234.57");
    };
    select({object_});
    retype("Format", "0.00");
    KeyPress(VK_RETURN);
    click("AutoScale");
    click("ClearArgs");
    click("Format", 10);
    EXPECT_EQ(log_, (EventLog{"changed Format=0.00", "changed AutoScale=1", "button ClearArgs",
                              "expression of Format"}));
    EXPECT_EQ(owner_->list->FindEntry("SampleFormat")->GetValue(), "1,234.57");
}

TEST_F(PropertyViewTest, RefusedValuesArePutBack) {
    select({object_});
    const unsigned spoken = host::CountStatusMessages();
    retype("Tag", "refuse me");
    KeyPress(VK_RETURN);
    EXPECT_EQ(host::CountStatusMessages(), spoken + 1) << "the reason must be told";
    EXPECT_EQ(owner_->list->FindEntry("Tag")->GetValue(), "");
    EXPECT_EQ(log_, EventLog{"set Tag=refuse me"});
    log_.clear();
    retype("Pen.Width", "21");
    KeyPress(VK_RETURN);
    for (const char* text : {"wide", "nan", "1.5"}) {
        retype("Pen.Width", text);
        KeyPress(VK_RETURN);
    }
    KeyPress(VK_RETURN);
    retype("background.color", "no colour");
    KeyPress(VK_DOWN);
    retype("X", "77");
    KeyPress(VK_ESCAPE);
    KeyPress(VK_RETURN);
    EXPECT_EQ(log_, EventLog{});
}

// The field that the person left for it shows a message, which takes the focus for a while.
TEST_F(PropertyViewTest, GetsTheFocusBackFromAFieldThatRefuses) {
    WNDCLASS description;
    description.lpszClassName = "KXTESTREFUSES";
    description.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
        if (message == WM_KILLFOCUS) MessageBox(nullptr, "That is no number.", "", MB_OK);
        return DefWindowProc(window, message, wParam, lParam);
    };
    RegisterClass(description);
    select({object_});
    click("Tag");
    const HWND refuses = CreateWindowEx(0, "KXTESTREFUSES", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 90,
                                        90, nullptr, nullptr, nullptr, nullptr);
    SetFocus(refuses);
    PumpMessages();
    static int answered;
    answered = 0;
    PauseTyping();
    SetTimer(nullptr, 0, 20, [](HWND, UINT, std::uintptr_t id, DWORD) {
        KillTimer(nullptr, id);
        KeyPress(VK_RETURN);
        ++answered;
    });
    SetForegroundWindow(frame_);
    PumpMessages();
    EXPECT_EQ(answered, 1);
    SetForegroundWindow(frame_);
    PumpMessages();
    retype("Tag", "main");
    KeyPress(VK_RETURN);
    ASSERT_FALSE(log_.empty());
    EXPECT_EQ(log_.back(), "changed Tag=main");
    DestroyWindow(refuses);
}

// Once the next dialog has opened, types into what has the focus there, erases as many letters again, and
// accepts it.
void TypeInDialog(std::string_view text, int lettersToErase = 0) {
    static std::string typed;
    static int looks = 0, erased = 0;
    typed = text;
    looks = 0;
    erased = lettersToErase;
    SetTimer(nullptr, 0, 20, [](HWND, UINT, std::uintptr_t id, DWORD) {
        // The dialog takes the focus from our windows first, and then gives it to one of its fields.
        constexpr int kSettled = 5;
        if (GetFocus() || ++looks < kSettled) return;
        if (!typed.empty()) KeyPress(VK_END);
        for (const char letter : typed) {
            const bool isKey = letter == VK_TAB || letter == VK_ESCAPE || letter == '\n';
            isKey ? KeyPress(letter == '\n' ? VK_RETURN : letter) : TypeText({&letter, 1});
        }
        for (; erased > 0; --erased) KeyPress(VK_BACK);
        if (AcceptChooser()) KillTimer(nullptr, id);
    });
}

TEST_F(PropertyViewTest, AGridKeepsWhatItDoesNotOffer) {
    const std::string longText(300, 'n');
    const auto report = std::make_shared<MadeUpObject>("report", log_);
    report->add("Arguments",
                "Style=Grid\tStyles=EditDialog|SingleChoice|EditText\tValues=pipe\tHeaders=Value|Type|Name\t"
                "Items1=string|number\tMax2=255",
                "'a~|b'|numberlist|" + longText);
    select({report});
    click("Arguments");
    TypeInDialog(" + '|'");
    KeyPress(VK_F4);
    EXPECT_EQ((*report)["Arguments"].value, "'a~|b' + '~|'|numberlist|" + longText);
}

TEST_F(PropertyViewTest, KeysLeadToTheNextCellOfAGridAndBeginNewRows) {
    const auto column = std::make_shared<MadeUpObject>("kind", log_);
    column->add("Values", "Style=Grid\tStyles=EditText|EditText\tValues=EditMask\tHeaders=Display|Data",
                "Cash\tC/Bill\tB/");
    select({column});
    click("Values");
    TypeInDialog("\tX\tCheque\tQ\tPayPal\tP\nCard\tK\n");
    KeyPress(VK_F4);
    EXPECT_EQ((*column)["Values"].value, "Cash\tX/Cheque\tQ/PayPal\tP/Card\tK/");
}

TEST_F(PropertyViewTest, EscapeInAGridGivesUpTheCellOrTheNewRowOnly) {
    const auto column = std::make_shared<MadeUpObject>("kind", log_);
    column->add("Values", "Style=Grid\tStyles=EditText|EditText\tValues=EditMask\tHeaders=Display|Data",
                "Cash\tC/Bill\tB/");
    select({column});
    click("Values");
    TypeInDialog(", coins\tX\x1b\t\t\t\x1bPaper");
    KeyPress(VK_F4);
    EXPECT_EQ((*column)["Values"].value, "Cash, coins\tC/Paper\tB/");
}

TEST_F(PropertyViewTest, TheFontDialogLeavesWhatThePersonDoesNotChange) {
    const auto other = MakeObjectWithAllKinds("other", log_);
    (*object_)["Font.Face"].value = "A Face From Elsewhere";
    (*other)["Font.Face"].value = "DejaVu Serif";
    for (const KX_TYPELIST& selected : {KX_TYPELIST{object_}, KX_TYPELIST{object_, other}}) {
        select(selected);
        log_.clear();
        TypeInDialog("");
        click("Font.Face", 10);
        click("Font.Face", 10);
        EXPECT_EQ(log_, EventLog());
    }
}

TEST_F(PropertyViewTest, AnotherSelectionTakesWhatIsBeingTyped) {
    const auto other = MakeObjectWithAllKinds("other_t", log_);
    select({object_});
    retype("Tag", "half typ");
    select({other});
    EXPECT_EQ((*object_)["Tag"].value, "half typ");
    EXPECT_EQ((*other)["Tag"].value, "");
    // The same row is in hand.
    TypeText("next");
    publisher_->Publish(nullptr, 0x70000044, 0, 0);
    EXPECT_EQ((*other)["Tag"].value, "next");
    retype("Tag", "last");
    select({});
    EXPECT_EQ((*other)["Tag"].value, "last");
    EXPECT_FALSE(isShown("Tag"));
    EXPECT_TRUE((*object_)["Tag"].callbacks.empty());
    EXPECT_TRUE((*other)["Tag"].callbacks.empty());
}

TEST_F(PropertyViewTest, AnEditMayLeadToAnotherSelection) {
    const auto other = MakeObjectWithAllKinds("other_t", log_);
    select({object_});
    (*object_)["Tag"].onSet = [&] { select({other}); };
    retype("Tag", "gone");
    KeyPress(VK_RETURN);
    PumpMessages();
    EXPECT_EQ(site_->subtitle, "other_t");
    // Told in the middle of a change of selection, the outer one is the later one.
    select({object_});
    retype("Tag", "again");
    select({});
    EXPECT_EQ(site_->subtitle, "");
}

TEST_F(PropertyViewTest, SeveralObjectsShareRowsAndOneStepBack) {
    const auto other = std::make_shared<MadeUpObject>("other", log_);
    other->add("Name", (*object_)["Name"].descriptor, "other");
    other->add("X", (*object_)["X"].descriptor, "9");
    other->add("Visible", (*object_)["Visible"].descriptor, "1");
    select({object_, other});
    EXPECT_EQ(site_->subtitle, "2 objects");
    EXPECT_FALSE(isShown("Name"));
    EXPECT_FALSE(isShown("Tag"));
    EXPECT_FALSE(isShown("Format"));
    EXPECT_EQ(owner_->list->FindEntry("X")->GetValue(), "");
    EXPECT_EQ(owner_->list->FindEntry("Visible")->GetValue(), "1");
    // Looking at differing values doesn't level them.
    click("X");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*other)["X"].value, "9");
    TypeText("4");
    KeyPress(VK_BACK);
    KeyPress(VK_RETURN);
    EXPECT_EQ((*other)["X"].value, "9") << "what was typed is gone again";
    TypeText("4");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["X"].value, "4");
    EXPECT_EQ((*other)["X"].value, "4");
    click("X", 10);
    EXPECT_EQ((*other)["X"].expression, (*object_)["X"].expression);
    EXPECT_NE((*other)["X"].expression, "");
}

TEST_F(PropertyViewTest, TheDialogOfALongTextLeavesSeveralTextsWhereNothingIsTyped) {
    const auto other = MakeObjectWithAllKinds("other", log_);
    (*other)["Text"].value = "Departments";
    select({object_, other});
    const auto typeInDialog = [&](std::string_view text, int lettersToErase) {
        SetForegroundWindow(frame_);
        PumpMessages();
        click("Text");
        TypeInDialog(text, lettersToErase);
        KeyPress(VK_F4);
        return (*other)["Text"].value;
    };
    EXPECT_EQ(typeInDialog("ab", 2), "Departments");
    EXPECT_EQ(typeInDialog("ab", 1), "a");
    EXPECT_EQ(typeInDialog("b", 2), "") << "a common text can be emptied";
}

TEST_F(PropertyViewTest, ChangesElsewhereShowAndLeaveTheRowInHand) {
    resize(300, 300);
    select({object_});
    click("Pen.Width");
    const long top = PropertyRowRect(window_, "Pen.Width").top;
    (*object_)["Pen.Width"].change("7");
    EXPECT_EQ(owner_->list->FindEntry("pen.width")->GetValue(), "7");
    owner_->list->AddEntry("Early", "Group=General\tOrder=-1\tStyle=EditText");
    owner_->list->ShowGroup("Axis", false);
    EXPECT_EQ(PropertyRowRect(window_, "Pen.Width").top, top);
    TypeText("8");
    (*object_)["X"].change("5");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["Pen.Width"].value, "8");
    EXPECT_FALSE(isShown("AutoScale"));

    const auto entry = owner_->list->FindEntry("Pen.Width");
    entry->Enable(false);
    TypeText("9");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["Pen.Width"].value, "8");
    entry->SwitchOn(false);
    EXPECT_FALSE(isShown("Pen.Width"));
    const auto divider = owner_->list->FindEntry("AutoScale_divider");
    ASSERT_TRUE(divider);
    owner_->list->RemoveEntry(divider);
    EXPECT_FALSE(owner_->list->FindEntry("AutoScale_divider"));
}

TEST_F(PropertyViewTest, TheOwnerHearsOfChangesElsewhereOnce) {
    // As an owner does that keeps two properties in step.
    owner_->onChange = [this](IKX_PropertyEntry& entry) {
        if (entry.GetName() == "border") (*object_)["Pen.Width"].SetValue("1");
        if (entry.GetName() == "Pen.Width") (*object_)["border"].SetValue("0");
    };
    select({object_});
    (*object_)["border"].change("4");
    EXPECT_EQ(log_, (EventLog{"changed border=4", "set Pen.Width=1"}));
    EXPECT_EQ(owner_->list->FindEntry("Pen.Width")->GetValue(), "1");
    // Nobody tells of this one.
    (*object_)["Tag"].onSet = [this] { (*object_)["X"].value = "7"; };
    retype("Tag", "a");
    KeyPress(VK_RETURN);
    EXPECT_EQ(owner_->list->FindEntry("X")->GetValue(), "7");
}

TEST_F(PropertyViewTest, OneEditIsOneStepBack) {
    struct Step final : IKX_Undo {
        explicit Step(int& count) : undone(count) {}
        HRESULT Undo() override { return ++undone, S_OK; }
        HRESULT Redo() override { return S_OK; }
        std::string Describe() const override { return "step"; }
        int& undone;
    };
    int undone = 0;
    const auto push = [&] { undo_->Push(std::make_shared<Step>(undone)); };
    (*object_)["Tag"].onSet = push;
    owner_->onChange = [&](IKX_PropertyEntry&) { push(); };
    select({object_});
    retype("Tag", "a");
    KeyPress(VK_RETURN);
    undo_->Undo();
    EXPECT_EQ(undone, 2);
    EXPECT_FALSE(undo_->CanUndo());
}

TEST_F(PropertyViewTest, ShowsWhatTheObjectHas) {
    const auto object = std::make_shared<MadeUpObject>("mask", log_);
    const std::string flag = "Order=0\tStyle=Boolean\ttrue=yes\tfalse=no\tGroup=";
    object->add("Required", flag + "Edit", "no");
    object->add("UseFormat", flag + "Format", "no");
    object->add("UseFormat", flag + "Edit", "no");
    object->add("X", "Group=Position\tStyle=EditText", "1").readable = false;
    object->add("IMEMode", "", "0");
    object->add("Width", "DataType=Decimal\tGroup=Position\tStyle=EditText\tExtra=Min=0\tMax=32767", "1,25");
    object->add("Criteria", "Group=Edit\tOrder=1\tStyle=EditDialog\tReadOnly=true", "a = 1");
    select({object});
    EXPECT_FALSE(isShown("X"));
    EXPECT_FALSE(isShown("IMEMode"));
    EXPECT_LT(PropertyRowRect(window_, "Criteria").top, PropertyRowRect(window_, "Required").top);
    // The second of that name stands below the first group.
    const RECT required = PropertyRowRect(window_, "Required");
    MouseClick(window_, required.right - 60, required.bottom + (required.bottom - required.top) / 2);
    EXPECT_EQ(object->properties[2]->value, "yes");
    EXPECT_EQ(object->properties[1]->value, "no");
    retype("Width", "1,5");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object)["Width"].value, "1.5");
    retype("Width", "-1");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object)["Width"].value, "1.5");
    log_.clear();
    // Its text can't be typed, but its button works.
    retype("Criteria", "b");
    KeyPress(VK_F1 + 3);
    EXPECT_EQ(log_, EventLog{"button Criteria"});
    EXPECT_EQ((*object)["Criteria"].value, "a = 1");
}

TEST_F(PropertyViewTest, TheColumnsAreDragged) {
    select({object_});
    const int split = 300 / 2, y = PropertyRowRect(window_, "Visible").top + 5;
    MousePress(window_, split, y);
    MouseMove(window_, 60, y);
    MouseRelease(window_, 60, y);
    EXPECT_EQ(log_, EventLog{});
    // What was a name before is now the value.
    MouseClick(window_, 80, y);
    EXPECT_EQ((*object_)["Visible"].value, "0");
}

TEST_F(PropertyViewTest, EndAndHomeWithCtrlStayInATextThatOneIsAtWorkOn) {
    select({object_});
    click("Tag");
    TypeText("ab");
    KeyPress(VK_HOME, MK_CONTROL);
    TypeText("x");
    KeyPress(VK_END, MK_CONTROL);
    TypeText("y");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["Tag"].value, "xaby");
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_LEFT);
    EXPECT_FALSE(isShown("Tag")) << "from a value as one finds it they lead to the first row";
    KeyPress(VK_RIGHT);
}

TEST_F(PropertyViewTest, KeysReachEverything) {
    select({object_});
    click("Name");
    KeyPress(VK_TAB);
    TypeText("tabbed");
    KeyPress(VK_DOWN);
    EXPECT_EQ((*object_)["Tag"].value, "tabbed");
    KeyPress(VK_DOWN);
    KeyPress(VK_SPACE);
    EXPECT_EQ((*object_)["Visible"].value, "0");
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_LEFT);
    EXPECT_FALSE(isShown("Tag"));
    KeyPress(VK_RIGHT);
    EXPECT_TRUE(isShown("Tag"));
    // A list opens, moves and chooses by keys.
    click("Brush.hatch");
    KeyPress(VK_F1 + 3);
    KeyPress(VK_UP);
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["Brush.hatch"].value, "2");
    for (const int key : {VK_F1 + 3, int(VK_UP), int(VK_TAB)}) KeyPress(key);
    EXPECT_EQ((*object_)["Brush.hatch"].value, "1");
    PumpMessages();
    SetForegroundWindow(frame_);  // as a desktop does when a list closes
    PumpMessages();
    TypeText("255, 0, 0");
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["background.color"].value, "255") << "Tab goes on";
    // A list that is filled anew while it is open.
    click("border");
    KeyPress(VK_F1 + 3);
    IKX_ChoiceList& choices = owner_->list->FindEntry("border")->GetChoiceList();
    choices.Clear();
    choices.AddItem("Thin\t8", false);
    choices.AddItem("Thick\t9", false);
    KeyPress(VK_DOWN);
    KeyPress(VK_DOWN);
    KeyPress(VK_RETURN);
    EXPECT_EQ((*object_)["border"].value, "9");
    // Parts of a menu follow each other; a whole choice replaces the value.
    click("Mask");
    for (int part = 0; part < 2; ++part) {
        KeyPress(VK_F1 + 3);
        KeyPress(VK_DOWN);
        KeyPress(VK_RETURN);
    }
    KeyPress(VK_RETURN);
    EXPECT_EQ(owner_->list->FindEntry("Mask")->GetValue(), "dddd");
    click("Format");
    KeyPress(VK_F1 + 3);
    KeyPress(VK_DOWN);
    KeyPress(VK_RETURN);
    EXPECT_EQ(owner_->list->FindEntry("Format")->GetValue(), "#,##0.00");
    // Who only looks into the list keeps what he has typed.
    KeyPress('A', MK_CONTROL);
    TypeText("0.0");
    for (const int key : {VK_F1 + 3, int(VK_RETURN), int(VK_RETURN)}) KeyPress(key);
    EXPECT_EQ(owner_->list->FindEntry("Format")->GetValue(), "0.0");
    // Colours stand in rows.
    click("background.color");
    for (const int key : {VK_F4, VK_DOWN, VK_DOWN, VK_DOWN, VK_RIGHT, VK_RETURN}) KeyPress(key);
    EXPECT_EQ((*object_)["background.color"].value, std::to_string(RGB(0, 128, 0)));
}

// Also where a longer name comes first, and from whichever choice somebody begins.
TEST_F(PropertyViewTest, AWholeNameThatIsTypedMeansThatChoice) {
    const auto object = std::make_shared<MadeUpObject>("table", log_);
    object->add("Column", "Style=SingleChoice\tItems=nome_2|nome|cognome\tValues=2|1|3", "3");
    select({object});
    for (const bool isOpen : {true, false}) {
        for (const char* before : {"1", "2", "3"}) {
            for (const auto& [typed, value] : {std::pair("nome", "1"), {"nome_2", "2"}, {"cognome", "3"}}) {
                (*object)["Column"].change(before);
                click("Column", 280);
                if (isOpen) KeyPress(VK_F4);
                TypeText(typed);
                KeyPress(VK_RETURN);
                EXPECT_EQ((*object)["Column"].value, value) << before << (isOpen ? " open" : " closed");
            }
        }
    }
}

TEST_F(PropertyViewTest, AnswersForItsCode) {
    std::intptr_t answer = 0;
    const auto ask = [&](unsigned event, const char* code) {
        publisher_->Publish(nullptr, event, reinterpret_cast<WPARAM>(code),
                            reinterpret_cast<LPARAM>(&answer));
    };
    ask(0x70000036, "ZVCL");
    EXPECT_EQ(answer, 0);
    ask(0x70000036, "KXPL");
    EXPECT_EQ(answer, 1);
    ask(0x70000041, "KXPL");
    EXPECT_TRUE(site_->withdrawn);
    ask(0x70000040, "KXPL");
    EXPECT_FALSE(site_->withdrawn);
}

// What is wrong on the screen shows here first: ZEVOFORM_PICTURES names the folder to keep them in.
TEST_F(PropertyViewTest, Pictures) {
    const char* folder = std::getenv("ZEVOFORM_PICTURES");
    if (!folder) GTEST_SKIP();
    const auto save = [&](const std::string& name) {
        EXPECT_TRUE(SaveWindowPicture(frame_, std::string(folder) + "/" + name + ".png"));
    };
    select({object_});
    click("background.color");
    save("properties-300");
    resize(450, 900);
    click("Rotation");
    save("properties-450");
    LOGFONT font;
    font.lfFaceName = "DejaVu Sans";
    font.lfHeight = -18;
    SendMessage(window_, WM_SETFONT, reinterpret_cast<WPARAM>(CreateFontIndirect(font)), 0);
    click("Expression");
    save("properties-large");
    resize(300, 400);
    save("properties-small");
}

}  // namespace
