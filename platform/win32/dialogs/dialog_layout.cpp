#include "win32/dialogs/dialog_layout.h"

#include <QBoxLayout>
#include <QEvent>
#include <QGridLayout>
#include <QGroupBox>
#include <QScreen>
#include <QStyleOptionGroupBox>
#include <algorithm>

#include "win32/controls/static_control.h"
#include "win32/core/window_object.h"

namespace win32 {
namespace {

constexpr int kMargin = 12;
constexpr int kSpacing = 8;
constexpr int kLeastSpacing = 2;

bool IsPlacedByCaller(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    return object && object->placedByCaller;
}

// Where a group box's frame ends and its content begins.
QMargins GroupMargins(const QGroupBox& box, int spacing) {
    QStyleOptionGroupBox option;
    option.initFrom(&box);
    option.text = box.title();
    option.rect = QRect(0, 0, 400, 400);
    option.subControls = QStyle::SC_GroupBoxFrame | QStyle::SC_GroupBoxLabel;
    const QRect inside =
        box.style()->subControlRect(QStyle::CC_GroupBox, &option, QStyle::SC_GroupBoxContents, &box);
    return QMargins(inside.left() + kSpacing, inside.top() + spacing, 399 - inside.right() + kSpacing,
                    399 - inside.bottom() + spacing);
}

// What a dialog's content may take, below a title and between borders.
QSize RoomOnScreen(const QWidget& dialog) {
    constexpr int kTitle = 40, kBorders = 8;
    return dialog.screen()->availableSize() - QSize(kBorders, kTitle);
}

// The tabs above a page of a property sheet and the buttons below it.
QSize AroundPage(const QWidget& page) {
    const int line = page.fontMetrics().lineSpacing() + 2 * kSpacing;
    return {4 * kMargin, 2 * line + 4 * kMargin};
}

bool IsTall(const QWidget& widget) {
    return (widget.sizePolicy().verticalPolicy() & QSizePolicy::ExpandFlag) != 0;
}

// Without a list to fill it, room that is left over stays below.
void KeepTogether(QGridLayout& grid) {
    grid.setRowStretch(grid.rowCount(), 1);
}

QGridLayout* GridOf(QLayout* layout, QWidget& widget) {
    auto* grid = qobject_cast<QGridLayout*>(layout);
    if (grid && grid->indexOf(&widget) >= 0) return grid;
    for (int i = 0; i < layout->count(); ++i)
        if (QLayout* inner = layout->itemAt(i)->layout())
            if (QGridLayout* found = GridOf(inner, widget)) return found;
    return nullptr;
}

void SetRowSpacing(QLayout& layout, int spacing) {
    if (auto* grid = qobject_cast<QGridLayout*>(&layout)) grid->setVerticalSpacing(spacing);
    for (int i = 0; i < layout.count(); ++i)
        if (QLayout* inner = layout.itemAt(i)->layout()) SetRowSpacing(*inner, spacing);
}

}  // namespace

class DialogGrid final : public QGridLayout {
  public:
    DialogGrid(HWND dialog, QWidget* client) : QGridLayout(client), dialog_(dialog) {
        setSizeConstraint(SetNoConstraint);
    }

    bool isCallers() {
        if (callers_) return true;
        const WindowObject* dialog = FindWindowObject(dialog_);
        callers_ = !dialog || (dialog->placedByCaller && !dialog->isChild()) ||
                   std::ranges::any_of(dialog->children, IsPlacedByCaller);
        return callers_;
    }
    void setGeometry(const QRect& rect) override {
        if (!isCallers()) QGridLayout::setGeometry(rect);
    }

