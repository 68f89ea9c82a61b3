#include "painter/editing/column_map.h"

#include <algorithm>

#include "painter/object/bands.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"

namespace {

constexpr unsigned kInvalidCompute = 3620;
constexpr unsigned kInvalidFilter = 3621;
constexpr unsigned kInvalidClientName = 3622;
constexpr unsigned kSortChanged = 3628;
constexpr unsigned kGroupChanged = 3629;
constexpr std::uint8_t kTextType = 1;

class Check {
  public:
    explicit Check(const PZV_PAINTER& painter)
        : painter_(painter), request_(pzvNewExpressionRequest(painter)) {}

    bool isValid(const std::string& expression) {
        request_.text = expression;
        return zveParseExpression(request_) != 0;
    }
    bool isText(const std::string& expression) {
        return isValid(expression) && request_.resultType == kTextType;
    }
    bool isCondition(const std::string& expression) {
        request_.text = expression;
        return zveParseCondition(request_) != 0;
    }
    void commentOut(std::string& expression, bool valid, unsigned message) {
        if (valid) return;
        tell(message, expression);
        expression = "/* " + expression + " */";
    }
    void tell(unsigned message, const std::string& argument = {}) const {
        pzvMessageFromId(painter_, nullptr, MB_ICONEXCLAMATION, message, {argument});
    }

  private:
    const PZV_PAINTER& painter_;
    PZV_EXPRREQUEST request_;
};

void ReleaseControl(PZV_PAINTER& painter, HGOB gob) {
    if (PZV_CONTROL* control = pzvControlOf(painter, gob)) pzvFreeControl(painter, *control);
}

// In a grid all that stands in the column goes with it.
void DeleteColumnControl(PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const HGRIDCOLUMN gridColumn = control.as<PZV_COLUMNPART>().gridColumn;
    const HGOB gob = control.gob;
    const auto release = [&painter](HGOB gone) { ReleaseControl(painter, gone); };
    if (gridColumn) kxDrawColumnDelete(painter.surface, gridColumn, true, release);
    if (!pzvControlOf(painter, gob)) return;
    release(gob);
    kxDrawGobDelete(painter.surface, gob, true);
}

void RedrawColumnControl(PZV_PAINTER& painter, PZV_CONTROL& control) {
    const HWND surface = painter.surface;
    const HGOB field = pzvColumnField(painter, control.gob);
    pzvCreateColumnGob(painter, control,
                       {.band = kxDrawGetSection(surface, control.gob),
                        .font = kxDrawGetTextFont(surface, field),
                        .background = kxDrawGetGobBk(surface, field),
                        .textColor = kxDrawGetTextColor(surface, field),
                        .place = pzvGetColumnGobRect(painter, control.gob)});
}

void MapColumnControls(PZV_PAINTER& painter, const std::vector<int>& map) {
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        // An earlier column may have taken it along.
        PZV_CONTROL* control = pzvControlOf(painter, gob);
        auto* column = control ? control->is<PZV_COLUMNPART>() : nullptr;
        if (!column) continue;
        const auto number = static_cast<std::size_t>(column->columnNumber);
        column->columnNumber = number < map.size() ? map[number] : -1;
        if (column->columnNumber < 0)
            DeleteColumnControl(painter, *control);
        else
            RedrawColumnControl(painter, *control);
    }
}

void CheckComputes(PZV_PAINTER& painter, Check& check) {
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        auto* compute = pzvControlOf(painter, gob)->is<PZV_COMPUTEPART>();
        if (!compute || pzvIsCommentedOut(compute->expression)) continue;
        check.commentOut(compute->expression, check.isValid(compute->expression), kInvalidCompute);
        kxDrawSetTextString(painter.surface, gob, compute->expression.c_str(), false);
    }
}

void CheckClientNames(PZV_PAINTER& painter, Check& check) {
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        auto* blob = pzvControlOf(painter, gob)->is<PZV_TABLEBLOBPART>();
        if (!blob || pzvIsCommentedOut(blob->clientName)) continue;
        check.commentOut(blob->clientName, check.isText(blob->clientName), kInvalidClientName);
    }
}

void CheckRichText(PZV_RICHTEXT& text, Check& check) {
    for (ZVE_RICHTEXTFIELD& field : text.computes)
        if (!pzvIsCommentedOut(field.expression))
            check.commentOut(field.expression, check.isValid(field.expression), kInvalidCompute);
}

void CheckGroups(PZV_PAINTER& painter, Check& check) {
    int level = 0;
    for (PZV_GROUP& group : painter.object->groups) {
        const bool changed = std::erase_if(group.by, [&](const std::string& by) {
                                 return !by.empty() && !check.isValid(by);
                             }) > 0;
        if (group.by.empty()) group.by.emplace_back();
        kxDrawSectionText(painter.surface, group.header, pzvGroupBandText(group, level, true));
        kxDrawSectionText(painter.surface, group.trailer, pzvGroupBandText(group, level, false));
        ++level;
        if (changed) check.tell(kGroupChanged, std::to_string(level));
    }
}

// Names of controls that went are no longer in the list.
void RefreshSuppressedNames(PZV_PAINTER& painter) {
    std::string kept;
    std::string_view names = painter.object->suppressedNames;
    while (!names.empty()) {
        const std::string_view name = names.substr(0, names.find('\t'));
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        if (!painter.names.contains(std::string(name))) continue;
        if (!kept.empty()) kept += '\t';
        kept += name;
    }
    painter.object->suppressedNames = std::move(kept);
}

}  // namespace

void pzvApplyColumnMap(PZV_PAINTER& painter, const std::vector<int>& map) {
    if (!painter.object) return;
    PZV_OBJECTDEF& object = *painter.object;
    if (!object.richText) {
        pzvClearSelection(painter);
        MapColumnControls(painter, map);
    }
    Check check(painter);
    if (object.richText) CheckRichText(*object.richText, check);
    CheckComputes(painter, check);
    if (std::string& filter = object.table.filter; !pzvIsCommentedOut(filter))
        check.commentOut(filter, check.isCondition(filter), kInvalidFilter);
    if (std::erase_if(object.table.sort,
                      [&](const ZVE_SORTKEY& key) { return !check.isValid(key.expression); }))
        check.tell(kSortChanged);
    CheckGroups(painter, check);
    CheckClientNames(painter, check);
    if (!object.richText) RefreshSuppressedNames(painter);
}
