// A crosstab that is defined anew keeps what a person changed in the one before.
#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>

#include "engine/access/rewrite.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "newobject/crosstab.h"
#include "newobject/newobject.h"

namespace newobject {
namespace {

using zve::Element;
using zve::Section;

std::string NameOf(const zve::Object& object, const Element& control) {
    return zve::lowerCase(object.nameOfControl(control));
}

std::string BandOf(const Element& control) {
    const std::string band = zve::lowerCase(control.value("band"));
    return band.substr(0, band.find('['));
}

int TopOf(const Element& control) {
    return static_cast<int>(control.section == Section::LINE ? control.number("y1") : control.number("y"));
}
int BottomOf(const Element& control) {
    if (control.section == Section::LINE) return static_cast<int>(control.number("y2"));
    return static_cast<int>(control.number("y") + control.number("height"));
}

// A static crosstab numbers what repeats: "amount_2".
std::string WithoutNumber(const std::string& name) {
    const std::size_t end = name.find_last_not_of("0123456789");
    return end != std::string::npos && end + 1 < name.size() && name[end] == '_' ? name.substr(0, end) : name;
}

class Keeping {
  public:
    Keeping(ZVE_OBJECT& made, const zve::Object& before, const zve::Object& madeBefore)
        : object_(made), made_(made.object), before_(before), madeBefore_(madeBefore) {}

    std::string run() {
        keepGroups();
        for (Element& control : made_.elements)
            if (zve::isControl(control.section)) keepLook(control);
        for (const char* band : {"header", "detail", "summary", "footer"}) keepRoom(band);
        followColumns();
        addOwn();
        leaveOutInvalid();
        keepOrder();
        return lost_.empty() ? lost_
                             : "These speak of columns that the crosstab hasn't got any more, and are "
                               "left out:\r\n" +
                                   lost_;
    }

  private:
    // ---- Groups

    void keepGroups() {
        const zve::ObjectScope scope(object_);
        std::vector<Element> groups;
        for (const Element& element : before_.elements) {
            if (element.section != Section::GROUP) continue;
            const std::vector<std::string> by = zve::listTexts(element.value("by"));
            const bool stays = std::ranges::all_of(by, [&](const std::string& text) {
                // What heads the columns now says nothing of a row.
                return scope.typeOf(text) != zve::Type::None && !zveRepeatsInCrosstab(object_, text);
            });
            levels_[static_cast<int>(element.number("level"))] = stays;
            if (stays) groups.push_back(element);
            for (const std::string& text : by)
                if (!stays) lose("Group by " + text);
        }
        for (Element& group : groups)
            group.set("level", std::to_string(levelOf(static_cast<int>(group.number("level")))));
        made_.elements.insert(
            std::ranges::find_if(made_.elements,
                                 [](const Element& element) { return element.section > Section::GROUP; }),
            groups.begin(), groups.end());
        made_.forgetNames();
    }

    // Now, of a group that stays.
    int levelOf(int before) const {
        return static_cast<int>(std::count_if(levels_.begin(), levels_.upper_bound(before),
                                              [](const auto& level) { return level.second; }));
    }

    // Nothing when it stands in a group that is gone.
    std::optional<std::string> bandNow(const Element& control) const {
        const std::string band = BandOf(control);
        const std::size_t point = band.find('.');
        if (point == std::string::npos) return band;
        const int level = std::atoi(band.c_str() + point + 1);
        const auto stays = levels_.find(level);
        if (stays == levels_.end() || !stays->second) return std::nullopt;
        return band.substr(0, point + 1) + std::to_string(levelOf(level));
    }

    // The last one first, so that the others keep their numbers until it is their turn.
    void renumberGroups(Element& element) const {
        int left = static_cast<int>(levels_.size());
        for (auto level = levels_.rbegin(); level != levels_.rend(); ++level) {
            if (level->second) continue;
            --left;
            zve::rewriteExpressions(element, [&](const std::string& expression, const zve::Use&) {
                return zve::withoutGroup(expression, level->first, left);
            });
        }
    }

    void lose(const std::string& what) { lost_ += what + "\r\n"; }

    // ---- Controls

    bool isOfLayout(const Element& control) const {
        const std::string name = NameOf(before_, control);
        return control.section == Section::COLUMN || madeBefore_.control(name) ||
               madeBefore_.control(WithoutNumber(name));
    }

