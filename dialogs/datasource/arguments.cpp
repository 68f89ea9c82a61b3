#include "dialogs/datasource/arguments.h"

#include <algorithm>

#include "control/control.h"
#include "database/argument_types.h"
#include "database/cursor.h"
#include "database/sql_text.h"
#include "dialogs/form/form.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

struct ArgumentType {
    std::string_view text;
    std::uint8_t code;
};
// Arrays stand behind the others.
constexpr ArgumentType kTypes[] = {
    {"Number", 1},       {"String", 3},       {"Date", 7},       {"Time", 9},        {"Datetime", 5},
    {"Number array", 2}, {"String array", 4}, {"Date array", 8}, {"Time array", 10}, {"Datetime array", 6}};

using enum arguments::Id;
constexpr DialogControl kControls[] = {
    dialog::control("kxzv90", kRows, "zvo(select_arguments)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(0, 0)
        .size(68, 9),
};
constexpr forms::Grid kGrid{kRows, kAdd, kDelete, kInsert};
constexpr auto kButtons = forms::ButtonsOf(kGrid, kHelp);
constexpr DialogTemplate kLayout{"Specify Retrieve Arguments", kControls, kButtons};
constexpr DialogControl kPageButtons[] = {dialog::button(kAdd, "&Add"), dialog::button(kInsert, "&Insert"),
                                          dialog::button(kDelete, "&Delete")};
constexpr DialogTemplate kPage{kLayout.title, kControls, kPageButtons};
const zvDialogResource kKnown{PZV_ARGSPAGEID, kPage};

void Open(const forms::Place& place, PZV_ARGSPAGE& page) {
    pzvOfferArgumentTypes(GetDlgItem(place.dialog, kRows), page.takesArrays);
    if (page.rows.empty()) page.rows.push_back({"", std::string(kTypes[0].text)});
}

// With those that have no name yet.
PZV_ARGLIST ReadRows(const forms::Grid::Value& rows) {
    PZV_ARGLIST arguments;
    for (const forms::Grid::Cells& row : rows) {
        const auto* const type = std::ranges::find(kTypes, row[1], &ArgumentType::text);
        arguments.entries.push_back({row[0], type == std::end(kTypes) ? kTypes[0].code : type->code});
    }
    return arguments;
}

int Refuse(HWND dialog, PZV_ARGSPAGE& entered) {
    const std::string fault = pzvArgumentFault(ReadRows(entered.rows));
    if (!fault.empty()) MessageBox(dialog, fault, kLayout.title, MB_ICONHAND);
    return fault.empty() ? 0 : int{kRows};
}

constexpr forms::Field<PZV_ARGSPAGE> kFields[] = {{kGrid, &PZV_ARGSPAGE::rows}};
const forms::Form<PZV_ARGSPAGE> kForm{
    .fields = kFields, .help = {kHelp, 115}, .open = Open, .refuse = Refuse};

// `used` is what kxdbArguments finds in a text, with the sign before each name.
bool IsUsed(const std::vector<std::string_view>& used, std::string_view name) {
    return std::ranges::any_of(used,
                               [&](std::string_view each) { return kxdbIsSameWord(each.substr(1), name); });
}

// The type of an argument that takes several values of the type.
constexpr std::uint8_t ArrayOf(std::uint8_t argumentType) {
    return static_cast<std::uint8_t>(argumentType + argumentType % 2);
}

}  // namespace

std::uint8_t pzvArgumentType(KX_DBTYPE type) {
    constexpr std::pair<KX_DBTYPE, std::uint8_t> kOthers[] = {{KXDB_CHAR, 3},     {KXDB_VARCHAR, 3},
                                                              {KXDB_LONGTEXT, 3}, {KXDB_DATE, 7},
                                                              {KXDB_TIME, 9},     {KXDB_DATETIME, 5}};
    const auto found = std::ranges::find(kOthers, type, &std::pair<KX_DBTYPE, std::uint8_t>::first);
    return found == std::end(kOthers) ? 1 : found->second;
}

