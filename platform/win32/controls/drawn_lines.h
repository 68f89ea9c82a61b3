// The lines of a field that stands over a drawn text: they end where DrawText ends them, so that nothing
// moves when people click into it. Until it stands there, and in fields elsewhere, Qt ends them.
#pragma once

#include <QPlainTextEdit>
#include <QTextOption>

#include "win32/gdi.h"

namespace win32 {

class DrawnLines final : public QPlainTextDocumentLayout {
  public:
    DrawnLines(QTextDocument* document, const QWidget& viewport)
        : QPlainTextDocumentLayout(document), viewport_(viewport) {}
    void beginFor(HWND field);

    QRectF blockBoundingRect(const QTextBlock& paragraph) const override;

  protected:
    void documentChanged(int from, int removed, int added) override;

  private:
    void layOut(QTextBlock paragraph) const;
    void breakLines(QTextLayout& layout, QString text) const;
    // By how much letters of other fonts reach above the field's own.
    double higherLetters(const QTextLine& line) const;
    QTextOption optionFor(const TEXTMETRIC& metrics) const;

    const QWidget& viewport_;
    HWND field_ = nullptr;
    mutable double lineHeight_ = 0;
    mutable bool isTelling_ = false;
};

}  // namespace win32
