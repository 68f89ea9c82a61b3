#include "engine/iterator/fields.h"
#include "engine/iterator/iterator.h"
#include "engine/iterator/templates.h"
#include "engine/property/letter_case.h"
#include "engine/property/table.h"

namespace zve {
namespace {

constexpr Field<ZVE_OBJECTSETTINGS> kObjectFields[] = {
    {"units", &ZVE_OBJECTSETTINGS::units},
    {"processing", &ZVE_OBJECTSETTINGS::processing},
    {"timer_interval", &ZVE_OBJECTSETTINGS::timerInterval},
    {"rows_per_detail", &ZVE_OBJECTSETTINGS::rowsPerDetail},
    {"row.resize", &ZVE_OBJECTSETTINGS::rowResize},
    {"grid.lines", &ZVE_OBJECTSETTINGS::gridLines},
    {"color", &ZVE_OBJECTSETTINGS::color},
    {"pointer", &ZVE_OBJECTSETTINGS::pointer},
    {"hidegrayline", &ZVE_OBJECTSETTINGS::hideGrayLine},
    {"selected.mouse", &ZVE_OBJECTSETTINGS::selectedMouse},
    {"grid.columnmove", &ZVE_OBJECTSETTINGS::gridColumnMove},
    {"HTMLZV", &ZVE_OBJECTSETTINGS::html},
    {"ole.client.class", &ZVE_OBJECTSETTINGS::oleClientClass},
    {"ole.client.name", &ZVE_OBJECTSETTINGS::oleClientName},
};

constexpr Field<ZVE_PRINTSETTINGS> kPrintFields[] = {
    {"print.documentname", &ZVE_PRINTSETTINGS::documentName},
    {"print.printername", &ZVE_PRINTSETTINGS::printerName},
    {"print.orientation", &ZVE_PRINTSETTINGS::orientation},
    {"print.margin.left", &ZVE_PRINTSETTINGS::marginLeft},
    {"print.margin.right", &ZVE_PRINTSETTINGS::marginRight},
    {"print.margin.top", &ZVE_PRINTSETTINGS::marginTop},
    {"print.margin.bottom", &ZVE_PRINTSETTINGS::marginBottom},
    {"print.paper.size", &ZVE_PRINTSETTINGS::paperSize},
    {"print.paper.source", &ZVE_PRINTSETTINGS::paperSource},
    {"print.columns", &ZVE_PRINTSETTINGS::columns},
    {"print.columns.width", &ZVE_PRINTSETTINGS::columnWidth},
    {"print.canusedefaultprinter", &ZVE_PRINTSETTINGS::canUseDefaultPrinter},
    {"print.prompt", &ZVE_PRINTSETTINGS::prompt},
    {"print.buttons", &ZVE_PRINTSETTINGS::buttons},
    {"print.preview.buttons", &ZVE_PRINTSETTINGS::previewButtons},
    {"print.overrideprintjob", &ZVE_PRINTSETTINGS::overridePrintJob},
    {"print.cliptext", &ZVE_PRINTSETTINGS::clipText},
    {"print.collate", &ZVE_PRINTSETTINGS::collate},
};

constexpr Field<ZVE_LABELSETTINGS> kLabelFields[] = {
    {"label.name", &ZVE_LABELSETTINGS::name},
    {"label.width", &ZVE_LABELSETTINGS::width},
    {"label.height", &ZVE_LABELSETTINGS::height},
    {"label.rows", &ZVE_LABELSETTINGS::rows},
    {"label.rows.spacing", &ZVE_LABELSETTINGS::rowSpacing},
    {"label.columns", &ZVE_LABELSETTINGS::columns},
    {"label.columns.spacing", &ZVE_LABELSETTINGS::columnSpacing},
    {"label.ellipse_height", &ZVE_LABELSETTINGS::ellipseHeight},
    {"label.ellipse_width", &ZVE_LABELSETTINGS::ellipseWidth},
    {"label.topdown", &ZVE_LABELSETTINGS::topDown},
    {"label.sheet", &ZVE_LABELSETTINGS::sheet},
};

constexpr Field<ZVE_HTMLSETTINGS> kHtmlTableFields[] = {
    {"border", &ZVE_HTMLSETTINGS::border},           {"cellpadding", &ZVE_HTMLSETTINGS::cellPadding},
    {"cellspacing", &ZVE_HTMLSETTINGS::cellSpacing}, {"generatecss", &ZVE_HTMLSETTINGS::generateCss},
    {"nowrap", &ZVE_HTMLSETTINGS::noWrap},           {"width", &ZVE_HTMLSETTINGS::width},
    {"stylesheet", &ZVE_HTMLSETTINGS::styleSheet},
};

constexpr Field<ZVE_HTMLSETTINGS> kHtmlGenFields[] = {
    {"clientevents", &ZVE_HTMLSETTINGS::clientEvents},
    {"clientvalidation", &ZVE_HTMLSETTINGS::clientValidation},
    {"clientcomputedfields", &ZVE_HTMLSETTINGS::clientComputedFields},
    {"clientformatting", &ZVE_HTMLSETTINGS::clientFormatting},
    {"clientscriptable", &ZVE_HTMLSETTINGS::clientScriptable},
    {"generatejavascript", &ZVE_HTMLSETTINGS::generateJavaScript},
    {"pagesize", &ZVE_HTMLSETTINGS::pageSize},
    {"selflink", &ZVE_HTMLSETTINGS::selfLink},
    {"selflinkargs", &ZVE_HTMLSETTINGS::selfLinkArgs},
    {"encodeselflinkargs", &ZVE_HTMLSETTINGS::encodeSelfLinkArgs},
    {"objectname", &ZVE_HTMLSETTINGS::objectName},
    {"browser", &ZVE_HTMLSETTINGS::browser},
    {"htmlversion", &ZVE_HTMLSETTINGS::htmlVersion},
    {"commonjsfile", &ZVE_HTMLSETTINGS::commonJsFile},
    {"datejsfile", &ZVE_HTMLSETTINGS::dateJsFile},
    {"numberjsfile", &ZVE_HTMLSETTINGS::numberJsFile},
    {"stringjsfile", &ZVE_HTMLSETTINGS::stringJsFile},
    {"userjsfile", &ZVE_HTMLSETTINGS::userJsFile},
    {"resourcebase", &ZVE_HTMLSETTINGS::resourceBase},
    {"netscapelayers", &ZVE_HTMLSETTINGS::netscapeLayers},
    {"tabindexbase", &ZVE_HTMLSETTINGS::tabIndexBase},
};

constexpr Field<ZVE_RICHTEXTSETTINGS> kRichTextFields[] = {
    {"richtext.headerfooter", &ZVE_RICHTEXTSETTINGS::headerFooter},
    {"richtext.wordwrap", &ZVE_RICHTEXTSETTINGS::wordWrap},
    {"richtext.popmenu", &ZVE_RICHTEXTSETTINGS::popMenu},
    {"richtext.pictureframe", &ZVE_RICHTEXTSETTINGS::pictureFrame},
    {"richtext.inputfieldnamesvisible", &ZVE_RICHTEXTSETTINGS::inputFieldNamesVisible},
    {"richtext.inputfieldsvisible", &ZVE_RICHTEXTSETTINGS::inputFieldsVisible},
    {"richtext.tabsvisible", &ZVE_RICHTEXTSETTINGS::tabsVisible},
    {"richtext.returnsvisible", &ZVE_RICHTEXTSETTINGS::returnsVisible},
    {"richtext.spacesvisible", &ZVE_RICHTEXTSETTINGS::spacesVisible},
    {"richtext.tabbar", &ZVE_RICHTEXTSETTINGS::tabBar},
    {"richtext.rulerbar", &ZVE_RICHTEXTSETTINGS::rulerBar},
    {"richtext.toolbar", &ZVE_RICHTEXTSETTINGS::toolBar},
    {"richtext.displayonly", &ZVE_RICHTEXTSETTINGS::displayOnly},
    {"richtext.inputfieldbackcolor", &ZVE_RICHTEXTSETTINGS::inputFieldBackColor},
    {"richtext.backcolor", &ZVE_RICHTEXTSETTINGS::backColor},
    {"richtext.initialfile", &ZVE_RICHTEXTSETTINGS::initialFile},
};

constexpr Field<ZVE_RICHTEXTFIELD> kRichTextFieldFields[] = {
    {"name", &ZVE_RICHTEXTFIELD::name},
    {"expression", &ZVE_RICHTEXTFIELD::expression},
    {"format", &ZVE_RICHTEXTFIELD::format},
    {"width", &ZVE_RICHTEXTFIELD::width},
    {"alignment", &ZVE_RICHTEXTFIELD::alignment},
    {"visible", &ZVE_RICHTEXTFIELD::visible},
    {"lineremove", &ZVE_RICHTEXTFIELD::removesLine},
    {"multiline", &ZVE_RICHTEXTFIELD::multiLine},
    {"width.autosize", &ZVE_RICHTEXTFIELD::autosizesWidth},
};

constexpr Field<ZVE_EXPORTSETTINGS> kXmlExportFields[] = {
    {"usetemplate", &ZVE_EXPORTSETTINGS::useTemplate},
    {"headgroups", &ZVE_EXPORTSETTINGS::headGroups},
    {"includewhitespace", &ZVE_EXPORTSETTINGS::includeWhitespace},
    {"metadatatype", &ZVE_EXPORTSETTINGS::metadataType},
    {"savemetadata", &ZVE_EXPORTSETTINGS::saveMetadata},
};

constexpr Field<ZVE_EXPORTSETTINGS> kPdfExportFields[] = {
    {"method", &ZVE_EXPORTSETTINGS::pdfMethod},
    {"distill.custompostscript", &ZVE_EXPORTSETTINGS::distillCustomPostScript},
    {"xslfop.print", &ZVE_EXPORTSETTINGS::xslFopPrint},
};

constexpr Field<ZVE_IMPORTSETTINGS> kImportFields[] = {
    {"usetemplate", &ZVE_IMPORTSETTINGS::useTemplate},
    {"trace", &ZVE_IMPORTSETTINGS::trace},
    {"tracefile", &ZVE_IMPORTSETTINGS::traceFile},
};

ZVE_LABELSHAPE labelShape(std::string_view word) {
    if (sameName(word, "oval")) return ZVE_LABELSHAPE::OVAL;
    if (sameName(word, "rectangle")) return ZVE_LABELSHAPE::RECTANGLE;
    return ZVE_LABELSHAPE::ROUND_RECTANGLE;
}

template <typename Record, typename Fields>
void readSection(const ZVE_OBJECT* object, Section section, const Fields& fields, Record& record) {
    const Element nothing(section);
    const Element* element = object->object.first(section);
    readFields(element ? *element : nothing, fields, record);
}

std::string_view bandText(const ZVE_OBJECT* object, Section section) {
    const Element* band = object->object.first(section);
    return band ? band->value("text") : std::string_view();
}

}  // namespace
}  // namespace zve

