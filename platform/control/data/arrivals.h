// Rows on their way from the database into the columns of an object.
#pragma once

#include <functional>

#include "database/cursor.h"
#include "engine/rows/rows.h"

namespace control {

// Cells beyond the object's columns are left out; columns without a cell stay null.
class Arrivals final : public IKX_DBSINK {
  public:
    // After each row the function says whether more may come at once.
    Arrivals(zve::Rows& rows, std::vector<int> columns, std::function<bool()> goOn)
        : rows_(rows), columns_(std::move(columns)), goOn_(std::move(goOn)) {}
    ~Arrivals() override { rows_.dropUnfinished(); }

    void addNull() override { next().appendNull(); }
    void addInteger(std::int64_t number) override { next().appendInteger(number); }
    void addReal(double number) override { next().appendReal(number); }
    void addText(std::string_view text) override { next().appendText(text); }
    void finishRow() override {
        at_ = 0;
        surplus_ = zve::Column(zve::Type::Long);
        rows_.arrived();
    }
    bool endRow() override { return goOn_(); }

  private:
    zve::Column& next() { return at_ < columns_.size() ? rows_.arriving(columns_[at_++]) : surplus_; }

    zve::Rows& rows_;
    std::vector<int> columns_;
    std::function<bool()> goOn_;
    std::size_t at_ = 0;
    zve::Column surplus_{zve::Type::Long};
};

}  // namespace control
