#include "painter/editing/refit.h"

#include <algorithm>

#include "control/control.h"
#include "database/sql_text.h"
#include "engine/object/column_type.h"
#include "engine/object/saved_columns.h"
#include "engine/property/letter_case.h"
#include "engine/source/saved_rows_refit.h"
#include "generate/data_source.h"
#include "generate/result_columns.h"
#include "painter/editing/catalogue_defaults.h"
#include "painter/editing/editable_fields.h"
#include "painter/editing/table_columns.h"

namespace refit {

using zve::Element;
using zve::PropertyId;
using zve::Section;

namespace {

std::size_t PlaceOf(int number) {
    return static_cast<std::size_t>(number - 1);
}

std::string DatabaseNameOf(const Element& column) {
    return pzvNameIn(column.has("dbname") ? column.value("dbname") : column.value("name"));
}

}  // namespace

Refit::Refit(PZV_PAINTER& painter, const NewSource& source, const zve::Object* before)
    : Refit(painter, source.described) {
    const bool isCall = zveIsProcedureCall(source.text);
    for (const KX_DBCOLUMN& column : source.columns)
        isDeclared_.push_back(!isCall && !column.table.empty() && !column.expression);
    findFormers(source.text, before);
    if (isCall)
        updates_.emplace(tableNow(), compared());
    else
        updates_.emplace(Compared{&tableNow(), usualTable_, &table_}, compared());
    fit();
}

Refit::Refit(PZV_PAINTER& painter, const zve::Object& described, std::vector<int> formers)
    : Refit(painter, described) {
    formers_ = std::move(formers);
    updates_.emplace(tableNow(), compared());
    fit();
}

bool Refit::changesColumns() const {
    const auto isSame = [](const PZV_PLACEDCOLUMN& one, const PZV_PLACEDCOLUMN& other) {
        return one.former == other.former && one.element.value("type") == other.element.value("type") &&
               one.element.value("dbname") == other.element.value("dbname");
    };
    return !std::ranges::equal(columns_, now_, isSame);
}

void Refit::apply(const std::function<void(Element& table)>& setSource) {
    const auto setTable = [&](Element& table) {
        setSource(table);
        updates_->applyToTable(table);
    };
    pzvSetTableColumns(painter_, PZVSTEP_CHANGE, columns_,
                       {.table = setTable, .controls = [&] { fitFields(); }});
}

Refit::Refit(PZV_PAINTER& painter, const zve::Object& described)
    : painter_(painter),
      fields_(painter, described),
      table_(*described.first(Section::TABLE)),
      now_(pzvTableColumns(painter)) {}

// What the object's source says for each of its columns; empty for those behind a star.
std::vector<std::string_view> Refit::itemsNow(std::size_t columns) const {
    const KX_DBDIALECT dialect = kxvmDbDialect(*painter_.app->transaction);
    const auto select = kxdbSplitSelect(pzvSourceIn(tableNow()), dialect);
    return kxdbItemsOfColumns(select.value_or(KX_DBSELECT{}).items, columns);
}

// Procedures are declared anew, and tables change: where the source names no columns, others may come by now.
bool Refit::bringsTheSame(const std::vector<int>& filled, const std::vector<Element>& columns) const {
    const auto items = itemsNow(columns.size());
    for (std::size_t i = 0; i < columns.size() && columns.size() == filled.size(); ++i) {
        const Element& own = now_[PlaceOf(filled[i])].element;
        if (items[i].empty() && pzvNameIn(own.value("dbname")) != pzvNameIn(columns[i].value("dbname")))
            return false;
    }
    return columns.size() == filled.size();
}

// Rows fill the object's columns in their order, whatever either calls them.
void Refit::findFormers(const std::string& source, const zve::Object* before) {
    const std::vector<int> filled = zve::filledColumns(painter_.object->source->object);
    const Element* const usual = before ? before->first(Section::TABLE) : nullptr;
    const std::string_view sourceNow = pzvSourceIn(tableNow());
    PZV_SOURCECOLUMNS former{usual ? std::string_view() : sourceNow, {}};
    for (const int number : filled) former.columns.push_back(now_[PlaceOf(number)].element);
    const auto isGone = [&](const Element& column) {
        const auto isSame = [&](const Element& each) {
            return pzvNameIn(each.value("dbname")) == pzvNameIn(column.value("dbname"));
        };
        return !usual || std::ranges::none_of(usual->children, isSame);
    };
    former.isRefused =
        !sourceNow.empty() && !zveIsProcedureCall(sourceNow) && std::ranges::any_of(former.columns, isGone);
    if (usual && bringsTheSame(filled, usual->children)) {
        former = {sourceNow, usual->children};
        for (std::size_t i = 0; i < filled.size(); ++i) usual_.emplace(filled[i], usual->children[i]);
        usualTable_ = usual;
    }
    for (const int place :
         pzvFormerColumns({source, table_.children}, former, kxvmDbDialect(*painter_.app->transaction)))
        formers_.push_back(place < 0 ? 0 : filled[static_cast<std::size_t>(place)]);
    if (source == sourceNow) checkRenamed();
}

// Behind a star a column may have been renamed, or gone while another one came. Only the first keeps what it
// holds. Where that can't tell them apart, the person reads which one isn't there any more.
void Refit::checkRenamed() {
    const auto items = itemsNow(formers_.size());
    for (std::size_t i = 0; i < formers_.size(); ++i) {
        if (!formers_[i] || !items[i].empty()) continue;
        const Element &former = now_[PlaceOf(formers_[i])].element, &column = table_.children[i];
        if (DatabaseNameOf(former) == DatabaseNameOf(column)) continue;
        if (pzvHasOtherKind(former, column))
            formers_[i] = 0;
        else
            gone_ = DatabaseNameOf(former);
    }
}

std::vector<Compared> Refit::compared() const {
    std::vector<Compared> columns;
    for (std::size_t i = 0; i < formers_.size(); ++i) {
        const int former = formers_[i];
        const auto usual = usual_.find(former);
        columns.push_back({former ? &now_[PlaceOf(former)].element : nullptr,
                           usual == usual_.end() ? nullptr : &usual->second, &table_.children[i]});
    }
    return columns;
}

void Refit::fit() {
    for (std::size_t i = 0; i < formers_.size(); ++i) columns_.push_back(columnAt(i));
    for (const PZV_PLACEDCOLUMN& column : now_)
        if (!zve::comesWithRows(column.element)) columns_.push_back(column);
    for (PZV_PLACEDCOLUMN& column : columns_)
        if (column.former == 0) makeNameUnique(column.element);
}

const Element& Refit::tableNow() const {
    return *painter_.object->source->object.first(Section::TABLE);
}

PZV_PLACEDCOLUMN Refit::columnAt(std::size_t place) const {
    const Element& described = table_.children[place];
    const int former = formers_[place];
    PZV_PLACEDCOLUMN column{former, former ? now_[PlaceOf(former)].element : described};
    if (!keepsType(place)) copyValue(column.element, "type", described);
    copyValue(column.element, "dbname", described);
    if (column.element.value("name").empty()) copyValue(column.element, "name", described);
    if (!former) CatalogueDefaults(painter_.app->transaction, described).applyToColumn(column.element);
    updates_->applyToColumn(column.element, place);
    return column;
}

// What is reckoned, or comes from a procedure, may have got a type that says more than the database does.
// That of texts of any length only says that the database didn't tell.
bool Refit::keepsType(std::size_t place) const {
    const auto usual = usual_.find(formers_[place]);
    if (usual == usual_.end() || isDeclared_[place]) return false;
    const Element& own = now_[PlaceOf(formers_[place])].element;
    const Element& described = table_.children[place];
    const bool isAnyText = zve::columnType(own.value("type")).length == zve::kAnyLength;
    return usual->second.value("type") == described.value("type") &&
           !(isAnyText && pzvHasOtherKind(own, described));
}

void Refit::makeNameUnique(Element& column) const {
    const std::string wanted(column.value("name"));
    const auto isTaken = [&](const std::string& name) {
        const auto isCalled = [&](const PZV_PLACEDCOLUMN& other) {
            return &other.element != &column &&
                   zve::lowerCase(other.element.value("name")) == zve::lowerCase(name);
        };
        const auto known = painter_.names.find(zve::lowerCase(name));
        const bool isField = known != painter_.names.end() && known->second.nameClass == kComputedNameClass;
        return isField || std::ranges::any_of(columns_, isCalled);
    };
    std::string name = wanted;
    for (int number = 2; isTaken(name); ++number) name = wanted + '_' + std::to_string(number);
    column.set("name", name);
}

void Refit::fitFields() {
    std::vector<int> added;
    std::map<int, bool> canBeSaved, unsaved;
    const bool savesOnlySome = updates_->areAllowed() && !zve::callsProcedures(tableNow());
    for (std::size_t i = 0; i < formers_.size(); ++i) {
        const int number = static_cast<int>(i) + 1;
        if (formers_[i] == 0) {
            added.push_back(number);
            if (savesOnlySome && !zve::isSaved(columns_[i].element)) unsaved.emplace(number, false);
            continue;
        }
        const Element& former = now_[PlaceOf(formers_[i])].element;
        if (pzvHasOtherKind(columns_[i].element, former)) fields_.showOtherKind(number);
        const bool isSaved = zve::isSaved(columns_[i].element);
        if (savesOnlySome && !fields_.areOnlyRead() && isSaved != zve::isSaved(former))
            canBeSaved.emplace(number, isSaved);
    }
    // While nothing could be saved, no field was closed: those to read are so by choice.
    pzvFollowUpdates(painter_, canBeSaved, updates_->wereAllowed());
    fields_.place(added);
    pzvFollowUpdates(painter_, unsaved);  // a procedure's columns are laid out as if all could be saved
    if (!gone_.empty()) pzvNoteWithEdit(painter_, KXMSG_WARNING, texts::kNotFound, gone_);
}

}  // namespace refit
