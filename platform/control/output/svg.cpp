#include "control/output/svg.h"

#include <algorithm>
#include <sstream>

#include "control/output/html_markup.h"

namespace control {
namespace {

// The strokes and gaps of lines, by the pen's style.
constexpr std::string_view kDashes[] = {"", "6 3", "2 2", "6 3 2 3", "6 3 2 3 2 3"};

// Runs along the pixels.
bool IsLevel(const std::vector<POINTF>& points) {
    return std::ranges::all_of(points, [&](const POINTF& point) { return point.x == points[0].x; }) ||
           std::ranges::all_of(points, [&](const POINTF& point) { return point.y == points[0].y; });
}

void WriteShape(std::ostream& out, const looks::graph::Shape& shape) {
    const bool isLine = shape.width > 0;
    out << (isLine ? "<polyline points=\"" : "<polygon points=\"");
    for (const POINTF& point : shape.points) out << point.x << ',' << point.y << ' ';
    if (isLine) {
        out << "\" fill=\"none\" stroke=\"" << MarkupColor(shape.color) << "\" stroke-width=\""
            << shape.width;
        if (IsLevel(shape.points)) out << "\" shape-rendering=\"crispEdges";
        if (shape.style > PS_SOLID && shape.style < static_cast<int>(std::size(kDashes)))
            out << "\" stroke-dasharray=\"" << kDashes[shape.style];
    } else {
        out << "\" fill=\"" << MarkupColor(shape.color) << "\" fill-opacity=\"" << shape.opacity;
    }
    out << "\"/>\n";
}

// As wide as it was laid out, whatever fonts the reader has.
void WriteText(std::ostream& out, const looks::graph::Text& text) {
    const LOGFONT& font = text.font;
    const auto [x, y] = text.middle;
    std::ostringstream turn;
    if (font.lfEscapement)
        turn << " transform=\"rotate(" << -font.lfEscapement / 10.0 << ' ' << x << ' ' << y << ")\"";
    if (!(text.ground & COLORNUMBER_TRANSPARENT))
        out << "<rect x=\"" << x - text.size.cx / 2.0 << "\" y=\"" << y - text.size.cy / 2.0 << "\" width=\""
            << text.size.cx << "\" height=\"" << text.size.cy << "\" fill=\"" << MarkupColor(text.ground)
            << '"' << turn.str() << "/>\n";
    out << "<text x=\"" << x << "\" y=\"" << y << "\" text-anchor=\"middle\" dominant-baseline=\"central\""
        << " textLength=\"" << text.size.cx << "\" lengthAdjust=\"spacingAndGlyphs\""
        << " font-family=\"" << EscapedMarkup(font.lfFaceName) << ",sans-serif\" font-size=\""
        << std::abs(font.lfHeight) << "\" font-weight=\"" << font.lfWeight << "\" fill=\""
        << MarkupColor(text.color) << '"' << turn.str();
    if (font.lfItalic) out << " font-style=\"italic\"";
    if (font.lfUnderline || font.lfStrikeOut)
        out << " text-decoration=\"" << (font.lfUnderline ? "underline " : "")
            << (font.lfStrikeOut ? "line-through" : "") << '"';
    out << '>' << EscapedMarkup(text.text) << "</text>\n";
}

}  // namespace

void WriteSvg(std::ostream& out, const looks::graph::Drawing& drawing, SIZE size) {
    out << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << size.cx << "\" height=\"" << size.cy
        << "\">\n";
    for (const looks::graph::Shape& shape : drawing.shapes) WriteShape(out, shape);
    for (const looks::graph::Text& text : drawing.texts) WriteText(out, text);
    out << "</svg>\n";
}

}  // namespace control
