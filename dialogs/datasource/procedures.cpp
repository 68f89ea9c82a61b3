/*
 * Lists the database's stored procedures, lets a person choose one and builds the text that calls
 * it. Select leads through the steps: it checks that the database has procedures, reads and sorts
 * them, runs the dialog and then reads the arguments of the chosen one. Database errors stay in
 * the transaction, so Select looks there after reading the list and again after building the call.
 * The sorting, naming and call building are also open to other dialogs.
 */
#include "dialogs/datasource/procedures.h"

#include <algorithm>
#include <tuple>

#include "database/sql_text.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/form/form.h"
#include "host/host.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/object/preferences.h"
#include "resources/texts.h"

namespace {

using enum procedures::Id;

constexpr DialogControl kOptions[] = {
    dialog::check(kSystem, "&System Procedures").at(0, 0),
    dialog::check(kManual, "Manual &Result Set").at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Procedure:").at(0, 0),
    dialog::listBox(kProcedures, 10).at(1, 0).size(60, 10),
    dialog::panel(kOptions).at(2, 0),
    dialog::label("S&ource:", kSourceLabel).at(3, 0).fold(),
    dialog::textBox(kSource, 8, ES_READONLY).at(4, 0).fold(),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help"),
                                      dialog::button(kMore, "&More>>")};
constexpr DialogTemplate kLayout{"Select Stored Procedure", kControls, kButtons};

// What the form reads from and writes to the controls; the chosen procedure is kept in the
// Procedures object instead.
struct Entered {
    bool withSystem = false;
    bool describes = false;
    std::string source{};
};
constexpr forms::Field<Entered> kFields[] = {
    {forms::Check{kSystem}, &Entered::withSystem},
    {forms::Check{kManual}, &Entered::describes},
    {forms::Lines{{kSource}}, &Entered::source},
};

// Decides both the sorting and whether the owner is written in the list.
bool IsOwn(const KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure) {
    return procedure.owner == transaction.defaultOwner;
}

// Runs the dialog over a fixed list of procedures. The listed and chosen procedures are pointers
// into procedures_, so that vector must not change after construction.
class Procedures {
  public:
    Procedures(KX_TRANSACTION& transaction, std::vector<KX_DBPROCEDURE> procedures)
        : transaction_(transaction), procedures_(std::move(procedures)) {}

    // The result points into this object and is valid only as long as it lives; null means
    // cancelled. Without describes the check box for a manual result set is hidden, and nothing is
    // reported back.
    const KX_DBPROCEDURE* run(HWND owner, bool* describes) {
        const forms::Form<Entered> form{
            .fields = kFields,
            .help = {kHelp, 132},
            .open =
                [&](const forms::Place& place, Entered& entered) {
                    if (!describes) ShowWindow(GetDlgItem(place.dialog, kManual), SW_HIDE);
                    open(place.dialog, entered);
                },
            .refuse = [this](HWND, Entered&) { return chosen_ ? 0 : int{kProcedures}; },
            .used = [this](HWND dialog, Entered& entered, int control,
                           unsigned notification) { return use(dialog, entered, control, notification); },
        };
        Entered entered{.describes = describes && *describes};
        if (!forms::EditInDialog(kLayout, form, owner, entered)) return nullptr;
        if (describes) *describes = entered.describes;
        return chosen_;
    }

  private:
    // Adds the parts of the login that are known to the title: the first after a colon, the others
    // after dots. With host "srv", no database and owner "sales" it ends in ": srv.sales".
    void open(HWND dialog, const Entered& entered) {
        std::string title(kLayout.title);
        for (const std::string& part :
             {transaction_.login.host, transaction_.login.database, transaction_.defaultOwner})
            if (!part.empty()) title += (title.size() == kLayout.title.size() ? ": " : ".") + part;
        SetWindowText(dialog, title);
        list(dialog, entered.withSystem);
    }

