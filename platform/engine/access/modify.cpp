#include "engine/access/modify.h"

#include <algorithm>
#include <unordered_map>

#include "engine/access/check_box.h"
#include "engine/access/path.h"
#include "engine/access/property_values.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/iterator/edit_style.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/scanner.h"

namespace zve {
namespace {

struct Assignment {
    std::string_view path;
    std::string_view value;  // as written between its quotes
    bool isQuoted = false;
};

struct Change {
    Place place;
    std::string value;
    std::string expression;
};

std::string quoted(std::string_view text) {
    constexpr std::size_t kLongest = 80;
    return "\"" + std::string(text.substr(0, kLongest)) + (text.size() > kLongest ? "...\"" : "\"");
}

// Cuts the text into assignments. Between them stand blanks, tabs, line ends or commas.
class AssignmentReader {
  public:
    explicit AssignmentReader(std::string_view text) : text_(text) {}

    bool atEnd() {
        at_ = std::min(text_.find_first_not_of(" \t\r\n,", at_), text_.size());
        return at_ == text_.size();
    }

    bool next(Assignment& assignment) {
        const std::size_t begin = at_;
        at_ = std::min(text_.find_first_of(" \t\r\n,='\"", at_), text_.size());
        assignment.path = text_.substr(begin, at_ - begin);
        skipSpaces();
        if (assignment.path.empty() || peek() != '=') return false;
        ++at_;
        skipSpaces();
        assignment.isQuoted = peek() == '\'' || peek() == '"';
        return assignment.isQuoted ? readQuoted(assignment.value) : readBare(assignment.value);
    }

  private:
    char peek() const { return at_ < text_.size() ? text_[at_] : '\0'; }
    void skipSpaces() { at_ = std::min(text_.find_first_not_of(' ', at_), text_.size()); }

    bool readQuoted(std::string_view& value) {
        Scanner scanner(text_);
        scanner.moveTo(at_ + 1);
        const auto text = scanner.quoted(text_[at_]);
        if (!text) return false;
        value = *text;
        at_ = scanner.position();
        return true;
    }

    // Up to the next separator; those in parentheses belong to the value.
    bool readBare(std::string_view& value) {
        const std::size_t begin = at_;
        for (int open = 0; at_ < text_.size(); ++at_) {
            const char c = text_[at_];
            if (c == '(') ++open;
            if (c == ')') --open;
            if (open <= 0 && std::string_view(" \t\r\n,").find(c) != std::string_view::npos) break;
        }
        value = text_.substr(begin, at_ - begin);
        return true;
    }

    std::string_view text_;
    std::size_t at_ = 0;
};

class Modification {
  public:
    explicit Modification(ZVE_OBJECT& object) : handle_(object), object_(object.object) {}

    // False: refused, and the reason is kept.
    bool plan(std::string_view assignments) {
        AssignmentReader reader(assignments);
        while (!reader.atEnd()) {
            Assignment assignment;
            if (!reader.next(assignment))
                return refuse("Incorrect syntax near " + quoted(assignment.path) + ".");
            if (!plan(assignment)) return false;
        }
        return true;
    }

    void apply() {
        bool tellsModified = false, renames = false;
        for (Change& change : changes_) {
            const PropertyId property = change.place.property;
            tellsModified |= property == PropertyId("syntax.modified");
            renames |= property == PropertyId("name") || property == PropertyId("id");
            object_.revision += change.place.home != Place::Home::View;
            if (change.place.home == Place::Home::EachControl)
                applyToEach(change);
            else
                apply(std::move(change));
        }
        if (!tellsModified && !changes_.empty()) object_.view.set("syntax.modified", "yes");
        if (renames) object_.forgetNames();
    }

    const std::string& reason() const { return reason_; }

  private:
    void apply(Change change) {
        Element& element = needElementAt(object_, change.place);
        const PropertyId property = change.place.property;
        if (const std::uint32_t style = editStyleOf(property)) leaveOtherStyles(element, style);
        if (isDataSource(property) && !change.value.empty() && !sameName(change.value, "no"))
            std::erase_if(element.attributes,
                          [](const Attribute& known) { return isDataSource(known.property); });
        if (auto whole = controlWithStates(object_, change.place)) element = std::move(*whole);
        element.set(property, std::move(change.value), std::move(change.expression));
        keepCheckBoxInStep(object_, change.place);
    }

    void applyToEach(const Change& change) {
        const auto& [home, index, section, property] = change.place;
        for (std::size_t i = 0; i < object_.elements.size(); ++i)
            if (object_.elements[i].section == section)
                apply({{Place::Home::Element, i, section, property}, change.value, change.expression});
    }

    bool refuse(std::string reason) {
        reason_ = std::move(reason);
        return false;
    }

    bool plan(const Assignment& assignment) {
        if (const Item item = findItem(object_, assignment.path);
            !addressesObject(assignment.path) && item.element && isControl(item.element->section) &&
            sameName(item.rest, "layer"))
            return planLayer(assignment);
        const std::vector<Place> places = findPlaces(object_, assignment.path);
        if (places.empty()) return refuse("There is no property " + quoted(assignment.path) + ".");
        return std::all_of(places.begin(), places.end(),
                           [&](const Place& place) { return plan(assignment, place); });
    }

