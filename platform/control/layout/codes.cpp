#include "control/layout/codes.h"

#include "engine/rows/column.h"

namespace control {

Codes::Codes(std::vector<zve::Code> entries, zve::Type type) : entries_(std::move(entries)) {
    // Read as the column reads it, so that "1.0" is found for 1.
    zve::Column column(type);
    for (std::size_t i = 0; i < entries_.size(); ++i) {
        const zve::Code& code = entries_[i];
        column.append(zve::Value(code.hasData ? code.data : code.display));
        byData_.emplace(zve::plainText(column.value(i)), static_cast<int>(i));
    }
}

int Codes::find(const zve::Value& value) const {
    if (byData_.empty() || zve::isNull(value)) return -1;
    const auto found = byData_.find(zve::plainText(value));
    return found == byData_.end() ? -1 : found->second;
}

}  // namespace control
