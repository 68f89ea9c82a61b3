// Each command, wherever a person stands: it is grey, or acts there.
#include "painter/commands/command.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "control/control.h"
#include "control/dialogs/arguments.h"
#include "engine/source/writer.h"
#include "host/testing_propertyview.h"
#include "painter/editing/tab_order.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "tests/painter/program.h"
#include "win32/testing_choosers.h"

namespace {

HWND FindChild(HWND parent, const std::function<bool(HWND)>& isIt) {
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (isIt(window)) return window;
        if (const HWND found = FindChild(window, isIt)) return found;
    }
    return nullptr;
}

// One object of each presentation style, and one with groups.
const std::string kObjects[] = {
    "employee_list",  "salaries_by_department", "department_grid",  "customer_labels", "sales_graph",
    "sales_crosstab", "sales_overview",         "project_document", "welcome_letter"};

// What the person has for mail and for pages of the web takes them, and does nothing.
class OtherPrograms {
  public:
    OtherPrograms() {
        for (const char* name : {"xdg-open", "xdg-email"}) {
            std::ofstream(folder_ / name) << "#!/bin/sh\n";
            std::filesystem::permissions(folder_ / name, std::filesystem::perms::owner_all);
        }
        setenv("PATH", (folder_.path.string() + ":" + before_).c_str(), 1);
    }
    ~OtherPrograms() { setenv("PATH", before_.c_str(), 1); }
    OtherPrograms(const OtherPrograms&) = delete;
    OtherPrograms& operator=(const OtherPrograms&) = delete;

  private:
    const TemporaryFolder folder_;
    const std::string before_ = std::getenv("PATH");
};

// They mean the rows of the one preview, wherever a person stands.
const std::set<unsigned> kOfPreview = {IDM_RETRIEVE, IDM_CANCEL_RETRIEVE, IDM_UPDATE, IDM_IMPORT};

constexpr int kInitialValue = 6;  // a column of the view that specifies columns

enum class Place { Design, Property, TextBox, Controls, Cell, Columns, Data, Name };
constexpr const char* kPlaces[] = {"design", "property", "text_box", "controls",
                                   "cell",   "columns",  "data",     "name"};

// Gives the object that asks for an argument one that all rows have.
void AnswerArgument(HWND, UINT, std::uintptr_t timer, DWORD) {
    const HWND question = GetActiveWindow();
    if (!GetDlgItem(question, control::kFirstArgument)) return;
    KillTimer(nullptr, timer);
    SetDlgItemText(question, control::kFirstArgument, "0");
    SendMessage(GetDlgItem(question, IDOK), BM_CLICK, 0, 0);
}

