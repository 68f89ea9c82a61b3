#include "control/data/kept_nested.h"

#include <algorithm>
#include <set>

#include "control/data/kept_rows.h"
#include "control/data/kept_sections.h"
#include "control/data/saved_rows.h"
#include "control/kept_reports.h"
#include "engine/iterator/lists.h"
#include "engine/source/embedded.h"
#include "engine/source/writer.h"

namespace control {
namespace {

enum Text { kRow, kControl, kSource, kBlocks };

bool IsNested(const zve::Element& element) {
    return IsCalled(element, kNested) && element.attributes.size() > kSource;
}
long RowOf(const zve::Element& nested) {
    return zve::numberIn(nested.attributes[kRow].value);
}
const std::string& ControlOf(const zve::Element& nested) {
    return nested.attributes[kControl].value;
}

Report::Object ObjectOf(const zve::Element& nested) {
    Report::Object inner(zveCompile(nested.attributes[kSource].value));
    const bool hasBlocks =
        nested.attributes.size() > kBlocks && nested.attributes[kBlocks].form == zve::Form::LOOSE;
    if (inner && hasBlocks) zve::readEmbedded(inner->object, OfHex(nested.attributes[kBlocks].value));
    return inner;
}

// Nothing has come for it yet.
bool IsOfNewRow(const zve::Element& element) {
    return IsNested(element) && element.attributes[kSource].value.empty() && element.children.empty();
}

// ---- What it was asked for stands within it, as the control said it

zve::Element QuestionOf(const zve::Element& report) {
    zve::Element question(zve::Section::REPORT);
    constexpr zve::PropertyId kSaid[] = {"name", "dataobject", "criteria", "nest_arguments"};
    for (const zve::PropertyId property : kSaid)
        if (const zve::Attribute* said = report.attribute(property)) question.attributes.push_back(*said);
    return question;
}

bool AreSame(const zve::Element& one, const zve::Element& other) {
    return zve::sameName(one.value("dataobject"), other.value("dataobject")) &&
           one.value("criteria") == other.value("criteria") &&
           zve::listTexts(one.value("nest_arguments")) == zve::listTexts(other.value("nest_arguments"));
}

bool Answers(const zve::Element& nested, const zve::Element& report) {
    return IsNested(nested) && zve::sameName(ControlOf(nested), report.value("name")) &&
           (nested.children.empty() || AreSame(nested.children.front(), report));
}

bool IsAnswered(const zve::Element& report, const zve::Object& object) {
    return std::ranges::any_of(object.elements,
                               [&](const zve::Element& element) { return Answers(element, report); });
}

bool IsAsked(const zve::Element& nested, const std::vector<zve::Element>& questions) {
    return std::ranges::any_of(questions,
                               [&](const zve::Element& question) { return Answers(nested, question); });
}

void AddNested(long row, const std::string& control, const Report& inner, zve::Object& object,
               const MayGoOn& goesOn) {
    zve::Object kept = inner.object->object;
    KeepRows(inner, nullptr, kept, goesOn);
    const std::string blocks = zve::giveEmbedded(kept);
    std::vector<std::string> texts{std::to_string(row), control, zve::writeObject(kept)};
    if (!blocks.empty()) texts.push_back(InHex(blocks));
    AddElement(object, kNested, texts);
}

// ---- When rows came, went or changed

Report::Object WithoutNested(const ZVE_OBJECT& object) {
    Report::Object bare(zveCopyObject(&object));
    std::erase_if(bare->object.elements, IsNested);
    bare->object.forgetNames();
    return bare;
}

Report::Object WithRowsOf(const zve::Object& other, const ZVE_OBJECT& object) {
    Report::Object made = WithoutNested(object);
    if (const zve::Element* table = other.first(zve::Section::TABLE))
        made->object.need(zve::Section::TABLE) = *table;
    made->object.savedRows = other.savedRows;
    made->object.forgetNames();
    return made;
}

// Reports of a group or of all rows stay with these, whichever of the rows remain.
class MovedRows {
  public:
    MovedRows(const ZVE_OBJECT& before, const std::vector<long>& places, const zve::Object& after)
        : places_(places), former_(WithoutNested(before)), now_(WithRowsOf(after, before)) {}