    bool plan(const Assignment& assignment, const Place& place) {
        const PropertyRow& row = place.row();
        std::string_view text = assignment.value;
        Change change{place, {}, {}};
        if (const auto [value, expression] = separators(row, text); value != std::string_view::npos) {
            if (!row.takesExpression) return refuse(quoted(assignment.path) + " takes no expression.");
            change.expression = plain(assignment, text.substr(expression));
            if (!isValidExpression(change.expression)) return false;
            text = text.substr(0, value);
        }
        const std::string value = plain(assignment, text);
        if (value.empty() && !change.expression.empty()) {
            change.value = row.fallback;
        } else if (auto stored = storedValue(row, value)) {
            change.value = std::move(*stored);
        } else {
            return refuse(quoted(value) + " is no value for " + quoted(assignment.path) + ".");
        }
        if (row.kind == ValueKind::EXPRESSION && !isValidText(place, change.value)) return false;
        if (place.property == PropertyId("name") && isControl(place.section) &&
            !isFreeName(place, change.value))
            return refuse("The name " + quoted(change.value) + " cannot be used.");
        if (place.home == Place::Home::EachControl) forgetEarlier(place);
        changes_.push_back(std::move(change));
        return true;
    }

    // Of several values for all controls only the last one counts. It alone is worth the way through them.
    void forgetEarlier(const Place& place) {
        std::erase_if(changes_, [&](const Change& change) { return change.place == place; });
    }

    // The end of the value and the start of its expression: "~t" or a tab stands between them.
    static std::pair<std::size_t, std::size_t> separators(const PropertyRow& row, std::string_view text) {
        const std::size_t written = partsAtSeparator(&row) ? findSeparator(text) : std::string_view::npos;
        const std::size_t tab = row.takesExpression ? text.find('\t') : std::string_view::npos;
        return tab < written ? std::pair(tab, tab + 1) : std::pair(written, written + 2);
    }

    static std::string plain(const Assignment& assignment, std::string_view text) {
        return assignment.isQuoted ? unescapeQuoted(text) : std::string(text);
    }

    bool isFreeName(const Place& place, std::string_view name) {
        if (!readsAsBareValue(name) || name.find_first_of(".'#*") != std::string_view::npos) return false;
        if (isReservedName(name)) return false;
        const Element* holder = object_.control(name);
        if (holder && holder != elementAt(object_, place)) return false;
        const auto [taken, isNew] = newNames_.try_emplace(lowerCase(name), place.index);
        return place.home != Place::Home::EachControl && (isNew || taken->second == place.index);
    }

    // A layer is a band that lies behind or before all others.
    bool planLayer(const Assignment& assignment) {
        const Element& control = *findItem(object_, assignment.path).element;
        const std::string_view band = control.value("band");
        const bool inBand = !sameName(band, "background") && !sameName(band, "foreground");
        std::string_view target;
        if (assignment.value == "0") target = inBand ? band : "detail";
        if (assignment.value == "1") target = "background";
        if (assignment.value == "2") target = "foreground";
        if (target.empty()) return refuse(quoted(assignment.value) + " is no layer.");
        const std::size_t index = std::size_t(&control - object_.elements.data());
        changes_.push_back({{Place::Home::Element, index, control.section, "band"}, std::string(target), {}});
        return true;
    }

    // A table has one of them.
    static bool isDataSource(PropertyId property) {
        return property == PropertyId("retrieve") || property == PropertyId("procedure") ||
               property == PropertyId("unbound");
    }

    // A column has one edit style: a property of another one changes it.
    static void leaveOtherStyles(Element& column, std::uint32_t style) {
        std::erase_if(column.attributes, [&](const Attribute& attribute) {
            const std::uint32_t other = editStyleOf(attribute.property);
            return other != 0 && other != style;
        });
    }

    bool isValidExpression(const std::string& expression,
                           Expression::Purpose purpose = Expression::Purpose::Value) {
        return isCommentedOut(expression) ||
               Expression::compile(expression, scope(), reason_, purpose).has_value();
    }

    // Whether a property that is an expression itself can have the text as its value.
    bool isValidText(const Place& place, const std::string& text) {
        if (isCommentedOut(text)) return true;
        if (place.section == Section::GRAPH)
            return Expression::compileList(text, scope(), reason_).has_value();
        const Element* element = elementAt(object_, place);
        const bool isComputed =
            place.property == PropertyId("expression") || place.property == PropertyId("compute");
        if (isComputed && element) scope().suppose(*element, text);  // it must not come back to itself
        const bool isCondition =
            place.property == PropertyId("filter") || place.property == PropertyId("validation");
        return isValidExpression(text,
                                 isCondition ? Expression::Purpose::Condition : Expression::Purpose::Value);
    }

    ObjectScope& scope() {
        if (!scope_) scope_.emplace(handle_);
        return *scope_;
    }

    const ZVE_OBJECT& handle_;
    Object& object_;
    std::optional<ObjectScope> scope_;
    std::vector<Change> changes_;
    std::unordered_map<std::string, std::size_t> newNames_;  // with the place of the control that gets it
    std::string reason_;
};

}  // namespace

std::string modify(ZVE_OBJECT& object, std::string_view assignments) {
    Modification modification(object);
    // As in sources, a text ends at its first NUL.
    if (!modification.plan(assignments.substr(0, assignments.find('\0')))) return modification.reason();
    modification.apply();
    return {};
}

}  // namespace zve

std::string zveModify(ZVE_OBJECT* object, std::string_view assignments) {
    return object ? zve::modify(*object, assignments) : "There is no object.";
}
