#include "generate/report_rows.h"

#include "control/control.h"
#include "resources/resources.h"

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

}  // namespace

bool pzvTakeRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason) {
    if (const auto preview = reinterpret_cast<HWND>(pzvAsk(pzvPublisherOf(painter), PZVE_PREVIEW))) {
        const FrameDisabled disabled(painter.app->frameWindow);
        zveTakeReportData(preview, &object);
        return true;
    }
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    if (!object.object.savedRows.empty() || header.dataSource != ZVE_DATASOURCE::SELECT) return true;
    PZVT_ARGVALUES values;
    if (!header.arguments.entries.empty() &&
        !zveArgumentsDialog(painter.documentWindow, header.arguments, values))
        return false;
    const HiddenControl control(painter, object);
    const FrameDisabled disabled(painter.app->frameWindow);
    const bool retrieved = zveSendMessage(control, ZVEM_RETRIEVE, 0, reinterpret_cast<LPARAM>(&values)) >= 0;
    if (retrieved)
        zveTakeReportData(control, &object);
    else
        reason = zveLastMessage(control);
    return retrieved;
}
