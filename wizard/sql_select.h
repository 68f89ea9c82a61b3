// The document in which a person puts the SELECT of a wizard's object together. The wizard goes on when he
// has.
#pragma once

#include "dialogs/datasource/sql_select.h"
#include "host/host.h"

class CPZV_SqlSelect final : public KXDocumentOwner, public std::enable_shared_from_this<CPZV_SqlSelect> {
  public:
    // The style is one of PZV_NEWSTYLE.
    CPZV_SqlSelect(KX_APPRECORD* app, int style) : app_(app), style_(style) {}
    // There is a database. The document, or null.
    HWND Run();

    LRESULT DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) override;

  private:
    void openPane();
    void makeRoom();
    void keepPane();
    bool mayClose();
    void end(bool isChosen);
    void goOn();

    KX_APPRECORD* app_;
    int style_;
    HWND document_ = nullptr;
    PZV_SELECTPANE pane_;
    PZV_SQLSELECT select_;  // while no pane has it
    bool hasEnded_ = false;
};
