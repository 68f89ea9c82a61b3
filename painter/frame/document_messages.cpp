// What the document window hears from the host, from its toolbars and from the painter's own code.
#include <algorithm>
#include <filesystem>

#include "engine/property/letter_case.h"
#include "generate/layout_info.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "host/library_dialogs.h"
#include "painter/commands/command.h"
#include "painter/commands/states.h"
#include "painter/commands/toolbars.h"
#include "painter/editing/aggregate.h"
#include "painter/editing/nested_reports.h"
#include "painter/editing/tab_order.h"
#include "painter/frame/frame.h"
#include "painter/frame/view_factory.h"
#include "painter/load/open_object.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/toolbars.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

namespace {

bool SameFile(const std::string& a, const std::string& b) {
    std::error_code error;
    return a == b || std::filesystem::equivalent(a, b, error);
}

// The type by which a host names a display format; a "d" may begin a date or, as "dt", both.
std::optional<zve::Type> FormatType(std::string_view name) {
    struct Beginning {
        std::string_view text;
        zve::Type type;
    };
    constexpr Beginning kBeginnings[] = {{"s", zve::Type::String},
                                         {"n", zve::Type::Number},
                                         {"t", zve::Type::Time},
                                         {"dt", zve::Type::DateTime},
                                         {"d", zve::Type::Date}};
    for (const Beginning& beginning : kBeginnings)
        if (zve::beginsWithName(name, beginning.text)) return beginning.type;
    return std::nullopt;
}

}  // namespace

// The answer is the message's; 0 lets the host do what is usual.
struct DocumentMessages {
    using Frame = CKXWS_ZevoformPainter;

