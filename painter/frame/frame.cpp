#include "painter/frame/frame.h"

#include <algorithm>
#include <utility>

#include "generate/save.h"
#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/commands/states.h"
#include "painter/editing/rich_text_design.h"
#include "painter/frame/entry.h"
#include "painter/frame/view_factory.h"
#include "painter/load/painter_record.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/views/design_view.h"
#include "propmodel/follow.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/data/retained_data.h"

namespace {

PZV_SHEETDESC DescribeDocument(bool companionTool) {
    PZV_SHEETDESC description;
    description.module = zvResources();
    description.menu = companionTool ? menus::kReportPainter : menus::kPainter;
    description.shortcutMenu = 8315;
    description.accelerators = menus::kPainter;
    description.windowKind = companionTool ? KXWINDOW_COMPANIONPAINTER : KXWINDOW_PAINTER;
    description.icon = 2999;
    return description;
}

}  // namespace

CKXWS_ZevoformPainter::CKXWS_ZevoformPainter(KX_APPRECORD* app, const PZV_OPENREQUEST& request, bool asReport,
                                             std::shared_ptr<const PZV_WIZARDREQUEST> newObject)
    : app_(app),
      request_(request),
      asReport_(asReport),
      newObject_(std::move(newObject)),
      registry_(pzvCreateServices(app)),
      publisher_(registry_->QueryService<IKX_Publisher>()) {}

HWND CKXWS_ZevoformPainter::open() {
    publisher_->Subscribe(this);
    if (!createDocument()) {
        release();
        return nullptr;
    }
    layOutViews();
    if (!painter() || !painter_->object) {
        const std::string name =
            request_.entryName.empty() ? request_.path : request_.entryName + " (" + request_.path + ")";
        const std::string told = pzvOpenFailure(name);
        DestroyWindow(GetParent(document_));
        MessageBox(app_->frameWindow, told, LoadString(zvResources(), texts::kTitle), MB_ICONEXCLAMATION);
        return nullptr;
    }
    announceObject();
    SetFocus(painter_->designWindow);
    // Its preview stands before the design.
    if (isReportFile_) pzvAsk(*publisher_, PZVOC_SHOWVIEW, reinterpret_cast<WPARAM>(PZVIEW_PREVIEW));
    // Nobody has to log in for a file that is only to be changed.
    const bool showsRows =
        request_.objectKind == KXOBJECT_SHOWN || (request_.objectKind == KXOBJECT_FILE && app_->transaction);
    if (showsRows && !isReportFile_) {
        previewsByItself_ = !registry_->QueryService<PZV_OPENING>()->previews;
        PostMessage(document_, WM_COMMAND, IDM_SHOW_WITH_DATA, 0);
    }
    return document_;
}

bool CKXWS_ZevoformPainter::createDocument() {
    PZV_SHEETDESC description = DescribeDocument(app_->companionTool);
    description.owner = shared_from_this();
    if (!kxsysCreateSheet(app_, description)) return false;
    if (!app_->companionTool)
        DeleteMenu(kxsysGetFrameMenu(app_, document_), IDM_QUERY_GOVERNOR, MF_BYCOMMAND);
    constexpr unsigned kFileCommands[] = {IDM_OPEN_FILE, IDM_SAVE_AS_FILE};
    if (asReport_)
        for (const unsigned command : kFileCommands)
            DeleteMenu(kxsysGetFrameMenu(app_, document_), command, MF_BYCOMMAND);
    return true;
}

void CKXWS_ZevoformPainter::announceObject() {
    pzvAsk(*publisher_, PZVE_OBJECTLOADED);
    fitViewsToStyle();
    showCommandStates();
    // The first rows may have asked for something while the toolbars knew no object yet.
    kxsysFrameCommandDone(app_, document_);
}

// A host has read the object anew; it is still the one that was open.
void CKXWS_ZevoformPainter::finishRebuild() {
    painter_->objectName = beforeRebuild_->name;
    painter_->isNew = beforeRebuild_->isNew;
    beforeRebuild_.reset();
    fitViewsToStyle();
    updateTitle();
}

// One that was left without a view. Nobody else asks about its changes.
void CKXWS_ZevoformPainter::resumeDesign() {
    const auto opening = registry_->QueryService<PZV_OPENING>();
    if (opening && opening->left) panes_->ShowView(PZVIEW_DESIGN);
}

