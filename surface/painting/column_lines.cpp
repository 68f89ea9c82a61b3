// Lines between grid columns.
#include <algorithm>

#include "surface/geometry.h"
#include "surface/painting/bands.h"

namespace surface {
namespace {

bool HasNumberedHeaders(const KXDRAW_CONTEXT& context) {
    return !context.sections.empty() && context.sections.front()->barText.find('[') != std::string::npos;
}

bool IsSpanned(KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section, int separator) {
    const int x = WindowX(context, separator);
    const RECT strip{separator, SectionTop(context, section), separator, section.boundary};
    return std::ranges::any_of(context.index.find(strip), [&](const KXDRAW_GOB* gob) {
        const RECT rect = GobWindowRect(context, *gob);
        return gob->section == &section && rect.left + 2 < x && rect.right > x + 1;
    });
}

// Headers that stand over several columns interrupt the line between them.
void DrawSplitLine(Canvas& canvas, KXDRAW_COLUMN& column, COLORREF color) {
    KXDRAW_CONTEXT& context = canvas.context();
    const int x = canvas.x().position(column.separator);
    const int end = ColumnLineBottom(context);
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        const int bottom = std::min(SectionBarRect(context, *section).bottom, end);
        const bool first = section == context.sections.front() || &column == context.columns.front();
        if (!first && IsSpanned(context, *section, column.separator))
            column.split = 1;
        else
            canvas.line({x, top}, {x, bottom}, color);
        top = bottom;
    }
    canvas.line({x, top}, {x, end}, color);
}

}  // namespace

void DrawColumnLines(Canvas& canvas) {
    KXDRAW_CONTEXT& context = canvas.context();
    const bool split = HasNumberedHeaders(context);
    const int bottom = ColumnLineBottom(context);
    const COLORREF color = GuideColor(canvas.view());
    for (KXDRAW_COLUMN* column : context.columns) {
        const int x = canvas.x().position(column->separator);
        if (!canvas.visible({x - 1, 0, x + 2, bottom})) continue;
        if (split)
            DrawSplitLine(canvas, *column, color);
        else
            canvas.line({x, 0}, {x, bottom}, color);
    }
}

}  // namespace surface
