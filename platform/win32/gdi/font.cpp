#include "win32/gdi/font.h"
#include "win32/core/qt_values.h"
#include "win32/gdi/qt_bridge.h"

#include <QFontDatabase>
#include <QFontMetricsF>
#include <QImage>
#include <QPainter>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>

namespace win32 {
namespace {

// Documents name these faces; where they are missing, faces of the same widths stand in.
struct FaceSubstitute {
    const char* name;
    const char* family;
};
constexpr FaceSubstitute kFaceSubstitutes[] = {
    {"Arial", "Liberation Sans"},         {"Arial Narrow", "Liberation Sans Narrow"},
    {"Helvetica", "Liberation Sans"},     {"Helv", "Liberation Sans"},
    {"MS Sans Serif", "Liberation Sans"}, {"Microsoft Sans Serif", "Liberation Sans"},
    {"MS Shell Dlg", "Liberation Sans"},  {"Tahoma", "Liberation Sans"},
    {"Segoe UI", "Liberation Sans"},      {"System", "Liberation Sans"},
    {"Verdana", "DejaVu Sans"},           {"Times New Roman", "Liberation Serif"},
    {"Times", "Liberation Serif"},        {"Tms Rmn", "Liberation Serif"},
    {"MS Serif", "Liberation Serif"},     {"Georgia", "Liberation Serif"},
    {"Courier New", "Liberation Mono"},   {"Courier", "Liberation Mono"},
    {"Fixedsys", "Liberation Mono"},      {"Terminal", "Liberation Mono"},
    {"Consolas", "Liberation Mono"},
};

constexpr int kFixedPitch = 0x01;
constexpr int kFamilyMask = 0xF0;
constexpr int kFamilyRoman = 0x10;
constexpr int kFamilyModern = 0x30;
constexpr std::size_t kMostPictureBytes = 8 << 20;
constexpr RECT kEverywhere{-(1 << 29), -(1 << 29), 1 << 29, 1 << 29};

QString FamilyOf(const LOGFONT& description) {
    const QString name = QString::fromStdString(description.lfFaceName);
    if (!name.isEmpty() && QFontDatabase::hasFamily(name)) return name;
    for (const FaceSubstitute& substitute : kFaceSubstitutes)
        if (name.compare(QLatin1String(substitute.name), Qt::CaseInsensitive) == 0) return substitute.family;
    const int family = description.lfPitchAndFamily & kFamilyMask;
    if (family == kFamilyModern || (description.lfPitchAndFamily & 0x03) == kFixedPitch)
        return "Liberation Mono";
    return family == kFamilyRoman ? "Liberation Serif" : "Liberation Sans";
}

// Outlines of taller letters run out of numbers.
constexpr int kTallestLetters = 16000;

// A positive height asks for the whole line, a negative one for the letters alone.
double LetterHeight(QFont font, double height) {
    height = std::clamp(height, -1.0 * kTallestLetters, 1.0 * kTallestLetters);
    if (height < 0) return -height;
    if (height == 0) return 12;
    constexpr int kProbe = 200;
    font.setPixelSize(kProbe);
    const QFontMetricsF metrics(font);
    return height * kProbe / (metrics.ascent() + metrics.descent());
}

int PixelSize(double letterHeight) {
    return std::max(static_cast<int>(std::lround(letterHeight)), 1);
}

// Sizes are whole pixels; letters stand as far from each other as those of the exact height.
void SetExactHeight(QFont& font, double height) {
    const double letters = LetterHeight(font, height);
    font.setPixelSize(PixelSize(letters));
    font.setLetterSpacing(QFont::PercentageSpacing, 100 * letters / font.pixelSize());
}

// Letters that join must be shaped. A distance that is said, even the usual one, keeps the others single: the
// width of a text is the sum of theirs.
void MoveLettersApart(QFont& font, double gap) {
    if (gap == 0)
        font.setLetterSpacing(QFont::PercentageSpacing, 100);
    else
        font.setLetterSpacing(QFont::AbsoluteSpacing, gap);
}

QFont OfSingleLetters(QFont font) {
    font.setStyleStrategy(
        static_cast<QFont::StyleStrategy>(QFont::PreferNoShaping | QFont::NoSubpixelAntialias));
    return font;
}

QFont MakeFont(const LOGFONT& description) {
    QFont font(FamilyOf(description));
    font.setHintingPreference(description.lfExactHeight ? QFont::PreferVerticalHinting
                                                        : QFont::PreferFullHinting);
    font.setKerning(false);
    font.setStyleStrategy(QFont::NoSubpixelAntialias);
    MoveLettersApart(font, 0);
    font.setWeight(static_cast<QFont::Weight>(
        description.lfWeight > 0 ? std::clamp(description.lfWeight, 1, 1000) : int(QFont::Normal)));
    font.setItalic(description.lfItalic != 0);
    font.setUnderline(description.lfUnderline != 0);
    font.setStrikeOut(description.lfStrikeOut != 0);
    if (description.lfExactHeight)
        SetExactHeight(font, description.lfExactHeight);
    else
        font.setPixelSize(PixelSize(LetterHeight(font, description.lfHeight)));
    return font;
}

int AverageWidth(const std::array<int, 128>& widths, int parts) {
    int sum = 0;
    for (int letter = 0; letter < 26; ++letter) sum += widths['A' + letter] + widths['a' + letter];
    return (sum + 26 * parts) / (52 * parts);
}

// A letter of the Latin, Greek or Cyrillic alphabets, which stands by itself; 0 for all else.
char32_t TwoByteLetter(std::string_view text) {
    const auto lead = static_cast<unsigned char>(text[0]);
    if (lead < 0xC2 || lead > 0xD4 || text.size() < 2 || (text[1] & 0xC0) != 0x80) return 0;
    const char32_t letter = (char32_t{lead} & 0x1F) << 6 | (text[1] & 0x3F);
    const bool combines = (letter >= 0x300 && letter < 0x370) || (letter >= 0x483 && letter < 0x48A);
    return letter < 0xA0 || letter == 0xAD || combines ? 0 : letter;
}

std::uint8_t Coverage(QRgb blackOnWhite) {
    return static_cast<std::uint8_t>(255 - qGreen(blackOnWhite));
}

// Cuts the empty margins, so that drawing looks at covered pixels only.
TextPicture Trimmed(const QImage& image, QPoint origin) {
    const auto width = static_cast<std::size_t>(image.width());
    RECT used{image.width(), image.height(), 0, 0};
    for (int y = 0; y < image.height(); ++y) {
        const std::span row(reinterpret_cast<const QRgb*>(image.constScanLine(y)), width);
        const auto isCovered = [](QRgb pixel) { return Coverage(pixel) != 0; };
        const auto first = std::ranges::find_if(row, isCovered);
        if (first == row.end()) continue;
        const auto last = std::find_if(row.rbegin(), row.rend(), isCovered);
        used = {std::min(used.left, static_cast<int>(first - row.begin())), std::min(used.top, y),
                std::max(used.right, static_cast<int>(row.rend() - last)), y + 1};
    }
    TextPicture picture;
    if (IsRectEmpty(used)) return picture;
    picture.cover(
        {used.left - origin.x(), used.top - origin.y(), used.right - origin.x(), used.bottom - origin.y()});
    for (int y = 0; y < picture.height; ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(image.constScanLine(used.top + y)) + used.left;
        std::transform(from, from + picture.width, picture.row(y), Coverage);
    }
    return picture;
}

// Letters may lie over each other by a pixel: there the darker one counts.
void Unite(std::uint8_t* to, const std::uint8_t* from) {
    using Pixels = std::uint8_t __attribute__((vector_size(TextPicture::kStep)));
    Pixels one, other;
    std::memcpy(&one, to, sizeof one);
    std::memcpy(&other, from, sizeof other);
    one = one > other ? one : other;
    std::memcpy(to, &one, sizeof one);
}

}  // namespace

bool IsOfSingleLetters(const QString& text) {
    constexpr QChar kFirstThatJoins(0x300);
    return std::ranges::all_of(text, [=](QChar letter) {
        return letter < kFirstThatJoins ||
               (letter.script() <= QChar::Script_Cyrillic && letter.isPrint() && !letter.isMark());
    });
}

TextMeasure::TextMeasure(const QFont& font) : joined_(font), single_(OfSingleLetters(font)) {}

int TextMeasure::width(const QString& text) const {
    return (IsOfSingleLetters(text) ? single_ : joined_).horizontalAdvance(text);
}

void TextPicture::cover(const RECT& box) {
    left = box.left;
    top = box.top;
    width = box.right - box.left;
    height = box.bottom - box.top;
    stride = (width + kStep - 1) / kStep * kStep;
    // Where a step begins near the end, it reaches out.
    coverage.assign(static_cast<std::size_t>(stride) * height + kStep, 0);
}

Font::Font(const LOGFONT& description) : description_(description), font_(MakeFont(description)) {
    measureAscii();
    if (description.lfWidth != 0) {
        const int average = std::max(1, AverageWidth(asciiWidths_, kParts));
        font_.setStretch(std::clamp(100 * std::abs(description.lfWidth) / average, 1, 4000));
        measureAscii();
    }
    const QFontMetricsF metrics(font_);
    metrics_.tmAscent = static_cast<int>(std::ceil(metrics.ascent()));
    metrics_.tmDescent = static_cast<int>(std::ceil(metrics.descent()));
    metrics_.tmHeight = metrics_.tmAscent + metrics_.tmDescent;
    metrics_.tmInternalLeading = std::max(0, metrics_.tmHeight - font_.pixelSize());
    metrics_.tmExternalLeading = static_cast<int>(std::lround(metrics.leading()));
    metrics_.tmAveCharWidth = AverageWidth(asciiWidths_, kParts);
    metrics_.tmMaxCharWidth = static_cast<int>(std::ceil(metrics.maxWidth()));
    metrics_.tmWeight = font_.weight();
}

Font::Font(Font* measures, const PixelScale& scale)
    : description_(measures->description_),
      scale_(scale),
      measures_(measures),
      font_(measures->font_),
      metrics_(measures->metrics_),
      asciiWidths_(measures->asciiWidths_) {
    if (description_.lfExactHeight)
        SetExactHeight(font_, description_.lfExactHeight * scale.factor);
    else
        font_.setPixelSize(std::min(scale.length(font_.pixelSize()), kTallestLetters));
    metrics_.tmAscent = scale.at(metrics_.tmAscent);
    metrics_.tmHeight = scale.at(metrics_.tmHeight);
}

std::shared_ptr<Font> Font::onDevice(const PixelScale& scale) {
    if (!onDevice_ || onDevice_->scale_ != scale) onDevice_.reset(new Font(this, scale));
    return onDevice_;
}

std::shared_ptr<Font> Font::finelyOnDevice(const PixelScale& scale) {
    if (finelyOnDevice_ && finelyOnDevice_->scale_ == scale) return finelyOnDevice_;
    finelyOnDevice_.reset(new Font(this, scale));
    finelyOnDevice_->font_.setHintingPreference(QFont::PreferVerticalHinting);
    return finelyOnDevice_;
}

QFont Font::closer(double spacing) const {
    QFont font = font_;
    font.setLetterSpacing(QFont::PercentageSpacing, font.letterSpacing() * spacing);
    return font;
}

QFont Font::fitted(std::string_view text, const QString& content) {
    QFont font = font_;
    if (content.size() < 2 || isExact()) return font;
    const double measured = exactWidth(text) * scale_.factor;
    const double missing = measured - QFontMetricsF(font_).horizontalAdvance(content);
    if (!measures_ && std::abs(missing) < 1) return font;
    MoveLettersApart(font, missing / static_cast<double>(content.size()));
    return font;
}

std::string Font::face() const {
    return description_.lfFaceName.empty() ? font_.family().toStdString() : description_.lfFaceName;
}

void Font::measureAscii() {
    for (int c = ' '; c < 127; ++c) asciiWidths_[static_cast<std::size_t>(c)] = measure(QChar(c));
}

int Font::measure(const QString& text) const {
    const double width = QFontMetricsF(font_).horizontalAdvance(text);
    return static_cast<int>(isExact() ? std::lround(width * kParts) : std::lround(width) * kParts);
}

int Font::letterWidth(char32_t letter) {
    const auto [entry, isNew] = letterWidths_.try_emplace(letter);
    if (isNew) entry->second = measure(QString::fromUcs4(&letter, 1));
    return entry->second;
}

int Font::width(std::string_view text) {
    return static_cast<int>((parts(text) + kParts / 2) / kParts);
}

std::int64_t Font::parts(std::string_view text) {
    if (measures_) return measures_->parts(text);
    std::int64_t sum = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        if (byte < 128) {
            sum += asciiWidths_[byte];
        } else if (const char32_t letter = TwoByteLetter(text.substr(i))) {
            sum += letterWidth(letter);
            ++i;
        } else {
            return shapedWidth(text);
        }
    }
    return sum;
}