// Without a design there is nothing but the way back to it.
void CKXWS_ZevoformPainter::offerDesign() {
    const HMENU menu = kxsysGetFrameMenu(app_, document_);
    for (const PZV_COMMAND& command : pzvCommands())
        EnableMenuItem(menu, command.id, command.id == IDM_DESIGN ? MF_ENABLED : MF_GRAYED);
}

// The registry and what it holds keep each other.
void CKXWS_ZevoformPainter::release() {
    publisher_->Unsubscribe(this);
    panes_.reset();
    registry_->Close();
}

PZV_PAINTER* CKXWS_ZevoformPainter::painter() {
    if (!painter_) painter_ = reinterpret_cast<PZV_PAINTER*>(pzvAsk(*publisher_, PZVE_GETOBJECT));
    return painter_;
}

void CKXWS_ZevoformPainter::updateTitle() {
    if (!painter_) return;
    const bool isWritten =
        painter_->object && painter_->object->richText && painter_->object->richText->isWriting();
    const bool hasChanges = isWritten || (painter_->object && pzvHasChanges(*painter_));
    std::string title = pzvDocumentTitle(*painter_, hasChanges);
    if (title == shownTitle_) return;
    shownTitle_ = std::move(title);
    SetWindowText(GetParent(document_), shownTitle_);
    kxsysSetMenuTitle(app_, document_, pzvMenuTitle(*painter_, hasChanges));
}

HRESULT CKXWS_ZevoformPainter::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    switch (event) {
        case PZVE_COMMAND:
            if (painter() && reinterpret_cast<const PZV_COMMANDRECORD*>(wParam)->command == IDM_RETAINED_DATA)
                pzvRetainedDataDialog(*painter_);
            break;
        case PZVE_GETEDITCONTEXT:
            *reinterpret_cast<PZV_ANSWER*>(lParam) = reinterpret_cast<PZV_ANSWER>(painter());
            break;
        case PZVE_STYLECHANGE:
            // Another object may have come into the same window.
            if (painter() && fittedStyle_ && painter_->object && fittedStyle_ != painter_->style()) {
                fitViewsToStyle();
                SetFocus(painter_->designWindow);
            }
            [[fallthrough]];
        case PZVE_MODIFIED:
        case PZVE_PROPERTYCHANGE:
            if (painter()) updateTitle();
            break;
        case PZVE_OBJECTGONE:
            painter_ = nullptr;
            break;
        case PZVE_OBJECTREPLACED:
            if (!painter()) break;
            announceObject();
            SetFocus(painter_->designWindow);
            break;
        case PZVE_CONNECTED:
            // The database may show others to whoever it knows now.
            if (painter()) painter_->previewRequest.reset();
            break;
        case PZVOC_BEFOREREBUILD:
            if (painter()) beforeRebuild_ = {painter_->objectName, painter_->isNew};
            registry_->QueryService<PZV_OPENING>()->mayDesignClose = true;
            break;
        case PZVOC_AFTERREBUILD:
            if (painter() && beforeRebuild_) finishRebuild();
            registry_->QueryService<PZV_OPENING>()->mayDesignClose = false;
            break;
        case PZVOC_VIEWACTIVE:
            activeView_ = reinterpret_cast<const char*>(wParam);
            kxsysFrameCommandDone(app_, document_);  // other commands are possible
            break;
        case PZVOC_HASVIEW:
            *reinterpret_cast<PZV_ANSWER*>(lParam) = pzvHasView(reinterpret_cast<const char*>(wParam));
            break;
        case PZVOC_MENUSTATE:
            if (!closing_ && painter())
                pzvApplyMenuState(*painter_, *reinterpret_cast<const PZV_MENUSTATE*>(wParam));
            break;
        case PZVE_REFRESHPROPERTIES:
            if (painter() && pzvIsViewOpen(*publisher_, PZVIEW_PROPERTIES))
                pzvFollowChange(*painter_, reinterpret_cast<const HGOB*>(wParam));
            break;
        default:
            break;
    }
    return S_OK;
}

// ---- Closing ----

LRESULT CKXWS_ZevoformPainter::refusesClose() {
    resumeDesign();
    closing_ = true;
    publisher_->Publish(nullptr, PZVE_CLOSING, 0, 0);
    keepFirstLayout();
    const bool refused =
        pzvAsk(*publisher_, PZVOC_FINISHEDITS) != 0 || pzvAsk(*publisher_, PZVE_QUERYCLOSE) != 0;
    // Another document may still keep the program from ending.
    closing_ = false;
    return refused;
}
