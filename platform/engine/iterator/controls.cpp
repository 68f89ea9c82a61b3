#include "engine/access/scope.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/fields.h"
#include "engine/iterator/iterator.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

constexpr Field<ZVE_COMMONATTRS> kCommonFields[] = {
    {"visible", &ZVE_COMMONATTRS::visible},
    {"name", &ZVE_COMMONATTRS::name},
    {"tag", &ZVE_COMMONATTRS::tag},
    {"pointer", &ZVE_COMMONATTRS::pointer},
    {"resizeable", &ZVE_COMMONATTRS::resizeable},
    {"moveable", &ZVE_COMMONATTRS::moveable},
    {"slideleft", &ZVE_COMMONATTRS::slideLeft},
    {"hidesnaked", &ZVE_COMMONATTRS::hideSnaked},
};

constexpr Field<ZVE_PLACE> kPlaceFields[] = {
    {"x", &ZVE_PLACE::x},
    {"y", &ZVE_PLACE::y},
    {"width", &ZVE_PLACE::width},
    {"height", &ZVE_PLACE::height},
};

constexpr Field<ZVE_FONT> kFontFields[] = {
    {"font.height", &ZVE_FONT::height},         {"font.width", &ZVE_FONT::width},
    {"font.weight", &ZVE_FONT::weight},         {"font.italic", &ZVE_FONT::italic},
    {"font.underline", &ZVE_FONT::underline},   {"font.strikethrough", &ZVE_FONT::strikethrough},
    {"font.charset", &ZVE_FONT::charset},       {"font.pitch", &ZVE_FONT::pitch},
    {"font.family", &ZVE_FONT::family},         {"font.face", &ZVE_FONT::face},
    {"font.escapement", &ZVE_FONT::escapement},
};

constexpr Field<ZVE_BACKGROUND> kBackgroundFields[] = {
    {"background.mode", &ZVE_BACKGROUND::mode},
    {"background.color", &ZVE_BACKGROUND::color},
};

constexpr Field<ZVE_PEN> kPenFields[] = {
    {"pen.style", &ZVE_PEN::style},
    {"pen.width", &ZVE_PEN::width},
    {"pen.color", &ZVE_PEN::color},
};

constexpr Field<ZVE_BRUSH> kBrushFields[] = {
    {"brush.color", &ZVE_BRUSH::color},
    {"brush.hatch", &ZVE_BRUSH::hatch},
};

constexpr Field<ZVE_HTML> kHtmlFields[] = {
    {"html.link", &ZVE_HTML::link},
    {"html.linktarget", &ZVE_HTML::linkTarget},
    {"html.linkargs", &ZVE_HTML::linkArgs},
    {"html.valueishtml", &ZVE_HTML::valueIsHtml},
    {"html.appendedhtml", &ZVE_HTML::appendedHtml},
};

constexpr Field<ZVE_TEXTUALATTRS> kTextualFields[] = {
    {"color", &ZVE_TEXTUALATTRS::color},
    {"border", &ZVE_TEXTUALATTRS::border},
    {"height.autosize", &ZVE_TEXTUALATTRS::autosizesHeight},
};

constexpr Field<ZVE_TEXTATTRS> kTextFields[] = {
    {"text", &ZVE_TEXTATTRS::text},
    {"alignment", &ZVE_TEXTATTRS::alignment},
};

constexpr Field<ZVE_GROUPBOXATTRS> kGroupBoxFields[] = {
    {"text", &ZVE_GROUPBOXATTRS::text},
    {"righttoleft", &ZVE_GROUPBOXATTRS::rightToLeft},
};

