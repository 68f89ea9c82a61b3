// Columns: what all have, and what each edit style adds.
#include <algorithm>

#include "ascii/ascii.h"
#include "database/database.h"
#include "dialogs/columns/child_objects.h"
#include "dialogs/columns/column_sheet.h"
#include "dialogs/columns/edit_style.h"
#include "dialogs/columns/edit_style_rules.h"
#include "dialogs/columns/masks.h"
#include "dialogs/form/code_table.h"
#include "engine/access/check_box.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/format/written_value.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "painter/editing/nested_reports.h"
#include "painter/editing/table_columns.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/parts/edit_style.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"

namespace {

std::uint32_t StyleOf(const PZV_ITEM& item) {
    return std::max(zve::editStyleOf(*item.control->source), kEditStyle);
}
template <std::uint32_t Style>
bool HasStyle(const PZV_ITEM& item) {
    return StyleOf(item) == Style;
}

// As the engine numbers them; without a column there is text.
int TypeOf(const PZV_ITEM& item) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(item.painter, *item.control);
    return column ? column->type : int(zve::Type::String);
}

void StoreCodeTable(const PZV_ITEM& item, const std::string& values) {
    const auto number = static_cast<std::size_t>(item.control->number("id"));
    if (!pzvTableColumnOf(item.painter, *item.control)) return;
    pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        object.first(zve::Section::TABLE)->children[number - 1].set("values", values);
    });
}

zve::Type ValueTypeOf(const PZV_ITEM& item) {
    return static_cast<zve::Type>(TypeOf(item));
}
bool RefuseValue(const PZV_ITEM& item, const std::string& value) {
    return pzvRefuseFor(item, pzvFormatFromId(texts::kNoValue, {value, item.control->name}));
}
std::string TellCodes(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string values = pzvStoredValue(item, row);
    return values.empty() ? values
                          : pzvCodeTableText(pzvShownCodes(pzvReadCodeTable(values), ValueTypeOf(item)));
}
bool SetCodes(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& values) {
    const std::vector<PZV_CODEROW> codes = pzvReadCodeTable(values);
    const int wrong = pzvWrongCode(codes, ValueTypeOf(item));
    if (wrong < 0) return pzvStore(item, row, pzvCodeTableText(pzvTypedCodes(codes, ValueTypeOf(item))));
    const PZV_CODEROW& code = codes[static_cast<std::size_t>(wrong)];
    return RefuseValue(item, code.data.empty() ? code.display : code.data);
}

// ---- The style ----

void GiveStyle(const PZV_ITEM& item, const PZV_EDITSTYLE& style) {
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, [&](PZV_SAVEDCONTROL& control) {
        auto changed = std::make_shared<ZVE_CONTROL>(*control.record.source);
        pzvWriteEditStyle(style, *changed);
        control.record.source = std::move(changed);
    });
    StoreCodeTable(item, style.values);
}

PZV_EDITSTYLE PresentStyle(const PZV_ITEM& item) {
    return pzvReadEditStyle(*item.control->source, pzvTableColumnOf(item.painter, *item.control));
}

std::string TellStyle(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(StyleOf(item));
}

bool SetStyle(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    const auto style = static_cast<std::uint32_t>(zve::numberIn(value));
    if (zve::editStyleName(style).empty()) return false;
    if (style == StyleOf(item)) return true;
    GiveStyle(item, pzvNewEditStyle(style, TypeOf(item)));
    return true;
}

void ListStyleNames(const PZV_ITEM& item, IKX_ChoiceList& list) {
    if (!item.painter.app->transaction) return;
    for (const auto& [name, style] : kxvmLoadEditStyleCatalog(*item.painter.app->transaction))
        if (kxvmEditStyleFits(style, TypeOf(item))) list.AddItem(name, false);
}

bool SetStyleName(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& name) {
    if (name.empty()) return true;
    KX_TRANSACTION* transaction = item.painter.app->transaction;
    const std::optional<PZV_EDITSTYLE> style =
        transaction ? kxvmGetEditStyle(*transaction, name) : std::nullopt;
    if (!style) return transaction && transaction->errorCode && pzvRefuseFor(item, transaction->errorText);
    if (!kxvmEditStyleFits(*style, TypeOf(item))) return false;
    GiveStyle(item, *style);
    return true;
}

// ---- The dialogs that the rows open ----

