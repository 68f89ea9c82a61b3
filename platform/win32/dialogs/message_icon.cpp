#include "win32/dialogs/message_icon.h"

#include <QPainter>
#include <algorithm>
#include <iterator>

#include "win32/dialogs.h"

namespace win32 {
namespace {

enum class Shape { Disc, Triangle };

struct Sign {
    UINT flag;
    Shape shape;
    QRgb color;
    char mark;
};
constexpr Sign kSigns[] = {
    {MB_ICONHAND, Shape::Disc, 0xFFC8352B, 'x'},
    {MB_ICONQUESTION, Shape::Disc, 0xFF2468C8, '?'},
    {MB_ICONEXCLAMATION, Shape::Triangle, 0xFFE8A317, '!'},
    {MB_ICONASTERISK, Shape::Disc, 0xFF2468C8, 'i'},
};

// On a field of 32 by 32.
void DrawShape(QPainter& painter, const Sign& sign) {
    painter.setPen(QPen(QColor(sign.color), 4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(QColor(sign.color));
    if (sign.shape == Shape::Disc)
        painter.drawEllipse(QRectF(4, 4, 24, 24));
    else
        painter.drawPolygon(QPolygonF({{16, 5}, {28.5, 27}, {3.5, 27}}));
}

void DrawMark(QPainter& painter, const Sign& sign) {
    if (sign.mark == 'x') {
        painter.setPen(QPen(Qt::white, 3.5, Qt::SolidLine, Qt::RoundCap));
        painter.drawLine(QPointF(11, 11), QPointF(21, 21));
        painter.drawLine(QPointF(21, 11), QPointF(11, 21));
        return;
    }
    QFont font = painter.font();
    font.setPixelSize(20);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(Qt::white);
    const int drop = sign.shape == Shape::Triangle ? 3 : 0;
    painter.drawText(QRectF(0, drop, 32, 32), Qt::AlignCenter, QString(QLatin1Char(sign.mark)));
}

}  // namespace

QImage MessageIcon(UINT flags, int size) {
    const auto sign = std::ranges::find(kSigns, flags & 0xF0, &Sign::flag);
    if (sign == std::end(kSigns)) return {};
    QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.scale(size / 32.0, size / 32.0);
    DrawShape(painter, *sign);
    DrawMark(painter, *sign);
    return image;
}

}  // namespace win32
