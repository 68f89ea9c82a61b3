/*
 * Draws over an editor's view what its letters don't show: signs for blanks, tabs and line ends,
 * frames round pictures, lines at page breaks, and the grounds of fields. Marks::paint and
 * PaintFieldGrounds both go through PaintBlocks, which finds the blocks in the area and gives each
 * with its corner in the viewport. Places within a block come from its finished text layout and
 * are added to that corner. The document itself isn't changed.
 */
#include "richtext/marks.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextEdit>
#include <QTextLayout>
#include <algorithm>

#include "richtext/editor_fields.h"
#include "win32/gdi/qt_bridge.h"

namespace richtext {
namespace {

class Painter {
  public:
    Painter(const Marks& marks, QPainter& painter) : marks_(marks), painter_(painter) {
        const QColor color = win32::ToQColor(GetSysColor(COLOR_HIGHLIGHT));
        painter_.setPen(QPen(color, 1));
        painter_.setBrush(color);
    }

    void paintPageBreak(double y, int width) {
        // The dashed grey pen must not stay: the signs of the same block and of those after it are
        // drawn with the pen from the constructor.
        painter_.save();
        painter_.setPen(QPen(win32::ToQColor(GetSysColor(COLOR_GRAYTEXT)), 1, Qt::DashLine));
        painter_.drawLine(QPointF(0, y), QPointF(width, y));
        painter_.restore();
    }

    void paint(const QTextBlock& block, QPointF corner) {
        const QTextLayout& layout = *block.layout();
        const QString text = block.text();
        for (int i = 0; i < layout.lineCount(); ++i) {
            const QTextLine line = layout.lineAt(i);
            const double middle = corner.y() + line.y() + line.height() / 2;
            for (int at = line.textStart(); at < line.textStart() + line.textLength(); ++at)
                mark(text[at], corner.x() + line.cursorToX(at), corner.x() + line.cursorToX(at + 1), middle);
            if (marks_.frames) framePictures(block, line, corner);
        }
        // Without lines there is no last one to put the sign behind.
        if (!marks_.returns || !layout.lineCount()) return;
        const QTextLine last = layout.lineAt(layout.lineCount() - 1);
        paragraphEnd(corner.x() + last.cursorToX(static_cast<int>(text.size())),
                     corner.y() + last.y() + last.height() / 2);
    }

  private:
    void mark(QChar letter, double left, double right, double middle) {
        if (letter == QLatin1Char(' ') && marks_.spaces)
            painter_.drawEllipse(QPointF((left + right) / 2, middle), 0.6, 0.6);
        else if (letter == QLatin1Char('\t') && marks_.tabs)
            arrow(left + 3, right - 3, middle);
        else if (letter == QChar::LineSeparator && marks_.returns)
            arrow(left + 10, left + 3, middle);
    }

    void arrow(double from, double to, double y) {
        const double back = to > from ? -3 : 3;
        // Too short a shaft would vanish in its head. A tab from 0 to 8 asks for 3 to 5; as that
        // is less than 4, the arrow begins at 2 instead.
        if (qAbs(to - from) < 4) from = to + back;
        painter_.drawLine(QPointF(from, y), QPointF(to, y));
        painter_.drawLine(QPointF(to, y), QPointF(to + back, y - 3));
        painter_.drawLine(QPointF(to, y), QPointF(to + back, y + 3));
    }

    void paragraphEnd(double x, double middle) {
        // drawText wants the base line, so half the ascent is added to the middle: with an ascent
        // of 12 the sign stands 5 below it.
        painter_.drawText(QPointF(x + 2, middle + painter_.fontMetrics().ascent() / 2.0 - 1),
                          QString(QChar(0x00B6)));
    }