int Font::shapedWidth(std::string_view text) {
    const auto known = widths_.find(text);
    if (known != widths_.end()) return known->second;
    if (widths_.size() > 20000) widths_.clear();
    return widths_[std::string(text)] = measure(ToQString(text));
}

bool Font::isLarge(std::string_view text) {
    constexpr std::int64_t kMostPixels = 1 << 20;
    // With the room that tall letters are given beside them.
    const std::int64_t height = metrics_.tmHeight;
    return (scale_.at(width(text)) + height) * height > kMostPixels;
}

const TextPicture& Font::picture(std::string_view text, bool rightToLeft, const RECT& visible) {
    if (isLarge(text)) return made_ = draw(text, rightToLeft, visible);
    // Lines under letters that were moved apart would have gaps.
    const bool lined = measures_ && (description_.lfUnderline || description_.lfStrikeOut);
    const bool simple = !rightToLeft && !lined && description_.lfEscapement == 0 &&
                        std::ranges::all_of(text, [](char c) { return c >= ' ' && c < 127; });
    if (simple) return compose(text);
    auto& pictures = pictures_[rightToLeft];
    const auto known = pictures.find(text);
    if (known != pictures.end()) return known->second;
    return keep(pictures, text, draw(text, rightToLeft, kEverywhere));
}

