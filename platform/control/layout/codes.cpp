#include "control/layout/codes.h"

#include "engine/rows/column.h"

namespace control {

Codes::Codes(std::vector<zve::Code> entries, zve::Type type, const std::function<bool()>& goesOn) {
    const auto made = std::make_shared<Table>();
    table_ = made;
    made->entries = std::move(entries);
    made->type = type;
    made->byData.reserve(made->entries.size());
    // Read as the column reads it: the texts of codes may be written in other ways than its values.
    zve::Column column(type);
    for (std::size_t i = 0; i < made->entries.size() && goesOn(); ++i) {
        const zve::Code& code = made->entries[i];
        column.append(zve::Value(code.stored()));
        const zve::Value value = column.value(i);
        const auto [known, isNew] = made->byData.emplace(value, static_cast<int>(i));
        // A number is 1, 01 and 001 at once: the code that is written as the number is meant.
        const std::string& former = made->entries[static_cast<std::size_t>(known->second)].stored();
        if (!isNew && code.stored() != former && code.stored() == zve::plainText(value))
            known->second = static_cast<int>(i);
    }
}

const std::vector<zve::Code>& Codes::entries() const {
    static const std::vector<zve::Code> none;
    return table_ ? table_->entries : none;
}

int Codes::find(const zve::Value& value) const {
    if (!table_ || zve::isNull(value)) return -1;
    const auto found = table_->byData.find(value);
    return found == table_->byData.end() ? -1 : found->second;
}

Codes Codes::as(zve::Type type, const std::function<bool()>& goesOn) const {
    return !table_ || table_->type == type ? *this : Codes(table_->entries, type, goesOn);
}

ListSource ListSourceOf(const ZVE_COLUMNATTRS& column) {
    return {column.columnNumber, std::string(column.childObjectName), std::string(column.displayColumn),
            std::string(column.dataColumn)};
}

}  // namespace control
