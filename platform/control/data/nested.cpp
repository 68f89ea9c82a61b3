#include "control/data/nested.h"

#include <algorithm>

#include "control/crosstab/crosstab.h"
#include "control/data/arrivals.h"
#include "control/data/drop_down.h"
#include "control/data/missing.h"
#include "control/data/retrieval_statement.h"
#include "control/data/sort_and_filter.h"
#include "control/shown_reports.h"
#include "engine/access/scope.h"
#include "engine/expression/request.h"
#include "engine/rows/column.h"
#include "engine/source/saved_rows_refit.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

// Nobody finds anything deeper within.
constexpr int kDeepest = 8;

constexpr const char* kNoConnection = "There is no connection to a database.";

bool IsBlank(const std::string& text) {
    return zve::trimmed(text).empty();
}

long RowOf(const Report& report, std::optional<zve::RowId> row) {
    return row ? report.rows->rowOf(*row) : 0;
}

// What stands under a name where an object looks: elsewhere another one may.
std::string PlaceOf(const ZVE_OBJECT& around, const std::string& name) {
    std::string place = name;
    for (const std::string& library : around.libraries) place += '\n' + library;
    return place;
}

bool IsNew(const Report& report, long row) {
    if (row < 1 || row > report.rows->count()) return false;
    const zve::RowState state = report.rows->state(report.rows->id(row));
    return state == zve::RowState::New || state == zve::RowState::NewModified;
}

// Of those that take their value from the row around.
bool LacksValue(const Criteria& criteria) {
    return std::ranges::any_of(criteria, [](const std::vector<Condition>& line) {
        return std::ranges::any_of(line, [](const Condition& condition) {
            return !condition.name.empty() && zve::isNull(condition.value);
        });
    });
}

zve::Value Evaluated(Report& outer, const std::string& text, long row) {
    std::string error;
    auto expression = zve::Expression::compile(text, zve::ObjectScope(*outer.object), error);
    return expression ? zve::Evaluator(std::move(*expression), outer.placement).evaluate(row) : zve::Value();
}

std::vector<std::optional<zve::Value>> ArgumentsIn(Report& outer, const std::vector<std::string>& said,
                                                   long row) {
    std::vector<std::optional<zve::Value>> values;
    for (const std::string& text : said)
        values.push_back(IsBlank(text) ? std::nullopt : std::optional(Evaluated(outer, text, row)));
    return values;
}

bool CanBe(const zve::Value& value, std::uint8_t argument) {
    const zve::Reference taken = zve::argumentReference(argument, 0);
    if (taken.isList || taken.type == zve::Type::None || zve::isNull(value)) return true;
    zve::Column converted(taken.type);
    converted.append(value);
    return !converted.isNull(0);
}

// Values go by the places of the arguments, which may be others since the report around was made. Databases
// compare a number with any text; only where that finds nothing somebody has to know. Empty: no doubt.
std::string DoubtAbout(const std::string& report, const PZV_ARGLIST& taken, std::size_t given,
                       const std::vector<zve::Value>& values, bool foundNothing) {
    if (!taken.entries.empty() && given > taken.entries.size())
        return "The report " + report +
               " takes fewer arguments than get a value here, and may show wrong rows.";
    for (std::size_t i = 0; foundNothing && i < values.size(); ++i)
        if (!CanBe(values[i], taken.entries[i].type))
            return "The report " + report + " found nothing: its argument " + taken.entries[i].name +
                   " got the value \"" + zve::plainText(values[i]) + "\".";
    return {};
}

// Those that the row around has now, for the conditions that name them.
void SetValues(Criteria& criteria, Report& outer, long row) {
    for (std::vector<Condition>& line : criteria)
        for (Condition& condition : line)
            if (!condition.name.empty()) condition.value = Evaluated(outer, condition.name, row);
}

}  // namespace

bool HoldsReports(Plan& plan) {
    bool found = false;
    plan.eachBand([&](const Band& band) {
        found = found || std::ranges::any_of(band.items, [](const Item& item) {
                    return item.kind == ZVE_CONTROLKIND::REPORT;
                });
    });
    return found;
}

