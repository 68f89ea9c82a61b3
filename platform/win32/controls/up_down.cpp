#include "win32/controls/up_down.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QToolButton>
#include <QVBoxLayout>
#include <algorithm>

namespace win32 {

UpDown::UpDown(const CREATESTRUCT&, QWidget* parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(1, 1, 1, 1);
    column->setSpacing(0);
    for (const int delta : {1, -1}) {
        auto* arrow = new QToolButton(this);
        arrow->setArrowType(delta > 0 ? Qt::UpArrow : Qt::DownArrow);
        arrow->setAutoRepeat(true);
        arrow->setAutoRaise(true);
        arrow->setFocusPolicy(Qt::NoFocus);
        arrow->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
        QObject::connect(arrow, &QToolButton::clicked, this, [this, delta] { step(delta); });
        column->addWidget(arrow);
    }
}

QSize UpDown::sizeHint() const {
    return {fontMetrics().height(), fontMetrics().height()};
}

void UpDown::created() {
    if (styleBits() & UDS_AUTOBUDDY) setBuddy(GetWindow(handle(), GW_HWNDPREV));
}

void UpDown::setBuddy(HWND buddy) {
    buddy_ = buddy;
    QWidget* field = ClientWidget(buddy);
    if (!field) return;
    if (styleBits() & UDS_ARROWKEYS) field->installEventFilter(this);
    auto* line = qobject_cast<QLineEdit*>(field);
    if (line && (styleBits() & UDS_ALIGNRIGHT)) line->setTextMargins(0, 0, sizeHint().width(), 0);
}

int UpDown::position() const {
    if (!(styleBits() & UDS_SETBUDDYINT) || !IsWindow(buddy_)) return position_;
    // The person may have typed another number.
    bool isNumber = false;
    const int typed = QString::fromStdString(GetWindowText(buddy_)).toInt(&isNumber);
    return isNumber ? std::clamp(typed, least_, most_) : position_;
}

LRESULT UpDown::setPosition(int position) {
    const int previous = std::exchange(position_, std::clamp(position, least_, most_));
    if (styleBits() & UDS_SETBUDDYINT) SetWindowText(buddy_, std::to_string(position_));
    return previous;
}

void UpDown::step(int delta) {
    NMUPDOWN change;
    change.iPos = position();
    change.iDelta = delta;
    if (Notify(handle(), UDN_DELTAPOS, change) || !IsWindow(handle())) return;
    int wanted = change.iPos + change.iDelta;
    if (styleBits() & UDS_WRAP) wanted = wanted > most_ ? least_ : wanted < least_ ? most_ : wanted;
    setPosition(wanted);
    SendMessage(GetParent(handle()), WM_VSCROLL,
                MAKEWPARAM(SB_THUMBPOSITION, static_cast<unsigned>(position_)),
                reinterpret_cast<LPARAM>(handle()));
}

std::optional<LRESULT> UpDown::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case UDM_SETBUDDY:
            setBuddy(reinterpret_cast<HWND>(wParam));
            return 0;
        case UDM_SETRANGE32:
            least_ = static_cast<int>(wParam);
            most_ = std::max(static_cast<int>(lParam), least_);
            return 0;
        case UDM_SETPOS32:
            return setPosition(static_cast<int>(lParam));
        case UDM_GETPOS32:
            return position();
        default:
            return std::nullopt;
    }
}

bool UpDown::eventFilter(QObject*, QEvent* event) {
    if (event->type() != QEvent::KeyPress) return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key != Qt::Key_Up && key != Qt::Key_Down) return false;
    step(key == Qt::Key_Up ? 1 : -1);
    return true;
}

}  // namespace win32
