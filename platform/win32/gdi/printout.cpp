#include "win32/gdi/printout.h"

#include <QFile>
#include <QPainterPath>
#include <QRegularExpression>
#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_set>

#include "win32/core/qt_values.h"
#include "win32/gdi/device_context.h"
#include "win32/gdi/ink.h"
#include "win32/gdi/pdf_letters.h"
#include "win32/gdi/printers.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/system.h"
#include "win32/whole_file.h"
#include "win32/window.h"

namespace win32 {
namespace {

// The directions in which each hatch draws its lines.
struct HatchLines {
    bool level;
    bool upright;
    bool falling;
    bool rising;
};
constexpr HatchLines kHatches[] = {
    {true, false, false, false}, {false, true, false, false}, {false, false, true, false},
    {false, false, false, true}, {true, true, false, false},  {false, false, true, true},
};

// Their words, too, follow each other from right to left, and so do others in such a paragraph.
bool HasRightToLeftLetters(std::string_view text) {
    constexpr std::string_view kFromRight = "\u202B";
    return text.starts_with(kFromRight) || std::ranges::any_of(text, [](char c) {
               const auto lead = static_cast<unsigned char>(c);
               return lead >= 0xD6 && lead <= 0xDF;
           });
}

QRectF ToQRectF(const RECT& rect) {
    return QRectF(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
}

// Packed like a photograph, a logo would have shadows along its edges.
bool HasFewColors(const QImage& image) {
    constexpr std::size_t kMost = 1024;
    std::unordered_set<QRgb> colors;
    for (int y = 0; y < image.height() && colors.size() <= kMost; ++y) {
        const auto* const line = reinterpret_cast<const QRgb*>(image.constScanLine(y));
        colors.insert(line, line + image.width());
    }
    return colors.size() <= kMost;
}

// A full disk doesn't stop whoever writes the pages. But the end of a document tells where its table stands.
bool IsWhole(const QString& path) {
    constexpr qint64 kEnding = 64;
    static const QRegularExpression ending("startxref\\s+(\\d+)\\s+%%EOF\\s*$");
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly) || !file.seek(std::max(file.size() - kEnding, qint64{0})))
        return false;
    const QRegularExpressionMatch found = ending.match(QString::fromLatin1(file.readAll()));
    return found.hasMatch() && file.seek(found.captured(1).toLongLong()) && file.read(4) == "xref";
}

QString PrivateFile() {
    static int last = 0;
    const std::string folder = GetTempPath();
    return folder.empty() ? QString() : ToQString(folder + "print" + std::to_string(++last) + ".pdf");
}

}  // namespace

Printout::Printout(std::unique_ptr<QPrinter> printer)
    : printer_(std::move(printer)), file_(printer_->outputFileName().toStdString()) {
    printer_->setFullPage(true);
    clip_ = area();
}

Printout::~Printout() {
    if (stage_ != Stage::Idle) abort();
}

QRect Printout::printable() const {
    QPageLayout layout = printer_->pageLayout();
    const int resolution = printer_->resolution();
    layout.setMode(QPageLayout::StandardMode);
    if (printer_->outputFormat() != QPrinter::PdfFormat) layout.setMargins(layout.minimumMargins());
    return layout.paintRectPixels(resolution);
}

int Printout::caps(int index) const {
    const QRect paper = printer_->pageLayout().fullRectPixels(printer_->resolution());
    const QRect room = printable();
    switch (index) {
        case LOGPIXELSX:
        case LOGPIXELSY:
            return printer_->resolution();
        case HORZRES:
            return room.width();
        case VERTRES:
            return room.height();
        case PHYSICALWIDTH:
            return paper.width();
        case PHYSICALHEIGHT:
            return paper.height();
        case PHYSICALOFFSETX:
            return room.left();
        case PHYSICALOFFSETY:
            return room.top();
        case BITSPIXEL:
            return 32;
        case PLANES:
        case RASTERCAPS:
            return 1;
        default:
            return 0;
    }
}

bool Printout::startDocument(const QString& name, const std::string& file) {
    if (stage_ != Stage::Idle) return false;
    if (!file.empty()) {
        const QString own = PrivateFile();
        if (own.isEmpty() || !KX_WHOLEFILE(file).isGood()) return false;
        printer_->setOutputFileName(own);
    }
    file_ = file;
    printer_->setDocName(name);
    if (!painter_.begin(printer_.get())) return false;
    stage_ = Stage::Document;
    pages_ = 0;
    shownFont_.reset();
    return true;
}