    // Pictures stand on the line that the letters stand on.
    void framePictures(const QTextBlock& block, const QTextLine& line, QPointF corner) {
        const double bottom = corner.y() + line.y() + line.ascent();
        // Only the outline, or the brush would cover the picture. It is set back at the end,
        // because the points for blanks on the next line are filled with it.
        painter_.setBrush(Qt::NoBrush);
        for (auto each = block.begin(); !each.atEnd(); ++each) {
            const QTextImageFormat format = each.fragment().charFormat().toImageFormat();
            // Fragments count from the beginning of the document, lines from the beginning of
            // their block.
            const int at = each.fragment().position() - block.position();
            if (!format.isValid() || at < line.textStart() || at >= line.textStart() + line.textLength())
                continue;
            const double left = line.cursorToX(at), right = line.cursorToX(at + 1);
            const double height = format.height() > 0 ? format.height() : line.ascent();
            // One less each way, because a rectangle's outline with a pen of 1 reaches a pixel
            // further than its size.
            painter_.drawRect(QRectF(corner.x() + left, bottom - height, right - left - 1, height - 1));
        }
        painter_.setBrush(painter_.pen().color());
    }

    const Marks& marks_;
    QPainter& painter_;
};

// Of those only that lie in the area; the rest of a long text costs nothing.
template <typename Paint>
void PaintBlocks(const QTextEdit& editor, const QRect& area, const Paint& paint) {
    // The layout counts from the top of the document and the area from the top of the viewport;
    // what is scrolled away lies between the two.
    const QPointF scrolled(editor.horizontalScrollBar()->value(), editor.verticalScrollBar()->value());
    const QAbstractTextDocumentLayout& layout = *editor.document()->documentLayout();
    for (QTextBlock block = editor.cursorForPosition(area.topLeft()).block(); block.isValid();
         block = block.next()) {
        const QPointF corner = layout.blockBoundingRect(block).topLeft() - scrolled;
        if (corner.y() > area.bottom()) return;
        paint(block, corner);
    }
}

}  // namespace

void Marks::paint(QPainter& painter, const QTextEdit& editor, const QRect& area) const {
    Painter marks(*this, painter);
    PaintBlocks(editor, area, [&](const QTextBlock& block, QPointF corner) {
        const bool beginsPage = block.blockFormat().pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore;
        // The first block has no page before it, so a break there shows no line. Page breaks are
        // drawn whichever signs are switched on.
        if (beginsPage && block.blockNumber()) marks.paintPageBreak(corner.y(), editor.viewport()->width());
        if (spaces || tabs || returns || frames) marks.paint(block, corner);
    });
}

// The colour isn't part of the text: it only shows what a field is.
void PaintFieldGrounds(QPainter& painter, const QTextEdit& editor, const QRect& area, const QColor& color) {
    PaintBlocks(editor, area, [&](const QTextBlock& block, QPointF corner) {
        for (auto each = block.begin(); !each.atEnd(); ++each) {
            const QTextFragment letters = each.fragment();
            if (!letters.charFormat().hasProperty(kFieldName)) continue;
            const int begin = letters.position() - block.position(), end = begin + letters.length();
            const QFontMetricsF font(letters.charFormat().font());
            for (int i = 0; i < block.layout()->lineCount(); ++i) {
                const QTextLine line = block.layout()->lineAt(i);
                // A field may run over several lines, and each gets its share: letters 8 to 20 on
                // lines that hold 0 to 12 and 12 to 30 are painted as 8 to 12 and 12 to 20.
                const int from = std::max(begin, line.textStart());
                const int to = std::min(end, line.textStart() + line.textLength());
                if (from >= to) continue;
                const double left = line.cursorToX(from), right = line.cursorToX(to);
                // Measured from the base line with the field's own font, so that a larger letter
                // or a picture in the same line doesn't make the ground higher.
                const double top = corner.y() + line.y() + line.ascent() - font.ascent();
                painter.fillRect(QRectF(corner.x() + left, top, right - left, font.height()), color);
            }
        }
    });
}

}  // namespace richtext