PZV_COLUMNDRAFT DraftOf(const PZV_ITEM& item) {
    PZV_COLUMNDRAFT draft{item.painter, TypeOf(item), PresentStyle(item),
                          std::string(item.control->value("format"))};
    if (const PZV_TABLECOLUMN* column = pzvTableColumnOf(item.painter, *item.control))
        draft.validation = {column->validation, column->validationMessage};
    return draft;
}

bool ShowStylePage(HWND owner, PZV_COLUMNDRAFT& draft) {
    return pzvColumnSheet(owner, draft, PZV_COLUMNPAGE::EDITSTYLE);
}
bool ShowFormatPage(HWND owner, PZV_COLUMNDRAFT& draft) {
    return pzvColumnSheet(owner, draft, PZV_COLUMNPAGE::FORMAT);
}

template <bool (*Show)(HWND owner, PZV_COLUMNDRAFT& draft)>
std::optional<std::string> EditColumn(const PZV_ITEM& item, HWND owner) {
    const PZV_COLUMNDRAFT before = DraftOf(item);
    PZV_COLUMNDRAFT draft = before;
    if (!Show(owner, draft)) return std::nullopt;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {}, [&] {
        if (draft.style != before.style) GiveStyle(item, draft.style);
        if (draft.format != before.format) pzvStoreInControl(item, "format", draft.format);
        if (draft.validation != before.validation)
            pzvSetTableColumnRule(item.painter, pzvTableColumnOf(item.painter, *item.control)->number,
                                  draft.validation->rule, draft.validation->message);
    });
    return std::nullopt;
}

// The style is given here, as long as there is a connection to read it through.
std::optional<std::string> DefineStyle(const PZV_ITEM& item, HWND owner) {
    const host::Connected connected(owner, item.painter.title);
    const std::optional<std::string> name = pdxColEditStyleDialog(owner, DraftOf(item));
    // It can be a mask for values of another type.
    const auto style = name ? kxvmGetEditStyle(*item.painter.app->transaction, *name) : std::nullopt;
    if (style && kxvmEditStyleFits(*style, TypeOf(item)))
        pzvEdit(item.painter, PZVSTEP_CHANGE, {}, [&] { GiveStyle(item, *style); });
    return std::nullopt;
}

// ---- What all columns have ----

void ListFormats(const PZV_ITEM& item, IKX_ChoiceList& list) {
    pzvListFormats(TypeOf(item), std::string(item.control->value("format")), list);
}
bool SetFormat(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    return pzvSetFormat(item, row, value, TypeOf(item));
}
std::string TellSample(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvSampleOf(std::string(item.control->value("format")), TypeOf(item));
}

bool HasAccelerator(const PZV_ITEM& item) {
    return !HasStyle<kCheckBoxStyle>(item);
}
bool IsNoCrosstab(const PZV_ITEM& item) {
    return item.painter.style() != PZV_STYLE::CROSSTAB;
}

const PZV_PROPERTY kColumn[] = {
    {"Alignment", ALIGNMENT "\tHelp=911"},
    {"Height.AutoSize", SWITCH("Position", "Autosize Height", "yes", "no")},
    {"border", BORDER "\tHelp=911"},
    {"bitmapname", SWITCH("General", "Display As Picture", "yes", "no")},
    {"Protect",
     LINE("General", "Protect") "\tReadOnly=true\tExpression=true",
     {.isExpression = true, .exists = IsNoCrosstab, .tell = pzvTellExpression, .set = pzvSetExpression}},
    {"Criteria.override_edit", SWITCH("General", "Override Edit", "yes", "no")},
    {"Criteria.required", SWITCH("General", "Equality Required", "yes", "no")},
    {"RightToLeft", SWITCH("General", "RightToLeft", "1", "0")},
    {"Id"},
    {"TabSequence"},
    {"Edit.Name",
     "DataType=string\tGroup=Edit\tOrder=1\tSort=true\tStyle=SingleChoice\tLabel=Style Name",
     {.isForOne = true, .set = SetStyleName, .choices = ListStyleNames, .press = DefineStyle}},
    {"EditStyle",
     CHOICE("Edit", "Style Type", "Edit|CheckBox|DropDownZV|DropDownListBox|EditMask|RadioButtons",
            "1|4|16|2|32|8") "\tOrder=2\tHelp=911",
     {.isForOne = true, .tell = TellStyle, .set = SetStyle, .press = EditColumn<ShowStylePage>}},
    {"Accelerator",
     "DataType=character\tMax=1\tGroup=Edit\tStyle=\tLabel=Accelerator",
     {.exists = HasAccelerator}},
    {"Format",
     DISPLAY_FORMAT,
     {.set = SetFormat, .choices = ListFormats, .press = EditColumn<ShowFormatPage>}},
    {"SampleFormat", SAMPLE, {.isForOne = true, .tell = TellSample}},
    {"Editmask.UseFormat",
     SWITCH("Format", "Use Format", "yes", "no") "\tHelp=911",
     {.exists = HasStyle<kEditMaskStyle>}},
};

