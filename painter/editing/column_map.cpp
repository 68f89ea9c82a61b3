#include "painter/editing/column_map.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <set>

#include "engine/access/rewrite.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/saved_rows_refit.h"
#include "newobject/newobject.h"
#include "painter/editing/erase.h"
#include "painter/editing/rename.h"
#include "painter/editing/suppressed.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"

namespace {

using zve::Element;
using zve::PropertyId;
using zve::Section;
using zve::Type;

std::size_t PlaceOf(long number) {
    return static_cast<std::size_t>(number - 1);
}

// ---- What became of the columns ----

std::vector<int> NewNumbers(const PZV_PAINTER& painter, const std::vector<PZV_PLACEDCOLUMN>& columns) {
    std::vector<int> numbers(painter.object->source->object.tableColumnCount());
    for (int number = 1; const PZV_PLACEDCOLUMN& column : columns) {
        if (column.former) numbers.at(PlaceOf(column.former)) = number;
        ++number;
    }
    return numbers;
}

// A name is not gone while something else has it.
zve::ColumnChanges ChangesTo(const PZV_PAINTER& painter, const std::vector<PZV_PLACEDCOLUMN>& columns) {
    zve::ColumnChanges changes{{}, NewNumbers(painter, columns)};
    const auto isCalled = [](std::string_view name) {
        return [name](const PZV_PLACEDCOLUMN& column) {
            return zve::lowerCase(column.element.value("name")) == name;
        };
    };
    for (std::size_t i = 0; i < changes.numbers.size(); ++i) {
        const Element& column = *painter.object->source->object.tableColumn(static_cast<long>(i + 1));
        const std::string before = zve::lowerCase(column.value("name"));
        const int number = changes.numbers[i];
        const std::string after(number ? columns[PlaceOf(number)].element.value("name") : std::string_view());
        const bool isTaken = painter.names.contains(before) || std::ranges::any_of(columns, isCalled(before));
        if (!before.empty() && (number ? zve::lowerCase(after) != before : !isTaken))
            changes.names.try_emplace(before, after);
    }
    return changes;
}

bool HoldsValuesOf(std::string_view typeText, std::string_view formerText) {
    const Type type = zve::columnType(typeText).type;
    const Type former = zve::columnType(formerText).type;
    return type == former || type == Type::String || (type == Type::DateTime && former == Type::Date) ||
           (zve::isNumeric(type) && zve::isNumeric(former) && type != Type::UnsignedLong);
}

// ---- Expressions that were valid, and aren't any more ----

class Expressions {
  public:
    // `deleted`: the person himself takes something away, and knows that a letter's fields of it go.
    Expressions(PZV_PAINTER& painter, const zve::ColumnChanges& changes, bool deleted)
        : painter_(painter), deleted_(deleted) {
        findValid(changes);
    }

    // Once the design is changed.
    void follow(const zve::ColumnChanges& changes) {
        pzvRewriteExpressions(painter_, [&](const std::string& expression, const zve::Use& use) {
            std::string followed = zve::followColumns(expression, changes);
            if (followed != expression && pzvIsCommentedOut(followed)) note(expression, use);
            return followed;
        });
        // Types may be others, and controls may have gone with a grid's column.
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter_);
        pzvRewriteExpressions(painter_, [&](const std::string& expression, const zve::Use& use) {
            if (pzvIsCommentedOut(expression) || !valid_.contains({use.property.row, expression}) ||
                isValid(request, expression, use))
                return expression;
            note(expression, use);
            return zve::commentedOut(expression);
        });
    }

  private:
    void findValid(const zve::ColumnChanges& changes) {
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter_);
        pzvRewriteExpressions(painter_, [&](const std::string& expression, const zve::Use& use) {
            if (!pzvIsCommentedOut(expression) && isValid(request, expression, use))
                valid_.emplace(use.property.row, zve::followColumns(expression, changes));
            return expression;
        });
    }

    static bool isValid(PZV_EXPRREQUEST& request, const std::string& expression, const zve::Use& use) {
        request.text = expression;
        if (use.property == PropertyId("filter") || use.property == PropertyId("validation"))
            return zveParseCondition(request) != 0;
        return zveParseExpression(request) != 0 &&
               (use.property != PropertyId("clientname") || request.resultType == int(Type::String));
    }

    void note(const std::string& expression, const zve::Use& use) {
        if (deleted_ && use.property == PropertyId("text") && use.element.section != Section::TEXT) return;
        pzvTellInvalid(painter_, expression, use);
    }

    PZV_PAINTER& painter_;
    const bool deleted_;
    std::set<std::pair<std::uint16_t, std::string>> valid_;  // by property, as they are to be written
};

