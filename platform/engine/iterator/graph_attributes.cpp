/*
 * Collects what a graph control states into one ZVE_GRAPHATTRS record. Properties of the graph
 * itself come through a table of whole names, while texts and axes share tables of name endings
 * that readParts joins to a prefix, so one table serves the title, the legend, the pie and both
 * texts of each axis. Each axis also gets the data type of its expression, found by compiling it
 * in the scope of the object. The expressions must therefore be read before the axes.
 */
#include <string>

#include "engine/access/scope.h"
#include "engine/iterator/fields.h"
#include "engine/iterator/iterator.h"

namespace zve {
namespace {

// Most members keep value and expression as a ZVE_ATTR; range and sizetodisplay are converted to
// an int and a bool by ValueReader.
constexpr Field<ZVE_GRAPHATTRS> kGraphFields[] = {
    {"graphtype", &ZVE_GRAPHATTRS::graphType},
    {"color", &ZVE_GRAPHATTRS::color},
    {"backcolor", &ZVE_GRAPHATTRS::backColor},
    {"shadecolor", &ZVE_GRAPHATTRS::shadeColor},
    {"perspective", &ZVE_GRAPHATTRS::perspective},
    {"rotation", &ZVE_GRAPHATTRS::rotation},
    {"spacing", &ZVE_GRAPHATTRS::spacing},
    {"depth", &ZVE_GRAPHATTRS::depth},
    {"elevation", &ZVE_GRAPHATTRS::elevation},
    {"overlappercent", &ZVE_GRAPHATTRS::overlapPercent},
    {"border", &ZVE_GRAPHATTRS::border},
    {"legend", &ZVE_GRAPHATTRS::legend},
    {"title", &ZVE_GRAPHATTRS::title},
    {"series", &ZVE_GRAPHATTRS::series},
    {"category", &ZVE_GRAPHATTRS::category},
    {"values", &ZVE_GRAPHATTRS::values},
    {"range", &ZVE_GRAPHATTRS::range},
    {"sizetodisplay", &ZVE_GRAPHATTRS::sizeToDisplay},
};

// The same names stand behind each text and each axis.
template <typename Record>
struct Part {
    // Only the end of a property's name. The caller's prefix goes in front and has to bring its
    // own dot.
    std::string_view name;
    ZVE_ATTR Record::*member;
};

// The font members are inherited from ZVE_FONT. A pointer to a member of the base converts to one
// of ZVE_GRAPHTEXT, so a single table can hold both kinds.
constexpr Part<ZVE_GRAPHTEXT> kTextParts[] = {
    {"font.height", &ZVE_GRAPHTEXT::height},         {"font.width", &ZVE_GRAPHTEXT::width},
    {"font.weight", &ZVE_GRAPHTEXT::weight},         {"font.italic", &ZVE_GRAPHTEXT::italic},
    {"font.underline", &ZVE_GRAPHTEXT::underline},   {"font.strikethrough", &ZVE_GRAPHTEXT::strikethrough},
    {"font.charset", &ZVE_GRAPHTEXT::charset},       {"font.pitch", &ZVE_GRAPHTEXT::pitch},
    {"font.family", &ZVE_GRAPHTEXT::family},         {"font.face", &ZVE_GRAPHTEXT::face},
    {"font.escapement", &ZVE_GRAPHTEXT::escapement}, {"font.orientation", &ZVE_GRAPHTEXT::orientation},
    {"backcolor", &ZVE_GRAPHTEXT::backColor},        {"textcolor", &ZVE_GRAPHTEXT::textColor},
    {"alignment", &ZVE_GRAPHTEXT::alignment},        {"displayexpression", &ZVE_GRAPHTEXT::displayExpression},
    {"autosize", &ZVE_GRAPHTEXT::autosize},          {"format", &ZVE_GRAPHTEXT::format},
};

constexpr Part<ZVE_GRAPHAXISATTRS> kAxisParts[] = {
    {"autoscale", &ZVE_GRAPHAXISATTRS::autoScale},
    {"displayeverynlabels", &ZVE_GRAPHAXISATTRS::displayEveryNLabels},
    {"droplines", &ZVE_GRAPHAXISATTRS::dropLines},
    {"frame", &ZVE_GRAPHAXISATTRS::frame},
    {"label", &ZVE_GRAPHAXISATTRS::label},
    {"majordivisions", &ZVE_GRAPHAXISATTRS::majorDivisions},
    {"majorgridline", &ZVE_GRAPHAXISATTRS::majorGridLine},
    {"majortic", &ZVE_GRAPHAXISATTRS::majorTic},
    {"maximumvalue", &ZVE_GRAPHAXISATTRS::maximumValue},
    {"minimumvalue", &ZVE_GRAPHAXISATTRS::minimumValue},
    {"maxvaldatetime", &ZVE_GRAPHAXISATTRS::maxValDateTime},
    {"minvaldatetime", &ZVE_GRAPHAXISATTRS::minValDateTime},
    {"minordivisions", &ZVE_GRAPHAXISATTRS::minorDivisions},
    {"minorgridline", &ZVE_GRAPHAXISATTRS::minorGridLine},
    {"minortic", &ZVE_GRAPHAXISATTRS::minorTic},
    {"originline", &ZVE_GRAPHAXISATTRS::originLine},
    {"primaryline", &ZVE_GRAPHAXISATTRS::primaryLine},
    {"roundto", &ZVE_GRAPHAXISATTRS::roundTo},
    {"roundtounit", &ZVE_GRAPHAXISATTRS::roundToUnit},
    {"scaletype", &ZVE_GRAPHAXISATTRS::scaleType},
    {"scalevalue", &ZVE_GRAPHAXISATTRS::scaleValue},
    {"secondaryline", &ZVE_GRAPHAXISATTRS::secondaryLine},
    {"shadebackedge", &ZVE_GRAPHAXISATTRS::shadeBackEdge},
    {"sort", &ZVE_GRAPHAXISATTRS::sort},
};

// Looks up each property by its joined name: "title.dispattr." and "font.height" give
// "title.dispattr.font.height". Every member in the table is assigned, and one whose attribute is
// absent becomes an unset ZVE_ATTR.
template <typename Record, std::size_t Count>
void readParts(const Element& graph, const std::string& prefix, const Part<Record> (&parts)[Count],
               Record& record) {
    for (const Part<Record>& part : parts)
        record.*part.member = attributeOf(graph, findProperty(prefix + std::string(part.name)));
}

// The first of several expressions stands for all.
Type typeOfList(const ObjectScope& scope, std::string_view list) {
    // The text is first tried as a single expression. Only if that yields no type is it compiled
    // as a list, whose first item then decides.
    if (const Type type = scope.typeOf(list); type != Type::None) return type;
    std::string error;
    const auto items = Expression::compileList(list, scope, error);
    // The error text is dropped: a list that doesn't compile just gives Type::None. A list that
    // does compile must have at least one item for front().
    return items ? items->front().expression.type() : Type::None;
}

// The axis name is the root of all its properties: "category" leads to "category.autoscale",
// "category.dispattr.font.height" and "category.labeldispattr.font.height".
ZVE_GRAPHAXISATTRS readAxis(const ObjectScope& scope, const Element& graph, const std::string& axis,
                            const ZVE_ATTR& expression) {
    ZVE_GRAPHAXISATTRS attributes{};
    readParts(graph, axis + ".", kAxisParts, attributes);
    readParts(graph, axis + ".dispattr.", kTextParts, attributes.text);
    readParts(graph, axis + ".labeldispattr.", kTextParts, attributes.labelText);
    const Type type = typeOfList(scope, expression.value);
    // All numeric types become Type::Number. The others pass on their own enumerator value, so the
    // values of Type have to agree with the numbers listed at dataType.
    attributes.dataType = int(isNumeric(type) ? Type::Number : type);
    return attributes;
}

}  // namespace
}  // namespace zve

// The object serves only to resolve the axis expressions, but it is dereferenced in every call and
// so must not be null.
ZVE_GRAPHATTRS zveGetGraphAttrs(const ZVE_OBJECT* object, const ZVE_CONTROL& control) {
    using namespace zve;
    ZVE_GRAPHATTRS attributes{};
    readCommon(control, attributes);
    readPlace(control, attributes.place);
    // Has to come before the calls of readAxis, which take the expressions from the series,
    // category and values members filled here.
    readFields(control, kGraphFields, attributes);
    readParts(control, "title.dispattr.", kTextParts, attributes.titleText);
    readParts(control, "legend.dispattr.", kTextParts, attributes.legendText);
    readParts(control, "pie.dispattr.", kTextParts, attributes.pieText);
    // One scope serves all three axes, so their expressions are resolved against the same object.
    const ObjectScope scope(*object);
    attributes.seriesAxis = readAxis(scope, control, "series", attributes.series);
    attributes.categoryAxis = readAxis(scope, control, "category", attributes.category);
    attributes.valuesAxis = readAxis(scope, control, "values", attributes.values);
    return attributes;
}
