#include "win32/controls/choice_items.h"

namespace win32 {

QString ChoiceItems::textAt(int row) const {
    return model_.index(row, 0).data(Qt::DisplayRole).toString();
}

int ChoiceItems::sortedPlace(const QString& text) const {
    int low = 0;
    int high = count();
    while (low < high) {
        const int middle = (low + high) / 2;
        if (textAt(middle).compare(text, Qt::CaseInsensitive) <= 0)
            low = middle + 1;
        else
            high = middle;
    }
    return low;
}

LRESULT ChoiceItems::add(LPARAM item) {
    return insert(options_.sorted && options_.hasTexts ? sortedPlace(TextIn(item)) : count(), item);
}

LRESULT ChoiceItems::insert(int row, LPARAM item) {
    if (row == -1) row = count();
    if (row < 0 || row > count() || !model_.insertRow(row)) return -1;
    const QModelIndex index = model_.index(row, 0);
    if (options_.hasTexts)
        model_.setData(index, TextIn(item), Qt::DisplayRole);
    else
        model_.setData(index, QVariant::fromValue<qlonglong>(item), kDataRole);
    return row;
}

LRESULT ChoiceItems::remove(int row) {
    if (!has(row)) return -1;
    model_.removeRow(row);
    return count();
}

LRESULT ChoiceItems::text(int row, LPARAM target) const {
    return has(row) ? TextOut(textAt(row), target) : -1;
}

LRESULT ChoiceItems::data(int row) const {
    return has(row) ? static_cast<LRESULT>(model_.index(row, 0).data(kDataRole).toLongLong()) : -1;
}

LRESULT ChoiceItems::setData(int row, LPARAM data) {
    if (!has(row)) return -1;
    model_.setData(model_.index(row, 0), QVariant::fromValue<qlonglong>(data), kDataRole);
    return 0;
}

LRESULT ChoiceItems::find(int after, LPARAM text, bool whole) const {
    const QString wanted = TextIn(text);
    const int start = has(after) ? after + 1 : 0;
    for (int step = 0; step < count(); ++step) {
        const int row = (start + step) % count();
        const QString candidate = textAt(row);
        const bool fits = whole ? candidate.compare(wanted, Qt::CaseInsensitive) == 0
                                : candidate.startsWith(wanted, Qt::CaseInsensitive);
        if (fits) return row;
    }
    return -1;
}

void OwnerItemDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option,
                              const QModelIndex& index) const {
    DRAWITEMSTRUCT item;
    item.CtlType = type_;
    item.itemID = static_cast<UINT>(index.row());
    item.itemState = (option.state & QStyle::State_Selected ? ODS_SELECTED : 0) |
                     (option.state & QStyle::State_Enabled ? 0 : ODS_DISABLED) |
                     (option.state & QStyle::State_HasFocus ? ODS_FOCUS : 0);
    item.hwndItem = WindowOfWidget(&control_);
    item.itemData = static_cast<std::uintptr_t>(index.data(ChoiceItems::kDataRole).toLongLong());
    DrawOwnerItem(*painter, option.rect, item);
}

QSize OwnerItemDelegate::sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const {
    MEASUREITEMSTRUCT item;
    item.CtlType = type_;
    item.itemID = static_cast<UINT>(index.row());
    item.itemHeight = static_cast<UINT>(option.fontMetrics.height() + 4);
    item.itemData = static_cast<std::uintptr_t>(index.data(ChoiceItems::kDataRole).toLongLong());
    return {QStyledItemDelegate::sizeHint(option, index).width(),
            MeasureOwnerItem(item, WindowOfWidget(&control_))};
}

}  // namespace win32
