#include "host/propertyview/selection.h"

#include <algorithm>
#include <utility>

#include "host/frame/status_bar.h"
#include "scope/raised.h"

namespace host {
namespace {

// A name belongs to one object.
constexpr std::string_view kNameProperty = "name";

std::string DescriptorOf(const IMT_VariableQuery& property) {
    const auto* set = dynamic_cast<const IKX_PropertySet*>(&property);
    return set ? set->QueryProperty("kx_format").value_or("none") : "none";
}

// The property of every object; nothing when one of them has no such row.
PropertyEntry::Properties Gather(const KX_TYPELIST& types, const std::shared_ptr<IMT_VariableQuery>& first,
                                 const std::string& descriptor, const Descriptor& field) {
    PropertyEntry::Properties properties{first};
    for (std::size_t i = 1; i < types.size(); ++i) {
        auto property = types[i]->GetVariable(first->GetName());
        if (!property) return {};
        if (const std::string otherText = DescriptorOf(*property); otherText != descriptor) {
            const Descriptor other = ReadDescriptor(otherText);
            if (other.hidden || other.kind != field.kind || other.group != field.group ||
                other.choices != field.choices)
                return {};
        }
        properties.push_back(std::move(property));
    }
    return properties;
}

// What one edit does to objects, and what their owner does because of it, is undone at once.
class UndoGroup {
  public:
    UndoGroup(const KXServiceRegistry& registry, const std::string& name)
        : stack_(registry.QueryService<IKX_UndoStack>()) {
        if (stack_) stack_->BeginGroup(name);
    }
    ~UndoGroup() {
        if (stack_) stack_->EndGroup();
    }
    UndoGroup(const UndoGroup&) = delete;
    UndoGroup& operator=(const UndoGroup&) = delete;