    // The number of the row to which the report belongs now; 0: it is gone.
    long rowOf(const zve::Element& nested) {
        const long row = RowOf(nested);
        if (row > std::min<long>(std::ssize(places_), former_.rows->count())) return 0;
        const auto level = former_.plan.reportLevels.find(ControlOf(nested));
        if (level == former_.plan.reportLevels.end()) return places_[static_cast<std::size_t>(row) - 1];
        const FirstRows& first = firstRows(level->second);
        const auto found = first.find(former_.placement.groupValues(level->second, row));
        return found == first.end() ? 0 : found->second;
    }

    // Where a group is gone because its rows have other values now: the first row of theirs.
    long renamedRowOf(const zve::Element& nested) {
        const long row = RowOf(nested);
        if (row > std::ssize(places_)) return 0;
        const long place = places_[static_cast<std::size_t>(row) - 1];
        const auto level = former_.plan.reportLevels.find(ControlOf(nested));
        if (place < 1 || place > now_.rows->count() || level == former_.plan.reportLevels.end()) return 0;
        return firstRows(level->second).at(now_.placement.groupValues(level->second, place));
    }

    // What rows ask for that weren't there before.
    std::set<std::pair<std::string, long>> askedByNewRows() {
        std::vector<bool> wereThere(static_cast<std::size_t>(now_.rows->count()) + 1);
        for (const long place : places_)
            if (place < std::ssize(wereThere)) wereThere[static_cast<std::size_t>(place)] = true;
        std::set<std::pair<std::string, long>> asked;
        now_.placement.eachReport([&](const Item& item, long row) {
            if (row > 0 && row < std::ssize(wereThere) && !wereThere[static_cast<std::size_t>(row)])
                asked.emplace(item.name, row);
        });
        return asked;
    }

  private:
    using FirstRows = std::unordered_map<std::string, long>;  // by the values of their group

    const FirstRows& firstRows(int level) {
        const auto [known, isNew] = firstRows_.try_emplace(level);
        for (long row = 1; isNew && row <= now_.rows->count(); ++row)
            known->second.try_emplace(now_.placement.groupValues(level, row), row);
        return known->second;
    }

    const std::vector<long>& places_;
    const Report former_;
    Report now_;
    std::unordered_map<int, FirstRows> firstRows_;  // by the level of the groups
};

}  // namespace

std::vector<zve::Element> QuestionsOf(const zve::Object& object) {
    std::vector<zve::Element> questions;
    for (const zve::Element& element : object.elements)
        if (element.section == zve::Section::REPORT) questions.push_back(QuestionOf(element));
    return questions;
}

void KeepNested(const Report& report, zve::Object& object, const MayGoOn& goesOn) {
    report.eachNested([&](long row, const std::string& control, const Report& inner) {
        AddNested(row, control, inner, object, goesOn);
    });
}

void KeepMissingNested(const Report& report, zve::Object& object, const MayGoOn& goesOn) {
    const std::vector<zve::RowId> order = KeptOrder(*report.rows);
    std::unordered_map<zve::RowId, long> numbers;
    for (const zve::RowId row : order) numbers.emplace(row, std::ssize(numbers) + 1);
    // Another row may be the first one of a group or of all by now.
    const auto keptAs = [&](const zve::Element& nested) {
        const long number = RowOf(nested);
        const bool isRow = number > 0 && number <= std::ssize(order);
        const long row = isRow ? report.rows->rowOf(order[static_cast<std::size_t>(number) - 1]) : 0;
        return report.nestedIn(row, ControlOf(nested));
    };
    std::set<const Report*> kept;
    for (const zve::Element& question : QuestionsOf(object))
        for (const zve::Element& element : object.elements)
            if (Answers(element, question) && !element.attributes[kSource].value.empty())
                kept.insert(keptAs(element));
    report.eachNested([&](long row, const std::string& control, const Report& inner) {
        if (!kept.contains(&inner))
            AddNested(row ? numbers[report.rows->id(row)] : 0, control, inner, object, goesOn);
    });
}

void RestoreNested(const zve::Object& kept, Report& report) {
    if (std::ranges::none_of(kept.elements, IsNested)) return;
    std::unordered_map<zve::RowId, long> shown;
    for (long row = 1; row <= report.rows->count(); ++row) shown.emplace(report.rows->id(row), row);
    const std::vector<zve::RowId> order = KeptOrder(*report.rows);
    bool found = false;
    for (const zve::Element& element : kept.elements) {
        if (!IsNested(element)) continue;
        const long number = RowOf(element);
        if (number < 0 || number > std::ssize(order)) continue;
        const auto place = number ? shown.find(order[static_cast<std::size_t>(number) - 1]) : shown.end();
        if (number && place == shown.end()) continue;  // a filter hides it
        const long row = number ? place->second : 0;
        // Files have them also for controls without a name of their own.
        const zve::Element* control = report.object->object.control(ControlOf(element));
        const bool isAsked = control ? Answers(element, *control) : element.children.empty();
        if (!isAsked || report.nestedIn(row, ControlOf(element))) continue;
        Report::Object inner = ObjectOf(element);
        if (!inner) continue;
        zveSetLibraryList(inner.get(), report.object->libraries);
        inner->folder = report.object->folder;
        report.nest(row, ControlOf(element), std::make_unique<Report>(std::move(inner)));
        found = true;
    }
    if (found) report.nestedArrived();
}

bool AnswersAll(const zve::Object& object) {
    return std::ranges::all_of(QuestionsOf(object),
                               [&](const zve::Element& question) { return IsAnswered(question, object); });
}

bool AnswersAnother(const zve::Element& kept, const std::vector<zve::Element>& questions) {
    return IsNested(kept) && !kept.children.empty() && !IsAsked(kept, questions);
}

Report::Object KeptReport(const zve::Object& object, const zve::Element& control) {
    const auto found = std::ranges::find_if(
        object.elements, [&](const zve::Element& element) { return Answers(element, control); });
    return found == object.elements.end() ? nullptr : ObjectOf(*found);
}

}  // namespace control

