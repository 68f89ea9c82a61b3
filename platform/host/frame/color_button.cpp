#include "host/frame/color_button.h"

#include <QMenu>
#include <QPainter>

#include "host/frame/command_titles.h"
#include "host/frame/toolbar_ids.h"
#include "host/look/color_choice.h"
#include "win32/gdi/qt_bridge.h"

namespace host {

ColorButton::ColorButton(const Document& document, unsigned command, QWidget* parent)
    : QToolButton(parent), command_(command) {
    auto* menu = new QMenu(this);
    FillColorMenu(
        *menu, {}, [this] { return color_; }, [this](DWORD color) { choose(color); });
    setMenu(menu);
    setPopupMode(QToolButton::MenuButtonPopup);
    setToolTip(CommandTitle(document, command));
    setAccessibleName(toolTip());
    connect(this, &QToolButton::clicked, this, [this] { choose(color_); });
}

void ColorButton::showState(const Document& document) {
    setEnabled(IsButtonEnabled(document, command_));
    const auto color = document.toolbar.colors.find(command_);
    if (color != document.toolbar.colors.end()) color_ = color->second;
    drawIcon();
}

void ColorButton::choose(COLORREF color) {
    color_ = color;
    drawIcon();
    SendColorChoice(command_, color);
}

// A letter or a filled pot above a bar of the colour.
void ColorButton::drawIcon() {
    if (std::exchange(drawn_, color_) == color_ && !icon().isNull()) return;
    const int side = ToolbarIconSide(*this);
    const qreal density = devicePixelRatioF();
    QPixmap picture(QSize(side, side) * density);
    picture.setDevicePixelRatio(density);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    const QColor ink(0x43, 0x53, 0x6b);
    const int bar = side / 4;
    if (command_ == kTextColor) {
        QFont letter = font();
        letter.setPixelSize(side - bar);
        letter.setBold(true);
        painter.setFont(letter);
        painter.setPen(ink);
        painter.drawText(QRect(0, -1, side, side - bar + 1), Qt::AlignCenter, QStringLiteral("A"));
    } else {
        const qreal unit = side / 20.0;
        painter.setPen(QPen(ink, 1.2 * unit));
        painter.setBrush(QColor(0xdc, 0xeb, 0xfa));
        painter.drawPolygon(QPolygonF({QPointF(9, 1.5) * unit, QPointF(15.5, 7.5) * unit,
                                       QPointF(9, 13) * unit, QPointF(3, 7.5) * unit}));
        painter.setBrush(QColor(0x2b, 0x6c, 0xb8));
        painter.setPen(Qt::NoPen);
        painter.drawEllipse(QPointF(17.2, 11) * unit, 1.6 * unit, 2.2 * unit);
    }
    painter.setRenderHint(QPainter::Antialiasing, false);
    painter.setPen(win32::ToQColor(GetSysColor(COLOR_BTNSHADOW)));
    const bool transparent = color_ & COLORNUMBER_TRANSPARENT;
    painter.setBrush(transparent ? QBrush(Qt::gray, Qt::Dense6Pattern)
                                 : QBrush(win32::ToQColor(kxvmColorTranslate(color_))));
    painter.drawRect(1, side - bar, side - 3, bar - 1);
    painter.end();
    setIcon(picture);
}

}  // namespace host