    // Fills the list box and listed_ in step, so that a row number of the box is an index into
    // listed_. Both have to be emptied and filled together.
    void list(HWND dialog, bool withSystem) {
        listed_.clear();
        SendDlgItemMessage(dialog, kProcedures, LB_RESETCONTENT, 0, 0);
        for (const KX_DBPROCEDURE& procedure : procedures_) {
            if (procedure.system && !withSystem) continue;
            const std::string line = pzvListedName(transaction_, procedure);
            SendDlgItemMessage(dialog, kProcedures, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(line.c_str()));
            listed_.push_back(&procedure);
        }
        // The choice survives a refill if its procedure is still listed. When system procedures
        // are hidden again and one of them was chosen, the choice is dropped and OK disabled.
        const auto kept = std::ranges::find(listed_, chosen_);
        if (kept == listed_.end())
            chosen_ = nullptr;
        else
            SendDlgItemMessage(dialog, kProcedures, LB_SETCURSEL, static_cast<WPARAM>(kept - listed_.begin()),
                               0);
        EnableWindow(GetDlgItem(dialog, IDOK), chosen_ != nullptr);
    }

    // True when the source text was set anew and has to be shown; false when nothing relevant
    // changed.
    bool use(HWND dialog, Entered& entered, int control, unsigned notification) {
        if (control == kSystem && notification == BN_CLICKED) {
            list(dialog, entered.withSystem);
        } else if (control == kMore && notification == BN_CLICKED) {
            for (const int id : {kSourceLabel, kSource}) ShowWindow(GetDlgItem(dialog, id), SW_SHOW);
            // The focus leaves the More button before that button is hidden, as a hidden control
            // should not keep it.
            SetFocus(GetDlgItem(dialog, kProcedures));
            ShowWindow(GetDlgItem(dialog, kMore), SW_HIDE);
            showsSource_ = true;
        } else if (control == kProcedures) {
            const LRESULT row = SendDlgItemMessage(dialog, kProcedures, LB_GETCURSEL, 0, 0);
            const KX_DBPROCEDURE* const before = chosen_;
            // LB_GETCURSEL answers a negative number when no row is selected, which must not
            // become an index.
            chosen_ = row < 0 ? nullptr : listed_[static_cast<std::size_t>(row)];
            EnableWindow(GetDlgItem(dialog, IDOK), chosen_ != nullptr);
            // A double click counts as choosing and pressing OK. It comes after chosen_ is set,
            // because the refusal test looks at that.
            if (notification == LBN_DBLCLK && chosen_) SendMessage(dialog, WM_COMMAND, IDOK, 0);
            // Notifications that leave the choice as it was end here, which saves reading the same
            // source again.
            if (chosen_ == before) return false;
        } else {
            return false;
        }
        // The source is read from the database only once the person has asked to see it. Without a
        // choice the text is cleared.
        entered.source = chosen_ && showsSource_ ? kxvmDbProcedureSource(transaction_, *chosen_) : "";
        return true;
    }

    KX_TRANSACTION& transaction_;
    std::vector<KX_DBPROCEDURE> procedures_;
    // What the list box shows, row by row, without the system procedures that are hidden.
    std::vector<const KX_DBPROCEDURE*> listed_;
    const KX_DBPROCEDURE* chosen_ = nullptr;
    bool showsSource_ = false;
};

// Expressions and statements can say it, whatever the procedure calls it.
std::string NameOfArgument(std::string_view name, std::size_t place) {
    // The bool counts as 1 or 0, so exactly one leading "@" is dropped: "@id" becomes "id".
    name.remove_prefix(name.starts_with('@'));
    const std::string inCall = ':' + std::string(name);
    // The name is tried out as it would stand in a call. It is usable only if the reader of SQL
    // arguments finds a single argument there that spans the whole text, and if it is also a valid
    // name for expressions. Otherwise the position names it, counted from 1: the second argument
    // becomes "argument_2".
    const std::vector<std::string_view> read = kxdbArguments(inCall);
    const bool isWhole = read.size() == 1 && read[0] == inCall;
    return isWhole && pzvIsName(name) ? std::string(name) : "argument_" + std::to_string(place + 1);
}

// True when there was an error, which the person has then been told; callers stop on it.
bool TellError(HWND owner, const KX_TRANSACTION& transaction, std::string_view caption) {
    if (!transaction.errorCode) return false;
    MessageBox(owner,
               pzvFormatFromId(texts::kDatabaseErrorNumber,
                               {std::to_string(transaction.errorCode), transaction.errorText}),
               caption, MB_ICONHAND);
    return true;
}

std::optional<PZV_PROCEDURE> Select(HWND owner, KX_TRANSACTION& transaction, std::string_view caption,
                                    bool* describes) {
    if (!kxvmDbHasProcedures(transaction)) {
        MessageBox(owner, pzvFormatFromId(texts::kNoProcedures), caption, MB_ICONHAND);
        return std::nullopt;
    }
    std::vector<KX_DBPROCEDURE> known = pzvSortedProcedures(transaction);
    if (TellError(owner, transaction, caption)) return std::nullopt;
    // Must outlive the use of chosen below, which points into it.
    Procedures procedures(transaction, std::move(known));
    constexpr const char* kTakesColumns = "stored_procedure_build";
    KX_APPRECORD* const app = kxsysGetApp();
    // The profile keeps the opposite of describes: 1 means that the columns are taken from the
    // procedure, 0 that the person describes them. Without an entry describes begins as false.
    if (describes) *describes = !kxsysProfileGetInt(app, PZV_PREFERENCES, kTakesColumns, 1);
    const KX_DBPROCEDURE* const chosen = procedures.run(owner, describes);
    if (!chosen) return std::nullopt;
    // Saved only after a choice was made; cancelling keeps the earlier setting.
    if (describes) kxsysProfileSetString(app, PZV_PREFERENCES, kTakesColumns, *describes ? "0" : "1");
    PZV_PROCEDURE called = pzvCallOf(transaction, *chosen);
    if (TellError(owner, transaction, caption)) return std::nullopt;
    return called;
}

}  // namespace