const TextPicture& Font::keep(ByText<TextPicture>& pictures, std::string_view key, TextPicture picture) {
    if (pictureBytes_ > kMostPictureBytes) {
        for (auto& all : pictures_) all.clear();
        lines_.clear();
        pictureBytes_ = 0;
    }
    pictureBytes_ += picture.coverage.size() + sizeof picture + key.size();
    return pictures.emplace(key, std::move(picture)).first->second;
}

const TextPicture& Font::picture(std::string_view line, int width, const RECT& visible) {
    const std::string key = std::to_string(width) + ' ' + std::string(line);
    const bool large = isLarge(line);
    const auto known = lines_.find(key);
    if (!large && known != lines_.end()) return known->second;
    const QString content = ToQString(line);
    const QFont font = spread(content, width);
    if (large) return made_ = draw(content, font, false, visible);
    return keep(lines_, key, draw(content, font, false, kEverywhere));
}

QFont Font::spread(const QString& content, int width) const {
    // Sizes and places are whole pixels: so little can't be seen between letters.
    constexpr double kMostBetweenLetters = 0.5;
    constexpr double kFinest = 64;  // parts of a pixel, to which gaps are cut
    QFont font = IsOfSingleLetters(content) ? OfSingleLetters(font_) : font_;
    MoveLettersApart(font, 0);
    const double missing = width - QFontMetricsF(font).horizontalAdvance(content);
    const auto letters = static_cast<double>(std::max<qsizetype>(content.size(), 1));
    const auto blanks = static_cast<double>(content.count(' '));
    const double each = missing / letters;
    const double gap = blanks && each > kMostBetweenLetters ? 0 : std::floor(each * kFinest) / kFinest;
    MoveLettersApart(font, gap);
    if (blanks) font.setWordSpacing((missing - gap * letters) / blanks);
    return font;
}

