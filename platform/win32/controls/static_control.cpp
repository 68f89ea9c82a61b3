/*
 * Shows a text, a picture, an etched line or whatever the owner draws, depending on the style
 * given at creation. New text and new pictures both end in updateGeometry and update, so the
 * layout asks for the size again before the control is repainted. Measuring and painting text
 * share textFlags and frameWidth, which keeps the size asked for in step with what is drawn. A
 * text's mnemonic moves the focus to the next widget in the tab order, the way a label serves the
 * field after it.
 */
#include "win32/controls/static_control.h"

#include <QEvent>
#include <QPainter>
#include <QShortcut>
#include <QStyle>

#include "win32/controls/parent_colors.h"
#include "win32/controls/tab_order.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {
StaticControl::StaticControl(const CREATESTRUCT& create, QWidget* parent)
    : QWidget(parent), style_(create.style) {
    const bool line = isKind(SS_ETCHEDHORZ);
    const auto horizontal = isPicture() ? QSizePolicy::Fixed : QSizePolicy::Preferred;
    QSizePolicy policy(line ? QSizePolicy::Expanding : horizontal,
                       line ? QSizePolicy::Fixed : QSizePolicy::Preferred, QSizePolicy::Label);
    // Layouts call heightForWidth only if the policy says so; without this, wrapped text would not
    // get more height when it is made narrower.
    policy.setHeightForWidth(hasHeightForWidth());
    setSizePolicy(policy);
    setText(QString::fromStdString(create.lpszName));
}

void StaticControl::setText(const QString& text) {
    if (text == text_) return;
    text_ = text;
    // Clears the member as it deletes, so no dangling pointer is left when the new text has no
    // mnemonic.
    delete std::exchange(shortcut_, nullptr);
    // "&Name" yields Alt+N. With SS_NOPREFIX the ampersand is an ordinary character, so there is
    // no shortcut.
    const QKeySequence key = (style_ & SS_NOPREFIX) ? QKeySequence() : QKeySequence::mnemonic(text);
    if (!key.isEmpty()) {
        shortcut_ = new QShortcut(key, this);
        QObject::connect(shortcut_, &QShortcut::activated, this, &StaticControl::focusNext);
        // Of several with one letter each has its turn.
        QObject::connect(shortcut_, &QShortcut::activatedAmbiguously, this, &StaticControl::focusNext);
    }
    updateGeometry();
    update();
}

void StaticControl::focusNext() {
    if (QWidget* next = NextInTabOrder(this, true)) next->setFocus(Qt::ShortcutFocusReason);
}

std::optional<LRESULT> StaticControl::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != STM_SETICON && message != STM_SETIMAGE) return std::nullopt;
    // The two messages pack their arguments differently: STM_SETICON has the handle in wParam,
    // while STM_SETIMAGE has the kind there and the handle in lParam.
    const LPARAM handle = message == STM_SETICON ? static_cast<LPARAM>(wParam) : lParam;
    const bool icon = message == STM_SETICON || wParam == IMAGE_ICON;
    picture_ = icon ? ToQImage(reinterpret_cast<HICON>(handle)) : ToQImage(reinterpret_cast<HBITMAP>(handle));
    updateGeometry();
    update();
    // The sender gets the previous handle back, as Windows does it, and can then free it.
    return std::exchange(pictureHandle_, handle);
}

int StaticControl::textFlags() const {
    const int sideways = isKind(SS_CENTER)  ? Qt::AlignHCenter
                         : isKind(SS_RIGHT) ? Qt::AlignRight
                                            : Qt::AlignLeft;
    const int prefix = (style_ & SS_NOPREFIX) ? 0 : Qt::TextShowMnemonic;
    const int wrap = isKind(SS_LEFTNOWORDWRAP) ? 0 : Qt::TextWordWrap;
    return sideways | Qt::AlignVCenter | Qt::TextExpandTabs | prefix | wrap;
}

int StaticControl::frameWidth() const {
    return (style_ & (SS_SUNKEN | WS_BORDER)) ? 4 : 0;
}

QSize StaticControl::textSize(int width) const {
    // The width includes the frame, so text wraps inside it: 100 pixels with a frame of 4 leave
    // 92, and the 8 are added again to the result.
    const QRect room(0, 0, width - 2 * frameWidth(), QWIDGETSIZE_MAX);
    return fontMetrics().boundingRect(room, textFlags(), text_).size() +
           2 * QSize(frameWidth(), frameWidth());
}

