#include "painter/views/design_view.h"

#include <algorithm>
#include <utility>

#include "engine/property/letter_case.h"
#include "generate/layout_info.h"
#include "generate/save.h"
#include "host/commands.h"
#include "painter/commands/context_menu.h"
#include "painter/editing/arrange.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/edit.h"
#include "painter/editing/rich_text_design.h"
#include "painter/editing/tab_order.h"
#include "painter/load/client_area.h"
#include "painter/load/held_objects.h"
#include "painter/load/left_design.h"
#include "painter/load/new_object.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/load/returned.h"
#include "painter/object/band_places.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/toolbars.h"
#include "painter/views/gestures.h"
#include "painter/views/rulers.h"
#include "propmodel/follow.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

namespace {

constexpr int kSurfaceId = 1;

std::string_view WithoutBlanks(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    return text;
}

bool NamesSourceFile(std::string_view name) {
    const std::size_t dot = name.find('.');
    return dot != std::string_view::npos && zve::beginsWithName(name.substr(dot + 1), "srz");
}

std::string QualifiedName(std::string_view name) {
    return name.find('(') == name.npos ? kxvmLibQualifiedName(name) : std::string(name);
}

// The name that the object is to be saved by. "-NSA" before it keeps the object from being saved under
// another.
void ReadArguments(PZV_PAINTER& painter, std::string_view arguments) {
    constexpr std::string_view kNoSaveAs = "-NSA";
    std::string_view name = WithoutBlanks(arguments);
    const std::string_view rest = name.substr(std::min(kNoSaveAs.size(), name.size()));
    painter.saveAsRefused = zve::beginsWithName(name, kNoSaveAs) && (rest.empty() || rest[0] == ' ');
    if (painter.saveAsRefused) name = WithoutBlanks(rest);
    if (name.empty()) return;
    std::string& target = NamesSourceFile(name) ? painter.fileName : painter.saveTarget;
    target = NamesSourceFile(name) ? std::string(name) : QualifiedName(name);
    painter.objectName = target;
}

}  // namespace

std::shared_ptr<IVS_ViewWindow> KXWS_CreateZevoformLayoutView(std::shared_ptr<KXServiceRegistry> registry,
                                                              std::shared_ptr<IVS_ViewSite> site,
                                                              HWND parent) {
    auto view = std::make_shared<CKXWS_ZevoformLayoutView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}

CKXWS_ZevoformLayoutView::CKXWS_ZevoformLayoutView(std::shared_ptr<KXServiceRegistry> services,
                                                   std::shared_ptr<IVS_ViewSite> itsSite)
    : CKXWS_View(std::move(services), std::move(itsSite), PZVIEW_DESIGN) {}

void CKXWS_ZevoformLayoutView::onCreate() {
    CKXWS_View::onCreate();
    const auto opening = registry().QueryService<PZV_OPENING>();
    painter_ = pzvCreatePainterRecord(opening->app, sharedRegistry(), window(), opening->documentWindow);
    columnDrop_ = std::make_unique<PZV_COLUMNDROP>(*painter_);
    painter_->companionMode = opening->forReports;
    if (painter_->companionMode) painter_->title = LoadString(zvResources(), texts::kReport);
    if (const auto left = std::exchange(opening->left, nullptr)) {
        left->giveTo(*painter_);
        publisher().Publish(this, PZVE_OBJECTREPLACED, 0, 0);
    } else {
        ReadArguments(*painter_, opening->request.arguments);
        if (opening->newObject)
            pzvInstallNewObject(*painter_, *opening->newObject);
        else
            loadObject(opening->request);
    }
    site().SetTitle(GetTitle());
}

void CKXWS_ZevoformLayoutView::loadObject(const PZV_OPENREQUEST& request) {
    if (request.objectKind == KXOBJECT_HELD) return awaitObject();
    if (!request.entryName.empty())
        pzvOpenLibraryEntry(*painter_, kxvmLibJoinName(request.path, pzvWithoutExtension(request.entryName)));
    else if (!request.path.empty())
        pzvOpenFile(*painter_, request.path);
}

// The program that holds the object brings it when the window is there. Until then there is an empty one.
void CKXWS_ZevoformLayoutView::awaitObject() {
    constexpr const char* kEmpty =
        "release 9;zevoform(units=0)header(height=0)summary(height=0)footer(height=0)detail(height=0)"
        "table(unbound=\"yes\")";
    painter_->heldByContainer = true;
    pzvOpenCompiled(*painter_, PZV_COMPILED(zveCompile(kEmpty)).get(), PZV_ORIGIN::EMBEDDED);
    ModifyMenu(kxsysGetFrameMenu(painter_->app, painter_->documentWindow), IDM_SAVE, MF_BYCOMMAND, IDM_SAVE,
               LoadString(zvResources(), texts::kUpdateCommand) + "\tCtrl+S");
}