class EachCommand : public ProgramTest, public testing::WithParamInterface<std::tuple<Place, std::string>> {
  public:
    EachCommand() {
        // Update saves what was typed.
        std::filesystem::copy_file(SampleDatabase(), database_,
                                   std::filesystem::copy_options::overwrite_existing);
        kxdtsSetStandardLogin({.database = database_});
        painter = open(std::get<std::string>(GetParam()));
        const auto answers = SetTimer(nullptr, 0, 1, AnswerArgument);
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));  // the other views are there
        preview_ = GetParent(PreviewOf(*painter));
        KillTimer(nullptr, answers);
    }
    ~EachCommand() override {
        const MessageBoxAnswers unsaved([](const ShownMessageBox&) { return IDNO; });
        close();
        std::filesystem::remove(database_);
    }

    // Not every style has each view.
    bool has(Place place) const {
        const std::map<Place, unsigned> views = {{Place::Property, IDM_PROPERTIES_3156},
                                                 {Place::Controls, IDM_CONTROL_LIST},
                                                 {Place::Columns, IDM_COLUMN_SPECIFICATIONS},
                                                 {Place::Data, IDM_DATA}};
        const auto view = views.find(place);
        if (place == Place::TextBox) return kind() == PZV_KIND::TEXT || kind() == PZV_KIND::GRAPH;
        return view == views.end() ||
               !(pzvFindCommand(view->second)->notInStyles & pzvStyles({painter->style()}));
    }
    bool isTypedIn(Place place) const {
        const unsigned written = pzvStyles({PZV_STYLE::FORM, PZV_STYLE::GRID, PZV_STYLE::RICHTEXT});
        const bool isReport = !painter->object->groups.empty();
        if (place == Place::Cell) return written & pzvStyles({painter->style()}) && !isReport;
        return has(place) && place != Place::Design && place != Place::Controls && place != Place::Data;
    }
    // What people have selected: a text, where there is one.
    const PZV_CONTROL* control() const {
        const std::vector<HGOB> gobs = pzvTopLevelGobs(*painter);
        const auto text = std::ranges::find_if(
            gobs, [this](HGOB gob) { return pzvKindOf(*painter, gob) == PZV_KIND::TEXT; });
        return gobs.empty() ? nullptr : pzvControlOf(*painter, text == gobs.end() ? gobs.front() : *text);
    }
    PZV_KIND kind() const { return control() ? control()->kind : PZV_KIND::POINTER; }
    void select() const {
        SetFocus(painter->designWindow);
        painter->tool = PZV_KIND::POINTER;
        if (const PZV_CONTROL* selected = control()) Click(*painter, selected->name);
    }

    void show(const char* view) const {
        pzvAsk(pzvPublisherOf(*painter), PZVOC_SHOWVIEW, reinterpret_cast<WPARAM>(view));
        PumpMessages();
    }
    void enter(Place place) const {
        switch (place) {
            case Place::Design:
                break;
            case Place::Property: {
                const HWND view = FindChild(
                    document, [](HWND window) { return !IsRectEmpty(PropertyRowRect(window, "Name")); });
                const RECT name = PropertyRowRect(view, "Name");
                MouseClick(view, name.right - 60, (name.top + name.bottom) / 2);
                break;
            }
            case Place::TextBox:
                kxsysFocusTextBox(app, document);
                break;
            case Place::Controls:
                show(PZVIEW_CONTROLS);
                break;
            case Place::Cell:
                show(PZVIEW_PREVIEW);
                zveSetCurrentCell(preview(), 2, painter->style() == PZV_STYLE::GRID ? 1 : 2);
                break;
            case Place::Columns:
                show(PZVIEW_COLUMNS);
                zveSetCurrentCell(GetFocus(), 1, kInitialValue);
                break;
            case Place::Data:
                show(PZVIEW_DATA);
                break;
            case Place::Name:
                show(PZVIEW_XML);
                for (const int key : {VK_HOME, VK_DOWN, VK_DOWN, VK_F1 + 1}) KeyPress(key);
                break;
        }
        PumpMessages();
    }

    std::string design() const { return zve::writeObject(pzvWrittenObject(*painter)->object); }
    // Without the pause after which it follows the design.
    HWND preview() const {
        SendMessage(preview_, WM_TIMER, 0, 0);
        return PreviewOf(*painter);
    }
    std::string rows() const {
        const HWND control = preview();
        return zveDescribe(control, "zevoform.data") +
               std::to_string(zveSendMessage(control, ZVEM_DELETED_COUNT, 0, 0));
    }
    bool isGrey(unsigned command) const {
        const HMENU menu = kxsysGetFrameMenu(app, document);
        SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
        const int state = GetMenuState(menu, command, MF_BYCOMMAND);
        return state >= 0 && state & MF_GRAYED;
    }
    void run(unsigned command) const {
        SendMessage(document, WM_COMMAND, command, 0);
        PumpMessages();
    }

    PZV_PAINTER* painter = nullptr;

  private:
    HWND preview_ = nullptr;
    const std::string database_ = GetTempPath() + "commands.db";
};

