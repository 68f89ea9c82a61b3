#include "dialogs/rows/find.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/form/form.h"

namespace {

enum Id { kHelp = 210, kColumn, kText, kDirection, kMatchCase };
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

std::string CurrentColumn(HWND control) {
    return Describe(control,
                    '#' + std::to_string(zveSendMessage(control, ZVEM_CURRENT_COLUMN, 0, 0)) + ".name");
}

// False when the person cancelled.
bool Ask(HWND owner, HWND control, PZVT_FINDREQUEST& request, Direction& direction) {
    const std::vector<std::string> names = ColumnNames(control);
    const auto open = [&](const forms::Place& place, Search& search) {
        forms::FillWords(place.dialog, kColumn, names);
        if (search.column.empty()) search.column = CurrentColumn(control);
        SetFocus(GetDlgItem(place.dialog, kText));
    };
    const auto refuse = [&](HWND, Search& search) -> int {
        const std::string type = Describe(control, search.column + ".coltype");
        if (type.empty()) return kColumn;
        const std::string condition =
            pzvtFindCondition(search.column, type.starts_with("char"), search.text, search.matchCase);
        if (search.text.empty() || zveFind(control, condition, 1, 1) < 0) return kText;
        search.request = {search.column, search.text, search.matchCase, condition,
                          zveFindColumnRef(control, search.column)};
        return 0;
    };
    Search search{request, request.column, request.text, request.matchCase};
    if (!forms::EditInDialog(kLayout,
                             {.fields = kFields, .help = {kHelp, 373}, .open = open, .refuse = refuse}, owner,
                             search))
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
    return matchCase ? column + " = " + quoted : "upper(" + column + ") = upper(" + quoted + ")";
}

bool zvFindIt(HWND owner, HWND control, PZVT_FINDREQUEST& request, PZVT_FIND mode) {
    Direction direction = mode == PZVT_FIND::PREVIOUS ? kUp : kDown;
    // There is nothing yet that could be found again.
    const bool asks = mode == PZVT_FIND::ASK || request.expression.empty();
    if ((asks && !Ask(owner, control, request, direction)) || !IsWindow(control)) return false;
    const long current = zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0);
    const long count = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
    const long first = direction == kAll ? 1 : direction == kDown ? current + 1 : current - 1;
    const long last = direction == kUp ? 1 : count;
    const bool isEmpty = direction == kUp ? first < last : first > last;
    const long found = isEmpty ? 0 : zveFind(control, request.expression, first, last);
    if (found < 1) {
        MessageBeep(0);
        return false;
    }
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, found);
    zveSetCurrentCell(control, found, request.columnId);
    SetFocus(control);
    return true;
}
