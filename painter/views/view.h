// The base of all views of an object. Of the views of a painter one is active: commands go to it. Of several
// views with one code one is current.
#pragma once

#include <string>

#include "painter/object/events.h"
#include "painter/views/window.h"

class CKXWS_View : public KXWnd, public IVS_ViewWindow, public IKX_Subscriber {
  public:
    CKXWS_View(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site,
               std::string viewCode);
    // The pane manager sets its place later.
    bool create(HWND parent);

    unsigned GetState() const override;
    HRESULT QueryClose() override { return S_OK; }
    void DestroyView() override { DestroyWindow(window()); }
    HWND GetWindowHandle() const override { return window(); }
    void SetRect(const RECT& rect) override;
    void SetFocus() override { ::SetFocus(window()); }
    void BringToTop() override { BringWindowToTop(window()); }
    std::string GetViewCode() const override { return code_; }
    std::string GetTitle() const override { return {}; }

    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    // Derived views call these of the base, too.
    virtual void onCreate();
    virtual void onDestroy();
    virtual LRESULT onCommand(const PZV_COMMANDRECORD& command);

    void activate();
    bool isActive() const { return active_; }
    bool isCurrent() const { return current_; }
    // The person works here: what changes the design now does so from here, as a dialog that he opened.
    bool isWorkedIn() const;
    IKX_Publisher& publisher() const { return *publisher_; }
    KXServiceRegistry& registry() const { return *registry_; }
    const std::shared_ptr<KXServiceRegistry>& sharedRegistry() const { return registry_; }
    IVS_ViewSite& site() const { return *site_; }

  private:
    void deactivate();
    void setCurrent(bool current);
    bool hasCode(WPARAM viewCode) const;

    std::shared_ptr<KXServiceRegistry> registry_;
    std::shared_ptr<IVS_ViewSite> site_;
    std::shared_ptr<IKX_Publisher> publisher_;
    std::string code_;
    bool active_ = false;
    bool current_ = false;
};
