// Masks for texts: "!" and "^" make letters large and small, "#" takes digits, "a" letters and digits, "x"
// anything.
#include <algorithm>

#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"
#include "engine/format/picture_text.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

constexpr char kDigit = '#';
constexpr char kUpper = '!';
constexpr char kLower = '^';
constexpr char kAlphanumeric = 'a';
constexpr char kAny = 'x';
constexpr std::string_view kSlots = "#!^ax";

bool isLetter(char32_t character) {
    return capitalLetter(character) != smallLetter(character) || character >= 0xDF;
}

class TextMask final : public SlotMask {
  public:
    bool read(std::string_view text) {
        PictureReader reader(text);
        while (!reader.atEnd()) {
            if (const auto literal = reader.readLiteral()) {
                for (const char32_t sign : decodeText(*literal)) addSign(sign);
                continue;
            }
            const std::string_view rest = reader.rest();
            const char c =
                rest[0] == 'X' || rest[0] == 'A' ? static_cast<char>(rest[0] + ('a' - 'A')) : rest[0];
            std::size_t length = 1;
            while (length < rest.size() && continuesCharacter(rest[length])) ++length;
            if (kSlots.find(c) != std::string_view::npos)
                addSlots(c, 1);
            else
                addSign(decodeText(rest.substr(0, length))[0]);
            reader.skip(length);
        }
        return hasSlots();
    }

    MaskedText show(const Value& value) const override {
        MaskedText field{untyped()};
        const std::u32string text = decodeText(displayText(value));
        if (hasSigns(text)) return {field.text.replace(0, text.size(), text)};
        std::size_t next = 0;
        for (std::size_t i = 0; i < slots().size() && next < text.size(); ++i)
            if (!isSign(i)) field.text[i] = text[next++];
        return field;
    }

    Value value(const std::u32string& text, const Value& before) const override {
        if (isEmpty(text)) return {};
        const bool keepsSigns = hasSigns(decodeText(displayText(before)));
        std::u32string typed;
        const std::size_t end = endOfTyped(text);
        for (std::size_t i = 0; i < end; ++i)
            if (keepsSigns || !isSign(i)) typed += text[i];
        typed.erase(typed.find_last_not_of(kUntyped) + 1);
        std::ranges::replace(typed, kUntyped, U' ');
        return encodeText(typed);
    }

    Value stepped(const MaskedText&, const Value& value, int) const override { return value; }

    Value read(const std::u32string& text, const Value& before) const override {
        MaskedText field;
        for (const char32_t character : text)
            if (!isOtherSign(field.caret, character) && !type(field, character)) return {};
        // A sign that leads on leaves places free, where nobody could tell what isn't there.
        const std::u32string typed = field.text.substr(0, field.caret);
        return typed.find(kUntyped) == std::u32string::npos ? value(field.text, before) : Value();
    }
    // More than there is room for: letter by letter, only the rest of it would be missing.
    std::optional<MaskedText> strayed(const MaskedText& start, std::u32string_view keys) const override {
        MaskedText field = start;
        for (std::size_t i = 0; i < keys.size(); ++i) {
            const bool isFull = i > 0 && isAtEnd(field);
            if (!type(field, keys[i]) && isFull) return asTyped(start, keys, slots().size());
        }
        return std::nullopt;
    }
    bool takesWholeValues() const override { return false; }
    bool tellsSigns(const Value& stored) const override {
        std::size_t sign = 0;
        while (sign < slots().size() && !isSign(sign)) ++sign;
        return sign < slots().size() && sign < endOfTyped(show(stored).text) && hasRoomFor(*this, stored) &&
               !isNull(read(decodeText(displayText(stored)), stored));
    }

  protected:
    // In the place of the mask's own, as the first one in "508-555-1234" where that has "(###) ###-####".
    bool isOtherSign(std::size_t place, char32_t character) const {
        if (place == 0 || place >= slots().size() || !isSign(place - 1)) return false;
        const char kind = slots()[place].kind;
        return (kind == kDigit || kind == kAlphanumeric) && !isDigit(character) && !isLetter(character);
    }
    // Signs that only lead on from there don't count.
    std::size_t endOfTyped(const std::u32string& text) const {
        std::size_t end = text.size();
        while (end > 0 && (isSign(end - 1) || text[end - 1] == kUntyped)) --end;
        return text.find(kUntyped, end) == text.npos ? text.size() : end;
    }
    // Some values were stored with the mask's signs. So was the beginning of one, but a letter or digit there
    // may be its own.
    bool hasSigns(const std::u32string& text) const {
        if (text.size() > slots().size()) return false;
        bool isKnown = text.size() == slots().size();
        for (std::size_t i = 0; i < text.size(); ++i) {
            if (!isSign(i)) continue;
            if (text[i] != slots()[i].sign) return false;
            isKnown |= !isDigit(text[i]) && !isLetter(text[i]);
        }
        return isKnown;
    }
    std::optional<std::size_t> put(std::u32string& text, std::size_t place,
                                   char32_t character) const override {
        const char kind = slots()[place].kind;
        if (character < U' ') return std::nullopt;
        // Who types a sign that the mask has just put there means that one.
        if (!isDigit(character) && !isLetter(character) && isRightBehind(place, character))
            return std::nullopt;
        if (kind == kDigit) character = plainInNumber(character);
        if (kind == kDigit && !isDigit(character)) return std::nullopt;
        if (kind == kAlphanumeric && !isDigit(character) && !isLetter(character)) return std::nullopt;
        if (kind == kUpper || kind == kLower)
            character = kind == kUpper ? capitalLetter(character) : smallLetter(character);
        text[place] = character;
        return place + 1;
    }
};

}  // namespace

std::unique_ptr<const EditMask> readTextMask(std::string_view text) {
    if (text == "None") return freeEntry(MaskKind::String);
    auto mask = std::make_unique<TextMask>();
    return mask->read(text) ? std::move(mask) : nullptr;
}

}  // namespace zve
