#include "painter/editing/group_order.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "control/all_rows.h"
#include "database/select.h"
#include "database/sql_text.h"
#include "engine/access/scope.h"
#include "engine/source/saved_rows_refit.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"
#include "resources/texts.h"

namespace {

using Columns = std::set<int>;  // by their numbers

// What expressions are worked out from, also through computed fields.
class Origins {
  public:
    explicit Origins(const ZVE_OBJECT& object) : object_(object) {}

    Columns of(const std::string& expression) const {
        Columns columns;
        std::set<int> computed;
        add(expression, columns, computed);
        return columns;
    }

  private:
    void add(std::string_view text, Columns& columns, std::set<int>& computed) const {
        using enum zve::Reference::Kind;
        std::string error;
        const auto expression = zve::Expression::compile(text, zve::ObjectScope(object_), error);
        if (!expression) return;
        for (const zve::Reference& name : expression->references()) {
            if (name.kind == Column) columns.insert(name.index);
            if (name.kind != Computed || !computed.insert(name.index).second) continue;
            const auto place = static_cast<std::size_t>(name.index);
            add(object_.object.elements[place].value("expression"), columns, computed);
        }
    }

    const ZVE_OBJECT& object_;
};

// The items of a SELECT for the columns that it fills; behind a star, what the columns are called.
std::vector<KX_SELECT::Column> ItemsFor(const PZV_TABLEDEF& table, const std::vector<int>& filled,
                                        KX_DBDIALECT dialect) {
    const auto split = kxdbSplitSelect(table.retrieve, dialect).value_or(KX_DBSELECT{});
    std::vector<KX_SELECT::Column> items;
    for (const std::string_view item : kxdbItemsOfColumns(split.items, filled.size())) {
        const auto column = std::ranges::find(table.columns, filled[items.size()], &PZV_TABLECOLUMN::number);
        const bool isKnown = !item.empty() || column == table.columns.end();
        const auto name = isKnown ? std::nullopt : kxdbReadColumnName(column->dbName, dialect);
        items.push_back(name ? KX_SELECT::Column{name->column} : kxdbReadColumn(item, dialect));
    }
    return items;
}

bool Means(const std::string& order, const KX_SELECT::Column& item, KX_DBDIALECT dialect) {
    const auto wanted = kxdbReadColumnName(order, dialect);
    if (!wanted) return order == item.expression;
    const auto alias = kxdbReadColumnName(item.alias, dialect);
    if (wanted->table.empty() && alias && kxdbIsSameWord(wanted->column, alias->column)) return true;
    const auto own = kxdbReadColumnName(item.expression, dialect);
    return own && kxdbIsSameWord(wanted->column, own->column) &&
           (wanted->table.empty() || own->table.empty() || kxdbIsSameWord(wanted->table, own->table));
}

// What ORDER BY sorts by; an item that no column shows counts as no columns.
std::vector<Columns> OrderOfSelect(const ZVE_OBJECT& object, const PZV_TABLEDEF& table,
                                   KX_DBDIALECT dialect) {
    const auto select = kxdbReadSelect(table.retrieve, dialect);
    if (!select) return {};
    const std::vector<int> filled = zve::filledColumns(object.object);
    const std::vector<KX_SELECT::Column> items = ItemsFor(table, filled, dialect);
    std::vector<Columns> keys;
    for (const KX_SELECT::Order& order : select->order) {
        Columns& key = keys.emplace_back();
        std::size_t place = 0;
        std::from_chars(order.expression.data(), order.expression.data() + order.expression.size(), place);
        for (std::size_t i = 0; i < items.size(); ++i)
            if (place ? place == i + 1 : Means(order.expression, items[i], dialect)) key.insert(filled[i]);
    }
    return keys;
}

// Those by which the rows aren't sorted before anything else sorts them.
Columns Unsorted(Columns grouped, const std::vector<Columns>& keys) {
    const Columns all = grouped;
    for (const Columns& key : keys) {
        if (key.empty() || !std::ranges::includes(all, key)) break;
        for (const int column : key) grouped.erase(column);
    }
    return grouped;
}

Columns UnsortedInGroups(const ZVE_OBJECT& object, const std::vector<Columns>& keys) {
    const Origins origins(object);
    Columns grouped, unsorted;
    for (const ZVE_BAND& band : pzvBandsOf(&object)) {
        if (band.kind != ZVE_BANDKIND::GROUP_HEADER) continue;
        for (const std::string& by : band.group.by) grouped.merge(origins.of(by));
        unsorted.merge(Unsorted(grouped, keys));
    }
    return unsorted;
}

// The person has chosen one that no rows have shown yet.
struct NewOrder {};

bool SortsItself(const ZVE_OBJECT& object) {
    return pzvGetObjectStyle(&object) == PZV_STYLE::CROSSTAB;
}

std::vector<Columns> OrderOf(const KX_APPRECORD* app, const ZVE_OBJECT& object, const PZV_TABLEDEF& table,
                             const std::vector<ZVE_SORTKEY>& sort) {
    const Origins origins(object);
    std::vector<Columns> keys;
    for (const ZVE_SORTKEY& key : sort) keys.push_back(origins.of(key.expression));
    const KX_DBDIALECT dialect = app->transaction ? kxvmDbDialect(*app->transaction) : KX_DBDIALECT{};
    std::ranges::move(OrderOfSelect(object, table, dialect), std::back_inserter(keys));
    return keys;
}

// The names of the columns by which the object groups its rows, but nothing sorts them.
std::string UnsortedColumns(const KX_APPRECORD* app, const ZVE_OBJECT& object,
                            const std::vector<ZVE_SORTKEY>& sort) {
    if (SortsItself(object)) return {};
    const PZV_TABLEDEF table = pzvReadTableDefinition(&object);
    const Columns unsorted = UnsortedInGroups(object, OrderOf(app, object, table, sort));
    std::string names;
    for (const PZV_TABLECOLUMN& column : table.columns)
        if (unsorted.contains(column.number)) names += (names.empty() ? "" : ", ") + column.name;
    return names;
}

}  // namespace

