#include "host/propertyview/row_painter.h"

#include <QStyle>
#include <QStyleOptionButton>
#include <QWidget>

#include "host/look/color_choice.h"
#include "host/propertyview/choice_pictures.h"
#include "host/propertyview/value_text.h"

namespace host {
namespace {

constexpr QColor kLine(0xe1, 0xe5, 0xea);
constexpr QColor kGroup(0xee, 0xf1, 0xf5);
constexpr QColor kInk(0x43, 0x53, 0x6b);
constexpr QColor kFaint(0x8a, 0x93, 0x9e);
constexpr QColor kAccent(0x24, 0x68, 0xc8);
constexpr QColor kPaleAccent(0xdb, 0xe7, 0xf8);

QSize PictureSize(const Descriptor& field, int rowHeight) {
    const int height = std::max(8, rowHeight - 10);
    return {field.kind == FieldKind::Color ? height * 3 / 2 : height * 5 / 3, height};
}

}  // namespace

int PictureWidth(PropertyEntry& entry, int rowHeight) {
    const Descriptor& field = entry.field();
    const bool color = field.kind == FieldKind::Color;
    if ((!color && field.pictures == 0) || entry.isMixed() || entry.GetValue().empty()) return 0;
    return PictureSize(field, rowHeight).width() + kTextMargin;
}

int SignWidth(const PropertyEntry& entry) {
    return entry.field().takesExpression ? kSignWidth : 0;
}

void RowPainter::drawText(const QRect& cell, const QString& text) {
    QString line = text;
    line.replace(QLatin1String("\r\n"), QLatin1String(" ")).replace('\n', ' ');
    painter_.drawText(cell, Qt::AlignVCenter | Qt::TextSingleLine,
                      painter_.fontMetrics().elidedText(line, Qt::ElideRight, cell.width()));
}

void RowPainter::drawGroup(const QRect& row, const QString& title, bool folded, const RowLook& look) {
    painter_.fillRect(row, look.inHand && look.focused ? kAccent : look.inHand ? kPaleAccent : kGroup);
    const QColor ink = look.inHand && look.focused ? QColor(Qt::white) : kInk;
    const QPointF middle(row.left() + kIndent / 2.0, row.center().y() + 0.5);
    painter_.setRenderHint(QPainter::Antialiasing);
    painter_.setPen(QPen(ink, 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter_.drawPolyline(
        folded
            ? QPolygonF({middle + QPointF(-1.5, -3.5), middle + QPointF(2, 0), middle + QPointF(-1.5, 3.5)})
            : QPolygonF({middle + QPointF(-3.5, -1.5), middle + QPointF(0, 2), middle + QPointF(3.5, -1.5)}));
    painter_.setRenderHint(QPainter::Antialiasing, false);
    const QFont plain = painter_.font();
    QFont bold = plain;
    bold.setBold(true);
    painter_.setFont(bold);
    painter_.setPen(ink);
    drawText(row.adjusted(kIndent, 0, -kTextMargin, 0), title);
    painter_.setFont(plain);
    painter_.setPen(kLine);
    painter_.drawLine(row.bottomLeft(), row.bottomRight());
}

void RowPainter::drawDivider(const QRect& row, const QString& title) {
    painter_.setPen(kInk);
    const QFont plain = painter_.font();
    QFont italic = plain;
    italic.setItalic(true);
    painter_.setFont(italic);
    const QRect room = row.adjusted(kIndent, 0, -kTextMargin, 0);
    drawText(room, title);
    const int start = title.isEmpty() ? 0 : painter_.fontMetrics().horizontalAdvance(title) + 8;
    painter_.setFont(plain);
    painter_.setPen(QColor(0xc4, 0xca, 0xd1));
    if (start < room.width())
        painter_.drawLine(room.left() + start, room.center().y(), room.right(), room.center().y());
}

void RowPainter::drawEntry(const QRect& row, PropertyEntry& entry, const RowLook& look) {
    drawName(QRect(row.left(), row.top(), look.split - row.left(), row.height()), entry, look);
    painter_.setPen(kLine);
    painter_.drawLine(row.bottomLeft(), row.bottomRight());
    painter_.drawLine(look.split, row.top(), look.split, row.bottom());
    const int end = row.right() + 1 - SignWidth(entry);
    drawValue(QRect(look.split + 1, row.top(), end - look.split - 1, row.height() - 1), entry);
    if (entry.field().takesExpression) drawSign(QRect(end, row.top(), kSignWidth, row.height() - 1), entry);
}

void RowPainter::drawName(const QRect& cell, const PropertyEntry& entry, const RowLook& look) {
    if (look.inHand) painter_.fillRect(cell, look.focused ? kAccent : kPaleAccent);
    painter_.setPen(look.inHand && look.focused ? QColor(Qt::white)
                    : entry.IsEnabled()         ? widget_.palette().color(QPalette::Text)
                                                : kFaint);
    drawText(cell.adjusted(kIndent, 0, -kTextMargin, 0), QString::fromStdString(entry.label()));
}

void RowPainter::drawValue(const QRect& cell, PropertyEntry& entry) {
    if (entry.field().kind == FieldKind::Flag) return drawFlag(cell, entry);
    if (entry.field().kind == FieldKind::Command) return drawCommand(cell, entry);
    const int start = drawPicture(cell, entry);
    const bool faint = !(entry.canBeEdited() || entry.hasOwnDialog()) || entry.isMixed();
    painter_.setPen(faint ? kFaint : widget_.palette().color(QPalette::Text));
    drawText(cell.adjusted(kTextMargin + start, 0, -kTextMargin, 0),
             entry.isMixed() ? SeveralValues() : ShownText(entry.field(), entry.GetValue()));
}

void RowPainter::drawFlag(const QRect& cell, PropertyEntry& entry) {
    QStyleOptionButton option;
    option.initFrom(&widget_);
    const int side = std::max(12, cell.height() - 8);
    option.rect = QRect(cell.left() + kTextMargin, cell.center().y() - side / 2, side, side);
    option.state.setFlag(QStyle::State_Enabled, entry.canBeEdited());
    option.state.setFlag(QStyle::State_HasFocus, false);
    option.state.setFlag(QStyle::State_MouseOver, false);
    option.state |= entry.isMixed()                           ? QStyle::State_NoChange
                    : IsTrue(entry.field(), entry.GetValue()) ? QStyle::State_On
                                                              : QStyle::State_Off;
    widget_.style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &option, &painter_, &widget_);
}

void RowPainter::drawCommand(const QRect& cell, const PropertyEntry& entry) {
    QStyleOptionButton option;
    option.initFrom(&widget_);
    option.rect = cell.adjusted(1, 1, -1, 0);
    option.text = painter_.fontMetrics().elidedText(QString::fromStdString(entry.label()), Qt::ElideRight,
                                                    cell.width() - 2 * kTextMargin);
    option.state = QStyle::State_Raised;
    option.state.setFlag(QStyle::State_Enabled, entry.canBeEdited());
    widget_.style()->drawControl(QStyle::CE_PushButton, &option, &painter_, &widget_);
}

int RowPainter::drawPicture(const QRect& cell, PropertyEntry& entry) {
    const int width = PictureWidth(entry, cell.height() + 1);
    if (width == 0) return 0;
    const Descriptor& field = entry.field();
    const QSize size = PictureSize(field, cell.height() + 1);
    const std::string value = entry.GetValue();
    const QPixmap picture =
        field.kind == FieldKind::Color
            ? ColorSwatch(static_cast<DWORD>(std::strtoll(value.c_str(), nullptr, 10)), size)
            : ChoicePicture(field.pictures, std::atoi(value.c_str()), size, kInk);
    painter_.drawPixmap(cell.left() + kTextMargin, cell.center().y() - size.height() / 2, picture);
    return width;
}

// Filled when an expression decides the value.
void RowPainter::drawSign(const QRect& cell, PropertyEntry& entry) {
    const bool set = entry.hasExpression();
    const QRect box = cell.adjusted(2, 3, -2, -3);
    painter_.setRenderHint(QPainter::Antialiasing);
    painter_.setPen(set ? kAccent : QColor(0xc4, 0xca, 0xd1));
    painter_.setBrush(set ? QBrush(kAccent) : QBrush(Qt::NoBrush));
    painter_.drawRoundedRect(QRectF(box).adjusted(0.5, 0.5, -0.5, -0.5), 3, 3);
    painter_.setBrush(Qt::NoBrush);
    painter_.setRenderHint(QPainter::Antialiasing, false);
    const QFont plain = painter_.font();
    QFont small(QStringLiteral("DejaVu Serif"));
    small.setItalic(true);
    small.setPixelSize(std::clamp(box.height() - 4, 9, 14));
    painter_.setFont(small);
    painter_.setPen(set ? QColor(Qt::white) : kFaint);
    painter_.drawText(box, Qt::AlignCenter, QStringLiteral("fx"));
    painter_.setFont(plain);
}

}  // namespace host