// ---- The design ----

bool ShowsGoneColumn(const Element& control, const std::vector<int>& numbers) {
    if (control.section != Section::COLUMN && control.section != Section::TABLEBLOB) return false;
    const std::size_t place = PlaceOf(control.number("id"));
    return place < numbers.size() && numbers[place] == 0;
}

std::string WordsOf(std::string_view text) {
    std::string words;
    for (const char c : zve::lowerCase(text)) {
        const bool isBlank = c == ' ' || c == '\r' || c == '\n';
        if (!isBlank || (!words.empty() && words.back() != ' ')) words += isBlank ? ' ' : c;
    }
    return words;
}

// What the program itself wrote over a column, whatever others stood beside it then.
std::vector<std::string> UsualHeadings(const Element& table, std::size_t place) {
    Element alone(Section::TABLE);
    alone.children.push_back(table.children.at(place));
    return {WordsOf(zveLabelsOf(table)[place]), WordsOf(zveLabelsOf(alone)[0]),
            WordsOf(pzvAsTitle(std::string(alone.children[0].value("name"))))};
}

// Where rows stand side by side, salary_t_2 stands over salary_2.
bool IsHeadingsName(std::string_view name, const std::string& field, const std::string& column) {
    return name == field + "_t" || (!column.empty() && field.starts_with(column) &&
                                    name == column + "_t" + field.substr(column.size()));
}

// A text that the person wrote there stays.
const PZV_CONTROL* UsualHeadingOf(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    const auto place = PlaceOf(field.number("id"));
    const Element& table = *painter.object->source->object.first(Section::TABLE);
    const PZV_CONTROL* const text = pzvTextNamedAfter(painter, field);
    if (!text || place >= table.children.size()) return nullptr;
    const bool isComputed = text->source && !text->source->expression("text").empty();
    const bool isUsual =
        std::ranges::count(UsualHeadings(table, place), WordsOf(text->value("text"))) && !isComputed;
    return isUsual ? text : nullptr;
}

void DeleteControls(PZV_PAINTER& painter, const std::vector<int>& numbers) {
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        // An earlier column may have taken it along.
        const PZV_CONTROL* control = pzvControlOf(painter, gob);
        if (!control || !control->source || !ShowsGoneColumn(*control->source, numbers)) continue;
        const PZV_CONTROL* const heading = UsualHeadingOf(painter, *control);
        const PZV_CONTROLID headingId = heading ? heading->id : PZV_CONTROLID{};
        pzvDeleteControl(painter, control->id);
        if (headingId && painter.controls.contains(headingId)) pzvDeleteControl(painter, headingId);
    }
}

void ReplaceColumns(PZV_PAINTER& painter, PZV_STEP step, std::vector<PZV_PLACEDCOLUMN> columns,
                    const std::vector<int>& numbers, const std::function<void(Element&)>& setTable) {
    const PZV_DESIGNSOURCE before = painter.object->source;
    pzvEditDesign(painter, step, [&](zve::Object& object) {
        std::vector<Element>& children = object.need(Section::TABLE).children;
        std::vector<int> formers;  // whose values the new columns can hold
        children.clear();
        for (PZV_PLACEDCOLUMN& column : columns) {
            const Element* former = column.former ? before->object.tableColumn(column.former) : nullptr;
            const bool holds = former && HoldsValuesOf(column.element.value("type"), former->value("type"));
            formers.push_back(holds ? column.former : 0);
            children.push_back(std::move(column.element));
        }
        if (setTable) setTable(object.need(Section::TABLE));
        // The fields of a rich text have no controls of their own.
        std::erase_if(object.elements,
                      [&](const Element& element) { return ShowsGoneColumn(element, numbers); });
        std::vector<int> same(before->object.tableColumnCount());
        std::iota(same.begin(), same.end(), 1);
        if (formers != same) object.savedRows = zve::savedRowsFor(before->object, object, formers);
    });
}

void ForgetSuppressed(PZV_PAINTER& painter) {
    const Element* sparse = painter.object->source->object.first(Section::SPARSE);
    if (!sparse || painter.style() == PZV_STYLE::RICHTEXT) return;
    const std::string known = pzvKnownNames(painter, sparse->value("names"));
    if (known != sparse->value("names"))
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.first(Section::SPARSE)->set("names", known); });
}

// ---- How much people can type ----

// How many letters a column's fields take as long as nobody says otherwise; 0: any number of them.
long UsualLimit(const zve::Element& column) {
    const std::uint32_t length = zve::columnType(column.value("type")).length;
    return length < zve::kAnyLength ? static_cast<long>(length) : 0;
}

