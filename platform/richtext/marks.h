// What a text can show of itself beside its letters: blanks, tabs, the ends of its lines, frames of pictures,
// and always where a page begins; behind its letters, where fields are.
#pragma once

class QColor;
class QPainter;
class QRect;
class QTextEdit;

namespace richtext {

struct Marks {
    bool spaces = false;
    bool tabs = false;
    bool returns = false;
    bool frames = false;

    void paint(QPainter& painter, const QTextEdit& editor, const QRect& area) const;
};

void PaintFieldGrounds(QPainter& painter, const QTextEdit& editor, const QRect& area, const QColor& color);

}  // namespace richtext
