// Fields for columns that come with another data source. All are parts of an edit.
#pragma once

#include "painter/object/painter.h"

namespace refit {

// The detail's fields stand below each other, and not in one line.
bool isForm(const PZV_PAINTER& painter);

// Makes fields as a new object on the source has them.
class NewFields {
  public:
    NewFields(PZV_PAINTER& painter, const zve::Object& described)
        : painter_(painter), described_(described) {}

    // Beside the fields that are there, where the object has room for any.
    void place(const std::vector<int>& numbers) const;
    // The column's values are of another kind now.
    void showOtherKind(int number) const;

  private:
    void place(int number, const PZV_CONTROL* like) const;

    PZV_PAINTER& painter_;
    const zve::Object& described_;
};

}  // namespace refit
