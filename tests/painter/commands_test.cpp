// Each command, wherever a person stands: it is grey, or acts there.
#include "painter/commands/command.h"

#include <set>

#include "control/control.h"
#include "engine/source/writer.h"
#include "host/testing_propertyview.h"
#include "painter/commands/toolbars.h"
#include "painter/parts/design.h"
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

// Whose commands these are, wherever one stands: they change the program, files or the database, or mean the
// one preview.
const std::set<unsigned> kOthers = {
    IDM_SAVE,          IDM_SAVE_REPORT,    IDM_SAVE_AS,      IDM_SAVE_REPORT_AS, IDM_SAVE_ALL,
    IDM_OPEN_FILE,     IDM_SAVE_AS_FILE,   IDM_SAVE_ROWS_AS, IDM_SEND,           IDM_HTML_PREVIEW,
    IDM_DESIGN,        IDM_PREVIEW,        IDM_DATA,         IDM_CONTROL_LIST,   IDM_COLUMN_SPECIFICATIONS,
    IDM_XML,           IDM_RETRIEVE,       IDM_UPDATE,       IDM_IMPORT,         IDM_CANCEL_RETRIEVE,
    IDM_PRINT_PREVIEW, IDM_PROPERTIES_3156};

constexpr int kInitialValue = 6;  // a column of the view that specifies columns

enum class Place { Design, Property, TextBox, Controls, Cell, Columns, Data, Name };

class EachCommand : public ProgramTest, public testing::WithParamInterface<Place> {
  public:
    EachCommand() {
        kxdtsSetStandardLogin({.database = SampleDatabase()});
        painter = open("employee_list");
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));  // the other views are there
        PreviewOf(*painter);
    }
    ~EachCommand() override {
        const MessageBoxAnswers unsaved([](const ShownMessageBox&) { return IDNO; });
        close();
    }

    void show(const char* view) const {
        pzvAsk(pzvPublisherOf(*painter), PZVOC_SHOWVIEW, reinterpret_cast<WPARAM>(view));
        PumpMessages();
    }
    void enter(Place place) const {
        painter->tool = PZV_KIND::POINTER;
        Click(*painter, "title_t");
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
};

TEST_P(EachCommand, IsGreyOrActsWhereThePersonStands) {
    const MessageBoxAnswers boxes;
    const ChooserAnswers choosers;
    const CancelledDialogs dialogs;
    const Place place = GetParam();
    const bool isDesigns = place <= Place::Controls;
    const std::string design = this->design(), rows = this->rows();
    for (const PZV_COMMAND& command : pzvCommands()) {
        if (kOthers.contains(command.id)) continue;
        enter(place);
        const bool isGrey = this->isGrey(command.id);
        run(command.id);
        const bool changesDesign = this->design() != design, changesRows = this->rows() != rows;
        EXPECT_TRUE(!isGrey || (!changesDesign && !changesRows)) << command.id << " is grey and acts";
        EXPECT_TRUE(!changesRows || place == Place::Cell) << command.id << " changes other rows";
        const bool isOfSelection = command.traits & PZVCMD_DESIGN;
        EXPECT_TRUE(!changesDesign || isDesigns || !isOfSelection) << command.id << " changes the design";
        if (!changesDesign && !changesRows) continue;
        // What was done there is the next thing to take back there.
        run(IDM_UNDO);
        EXPECT_EQ(this->design() == design, true) << command.id;
        EXPECT_EQ(this->rows() == rows, true) << command.id;
    }
}

// By menu, as by key.
TEST_P(EachCommand, MeansTheTextThatIsTypedThere) {
    const Place place = GetParam();
    if (place == Place::Design || place == Place::Controls || place == Place::Data) GTEST_SKIP();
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
}
INSTANTIATE_TEST_SUITE_P(Places, EachCommand,
                         testing::Values(Place::Design, Place::Property, Place::TextBox, Place::Controls,
                                         Place::Cell, Place::Columns, Place::Data, Place::Name));

}  // namespace