// ---- Edit ----

void FollowPassword(const PZV_ITEM& item) {
    const std::string format(item.control->value("format"));
    pzvStoreInControl(item, "format", pzvFormatWithPassword(item.control->flag("edit.password"), format));
}
bool HasCodeTable(const PZV_ITEM& item) {
    return item.control->flag("edit.codetable");
}
void FollowCodeTable(const PZV_ITEM& item) {
    if (!HasCodeTable(item)) StoreCodeTable(item, "");
}

const PZV_PROPERTY kEdit[] = {
    {"Edit.IMEMode"},
    {"Edit.AutoSelect", EDIT_FLAG("Auto Selection")},
    {"Edit.Case", LETTER_CASE},
    {"Edit.DisplayOnly", EDIT_FLAG("Display Only")},
    {"Edit.FocusRectangle", EDIT_FLAG("Show Focus Rectangle")},
    {"Edit.Format", LINE("Edit", "Format") "\tOrder=3"},
    {"Edit.Limit", NUMBER("Edit", "Limit") "\tOrder=5\tMin=0\tMax=32767"},
    {"Edit.NilIsNull", EDIT_FLAG("Empty String is NULL")},
    {"Edit.Password", EDIT_FLAG("Password"), {.follow = FollowPassword}},
    {"Edit.Required", EDIT_FLAG("Required")},
    {"Edit.AutoHScroll", EDIT_FLAG("Auto Horz Scroll")},
    {"Edit.AutoVScroll", EDIT_FLAG("Auto Vert Scroll")},
    {"Edit.HScrollBar", EDIT_FLAG("Horz Scroll Bar")},
    {"Edit.VScrollBar", EDIT_FLAG("Vert Scroll Bar")},
    {"Edit.CodeTable", EDIT_FLAG("Use Code Table"), {.follow = FollowCodeTable}},
    {"Edit.ValidateCode", EDIT_FLAG("Validate"), {.enabled = HasCodeTable}},
    {"Values", CODE_TABLE, {.tell = TellCodes, .set = SetCodes, .enabled = HasCodeTable}},
};

// ---- Drop-down list, and one with the rows of another object ----

const PZV_PROPERTY kList[] = {
    {"ddlb.AllowEdit", EDIT_FLAG("Allow Editing")},
    {"ddlb.AutoHScroll", EDIT_FLAG("Auto Horz Scroll")},
    {"ddlb.Sorted", EDIT_FLAG("Sorted")},
    {"ddlb.Case", LETTER_CASE},
    {"ddlb.NilIsNull", EDIT_FLAG("Empty String is NULL")},
    {"ddlb.Required", EDIT_FLAG("Required")},
    {"ddlb.ShowList", EDIT_FLAG("Always Show List")},
    {"ddlb.UseAsBorder", EDIT_FLAG("Always Show Arrow")},
    {"ddlb.VScrollBar", EDIT_FLAG("V ScrollBar")},
    {"ddlb.Limit", NUMBER("Edit", "Limit") "\tMin=0\tMax=32767"},
    {"Values", CODE_TABLE, {.tell = TellCodes, .set = SetCodes}},
};

bool IsTyped(const PZV_ITEM& item) {
    return item.control->flag("ddzv.allowedit");
}

std::string ChildOf(const PZV_ITEM& item) {
    return std::string(zve::givenName(item.control->value("ddzv.name")));
}
bool HasChild(const PZV_ITEM& item) {
    return !ChildOf(item).empty();
}

