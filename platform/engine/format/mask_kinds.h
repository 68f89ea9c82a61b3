// What edit masks for texts, for numbers and for dates and times have in common. Each kind has a file of its
// own: text_mask.cpp, number_mask.cpp, moment_mask.cpp.
#pragma once

#include "ascii/ascii.h"
#include "engine/format/edit_mask.h"

namespace zve {

// A place where nothing was typed yet: a blank as wide as a digit.
constexpr char32_t kUntyped = U'\u2007';

std::unique_ptr<const EditMask> readTextMask(std::string_view mask);
std::unique_ptr<const EditMask> readNumberMask(std::string_view mask);
std::unique_ptr<const EditMask> readMomentMask(std::string_view mask, MaskKind kind);

using ascii::isDigit;
std::u32string decodeText(std::string_view utf8);
std::string encodeText(std::u32string_view text);

// Places to type into, with fixed signs between them.
class SlotMask : public EditMask {
  public:
    bool isEmpty(const std::u32string& text) const override;
    bool isAtEnd(const MaskedText& field) const override;
    bool type(MaskedText& field, char32_t character) const override;
    void erase(MaskedText& field, bool forward) const override;
    std::size_t beside(const MaskedText& field, bool forward) const override;
    std::optional<std::size_t> firstPlace(const std::u32string& text) const override;

  protected:
    struct Slot {
        char kind = '\0';  // the mask's own letter; none for a fixed sign
        char32_t sign = 0;
    };
    void addSign(char32_t sign) { slots_.push_back({'\0', sign}); }
    void addSlots(char kind, std::size_t count) { slots_.insert(slots_.end(), count, {kind, kUntyped}); }
    const std::vector<Slot>& slots() const { return slots_; }
    bool hasSlots() const;
    bool isSign(std::size_t place) const { return slots_[place].kind == '\0'; }

    std::u32string untyped() const;
    std::size_t pastSigns(std::size_t place) const;
    bool isRightBehind(std::size_t place, char32_t sign) const;
    // Keys in the field as they were typed, between what stands before them and behind `rest`.
    MaskedText asTyped(const MaskedText& start, std::u32string_view keys, std::size_t rest) const;
    // The text with all of the mask's signs, also for a field that shows nothing.
    std::u32string whole(const std::u32string& text) const;
    // Puts a character into its slot; answers the place behind it, or nothing when it doesn't fit.
    virtual std::optional<std::size_t> put(std::u32string& text, std::size_t place,
                                           char32_t character) const = 0;
    // Somebody went on to the next part by typing the sign before it.
    virtual void leave(std::u32string& /*text*/, std::size_t /*place*/) const {}

  private:
    std::vector<Slot> slots_;
};

}  // namespace zve
