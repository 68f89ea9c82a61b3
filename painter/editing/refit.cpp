#include "painter/editing/refit.h"

#include <algorithm>

#include "control/control.h"
#include "engine/property/letter_case.h"
#include "engine/source/saved_rows.h"
#include "generate/data_source.h"
#include "generate/result_columns.h"
#include "painter/editing/catalogue_defaults.h"
#include "painter/editing/new_fields.h"
#include "painter/editing/table_columns.h"

namespace refit {

using zve::Element;
using zve::PropertyId;
using zve::Section;

namespace {

std::size_t PlaceOf(int number) {
    return static_cast<std::size_t>(number - 1);
}

constexpr PropertyId kUpdateFlags[] = {"update", "updatewhereclause", "key"};

void TakeValue(Element& element, PropertyId property, const Element& from) {
    if (from.has(property))
        element.set(property, std::string(from.value(property)));
    else
        element.unset(property);
}

}  // namespace

Refit::Refit(PZV_PAINTER& painter, const std::string& source, const zve::Object& described,
             const zve::Object* before)
    : Refit(painter, described) {
    findFormers(source, before);
    keepsUpdates_ = mayKeepUpdates();
    fit();
}

Refit::Refit(PZV_PAINTER& painter, const zve::Object& described, std::vector<int> formers)
    : Refit(painter, described) {
    formers_ = std::move(formers);
    keepsUpdates_ = !tableNow().has("update") || keepsKey();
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
        if (keepsUpdates_) return;
        // How rows are found again stays as it was chosen.
        if (!table.has("update") && table_.has("update")) TakeValue(table, "updatewhere", table_);
        TakeValue(table, "update", table_);
    };
    pzvSetTableColumns(painter_, PZVSTEP_CHANGE, columns_,
                       {.table = setTable, .controls = [&] { fitFields(); }});
}

Refit::Refit(PZV_PAINTER& painter, const zve::Object& described)
    : painter_(painter),
      described_(described),
      table_(*described.first(Section::TABLE)),
      now_(pzvTableColumns(painter)) {}

// Rows fill the object's columns in their order, whatever either calls them.
void Refit::findFormers(const std::string& source, const zve::Object* before) {
    const std::vector<int> filled = zve::filledColumns(painter_.object->source->object);
    const Element* const usual = before ? before->first(Section::TABLE) : nullptr;
    PZV_SOURCECOLUMNS former{usual ? std::string_view() : pzvSourceIn(tableNow()), {}};
    former.isRefused = !before && !former.source.empty() && !zveIsProcedureCall(former.source);
    for (const int number : filled) former.columns.push_back(now_[PlaceOf(number)].element);
    if (usual && usual->children.size() == filled.size()) {
        former = {pzvSourceIn(tableNow()), usual->children};
        for (std::size_t i = 0; i < filled.size(); ++i) usual_.emplace(filled[i], usual->children[i]);
        usualTable_ = usual;
    }
    for (const int place :
         pzvFormerColumns({source, table_.children}, former, kxvmDbDialect(*painter_.app->transaction)))
        formers_.push_back(place < 0 ? 0 : filled[static_cast<std::size_t>(place)]);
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

// As the SELECT before gave them by itself.
bool Refit::hasUsualUpdates() const {
    if (!usualTable_) return false;
    const Element& now = tableNow();
    if (!zve::sameName(now.value("update"), usualTable_->value("update")) ||
        (now.has("update") && now.number("updatewhere") != usualTable_->number("updatewhere")))
        return false;
    return std::ranges::all_of(usual_, [&](const auto& numbered) {
        const Element &column = now_[PlaceOf(numbered.first)].element, &usual = numbered.second;
        // Whether keys can be entered says nothing of the rest.
        return column.flag("key") == usual.flag("key") &&
               (usual.flag("key") || column.flag("update") == usual.flag("update"));
    });
}

// A person's choice holds while its table is read, and its rows can be found again.
bool Refit::mayKeepUpdates() const {
    if (hasUsualUpdates()) return table_.value("update") == tableNow().value("update");
    const std::string updated = pzvNameIn(tableNow().value("update"));
    if (updated.empty()) return true;
    const bool isRead = std::ranges::any_of(table_.children, [&](const Element& column) {
        const std::string table = pzvNameIn(pzvOwnerIn(column.value("dbname")));
        return table.empty() || table == updated;  // not every database tells it
    });
    return isRead &&
           std::ranges::all_of(now_,
                               [&](const PZV_PLACEDCOLUMN& column) {
                                   return !column.element.flag("key") || isKept(column);
                               }) &&
           !savesUnderOtherName();
}

// Unless the database says that it is the table's, the name of a result is none of them.
bool Refit::savesUnderOtherName() const {
    const std::string updated = pzvNameIn(tableNow().value("update"));
    for (std::size_t i = 0; i < formers_.size(); ++i) {
        const std::string table = pzvNameIn(pzvOwnerIn(table_.children[i].value("dbname")));
        if (!formers_[i] || table == updated) continue;
        const Element& column = now_[PlaceOf(formers_[i])].element;
        if ((column.flag("key") || column.flag("update")) && column.has("dbname") &&
            pzvNameIn(column.value("dbname")) != pzvNameIn(table_.children[i].value("dbname")))
            return true;
    }
    return false;
}

bool Refit::keepsKey() const {
    return std::ranges::any_of(
        now_, [&](const PZV_PLACEDCOLUMN& column) { return column.element.flag("key") && isKept(column); });
}

bool Refit::isKept(const PZV_PLACEDCOLUMN& column) const {
    return std::ranges::find(formers_, column.former) != formers_.end();
}

PZV_PLACEDCOLUMN Refit::columnAt(std::size_t place) const {
    const Element& described = table_.children[place];
    const int former = formers_[place];
    PZV_PLACEDCOLUMN column{former, former ? now_[PlaceOf(former)].element : described};
    if (!former || hasOtherType(former, described)) TakeValue(column.element, "type", described);
    TakeValue(column.element, "dbname", described);
    if (column.element.value("name").empty()) TakeValue(column.element, "name", described);
    if (!former) CatalogueDefaults(painter_.app->transaction, described).applyToColumn(column.element);
    if (!keepsUpdates_)
        for (const PropertyId flag : kUpdateFlags) TakeValue(column.element, flag, described);
    else if (!former)
        forgetForeignFlags(column.element);
    return column;
}

// A person may have given a column a type that says more than the database does.
bool Refit::hasOtherType(int former, const Element& described) const {
    const auto usual = usual_.find(former);
    return usual == usual_.end() || usual->second.value("type") != described.value("type");
}

// The keys are the person's choice, as is what can be saved at all.
void Refit::forgetForeignFlags(Element& column) const {
    const Element* table = painter_.object->source->object.first(Section::TABLE);
    const bool isSameTable =
        table && table->has("update") && table->value("update") == table_.value("update");
    for (const PropertyId flag : kUpdateFlags)
        if (!isSameTable || flag == PropertyId("key")) TakeValue(column, flag, Element());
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
    const NewFields fields(painter_, described_);
    std::vector<int> added;
    for (std::size_t i = 0; i < formers_.size(); ++i) {
        const int number = static_cast<int>(i) + 1;
        if (formers_[i] == 0)
            added.push_back(number);
        else if (pzvHasOtherKind(columns_[i].element, now_[PlaceOf(formers_[i])].element))
            fields.showOtherKind(number);
    }
    fields.place(added);
}

}  // namespace refit
