#include "painter/editing/apply_select.h"

#include <algorithm>

#include "control/control.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/source/saved_rows_refit.h"
#include "generate/data_source.h"
#include "newobject/newobject.h"
#include "painter/editing/edit.h"
#include "painter/editing/new_fields.h"
#include "painter/editing/refit.h"
#include "painter/object/band_places.h"
#include "painter/object/compiled.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using zve::Element;
using zve::Section;

// ---- What the SELECT brings ----

// False when one isn't defined. One that the rows don't depend on may still be there for expressions.
bool CheckArguments(const PZV_PAINTER& painter, HWND owner, const std::string& select,
                    const PZV_ARGLIST& arguments) {
    int index = 0;
    zveSelectToSQL(*painter.app->transaction, select, arguments, index);
    if (index == ZVE_UNDEFINED_ARGUMENT)
        pzvMessageFromId(
            painter, owner, MB_ICONHAND,
            zveIsProcedureCall(select) ? texts::kCallArgumentNotDefined : texts::kArgumentNotDefined);
    if (index >= 0)
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kArgumentNotUsed,
                         {arguments.entries[static_cast<std::size_t>(index)].name});
    return index != ZVE_UNDEFINED_ARGUMENT;
}

// New fields are as wide as their values are in the font that they get.
std::string FontOfFields(const PZV_PAINTER& painter) {
    const PZV_CONTROL* const like = refit::lastField(painter);
    if (!like || like->number("font.height") >= 0) return {};
    constexpr zve::PropertyId kFont[] = {"font.height", "font.weight", "font.italic", "font.face"};
    std::string font;
    for (const zve::PropertyId property : kFont)
        font += std::string(nameOf(property)) + "=\"" + zveEscapeText(like->value(property)) + "\" ";
    return " column(" + font + ")";
}

std::string StyleOf(const PZV_PAINTER& painter) {
    const char* style = pzvHasGrid(painter) ? "grid" : refit::isForm(painter) ? "form" : "tabular";
    return std::string("style(type=") + style + ") zevoform(units=" + std::to_string(painter.object->units) +
           ")" + FontOfFields(painter);
}

void ForgetUpdates(Element& table) {
    table.unset("update");
    for (Element& column : table.children)
        for (const auto& flag :
             {zve::PropertyId("update"), zve::PropertyId("key"), zve::PropertyId("identity")})
            column.unset(flag);
}

// As an object of its own, laid out like this one. Null when the database refuses it. Nobody saves the rows
// of reports.
PZV_COMPILED Describe(const PZV_PAINTER& painter, const std::string& select, std::string_view arguments,
                      std::string& error) {
    const std::string source =
        pzvSyntaxOfSource(*painter.app->transaction, select, arguments, StyleOf(painter), error);
    PZV_COMPILED described(source.empty() ? nullptr : zveCompile(source));
    if (described && painter.companionMode) ForgetUpdates(described->object.need(Section::TABLE));
    return described;
}

constexpr std::ptrdiff_t kMostColumns = 1000;
bool HasRoomFor(const PZV_PAINTER& painter, const std::vector<KX_DBCOLUMN>& columns) {
    const auto own = std::ranges::count_if(painter.object->source->object.first(Section::TABLE)->children,
                                           [](const Element& column) { return !zve::comesWithRows(column); });
    return std::ssize(columns) + own <= kMostColumns;
}

// False after the person was told what is wrong with it. The error is the database's.
bool CanUse(const PZV_PAINTER& painter, HWND owner, const PZV_COMPILED& described, const std::string& error,
            UINT iconForTooMany = MB_ICONHAND) {
    if (!described) {
        pzvMessageFromId(painter, owner, MB_ICONHAND, texts::kDatabaseError, {error});
        return false;
    }
    const std::vector<KX_DBCOLUMN>& columns = painter.app->transaction->columns;
    const std::string fault = pzvColumnsFault(painter, columns);
    if (!fault.empty())
        MessageBox(owner ? owner : painter.designWindow, fault, painter.title,
                   HasRoomFor(painter, columns) ? MB_ICONHAND : iconForTooMany);
    return fault.empty();
}

}  // namespace

void pzvVerifySelect(const PZV_PAINTER& painter, HWND owner, const std::string& select,
                     const std::string& arguments) {
    if (!CheckArguments(painter, owner, select, zve::parseArguments(arguments))) return;
    std::string error;
    const PZV_COMPILED described = Describe(painter, select, arguments, error);
    if (CanUse(painter, owner, described, error, MB_ICONQUESTION))
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kSelectIsOk);
}

void pzvSetSelect(PZV_PAINTER& painter, const std::string& select, const std::string& arguments,
                  const std::string& question) {
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        pzvSetSource(object.need(Section::TABLE), select, arguments, question);
    });
}

