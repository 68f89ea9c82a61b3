#include <algorithm>

#include "ascii/utf8.h"
#include "engine/format/mask_kinds.h"

namespace zve {

std::u32string decodeText(std::string_view utf8) {
    constexpr char32_t kBroken = U'\uFFFD';
    std::u32string text;
    while (!utf8.empty()) {
        const char32_t character = ascii::readCharacter(utf8);
        text += character ? character : kBroken;
    }
    return text;
}

std::string encodeText(std::u32string_view text) {
    std::string utf8;
    for (const char32_t character : text) ascii::appendCharacter(utf8, character);
    return utf8;
}

bool SlotMask::hasSlots() const {
    return std::ranges::any_of(slots_, [](const Slot& slot) { return slot.kind != '\0'; });
}

std::u32string SlotMask::untyped() const {
    std::u32string text;
    for (const Slot& slot : slots_) text += slot.sign;
    return text;
}

std::u32string SlotMask::whole(const std::u32string& text) const {
    return text.size() == slots_.size() ? text : untyped();
}

bool SlotMask::isEmpty(const std::u32string& text) const {
    return whole(text) == untyped();
}

std::size_t SlotMask::pastSigns(std::size_t place) const {
    while (place < slots_.size() && isSign(place)) ++place;
    return place;
}

bool SlotMask::isAtEnd(const MaskedText& field) const {
    return pastSigns(field.caret) >= slots_.size();
}

bool SlotMask::isRightBehind(std::size_t place, char32_t sign) const {
    for (; place > 0 && isSign(place - 1); --place)
        if (slots_[place - 1].sign == sign) return true;
    return false;
}

bool SlotMask::type(MaskedText& field, char32_t character) const {
    MaskedText changed = field;
    changed.text = whole(field.text);
    if (changed.anchor != changed.caret) erase(changed, true);
    changed.caret = std::min(changed.caret, slots_.size());
    const std::size_t place = pastSigns(changed.caret);
    std::optional<std::size_t> next;
    if (place < slots_.size()) next = put(changed.text, place, character);
    // A sign that was just passed, or the one that ends this part.
    if (!next && isRightBehind(place, character)) next = place;
    for (std::size_t ahead = place; !next && ahead < slots_.size(); ++ahead) {
        if (!isSign(ahead) || slots_[ahead].sign != character) continue;
        leave(changed.text, place);
        next = ahead + 1;
    }
    if (!next) return false;
    const std::size_t further = pastSigns(*next);
    changed.caret = changed.anchor = further < slots_.size() ? further : *next;
    field = std::move(changed);
    return true;
}

void SlotMask::erase(MaskedText& field, bool forward) const {
    field.text = whole(field.text);
    std::size_t from = std::min({field.anchor, field.caret, slots_.size()});
    std::size_t to = std::min(std::max(field.anchor, field.caret), slots_.size());
    if (from == to && forward) {
        to = std::min(pastSigns(from) + 1, slots_.size());
    } else if (from == to) {
        while (from > 0 && isSign(from - 1)) --from;
        if (from > 0) --from;
    }
    for (std::size_t i = from; i < to; ++i) field.text[i] = slots_[i].sign;
    field.caret = field.anchor = from;
}

std::size_t SlotMask::beside(const MaskedText& field, bool forward) const {
    std::size_t place = std::min(field.caret, slots_.size());
    if (forward) return std::min(pastSigns(pastSigns(place) + 1), slots_.size());
    const std::size_t start = place;
    while (place > 0 && isSign(place - 1)) --place;
    // Before the first slot there is nothing to go to.
    return place > 0 ? place - 1 : start;
}

std::optional<std::size_t> SlotMask::firstPlace(const std::u32string& text) const {
    return isEmpty(text) ? std::optional(pastSigns(0)) : std::nullopt;
}

MaskedText SlotMask::asTyped(const MaskedText& start, std::u32string_view keys, std::size_t rest) const {
    const std::u32string before = whole(start.text);
    const auto piece = [&](std::size_t first, std::size_t last) {
        std::u32string text;
        for (std::size_t i = first; i < last; ++i)
            if (!isSign(i) && before[i] != kUntyped) text = before.substr(first, last - first);
        std::erase(text, kUntyped);
        return text;
    };
    const auto [from, to] = std::minmax(start.anchor, start.caret);
    MaskedText field{piece(0, std::min(from, before.size())).append(keys)};
    field.anchor = field.caret = field.text.size();
    field.text += piece(std::max(rest, to), before.size());
    return field;
}

}  // namespace zve
