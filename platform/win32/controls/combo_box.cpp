#include "win32/controls/combo_box.h"

#include <QAbstractItemView>
#include <QCoreApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScrollBar>
#include <QStylePainter>
#include <algorithm>

namespace win32 {
namespace {

constexpr int kLeastCharacters = 8;
constexpr int kMostCharacters = 36;
constexpr int kMeasuredRows = 100;

bool IsOwnerDrawn(DWORD style) {
    return (style & (CBS_OWNERDRAWFIXED | CBS_OWNERDRAWVARIABLE)) != 0;
}

}  // namespace

ComboBox::ComboBox(const CREATESTRUCT& create, QWidget* parent)
    : QComboBox(parent),
      items_(*model(), {(create.style & CBS_SORT) != 0,
                        !IsOwnerDrawn(create.style) || (create.style & CBS_HASSTRINGS)}),
      isOwnerDrawn_(IsOwnerDrawn(create.style)) {
    // Room that is left over goes to fields, not to the labels before them.
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setInsertPolicy(NoInsert);
    // Qt's own way of fitting the rows takes the box out of its layout.
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(kLeastCharacters);
    setIconSize(QSize(1, 1));
    // Without a text to show instead, the first row would choose itself.
    setPlaceholderText(QStringLiteral(" "));
    if ((create.style & CBS_DROPDOWNLIST) == CBS_DROPDOWN) {
        setEditable(true);
        setCompleter(nullptr);
        QObject::connect(lineEdit(), &QLineEdit::textEdited, this, [this] {
            settle();
            reportCommand(CBN_EDITCHANGE);
        });
    }
    if (isOwnerDrawn_) setItemDelegate(new OwnerItemDelegate(ODT_COMBOBOX, *this));
    QObject::connect(this, &QComboBox::activated, this, &ComboBox::reportChoice);
}

void ComboBox::created() {
    if (lineEdit()) WatchPart(handle(), lineEdit());
}

QSize ComboBox::sizeHint() const {
    const QFontMetrics metrics = fontMetrics();
    int widest = 0;
    for (int row = 0; row < std::min(count(), kMeasuredRows); ++row)
        widest = std::max(widest, metrics.horizontalAdvance(itemText(row)));
    const int room = std::min(widest, kMostCharacters * metrics.averageCharWidth());
    const QSize least = QComboBox::sizeHint();
    const int frame = least.width() - kLeastCharacters * metrics.horizontalAdvance(QLatin1Char('X'));
    return {std::max(least.width(), room + frame), least.height()};
}

QSize ComboBox::minimumSizeHint() const {
    return sizeHint();
}

void ComboBox::setText(const QString& text) {
    if (isEditable()) setEditText(text);
    settle();
}

void ComboBox::settle() {
    settledRow_ = currentIndex();
    settledText_ = currentText();
}

void ComboBox::reportChoice() {
    if (currentIndex() == settledRow_ && currentText() == settledText_) return;
    settle();
    reportCommand(CBN_SELCHANGE);
}

void ComboBox::showPopup() {
    dropped_ = true;
    reportCommand(CBN_DROPDOWN);
    const int rows = view()->sizeHintForColumn(0) + view()->verticalScrollBar()->sizeHint().width();
    view()->setMinimumWidth(std::max(width(), rows));
    view()->installEventFilter(this);
    QComboBox::showPopup();
    // Qt marks the row that was chosen last, whatever was typed since, also where the list's taking the keys
    // has chosen what was typed. Without one, Down would leave out the first.
    const bool isChosen = currentIndex() >= 0 && currentText() == itemText(currentIndex());
    const int row = isChosen ? currentIndex() : findText(currentText());
    view()->setCurrentIndex(model()->index(row, modelColumn()));
}

void ComboBox::hidePopup() {
    QComboBox::hidePopup();
    if (std::exchange(dropped_, false)) reportCommand(CBN_CLOSEUP);
}

// Tab takes the marked row of an open list, as Enter does, and goes on from the box. Where none is marked,
// the typed text stays.
bool ComboBox::eventFilter(QObject* watched, QEvent* event) {
    const auto* const key =
        dropped_ && event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
    const bool goesOn = key && (key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab);
    const bool ends = goesOn || (key && (key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter));
    const bool isMarked = ends && view()->selectionModel()->hasSelection();
    if (!ends || (isMarked && !goesOn)) return QComboBox::eventFilter(watched, event);
    if (goesOn) QCoreApplication::postEvent(this, key->clone());
    if (isMarked) {
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(watched, &enter);
    }
    hidePopup();
    return true;
}

LRESULT ComboBox::choose(int row) {
    const bool exists = items_.has(row);
    setCurrentIndex(exists ? row : -1);
    return exists ? row : CB_ERR;
}

void ComboBox::limit(int characters) {
    if (lineEdit()) lineEdit()->setMaxLength(characters > 0 ? characters : 32767);
}

std::optional<LRESULT> ComboBox::answerItems(UINT message, WPARAM wParam, LPARAM lParam) {
    const int row = static_cast<int>(wParam);
    switch (message) {
        case CB_ADDSTRING:
            return items_.add(lParam);
        case CB_INSERTSTRING:
            return items_.insert(row, lParam);
        case CB_DELETESTRING:
            return items_.remove(row);
        case CB_RESETCONTENT:
            items_.clear();
            return 0;
        case CB_GETCOUNT:
            return items_.count();
        case CB_GETLBTEXT:
            return items_.text(row, lParam);
        case CB_GETLBTEXTLEN:
            return items_.text(row, 0);
        case CB_GETITEMDATA:
            return items_.data(row);
        case CB_SETITEMDATA:
            return items_.setData(row, lParam);
        case CB_FINDSTRING:
            return items_.find(row, lParam, false);
        case CB_FINDSTRINGEXACT:
            return items_.find(row, lParam, true);
        case CB_SELECTSTRING: {
            const LRESULT found = items_.find(row, lParam, false);
            return found == CB_ERR ? CB_ERR : choose(static_cast<int>(found));
        }
        case CB_SETCURSEL:
            return choose(row);
        case CB_GETCURSEL:
            return currentIndex();
        default:
            return std::nullopt;
    }
}

std::optional<LRESULT> ComboBox::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (const std::optional<LRESULT> answered = answerItems(message, wParam, lParam)) {
        settle();
        updateGeometry();
        return answered;
    }
    switch (message) {
        case CB_LIMITTEXT:
            limit(static_cast<int>(wParam));
            return TRUE;
        case CB_SHOWDROPDOWN:
            wParam ? showPopup() : hidePopup();
            return TRUE;
        case CB_GETDROPPEDSTATE:
            return dropped_;
        case EM_SETSEL:
            if (lineEdit()) lineEdit()->selectAll();
            return lineEdit() != nullptr;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        default:
            return std::nullopt;
    }
}

void ComboBox::paintEvent(QPaintEvent* event) {
    if (!isOwnerDrawn_ || currentIndex() < 0) return QComboBox::paintEvent(event);
    QStylePainter painter(this);
    QStyleOptionComboBox option;
    initStyleOption(&option);
    painter.drawComplexControl(QStyle::CC_ComboBox, option);

    DRAWITEMSTRUCT item;
    item.CtlType = ODT_COMBOBOX;
    item.itemID = static_cast<UINT>(currentIndex());
    item.itemState = ODS_COMBOBOXEDIT | (isEnabled() ? 0 : ODS_DISABLED) | (hasFocus() ? ODS_FOCUS : 0);
    item.hwndItem = handle();
    item.itemData = static_cast<std::uintptr_t>(items_.data(currentIndex()));
    const QRect field =
        style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, this);
    DrawOwnerItem(painter, field.adjusted(1, 1, -1, -1), item);
}

void ComboBox::focusChanged(bool gained) {
    reportCommand(gained ? CBN_SETFOCUS : CBN_KILLFOCUS);
}

}  // namespace win32