std::vector<NestedRetrieval::Wanted> NestedRetrieval::wantedBy(Report& outer, const IsWanted& isWanted) {
    std::vector<Wanted> wanted;
    outer.placement.eachReport([&](const Item& item, long row) {
        if (!isWanted(item.name, row)) return;
        const bool isRow = row >= 1 && row <= outer.rows->count();
        const ZVE_REPORTATTRS attributes = zveGetReportAttrs(item.control());
        wanted.push_back({isRow ? std::optional(outer.rows->id(row)) : std::nullopt, item.name,
                          std::string(attributes.dataObject),
                          ArgumentsIn(outer, attributes.nestedArguments, row),
                          std::string(attributes.criteria)});
    });
    return wanted;
}

const ZVE_OBJECT* NestedRetrieval::find(const Report& outer, const std::string& name) {
    auto [known, isNew] = objects_.try_emplace(PlaceOf(*outer.object, name));
    if (isNew) known->second.reset(zveCreateFromLibrary(outer.object->libraries, name));
    return known->second.get();
}

Report::Object NestedRetrieval::objectOf(const Report& outer, const std::string& name) {
    const ZVE_OBJECT* object = find(outer, name);
    if (!object) return nullptr;
    auto [endless, isNew] = endless_.try_emplace(PlaceOf(*outer.object, name));
    if (isNew) endless->second = zveContainsReport(*object, object->libraries.front(), name);
    if (endless->second) {
        if (error_.empty()) error_ = "The report " + name + " contains itself.";
        return nullptr;
    }
    return Report::Object(zveCopyObject(object));
}

std::optional<std::vector<zve::Value>> NestedRetrieval::argumentsFor(const ZVE_OBJECT& object,
                                                                     const Wanted& wanted) {
    std::vector<std::optional<zve::Value>> given = wanted.arguments;
    const PZV_ARGLIST taken = zveGetObjectHeader(&object).arguments;
    given.resize(taken.entries.size());
    PZV_ARGLIST open;
    for (std::size_t i = 0; i < given.size(); ++i)
        if (!given[i]) open.entries.push_back(taken.entries[i]);
    std::optional<std::vector<zve::Value>> answers;
    if (!open.entries.empty() && ask) answers = ask(wanted.object, object, open);
    if (!open.entries.empty() && !answers) {
        if (missing_.empty())
            missing_ = "The report " + wanted.object + " gets no value for its argument " +
                       open.entries.front().name + '.';
        return std::nullopt;
    }
    std::vector<zve::Value> values;
    for (std::size_t answered = 0; std::optional<zve::Value> & value : given)
        values.push_back(value ? std::move(*value) : (*answers)[answered++]);
    return values;
}

std::optional<Criteria> NestedRetrieval::criteriaFor(const ZVE_OBJECT& object, Report& outer,
                                                     const Wanted& wanted) {
    if (wanted.criteria.empty()) return Criteria();
    std::optional<Criteria> criteria = ParseCriteria(AskedColumns(object), wanted.criteria);
    if (!criteria && error_.empty())
        error_ = "The criteria of the report " + wanted.control + " can't be read: " + wanted.criteria;
    if (!criteria) return std::nullopt;
    SetValues(*criteria, outer, RowOf(outer, wanted.row));
    return criteria;
}

// All reports of one object have the same lists behind their columns.
void NestedRetrieval::fillLists(const std::string& name, Report& report) {
    const auto [lists, isNew] = lists_.try_emplace(PlaceOf(*report.object, name));
    if (!isNew) {
        for (const auto& [source, codes] : lists->second) report.plan.reportCodes[source] = codes;
        return;
    }
    std::vector<DropDown> dropDowns = OpenDropDowns(*report.object, *transaction_);
    const std::string unread = FillDropDowns(report, dropDowns, goOn_);
    if (error_.empty()) error_ = unread;
    lists->second = report.plan.reportCodes;
}

