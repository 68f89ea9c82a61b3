#include <QPainter>
#include <algorithm>

#include "win32/core/qt_values.h"
#include "win32/metafile/bitmap.h"

namespace win32::metafile {
namespace {

// What stands before the pixels.
struct BitmapHeader {
    bool isOld = false;
    std::size_t size = 0;
    int width = 0;
    int height = 0;
    int bits = 0;
    std::uint32_t compression = 0;
    std::size_t colors = 0;
};

BitmapHeader ReadHeader(std::string_view bitmap) {
    constexpr std::size_t kOldSize = 12, kLeastSize = 40, kBytesBetween = 12;
    constexpr int kWithTable = 8;
    Words words(bitmap);
    BitmapHeader header;
    header.size = words.longWord();
    header.isOld = header.size == kOldSize;
    if (!header.isOld && (header.size < kLeastSize || header.size > bitmap.size())) throw Damaged();
    header.width = header.isOld ? words.word() : static_cast<int>(words.longWord());
    header.height = header.isOld ? words.word() : static_cast<int>(words.longWord());
    words.word();
    header.bits = words.word();
    if (!header.isOld) {
        header.compression = words.longWord();
        words.bytes(kBytesBetween);
        header.colors = words.longWord();
    }
    if (header.bits <= kWithTable && (header.colors == 0 || header.colors > std::size_t{1} << header.bits))
        header.colors = std::size_t{1} << header.bits;
    return header;
}

void CheckSize(const BitmapHeader& header, std::size_t bytesOfPixels) {
    constexpr std::int64_t kMostPixels = std::int64_t{1} << 26;
    const std::int64_t width = header.width, height = std::abs(std::int64_t{header.height});
    if (width <= 0 || height == 0 || width > kMostPixels || width * height > kMostPixels) throw Damaged();
    constexpr std::uint32_t kByRunsOfEight = 1, kByRunsOfFour = 2;
    if (header.compression == kByRunsOfEight || header.compression == kByRunsOfFour) return;
    const std::int64_t row = (width * header.bits + 31) / 32 * 4;
    if (row * height > static_cast<std::int64_t>(bytesOfPixels)) throw Damaged();
}

void Append(std::string& bytes, std::uint32_t number) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
}

std::string TableOf(std::string_view numbers, bool isOld, const Palette& palette) {
    std::string table;
    for (Words words(numbers); !words.rest().empty();) {
        const std::size_t number = words.word();
        const COLORREF color = number < palette.size() ? palette[number] : 0;
        for (const BYTE part : {GetBValue(color), GetGValue(color), GetRValue(color)})
            table += static_cast<char>(part);
        if (!isOld) table += '\0';
    }
    return table;
}

// Where a record takes pixels from or puts them. Sizes may be negative: then the picture is turned over.
struct Place {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

Place ReadPlace(Words& words) {
    Place place;
    for (int* each : {&place.height, &place.width, &place.y, &place.x}) *each = words.number();
    return place;
}

Place ReadCorner(Words& words) {
    const POINT corner = words.point();
    return {corner.x, corner.y};
}

void Stretch(Play& play, const QImage& picture, const Place& from, const Place& to, DWORD operation) {
    play.spend(1.0 * picture.width() * picture.height());
    if (from.width == 0 || from.height == 0) return;
    const POINT begin = play.at(POINT{to.x, to.y}), end = play.at(POINT{to.x + to.width, to.y + to.height});
    QTransform stretch = QTransform::fromTranslate(begin.x, begin.y);
    stretch.scale(1.0 * (end.x - begin.x) / from.width, 1.0 * (end.y - begin.y) / from.height);
    stretch.translate(-from.x, -from.y);
    const QRect target = ToQRect(OrderedRect({begin.x, begin.y, end.x, end.y}));
    const QRect seen =
        (stretch.mapRect(QRectF(picture.rect())) & QRectF(target & play.canvas().area())).toRect();
    if (seen.isEmpty()) return;
    // Smaller ones are smooth once the sheet is, and one that keeps its size stays as it is.
    const bool isEnlarged =
        std::abs(stretch.m11()) > play.fineness() || std::abs(stretch.m22()) > play.fineness();
    const Raster part = PartOf(picture, stretch, seen, operation == SRCCOPY && isEnlarged);
    play.canvas().copy({seen.x(), seen.y(), seen.x() + seen.width(), seen.y() + seen.height()}, part, {0, 0},
                       operation);
}

// A pattern alone, by those of the operation's bits that hold without a picture.
void FillWithPattern(Play& play, const Place& to, DWORD operation) {
    const unsigned bits = operation >> 16;
    const int mix = static_cast<int>((bits & 3) | (bits >> 2 & 12)) + 1;
    play.fill(play.at(RECT{to.x, to.y, to.x + to.width, to.y + to.height}), play.chosen.look.brush, mix);
}

void DrawPattern(Play& play, Words& words) {
    const DWORD operation = words.longWord();
    FillWithPattern(play, ReadPlace(words), operation);
}

// Without a picture there is a word instead, of no meaning.
void DrawBitmap(Play& play, Words& words, bool isStretched) {
    const std::size_t wordsWithoutPicture = isStretched ? 11 : 9;
    const bool hasPicture = words.rest().size() > wordsWithoutPicture * 2;
    const DWORD operation = words.longWord();
    Place from = isStretched ? ReadPlace(words) : ReadCorner(words);
    if (!hasPicture) words.word();
    const Place to = ReadPlace(words);
    if (!hasPicture) return FillWithPattern(play, to, operation);
    if (!isStretched) from.width = to.width, from.height = to.height;
    Stretch(play, ReadBitmap(words.rest(), 0, nullptr), from, to, operation);
}

// Places within these pictures count from the lower edge.
void DrawPixels(Play& play, Words& words) {
    const DWORD operation = words.longWord();
    const int colors = words.word();
    Place from = ReadPlace(words);
    const Place to = ReadPlace(words);
    const QImage picture = ReadBitmap(words.rest(), colors, play.chosen.palette.get());
    from.y = picture.height() - from.y - from.height;
    Stretch(play, picture, from, to, operation);
}

// Some of the picture's lines; the next record may have the others.
void DrawLinesOfPixels(Play& play, Words& words) {
    constexpr std::size_t kHeightAt = 8;
    const int colors = words.word(), lines = words.word(), first = words.word();
    Place from = ReadCorner(words);
    const Place to = ReadPlace(words);
    from.width = to.width, from.height = to.height;
    std::string bitmap(words.rest());
    if (const BitmapHeader header = ReadHeader(bitmap); !header.isOld && header.height > lines) {
        std::string height;
        Append(height, static_cast<std::uint32_t>(lines));
        bitmap.replace(kHeightAt, height.size(), height);
    }
    const QImage picture = ReadBitmap(bitmap, colors, play.chosen.palette.get());
    from.y = first + picture.height() - from.y - from.height;
    Stretch(play, picture, from, to, SRCCOPY);
}

constexpr Record kRecords[] = {
    {0x061D, DrawPattern},
    {0x0940, [](Play& play, Words& words) { DrawBitmap(play, words, false); }},
    {0x0B41, [](Play& play, Words& words) { DrawBitmap(play, words, true); }},
    {0x0F43, DrawPixels},
    {0x0D33, DrawLinesOfPixels},
};

}  // namespace

// A file of the system's has the same behind a header of its own.
QImage ReadBitmap(std::string_view bitmap, int colors, const Palette* palette) {
    constexpr std::uint32_t kWithMasks = 3, kFileHeader = 14, kPlainHeader = 40;
    constexpr int kByPalette = 1;
    const BitmapHeader header = ReadHeader(bitmap);
    const bool hasMasks = header.compression == kWithMasks && header.size == kPlainHeader;
    const bool isByPalette = colors == kByPalette;
    Words words(bitmap);
    std::string beforePixels(words.bytes(header.size + (hasMasks ? 12 : 0)));
    const std::size_t bytesOfColor = isByPalette ? 2 : header.isOld ? 3 : 4;
    if (header.colors > bitmap.size()) throw Damaged();
    const std::string_view table = words.bytes(header.colors * bytesOfColor);
    beforePixels +=
        isByPalette ? TableOf(table, header.isOld, palette ? *palette : Palette()) : std::string(table);
    CheckSize(header, words.rest().size());

    std::string file = "BM";
    const auto begin = static_cast<std::uint32_t>(kFileHeader + beforePixels.size());
    Append(file, begin + static_cast<std::uint32_t>(words.rest().size()));
    Append(file, 0);
    Append(file, begin);
    file.append(beforePixels).append(words.rest());
    const QImage image =
        QImage::fromData(reinterpret_cast<const uchar*>(file.data()), static_cast<int>(file.size()), "BMP");
    if (image.isNull()) throw Damaged();
    return image;
}

Raster PartOf(const QImage& picture, const QTransform& stretch, const QRect& seen, bool isSmooth) {
    Raster part(seen.width(), seen.height(), 0);
    QImage pixels(reinterpret_cast<uchar*>(part.row(0)), part.width(), part.height(), part.width() * 4,
                  QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&pixels);
    painter.setRenderHint(QPainter::SmoothPixmapTransform, isSmooth);
    painter.setTransform(stretch * QTransform::fromTranslate(-seen.x(), -seen.y()));
    painter.drawImage(0, 0, picture);
    return part;
}

std::span<const Record> BitmapRecords() {
    return kRecords;
}

}  // namespace win32::metafile
