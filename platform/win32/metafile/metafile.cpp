#include "win32/metafile/metafile.h"

#include <algorithm>
#include <cmath>

#include "win32/metafile/play.h"

namespace win32 {
namespace {

using metafile::Damaged;
using metafile::Play;
using metafile::Sheet;
using metafile::Words;

constexpr std::uint32_t kPlaceable = 0x9AC6CDD7;
constexpr double kScreenDpi = 96;

struct Drawing {
    QRectF window;
    QSizeF size;  // in pixels of the screen
    std::string_view records;
};

void SkipHeader(Words& words) {
    constexpr std::uint16_t kWordsOfHeader = 9, kLastKind = 2, kFirstVersion = 0x0100, kVersion = 0x0300;
    constexpr std::size_t kBytesBehind = 12;
    const std::uint16_t kind = words.word(), length = words.word(), version = words.word();
    if (kind == 0 || kind > kLastKind || length != kWordsOfHeader ||
        (version != kFirstVersion && version != kVersion))
        throw Damaged();
    words.bytes(kBytesBehind);
}

// Nothing says how large its units are.
QSizeF SizeOf(const QRectF& window) {
    constexpr double kLongest = 800;
    const QSizeF size(std::abs(window.width()), std::abs(window.height()));
    const double most = std::max(size.width(), size.height());
    return most > kLongest ? size * (kLongest / most) : size;
}

Drawing ReadPlaceable(Words& words) {
    constexpr std::size_t kBytesBehind = 6;
    words.longWord();
    words.word();
    int edges[4];
    for (int& edge : edges) edge = words.number();
    const auto& [left, top, right, bottom] = edges;
    const int unitsPerInch = words.word();
    words.bytes(kBytesBehind);
    SkipHeader(words);
    const QRectF window(left, top, right - left, bottom - top);
    const double unit = unitsPerInch ? kScreenDpi / unitsPerInch : 1;
    return {window, QSizeF(std::abs(window.width()), std::abs(window.height())) * unit, words.rest()};
}

Drawing ReadPlain(Words& words) {
    SkipHeader(words);
    Play play(QRectF(0, 0, 1, 1), {std::make_shared<Raster>(1, 1)});
    play.setClip(QRegion());  // only to see where it draws
    play.run(words.rest());
    const QRectF window = play.ownWindow();
    return {window, SizeOf(window), words.rest()};
}

Drawing ReadDrawing(std::string_view file) {
    Words words(file);
    return Words(file).longWord() == kPlaceable ? ReadPlaceable(words) : ReadPlain(words);
}

// Slanted edges are smooth when each pixel is the mean of several. Neighbours leave no gap, as they would if
// each had smooth edges of its own.
int Fineness(QSize size) {
    constexpr double kMostPixels = 1 << 23;
    constexpr int kFinest = 3;
    return std::clamp(static_cast<int>(std::sqrt(kMostPixels / (1.0 * size.width() * size.height()))), 1,
                      kFinest);
}

RasterPointer DrawOn(std::uint32_t ground, const Drawing& drawing, QSize size, int fineness) {
    const double enlarged =
        std::min(size.width() / drawing.size.width(), size.height() / drawing.size.height());
    const Sheet sheet{std::make_shared<Raster>(size.width(), size.height(), ground), fineness,
                      std::max(static_cast<int>(std::lround(enlarged)), fineness)};
    Play(drawing.window, sheet).run(drawing.records);
    return sheet.raster;
}

// Records may change what lies below, so it takes two grounds to tell what they leave open.
void ReadOpen(Raster& onWhite, const Raster& onBlack) {
    for (int y = 0; y < onWhite.height(); ++y) {
        std::uint32_t* white = onWhite.row(y);
        const std::uint32_t* black = onBlack.row(y);
        for (int x = 0; x < onWhite.width(); ++x) {
            if (white[x] == black[x]) continue;
            const auto part = [](std::uint32_t pixel, int shift) { return int(pixel >> shift & 0xFF); };
            int open = 255;
            for (const int shift : {0, 8, 16})
                open = std::clamp(part(white[x], shift) - part(black[x], shift), 0, open);
            std::uint32_t pixel = std::uint32_t(255 - open) << 24;
            for (const int shift : {0, 8, 16})
                pixel |= std::uint32_t(std::max(part(white[x], shift) - open, 0)) << shift;
            white[x] = pixel;
        }
    }
}

QSize WholePixels(QSizeF size, double most) {
    const double area = size.width() * size.height();
    if (area > most) size *= std::sqrt(most / area);
    return size.toSize().expandedTo({1, 1});
}

}  // namespace

bool IsMetafile(QIODevice& source) try {
    constexpr qint64 kHeader = 18;
    const std::string beginning = source.peek(kHeader).toStdString();
    if (Words(beginning).longWord() == kPlaceable) return true;
    Words words(beginning);
    SkipHeader(words);
    return true;
} catch (const Damaged&) {
    return false;
}

QImage ReadMetafile(std::string_view file, QSize size) try {
    const Drawing drawing = ReadDrawing(file);
    if (drawing.window.width() == 0 || drawing.window.height() == 0) return {};
    constexpr double kLargestOwn = 1 << 24, kLargestSheet = 1 << 26;
    if (size.isEmpty()) size = WholePixels(drawing.size, kLargestOwn);
    const int fineness = Fineness(size);
    const QSize sheet = WholePixels(size * fineness, kLargestSheet);
    const RasterPointer onWhite = DrawOn(0xFFFFFFFF, drawing, sheet, fineness);
    ReadOpen(*onWhite, *DrawOn(0xFF000000, drawing, sheet, fineness));
    return onWhite->view().scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).copy();
} catch (const Damaged&) {
    return {};
}

}  // namespace win32