    static LRESULT create(Frame& frame, WPARAM, LPARAM) {
        frame.panes_ = kxdevPaneManagerCreate(frame.registry_, frame.document_);
        frame.registry_->RegisterService(frame.panes_);
        frame.panes_->SetViewFactory(pzvCreateViewFactory(frame.registry_));
        frame.panes_->SetLayoutKey("Layout\\Zevoform", CKXWS_ZevoformPainter::kDefaultLayout);
        frame.panes_->SetLayoutObserver([&frame] { frame.keepLayout(); });
        return 0;
    }
    static LRESULT destroy(Frame& frame, WPARAM, LPARAM) {
        frame.closing_ = true;
        return 0;
    }
    static LRESULT lastMessage(Frame& frame, WPARAM, LPARAM) {
        frame.release();
        return 0;
    }
    static LRESULT close(Frame& frame, WPARAM, LPARAM) { return frame.refusesClose(); }
    static LRESULT command(Frame& frame, WPARAM wParam, LPARAM lParam) {
        frame.runCommand({LOWORD(wParam), reinterpret_cast<HWND>(lParam), HIWORD(wParam)});
        return 0;
    }
    static LRESULT initMenu(Frame& frame, WPARAM, LPARAM) {
        frame.painter() ? frame.showCommandStates() : frame.offerDesign();
        return 0;
    }
    static LRESULT menuSelect(Frame& frame, WPARAM wParam, LPARAM) {
        const bool isPopup = (HIWORD(wParam) & MF_POPUP) != 0;
        const PZV_COMMAND* lit = isPopup ? nullptr : pzvFindCommand(LOWORD(wParam));
        if (lit) kxsysExplainMenuItem(frame.app_, lit->label.explanation);
        return 0;
    }
    static LRESULT notify(Frame& frame, WPARAM, LPARAM lParam) {
        struct Report {
            UINT code;
            unsigned control;
            unsigned event;
        };
        constexpr unsigned kAny = 0;
        constexpr Report kReports[] = {{KXN_TEXTSTYLE, kAny, PZVE_STYLETOOLBAR},
                                       {KXN_COLORCHOSEN, IDM_BACKGROUND_COLOR, PZVE_TOOLCOLOR700},
                                       {KXN_COLORCHOSEN, IDM_TEXT_COLOR, PZVE_TOOLCOLOR702}};
        const auto& header = *reinterpret_cast<const NMHDR*>(lParam);
        if (header.code == KXN_NOTHINGSELECTED) return !frame.painter() || !frame.painter_->current;
        if (!frame.painter()) return 0;
        frame.followFocus();
        if (pzvIsAnotherViews(*frame.painter_, *pzvFindCommand(IDM_FONT), frame.activeView_)) return 0;
        for (const Report& report : kReports) {
            if (report.code != header.code || (report.control != kAny && report.control != header.idFrom))
                continue;
            pzvAsk(*frame.publisher_, report.event, static_cast<WPARAM>(lParam));
            pzvAsk(*frame.publisher_, PZVE_TOOLCHANGED);
        }
        return 0;
    }
    static LRESULT statusWidth(Frame& frame, WPARAM wParam, LPARAM) {
        kxsysSetStatusLayout(frame.app_, frame.document_, pzvStatusLayout(static_cast<int>(wParam)));
        return 0;
    }
    static LRESULT toolbar(Frame& frame, WPARAM wParam, LPARAM lParam) {
        const auto commands = pzvToolbarCommands(wParam, frame.app_->companionTool);
        std::ranges::copy(commands, reinterpret_cast<WORD*>(lParam));
        return std::ssize(commands);
    }
    static LRESULT openedFrom(Frame& frame, WPARAM wParam, LPARAM) {
        kxsysSetFrameValue(frame.app_, wParam);
        return 0;
    }
    static LRESULT showSelection(Frame& frame, WPARAM, LPARAM) {
        if (!frame.painter()) return 0;
        if (frame.painter_->current)
            pzvShowControlAttributes(*frame.painter_, frame.painter_->current);
        else
            pzvResetNewControlDefaults(*frame.painter_);
        return 0;
    }
    template <unsigned Event>
    static LRESULT passOn(Frame& frame, WPARAM, LPARAM lParam) {
        pzvAsk(*frame.publisher_, Event, reinterpret_cast<WPARAM>(&lParam));
        return 0;
    }
    static LRESULT queryDisconnect(Frame& frame, WPARAM, LPARAM lParam) {
        return pzvAsk(*frame.publisher_, PZVE_QUERYROWSGO, static_cast<WPARAM>(lParam)) != 0;
    }
    static LRESULT queryDialog(Frame& frame, WPARAM, LPARAM) {
        return pzvAsk(*frame.publisher_, PZVOC_FINISHEDITS) != 0;
    }
    static LRESULT applyText(Frame& frame, WPARAM wParam, LPARAM lParam) {
        if (!frame.painter() || !lParam) return 0;
        const std::string_view text = reinterpret_cast<const char*>(lParam);
        if (wParam == KXAPPLY_FORMAT) applyFormat(frame, text);
        if (wParam == KXAPPLY_AGGREGATE) pzvAddAggregateFields(*frame.painter_, text);
        frame.updateTitle();
        return 0;
    }
    static void applyFormat(Frame& frame, std::string_view text) {
        const std::size_t comma = text.find(',');
        const std::optional<zve::Type> type = FormatType(text);
        if (type && comma != text.npos)
            pzvApplyFormat(*frame.painter_, std::string(text.substr(comma + 1)), *type);
        kxsysFrameCommandDone(frame.app_, frame.document_);
    }
    static LRESULT getFormat(Frame& frame, WPARAM, LPARAM lParam) {
        if (frame.painter()) *reinterpret_cast<std::string*>(lParam) = pzvSelectedFormat(*frame.painter_);
        return 0;
    }
    static LRESULT objectSaved(Frame& frame, WPARAM wParam, LPARAM lParam) {
        return wParam == kObjectSaved ? refreshNested(frame, wParam, lParam) : 0;
    }
    // Whether that changed what was saved.
    static LRESULT refreshNested(Frame& frame, WPARAM, LPARAM) {
        if (!frame.painter() || !frame.app_->savedObject) return 0;
        const bool wasSaved = !pzvHasChanges(*frame.painter_);
        pzvRefreshNestedReports(*frame.painter_, *frame.app_->savedObject);
        if (!wasSaved || !frame.painter() || !pzvHasChanges(*frame.painter_)) return 0;
        // Nobody means to keep what was deleted only because it follows another one.
        const bool isKept = !pzvIsDeleted(*frame.painter_);
        if (!isKept) frame.painter_->undoStack->MarkSaved();
        return isKept;
    }
    static LRESULT settleChanges(Frame& frame, WPARAM, LPARAM) {
        frame.resumeDesign();
        if (!frame.painter()) return 0;
        pzvLeaveTabOrder(*frame.painter_);
        const bool goesOn = !pzvPromptSave(*frame.painter_);
        if (frame.painter_) frame.painter_->tool = PZV_KIND::POINTER;
        return goesOn;
    }
    static LRESULT isPainter(Frame&, WPARAM, LPARAM) { return 1; }
    static LRESULT mayClose(Frame& frame, WPARAM wParam, LPARAM lParam) {
        getApp(frame, wParam, lParam);
        return !frame.refusesClose();
    }
    static LRESULT getApp(Frame& frame, WPARAM, LPARAM lParam) {
        *reinterpret_cast<KX_APPRECORD**>(lParam) = frame.app_;
        return 0;
    }
    static LRESULT describeObject(Frame& frame, WPARAM, LPARAM lParam) {
        if (!frame.painter() || !lParam) return 0;
        const PZV_PAINTER& painter = *frame.painter_;
        const auto entry = painter.boundToFile ? std::nullopt : kxvmLibSplitName(painter.objectName);
        if (!entry && !painter.boundToFile) return 0;
        auto& request = *reinterpret_cast<PZV_OPENREQUEST*>(lParam);
        request.entryName = entry ? entry->entry : "";
        request.path = entry ? entry->library : painter.objectName;
        request.objectKind = entry ? KXOBJECT_ENTRY : KXOBJECT_FILE;
        request.windowKind = frame.request_.windowKind;
        return 1;
    }
    static LRESULT queryHolds(Frame& frame, WPARAM, LPARAM lParam) {
        if (!lParam || !frame.holds(*reinterpret_cast<const PZV_OPENREQUEST*>(lParam)) ||
            pzvIsReplaced(*frame.painter_))
            return 0;
        const HWND caption = GetParent(frame.document_);
        SendMessage(frame.app_->mdiClient, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(caption), 0);
        return reinterpret_cast<LRESULT>(caption);
    }
    static LRESULT showDesignView(Frame& frame, WPARAM, LPARAM) {
        frame.panes_->ShowView(PZVIEW_DESIGN);
        return 0;
    }
    static LRESULT objectNamed(Frame& frame, WPARAM, LPARAM lParam) {
        PZV_OBJECTNAMED named = *reinterpret_cast<const PZV_OBJECTNAMED*>(lParam);
        frame.updateTitle();
        named.title = pzvViewTitle(*named.painter, texts::kPreviewView);
        pzvAsk(*frame.publisher_, PZVE_OBJECTEVENT, reinterpret_cast<WPARAM>(&named));
        return 0;
    }
    static LRESULT objectChanged(Frame& frame, WPARAM, LPARAM lParam) {
        if (!frame.painter()) return 0;
        frame.painter_->modified = true;
        frame.updateTitle();
        pzvAsk(*frame.publisher_, PZVE_HOSTCHANGE, static_cast<WPARAM>(lParam));
        return 0;
    }
    static LRESULT objectReturned(Frame& frame, WPARAM, LPARAM lParam) {
        return pzvAsk(*frame.publisher_, PZVE_REPLACEOBJECT, reinterpret_cast<WPARAM>(&lParam)) != 0;
    }
    static LRESULT runWindowGone(Frame& frame, WPARAM, LPARAM) {
        frame.updateTitle();
        kxsysShowOwnerWindow(frame.app_, reinterpret_cast<WPARAM>(frame.document_));
        return 0;
    }
    static LRESULT undoFailed(Frame& frame, WPARAM, LPARAM) {
        kxsysMessageById(frame.app_, zvResources(), texts::kUndoViewGone, KXMSG_ERROR);
        frame.registry_->QueryService<IKX_UndoStack>()->Clear();
        frame.publisher_->Publish(nullptr, PZVE_ROWSRESET, 0, 0);
        return 0;
    }
    static LRESULT statusText(Frame& frame, WPARAM, LPARAM lParam) {
        kxsysSetStatusPane(frame.app_, frame.document_, 0, reinterpret_cast<const char*>(lParam));
        return 0;
    }
    static LRESULT layoutInfo(Frame& frame, WPARAM wParam, LPARAM) {
        if (frame.painter()) pzvWriteLayoutInfo(*frame.painter_, static_cast<PZV_LAYOUTINFO>(wParam));
        return 0;
    }
};