constexpr Field<ZVE_BUTTONATTRS> kButtonFields[] = {
    {"text", &ZVE_BUTTONATTRS::text},
    {"filename", &ZVE_BUTTONATTRS::fileName},
    {"action", &ZVE_BUTTONATTRS::action},
    {"vtextalign", &ZVE_BUTTONATTRS::verticalAlignment},
    {"htextalign", &ZVE_BUTTONATTRS::horizontalAlignment},
    {"defaultpicture", &ZVE_BUTTONATTRS::defaultPicture},
    {"suppresseventprocessing", &ZVE_BUTTONATTRS::suppressEventProcessing},
    {"enabled", &ZVE_BUTTONATTRS::enabled},
};

constexpr Field<ZVE_COMPUTEATTRS> kComputeFields[] = {
    {"format", &ZVE_COMPUTEATTRS::format},
    {"expression", &ZVE_COMPUTEATTRS::expression},
    {"alignment", &ZVE_COMPUTEATTRS::alignment},
    {"crosstab.repeat", &ZVE_COMPUTEATTRS::crosstabRepeat},
};

constexpr Field<ZVE_COLUMNATTRS> kColumnFields[] = {
    {"format", &ZVE_COLUMNATTRS::format},
    {"alignment", &ZVE_COLUMNATTRS::alignment},
    {"protect", &ZVE_COLUMNATTRS::protect},
    {"edit.name", &ZVE_COLUMNATTRS::editStyleName},
    {"id", &ZVE_COLUMNATTRS::columnNumber},
    {"tabsequence", &ZVE_COLUMNATTRS::tabSequence},
    {"accelerator", &ZVE_COLUMNATTRS::accelerator},
    {"row_in_detail", &ZVE_COLUMNATTRS::rowInDetail},
    {"bitmapname", &ZVE_COLUMNATTRS::bitmapName},
    {"criteria.required", &ZVE_COLUMNATTRS::criteriaRequired},
    {"criteria.override_edit", &ZVE_COLUMNATTRS::criteriaOverrideEdit},
    {"crosstab.repeat", &ZVE_COLUMNATTRS::crosstabRepeat},
    {"righttoleft", &ZVE_COLUMNATTRS::rightToLeft},
};

constexpr Field<ZVE_BITMAPATTRS> kBitmapFields[] = {
    {"filename", &ZVE_BITMAPATTRS::fileName},
    {"invert", &ZVE_BITMAPATTRS::invert},
    {"border", &ZVE_BITMAPATTRS::border},
};

constexpr Field<ZVE_TABLEBLOBATTRS> kTableBlobFields[] = {
    {"border", &ZVE_TABLEBLOBATTRS::border},       {"table", &ZVE_TABLEBLOBATTRS::table},
    {"keyclause", &ZVE_TABLEBLOBATTRS::keyClause}, {"template", &ZVE_TABLEBLOBATTRS::templateName},
    {"oleclass", &ZVE_TABLEBLOBATTRS::oleClass},   {"clientname", &ZVE_TABLEBLOBATTRS::clientName},
};

constexpr Field<ZVE_LINEATTRS> kLineFields[] = {
    {"x1", &ZVE_LINEATTRS::x1},
    {"y1", &ZVE_LINEATTRS::y1},
    {"x2", &ZVE_LINEATTRS::x2},
    {"y2", &ZVE_LINEATTRS::y2},
};

constexpr Field<ZVE_ROUNDRECTATTRS> kRoundRectangleFields[] = {
    {"ellipsewidth", &ZVE_ROUNDRECTATTRS::cornerWidth},
    {"ellipseheight", &ZVE_ROUNDRECTATTRS::cornerHeight},
};

constexpr Field<ZVE_REPORTATTRS> kReportFields[] = {
    {"border", &ZVE_REPORTATTRS::border},         {"criteria", &ZVE_REPORTATTRS::criteria},
    {"dataobject", &ZVE_REPORTATTRS::dataObject}, {"height.autosize", &ZVE_REPORTATTRS::autosizesHeight},
    {"newpage", &ZVE_REPORTATTRS::newPage},       {"trail_footer", &ZVE_REPORTATTRS::trailFooter},
};

