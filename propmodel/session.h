// Keeps the host's property view in step with a painter: hands out what is selected, follows each change of
// it, whoever made it, and tells a running preview.
#pragma once

#include "propmodel/type.h"

class PZV_PROPERTYSESSION final : public PZV_ITEMSOURCE,
                                  public IKX_Subscriber,
                                  public IKX_PropertyCallBack,
                                  public std::enable_shared_from_this<PZV_PROPERTYSESSION> {
  public:
    explicit PZV_PROPERTYSESSION(PZV_PAINTER& painter);
    ~PZV_PROPERTYSESSION() override { publisher_->Unsubscribe(this); }
    // The painter's; made at its first use.
    static PZV_PROPERTYSESSION& of(PZV_PAINTER& painter);

    std::shared_ptr<PZV_TYPE> typeOf(const PZV_SUBJECT& subject);
    void publish(const std::vector<PZV_SUBJECT>& subjects);

    std::optional<PZV_ITEM> find(const PZV_SUBJECT& subject) override;
    bool write(const std::function<bool()>& change) override;

    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;
    void OnEntryChanged(const std::shared_ptr<IKX_PropertyEntry>& entry) override;
    void ForwardButton(const std::shared_ptr<IKX_PropertyEntry>& entry, KX_ENTRYBUTTON& button) override;
    // No row is added to the list: each belongs to a property.
    void ForwardNotify(const std::shared_ptr<IKX_PropertyEntry>&) override {}
    std::optional<std::string> OnComputeEdit(const std::shared_ptr<IKX_PropertyEntry>&) override {
        return {};
    }

  private:
    std::vector<PZV_ROW> rowsOf(const PZV_SUBJECT& subject);
    std::vector<PZV_ROW> shownRowsOf(const PZV_SUBJECT& subject);  // with all others that are selected
    std::vector<std::shared_ptr<PZV_TYPE>> selectedTypes();
    // The type of what is shown; nothing when several things are shown, or none.
    std::shared_ptr<PZV_TYPE> onlyOne() const;
    void tellPreview(const PZV_EDIT& edit);
    void tellLists(const PZV_EDIT& edit);
    using IsChanged = std::function<bool(const PZV_SUBJECT&)>;
    void tellProperties(const IsChanged& isChanged);
    // True when the view is changing them itself: it says so when it has changed all that it wanted to.
    bool tellView(const IsChanged& isChanged);
    void tellHolders(const IsChanged& isChanged);
    // Brings rows, choices and what is greyed in line with what they depend on.
    void settle();
    void adjust(IKX_PropertyList& list, const PZV_VARIABLE& variable);
    bool allow(std::string_view name, bool (*PZV_MORE::*rule)(const PZV_ITEM& item)) const;

    PZV_PAINTER* painter_;  // null once it is gone
    std::shared_ptr<IKX_Publisher> publisher_;
    PZV_CHOSEN chosen_;
    std::vector<PZV_SUBJECT> subjects_;
    std::vector<std::weak_ptr<PZV_TYPE>> shown_;
    std::vector<std::weak_ptr<PZV_TYPE>> others_;  // that hosts may hold, though nobody sees them
    std::weak_ptr<IKX_PropertyList> list_;
    bool hasOtherRows_ = false;  // than the view shows
    bool writing_ = false;
    bool telling_ = false;
    bool viewAnswers_ = false;  // to what it is told
};