void ListChildColumns(const PZV_ITEM& item, IKX_ChoiceList& list) {
    const std::vector<std::string> columns = pzvChildColumns(item.painter, ChildOf(item));
    if (!columns.empty()) list.Clear();
    for (const std::string& column : columns) list.AddItem(column, false);
}

// An object can't drop down from itself.
bool SetChild(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const auto own = kxvmLibSplitName(item.painter.objectName);
    if (own && own->entry.substr(0, own->entry.find('.')) == value) return false;
    return pzvStore(item, row, value);
}

std::optional<std::string> ChooseChild(const PZV_ITEM& item, HWND owner) {
    return pzvSelectReportName(item.painter, owner, ChildOf(item));
}

const PZV_PROPERTY kChild[] = {
    {"ddzv.Name",
     "DataType=String\tGroup=Edit\tStyle=KXObject\tSystemType=zevoform\tLabel=Zevoform\tHelp=911",
     {.isForOne = true, .set = SetChild, .press = ChooseChild}},
    {"ddzv.DisplayColumn",
     "DataType=string\tGroup=Edit\tStyle=SingleChoice\tLabel=Display Column",
     {.isForOne = true, .shown = HasChild, .choices = ListChildColumns}},
    {"ddzv.DataColumn",
     "DataType=string\tGroup=Edit\tStyle=SingleChoice\tLabel=Data Column",
     {.isForOne = true, .shown = HasChild, .choices = ListChildColumns}},
    {"ddzv.Case", LETTER_CASE, {.enabled = IsTyped}},
    {"ddzv.AllowEdit", EDIT_FLAG("Allow Editing")},
    {"ddzv.NilIsNull", EDIT_FLAG("Empty String is NULL")},
    {"ddzv.Required", EDIT_FLAG("Required")},
    {"ddzv.ShowList", EDIT_FLAG("Always Show List")},
    {"ddzv.UseAsBorder", EDIT_FLAG("Always Show Arrow")},
    {"ddzv.HScrollBar", EDIT_FLAG("H ScrollBar")},
    {"ddzv.VScrollBar", EDIT_FLAG("V ScrollBar")},
    {"ddzv.HSplitScroll", EDIT_FLAG("Split Horz Scroll Bar")},
    {"ddzv.AutoHScroll", EDIT_FLAG("Auto Horz Scroll"), {.enabled = IsTyped}},
    {"ddzv.AutoRetrieve", EDIT_FLAG("AutoRetrieve")},
    {"ddzv.Limit", NUMBER("Edit", "Limit") "\tMin=0\tMax=32767", {.enabled = IsTyped}},
    {"ddzv.Lines", NUMBER("Edit", "Lines In DropDown") "\tMin=0\tMax=32767"},
    {"ddzv.PercentWidth", NUMBER("Edit", "Width of DropDown(%)") "\tMin=0\tMax=999999"},
};

// ---- Check box ----

constexpr zve::PropertyId kStates[] = {"checkbox.on", "checkbox.off", "checkbox.other"};

bool HasThirdState(const PZV_ITEM& item) {
    return zve::hasThirdState(*item.control->source);
}

void WarnOfEqualStates(const PZV_ITEM& item) {
    const PZV_CONTROL& control = *item.control;
    const std::string_view on = control.value(kStates[0]), off = control.value(kStates[1]);
    const bool isThird =
        HasThirdState(item) && (control.value(kStates[2]) == on || control.value(kStates[2]) == off);
    if (on == off || isThird) pzvNoteWithEdit(item.painter, KXMSG_WARNING, texts::kCheckBoxValuesNotUnique);
}

// Each state has a value, and the column's code table says the same.
void FollowStates(const PZV_ITEM& item) {
    const bool hasThird = HasThirdState(item);
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, [&](PZV_SAVEDCONTROL& control) {
        for (const zve::PropertyId state : kStates)
            if (control.record.value(state).empty()) control.set(state, "0");
        if (!hasThird) control.unset(kStates[2]);
    });
    StoreCodeTable(item, zve::checkBoxValues(*item.control->source));
    WarnOfEqualStates(item);
}

// The column's code table may be all that says them.
zve::Element BoxOf(const PZV_ITEM& item) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(item.painter, *item.control);
    return zve::withStates(*item.control->source, column ? column->values : "");
}
std::string TellOfBox(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return std::string(BoxOf(item).value(row.property));
}
bool SetForBox(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, [&](PZV_SAVEDCONTROL& control) {
        control.record.source = std::make_shared<const zve::Element>(BoxOf(item));
    });
    return pzvStore(item, row, value);
}

