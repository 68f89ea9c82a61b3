#include "control/output/page_script.h"

#include <algorithm>

#include "control/output/client_expression.h"
#include "control/output/html_markup.h"
#include "control/webscript/script_file.h"
#include "engine/format/display_format.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/tab_stop.h"

namespace control {
namespace {

bool IsSimple(std::string_view format) {
    const std::size_t point = std::min(format.find('.'), format.size());
    const std::string_view decimals = format.substr(std::min(point + 1, format.size()));
    const std::size_t optional = std::min(decimals.find_first_not_of('0'), decimals.size());
    return !format.empty() && format.substr(0, point).find_first_not_of("#0,") == std::string_view::npos &&
           decimals.substr(optional).find_first_not_of('#') == std::string_view::npos;
}

std::string PlaceText(long row, std::string_view kind, int number) {
    return " data-row=\"" + std::to_string(row) + "\" data-" + std::string(kind) + "=\"" +
           std::to_string(number) + '"';
}

std::string AsFunction(const std::string& script) {
    return "function (v, typed) { return " + script + "; }";
}

bool IsDisplayOnly(const Item& item) {
    return item.editStyle & kEditStyle && item.editStyle & zve::EDIT_DISPLAY_ONLY;
}

}  // namespace

PageScript::PageScript(Report& report, const ZVE_HTMLSETTINGS& settings)
    : report_(report), settings_(settings) {
    name_ = settings.objectName.value.empty() ? "zevoform" : settings.objectName.value;
    isWanted_ = zveGetObjectSettings(report.object.get()).html && settings.generateJavaScript.number(1) != 0;
    validates_ = settings.clientValidation.number(1) != 0;
    computes_ = settings.clientComputedFields.number(1) != 0;
    formats_ = settings.clientFormatting.number() != 0;
    tells_ = settings.clientEvents.number(1) != 0;
    isScriptable_ = settings.clientScriptable.number() != 0;
    for (const Item& item : report.plan.detail.items)
        if (zve::isTabStop(item.tabSequence)) order_.insert(item.tabSequence);
    for (Item& item : report.plan.detail.items)
        if (item.column > 0 && !item.hidesText && item.in(1).visible &&
            item.control().expression("visible").empty())
            shown_.insert(item.column);
}

std::string PageScript::functions() const {
    const std::string base(settings_.resourceBase.value);
    const std::string folder = base.empty() || base.ends_with('/') ? base : base + '/';
    std::string text;
    for (const ZVE_ATTR* file : {&settings_.commonJsFile, &settings_.dateJsFile, &settings_.numberJsFile,
                                 &settings_.stringJsFile, &settings_.userJsFile})
        if (!file->value.empty())
            text += "<script src=\"" + EscapedMarkup(folder + std::string(file->value)) + "\"></script>\n";
    const ZVE_JSOPTIONS options{.commonFunctions = settings_.commonJsFile.value.empty(),
                                .datetimeFunctions = isScriptable_ && settings_.dateJsFile.value.empty(),
                                .numberFunctions = settings_.numberJsFile.value.empty(),
                                .stringFunctions = settings_.stringJsFile.value.empty(),
                                .clientEvents = tells_,
                                .clientScripts = isScriptable_,
                                .entries = true};
    return text + "<script>\n" + zveJSFunctions(options) + "</script>\n";
}

bool PageScript::takesEntries(const Placed& cell) const {
    const Item& item = *cell.item;
    // What says something else than its value, or does so in several lines, isn't typed here.
    return isWanted_ && cell.band == &report_.plan.detail && item.column > 0 && item.tabSequence > 0 &&
           cell.row > 0 && !item.codes && !item.hidesText && !item.hidesRepeats && !item.showsPicture &&
           !(item.editStyle & kEditMaskStyle) && !IsDisplayOnly(item) &&
           !cell.item->in(cell.row).isProtected && cell.look.text.find('\n') == std::string::npos;
}

// The rows follow each other, each in the order in which the keyboard goes through it.
long PageScript::tabIndex(const Placed& cell) const {
    if (cell.item->tabSequence == kNoTabStop) return -1;
    const auto place = std::distance(order_.begin(), order_.find(cell.item->tabSequence));
    return settings_.tabIndexBase.number() + (cell.row - 1) * static_cast<long>(order_.size()) + place + 1;
}

std::string PageScript::entry(const Placed& cell) {
    entered_.try_emplace(cell.item->column, cell.item->control().value("format"));
    rows_.insert(cell.row);
    // Browsers know what a day is, and let people choose one.
    const zve::Value value =
        report_.placement.value({zve::Reference::Kind::Column, cell.item->column}, cell.row);
    const bool isDate = report_.rows->column(cell.item->column).type() == zve::Type::Date;
    return "<input" + std::string(isDate ? " type=\"date\"" : "") +
           PlaceText(cell.row, "column", cell.item->column) + " tabindex=\"" +
           std::to_string(tabIndex(cell)) + "\" value=\"" +
           EscapedMarkup(isDate ? zve::plainText(value) : cell.look.text) +
           "\" style=\"width:100%;box-sizing:border-box;border:1px solid gray;border-radius:4px;"
           "font:inherit;color:inherit;background:none;text-align:inherit\">";
}

std::string PageScript::mark(const Placed& cell) {
    if (!isWanted_ || !computes_ || cell.item->kind != ZVE_CONTROLKIND::COMPUTE ||
        cell.band != &report_.plan.detail)
        return {};
    const auto [found, isNew] = fields_.try_emplace(cell.item);
    if (isNew) found->second = fieldOf(*cell.item);
    return found->second ? PlaceText(cell.row, "field", found->second->number) : "";
}

std::optional<PageScript::Field> PageScript::fieldOf(Item& item) {
    const Html& html = item.in(1).html;
    if (html.isHtml || !html.link.empty() || !html.appended.empty()) return std::nullopt;  // more than a text
    const std::string format(item.control().value("format"));
    if (!format.empty() && format != "[general]" && !IsSimple(format)) return std::nullopt;
    const auto script = ScriptOf(item.control().value("expression"), *report_.object, shown_);
    return script ? std::optional(Field{*script, format, fieldCount_++}) : std::nullopt;
}

std::string PageScript::columns() const {
    std::string text;
    for (const ZVE_COLUMN& column : zveGetColumns(report_.object.get())) {
        const auto entered = entered_.find(column.number);
        if (entered == entered_.end()) continue;
        const bool isNumber = zve::isNumeric(static_cast<zve::Type>(column.type));
        text += std::to_string(column.number) + ": {name: " + ScriptText(column.name) +
                ", isNumber: " + (isNumber ? "true" : "false");
        if (isNumber && entered->second.find('%') != std::string::npos) text += ", isShare: true";
        if (formats_ && isNumber && IsSimple(entered->second))
            text += ", format: " + ScriptText(entered->second);
        if (const auto rule = ScriptOf(column.validation, *report_.object, shown_))
            text += ",\n    rule: " + AsFunction(*rule);
        if (const auto message = ScriptOf(column.validationMessage, *report_.object, shown_))
            text += ",\n    message: " + AsFunction(*message);
        text += "},\n";
    }
    return text;
}

std::string PageScript::fields() const {
    std::vector<std::string> texts(static_cast<std::size_t>(fieldCount_));
    for (const auto& [item, field] : fields_)
        if (field)
            texts[static_cast<std::size_t>(field->number)] =
                "{format: " + ScriptText(field->format) + ", value: " + AsFunction(field->value) + "},\n";
    std::string text;
    for (const std::string& each : texts) text += each;
    return text;
}

bool PageScript::write(std::string& out, const GoesOn& goesOn) {
    const std::string table = "document.getElementById(" + ScriptText(name_) + ")";
    out += "<script>\n";
    if (!rows_.empty()) {
        const zve::FormatSettings& country = zve::formatSettings();
        out += "ZV.point = " + ScriptText({&country.decimalPoint, 1}) +
               ";\nZV.thousands = " + ScriptText({&country.thousandsSeparator, 1}) + ";\n";
        out += "ZV.takeEntries(" + table + ", {validates: " + (validates_ ? "true" : "false") +
               ", columns: {\n" + columns() + "}, fields: [\n" + fields() + "], rows: {\n";
        for (const long row : rows_) {
            out += std::to_string(row) + ": {";
            for (const int column : shown_)
                out += std::to_string(column) + ": " +
                       ScriptValue(report_.placement.value({zve::Reference::Kind::Column, column}, row)) +
                       ", ";
            out += "},\n";
            if (!goesOn(row, report_.rows->count())) return false;
        }
        out += "}});\n";
    }
    if (tells_) out += "ZV.handleEvents(" + table + ", " + ScriptText(name_) + ");\n";
    out += "</script>\n";
    return true;
}

}  // namespace control
