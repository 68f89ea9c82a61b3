#include "painter/editing/apply_select.h"

#include <algorithm>
#include <map>

#include "control/control.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/saved_rows.h"
#include "generate/data_source.h"
#include "generate/result_columns.h"
#include "newobject/newobject.h"
#include "painter/editing/column_map.h"
#include "painter/editing/edit.h"
#include "painter/editing/new_control.h"
#include "painter/editing/table_columns.h"
#include "painter/editing/units.h"
#include "painter/object/band_places.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/parts/edit_style.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"
#include "runtime/catalogue/column_attributes.h"

namespace {

using zve::Element;
using zve::PropertyId;
using zve::Section;

// ---- What the SELECT brings ----

// False when one isn't defined. One that the rows don't depend on may still be there for expressions.
bool CheckArguments(const PZV_PAINTER& painter, HWND owner, const std::string& select,
                    const PZV_ARGLIST& arguments) {
    int index = 0;
    zveSelectToSQL(*painter.app->transaction, select, arguments, index);
    if (index == ZVE_UNDEFINED_ARGUMENT)
        pzvMessageFromId(
            painter, owner, MB_ICONHAND,
            zveIsProcedureCall(select) ? texts::kCallArgumentNotDefined : texts::kArgumentNotDefined);
    if (index >= 0)
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kArgumentNotUsed,
                         {arguments.entries[static_cast<std::size_t>(index)].name});
    return index != ZVE_UNDEFINED_ARGUMENT;
}

// The places of the fields in the detail.
std::vector<RECT> FieldPlaces(const PZV_PAINTER& painter) {
    std::vector<RECT> places;
    for (const auto& [id, control] : painter.controls) {
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        if (control->kind == PZV_KIND::COLUMN && place.section == painter.object->detail)
            places.push_back(place.rect);
    }
    return places;
}

// Its fields stand below each other, and not in one line.
bool IsForm(const PZV_PAINTER& painter) {
    const std::vector<RECT> places = FieldPlaces(painter);
    return !places.empty() &&
           std::ranges::min(places, {}, &RECT::bottom).bottom <= std::ranges::max(places, {}, &RECT::top).top;
}

std::string StyleOf(const PZV_PAINTER& painter) {
    const char* style = pzvHasGrid(painter) ? "grid" : IsForm(painter) ? "form" : "tabular";
    return std::string("style(type=") + style + ") zevoform(units=" + std::to_string(painter.object->units) +
           ")";
}

// As an object of its own, laid out like this one. Null when the database refuses it.
PZV_COMPILED Describe(const PZV_PAINTER& painter, const std::string& select, std::string_view arguments,
                      std::string& error) {
    const std::string source =
        pzvSyntaxOfSource(*painter.app->transaction, select, arguments, StyleOf(painter), error);
    return PZV_COMPILED(source.empty() ? nullptr : zveCompile(source));
}

// ---- The table ----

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

// What the value of a rule is: the text that was entered, as the column's type.
std::string EnteredAs(std::string_view typeText) {
    const zve::Type type = zve::columnType(typeText).type;
    if (zve::isNumeric(type)) return " real(gettext()) ";
    if (type == zve::Type::Date) return " date(gettext()) ";
    if (type == zve::Type::Time) return " time(gettext()) ";
    return type == zve::Type::DateTime ? " datetime(gettext()) " : " gettext() ";
}

// What the database's users agreed on for a new column.
class Agreed {
  public:
    Agreed(KX_TRANSACTION* transaction, const Element& column) {
        const std::string_view dbName = column.value("dbname");
        const std::string table = pzvNameIn(pzvOwnerIn(dbName));
        if (!transaction || table.empty()) return;
        attributes_ = kxvmColumnAttributes(*transaction, table, pzvNameIn(dbName));
        if (attributes_.editStyle.empty()) return;
        style_ = kxvmGetEditStyle(*transaction, attributes_.editStyle);
        const int type = static_cast<int>(zve::columnType(column.value("type")).type);
        if (style_ && !kxvmEditStyleFits(*style_, type)) style_.reset();
    }

