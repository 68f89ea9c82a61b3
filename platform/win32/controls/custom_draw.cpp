#include "win32/controls/custom_draw.h"

#include "win32/gdi/qt_bridge.h"

namespace win32 {

void CustomDraw::begin(HWND control) {
    control_ = control;
    NMTVCUSTOMDRAW draw;
    draw.nmcd.dwDrawStage = CDDS_PREPAINT;
    perItem_ = (Notify(control, NM_CUSTOMDRAW, draw) & CDRF_NOTIFYITEMDRAW) != 0;
}

void CustomDraw::color(std::uintptr_t item, LPARAM parameter, QStyleOptionViewItem& option) const {
    if (!perItem_) return;
    NMTVCUSTOMDRAW draw;
    draw.nmcd.dwDrawStage = CDDS_ITEMPREPAINT;
    draw.nmcd.dwItemSpec = item;
    draw.nmcd.lItemlParam = parameter;
    draw.nmcd.uItemState = (option.state & QStyle::State_Selected ? CDIS_SELECTED : 0) |
                           (option.state & QStyle::State_HasFocus ? CDIS_FOCUS : 0);
    const COLORREF text = FromQColor(option.palette.color(QPalette::Text));
    const COLORREF background = FromQColor(option.palette.color(QPalette::Base));
    draw.clrText = text;
    draw.clrTextBk = background;
    Notify(control_, NM_CUSTOMDRAW, draw);
    if (draw.clrText != text) {
        option.palette.setColor(QPalette::Text, ToQColor(draw.clrText));
        option.palette.setColor(QPalette::HighlightedText, ToQColor(draw.clrText));
    }
    if (draw.clrTextBk != background) option.backgroundBrush = ToQColor(draw.clrTextBk);
}

}  // namespace win32