struct OtherLimit {
    long before;
    long now;
};
std::map<int, OtherLimit> OtherLimits(const PZV_PAINTER& painter,
                                      const std::vector<PZV_PLACEDCOLUMN>& columns) {
    const std::vector<PZV_PLACEDCOLUMN> before = pzvTableColumns(painter);
    std::map<int, OtherLimit> limits;
    for (int number = 1; const PZV_PLACEDCOLUMN& column : columns) {
        if (column.former) {
            const OtherLimit limit{UsualLimit(before[PlaceOf(column.former)].element),
                                   UsualLimit(column.element)};
            if (limit.before != limit.now) limits.emplace(number, limit);
        }
        ++number;
    }
    return limits;
}

// Otherwise what people type ends where the column did before.
void FitLimits(PZV_PAINTER& painter, const std::map<int, OtherLimit>& limits) {
    std::vector<PZV_CONTROL*> fields;
    for (const auto& [id, control] : painter.controls) {
        const auto limit = limits.find(control->number("id"));
        if (control->kind == PZV_KIND::COLUMN && limit != limits.end() &&
            control->number("edit.limit") == limit->second.before)
            fields.push_back(control.get());
    }
    pzvEditControls(painter, PZVSTEP_CHANGE, fields, [&](PZV_SAVEDCONTROL& control) {
        control.set("edit.limit", std::to_string(limits.at(control.record.number("id")).now));
    });
}

}  // namespace

void pzvTellInvalid(PZV_PAINTER& painter, const std::string& expression, const zve::Use& use) {
    using zve::PropertyId;
    for (const PropertyId quiet : {PropertyId("names"), PropertyId("id"), PropertyId("xml")})
        if (use.property == quiet) return;
    std::string text = pzvFormatFromId(texts::kInvalidCompute, {expression});
    if (use.property == PropertyId("filter")) text = pzvFormatFromId(texts::kInvalidFilter, {expression});
    if (use.property == PropertyId("clientname"))
        text = pzvFormatFromId(texts::kInvalidClientName, {expression});
    if (use.property == PropertyId("sort")) text = pzvFormatFromId(texts::kSortChanged);
    if (use.property == PropertyId("by"))
        text = pzvFormatFromId(texts::kGroupChanged, {std::to_string(use.element.number("level"))});
    pzvTellWithEdit(painter, text);
}

const PZV_CONTROL* pzvTextNamedAfter(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    const zve::Object& design = painter.object->source->object;
    const Element* const shown = design.tableColumn(field.number("id"));
    const std::string column = shown ? zve::lowerCase(shown->value("name")) : std::string();
    const auto found = std::ranges::find_if(painter.controls, [&](const auto& numbered) {
        const PZV_CONTROL& text = *numbered.second;
        return text.kind == PZV_KIND::TEXT && IsHeadingsName(text.name, field.name, column);
    });
    return found == painter.controls.end() ? nullptr : found->second.get();
}

std::vector<PZV_PLACEDCOLUMN> pzvTableColumns(const PZV_PAINTER& painter) {
    std::vector<PZV_PLACEDCOLUMN> columns;
    const zve::Object& object = painter.object->source->object;
    for (int number = 1; const Element* column = object.tableColumn(number); ++number)
        columns.push_back({number, *column});
    return columns;
}

void pzvChangeNames(PZV_PAINTER& painter, PZV_STEP step, const zve::ColumnChanges& changes,
                    const std::function<void()>& change) {
    Expressions expressions(painter, changes, true);
    pzvEdit(painter, step, pzvAllTargets(painter), [&] {
        change();
        expressions.follow(changes);
    });
}

void pzvSetTableColumns(PZV_PAINTER& painter, PZV_STEP step, std::vector<PZV_PLACEDCOLUMN> columns,
                        const PZV_WITHCOLUMNS& with) {
    const std::vector<int> numbers = NewNumbers(painter, columns);
    const bool deletes = step.textId == PZVSTEP_DELETE || step.textId == texts::kDeleteColumnStep;
    Expressions expressions(painter, ChangesTo(painter, columns), deletes);
    const std::map<int, OtherLimit> limits = OtherLimits(painter, columns);
    pzvClearSelection(painter);
    pzvEdit(painter, step, pzvAllTargets(painter), [&] {
        DeleteControls(painter, numbers);
        const zve::ColumnChanges changes = ChangesTo(painter, columns);
        ReplaceColumns(painter, step, std::move(columns), numbers, with.table);
        expressions.follow(changes);
        ForgetSuppressed(painter);
        FitLimits(painter, limits);
        if (with.controls) with.controls();
    });
}
