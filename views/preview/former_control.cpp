#include "views/preview/former_control.h"

namespace preview {

void KeepLook(const PZVT_RUNWINDOW& run, HWND former) {
    for (const std::string path : {"zevoform.zoom", "zevoform.print.preview"})
        pzvtModifyDisplay(run, path + '=' + zveDescribe(former, path));
    zveKeepAnswers(former, run.control);
}

void KeepRows(PZVT_RUNWINDOW& run, HWND former, bool areArranged, bool hasOtherReports) {
    zveShareData(former, run.control);
    if (!hasOtherReports) zveHandOverReports(former, run.control);
    if (!areArranged) {
        ArrangeRows(run);
        pzvtRowsReordered(run);
    }
    KeepPlace(run, former);
}

void ArrangeRows(const PZVT_RUNWINDOW& run) {
    zveSendMessage(run.control, ZVEM_FILTER, 0, 0);
    if (run.window) pzvtShowReady(run);
}

void KeepPlace(const PZVT_RUNWINDOW& run, HWND former) {
    long row = 0;
    int column = 0;
    zveGetCurrentCell(former, &row, &column);
    const std::string first = zveDescribe(former, "zevoform.firstrowonpage");
    zveSendMessage(run.control, ZVEM_GO_TO_ROW, 0, std::atol(first.c_str()));
    zveSetCurrentCell(run.control, row, column);
    SendMessage(run.control, WM_HSCROLL, MAKEWPARAM(SB_THUMBPOSITION, GetScrollPos(former, SB_HORZ)), 0);
}

}  // namespace preview
