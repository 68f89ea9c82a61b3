#include "engine/property/table.h"

#include <algorithm>
#include <array>

#include "engine/property/letter_case.h"
#include "engine/property/rows.h"

namespace zve {
namespace {

struct Alias {
    std::string_view spelling;
    PropertyId id;
};

constexpr Alias ALIASES[] = {
    {"supresseventprocessing", "suppresseventprocessing"},
    {"checkbox.3d", "checkbox.threed"},
    {"checkbox.3states", "checkbox.threestates"},
    {"radiobuttons.3d", "radiobuttons.threed"},
    {"timerinterval", "timer_interval"},
    {"print.default.printer", "print.canusedefaultprinter"},
    {"print.collate.copies", "print.collate"},
    {"oleclientclass", "ole.client.class"},
    {"oleclientname", "ole.client.name"},
    {"pie.dispattr.formal", "pie.dispattr.format"},
    {"label.ellipseheight", "label.ellipse_height"},
    {"label.ellipsewidth", "label.ellipse_width"},
    {"updatetable", "update"},
    {"select", "retrieve"},
    {"sqlselect", "retrieve"},
    {"select.attribute", "retrieve"},
    {"coltype", "type"},
};

constexpr bool rowsOfOneNameAreNeighbours() {
    for (std::size_t i = 1; i < PROPERTY_ROW_COUNT; ++i)
        if (detail::ROWS[i].name != detail::ROWS[i - 1].name)
            for (std::size_t j = 0; j + 1 < i; ++j)
                if (detail::ROWS[i].name == detail::ROWS[j].name) return false;
    return true;
}
static_assert(rowsOfOneNameAreNeighbours());

class NameTable {
  public:
    NameTable() {
        for (std::size_t i = PROPERTY_ROW_COUNT; i-- > 0;)
            add(detail::ROWS[i].name, PropertyId(std::uint16_t(i)));
        for (const Alias& alias : ALIASES) add(alias.spelling, alias.id);
    }

    PropertyId find(std::string_view name) const {
        for (std::size_t slot = slotOf(name); slots_[slot].id.known(); slot = (slot + 1) % SIZE)
            if (sameName(slots_[slot].name, name)) return slots_[slot].id;
        return {};
    }

  private:
    struct Slot {
        std::string_view name;
        PropertyId id;
    };
    static constexpr std::size_t SIZE = 2048;
    static_assert(SIZE > 2 * (PROPERTY_ROW_COUNT + std::size(ALIASES)));

    static std::size_t slotOf(std::string_view name) {
        std::uint32_t hash = 2166136261u;
        for (char c : name) hash = (hash ^ std::uint8_t(toLower(c))) * 16777619u;
        return (hash ^ (hash >> 15)) % SIZE;
    }

    void add(std::string_view name, PropertyId id) {
        std::size_t slot = slotOf(name);
        while (slots_[slot].id.known() && !sameName(slots_[slot].name, name)) slot = (slot + 1) % SIZE;
        slots_[slot] = {name, id};
    }

    std::array<Slot, SIZE> slots_;
};

}  // namespace

std::span<const PropertyRow> propertyRows() {
    return detail::ROWS;
}

std::string_view writtenOrder(Section section) {
    const auto* found = std::ranges::find(detail::ORDERS, section, &detail::Order::section);
    return found == std::end(detail::ORDERS) ? std::string_view() : found->keys;
}

std::string_view writtenOrderInRichText(Section section) {
    const auto* found = std::ranges::find(detail::RICH_TEXT_ORDERS, section, &detail::Order::section);
    return found == std::end(detail::RICH_TEXT_ORDERS) ? writtenOrder(section) : found->keys;
}

PropertyId findProperty(std::string_view name) {
    static const NameTable names;
    return names.find(name);
}

bool partsAtSeparator(const PropertyRow* row) {
    return !row || row->takesExpression ||
           (row->kind != ValueKind::TEXT && row->kind != ValueKind::EXPRESSION &&
            row->kind != ValueKind::RANGE);
}

const PropertyRow* propertyRow(PropertyId id, Section section) {
    if (!id.known()) return nullptr;
    for (std::size_t i = id.row; i < PROPERTY_ROW_COUNT && detail::ROWS[i].name == nameOf(id); ++i)
        if (detail::ROWS[i].homes & in(section)) return &detail::ROWS[i];
    return nullptr;
}

}  // namespace zve
