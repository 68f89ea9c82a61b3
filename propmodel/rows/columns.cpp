// Columns: what all have, and what each edit style adds.
#include <algorithm>

#include "ascii/ascii.h"
#include "database/database.h"
#include "dialogs/columns/column_sheet.h"
#include "dialogs/columns/edit_style.h"
#include "dialogs/columns/masks.h"
#include "engine/access/check_box.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "painter/object/compiled.h"
#include "painter/parts/columns.h"
#include "propmodel/rows/rows.h"
#include "resources/resources.h"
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

// ---- The style ----

void GiveStyle(const PZV_ITEM& item, const PZV_EDITSTYLE& style) {
    ZVE_COLUMNATTRS attributes{};
    zve::readEditStyle(*item.control->source, attributes);
    const int imeMode = attributes.imeMode;
    attributes = {};
    attributes.editStyle = style.style;
    attributes.childObjectName = style.childObject;
    attributes.displayColumn = style.displayColumn;
    attributes.dataColumn = style.dataColumn;
    attributes.spinRange = style.spinRange;
    attributes.editFormat = style.format;
    attributes.limit = style.limit;
    attributes.childWidthPercent = style.percentWidth;
    attributes.childLines = style.lines;
    attributes.focusRectangle = style.focusRectangle;
    attributes.imeMode = imeMode;
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, [&](PZV_SAVEDCONTROL& control) {
        auto changed = std::make_shared<ZVE_CONTROL>(*control.record.source);
        zve::writeEditStyle(attributes, *changed);
        changed->set("edit.name", style.name);
        changed->set("accelerator", style.accelerator);
        if (style.style & kCheckBoxStyle) zve::readCodeTable(style.values, *changed);
        control.record.source = std::move(changed);
    });
    StoreCodeTable(item, style.values);
}

// The reverse.
PZV_EDITSTYLE PresentStyle(const PZV_ITEM& item) {
    const ZVE_CONTROL& source = *item.control->source;
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(item.painter, *item.control);
    ZVE_COLUMNATTRS attributes{};
    zve::readEditStyle(source, attributes);
    PZV_EDITSTYLE style{.style = attributes.editStyle | StyleOf(item),
                        .childObject = std::string(attributes.childObjectName),
                        .displayColumn = std::string(attributes.displayColumn),
                        .dataColumn = std::string(attributes.dataColumn),
                        .format = std::string(attributes.editFormat),
                        .spinRange = std::string(attributes.spinRange),
                        .name = std::string(source.value("edit.name")),
                        .focusRectangle = attributes.focusRectangle,
                        .percentWidth = attributes.childWidthPercent,
                        .limit = attributes.limit,
                        .accelerator = std::string(source.value("accelerator")),
                        .type = TypeOf(item),
                        .lines = attributes.childLines};
    style.values = style.style & kCheckBoxStyle ? zve::checkBoxValues(source) : column ? column->values : "";
    return style;
}

std::string TellStyle(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(StyleOf(item));
}

bool TakeStyle(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    const auto style = static_cast<std::uint32_t>(zve::numberIn(value));
    if (zve::editStyleName(style).empty()) return false;
    if (style == StyleOf(item)) return true;
    PZV_EDITSTYLE made{.style = style, .focusRectangle = true};
    if (style == kDropDownChildStyle) made.style |= zve::CHILD_AUTO_RETRIEVE;
    if (style == kEditMaskStyle) made.format = pzvMaskingOf(TypeOf(item)).usual;
    GiveStyle(item, made);
    return true;
}

void ListStyleNames(const PZV_ITEM& item, IKX_ChoiceList& list) {
    if (!item.painter.app->transaction) return;
    for (const auto& [name, style] : kxvmLoadEditStyleCatalog(*item.painter.app->transaction))
        if (kxvmEditStyleFits(style, TypeOf(item))) list.AddItem(name, false);
}

