// Columns that a person drags onto the layout.
#pragma once

#include "host/services.h"
#include "painter/object/painter.h"

class PZV_COLUMNDROP final : public IKX_DropTarget {
  public:
    explicit PZV_COLUMNDROP(PZV_PAINTER& painter);
    ~PZV_COLUMNDROP() override;
    PZV_COLUMNDROP(const PZV_COLUMNDROP&) = delete;
    PZV_COLUMNDROP& operator=(const PZV_COLUMNDROP&) = delete;

    unsigned DragEnter(const KXDragData& data, POINT point) override;
    unsigned DragOver(const KXDragData& data, POINT point) override;
    void DragLeave() override {}
    unsigned Drop(const KXDragData& data, POINT point) override;

  private:
    PZV_PAINTER& painter_;
    std::shared_ptr<IKX_DropService> service_;
};
