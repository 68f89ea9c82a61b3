/*
 * Paints a finished drawing onto a canvas and finds the text at a place in it. Draw borrows the
 * canvas once, sends all shapes and then all texts through one Pen, which scales layout pixels to
 * the device's and keeps the fonts it makes until the end. PartAt works in layout pixels alone and
 * needs no canvas.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "looks/graph/graph.h"
#include "win32/owned.h"

namespace looks::graph {
namespace {

// From layout pixels to the device's.
class Pen {
  public:
    // The factor of type double keeps the division from dropping the fraction: 3 / 2 has to stay
    // 1.5.
    Pen(Canvas& canvas, POINT corner)
        : canvas_(canvas),
          corner_(corner),
          x_(double{1} * canvas.x().numerator / canvas.x().denominator),
          y_(double{1} * canvas.y().numerator / canvas.y().denominator) {}

    void draw(const Shape& shape) {
        std::vector<POINTF> points;
        for (const POINTF& point : shape.points) points.push_back(at(point));
        // A width makes it a line, even if the points would enclose an area. Areas along the
        // pixels are filled sharply, others with smooth edges.
        if (shape.width > 0)
            StrokeSmooth(canvas_.dc(), points, shape.width * y_, shape.color, shape.style);
        else if (isUpright(shape))
            canvas_.fill(boxOf(points), shape.color);
        else
            FillSmooth(canvas_.dc(), points, shape.color, shape.opacity);
    }

    void draw(const Text& text) {
        SelectObject(canvas_.dc(), fontFor(text.font));
        TEXTMETRIC metrics;
        GetTextMetrics(canvas_.dc(), &metrics);
        // Measured anew with the device's font, since its extent need not be the scaled text.size.
        // Half of each, as the text is placed by its middle.
        const double across = GetTextExtent(canvas_.dc(), text.text).cx / 2.0, down = metrics.tmHeight / 2.0;
        // lfEscapement counts tenths of a degree, counterclockwise: 900 gives a right angle.
        const double angle = text.font.lfEscapement * std::numbers::pi / 1800;
        const double x = std::cos(angle), y = std::sin(angle);
        const POINTF middle = at(text.middle);
        // Turns an offset from the middle along with the text; y grows downwards, hence the signs.
        // At 90 degrees the upper left corner (-across, -down) comes to lie down to the left of
        // the middle and across below it, so the text runs upwards.
        const auto corner = [&](double dx, double dy) {
            return POINTF{middle.x + dx * x + dy * y, middle.y - dx * y + dy * x};
        };
        if (!(text.ground & COLORNUMBER_TRANSPARENT)) {
            const POINTF corners[] = {corner(-across, -down), corner(across, -down), corner(across, down),
                                      corner(-across, down)};
            FillSmooth(canvas_.dc(), corners, kxvmColorTranslate(text.ground));
        }
        SetTextColor(canvas_.dc(), kxvmColorTranslate(text.color));
        const POINTF begin = corner(-across, -down);
        TextOut(canvas_.dc(), static_cast<int>(std::lround(begin.x)), static_cast<int>(std::lround(begin.y)),
                text.text);
    }

  private:
    POINTF at(const POINTF& point) const { return {corner_.x + point.x * x_, corner_.y + point.y * y_}; }

    // Its edges run along the pixels and stay sharp.
    static bool isUpright(const Shape& shape) {
        // Compares the points before scaling, where level edges have exactly equal coordinates.
        // The first edge must be the level one; a rectangle that starts with an upright edge is
        // filled smoothly.
        const std::vector<POINTF>& corners = shape.points;
        return corners.size() == 4 && shape.opacity == 1 && corners[0].y == corners[1].y &&
               corners[1].x == corners[2].x && corners[2].y == corners[3].y && corners[3].x == corners[0].x;
    }
    static RECT boxOf(const std::vector<POINTF>& corners) {
        const auto whole = [](double place) { return static_cast<int>(std::lround(place)); };
        // The corners may run either way, so they are sorted after rounding. An area from 10.2 to
        // 10.4 would vanish; it gets the one pixel from 10 to 11.
        const auto [left, right] = std::minmax({whole(corners[0].x), whole(corners[2].x)});
        const auto [top, bottom] = std::minmax({whole(corners[0].y), whole(corners[2].y)});
        return {left, top, std::max(right, left + 1), std::max(bottom, top + 1)};
    }

    using MadeFont = std::pair<LOGFONT, win32::Owned<HFONT>>;
    HFONT fontFor(const LOGFONT& font) {
        // Looked up by the font as the layout gave it, not as scaled. The handle stays the
        // property of fonts_, so it is good only as long as the Pen.
        const auto known = std::ranges::find(fonts_, font, &MadeFont::first);
        if (known != fonts_.end()) return known->second;
        LOGFONT scaled = font;
        scaled.lfExactHeight = font.lfExactHeight * y_;
        scaled.lfWidth = static_cast<int>(std::lround(font.lfWidth * x_));
        return fonts_.emplace_back(font, win32::Owned(CreateFontIndirect(scaled))).second;
    }

    Canvas& canvas_;
    POINT corner_;
    double x_;
    double y_;
    std::vector<MadeFont> fonts_;
};

}  // namespace

void Draw(Canvas& canvas, const Drawing& drawing, POINT corner) {
    canvas.lend([&] {
        Pen pen(canvas, corner);
        for (const Shape& shape : drawing.shapes) pen.draw(shape);
        // The ground of a text is filled separately, turned with it; the text itself must not
        // paint over that.
        SetBkMode(canvas.dc(), TRANSPARENT);
        for (const Text& text : drawing.texts) pen.draw(text);
        // The Pen deletes its fonts when this block ends, and a font that is still selected can't
        // be deleted.
        SelectObject(canvas.dc(), GetStockObject(StockFont::DefaultGui));
    });
}

int PartAt(const Drawing& drawing, POINTF place) {
    for (const Text& text : drawing.texts) {
        const double angle = text.font.lfEscapement * std::numbers::pi / 1800;
        const double dx = place.x - text.middle.x, dy = place.y - text.middle.y;
        // Turns the place back instead of the text, so that the size before turning can be
        // compared. For a text of 40 by 10 at 90 degrees, a place 15 pixels above the middle has
        // across 15 and down 0 and is a hit. The first text that fits wins, and its border belongs
        // to it.
        const double across = dx * std::cos(angle) - dy * std::sin(angle);
        const double down = dx * std::sin(angle) + dy * std::cos(angle);
        if (std::abs(across) * 2 <= text.size.cx && std::abs(down) * 2 <= text.size.cy) return text.part;
    }
    return 0;
}

}  // namespace looks::graph