namespace {

struct Handler {
    UINT message;
    LRESULT (*handle)(CKXWS_ZevoformPainter& frame, WPARAM wParam, LPARAM lParam);
};
constexpr Handler kHandlers[] = {
    {WM_CREATE, DocumentMessages::create},
    {WM_DESTROY, DocumentMessages::destroy},
    {WM_NCDESTROY, DocumentMessages::lastMessage},
    {WM_CLOSE, DocumentMessages::close},
    {WM_QUERYENDSESSION, DocumentMessages::close},
    {WM_COMMAND, DocumentMessages::command},
    {WM_INITMENU, DocumentMessages::initMenu},
    {WM_MENUSELECT, DocumentMessages::menuSelect},
    {WM_NOTIFY, DocumentMessages::notify},
    {KXFM_STATUSWIDTH, DocumentMessages::statusWidth},
    {KXFM_TOOLBAR, DocumentMessages::toolbar},
    {KXFM_OPENEDFROM, DocumentMessages::openedFrom},
    {KXFM_SHOWSELECTION, DocumentMessages::showSelection},
    {KXFM_3, DocumentMessages::passOn<PZVE_HOST34012>},
    {KXFM_DISCONNECTING, DocumentMessages::passOn<PZVE_DISCONNECTING>},
    {KXFM_QUERYDISCONNECT, DocumentMessages::queryDisconnect},
    {KXFM_QUERYDIALOG, DocumentMessages::queryDialog},
    {KXFM_CONNECTED, DocumentMessages::passOn<PZVE_CONNECTED>},
    {KXFM_25, DocumentMessages::passOn<PZVE_HOST35009>},
    {KXFM_8, DocumentMessages::applyText},
    {KXFM_GETFORMAT, DocumentMessages::getFormat},
    {KXFM_OBJECTSAVED, DocumentMessages::objectSaved},
    {PZVM_REFRESHNESTED, DocumentMessages::refreshNested},
    {PZVM_SETTLECHANGES[0], DocumentMessages::settleChanges},
    {PZVM_SETTLECHANGES[1], DocumentMessages::settleChanges},
    {PZVM_ISPAINTER[0], DocumentMessages::isPainter},
    {PZVM_ISPAINTER[1], DocumentMessages::isPainter},
    {PZVM_MAYCLOSE, DocumentMessages::mayClose},
    {PZVM_GETAPP, DocumentMessages::getApp},
    {PZVM_DESCRIBEOBJECT, DocumentMessages::describeObject},
    {PZVM_QUERYHOLDS, DocumentMessages::queryHolds},
    {PZVM_SHOWDESIGNVIEW, DocumentMessages::showDesignView},
    {PZVM_OBJECTRETURNED, DocumentMessages::objectReturned},
    {PZVM_RUNWINDOWGONE, DocumentMessages::runWindowGone},
    {PZVM_OBJECTNAMED, DocumentMessages::objectNamed},
    {PZVM_OBJECTCHANGED, DocumentMessages::objectChanged},
    {PZVM_UNDOVIEWGONE, DocumentMessages::undoFailed},
    {PZVM_SETSTATUSTEXT, DocumentMessages::statusText},
    {PZVM_WRITELAYOUTINFO, DocumentMessages::layoutInfo},
};

}  // namespace