using namespace zve;

ZVE_OBJECTSETTINGS zveGetObjectSettings(const ZVE_OBJECT* object) {
    ZVE_OBJECTSETTINGS settings{};
    readSection(object, Section::OBJECT, kObjectFields, settings);
    readSection(object, Section::OBJECT, kPrintFields, settings.print);
    readSection(object, Section::OBJECT, kLabelFields, settings.label);
    if (const Element* header = object->object.first(Section::OBJECT))
        settings.label.shape = labelShape(header->value("label.shape"));
    return settings;
}

ZVE_HTMLSETTINGS zveGetHtmlSettings(const ZVE_OBJECT* object) {
    ZVE_HTMLSETTINGS settings;
    readSection(object, Section::HTMLTABLE, kHtmlTableFields, settings);
    readSection(object, Section::HTMLGEN, kHtmlGenFields, settings);
    return settings;
}

ZVE_RICHTEXTSETTINGS zveGetRichTextSettings(const ZVE_OBJECT* object) {
    ZVE_RICHTEXTSETTINGS settings{};
    readSection(object, Section::OBJECT, kRichTextFields, settings);
    settings.detail = bandText(object, Section::DETAIL);
    settings.header = bandText(object, Section::HEADER);
    settings.footer = bandText(object, Section::FOOTER);
    for (const Element& element : object->object.elements) {
        if (element.section != Section::COMPUTE && element.section != Section::COLUMN) continue;
        auto& fields = element.section == Section::COMPUTE ? settings.computes : settings.columns;
        readFields(element, kRichTextFieldFields, fields.emplace_back());
    }
    return settings;
}

