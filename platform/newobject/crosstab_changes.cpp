// A crosstab that is defined anew keeps what a person changed in the one before.
#include <algorithm>
#include <optional>

#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "newobject/crosstab.h"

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

    void run() {
        for (Element& control : made_.elements)
            if (zve::isControl(control.section)) keepLook(control);
        for (const char* band : {"header", "detail", "summary", "footer"}) keepRoom(band);
        addOwn();
        made_.forgetNames();
        keepOrder();
    }

  private:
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
        if (!former || !laid || former->section != control.section) return;
        for (const zve::Attribute& attribute : former->attributes) {
            const zve::Attribute* own = laid->attribute(attribute.property);
            const bool isSame =
                own && own->value == attribute.value && own->expression == attribute.expression;
            if (isSame || std::ranges::find(kPlaces, attribute.property) != std::end(kPlaces)) continue;
            std::erase_if(control.attributes, [&](const zve::Attribute& other) {
                return other.property.known() && other.property == attribute.property;
            });
            control.attributes.push_back(attribute);
        }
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
        for (Element& control : made_.elements)
            if (zve::isControl(control.section) && BandOf(control) == band) moveDown(control, moved);
        for (Element& element : made_.elements) {
            if (zve::isControl(element.section) || zve::keywordOf(element.section) != band) continue;
            const int height = static_cast<int>(element.number("height")) + moved;
            element.set("height", std::to_string(std::max(height, bottom)));
        }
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
            const std::string band = BandOf(control);
            const bool hasBand = band.find('.') == std::string::npos;  // those of groups are gone
            if (zve::isControl(control.section) && hasBand && !isOfLayout(control) &&
                !made_.control(NameOf(before_, control)))
                own.push_back(control);
        }
        made_.elements.insert(end, own.begin(), own.end());
        const auto isSetting = [](const Element& element) {
            return element.section > Section::SPARSE && element.section <= Section::EXPORT_PDF;
        };
        std::erase_if(made_.elements, isSetting);
        std::ranges::copy_if(before_.elements, std::back_inserter(made_.elements), isSetting);
    }

    // As far as the columns are still there.
    void keepOrder() {
        const zve::ObjectScope scope(object_);
        const Element& former = *before_.first(Section::TABLE);
        std::vector<ZVE_SORTKEY> keys = zve::parseSort(former.value("sort"));
        std::erase_if(
            keys, [&](const ZVE_SORTKEY& key) { return scope.typeOf(key.expression) == zve::Type::None; });
        const std::string filter(former.value("filter"));
        Element& table = made_.need(Section::TABLE);
        if (!keys.empty()) table.set("sort", zve::sortText(keys));
        if (scope.typeOf(filter) != zve::Type::None) table.set("filter", filter);
    }

    ZVE_OBJECT& object_;
    zve::Object& made_;
    const zve::Object& before_;
    const zve::Object& madeBefore_;
};

}  // namespace

void KeepChanges(ZVE_OBJECT& made, const ZVE_OBJECT& before, const ZVE_OBJECT& madeBefore) {
    Keeping(made, before.object, madeBefore.object).run();
}

}  // namespace newobject