bool Printout::startPage() {
    if (stage_ != Stage::Document) return false;
    if (pages_ > 0 && !printer_->newPage()) return false;
    ++pages_;
    stage_ = Stage::Page;
    painter_.resetTransform();
    painter_.translate(printable().topLeft());
    showClip(area());
    return true;
}

bool Printout::endPage() {
    if (stage_ != Stage::Page) return false;
    stage_ = Stage::Document;
    return printer_->printerState() != QPrinter::Error;
}

bool Printout::endDocument() {
    if (stage_ == Stage::Idle) return false;
    stage_ = Stage::Idle;
    const bool ended = painter_.end() && printer_->printerState() != QPrinter::Error;
    if (file_.empty()) return ended && WasTaken();
    const bool isMade = ended && IsWhole(printer_->outputFileName());
    if (isMade) NameUsualLetters(printer_->outputFileName());
    const bool isThere = isMade && handOver();
    QFile::remove(printer_->outputFileName());
    return isThere;
}

bool Printout::handOver() const {
    constexpr qint64 kPiece = 1 << 20;
    QFile made(printer_->outputFileName());
    KX_WHOLEFILE file(file_);
    bool isRead = made.open(QIODevice::ReadOnly);
    while (isRead && file.isGood() && !made.atEnd()) {
        const QByteArray piece = made.read(kPiece);
        isRead = !piece.isEmpty();
        file.write({piece.constData(), static_cast<std::size_t>(piece.size())});
    }
    return isRead && file.finish();
}

void Printout::abort() {
    const bool running = stage_ != Stage::Idle;
    stage_ = Stage::Idle;
    if (!running) return;
    if (file_.empty()) LetRefuse(*printer_);
    painter_.end();
    // Half a document is none.
    if (!file_.empty()) QFile::remove(printer_->outputFileName());
}

QRect Printout::area() const {
    return QRect(QPoint(0, 0), printable().size());
}

void Printout::setClip(const QRegion& clip) {
    clip_ = clip;
}

// Each change is written into the document.
void Printout::showClip(const QRegion& clip) {
    const QRect paper = printer_->pageLayout().fullRectPixels(printer_->resolution());
    if (clip == QRegion(area()) && area().size() == paper.size())
        painter_.setClipping(false);
    else
        painter_.setClipRegion(clip);
    shownClip_ = clip;
}

bool Printout::prepare(const DrawState& state) {
    // Paper can't be inverted.
    if (stage_ != Stage::Page || state.operation == R2_NOT || state.operation == R2_XORPEN) return false;
    if (clip_ != shownClip_) showClip(clip_);
    painter_.setBackground(ToQColor(state.background));
    painter_.setBackgroundMode(state.backgroundMode == OPAQUE ? Qt::OpaqueMode : Qt::TransparentMode);
    return true;
}

void Printout::fillPath(const QPainterPath& path, const Brush& brush, const DrawState& state) {
    if (brush.kind == Brush::Kind::Solid) painter_.fillPath(path, ToQColor(brush.color));
    if (brush.kind != Brush::Kind::Hatch) return;
    if (state.backgroundMode == OPAQUE) painter_.fillPath(path, ToQColor(state.background));
    painter_.save();
    painter_.setClipPath(path, Qt::IntersectClip);
    hatch(path.boundingRect(), brush);
    painter_.restore();
}

// As coarse on paper as on the screen, and the lines of neighbours meet.
void Printout::hatch(const QRectF& area, const Brush& brush) {
    const double dot = printer_->resolution() / 96.0;
    const double step = 8 * dot;
    const auto first = [step](double from) { return std::floor(from / step) * step; };
    const HatchLines& lines = kHatches[brush.hatch];
    QList<QLineF> all;
    if (lines.level)
        for (double y = first(area.top()); y <= area.bottom(); y += step)
            all.emplaceBack(area.left(), y, area.right(), y);
    if (lines.upright)
        for (double x = first(area.left()); x <= area.right(); x += step)
            all.emplaceBack(x, area.top(), x, area.bottom());
    if (lines.falling)
        for (double c = first(area.left() - area.bottom()); c <= area.right() - area.top(); c += step)
            all.emplaceBack(c + area.top(), area.top(), c + area.bottom(), area.bottom());
    if (lines.rising)
        for (double c = first(area.left() + area.top()); c <= area.right() + area.bottom(); c += step)
            all.emplaceBack(c - area.top(), area.top(), c - area.bottom(), area.bottom());
    painter_.setPen(QPen(ToQColor(brush.color), dot));
    painter_.drawLines(all);
}

