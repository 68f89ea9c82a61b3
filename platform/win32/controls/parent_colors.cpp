/*
 * Gets a control's colours by sending its parent a colour message, then puts them into a Qt
 * palette. The text colour comes back through the device context and the background through the
 * returned brush.
 */
#include "win32/controls/parent_colors.h"

#include <QWidget>

#include "win32/gdi/device_context.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/window.h"

namespace win32 {

ParentColors AskParentColors(HWND control, UINT message) {
    // One pixel is enough: the context only carries the text colour and is never shown.
    ImageContext context(QSize(1, 1));
    const LRESULT answer = SendMessage(GetParent(control), message, reinterpret_cast<WPARAM>(context.dc()),
                                       reinterpret_cast<LPARAM>(control));
    const Brush* brush = FindObject<Brush>(reinterpret_cast<HBRUSH>(answer));
    if (!brush) return {};
    ParentColors colors;
    colors.text = ToQColor(GetTextColor(context.dc()));
    // A null brush still counts as an answer: the text colour holds, but no background is set.
    if (brush->kind != Brush::Kind::Null) colors.background = ToQColor(brush->color);
    return colors;
}

void ApplyParentColors(QWidget& field, const ParentColors& colors) {
    QPalette palette;
    // Disabled text is left out and keeps its usual grey look.
    if (colors.text) palette.setColor(QPalette::Active, QPalette::Text, *colors.text);
    if (colors.text) palette.setColor(QPalette::Inactive, QPalette::Text, *colors.text);
    if (colors.background) palette.setColor(QPalette::Base, *colors.background);
    // Painting asks each time; setting an equal palette again would paint for ever.
    const bool differs = field.palette().color(QPalette::Text) !=
                             palette.color(field.palette().currentColorGroup(), QPalette::Text) ||
                         field.palette().color(QPalette::Base) != palette.color(QPalette::Base);
    if (differs) field.setPalette(palette);
}

}  // namespace win32