const TextPicture& Font::character(char c, int quarter) {
    std::unique_ptr<TextPicture>& known =
        characters_[static_cast<std::size_t>(quarter)][static_cast<std::size_t>(c)];
    if (!known)
        known = std::make_unique<TextPicture>(
            draw(QString(QLatin1Char(c)), font_, false, kEverywhere, quarter / 4.0));
    return *known;
}

const TextPicture& Font::compose(std::string_view text) {
    // Letters of an exact height begin at quarters of a pixel, rounded as Qt does it for fields in which
    // people type.
    const double quartersInPart = 4 * scale_.factor / kParts;
    const auto each = [&](const auto& take) {
        int x = 0;
        for (const char c : text) {
            const int quarters = isExact() ? static_cast<int>((x + 1) * quartersInPart)
                                           : static_cast<int>(x * quartersInPart / 4 + 0.5) * 4;
            const TextPicture& picture = character(c, quarters % 4);
            take(picture, quarters / 4 + picture.left);
            x += asciiWidths_[static_cast<std::size_t>(c)];
        }
    };
    RECT box;
    each([&](const TextPicture& one, int left) {
        UnionRect(&box, box, {left, one.top, left + one.width, one.top + one.height});
    });
    made_.cover(box);
    each([&](const TextPicture& one, int left) {
        for (int y = 0; y < one.height; ++y)
            for (int x = 0; x < one.width; x += TextPicture::kStep)
                Unite(made_.row(y + one.top - box.top) + left - box.left + x, one.row(y) + x);
    });
    return made_;
}

TextPicture Font::draw(std::string_view text, bool rightToLeft, const RECT& visible) {
    const QString content = ToQString(text);
    return draw(content, fitted(text, content), rightToLeft, visible);
}

TextPicture Font::draw(const QString& content, const QFont& font, bool rightToLeft, const RECT& visible,
                       double left) {
    const int margin = metrics_.tmHeight / 2 + 2;
    const int length = static_cast<int>(std::ceil(QFontMetricsF(font).horizontalAdvance(content))) + 1;
    QTransform turn;
    turn.rotate(-description_.lfEscapement / 10.0);
    const QRect box =
        turn.mapRect(QRect(-margin, -margin, length + 2 * margin, metrics_.tmHeight + 2 * margin)) &
        ToQRect(visible);
    if (box.isEmpty()) return {};
    // Qt draws the strokes of some fonts thinner on a ground than on none: here as in fields.
    QImage image(box.size(), QImage::Format_RGB32);
    if (image.isNull()) return {};
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::TextAntialiasing);
    painter.setTransform(turn * QTransform::fromTranslate(-box.left(), -box.top()));
    painter.setFont(font);
    painter.setPen(Qt::black);
    painter.setLayoutDirection(rightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    painter.drawText(QPointF(left, metrics_.tmAscent), content);
    painter.end();
    return Trimmed(image, -box.topLeft());
}

}  // namespace win32
