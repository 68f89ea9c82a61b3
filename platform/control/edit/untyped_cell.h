// A column's cells for values that nobody types, as those of files: they get what typing would make of them.
#pragma once

#include <span>
#include <unordered_map>

#include "control/edit/typed_value.h"

namespace control {

class UntypedCell {
  public:
    UntypedCell(const Report& report, const Item& item);

    // What the text stands for there, when it would be the value by itself, and why nobody could type that.
    // Nothing: the column can't hold it.
    std::optional<Typed> read(const std::string& text, zve::Value value);

  private:
    bool hasCodes() const { return !codes_.entries().empty(); }
    Typed written(const std::string& text, zve::Value value) const;
    Typed masked(const std::string& text, zve::Value value) const;
    std::span<const zve::Code> entriesLike(const std::string& text);
    std::optional<Typed> entryCalled(const std::string& text);
    bool isUnknownCode(const std::string& text);

    CellKind kind_;
    Codes codes_;  // also once the object has changed meanwhile
    std::unique_ptr<const zve::EditMask> mask_;
    zve::Value alike_;                                                 // as which texts are stored there
    std::unordered_map<std::string, std::vector<zve::Code>> entries_;  // by plain name, once one is asked for
    std::optional<bool> hidesKeys_;
};

}  // namespace control
