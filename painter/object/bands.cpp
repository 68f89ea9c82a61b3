#include "painter/object/bands.h"

#include <algorithm>

#include "painter/object/messages.h"
#include "resources/texts.h"

int pzvFindHeaderBand(const PZV_PAINTER& painter, HSECTION section) {
    if (!painter.object) return -1;
    const std::vector<HSECTION>& headers = painter.object->headers;
    const auto found = std::ranges::find(headers, section);
    return found == headers.end() ? -1 : static_cast<int>(found - headers.begin());
}

int pzvGroupNumberOf(const PZV_PAINTER& painter, HSECTION section) {
    const std::vector<PZV_GROUP>& groups = painter.object->groups;
    const auto found = std::ranges::find_if(
        groups, [&](const PZV_GROUP& group) { return group.header == section || group.trailer == section; });
    return found == groups.end() ? 0 : static_cast<int>(found - groups.begin()) + 1;
}

std::string pzvGroupBandText(const ZVE_GROUP& group, int index, bool header) {
    std::string text = pzvFormatFromId(header ? texts::kGroupHeaderBand : texts::kGroupTrailerBand,
                                       {std::to_string(index + 1)});
    for (const std::string& column : group.by) {
        if (&column != &group.by.front()) text += ", ";
        text += column;
    }
    return text;
}

std::string pzvBandText(const PZV_OBJECTDEF& object, const ZVE_BAND& band) {
    const auto group = static_cast<std::size_t>(band.level - 1);
    switch (band.kind) {
        case ZVE_BANDKIND::HEADER:
            return band.isOneOfSeveral
                       ? pzvFormatFromId(texts::kNumberedHeaderBand, {std::to_string(band.level + 1)})
                       : pzvFormatFromId(texts::kHeaderBand);
        case ZVE_BANDKIND::DETAIL:
            return pzvFormatFromId(texts::kDetailBand);
        case ZVE_BANDKIND::SUMMARY:
            return pzvFormatFromId(texts::kSummaryBand);
        case ZVE_BANDKIND::FOOTER:
            return pzvFormatFromId(texts::kFooterBand);
        case ZVE_BANDKIND::GROUP_HEADER:
        case ZVE_BANDKIND::GROUP_TRAILER:
            return pzvGroupBandText(object.groups.at(group), band.level - 1,
                                    band.kind == ZVE_BANDKIND::GROUP_HEADER);
        default:
            return {};
    }
}