std::string pzvColumnsFault(const PZV_PAINTER& painter, const std::vector<KX_DBCOLUMN>& columns) {
    // Large objects are read by themselves.
    const auto large = std::ranges::find(columns, KXDB_BLOB, &KX_DBCOLUMN::type);
    if (large != columns.end()) return pzvFormatFromId(texts::kUnsupportedColumn) + "\r\n\r\n" + large->name;
    return HasRoomFor(painter, columns)
               ? std::string()
               : pzvFormatFromId(texts::kTooManyColumns, {std::to_string(kMostColumns)});
}

bool pzvApplySelect(PZV_PAINTER& painter, HWND owner, const std::string& select, const std::string& arguments,
                    const std::string& question) {
    const PZV_TABLEDEF& now = painter.object->table;
    const PZV_ARGLIST given = zve::parseArguments(arguments);
    const bool isOther = select != now.retrieve || given != now.arguments || question != now.language;
    if (isOther && !CheckArguments(painter, owner, select, given)) return false;
    std::string error, none;
    const PZV_COMPILED described = Describe(painter, select, arguments, error);
    // What a procedure gives can be unknown until it runs: its columns are then the person's.
    if (!described && zveIsProcedureCall(select)) {
        if (isOther) pzvSetSelect(painter, select, arguments, question);
        return true;
    }
    if (!CanUse(painter, owner, described, error)) return false;
    const std::vector<KX_DBCOLUMN> columns = painter.app->transaction->columns;
    const std::string argumentsNow = zve::argumentList(now.arguments);
    const bool asksAgain = isOther && !now.retrieve.empty();
    const PZV_COMPILED other =
        asksAgain ? Describe(painter, now.retrieve, argumentsNow, none) : PZV_COMPILED();
    const PZV_COMPILED& before = isOther ? other : described;
    refit::Refit refit(painter, {select, described->object, columns}, before ? &before->object : nullptr);
    // Also the same columns can come from rows that nobody can change.
    const bool changesUpdates = refit.changesUpdates() && (isOther || refit.changesColumns());
    if (refit.changesColumns() || given != now.arguments || changesUpdates)
        refit.apply([&](Element& table) { pzvSetSource(table, select, arguments, question); });
    else if (isOther)
        pzvSetSelect(painter, select, arguments, question);
    if (changesUpdates && !painter.companionMode)
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kUpdatesChanged);
    return true;
}

PZV_RESULTSET pzvResultSetIn(const zve::Object& object) {
    const Element& table = *object.first(Section::TABLE);
    PZV_RESULTSET resultSet{
        {}, std::string(pzvSourceIn(table)), zve::parseArguments(table.value("arguments"))};
    for (int number = 1; const Element& column : table.children) {
        const zve::ColumnType type = zve::columnType(column.value("type"));
        if (zve::comesWithRows(column))
            resultSet.columns.push_back({{std::string(column.value("dbname")),
                                          static_cast<std::uint8_t>(type.type), type.length, type.decimals},
                                         number});
        ++number;
    }
    return resultSet;
}

void pzvApplyResultSet(PZV_PAINTER& painter, HWND owner, const PZV_RESULTSET& resultSet) {
    const PZV_RESULTSET now = pzvResultSetIn(painter.object->source->object);
    const std::string arguments = zve::argumentList(resultSet.arguments);
    std::vector<ZVE_NEWCOLUMN> columns;
    std::vector<int> formers;
    for (const auto& [column, former] : resultSet.columns) {
        columns.push_back(column);
        formers.push_back(former);
    }
    std::string error;
    const PZV_COMPILED described(
        zveCompile(pzvSyntaxOfDescribed(columns, resultSet.call, arguments, StyleOf(painter), error)));
    if (!described) return;
    // What the description doesn't change says more than it, such as how long a text is that has no limit.
    std::vector<Element>& elements = described->object.need(Section::TABLE).children;
    for (std::size_t i = 0; i < elements.size(); ++i) {
        elements[i].set("dbname", columns[i].name);
        const auto former = std::ranges::find(now.columns, resultSet.columns[i]);
        if (former != now.columns.end())
            elements[i].set(
                "type",
                std::string(painter.object->source->object.tableColumn(former->former)->value("type")));
    }
    refit::Refit refit(painter, described->object, std::move(formers));
    const auto setSource = [&](Element& table) {
        if (!resultSet.call.empty()) pzvSetSource(table, resultSet.call, arguments);
    };
    if (refit.changesColumns() || resultSet.arguments != now.arguments)
        refit.apply(setSource);
    else if (resultSet.call != now.call)
        pzvSetSelect(painter, resultSet.call, arguments);
    if (refit.changesUpdates() && refit.changesColumns())
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kUpdatesChangedByColumns);
}
