// Draws and changes objects, and opens what was saved of them on another computer; there they are the same.
#include "control/window/control_window.h"
#include "drawn.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "painter/editing/place_tool.h"
#include "painter/object/band_places.h"
#include "runtime/formats/locale_formats.h"
#include "stock.h"
#include "tests/content.h"
#include "tests/objects.h"
#include "tests/painter/offered_values.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "win32/testing_choosers.h"

namespace {
constexpr const char* kSeen = "TRAVELS_SEEN";  // tells the other computer where to write what it sees
constexpr const char* kCountry = "TRAVELS_COUNTRY";
const vector<string> kCountries = {"en_US", "de_DE", "sv_SE", "hu_HU", "ar_EG", "en_IN", "tr_TR", "ja_JP"};
const vector<string> kSaved = {"library", "source.srz", "report.qrf"};
const vector<string> kTyped = {"Größe: 5\"", "a~b", "1,5", "漢字 & co", "=x"};

string typedInDialogs = "1";
// The first time with an answer.
void answerDialog(HWND, UINT, std::uintptr_t, DWORD) {
    static HWND last;
    const HWND dialog = GetActiveWindow(), confirm = dialog ? GetDlgItem(dialog, IDOK) : nullptr;
    if (!confirm) return;
    if (std::exchange(last, dialog) == dialog) return static_cast<void>(SendMessage(dialog, WM_CLOSE, 0, 0));
    TypeText(typedInDialogs);
    SendMessage(confirm, BM_CLICK, 0, 0);
}

// What is to be the same, by its name.
using Sights = std::map<string, string>;

class Computer {
  public:
    Computer(KX_APPRECORD* app, string folder) : app_(app), folder_(std::move(folder)) {
        kxvmLibListSet({file("own.kxl"), SampleLibrary()});
        const string stock = file("rows.db");
        kxdtsSetStandardLogin({.database = std::filesystem::exists(stock) ? stock : SampleDatabase()});
    }

    string file(const string& name) const { return folder_ + '/' + name; }
    PZV_PAINTER* open(const string& saved) {
        document_ = kxsysOpenObject(
            app_, saved == kSaved[0] ? kxvmLibJoinName(file("own.kxl"), "object") : file(saved));
        PumpMessages();
        return ProgramTest::pzvPainterIn(document_);
    }
    void close() const {
        SendMessage(GetParent(document_), WM_CLOSE, 0, 0);
        PumpMessages();
    }
    bool saveCopy(const string& name) const {
        std::filesystem::remove(file(name));
        const ChooserAnswers chosen({file(name)});
        ChooseMenuCommand(app_->frameWindow, IDM_SAVE_AS_FILE);
        PumpMessages();
        return std::filesystem::exists(file(name));
    }
    static HWND rowsOf(const PZV_PAINTER& painter) {
        painter.registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        return PreviewOf(painter);
    }

    Sights look(const PZV_PAINTER& painter) const {
        Sights seen;
        const PZV_COMPILED object = pzvWrittenObject(painter);
        object->object.savedRows.clear();
        string& design = seen["design"] = zve::writeObject(object->object);
        // Report files also keep lists, reports within and what the person answered and wrote.
        for (const char* const kept : {"listed(", "nested(report=", "retrieved(", "written("})
            design.resize(std::min(design.find(kept), design.size()));
        std::map<string, string> places;
        for (const auto& [id, control] : painter.controls) {
            if (control->kind == PZV_KIND::SELECTION) continue;  // stands for others
            // These may fill the window.
            if (control->kind == PZV_KIND::OLE || control->kind == PZV_KIND::GRAPH) continue;
            const RECT rect = kxDrawGetGobPlace(painter.surface, control->gob).rect;
            for (const long edge : {rect.left, rect.top, rect.right, rect.bottom})
                places[control->name] += ' ' + std::to_string(edge);
        }
        for (const auto& [name, place] : places) seen["places"] += name + place + '\n';
        if (const HWND rows = rowsOf(painter)) lookAtRows(rows, seen);
        SetFocus(painter.surface);
        for (const char* const copy : {"again.srz", "again.qrf", "again.xml"})
            seen[copy] = saveCopy(copy) ? ContentOf(file(copy)) : "none";
        return seen;
    }
    Sights lookAtAll() {
        Sights seen;
        for (const string& saved : kSaved) {
            const PZV_PAINTER* const painter = open(saved);
            if (painter)
                for (const auto& [name, text] : look(*painter)) seen[saved + ": " + name] = text;
            close();
        }
        return seen;
    }

