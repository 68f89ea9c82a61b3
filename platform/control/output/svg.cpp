#include "control/output/svg.h"

#include <ostream>

#include "control/output/markup.h"

namespace control {
namespace {

// Of pens, in their order.
constexpr std::string_view kDashes[] = {"", "6 3", "2 2", "6 3 2 3", "6 3 2 3 2 3"};

void writeShape(std::ostream& out, const looks::graph::Shape& shape) {
    const bool isLine = shape.width > 0;
    out << (isLine ? "<polyline points=\"" : "<polygon points=\"");
    for (const POINTF& point : shape.points) out << point.x << ',' << point.y << ' ';
    if (isLine) {
        out << "\" fill=\"none\" stroke=\"" << MarkupColor(shape.color) << "\" stroke-width=\""
            << shape.width;
        if (shape.style > PS_SOLID && shape.style < static_cast<int>(std::size(kDashes)))
            out << "\" stroke-dasharray=\"" << kDashes[shape.style];
    } else {
        out << "\" fill=\"" << MarkupColor(shape.color) << "\" fill-opacity=\"" << shape.opacity;
    }
    out << "\"/>\n";
}

void writeText(std::ostream& out, const looks::graph::Text& text) {
    const LOGFONT& font = text.font;
    const auto [x, y] = text.middle;
    out << "<text x=\"" << x << "\" y=\"" << y << "\" text-anchor=\"middle\" dominant-baseline=\"central\""
        << " font-family=\"" << EscapedMarkup(font.lfFaceName) << ",sans-serif\" font-size=\""
        << std::abs(font.lfHeight) << "\" font-weight=\"" << font.lfWeight << "\" fill=\""
        << MarkupColor(text.color) << '"';
    if (font.lfItalic) out << " font-style=\"italic\"";
    if (font.lfUnderline || font.lfStrikeOut)
        out << " text-decoration=\"" << (font.lfUnderline ? "underline " : "")
            << (font.lfStrikeOut ? "line-through" : "") << '"';
    if (font.lfEscapement)
        out << " transform=\"rotate(" << -font.lfEscapement / 10.0 << ' ' << x << ' ' << y << ")\"";
    out << '>' << EscapedMarkup(text.text) << "</text>\n";
}

}  // namespace

void WriteSvg(std::ostream& out, const looks::graph::Drawing& drawing, SIZE size) {
    out << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << size.cx << "\" height=\"" << size.cy
        << "\">\n";
    for (const looks::graph::Shape& shape : drawing.shapes) writeShape(out, shape);
    for (const looks::graph::Text& text : drawing.texts) writeText(out, text);
    out << "</svg>\n";
}

}  // namespace control
