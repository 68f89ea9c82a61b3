// "LISTBOX"
#pragma once

#include <QListWidget>

#include "win32/controls/choice_items.h"

namespace win32 {

class ListBox final : public QListWidget, public Control {
  public:
    ListBox(const CREATESTRUCT& create, QWidget* parent);

    QSize sizeHint() const override;
    void chooseByEnter() { choosesByEnter_ = true; }

  protected:
    void created() override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void focusChanged(bool gained) override;
    void updateGeometries() override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& index,
                                                         const QEvent* event) const override;

  private:
    bool isMultiple() const { return selectionMode() != SingleSelection; }
    LRESULT choose(int row);
    LRESULT select(bool selected, int row);
    void reportSelection();

    DWORD style_;
    ChoiceItems items_;
    int reports_ = 0;
    bool choosesByEnter_ = false;
    bool isOnTheWay_ = false;  // to the row that the person means
};

}  // namespace win32
