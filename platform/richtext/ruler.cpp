#include "richtext/ruler.h"

#include <QAbstractTextDocumentLayout>
#include <QHelpEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QToolTip>
#include <algorithm>

#include "richtext/qt_document.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/owned.h"

namespace richtext {
namespace {

constexpr int kScaleHeight = 25;
constexpr int kBandTop = 4;
constexpr int kBandBottom = 20;
constexpr int kTabHeight = 13;  // of a row of its own
constexpr int kHalf = 4;        // of a handle's width

constexpr double kInch = 1440;
constexpr double kCentimetre = kInch / 2.54;

constexpr const char* kTabNames[] = {"Left Tab", "Center Tab", "Right Tab", "Decimal Tab"};

QColor SystemColor(int index) {
    return win32::ToQColor(GetSysColor(index));
}

void PaintTab(QPainter& painter, const QRect& place, TabKind kind) {
    const int x = place.center().x(), bottom = place.bottom() - 1;
    const int left = kind == TabKind::Left ? x : x - kHalf;
    const int right = kind == TabKind::Right ? x : x + kHalf;
    painter.setPen(QPen(SystemColor(COLOR_BTNTEXT), 2));
    painter.drawLine(x, place.top() + 1, x, bottom);
    painter.drawLine(left, bottom, right, bottom);
    if (kind == TabKind::Decimal) painter.drawPoint(x + 3, place.top() + 2);
}

}  // namespace

Ruler::Ruler(const Bars& bars, QWidget* parent)
    : QWidget(parent),
      isMetric_(bars.isMetric),
      scaleHeight_(bars.ruler ? kScaleHeight : 0),
      tabTop_(bars.tabs ? scaleHeight_ : kBandBottom - 8) {
    setFixedHeight(scaleHeight_ + (bars.tabs ? kTabHeight : 0));
    setMouseTracking(true);
}

void Ruler::follow(Editor* editor) {
    if (editor == editor_) return;
    endDrag();
    if (editor_) {
        editor_->disconnect(this);
        editor_->horizontalScrollBar()->disconnect(this);
        editor_->document()->documentLayout()->disconnect(this);
    }
    editor_ = editor;
    const auto paintAnew = [this] { update(); };
    if (editor) {
        connect(editor, &QTextEdit::cursorPositionChanged, this, paintAnew);
        connect(editor, &QTextEdit::textChanged, this, paintAnew);
        connect(editor->horizontalScrollBar(), &QScrollBar::valueChanged, this, paintAnew);
        connect(editor->document()->documentLayout(), &QAbstractTextDocumentLayout::documentSizeChanged, this,
                paintAnew);
    }
    update();
}

// ---- Places

std::pair<int, int> Ruler::lineEnds() const {
    const int left = mapFromGlobal(editor_->viewport()->mapToGlobal(QPoint(0, 0))).x();
    const auto [from, to] = editor_->lineEnds();
    return {left + from, left + to};
}

int Ruler::xOf(int position) const {
    return lineEnds().first + qRound(position / kTwipsPerPixel);
}

int Ruler::positionAt(int x) const {
    const double step = isMetric_ ? kCentimetre / 4 : kInch / 16;
    const auto [left, right] = lineEnds();
    const double position = (std::clamp(x, left, right) - left) * kTwipsPerPixel;
    return qRound(qRound(position / step) * step);
}

Ruler::Handle Ruler::makeHandle(Part part, int position, TabKind kind) const {
    Handle handle{part, position, kind, {}};
    const int left = xOf(position) - kHalf, width = 2 * kHalf + 1;
    switch (part) {
        case Part::First:
            handle.place = {left, kBandTop - 4, width, 8};
            break;
        case Part::Hanging:
        case Part::Right:
            handle.place = {left, kBandBottom - 7, width, 8};
            break;
        case Part::Left:
            handle.place = {left, kBandBottom + 1, width, 4};
            break;
        default:
            handle.place = {left, tabTop_ + 1, width, 8};
    }
    return handle;
}

// Those on top first.
std::vector<Ruler::Handle> Ruler::handles() const {
    std::vector<Handle> all;
    if (!editor_) return all;
    const Layout layout = editor_->layout();
    if (scaleHeight_) {
        const auto [left, right] = lineEnds();
        const int end = qRound((right - left) * kTwipsPerPixel);
        all = {makeHandle(Part::First, layout.left + layout.first), makeHandle(Part::Hanging, layout.left),
               makeHandle(Part::Left, layout.left), makeHandle(Part::Right, end - layout.right)};
    }
    for (const Tab& tab : layout.tabs) all.push_back(makeHandle(Part::Tab, tab.position, tab.kind));
    return all;
}

bool Ruler::isForTabs(QPoint point) const {
    const auto [left, right] = lineEnds();
    return point.y() >= tabTop_ && point.x() >= left && point.x() <= right;
}

Ruler::Handle Ruler::handleAt(QPoint point) const {
    const std::vector<Handle> all = handles();
    const auto found =
        std::ranges::find_if(all, [&](const Handle& handle) { return handle.place.contains(point); });
    if (found != all.end()) return *found;
    return editor_ && isForTabs(point) ? makeHandle(Part::Tab, positionAt(point.x())) : Handle();
}

// ---- Mouse

Layout Ruler::moved(Layout layout, const Handle& handle, int to) const {
    const auto [left, right] = lineEnds();
    const int firstLine = layout.left + layout.first;
    switch (handle.part) {
        case Part::First:
            layout.first = to - layout.left;
            break;
        case Part::Hanging:
            layout.left = to;
            layout.first = firstLine - to;
            break;
        case Part::Left:
            layout.left = to;
            break;
        case Part::Right:
            layout.right = qRound((right - left) * kTwipsPerPixel) - to;
            break;
        case Part::Tab:
            std::erase_if(layout.tabs, [&](const Tab& tab) { return tab.position == handle.position; });
            layout.addTab({to, handle.kind});
            break;
        default:
            break;
    }
    return layout;
}

// Each move begins from how the text was when the person took the handle.
void Ruler::dragTo(QPoint point) {
    if (!isUsable() || editor_->document()->revision() != drag_->revision) return endDrag();
    QTextDocument& document = *editor_->document();
    if (drag_->changed) document.undo();
    const int steps = document.availableUndoSteps();
    constexpr int kAway = 16;
    const Handle& handle = drag_->handle;
    const bool isAway = handle.part == Part::Tab && (point.y() < -kAway || point.y() > height() + kAway);
    const int to = positionAt(point.x());
    editor_->changeLayout([&](Layout& layout) {
        layout = moved(std::move(layout), handle, to);
        if (isAway) std::erase_if(layout.tabs, [&](const Tab& tab) { return tab.position == to; });
    });
    drag_->changed = document.availableUndoSteps() != steps;
    drag_->revision = document.revision();
    update();
}

void Ruler::mousePressEvent(QMouseEvent* event) {
    const QPoint point = event->position().toPoint();
    if (event->button() != Qt::LeftButton || !isUsable()) return;
    const Handle handle = handleAt(point);
    if (handle.part == Part::Nothing) return;
    drag_ = Drag{handle, editor_->document()->revision(), editor_->isUndoRedoEnabled()};
    editor_->setUndoRedoEnabled(true);
    if (handle.part == Part::Tab) dragTo(point);
}

void Ruler::endDrag() {
    if (drag_ && editor_) editor_->setUndoRedoEnabled(drag_->undoes);
    drag_.reset();
}

void Ruler::mouseMoveEvent(QMouseEvent* event) {
    const QPoint point = event->position().toPoint();
    if (drag_) return dragTo(point);
    const bool isHandle = isUsable() && handleAt(point).part != Part::Nothing;
    setCursor(isHandle && !isForTabs(point) ? Qt::SizeHorCursor : Qt::ArrowCursor);
}

void Ruler::mouseReleaseEvent(QMouseEvent*) {
    endDrag();
}

// What stands there becomes a tab of the kind that is chosen.
void Ruler::contextMenuEvent(QContextMenuEvent* event) {
    const Handle handle = isUsable() ? handleAt(event->pos()) : Handle();
    if (handle.part != Part::Tab) return;
    const std::vector<Tab> tabs = editor_->layout().tabs;
    const auto existing = std::ranges::find(tabs, handle.position, &Tab::position);
    constexpr unsigned kFirstKind = 1, kRemove = 10, kRemoveAll = 11;
    const win32::Owned menu(CreatePopupMenu());
    for (unsigned kind = 0; kind < std::size(kTabNames); ++kind) {
        const bool isNow = existing != tabs.end() && existing->kind == static_cast<TabKind>(kind);
        AppendMenu(menu, isNow ? MF_CHECKED : MF_ENABLED, kFirstKind + kind, kTabNames[kind]);
    }
    AppendMenu(menu, MF_SEPARATOR, 0, {});
    AppendMenu(menu, existing == tabs.end() ? MF_GRAYED : MF_ENABLED, kRemove, "Remove Tab");
    AppendMenu(menu, tabs.empty() ? MF_GRAYED : MF_ENABLED, kRemoveAll, "Remove All Tabs");
    const auto chosen =
        static_cast<unsigned>(TrackPopupMenu(menu, TPM_RIGHTBUTTON | TPM_RETURNCMD, event->globalX(),
                                             event->globalY(), win32::WindowOfWidget(this)));
    if (!chosen || !isUsable()) return;
    editor_->changeLayout([&](Layout& layout) {
        if (chosen == kRemoveAll)
            layout.tabs.clear();
        else if (chosen == kRemove)
            std::erase_if(layout.tabs, [&](const Tab& tab) { return tab.position == handle.position; });
        else
            layout.addTab({handle.position, static_cast<TabKind>(chosen - kFirstKind)});
    });
}

QString Ruler::hint(const Handle& handle) const {
    switch (handle.part) {
        case Part::First:
            return tr("First Line Indent");
        case Part::Hanging:
            return tr("Hanging Indent");
        case Part::Left:
            return tr("Left Indent");
        case Part::Right:
            return tr("Right Indent");
        case Part::Tab:
            return tr(kTabNames[static_cast<int>(handle.kind)]);
        default:
            return {};
    }
}

bool Ruler::event(QEvent* event) {
    if (event->type() != QEvent::ToolTip) return QWidget::event(event);
    const auto& help = static_cast<const QHelpEvent&>(*event);
    QToolTip::showText(help.globalPos(), isUsable() ? hint(handleAt(help.pos())) : QString(), this);
    return true;
}

// ---- Painting

void Ruler::paintScale(QPainter& painter) const {
    const auto [left, right] = lineEnds();
    painter.fillRect(QRect(QPoint(left, kBandTop), QPoint(right, kBandBottom)), SystemColor(COLOR_WINDOW));
    painter.setPen(SystemColor(COLOR_ACTIVEBORDER));
    painter.drawRect(QRect(QPoint(left, kBandTop), QPoint(right, kBandBottom)));
    QFont font = painter.font();
    font.setPixelSize(10);
    painter.setFont(font);
    painter.setPen(SystemColor(COLOR_3DDKSHADOW));
    const int parts = isMetric_ ? 2 : 8;  // of a unit
    const double step = (isMetric_ ? kCentimetre : kInch) / kTwipsPerPixel / parts;
    constexpr int kMiddle = (kBandTop + kBandBottom) / 2;
    for (int mark = 1; left + mark * step < right; ++mark) {
        const int x = left + qRound(mark * step);
        if (mark % parts == 0)
            painter.drawText(QRect(x - 15, kBandTop, 31, kBandBottom - kBandTop + 1), Qt::AlignCenter,
                             QString::number(mark / parts));
        else
            painter.drawLine(x, kMiddle - (mark * 2 % parts ? 1 : 2), x,
                             kMiddle + (mark * 2 % parts ? 1 : 2));
    }
}

void Ruler::paintEvent(QPaintEvent*) {
    if (!editor_) return;
    QPainter painter(this);
    if (scaleHeight_) paintScale(painter);
    for (const Handle& handle : handles()) {
        if (handle.part == Part::Tab) {
            PaintTab(painter, handle.place, handle.kind);
            continue;
        }
        const QRectF place = QRectF(handle.place).adjusted(0.5, 0.5, -0.5, -0.5);
        const double middle = place.center().x();
        QPolygonF shape(place);
        if (handle.part == Part::First)
            shape = QPolygonF({place.topLeft(), place.topRight(), {middle, place.bottom()}});
        else if (handle.part != Part::Left)
            shape = QPolygonF({place.bottomLeft(), {middle, place.top()}, place.bottomRight()});
        painter.setRenderHint(QPainter::Antialiasing, handle.part != Part::Left);
        painter.setPen(SystemColor(COLOR_3DDKSHADOW));
        painter.setBrush(SystemColor(COLOR_BTNSHADOW));
        painter.drawPolygon(shape);
        painter.setRenderHint(QPainter::Antialiasing, false);
    }
}

}  // namespace richtext