std::vector<KX_DBPROCEDURE> pzvSortedProcedures(KX_TRANSACTION& transaction) {
    std::vector<KX_DBPROCEDURE> procedures = kxvmDbProcedureList(transaction);
    // False sorts before true, so the person's own procedures come first. Their owner is left
    // blank in the key, as it is the same for all of them; then name and group decide.
    std::ranges::sort(procedures, {}, [&](const KX_DBPROCEDURE& one) {
        const bool isOthers = !IsOwn(transaction, one);
        return std::tuple(isOthers, isOthers ? one.owner : "", one.name, one.group);
    });
    return procedures;
}

// Shortened for reading: one's own "totals" in group 1 is listed as "totals", while group 2 of the
// same procedure of owner "sales" is "sales.totals;2".
std::string pzvListedName(const KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure) {
    return (IsOwn(transaction, procedure) ? "" : procedure.owner + '.') + procedure.name +
           (procedure.group > 1 ? ';' + std::to_string(procedure.group) : "");
}

PZV_PROCEDURE pzvCallOf(KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure) {
    PZV_PROCEDURE called;
    called.arguments = kxvmDbProcedureArgs(transaction, procedure);
    // Unlike the listed name, this one states the group even when it is 1, and the owner whenever
    // it is known.
    called.name = (procedure.owner.empty() ? "" : procedure.owner + '.') + procedure.name + ';' +
                  std::to_string(procedure.group);
    called.call = "1 execute " + called.name + ' ';
    for (std::size_t i = 0; i < called.arguments.size(); ++i) {
        const auto& [name, type, takes, answers] = called.arguments[i];
        // The parameter keeps its own name on the left of the call, while the argument may need
        // another one on the right.
        const std::string argument = NameOfArgument(name, i);
        // Nobody is asked for what the procedure itself answers.
        called.call += (i ? ", " : "") + name + (takes ? " = :" + argument : " = null");
        // Only values that the procedure takes become arguments. If "@id" is taken and "@total" is
        // not, the call ends in "@id = :id, @total = null" and callArguments holds just "id".
        if (takes) called.callArguments.entries.push_back({argument, pzvArgumentType(type)});
    }
    return called;
}

std::optional<PZV_PROCEDURE> pzvSelectStoredProcedure(HWND owner, KX_TRANSACTION& transaction,
                                                      bool* describes) {
    return Select(owner, transaction, kLayout.title, describes);
}

std::optional<PZV_PROCEDURE> pzvPickProc(HWND owner, const KX_APPRECORD* app, const std::string& caption,
                                         bool* describes) {
    // Needs a valid app; a program without a transaction gives nothing, and no message is shown.
    return app->transaction ? Select(owner, *app->transaction, caption, describes) : std::nullopt;
}