  private:
    void lookAtRows(HWND rows, Sights& seen) const {
        control::ControlWindow::of(rows)->fetchAll();
        zveSetCurrentCell(rows, 1, 1);
        SendMessage(rows, WM_VSCROLL, SB_TOP, 0);  // the cell may begin below its row
        PumpMessages();
        for (const string& name : {file("rows.txt"), file("rows.pdf")})
            zveSendMessage(rows, ZVEM_SAVE_ROWS, ZVE_SAVED_BY_NAME, reinterpret_cast<LPARAM>(name.c_str()));
        seen["rows"] = ContentOf(file("rows.txt"));
        std::system(("cd '" + folder_ +
                     "' && pdftotext -layout rows.pdf paper.txt && pdftoppm -l 3 -r 60 rows.pdf > rows.ppm")
                        .c_str());
        seen["paper"] = ContentOf(file("paper.txt"));
        seen["picture of the paper"] = std::to_string(std::hash<string>()(ContentOf(file("rows.ppm"))));
        string& texts = seen["window"];
        heardText = [&](HDC dc, const RECT& place, std::string_view text) {
            texts += string(text) + " at " + std::to_string(place.left) + ',' + std::to_string(place.top) +
                     " in " + std::to_string(GetTextColor(dc)) + '\n';
        };
        DeleteObject(zveMetafilePicture(rows, {1200, 2000}));
        heardText = nullptr;
    }

    KX_APPRECORD* app_;
    const string folder_;
    HWND document_ = nullptr;
};

constexpr char kEnd = '\x1e';
void write(const string& path, const Sights& seen) {
    std::ofstream file(path, std::ios::binary);
    for (const auto& [name, text] : seen) file << name << kEnd << text << kEnd;
}
Sights read(const string& path) {
    std::ifstream file(path, std::ios::binary);
    Sights seen;
    for (string name, text; std::getline(file, name, kEnd) && std::getline(file, text, kEnd);)
        seen[name] = text;
    return seen;
}

class Traveller {
  public:
    Traveller(Round& round, KX_APPRECORD* app) : round_(round), app_(app) {
        std::filesystem::create_directories(home_ + "/samples");
        std::filesystem::copy("samples/photos", home_ + "/samples/photos");
        country_ = round.next() ? round.oneOf(kCountries) : "en_US";
        kxvmUseLocaleFormats(country_);
        round.tell(country_);
        string source;
        if (round.next() && round.onceIn(2)) {
            const string sample = round.oneOf(SampleFiles());
            round.tell(sample);
            source = ContentOf(sample);
        } else {
            KX_TRANSACTION rows;
            kxvmDbConnect(rows, {.database = home_ + "/rows.db", .create = true});
            fillRows(round, rows);
            source = (round.next() && round.onceIn(3) ? newObject(round, rows) : randomObject(round)).source;
        }
        const KX_LIBRARYPTR library = kxvmLibCreate(home_ + "/own.kxl");
        for (const auto& [name, text] :
             {std::pair<const char*, string>{"object", source}, {"kinds", kKinds}, {"inner", kInner}})
            kxvmLibObjectSave(*library, name, {text, "", "", "", 0});
    }

