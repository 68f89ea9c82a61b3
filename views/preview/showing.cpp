// How the object is shown, and what the person is told of it.
#include "painter/object/messages.h"
#include "painter/object/preferences.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/preview/running.h"

namespace {

constexpr int kControlId = 5007;

struct HelpTopic {
    const char* dialog;
    int topic;
};
constexpr HelpTopic kHelpTopics[] = {
    {"setfilter", 195},         {"retrieve.argument", 196}, {"importfile", 197},  {"saveas", 199},
    {"retrieve.criteria", 200}, {"setsort", 198},           {"setcrosstab", 201}, {"setsortexpr", 202},
};

std::string FirstDisplay(const PZVT_RUNWINDOW& run) {
    std::string text = "zevoform.message.title=\"" + zveEscapeText(run.title) + '"';
    for (const HelpTopic& topic : kHelpTopics)
        text +=
            std::string(" zevoform.help.typeid.") + topic.dialog + "=\"" + std::to_string(topic.topic) + '"';
    if (const int zoom = kxsysProfileGetInt(run.app, PZV_PREFERENCES, "PrintPreviewZoom", 0); zoom > 0)
        text += " zevoform.print.preview.zoom=" + std::to_string(zoom);
    if (kxsysProfileGetString(run.app, PZV_PREFERENCES, "PrintPreviewRulers", "no") == "yes")
        text += " zevoform.print.preview.rulers=yes";
    if (run.flags & PZVT_ADHOC) text += " zevoform.readonly=yes";
    if (run.flags & PZVT_REPORT && !(run.flags & PZVT_EDITSTEXT)) text += " zevoform.print.preview=yes";
    return text + " zevoform.syntax.modified=no";
}

// Where it shows pages: which one it is, and how many there are.
std::string Evaluated(const PZVT_RUNWINDOW& run, const char* function, const std::string& row) {
    const std::string answer = pzvtDescribe(run, std::string("evaluate('") + function + "()', " + row + ')');
    return answer.empty() ? "1" : answer;
}

std::string PageAcross(const PZVT_RUNWINDOW& run, const std::string& row) {
    const std::string count = Evaluated(run, "pagecountacross", row);
    return count == "1" ? std::string()
                        : pzvFormatFromId(texts::kPageAcrossOf, {Evaluated(run, "pageacross", row), count});
}

std::string RowsInSight(const PZVT_RUNWINDOW& run, const std::string& first, const std::string& rows) {
    const std::string last = pzvtDescribe(run, "zevoform.lastrowonpage");
    return first == last ? pzvFormatFromId(texts::kRowOf, {first, rows})
                         : pzvFormatFromId(texts::kRowsOf, {first, last, rows});
}

// Lists behind their columns come from the database.
void ReleaseRows(const PZVT_RUNWINDOW& run, std::string rows) {
    zveAddSavedRows(run.control, std::move(rows));
    zveSetTransObject(run.control, run.app->transaction);
}

}  // namespace

HWND pzvtSetupControl(PZVT_RUNWINDOW& run, PZV_COMPILED object, preview::ShownRows whose) {
    std::string rows = std::exchange(object->object.savedRows, {});
    RECT area;
    GetClientRect(run.window, &area);
    const HWND made =
        zveCreateWindow("kxzv90", run.name, WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_HSCROLL, 0, 0, area.right,
                        area.bottom, run.window, kControlId, zvResources(), object.get());
    if (!made) return nullptr;
    object.release();
    run.rows = std::move(whose);
    run.control = made;
    zveModify(made, FirstDisplay(run));
    ReleaseRows(run, std::move(rows));
    return run.window ? made : nullptr;
}

void pzvtChangeDesign(PZVT_RUNWINDOW& run, PZV_COMPILED design, ZVE_KEPT kept, preview::ShownRows whose) {
    std::string rows = std::exchange(design->object.savedRows, {});
    run.rows = std::move(whose);
    zveChangeDesign(run.control, design.release(), kept);
    if (kept == ZVE_KEPT::NOTHING) ReleaseRows(run, std::move(rows));
}

