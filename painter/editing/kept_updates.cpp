#include "painter/editing/kept_updates.h"

#include <algorithm>

#include "engine/property/letter_case.h"

namespace refit {

using zve::Element;
using zve::PropertyId;

namespace {

constexpr PropertyId kFlags[] = {"update", "updatewhereclause", "key", "identity"};
constexpr PropertyId kSettings[] = {"update", "updatewhere", "updatekeyinplace"};

bool HasSameValue(const Element& one, const Element& other, PropertyId property) {
    return zve::sameName(one.value(property), other.value(property));
}

long CountKeys(const std::vector<Element>& columns) {
    return std::ranges::count_if(columns, [](const Element& column) { return column.flag("key"); });
}

// Who says how each column is saved.
class Choosing {
  public:
    Choosing(const Compared& table, const std::vector<Compared>& columns) : table_(table), columns_(columns) {
        const Element& before = table.now->has("update") || !table.usual ? *table.now : *table.usual;
        isSameTable_ = table.next->has("update") && HasSameValue(before, *table.next, "update");
        staysOff_ = isSameTable_ && !table.now->has("update");
        keepsKeys_ =
            isSameTable_ && hasAllKeys() && std::ranges::any_of(columns, [&](const Compared& column) {
                return isSame(column) && isChosen(column, "key");
            });
    }

    bool isUpdated() const { return table_.next->has("update") && !staysOff_; }
    bool hasAllKeys() const {
        return CountKeys(table_.now->children) ==
               std::ranges::count_if(columns_, [&](const Compared& column) {
                   return column.now && column.now->flag("key") && isSame(column);
               });
    }

    const Element& giverOf(PropertyId flag, const Compared& column) const {
        static const Element none;
        const bool isUnused = !isUpdated() && !table_.now->has("update");
        if (column.now && isUnused && isRead(column)) return *column.now;
        if (!column.now && (staysOff_ || (flag == PropertyId("key") && keepsKeys_))) return none;
        if (!isSame(column)) return *column.next;
        if (flag == PropertyId("identity")) return *column.now;
        const bool isKept = flag == PropertyId("key") ? keepsKeys_ : isChosen(column, flag);
        return isKept ? *column.now : *column.next;
    }

  private:
    bool isSame(const Compared& column) const { return column.now && isSameTable_ && isRead(column); }
    // Whether its values still come from the same column of the database.
    static bool isRead(const Compared& column) {
        return HasSameValue(column.usual ? *column.usual : *column.now, *column.next, "dbname");
    }
    // Where nobody knows what was usual, only what the person could have taken away.
    static bool isChosen(const Compared& column, PropertyId flag) {
        return column.usual ? column.now->flag(flag) != column.usual->flag(flag)
                            : flag == PropertyId("key") || !column.now->flag(flag);
    }

    const Compared& table_;
    const std::vector<Compared>& columns_;
    bool isSameTable_ = false;
    bool staysOff_ = false;  // the person wants no updates of this table
    bool keepsKeys_ = false;
};

}  // namespace

void copyValue(Element& element, PropertyId property, const Element& from) {
    if (from.has(property))
        element.set(property, std::string(from.value(property)));
    else
        element.unset(property);
}

KeptUpdates::KeptUpdates(const Compared& table, const std::vector<Compared>& columns) {
    const Choosing choosing(table, columns);
    wereAllowed_ = table.now->has("update");
    for (const PropertyId setting : kSettings) copyValue(table_, setting, *table.now);
    if (choosing.isUpdated()) {
        copyValue(table_, "update", *table.next);
        for (const PropertyId setting : kSettings)
            if (!table_.has(setting)) copyValue(table_, setting, *table.next);
    } else {
        table_.unset("update");
    }
    areOthers_ = wereAllowed_ != choosing.isUpdated() ||
                 (wereAllowed_ && (!HasSameValue(*table.now, table_, "update") || !choosing.hasAllKeys()));
    for (const Compared& column : columns) {
        Element& made = columns_.emplace_back();
        for (const PropertyId flag : kFlags) {
            copyValue(made, flag, choosing.giverOf(flag, column));
            areOthers_ |= wereAllowed_ && column.now && flag != PropertyId("updatewhereclause") &&
                          column.now->flag(flag) != made.flag(flag);
        }
    }
}

KeptUpdates::KeptUpdates(const Element& table, const std::vector<Compared>& columns) {
    for (const PropertyId setting : kSettings) copyValue(table_, setting, table);
    const bool hasKey = std::ranges::any_of(
        columns, [](const Compared& column) { return column.now && column.now->flag("key"); });
    wereAllowed_ = table.has("update");
    areOthers_ = wereAllowed_ && !hasKey;
    if (areOthers_) table_.unset("update");
    for (const Compared& column : columns) {
        Element& made = columns_.emplace_back();
        if (column.now && !areOthers_)
            for (const PropertyId flag : kFlags) copyValue(made, flag, *column.now);
    }
}

void KeptUpdates::applyToTable(Element& table) const {
    for (const PropertyId setting : kSettings) copyValue(table, setting, table_);
}

void KeptUpdates::applyToColumn(Element& column, std::size_t place) const {
    for (const PropertyId flag : kFlags) copyValue(column, flag, columns_[place]);
}

}  // namespace refit
