// What each key does in a field with an edit mask, such as "###-##-####", "#,##0.00" or "dd.mm.yyyy". Knows
// no window: an entry field hands in what it shows and where the caret stands, and shows what comes back.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/format/value.h"

namespace zve {

// Numbered as dialogs and stored styles name them.
enum class MaskKind { String = 1, Number = 2, Date = 3, Time = 4, DateTime = 5, Decimal = 6 };
Type typeOf(MaskKind kind);
MaskKind maskKindOf(Type type);

// Places count characters.
struct MaskedText {
    std::u32string text;
    std::size_t anchor = 0;  // where the selection began; at the caret for none
    std::size_t caret = 0;
    bool operator==(const MaskedText&) const = default;
};

class EditMask {
  public:
    virtual ~EditMask() = default;

    virtual MaskedText show(const Value& value) const = 0;
    // Null for a field that is empty, and for one that holds no value yet: isEmpty tells them apart. What the
    // mask doesn't ask for, such as a date's year, comes from the value before.
    virtual Value value(const std::u32string& text, const Value& before = {}) const = 0;
    virtual bool isEmpty(const std::u32string& text) const = 0;
    // Whether nothing more can be typed behind the caret.
    virtual bool isAtEnd(const MaskedText& field) const = 0;

    // Types a character in place of the selection. False when the character doesn't fit there; the field is
    // as it was.
    virtual bool type(MaskedText& field, char32_t character) const = 0;
    // Whoever typed so many digits and ends them by a sign has typed a whole part: "1." over the 17th is the
    // first.
    virtual void endPart(MaskedText& /*field*/, std::size_t /*digits*/) const {}
    // Whoever typed these keys over a year that stood there may be done with it: "26" over 2024 is none of
    // 2624.
    virtual void shortenYear(MaskedText& /*field*/, std::u32string_view /*keys*/) const {}
    // Deletes the selection, or one character before or behind the caret.
    virtual void erase(MaskedText& field, bool forward) const = 0;
    // Where an arrow key leads: past what nobody can type.
    virtual std::size_t beside(const MaskedText& field, bool forward) const = 0;
    // The value that an arrow of a spin button leads to; dates count in the part where the caret stands.
    virtual Value stepped(const MaskedText& field, const Value& value, int steps) const = 0;

    // ---- What isn't written as the mask has it
    // All of a value that the mask would show only in part.
    virtual std::string wholeText(const Value& value) const;
    // Null when the text, taken as one value, is none that the mask has room for.
    virtual Value read(const std::u32string& text, const Value& before) const = 0;
    // The text as it was typed, when keys that were typed into the field one after the other mean something
    // else than the mask made of them: "2024-" where it asks for the month first.
    virtual std::optional<MaskedText> strayed(const MaskedText& start, std::u32string_view keys) const = 0;
    // The place that still lacks its digit where such keys end half-way: "130" may be 1:30 or 13:05.
    virtual std::optional<std::size_t> openPlace(const MaskedText& /*start*/,
                                                 std::u32string_view /*keys*/) const {
        return std::nullopt;
    }
    // Where typing goes on best in a field that holds nothing, or no more than a zero.
    virtual std::optional<std::size_t> firstPlace(const std::u32string& text) const = 0;
    // Whether the stored text says if its column's texts hold the mask's own signs: both look alike.
    virtual bool tellsSigns(const Value& /*stored*/) const { return false; }
    // Whether a pasted text stands for the whole value, and not for a part of it.
    virtual bool takesWholeValues() const { return true; }
};

// Makes a mask ready for typing; null when it can't be typed into.
std::unique_ptr<const EditMask> readEditMask(std::string_view mask, MaskKind kind);
// Takes every value of the kind as a person writes it: for a field whose mask is missing or can't be typed
// into.
std::unique_ptr<const EditMask> freeEntry(MaskKind kind);

// Whether the mask shows all of the value, so that typing into it loses nothing.
bool hasRoomFor(const EditMask& mask, const Value& value);
// What a field with the mask shows for the value.
std::string maskedText(const EditMask& mask, const Value& value);
Value maskedValue(const EditMask& mask, std::string_view text);  // null: it is none in the mask's way

// The text with the mask's own signs, or without them, as another one that tells it; null: as it is.
Value storedLike(const EditMask& mask, const Value& text, const Value& other);
// What a person may mean who looks for the text: as it is, and without or with the mask's own signs.
std::vector<std::string> storedForms(const EditMask& mask, std::string_view text);

// The value of a text that may hold only half a date: the rest is that of the value before.
Value wholeValue(const EditMask& mask, std::u32string text, const Value& before);

// Types what fits and passes over the rest, such as the signs that the mask has already. False when there was
// such a rest.
bool typeText(const EditMask& mask, MaskedText& field, std::u32string_view text);
// The field with the text in place of its selection, as fields without a mask have it.
MaskedText inserted(const MaskedText& field, std::u32string_view text);

// ---- Spin buttons ----
struct SpinRange {
    Value least;  // null: no bound
    Value most;
    bool holds(const Value& value) const;
    Value nearest(const Value& value) const;
};
// "1~~100", "1~100" or both with a TAB between, as objects store values; either side may be missing. Nothing
// for bounds of another kind, or the wrong way round.
std::optional<SpinRange> readSpinRange(std::string_view text, MaskKind kind);

}  // namespace zve