TEST_P(EachCommand, IsGreyOrActsWhereThePersonStands) {
    const MessageBoxAnswers boxes;
    const ChooserAnswers choosers;
    const CancelledDialogs dialogs;
    const OtherPrograms programs;
    const Place place = std::get<Place>(GetParam());
    if (!has(place)) GTEST_SKIP();
    const bool isDesigns = place <= Place::Controls;
    for (const PZV_COMMAND& command : pzvCommands()) {
        SCOPED_TRACE(command.id);
        select();
        if (!pzvIsCommandEnabled(*painter, command)) run(IDM_SELECT_ALL);
        enter(place);
        if (place == Place::Cell) {
            TypeText("7");
            zveSendMessage(preview(), ZVEM_ACCEPT_EDIT, 0, 0);
        }
        const std::string design = this->design(), rows = this->rows();
        const bool isGrey = this->isGrey(command.id);
        run(command.id);
        pzvLeaveTabOrder(*painter);
        zveModify(preview(), "zevoform.print.preview=no");
        const bool changesDesign = this->design() != design;
        const bool changesRows = !changesDesign && this->rows() != rows;  // another design may reorder them
        EXPECT_TRUE(!isGrey || (!changesDesign && !changesRows)) << "it is grey and acts";
        if (kOfPreview.contains(command.id)) {
            EXPECT_TRUE(!changesDesign || place == Place::Data) << "which keeps what it retrieves";
            const bool isRetrieval = command.id == IDM_RETRIEVE || command.id == IDM_CANCEL_RETRIEVE;
            EXPECT_TRUE(isGrey || isRetrieval || place != Place::Data) << "the object keeps these rows";
            continue;
        }
        EXPECT_TRUE(!changesRows || place == Place::Cell) << "it changes other rows";
        EXPECT_TRUE(!changesDesign || isDesigns || !(command.traits & PZVCMD_DESIGN))
            << "it changes the design";
        if (!changesDesign && !changesRows) continue;
        // What was done there is the next thing to take back there.
        run(command.id == IDM_UNDO ? IDM_REDO : IDM_UNDO);
        EXPECT_TRUE(this->design() == design);
        EXPECT_TRUE(this->rows() == rows);
    }
}

// Toolbars tell what was chosen in their lists.
TEST_P(EachCommand, OfAToolbarsListsChangesOnlyWhatIsLookedAt) {
    const Place place = std::get<Place>(GetParam());
    // The object of another program has none of them.
    if (!has(place) || !control() || kind() == PZV_KIND::OLE) GTEST_SKIP();
    select();
    enter(place);
    const std::string design = this->design();
    KXTEXTSTYLE style;
    style.header = {nullptr, 0, KXN_TEXTSTYLE};
    style.changed = KXSTYLE_ITALIC;
    SendMessage(document, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&style));
    KXCOLORCHOICE color{.header = {nullptr, IDM_TEXT_COLOR, KXN_COLORCHOSEN}, .color = 0xFF0000};
    SendMessage(document, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&color));
    EXPECT_EQ(this->design() != design, place <= Place::Controls);
}

// By menu, as by key.
TEST_P(EachCommand, MeansTheTextThatIsTypedThere) {
    const Place place = std::get<Place>(GetParam());
    if (!isTypedIn(place)) GTEST_SKIP();
    const auto choose = [&](unsigned command) {
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, command)) << command;
        PumpMessages();
    };
    const auto copied = [] {
        OpenClipboard(nullptr);
        const std::string text = GetClipboardData(CF_TEXT).value_or("");
        CloseClipboard();
        return text;
    };
    select();
    enter(place);
    choose(IDM_SELECT_ALL);
    TypeText("mine");
    TypeIntoMenuBar(app->frameWindow, '~');  // by keys, too, a menu opens beside the text
    choose(IDM_SELECT_ALL);
    choose(IDM_CUT);
    EXPECT_EQ(copied(), "mine");
    choose(IDM_PASTE);
    choose(IDM_PASTE);
    choose(IDM_SELECT_ALL);
    choose(IDM_COPY);
    EXPECT_EQ(copied(), "minemine");
    choose(IDM_DELETE);
    choose(IDM_PASTE);
    choose(IDM_SELECT_ALL);
    choose(IDM_COPY);
    EXPECT_EQ(copied(), "minemine");
    KeyPress(VK_ESCAPE);  // not every cell would take it, and the document has to close
}
std::string NameOf(const testing::TestParamInfo<std::tuple<Place, std::string>>& asked) {
    const auto& [place, object] = asked.param;
    return object + "_" + kPlaces[static_cast<std::size_t>(place)];
}
INSTANTIATE_TEST_SUITE_P(All, EachCommand,
                         testing::Combine(testing::Values(Place::Design, Place::Property, Place::TextBox,
                                                          Place::Controls, Place::Cell, Place::Columns,
                                                          Place::Data, Place::Name),
                                          testing::ValuesIn(kObjects)),
                         NameOf);

}  // namespace