std::string TellState(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return zve::localText(TellOfBox(item, row), ValueTypeOf(item));
}
bool SetState(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const PZV_CODEROW state[] = {{"", value}};
    if (pzvWrongCode(state, ValueTypeOf(item)) >= 0) return RefuseValue(item, value);
    return SetForBox(item, row, zve::storedText(value, ValueTypeOf(item)));
}

std::string TellThirdState(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return HasThirdState(item) ? "yes" : "no";
}

const PZV_PROPERTY kCheckBox[] = {
    {"Checkbox.text",
     LINE("Edit", "Text") "\tMin=0\tMax=255",
     {.isForOne = true, .tell = TellOfBox, .set = SetForBox, .follow = FollowStates}},
    {"Checkbox.on",
     LINE("Edit", "Data Value for On") "\tMin=0\tMax=255",
     {.isForOne = true, .tell = TellState, .set = SetState, .follow = FollowStates}},
    {"Checkbox.off",
     LINE("Edit", "Data Value for Off") "\tMin=0\tMax=255",
     {.isForOne = true, .tell = TellState, .set = SetState, .follow = FollowStates}},
    {"Checkbox.other",
     LINE("Edit", "Other State") "\tMin=0\tMax=255",
     {.isForOne = true,
      .tell = TellState,
      .set = SetState,
      .follow = FollowStates,
      .enabled = HasThirdState}},
    {"Checkbox.3D", EDIT_FLAG("3D Look")},
    {"Checkbox.3states",
     EDIT_FLAG("3 States"),
     {.tell = TellThirdState, .set = SetForBox, .follow = FollowStates}},
    {"Checkbox.lefttext", EDIT_FLAG("Left Text")},
    {"Checkbox.scale", EDIT_FLAG("Scale")},
};

// ---- Radio buttons ----

const PZV_PROPERTY kRadioButtons[] = {
    {"Radiobuttons.3D", EDIT_FLAG("3D Look")},
    {"Radiobuttons.LeftText", EDIT_FLAG("Left Text")},
    {"Radiobuttons.Scale", EDIT_FLAG("Scale Circles")},
    {"Radiobuttons.Columns", NUMBER("Edit", "Columns Across") "\tHelp=911\tMin=1\tMax=99"},
    {"Values", CODE_TABLE, {.tell = TellCodes, .set = SetCodes}},
};

// ---- Edit mask ----

std::string TellType(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvTypeName(TypeOf(item));
}

std::string TellMask(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string mask = pzvStoredValue(item, row);
    return mask.empty() ? pzvMaskingOf(TypeOf(item)).usual : mask;
}
bool SetMask(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    std::string mask(ascii::trimmed(value));
    if (mask.empty()) mask = pzvMaskingOf(TypeOf(item)).usual;
    const std::string fault = pzvFaultOfMask(mask, TypeOf(item));
    return fault.empty() ? pzvStore(item, row, mask) : pzvRefuseFor(item, fault);
}

constexpr std::string_view kNoMask = "None";  // a text can do without

void ListMasks(const PZV_ITEM& item, IKX_ChoiceList& list) {
    const PZV_MASKING& masking = pzvMaskingOf(TypeOf(item));
    std::string items, values;
    const auto offer = [&](std::string_view choice) {
        items += (items.empty() ? "" : "|") + std::string(choice);
        values += (values.empty() ? "" : "|") + std::string(pzvMaskIn(choice));
    };
    std::ranges::for_each(masking.choices, offer);
    if (masking.type == KXFK_STRING) offer(kNoMask);
    list.AddItem("Style=EditMenu\tItems=" + items + "\tValues=" + values, false);
}

PZV_SPINRANGE RangeOf(const PZV_ITEM& item) {
    return pzvReadSpinRange(item.control->value("editmask.spinrange"));
}
bool StoreRange(const PZV_ITEM& item, const PZV_SPINRANGE& range) {
    const std::string text = pzvSpinRangeText(range);
    if (!zve::readSpinRange(text, zve::maskKindOf(static_cast<zve::Type>(TypeOf(item)))))
        return pzvRefuse(item, texts::kInvalidSpinRange);
    pzvStoreInControl(item, "editmask.spinrange", text);
    return true;
}
std::string TellRange(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return zveEscapeText(pzvSpinRangeText(RangeOf(item)));
}
bool SetRange(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return StoreRange(item, pzvReadSpinRange(value));
}
std::string TellLowest(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return RangeOf(item).lowest;
}
std::string TellHighest(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return RangeOf(item).highest;
}
bool SetLowest(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return value.find('~') == value.npos && StoreRange(item, {value, RangeOf(item).highest});
}
bool SetHighest(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return value.find('~') == value.npos && StoreRange(item, {RangeOf(item).lowest, value});
}

