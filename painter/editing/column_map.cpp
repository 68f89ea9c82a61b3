#include "painter/editing/column_map.h"

#include <algorithm>

#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "painter/editing/erase.h"
#include "painter/editing/suppressed.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "painter/parts/saved.h"
#include "painter/selection/selection.h"

namespace {

constexpr unsigned kInvalidClientName = 3622;
constexpr unsigned kGroupChanged = 3629;

class Check {
  public:
    explicit Check(const PZV_PAINTER& painter)
        : painter_(painter), request_(pzvNewExpressionRequest(painter)) {}

    bool isValid(std::string_view expression) {
        request_.text = expression;
        return zveParseExpression(request_) != 0;
    }
    bool isText(std::string_view expression) {
        return isValid(expression) && request_.resultType == int(zve::Type::String);
    }
    bool isCondition(std::string_view expression) {
        request_.text = expression;
        return zveParseCondition(request_) != 0;
    }
    // What becomes of an expression that is no longer valid.
    std::string commentedOut(std::string_view expression, unsigned message) const {
        tell(message, std::string(expression));
        return "/* " + std::string(expression) + " */";
    }
    void tell(unsigned message, const std::string& argument = {}) const {
        pzvMessageFromId(painter_, nullptr, MB_ICONEXCLAMATION, message, {argument});
    }

  private:
    const PZV_PAINTER& painter_;
    PZV_EXPRREQUEST request_;
};

void MapColumnControls(PZV_PAINTER& painter, const std::vector<int>& map) {
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        // An earlier column may have taken it along.
        PZV_CONTROL* control = pzvControlOf(painter, gob);
        if (!control || control->kind != PZV_KIND::COLUMN) continue;
        const auto place = static_cast<std::size_t>(control->number("id") - 1);
        const int number = place < map.size() ? map[place] : -1;
        if (number < 0) {
            pzvDeleteControl(painter, control->id);
            continue;
        }
        PZV_SAVEDCONTROL saved = pzvSaveControl(painter, *control);
        saved.set("id", std::to_string(number + 1));
        pzvPlaceControl(painter, saved);
        pzvRedrawControl(painter, *control);
    }
}

// Expressions of controls that name columns.
struct Used {
    PZV_KIND kind;
    zve::PropertyId property;
    bool (Check::*isValid)(std::string_view expression);
    unsigned message;
};
constexpr Used kUsed[] = {
    {PZV_KIND::COMPUTE, "expression", &Check::isValid, PZVTEXT_INVALIDCOMPUTE},
    {PZV_KIND::TABLEBLOB, "clientname", &Check::isText, kInvalidClientName},
};

void CheckControls(PZV_PAINTER& painter, Check& check, const Used& used) {
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        const PZV_CONTROL& control = *pzvControlOf(painter, gob);
        const std::string_view expression = control.value(used.property);
        if (control.kind != used.kind || pzvIsCommentedOut(expression)) continue;
        if ((check.*used.isValid)(expression)) continue;
        PZV_SAVEDCONTROL saved = pzvSaveControl(painter, control);
        saved.set(used.property, check.commentedOut(expression, used.message));
        pzvPlaceControl(painter, saved);
    }
}

// ---- What the rest of the design says ----

void CheckValue(zve::Element& element, zve::PropertyId property, bool isValid, Check& check,
                unsigned message) {
    if (!isValid) element.set(property, check.commentedOut(element.value(property), message));
}

// The computed fields of a text have no controls of their own.
void CheckRichText(zve::Object& object, Check& check) {
    for (zve::Element& element : object.elements)
        if (const std::string_view expression = element.value("expression");
            element.section == zve::Section::COMPUTE && !pzvIsCommentedOut(expression))
            CheckValue(element, "expression", check.isValid(expression), check, PZVTEXT_INVALIDCOMPUTE);
}

void CheckTable(zve::Element& table, Check& check) {
    if (const std::string_view filter = table.value("filter"); !pzvIsCommentedOut(filter))
        CheckValue(table, "filter", check.isCondition(filter), check, PZVTEXT_INVALIDFILTER);
    std::vector<ZVE_SORTKEY> sort = zve::parseSort(table.value("sort"));
    if (std::erase_if(sort, [&](const ZVE_SORTKEY& key) { return !check.isValid(key.expression); }) == 0)
        return;
    table.set("sort", zve::sortText(sort));
    check.tell(PZVTEXT_SORTCHANGED);
}

void CheckGroup(zve::Element& group, Check& check) {
    std::vector<std::string> by = zve::listTexts(group.value("by"));
    if (std::erase_if(by, [&](const std::string& text) { return !text.empty() && !check.isValid(text); }) ==
        0)
        return;
    if (by.empty()) by.emplace_back();
    group.set("by", zve::textList(by));
    check.tell(kGroupChanged, std::to_string(group.number("level")));
}

void CheckSuppressedNames(const PZV_PAINTER& painter, zve::Element& sparse) {
    const std::string_view names = sparse.value("names");
    if (std::string known = pzvKnownNames(painter, names); known != names)
        sparse.set("names", std::move(known));
}

void CheckDesign(PZV_PAINTER& painter, Check& check) {
    PZV_SAVEDDESIGN saved = pzvSaveDesign(painter);
    zve::Object& object = saved.change();
    if (painter.style() == PZV_STYLE::RICHTEXT) CheckRichText(object, check);
    if (zve::Element* table = object.first(zve::Section::TABLE)) CheckTable(*table, check);
    for (zve::Element& element : object.elements)
        if (element.section == zve::Section::GROUP)
            CheckGroup(element, check);
        else if (element.section == zve::Section::SPARSE)
            CheckSuppressedNames(painter, element);
    pzvPlaceDesign(painter, saved);
}

}  // namespace

void pzvApplyColumnMap(PZV_PAINTER& painter, const std::vector<int>& map) {
    if (!painter.object) return;
    pzvClearSelection(painter);
    MapColumnControls(painter, map);
    Check check(painter);
    for (const Used& used : kUsed) CheckControls(painter, check, used);
    CheckDesign(painter, check);
}
