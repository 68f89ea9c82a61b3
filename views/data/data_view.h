// The view of the rows that the object keeps with its design. Each change there is a change of the design.
#pragma once

#include "views/data/data_grid.h"
#include "views/grid_view.h"
#include "views/preview/running.h"

class CKXWS_DataView final : public CKXWS_GridView {
  public:
    CKXWS_DataView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site);

    HRESULT QueryClose() override;
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    void onCreate() override;
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void followDesign() override;
    void gridNotified(unsigned notification) override;
    bool canRun(unsigned command) const override;
    void run(unsigned command) override;
    unsigned contextMenu() const override;
    bool isChecked(unsigned command) const override;
    unsigned typedStepText() const override { return texts::kDataItemChangeStep; }

  private:
    PZV_COMPILED makeObject() const;
    void BuildGrid();
    void showRows();
    // What the grid shows, as the source writes it.
    // Nothing: the person cancelled it, or it ended in the middle of a later change.
    std::optional<std::string> rowsInGrid();
    // False when the design has these rows already.
    bool StoreRows(unsigned stepTextId);

    void insertRow(long before);
    void Retrieve();
    void shareRows();
    void endSharing();
    bool mayClose() const;

    PZV_DATAGRID shown_;
    PZV_DESIGNSOURCE shownDesign_;
    std::string designRows_;  // that the grid shows, as the design has them
    std::string gridRows_;    // the same, as the grid tells them
    unsigned readings_ = 0;   // of the grid's rows, so far
    bool sharing_ = false;    // with the preview
    PZVT_RUNWINDOW run_;      // while rows are retrieved into the grid
};

// Null when its window can't be made.
std::shared_ptr<IVS_ViewWindow> KXWS_CreateDataView(std::shared_ptr<KXServiceRegistry> registry,
                                                    std::shared_ptr<IVS_ViewSite> site, HWND parent);
