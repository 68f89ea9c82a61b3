#include "propmodel/type.h"

#include <algorithm>

#include "dialogs/columns/expression.h"
#include "engine/property/letter_case.h"
#include "resources/resources.h"
#include "resources/texts.h"

std::optional<PZV_ITEM> PZV_VARIABLE::item() const {
    const auto source = type_->source();
    return source ? source->find(row_.subject) : std::nullopt;
}

std::vector<PZV_ITEM> PZV_VARIABLE::items() const {
    std::vector<PZV_ITEM> items;
    const auto source = type_->source();
    if (type_->subjects().size() == 1) {
        if (const std::optional<PZV_ITEM> only = item()) items.push_back(*only);
        return items;
    }
    for (const PZV_SUBJECT& subject : type_->subjects()) {
        const std::optional<PZV_ITEM> found = source ? source->find(subject) : std::nullopt;
        if (!found) return {};
        items.push_back(*found);
    }
    return items;
}

HRESULT PZV_VARIABLE::GetValue(std::string* value) {
    const std::vector<PZV_ITEM> found = items();
    if (found.empty()) return E_FAIL;
    std::string told = pzvTellValue(found.front(), *row_.property);
    for (std::size_t i = 1; i < found.size(); ++i)
        if (pzvTellValue(found[i], *row_.property) != told) return S_FALSE;
    *value = std::move(told);
    return S_OK;
}

namespace {

// Of several the first one that has an expression; null for none.
const PZV_ITEM* WithExpression(const std::vector<PZV_ITEM>& items, const PZV_PROPERTY& row) {
    const auto found = std::ranges::find_if(
        items, [&row](const PZV_ITEM& each) { return !pzvTellExpression(each, row).empty(); });
    return found == items.end() ? nullptr : &*found;
}

}  // namespace

HRESULT PZV_VARIABLE::GetExpression(std::string* expression) {
    const std::vector<PZV_ITEM> found = items();
    const PZV_ITEM* shown = WithExpression(found, *row_.property);
    if (!shown) return E_FAIL;
    *expression = pzvTellExpression(*shown, *row_.property);
    return S_OK;
}

std::shared_ptr<IMT_TypeQuery> PZV_VARIABLE::GetType() const {
    return type_->shared_from_this();
}

bool PZV_VARIABLE::isStillOf(const PZV_ITEM& item) const {
    const std::vector<const PZV_PROPERTY*> properties = pzvPropertiesOf(item);
    return std::ranges::find(properties, row_.property) != properties.end();
}

// One step for all objects; they are told of together.
template <class Take>
bool PZV_VARIABLE::changeAll(const Take& take) {
    const std::vector<PZV_ITEM> found = items();
    const auto isCurrent = [this](const PZV_ITEM& each) { return isStillOf(each); };
    if (found.empty() || !std::ranges::all_of(found, isCurrent)) return false;
    bool accepted = true;
    pzvEdit(found.front().painter, PZVSTEP_CHANGE, {}, [&] {
        for (const PZV_ITEM& each : found) accepted = take(each) && accepted;
    });
    return accepted;
}

HRESULT PZV_VARIABLE::SetValue(std::string_view value) {
    const auto source = type_->source();
    const std::string text(value);
    // A name belongs to one of them.
    if (row_->property == zve::PropertyId("name") && type_->subjects().size() > 1) {
        if (const std::optional<PZV_ITEM> first = item()) pzvRefuse(*first, texts::kNameNotValid, text);
        return E_FAIL;
    }
    const auto change = [&] {
        return changeAll([&](const PZV_ITEM& each) { return pzvSetValue(each, *row_.property, text); });
    };
    return source && source->write(change) ? S_OK : E_FAIL;
}

HRESULT PZV_VARIABLE::SetExpression(const std::optional<std::string>& expression) {
    const auto take = [&](const PZV_ITEM& each) {
        return pzvSetExpression(each, *row_.property, expression.value_or(""));
    };
    return changeAll(take) ? S_OK : E_FAIL;
}

std::optional<std::string> PZV_VARIABLE::QueryProperty(std::string_view name) const {
    if (!zve::sameName(name, "kx_format")) return std::nullopt;
    return pzvFormatOf(*row_.property);
}

bool PZV_VARIABLE::EditExpression(bool fresh) {
    const std::vector<PZV_ITEM> found = items();
    if (found.empty()) return false;
    const PZV_ITEM* withExpression = WithExpression(found, *row_.property);
    const PZV_ITEM& shown = withExpression ? *withExpression : found.front();
    const std::string former = pzvTellExpression(shown, *row_.property);
    const std::optional<std::string> edited =
        pzvExpressionDialog(shown.painter, shown.painter.documentWindow,
                            {.text = fresh ? std::string() : former,
                             .title = pzvPathOf(shown) + "." + std::string(row_->name),
                             .mayBeEmpty = true});
    // Who only looked at one of several leaves the others theirs.
    return edited && *edited != former && !FAILED(SetExpression(edited));
}

void PZV_VARIABLE::tellChange() {
    // One that is told may end another.
    PZV_TYPE::Listeners& listeners = type_->listeners();
    for (const auto& listener : PZV_TYPE::Listeners(listeners))
        if (listener.first == this && std::ranges::find(listeners, listener) != listeners.end())
            listener.second->OnValueChanged(*this);
}

void PZV_VARIABLE::Advise(IMT_VariableCallback* callback) {
    type_->listeners().emplace_back(this, callback);
}

void PZV_VARIABLE::Unadvise(IMT_VariableCallback* callback) {
    std::erase(type_->listeners(), std::pair<const PZV_VARIABLE*, IMT_VariableCallback*>(this, callback));
}

PZV_TYPE::PZV_TYPE(const std::shared_ptr<PZV_ITEMSOURCE>& source, std::vector<PZV_SUBJECT> subjects,
                   const std::vector<PZV_ROW>& rows)
    : source_(source), subjects_(std::move(subjects)) {
    variables_.reserve(rows.size());
    for (const PZV_ROW& row : rows) variables_.emplace_back(*this, row);
}

std::string PZV_TYPE::GetName() const {
    const auto source = source_.lock();
    const std::optional<PZV_ITEM> item = source ? source->find(subjects_.front()) : std::nullopt;
    const std::string name = item ? pzvPathOf(*item) : std::string();
    return name.empty() ? "Untitled" : name == "zevoform" ? "Zevoform" : name;
}

std::optional<std::string> PZV_TYPE::QueryProperty(std::string_view name) const {
    const std::shared_ptr<PZV_ITEMSOURCE> source = source_.lock();
    const std::optional<PZV_ITEM> item = source ? source->find(subjects_.front()) : std::nullopt;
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
    return std::ranges::equal(
        variables_, rows, {}, [](const PZV_VARIABLE& variable) { return variable.row().property; },
        &PZV_ROW::property);
}
