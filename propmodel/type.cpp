#include "propmodel/type.h"

#include <algorithm>

#include "dialogs/columns/expression.h"
#include "engine/property/letter_case.h"
#include "resources/resources.h"

std::optional<PZV_ITEM> PZV_VARIABLE::item() const {
    const auto source = type_->source();
    return source ? source->find(row_.subject) : std::nullopt;
}

HRESULT PZV_VARIABLE::GetValue(std::string* value) {
    const std::optional<PZV_ITEM> found = item();
    if (!found) return E_FAIL;
    *value = pzvTellValue(*found, *row_.property);
    return S_OK;
}

HRESULT PZV_VARIABLE::GetExpression(std::string* expression) {
    const std::optional<PZV_ITEM> found = item();
    std::string told = found ? pzvTellExpression(*found, *row_.property) : std::string();
    if (told.empty()) return E_FAIL;
    *expression = std::move(told);
    return S_OK;
}

HRESULT PZV_VARIABLE::SetValue(std::string_view value) {
    const auto source = type_->source();
    const std::optional<PZV_ITEM> found = item();
    const auto take = [&] { return pzvTakeValue(*found, *row_.property, std::string(value)); };
    return found && source->write(take) ? S_OK : E_FAIL;
}

HRESULT PZV_VARIABLE::SetExpression(const std::optional<std::string>& expression) {
    const std::optional<PZV_ITEM> found = item();
    return found && pzvTakeExpression(*found, *row_.property, expression.value_or("")) ? S_OK : E_FAIL;
}

std::optional<std::string> PZV_VARIABLE::QueryProperty(std::string_view name) const {
    if (name != "kx_format") return std::nullopt;
    return row_->descriptor ? LoadString(zvResources(), row_->descriptor) : "none";
}

bool PZV_VARIABLE::EditExpression(bool fresh) {
    const std::optional<PZV_ITEM> found = item();
    if (!found) return false;
    const std::optional<std::string> edited =
        pzvExpressionDialog(found->painter, found->painter.documentWindow,
                            {.text = fresh ? std::string() : pzvTellExpression(*found, *row_.property),
                             .title = pzvPathOf(*found) + "." + std::string(row_->name),
                             .mayBeEmpty = true});
    return edited && !FAILED(SetExpression(edited));
}

void PZV_VARIABLE::tellChange() {
    for (const auto& [variable, callback] : PZV_TYPE::Listeners(type_->listeners()))
        if (variable == this) callback->OnValueChanged(*this);
}

void PZV_VARIABLE::Advise(IMT_VariableCallback* callback) {
    type_->listeners().emplace_back(this, callback);
}

void PZV_VARIABLE::Unadvise(IMT_VariableCallback* callback) {
    std::erase(type_->listeners(), std::pair<const PZV_VARIABLE*, IMT_VariableCallback*>(this, callback));
}

PZV_TYPE::PZV_TYPE(const std::shared_ptr<PZV_ITEMSOURCE>& source, const PZV_SUBJECT& subject,
                   const std::vector<PZV_ROW>& rows)
    : source_(source), subject_(subject) {
    variables_.reserve(rows.size());
    for (const PZV_ROW& row : rows) variables_.emplace_back(*this, row);
}

std::string PZV_TYPE::GetName() const {
    const auto source = source_.lock();
    const std::optional<PZV_ITEM> item = source ? source->find(subject_) : std::nullopt;
    const std::string name = item ? pzvPathOf(*item) : std::string();
    return name.empty() ? "Untitled" : name == "zevoform" ? "Zevoform" : name;
}

std::optional<std::string> PZV_TYPE::QueryProperty(std::string_view name) const {
    const std::shared_ptr<PZV_ITEMSOURCE> source = source_.lock();
    const std::optional<PZV_ITEM> item = source ? source->find(subject_) : std::nullopt;
    return name == "kx_help" && item ? std::optional(pzvTypeName(*item)) : std::nullopt;
}

std::shared_ptr<IMT_VariableQuery> PZV_TYPE::GetVariable(std::string_view name) const {
    for (std::size_t i = 0; i < variables_.size(); ++i) {
        PZV_VARIABLE& variable = variables_[(next_ + i) % variables_.size()];
        if (!zve::sameName(variable.row()->name, name)) continue;
        next_ += i + 1;
        return {shared_from_this(), &variable};
    }
    return nullptr;
}

std::vector<std::shared_ptr<IMT_VariableQuery>> PZV_TYPE::EnumVariables() const {
    std::vector<std::shared_ptr<IMT_VariableQuery>> variables;
    for (PZV_VARIABLE& variable : variables_) variables.emplace_back(shared_from_this(), &variable);
    return variables;
}

bool PZV_TYPE::has(const std::vector<PZV_ROW>& rows) const {
    return std::ranges::equal(variables_, rows, {}, &PZV_VARIABLE::row);
}
