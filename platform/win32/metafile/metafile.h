// Windows metafiles, with and without the header that says how large they are.
#pragma once

#include <QIODevice>
#include <QImage>
#include <string_view>

namespace win32 {

// Reads nothing away.
bool IsMetafile(QIODevice& source);
// As large as is asked for, or as it says itself; what nothing is drawn on stays transparent. Null when it
// can't be read.
QImage ReadMetafile(std::string_view file, QSize size);

}  // namespace win32