std::unique_ptr<Report> NestedRetrieval::retrieve(const std::string& name, Report::Object object,
                                                  const std::vector<zve::Value>& arguments,
                                                  const Criteria& criteria) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(object.get());
    auto report = std::make_unique<Report>(std::move(object));
    report->placement.arguments = arguments;
    if (HasSource(header) && transaction_) {
        std::string error;
        const KX_DBCURSOROWNER cursor = OpenRows(*transaction_, *report->object, arguments, {criteria}, error,
                                                 &columns_[PlaceOf(*report->object, name)]);
        if (cursor) kxvmDbWhileWaiting(*cursor, goOn_);
        fillLists(name, *report);
        const std::unique_ptr<Crosstab> crosstab = Crosstab::of(*report->object);
        Arrivals arrivals(crosstab ? *crosstab->source : *report->rows,
                          crosstab ? crosstab->sourceColumns() : zve::filledColumns(report->object->object),
                          [&] { return ++rows_, goOn_(); });
        const bool isWhole = cursor && goOn_() && kxvmDbFetchRows(*cursor, arrivals) == KXDB_END && goOn_();
        if (cursor) error = kxvmDbCursorError(*cursor).text;
        if (!error.empty()) error = "Not all rows of the report " + name + " came: " + error;
        if (error_.empty()) error_ = error;
        report->rows->tellArrived();
        if (crosstab) crosstab->make(*report, goOn_, error_);
        if (!isWhole)
            report->rows->missing = error.empty() ? MissingSince(whyStopped_) : zve::Missing{.why = error};
        ArrangeRows(*report, goOn_);
    } else if (HasSource(header)) {
        report->rows->missing.why = kNoConnection;
    }
    fill(*report);
    return report;
}

void NestedRetrieval::fill(Report& outer) {
    if (depth_ >= kDeepest || !HoldsReports(outer.plan)) return;
    outer.forgetNested();
    fetch(outer, wantedBy(outer, [](const std::string&, long) { return true; }), Keeps::WhatCame);
}

void NestedRetrieval::fillMissing(Report& outer, Since since) {
    if (!HoldsReports(outer.plan)) return;
    auto wanted = wantedBy(outer, [&](const std::string& control, long row) {
        const Report* const former = outer.nestedIn(row, control);
        const bool isOfMany = outer.isOfMany(control), isNew = IsNew(outer, row);
        if (!former || former->isOutdated) return since == Since::AllRows || isNew || isOfMany;
        return isNew && !isOfMany && !former->askedFor.empty();
    });
    // The key of a new row may have been mended since.
    std::erase_if(wanted, [&](const Wanted& one) {
        const Report* const former = outer.nestedIn(RowOf(outer, one.row), one.control);
        return former && !former->isOutdated && former->askedFor == questionOf(one, outer, *former->object);
    });
    // Whoever inserts a row types its key later.
    std::erase_if(wanted, [&](const Wanted& one) {
        const bool lacksKey = IsNew(outer, RowOf(outer, one.row)) &&
                              std::ranges::any_of(one.arguments, [](const std::optional<zve::Value>& value) {
                                  return value && zve::isNull(*value);
                              });
        if (lacksKey) dropFormer(outer, one);
        return lacksKey;
    });
    outer.missingReports = {};
    if (!wanted.empty()) fetch(outer, wanted, Keeps::OnlyWhole);
}

// Of a new row whose key was emptied again.
void NestedRetrieval::dropFormer(Report& outer, const Wanted& wanted) {
    if (!outer.isOfMany(wanted.control) && outer.releaseNested(RowOf(outer, wanted.row), wanted.control))
        outer.nestedArrived();
}

std::string NestedRetrieval::questionOf(const Wanted& wanted, const Criteria& criteria) {
    std::string question = wanted.object + '\n' + wanted.criteria;
    const auto add = [&](const zve::Value& value) {
        question += zve::isNull(value) ? "\n" : "\n=" + zve::plainText(value);
    };
    for (const std::optional<zve::Value>& value : wanted.arguments) add(value.value_or(zve::Value()));
    for (const std::vector<Condition>& line : criteria)
        for (const Condition& condition : line) add(condition.value);
    return question;
}

// With the values that its row has now; the object is the one that came.
std::string NestedRetrieval::questionOf(const Wanted& wanted, Report& outer, const ZVE_OBJECT& object) {
    if (wanted.criteria.empty()) return questionOf(wanted, Criteria());
    Criteria criteria = ParseCriteria(AskedColumns(object), wanted.criteria).value_or(Criteria());
    SetValues(criteria, outer, RowOf(outer, wanted.row));
    return questionOf(wanted, criteria);
}