void Printout::drawShape(const QPainterPath& path, const DrawState& state) {
    fillPath(path, state.brush, state);
    painter_.strokePath(path, penOf(state.pen));
}

QPen Printout::penOf(const Pen& pen) const {
    if (pen.style == PS_NULL) return Qt::NoPen;
    QPen result(ToQColor(pen.color), pen.width);
    result.setCapStyle(Qt::RoundCap);
    result.setJoinStyle(pen.width > 1 ? Qt::RoundJoin : Qt::MiterJoin);
    // As wide as a thin line of the screen: dashes grow with it. The pattern counts in widths of the pen.
    const int thin = std::max(printer_->resolution() / 96, 1);
    QList<qreal> pattern;
    for (const int length : DashesOf(pen, thin))
        pattern.push_back(1.0 * length * thin / std::max(pen.width, 1));
    if (!pattern.isEmpty()) {
        result.setCapStyle(Qt::FlatCap);
        result.setDashPattern(pattern);
    }
    return result;
}

// The middle line of the outline.
QRectF Printout::inside(const RECT& rect, const Pen& pen) const {
    if (pen.style == PS_NULL) return ToQRectF(rect).adjusted(0, 0, -1, -1);
    const double by = pen.style == PS_INSIDEFRAME ? pen.width / 2.0 : 0.5;
    return ToQRectF(rect).adjusted(by, by, -by, -by);
}

void Printout::fill(const RECT& rect, const Brush& brush, const DrawState& state) {
    if (!prepare(state)) return;
    QPainterPath path;
    path.addRect(ToQRectF(rect));
    fillPath(path, brush, state);
}

void Printout::box(const RECT& rect, SIZE corner, const DrawState& state) {
    if (!prepare(state)) return;
    QPainterPath path;
    path.addRoundedRect(inside(rect, state.pen), corner.cx / 2.0, corner.cy / 2.0);
    drawShape(path, state);
}

void Printout::arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) {
    if (!prepare(state)) return;
    const QPainterPath path = ArcPath(kind, inside(rect, state.pen), start, end);
    if (kind == ArcKind::Arc)
        painter_.strokePath(path, penOf(state.pen));
    else
        drawShape(path, state);
}

void Printout::line(std::span<const POINT> points, const DrawState& state) {
    if (!prepare(state)) return;
    QPolygonF polyline;
    for (const POINT& point : points) polyline << QPointF(point.x + 0.5, point.y + 0.5);
    painter_.setPen(penOf(state.pen));
    painter_.drawPolyline(polyline);
}

void Printout::polygon(std::span<const POINT> points, const DrawState& state) {
    if (!prepare(state)) return;
    QPolygonF polygon;
    for (const POINT& point : points) polygon << QPointF(point.x + 0.5, point.y + 0.5);
    QPainterPath path;
    path.addPolygon(polygon);
    path.closeSubpath();
    drawShape(path, state);
}

void Printout::smooth(const QPainterPath& path, const QColor& color) {
    if (prepare(DrawState{})) painter_.fillPath(path, color);
}

// Painters scale the gaps of fonts by the resolution of their device, so words are placed one by one.
void Printout::spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) {
    if (HasRightToLeftLetters(line)) return text(corner, line, false, state);
    if (const int whole = state.font->width(line); whole > width)
        return letters(corner, line, false, state, static_cast<double>(width) / whole);
    const auto blanks = std::max(static_cast<int>(std::ranges::count(line, ' ')), 1);
    std::string words(line);
    std::erase(words, ' ');
    const int room = width - state.font->width(words);
    int x = corner.x;
    for (int passed = 0; !line.empty(); ++passed) {
        const std::string_view word = line.substr(0, line.find(' '));
        text({x + room * passed / blanks, corner.y}, word, false, state);
        x += state.font->width(word);
        line.remove_prefix(std::min(word.size() + 1, line.size()));
    }
}

