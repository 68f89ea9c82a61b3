#include "dialogs/rows/find.h"

#include <algorithm>
#include <limits>

#include "control/all_rows.h"
#include "control/shown_values.h"
#include "dialogs/form/form.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/format/written_value.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "win32/input_method.h"

namespace {

using enum finding::Id;
enum Direction { kAll = 1, kDown, kUp };
constexpr int kMostCharacters = 255;

constexpr DialogControl kControls[] = {
    dialog::label("Find wher&e:").at(0, 0),
    dialog::comboBox(kColumn).at(0, 1).size(30),
    dialog::label("Fi&nd what:").at(1, 0),
    dialog::edit(kText).at(1, 1),
    dialog::label("&Search:").at(2, 0),
    dialog::comboBox(kDirection).at(2, 1).size(8).keepSize(),
    dialog::check(kMatchCase, "Match &Case").at(3, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Find", kControls, kButtons};

struct Search {
    PZVT_FINDREQUEST request;
    std::string column, text;
    bool matchCase = false;
    int direction = kAll;
};
constexpr forms::Option kDirections[] = {{"Down", kDown}, {"Up", kUp}, {"All", kAll}};
constexpr forms::Field<Search> kFields[] = {
    {forms::Word{kColumn}, &Search::column},
    {forms::Text{kText, kMostCharacters}, &Search::text},
    {forms::Choice{kDirection, kDirections}, &Search::direction},
    {forms::Check{kMatchCase}, &Search::matchCase},
};

bool IsQuoted(const std::string& text) {
    if (text.size() < 2 || (text[0] != '"' && text[0] != '\'') || text.back() != text[0]) return false;
    const std::size_t end = text.find(text[0], 1);
    return end == text.size() - 1;
}

std::string Describe(HWND control, const std::string& path) {
    const std::string answer = zveDescribe(control, path);
    return answer == "!" || answer == "?" ? std::string() : answer;
}

// Where a detail holds several rows, a column may be there once for each, as name_1, name_2…
std::string BaseName(HWND control, const std::string& name) {
    const std::size_t end = name.find_last_not_of("0123456789");
    if (end == std::string::npos || end == 0 || end + 1 == name.size() || name[end] != '_') return name;
    const std::string base = name.substr(0, end);
    return Describe(control, base + ".coltype").empty() ? name : base;
}

std::vector<std::string> ColumnNames(HWND control) {
    const bool severalRows = std::atoi(Describe(control, "zevoform.rows_per_detail").c_str()) > 1;
    const int count = std::atoi(Describe(control, "zevoform.column.count").c_str());
    std::vector<std::string> names;
    for (int column = 1; column <= count; ++column) {
        std::string name = Describe(control, '#' + std::to_string(column) + ".name");
        if (severalRows) name = BaseName(control, name);
        if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(std::move(name));
    }
    return names;
}

std::string CurrentColumn(HWND control, const std::vector<std::string>& names) {
    const std::string number = std::to_string(zveSendMessage(control, ZVEM_CURRENT_COLUMN, 0, 0));
    const std::string name = Describe(control, '#' + number + ".name");
    return std::ranges::find(names, name) == names.end() ? BaseName(control, name) : name;
}

// Who goes through a list looks for one after the other in the same column, whatever he fills in between.
std::string ColumnToSearch(HWND control, const std::vector<std::string>& names, const std::string& last) {
    const auto same = std::ranges::find_if(names, [&](auto& name) { return zve::sameName(name, last); });
    return same == names.end() ? CurrentColumn(control, names) : *same;
}

void Tell(HWND owner, unsigned text, std::initializer_list<std::string> values) {
    MessageBox(owner, pzvFormatFromId(text, values), kLayout.title, MB_OK | MB_ICONEXCLAMATION);
}

// A column's way to show its values.
struct Look {
    std::string mask, format;
    const std::string& picture() const { return mask.empty() ? format : mask; }
};
Look LookOf(HWND control, const std::string& column) {
    Look look{Describe(control, column + ".editmask.mask"), Describe(control, column + ".format")};
    if (zve::sameName(look.format, "[general]")) look.format.clear();
    return look;
}

zve::Type TypeOf(HWND control, const std::string& column) {
    return zve::columnType(Describe(control, column + ".coltype")).type;
}

std::string IsValue(const std::string& column, const zve::Value& value, zve::Type type) {
    return zve::isNull(value) ? "isnull(" + column + ')' : column + " = " + zve::inExpression(value, type);
}

std::string IsOneOf(const std::string& column, const std::vector<zve::Value>& values, zve::Type type) {
    std::string condition;
    for (const zve::Value& value : values)
        condition += (condition.empty() ? "" : " or ") + IsValue(column, value, type);
    return condition;
}

std::string ConditionForText(const zve::EditMask* mask, const Search& search) {
    std::string condition;
    for (const std::string& form :
         mask ? zve::storedForms(*mask, search.text) : std::vector<std::string>{search.text})
        condition += (condition.empty() ? "" : " or ") +
                     pzvtFindCondition(search.column, true, form, search.matchCase);
    return condition;
}

// For what stands on the screen: the text of a code, or a value that mask or format may show only in part.
std::string ConditionFor(HWND control, const Search& search) {
    const std::string& column = search.column;
    const zve::Type type = TypeOf(control, column);
    const auto coded = zveValuesShownAs(control, zveFindColumnRef(control, column), search.text);
    if (coded) return coded->empty() ? "1 = 2" : IsOneOf(column, *coded, type);
    const Look look = LookOf(control, column);
    const auto mask = look.mask.empty() ? nullptr : zve::readEditMask(look.mask, zve::maskKindOf(type));
    if (type == zve::Type::String) return ConditionForText(mask.get(), search);
    const zve::Value masked = mask ? zve::maskedValue(*mask, search.text) : zve::Value();
    const std::string& picture = look.picture();
    const std::vector<zve::Value> values =
        zve::isNull(masked)
            ? zve::soughtValues(search.text, zve::isNumeric(type) ? zve::Type::Decimal : type, picture)
            : std::vector{masked};
    const std::string condition = values.empty()
                                      ? pzvtFindCondition(column, false, search.text, search.matchCase)
                                      : IsOneOf(column, values, type);
    if (picture.empty()) return condition;
    const std::string shown =
        "string(" + column + ", \"" + zveEscapeText(picture) + "\") = \"" + zveEscapeText(search.text) + '"';
    // "12.5%" is no number, but what stands there.
    if (values.empty()) return zveFind(control, condition, 1, 1) < 0 ? shown : condition;
    return condition + " or " + shown;
}

// False when the person cancelled.
bool Ask(HWND owner, HWND control, PZVT_FINDREQUEST& request, Direction& direction) {
    const std::vector<std::string> names = ColumnNames(control);
    const auto open = [&](const forms::Place& place, Search& search) {
        forms::FillWords(place.dialog, kColumn, names);
        search.column = ColumnToSearch(control, names, search.column);
        SetFocus(GetDlgItem(place.dialog, kText));
    };
    const auto arrange = [&](HWND dialog, const Search& search) {
        SetDecimalKey(GetDlgItem(dialog, kText), zve::decimalKeySign(TypeOf(control, search.column)));
    };
    const auto use = [&](HWND dialog, const Search& search, int used, unsigned) {
        if (used == kColumn) arrange(dialog, search);
        return false;
    };
    const auto refuse = [&](HWND dialog, Search& search) -> int {
        if (Describe(control, search.column + ".coltype").empty()) return kColumn;
        if (search.text.empty()) return kText;
        const std::string condition = ConditionFor(control, search);
        if (zveFind(control, condition, 1, 1) < 0) {
            Tell(dialog, texts::kNoValue, {search.text, search.column});
            return kText;
        }
        search.request = {search.column, search.text, search.matchCase, condition,
                          zveFindColumnRef(control, search.column)};
        return 0;
    };
    Search search{request, request.column, request.text, request.matchCase};
    if (!forms::EditInDialog(kLayout,
                             {.fields = kFields,
                              .help = {kHelp, 373},
                              .open = open,
                              .arrange = arrange,
                              .refuse = refuse,
                              .used = use},
                             owner, search))
        return false;
    request = std::move(search.request);
    direction = static_cast<Direction>(search.direction);
    return true;
}

}  // namespace

std::string pzvtFindCondition(const std::string& column, bool holdsTexts, const std::string& text,
                              bool matchCase) {
    if (!holdsTexts) return column + " = " + text;
    const std::string quoted = IsQuoted(text) ? text : '"' + zveEscapeText(text) + '"';
    if (matchCase) return column + " = " + quoted;
    // The capital of the Turkish "i" has a dot, which only its small letter loses again.
    const std::string& locale = zve::formatSettings().locale;
    if (locale.starts_with("tr") || locale.starts_with("az"))
        return "upper(lower(" + column + ")) = upper(lower(" + quoted + "))";
    return "upper(" + column + ") = upper(" + quoted + ")";
}

bool zvFindIt(HWND owner, HWND control, PZVT_FINDREQUEST& request, PZVT_FIND mode) {
    Direction direction = mode == PZVT_FIND::PREVIOUS ? kUp : kDown;
    // There is nothing yet that could be found again.
    const bool asks = mode == PZVT_FIND::ASK || request.expression.empty();
    if ((asks && !Ask(owner, control, request, direction)) || !IsWindow(control)) return false;
    const long current = zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0);
    constexpr long kEnd = std::numeric_limits<long>::max();  // also of rows that wait in the database
    const long first = direction == kAll ? 1 : direction == kDown ? current + 1 : current - 1;
    const long found =
        first < 1 ? 0 : zveFind(control, request.expression, first, direction == kUp ? 1 : kEnd);
    if (found == ZVE_CANCELLED) return false;
    if (found < 1) {
        Tell(owner, texts::kNotInColumn, {request.text, request.column});
        return false;
    }
    if (zveSendMessage(control, ZVEM_GO_TO_ROW, 0, found) < 0) return false;  // the person was told why
    zveSetCurrentCell(control, found, request.columnId);
    SetFocus(control);
    return true;
}
