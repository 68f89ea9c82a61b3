#include "painter/editing/host_pages.h"

#include "engine/iterator/lists.h"
#include "painter/editing/column_map.h"
#include "painter/editing/group_order.h"
#include "painter/editing/groups.h"
#include "painter/editing/nested_reports.h"
#include "painter/editing/units.h"
#include "painter/selection/selection.h"

namespace {

const PZV_GROUP* GroupIn(const PZV_PAINTER& painter, int number) {
    const std::vector<PZV_GROUP>& groups = painter.object->groups;
    const bool isThere = number > 0 && number <= static_cast<int>(groups.size());
    return isThere ? &groups[static_cast<std::size_t>(number) - 1] : nullptr;
}

const std::vector<ZVE_SORTKEY>* SortIn(const PZV_PAINTER& painter, int group) {
    if (!group) return &painter.object->table.sort;
    const PZV_GROUP* found = GroupIn(painter, group);
    return found ? &found->sort : nullptr;
}

}  // namespace

// ---- Retrieval arguments ----

PZV_ARGSPAGE pzvArgsPageOf(const PZV_PAINTER& painter) {
    return {pzvArgumentRows(painter.object->table.arguments), painter.style() != PZV_STYLE::COMPOSITE};
}

bool pzvInvokeArgsUpdate(PZV_PAINTER& painter, const PZV_ARGSPAGE& page) {
    const PZV_ARGLIST arguments = pzvArgumentsOfRows(page.rows);
    if (arguments == painter.object->table.arguments) return true;
    const auto give = [&](zve::Element& table) {
        if (arguments.entries.empty())
            table.unset("arguments");
        else
            table.set("arguments", zve::argumentList(arguments));
    };
    // Expressions may name those that go.
    pzvSetTableColumns(painter, PZVSTEP_CHANGE, pzvTableColumns(painter), {.table = give});
    return true;
}

// ---- What a nested report gets for its own ----

PZV_NARGPAGE pzvNargPageOf(const PZV_PAINTER& painter) {
    PZV_NARGPAGE page{.painter = &painter};
    const PZV_CONTROL* report = pzvControlOf(painter, painter.current);
    if (!report || report->kind != PZV_KIND::REPORT) return page;
    page.report = report->id;
    page.arguments = *report->arguments;
    page.expressions = zve::listTexts(report->value("nest_arguments"));
    return page;
}

bool pzvInvokeNargsUpdate(PZV_PAINTER& painter, const PZV_NARGPAGE& page) {
    PZV_CONTROL* report = pzvFindControl(painter, page.report);
    if (!report) return false;
    const std::string values = page.expressions.empty() ? "" : pzvNestedValues(page.expressions);
    if (values != report->value("nest_arguments"))
        pzvEditControls(painter, PZVSTEP_CHANGE, {report}, [&](PZV_SAVEDCONTROL& control) {
            if (values.empty())
                control.unset("nest_arguments");
            else
                control.set("nest_arguments", values);
        });
    return true;
}

// ---- Labels ----

bool pzvInvokeLabelUpdate(PZV_PAINTER& painter, const PZV_LABELSPEC& labels) {
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        pzvChangeUnits(painter, labels.units);
        pzvSetLabels(painter, labels);
    });
    return true;
}

// ---- The order of the rows, and their groups ----

PZV_SORTPAGE pzvSortPageOf(const PZV_PAINTER& painter, int group) {
    const std::vector<ZVE_SORTKEY>* keys = SortIn(painter, group);
    return {&painter, group, keys ? *keys : std::vector<ZVE_SORTKEY>()};
}

bool pzvInvokeGroupSortUpdate(PZV_PAINTER& painter, const PZV_SORTPAGE& page) {
    const std::vector<ZVE_SORTKEY>* keys = SortIn(painter, page.group);
    if (!keys) return false;
    if (*keys == page.keys) return true;
    pzvSetSort(painter, page.keys, page.group);
    if (!page.group) pzvOrderChanged(painter);
    return true;
}

PZV_GROUPPAGE pzvGroupPageOf(const PZV_PAINTER& painter, int group) {
    PZV_GROUPPAGE page{.painter = &painter, .group = group};
    if (const PZV_GROUP* found = GroupIn(painter, group)) {
        page.by = found->by;
        page.newPage = found->newPage;
        page.resetsPageCount = found->resetPageCount;
    }
    return page;
}

bool pzvInvokeGroupUpdate(PZV_PAINTER& painter, PZV_GROUPPAGE& page) {
    const PZV_GROUP* found = GroupIn(painter, page.group);
    if (page.group && !found) return false;
    const PZV_GROUP before = found ? *found : PZV_GROUP{};
    if (!found) pzvClearSelection(painter);
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        if (!found) pzvCreateGroup(painter, page.by);
        if (!found) page.group = static_cast<int>(painter.object->groups.size());
        const auto set = [&](bool isOther, zve::PropertyId property, const std::string& value) {
            if (isOther) pzvSetInGroup(painter, page.group, property, value);
        };
        set(found && before.by != page.by, "by", zve::textList(page.by));
        set(before.newPage != page.newPage, "newpage", page.newPage ? "yes" : "no");
        set(before.resetPageCount != page.resetsPageCount, "resetpagecount",
            page.resetsPageCount ? "yes" : "no");
    });
    if (before.by != page.by) pzvOrderChanged(painter);
    return true;
}
