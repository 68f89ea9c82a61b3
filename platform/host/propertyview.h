// How objects show their properties in the property view, and what the view's list offers them to add rows
// of their own. One thread; every call may lead back into its caller before it returns.
//
// One object usually implements several of these interfaces: ask for the others with dynamic_cast.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "host/services.h"

// ---- What an object shows ----
class IKX_PropertySet {
  public:
    virtual ~IKX_PropertySet() = default;
    // A property answers "kx_format": its descriptor, which says how it is shown and edited ("none" and an
    // empty one hide it). An object answers "kx_help": the name of its kind.
    virtual std::optional<std::string> QueryProperty(std::string_view name) const = 0;
};

class IMT_TypeQuery;

// A property. Values are texts in the property's own form.
class IMT_VariableQuery {
  public:
    virtual ~IMT_VariableQuery() = default;
    virtual std::string GetName() const = 0;
    // Both fail when there is none, and leave the text as it was. A property that has no value for the object
    // isn't shown. S_FALSE: the type stands for several objects, whose values differ.
    virtual HRESULT GetValue(std::string* value) = 0;
    virtual HRESULT GetExpression(std::string* expression) = 0;
    // The object that has it; null once that is gone.
    virtual std::shared_ptr<IMT_TypeQuery> GetType() const = 0;

    // Only hosts call these. They answer as GetValue does; only S_OK brings a value.
    HRESULT GetValueAsLong(long* value);  // the number that the text begins with; 0 without one
    HRESULT GetValueAsBool(bool* value);  // fails for other texts than "true" and "false"
};

class IMT_VariableModify {
  public:
    virtual ~IMT_VariableModify() = default;
    // A refused value changes nothing. Whoever refuses it says why on the status line.
    virtual HRESULT SetValue(std::string_view value) = 0;
    // Nothing takes the expression away.
    virtual HRESULT SetExpression(const std::optional<std::string>& expression) = 0;

    // Only hosts call these.
    HRESULT SetValueFromLong(long value) { return SetValue(std::to_string(value)); }
    HRESULT SetValueFromBool(bool value) { return SetValue(value ? "true" : "false"); }
};

// Only properties whose descriptor says Expression=true are asked for it.
class IKX_VariableExprHandler {
  public:
    virtual ~IKX_VariableExprHandler() = default;
    // False greys the button.
    virtual bool CanEditExpression() const { return true; }
    // Lets the person edit the expression; `fresh` starts from an empty one. True when it was set or removed.
    virtual bool EditExpression(bool fresh) = 0;
};

class IMT_VariableCallback {
  public:
    virtual ~IMT_VariableCallback() = default;
    virtual void OnValueChanged(IMT_VariableQuery& property) = 0;
};

class IMT_Notify {
  public:
    virtual ~IMT_Notify() = default;
    // The callback isn't kept alive: it unadvises before it goes.
    virtual void Advise(IMT_VariableCallback* callback) = 0;
    virtual void Unadvise(IMT_VariableCallback* callback) = 0;
};

// An object that can be selected: a control, a band, the report. Many that have the same properties may be
// one type, which then answers for all of them and changes them all.
class IMT_TypeQuery {
  public:
    virtual ~IMT_TypeQuery() = default;
    virtual std::size_t CountObjects() const { return 1; }
    virtual std::string GetName() const = 0;
    // By name without regard to case; null for none.
    virtual std::shared_ptr<IMT_VariableQuery> GetVariable(std::string_view name) const = 0;
    // In the order in which they are shown.
    virtual std::vector<std::shared_ptr<IMT_VariableQuery>> EnumVariables() const = 0;
};
using KX_TYPELIST = std::vector<std::shared_ptr<IMT_TypeQuery>>;

// ---- The list: the rows of what is selected ----
class IKX_ChoiceList {
  public:
    virtual ~IKX_ChoiceList() = default;
    virtual void Clear() = 0;
    // A label, "label<TAB>value", or a descriptor (it begins with "Style=") whose choices replace all others.
    virtual void AddItem(std::string_view item, bool current) = 0;
    virtual void RemoveItem(std::string_view label) = 0;
    virtual void SelectItem(std::string_view label) = 0;
};