void pzvtResize(const PZVT_RUNWINDOW& run, int width, int height) {
    if (!run.control || !width || !height) return;
    MoveWindow(run.control, 0, 0, width, height, true);
    pzvtShowStatus(run);
}

std::string pzvtPageShown(const PZVT_RUNWINDOW& run) {
    return std::to_string(zvePageShown(run.control));
}

namespace {

// As the pages to print are numbered, and as somebody scrolls through them; groups may count their own.
std::string PlaceAmongPages(const PZVT_RUNWINDOW& run) {
    const std::string page = pzvtPageShown(run);  // makes the pages up to it
    return pzvFormatFromId(texts::kPageOf, {page, std::to_string(zvePagesToShow(run.control))});
}

}  // namespace

void pzvtShowStatus(const PZVT_RUNWINDOW& run) {
    if (!run.control || run.retrieving) return;
    const std::string rows = std::to_string(zveSendMessage(run.control, ZVEM_ROW_COUNT, 0, 0));
    const std::string first = rows == "0" ? "1" : pzvtDescribe(run, "zevoform.firstrowonpage");
    const bool hasPages = pzvtIsPrintPreview(run);
    if (pzvtStyle(run) == PZV_STYLE::OLE)
        run.showPlace({}, {});
    else if (rows == "0" && !hasPages)
        run.showPlace(pzvFormatFromId(texts::kNoRows), {});
    else if (hasPages && pzvtStyle(run) == PZV_STYLE::RICHTEXT)
        run.showPlace(pzvFormatFromId(texts::kTextOfRow, {first}), {});
    else if (hasPages)
        run.showPlace(PlaceAmongPages(run), PageAcross(run, first));
    else
        run.showPlace(RowsInSight(run, first, rows), {});
}

PZV_STATUSLAYOUT pzvtStatusLayout(int width) {
    constexpr int kSmallest = 8;
    constexpr int kGap = 2;
    if (width <= kSmallest) return {};
    const int room = width - 4, pane = room / 4 - kGap;
    return {room / 2, {{room / 2 + kGap, pane, {}}, {room / 2 + kGap + pane + kGap, pane, {}}}};
}

void pzvtShowReady(const PZVT_RUNWINDOW& run) {
    const std::string arguments[] = {run.control ? zveStatusText(run.control) : std::string()};
    if (arguments[0].empty() && run.followsDesign && kxsysShowWarningAgain(run.app)) return;
    kxsysMessageById(run.app, zvResources(), arguments[0].empty() ? texts::kRowsReady : texts::kPlainText,
                     KXMSG_PLAIN, arguments);
}

void pzvtRowsDiffer(PZVT_RUNWINDOW& run) {
    if (std::exchange(run.saysSaved, false)) pzvtShowReady(run);
}

void pzvtErrorBox(const PZVT_RUNWINDOW& run, unsigned textId, std::initializer_list<std::string> arguments) {
    MessageBox(run.window, pzvFormatFromId(textId, arguments), run.title, MB_ICONHAND);
}

std::string pzvtDescribe(const PZVT_RUNWINDOW& run, std::string_view path) {
    const std::string answer = zveDescribe(run.control, path);
    return answer == "!" || answer == "?" ? std::string() : answer;
}

void pzvtModifyDisplay(const PZVT_RUNWINDOW& run, std::string_view assignments) {
    const std::string modified = pzvtDescribe(run, "zevoform.syntax.modified");
    zveModify(run.control, std::string(assignments) + " zevoform.syntax.modified=" + modified);
}

PZV_STYLE pzvtStyle(const PZVT_RUNWINDOW& run) {
    return static_cast<PZV_STYLE>(std::atoi(pzvtDescribe(run, "zevoform.processing").c_str()));
}

bool pzvtIsPrintPreview(const PZVT_RUNWINDOW& run) {
    // Labels are only seen on their sheets.
    return pzvtStyle(run) == PZV_STYLE::LABEL || pzvtDescribe(run, "zevoform.print.preview") == "yes";
}
