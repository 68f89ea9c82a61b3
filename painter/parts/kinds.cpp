#include "painter/parts/kinds.h"

#include <algorithm>

namespace {

using zve::Section;

constexpr PZV_KINDROW kKinds[] = {
    {PZV_KIND::TEXT, Section::TEXT, PZV_NAMEKIND::TEXT, pzvDrawText},
    {PZV_KIND::COLUMN, Section::COLUMN, PZV_NAMEKIND::COLUMN, pzvDrawColumn},
    {PZV_KIND::COMPUTE, Section::COMPUTE, PZV_NAMEKIND::COMPUTE, pzvDrawCompute},
    {PZV_KIND::BUTTON, Section::BUTTON, PZV_NAMEKIND::BUTTON, pzvDrawButton},
    {PZV_KIND::GROUPBOX, Section::GROUPBOX, PZV_NAMEKIND::GROUPBOX, pzvDrawGroupBox},
    {PZV_KIND::BITMAP, Section::BITMAP, PZV_NAMEKIND::PICTURE, pzvDrawBitmap},
    {PZV_KIND::LINE, Section::LINE, PZV_NAMEKIND::LINE, pzvDrawLine},
    {PZV_KIND::RECTANGLE, Section::RECTANGLE, PZV_NAMEKIND::RECTANGLE, pzvDrawRectangle},
    {PZV_KIND::ELLIPSE, Section::ELLIPSE, PZV_NAMEKIND::ELLIPSE, pzvDrawEllipse},
    {PZV_KIND::ROUNDRECTANGLE, Section::ROUNDRECTANGLE, PZV_NAMEKIND::ROUNDRECTANGLE, pzvDrawRoundRectangle},
    {PZV_KIND::TABLEBLOB, Section::TABLEBLOB, PZV_NAMEKIND::TABLEBLOB, pzvDrawTableBlob},
    {PZV_KIND::GRAPH, Section::GRAPH, PZV_NAMEKIND::GRAPH, pzvDrawGraph},
    {PZV_KIND::REPORT, Section::REPORT, PZV_NAMEKIND::REPORT, pzvDrawReport},
    {PZV_KIND::OLE, Section::OLE, PZV_NAMEKIND::OLE, pzvDrawOle},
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
