#include "painter/views/column_drop.h"

#include "painter/editing/place_tool.h"
#include "painter/editing/tab_order.h"

PZV_COLUMNDROP::PZV_COLUMNDROP(PZV_PAINTER& painter)
    : painter_(painter), service_(painter.registry->QueryService<IKX_DropService>()) {
    service_->RegisterDropTarget(painter_.surface, this);
}

PZV_COLUMNDROP::~PZV_COLUMNDROP() {
    service_->RevokeDropTarget(painter_.surface);
}

unsigned PZV_COLUMNDROP::DragEnter(const KXDragData& data, POINT point) {
    return DragOver(data, point);
}

unsigned PZV_COLUMNDROP::DragOver(const KXDragData& data, POINT) {
    return data.format == KXDRAG_COLUMN ? KXDROP_ACCEPT : KXDROP_NONE;
}

unsigned PZV_COLUMNDROP::Drop(const KXDragData& data, POINT point) {
    if (data.format != KXDRAG_COLUMN) return KXDROP_NONE;
    pzvLeaveTabOrder(painter_);
    ScreenToClient(painter_.surface, &point);
    kxDrawWindowToPixels(painter_.surface, &point.x, &point.y);
    pzvPlaceColumn(painter_, data.column, point);
    SetFocus(painter_.designWindow);
    return KXDROP_ACCEPT;
}
