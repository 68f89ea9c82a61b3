// The pictures behind an HIMAGELIST.
#pragma once

#include <QIcon>
#include <QImage>
#include <vector>

#include "win32/controls.h"

namespace win32 {

struct ImageList {
    QSize size;
    std::vector<QImage> images;
};
// Null for a stale handle.
const ImageList* FindImageList(HIMAGELIST list);
// Null without such a picture.
QImage ImageOf(HIMAGELIST list, int index);
// Keeps its colours when its row is selected.
QIcon ItemIcon(const QImage& image);

}  // namespace win32
