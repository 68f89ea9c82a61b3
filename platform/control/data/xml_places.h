// What the elements and attributes of an XML document stand for, each in its place.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "control/data/xml_markup.h"
#include "control/report.h"
#include "engine/engine.h"

namespace control {

// An element as a template has it, or as a document has all of its kind.
struct XmlPlace {
    int column = 0;          // that its text is for; 0: none
    bool isRow = false;      // each such element
    bool holdsRows = false;  // or is one
    bool isKnown = false;    // to the template or the object, also where it is for no column
    std::map<std::string, int, std::less<>> attributes{};  // their columns; 0: none, as the template says
    // Those with equal names in their order.
    using Alike = std::vector<std::unique_ptr<XmlPlace>>;
    std::map<std::string, Alike, std::less<>> inner{};

    bool hasValues() const;  // in its attributes
};

// How templates mark the elements that are there for each row ("detail") and for each group, and where an
// expression begins within an attribute.
inline constexpr std::string_view kXmlBandMark = "__kxband", kXmlExpressionMark = "~t";

// Finds the places of elements that follow each other within one. Of those with equal names each has its own,
// and the last one is for all others.
class XmlPlaces {
  public:
    explicit XmlPlaces(const XmlPlace& around) : around_(around) {}
    const XmlPlace* next(std::string_view name);  // null: it stands for nothing

  private:
    const XmlPlace& around_;
    std::map<const XmlPlace::Alike*, std::size_t> seen_;  // of several alike
};

// The control that a template refers to by its name, which in other letters is only a text. Null: none.
const zve::Element* ControlReferredTo(const zve::Object& object, std::string_view text);

// What an object's setting for all its rows says, or what its expression does.
std::string XmlSetting(Report& report, const ZVE_ATTR& setting);

// Both answer a place around all others. Null: the object has no template of that name.
std::unique_ptr<XmlPlace> PlacesInTemplate(const ZVE_OBJECT& object, std::string_view name,
                                           const Markup& markup);
// Columns go by their names. Groups may stand around the rows: these are the innermost elements that come
// again and again, and have columns which nothing around them has. Null: `markup` was ended.
std::unique_ptr<XmlPlace> PlacesInDocument(const ZVE_OBJECT& object, const Markup& markup);

}  // namespace control
