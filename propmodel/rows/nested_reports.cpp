// Nested reports.
#include "painter/editing/nested_reports.h"
#include "control/control.h"
#include "dialogs/columns/expression.h"
#include "dialogs/datasource/nested_arguments.h"
#include "engine/iterator/lists.h"
#include "host/grid_cells.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "win32/owned.h"

namespace {

bool IsComposite(const PZV_ITEM& item) {
    return item.painter.style() == PZV_STYLE::COMPOSITE;
}

std::optional<std::string> ChooseEntry(const PZV_ITEM& item, HWND owner) {
    return pzvSelectReportName(item.painter, owner, std::string(item.control->value("dataobject")));
}

bool TakesArguments(const PZV_ITEM& item) {
    return item.control->arguments && !item.control->arguments->entries.empty();
}

const char* TypeName(int code) {
    constexpr const char* kNames[] = {
        "",     "Number",     "Number array", "String",    "String array", "Datetime", "Datetime array",
        "Date", "Date array", "Time",         "Time array"};
    return code > 0 && code < static_cast<int>(std::size(kNames)) ? kNames[code] : "";
}

// Name, type and expression of each of them.
std::string TellArguments(const PZV_ITEM& item, const PZV_PROPERTY&) {
    std::vector<std::string> values = zve::listTexts(item.control->value("nest_arguments"));
    const auto& arguments = item.control->arguments->entries;
    if (values.size() != arguments.size()) values.assign(arguments.size(), {});  // those of another object
    std::vector<std::string> cells;
    for (std::size_t i = 0; i < arguments.size(); ++i)
        cells.insert(cells.end(), {arguments[i].name, TypeName(arguments[i].type), values[i]});
    return host::JoinCells(cells);
}

std::optional<std::string> ClearArguments(const PZV_ITEM& item, HWND) {
    if (item.control->source->has("nest_arguments"))
        pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control},
                        [](PZV_SAVEDCONTROL& control) { control.unset("nest_arguments"); });
    return std::nullopt;
}

// What the arguments are given stays while there are as many of them, and while nobody knows how many.
bool SetEntry(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const bool isThere = PZV_COMPILED(zveCreateFromLibrary(pzvLibrariesFor(item.painter), value)) != nullptr;
    const std::string fault = isThere ? pzvNestedReportFault(item.painter, value) : std::string();
    if (!fault.empty()) return pzvRefuseFor(item, fault);
    if (!pzvStore(item, row, value)) return false;
    if (!isThere) {
        if (!value.empty()) pzvNoteWithEdit(item.painter, KXMSG_WARNING, texts::kNotFound, value);
        return true;
    }
    const std::size_t given = zve::listTexts(item.control->value("nest_arguments")).size();
    if (given != item.control->arguments->entries.size()) ClearArguments(item, nullptr);
    return true;
}

bool SetArguments(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    constexpr std::size_t kColumns = 3;
    std::vector<std::string> cells = host::SplitCells(value);
    if (cells.size() != item.control->arguments->entries.size() * kColumns) return false;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
    std::vector<std::string> values;
    bool isWhole = true, isEmpty = true;
    for (std::size_t i = kColumns - 1; i < cells.size(); i += kColumns) {
        const bool isMissing = cells[i].find_first_not_of(' ') == cells[i].npos;
        if (!isMissing && !pzvReadExpression(request, cells[i])) {
            pzvMessageFromId(item.painter, nullptr, MB_ICONHAND, texts::kReason, {request.error});
            return false;
        }
        if (!isMissing &&
            !pzvFitsArgument(request.resultType, item.control->arguments->entries[i / kColumns].type)) {
            pzvMessageFromId(item.painter, nullptr, MB_ICONHAND, texts::kArgumentsInvalid);
            return false;
        }
        isWhole = isWhole && !isMissing;
        isEmpty = isEmpty && isMissing;
        values.push_back(isMissing ? " " : cells[i]);
    }
    if (isEmpty)
        ClearArguments(item, nullptr);
    else
        pzvStoreInControl(item, "nest_arguments", pzvNestedValues(values));
    if (!isWhole) pzvNoteWithEdit(item.painter, KXMSG_WARNING, texts::kArgumentsMissing);
    return true;
}

// The report in a control that nobody sees; null when it can't be loaded.
win32::Owned<HWND> OpenNested(const PZV_ITEM& item, HWND owner) {
    PZV_COMPILED object(
        zveCreateFromLibrary(pzvLibrariesFor(item.painter), item.control->value("dataobject")));
    if (!object) return {};
    win32::Owned control(
        zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 0, 0, owner, 0, zvResources(), object.get()));
    if (!control) return {};
    object.release();
    zveModify(control, "zevoform.help.typeid.retrieve.criteria=\"200\"");
    return control;
}

bool TakesCriteria(const PZV_ITEM& item) {
    const auto control = OpenNested(item, item.painter.designWindow);
    return control && zveCriteriaCheck(control);
}

// They are written in their dialog only.
bool KeepCriteria(const PZV_ITEM&, const PZV_PROPERTY&, const std::string&) {
    return true;
}

std::optional<std::string> EditCriteria(const PZV_ITEM& item, HWND owner) {
    const auto control = OpenNested(item, owner);
    if (!control) return std::nullopt;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
    const std::optional<std::string> criteria =
        zveCriteriaDialog(control, request, std::string(item.control->value("criteria")));
    if (criteria) pzvStoreInControl(item, "criteria", *criteria);
    return std::nullopt;
}

// The button stands in the row of one argument, and edits only that.
std::optional<std::string> EditArgument(const PZV_ITEM& item, HWND owner) {
    return pzvExpressionDialog(item.painter, owner, {});
}

std::string TellNothing(const PZV_ITEM&, const PZV_PROPERTY&) {
    return {};
}

const PZV_PROPERTY kReport[] = {
    {"border", BORDER "\tHelp=911"},
    {"redoDataObject",
     "DataType=String\tGroup=General\tStyle=KXObject\tSystemType=zevoform\tLabel=Report\tHelp=911",
     {.engineName = "dataobject", .set = SetEntry, .press = ChooseEntry}},
    {"Criteria",
     DIALOG("Criteria", "Criteria") "\tHelp=911",
     {.set = KeepCriteria, .enabled = TakesCriteria, .press = EditCriteria}},
    {"Height.AutoSize", "DataType=boolean\tGroup=Position\tStyle=Boolean\tLabel=Autosize Height"},
    {"NewPage", SWITCH("General", "New Page", "yes", "no"), {.exists = IsComposite}},
    {"Trail_Footer", SWITCH("General", "Trail Footer", "yes", "no") "\tHelp=911", {.exists = IsComposite}},
    {"Nest_Arguments",
     "DataType=String\tGroup=General\tStyle=Grid\tUI=NoSelectRow\tStyles=StaticText|StaticText|"
     "EditDialog\tHeaders=Name|Type|Expression - Click Button For "
     "Dialog\tValues=pipe\tLabel=Arguments\tHelp=911",
     {.isForOne = true,
      .exists = TakesArguments,
      .tell = TellArguments,
      .set = SetArguments,
      .press = EditArgument}},
    {"ClearArgs",
     "DataType=Boolean\tGroup=General\tStyle=Command\tLabel=Clear Arguments",
     {.isForOne = true, .exists = TakesArguments, .tell = TellNothing, .press = ClearArguments}},
};

}  // namespace

PZV_PROPERTIES pzvReportProperties() {
    return kReport;
}
