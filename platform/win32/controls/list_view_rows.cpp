/*
 * Stores the rows and columns of a list as a Qt table model. Callers pass LVITEM and LVCOLUMN
 * structures, whose masks decide which parts of a row are written or read, and Qt views fetch the
 * result through data and headerData. Each change to the rows or columns is announced by the
 * matching Qt signals, without which attached views would keep stale indexes. A row's texts are
 * stored independently of the columns and may be fewer, so readers check the length first.
 */
#include "win32/controls/list_view_rows.h"

#include <algorithm>
#include <numeric>

#include "win32/controls/image_list.h"

namespace win32 {

int ListRows::rowCount(const QModelIndex& parent) const {
    // The table is flat: a valid parent is a cell, and cells have no children.
    return parent.isValid() ? 0 : static_cast<int>(rows_.size());
}

int ListRows::columnCount(const QModelIndex& parent) const {
    // Lists and icons have no columns of the caller's, but a text.
    return parent.isValid() ? 0 : std::max(static_cast<int>(columns_.size()), 1);
}

QVariant ListRows::data(const QModelIndex& index, int role) const {
    if (!index.isValid()) return {};  // which Qt asks for, too
    const Row& row = rows_[static_cast<std::size_t>(index.row())];
    const auto column = static_cast<std::size_t>(index.column());
    // Texts that were never set read as empty: a row with one text under three columns shows
    // nothing in the last two.
    if (role == Qt::DisplayRole) return column < row.texts.size() ? row.texts[column] : QString();
    if (role == Qt::DecorationRole && column == 0) {
        const QImage image = ImageOf(images_, row.image);
        // An invalid QVariant tells the view that there is no picture, which an icon made from a
        // null image would not.
        return image.isNull() ? QVariant() : ItemIcon(image);
    }
    if (role == Qt::TextAlignmentRole && column < columns_.size())
        return headerData(index.column(), Qt::Horizontal, role);
    return {};
}

QVariant ListRows::headerData(int section, Qt::Orientation orientation, int role) const {
    // A negative section becomes a huge unsigned number, so the one comparison below rejects both
    // ends of the range.
    const auto place = static_cast<std::size_t>(section);
    if (orientation != Qt::Horizontal || place >= columns_.size()) return {};
    if (role == Qt::DisplayRole) return columns_[place].title;
    if (role != Qt::TextAlignmentRole) return {};
    const int format = columns_[place].format;
    const Qt::Alignment sideways = format == LVCFMT_RIGHT    ? Qt::AlignRight
                                   : format == LVCFMT_CENTER ? Qt::AlignHCenter
                                                             : Qt::AlignLeft;
    return QVariant::fromValue(sideways | Qt::AlignVCenter);
}

// The place must already lie between 0 and the number of columns, since it goes unchecked into the
// iterator arithmetic.
void ListRows::insertColumn(int place, const LVCOLUMN& column) {
    beginResetModel();
    columns_.insert(columns_.begin() + place, {QString::fromStdString(column.pszText), column.fmt});
    // Texts from this place on move right with their columns: {a, b} with a column put in at 1
    // becomes {a, empty, b}. The new column is already counted here, so a size of 1 means it is
    // the first; the texts then stay where they are and the text shown so far becomes that
    // column's.
    for (Row& row : rows_)
        if (place < static_cast<int>(row.texts.size()) && columns_.size() > 1)
            row.texts.insert(row.texts.begin() + place, QString());
    endResetModel();
}

bool ListRows::removeColumn(int place) {
    if (place < 0 || place >= static_cast<int>(columns_.size())) return false;
    beginResetModel();
    columns_.erase(columns_.begin() + place);
    // The column's texts go too, or those to the right would appear under the wrong titles.
    // Shorter rows have nothing to remove.
    for (Row& row : rows_)
        if (place < static_cast<int>(row.texts.size())) row.texts.erase(row.texts.begin() + place);
    endResetModel();
    return true;
}

// Changes only what the mask names, so assign can replace a picture and leave text and parameter
// alone. Texts grow on demand: sub-item 2 on an empty row makes three texts, the first two empty.
void ListRows::fill(Row& row, const LVITEM& item) {
    if ((item.mask & LVIF_TEXT) && item.iSubItem >= 0) {
        const auto column = static_cast<std::size_t>(item.iSubItem);
        if (row.texts.size() <= column) row.texts.resize(column + 1);
        row.texts[column] = QString::fromStdString(item.pszText);
    }
    if (item.mask & LVIF_IMAGE) row.image = item.iImage;
    if (item.mask & LVIF_PARAM) row.parameter = item.lParam;
}

int ListRows::insert(const LVITEM& item) {
    // A place past the end appends: item 999 in a list of five rows lands at 5. Callers must go by
    // the returned place, not the one they asked for.
    const int place = std::clamp(item.iItem, 0, rowCount());
    Row row;
    fill(row, item);
    beginInsertRows({}, place, place);
    rows_.insert(rows_.begin() + place, std::move(row));
    endInsertRows();
    return place;
}

bool ListRows::remove(int row) {
    if (!has(row)) return false;
    beginRemoveRows({}, row, row);
    rows_.erase(rows_.begin() + row);
    endRemoveRows();
    return true;
}

void ListRows::clear() {
    beginResetModel();
    rows_.clear();
    endResetModel();
}

bool ListRows::assign(const LVITEM& item) {
    if (!has(item.iItem)) return false;
    fill(rows_[static_cast<std::size_t>(item.iItem)], item);
    emit dataChanged(index(item.iItem, 0), index(item.iItem, columnCount() - 1));
    return true;
}

// Fills in only the masked parts and leaves the others as the caller set them. A sub-item without
// a text, even a negative one, yields an empty string.
bool ListRows::read(LVITEM& item) const {
    if (!has(item.iItem)) return false;
    const Row& row = rows_[static_cast<std::size_t>(item.iItem)];
    if (item.mask & LVIF_TEXT) {
        const auto column = static_cast<std::size_t>(item.iSubItem);
        item.pszText = column < row.texts.size() ? row.texts[column].toStdString() : std::string();
    }
    if (item.mask & LVIF_IMAGE) item.iImage = row.image;
    if (item.mask & LVIF_PARAM) item.lParam = row.parameter;
    return true;
}

// Sorts row numbers first and moves the rows afterwards, so the comparison can look up parameters
// in an unchanged rows_. The callback gets the two rows' parameters, not their numbers, and equal
// rows keep their order.
void ListRows::sort(PFNLVCOMPARE compare, LPARAM parameter) {
    emit layoutAboutToBeChanged({}, VerticalSortHint);
    std::vector<std::size_t> order(rows_.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    std::ranges::stable_sort(order, [&](std::size_t a, std::size_t b) {
        return compare(rows_[a].parameter, rows_[b].parameter, parameter) < 0;
    });
    std::vector<Row> sorted;
    std::vector<int> newPlace(rows_.size());
    sorted.reserve(rows_.size());
    for (const std::size_t old : order) {
        // Inverts the order: if it is {2, 0, 1}, then newPlace is {1, 2, 0}, so old row 0 is now
        // found at 1.
        newPlace[old] = static_cast<int>(sorted.size());
        sorted.push_back(std::move(rows_[old]));
    }
    rows_ = std::move(sorted);
    // What is selected stays so at its new place.
    const QModelIndexList before = persistentIndexList();
    QModelIndexList after;
    for (const QModelIndex& old : before)
        after.append(index(newPlace[static_cast<std::size_t>(old.row())], old.column()));
    // Must come between the two layout signals: views and selections save persistent indexes on
    // the first and use them again after the second.
    changePersistentIndexList(before, after);
    emit layoutChanged({}, VerticalSortHint);
}

void ListRows::setImages(HIMAGELIST images) {
    images_ = images;
    // Only column 0 has pictures, so only it is announced. An empty list has no last row to name.
    if (!rows_.empty()) emit dataChanged(index(0, 0), index(rowCount() - 1, 0), {Qt::DecorationRole});
}

}  // namespace win32
