// Bitmaps within a metafile.
#pragma once

#include <QImage>
#include <QTransform>

#include "win32/metafile/play.h"

namespace win32::metafile {

// `colors` says whether its table has colours or numbers of the palette. Throws Damaged.
QImage ReadBitmap(std::string_view bitmap, int colors, const Palette* palette);

// What is seen of a stretched picture.
Raster PartOf(const QImage& picture, const QTransform& stretch, const QRect& seen, bool isSmooth);

}  // namespace win32::metafile
