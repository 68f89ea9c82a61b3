// The view on which a person lays the object out. It makes the painter's record, with the surface on it, and
// frees it with its window.
#pragma once

#include "painter/object/painter.h"
#include "painter/views/column_drop.h"
#include "painter/views/view.h"

struct PZV_WIZARDREQUEST;
class PZV_LEFTDESIGN;

// What a painter's document window opens. It offers this to its views as a service.
struct PZV_OPENING {
    KX_APPRECORD* app;
    HWND documentWindow;
    PZV_OPENREQUEST request;
    bool forReports;
    std::shared_ptr<const PZV_WIZARDREQUEST> newObject;  // instead of what the request names
    bool previews = false;  // at once: the person left it so, or the rows came along
    bool isDone = false;    // the views of the layout are there
    // A host reads the object anew, or lays out the panes: the design view may go meanwhile.
    bool mayDesignClose = false;
    std::shared_ptr<PZV_LEFTDESIGN> left{};  // by a design view that has gone, for the next one
};

class CKXWS_ZevoformLayoutView final : public CKXWS_View {
  public:
    CKXWS_ZevoformLayoutView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site);

    bool IsClosable() const override { return false; }
    HRESULT QueryClose() override;
    std::string GetTitle() const override;
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void onCreate() override;
    void onDestroy() override;
    LRESULT onCommand(const PZV_COMMANDRECORD& command) override;

  private:
    void loadObject(const PZV_OPENREQUEST& request);
    void awaitObject();
    void replaceObject(const ZVE_OBJECT* object);
    PZV_RICHTEXTDESIGN* richText() const;  // null: the object is no rich text
    void onRichText(const PZV_COMMANDRECORD& command);
    void showSelection();
    void showOnToolbars();
    bool mayClose();
    bool leaveDesign(PZV_OPENING& opening);
    void lineUp(const PZV_COMMANDRECORD& command);

    std::unique_ptr<PZV_PAINTER> painter_;
    std::unique_ptr<PZV_COLUMNDROP> columnDrop_;
    // Between controls that are lined up, in pixels; -1 leaves them where they are.
    int rowGap_ = -1;
    int columnGap_ = -1;
};

// Null when its window can't be made.
std::shared_ptr<IVS_ViewWindow> KXWS_CreateZevoformLayoutView(std::shared_ptr<KXServiceRegistry> registry,
                                                              std::shared_ptr<IVS_ViewSite> site,
                                                              HWND parent);
