// What is selected, as the host's property view sees it: controls with the same properties count as one
// thing. It shows the values that all of them have, and a change goes to all in one step.
#pragma once

#include "propmodel/property.h"

// Where a selected thing is found; it may go while the view still shows it.
class PZV_ITEMSOURCE {
  public:
    virtual ~PZV_ITEMSOURCE() = default;
    virtual std::optional<PZV_ITEM> find(const PZV_SUBJECT& subject) = 0;
    // What the view changes itself, it wants to change all of before anything else follows.
    virtual bool write(const std::function<bool()>& change) = 0;
};

struct PZV_ROW {
    PZV_SUBJECT subject;
    const PZV_PROPERTY* property;
    const PZV_PROPERTY* operator->() const { return property; }
};

class PZV_TYPE;

class PZV_VARIABLE final : public IMT_VariableQuery,
                           public IMT_VariableModify,
                           public IKX_PropertySet,
                           public IKX_VariableExprHandler,
                           public IMT_Notify {
  public:
    PZV_VARIABLE(PZV_TYPE& type, const PZV_ROW& row) : type_(&type), row_(row) {}

    std::string GetName() const override { return std::string(row_->name); }
    HRESULT GetValue(std::string* value) override;
    HRESULT GetExpression(std::string* expression) override;
    std::shared_ptr<IMT_TypeQuery> GetType() const override;
    HRESULT SetValue(std::string_view value) override;
    HRESULT SetExpression(const std::optional<std::string>& expression) override;
    std::optional<std::string> QueryProperty(std::string_view name) const override;
    bool EditExpression(bool fresh) override;
    void Advise(IMT_VariableCallback* callback) override;
    void Unadvise(IMT_VariableCallback* callback) override;

    const PZV_ROW& row() const { return row_; }
    // Of all objects of the type. Nothing once one of them is gone.
    std::vector<PZV_ITEM> items() const;
    void tellChange();

  private:
    // Nothing once it is gone.
    std::optional<PZV_ITEM> item() const;
    // False when a change since then gave the object other properties.
    bool isStillOf(const PZV_ITEM& item) const;
    template <class Take>
    bool changeAll(const Take& take);

    PZV_TYPE* type_;
    PZV_ROW row_;
};

// One object, or controls that have the same rows.
class PZV_TYPE final : public IMT_TypeQuery,
                       public IKX_PropertySet,
                       public std::enable_shared_from_this<PZV_TYPE> {
  public:
    PZV_TYPE(const std::shared_ptr<PZV_ITEMSOURCE>& source, std::vector<PZV_SUBJECT> subjects,
             const std::vector<PZV_ROW>& rows);
    std::size_t CountObjects() const override { return subjects_.size(); }
    std::string GetName() const override;
    std::shared_ptr<IMT_VariableQuery> GetVariable(std::string_view name) const override;
    std::vector<std::shared_ptr<IMT_VariableQuery>> EnumVariables() const override;

    std::optional<std::string> QueryProperty(std::string_view name) const override;

    // Who wants to hear of a variable.
    using Listeners = std::vector<std::pair<const PZV_VARIABLE*, IMT_VariableCallback*>>;
    Listeners& listeners() const { return listeners_; }

    const std::vector<PZV_SUBJECT>& subjects() const { return subjects_; }
    std::shared_ptr<PZV_ITEMSOURCE> source() const { return source_.lock(); }
    std::vector<PZV_VARIABLE>& variables() { return variables_; }
    bool has(const std::vector<PZV_ROW>& rows) const;

  private:
    std::weak_ptr<PZV_ITEMSOURCE> source_;
    std::vector<PZV_SUBJECT> subjects_;
    // Whoever holds one of them holds the type.
    mutable std::vector<PZV_VARIABLE> variables_;
    mutable Listeners listeners_;
    mutable std::size_t next_ = 0;  // mostly the one that is asked for after the last one
};