    void travel(const string& program) {
        Computer own(app_, home_);
        PZV_PAINTER* const painter = own.open(kSaved[0]);
        if (!painter) return round_.differs("the object doesn't open", "");
        for (int step = 0; step < 12; ++step)
            if (round_.next()) draw(*painter);
        if (round_.next() && round_.onceIn(2)) changeRows(*painter);
        ChooseMenuCommand(app_->frameWindow, IDM_SAVE);
        PumpMessages();
        if (pzvHasChanges(*painter)) return round_.differs("the object can't be saved", "");
        for (const string& copy : {kSaved[1], kSaved[2]})
            if (!own.saveCopy(copy)) return round_.differs("no " + copy, "");
        const Sights drawn = own.look(*painter);
        own.close();
        const Sights opened = own.lookAtAll();
        for (const string& saved : kSaved)
            for (const auto& [name, was] : drawn)
                if (!name.starts_with("again") &&
                    (saved == kSaved[2] || !hasOtherRows_ || name == "design" || name == "places"))
                    compare("opened again", saved + ": " + name, opened, was);
        go(program, opened);
    }

  private:
    void go(const string& program, const Sights& opened) {
        const bool isAbroad = round_.next() && round_.onceIn(2),
                   hasOtherFonts = round_.next() && round_.onceIn(3),
                   hasOtherScreen = round_.next() && round_.onceIn(3);
        const string country = isAbroad ? round_.oneOf(kCountries) : country_;
        round_.tell("to " + country + (hasOtherFonts ? ", other fonts" : "") +
                    (hasOtherScreen ? ", another screen" : ""));
        const string there = root_ + "/Sent by Zoë", seen = root_ + "/seen";
        std::filesystem::rename(home_, there);
        std::ofstream(root_ + "/fonts.conf")
            << "<fontconfig><dir>/usr/share/fonts/truetype/dejavu</dir></fontconfig>";
        std::system(("cd '" + there + "' && ZEVOFORM_CONFIG=" + root_ + "/other " + kSeen + '=' + seen + ' ' +
                     kCountry + '=' + country +
                     (hasOtherFonts ? " FONTCONFIG_FILE=" + root_ + "/fonts.conf" : "") +
                     (hasOtherScreen ? " QT_SCALE_FACTOR=1.5 " : " ") + program + " 1 > /dev/null")
                        .c_str());
        const Sights found = read(seen);
        for (const auto& [name, was] : opened) {
            const bool isWindow = name.ends_with("window"), isShown = isWindow || name.ends_with("paper");
            // Computed texts are of the country.
            if (country != country_ && (isShown || name.ends_with("rows"))) continue;
            if (isShown && (hasOtherFonts || (hasOtherScreen && isWindow))) continue;
            compare("there", name, found, was);
        }
    }
    void compare(const string& where, const string& name, const Sights& seen, const string& was) {
        const auto is = seen.find(name);
        if (is == seen.end())
            round_.differs("missing " + where, name);
        else if (is->second != was)
            round_.differs("another " + name.substr(name.find(": ") + 2) + ' ' + where,
                           name + ": " + firstDifference(is->second, was));
    }

