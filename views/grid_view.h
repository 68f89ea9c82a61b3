// The base of views that show a part of the design as rows of one of the engine's controls. What a person
// changes there goes into the design, and what changes in the design is shown there.
#pragma once

#include "control/control.h"
#include "dialogs/rows/find.h"
#include "painter/object/compiled.h"
#include "painter/object/painter.h"
#include "painter/views/view.h"
#include "resources/texts.h"
#include "views/typed_text.h"

class CKXWS_GridView : public CKXWS_View {
  public:
    std::string GetTitle() const override;
    HRESULT QueryClose() override { return acceptEdit() ? S_OK : E_FAIL; }
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    CKXWS_GridView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site,
                   const char* viewCode, unsigned nameId);

    // Null while the document has no object.
    PZV_PAINTER* painter() const { return painter_; }
    HWND grid() const { return grid_; }
    // Takes the place of the one shown before, with its focus.
    void showObject(PZV_COMPILED object);
    long countRows() const { return static_cast<long>(zveSendMessage(grid_, ZVEM_ROW_COUNT, 0, 0)); }
    long currentRow() const { return static_cast<long>(zveSendMessage(grid_, ZVEM_CURRENT_ROW, 0, 0)); }
    // The field over the current cell; null: none is open.
    HWND editor() const { return reinterpret_cast<HWND>(zveSendMessage(grid_, ZVEM_EDITOR, 0, 0)); }
    // False: what was typed is refused, and waits for the person.
    bool acceptEdit();

    // Called after each change of the design, whoever made it. There is an object then.
    virtual void followDesign() = 0;
    virtual void fitGrid() {}
    virtual void gridNotified(unsigned notification);
    virtual bool canRun(unsigned command) const;
    virtual void run(unsigned command);
    virtual unsigned contextMenu() const = 0;
    virtual bool isChecked(unsigned /*command*/) const { return false; }
    // The text by which Undo calls what is typed into a cell.
    virtual unsigned typedStepText() const { return texts::kPropertyChangeStep; }

    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    LRESULT onCommand(const PZV_COMMANDRECORD& command) override;
    void onCreate() override;

  private:
    void followObject();
    void follow();
    void zoom();
    void ShowContextMenu();
    void publishMenuState();

    unsigned nameId_;
    PZV_PAINTER* painter_ = nullptr;
    HWND grid_ = nullptr;
    PZVT_FINDREQUEST find_;
    views::TypedText typed_;
};