  private:
    std::shared_ptr<IKX_UndoStack> stack_;
};

}  // namespace

Selection::Selection(std::shared_ptr<KXServiceRegistry> registry, KX_TYPELIST types, IKX_Subscriber* view)
    : registry_(std::move(registry)), types_(std::move(types)) {
    std::erase(types_, nullptr);
    if (types_.empty()) return;
    for (const auto& type : types_) objects_ += type->CountObjects();
    addProperties();
    askForFurtherRows(view);
}

Selection::~Selection() {
    for (const auto& [property, entry] : entries_)
        if (auto* notify = dynamic_cast<IMT_Notify*>(property)) notify->Unadvise(this);
}

std::string Selection::title() const {
    if (types_.empty()) return {};
    return objects_ == 1 ? types_.front()->GetName() : std::to_string(objects_) + " objects";
}

void Selection::addProperties() {
    for (const auto& property : types_.front()->EnumVariables()) {
        const std::string name = property->GetName();
        if (objects_ > 1 && Folded(name) == kNameProperty) continue;
        const std::string descriptor = DescriptorOf(*property);
        const Descriptor field = ReadDescriptor(descriptor);
        if (field.hidden) continue;
        auto properties = Gather(types_, property, descriptor, field);
        if (properties.empty()) continue;
        const EntryPointer entry = list_->append(name, descriptor);
        entry->bind(std::move(properties));
        for (const auto& each : entry->properties()) {
            entries_.emplace_back(each.get(), entry);
            if (auto* notify = dynamic_cast<IMT_Notify*>(each.get())) notify->Advise(this);
        }
    }
}

void Selection::askForFurtherRows(IKX_Subscriber* view) {
    const auto publisher = registry_->QueryService<IKX_Publisher>();
    if (!publisher) return;
    KX_LISTREQUEST request{types_, list_, {}};
    publisher->Publish(view, KXPL_LIST, reinterpret_cast<WPARAM>(&request), 0);
    callback_ = request.callback;
    showAddedExpressions();
}

void Selection::showAddedExpressions() {
    const auto callback = callback_.lock();
    if (!callback) return;
    for (const EntryPointer& entry : std::vector(list_->entries()))
        if (entry->properties().empty() && entry->field().takesExpression)
            entry->showExpression(callback->OnComputeEdit(entry).value_or(""));
}

void Selection::OnValueChanged(IMT_VariableQuery& property) {
    const auto found = std::ranges::find(entries_, &property, [](const auto& known) { return known.first; });
    if (found == entries_.end()) return;
    const EntryPointer entry = found->second;
    entry->outdate();
    if (changing_) return;
    // The owner may answer with another selection.
    const auto alive = weak_from_this().lock();
    tellOwner(entry);
    if (types_.size() == 1) outdateProperties();
}

void Selection::tellOwner(const EntryPointer& entry) {
    const auto callback = callback_.lock();
    if (!callback) return;
    const scope::Raised changing(changing_);
    callback->OnEntryChanged(entry);
}

// One property may change others without a word about them.
void Selection::outdateProperties() {
    for (const EntryPointer& entry : std::vector(list_->entries()))
        if (!entry->properties().empty()) entry->outdate();
}

bool Selection::writeProperties(const PropertyEntry& entry, const std::string& value) {
    const unsigned spoken = CountStatusMessages();
    // Another selection may come while the values are written.
    const PropertyEntry::Properties properties = entry.properties();
    const scope::Raised changing(changing_);
    // Else the row would read all objects again for each of them.
    list_->HoldRedraw(true);
    bool accepted = true;
    for (const auto& property : properties) {
        auto* target = dynamic_cast<IMT_VariableModify*>(property.get());
        accepted = target && !FAILED(target->SetValue(value)) && accepted;
    }
    list_->HoldRedraw(false);
    if (!accepted && CountStatusMessages() == spoken)
        ShowStatusMessage(entry.label() + " does not take this value.", KXMSG_ERROR);
    return accepted;
}

bool Selection::setValue(const EntryPointer& entry, const std::string& value) {
    const UndoGroup group(*registry_, entry->label());
    const unsigned spoken = CountStatusMessages();
    // Properties know what to undo from when they were read last.
    entry->GetValue();
    if (!entry->properties().empty()) {
        const bool accepted = writeProperties(*entry, value);
        outdateProperties();
        if (!accepted) return false;
    } else {
        entry->SetValue(value);
    }
    tellOwner(entry);
    outdateProperties();
    // An earlier refusal is settled.
    if (CountStatusMessages() == spoken) ShowStatusMessage("Ready", KXMSG_PLAIN);
    return true;
}

void Selection::setValues(const std::vector<EntryChange>& changes) {
    if (changes.empty()) return;
    const UndoGroup group(*registry_, changes.front().first->field().group);
    for (const auto& [entry, value] : changes)
        if (list_->holds(*entry)) setValue(entry, value);
}

// The one whose expression the row shows is edited, the others get the same.
void Selection::editPropertyExpression(PropertyEntry& entry) {
    const UndoGroup group(*registry_, entry.label());
    const PropertyEntry::Properties properties = entry.properties();
    std::string expression;
    const auto says = [&expression](const auto& property) {
        return !FAILED(property->GetExpression(&expression)) && !expression.empty();
    };
    const auto sayer = std::ranges::find_if(properties, says);
    const auto& edited = sayer == properties.end() ? properties.front() : *sayer;
    auto* editor = dynamic_cast<IKX_VariableExprHandler*>(edited.get());
    if (!editor || !editor->EditExpression(false)) return;
    const bool set = says(edited);
    for (const auto& other : properties)
        if (auto* target = dynamic_cast<IMT_VariableModify*>(other.get()); target && other != edited)
            target->SetExpression(set ? std::optional(expression) : std::nullopt);
    outdateProperties();
}

void Selection::editExpression(const EntryPointer& entry) {
    if (!entry->properties().empty()) {
        editPropertyExpression(*entry);
    } else if (const auto callback = callback_.lock()) {
        callback->ForwardNotify(entry);
        entry->showExpression(callback->OnComputeEdit(entry).value_or(""));
    }
}

void Selection::pressButton(const EntryPointer& entry, KX_ENTRYBUTTON& button) {
    if (const auto callback = callback_.lock()) callback->ForwardButton(entry, button);
    outdateProperties();
}

}  // namespace host