NestedRetrieval::Came NestedRetrieval::releaseAll(Report& outer) {
    Came came;
    if (!HoldsReports(outer.plan)) return came;
    for (const Wanted& wanted : wantedBy(outer, [](const std::string&, long) { return true; })) {
        const long row = RowOf(outer, wanted.row);
        std::unique_ptr<Report> report = outer.releaseNested(row, wanted.control);
        if (!report) continue;
        std::string question = questionOf(wanted, outer, *report->object);
        came[{wanted.control, row}] = {std::move(question), std::move(report)};
    }
    outer.forgetNested();
    return came;
}

void NestedRetrieval::keepSame(Report& outer, Came came) {
    if (came.empty()) return;
    for (const Wanted& wanted : wantedBy(outer, [](const std::string&, long) { return true; })) {
        const long row = RowOf(outer, wanted.row);
        auto& [question, report] = came[{wanted.control, row}];
        if (report && questionOf(wanted, outer, *report->object) == question)
            outer.nest(row, wanted.control, std::move(report));
    }
    outer.nestedArrived();
}

NestedRetrieval::Questions NestedRetrieval::questionsOfMany(Report& outer) {
    Questions questions;
    if (outer.plan.reportLevels.empty()) return questions;
    const IsWanted isOfMany = [&](const std::string& control, long) { return outer.isOfMany(control); };
    for (const Wanted& wanted : wantedBy(outer, isOfMany))
        if (Report* report = outer.nestedIn(RowOf(outer, wanted.row), wanted.control))
            questions[report] = questionOf(wanted, outer, *report->object);
    return questions;
}

bool NestedRetrieval::findOutdated(Report& outer, const Questions& before) {
    bool found = false;
    if (before.empty()) return found;
    for (const auto& [report, question] : questionsOfMany(outer)) {
        const auto former = before.find(report);
        if (former == before.end() || former->second == question) continue;
        report->isOutdated = found = true;
    }
    return found;
}

bool NestedRetrieval::goesOn(Report& outer) {
    if (goOn_()) return true;
    outer.missingReports = MissingSince(whyStopped_);
    return false;
}

// The rows may change while messages come through, so each is looked for again.
void NestedRetrieval::fetch(Report& outer, const std::vector<Wanted>& all, Keeps keeps) {
    ++depth_;
    bool haveChanged = keeps == Keeps::WhatCame;
    for (const Wanted& wanted : all) {
        if (!goesOn(outer)) break;
        Report::Object object = objectOf(outer, wanted.object);
        if (!object) continue;
        const PZV_ARGLIST taken = zveGetObjectHeader(object.get()).arguments;
        if (!wanted.row && !taken.entries.empty()) continue;
        const auto arguments = argumentsFor(*object, wanted);
        if (!goesOn(outer)) break;  // somebody may have been asked
        if (!arguments) continue;
        const std::optional<Criteria> criteria = criteriaFor(*object, outer, wanted);
        if (!criteria) continue;
        if (IsNew(outer, RowOf(outer, wanted.row)) && LacksValue(*criteria)) {
            dropFormer(outer, wanted);
            continue;
        }
        std::unique_ptr<Report> inner = retrieve(wanted.object, std::move(object), *arguments, *criteria);
        inner->askedFor = questionOf(wanted, *criteria);
        if (doubt_.empty())
            doubt_ =
                DoubtAbout(wanted.object, taken, wanted.arguments.size(), *arguments, !inner->rows->count());
        if (keeps == Keeps::OnlyWhole) {
            if (!goesOn(outer)) break;
            if (const std::string why = inner->objection(); !why.empty()) {
                // A former one stays where no other can come.
                if (outer.nestedIn(RowOf(outer, wanted.row), wanted.control))
                    error_ = error_.empty() ? why : error_;
                else
                    outer.missingReports.why = why;
                if (transaction_) continue;
                break;
            }
        }
        const long row = RowOf(outer, wanted.row);
        if (!row && wanted.row) continue;
        outer.nest(row, wanted.control, std::move(inner));
        haveChanged = true;
    }
    if (haveChanged) outer.nestedArrived();
    --depth_;
}

}  // namespace control
