// The columns of an object that gets another data source: which of them are still the same ones, and what
// stays of all that a person made of them.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "database/database.h"
#include "painter/editing/column_map.h"
#include "painter/editing/kept_updates.h"
#include "painter/editing/new_fields.h"
#include "painter/object/painter.h"

namespace refit {

struct NewSource {
    const std::string& text;
    const zve::Object& described;  // a new object on the source
    const std::vector<KX_DBCOLUMN>& columns;
};

class Refit {
  public:
    // `before`: what the source brought that the object has now; null when that can't be told.
    Refit(PZV_PAINTER& painter, const NewSource& source, const zve::Object* before);
    // A person said which column is which: `formers` has their numbers from before, 0 for new ones.
    Refit(PZV_PAINTER& painter, const zve::Object& described, std::vector<int> formers);

    const std::vector<PZV_PLACEDCOLUMN>& columns() const { return columns_; }
    bool changesUpdates() const { return updates_->areOthers(); }
    bool changesColumns() const;

    // One undo step, together with what else changes in the table.
    void apply(const std::function<void(zve::Element& table)>& setSource);

  private:
    Refit(PZV_PAINTER& painter, const zve::Object& described);

    std::vector<std::string_view> itemsNow(std::size_t columns) const;
    bool bringsTheSame(const std::vector<int>& filled, const std::vector<zve::Element>& columns) const;
    void findFormers(const std::string& source, const zve::Object* before);
    void checkRenamed();
    void fit();
    const zve::Element& tableNow() const;

    std::vector<Compared> compared() const;
    PZV_PLACEDCOLUMN columnAt(std::size_t place) const;
    bool keepsType(std::size_t place) const;
    void makeNameUnique(zve::Element& column) const;
    void fitFields();

    PZV_PAINTER& painter_;
    const NewFields fields_;
    const zve::Element& table_;                 // of the described object
    const zve::Element* usualTable_ = nullptr;  // as the source before gives it; null: it can't be told
    std::map<int, zve::Element> usual_;         // its columns, by the numbers that they have in the object
    std::vector<PZV_PLACEDCOLUMN> now_;
    std::vector<int> formers_;
    std::vector<bool> isDeclared_;  // by a table, which says their types
    std::string gone_;              // in whose place a column stands that seems to be the same; empty: none
    std::optional<KeptUpdates> updates_;
    std::vector<PZV_PLACEDCOLUMN> columns_;
};

}  // namespace refit
