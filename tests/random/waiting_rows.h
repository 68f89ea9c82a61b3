// A second window over the same connection: most of its rows wait in the database, and anything may end them.
// What stands for all rows must be all of them, or say why not.
#pragma once

#include <sqlite3.h>
#include <unistd.h>

#include <fstream>

#include "control/control.h"
#include "host/commands.h"
#include "host/frame/database_session.h"
#include "painter/editing/edit.h"
#include "painter/object/preferences.h"
#include "round.h"
#include "tests/control/long_work.h"
#include "tests/painter/program.h"

struct Difference {
    string kind, details;
};

class WaitingRows {
  public:
    WaitingRows(Round& round, KX_APPRECORD* app, string folder, const MessageBoxAnswers& boxes)
        : round_(round), app_(app), folder_(std::move(folder)), boxes_(boxes) {
        sqlite3_open((folder_ + "/rows.db").c_str(), &file_);
        sqlite3_exec(file_,
                     "CREATE TABLE number(n INT NOT NULL PRIMARY KEY);"
                     "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < 2000) "
                     "INSERT INTO number SELECT n FROM c",
                     nullptr, nullptr, nullptr);
    }
    ~WaitingRows() { sqlite3_close(file_); }

    void open() {
        const string path = folder_ + "/waiting.srz";
        std::ofstream(path) << "release 9;\nzevoform(units=1)\nheader(height=20)\ndetail(height=20)\n"
                               "table(column=(type=long update=yes key=yes updatewhereclause=yes name=n "
                               "dbname=\"number.n\") retrieve.asneeded=yes retrieve=\"" +
                                   select(0) +
                                   "\" update=\"number\" updatewhere=0)\ncolumn(band=detail id=1 x=\"0\" "
                                   "y=\"0\" width=\"90\" height=\"18\" name=n edit.limit=0)\n";
        document_ = kxsysOpenObject(app_, path);
        PumpMessages();
        painter_ = ProgramTest::pzvPainterIn(document_);
        if (!painter_) throw Difference{"no painter", path};
        ChooseMenuCommand(app_->frameWindow, IDM_PREVIEW);  // unless it shows already, as the last one's did
        view_ = GetParent(control());
        retrieved();
    }
    // One step, with this window in front.
    void act() {
        using Act = void (WaitingRows::*)();
        constexpr Act acts[] = {
            &WaitingRows::save,     &WaitingRows::save,       &WaitingRows::save,
            &WaitingRows::retrieve, &WaitingRows::retrieve,   &WaitingRows::retrieve,
            &WaitingRows::filter,   &WaitingRows::sort,       &WaitingRows::design,
            &WaitingRows::error,    &WaitingRows::disconnect, &WaitingRows::deleteAll,
            &WaitingRows::scroll,   &WaitingRows::leave,      &WaitingRows::refill,
            &WaitingRows::end,      &WaitingRows::count,      &WaitingRows::writeMeanwhile};
        SendMessage(app_->mdiClient, WM_MDIACTIVATE, WPARAM(GetParent(document_)), 0);
        SetFocus(view_);
        PumpMessages();
        (this->*round_.oneOf(acts))();
        PumpMessages();
    }

  private:
    using Numbers = std::set<long>;
    struct Condition {
        const char* text;
        bool (*holds)(long n);
    };
    inline static const Condition kConditions[] = {
        {"", [](long) { return true; }},
        {"n < 40 or n > 1200", [](long n) { return n < 40 || n > 1200; }},
        {"mod(n, 3) = 0", [](long n) { return n % 3 == 0; }}};

