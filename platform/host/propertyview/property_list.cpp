#include "host/propertyview/property_list.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace host {
namespace {

// Most rows have no place of their own: they follow those that do.
int PlaceInGroup(const std::shared_ptr<PropertyEntry>& entry) {
    const int order = entry->field().order;
    return order == 0 ? std::numeric_limits<int>::max() : order;
}

// A divider without rows below it divides nothing.
void DropIdleDividers(std::vector<EntryPointer>& entries) {
    bool hasRows = false;
    for (auto entry = entries.end(); entry != entries.begin();) {
        --entry;
        const bool isDivider = (*entry)->kind() == PropertyEntry::Kind::Divider;
        if (isDivider && !hasRows) entry = entries.erase(entry);
        hasRows = !isDivider;
    }
}

}  // namespace

void ListNews::hold(bool hold) {
    held_ = hold;
    if (!held_ && std::exchange(waiting_, false)) tellRows();
}

void ListNews::tellRows() {
    if (held_)
        waiting_ = true;
    else if (watcher_)
        watcher_->rowsChanged();
}

void ListNews::tellEntry(const PropertyEntry& entry) {
    if (held_)
        waiting_ = true;
    else if (watcher_)
        watcher_->entryChanged(entry);
}

PropertyEntry::PropertyEntry(std::shared_ptr<ListNews> news, std::string name, std::string_view descriptor,
                             Kind kind)
    : news_(std::move(news)), name_(std::move(name)), field_(ReadDescriptor(descriptor)), kind_(kind) {}

std::string PropertyEntry::GetValue() {
    refresh();
    return value_;
}

void PropertyEntry::SetValue(std::string_view value) {
    refresh();
    if (!mixed_ && value_ == value) return;
    value_ = value;
    mixed_ = false;
    news_->tellEntry(*this);
}

void PropertyEntry::SwitchOn(bool on) {
    if (std::exchange(on_, on) != on) news_->tellRows();
}

void PropertyEntry::Enable(bool enable) {
    if (std::exchange(enabled_, enable) != enable) news_->tellEntry(*this);
}

void PropertyEntry::Clear() {
    field_.choices.clear();
    news_->tellEntry(*this);
}

void PropertyEntry::AddItem(std::string_view item, bool current) {
    const std::size_t tab = item.find('\t');
    if (item.starts_with("Style=")) {
        const Descriptor menu = ReadDescriptor(item);
        field_.kind = menu.kind;
        field_.choices = menu.choices;
        field_.withDate = menu.withDate;
        field_.withTime = menu.withTime;
    } else {
        FieldChoice choice{std::string(item.substr(0, tab)),
                           std::string(tab == item.npos ? item : item.substr(tab + 1))};
        if (std::ranges::find(field_.choices, choice) == field_.choices.end())
            field_.choices.push_back(std::move(choice));
        if (field_.sorted) std::ranges::stable_sort(field_.choices, {}, &FieldChoice::label);
        if (current) SelectItem(item.substr(0, tab));
    }
    news_->tellEntry(*this);
}

void PropertyEntry::RemoveItem(std::string_view label) {
    std::erase_if(field_.choices, [label](const FieldChoice& choice) { return choice.label == label; });
    news_->tellEntry(*this);
}

void PropertyEntry::SelectItem(std::string_view label) {
    const auto found = std::ranges::find(field_.choices, label, &FieldChoice::label);
    if (found != field_.choices.end()) SetValue(std::string(found->value));
}

std::string PropertyEntry::label() const {
    if (!field_.label.empty() || kind_ == Kind::Divider) return field_.label;
    return name_.substr(name_.rfind('.') + 1);
}

bool PropertyEntry::isMixed() {
    refresh();
    return mixed_;
}

bool PropertyEntry::hasExpression() {
    refresh();
    return !expression_.empty();
}

bool PropertyEntry::canEditExpression() const {
    if (!enabled_ || !field_.takesExpression) return false;
    const auto* editor = properties_.empty()
                             ? nullptr
                             : dynamic_cast<const IKX_VariableExprHandler*>(properties_.front().get());
    return !editor || editor->CanEditExpression();
}

const std::string& PropertyEntry::expression() {
    refresh();
    return expression_;
}

