// The surface's attribute records: each look exists once.
#pragma once

#include "surface/context.h"

namespace surface {

// The attribute behind a handle; null when it is stale or names one of another kind.
KXDRAW_ATTR* AttributeOf(const KXDRAW_CONTEXT& context, HATTR handle, AttributeKind kind);
// Sizes in pixels; a height that isn't given in points becomes points.
KXDRAW_ATTR& InternFont(KXDRAW_CONTEXT& context, const FontLook& look);
// Objects are made again at the new scale when next drawn.
void DropZoomedObjects(KXDRAW_CONTEXT& context);

}  // namespace surface
