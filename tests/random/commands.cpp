// Gives the same command from the menu, the toolbar, by its key and from the menu under the mouse, with the
// keys in any view: it acts on the same thing each time, and Undo takes all of it back.
#include <filesystem>
#include <map>

#include "control/control.h"
#include "host/database_session.h"
#include "left_out.h"
#include "painter/commands/command.h"
#include "painter/commands/toolbars.h"
#include "painter/editing/clipboard.h"
#include "round.h"
#include "tests/objects.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "win32/testing_choosers.h"
#undef Bool
#include <QApplication>
#include <QDialog>
#include <QMenu>
#include <QToolButton>

namespace {
enum class Place { Menu, Toolbar, Key, ContextMenu };
constexpr std::pair<Place, const char*> kPlaces[] = {{Place::Menu, "menu"},
                                                     {Place::Toolbar, "toolbar"},
                                                     {Place::Key, "key"},
                                                     {Place::ContextMenu, "context menu"}};

// Where a person stands, and what he is about to do.
struct Scene {
    string sample;
    string view;
    vector<int> selected;  // controls, by their order
    string typed;
    int field = 0;   // into which, from the top or the left
    int copied = 0;  // 0: nothing, 1: a text, 2: the selected controls
    unsigned command = 0;
    bool confirms = false;  // what the command asks
};

enum class Answer { NotThere, Grey, Done };
using Seen = std::map<string, string>;
struct Outcome {
    Answer answer = Answer::NotThere;
    Seen before, after, undone;
};

constexpr POINT kRow{60, 75};  // that he points at

HWND frame;
bool confirms = false;
string dialogs;

void answerDialog(HWND, UINT, std::uintptr_t, DWORD) {
    const HWND dialog = GetActiveWindow();
    if (!dialog || dialog == frame) {
        if (auto* own = qobject_cast<QDialog*>(QApplication::activeModalWidget())) own->reject();
        return;
    }
    const string title = GetWindowText(dialog) + "; ";
    const bool isNew = dialogs.find(title) == string::npos;
    if (isNew) dialogs += title;
    const HWND confirm = confirms && isNew ? GetDlgItem(dialog, IDOK) : nullptr;
    if (confirm)
        SendMessage(confirm, BM_CLICK, 0, 0);
    else
        SendMessage(dialog, WM_CLOSE, 0, 0);
}

bool hasButton(unsigned command) {
    constexpr WPARAM kBars[] = {KXBAR_MAIN, KXBAR_ROWS, KXBAR_FORMAT, KXBAR_STYLE};
    return std::ranges::any_of(kBars, [&](WPARAM bar) {
        const std::span<const WORD> commands = pzvToolbarCommands(bar, false);
        return std::ranges::find(commands, command) != commands.end();
    });
}

// As toolbars say it.
string withoutMarks(string text) {
    text = text.substr(0, text.find('\t'));
    std::erase(text, '&');
    if (text.ends_with("...")) text.resize(text.size() - 3);
    return text;
}

// A person in front of the opened object.
class Person {
  public:
    Person(KX_APPRECORD* app, const Scene& scene) : app_(app), scene_(scene) {
        const string path = string(std::getenv("TMPDIR")) + "/drawn.srz";
        std::filesystem::copy_file(scene.sample, path, std::filesystem::copy_options::overwrite_existing);
        document_ = kxsysOpenObject(app, path);
        PumpMessages();
        painter_ = ProgramTest::pzvPainterIn(document_);
        if (painter_) arrange();
    }
    ~Person() {
        KeyPress(VK_ESCAPE);  // what a cell refuses keeps the object open
        SendMessage(GetParent(document_), WM_CLOSE, 0, 0);
        PumpMessages();
        if (IsWindow(document_)) DestroyWindow(GetParent(document_));
    }
    Person(const Person&) = delete;
    Person& operator=(const Person&) = delete;

