// What the database's users agreed on for the columns of its tables.
#pragma once

#include <optional>

#include "painter/object/painter.h"
#include "runtime/catalogue/catalogue.h"
#include "runtime/catalogue/column_attributes.h"

namespace refit {

// For one column that is new in an object.
class CatalogueDefaults {
  public:
    CatalogueDefaults(KX_TRANSACTION* transaction, const zve::Element& column);

    void applyToColumn(zve::Element& column) const;
    void applyToField(zve::Element& field) const;
    void applySize(const PZV_PAINTER& painter, zve::Element& field) const;
    const std::string& format() const { return attributes_.format; }
    bool hasWidth() const { return attributes_.width > 0; }
    bool hasHeight() const { return attributes_.height > 0; }

  private:
    KX_COLUMNATTRIBUTES attributes_;
    std::optional<PZV_EDITSTYLE> style_;
};

}  // namespace refit