PZV_ARGLIST pzvArgumentsOf(KX_TRANSACTION& transaction, const std::string& sql, PZV_ARGLIST known) {
    const std::vector<std::string_view> used = kxdbArguments(sql, kxvmDbDialect(transaction));
    std::erase_if(known.entries, [&](const auto& entry) { return !IsUsed(used, entry.name); });
    PZV_ARGUMENTSBESIDETEXT(transaction).follow(sql, known);
    return known;
}

bool pzvComparesWith(zve::Type type, const KX_CONDITION& condition, const PZV_ARGLIST& arguments,
                     KX_DBDIALECT dialect) {
    const std::vector<std::string_view> used = kxdbArguments(condition.right, dialect);
    const auto isMeant = [&](std::string_view argument) {
        return std::ranges::any_of(arguments.entries, [&](const auto& entry) {
            return zve::argumentReference(entry.type, 0).type == type &&
                   kxdbIsSameWord(argument.substr(1), entry.name);
        });
    };
    const auto others = std::ranges::count_if(kxdbWords(condition.right, dialect), [](std::string_view word) {
        return !kxdbIsOneOf(word, {":", "(", ")", ",", "and"});
    });
    return !used.empty() && others == std::ssize(used) && std::ranges::all_of(used, isMeant);
}

bool pzvLeavesOutDay(const KX_CONDITION& condition, const PZV_ARGLIST& arguments, KX_DBDIALECT dialect) {
    // From the day's midnight on "<" and ">=" mean the same with times and without.
    return condition.comparison != "<" && condition.comparison != ">=" &&
           pzvComparesWith(zve::Type::Date, condition, arguments, dialect);
}

void PZV_ARGUMENTSBESIDETEXT::follow(const std::string& sql, PZV_ARGLIST& arguments) {
    using Entry = PZV_ARGLIST::Entry;
    const std::vector<std::string_view> used = kxdbArguments(sql, kxvmDbDialect(transaction_));
    const auto find = [](std::vector<Entry>& entries, std::string_view name) {
        return std::ranges::find_if(entries,
                                    [&](const Entry& entry) { return kxdbIsSameWord(entry.name, name); });
    };
    const auto isUsed = [&](const Entry& entry) { return IsUsed(used, entry.name); };
    std::erase_if(arguments.entries, [&](const Entry& entry) {
        return find(brought_, entry.name) != brought_.end() && !isUsed(entry);
    });
    std::erase_if(brought_, [&](const Entry& entry) { return !isUsed(entry); });
    for (const std::string_view each : used) {
        const std::string name(each.substr(1));
        auto entry = find(arguments.entries, name);
        auto brought = find(brought_, name);
        const bool isNew = entry == arguments.entries.end();
        const bool isTyped = !isNew && (brought == brought_.end() || entry->type != brought->type);
        if (isTyped) continue;  // by the person
        const Entry typed{name, typeOf(sql, std::string(each))};
        if (isNew)
            arguments.entries.push_back(typed);
        else
            entry->type = typed.type;
        if (brought == brought_.end())
            brought_.push_back(typed);
        else
            brought->type = typed.type;
    }
}

void PZV_ARGUMENTSBESIDETEXT::rename(const std::string& former, const std::string& name, std::string& sql) {
    std::string renamed;
    std::size_t copied = 0;
    for (const std::string_view each : kxdbArguments(sql, kxvmDbDialect(transaction_))) {
        if (!kxdbIsSameWord(each.substr(1), former)) continue;
        const auto place = static_cast<std::size_t>(each.data() - sql.data());
        renamed.append(sql, copied, place + 1 - copied) += name;
        copied = place + each.size();
    }
    sql = renamed.append(sql, copied);
    for (PZV_ARGLIST::Entry& entry : brought_)
        if (kxdbIsSameWord(entry.name, former)) entry.name = name;
}