    Outcome command(Place place) {
        Outcome outcome;
        if (!painter_) return outcome;
        outcome.before = before_;
        confirms = scene_.confirms;
        dialogs.clear();
        outcome.answer = give(place);
        PumpMessages();
        confirms = false;
        if (outcome.answer == Answer::NotThere || !isOpen()) return outcome;
        outcome.after = look();
        outcome.after["dialogs"] = dialogs;
        if (painter_->tabOrderMode) ChooseMenuCommand(frame, IDM_TAB_ORDER);  // where nothing is undone
        PumpMessages();
        undoAll();
        // The command may have led to another view.
        painter_->registry->QueryService<IVS_PaneManager>()->ShowView(scene_.view);
        undoAll();
        outcome.undone = look();
        outcome.undone["selection"] = outcome.before["selection"];  // nothing to take back
        return outcome;
    }
    // More, behind what he has typed so far, and Undo once.
    Outcome typeAndUndo() {
        Outcome outcome;
        if (!painter_) return outcome;
        KeyPress(VK_RETURN);
        PumpMessages();
        enterField();
        outcome.before = look();
        TypeText("8");
        if (pzvSteps(*painter_).typed.empty()) return outcome;
        outcome.answer = ChooseMenuCommand(frame, IDM_UNDO) ? Answer::Done : Answer::Grey;
        PumpMessages();
        outcome.after = look();
        return outcome;
    }
    bool isOpen() const { return IsWindow(document_) && ProgramTest::pzvPainterIn(document_); }

  private:
    static void undoAll() {
        for (int step = 0; step < 20 && ChooseMenuCommand(frame, IDM_UNDO); ++step) PumpMessages();
    }
    HMENU menuBar() const { return kxsysGetFrameMenu(app_, document_); }

    void arrange() {
        const auto panes = painter_->registry->QueryService<IVS_PaneManager>();
        panes->ShowView(PZVIEW_PREVIEW);
        awaitRows();
        vector<HGOB> selected;
        std::map<PZV_CONTROLID, HGOB> gobs;
        for (const auto& [id, control] : painter_->controls) gobs[id] = control->gob;
        for (const int place : scene_.selected)
            if (!gobs.empty()) {
                const auto chosen = std::next(gobs.begin(), place % int(gobs.size()));
                selected.push_back(chosen->second);
                gobs.erase(chosen);
            }
        pzvSelectGobs(*painter_, selected);
        copy();
        panes->ShowView(scene_.view);
        kxsysFrameCommandDone(app_, document_);  // as behind the menu, the key or the click that leads there
        PumpMessages();
        before_ = look();
        enterField();
        if (!scene_.typed.empty()) TypeText(scene_.typed);
        PumpFor(70);  // the toolbars follow
    }
    void clickRow(MouseButton button) const {
        MouseClick(rows(), kRow.x + 70 * scene_.field, kRow.y, button);
    }
    void enterField() const {
        const HWND focus = GetFocus();
        RECT view;
        GetClientRect(focus, &view);
        if (rows()) {
            clickRow(MouseButton::Left);
        } else if (!scene_.typed.empty() && scene_.view == PZVIEW_PROPERTIES) {
            MouseClick(focus, view.right - 60, 45 + 20 * scene_.field);
        } else if (!scene_.typed.empty() && scene_.view == PZVIEW_XML) {
            MouseClick(focus, 80, 10 + 18 * scene_.field);
            KeyPress(VK_F1 + 1);
        }
        PumpMessages();
    }
    void copy() const {
        OpenClipboard(painter_->designWindow);
        EmptyClipboard();
        if (scene_.copied == 1) SetClipboardData(CF_TEXT, "8");
        CloseClipboard();
        if (scene_.copied == 2) pzvCopyControls(*painter_);
    }
    HWND awaitRows() const {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(400);
        while (std::chrono::steady_clock::now() < end) {
            PumpMessages();
            if (const auto shown = pzvAsk(pzvPublisherOf(*painter_), PZVE_PREVIEW)) return HWND(shown);
        }
        return nullptr;
    }

