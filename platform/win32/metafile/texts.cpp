#include <algorithm>
#include <cmath>
#include <numbers>

#include "win32/core/byte_letters.h"
#include "win32/metafile/play.h"

namespace win32::metafile {
namespace {

constexpr int kTakesPosition = 1, kRight = 2, kCenter = 6, kBottom = 8, kBaseline = 24, kFromRight = 0x100;
constexpr int kAcross = kCenter, kUpright = kBaseline;

// The chosen font, as large as the sheet's pixels need it.
FontPointer FontOf(Play& play) {
    constexpr double kTallest = 16000, kUsualHeight = -12;
    const QSizeF scale = play.scale();
    const auto length = [=](double pixels) {
        return static_cast<int>(std::lround(std::clamp(pixels, -kTallest, kTallest)));
    };
    LOGFONT font = play.chosen.font;
    const double height = font.lfHeight ? font.lfHeight * scale.height() : kUsualHeight * play.dot();
    font.lfHeight = length(height < 0 ? std::min(height, -1.0) : std::max(height, 1.0));
    font.lfWidth = length(font.lfWidth * scale.width());
    return play.chosen.look.font = play.fontOf(font);
}

// Letters that are drawn at once, and how far from the beginning of the text.
struct Run {
    std::string letters;
    double begin = 0;
};

struct Line {
    std::vector<Run> runs;
    double width = 0;
};

bool JoinsLetters(int characterSet) {
    constexpr int kHebrew = 177, kArabic = 178;
    return characterSet == kHebrew || characterSet == kArabic;
}

// `widths` has one for each byte, or none.
Line LayOut(Play& play, Font& font, std::string_view bytes, const std::vector<int>& widths) {
    const Chosen& chosen = play.chosen;
    const double unit = play.scale().width();
    const bool isWhole = JoinsLetters(chosen.font.lfCharSet) ||
                         (widths.empty() && chosen.letterGap == 0 && chosen.blankGap == 0);
    ByteLetters decoder;
    Line line;
    if (isWhole) line.runs.emplace_back();
    double begin = 0;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const std::string letter = decoder.read(bytes[i], CodePageOf(chosen.font.lfCharSet));
        if (isWhole) {
            line.runs.back().letters += letter;
            continue;
        }
        if (!widths.empty())
            line.width += widths[i] * unit;
        else if (!letter.empty())
            line.width +=
                font.width(letter) + (chosen.letterGap + (letter == " " ? chosen.blankGap : 0)) * unit;
        if (decoder.isWithinLetter()) continue;
        line.runs.push_back({letter, std::exchange(begin, line.width)});
    }
    if (isWhole) line.width = font.width(line.runs.back().letters);
    return line;
}

// Tall letters are drawn anew for each text.
void SpendOn(Play& play, const Line& line, int height) {
    const auto runs = static_cast<double>(line.runs.size());
    play.spend(runs * play.costOfArea((line.width / runs + height) * height));
}

void DrawLine(Play& play, POINT place, std::string_view bytes, const std::vector<int>& widths) {
    const POINT from = play.at(play.chosen.textAlignment & kTakesPosition ? play.chosen.position : place);
    if (play.hasWindow() && play.chosen.look.clip && play.chosen.look.clip->isEmpty()) return;
    const FontPointer font = FontOf(play);
    const Line line = LayOut(play, *font, bytes, widths);
    const int alignment = play.chosen.textAlignment;
    const TEXTMETRIC& metrics = font->metrics();
    SpendOn(play, line, metrics.tmHeight);
    const int across = alignment & kAcross, upright = alignment & kUpright;
    const double left = across == kCenter ? -line.width / 2 : across == kRight ? -line.width : 0;
    const double top = upright == kBaseline ? -metrics.tmAscent : upright == kBottom ? -metrics.tmHeight : 0;
    const double angle = font->description().lfEscapement / 1800.0 * std::numbers::pi;
    const auto corner = [&](double along, double down) {
        return POINT{WholePixel(from.x + along * std::cos(angle) + down * std::sin(angle)),
                     WholePixel(from.y - along * std::sin(angle) + down * std::cos(angle))};
    };
    const double right = left + line.width, bottom = top + metrics.tmHeight;
    QPolygonF cell;
    for (const POINT& each :
         {corner(left, top), corner(right, top), corner(right, bottom), corner(left, bottom)}) {
        cell << QPointF(each.x, each.y);
        play.at(play.unitAt(each));
    }
    if (play.chosen.look.backgroundMode == OPAQUE) {
        QPainterPath path;
        path.addPolygon(cell);
        DrawState ground = play.chosen.look;
        ground.brush = {Brush::Kind::Solid, ground.background};
        ground.operation = R2_COPYPEN;
        play.canvas().inside(path, ground);
    }
    for (const Run& run : line.runs)
        play.canvas().text(corner(left + run.begin, top), run.letters, alignment & kFromRight, play.look());
    if (alignment & kTakesPosition)
        play.chosen.position.x = WholePixel(play.chosen.position.x + line.width / play.scale().width());
}

std::string_view ReadText(Words& words, std::size_t length) {
    const std::string_view text = words.bytes(length);
    if (length % 2) words.bytes(1);
    return text;
}

void DrawPlainText(Play& play, Words& words) {
    const std::string_view text = ReadText(words, words.word());
    DrawLine(play, words.point(), text, {});
}

void DrawPlacedText(Play& play, Words& words) {
    constexpr int kFilled = 2, kClipped = 4;
    const POINT place = words.point();
    const std::size_t length = words.word();
    const int options = words.word();
    const std::optional<QRegion> clip = play.chosen.look.clip;
    if (options & (kFilled | kClipped)) {
        RECT box;
        for (int* edge : {&box.left, &box.top, &box.right, &box.bottom}) *edge = words.number();
        box = play.at(box);
        if (options & kFilled) play.fill(box, {Brush::Kind::Solid, play.chosen.look.background}, R2_COPYPEN);
        if (options & kClipped)
            play.setClip(clip.value_or(play.canvas().area()) &
                         QRect(box.left, box.top, box.right - box.left, box.bottom - box.top));
    }
    const std::string_view text = ReadText(words, length);
    std::vector<int> widths;
    if (words.rest().size() >= length * 2)
        for (std::size_t i = 0; i < length; ++i) widths.push_back(words.number());
    DrawLine(play, place, text, widths);
    if (options & kClipped) play.setClip(clip);
}

constexpr Record kRecords[] = {
    {0x0521, DrawPlainText},
    {0x0A32, DrawPlacedText},
    {0x012E, [](Play& play, Words& words) { play.chosen.textAlignment = words.word(); }},
    {0x0108, [](Play& play, Words& words) { play.chosen.letterGap = words.number(); }},
    {0x020A,
     [](Play& play, Words& words) {
         const int blanks = words.number(), room = words.number();
         play.chosen.blankGap = blanks > 0 ? room / blanks : 0;
     }},
};

}  // namespace

std::span<const Record> TextRecords() {
    return kRecords;
}

}  // namespace win32::metafile
