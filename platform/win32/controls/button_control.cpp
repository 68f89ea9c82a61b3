#include "win32/controls/button_control.h"

#include <QKeyEvent>
#include <QPainter>
#include <QShortcutEvent>
#include <QStyleOptionButton>
#include <algorithm>

#include "win32/controls/tab_order.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {

QWidget* MakeButton(const CREATESTRUCT& create, QWidget* parent) {
    switch (create.style & BS_TYPEMASK) {
        case BS_CHECKBOX:
        case BS_AUTOCHECKBOX:
        case BS_3STATE:
        case BS_AUTO3STATE:
            return new CheckBox(create, parent);
        case BS_RADIOBUTTON:
        case BS_AUTORADIOBUTTON:
            return new RadioButton(create, parent);
        case BS_GROUPBOX:
            return new GroupBox(create, parent);
        default:
            return new PushButton(create, parent);
    }
}

void ButtonControl::connectClicks() {
    QObject::connect(&button(), &QAbstractButton::clicked, &button(), [this] {
        clicked();
        SendCommand(handle(), BN_CLICKED);
    });
}

bool ButtonControl::clicksByLetter(const QEvent& event) {
    if (event.type() != QEvent::Shortcut || static_cast<const QShortcutEvent&>(event).isAmbiguous())
        return false;
    button().setFocus(Qt::ShortcutFocusReason);
    button().click();
    return true;
}

QString ButtonControl::text() const {
    return const_cast<ButtonControl*>(this)->button().text();
}

void ButtonControl::setText(const QString& text) {
    button().setText(text);
}

LRESULT ButtonControl::setImage(WPARAM type, LPARAM handle) {
    const QImage image = type == IMAGE_ICON ? ToQImage(reinterpret_cast<HICON>(handle))
                                            : ToQImage(reinterpret_cast<HBITMAP>(handle));
    button().setIcon(QPixmap::fromImage(image));
    button().setIconSize(image.deviceIndependentSize().toSize());
    return std::exchange(image_, handle);
}

std::optional<LRESULT> ButtonControl::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case BM_GETCHECK:
            return static_cast<LRESULT>(check());
        case BM_SETCHECK:
            setCheck(wParam);
            return 0;
        case BM_GETSTATE:
            return static_cast<LRESULT>(check()) | (isPushed_ || button().isDown() ? BST_PUSHED : 0) |
                   (button().hasFocus() ? BST_FOCUS : 0);
        case BM_SETSTATE:
            isPushed_ = wParam != 0;
            button().update();
            return 0;
        case BM_CLICK:
            button().click();
            return 0;
        case BM_SETIMAGE:
            return setImage(wParam, lParam);
        default:
            return std::nullopt;
    }
}

void ButtonControl::focusChanged(bool gained) {
    if (styleBits() & BS_NOTIFY) reportCommand(gained ? BN_SETFOCUS : BN_KILLFOCUS);
}

PushButton::PushButton(const CREATESTRUCT& create, QWidget* parent)
    : QPushButton(QString::fromStdString(create.lpszName), parent), ButtonControl(create) {
    setAutoDefault(false);
    setDefault(kind() == BS_DEFPUSHBUTTON);
    connectClicks();
}

std::optional<LRESULT> PushButton::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != BM_SETSTYLE) return ButtonControl::answer(message, wParam, lParam);
    setDefault((wParam & BS_TYPEMASK) == BS_DEFPUSHBUTTON);
    return 0;
}

void PushButton::focusChanged(bool gained) {
    ButtonControl::focusChanged(gained);
    for (QPushButton* other : window()->findChildren<QPushButton*>())
        if (other->isDefault()) other->update();
}

void PushButton::initStyleOption(QStyleOptionButton* option) const {
    QPushButton::initStyleOption(option);
    if (isPushed()) option->state = (option->state | QStyle::State_Sunken) & ~QStyle::State_Raised;
    // While another button has the focus, Enter presses that one.
    if (!hasFocus() && qobject_cast<QPushButton*>(window()->focusWidget()))
        option->features.setFlag(QStyleOptionButton::DefaultButton, false);
}

void PushButton::paintEvent(QPaintEvent* event) {
    if (kind() != BS_OWNERDRAW) return QPushButton::paintEvent(event);
    DRAWITEMSTRUCT item;
    item.CtlType = ODT_BUTTON;
    item.itemState = (isPushed() || isDown() ? ODS_SELECTED : 0) | (isEnabled() ? 0 : ODS_DISABLED) |
                     (hasFocus() ? ODS_FOCUS : 0);
    item.hwndItem = handle();
    QPainter painter(this);
    DrawOwnerItem(painter, rect(), item);
}