bool TakeStyleName(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& name) {
    if (name.empty()) return true;
    KX_TRANSACTION* transaction = item.painter.app->transaction;
    const std::optional<PZV_EDITSTYLE> style =
        transaction ? kxvmGetEditStyle(*transaction, name) : std::nullopt;
    if (!style) return transaction && transaction->errorCode && pzvRefuseFor(item, transaction->errorText);
    GiveStyle(item, *style);
    return true;
}

// ---- The dialogs that the rows open ----

PZV_COLUMNDRAFT DraftOf(const PZV_ITEM& item) {
    return {item.painter, TypeOf(item), PresentStyle(item), std::string(item.control->value("format"))};
}

template <PZV_COLUMNPAGE First>
std::optional<std::string> OpenSheet(const PZV_ITEM& item, HWND owner) {
    const PZV_COLUMNDRAFT before = DraftOf(item);
    PZV_COLUMNDRAFT draft = before;
    if (!pzvColumnSheet(owner, draft, First)) return std::nullopt;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {}, [&] {
        if (draft.style != before.style) GiveStyle(item, draft.style);
        if (draft.format != before.format) pzvStoreInControl(item, "format", draft.format);
    });
    return std::nullopt;
}

std::optional<std::string> DefineStyle(const PZV_ITEM& item, HWND owner) {
    return pzvNamedStyleDialog(owner, DraftOf(item));
}

// ---- What all columns have ----

void ListFormats(const PZV_ITEM& item, IKX_ChoiceList& list) {
    pzvListFormats(item, TypeOf(item), std::string(item.control->value("format")), list);
}
std::string TellSample(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvSampleOf(std::string(item.control->value("format")), TypeOf(item));
}

// It is an expression throughout.
std::string TellProtect(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::string(item.control->expression("protect"));
}

bool HasAccelerator(const PZV_ITEM& item) {
    return !HasStyle<kCheckBoxStyle>(item);
}
bool IsNoCrosstab(const PZV_ITEM& item) {
    return item.painter.style() != PZV_STYLE::CROSSTAB;
}

const PZV_PROPERTY kColumn[] = {
    {"Alignment", 4561},
    {"Height.AutoSize", 4562},
    {"border", 4563},
    {"bitmapname", 4564},
    {"Protect", 4565, {.exists = IsNoCrosstab, .tell = TellProtect}},
    {"Criteria.override_edit", 4566},
    {"Criteria.required", 4567},
    {"RightToLeft", 4568},
    {"Id"},
    {"TabSequence"},
    {"Edit.Name", 4569, {.take = TakeStyleName, .choices = ListStyleNames, .press = DefineStyle}},
    {"EditStyle",
     4570,
     {.tell = TellStyle, .take = TakeStyle, .press = OpenSheet<PZV_COLUMNPAGE::EDITSTYLE>}},
    {"Accelerator", 4560, {.exists = HasAccelerator}},
    {"Format", 4571, {.choices = ListFormats, .press = OpenSheet<PZV_COLUMNPAGE::FORMAT>}},
    {"SampleFormat", 4572, {.tell = TellSample}},
    {"Editmask.UseFormat", 4573, {.exists = HasStyle<kEditMaskStyle>}},
};

// ---- Edit ----

void FollowPassword(const PZV_ITEM& item) {
    pzvStoreInControl(item, "format", item.control->flag("edit.password") ? "*********" : "[general]");
}
bool HasCodeTable(const PZV_ITEM& item) {
    return item.control->flag("edit.codetable");
}
void FollowCodeTable(const PZV_ITEM& item) {
    if (!HasCodeTable(item)) StoreCodeTable(item, "");
}

const PZV_PROPERTY kEdit[] = {
    {"Edit.IMEMode"},
    {"Edit.AutoSelect", 4770},
    {"Edit.Case", 4771},
    {"Edit.DisplayOnly", 4772},
    {"Edit.FocusRectangle", 4773},
    {"Edit.Format", 4774},
    {"Edit.Limit", 4775},
    {"Edit.NilIsNull", 4776},
    {"Edit.Password", 4777, {.follow = FollowPassword}},
    {"Edit.Required", 4778},
    {"Edit.AutoHScroll", 4779},
    {"Edit.AutoVScroll", 4780},
    {"Edit.HScrollBar", 4781},
    {"Edit.VScrollBar", 4782},
    {"Edit.CodeTable", 4783, {.follow = FollowCodeTable}},
    {"Edit.ValidateCode", 4784, {.enabled = HasCodeTable}},
    {"Values", 4785, {.enabled = HasCodeTable}},
};

