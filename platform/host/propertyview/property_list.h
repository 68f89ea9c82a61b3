// The rows of one selection: what the objects brought along and what they added.
#pragma once

#include <optional>
#include <set>
#include <unordered_map>

#include "host/propertyview.h"
#include "host/propertyview/descriptor.h"

namespace host {

class PropertyEntry;

class ListWatcher {
  public:
    virtual ~ListWatcher() = default;
    // Entries came, went or are shown otherwise.
    virtual void rowsChanged() = 0;
    virtual void entryChanged(const PropertyEntry& entry) = 0;
};

// Passes changes on, or gathers them while the list is held. Entries outlive their list: both share this.
class ListNews {
  public:
    void watch(ListWatcher* watcher) { watcher_ = watcher; }
    void hold(bool hold);
    void tellRows();
    void tellEntry(const PropertyEntry& entry);

  private:
    ListWatcher* watcher_ = nullptr;
    bool held_ = false;
    bool waiting_ = false;
};

class PropertyEntry final : public IKX_PropertyEntry, public IKX_ChoiceList {
  public:
    enum class Kind { Row, Divider };

    PropertyEntry(std::shared_ptr<ListNews> news, std::string name, std::string_view descriptor, Kind kind);

    std::string GetName() const override { return name_; }
    std::string GetValue() override;
    void SetValue(std::string_view value) override;
    void SwitchOn(bool on) override;
    void Enable(bool enable) override;
    bool IsEnabled() const override { return enabled_; }
    void EnableButton(bool enable) override { hasButton_ = enable; }
    IKX_ChoiceList& GetChoiceList() override { return *this; }

    void Clear() override;
    void AddItem(std::string_view item, bool current) override;
    void RemoveItem(std::string_view label) override;
    void SelectItem(std::string_view label) override;

    Kind kind() const { return kind_; }
    const Descriptor& field() const { return field_; }
    std::string label() const;
    bool isSeen() const { return on_ && readable_ && !field_.hidden; }
    bool canBeEdited() const { return enabled_ && !field_.readOnly && field_.kind != FieldKind::Static; }
    // Some values can't be typed but are edited by their owner; for others he has a dialog beside the list.
    bool hasOwnDialog() const {
        const bool isChosen = field_.kind == FieldKind::Choice || field_.kind == FieldKind::Menu;
        return enabled_ && (field_.kind == FieldKind::Dialog || isChosen) && hasButton_.value_or(!isChosen);
    }
    bool canEditExpression() const;
    // The objects' own values differ.
    bool isMixed();
    bool hasExpression();
    const std::string& expression();

    // The property of each selected object that this row stands for; none for added rows.
    using Properties = std::vector<std::shared_ptr<IMT_VariableQuery>>;
    const Properties& properties() const { return properties_; }
    void bind(Properties properties);
    // The properties have other values by now; they are read when somebody wants to know.
    void outdate();
    void showExpression(std::string expression);

  private:
    void refresh();

    std::shared_ptr<ListNews> news_;
    std::string name_;
    Descriptor field_;
    Kind kind_;
    Properties properties_;
    std::string value_;
    std::string expression_;
    bool mixed_ = false;
    bool outdated_ = false;
    bool on_ = true;
    bool readable_ = true;
    bool enabled_ = true;
    std::optional<bool> hasButton_;  // as the owner says
};
using EntryPointer = std::shared_ptr<PropertyEntry>;
using EntryChange = std::pair<EntryPointer, std::string>;

class PropertyList final : public IKX_PropertyList {
  public:
    ~PropertyList() override { news_->watch(nullptr); }

    void ShowGroup(std::string_view group, bool show) override;
    std::shared_ptr<IKX_PropertyEntry> AddEntry(std::string_view name, std::string_view descriptor) override;
    void RemoveEntry(const std::shared_ptr<IKX_PropertyEntry>& entry) override;
    std::shared_ptr<IKX_PropertyEntry> FindEntry(std::string_view name) const override;
    void HoldRedraw(bool hold) override { news_->hold(hold); }

    void watch(ListWatcher* watcher) { news_->watch(watcher); }
    // For the objects' own properties. One object may show a property twice, in two groups.
    EntryPointer append(std::string_view name, std::string_view descriptor);
    EntryPointer find(std::string_view name) const;
    bool holds(const PropertyEntry& entry) const;
    const std::vector<EntryPointer>& entries() const { return entries_; }

    struct Group {
        std::string name;
        std::vector<EntryPointer> entries;  // those that are seen, in their order
    };
    std::vector<Group> groups() const;

  private:
    using Place = void (PropertyList::*)(EntryPointer entry);
    EntryPointer make(std::string_view name, std::string_view descriptor, Place place);
    void putLast(EntryPointer entry);
    void replace(EntryPointer entry);

    std::shared_ptr<ListNews> news_ = std::make_shared<ListNews>();
    std::vector<EntryPointer> entries_;
    std::unordered_map<std::string, EntryPointer> byName_;
    std::set<std::string> hiddenGroups_;
};

}  // namespace host
