// Between the layer's drawing objects and Qt's, for controls and dialogs.
#pragma once

#include <QColor>
#include <QCursor>
#include <QFont>
#include <QFontMetrics>
#include <QIcon>
#include <QImage>

#include "win32/gdi.h"
#include "win32/resources.h"

namespace win32 {

QColor ToQColor(COLORREF color);
COLORREF FromQColor(const QColor& color);
// The default font for a null or stale handle.
QFont ToQFont(HFONT font);

// Those of Europe. Others may join, as in Arabic, and must be shaped: for each text that takes half as long
// again.
bool IsOfSingleLetters(const QString& text);
// How wide texts are, for whoever measures many.
class TextMeasure {
  public:
    explicit TextMeasure(const QFont& font);
    int width(const QString& text) const;

  private:
    QFontMetrics joined_, single_;
};

// Null images for null or stale handles.
QImage ToQImage(HBITMAP bitmap);
QImage ToQImage(HICON icon);
HBITMAP FromQImage(const QImage& image);
// The only way to read a picture that may be anybody's: no other file is opened for it. Drawings are made as
// large as is asked for, all others and those without a size have their own. Null when it can't be read.
QImage ReadPicture(QIODevice& source, QSize size = {});
QImage ReadPicture(std::string_view bytes);
bool HoldsPicture(QIODevice& source);
// Sharp at every size and screen density. Null for no picture.
QIcon ToQIcon(const PictureResource* picture);
// The module's picture of a command; null when it has none.
QIcon CommandIcon(HINSTANCE module, unsigned command);
QCursor ToQCursor(HCURSOR cursor);

// A context that draws onto an image, for owner-drawn items: draw, end the object, show the image.
class ImageContext {
  public:
    // `scale` is the device pixel ratio of where it will be shown.
    explicit ImageContext(const QSize& size, double scale = 1);
    ~ImageContext();
    ImageContext(const ImageContext&) = delete;
    ImageContext& operator=(const ImageContext&) = delete;
    HDC dc() const { return dc_; }
    QImage image() const;

  private:
    HDC dc_;
    HBITMAP bitmap_;
};

}  // namespace win32