    Answer give(Place place) const {
        switch (place) {
            case Place::Menu:
                if (GetMenuState(menuBar(), scene_.command, MF_BYCOMMAND) < 0) return Answer::NotThere;
                return ChooseMenuCommand(frame, scene_.command) ? Answer::Done : Answer::Grey;
            case Place::Toolbar:
                return press();
            case Place::Key:
                return type();
            default:
                return chooseUnderMouse();
        }
    }
    Answer press() const {
        const string title = titleOnToolbar();
        for (QWidget* widget : QApplication::allWidgets()) {
            auto* button = qobject_cast<QToolButton*>(widget);
            if (!button || !button->isVisible()) continue;
            if (const QMenu* choices = button->menu()) {
                for (QAction* action : choices->actions())
                    if (action->data().toUInt() == scene_.command) {
                        if (!button->isEnabled() || !action->isEnabled()) return Answer::Grey;
                        action->trigger();
                        return Answer::Done;
                    }
            } else if (hasButton(scene_.command) && withoutKey(button->toolTip().toStdString()) == title) {
                if (!button->isEnabled()) return Answer::Grey;
                button->click();
                return Answer::Done;
            }
        }
        return Answer::NotThere;
    }
    static string withoutKey(const string& title) { return title.substr(0, title.find(" (")); }
    string titleOnToolbar() const {
        static const std::map<unsigned, string> others = {{IDM_ROW, "Insert Row"},
                                                          {IDM_DELETE_ROW, "Delete Row"},
                                                          {IDM_UPDATE, "Save Changes to Database"},
                                                          {IDM_ALIGN_LEFT, "Align Left"},
                                                          {IDM_ALIGN_CENTER, "Center"},
                                                          {IDM_ALIGN_RIGHT, "Align Right"},
                                                          {IDM_ALIGN_JUSTIFY, "Justify"}};
        const auto other = others.find(scene_.command);
        return other == others.end() ? withoutMarks(GetMenuString(menuBar(), scene_.command, MF_BYCOMMAND))
                                     : other->second;
    }
    // A key that does nothing may be a grey command's: what it leaves tells.
    Answer type() const {
        const PZV_COMMANDLABEL& label = pzvFindCommand(scene_.command)->label;
        KeyPress(label.key,
                 (label.modifiers & kCtrl ? MK_CONTROL : 0) | (label.modifiers & kShift ? MK_SHIFT : 0));
        return Answer::Done;
    }
    RECT placeOf(HGOB gob) const {
        RECT rect{0, 0, 2000, 1200};
        if (gob) kxDrawGetGobWindowRect(painter_->surface, gob, &rect);
        return rect;
    }
    // Where no control lies over it, if there is such a place.
    POINT placeOn(HGOB gob) const {
        const RECT own = placeOf(gob);
        const auto isFree = [&](POINT point) {
            return std::ranges::none_of(painter_->controls, [&](const auto& each) {
                const RECT other = placeOf(each.second->gob);
                const bool isAround =
                    PtInRect(other, {own.left, own.top}) && PtInRect(other, {own.right - 1, own.bottom - 1});
                return !isAround && PtInRect(other, point);
            });
        };
        constexpr int kTried = 8, kMiddle = kTried * kTried / 2 + kTried / 2;
        const auto tried = [&](int place) {
            return POINT{own.left + (own.right - own.left) * (place % kTried) / kTried,
                         own.top + (own.bottom - own.top) * (place / kTried % kTried) / kTried};
        };
        for (int place = kMiddle; place < kMiddle + kTried * kTried; ++place)
            if (isFree(tried(place))) return tried(place);
        return tried(kMiddle);
    }
    Answer chooseUnderMouse() const {
        Answer answer = Answer::NotThere;
        const PopupMenuAnswers menus([&](HMENU menu) {
            const int state = GetMenuState(menu, scene_.command, MF_BYCOMMAND);
            if (state < 0) return 0u;
            answer = state & MF_GRAYED ? Answer::Grey : Answer::Done;
            return answer == Answer::Done ? scene_.command : 0u;
        });
        if (scene_.view == PZVIEW_DESIGN) {
            const vector<PZV_CONTROL*> selected = pzvSelectedControls(*painter_);
            const POINT place = placeOn(selected.empty() ? painter_->current : selected.front()->gob);
            MouseClick(painter_->surface, place.x, place.y, MouseButton::Right);
        } else if (rows()) {
            clickRow(MouseButton::Right);
        } else {
            SendMessage(GetFocus(), WM_CONTEXTMENU, reinterpret_cast<WPARAM>(GetFocus()), -1);
        }
        return answer;
    }