    // What differs from the layout before was a person's doing; where things stand follows from the new one.
    void keepLook(Element& control) const {
        constexpr zve::PropertyId kPlaces[] = {"band", "id", "x",  "y",  "width", "height",
                                               "x1",   "y1", "x2", "y2", "name"};
        const std::string name = NameOf(made_, control);
        const Element *former = before_.control(name), *laid = madeBefore_.control(name);
        if (!former || !laid) return;
        // Where columns are fixed, the values that head them are texts.
        const bool isSameKind = former->section == control.section;
        for (const zve::Attribute& attribute : former->attributes) {
            const zve::Attribute* own = laid->attribute(attribute.property);
            const bool isSame =
                own && own->value == attribute.value && own->expression == attribute.expression;
            if (isSame || std::ranges::find(kPlaces, attribute.property) != std::end(kPlaces)) continue;
            if (!isSameKind && !SaysLook(attribute)) continue;
            if (attribute.property.known())
                control.set(attribute.property, attribute.value, attribute.expression);
            else
                control.attributes.push_back(attribute);
        }
        // Somebody took it from the rows into the head of a group.
        const std::optional<std::string> band = bandNow(*former);
        if (!isSameKind || !band || band->find('.') == std::string::npos) return;
        control.set("band", *band);
        for (const zve::PropertyId place : {zve::PropertyId("x"), zve::PropertyId("y"),
                                            zve::PropertyId("width"), zve::PropertyId("height")})
            control.set(place, std::string(former->value(place)));
    }

    // What stands below a column, or beside it, goes with it.
    void followColumns() {
        for (const Element& column : before_.elements) {
            if (column.section != Section::COLUMN || BandOf(column) != "detail") continue;
            const Element* now = made_.control(NameOf(before_, column));
            if (now && BandOf(*now) == "detail")
                moved_[static_cast<int>(column.number("x"))] = {static_cast<int>(column.number("width")),
                                                                static_cast<int>(now->number("x")),
                                                                static_cast<int>(now->number("width"))};
        }
    }

    void moveWithColumn(Element& control) const {
        if (control.section == Section::LINE) return;
        const int left = static_cast<int>(control.number("x"));
        const auto next = moved_.upper_bound(left);
        if (next == moved_.begin()) return;
        const auto& [before, column] = *std::prev(next);
        control.set("x", std::to_string(left + column.now - before));
        if (left == before && control.number("width") == column.width)
            control.set("width", std::to_string(column.widthNow));
    }

    // Somebody may have made room above the layout, for a title.
    void keepRoom(const std::string& band) {
        std::optional<int> now, then;
        int bottom = 0;
        const auto note = [](std::optional<int>& top, int y) { top = top ? std::min(*top, y) : y; };
        for (const Element& control : made_.elements)
            if (zve::isControl(control.section) && BandOf(control) == band) note(now, TopOf(control));
        for (const Element& control : before_.elements) {
            if (!zve::isControl(control.section) || BandOf(control) != band) continue;
            if (isOfLayout(control))
                note(then, TopOf(control));
            else
                bottom = std::max(bottom, BottomOf(control));
        }
        const int moved = now && then ? *then - *now : 0;
        for (Element& control : made_.elements) {
            if (!zve::isControl(control.section) || BandOf(control) != band) continue;
            moveDown(control, moved);
            bottom = std::max(bottom, BottomOf(control));
        }
        for (Element& element : made_.elements) {
            if (zve::isControl(element.section) || zve::keywordOf(element.section) != band) continue;
            const int height = static_cast<int>(element.number("height")) + addedHeight(element.section);
            element.set("height", std::to_string(std::max(height, bottom)));
        }
    }

    // What a person gave the band beyond its layout.
    int addedHeight(Section band) const {
        const Element *former = before_.first(band), *laid = madeBefore_.first(band);
        return former && laid ? static_cast<int>(former->number("height") - laid->number("height")) : 0;
    }

    static void moveDown(Element& control, int by) {
        const auto move = [&](zve::PropertyId property) {
            control.set(property, std::to_string(control.number(property) + by));
        };
        if (control.section == Section::LINE) {
            move("y1");
            move("y2");
        } else {
            move("y");
        }
    }

    void addOwn() {
        const auto end = std::ranges::find(made_.elements, Section::CROSSTAB, &Element::section);
        std::vector<Element> own;
        for (const Element& control : before_.elements) {
            if (!zve::isControl(control.section) || isOfLayout(control) ||
                made_.control(NameOf(before_, control)))
                continue;
            const std::optional<std::string> band = bandNow(control);
            if (!band) continue;
            Element& kept = own.emplace_back(control);
            if (band->find('.') != std::string::npos) kept.set("band", *band);
            moveWithColumn(kept);
            renumberGroups(kept);
            if (kept.section == Section::COMPUTE &&
                zveRepeatsInCrosstab(object_, std::string(kept.value("expression"))))
                kept.set("crosstab.repeat", "yes");
        }
        made_.elements.insert(end, own.begin(), own.end());
        const auto isSetting = [](const Element& element) {
            return element.section > Section::SPARSE && element.section <= Section::EXPORT_PDF;
        };
        std::erase_if(made_.elements, isSetting);
        std::ranges::copy_if(before_.elements, std::back_inserter(made_.elements), isSetting);
    }