std::string_view zveGetSparseNames(const ZVE_OBJECT* object) {
    const Element* sparse = object->object.first(Section::SPARSE);
    return sparse ? sparse->value("names") : std::string_view();
}

ZVE_EXPORTSETTINGS zveGetExportSettings(const ZVE_OBJECT* object) {
    ZVE_EXPORTSETTINGS settings{};
    const Element* xml = object->object.first(Section::EXPORT_XML);
    settings.hasXml = xml != nullptr;
    settings.hasPdf = object->object.first(Section::EXPORT_PDF) != nullptr;
    readSection(object, Section::EXPORT_XML, kXmlExportFields, settings);
    readSection(object, Section::EXPORT_PDF, kPdfExportFields, settings);
    if (!settings.headGroups.isSet)
        settings.headGroups.value = propertyRow("headgroups", Section::EXPORT_XML)->fallback;
    if (xml) {
        std::vector<ZVE_XMLTEMPLATE> templates;
        for (const Element& child : xml->children) templates.push_back(readTemplate(child));
        settings.templates = ZVE_XMLTEMPLATES(std::move(templates));
    }
    return settings;
}

ZVE_IMPORTSETTINGS zveGetImportSettings(const ZVE_OBJECT* object) {
    ZVE_IMPORTSETTINGS settings{};
    readSection(object, Section::IMPORT_XML, kImportFields, settings);
    return settings;
}