QSize StaticControl::sizeHint() const {
    if (isKind(SS_ETCHEDHORZ)) return {16, 2};
    if (isPicture()) return picture_.deviceIndependentSize().toSize() + 2 * QSize(frameWidth(), frameWidth());
    if (isKind(SS_OWNERDRAW)) return {32, fontMetrics().height()};
    // Text that doesn't wrap is measured without a limit. Other text wraps at a number of average
    // characters: 30 of them at 7 pixels give 210.
    const int widest =
        isKind(SS_LEFTNOWORDWRAP) ? QWIDGETSIZE_MAX : lineCharacters_ * fontMetrics().averageCharWidth();
    // An empty text still asks for the height of one line.
    return textSize(widest).expandedTo({0, fontMetrics().height()});
}

void StaticControl::setLineCharacters(int characters) {
    lineCharacters_ = characters;
    updateGeometry();
}

QSize StaticControl::minimumSizeHint() const {
    return sizeHint();
}

bool StaticControl::hasHeightForWidth() const {
    // Only these kinds wrap their text, so only their height depends on the width.
    return isKind(SS_LEFT) || isKind(SS_CENTER) || isKind(SS_RIGHT);
}

int StaticControl::heightForWidth(int width) const {
    // Qt takes -1 to mean that the height doesn't depend on the width.
    return hasHeightForWidth() ? std::max(textSize(width).height(), fontMetrics().height()) : -1;
}

void StaticControl::paintText(QPainter& painter) {
    // Asked on each paint, so a parent that changes its mind needs only to have the control
    // repainted.
    const ParentColors colors = AskParentColors(handle(), WM_CTLCOLORSTATIC);
    if (colors.background) painter.fillRect(rect(), *colors.background);
    // A copy, because changing the widget's own palette while painting would cause another paint.
    QPalette look = palette();
    if (colors.text) look.setColor(QPalette::WindowText, *colors.text);
    const QRect inside = rect().adjusted(frameWidth(), 0, -frameWidth(), 0);
    QWidget::style()->drawItemText(&painter, inside, textFlags(), look, isEnabled(), text_,
                                   QPalette::WindowText);
}

void StaticControl::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    if (isKind(SS_ETCHEDHORZ)) {
        painter.fillRect(0, height() / 2, width(), 1, palette().mid());
        // Returns before the frame is drawn, so a line never gets one.
        return;
    }
    if (isKind(SS_OWNERDRAW)) {
        DRAWITEMSTRUCT item;
        item.CtlType = ODT_STATIC;
        item.itemState = isEnabled() ? 0 : ODS_DISABLED;
        item.hwndItem = handle();
        // A quarter of the frame width is 1 pixel with a frame and 0 without, which keeps the
        // owner's area clear of the border line drawn below.
        DrawOwnerItem(
            painter,
            rect().adjusted(frameWidth() / 4, frameWidth() / 4, -frameWidth() / 4, -frameWidth() / 4), item);
    } else if (isPicture()) {
        // Centres the picture across: 40 pixels in a width of 100 start at 30. If it is wider than
        // the control, the start is negative and both sides are cut.
        const int room = width() - picture_.deviceIndependentSize().toSize().width();
        painter.drawImage(room / 2, frameWidth(), picture_);
    } else {
        paintText(painter);
    }
    if (frameWidth() == 0) return;
    painter.setPen(palette().color(QPalette::Mid));
    // An outline one pixel wide reaches a pixel beyond its rectangle at the right and bottom, so
    // without the -1 those two edges would be cut off.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

void StaticControl::mouseReleaseEvent(QMouseEvent*) {
    if (style_ & SS_NOTIFY) reportCommand(STN_CLICKED);
}

void StaticControl::mouseDoubleClickEvent(QMouseEvent*) {
    if (style_ & SS_NOTIFY) reportCommand(STN_DBLCLK);
}

void StaticControl::changeEvent(QEvent* event) {
    // The size hints are computed from font metrics, so the layout has to ask again.
    if (event->type() == QEvent::FontChange) updateGeometry();
    QWidget::changeEvent(event);
}

}  // namespace win32
