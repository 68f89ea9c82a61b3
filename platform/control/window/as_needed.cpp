#include "control/window/as_needed.h"

#include <algorithm>
#include <optional>

#include "control/dialogs/progress.h"
#include "control/window/control_window.h"
#include "database/reads.h"
#include "engine/access/scope.h"

namespace control {
namespace {

bool DependsOnAll(const zve::Element& element, const zve::ObjectScope& scope) {
    const auto one = [&](std::string_view text) {
        std::string error;
        const auto expression = zve::Expression::compile(text, scope, error);
        return expression && expression->dependsOnAll();
    };
    return one(element.value("expression")) || one(element.value("compute")) ||
           one(element.value("validation")) ||
           std::ranges::any_of(element.attributes,
                               [&](const zve::Attribute& attribute) { return one(attribute.expression); }) ||
           std::ranges::any_of(element.children,
                               [&](const zve::Element& child) { return DependsOnAll(child, scope); });
}

constexpr UINT kPause = 10;  // milliseconds

// Takes some of the rows that wait. Gives the milliseconds until the next ones; nothing when none are left,
// or when they take too long: nobody could save or scroll on meanwhile.
std::optional<UINT> TakeAside(ControlWindow& control) {
    constexpr DWORD kSlice = 20, kLongRow = 1000;
    const KX_DBCURSOROWNER cursor = control.report.rows->missing.waiting;
    if (!cursor) return std::nullopt;
    if (control.isBusy()) return kPause;
    const DWORD begun = GetTickCount();
    const auto spent = [&] { return GetTickCount() - begun; };
    Lookout lookout;
    bool areAll = false;
    {
        const auto running = control.retrieval.begin();
        // What people do in a short while waits, and nothing of it is refused.
        kxvmDbWhileWaiting(*cursor, [&] {
            if (spent() > kLongRow) lookout.lookIfDue();
            return !control.stopped();
        });
        areAll = kxvmDbTakeAside(*cursor, [&] { return spent() < kSlice; });
        kxvmDbWhileWaiting(*cursor, {});
    }
    if (control.window && control.stopped()) control.endRetrieve(control.retrieval.whyStopped());
    if (areAll || !control.window || spent() > kLongRow) return std::nullopt;
    // Most of the time is theirs.
    return spent() > 2 * kSlice ? 10 * spent() : kPause;
}

void TakeAsideAfter(UINT pause, HWND control) {
    SetTimer(control, ControlWindow::kAsideTimer, pause, [](HWND timed, UINT, std::uintptr_t timer, DWORD) {
        KillTimer(timed, timer);
        const auto shown = ControlWindow::of(timed);
        const std::optional<UINT> next = shown ? TakeAside(*shown) : std::nullopt;
        if (next) TakeAsideAfter(*next, timed);
    });
}

}  // namespace

bool MayWait(const ZVE_OBJECT& object) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    if (!header.retrieveAsNeeded || !header.sort.empty() || !header.filter.empty()) return false;
    const zve::ObjectScope scope(object);
    return std::ranges::none_of(object.object.elements, [&](const zve::Element& element) {
        return element.section == zve::Section::REPORT || element.section == zve::Section::GRAPH ||
               element.section == zve::Section::CROSSTAB ||
               (element.section == zve::Section::GROUP && element.has("sort")) ||
               DependsOnAll(element, scope);
    });
}

void FreeFile(HWND control) {
    TakeAsideAfter(kPause, control);
}

void ControlWindow::fetchWaiting(bool all) {
    all |= isPreview();
    const KX_DBCURSOROWNER cursor = retrieved().missing.waiting;
    if (!cursor || isBusy() || (!all && scrolled_.reachFarDown()) ||
        (transaction && kxvmDbIsAtWork(*transaction)))
        return;
    lastMessage.clear();
    {
        const auto running = retrieval.begin();
        fetch(cursor, all ? Wanted::All : Wanted::Ahead);
    }
    if (!window) return;
    if (!retrieved().missing.waiting) endWaiting();
    updateScrollBars();
}

void ControlWindow::fetchForSight() {
    if (retrieved().missing.waiting) fetchWaiting(!MayWait(*report.object));
}

bool ControlWindow::isWhole(const std::string& objection) {
    if (!objection.empty()) tell(objection);
    return objection.empty() && window;
}

bool ControlWindow::fetchRows() {
    fetchWaiting(true);
    return isWhole(retrieved().missing.objection());
}

bool ControlWindow::fetchAll() {
    if (!acceptRichText() || !fetchRows()) return false;
    reportsWithin.fetchNeeded();
    return isWhole(reportsWithin.objection());
}

void ControlWindow::endWaiting() {
    if (const std::string why = retrieved().missing.objection(); !why.empty()) tell(why);
    notify(ZVEN_RETRIEVE_END);
}

}  // namespace control