// ---- Drop-down list, and one with the rows of another object ----

const PZV_PROPERTY kList[] = {
    {"ddlb.AllowEdit", 4815}, {"ddlb.AutoHScroll", 4816}, {"ddlb.Sorted", 4817},
    {"ddlb.Case", 4818},      {"ddlb.NilIsNull", 4819},   {"ddlb.Required", 4820},
    {"ddlb.ShowList", 4821},  {"ddlb.UseAsBorder", 4822}, {"ddlb.VScrollBar", 4823},
    {"ddlb.Limit", 4824},     {"Values", 4825},
};

bool IsTyped(const PZV_ITEM& item) {
    return item.control->flag("ddzv.allowedit");
}

std::string ChildOf(const PZV_ITEM& item) {
    const std::string_view name = item.control->value("ddzv.name");
    return name == "none" ? "" : std::string(name);
}
bool HasChild(const PZV_ITEM& item) {
    return !ChildOf(item).empty();
}

// Fields first, in the order in which they stand, then columns that none of them shows.
void ListChildColumns(const PZV_ITEM& item, IKX_ChoiceList& list) {
    const std::string child = ChildOf(item);
    const PZV_COMPILED object(child.empty() ? nullptr : zveCreateFromLibrary(kxvmLibListGet(), child));
    if (!object) return;
    list.Clear();
    for (const ZVE_BAND& band : zveGetBands(object.get()))
        for (const ZVE_CONTROL* control : band.controls)
            if (control->section == zve::Section::COLUMN || control->section == zve::Section::COMPUTE)
                if (const std::string_view name = object->object.nameOfControl(*control); !name.empty())
                    list.AddItem(name, false);
    for (const ZVE_COLUMN& column : zveGetColumns(object.get()))
        if (!column.name.empty()) list.AddItem(column.name, false);
}

// An object can't drop down from itself.
bool TakeChild(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const auto own = kxvmLibSplitName(item.painter.objectName);
    if (own && own->entry.substr(0, own->entry.find('.')) == value) return false;
    return pzvStore(item, row, value);
}