  private:
    HWND dialog_;
    bool callers_ = false;
};

DialogLayout::DialogLayout(HWND dialog)
    : QObject(ClientWidget(dialog)), dialog_(dialog), client_(ClientWidget(dialog)) {
    client_->installEventFilter(this);
}

QWidget* DialogLayout::make(const DialogControl& control, HINSTANCE module) {
    const DWORD style =
        (control.style | (std::exchange(beginsGroup_, false) ? WS_GROUP : 0)) & ~(folding_ ? WS_VISIBLE : 0);
    const HWND window = CreateWindowEx(0, control.className, control.text, style, 0, 0, 0, 0, dialog_,
                                       ChildId(control.id), module, nullptr);
    const WindowObject* object = FindWindowObject(window);
    if (!object) return nullptr;
    QWidget* client = object->client;
    if (!(style & WS_VISIBLE)) object->frame->hide();  // or the layout shows it
    if (object->isPlain()) {
        object->frame->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        // Who is pressed takes the focus by himself: he may scroll for it, and has to know first what was
        // hit.
        if (control.style & WS_TABSTOP) client->setFocusPolicy(Qt::TabFocus);
    } else if (!(control.style & WS_TABSTOP) && (client->focusPolicy() & Qt::TabFocus)) {
        client->setFocusPolicy(Qt::ClickFocus);
    }
    return object->frame;
}

void DialogLayout::add(QGridLayout& grid, const DialogControl& control, QWidget& widget) {
    // A control that comes and goes leaves its place to no other.
    QSizePolicy policy = widget.sizePolicy();
    policy.setRetainSizeWhenHidden(!folding_);
    widget.setSizePolicy(policy);
    Qt::Alignment alignment;
    if (control.tight) alignment = Qt::AlignLeft | Qt::AlignVCenter;
    if (control.className == UPDOWN_CLASS) {
        // Inside the field that it counts in, which has the same cell.
        alignment = Qt::AlignRight;
        widget.raise();
    }
    grid.addWidget(&widget, control.row, control.column, control.rows, control.columns, alignment);
    rooms_.push_back({&widget, control.characters, control.lines, control.tight, control.narrow});
}

bool DialogLayout::addContent(QGridLayout& grid, const DialogControl& control, QWidget* box,
                              HINSTANCE module) {
    auto* inner = new QGridLayout;
    grid.addLayout(inner, control.row, control.column, control.rows, control.columns);
    const int tallBefore = tallControls_;
    if (!fill(*inner, {control.content, control.contentCount}, module)) return false;
    const bool isLow = tallControls_ == tallBefore;
    if (!box) {
        // It takes no height from the lists around it.
        if (isLow) grid.setAlignment(inner, Qt::AlignTop);
        return true;
    }
    if (isLow) KeepTogether(*inner);
    box->lower();
    groups_.push_back({box, inner});
    // Radio buttons behind the box are none of those in it.
    beginsGroup_ = true;
    return true;
}

bool DialogLayout::fill(QGridLayout& grid, std::span<const DialogControl> controls, HINSTANCE module) {
    grid.setSpacing(kSpacing);
    QWidget* label = nullptr;  // of what follows
    // The table's order is the order of Tab.
    for (const DialogControl& control : controls) {
        const bool outer = std::exchange(folding_, folding_ || control.folded);
        QWidget* widget = nullptr;
        if (!control.className.empty()) {
            widget = make(control, module);
            if (!widget) return false;
            add(grid, control, *widget);
            if (IsTall(*widget) && !control.content) {
                ++tallControls_;
                // One that keeps its size would otherwise cover what lies beside it.
                if (QLayoutItem* const item = label ? grid.itemAt(grid.indexOf(label)) : nullptr)
                    item->setAlignment((item->alignment() & Qt::AlignHorizontal_Mask) | Qt::AlignTop);
            }
            label = dynamic_cast<StaticControl*>(widget);
        }
        if (control.content && !addContent(grid, control, widget, module)) return false;
        folding_ = outer;
    }
    return true;
}

bool DialogLayout::addButtons(const DialogTemplate& dialogTemplate, HINSTANCE module, QBoxLayout& buttons) {
    buttons.setSpacing(kSpacing);
    if (dialogTemplate.buttonsAt == DialogButtons::Bottom) buttons.addStretch(1);
    for (const DialogControl& control : dialogTemplate.buttons) {
        QWidget* button = make(control, module);
        if (!button) return false;
        buttons.addWidget(button);
        buttons_.push_back(button);
    }
    if (dialogTemplate.buttonsAt == DialogButtons::Right) buttons.addStretch(1);
    return true;
}

bool DialogLayout::build(const DialogTemplate& dialogTemplate, HINSTANCE module) {
    grid_ = new DialogGrid(dialog_, client_);
    grid_->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    grid_->setSpacing(kMargin);
    auto* content = new QGridLayout;
    grid_->addLayout(content, 0, 0);
    if (!fill(*content, dialogTemplate.controls, module)) return false;
    if (!tallControls_) KeepTogether(*content);
    if (!dialogTemplate.buttons.empty()) {
        const bool right = dialogTemplate.buttonsAt == DialogButtons::Right;
        auto* buttons = new QBoxLayout(right ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight);
        grid_->addLayout(buttons, right ? 0 : 1, right ? 1 : 0);
        if (!addButtons(dialogTemplate, module, *buttons)) return false;
    }
    grid_->setColumnStretch(0, 1);
    grid_->setRowStretch(0, 1);
    measure();
    fit();
    return true;
}

void DialogLayout::measure() {
    for (const Room& room : rooms_) {
        if (!room.widget) continue;
        const QFontMetrics metrics = room.widget->fontMetrics();
        const int width =
            room.characters > 0 ? room.characters * metrics.averageCharWidth() + 2 * kSpacing : 0;
        const int height = room.lines > 0 ? room.lines * metrics.lineSpacing() + kSpacing : 0;
        room.widget->setMinimumSize(width, height);
        auto* label = dynamic_cast<StaticControl*>(room.widget.data());
        if (label && room.characters > 0) label->setLineCharacters(room.characters);
        if ((room.tight || room.narrow) && width > 0) room.widget->setMaximumWidth(width);
        if (room.tight && height > 0) room.widget->setMaximumHeight(height);
    }
    spaceRows(kSpacing);
    int widest = 0;
    for (const QPointer<QWidget>& button : buttons_) {
        if (!button) continue;
        const int padding = 2 * button->fontMetrics().averageCharWidth();
        widest = std::max(widest, button->sizeHint().width() + padding);
    }
    for (const QPointer<QWidget>& button : buttons_)
        if (button) button->setMinimumWidth(widest);
    keepOnScreen();
}

void DialogLayout::spaceRows(int spacing) {
    SetRowSpacing(*grid_->itemAt(0)->layout(), spacing);
    for (const Group& group : groups_)
        if (const auto* box = qobject_cast<QGroupBox*>(group.box))
            group.content->setContentsMargins(GroupMargins(*box, spacing));
}

// On a small screen lists and the like give way, or else the rows, so that the buttons stay in sight.
void DialogLayout::keepOnScreen() {
    const WindowObject* dialog = FindWindowObject(dialog_);
    if (!dialog) return;        // it is only still to be deleted
    constexpr int kSteps = 12;  // to about a quarter
    QSize most = RoomOnScreen(*client_);
    if (dialog->isChild()) most -= AroundPage(*client_);
    for (int step = 0; step < kSteps; ++step) {
        grid_->activate();
        const QSize least = grid_->totalMinimumSize();
        const bool isWide = least.width() > most.width(), isHigh = least.height() > most.height();
        if (!isWide && !isHigh) return;
        for (const Room& room : rooms_) {
            if (!room.widget || (room.lines < 2 && !IsTall(*room.widget))) continue;
            const QSize size = room.widget->minimumSize();
            room.widget->setMinimumSize(size.width() * (isWide ? 9 : 10) / 10,
                                        size.height() * (isHigh ? 9 : 10) / 10);
        }
        grid_->invalidate();
    }
    if (grid_->totalMinimumSize().height() > most.height()) spaceRows(kLeastSpacing);
}

void DialogLayout::fit() {
    const WindowObject* dialog = FindWindowObject(dialog_);
    if (!dialog || !grid_ || grid_->isCallers()) return;
    QWidget& frame = *dialog->frame;
    const bool opening = !frame.isVisible() && !dialog->isChild();
    grid_->activate();  // inner grids forget sizes that no longer hold
    const QSize least = grid_->totalMinimumSize();
    const QSize most = RoomOnScreen(frame);
    const QSize hint = grid_->totalSizeHint();
    const int width =
        std::max({least.width(), frame.width(), opening ? std::min(hint.width(), most.width()) : 0});
    // Texts in several lines need less height in a wide dialog.
    const bool wraps = grid_->hasHeightForWidth();
    const int leastHeight = wraps ? grid_->totalMinimumHeightForWidth(width) : least.height();
    const int wanted = wraps ? grid_->totalHeightForWidth(width) : hint.height();
    frame.setMinimumSize(least.width(), leastHeight);
    frame.resize(width,
                 std::max({frame.height(), leastHeight, opening ? std::min(wanted, most.height()) : 0}));
    grid_->activate();
}

bool DialogLayout::share(QWidget& placeholder, QWidget& window) {
    QGridLayout* grid = grid_ ? GridOf(grid_, placeholder) : nullptr;
    if (!grid) return false;
    int row = 0;
    int column = 0;
    int rows = 1;
    int columns = 1;
    grid->getItemPosition(grid->indexOf(&placeholder), &row, &column, &rows, &columns);
    grid->addWidget(&window, row, column, rows, columns);
    return true;
}

bool DialogLayout::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::FontChange) measure();
    // A narrower dialog breaks its texts into more lines.
    if (event->type() == QEvent::LayoutRequest || event->type() == QEvent::Resize) fit();
    return false;
}

}  // namespace win32
