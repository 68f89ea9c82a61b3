// The rows of list boxes and combo boxes: a text or, where the parent paints them, a word; and one word of
// the caller's for each.
#pragma once

#include <QAbstractItemModel>
#include <QStyledItemDelegate>

#include "win32/controls/control.h"

namespace win32 {

class ChoiceItems {
  public:
    static constexpr int kDataRole = Qt::UserRole + 1;

    struct Options {
        bool sorted = false;
        // False: what is added is the item's word, not a text.
        bool hasTexts = true;
    };
    ChoiceItems(QAbstractItemModel& model, Options options) : model_(model), options_(options) {}

    // Answer the row, or -1.
    LRESULT add(LPARAM item);
    LRESULT insert(int row, LPARAM item);
    // How many rows are left, or -1.
    LRESULT remove(int row);
    void clear() { model_.removeRows(0, model_.rowCount()); }
    int count() const { return model_.rowCount(); }
    bool has(int row) const { return row >= 0 && row < count(); }
    LRESULT text(int row, LPARAM target) const;
    LRESULT data(int row) const;
    LRESULT setData(int row, LPARAM data);
    // Case doesn't count. Begins after `after` and wraps round; `whole`, or only the beginning.
    LRESULT find(int after, LPARAM text, bool whole) const;

  private:
    QString textAt(int row) const;
    int sortedPlace(const QString& text) const;

    QAbstractItemModel& model_;
    Options options_;
};

// Lets the parent paint the items of a list.
class OwnerItemDelegate final : public QStyledItemDelegate {
  public:
    OwnerItemDelegate(UINT controlType, QWidget& control)
        : QStyledItemDelegate(&control), type_(controlType), control_(control) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;

  private:
    UINT type_;
    QWidget& control_;
};

}  // namespace win32
