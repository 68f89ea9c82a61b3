// Which properties several selected objects have in common, and so show in the property view; what a person
// enters there goes to all of them, and their owner is told.
#pragma once

#include "host/propertyview/property_list.h"

namespace host {

class Selection final : public IMT_VariableCallback, public std::enable_shared_from_this<Selection> {
  public:
    // Asks the owner of the objects for further rows.
    Selection(std::shared_ptr<KXServiceRegistry> registry, KX_TYPELIST types, IKX_Subscriber* view);
    ~Selection() override;

    const KX_TYPELIST& types() const { return types_; }
    PropertyList& list() { return *list_; }
    std::string title() const;

    // Each of these may lead to another selection before it returns: the caller keeps this one alive.
    // False when an object refused the value; the reason then stands on the status line.
    bool setValue(const EntryPointer& entry, const std::string& value);
    void setValues(const std::vector<EntryChange>& changes);
    void editExpression(const EntryPointer& entry);
    void pressButton(const EntryPointer& entry, KX_ENTRYBUTTON& button);

    void OnValueChanged(IMT_VariableQuery& property) override;

  private:
    void addProperties();
    void askForFurtherRows(IKX_Subscriber* view);
    void showAddedExpressions();
    bool writeProperties(const PropertyEntry& entry, const std::string& value);
    void tellOwner(const EntryPointer& entry);
    void outdateProperties();
    void editPropertyExpression(PropertyEntry& entry);

    std::shared_ptr<KXServiceRegistry> registry_;
    KX_TYPELIST types_;
    std::shared_ptr<PropertyList> list_ = std::make_shared<PropertyList>();
    std::weak_ptr<IKX_PropertyCallBack> callback_;
    // Many are selected more often than one of them is looked for.
    std::vector<std::pair<IMT_VariableQuery*, EntryPointer>> entries_;
    std::size_t objects_ = 0;
    bool changing_ = false;  // our own doing, which the owner hears of once
};

}  // namespace host