class IKX_PropertyEntry {
  public:
    virtual ~IKX_PropertyEntry() = default;
    virtual std::string GetName() const = 0;
    virtual std::string GetValue() = 0;
    // Shows the value. The object isn't told: it is the one that speaks.
    virtual void SetValue(std::string_view value) = 0;
    // A row that is switched off isn't seen; one that is disabled is, but can't be edited.
    virtual void SwitchOn(bool on) = 0;
    virtual void Enable(bool enable) = 0;
    virtual bool IsEnabled() const = 0;
    // Of a row that a dialog edits: whether there is one.
    virtual void EnableButton(bool enable) = 0;
    virtual IKX_ChoiceList& GetChoiceList() = 0;
};

// A new selection gets a new list. Calls to an old one change nothing that is seen.
class IKX_PropertyList {
  public:
    virtual ~IKX_PropertyList() = default;
    virtual void ShowGroup(std::string_view group, bool show) = 0;
    // Takes the place of an entry that has the name already. A descriptor with a divider makes an entry for
    // it too, named "<name>_divider".
    virtual std::shared_ptr<IKX_PropertyEntry> AddEntry(std::string_view name,
                                                        std::string_view descriptor) = 0;
    virtual void RemoveEntry(const std::shared_ptr<IKX_PropertyEntry>& entry) = 0;
    // By name without regard to case; null for none.
    virtual std::shared_ptr<IKX_PropertyEntry> FindEntry(std::string_view name) const = 0;
    // While held, changes are gathered and shown together afterwards.
    virtual void HoldRedraw(bool hold) = 0;
};

// ---- What the list tells the owner of what is selected ----
struct KX_ENTRYBUTTON {
    HWND owner = nullptr;  // for dialogs
    // Grids: the cell whose button was pressed; the new value is the cell's.
    int gridRow = -1;
    int gridColumn = -1;
    // Set by whoever edited the value: it is then taken as if the person had typed it.
    std::optional<std::string> newValue;
};

class IKX_PropertyCallBack {
  public:
    virtual ~IKX_PropertyCallBack() = default;
    // An entry has another value: the person changed it, or its property was changed elsewhere, as by undo.
    // A property has its new value by then. What is done here to other properties is not told again.
    virtual void OnEntryChanged(const std::shared_ptr<IKX_PropertyEntry>& entry) = 0;
    virtual void ForwardButton(const std::shared_ptr<IKX_PropertyEntry>& entry, KX_ENTRYBUTTON& button) = 0;
    // The expression of an added entry: to be edited, and to be told (first when the list is new).
    virtual void ForwardNotify(const std::shared_ptr<IKX_PropertyEntry>& entry) = 0;
    virtual std::optional<std::string> OnComputeEdit(const std::shared_ptr<IKX_PropertyEntry>& entry) = 0;
};

// ---- Events between a painter and its property view ----
// To the view. The objects are kept for as long as they are shown.
constexpr unsigned KXPL_OBJECT = 0x70000020;  // wParam: const std::shared_ptr<IMT_TypeQuery>*
constexpr unsigned KXPL_SELECTION =
    0x70000024;  // wParam: const KX_TYPELIST*; null or an empty list shows none
// From the view, with the rows of all properties in the list: wParam is a KX_LISTREQUEST*. The painter lets
// a single object add its own rows, and names whom to tell of changes.
constexpr unsigned KXPL_LIST = 0x70000025;
struct KX_LISTREQUEST {
    const KX_TYPELIST& types;
    std::shared_ptr<IKX_PropertyList> list;
    std::weak_ptr<IKX_PropertyCallBack> callback;
};

// Whether the row of such a descriptor offers the value: a number within its bounds, or one of its choices,
// also of those that `choose` gives it for the object at hand. Words are left to the property.
bool kxdevOffersValue(std::string_view descriptor, std::string_view value,
                      const std::function<void(IKX_ChoiceList&)>& choose);
