// The small pictures before the choices of borders, lines, hatches, alignments and graphs.
#pragma once

#include <QPixmap>

namespace host {

// `set` and `value` are the descriptor's and the choice's own numbers. Null for a choice without a picture.
QPixmap ChoicePicture(int set, int value, const QSize& size, const QColor& ink);

}  // namespace host