void CKXWS_ZevoformLayoutView::replaceObject(const ZVE_OBJECT* object) {
    const PZV_COMPILED design =
        painter_->object ? pzvReturnedDesign(*painter_, *object) : PZV_COMPILED(zveCopyObject(object));
    if (painter_->object && pzvLoadReturnedControls(*painter_, *design)) return;
    pzvOpenCompiled(*painter_, design.get(), PZV_ORIGIN::EDITED);
    pzvSelectObjectProperties(*painter_);
    publisher().Publish(nullptr, PZVE_LISTCHANGED, 0, 0);
}

PZV_RICHTEXTDESIGN* CKXWS_ZevoformLayoutView::richText() const {
    return painter_ && painter_->object ? painter_->object->richText.get() : nullptr;
}

void CKXWS_ZevoformLayoutView::showOnToolbars() {
    if (richText()) painter_->text = pzvTextStyleOf(*richText());
    pzvShowControlAttributes(*painter_, painter_->current);
    pzvShowSelectionStatus(*painter_);
}

void CKXWS_ZevoformLayoutView::showSelection() {
    // Who selects elsewhere, as in the control list, goes on there.
    if (isActive()) ::SetFocus(richText() ? richText()->active() : painter_->surface);
    if (painter_->current) painter_->selectedBand = nullptr;
    showOnToolbars();
    // The object that is there is about to go.
    if (painter_->initializing) return;
    if (painter_->current)
        pzvShowSelectionProperties(*painter_);
    else
        pzvSelectObjectProperties(*painter_);
}

void CKXWS_ZevoformLayoutView::onDestroy() {
    pzvReleaseControlClipboard(*painter_);
    columnDrop_.reset();
    painter_.reset();
    publisher().Publish(this, PZVE_OBJECTGONE, 0, 0);
    CKXWS_View::onDestroy();
}

bool CKXWS_ZevoformLayoutView::leaveDesign(PZV_OPENING& opening) {
    pzvLeaveTabOrder(*painter_);
    if (!painter_->object || !pzvCloseHeldObjects(*painter_)) return false;
    // What other views are changing of it would go with it.
    if (pzvAsk(publisher(), PZVOC_FINISHEDITS) != 0 || pzvAsk(publisher(), PZVE_QUERYSAVE) != 0) return false;
    opening.left = std::make_shared<PZV_LEFTDESIGN>(*painter_);
    publisher().Publish(nullptr, PZVE_DESIGNCLOSE, 0, 0);
    return true;
}

HRESULT CKXWS_ZevoformLayoutView::QueryClose() {
    const auto opening = registry().QueryService<PZV_OPENING>();
    if (opening->mayDesignClose && leaveDesign(*opening)) return S_OK;
    kxsysMessageById(painter_->app, zvResources(), texts::kDesignViewStaysOpen, KXMSG_WARNING);
    return E_FAIL;
}

std::string CKXWS_ZevoformLayoutView::GetTitle() const {
    return painter_ ? pzvViewTitle(*painter_, texts::kDesignView) : std::string();
}

bool CKXWS_ZevoformLayoutView::mayClose() {
    pzvLeaveTabOrder(*painter_);
    return pzvCloseHeldObjects(*painter_) && pzvPromptSave(*painter_);
}

// Each time they stand a pixel further apart, until the person turns to the layout.
void CKXWS_ZevoformLayoutView::lineUp(const PZV_COMMANDRECORD& command) {
    constexpr unsigned kByKey = 1;
    const bool mayBe = command.control && command.notification == kByKey && !pzvHasGrid(*painter_);
    if (mayBe && command.command == IDM_ROW_OF_CONTROLS)
        pzvLineUpSelected(*painter_, PZV_AXIS::ACROSS, rowGap_++);
    if (mayBe && command.command == IDM_COLUMN_OF_CONTROLS)
        pzvLineUpSelected(*painter_, PZV_AXIS::DOWN, columnGap_++);
}

LRESULT CKXWS_ZevoformLayoutView::onCommand(const PZV_COMMANDRECORD& command) {
    if (richText() && command.control && command.command != kSurfaceId) {
        onRichText(command);
        return 0;
    }
    const bool fromSurface = command.control && command.command == kSurfaceId;
    // Whoever moves or sizes something there works there, however the focus got to it, and also while a cell
    // that refuses its text keeps the focus.
    constexpr unsigned kByHand[] = {KXDN_BEFOREMOVE, KXDN_SECTIONDRAGSTART, KXDN_COLUMNSIZING};
    if (fromSurface && painter_ && std::ranges::find(kByHand, command.notification) != std::end(kByHand))
        activate();
    // What the surface reports while it is torn down, filled or cleared of its selection isn't the person's
    // doing.
    if (!painter_ || !fromSurface || !isActive() || painter_->clearingSelection || painter_->initializing)
        return 0;
    if (command.notification == KXDN_BUTTONDOWN && !kxDrawLassoState(painter_->surface))
        rowGap_ = columnGap_ = -1;
    return pzvAnswerSurface(*painter_, static_cast<WORD>(command.notification));
}

