#include "painter/object/bands.h"

#include <algorithm>

#include "painter/object/messages.h"

const PZV_HEADERBAND* pzvFindHeaderBand(const PZV_PAINTER& painter, HSECTION section) {
    if (!painter.object) return nullptr;
    const auto& headers = painter.object->headers;
    const auto found = std::ranges::find(headers, section, &PZV_HEADERBAND::section);
    return found == headers.end() ? nullptr : &*found;
}

std::string pzvGroupBandText(const PZV_GROUP& group, int index, bool header) {
    std::string text = pzvFormatFromId(header ? 3962 : 3963, {std::to_string(index + 1)});
    for (const std::string& column : group.by) {
        if (&column != &group.by.front()) text += ", ";
        text += column;
    }
    return text;
}
