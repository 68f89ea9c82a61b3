// Which views a painter shows, and how its window is parted among them.
#include <algorithm>
#include <utility>

#include "painter/frame/frame.h"
#include "painter/views/design_view.h"
#include "propmodel/follow.h"
#include "runtime/files/extension.h"

const char* const CKXWS_ZevoformPainter::kDefaultLayout =
    "KXTR{0 KXTV{0 KXTR{0 ZVLO{0 }52 ZVPR{0 }48 }77 KXPL{0 0}23 }70 "
    "KXTV{0 ZVEX{0 }50 KXTB{0 ZVCS{0 }ZVDA{0 }ZVCL{0 }0 }50 }30 }";

namespace {

constexpr const char* kLayoutSection = "Zevoform";
constexpr const char* kLayoutKey = "Layout\\Default";
// The layout has a place for the preview whether or not somebody has opened it.
constexpr const char* kPreviewKey = "Layout\\Preview";
constexpr const char* kReportLayout = "KXTR{0 KXTB{0 ZVLO{0 }ZVPR{0 }1 }100 }";

}  // namespace

void CKXWS_ZevoformPainter::layOutViews() {
    const auto opening = std::make_shared<PZV_OPENING>(
        PZV_OPENING{app_, document_, request_, asReport_ || app_->companionTool, newObject_});
    registry_->RegisterService(opening);
    isReportFile_ = kxvmHasExtension(request_.path, ".qrf");
    const std::string own = kxsysProfileGetString(app_, kLayoutSection, kLayoutKey, "");
    opening->previews =
        isReportFile_ || (!own.empty() && kxsysProfileGetInt(app_, kLayoutSection, kPreviewKey, 0) != 0);
    if (!panes_->SetLayout(isReportFile_ ? kReportLayout : own)) panes_->SetLayout(kDefaultLayout);
    // A damaged layout may lack it, and no object would open any more.
    if (!painter()) panes_->ShowView(PZVIEW_DESIGN);
    opening->isDone = true;
}

// Views that the object's style has no use for leave the panes to the others, until one comes that has.
void CKXWS_ZevoformPainter::fitViewsToStyle() {
    const PZV_STYLE style = painter_->style();
    fittedStyle_ = style;
    struct Unused {
        PZV_STYLE style;
        const char* view;
    };
    static constexpr Unused kUnused[] = {
        {PZV_STYLE::RICHTEXT, PZVIEW_PROPERTIES}, {PZV_STYLE::RICHTEXT, PZVIEW_CONTROLS},
        {PZV_STYLE::CROSSTAB, PZVIEW_COLUMNS},    {PZV_STYLE::CROSSTAB, PZVIEW_DATA},
        {PZV_STYLE::COMPOSITE, PZVIEW_COLUMNS},   {PZV_STYLE::COMPOSITE, PZVIEW_DATA},
    };
    const auto isUnused = [style](const char* view) {
        return std::ranges::any_of(
            kUnused, [&](const Unused& unused) { return unused.style == style && unused.view == view; });
    };
    for (const char* view : std::exchange(unusedViews_, {}))
        if (isUnused(view))
            unusedViews_.push_back(view);
        else
            panes_->ShowView(view);
    for (const Unused& unused : kUnused) {
        if (unused.style != style || !pzvIsViewOpen(*publisher_, unused.view)) continue;
        unusedViews_.push_back(unused.view);
        pzvAsk(*publisher_, PZVOC_VIEWUNUSED, reinterpret_cast<WPARAM>(unused.view));
    }
    pzvSelectObjectProperties(*painter_);
}

void CKXWS_ZevoformPainter::keepLayout() {
    // Without the design, the next object would open without it, too.
    if (!painter() || isReportFile_) return;
    kxsysProfileSetString(app_, kLayoutSection, kLayoutKey, panes_->GetLayout());
    const bool isOpen = pzvIsViewOpen(*publisher_, PZVIEW_PREVIEW);
    // Who closes it and opens it again wants it.
    if (std::exchange(wasPreviewOpen_, isOpen) && !isOpen) previewsByItself_ = false;
    if (!previewsByItself_) kxsysProfileSetString(app_, kLayoutSection, kPreviewKey, isOpen ? "1" : "0");
}

// Each change was kept as it was made: another document's may be newer.
void CKXWS_ZevoformPainter::keepFirstLayout() {
    if (kxsysProfileGetString(app_, kLayoutSection, kLayoutKey, "").empty()) keepLayout();
}
