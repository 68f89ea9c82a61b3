// Undo and Redo in a view that shows rows. Rows from the database have steps of their own; in a letter, what
// is typed has, too.
#pragma once

#include <map>
#include <optional>

#include "views/own_steps.h"
#include "views/preview/designed_rows.h"
#include "views/row_undo.h"

namespace views {

// A cell in which a person is.
struct Place {
    long row = 0;  // 0: there are no rows
    int column = 0;
    bool operator==(const Place&) const = default;
};

class RowSteps final : public OwnSteps {
  public:
    explicit RowSteps(const PZV_ROWVIEW& view) : OwnSteps(view.registry), view_(view) {}
    const PZV_ROWVIEW& view() const { return view_; }

    void push(const std::shared_ptr<IKX_Undo>& step);
    // People do so to the rows, wherever these are kept: Undo leads them back to where they were, Redo to
    // where they went on.
    void changeRows(const std::function<void()>& change);
    // The view shows the rows of the design anew, maybe some time after such a step, and this is where the
    // person was among the former ones. False: no step leads him elsewhere.
    bool leadOn(const Place& from);
    // They are saved, stand in another order, or are others: steps that know them by their numbers are void.
    void rowsReordered();
    // As the design says now. Once that is taken back the rows stand as before, and older steps mean them
    // again.
    void arrange(const preview::DesignedRows& before, const preview::DesignedRows& now);
    bool isOrderTakenBack() const;  // the last one, and all that was done since
    // The last step deletes a row, the only one that is gone here and not in the database.
    void onlyOneDeleted() { onlyDeletion_ = StepToUndo(); }
    void updateRefused();
    void rowArrived() { ++countedRows_; }  // behind the others, which stay where they are
    // Before anybody looks at the steps. In a text its own ones come first.
    void follow(bool isText);

    bool CanUndo() const override { return canUndoText() || OwnSteps::CanUndo(); }
    bool CanRedo() const override { return !canUndoText() && OwnSteps::CanRedo(); }
    HRESULT Undo() override;
    HRESULT Redo() override;
    std::string UndoDescription() const override;

  private:
    HWND control() const { return pzvFindEngineControl(view_.window); }
    long countRows() const { return zveSendMessage(control(), ZVEM_ROW_COUNT, 0, 0); }
    bool canUndoText() const;
    Place place() const;
    void goTo(const Place& place) const;

    void reachRows();

    struct Way {
        Place before, after;
    };
    HRESULT travel(const std::optional<Place>& to, bool isDesigns, const std::function<HRESULT()>& go);

    std::map<unsigned long, Way> ways_;  // by step
    std::optional<Way> begun_;           // to a new row that comes with what is typed there
    std::optional<Way> ahead_;           // the rows for it are still to show
    struct FormerOrder {
        unsigned long step;  // of the design, which gave them another one
        preview::DesignedRows designed;
        std::function<bool()> showAgain;
    };
    std::vector<FormerOrder> formerOrders_;
    PZV_ROWVIEW view_;
    long countedRows_ = 0;  // after the last step
    unsigned long onlyDeletion_ = 0;
    bool isText_ = false;
};

}  // namespace views