void pzvOrderChanged(const PZV_PAINTER& painter) {
    painter.registry->RegisterService(std::make_shared<NewOrder>());
}

void pzvTellNewOrder(const PZV_PAINTER& painter, HWND preview) {
    if (!painter.registry->QueryService<NewOrder>()) return;
    painter.registry->RevokeService<NewOrder>();
    pzvTellSplitGroups(painter.app, painter.designWindow, painter.title, preview);
}

std::string pzvUnsortedGroupColumns(const KX_APPRECORD* app, HWND control) {
    return UnsortedColumns(app, *zveGetControlObject(control), zveOrderOfRows(control));
}

std::vector<int> pzvSortedGroupColumns(const KX_APPRECORD* app, HWND control) {
    const ZVE_OBJECT& object = *zveGetControlObject(control);
    std::vector<int> sorted;
    if (SortsItself(object)) return sorted;
    const std::vector<Columns> keys =
        OrderOf(app, object, pzvReadTableDefinition(&object), zveOrderOfRows(control));
    const Origins origins(object);
    Columns grouped;
    for (const ZVE_BAND& band : pzvBandsOf(&object)) {
        if (band.kind != ZVE_BANDKIND::GROUP_HEADER) continue;
        Columns own;
        for (const std::string& by : band.group.by) own.merge(origins.of(by));
        grouped.insert(own.begin(), own.end());
        if (!Unsorted(grouped, keys).empty()) break;
        sorted.insert(sorted.end(), own.begin(), own.end());
    }
    return sorted;
}

void pzvTellSplitGroups(const KX_APPRECORD* app, HWND owner, const std::string& caption, HWND control) {
    if (!zveSplitsGroups(control)) return;
    const std::string names = pzvUnsortedGroupColumns(app, control);
    if (!names.empty())
        MessageBox(owner, pzvFormatFromId(texts::kGroupNotSorted, {names}), caption, MB_ICONEXCLAMATION);
}