void PropertyEntry::bind(Properties properties) {
    properties_ = std::move(properties);
    outdated_ = true;
    // A property that was never read couldn't tell what it was before a change.
    refresh();
}

void PropertyEntry::outdate() {
    outdated_ = true;
    news_->tellEntry(*this);
}

void PropertyEntry::showExpression(std::string expression) {
    expression_ = std::move(expression);
    news_->tellEntry(*this);
}

void PropertyEntry::refresh() {
    if (!std::exchange(outdated_, false)) return;
    mixed_ = false;
    readable_ = true;
    std::string first, expression;
    for (const auto& property : properties_) {
        std::string value;
        const HRESULT read = property->GetValue(&value);
        readable_ = !FAILED(read) && readable_;
        if (property == properties_.front()) first = value;
        mixed_ = mixed_ || read == S_FALSE || value != first;
        if (field_.takesExpression && expression.empty()) property->GetExpression(&expression);
    }
    value_ = mixed_ ? std::string() : std::move(first);
    expression_ = std::move(expression);
}

void PropertyList::ShowGroup(std::string_view group, bool show) {
    if (show)
        hiddenGroups_.erase(std::string(group));
    else
        hiddenGroups_.emplace(group);
    news_->tellRows();
}

void PropertyList::putLast(EntryPointer entry) {
    byName_.try_emplace(Folded(entry->GetName()), entry);
    entries_.push_back(std::move(entry));
}

void PropertyList::replace(EntryPointer entry) {
    const auto known = byName_.find(Folded(entry->GetName()));
    if (known == byName_.end()) return putLast(std::move(entry));
    *std::ranges::find(entries_, known->second) = entry;
    known->second = std::move(entry);
}

EntryPointer PropertyList::make(std::string_view name, std::string_view descriptor, Place place) {
    const std::string text(name);
    auto entry = std::make_shared<PropertyEntry>(news_, text, descriptor, PropertyEntry::Kind::Row);
    const Descriptor& field = entry->field();
    if (field.divider)
        (this->*place)(std::make_shared<PropertyEntry>(
            news_, text + "_divider",
            "Group=" + field.group + "\tOrder=" + std::to_string(field.order) + "\tLabel=" + *field.divider,
            PropertyEntry::Kind::Divider));
    (this->*place)(entry);
    news_->tellRows();
    return entry;
}

EntryPointer PropertyList::append(std::string_view name, std::string_view descriptor) {
    return make(name, descriptor, &PropertyList::putLast);
}

std::shared_ptr<IKX_PropertyEntry> PropertyList::AddEntry(std::string_view name,
                                                          std::string_view descriptor) {
    return make(name, descriptor, &PropertyList::replace);
}

void PropertyList::RemoveEntry(const std::shared_ptr<IKX_PropertyEntry>& entry) {
    const auto found = std::ranges::find(entries_, entry);
    if (found == entries_.end()) return;
    std::erase_if(byName_, [&entry](const auto& known) { return known.second == entry; });
    entries_.erase(found);
    news_->tellRows();
}

bool PropertyList::holds(const PropertyEntry& entry) const {
    return std::ranges::find(entries_, &entry, &EntryPointer::get) != entries_.end();
}

EntryPointer PropertyList::find(std::string_view name) const {
    const auto found = byName_.find(Folded(name));
    return found == byName_.end() ? nullptr : found->second;
}

std::shared_ptr<IKX_PropertyEntry> PropertyList::FindEntry(std::string_view name) const {
    return find(name);
}

std::vector<PropertyList::Group> PropertyList::groups() const {
    std::vector<Group> groups;
    for (const EntryPointer& entry : entries_) {
        const std::string& name = entry->field().group;
        if (!entry->isSeen() || hiddenGroups_.contains(name)) continue;
        auto group = std::ranges::find(groups, name, &Group::name);
        if (group == groups.end()) group = groups.insert(groups.end(), Group{name, {}});
        group->entries.push_back(entry);
    }
    for (Group& group : groups) {
        std::ranges::stable_sort(group.entries, {}, PlaceInGroup);
        DropIdleDividers(group.entries);
    }
    std::erase_if(groups, [](const Group& group) { return group.entries.empty(); });
    return groups;
}

}  // namespace host