constexpr Field<ZVE_OLEATTRS> kOleFields[] = {
    {"border", &ZVE_OLEATTRS::border},
    {"target", &ZVE_OLEATTRS::target},
    {"groupby", &ZVE_OLEATTRS::groupBy},
    {"clientname", &ZVE_OLEATTRS::clientName},
    {"smi_retrieve", &ZVE_OLEATTRS::mapRetrieve},
    {"smi_thematic_domain", &ZVE_OLEATTRS::mapThematicDomain},
    {"smi_geo_domain", &ZVE_OLEATTRS::mapGeographicDomain},
    {"type", &ZVE_OLEATTRS::type},
    {"activation", &ZVE_OLEATTRS::activation},
    {"displaytype", &ZVE_OLEATTRS::displayType},
    {"contentsallowed", &ZVE_OLEATTRS::contentsAllowed},
    {"linkupdateoptions", &ZVE_OLEATTRS::linkUpdateOptions},
    {"range", &ZVE_OLEATTRS::range},
    {"binaryindex", &ZVE_OLEATTRS::binaryIndex},
    {"sizetodisplay", &ZVE_OLEATTRS::sizeToDisplay},
};

constexpr Field<ZVE_CROSSTABATTRS> kCrosstabFields[] = {
    {"columns", &ZVE_CROSSTABATTRS::columns},
    {"rows", &ZVE_CROSSTABATTRS::rows},
    {"values", &ZVE_CROSSTABATTRS::values},
    {"crosstabonly", &ZVE_CROSSTABATTRS::crosstabOnly},
};

ZVE_SHAPEATTRS readShape(const Element& control) {
    ZVE_SHAPEATTRS attributes{};
    readCommon(control, attributes);
    readFields(control, kPlaceFields, attributes.place);
    readFields(control, kPenFields, attributes.pen);
    readFields(control, kBrushFields, attributes.brush);
    readFields(control, kBackgroundFields, attributes.background);
    return attributes;
}

void readTextual(const Element& control, ZVE_TEXTUALATTRS& attributes) {
    readCommon(control, attributes);
    readFields(control, kPlaceFields, attributes.place);
    readFields(control, kFontFields, attributes.font);
    readFields(control, kBackgroundFields, attributes.background);
    readFields(control, kTextualFields, attributes);
}

}  // namespace

void readCommon(const Element& control, ZVE_COMMONATTRS& attributes) {
    readFields(control, kCommonFields, attributes);
    const std::string_view slideUp = control.value("slideup");
    attributes.slideUpAllAbove = sameName(slideUp, "allabove");
    attributes.slideUpDirectlyAbove = sameName(slideUp, "directlyabove");
}

void readPlace(const Element& control, ZVE_PLACE& place) {
    readFields(control, kPlaceFields, place);
}

}  // namespace zve

using namespace zve;

ZVE_CONTROLKIND zveGetControlKind(const ZVE_CONTROL& control) {
    constexpr auto kindOf = [](zve::Section section) {
        return ZVE_CONTROLKIND(int(section) - int(zve::Section::BITMAP));
    };
    static_assert(kindOf(zve::Section::TEXT) == ZVE_CONTROLKIND::TEXT &&
                  kindOf(zve::Section::GROUPBOX) == ZVE_CONTROLKIND::GROUPBOX);
    return kindOf(control.section);
}

ZVE_TEXTATTRS zveGetTextAttrs(const ZVE_CONTROL& control) {
    ZVE_TEXTATTRS attributes{};
    readTextual(control, attributes);
    readFields(control, kTextFields, attributes);
    readFields(control, kHtmlFields, attributes.html);
    return attributes;
}

ZVE_GROUPBOXATTRS zveGetGroupBoxAttrs(const ZVE_CONTROL& control) {
    ZVE_GROUPBOXATTRS attributes{};
    readTextual(control, attributes);
    readFields(control, kGroupBoxFields, attributes);
    return attributes;
}