    void applyToColumn(Element& column) const {
        const auto set = [&](PropertyId property, const std::string& value) {
            if (!value.empty()) column.set(property, value);
        };
        set("initial", attributes_.initial);
        set("validation", kxvmRuleFor(attributes_.rule, EnteredAs(column.value("type"))));
        set("validationmsg", kxvmRuleFor(attributes_.message, " gettext() "));
        if (style_ && !(style_->style & kCheckBoxStyle)) set("values", style_->values);
    }
    void applyToField(Element& field) const {
        if (style_) pzvWriteEditStyle(*style_, field);
        if (!attributes_.format.empty()) field.set("format", attributes_.format);
    }
    void applySize(const PZV_PAINTER& painter, Element& field) const {
        constexpr int kUsualUnits = 0;
        for (const auto& [property, size] : {std::pair(PropertyId("width"), attributes_.width),
                                             {PropertyId("height"), attributes_.height}}) {
            if (size <= 0) continue;
            Element measured(Section::COLUMN);
            measured.set(property, std::to_string(size));
            pzvConvertMeasures(painter, measured, kUsualUnits, painter.object->units);
            TakeValue(field, property, measured);
        }
    }
    bool hasHeight() const { return attributes_.height > 0; }

  private:
    KX_COLUMNATTRIBUTES attributes_;
    std::optional<PZV_EDITSTYLE> style_;
};

class Refit {
  public:
    // `before`: what the source brought that the object has now; null when that can't be told.
    Refit(PZV_PAINTER& painter, const std::string& source, const zve::Object& described,
          const zve::Object* before)
        : Refit(painter, described) {
        findFormers(source, before);
        keepsUpdates_ = mayKeepUpdates();
        fit();
    }
    // A person said which column is which.
    Refit(PZV_PAINTER& painter, const zve::Object& described, std::vector<int> formers)
        : Refit(painter, described) {
        formers_ = std::move(formers);
        keepsUpdates_ = !tableNow().has("update") || keepsKey();
        fit();
    }

    const std::vector<PZV_PLACEDCOLUMN>& columns() const { return columns_; }
    bool keepsUpdates() const { return keepsUpdates_; }
    bool changesColumns() const {
        const auto isSame = [](const PZV_PLACEDCOLUMN& one, const PZV_PLACEDCOLUMN& other) {
            return one.former == other.former && one.element.value("type") == other.element.value("type") &&
                   one.element.value("dbname") == other.element.value("dbname");
        };
        return !std::ranges::equal(columns_, now_, isSame);
    }

    void apply(const std::function<void(Element& table)>& setSource) {
        const auto setTable = [&](Element& table) {
            setSource(table);
            if (keepsUpdates_) return;
            // How rows are found again stays as it was chosen.
            if (!table.has("update") && table_.has("update")) TakeValue(table, "updatewhere", table_);
            TakeValue(table, "update", table_);
        };
        const auto setControls = [&] {
            showOtherTypes();
            placeNewColumns();
        };
        pzvSetTableColumns(painter_, PZVSTEP_CHANGE, columns_, {.table = setTable, .controls = setControls});
    }

  private:
    Refit(PZV_PAINTER& painter, const zve::Object& described)
        : painter_(painter),
          described_(described),
          table_(*described.first(Section::TABLE)),
          now_(pzvTableColumns(painter)) {}