LRESULT CKXWS_ZevoformPainter::DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) {
    document_ = document;
    LRESULT answer = 0;
    if (panes_ && panes_->FilterMessage(message, wParam, lParam, &answer)) return answer;
    const auto handler = std::ranges::find(kHandlers, message, &Handler::message);
    return handler == std::end(kHandlers) ? 0 : handler->handle(*this, wParam, lParam);
}

bool CKXWS_ZevoformPainter::holds(const PZV_OPENREQUEST& request) {
    if (!painter() || painter_->objectName.empty() || request.windowKind != request_.windowKind) return false;
    if (request.entryName.empty())
        return painter_->boundToFile && SameFile(request.path, painter_->objectName);
    const auto name = kxvmLibSplitName(painter_->objectName);
    return name && !painter_->boundToFile && SameFile(request.path, name->library) &&
           zve::sameName(pzvWithoutExtension(request.entryName), pzvWithoutExtension(name->entry));
}

// ---- Commands ----

// The property view and the toolbar's text box say how the design's selection is: they belong to it.
void CKXWS_ZevoformPainter::followFocus() {
    const bool isDesigns = kxsysTextBoxHasFocus(app_, document_) ||
                           pzvAsk(*publisher_, PZVOC_FOLLOWFOCUS, reinterpret_cast<WPARAM>(GetFocus()));
    if (isDesigns) pzvAsk(*publisher_, PZVOC_FOLLOWFOCUS, reinterpret_cast<WPARAM>(painter_->designWindow));
}