    // An error comes in that row.
    static string select(long error) {
        return "SELECT CASE WHEN n = " + std::to_string(error) +
               " THEN abs(-9223372036854775807 - 1) ELSE n END AS n FROM number";
    }
    HWND control() const {
        for (int tries = 0; tries < 3000; ++tries) {
            PumpMessages();
            if (const auto found = pzvAsk(pzvPublisherOf(*painter_), PZVE_PREVIEW)) return HWND(found);
            if (view_) SendMessage(view_, WM_TIMER, 1, 0);
            // The view names none where an error came before the first row.
            if (error_ && tries > 300) return GetWindow(view_, GW_CHILD);
            usleep(1000);
        }
        throw Difference{"the waiting rows don't come back", ""};
    }
    void command(unsigned id) {
        SendMessage(document_, WM_COMMAND, id, 0);
        PumpMessages();
    }
    bool isRetrieving() const { return pzvAsk(pzvPublisherOf(*painter_), PZVE_QUERYMOVE); }

    // ---- Cancel at a random moment: what shows with such a button, or else the retrieval

    enum class Pressed { Nothing, Dialog, Retrieval, Fetching };
    Pressed interrupting(const std::function<void()>& work) {
        Pressed pressed = Pressed::Nothing;
        if (!round_.onceIn(3)) {
            work();
            return pressed;
        }
        int looks = round_.below(400);
        const AtFirstLook look([&] {
            if (--looks > 0) return false;
            if (pressCancel()) {
                pressed = Pressed::Dialog;
            } else if (isRetrieving()) {
                pressed = Pressed::Retrieval;
                SendMessage(document_, WM_COMMAND, IDM_CANCEL_RETRIEVE, 0);
            } else if (const auto found = pzvAsk(pzvPublisherOf(*painter_), PZVE_PREVIEW)) {
                pressed = Pressed::Fetching;
                zveEndRetrieve(HWND(found));
            }
            return true;
        });
        const Impatient impatient;
        work();
        if (pressed != Pressed::Nothing) round_.tell("  and Cancel meanwhile");
        return pressed;
    }

    // ---- The model

    Numbers table() const {
        Numbers numbers;
        const auto take = [](void* into, int, char** texts, char**) {
            static_cast<Numbers*>(into)->insert(std::atol(texts[0]));
            return 0;
        };
        sqlite3_exec(file_, "SELECT n FROM number", take, &numbers, nullptr);
        return numbers;
    }
    Numbers shown() const {
        Numbers numbers;
        for (const long n : rows_)
            if (condition_->holds(n)) numbers.insert(n);
        return numbers;
    }
    void retrieved() {
        rows_ = table();
        condition_ = design_;
        areHarmed_ = error_ != 0;
        isStopped_ = false;
        deleted_.clear();
    }
    void refused(const string& what, const string& reason) const {
        if (reason.empty()) throw Difference{what + " is refused without a reason", ""};
        const bool isOthers = reason.find("transaction ended") != string::npos;  // another window's update
        if (!areHarmed_ && !isOthers) throw Difference{what + " is refused in vain", reason};
    }

    // ---- Steps