    // Rows fill the object's columns in their order, whatever either calls them.
    void findFormers(const std::string& source, const zve::Object* before) {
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

    void fit() {
        for (std::size_t i = 0; i < formers_.size(); ++i) columns_.push_back(columnAt(i));
        for (const PZV_PLACEDCOLUMN& column : now_)
            if (!zve::comesWithRows(column.element)) columns_.push_back(column);
        for (PZV_PLACEDCOLUMN& column : columns_)
            if (column.former == 0) makeNameUnique(column.element);
    }

    const Element& tableNow() const { return *painter_.object->source->object.first(Section::TABLE); }

    // As the SELECT before gave them by itself.
    bool hasUsualUpdates() const {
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
    bool mayKeepUpdates() const {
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
    bool savesUnderOtherName() const {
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
    bool keepsKey() const {
        return std::ranges::any_of(now_, [&](const PZV_PLACEDCOLUMN& column) {
            return column.element.flag("key") && isKept(column);
        });
    }
    bool isKept(const PZV_PLACEDCOLUMN& column) const {
        return std::ranges::find(formers_, column.former) != formers_.end();
    }

    PZV_PLACEDCOLUMN columnAt(std::size_t place) const {
        const Element& described = table_.children[place];
        const int former = formers_[place];
        PZV_PLACEDCOLUMN column{former, former ? now_[PlaceOf(former)].element : described};
        if (!former || hasOtherType(former, described)) TakeValue(column.element, "type", described);
        TakeValue(column.element, "dbname", described);
        if (column.element.value("name").empty()) TakeValue(column.element, "name", described);
        if (!former) Agreed(painter_.app->transaction, described).applyToColumn(column.element);
        if (!keepsUpdates_)
            for (const PropertyId flag : kUpdateFlags) TakeValue(column.element, flag, described);
        else if (!former)
            forgetForeignFlags(column.element);
        return column;
    }

    // A person may have given a column a type that says more than the database does.
    bool hasOtherType(int former, const Element& described) const {
        const auto usual = usual_.find(former);
        return usual == usual_.end() || usual->second.value("type") != described.value("type");
    }

    // The keys are the person's choice, as is what can be saved at all.
    void forgetForeignFlags(Element& column) const {
        const Element* table = painter_.object->source->object.first(Section::TABLE);
        const bool isSameTable =
            table && table->has("update") && table->value("update") == table_.value("update");
        for (const PropertyId flag : kUpdateFlags)
            if (!isSameTable || flag == PropertyId("key")) TakeValue(column, flag, Element());
    }

    void makeNameUnique(Element& column) const {
        const std::string wanted(column.value("name"));
        const auto isTaken = [&](const std::string& name) {
            const auto isCalled = [&](const PZV_PLACEDCOLUMN& other) {
                return &other.element != &column &&
                       zve::lowerCase(other.element.value("name")) == zve::lowerCase(name);
            };
            const auto known = painter_.names.find(zve::lowerCase(name));
            const bool isField =
                known != painter_.names.end() && known->second.nameClass == kComputedNameClass;
            return isField || std::ranges::any_of(columns_, isCalled);
        };
        std::string name = wanted;
        for (int number = 2; isTaken(name); ++number) name = wanted + '_' + std::to_string(number);
        column.set("name", name);
    }

    // ---- Fields whose column has values of another kind now ----

    void showOtherTypes() {
        for (std::size_t i = 0; i < formers_.size(); ++i)
            if (formers_[i] && pzvHasOtherKind(columns_[i].element, now_[PlaceOf(formers_[i])].element))
                showOtherType(static_cast<int>(i) + 1);
    }
    void showOtherType(int number) {
        const ZVE_CONTROL* laid = laidField(number);
        if (!laid) return;
        ZVE_CONTROL usual = *laid;
        agreedOn(number).applyToField(usual);
        pzvShowColumnLike(painter_, number, usual);
    }

    // ---- Controls for new columns ----

    void placeNewColumns() {
        const PZV_OBJECTDEF& object = *painter_.object;
        if (object.graphOnly || object.oleOnly || object.rowsPerDetail > 1 ||
            object.style == PZV_STYLE::RICHTEXT)
            return;
        const PZV_CONTROL* like = lastField();
        for (std::size_t i = 0; i < formers_.size(); ++i)
            if (formers_[i] == 0) placeColumn(static_cast<int>(i) + 1, like);
    }

    // The field of the detail beside which new ones stand; null without one.
    const PZV_CONTROL* lastField() const {
        const PZV_CONTROL* last = nullptr;
        int right = 0;
        for (const auto& [id, control] : painter_.controls) {
            const KXDRAW_PLACE place = kxDrawGetGobPlace(painter_.surface, control->gob);
            const bool isField =
                control->kind == PZV_KIND::COLUMN && place.section == painter_.object->detail;
            if (!isField || (last && place.rect.right <= right)) continue;
            last = control.get();
            right = place.rect.right;
        }
        return last;
    }

    int rightmost() const {
        int right = 0;
        for (const auto& [id, control] : painter_.controls) {
            const KXDRAW_PLACE place = kxDrawGetGobPlace(painter_.surface, control->gob);
            if (!pzvIsLayer(place.section)) right = std::max<int>(right, place.rect.right);
        }
        return right;
    }

    // As a new object would have it; null for what no field can show.
    const ZVE_CONTROL* laidField(int number) const {
        const auto laid = std::ranges::find_if(described_.elements, [&](const Element& element) {
            return element.section == Section::COLUMN && element.number("id") == number;
        });
        return laid == described_.elements.end() ? nullptr : &*laid;
    }
    Agreed agreedOn(int number) const {
        return {painter_.app->transaction, table_.children[PlaceOf(number)]};
    }

    // Format and entry as a new object would have them, and the looks of its neighbours.
    void placeColumn(int number, const PZV_CONTROL* like) {
        constexpr int kGap = 8;
        const ZVE_CONTROL* laid = laidField(number);
        if (!laid) return;
        PZV_SAVEDCONTROL field = pzvNewColumn(painter_, number, 0);
        ZVE_CONTROL source = *laid;
        source.set("tabsequence", std::string(field.record.value("tabsequence")));
        const Agreed agreed = agreedOn(number);
        agreed.applyToField(source);
        agreed.applySize(painter_, source);
        const RECT said = pzvSaidPlace(painter_, source).rect;
        field.record.source = std::make_shared<ZVE_CONTROL>(std::move(source));
        int top = said.top;
        int height = said.bottom - said.top;
        if (like) {
            const RECT rect = kxDrawGetGobPlace(painter_.surface, like->gob).rect;
            pzvTakeLooks(field, *like);
            const bool isForm = IsForm(painter_);
            top = isForm ? std::ranges::min(FieldPlaces(painter_), {}, &RECT::top).top : rect.top;
            if (!isForm && !agreed.hasHeight()) height = std::max<int>(height, rect.bottom - rect.top);
        }
        const int left = rightmost() + kGap;
        field.place.rect = {left, top, left + said.right - said.left, top + height};
        const PZV_CONTROL* added = pzvAddControl(painter_, std::move(field));
        if (!added) return;
        if (pzvHasGrid(painter_)) pzvAddHeading(painter_, *added, like);
        // Else its long texts would end with the row's one line. Labels stay as high as their paper says.
        if (added->flag("height.autosize") && painter_.style() != PZV_STYLE::LABEL)
            pzvEditDesign(painter_, PZVSTEP_CHANGE, [](zve::Object& design) {
                design.need(Section::DETAIL).set("height.autosize", "yes");
            });
    }

    PZV_PAINTER& painter_;
    const zve::Object& described_;
    const Element& table_;                 // of the described object
    const Element* usualTable_ = nullptr;  // as the source before gives it by itself; null: it can't be told
    std::map<int, Element> usual_;         // its columns, by the numbers that they have in the object
    std::vector<PZV_PLACEDCOLUMN> now_;
    std::vector<int> formers_;
    bool keepsUpdates_ = true;
    std::vector<PZV_PLACEDCOLUMN> columns_;
};

}  // namespace

void pzvSetSelect(PZV_PAINTER& painter, const std::string& select, const std::string& arguments,
                  const std::string& question) {
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        pzvSetSource(object.need(Section::TABLE), select, arguments, question);
    });
}

bool pzvApplySelect(PZV_PAINTER& painter, HWND owner, const std::string& select, const std::string& arguments,
                    const std::string& question) {
    constexpr std::size_t kMostColumns = 1000;
    const PZV_TABLEDEF& now = painter.object->table;
    const PZV_ARGLIST given = zve::parseArguments(arguments);
    const bool isOther = select != now.retrieve || given != now.arguments || question != now.language;
    if (isOther && !CheckArguments(painter, owner, select, given)) return false;
    std::string error, none;
    const PZV_COMPILED described = Describe(painter, select, arguments, error);
    // What a procedure gives can be unknown until it runs: its columns are then the person's.
    if (!described && zveIsProcedureCall(select)) {
        if (isOther) pzvSetSelect(painter, select, arguments, question);
        return true;
    }
    if (!described) {
        pzvMessageFromId(painter, owner, MB_ICONHAND, texts::kDatabaseError, {error});
        return false;
    }
    // Large objects are read by themselves.
    if (std::ranges::count(painter.app->transaction->columns, KXDB_BLOB, &KX_DBCOLUMN::type)) {
        pzvMessageFromId(painter, owner, MB_ICONHAND, texts::kUnsupportedColumn);
        return false;
    }
    const std::string argumentsNow = zve::argumentList(now.arguments);
    const PZV_COMPILED before =
        now.retrieve.empty() ? nullptr : Describe(painter, now.retrieve, argumentsNow, none);
    Refit refit(painter, select, described->object, before ? &before->object : nullptr);
    if (refit.columns().size() > kMostColumns) {
        pzvMessageFromId(painter, owner, MB_ICONHAND, texts::kTooManyColumns, {std::to_string(kMostColumns)});
        return false;
    }
    // Also the same columns can come from rows that nobody can change.
    const bool losesUpdates = !refit.keepsUpdates() && (isOther || refit.changesColumns());
    if (refit.changesColumns() || given != now.arguments || losesUpdates)
        refit.apply([&](Element& table) { pzvSetSource(table, select, arguments, question); });
    else if (isOther)
        pzvSetSelect(painter, select, arguments, question);
    if (losesUpdates) pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kUpdatesChanged);
    return true;
}

