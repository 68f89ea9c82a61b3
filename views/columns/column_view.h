// The view of the columns that the object's table has: their types, first values and validation. Columns can
// be dragged from it onto the layout.
#pragma once

#include "dialogs/columns/column_rows.h"
#include "views/grid_view.h"

class CKXWS_ColumnSpecificationView final : public CKXWS_GridView, public IKX_DropTarget {
  public:
    CKXWS_ColumnSpecificationView(std::shared_ptr<KXServiceRegistry> registry,
                                  std::shared_ptr<IVS_ViewSite> site);

    // What was dragged out can be taken back: dropped here it does nothing.
    unsigned DragEnter(const KXDragData& data, POINT point) override { return DragOver(data, point); }
    unsigned DragOver(const KXDragData& data, POINT point) override;
    void DragLeave() override {}
    unsigned Drop(const KXDragData&, POINT) override { return KXDROP_NONE; }

  protected:
    void onCreate() override;
    void onDestroy() override;
    void followDesign() override;
    void fitGrid() override { FitColumns(); }
    void gridNotified(unsigned notification) override;
    bool canRun(unsigned command) const override;
    void run(unsigned command) override;
    unsigned contextMenu() const override;

  private:
    struct Cell {
        long row = 0;
        PZV_COLUMNCELL column = PZVCELL_NAME;
    };

    void BuildGrid(const std::string& objectName);
    void FitColumns();
    void showRows();
    // The columns come from a SELECT: they can't be added, deleted or called otherwise here.
    bool isSelected() const;

    Cell currentCell() const;
    const PZV_COLUMNROW& rowOf(Cell cell) const { return rows_.at(static_cast<std::size_t>(cell.row) - 1); }
    bool accepts(Cell cell, std::string text);
    bool acceptsName(PZV_COLUMNCELL column, int number, const std::string& text);
    bool acceptsInitial(const PZV_COLUMNROW& row, const std::string& text);
    bool acceptsExpression(PZV_COLUMNCELL column, std::string& text);
    void ApplyCellEdit(Cell cell);
    void editExpression();
    void InsertColumnDefinition(long beforeRow);
    void DeleteColumnDefinition();

    void armDrag();
    void dragIfMoved();

    std::string shownObject_;
    PZV_DESIGNSOURCE shownDesign_;
    std::vector<PZV_COLUMNROW> rows_;
    Cell edited_;
    bool isAsking_ = false;  // over a message the focus goes, and the entry waits
    int draggedColumn_ = 0;  // 0: none is pressed that could be dragged
    POINT pressedAt_{};
};

// Null when its window can't be made.
std::shared_ptr<IVS_ViewWindow> KXWS_CreateColumnSpecificationView(
    std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site, HWND parent);
