#include "generate/report_rows.h"

#include <functional>

#include "control/control.h"
#include "control/kept_reports.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "win32/owned.h"

namespace {

// A control that runs the object, where nobody sees it.
class HiddenControl {
  public:
    HiddenControl(const PZV_PAINTER& painter, const ZVE_OBJECT& object) {
        constexpr int kId = 1000;
        PZV_COMPILED copy(zveCopyObject(&object));
        control_ = win32::Owned(zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 1, 1, painter.surface, kId,
                                                zvResources(), copy.get()));
        if (control_) copy.release();
        zveSetTransObject(control_, painter.app->transaction);
    }
    operator HWND() const { return control_; }

  private:
    win32::Owned<HWND> control_;
};

// Rows may take long to come, or never end. Messages come through meanwhile: none may close the painter, but
// who has waited long enough cancels.
class Gathering {
  public:
    Gathering(const PZV_PAINTER& painter, HWND control)
        : frame_(painter.app->frameWindow), focus_(GetFocus()) {
        constexpr DialogControl kControls[] = {
            dialog::label("Retrieving the rows of the report...", kText).at(0, 0).size(40)};
        constexpr DialogControl kButtons[] = {dialog::cancel()};
        DialogTemplate layout{painter.title, kControls, kButtons};
        layout.style &= ~WS_VISIBLE;
        dialog_ =
            CreateDialogIndirectParam(nullptr, layout, frame_, procedure, reinterpret_cast<LPARAM>(control));
        constexpr UINT kUnnoticed = 500;
        SetTimer(dialog_, 1, kUnnoticed, nullptr);
        EnableWindow(frame_, false);
    }
    ~Gathering() {
        const bool hasShown = IsWindowVisible(dialog_);
        EnableWindow(frame_, true);
        DestroyWindow(dialog_);
        if (hasShown && IsWindow(focus_)) SetFocus(focus_);
    }
    Gathering(const Gathering&) = delete;
    Gathering& operator=(const Gathering&) = delete;

    bool isCancelled() const { return GetProp(dialog_, kCancelled) != nullptr; }

  private:
    static constexpr int kText = 100;
    static constexpr const char* kRowsOf = "ROWSOF";
    static constexpr const char* kCancelled = "CANCELLED";

    static std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_INITDIALOG) SetProp(dialog, kRowsOf, reinterpret_cast<void*>(lParam));
        if (message == WM_TIMER) showUnlessAsked(dialog);
        if (message != WM_COMMAND || LOWORD(wParam) != IDCANCEL) return message == WM_INITDIALOG;
        SetProp(dialog, kCancelled, dialog);
        SetDlgItemText(dialog, kText, "Cancelling...");
        EnableWindow(GetDlgItem(dialog, IDCANCEL), false);
        zveEndRetrieve(static_cast<HWND>(GetProp(dialog, kRowsOf)));
        return 1;
    }
    // The rows may need answers first.
    static void showUnlessAsked(HWND dialog) {
        const HWND active = GetActiveWindow();
        if (active && active != GetParent(dialog)) return;
        KillTimer(dialog, 1);
        ShowAlone(dialog);
    }

    HWND frame_, focus_, dialog_ = nullptr;
};

// Missing without a reason: the person cancelled.
PZV_ROWS Gather(const PZV_PAINTER& painter, HWND control, std::string& reason,
                const std::function<bool()>& take) {
    const Gathering gathering(painter, control);
    const bool isWhole = take();
    if (isWhole && !gathering.isCancelled()) return PZV_ROWS::OTHERS;
    reason = gathering.isCancelled() ? std::string() : zveLastMessage(control);
    return PZV_ROWS::MISSING;
}

bool KeepAll(HWND control, ZVE_OBJECT& object) {
    return zveAskForReports(control) && zveKeepReportData(control, &object);
}

// Of an object that has rows of its own. It may ask for other reports within them than those that it has.
PZV_ROWS CompleteReports(const PZV_PAINTER& painter, HWND control, ZVE_OBJECT& object, std::string& reason) {
    const std::size_t before = object.object.elements.size();
    const PZV_ROWS taken = Gather(painter, control, reason, [&] { return zveKeepReports(control, &object); });
    const bool isSame = taken == PZV_ROWS::OTHERS && object.object.elements.size() == before;
    return isSame ? PZV_ROWS::ITS_OWN : taken;
}

PZV_ROWS CompleteReports(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason) {
    if (const auto preview = reinterpret_cast<HWND>(pzvAsk(pzvPublisherOf(painter), PZVE_PREVIEW)))
        return CompleteReports(painter, preview, object, reason);
    if (!zveLacksReports(object.object)) return PZV_ROWS::ITS_OWN;
    return CompleteReports(painter, HiddenControl(painter, object), object, reason);
}

}  // namespace

bool pzvShowsOtherRows(const PZV_PAINTER& painter) {
    IKX_Publisher& publisher = pzvPublisherOf(painter);
    if (pzvAsk(publisher, PZVE_RETRIEVING)) return true;
    return !pzvAsk(publisher, PZVE_QUERYKEPTROWS) && pzvAsk(publisher, PZVE_PREVIEW);
}

PZV_ROWS pzvKeepShownRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason) {
    IKX_Publisher& publisher = pzvPublisherOf(painter);
    if (pzvAsk(publisher, PZVE_RETRIEVING)) {
        reason = LoadString(zvResources(), texts::kRowsStillCome);
        return PZV_ROWS::MISSING;
    }
    if (pzvAsk(publisher, PZVE_QUERYKEPTROWS)) return CompleteReports(painter, object, reason);
    if (const auto preview = reinterpret_cast<HWND>(pzvAsk(publisher, PZVE_PREVIEW)))
        return Gather(painter, preview, reason, [&] { return KeepAll(preview, object); });
    // It may show some for which the design has no place any more.
    if (!pzvMayRowsGo(publisher)) return PZV_ROWS::MISSING;
    return object.object.savedRows.empty() ? pzvRetrieveRows(painter, object, reason)
                                           : CompleteReports(painter, object, reason);
}

PZV_ROWS pzvRetrieveRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    // The rows of a composite are those of the reports within.
    const bool retrieves =
        header.dataSource == ZVE_DATASOURCE::SELECT || pzvGetObjectStyle(&object) == PZV_STYLE::COMPOSITE;
    if (!object.object.savedRows.empty() || !retrieves) return PZV_ROWS::ITS_OWN;
    PZVT_ARGVALUES values;
    if (!header.arguments.entries.empty() &&
        !zveArgumentsDialog(painter.documentWindow, header.arguments, values))
        return PZV_ROWS::MISSING;
    const HiddenControl control(painter, object);
    return Gather(painter, control, reason, [&] {
        return zveSendMessage(control, ZVEM_RETRIEVE, 0, reinterpret_cast<LPARAM>(&values)) >= 0 &&
               KeepAll(control, object);
    });
}
