#include "control/data/kept_rows.h"

#include <algorithm>
#include <array>

#include "control/data/drop_down.h"
#include "control/data/kept_nested.h"
#include "control/data/kept_sections.h"
#include "control/data/long_text.h"
#include "control/data/saved_rows.h"
#include "control/data/unsaved_rows.h"
#include "control/richtext/rich_text.h"
#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/embedded.h"
#include "engine/source/parser.h"
#include "engine/source/sealed.h"
#include "engine/source/writer.h"

namespace control {
namespace {

// retrieved(name="3000" places=("A", "B") other=null), in the arguments' order.
constexpr std::string_view kRetrieved = "retrieved";

// listed("4", "Sales\t500/Research\t100/", "dept_name"): a column, and the texts that its drop-down report
// had for values, in the column named there. Without that name they are for all controls of the column.
constexpr std::string_view kListed = "listed";

// written("0", "3", "{\rtf1 …}", "{\rtf1 …}"): a part of a rich text, its row, what a person made of it
// there, and what the object said then.
constexpr std::string_view kWritten = "written";

// missing("The retrieval was stopped.", "yes"): why some rows are, and whether that is wanted. The same of
// the reports within.
constexpr std::string_view kMissing = "missing";
constexpr std::string_view kMissingReports = "missingreports";

// unsaved("…", …): rows that wait to be saved.
constexpr std::string_view kUnsaved = "unsaved";

bool IsKept(const zve::Element& element) {
    return std::ranges::any_of(
        std::array{kRetrieved, kNested, kListed, kWritten, kMissing, kMissingReports, kUnsaved},
        [&](std::string_view keyword) { return IsCalled(element, keyword); });
}

zve::Attribute AttributeOf(const std::string& name, const zve::Value& value) {
    zve::Attribute attribute;
    attribute.foreignName = std::make_shared<const std::string>(name);
    if (const auto* list = std::get_if<zve::List>(&value); list && *list) {
        std::vector<std::string> texts;
        for (const zve::Value& item : (*list)->items) texts.push_back(zve::plainText(item));
        attribute.form = zve::Form::LIST;
        attribute.value = zve::textList(texts);
    } else {
        const bool isNull = zve::isNull(value);
        attribute.form = isNull ? zve::Form::BARE : zve::Form::QUOTED;
        attribute.value = isNull ? "null" : zve::plainText(value);
    }
    return attribute;
}

zve::Value ValueOf(const std::string& text, zve::Type type) {
    return type == zve::Type::String ? zve::Value(text)
           : zve::isNumeric(type)    ? zve::numberFromPlainText(text)
                                     : zve::parseValue(text, type);
}

zve::Value ValueOf(const zve::Attribute& attribute, zve::Type type) {
    if (attribute.form == zve::Form::BARE) return {};
    if (attribute.form != zve::Form::LIST) return ValueOf(attribute.value, type);
    auto list = std::make_shared<zve::ValueList>();
    for (const std::string& text : zve::listTexts(attribute.value))
        list->items.push_back(ValueOf(text, type));
    return zve::List(std::move(list));
}

void KeepArguments(const ZVE_OBJECT& source, const std::vector<zve::Value>& values, zve::Object& object) {
    std::erase_if(object.elements, IsKept);
    const PZV_ARGLIST arguments = zveGetObjectHeader(&source).arguments;
    const std::size_t count = std::min(arguments.entries.size(), values.size());
    if (count) object.elements.emplace_back().keyword = kRetrieved;
    for (std::size_t i = 0; i < count; ++i)
        object.elements.back().attributes.push_back(AttributeOf(arguments.entries[i].name, values[i]));
    object.forgetNames();
}

// The columns' types are all that the rows need of their object.
zve::Element ColumnsOf(const zve::Object& object) {
    zve::Element table(zve::Section::TABLE);
    for (std::size_t number = 1; number <= object.tableColumnCount(); ++number) {
        const zve::Element& column = *object.tableColumn(static_cast<long>(number));
        zve::Element& kept = table.children.emplace_back(zve::Section::TABLE_COLUMN);
        kept.set("type", std::string(column.value("type")));
        if (column.has("compute")) kept.set("compute", "0");
    }
    return table;
}

bool HaveSameColumns(const zve::Object& left, const zve::Object& right) {
    if (left.tableColumnCount() != right.tableColumnCount()) return false;
    for (long number = 1; number <= static_cast<long>(left.tableColumnCount()); ++number) {
        const zve::Element &a = *left.tableColumn(number), &b = *right.tableColumn(number);
        if (a.has("compute") != b.has("compute") ||
            zve::columnType(a.value("type")).type != zve::columnType(b.value("type")).type)
            return false;
    }
    return true;
}

std::vector<zve::Value> ArgumentsIn(const zve::Object& kept, const PZV_ARGLIST& arguments) {
    const auto found = std::ranges::find_if(
        kept.elements, [](const zve::Element& element) { return IsCalled(element, kRetrieved); });
    if (found == kept.elements.end()) return {};
    std::vector<zve::Value> values;
    for (std::size_t i = 0; i < std::min(arguments.entries.size(), found->attributes.size()); ++i)
        values.push_back(
            ValueOf(found->attributes[i], zve::argumentReference(arguments.entries[i].type, 0).type));
    return values;
}

void KeepMissing(const zve::Missing& missing, std::string_view keyword, zve::Object& object) {
    const std::string why = missing.waiting ? missing.objection() : missing.why;
    if (!why.empty()) AddElement(object, keyword, {why, missing.isWanted ? "yes" : "no"});
}
void KeepMissing(const Report& report, const zve::Rows& rows, zve::Object& object) {
    KeepMissing(rows.missing, kMissing, object);
    KeepMissing(report.missingReports, kMissingReports, object);
}

void RestoreMissing(const zve::Object& kept, Report& report, zve::Rows& rows) {
    for (const zve::Element& element : kept.elements) {
        const bool isOfRows = IsCalled(element, kMissing);
        if ((!isOfRows && !IsCalled(element, kMissingReports)) || element.attributes.size() != 2) continue;
        (isOfRows ? rows.missing : report.missingReports) = {
            {}, element.attributes[0].value, element.attributes[1].value == "yes"};
    }
}

// Only those of values that are there: a list may be far longer than the report.
void KeepListed(const Report& report, zve::Object& object, const MayGoOn& goesOn) {
    const ListCodes lists = report.plan.reportCodes;
    for (const auto& [source, codes] : lists) {
        std::vector<bool> used(codes.entries().size());
        std::vector<zve::Code> kept;
        for (long row = 1; !used.empty() && row <= report.rows->count() && goesOn(); ++row) {
            const int code = codes.find(report.rows->value(row, source.column));
            if (code < 0 || used[static_cast<std::size_t>(code)]) continue;
            used[static_cast<std::size_t>(code)] = true;
            kept.push_back(codes.entries()[static_cast<std::size_t>(code)]);
        }
        if (!kept.empty())
            AddElement(object, kListed,
                       {std::to_string(source.column), zve::codeTableText(kept), source.display});
    }
}

void UseListed(const zve::Object& kept, Report& report, const MayGoOn& goesOn) {
    const ListSources sources = ListSourcesOf(*report.object);
    for (const zve::Element& element : kept.elements) {
        const auto& parts = element.attributes;
        if (!IsCalled(element, kListed) || parts.size() < 2) continue;
        const long column = zve::numberIn(parts[0].value);
        if (column < 1 || column > report.rows->columnCount()) continue;
        const Codes codes(zve::parseCodeTable(parts[1].value),
                          report.rows->column(static_cast<int>(column)).type(), goesOn);
        for (const ListSource& source : sources)
            if (source.column == column && (parts.size() == 2 || source.display == parts[2].value))
                report.plan.reportCodes[source] = codes;
    }
}

// The columns are those of the rows.
void WriteObject(const zve::Object& object, const zve::Object& columns, const zve::Rows& rows,
                 std::string& out, const MayGoOn& goesOn) {
    zve::writeObject(object, out, [&](std::string& text) {
        if (!rows.count()) return;
        WriteSavedRows(columns, rows, text, goesOn);
        text += "\r\n";
    });
}

void KeepWritten(const Report& report, zve::Object& object) {
    if (!report.richText) return;
    report.richText->eachWritten(
        [&](RichText::Part part, long row, const richtext::Document& text, const std::string& original) {
            AddElement(object, kWritten,
                       {std::to_string(part), std::to_string(row), richtext::WriteRtf(text), original});
        });
}

void RestoreWritten(const zve::Object& kept, Report& report) {
    const std::shared_ptr<RichText> richText = report.richText;
    if (!richText) return;
    for (const zve::Element& element : kept.elements) {
        const auto& parts = element.attributes;
        if (!IsCalled(element, kWritten) || parts.size() < 3) continue;
        const long part = zve::numberIn(parts[0].value);
        const long row = zve::numberIn(parts[1].value);
        if (part < RichText::Detail || part > RichText::Footer || row < 0 || row > report.rows->count())
            continue;
        const auto where = static_cast<RichText::Part>(part);
        richtext::Document text = richtext::ReadRtf(parts[2].value);
        if (parts.size() == 3)  // older files don't say what the design said then
            richText->write(where, richText->idOf(row), std::move(text));
        else
            richText->restore(where, richText->idOf(row),
                              {std::move(text), richtext::ReadRtf(parts[3].value)});
    }
    richText->saved(richText->writes());
    report.richTextWritten();
}

bool SumsUp(const Crosstab* crosstab) {
    return crosstab && !crosstab->hasFixedColumns();
}

}  // namespace

void KeepRows(const Report& report, const Crosstab* crosstab, zve::Object& object, const MayGoOn& goesOn) {
    if (SumsUp(crosstab)) {
        KeepArguments(crosstab->described, report.placement.arguments, object);
        KeepMissing(report, *crosstab->source, object);
        object.savedRows = SavedRows(crosstab->described.object, *crosstab->source, goesOn);
        return;
    }
    KeepArguments(*report.object, report.placement.arguments, object);
    KeepMissing(report, *report.rows, object);
    object.savedRows = SavedRows(report.object->object, *report.rows, goesOn);
    KeepListed(report, object, goesOn);
    KeepNested(report, object, goesOn);
    KeepWritten(report, object);
}

void KeepRowsOf(const zve::Object& other, zve::Object& object) {
    const bool areSame = object.savedRows == other.savedRows;
    const std::vector<zve::Element> questions = QuestionsOf(other);
    std::erase_if(object.elements, [&](const zve::Element& element) {
        return IsKept(element) && !(areSame && AnswersAnother(element, questions));
    });
    std::ranges::copy_if(other.elements, std::back_inserter(object.elements), IsKept);
    object.savedRows = other.savedRows;
    object.forgetNames();
}

bool KeepsList(const zve::Object& object, long column) {
    return std::ranges::any_of(object.elements, [&](const zve::Element& element) {
        return IsCalled(element, kListed) && !element.attributes.empty() &&
               zve::numberIn(element.attributes[0].value) == column;
    });
}

void RestoreKept(Report& report, const MayGoOn& goesOn) {
    zve::Object& object = report.object->object;
    if (std::ranges::none_of(object.elements, IsKept)) return;
    report.placement.arguments = ArgumentsIn(object, zveGetObjectHeader(report.object.get()).arguments);
    if (report.rows->count()) RestoreMissing(object, report, *report.rows);
    UseListed(object, report, goesOn);
    RestoreNested(object, report);
    RestoreWritten(object, report);
}

void WriteWithRows(const Report& report, const Crosstab* crosstab, std::string& out, const MayGoOn& goesOn) {
    if (SumsUp(crosstab)) {
        zve::Object design = crosstab->design->object;
        KeepArguments(crosstab->described, report.placement.arguments, design);
        KeepMissing(report, *crosstab->source, design);
        WriteObject(design, crosstab->described.object, *crosstab->source, out, goesOn);
        return;
    }
    zve::Object object = report.object->object;
    KeepArguments(*report.object, report.placement.arguments, object);
    KeepMissing(report, *report.rows, object);
    KeepListed(report, object, goesOn);
    KeepNested(report, object, goesOn);
    KeepWritten(report, object);
    const std::vector<std::string> unsaved = UnsavedRows(object, *report.rows, goesOn);
    if (!unsaved.empty()) AddElement(object, kUnsaved, unsaved);
    if (!unsaved.empty() && !report.rows->count()) {
        object.savedRows = kNoRows;
        out += zve::writeObject(object);
        return;
    }
    WriteObject(object, object, *report.rows, out, goesOn);
}

void RestoreUnsaved(Report& report) {
    const zve::Object& object = report.object->object;
    const auto isUnsaved = [](const zve::Element& element) { return IsCalled(element, kUnsaved); };
    const auto found = std::ranges::find_if(object.elements, isUnsaved);
    if (found == object.elements.end()) return;
    std::vector<std::string> texts;
    for (const zve::Attribute& attribute : found->attributes) texts.push_back(attribute.value);
    RestoreUnsavedRows(texts, object, *report.rows);
}

std::string KeptBlock(const Report& report, const Crosstab* crosstab, const MayGoOn& goesOn) {
    const ZVE_OBJECT& source = crosstab ? crosstab->described : *report.object;
    zve::Object kept;
    kept.elements = {zve::Element(zve::Section::OBJECT), ColumnsOf(source.object)};
    KeepArguments(source, report.placement.arguments, kept);
    KeepMissing(report, crosstab ? *crosstab->source : *report.rows, kept);
    if (!crosstab) {
        KeepListed(report, kept, goesOn);
        KeepNested(report, kept, goesOn);
        KeepWritten(report, kept);
    }
    LongText text;
    WriteObject(kept, kept, crosstab ? *crosstab->source : *report.rows, text.end,
                [&] { return text.settle(), goesOn(); });
    std::uint64_t digest = zve::digestOf({});
    text.eachPiece([&](const std::string& piece) {
        digest = zve::digestOf(piece, digest);
        goesOn();
    });
    return text.joined(goesOn, zve::sealFor(digest));
}

bool RestoreBlock(std::string_view block, Report& report, Crosstab* crosstab, const MayGoOn& goesOn) {
    const ZVE_OBJECT& object = crosstab ? crosstab->described : *report.object;
    zve::Rows& rows = crosstab ? *crosstab->source : *report.rows;
    zve::Object kept;
    zve::SourceError error;
    if (!zve::breakSeal(block, goesOn) || !zve::parseObject(block, kept, error) ||
        !HaveSameColumns(kept, object.object))
        return false;
    rows.reset();
    ReadSavedRows(kept, rows, goesOn);
    if (report.isComposite()) rows.arrived();
    report.placement.arguments = ArgumentsIn(kept, zveGetObjectHeader(&object).arguments);
    rows.tellArrived();
    report.forgetNested();
    RestoreMissing(kept, report, rows);
    if (!crosstab) UseListed(kept, report, goesOn);
    RestoreNested(kept, report);
    RestoreWritten(kept, report);
    return true;
}

}  // namespace control
