// Selecting all rows of a list, every other one, and one again, beside a tree that does the same.
#include <QApplication>
#include <QTreeWidget>
#include <cstdio>

#include "timing.h"
#include "win32/win32.h"

namespace {

constexpr int kRounds = 5;

std::vector<std::vector<int>> Selections(int rows) {
    std::vector<int> all, every;
    for (int row = 0; row < rows; ++row) {
        all.push_back(row);
        if (row % 2) every.push_back(row);
    }
    return {all, every, {rows / 2}};
}

double SelectInList(HWND list, const std::vector<int>& rows) {
    return Milliseconds([&] {
        SendMessage(list, LVM_SETSELECTEDROWS, 0, reinterpret_cast<LPARAM>(&rows));
        PumpMessages();
    });
}

double SelectInTree(QTreeWidget& tree, const std::vector<int>& rows) {
    return Milliseconds([&] {
        QItemSelection selection;
        for (const int row : rows) {
            const QModelIndex index = tree.model()->index(row, 0);
            selection.append({index, index});
        }
        tree.selectionModel()->select(selection,
                                      QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
        PumpMessages();
    });
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    std::printf("%8s %8s %12s %12s %8s\n", "rows", "chosen", "list ms", "tree ms", "ratio");
    for (const int rows : Sizes({1000, 4000, 16000})) {
        const HWND list = CreateWindowEx(0, WC_LISTVIEW, "", WS_POPUP | WS_VISIBLE | LVS_REPORT, 0, 0, 300,
                                         700, nullptr, nullptr, nullptr, nullptr);
        LVCOLUMN column;
        column.mask = LVCF_TEXT | LVCF_WIDTH;
        column.pszText = "Name";
        column.cx = 200;
        SendMessage(list, LVM_INSERTCOLUMN, 0, reinterpret_cast<LPARAM>(&column));
        QTreeWidget tree;
        tree.setSelectionMode(QAbstractItemView::ExtendedSelection);
        tree.setUniformRowHeights(true);
        tree.resize(300, 700);
        tree.show();
        for (int row = 0; row < rows; ++row) {
            LVITEM item;
            item.mask = LVIF_TEXT;
            item.iItem = row;
            item.pszText = "row " + std::to_string(row);
            SendMessage(list, LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
            tree.addTopLevelItem(new QTreeWidgetItem({QString::fromStdString(item.pszText)}));
        }
        for (const std::vector<int>& chosen : Selections(rows)) {
            double ours = SelectInList(list, chosen);
            double peer = SelectInTree(tree, chosen);
            for (int round = 1; round < kRounds; ++round) {
                SelectInList(list, {});
                SelectInTree(tree, {});
                ours = std::min(ours, SelectInList(list, chosen));
                peer = std::min(peer, SelectInTree(tree, chosen));
            }
            std::printf("%8d %8zu %12.2f %12.2f %8.2f\n", rows, chosen.size(), ours, peer, ours / peer);
        }
        DestroyWindow(list);
    }
}
