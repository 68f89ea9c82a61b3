#include "generate/report_rows.h"

#include "control/control.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

// A control that runs the object, where nobody sees it.
class HiddenControl {
  public:
    HiddenControl(const PZV_PAINTER& painter, const ZVE_OBJECT& object) {
        constexpr int kId = 1000;
        PZV_COMPILED copy(zveCopyObject(&object));
        control_ = zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 1, 1, painter.surface, kId, zvResources(),
                                   copy.get());
        if (control_) copy.release();
        zveSetTransObject(control_, painter.app->transaction);
    }
    ~HiddenControl() { DestroyWindow(control_); }
    HiddenControl(const HiddenControl&) = delete;
    HiddenControl& operator=(const HiddenControl&) = delete;

    operator HWND() const { return control_; }

  private:
    HWND control_;
};

// Messages come through while there are many rows, and none may close the painter.
class FrameDisabled {
  public:
    explicit FrameDisabled(HWND frame) : frame_(frame) { EnableWindow(frame, false); }
    ~FrameDisabled() { EnableWindow(frame_, true); }
    FrameDisabled(const FrameDisabled&) = delete;
    FrameDisabled& operator=(const FrameDisabled&) = delete;

  private:
    HWND frame_;
};

PZV_ROWS TakeThoseOf(HWND control, ZVE_OBJECT& object, std::string& reason) {
    if (zveTakeReportData(control, &object)) return PZV_ROWS::OTHERS;
    reason = zveLastMessage(control);
    return PZV_ROWS::MISSING;
}

}  // namespace

bool pzvShowsOtherRows(const PZV_PAINTER& painter) {
    IKX_Publisher& publisher = pzvPublisherOf(painter);
    if (pzvAsk(publisher, PZVE_RETRIEVING)) return true;
    return !pzvAsk(publisher, PZVE_QUERYKEPTROWS) && pzvAsk(publisher, PZVE_PREVIEW);
}

PZV_ROWS pzvTakeRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason) {
    IKX_Publisher& publisher = pzvPublisherOf(painter);
    if (pzvAsk(publisher, PZVE_RETRIEVING)) {
        reason = LoadString(zvResources(), texts::kRowsStillCome);
        return PZV_ROWS::MISSING;
    }
    if (pzvAsk(publisher, PZVE_QUERYKEPTROWS)) return PZV_ROWS::ITS_OWN;
    if (const auto preview = reinterpret_cast<HWND>(pzvAsk(publisher, PZVE_PREVIEW))) {
        const FrameDisabled disabled(painter.app->frameWindow);
        return TakeThoseOf(preview, object, reason);
    }
    // It may show some for which the design has no place any more.
    if (!pzvMayRowsGo(publisher)) return PZV_ROWS::MISSING;
    return pzvRetrieveRows(painter, object, reason);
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
    const FrameDisabled disabled(painter.app->frameWindow);
    // Without values the control asks for those of the reports within.
    const LPARAM given = values.values.empty() ? 0 : reinterpret_cast<LPARAM>(&values);
    if (zveSendMessage(control, ZVEM_RETRIEVE, 0, given) >= 0) return TakeThoseOf(control, object, reason);
    reason = zveLastMessage(control);
    return PZV_ROWS::MISSING;
}
