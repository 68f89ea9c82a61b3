// The way between the value of a cell and the text that a person types for it.
#pragma once

#include "control/edit/terms.h"
#include "control/report.h"

namespace control {

struct Typed {
    zve::Value value;
    std::string problem;  // one sentence when the text can't be a value of the column
};

// The sentence that tells why a text can't be a value of the column.
std::string CannotBe(std::string_view text, std::string_view column);
// The same of what somebody wrote as a value of the type, and what is wrong with a date.
std::string CannotBe(std::string_view text, std::string_view column, zve::Type type,
                     std::string_view picture = {});
std::string MustHaveValue(const std::string& column);
std::string IsNotAmong(const std::string& text, const std::string& column);
std::string MeansSeveral(const std::string& name, const std::string& column);
std::string TakesOnly(int characters, const std::string& column);

// A column as its editors see it.
struct CellKind {
    Terms terms;
    zve::Type type = zve::Type::String;
    std::string name;
    std::string format;  // in which the cell shows its value
    const Codes* codes = nullptr;
    bool takesLengths = false;  // of time, as MariaDB's columns of times do

    // The text to begin with: as the cell shows it, where that can be read back without loss.
    std::string textOf(const zve::Value& value) const;
    Typed read(const std::string& text) const;
    // The value behind an entry of the code table.
    Typed read(const zve::Code& code) const;
    zve::Value valueOf(const std::string& plain) const;
    bool isUnclear(const std::string& name) const;  // which entry it means
    // The name of the entry that is meant without its accents by what may be a value of its own, or null.
    std::string withAccents(std::span<const zve::Code> entries, const std::string& typed,
                            const zve::Value& own) const;
    int room() const;  // for what is typed, in characters; 0: any. A name may be longer than its code

    std::string hasNoRoomFor(const std::string& text) const;  // says so, of its mask
    // Why the value lies outside of the range of its spin buttons; empty: it doesn't.
    std::string outOfRange(const zve::Value& value) const;

  private:
    std::optional<Typed> entryCalled(const std::string& text) const;
    const std::string& picture() const;  // as which its text is read
};

// A text of the column that tells whether the signs of its mask are stored, as all others then should; null:
// none does.
zve::Value TextThatTellsSigns(const zve::Rows& rows, int column, const zve::EditMask& mask);

CellKind CellKindOf(const Report& report, const Item& item, const std::string& format);

}  // namespace control
