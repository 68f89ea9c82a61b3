// What an object says of itself as a whole.
#include "painter/load/settings.h"

#include "painter/load/attributes.h"

namespace {

struct HtmlNumber {
    PZV_NUMBERATTR PZV_HTMLSETTINGS::*member;
    ZVE_ATTR ZVE_HTMLSETTINGS::*attribute;
    int whenUnset = 0;
};
constexpr HtmlNumber kHtmlNumbers[] = {
    {&PZV_HTMLSETTINGS::border, &ZVE_HTMLSETTINGS::border},
    {&PZV_HTMLSETTINGS::cellPadding, &ZVE_HTMLSETTINGS::cellPadding},
    {&PZV_HTMLSETTINGS::cellSpacing, &ZVE_HTMLSETTINGS::cellSpacing},
    {&PZV_HTMLSETTINGS::generateCss, &ZVE_HTMLSETTINGS::generateCss},
    {&PZV_HTMLSETTINGS::noWrap, &ZVE_HTMLSETTINGS::noWrap},
    {&PZV_HTMLSETTINGS::width, &ZVE_HTMLSETTINGS::width},
    {&PZV_HTMLSETTINGS::clientEvents, &ZVE_HTMLSETTINGS::clientEvents, 1},
    {&PZV_HTMLSETTINGS::clientValidation, &ZVE_HTMLSETTINGS::clientValidation, 1},
    {&PZV_HTMLSETTINGS::clientComputedFields, &ZVE_HTMLSETTINGS::clientComputedFields, 1},
    {&PZV_HTMLSETTINGS::clientFormatting, &ZVE_HTMLSETTINGS::clientFormatting},
    {&PZV_HTMLSETTINGS::clientScriptable, &ZVE_HTMLSETTINGS::clientScriptable},
    {&PZV_HTMLSETTINGS::generateJavaScript, &ZVE_HTMLSETTINGS::generateJavaScript, 1},
    {&PZV_HTMLSETTINGS::pageSize, &ZVE_HTMLSETTINGS::pageSize},
    {&PZV_HTMLSETTINGS::encodeSelfLinkArgs, &ZVE_HTMLSETTINGS::encodeSelfLinkArgs, 1},
    {&PZV_HTMLSETTINGS::netscapeLayers, &ZVE_HTMLSETTINGS::netscapeLayers},
    {&PZV_HTMLSETTINGS::tabIndexBase, &ZVE_HTMLSETTINGS::tabIndexBase},
};

struct HtmlText {
    PZV_TEXTATTR PZV_HTMLSETTINGS::*member;
    ZVE_ATTR ZVE_HTMLSETTINGS::*attribute;
};
constexpr HtmlText kHtmlTexts[] = {
    {&PZV_HTMLSETTINGS::styleSheet, &ZVE_HTMLSETTINGS::styleSheet},
    {&PZV_HTMLSETTINGS::selfLink, &ZVE_HTMLSETTINGS::selfLink},
    {&PZV_HTMLSETTINGS::selfLinkArgs, &ZVE_HTMLSETTINGS::selfLinkArgs},
    {&PZV_HTMLSETTINGS::objectName, &ZVE_HTMLSETTINGS::objectName},
    {&PZV_HTMLSETTINGS::browser, &ZVE_HTMLSETTINGS::browser},
    {&PZV_HTMLSETTINGS::htmlVersion, &ZVE_HTMLSETTINGS::htmlVersion},
    {&PZV_HTMLSETTINGS::resourceBase, &ZVE_HTMLSETTINGS::resourceBase},
    {&PZV_HTMLSETTINGS::commonJsFile, &ZVE_HTMLSETTINGS::commonJsFile},
    {&PZV_HTMLSETTINGS::dateJsFile, &ZVE_HTMLSETTINGS::dateJsFile},
    {&PZV_HTMLSETTINGS::numberJsFile, &ZVE_HTMLSETTINGS::numberJsFile},
    {&PZV_HTMLSETTINGS::stringJsFile, &ZVE_HTMLSETTINGS::stringJsFile},
    {&PZV_HTMLSETTINGS::userJsFile, &ZVE_HTMLSETTINGS::userJsFile},
};

PZV_HTMLSETTINGS ReadHtml(const ZVE_HTMLSETTINGS& html) {
    PZV_HTMLSETTINGS read;
    for (const HtmlNumber& number : kHtmlNumbers)
        read.*number.member = NumberOf(html.*number.attribute, number.whenUnset);
    for (const HtmlText& text : kHtmlTexts) read.*text.member = TextOf(html.*text.attribute);
    return read;
}

PZV_EXPORTSETTINGS ReadExport(const ZVE_EXPORTSETTINGS& settings) {
    PZV_EXPORTSETTINGS read;
    read.hasXml = settings.hasXml;
    read.hasPdf = settings.hasPdf;
    read.useTemplate = TextOf(settings.useTemplate);
    read.headGroups = NumberOf(settings.headGroups);
    read.includeWhitespace = NumberOf(settings.includeWhitespace);
    read.metadataType = settings.metadataType;
    read.saveMetadata = settings.saveMetadata;
    read.templates = settings.templates;
    read.pdfMethod = settings.pdfMethod;
    read.distillCustomPostScript = NumberOf(settings.distillCustomPostScript);
    read.xslFopPrint = NumberOf(settings.xslFopPrint);
    return read;
}

PZV_STYLE StyleOf(int processing) {
    const bool known = processing >= 0 && processing <= static_cast<int>(PZV_STYLE::RICHTEXT);
    return known ? static_cast<PZV_STYLE>(processing) : PZV_STYLE::FORM;
}

}  // namespace

void ReadObjectSettings(const ZVE_OBJECT* object, const ZVE_OBJECTSETTINGS& settings,
                        PZV_OBJECTDEF& definition) {
    definition.style = StyleOf(settings.processing);
    definition.units = settings.units;
    definition.timerInterval = settings.timerInterval;
    definition.rowsPerDetail = settings.rowsPerDetail;
    definition.rowResize = settings.rowResize;
    definition.gridLines = settings.gridLines;
    definition.hideGrayLine = settings.hideGrayLine;
    definition.selectedMouse = settings.selectedMouse;
    definition.gridColumnMove = settings.gridColumnMove;
    definition.pointer = TextOf(settings.pointer);
    definition.colorExpression = ExpressionOf(settings.color);
    definition.oleClientClass = settings.oleClientClass;
    definition.oleClientName = settings.oleClientName;
    definition.print = settings.print;
    if (definition.print.printerName.empty()) definition.print.canUseDefaultPrinter = true;
    definition.label = settings.label;
    definition.html = ReadHtml(zveGetHtmlSettings(object));
    definition.html.htmlObject = settings.html;
    definition.exports = ReadExport(zveGetExportSettings(object));
    const ZVE_IMPORTSETTINGS imports = zveGetImportSettings(object);
    definition.imports = {TextOf(imports.useTemplate), imports.trace, std::string(imports.traceFile)};
}

PZV_STYLE pzvGetObjectStyle(const ZVE_OBJECT* object) {
    return StyleOf(zveGetObjectSettings(object).processing);
}