void CKXWS_ZevoformLayoutView::onRichText(const PZV_COMMANDRECORD& command) {
    const auto kept = painter_->object->richText;
    const bool wasWriting = kept->isWriting();
    kept->answer(command.control, command.notification);
    if (kept->isWriting() != wasWriting)
        kxsysFrameCommandDone(painter_->app, painter_->documentWindow);  // it can be undone now
    const bool hasNewLook = command.notification == RTCN_LOOK || command.notification == EN_SETFOCUS;
    if (hasNewLook && isActive()) showOnToolbars();
    if (command.notification == KXDN_RBUTTONDOWN) pzvShowContextMenu(*painter_);
}

LRESULT CKXWS_ZevoformLayoutView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (painter_ ? message : WM_NULL) {
        case WM_SIZE:
            pzvResizeSurface(*painter_, LOWORD(static_cast<WPARAM>(lParam)),
                             HIWORD(static_cast<WPARAM>(lParam)), wParam);
            break;
        case WM_SETFOCUS:
            activate();
            ::SetFocus(richText() ? richText()->active() : painter_->surface);
            return 0;
        case WM_TIMER:
            // What is dragged meanwhile becomes one step.
            if (!richText() || GetKeyState(VK_LBUTTON) < 0) return 0;
            richText()->take();
            kxsysFrameCommandDone(painter_->app, painter_->documentWindow);
            return 0;
        case WM_PAINT:
            pzvPaintDesignView(*painter_);
            return 0;
        case WM_ERASEBKGND:
            return 1;
        case PZVM_WRITELAYOUTINFO:
            pzvWriteLayoutInfo(*painter_, static_cast<PZV_LAYOUTINFO>(wParam));
            break;
        case WM_KEYDOWN:
        case WM_CHAR:
        case WM_QUERYNEWPALETTE:
        case WM_PALETTECHANGED:
            return SendMessage(painter_->surface, message, wParam, lParam);
        default:
            break;
    }
    return CKXWS_View::windowProc(message, wParam, lParam);
}

HRESULT CKXWS_ZevoformLayoutView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    if (!painter_) return CKXWS_View::Notify(event, wParam, lParam);
    auto* answer = reinterpret_cast<PZV_ANSWER*>(lParam);
    switch (event) {
        case PZVE_COMMAND:
            if (isActive()) lineUp(*reinterpret_cast<const PZV_COMMANDRECORD*>(wParam));
            break;
        case PZVE_OBJECTEVENT:
            if (reinterpret_cast<const PZV_OBJECTNAMED*>(wParam)->painter != painter_.get()) break;
            site().SetTitle(GetTitle());
            pzvNameHeldObjects(*painter_);
            break;
        case PZVE_QUERYCLOSE:
            // A preview that retrieves refuses it, and a report can't be saved before it has ended.
            if (!*answer && !pzvAsk(publisher(), PZVE_RETRIEVING) && !mayClose()) *answer = 1;
            break;
        case PZVE_GETOBJECT:
            *answer = reinterpret_cast<PZV_ANSWER>(painter_.get());
            break;
        case PZVE_CLEARSELECTION:
            pzvClearSelection(*painter_);
            break;
        case PZVE_SELECTIONCHANGED:
            showSelection();
            break;
        case PZVE_GETSTEPS:
            if (const unsigned written = richText() ? richText()->writtenStep() : 0)
                *reinterpret_cast<std::string*>(wParam) = LoadString(zvResources(), written);
            break;
        case PZVOC_FINISHEDITS:
            if (richText()) richText()->take();
            break;
        case PZVE_EDITED:
            if (richText()) richText()->follow();
            pzvListGroupsInMenus(*painter_);
            showOnToolbars();
            // It measures each band by itself.
            if (std::ranges::any_of(*reinterpret_cast<const PZV_EDIT*>(wParam), &PZV_EDITED::isOfDesign))
                pzvInvalidateRulers(*painter_, PZV_RULER::LEFT);
            break;
        case PZVE_STYLETOOLBAR:
            pzvApplyTextStyle(*painter_, *reinterpret_cast<const KXTEXTSTYLE*>(wParam));
            break;
        case PZVE_TOOLCOLOR700:
            pzvApplyColour(*painter_, PZV_COLOR::BACKGROUND,
                           reinterpret_cast<const KXCOLORCHOICE*>(wParam)->color);
            break;
        case PZVE_TOOLCOLOR702:
            pzvApplyColour(*painter_, PZV_COLOR::TEXT, reinterpret_cast<const KXCOLORCHOICE*>(wParam)->color);
            break;
        case PZVE_REPLACEOBJECT:
            if (const auto* object = *reinterpret_cast<const ZVE_OBJECT* const*>(wParam))
                replaceObject(object);
            *answer = reinterpret_cast<PZV_ANSWER>(painter_.get());
            break;
        case PZVE_TOOLCHANGED:
            showOnToolbars();
            // A tool is used there; all else leaves the person at the view in hand.
            if (painter_->tool <= PZV_KIND::POINTER) break;
            if (!site().QueryShown()) site().BringForward();
            SetFocus();
            break;
        case PZVOC_VIEWACTIVE:
            if (isActive()) pzvLeaveTabOrder(*painter_);
            break;
        default:
            break;
    }
    return CKXWS_View::Notify(event, wParam, lParam);
}