void CKXWS_ZevoformPainter::runCommand(const PZV_COMMANDRECORD& record) {
    if (record.command == IDM_DESIGN) resumeDesign();
    if (!painter()) return;
    followFocus();
    const PZV_COMMAND* command = pzvFindCommand(record.command);
    if (!command || pzvIsAnotherViews(*painter_, *command, activeView_)) {
        publisher_->Publish(nullptr, PZVE_COMMAND, reinterpret_cast<WPARAM>(&record), 0);
        return;
    }
    if (!pzvIsCommandEnabled(*painter_, *command)) return;
    if (command->traits & PZVCMD_DIALOG && pzvAsk(*publisher_, PZVOC_FINISHEDITS) != 0) return;
    command->run(*painter_, record);
    // It may have closed the document.
    if (!painter_) return;
    if (command->traits & PZVCMD_TOOL) {
        pzvAsk(*publisher_, PZVE_TOOLCHANGED);
        // A tool is used in the design. The text box also tells what the program wrote into it.
        if (record.command != IDM_TOOLBAR_TEXTBOX && !pzvSelectsControls(activeView_))
            pzvAsk(*publisher_, PZVOC_SHOWVIEW, reinterpret_cast<WPARAM>(PZVIEW_DESIGN));
    }
    kxsysFrameCommandDone(app_, document_);
    updateTitle();
}

void CKXWS_ZevoformPainter::showCommandStates() {
    followFocus();
    pzvShowAllCommandStates(*painter_, kxsysGetFrameMenu(app_, document_), activeView_);
    pzvAsk(*publisher_, PZVOC_INITMENU);
    pzvShowPopupStates(kxsysGetFrameMenu(app_, document_));
    updateTitle();
}
