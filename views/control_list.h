// The view that lists the object's controls by name and tag. It selects what the surface selects, and the
// surface selects what is selected here.
#pragma once

#include <optional>
#include <unordered_set>
#include <vector>

#include "painter/editing/edit.h"
#include "painter/views/view.h"
#include "win32/owned.h"

struct PZV_CONTROLROW {
    PZV_CONTROLID control;
    PZV_KIND kind;
    std::string name, tag;
    bool operator==(const PZV_CONTROLROW&) const = default;
};
// All that have a name, from back to front, without the one object that some presentations consist of.
std::vector<PZV_CONTROLROW> pzvListControls(const PZV_PAINTER& painter);

// The icon that stands for controls of the kind.
unsigned pzvPictureOf(PZV_KIND kind);

// The column that a person sorted by.
struct PZV_CLSORTPARAM {
    int column;
    bool ascending;
    bool nameOnly;  // else names are sorted within their kinds
};
// Below, above or equal to 0, as the rows follow each other. Tagged rows come before those without a tag.
int ZVControlListViewCompareFunction(const PZV_CONTROLROW& first, const PZV_CONTROLROW& second,
                                     const PZV_CLSORTPARAM& sort);

class CKXWS_ControlListView final : public CKXWS_View, public IKX_DropTarget {
  public:
    CKXWS_ControlListView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site);

    std::string GetTitle() const override;
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

    // What was dragged out can be taken back: dropped here it does nothing.
    unsigned DragEnter(const KXDragData& data, POINT point) override { return DragOver(data, point); }
    unsigned DragOver(const KXDragData& data, POINT) override {
        return data.format == KXDRAG_GOB ? KXDROP_ACCEPT : KXDROP_NONE;
    }
    void DragLeave() override {}
    unsigned Drop(const KXDragData&, POINT) override { return KXDROP_NONE; }

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void onCreate() override;
    void onDestroy() override;

  private:
    void createList();
    void followObject();
    void fillList();
    std::vector<int> selectedRows() const;
    void showSelection();
    void applyListSelection();
    void sortBy(int column);
    void deleteSelected();
    void startDrag(const NMLISTVIEW& dragged);
    void onNotify(const NMHDR& notice);

    PZV_PAINTER* painter_ = nullptr;
    HWND list_ = nullptr;
    win32::Owned<HIMAGELIST> images_;
    std::vector<PZV_CONTROLROW> rows_;
    std::unordered_set<PZV_CONTROLID> selected_;  // on the surface
    bool syncing_ = false;                        // the rows' states change by the view's own doing
    std::optional<PZV_CLSORTPARAM> sort_;         // none: from back to front
};

// Null when its window can't be made.
std::shared_ptr<IVS_ViewWindow> KXWS_CreateControlListView(std::shared_ptr<KXServiceRegistry> registry,
                                                           std::shared_ptr<IVS_ViewSite> site, HWND parent);