    // Of the view in which he works; null where it has none.
    static HWND rows() {
        const HWND focus = GetFocus();
        const HWND control = GetClassName(focus) == "kxzv90" ? focus : GetParent(focus);
        return GetClassName(control) == "kxzv90" ? control : nullptr;
    }

    // What people see of the object, its rows and themselves.
    Seen look() const {
        const HWND preview = awaitRows();
        string selected, rows;
        for (const string& name : SelectedNames(*painter_)) selected += name + ' ';
        for (long row = 1; preview && row <= zveSendMessage(preview, ZVEM_ROW_COUNT, 0, 0); ++row) {
            string cell;
            for (int column = 1; zveGetItemString(preview, row, column, &cell) && column < 30; ++column)
                rows += cell + '\t';
            rows += '\n';
        }
        return {{"design", Written(*painter_)}, {"selection", selected}, {"rows", rows}};
    }

    KX_APPRECORD* app_;
    const Scene& scene_;
    HWND document_ = nullptr;
    PZV_PAINTER* painter_ = nullptr;
    Seen before_;
};

string firstOther(const Seen& is, const Seen& wanted) {
    for (const auto& [what, text] : wanted)
        if (is.at(what) != text) return what;
    return {};
}

// Arrows move the caret of a text and lead through lists, among properties Delete deletes no control, and a
// name in a template takes back its own letters.
bool isMeantByKey(const Scene& scene, const PZV_COMMANDLABEL& label) {
    if (scene.command == IDM_UNDO && scene.view == PZVIEW_XML && !scene.typed.empty()) return false;
    const bool isArrow = label.key >= VK_LEFT && label.key <= VK_DOWN;
    const bool isInDesign = scene.view == PZVIEW_DESIGN && scene.typed.empty();
    const bool isViews = label.modifiers & kShown && scene.view == PZVIEW_PROPERTIES;
    return label.key && !isViews && (isInDesign || !isArrow);
}

void giveFromEachPlace(Round& round, KX_APPRECORD* app, const Scene& scene) {
    std::optional<std::pair<string, Outcome>> first;
    const PZV_COMMANDLABEL& label = pzvFindCommand(scene.command)->label;
    const string name = withoutMarks(string(label.text));
    for (const auto& [place, title] : kPlaces) {
        if (place == Place::Key && !isMeantByKey(scene, label)) continue;
        // What is clicked is meant then, and no more what was typed.
        if (place == Place::ContextMenu && !scene.typed.empty()) continue;
        Person person(app, scene);
        const Outcome outcome = person.command(place);
        if (!person.isOpen()) return round.differs(name + " closes the object", title);
        if (outcome.answer == Answer::NotThere) continue;
        const string where = string(title) + " in " + scene.view;
        if (const string what = firstOther(outcome.undone, outcome.before); !what.empty())
            round.differs("Undo leaves another " + what + " behind " + name,
                          where + ": " + firstDifference(outcome.undone.at(what), outcome.before.at(what)));
        if (!first) {
            first = {where, outcome};
            continue;
        }
        const auto& [firstWhere, wanted] = *first;
        if (place != Place::Key && outcome.answer != wanted.answer)
            round.differs(name + " is grey in one place", where + " and " + firstWhere);
        else if (const string what = firstOther(outcome.after, wanted.after); !what.empty())
            round.differs(name + " leaves another " + what + " by " + title,
                          where + " and " + firstWhere + ": " +
                              firstDifference(outcome.after.at(what), wanted.after.at(what)));
    }
}

void takeBackWhatIsTyped(Round& round, KX_APPRECORD* app, const Scene& scene) {
    const Outcome outcome = Person(app, scene).typeAndUndo();
    if (outcome.answer == Answer::NotThere) return;
    if (outcome.answer == Answer::Grey) round.differs("Undo is grey while somebody types", scene.view);
    if (const string what = firstOther(outcome.after, outcome.before); !what.empty())
        round.differs("Undo leaves another " + what + " than before somebody typed",
                      scene.view + ": " + firstDifference(outcome.after.at(what), outcome.before.at(what)));
}

bool hasOtherPlaces(const PZV_COMMAND& command) {
    constexpr unsigned kOfControls[] = {IDM_DUPLICATE, IDM_BRING_TO_FRONT, IDM_SEND_TO_BACK,
                                        IDM_PROPERTIES_20024};
    return command.label.key || hasButton(command.id) ||
           std::ranges::find(kOfControls, command.id) != std::end(kOfControls);
}

// Nothing is saved, and the object stays open.
bool isLeftOut(unsigned command) {
    return kLeftOut.contains(command) || command == IDM_SAVE || command == IDM_CLOSE;
}

// Those that menus alone offer come less often.
vector<unsigned> commandsToGive() {
    vector<unsigned> commands;
    for (const PZV_COMMAND& command : pzvCommands())
        if (!command.label.text.empty() && command.run && !isLeftOut(command.id))
            commands.insert(commands.end(), hasOtherPlaces(command) ? 8 : 1, command.id);
    return commands;
}
}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();
    kxvmLibListSet({SampleLibrary()});
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create, {pzvNamedFormatDlg, pzvToolFunctionDlg});
    frame = app->frameWindow;
    PumpMessages();
    const MessageBoxAnswers boxes([](const ShownMessageBox& box) {
        dialogs += box.text + "; ";
        return (box.flags & 0xF) >= MB_YESNOCANCEL ? IDNO : IDOK;  // nothing is saved
    });
    const ChooserAnswers choosers;
    const PopupMenuAnswers menus([](HMENU) { return 0u; });
    const auto timer = SetTimer(nullptr, 0, 1, answerDialog);
    const vector<unsigned> commands = commandsToGive();
    for (int step = 0; step < 8; ++step) {
        if (!round.next()) continue;
        Scene scene;
        scene.sample = round.oneOf(SampleFiles());
        scene.view = round.oneOf(
            vector<const char*>{PZVIEW_DESIGN, PZVIEW_DESIGN, PZVIEW_DESIGN, PZVIEW_PREVIEW, PZVIEW_PREVIEW,
                                PZVIEW_COLUMNS, PZVIEW_DATA, PZVIEW_CONTROLS, PZVIEW_XML, PZVIEW_PROPERTIES});
        for (int selected = round.below(4); selected > 0; --selected)
            scene.selected.push_back(round.below(50));
        if (round.onceIn(3)) scene.typed = "7";
        scene.field = round.below(9);
        scene.copied = round.below(3);
        scene.command = round.oneOf(commands);
        scene.confirms = round.onceIn(2);
        round.tell(std::filesystem::path(scene.sample).stem().string() + ", " + scene.view + ", " +
                   std::to_string(scene.selected.size()) + " selected" +
                   (scene.typed.empty() ? "" : ", typing") + ": " +
                   string(pzvFindCommand(scene.command)->label.text));
        if (!scene.typed.empty()) takeBackWhatIsTyped(round, app, scene);
        giveFromEachPlace(round, app, scene);
    }
    KillTimer(nullptr, timer);
    kxsysEndFrame();
    return round.hasDifference();
}