std::uint8_t PZV_ARGUMENTSBESIDETEXT::typeOf(const std::string& sql, const std::string& argument) {
    const KX_COMPARED compared = kxdbComparedWith(sql, argument, kxvmDbDialect(transaction_));
    std::uint8_t type = pzvArgumentType(KXDB_VARCHAR);
    for (const std::string& read : compared.reads) {
        const auto [known, isNew] = types_.try_emplace(read);
        if (isNew && kxvmDbDescribeSelect(transaction_, read) && transaction_.columns.size() == 1)
            known->second = transaction_.columns[0].type;
        if (!known->second) continue;
        type = pzvArgumentType(*known->second);
        break;
    }
    return compared.isList ? ArrayOf(type) : type;
}

std::string pzvArgumentFault(const PZV_ARGLIST& arguments) {
    for (std::size_t i = 0; i < arguments.entries.size(); ++i) {
        const std::string& name = arguments.entries[i].name;
        if (name.empty()) continue;
        const auto isSame = [&](const auto& other) { return zve::sameName(other.name, name); };
        if (!pzvIsName(name)) return pzvFormatFromId(texts::kInvalidArgumentName, {std::to_string(i + 1)});
        if (std::ranges::count_if(arguments.entries, isSame) > 1)
            return pzvFormatFromId(texts::kNameNotValid, {name});
    }
    return {};
}

void pzvOfferArgumentTypes(HWND grid, bool withArrays) {
    constexpr int kTypeColumn = 2;
    zveClearValues(grid, kTypeColumn);
    for (int place = 0; const ArgumentType& type : kTypes)
        if (withArrays || ArrayOf(type.code) != type.code) zveSetValue(grid, kTypeColumn, ++place, type.text);
}

forms::Grid::Value pzvArgumentRows(const PZV_ARGLIST& arguments) {
    forms::Grid::Value rows;
    for (const auto& [name, code] : arguments.entries) {
        const auto* const type = std::ranges::find(kTypes, code, &ArgumentType::code);
        rows.push_back({name, std::string(type == std::end(kTypes) ? "" : type->text)});
    }
    return rows;
}

PZV_ARGLIST pzvArgumentsOfRows(const forms::Grid::Value& rows) {
    PZV_ARGLIST arguments = ReadRows(rows);
    std::erase_if(arguments.entries, [](const auto& entry) { return entry.name.empty(); });
    return arguments;
}

bool pzvArgListDialog(HWND owner, PZV_ARGLIST& arguments) {
    PZV_ARGSPAGE entered{pzvArgumentRows(arguments)};
    if (!forms::EditInDialog(kLayout, kForm, owner, entered)) return false;
    arguments = pzvArgumentsOfRows(entered.rows);
    return true;
}

bool pzvAskArguments(HWND owner, KX_TRANSACTION& transaction, std::string& sql, PZV_ARGLIST& arguments) {
    PZV_ARGUMENTSBESIDETEXT beside(transaction);
    arguments = {};
    beside.follow(sql, arguments);
    if (arguments.entries.empty()) return true;
    const PZV_ARGLIST asked = arguments;
    if (!pzvArgListDialog(owner, arguments)) return false;
    const auto has = [](const PZV_ARGLIST& list, const std::string& name) {
        return std::ranges::any_of(list.entries,
                                   [&](const auto& entry) { return kxdbIsSameWord(entry.name, name); });
    };
    for (std::size_t i = 0; i < std::min(asked.entries.size(), arguments.entries.size()); ++i) {
        const std::string &former = asked.entries[i].name, &name = arguments.entries[i].name;
        if (!has(arguments, former) && !has(asked, name)) beside.rename(former, name, sql);
    }
    beside.follow(sql, arguments);  // nor does one go that it still needs
    return true;
}

std::intptr_t PZV_PSXargsDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
