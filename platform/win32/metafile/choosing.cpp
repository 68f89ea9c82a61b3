// Records that choose how others draw: units, colours, pens, brushes, fonts, clipping.
#include <algorithm>

#include "win32/core/byte_letters.h"
#include "win32/metafile/bitmap.h"
#include "win32/metafile/play.h"

namespace win32::metafile {
namespace {

QPointF ReadPoint(Words& words) {
    const POINT point = words.point();
    return QPointF(point.x, point.y);
}

QSizeF ReadSize(Words& words) {
    const QPointF size = ReadPoint(words);
    return {size.x(), size.y()};
}

// Two pairs, each a number by which to divide and one by which to multiply.
QSizeF ReadScale(Words& words) {
    const auto part = [&words] {
        const int below = words.number(), above = words.number();
        return below ? static_cast<double>(above) / below : 1.0;
    };
    const double height = part();
    return {part(), height};
}

Pen ReadPen(Play& play, Words& words) {
    constexpr int kStyles = 0x0F;  // others say how lines end and meet
    const int style = words.word() & kStyles;
    const int width = words.number();
    words.word();
    return {style > PS_INSIDEFRAME ? PS_SOLID : style, std::abs(width), play.colorOf(words.longWord())};
}

Brush ReadBrush(Play& play, Words& words) {
    constexpr int kHollow = 1, kHatched = 2;
    const int style = words.word();
    Brush brush{Brush::Kind::Solid, play.colorOf(words.longWord())};
    brush.hatch = words.word();
    if (style == kHollow) brush.kind = Brush::Kind::Null;
    if (style == kHatched && brush.hatch <= HS_DIAGCROSS) brush.kind = Brush::Kind::Hatch;
    return brush;
}

// Tiles stay in memory, and a few bytes may say that one is huge.
Brush TileOf(Play& play, const QImage& image) {
    constexpr double kMostPixels = 1 << 20, kCostOfPixel = 32;
    const double pixels = 1.0 * image.width() * image.height();
    if (pixels > kMostPixels) throw Damaged();
    play.spend(pixels * kCostOfPixel);
    Brush brush;
    brush.kind = Brush::Kind::Tile;
    brush.tile = std::make_shared<Raster>(PartOf(image, {}, image.rect(), false));
    return brush;
}

Brush ReadTile(Play& play, Words& words) {
    words.word();
    const int colors = words.word();
    return TileOf(play, ReadBitmap(words.rest(), colors, play.chosen.palette.get()));
}

// As programs wrote them before bitmaps had colours of their own.
Brush ReadOldTile(Play& play, Words& words) {
    constexpr std::size_t kBytesBeforeRows = 22;
    words.word();
    const int width = words.word(), height = words.word(), bytesInRow = words.word();
    const int planesAndBits = words.word();
    words.bytes(kBytesBeforeRows);
    if (planesAndBits != 0x0101 || width == 0 || height == 0 || width > bytesInRow * 8) throw Damaged();
    const std::string_view rows = words.bytes(std::size_t(bytesInRow) * height);
    QImage image(reinterpret_cast<const uchar*>(rows.data()), width, height, bytesInRow, QImage::Format_Mono);
    image.setColorTable({PixelOf(play.chosen.look.textColor), PixelOf(play.chosen.look.background)});
    return TileOf(play, image);
}

LOGFONT ReadFont(Words& words) {
    LOGFONT font;
    font.lfHeight = words.number();
    font.lfWidth = words.number();
    font.lfEscapement = words.number();
    font.lfOrientation = words.number();
    font.lfWeight = words.number();
    const auto byte = [&words] { return static_cast<BYTE>(words.bytes(1)[0]); };
    for (BYTE* each : {&font.lfItalic, &font.lfUnderline, &font.lfStrikeOut, &font.lfCharSet,
                       &font.lfOutPrecision, &font.lfClipPrecision, &font.lfQuality, &font.lfPitchAndFamily})
        *each = byte();
    ByteLetters letters;
    for (const char byte : words.rest().substr(0, words.rest().find('\0')))
        font.lfFaceName += letters.read(byte, CodePageOf(font.lfCharSet));
    return font;
}

PalettePointer ReadPalette(Words& words) {
    words.word();
    Palette palette(words.word());
    for (COLORREF& color : palette) color = words.longWord() & 0x00FFFFFF;
    return std::make_shared<const Palette>(std::move(palette));
}

// Strips, each with the places where it begins and ends.
QRegion ReadRegion(Play& play, Words& words) {
    constexpr std::size_t kBytesBefore = 10, kBytesOfBox = 8;
    words.bytes(kBytesBefore);
    QRegion region;
    const int strips = words.word();
    words.word();
    words.bytes(kBytesOfBox);
    for (int strip = 0; strip < strips; ++strip) {
        const int places = words.word(), top = words.number(), bottom = words.number();
        for (int i = 0; i + 1 < places; i += 2) {
            const int left = words.number(), right = words.number();
            region |= QRect(left, top, right - left, bottom - top).normalized();
            play.spend(region.rectCount());
        }
        words.word();
    }
    return region;
}

QRegion ReadClip(Play& play, Words& words) {
    const QPointF to = ReadPoint(words), from = ReadPoint(words);
    return play.pixelsAt(QRegion(QRectF(from, to).normalized().toRect()));
}

QRegion ClipOf(Play& play) {
    return play.chosen.look.clip.value_or(play.canvas().area());
}

constexpr Record kRecords[] = {
    {0x001E, [](Play& play, Words&) { play.save(); }},
    {0x0127, [](Play& play, Words& words) { play.restore(words.number()); }},

    {0x0103, [](Play& play, Words& words) { play.setMapMode(words.word()); }},
    {0x020B, [](Play& play, Words& words) { play.setWindowOrigin(ReadPoint(words)); }},
    {0x020C, [](Play& play, Words& words) { play.setWindowSize(ReadSize(words)); }},
    {0x020D, [](Play& play, Words& words) { play.setViewportOrigin(ReadPoint(words)); }},
    {0x020E, [](Play& play, Words& words) { play.setViewportSize(ReadSize(words)); }},
    {0x020F,
     [](Play& play, Words& words) { play.setWindowOrigin(play.chosen.window.topLeft() + ReadPoint(words)); }},
    {0x0211, [](Play& play, Words& words) { play.moveViewport(ReadPoint(words)); }},
    {0x0410,
     [](Play& play, Words& words) {
         const QSizeF by = ReadScale(words), size = play.chosen.window.size();
         play.setWindowSize({size.width() * by.width(), size.height() * by.height()});
     }},
    {0x0412, [](Play& play, Words& words) { play.scaleViewport(ReadScale(words)); }},

    {0x0102, [](Play& play, Words& words) { play.chosen.look.backgroundMode = words.word(); }},
    {0x0104,
     [](Play& play, Words& words) {
         constexpr int kLast = 16;
         const int operation = words.word();
         if (operation >= R2_BLACK && operation <= kLast) play.chosen.look.operation = operation;
     }},
    {0x0106,
     [](Play& play, Words& words) {
         play.chosen.fillRule = words.word() == 2 ? Qt::WindingFill : Qt::OddEvenFill;
     }},
    {0x0201, [](Play& play, Words& words) { play.chosen.look.background = play.colorOf(words.longWord()); }},
    {0x0209, [](Play& play, Words& words) { play.chosen.look.textColor = play.colorOf(words.longWord()); }},

    {0x02FA, [](Play& play, Words& words) { play.keep(ReadPen(play, words)); }},
    {0x02FB, [](Play& play, Words& words) { play.keep(ReadFont(words)); }},
    {0x02FC, [](Play& play, Words& words) { play.keep(ReadBrush(play, words)); }},
    {0x0142, [](Play& play, Words& words) { play.keep(ReadTile(play, words)); }},
    {0x01F9, [](Play& play, Words& words) { play.keep(ReadOldTile(play, words)); }},
    {0x00F7, [](Play& play, Words& words) { play.keep(ReadPalette(words)); }},
    {0x06FF, [](Play& play, Words& words) { play.keep(ReadRegion(play, words)); }},
    {0x012D, [](Play& play, Words& words) { play.select(words.word()); }},
    {0x01F0, [](Play& play, Words& words) { play.forget(words.word()); }},
    {0x0234,
     [](Play& play, Words& words) {
         if (const PalettePointer* palette = play.find<PalettePointer>(words.word()))
             play.chosen.palette = *palette;
     }},

    {0x012C,
     [](Play& play, Words& words) {
         const QRegion* region = play.find<QRegion>(words.word());
         play.setClip(region ? std::optional(play.pixelsAt(*region)) : std::nullopt);
     }},
    {0x0415, [](Play& play, Words& words) { play.setClip(ClipOf(play) - ReadClip(play, words)); }},
    {0x0416, [](Play& play, Words& words) { play.setClip(ClipOf(play) & ReadClip(play, words)); }},
    {0x0220,
     [](Play& play, Words& words) {
         const POINT by = words.point(), from = play.pixelAt({}), to = play.pixelAt(by);
         play.setClip(ClipOf(play).translated(to.x - from.x, to.y - from.y));
     }},
};

}  // namespace

std::span<const Record> ChoosingRecords() {
    return kRecords;
}

}  // namespace win32::metafile
