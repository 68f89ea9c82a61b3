// Retrieval arguments: the values that a SELECT or a procedure asks for by name, in their order.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "database/database.h"
#include "database/select.h"
#include "dialogs/form/page.h"
#include "engine/expression/request.h"

// The numbers of its controls.
namespace arguments {
enum Id { kRows = 110, kInsert = 127, kDelete, kAdd, kHelp = 131 };
}  // namespace arguments

// The type of an argument that is compared with a column of the database's type.
std::uint8_t pzvArgumentType(KX_DBTYPE type);

// What a SELECT asks for, typed by what it is compared with. Those that are known keep their types.
PZV_ARGLIST pzvArgumentsOf(KX_TRANSACTION& transaction, const std::string& sql, PZV_ARGLIST known = {});

// Whether a condition compares with arguments of the type, and nothing else.
bool pzvComparesWith(zve::Type type, const KX_CONDITION& condition, const PZV_ARGLIST& arguments,
                     KX_DBDIALECT dialect);
// Whether arguments that are days leave out rows of the day itself, where the left side has times, too.
bool pzvLeavesOutDay(const KX_CONDITION& condition, const PZV_ARGLIST& arguments, KX_DBDIALECT dialect);

// Arguments beside a text that is being written. What only the text brought follows it, and goes with it; the
// person's own stay.
class PZV_ARGUMENTSBESIDETEXT {
  public:
    explicit PZV_ARGUMENTSBESIDETEXT(KX_TRANSACTION& transaction) : transaction_(transaction) {}
    void follow(const std::string& sql, PZV_ARGLIST& arguments);
    // The text asks for the argument by its new name.
    void rename(const std::string& former, const std::string& name, std::string& sql);

  private:
    std::uint8_t typeOf(const std::string& sql, const std::string& argument);

    KX_TRANSACTION& transaction_;
    std::vector<PZV_ARGLIST::Entry> brought_;                // with the types that they were given for it
    std::map<std::string, std::optional<KX_DBTYPE>> types_;  // by the statement that asked for one
};

// Why the arguments can't be used; empty: they can. Expressions know them by their names; those without one
// don't count.
std::string pzvArgumentFault(const PZV_ARGLIST& arguments);

// The person names, types and orders them; those without a name are dropped. False when it was cancelled.
bool pzvArgListDialog(HWND owner, PZV_ARGLIST& arguments);
// The same for a SELECT that comes without them, if it asks for any. It follows when the person calls one
// otherwise.
bool pzvAskArguments(HWND owner, KX_TRANSACTION& transaction, std::string& sql, PZV_ARGLIST& arguments);

// ---- As rows of the grid "zvo(select_arguments)"
void pzvOfferArgumentTypes(HWND grid, bool withArrays = true);
forms::Grid::Value pzvArgumentRows(const PZV_ARGLIST& arguments);
PZV_ARGLIST pzvArgumentsOfRows(const forms::Grid::Value& rows);

// ---- Only hosts call this ----

struct PZV_ARGSPAGE {
    forms::Grid::Value rows{};
    bool takesArrays = true;
};
constexpr unsigned PZV_ARGSPAGEID = 3414;
std::intptr_t PZV_PSXargsDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