PZV_RESULTSET pzvResultSetIn(const zve::Object& object) {
    const Element& table = *object.first(Section::TABLE);
    PZV_RESULTSET resultSet{
        {}, std::string(pzvSourceIn(table)), zve::parseArguments(table.value("arguments"))};
    for (int number = 1; const Element& column : table.children) {
        const zve::ColumnType type = zve::columnType(column.value("type"));
        if (zve::comesWithRows(column))
            resultSet.columns.push_back({{std::string(column.value("dbname")),
                                          static_cast<std::uint8_t>(type.type), type.length, type.decimals},
                                         number});
        ++number;
    }
    return resultSet;
}

void pzvApplyResultSet(PZV_PAINTER& painter, HWND owner, const PZV_RESULTSET& resultSet) {
    const PZV_RESULTSET now = pzvResultSetIn(painter.object->source->object);
    const std::string arguments = zve::argumentList(resultSet.arguments);
    std::vector<ZVE_NEWCOLUMN> columns;
    std::vector<int> formers;
    for (const auto& [column, former] : resultSet.columns) {
        columns.push_back(column);
        formers.push_back(former);
    }
    std::string error;
    const PZV_COMPILED described(
        zveCompile(pzvSyntaxOfDescribed(columns, resultSet.call, arguments, StyleOf(painter), error)));
    if (!described) return;
    // What the description doesn't change says more than it, such as how long a text is that has no limit.
    std::vector<Element>& elements = described->object.need(Section::TABLE).children;
    for (std::size_t i = 0; i < elements.size(); ++i) {
        elements[i].set("dbname", columns[i].name);
        const auto former = std::ranges::find(now.columns, resultSet.columns[i]);
        if (former != now.columns.end())
            TakeValue(elements[i], "type", *painter.object->source->object.tableColumn(former->former));
    }
    Refit refit(painter, described->object, std::move(formers));
    const auto setSource = [&](Element& table) {
        if (!resultSet.call.empty()) pzvSetSource(table, resultSet.call, arguments);
    };
    if (refit.changesColumns() || resultSet.arguments != now.arguments)
        refit.apply(setSource);
    else if (resultSet.call != now.call)
        pzvSetSelect(painter, resultSet.call, arguments);
    if (!refit.keepsUpdates() && refit.changesColumns())
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kUpdatesChangedByColumns);
}
