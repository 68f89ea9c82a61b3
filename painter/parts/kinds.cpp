#include "painter/parts/kinds.h"

#include <algorithm>

namespace {

using zve::Section;

constexpr PZV_KINDROW kKinds[] = {
    {PZV_KIND::TEXT, Section::TEXT, PZV_NAMEKIND::TEXT, {1, 2}, pzvDrawText},
    {PZV_KIND::COLUMN, Section::COLUMN, PZV_NAMEKIND::COLUMN, {2, 3}, pzvDrawColumn},
    {PZV_KIND::COMPUTE, Section::COMPUTE, PZV_NAMEKIND::COMPUTE, {2, 3}, pzvDrawCompute},
    {PZV_KIND::BUTTON, Section::BUTTON, PZV_NAMEKIND::BUTTON, {-1, 5}, pzvDrawButton},
    {PZV_KIND::GROUPBOX, Section::GROUPBOX, PZV_NAMEKIND::GROUPBOX, {0, 2}, pzvDrawGroupBox},
    {PZV_KIND::BITMAP, Section::BITMAP, PZV_NAMEKIND::PICTURE, {0, 0}, pzvDrawBitmap},
    {PZV_KIND::LINE, Section::LINE, PZV_NAMEKIND::LINE, {-1, 1}, pzvDrawLine},
    {PZV_KIND::RECTANGLE, Section::RECTANGLE, PZV_NAMEKIND::RECTANGLE, {-1, 1}, pzvDrawRectangle},
    {PZV_KIND::ELLIPSE, Section::ELLIPSE, PZV_NAMEKIND::ELLIPSE, {-1, 1}, pzvDrawEllipse},
    {PZV_KIND::ROUNDRECTANGLE,
     Section::ROUNDRECTANGLE,
     PZV_NAMEKIND::ROUNDRECTANGLE,
     {-1, 1},
     pzvDrawRoundRectangle},
    {PZV_KIND::TABLEBLOB, Section::TABLEBLOB, PZV_NAMEKIND::TABLEBLOB, {2, 3}, pzvDrawTableBlob},
    {PZV_KIND::GRAPH, Section::GRAPH, PZV_NAMEKIND::GRAPH, {0, 0}, pzvDrawGraph},
    {PZV_KIND::REPORT, Section::REPORT, PZV_NAMEKIND::REPORT, {0, 0}, pzvDrawReport},
    {PZV_KIND::OLE, Section::OLE, PZV_NAMEKIND::OLE, {0, 0}, pzvDrawOle},
};

template <class Value>
const PZV_KINDROW* Find(Value PZV_KINDROW::*member, Value value) {
    const auto found = std::ranges::find(kKinds, value, member);
    return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace

const PZV_KINDROW* pzvFindKind(PZV_KIND kind) {
    return Find(&PZV_KINDROW::kind, kind);
}

const PZV_KINDROW* pzvFindKind(zve::Section section) {
    return Find(&PZV_KINDROW::section, section);
}

PZV_KINDGROUPS pzvControlKindGroups(PZV_KIND kind) {
    constexpr PZV_KINDGROUPS kSurface{3, 4};
    const PZV_KINDROW* row = pzvFindKind(kind);
    return row ? row->groups : kSurface;
}
