/*
 * Lets a person change the settings of the whole rich text and writes only those that differ.
 * SettingsOf() reads them from the OBJECT element for the dialog, and Store() puts them into a
 * copy of it, which then replaces the element in the design. Renamed or deleted fields go along
 * through pzvRenameRichTextFields().
 */
#include "painter/editing/rich_text_settings.h"

#include "dialogs/presentation/rich_text_sheet.h"
#include "painter/editing/edit.h"
#include "painter/editing/print_settings.h"
#include "painter/editing/rich_text_fields.h"

namespace {

using zve::Element;
using zve::Section;

// The object must have an OBJECT element.
PZV_RICHTEXTSETTINGS SettingsOf(const ZVE_OBJECT& design) {
    const Element& header = *design.object.first(Section::OBJECT);
    PZV_RICHTEXTSETTINGS settings;
    for (const PZV_RTOPTION& option : pzvRichTextOptions())
        settings.definition.*option.member = header.flag(option.property);
    settings.definition.backColor = static_cast<DWORD>(header.number("richtext.backcolor"));
    settings.definition.fieldColor = static_cast<DWORD>(header.number("richtext.inputfieldbackcolor"));
    static_cast<ZVE_PRINTSETTINGS&>(settings.print) = zveGetObjectSettings(&design).print;
    settings.print.hasNewspaperColumns = false;
    settings.pointer = header.value("pointer");
    return settings;
}

// What stays as it was isn't written. False when all does.
bool Store(const PZV_RICHTEXTSETTINGS& settings, Element& header) {
    bool isChanged = false;
    const auto setIf = [&](bool isOther, zve::PropertyId property, const std::string& value) {
        if (isOther) header.set(property, value);
        isChanged = isChanged || isOther;
    };
    const auto set = [&](zve::PropertyId property, const std::string& value) {
        setIf(header.value(property) != value, property, value);
    };
    // Flags and numbers are compared by value, not as written: a flag that already reads as set
    // isn't rewritten to yes.
    const auto setFlag = [&](zve::PropertyId property, bool isOn) {
        setIf(header.flag(property) != isOn, property, isOn ? "yes" : "no");
    };
    const auto setNumber = [&](zve::PropertyId property, long number) {
        setIf(header.number(property) != number, property, std::to_string(number));
    };
    for (const PZV_RTOPTION& option : pzvRichTextOptions())
        setFlag(option.property, settings.definition.*option.member);
    setNumber("richtext.backcolor", settings.definition.backColor);
    setNumber("richtext.inputfieldbackcolor", settings.definition.fieldColor);
    set("pointer", settings.pointer);
    // pzvStorePrintSettings() must stand on the left: behind a true isChanged the || would skip
    // it, and the print settings wouldn't be stored.
    return pzvStorePrintSettings(settings.print, header) || isChanged;
}

}  // namespace

void pzvEditRichTextSettings(PZV_PAINTER& painter) {
    PZV_RICHTEXTSETTINGS settings = SettingsOf(*painter.object->source);
    if (!pzvRichTextSheet(painter, painter.designWindow, settings)) return;
    Element header = *painter.object->source->object.first(Section::OBJECT);
    const bool isChanged = Store(settings, header);
    const auto change = [&] {
        if (isChanged)
            pzvEditDesign(painter, PZVSTEP_CHANGE,
                          [&](zve::Object& object) { object.need(Section::OBJECT) = header; });
    };
    // Renaming gets change as its last part, so names and settings are one step; without new names
    // change() runs alone, and does nothing if isChanged is false.
    settings.names.empty() ? change() : pzvRenameRichTextFields(painter, settings.names, change);
}
