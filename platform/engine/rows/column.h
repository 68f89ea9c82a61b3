// The cells of one column, and what becomes of a value that isn't of the column's type. Each cell takes
// eight bytes and a mark. Texts stand in chunks that only grow, so that a view of one stays good until the
// column is gone.
#pragma once

#include "engine/object/column_type.h"
#include "engine/rows/pieces.h"

namespace zve {

class Column {
  public:
    explicit Column(Type type) : type_(type) {}
    explicit Column(const ColumnType& type)
        : type_(type.type), decimals_(type.hasDecimals ? std::optional(type.decimals) : std::nullopt) {}
    // Texts are shared; new ones go into chunks of each one's own.
    Column(const Column& other)
        : type_(other.type_),
          decimals_(other.decimals_),
          words_(other.words_),
          marks_(other.marks_),
          chunks_(other.chunks_) {}
    Column(Column&&) noexcept = default;
    Column& operator=(Column other) noexcept;

    Column emptied() const;  // another one of the same type

    Type type() const { return type_; }
    std::optional<std::uint8_t> decimals() const { return decimals_; }
    std::size_t size() const { return words_.size(); }
    void shorten(std::size_t size) {
        words_.shorten(size);
        marks_.shorten(size);
    }
    bool isNull(std::size_t cell) const { return marks_[cell] == kNull; }
    Value value(std::size_t cell) const;
    std::string_view text(std::size_t cell) const;  // of a column of texts; empty for null
    // Null comes before everything.
    std::strong_ordering compare(std::size_t left, std::size_t right) const;

    // What a person or a file gives, with as many decimals as the column has. Nothing: the number doesn't
    // fit.
    std::optional<Value> fitting(const Value& value) const;
    // A value of another type is converted; what can't be becomes null.
    void append(const Value& value) { push(packed(value)); }
    void set(std::size_t cell, const Value& value) { put(cell, packed(value)); }
    // The same for a value that came from a column: such a text stays.
    void appendAgain(const Value& value) { push(packedAgain(value)); }
    void setAgain(std::size_t cell, const Value& value) { put(cell, packedAgain(value)); }

    // The quick ways of a retrieval. Texts are those of databases: "2024-05-31", "13:05:00", "1234.5". Of any
    // other nobody knows what it means: it stays a text, whatever the column's type.
    void appendNull() { push({}); }
    void appendInteger(std::int64_t number);
    void appendReal(double number);
    void appendText(std::string_view text);

  private:
    static constexpr std::uint8_t kNull = 0xFF;
    static constexpr std::uint8_t kTooLong = 0xFE;  // a decimal that only a double can hold
    static constexpr std::uint8_t kWritten = 0xFD;  // a decimal of more than eight bytes, kept as its text
    static constexpr std::uint8_t kStray = 0xFC;    // a text that is no value of the type
    struct Cell {
        std::uint64_t word = 0;
        std::uint8_t mark = kNull;  // or the scale of a decimal
    };
    void push(Cell cell) {
        words_.push_back(cell.word);
        marks_.push_back(cell.mark);
    }
    void put(std::size_t place, Cell cell) {
        words_[place] = cell.word;
        marks_[place] = cell.mark;
    }
    bool holdsTexts() const;
    Value rounded(const Value& value) const;  // to as many decimals as the column has
    Cell packed(const Value& value);
    Cell packedAgain(const Value& value);
    Cell stray(std::string_view text);
    Cell packedNumber(const Value& value);
    Cell packedDecimal(const Value& value);
    Cell packedMoment(const Value& value) const;
    Cell packedMomentIn(const std::string& text) const;
    std::uint64_t& latestLike(std::string_view text);  // 0: there was none
    std::uint64_t keep(std::string_view text);
    static std::string_view textAt(std::uint64_t word);

    Type type_;
    std::optional<std::uint8_t> decimals_;
    Pieces<std::uint64_t> words_;
    Pieces<std::uint8_t> marks_;
    std::vector<std::shared_ptr<char[]>> chunks_;
    std::vector<std::uint64_t> latest_;  // texts that the next ones may share their bytes with
    char* free_ = nullptr;
    char* end_ = nullptr;
};

}  // namespace zve
