#include "host/propertyview/choice_pictures.h"

#include <QPainter>
#include <algorithm>
#include <array>
#include <iterator>

namespace host {
namespace {

constexpr QColor kFill(0xdc, 0xeb, 0xfa);
constexpr QColor kLight(0xff, 0xff, 0xff);

bool DrawPen(QPainter& painter, int value, const QRectF& room) {
    constexpr std::array kStyles = {Qt::SolidLine, Qt::DashLine, Qt::DotLine, Qt::DashDotLine,
                                    Qt::DashDotDotLine};
    if (value < 0 || value >= static_cast<int>(kStyles.size())) return false;
    painter.setRenderHint(QPainter::Antialiasing, false);
    painter.setPen(QPen(painter.pen().color(), 1, kStyles[static_cast<std::size_t>(value)]));
    const int middle = static_cast<int>(room.center().y());
    painter.drawLine(0, middle, static_cast<int>(room.right()) + 1, middle);
    return true;
}

bool DrawHatch(QPainter& painter, int value, const QRectF& room) {
    constexpr std::array kStyles = {Qt::HorPattern,   Qt::BDiagPattern,     Qt::VerPattern,  Qt::CrossPattern,
                                    Qt::FDiagPattern, Qt::DiagCrossPattern, Qt::SolidPattern};
    if (value < 0 || value >= static_cast<int>(kStyles.size())) return false;
    painter.setBrush(QBrush(painter.pen().color(), kStyles[static_cast<std::size_t>(value)]));
    painter.drawRect(room);
    return true;
}

enum Border { kNoBorder, kShadowBox, kBox, kResizeBorder, kUnderline, kLowered, kRaised };

bool DrawBorder(QPainter& painter, int value, const QRectF& room) {
    const QColor ink = painter.pen().color();
    const QRectF box = room.adjusted(0, 0, -2, -2);
    switch (value) {
        case kShadowBox:
            painter.fillRect(box.translated(2, 2), ink.lighter(150));
            painter.fillRect(box, kLight);
            painter.drawRect(box);
            return true;
        case kBox:
            painter.drawRect(room);
            return true;
        case kResizeBorder:
            painter.drawRect(room);
            painter.drawRect(room.adjusted(2, 2, -2, -2));
            return true;
        case kUnderline:
            painter.drawLine(room.bottomLeft(), room.bottomRight());
            return true;
        case kLowered:
        case kRaised: {
            const bool raised = value == kRaised;
            painter.fillRect(room, kFill);
            painter.setPen(raised ? kLight : ink);
            painter.drawPolyline(QPolygonF({room.bottomLeft(), room.topLeft(), room.topRight()}));
            painter.setPen(raised ? ink : kLight);
            painter.drawPolyline(QPolygonF({room.topRight(), room.bottomRight(), room.bottomLeft()}));
            return true;
        }
        default:
            return false;
    }
}

enum Alignment { kLeft, kRight, kCenter, kJustify };

bool DrawAlignment(QPainter& painter, int value, const QRectF& room) {
    if (value < kLeft || value > kJustify) return false;
    constexpr double kLengths[] = {1, 0.6, 0.85, 0.5};
    double y = room.top();
    for (const double length : kLengths) {
        const double width = room.width() * (value == kJustify ? 1 : length);
        const double rest = room.width() - width;
        const double x = room.left() + (value == kRight ? rest : value == kCenter ? rest / 2 : 0);
        painter.drawLine(QPointF(x, y), QPointF(x + width, y));
        y += room.height() / 3;
    }
    return true;
}

enum class Shape { Area, Bars, Columns, Line, Pie, Dots };
struct GraphLook {
    Shape shape;
    bool stacked = false;
    bool deep = false;
};
constexpr GraphLook kGraphs[] = {
    {Shape::Area},
    {Shape::Bars},
    {Shape::Bars, false, true},
    {Shape::Bars, false, true},
    {Shape::Bars, true},
    {Shape::Bars, true, true},
    {Shape::Columns},
    {Shape::Columns, false, true},
    {Shape::Columns, false, true},
    {Shape::Columns, true},
    {Shape::Columns, true, true},
    {Shape::Line},
    {Shape::Pie},
    {Shape::Dots},
    {Shape::Area, false, true},
    {Shape::Line, false, true},
    {Shape::Pie, false, true},
};

void DrawStripes(QPainter& painter, const GraphLook& look, const QRectF& room) {
    constexpr double kValues[] = {0.55, 1, 0.75};
    const bool upright = look.shape == Shape::Columns;
    const double step = (upright ? room.width() : room.height()) / 3;
    const double length = upright ? room.height() : room.width();
    for (int i = 0; i < 3; ++i) {
        const double size = length * kValues[i];
        const QRectF stripe = upright ? QRectF(room.left() + i * step, room.bottom() - size, step - 1, size)
                                      : QRectF(room.left(), room.top() + i * step, size, step - 1);
        if (look.deep) painter.fillRect(stripe.translated(1.5, -1.5), painter.pen().color());
        painter.fillRect(stripe, QColor(0x2b, 0x6c, 0xb8));
        if (!look.stacked) continue;
        QRectF part = stripe;
        upright ? part.setTop(stripe.center().y()) : part.setRight(stripe.center().x());
        painter.fillRect(part, QColor(0xf2, 0xb6, 0x32));
    }
}

void DrawCurve(QPainter& painter, const GraphLook& look, const QRectF& room) {
    QPolygonF curve;
    constexpr double kValues[] = {0.3, 0.75, 0.45, 1};
    for (int i = 0; i < 4; ++i)
        curve.append({room.left() + room.width() * i / 3, room.bottom() - room.height() * kValues[i]});
    painter.setPen(QPen(look.shape == Shape::Dots ? QColor(0xc9, 0x39, 0x2f) : painter.pen().color(),
                        look.shape == Shape::Dots ? 2.5
                        : look.deep               ? 2
                                                  : 1.2,
                        Qt::SolidLine, Qt::RoundCap));
    if (look.shape == Shape::Dots) {
        painter.drawPoints(curve);
    } else if (look.shape == Shape::Line) {
        painter.drawPolyline(curve);
    } else {
        curve << room.bottomRight() << room.bottomLeft();
        painter.setBrush(QColor(0x8f, 0xbf, 0xec));
        painter.drawPolygon(curve);
    }
}

bool DrawGraph(QPainter& painter, int value, const QRectF& room) {
    if (value < 1 || value > static_cast<int>(std::size(kGraphs))) return false;
    const GraphLook& look = kGraphs[value - 1];
    if (look.shape == Shape::Bars || look.shape == Shape::Columns) {
        DrawStripes(painter, look, room);
    } else if (look.shape == Shape::Pie) {
        if (look.deep)
            painter.fillRect(QRectF(room.left(), room.center().y(), room.width(), 3), painter.pen().color());
        const QRectF round = look.deep ? room.adjusted(0, 2, 0, -3) : room;
        painter.setBrush(QColor(0x8f, 0xbf, 0xec));
        painter.drawEllipse(round);
        painter.setBrush(QColor(0xf2, 0xb6, 0x32));
        painter.drawPie(round, 0, 100 * 16);
    } else {
        DrawCurve(painter, look, room);
    }
    return true;
}

struct PictureSet {
    int number;
    bool (*draw)(QPainter& painter, int value, const QRectF& room);
};
constexpr PictureSet kSets[] = {
    {102, DrawPen}, {103, DrawHatch}, {104, DrawGraph}, {105, DrawBorder}, {106, DrawAlignment},
};

}  // namespace

QPixmap ChoicePicture(int set, int value, const QSize& size, const QColor& ink) {
    const auto found = std::ranges::find(kSets, set, &PictureSet::number);
    if (found == std::end(kSets)) return {};
    QPixmap picture(size);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(ink);
    return found->draw(painter, value, QRectF(0.5, 1.5, size.width() - 2, size.height() - 4)) ? picture
                                                                                              : QPixmap();
}

}  // namespace host