const PZV_PROPERTY kChild[] = {
    {"ddzv.Name", 4804, {.take = TakeChild}},
    {"ddzv.DisplayColumn", 4805, {.shown = HasChild, .choices = ListChildColumns}},
    {"ddzv.DataColumn", 4806, {.shown = HasChild, .choices = ListChildColumns}},
    {"ddzv.Case", 4790, {.enabled = IsTyped}},
    {"ddzv.AllowEdit", 4791},
    {"ddzv.NilIsNull", 4793},
    {"ddzv.Required", 4794},
    {"ddzv.ShowList", 4795},
    {"ddzv.UseAsBorder", 4796},
    {"ddzv.HScrollBar", 4797},
    {"ddzv.VScrollBar", 4798},
    {"ddzv.HSplitScroll", 4799},
    {"ddzv.AutoHScroll", 4800, {.enabled = IsTyped}},
    {"ddzv.AutoRetrieve", 8323},
    {"ddzv.Limit", 4801, {.enabled = IsTyped}},
    {"ddzv.Lines", 4802},
    {"ddzv.PercentWidth", 4803},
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
    if (on == off || isThird)
        kxsysMessageById(item.painter.app, zvResources(), texts::kCheckBoxValuesNotUnique, KXMSG_WARNING);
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

std::string TellThirdState(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return HasThirdState(item) ? "yes" : "no";
}

const PZV_PROPERTY kCheckBox[] = {
    {"Checkbox.text", 4879, {.follow = FollowStates}},
    {"Checkbox.on", 4880, {.follow = FollowStates}},
    {"Checkbox.off", 4881, {.follow = FollowStates}},
    {"Checkbox.other", 4882, {.follow = FollowStates, .enabled = HasThirdState}},
    {"Checkbox.3D", 4875},
    {"Checkbox.3states", 4876, {.tell = TellThirdState, .follow = FollowStates}},
    {"Checkbox.lefttext", 4877},
    {"Checkbox.scale", 4878},
};

// ---- Radio buttons ----

const PZV_PROPERTY kRadioButtons[] = {
    {"Radiobuttons.3D", 4890},
    {"Radiobuttons.LeftText", 4891},
    {"Radiobuttons.Scale", 4892},
    {"Radiobuttons.Columns", 4893},
    {"Values", 4894},
};

// ---- Edit mask ----

std::string TellType(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvTypeName(TypeOf(item));
}

bool TakeMask(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const std::string mask(ascii::trimmed(value));
    const unsigned problem = mask.empty() ? 0 : pzvMaskProblem(mask, TypeOf(item));
    return problem ? pzvRefuse(item, problem) : pzvStore(item, row, mask);
}

void ListMasks(const PZV_ITEM& item, IKX_ChoiceList& list) {
    std::string items, values;
    for (const std::string_view choice : pzvMaskingOf(TypeOf(item)).choices) {
        items += (items.empty() ? "" : "|") + std::string(choice);
        values += (values.empty() ? "" : "|") + std::string(pzvMaskIn(choice));
    }
    list.AddItem("Style=EditMenu\tItems=" + items + "\tValues=" + values, false);
}

// "lowest~highest"
struct SpinRange {
    std::string lowest, highest;
};
SpinRange RangeOf(const PZV_ITEM& item) {
    const std::string range(item.control->value("editmask.spinrange"));
    const std::size_t end = range.find('~');
    if (end == range.npos) return {range, ""};
    return {range.substr(0, end), range.substr(std::min(range.find_first_not_of('~', end), range.size()))};
}
bool StoreRange(const PZV_ITEM& item, const SpinRange& range) {
    const bool isEmpty = range.lowest.empty() && range.highest.empty();
    pzvStoreInControl(item, "editmask.spinrange", isEmpty ? "" : range.lowest + "~" + range.highest);
    return true;
}
std::string TellLowest(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return RangeOf(item).lowest;
}
std::string TellHighest(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return RangeOf(item).highest;
}
bool TakeLowest(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return value.find('~') == value.npos && StoreRange(item, {value, RangeOf(item).highest});
}
bool TakeHighest(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return value.find('~') == value.npos && StoreRange(item, {RangeOf(item).lowest, value});
}

void OfferLimits(const PZV_ITEM& item, IKX_ChoiceList& list) {
    switch (pzvFormatKindOf(TypeOf(item))) {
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
    {"Editmask.Mask", 4852, {.take = TakeMask, .choices = ListMasks}},
    {"Editmask.Autoskip", 4850},
    {"Editmask.FocusRectangle", 4851},
    {"Editmask.Type", 4853, {.tell = TellType}},
    {"Editmask.ReadOnly", 4854, {.shown = Spins}},
    {"Editmask.Required", 4855},
    {"Editmask.UseFormat", 4856},
    {"Editmask.Spin", 4859},
    {"Editmask.Codetable", 4857, {.shown = Spins}},
    {"Values", 4858, {.enabled = SpinsThroughTable}},
    {"Editmask.SpinIncr", 4860, {.shown = SpinsThroughRange}},
    {"Editmask.SpinRange"},
    {"SpinMin",
     4862,
     {.tell = TellLowest, .take = TakeLowest, .shown = SpinsThroughRange, .choices = OfferLimits}},
    {"SpinMax",
     4863,
     {.tell = TellHighest, .take = TakeHighest, .shown = SpinsThroughRange, .choices = OfferLimits}},
};

}  // namespace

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
