// Undo steps of rows that a view shows in a control of the engine. They keep no control, because a view makes
// its control anew with each design: rows are found by their numbers. When the view is gone they fail, and
// with them the steps before.
#pragma once

#include "control/control.h"
#include "host/services.h"

// The view that shows the rows; its control is a child of its window.
struct PZV_ROWVIEW {
    KXServiceRegistry& registry;
    const IVS_ViewWindow* view;
    HWND window;
};

// What each step is called is a text of the resources.
class CKXWS_ZevoformUndoInsertRow {
  public:
    // After the row was inserted.
    static std::shared_ptr<IKX_Undo> Create(const PZV_ROWVIEW& view, long row, unsigned textId);
};

class CKXWS_ZevoformUndoDeleteRow {
  public:
    // Before the row is deleted.
    static std::shared_ptr<IKX_Undo> Create(const PZV_ROWVIEW& view, long row, unsigned textId);
};

class CKXWS_ZevoformUndoImport {
  public:
    // After the rows came in, by their ascending numbers.
    static std::shared_ptr<IKX_Undo> Create(const PZV_ROWVIEW& view, std::vector<long> rows, unsigned textId);
};

struct PZV_ITEMCHANGE {
    long row = 0;
    int column = 0;
    zve::Value before, after;
};
class CKXWS_ZevoformUndoItemChange {
  public:
    static std::shared_ptr<IKX_Undo> Create(const PZV_ROWVIEW& view, PZV_ITEMCHANGE change, unsigned textId);
};

class CKXWS_ZevoformUndoOrder {
  public:
    // After the rows were put in order: their former numbers, as they stand now.
    static std::shared_ptr<IKX_Undo> Create(const PZV_ROWVIEW& view, std::vector<long> order,
                                            unsigned textId);
};

// The engine's control in a window; null when it has none.
HWND pzvFindEngineControl(HWND window);
