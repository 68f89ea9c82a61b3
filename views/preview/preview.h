// The view that shows the design as it is now, with rows from the database.
#pragma once

#include "painter/views/view.h"
#include "views/preview/awaited_rows.h"
#include "views/preview/commands.h"
#include "views/preview/designed_rows.h"
#include "views/preview/followed_design.h"

// All its work begins with a tick of its timer, so that neither a command nor a change of the design waits
// for the database. While it retrieves or asks, messages come through: any of them may close it.
class CKXWS_PreviewView final : public CKXWS_View {
  public:
    CKXWS_PreviewView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site)
        : CKXWS_View(std::move(registry), std::move(site), PZVIEW_PREVIEW) {}

    HRESULT QueryClose() override;
    std::string GetTitle() const override;
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void onCreate() override;
    void onDestroy() override;
    LRESULT onCommand(const PZV_COMMANDRECORD& command) override;

  private:
    static constexpr std::uintptr_t kRefresh = 1;
    static constexpr UINT kPause = 200;  // what a person changes in one go is shown once

    PZV_PAINTER* painter() const {
        return reinterpret_cast<PZV_PAINTER*>(pzvAsk(publisher(), PZVE_GETEDITCONTEXT));
    }
    void refreshIn(UINT milliseconds) { SetTimer(window(), kRefresh, milliseconds, nullptr); }

    // ---- The design
    void refresh();
    void beginAnew();
    bool showDesign(PZV_PAINTER& painter);
    bool runObject(const PZV_PAINTER& shown, PZV_COMPILED object, const preview::ShownRows& whose);
    void handOnFocus() const;
    void describeRun(const PZV_PAINTER& shown);
    void followDesign();
    void tellDesign();
    void changeDesign(const std::function<void()>& change);

    // ---- Its rows
    preview::ShownRows shownBefore() const;
    bool bringsSameRows(const preview::DesignedRows& designed) const;
    preview::ShownRows rowsOf(const ZVE_OBJECT& design, const preview::ShownRows& before) const;
    void arrangeRows();
    void showOtherRows(const preview::ShownRows& before, long row, int column, bool arranges);
    bool retrievesByItself(const preview::ShownRows& before) const;
    void retrieve();
    void showKeptRows();
    void disconnectWithPainter();
    void storeRows(unsigned stepTextId);
    void setSharing(bool shares);
    bool showsRows() const { return !run_.retrieving && (run_.rows.haveCome() || !pzvtHasDataSource(run_)); }

    // ---- What becomes of them when others come, or the view closes
    bool hasToAsk();
    bool mayRowsGo();
    bool settleRows();
    bool mayStay() const {
        return !run_.retrieving && shownBefore().areRetrieved() && pzvtHasRows(run_) && !rows_.mayGo() &&
               !pzvtHasUnsavedRows(run_);
    }
    bool fetchForReport();
    void keepInReport();
    void tellOtherRows();
    void leaveRows();
    void goOn(PZV_PAINTER& shown, const preview::DesignedRows& designed);

    // ---- Commands and events
    bool canRun(const PZVT_COMMAND& command) const;
    bool runsAsActive(unsigned id) const;
    void runCommand(unsigned command);
    bool takesTemplates();
    void showCommandStates();
    void showContextMenu();
    IKX_History* ownSteps();
    void answerHost(unsigned event, PZV_ANSWER* answer);

    PZVT_RUNWINDOW run_;
    preview::DesignedRows designed_;  // which the control shows
    preview::FollowedDesign design_;
    preview::AwaitedRows rows_;
    bool busy_ = false;  // shows a design or retrieves, or asks what it needs for it
};

// Null while the document opens: a person asks for the preview, and for the database's work with it.
std::shared_ptr<IVS_ViewWindow> KXWS_CreatePreviewView(std::shared_ptr<KXServiceRegistry> registry,
                                                       std::shared_ptr<IVS_ViewSite> site, HWND parent);
