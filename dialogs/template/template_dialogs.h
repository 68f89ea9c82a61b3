// The dialogs of the XML template view. Each edits a record and hands it over; what is refused keeps the
// dialog open.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "win32/win32.h"

// The numbers of their controls.
namespace control_reference {
enum Id { kControls = 110, kHelp };
}  // namespace control_reference
namespace xml_attributes {
enum Id { kName = 110, kGrid, kHelp };
}  // namespace xml_attributes
namespace save_template {
enum Id { kName = 110, kTemplates, kComment, kHelp };
}  // namespace save_template

// False when the record can't be taken, after the person was told why.
template <class Record>
using PZV_TAKE = std::function<bool(HWND dialog, const Record& entered)>;
// Edits a condition in a dialog of its own; nothing when that was cancelled.
using PZV_ASKCONDITION = std::function<std::optional<std::string>(HWND owner, const std::string& condition)>;

// What went wrong with a template.
void pzvTellTemplateError(HWND owner, const std::string& text);

struct PZV_XMLDECLARATION {
    std::string version = "1.0";
    std::string encoding;
    bool isStandalone = false;
};
bool pzvXmlDeclarationDialog(HWND owner, PZV_XMLDECLARATION declaration,
                             const PZV_TAKE<PZV_XMLDECLARATION>& take);

struct PZV_XMLDOCTYPE {
    std::string name{}, publicId{}, systemId{}, internalSubset{};
};
bool pzvXmlDocTypeDialog(HWND owner, const PZV_XMLDOCTYPE& type, const PZV_TAKE<PZV_XMLDOCTYPE>& take);

struct PZV_XMLCDATA {
    std::string text, condition;
};
bool pzvXmlCDataDialog(HWND owner, PZV_XMLCDATA section, const PZV_ASKCONDITION& askCondition,
                       const PZV_TAKE<PZV_XMLCDATA>& take);

// A value is a control's name or a fixed text.
struct PZV_XMLATTRIBUTE {
    std::string name, control, text, condition;
};
struct PZV_XMLELEMENT {
    std::string name;
    std::vector<PZV_XMLATTRIBUTE> attributes;
};
bool pzvXmlAttributesDialog(HWND owner, PZV_XMLELEMENT element, const std::vector<std::string>& controls,
                            const PZV_ASKCONDITION& askCondition, const PZV_TAKE<PZV_XMLELEMENT>& take);

bool pzvXmlCommentDialog(HWND owner, const std::string& comment, const PZV_TAKE<std::string>& take);

struct PZV_XMLINSTRUCTION {
    std::string target, data;
};
bool pzvXmlInstructionDialog(HWND owner, PZV_XMLINSTRUCTION instruction,
                             const PZV_TAKE<PZV_XMLINSTRUCTION>& take);

struct PZV_XMLCONTROL {
    std::string name, tag;
    unsigned picture;  // an icon of zvResources
};
// One of the controls; `current` is the one referred to so far.
bool pzvXmlControlRefDialog(HWND owner, const std::vector<PZV_XMLCONTROL>& controls,
                            const std::string& current, const PZV_TAKE<std::string>& take);

struct PZV_XMLSCHEMA {
    std::string prefix, uri, rootName;
};
// `allowsName` tells the person why an element can't be called so.
bool pzvXmlSchemaDialog(HWND owner, PZV_XMLSCHEMA& schema, const PZV_TAKE<std::string>& allowsName);

struct PZV_XMLTEMPLATENAME {
    std::string name, comment;
};
bool pzvXmlSaveTemplateDialog(HWND owner, const ZVE_XMLTEMPLATES& known, PZV_XMLTEMPLATENAME name,
                              const PZV_TAKE<PZV_XMLTEMPLATENAME>& take);

struct PZV_XMLOPENTEMPLATE {
    std::function<ZVE_XMLTEMPLATES()> templates;
    std::function<std::string()> current;  // name of the one in the editor
    PZV_TAKE<std::string> open;
    std::function<void(HWND dialog, const std::string& name)> remove;  // asks first
    bool& showsComments;                                               // from one dialog to the next
};
bool pzvXmlOpenTemplateDialog(HWND owner, const PZV_XMLOPENTEMPLATE& asked);
