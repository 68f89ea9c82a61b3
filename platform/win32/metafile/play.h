// A metafile's records at work: what they have chosen so far, and drawing with it in units of their own.
#pragma once

#include <QPainterPath>
#include <QRectF>
#include <algorithm>
#include <cmath>
#include <optional>
#include <variant>
#include <vector>

#include "win32/gdi/raster_canvas.h"
#include "win32/metafile/words.h"

namespace win32::metafile {

using Palette = std::vector<COLORREF>;
using PalettePointer = std::shared_ptr<const Palette>;
// Pens and fonts are as large as the units make them that hold when they draw.
using Object = std::variant<std::monostate, Pen, Brush, LOGFONT, QRegion, PalettePointer>;

// What one record saves and another one restores.
struct Chosen {
    // In units; widths and heights may be negative. It is shown in the viewport, which counts in sheets.
    QRectF window;
    QRectF viewport{0, 0, 1, 1};
    bool isMetric = false;
    POINT position;
    DrawState look;
    Pen pen;
    LOGFONT font;
    PalettePointer palette;
    int textAlignment = 0;
    int letterGap = 0;
    int blankGap = 0;
    Qt::FillRule fillRule = Qt::OddEvenFill;
};

// Wild places stay far away, and can still be reckoned with.
inline int WholePixel(double place) {
    constexpr double kFarthest = 1e8;
    return static_cast<int>(std::lround(std::clamp(place, -kFarthest, kFarthest)));
}

// What a metafile is drawn on.
struct Sheet {
    RasterPointer raster;
    // So many of its pixels across and down become one of the picture.
    int fineness = 1;
    // As wide is a thin line.
    int dot = 1;
};

class Play {
  public:
    // The window comes to lie over the whole sheet.
    Play(const QRectF& window, const Sheet& sheet);
    // Throws Damaged.
    void run(std::string_view records);
    // What the records show by their own account, or else where they draw.
    QRectF ownWindow() const;
    bool hasWindow() const { return hasWindow_; }

    Chosen chosen;
    void save();
    void restore(int which);
    void setMapMode(int mode);
    void setWindowOrigin(QPointF origin);
    void setWindowSize(QSizeF size);
    void setViewportOrigin(QPointF origin);
    void setViewportSize(QSizeF size);
    void scaleViewport(QSizeF by);
    void moveViewport(QPointF by);

    void keep(Object object);
    void forget(std::size_t index);
    void select(std::size_t index);
    // Null for one of another kind.
    template <class Kind>
    const Kind* find(std::size_t index) const {
        return index < objects_.size() ? std::get_if<Kind>(&objects_[index]) : nullptr;
    }
    COLORREF colorOf(std::uint32_t written) const;

    // For where something is drawn: this tells how far the picture reaches.
    POINT at(POINT place);
    RECT at(const RECT& rect);
    // For all else.
    POINT pixelAt(POINT place) const;
    POINT unitAt(POINT pixel) const;
    QRegion pixelsAt(const QRegion& region);
    // How many pixels a unit takes across and down.
    QSizeF scale() const;
    int dot() const { return chosen.look.dot; }
    int fineness() const { return fineness_; }
    void setClip(std::optional<QRegion> clip);

    FontPointer fontOf(const LOGFONT& description);
    // The pen has its width in pixels here.
    const DrawState& look();
    RasterCanvas& canvas() { return canvas_; }
    void fill(const RECT& pixels, const Brush& brush, int operation);
    void box(const RECT& pixels, SIZE corner);
    // What the path encloses; the line around it is drawn after it.
    void inside(QPainterPath path);
    void line(std::vector<POINT> pixels, bool isClosed);
    // Work for which nobody would wait ends as damage does.
    void spend(double steps);
    double costOfArea(double pixels) const;
    // Edges cost as much as they are high, however little they enclose. A line has two, and round corners.
    void spendOnEdges(const std::vector<POINT>& pixels, int lineWidth = 0);

  private:
    void spendOnDrawn(double costOfPixel);
    void spendOnFill(const Brush& brush, int operation);

    RasterPointer sheet_;
    RasterCanvas canvas_;
    int fineness_;
    double rest_ = 4e8;
    double costOfPixel_;
    double costOfRow_;
    QRectF window_;
    // The first that the records set is the sheet.
    QRectF viewport_;
    bool hasViewportOrigin_ = false, hasViewportSize_ = false;
    std::vector<Chosen> saved_;
    std::vector<Object> objects_;
    std::vector<FontPointer> fonts_;

    bool hasWindow_ = false;
    std::optional<QRectF> firstWindow_;
    std::optional<RECT> drawn_;
};

// A kind of record, and what it does.
struct Record {
    std::uint16_t function;
    void (*draw)(Play& play, Words& words);
};
std::span<const Record> ChoosingRecords();
std::span<const Record> ShapeRecords();
std::span<const Record> TextRecords();
std::span<const Record> BitmapRecords();

}  // namespace win32::metafile