void Printout::text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) {
    letters(corner, text, rightToLeft, state, 1);
}

void Printout::letters(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state,
                       double spacing) {
    DrawState copying = state;
    copying.operation = R2_COPYPEN;
    // The layer fills the cell itself, exactly as wide as it was measured.
    copying.backgroundMode = TRANSPARENT;
    if (!prepare(copying)) return;
    const Font& font = *state.font;
    // The painter looks for each font anew that it is given.
    if (spacing < 1) {
        painter_.setFont(font.closer(spacing));
        shownFont_.reset();
    } else if (std::exchange(shownFont_, state.font) != state.font) {
        painter_.setFont(font.qfont());
    }
    painter_.setPen(ToQColor(state.textColor));
    painter_.setLayoutDirection(rightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    if (font.description().lfEscapement == 0) {
        painter_.drawText(QPointF(corner.x, corner.y + font.metrics().tmAscent), ToQString(text));
        return;
    }
    painter_.save();
    painter_.translate(corner.x, corner.y);
    painter_.rotate(-font.description().lfEscapement / 10.0);
    painter_.drawText(QPointF(0, font.metrics().tmAscent), ToQString(text));
    painter_.restore();
}

void Printout::copy(const RECT& target, const Raster& source, POINT from, DWORD) {
    if (!prepare(DrawState{})) return;
    painter_.drawImage(ToQRectF(target), source.view(),
                       QRectF(from.x, from.y, target.right - target.left, target.bottom - target.top));
}

void Printout::picture(const RECT& target, const RasterPointer& source) {
    if (!prepare(DrawState{})) return;
    QImage& image = images_[source];
    const bool isNew = image.isNull();
    if (isNew) image = source->view();
    painter_.setRenderHint(QPainter::LosslessImageRendering, isNew && HasFewColors(image));
    painter_.drawImage(ToQRectF(target), image);
    painter_.setRenderHint(QPainter::LosslessImageRendering, false);
}

}  // namespace win32

using namespace win32;

namespace {

constexpr int kFailed = -1;

Printout* FindPrintout(HDC dc) {
    const DeviceContext* context = FindContext(dc);
    return context ? context->printout : nullptr;
}

int Answer(bool succeeded) {
    return succeeded ? 1 : kFailed;
}

}  // namespace

HDC CreatePrinterDC(const DEVMODE& settings) {
    std::unique_ptr<QPrinter> printer = OpenPrinter(settings);
    if (!printer) return nullptr;
    auto canvas = std::make_unique<Printout>(std::move(printer));
    Printout* printout = canvas.get();
    auto context = std::make_unique<DeviceContext>(DeviceContext::Kind::Printer, std::move(canvas));
    context->printout = printout;
    return AddContext(std::move(context));
}

HDC CreatePrinterDC(std::string_view printer) {
    DEVMODE settings;
    settings.dmDeviceName = printer;
    return CreatePrinterDC(settings);
}

int StartDoc(HDC dc, const DOCINFO& document) {
    Printout* printout = FindPrintout(dc);
    if (!printout) return kFailed;
    std::string file = document.lpszOutput.empty() ? printout->file() : document.lpszOutput;
    if (printout->printer().outputFormat() == QPrinter::PdfFormat && file.empty()) {
        file = AskForPdfFile(GetActiveWindow(), document.lpszDocName, document.title);
        // The person may have taken the context away meanwhile.
        if (file.empty() || FindPrintout(dc) != printout) return kFailed;
    }
    return Answer(printout->startDocument(ToQString(document.lpszDocName), file));
}
int StartPage(HDC dc) {
    Printout* printout = FindPrintout(dc);
    return Answer(printout && printout->startPage());
}
int EndPage(HDC dc) {
    Printout* printout = FindPrintout(dc);
    return Answer(printout && printout->endPage());
}
int EndDoc(HDC dc) {
    Printout* printout = FindPrintout(dc);
    return Answer(printout && printout->endDocument());
}
int AbortDoc(HDC dc) {
    Printout* printout = FindPrintout(dc);
    if (printout) printout->abort();
    return Answer(printout != nullptr);
}