CheckBox::CheckBox(const CREATESTRUCT& create, QWidget* parent)
    : QCheckBox(QString::fromStdString(create.lpszName), parent), ButtonControl(create) {
    setTristate(kind() == BS_3STATE || kind() == BS_AUTO3STATE);
    connectClicks();
}

WPARAM CheckBox::check() const {
    return checkState() == Qt::PartiallyChecked ? BST_INDETERMINATE
           : isChecked()                        ? BST_CHECKED
                                                : BST_UNCHECKED;
}

void CheckBox::setCheck(WPARAM state) {
    if (state == BST_INDETERMINATE && isTristate())
        setCheckState(Qt::PartiallyChecked);
    else
        setCheckState(state == BST_UNCHECKED ? Qt::Unchecked : Qt::Checked);
}

void CheckBox::nextCheckState() {
    if (kind() == BS_AUTOCHECKBOX) setCheck(check() == BST_CHECKED ? BST_UNCHECKED : BST_CHECKED);
    if (kind() == BS_AUTO3STATE) setCheck((check() + 1) % 3);
}

RadioButton::RadioButton(const CREATESTRUCT& create, QWidget* parent)
    : QRadioButton(QString::fromStdString(create.lpszName), parent), ButtonControl(create) {
    setAutoExclusive(false);
    connect(this, &QAbstractButton::toggled, this, &RadioButton::moveTabStop);
    connectClicks();
}

// Tab leads to the choice of a group, the arrow keys to the others.
void RadioButton::moveTabStop(bool checked) {
    if (!checked || kind() != BS_AUTORADIOBUTTON) return;
    for (RadioButton* radio : group())
        radio->setFocusPolicy(radio == this ? Qt::StrongFocus : Qt::ClickFocus);
}

std::vector<RadioButton*> RadioButton::group() const {
    const auto begins = [](HWND control) { return (GetWindowLong(control, GWL_STYLE) & WS_GROUP) != 0; };
    HWND control = handle();
    while (!begins(control) && GetWindow(control, GW_HWNDPREV)) control = GetWindow(control, GW_HWNDPREV);
    std::vector<RadioButton*> buttons;
    do {
        auto* radio = dynamic_cast<RadioButton*>(ClientWidget(control));
        if (radio && radio->kind() == BS_AUTORADIOBUTTON) buttons.push_back(radio);
        control = GetWindow(control, GW_HWNDNEXT);
    } while (control && !begins(control));
    return buttons;
}

void RadioButton::setCheck(WPARAM state) {
    setChecked(state != BST_UNCHECKED);
}

void RadioButton::clicked() {
    if (kind() != BS_AUTORADIOBUTTON) return;
    for (RadioButton* radio : group()) radio->setChecked(radio == this);
}

void RadioButton::keyPressEvent(QKeyEvent* event) {
    const bool forward = event->key() == Qt::Key_Down || event->key() == Qt::Key_Right;
    const bool back = event->key() == Qt::Key_Up || event->key() == Qt::Key_Left;
    if (!forward && !back) return QRadioButton::keyPressEvent(event);
    std::vector<RadioButton*> buttons = group();
    std::erase_if(buttons,
                  [](const RadioButton* radio) { return !radio->isEnabled() || !radio->isVisible(); });
    const auto self = std::ranges::find(buttons, this);
    if (self == buttons.end() || buttons.size() < 2) return;
    const std::size_t step = forward ? 1 : buttons.size() - 1;
    RadioButton* next = buttons[(static_cast<std::size_t>(self - buttons.begin()) + step) % buttons.size()];
    next->setFocus(Qt::TabFocusReason);
    next->click();
}

GroupBox::GroupBox(const CREATESTRUCT& create, QWidget* parent)
    : QGroupBox(QString::fromStdString(create.lpszName), parent) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
}

// What it holds stands beside it, not in it: its letter leads on as that of a label.
bool GroupBox::event(QEvent* event) {
    if (event->type() != QEvent::Shortcut) return QGroupBox::event(event);
    if (QWidget* next = NextInTabOrder(this, true)) next->setFocus(Qt::ShortcutFocusReason);
    return true;
}

}  // namespace win32
