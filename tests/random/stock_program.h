// The program with a random object in it, as a person opens, fills, prints and saves it.
#pragma once

#include <filesystem>

#include "control/window/control_window.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "runtime/formats/locale_formats.h"
#include "stock.h"
#include "tests/painter/program.h"
#include "tests/servers/servers.h"
#include "views/preview/run_window.h"
#include "win32/testing_choosers.h"

class StockProgram {
  public:
    explicit StockProgram(Round& round) : round_(round), folder_(std::getenv("TMPDIR")) {
        PZV_Startup();
        if (round.next()) {
            const string country =
                round.oneOf(vector<const char*>{"en_US", "en_US", "de_DE", "fr_FR", "de_CH", "en_IN"});
            kxvmUseLocaleFormats(country);
            round.tell(country);
        }
        const Server file{{.database = folder_ + "/rows.db", .create = true}, {}};
        const auto server = serverFor(round.seed());
        const auto& [login, password] = server ? *server : file;
        kxvmDbConnect(rows_, login, password);
        fillRows(round, rows_);
        design_ = round.next() && round.onceIn(4) ? newObject(round, rows_) : randomObject(round);
        const KX_LIBRARYPTR objects = kxvmLibCreate(library());
        for (const auto& [name, source] : {std::pair<const char*, string>{"object", design_.source},
                                           {"kinds", kKinds},
                                           {"inner", kInner},
                                           {"composite", kComposite}})
            kxvmLibObjectSave(*objects, name, {source, "", "", "", 0});
        kxvmLibListSet({library()});
        app_ = kxsysStartFrame(zvResources(), PZV_Create);
        if (server)
            app_->transaction = &rows_;  // nobody is asked for a password
        else
            kxdtsSetStandardLogin({.database = folder_ + "/rows.db"});
    }
    ~StockProgram() {
        if (app_->transaction == &rows_) app_->transaction = nullptr;
        for (const ShownMessageBox& box : boxes_.shown()) round_.differs("a message", box.text);
        kxsysEndFrame();
    }

  protected:
    string file(const string& form) const { return folder_ + "/out." + form; }
    string library() const { return folder_ + "/ways.kxl"; }
    void command(unsigned id) const {
        SendMessage(document_, WM_COMMAND, id, 0);
        PumpMessages();
    }
    bool save(const string& form) const {
        std::filesystem::remove(file(form));
        const ChooserAnswers chosen({file(form)});
        command(IDM_SAVE_ROWS_AS);
        return std::filesystem::exists(file(form));
    }
    void saveAs(const vector<const char*>& forms, HWND control, const string& where) const {
        for (const char* const form : forms)
            if (!save(form))
                round_.differs("no " + string(form) + " of the " + where, zveLastMessage(control));
    }
    // The preview of an object in the library, or of a file.
    HWND open(const string& name) {
        document_ =
            kxsysOpenObject(app_, name.find('/') == string::npos ? kxvmLibJoinName(library(), name) : name);
        PumpMessages();
        painter_ = ProgramTest::pzvPainterIn(document_);
        if (!painter_) return nullptr;
        painter_->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        return PreviewOf(*painter_);
    }
    HWND run(PZV_OPENREQUEST entry) {
        document_ = PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = std::move(entry)}, app_);
        PumpMessages();
        return document_ ? pzvFindEngineControl(document_) : nullptr;
    }
    void close() const {
        SendMessage(GetParent(document_), WM_CLOSE, 0, 0);
        PumpMessages();
    }
    // Into fields that are there, and saves it.
    void type(HWND control) const {
        static const std::map<string, vector<string>> kTyped = {
            {"price", {"77", "0"}},      {"pieces", {"3", "1200"}}, {"label", {"typed", "12"}},
            {"day", {"2025-03-04", ""}}, {"rate", {"2"}},           {"hour", {"10:20:30"}}};
        SetFocus(control);
        const long rows = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
        for (const auto& [name, texts] : kTyped) {
            const string& text = round_.oneOf(texts);
            const long row = 1 + round_.below(int(std::max(rows, 1L)));
            if (round_.onceIn(2) || zveSetCurrentCell(control, row, zveFindColumnRef(control, name)))
                continue;
            round_.tell("type " + text + " into " + name + " of row " + std::to_string(row));
            KeyPress('A', MK_CONTROL);
            text.empty() ? KeyPress(VK_DELETE) : TypeText(text);
        }
        zveSetCurrentCell(control, 1, zveFindColumnRef(control, "id"));
        PumpMessages();
        command(IDM_UPDATE);
    }
    void sort(HWND control, const string& where) const {
        const string order = round_.oneOf(vector<const char*>{"price D", "label A", "day A id D"});
        const string filter = round_.oneOf(vector<const char*>{"", "", "pieces > 0", "isNull(day)"});
        round_.tell("sort the " + where + " by " + order + " and filter it by " + filter);
        zveSendMessage(control, ZVEM_SET_FILTER, 0, LPARAM(filter.c_str()));
        zveSendMessage(control, ZVEM_FILTER, 0, 0);
        zveSendMessage(control, ZVEM_SET_SORT, 0, LPARAM(order.c_str()));
        zveSendMessage(control, ZVEM_SORT, 0, 0);
        zveSetCurrentCell(control, 1, zveFindColumnRef(control, "id"));
    }

    Round& round_;
    const string folder_;
    KX_TRANSACTION rows_;
    Design design_;
    KX_APPRECORD* app_ = nullptr;
    HWND document_ = nullptr;
    PZV_PAINTER* painter_ = nullptr;

  private:
    const MessageBoxAnswers boxes_;
};

// Signs that markup writes as names.
inline string plainText(string markup) {
    for (const auto& [code, sign] : {std::pair("&lt;", "<"),
                                     {"&gt;", ">"},
                                     {"&quot;", "\""},
                                     {"&#39;", "'"},
                                     {"&apos;", "'"},
                                     {"&amp;", "&"}})
        markup = std::regex_replace(markup, std::regex(code), sign);
    return markup;
}
