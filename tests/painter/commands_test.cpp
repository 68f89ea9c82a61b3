// Each command, wherever a person stands: it is grey, or acts there.
#include "painter/commands/command.h"

#include <filesystem>
#include <map>
#include <set>

#include "control/control.h"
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

// They start other programs.
const std::set<unsigned> kOthers = {IDM_SEND, IDM_HTML_PREVIEW};
// They mean the rows of the one preview, wherever a person stands.
const std::set<unsigned> kOfPreview = {IDM_RETRIEVE, IDM_CANCEL_RETRIEVE, IDM_UPDATE, IDM_IMPORT};

constexpr int kInitialValue = 6;  // a column of the view that specifies columns

enum class Place { Design, Property, TextBox, Controls, Cell, Columns, Data, Name };

class EachCommand : public ProgramTest, public testing::WithParamInterface<std::tuple<Place, std::string>> {
  public:
    EachCommand() {
        // Update saves what was typed.
        std::filesystem::copy_file(SampleDatabase(), database_,
                                   std::filesystem::copy_options::overwrite_existing);
        kxdtsSetStandardLogin({.database = database_});
        painter = open(std::get<std::string>(GetParam()));
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));  // the other views are there
        PreviewOf(*painter);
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
        if (place == Place::TextBox) return firstText() != nullptr;
        return view == views.end() ||
               !(pzvFindCommand(view->second)->notInStyles & pzvStyles({painter->style()}));
    }
    bool isTypedIn(Place place) const {
        if (place == Place::Cell) return painter->style() != PZV_STYLE::CROSSTAB;
        return has(place) && place != Place::Design && place != Place::Controls && place != Place::Data;
    }
    const PZV_CONTROL* firstText() const {
        for (const HGOB gob : pzvTopLevelGobs(*painter))
            if (pzvKindOf(*painter, gob) == PZV_KIND::TEXT) return pzvControlOf(*painter, gob);
        return nullptr;
    }
    void select() const {
        SetFocus(painter->designWindow);
        painter->tool = PZV_KIND::POINTER;
        if (const PZV_CONTROL* control = firstText()) Click(*painter, control->name);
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
                    document, [](HWND window) { return !IsRectEmpty(PropertyRowRect(window, "Tag")); });
                const RECT tag = PropertyRowRect(view, "Tag");
                MouseClick(view, tag.right - 60, (tag.top + tag.bottom) / 2);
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
                zveSetCurrentCell(PreviewOf(*painter), 2, 2);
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
    std::string rows() const {
        const HWND control = PreviewOf(*painter);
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
    const std::string database_ = GetTempPath() + "commands.db";
};

TEST_P(EachCommand, IsGreyOrActsWhereThePersonStands) {
    const MessageBoxAnswers boxes;
    const ChooserAnswers choosers;
    const CancelledDialogs dialogs;
    const Place place = std::get<Place>(GetParam());
    if (!has(place)) GTEST_SKIP();
    const bool isDesigns = place <= Place::Controls;
    for (const PZV_COMMAND& command : pzvCommands()) {
        if (kOthers.contains(command.id)) continue;
        SCOPED_TRACE(command.id);
        select();
        if (!pzvIsCommandEnabled(*painter, command)) run(IDM_SELECT_ALL);
        enter(place);
        if (place == Place::Cell) {
            TypeText("7");
            zveSendMessage(PreviewOf(*painter), ZVEM_ACCEPT_EDIT, 0, 0);
        }
        const std::string design = this->design(), rows = this->rows();
        const bool isGrey = this->isGrey(command.id);
        run(command.id);
        pzvLeaveTabOrder(*painter);
        zveModify(PreviewOf(*painter), "zevoform.print.preview=no");
        const bool changesDesign = this->design() != design, changesRows = this->rows() != rows;
        EXPECT_TRUE(!isGrey || (!changesDesign && !changesRows)) << "it is grey and acts";
        if (kOfPreview.contains(command.id)) {
            EXPECT_TRUE(!changesDesign || place == Place::Data) << "which keeps what it retrieves";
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
    if (!has(place) || !firstText()) GTEST_SKIP();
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
INSTANTIATE_TEST_SUITE_P(
    Places, EachCommand,
    testing::Combine(testing::Values(Place::Design, Place::Property, Place::TextBox, Place::Controls,
                                     Place::Cell, Place::Columns, Place::Data, Place::Name),
                     testing::Values<std::string>("employee_list", "sales_crosstab", "welcome_letter")));

}  // namespace