void OfferLimits(const PZV_ITEM& item, IKX_ChoiceList& list) {
    pzvAskForValue(TypeOf(item), list);
}

bool Spins(const PZV_ITEM& item) {
    return item.control->flag("editmask.spin");
}
bool SpinsThroughTable(const PZV_ITEM& item) {
    return Spins(item) && item.control->flag("editmask.codetable");
}
bool SpinsThroughRange(const PZV_ITEM& item) {
    return Spins(item) && !item.control->flag("editmask.codetable") &&
           pzvFormatKindOf(TypeOf(item)) != KXFK_STRING;
}

const PZV_PROPERTY kMask[] = {
    {"Editmask.Mask",
     "DataType=string\tGroup=Edit\tOrder=2\tStyle=EditMenu\tLabel=Mask\tHelp=911",
     {.isForOne = true,
      .tell = TellMask,
      .set = SetMask,
      .choices = ListMasks,
      .press = EditColumn<pdoColEditMaskDialog>}},
    {"Editmask.Autoskip", EDIT_FLAG("AutoSkip")},
    {"Editmask.FocusRectangle", EDIT_FLAG("Show Focus Rectangle")},
    {"Editmask.Type", LINE("Edit", "Type") "\tReadOnly=true", {.tell = TellType}},
    {"Editmask.ReadOnly", EDIT_FLAG("Read Only"), {.shown = Spins}},
    {"Editmask.Required", EDIT_FLAG("Required")},
    {"Editmask.UseFormat", EDIT_FLAG("Use Format") "\tHelp=911"},
    {"Editmask.Spin", EDIT_FLAG("Spin Control")},
    {"Editmask.Codetable", EDIT_FLAG("Code Table"), {.shown = Spins}},
    {"Values", CODE_TABLE, {.tell = TellCodes, .set = SetCodes, .enabled = SpinsThroughTable}},
    {"Editmask.SpinIncr",
     NUMBER("Edit", "Spin Increment") "\tHelp=911\tMin=0\tMax=2147483647",
     {.shown = SpinsThroughRange}},
    {"Editmask.SpinRange", {}, {.tell = TellRange, .set = SetRange}},
    {"SpinMin",
     LINE("Edit", "Spin Min") "\tHelp=911",
     {.isForOne = true,
      .tell = TellLowest,
      .set = SetLowest,
      .shown = SpinsThroughRange,
      .choices = OfferLimits}},
    {"SpinMax",
     LINE("Edit", "Spin Max") "\tHelp=911",
     {.isForOne = true,
      .tell = TellHighest,
      .set = SetHighest,
      .shown = SpinsThroughRange,
      .choices = OfferLimits}},
};

}  // namespace

void pzvAskForValue(int type, IKX_ChoiceList& list) {
    switch (pzvFormatKindOf(type)) {
        case KXFK_NUMBER:
            return list.AddItem("Style=Number", false);
        case KXFK_DATETIME:
            return list.AddItem("Style=DateTime\tUI=DateTime", false);
        case KXFK_DATE:
            return list.AddItem("Style=DateTime\tUI=Date", false);
        case KXFK_TIME:
            return list.AddItem("Style=DateTime\tUI=Time", false);
        default:
            return list.AddItem("Style=EditText", false);
    }
}

PZV_PROPERTIES pzvColumnProperties() {
    return kColumn;
}

PZV_PROPERTIES pzvEditStyleProperties(std::uint32_t style) {
    switch (style) {
        case kDropDownListStyle:
            return kList;
        case kDropDownChildStyle:
            return kChild;
        case kCheckBoxStyle:
            return kCheckBox;
        case kRadioButtonsStyle:
            return kRadioButtons;
        case kEditMaskStyle:
            return kMask;
        default:
            return kEdit;
    }
}
