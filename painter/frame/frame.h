// The painter of one open object: its document window, the services that its views share, and what the host
// asks of it. It lives as long as the document window.
#pragma once

#include <optional>
#include <vector>

#include "painter/object/events.h"
#include "painter/object/painter.h"

struct PZV_WIZARDREQUEST;

class CKXWS_ZevoformPainter final : public KXDocumentOwner,
                                    public IKX_Subscriber,
                                    public std::enable_shared_from_this<CKXWS_ZevoformPainter> {
  public:
    // With a new object there is nothing to open.
    CKXWS_ZevoformPainter(KX_APPRECORD* app, const PZV_OPENREQUEST& request, bool asReport,
                          std::shared_ptr<const PZV_WIZARDREQUEST> newObject = nullptr);
    // Opens the document window. Null, and nothing left behind, after the person was told why.
    HWND open();

    LRESULT DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) override;
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  private:
    static const char* const kDefaultLayout;

    friend struct DocumentMessages;

    bool createDocument();
    void layOutViews();
    void fitViewsToStyle();
    void announceObject();
    void finishRebuild();
    void resumeDesign();
    void offerDesign();
    void release();

    // The painter's record: null until the design view has made it, and again when it has freed it.
    PZV_PAINTER* painter();
    void updateTitle();

    LRESULT refusesClose();
    void keepLayout();
    void keepFirstLayout();
    // Commands, their states and Undo belong to the view that has the focus, or had it before a toolbar, a
    // menu or another document got it.
    void followFocus();
    void runCommand(const PZV_COMMANDRECORD& command);
    void showCommandStates();
    bool holds(const PZV_OPENREQUEST& request);

    KX_APPRECORD* app_;
    PZV_OPENREQUEST request_;
    bool asReport_;
    std::shared_ptr<const PZV_WIZARDREQUEST> newObject_;
    std::shared_ptr<KXServiceRegistry> registry_;
    std::shared_ptr<IKX_Publisher> publisher_;
    std::shared_ptr<IVS_PaneManager> panes_;
    HWND document_ = nullptr;
    PZV_PAINTER* painter_ = nullptr;
    bool isReportFile_ = false;  // that it was opened on: the views stand as that wants them
    std::string activeView_;
    std::optional<PZV_STYLE> fittedStyle_;  // for which the views were chosen
    // Nobody has asked for the preview: the next object opens without it.
    bool previewsByItself_ = false, wasPreviewOpen_ = false;
    // They were open, and come back with a style that has use for them.
    std::vector<const char*> unusedViews_;
    std::string shownTitle_;
    struct Identity {
        std::string name;
        bool isNew;
    };
    std::optional<Identity> beforeRebuild_;
    // Menus needn't be kept up to date any more.
    bool closing_ = false;
};