    // Fields may build on each other.
    void leaveOutInvalid() {
        made_.forgetNames();
        const auto isInvalid = [](const zve::ObjectScope& scope, const Element& control) {
            return control.section == Section::COMPUTE &&
                   scope.typeOf(control.value("expression")) == zve::Type::None;
        };
        for (bool found = true; found; made_.forgetNames()) {
            const zve::ObjectScope scope(object_);
            const auto invalid = std::ranges::find_if(
                made_.elements, [&](const Element& control) { return isInvalid(scope, control); });
            found = invalid != made_.elements.end();
            if (!found) continue;
            const std::string name = NameOf(made_, *invalid);
            const bool isOneOfMany = name != WithoutNumber(name) && made_.control(WithoutNumber(name));
            if (!isOneOfMany) lose(name.empty() ? std::string(invalid->value("expression")) : name);
            made_.elements.erase(invalid);
        }
    }

    // As far as the columns are still there.
    void keepOrder() {
        const zve::ObjectScope scope(object_);
        for (Element& group : made_.elements)
            if (group.section == Section::GROUP && group.has("sort"))
                group.set("sort", zve::sortText(keptKeys(scope, group)));
        const Element& former = *before_.first(Section::TABLE);
        const std::vector<ZVE_SORTKEY> keys = keptKeys(scope, former);
        Element& table = made_.need(Section::TABLE);
        if (!keys.empty()) table.set("sort", zve::sortText(keys));
        const std::string filter(former.value("filter"));
        if (filter.empty()) return;
        if (scope.typeOf(filter) != zve::Type::None)
            table.set("filter", filter);
        else
            lose("Filter " + filter);
    }

    std::vector<ZVE_SORTKEY> keptKeys(const zve::ObjectScope& scope, const Element& sorted) {
        std::vector<ZVE_SORTKEY> kept;
        for (ZVE_SORTKEY& key : zve::parseSort(sorted.value("sort"))) {
            if (scope.typeOf(key.expression) != zve::Type::None)
                kept.push_back(std::move(key));
            else
                lose("Sort by " + key.expression);
        }
        return kept;
    }

    ZVE_OBJECT& object_;
    zve::Object& made_;
    const zve::Object& before_;
    const zve::Object& madeBefore_;
    std::map<int, bool> levels_;  // of the groups before, and whether they stay
    struct Moved {
        int width, now, widthNow;
    };
    std::map<int, Moved> moved_;  // by where a column of the rows stood
    std::string lost_;
};

}  // namespace

std::string KeepChanges(ZVE_OBJECT& made, const ZVE_OBJECT& before, const ZVE_OBJECT& madeBefore) {
    return Keeping(made, before.object, madeBefore.object).run();
}

zve::ColumnChanges NamesFrom(const ZVE_OBJECT& before, const ZVE_OBJECT& now) {
    zve::ColumnChanges changes;
    const auto add = [&](std::string_view from, std::string_view to) {
        if (!from.empty() && !to.empty() && from != to) changes.names[zve::lowerCase(from)] = to;
    };
    for (long i = 1;
         i <= static_cast<long>(std::min(before.object.tableColumnCount(), now.object.tableColumnCount()));
         ++i)
        add(before.object.tableColumn(i)->value("name"), now.object.tableColumn(i)->value("name"));
    for (std::size_t i = 0; i < std::min(before.object.elements.size(), now.object.elements.size()); ++i)
        add(before.object.nameOfControl(before.object.elements[i]),
            now.object.nameOfControl(now.object.elements[i]));
    return changes;
}

void Rename(ZVE_OBJECT& object, const zve::ColumnChanges& changes) {
    const auto rename = [&](Element& element) {
        const auto name = changes.names.find(zve::lowerCase(element.value("name")));
        if (element.has("name") && name != changes.names.end()) element.set("name", name->second);
    };
    for (Element& element : object.object.elements) {
        zve::rewriteExpressions(element, [&](const std::string& expression, const zve::Use&) {
            return zve::followColumns(expression, changes);
        });
        rename(element);
        for (Element& child : element.children) rename(child);
    }
    Element& definition = object.object.need(Section::CROSSTAB);
    for (const zve::PropertyId list :
         {zve::PropertyId("rows"), zve::PropertyId("columns"), zve::PropertyId("values")})
        definition.set(list, zve::followColumns(std::string(definition.value(list)), changes));
    object.object.forgetNames();
}

}  // namespace newobject