using namespace control;

void zveNoteWhatReportsAnswer(zve::Object& design, const zve::Object& object) {
    if (!zveKeepsReports(design)) return;  // nobody has retrieved any
    for (const zve::Element& question : QuestionsOf(object)) {
        for (zve::Element& element : design.elements)
            if (element.children.empty() && Answers(element, question)) element.children = {question};
        // Nothing came, which is an answer, too.
        if (!IsAnswered(question, design))
            AddElement(design, kNested, {"0", std::string(question.value("name")), ""}).children = {question};
    }
}

void zveDropUnaskedReports(zve::Object& object) {
    const std::vector<zve::Element> questions = QuestionsOf(object);
    std::erase_if(object.elements, [&](zve::Element& element) {
        if (!IsNested(element)) return false;
        const bool isAsked = IsAsked(element, questions);
        element.children.clear();
        return !isAsked || element.attributes[kSource].value.empty();
    });
    object.forgetNames();
}

bool zveLacksReports(const zve::Object& object) {
    return !object.savedRows.empty() &&
           (!AnswersAll(object) || std::ranges::any_of(object.elements, IsOfNewRow));
}

bool zveRenameKeptReports(zve::Object& object, const std::string& from, const std::string& to) {
    bool found = false;
    for (zve::Element& element : object.elements) {
        if (!IsNested(element) || !zve::sameName(ControlOf(element), from)) continue;
        element.attributes[kControl].value = to;
        found = true;
    }
    return found;
}

bool zveKeepsReports(const zve::Object& object) {
    return std::ranges::any_of(object.elements, IsNested);
}

void zveFollowKeptRows(const ZVE_OBJECT& before, const std::vector<long>& places, zve::Object& after) {
    constexpr long kGone = -1;
    if (std::ranges::count(places, 0) == std::ssize(places)) {
        std::erase_if(after.elements, IsNested);  // others have come
        return after.forgetNames();
    }
    MovedRows rows(before, places, after);
    const auto setRow = [](zve::Element& nested, long row) {
        nested.attributes[kRow].value = std::to_string(row);
    };
    std::set<std::pair<std::string, long>> taken;
    std::vector<std::pair<zve::Element*, long>> renamed;
    for (zve::Element& element : after.elements) {
        if (!IsNested(element) || RowOf(element) < 1) continue;
        if (const long row = rows.rowOf(element)) {
            taken.emplace(ControlOf(element), row);
            setRow(element, row);
            continue;
        }
        if (const long row = rows.renamedRowOf(element)) renamed.emplace_back(&element, row);
        setRow(element, kGone);
    }
    // A group that was there already keeps its own report.
    for (const auto& [element, row] : renamed)
        if (!taken.contains({ControlOf(*element), row})) setRow(*element, row);
    std::erase_if(after.elements,
                  [](const zve::Element& element) { return IsNested(element) && RowOf(element) == kGone; });
    for (const auto& [control, row] : rows.askedByNewRows())
        if (!taken.contains({control, row})) AddElement(after, kNested, {std::to_string(row), control, ""});
    after.forgetNames();
}