    void draw(PZV_PAINTER& painter) {
        constexpr PZV_KIND kTools[] = {
            PZV_KIND::TEXT, PZV_KIND::RECTANGLE, PZV_KIND::LINE,     PZV_KIND::COMPUTE, PZV_KIND::TODAY,
            PZV_KIND::PAGE, PZV_KIND::BUTTON,    PZV_KIND::GROUPBOX, PZV_KIND::ELLIPSE, PZV_KIND::BITMAP};
        const POINT from{20 + round_.below(600), 20 + round_.below(300)};
        const auto gobs = pzvTopLevelGobs(painter);
        const int act = round_.below(8);
        if (act < 2) {
            const ChooserAnswers chosen({home_ + "/samples/photos/man1.svg"});
            typedInDialogs =
                round_.oneOf(vector<string>{"1.5", "today()", "'Größe ' + 1.5", "date('2026-12-05')"});
            const PZV_KIND tool = round_.oneOf(kTools);
            round_.tell("draw a " + std::to_string(int(tool)) + " at " + std::to_string(from.x) + ',' +
                        std::to_string(from.y) + ", answer " + typedInDialogs);
            pzvChooseTool(painter, tool);
            drag(painter.surface, from);
        } else if (act == 2) {
            round_.tell("drag from " + std::to_string(from.x) + ',' + std::to_string(from.y));
            drag(painter.surface, from);
        } else if (!gobs.empty()) {
            pzvSelectGobs(painter, {round_.oneOf(gobs)});
            const string& text = round_.oneOf(kTyped);
            if (act == 3) {
                round_.tell("type " + text);
                SetFocus(painter.surface);
                TypeText(text);
            } else if (act > 5) {
                typeProperty(painter);
            } else if (const auto choice =
                           ChooseAnything(painter, [&](int end) { return round_.below(end); })) {
                round_.tell(choice->what);
            }
        }
        typedInDialogs = "1";
        PumpMessages();
    }
    void typeProperty(PZV_PAINTER& painter) {
        const vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
        if (selected.empty()) return;
        const auto type = PZV_PROPERTYSESSION::of(painter).typeOf(selected.front()->id);
        PZV_VARIABLE& variable = type->variables()[size_t(round_.below(int(type->variables().size())))];
        if (!OfferedValues(painter, variable).empty() || variable.GetName() == string("Name")) return;
        const string text =
            round_.oneOf(vector<string>{"1,5", "12", "0.5", "dd.mm.yyyy", "#,##0.00", "Größe ~\"x\""});
        if (variable.SetValue(text) == S_OK)
            round_.tell(string(type->GetName()) + '.' + variable.GetName() + " is typed as " + text);
    }
    void drag(HWND surface, POINT from) {
        const POINT to{from.x + round_.below(150), from.y + round_.below(60)};
        MousePress(surface, from.x, from.y);
        MouseMove(surface, to.x, to.y, MK_LBUTTON);
        MouseRelease(surface, to.x, to.y);
        PumpMessages();
    }
    // Nothing is brought to the database.
    void changeRows(const PZV_PAINTER& painter) {
        const HWND rows = Computer::rowsOf(painter);
        const long count = rows ? zveSendMessage(rows, ZVEM_ROW_COUNT, 0, 0) : 0;
        for (int times = 3; count && times > 0; --times) {
            const long row = 1 + round_.below(int(std::min(count, 20L)));
            const int column = 1 + round_.below(6);
            const string text = round_.oneOf(vector<string>{"7", "Zoë", "2026-12-05", "1.5", ""});
            round_.tell("type " + text + " into row " + std::to_string(row) + ", column " +
                        std::to_string(column));
            SetFocus(rows);
            if (zveSetCurrentCell(rows, row, column)) continue;
            KeyPress('A', MK_CONTROL);
            text.empty() ? KeyPress(VK_DELETE) : TypeText(text);
            KeyPress(VK_TAB);
            KeyPress(VK_ESCAPE);  // what was refused
            hasOtherRows_ = true;
        }
        // As when they are opened.
        if (rows)
            for (const UINT arrange : {ZVEM_FILTER, ZVEM_SORT}) zveSendMessage(rows, arrange, 0, 0);
        SetFocus(painter.surface);
        PumpMessages();
    }

    Round& round_;
    KX_APPRECORD* app_;
    const string root_ = std::getenv("TMPDIR"), home_ = root_ + "/home";
    string country_;
    bool hasOtherRows_ = false;
};
}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create, {pzvNamedFormatDlg, pzvToolFunctionDlg});
    PumpMessages();
    const MessageBoxAnswers boxes([](const ShownMessageBox&) { return IDNO; });
    const auto timer = SetTimer(nullptr, 0, 20, answerDialog);
    if (const char* const seen = std::getenv(kSeen)) {
        kxvmUseLocaleFormats(std::getenv(kCountry));
        write(seen, Computer(app, std::filesystem::current_path()).lookAtAll());
    } else {
        Traveller(round, app).travel(std::filesystem::canonical(words[0]));
    }
    KillTimer(nullptr, timer);
    kxsysEndFrame();
    return round.hasDifference();
}
