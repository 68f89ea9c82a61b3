// The rows and columns behind a list view.
#pragma once

#include <QAbstractTableModel>
#include <vector>

#include "win32/controls/control.h"

namespace win32 {

// Keeps the data apart from the widgets, so several views can show the same rows and selection is
// left to them.
class ListRows final : public QAbstractTableModel {
  public:
    using QAbstractTableModel::QAbstractTableModel;

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

    bool has(int row) const { return row >= 0 && row < rowCount(); }
    // Doesn't check the row: has(row) must be true before the call.
    LPARAM parameter(int row) const { return rows_[static_cast<std::size_t>(row)].parameter; }

    void insertColumn(int place, const LVCOLUMN& column);
    bool removeColumn(int place);
    int insert(const LVITEM& item);
    bool remove(int row);
    void clear();
    bool assign(const LVITEM& item);
    bool read(LVITEM& item) const;
    void sort(PFNLVCOMPARE compare, LPARAM parameter);
    // Pictures of the rows, by the row's number in it.
    void setImages(HIMAGELIST images);

  private:
    struct Row {
        // Indexed by column, but not kept at the same length as columns_; a missing entry counts
        // as empty.
        std::vector<QString> texts;
        // Stays at -1 until an item with LVIF_IMAGE sets it.
        int image = -1;
        // What sort hands to the comparison; rows inserted without LVIF_PARAM all share 0.
        LPARAM parameter = 0;
    };
    struct Column {
        QString title;
        int format = LVCFMT_LEFT;
    };
    void fill(Row& row, const LVITEM& item);

    std::vector<Row> rows_;
    std::vector<Column> columns_;
    HIMAGELIST images_ = nullptr;
};

}  // namespace win32
