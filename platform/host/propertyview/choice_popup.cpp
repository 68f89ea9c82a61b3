#include "host/propertyview/choice_popup.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScreen>
#include <QScrollBar>
#include <algorithm>

#include "win32/core/application.h"

namespace host {

namespace {

constexpr int kMostRows = 14;
constexpr int kRowSpace = 5;
constexpr int kMargins = 20;

// Looks the same in the row that is marked. Choices without a picture get an empty one, so that texts line
// up.
QIcon PlainIcon(QPixmap picture, const QSize& size) {
    if (picture.isNull()) {
        picture = QPixmap(size);
        picture.fill(Qt::transparent);
    }
    QIcon icon(picture);
    icon.addPixmap(picture, QIcon::Selected);
    return icon;
}

}  // namespace

ChoicePopup::ChoicePopup(QWidget* keeper, std::function<void(int)> choose)
    : SpelledList(keeper), choose_(std::move(choose)) {
    setWindowFlag(Qt::Popup);
    setFocusProxy(keeper);
    setFont(keeper->font());
    setMouseTracking(true);
    setUniformItemSizes(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFrameShape(QFrame::Box);
}

void ChoicePopup::fill(const std::vector<PopupItem>& items, int current) {
    clear();
    QSize picture;
    for (const PopupItem& item : items) picture = picture.expandedTo(item.picture.size());
    setIconSize(picture);
    const int height = std::max(fontMetrics().height(), picture.height()) + kRowSpace;
    for (const PopupItem& item : items) {
        auto* row = new QListWidgetItem(item.text, this);
        const int width = fontMetrics().horizontalAdvance(item.text) + picture.width();
        row->setSizeHint(QSize(width + kMargins, height));
        if (!picture.isEmpty()) row->setIcon(PlainIcon(item.picture, picture));
    }
    setCurrentRow(current);
}

void ChoicePopup::open(const QRect& screenRow) {
    const int rowHeight = std::max(sizeHintForRow(0), fontMetrics().height());
    const int height = rowHeight * std::clamp(count(), 1, kMostRows) + 2 * frameWidth();
    const int bar = count() > kMostRows ? verticalScrollBar()->sizeHint().width() : 0;
    const QRect room = screen()->availableGeometry();
    QRect place(screenRow.left(), screenRow.bottom() + 1,
                std::clamp(sizeHintForColumn(0) + bar + 2 * frameWidth(), screenRow.width(), room.width()),
                height);
    if (place.bottom() > room.bottom()) place.moveBottom(screenRow.top() - 1);
    place.moveLeft(
        std::clamp(place.left(), room.left(), std::max(room.left(), room.right() - place.width())));
    setGeometry(place);
    show();
    scrollToItem(currentItem());
}

bool ChoicePopup::handleKey(const QKeyEvent& event) {
    switch (event.key()) {
        case Qt::Key_Up:
        case Qt::Key_Down:
        case Qt::Key_PageUp:
        case Qt::Key_PageDown: {
            const int step = event.key() == Qt::Key_Up || event.key() == Qt::Key_PageUp ? -1 : 1;
            const bool page = event.key() == Qt::Key_PageUp || event.key() == Qt::Key_PageDown;
            setCurrentRow(
                std::clamp(currentRow() + step * (page ? kMostRows - 1 : 1), 0, std::max(0, count() - 1)));
            return true;
        }
        case Qt::Key_Return:
        case Qt::Key_Enter:
            take(currentRow());
            return true;
        case Qt::Key_Tab:
        case Qt::Key_Backtab:
            take(currentRow());
            // On from the value, whose line may be another one by now.
            if (QWidget* line = QApplication::focusWidget()) QCoreApplication::postEvent(line, event.clone());
            return true;
        case Qt::Key_Escape:
        case Qt::Key_F4:
            close();
            return true;
        default:
            return false;
    }
}

void ChoicePopup::keyPressEvent(QKeyEvent* event) {
    if (!event->text().isEmpty() && event->text().front().isPrint()) keyboardSearch(event->text());
}

// Presses beside it come to itself, those in it to its rows.
bool ChoicePopup::event(QEvent* event) {
    // Before Qt moves the focus by Tab.
    if (event->type() == QEvent::KeyPress && handleKey(*static_cast<QKeyEvent*>(event))) return true;
    if (event->type() != QEvent::MouseButtonPress) return QListWidget::event(event);
    if (!rect().contains(static_cast<QMouseEvent*>(event)->pos())) close();
    return true;
}

void ChoicePopup::mouseMoveEvent(QMouseEvent* event) {
    if (QListWidgetItem* item = itemAt(event->pos())) setCurrentItem(item);
}

void ChoicePopup::mouseReleaseEvent(QMouseEvent* event) {
    if (const QListWidgetItem* item = itemAt(event->pos())) take(row(item));
}

void ChoicePopup::hideEvent(QHideEvent*) {
    // A widget that goes takes the focus of its proxy with it.
    setFocusProxy(nullptr);
    win32::DeleteAfterEvents(this);
}

void ChoicePopup::take(int row) {
    const auto choose = choose_;  // which may outlive the list
    close();
    if (row >= 0) choose(row);
}

}  // namespace host
