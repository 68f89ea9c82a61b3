// A field with an edit mask while a person fills it. What the mask would take for something else stands
// there as it was typed, and is read as a whole.
#pragma once

#include "engine/format/edit_mask.h"

namespace zve {

class MaskEntry {
  public:
    explicit MaskEntry(std::shared_ptr<const EditMask> mask) : mask_(std::move(mask)) {}

    void show(const Value& value);
    const MaskedText& field() const { return field_; }
    void select(std::size_t anchor, std::size_t caret);

    Value value() const;      // null for an empty field, and for a text that is no value
    Value lastValue() const;  // that of before for a text that is none
    bool isEmpty() const;
    bool isFull() const { return !isFree_ && mask_->isAtEnd(field_); }
    // Where a click or the End key leads that asks for a place behind all that is typed.
    std::size_t placeFor(std::size_t caret) const;

    bool type(char32_t character);  // false: it has no place here
    void paste(std::u32string_view text);
    void write(std::u32string text);  // in place of all that is there
    void erase(bool forward);
    std::size_t beside(bool forward) const;
    // What is selected, for other fields and programs: a whole value with all that the mask leaves out.
    std::u32string copied() const;
    Value stepped(int steps) const { return mask_->stepped(field_, lastValue(), steps); }
    void settle();  // nobody types any more: what is a value takes the mask's form

  private:
    std::optional<std::size_t> firstPlace() const;  // of a field that holds nothing
    char32_t plain(char32_t character) const;
    bool isWhollySelected() const;
    bool isInOnePart(std::size_t from, std::size_t to) const;
    void forgetKeys();
    void stand(MaskedText written);
    void returnToMask();
    void takeBackKey();
    void goOnBeforeZeros();
    bool isOpen() const;
    void remember();

    std::shared_ptr<const EditMask> mask_;
    MaskedText field_;
    Value before_;          // keeps the parts that the mask doesn't show
    Value complete_;        // that stood here last
    bool isFree_ = false;   // the field shows a text that the mask can't
    bool isWider_ = false;  // and it did so before anybody typed
    MaskedText start_;      // where the keys were typed, one after the other; empty: nothing is known of it
    std::u32string keys_;
    std::optional<std::size_t> openPlace_;  // that still lacks its digit: until then there is no value
    std::optional<std::size_t> changedAt_;  // where the last key left the caret
};

}  // namespace zve