    void save() {
        const string path = folder_ + "/waiting.txt";
        std::remove(path.c_str());
        round_.tell("save the waiting rows as a file");
        const HWND from = control();
        long saved = 0;
        const Pressed pressed = interrupting(
            [&] { saved = zveSendMessage(from, ZVEM_SAVE_ROWS, ZVE_SAVED_TEXT, LPARAM(path.c_str())); });
        areHarmed_ |= pressed == Pressed::Fetching;
        std::ifstream file(path);
        if ((saved == 0) != file.is_open())
            throw Difference{"a refused file is there, or a saved one isn't", ""};
        if (saved == -1) return refused("a file", zveLastMessage(from));
        if (saved != 0 && pressed == Pressed::Nothing) throw Difference{"a file is cancelled by nobody", ""};
        if (saved != 0) return;
        Numbers numbers;
        string line;
        std::getline(file, line);  // the column's name
        while (std::getline(file, line)) numbers.insert(std::atol(line.c_str()));
        const Numbers wanted = shown();
        if (isStopped_ && std::ranges::includes(wanted, numbers)) {
            if (numbers.size() < wanted.size() && zveStatusText(from).empty())
                throw Difference{"nobody says that the person stopped the retrieval", ""};
        } else if (numbers != wanted) {
            throw Difference{"a part passes for the whole",
                             std::to_string(numbers.size()) + " rows of " + std::to_string(wanted.size())};
        }
    }
    void retrieve() {
        constexpr long kLimits[] = {0, 0, 100, 1000, 2000};
        const long limit = round_.oneOf(kLimits);
        round_.tell("retrieve the waiting rows" + (limit ? ", " + std::to_string(limit) + " at most" : ""));
        kxsysProfileSetString(app_, PZV_PREFERENCES, "report_governor_rows", limit ? "1" : "0");
        kxsysProfileSetString(app_, PZV_PREFERENCES, "report_governor_rows_limit", std::to_string(limit));
        const Pressed pressed = interrupting([&] {
            app_->companionTool = true;  // which has limits
            command(IDM_RETRIEVE);
            SendMessage(view_, WM_TIMER, 1, 0);
            app_->companionTool = false;
            control();
        });
        retrieved();
        areHarmed_ |= (limit && limit < long(rows_.size())) || pressed == Pressed::Fetching;
        isStopped_ = pressed == Pressed::Retrieval;
    }
    void changeTable(zve::PropertyId property, const string& value) {
        pzvEditDesign(*painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
            zve::Element& table = object.need(zve::Section::TABLE);
            value.empty() ? table.unset(property) : table.set(property, value);
        });
        PumpMessages();
        SendMessage(view_, WM_TIMER, 1, 0);
        control();
    }
    void filter() {
        const Condition& next = round_.oneOf(kConditions);
        if (&next == design_) return;
        round_.tell(string("filter the waiting rows: ") + next.text);
        const Pressed pressed = interrupting([&] { changeTable("filter", next.text); });
        design_ = &next;
        if (pressed != Pressed::Dialog) condition_ = design_;
        areHarmed_ |= pressed == Pressed::Fetching;
    }
    void sort() {
        const string next = round_.onceIn(2) ? "n D " : "";
        if (next == sort_) return;
        round_.tell("sort the waiting rows: " + next);
        const Pressed pressed = interrupting([&] { changeTable("sort", next); });
        // The design's condition is asked again, also one whose work was cancelled before.
        if (pressed != Pressed::Dialog) condition_ = design_;
        areHarmed_ |= pressed == Pressed::Fetching;
        sort_ = next;
    }
    void design() {
        round_.tell("another width for the waiting rows");
        const int width = 40 + round_.below(60);
        areHarmed_ |= interrupting([&] {
                          pzvEditDesign(*painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
                              for (zve::Element& element : object.elements)
                                  if (element.section == zve::Section::COLUMN)
                                      element.set("width", std::to_string(width));
                          });
                          PumpMessages();
                          SendMessage(view_, WM_TIMER, 1, 0);
                          control();
                      }) == Pressed::Fetching;
    }
    void error() {
        const long next = round_.oneOf(vector<long>{0, 0, 90, 700, 1900});
        if (next == error_) return;
        round_.tell("an error in row " + std::to_string(next));
        error_ = next;
        changeTable("retrieve", select(next));
        retrieved();
    }
    void disconnect() {
        const bool isEnded = round_.onceIn(2);
        round_.tell(isEnded ? "end the connection" : "who connected disconnects");
        if (isEnded)
            host::EndConnection(app_);
        else
            kxdtsDisconnect(app_);  // the others still read
        areHarmed_ |= isEnded;
    }
    void scroll() {
        const long row = 1 + round_.below(2500);
        round_.tell("go to waiting row " + std::to_string(row));
        areHarmed_ |=
            interrupting([&] { zveSendMessage(control(), ZVEM_GO_TO_ROW, 0, row); }) == Pressed::Fetching;
    }
    // As hosts do after each retrieval.
    void end() {
        const HWND waiting = control();
        if (zveSendMessage(waiting, ZVEM_ROW_COUNT, 0, 0) == long(shown().size())) return;
        round_.tell("end the retrieval of the rows that wait");
        zveEndRetrieve(waiting);
        areHarmed_ = true;
    }
    void count() {
        round_.tell("count the waiting rows");
        const HWND asked = control();
        const string counted = zveDescribe(asked, "evaluate('count(n for all)', 1)");
        if (areHarmed_ || isStopped_) return;
        const long wanted = long(shown().size());
        if (std::atol(counted.c_str()) != wanted)
            throw Difference{"a part is counted for the whole", counted + " of " + std::to_string(wanted)};
    }
    // As another program does while the rows only show.
    void writeMeanwhile() {
        round_.tell("another program writes");
        control();
        int refused = SQLITE_BUSY;
        for (int tries = 0; refused && tries < 300; ++tries) {
            PumpMessages();
            refused = sqlite3_exec(file_, "UPDATE number SET n = n", nullptr, nullptr, nullptr);
            if (refused) usleep(1000);
        }
        if (refused) throw Difference{"rows that only show lock others out", sqlite3_errmsg(file_)};
    }
    void leave() {
        round_.tell("into the design and back");
        SetFocus(painter_->surface);
        PumpMessages();
        SetFocus(view_);
    }
    void deleteAll() {
        if (!round_.onceIn(3)) return;
        if (!zveSendMessage(control(), ZVEM_ROW_COUNT, 0, 0)) {  // then nobody can delete any
            if (!areHarmed_ && !isStopped_ && !shown().empty()) throw Difference{"no rows show", ""};
            return;
        }
        round_.tell("delete all waiting rows and update");
        const size_t told = boxes_.shown().size();
        command(IDM_DELETE_ALL_ROWS);
        if (boxes_.shown().size() > told) return refused("to delete all", boxes_.shown().back().text);
        const long left = zveSendMessage(control(), ZVEM_ROW_COUNT, 0, 0);
        if (left) throw Difference{"not all rows are deleted", std::to_string(left)};
        if (!isStopped_) deleted_ = shown();
        const Numbers before = table();
        command(IDM_UPDATE);
        if (isStopped_) return retrieveAgain();
        if (boxes_.shown().size() > told) throw Difference{"an update fails", boxes_.shown().back().text};
        Numbers wanted;
        std::ranges::set_difference(before, deleted_, std::inserter(wanted, wanted.end()));
        if (table() != wanted)
            throw Difference{"an update leaves other rows",
                             std::to_string(table().size()) + " instead of " + std::to_string(wanted.size())};
        retrieveAgain();
    }
    void retrieveAgain() {
        command(IDM_RETRIEVE);
        SendMessage(view_, WM_TIMER, 1, 0);
        control();
        retrieved();
    }
    // All numbers are there again.
    void refill() {
        if (table().size() == 2000 || !app_->transaction) return;
        round_.tell("all waiting rows are there again");
        KX_TRANSACTION& transaction = *app_->transaction;
        const bool isFilled = kxvmDbPrepare(transaction,
                                            "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c "
                                            "WHERE n < 2000) INSERT OR IGNORE INTO number SELECT n FROM c") &&
                              kxvmDbExecute(transaction) && kxvmDbCommit(transaction);
        if (!isFilled) throw Difference{"the table can't be filled", transaction.errorText};
        retrieveAgain();
    }

    Round& round_;
    KX_APPRECORD* app_;
    const string folder_;
    const MessageBoxAnswers& boxes_;
    sqlite3* file_ = nullptr;
    HWND document_ = nullptr, view_ = nullptr;
    PZV_PAINTER* painter_ = nullptr;

    Numbers rows_, deleted_;  // of the table, when they were retrieved
    const Condition* design_ = &kConditions[0];
    const Condition* condition_ = design_;  // by which the rows show
    string sort_;
    long error_ = 0;
    bool areHarmed_ = false;  // some may be missing, for a reason
    bool isStopped_ = false;  // by the person
};
