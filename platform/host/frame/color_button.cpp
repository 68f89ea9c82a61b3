#include "host/frame/color_button.h"

#include <QGridLayout>
#include <QMenu>
#include <QPainter>
#include <QWidgetAction>

#include "host/frame/command_titles.h"
#include "host/frame/toolbar_ids.h"
#include "runtime/runtime.h"
#include "win32/gdi/qt_bridge.h"

namespace host {
namespace {

constexpr COLORREF kColors[] = {
    RGB(0, 0, 0),       RGB(68, 68, 68),    RGB(102, 102, 102), RGB(153, 153, 153), RGB(192, 192, 192),
    RGB(221, 221, 221), RGB(240, 240, 240), RGB(255, 255, 255), RGB(128, 0, 0),     RGB(192, 57, 43),
    RGB(255, 0, 0),     RGB(230, 126, 34),  RGB(255, 165, 0),   RGB(241, 196, 15),  RGB(255, 255, 0),
    RGB(255, 251, 200), RGB(0, 64, 0),      RGB(0, 128, 0),     RGB(46, 160, 90),   RGB(0, 255, 0),
    RGB(190, 235, 200), RGB(0, 128, 128),   RGB(0, 190, 190),   RGB(0, 255, 255),   RGB(0, 0, 128),
    RGB(0, 0, 255),     RGB(36, 104, 200),  RGB(110, 170, 240), RGB(210, 228, 250), RGB(128, 0, 128),
    RGB(255, 0, 255),   RGB(235, 200, 245),
};
constexpr int kColumns = 8;

struct NamedColor {
    const char* name;
    DWORD number;
};
constexpr NamedColor kNamedColors[] = {
    {"Window Text", COLORNUMBER_WINDOWTEXT},
    {"Window Background", COLORNUMBER_WINDOW},
    {"Button Face", COLORNUMBER_BTNFACE},
    {"Transparent", COLORNUMBER_TRANSPARENT},
};

QIcon Swatch(COLORREF number, int side) {
    QPixmap picture(side, side);
    picture.fill(win32::ToQColor(kxvmColorTranslate(number)));
    QPainter painter(&picture);
    if (number & COLORNUMBER_TRANSPARENT) {
        painter.fillRect(picture.rect(), Qt::white);
        painter.setPen(Qt::red);
        painter.drawLine(0, side - 1, side - 1, 0);
    }
    painter.setPen(win32::ToQColor(GetSysColor(COLOR_BTNSHADOW)));
    painter.drawRect(0, 0, side - 1, side - 1);
    return picture;
}

}  // namespace

ColorButton::ColorButton(const Document& document, unsigned command, QWidget* parent)
    : QToolButton(parent), command_(command) {
    auto* menu = new QMenu(this);
    auto* table = new QWidget(menu);
    auto* grid = new QGridLayout(table);
    grid->setSpacing(1);
    grid->setContentsMargins(6, 6, 6, 6);
    int index = 0;
    for (const COLORREF color : kColors) {
        auto* cell = new QToolButton(table);
        cell->setAutoRaise(true);
        cell->setIcon(Swatch(color, 16));
        cell->setToolTip(win32::ToQColor(color).name());
        connect(cell, &QToolButton::clicked, this, [this, menu, color] {
            menu->close();
            choose(color);
        });
        grid->addWidget(cell, index / kColumns, index % kColumns);
        ++index;
    }
    auto* colors = new QWidgetAction(menu);
    colors->setDefaultWidget(table);
    menu->addAction(colors);
    for (const NamedColor& named : kNamedColors)
        connect(menu->addAction(Swatch(named.number, 16), tr(named.name)), &QAction::triggered, this,
                [this, number = named.number] { choose(number); });
    menu->addSeparator();
    connect(menu->addAction(tr("Other Color...")), &QAction::triggered, this, [this] { chooseOwn(); });

    setMenu(menu);
    setPopupMode(QToolButton::MenuButtonPopup);
    setToolTip(CommandTitle(document, command));
    setAccessibleName(toolTip());
    connect(this, &QToolButton::clicked, this, [this] { choose(color_); });
}

void ColorButton::showState(const Document& document) {
    const auto color = document.toolbar.colors.find(command_);
    if (color != document.toolbar.colors.end()) color_ = color->second;
    drawIcon();
}

void ColorButton::choose(COLORREF color) {
    color_ = color;
    drawIcon();
    SendColorChoice(command_, color);
}

void ColorButton::chooseOwn() {
    CHOOSECOLOR request;
    request.rgbResult = kxvmColorTranslate(color_);
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i) request.lpCustColors[i] = kxvmGetCustomColor(i);
    if (!kxvmChooseColor(&request)) return;
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i) kxvmSetCustomColor(i, request.lpCustColors[i]);
    choose(request.rgbResult);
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