ZVE_BUTTONATTRS zveGetButtonAttrs(const ZVE_CONTROL& control) {
    ZVE_BUTTONATTRS attributes{};
    readTextual(control, attributes);
    readFields(control, kButtonFields, attributes);
    return attributes;
}

ZVE_COMPUTEATTRS zveGetComputeAttrs(const ZVE_CONTROL& control) {
    ZVE_COMPUTEATTRS attributes{};
    readTextual(control, attributes);
    readFields(control, kComputeFields, attributes);
    readFields(control, kHtmlFields, attributes.html);
    return attributes;
}

int zveGetResultType(const ZVE_OBJECT* object, const ZVE_CONTROL& control) {
    return int(ObjectScope(*object).typeOf(control.value("expression")));
}

ZVE_COLUMNATTRS zveGetColumnAttrs(const ZVE_CONTROL& control) {
    ZVE_COLUMNATTRS attributes{};
    readTextual(control, attributes);
    readFields(control, kColumnFields, attributes);
    readFields(control, kHtmlFields, attributes.html);
    readEditStyle(control, attributes);
    return attributes;
}

ZVE_BITMAPATTRS zveGetBitmapAttrs(const ZVE_CONTROL& control) {
    ZVE_BITMAPATTRS attributes{};
    readCommon(control, attributes);
    readPlace(control, attributes.place);
    readFields(control, kBitmapFields, attributes);
    readFields(control, kHtmlFields, attributes.html);
    return attributes;
}

ZVE_TABLEBLOBATTRS zveGetTableBlobAttrs(const ZVE_OBJECT* object, const ZVE_CONTROL& control) {
    ZVE_TABLEBLOBATTRS attributes{};
    readCommon(control, attributes);
    readPlace(control, attributes.place);
    readFields(control, kTableBlobFields, attributes);
    if (const Element* column = object->object.tableColumn(control.number("id")))
        attributes.dbColumn = column->value("dbname");
    return attributes;
}

ZVE_LINEATTRS zveGetLineAttrs(const ZVE_CONTROL& control) {
    ZVE_LINEATTRS attributes{};
    readCommon(control, attributes);
    readFields(control, kLineFields, attributes);
    readFields(control, kPenFields, attributes.pen);
    readFields(control, kBackgroundFields, attributes.background);
    return attributes;
}

ZVE_SHAPEATTRS zveGetRectangleAttrs(const ZVE_CONTROL& control) {
    return readShape(control);
}

ZVE_SHAPEATTRS zveGetEllipseAttrs(const ZVE_CONTROL& control) {
    return readShape(control);
}

ZVE_ROUNDRECTATTRS zveGetRoundRectAttrs(const ZVE_CONTROL& control) {
    ZVE_ROUNDRECTATTRS attributes{readShape(control), {}, {}};
    readFields(control, kRoundRectangleFields, attributes);
    return attributes;
}

ZVE_REPORTATTRS zveGetReportAttrs(const ZVE_CONTROL& control) {
    ZVE_REPORTATTRS attributes{};
    readCommon(control, attributes);
    readPlace(control, attributes.place);
    readFields(control, kReportFields, attributes);
    attributes.nestedArguments = listTexts(control.value("nest_arguments"));
    return attributes;
}

ZVE_OLEATTRS zveGetOleAttrs(const ZVE_CONTROL& control) {
    ZVE_OLEATTRS attributes{};
    readCommon(control, attributes);
    readPlace(control, attributes.place);
    readFields(control, kOleFields, attributes);
    return attributes;
}

ZVE_CROSSTABATTRS zveGetCrosstabAttrs(const ZVE_OBJECT* object, const ZVE_CONTROL& control) {
    ZVE_CROSSTABATTRS attributes{};
    readFields(control, kCrosstabFields, attributes);
    attributes.sourceNames = splitNames(control.value("sourcenames"));
    const Element* header = object->object.first(Section::OBJECT);
    attributes.dynamic = header && header->flag("crosstab.dynamic");
    return attributes;
}
