// Fields without a mask: "None" for texts, and what stands in for one that nobody could type through.
#include <algorithm>

#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"
#include "engine/format/written_value.h"

namespace zve {
namespace {

// Spin buttons count as through this mask; texts have no next one.
std::string_view countedAs(MaskKind kind) {
    switch (kind) {
        case MaskKind::Date:
            return "dd/mm/yyyy";
        case MaskKind::Time:
            return "hh:mm:ss";
        case MaskKind::DateTime:
            return "dd/mm/yyyy hh:mm:ss";
        default:
            return "#";
    }
}

class FreeEntry final : public EditMask {
  public:
    explicit FreeEntry(MaskKind kind) : kind_(kind) {}

    MaskedText show(const Value& value) const override { return {decodeText(displayText(value))}; }
    Value value(const std::u32string& text, const Value& before) const override {
        if (text.empty()) return {};
        if (isText()) return encodeText(text);
        // It may have more decimals, or parts of a second, than it shows.
        if (text == show(before).text) return before;
        const bool isNumber = kind_ == MaskKind::Number || kind_ == MaskKind::Decimal;
        return writtenValue(encodeText(text), isNumber ? Type::Decimal : typeOf(kind_));
    }
    bool isEmpty(const std::u32string& text) const override { return text.empty(); }
    bool isAtEnd(const MaskedText&) const override { return false; }
    bool type(MaskedText& field, char32_t character) const override {
        if (character < U' ') return false;
        if (field.anchor != field.caret) erase(field, true);
        field.text.insert(field.caret++, 1, character);
        field.anchor = field.caret;
        return true;
    }
    void erase(MaskedText& field, bool forward) const override {
        auto [from, to] = std::pair(std::min(field.anchor, field.caret), std::max(field.anchor, field.caret));
        if (from == to && forward) to = std::min(to + 1, field.text.size());
        if (from == to && !forward && from > 0) --from;
        field.text.erase(from, to - from);
        field.caret = field.anchor = from;
    }
    std::size_t beside(const MaskedText& field, bool forward) const override {
        if (forward) return std::min(field.caret + 1, field.text.size());
        return field.caret > 0 ? field.caret - 1 : 0;
    }
    Value stepped(const MaskedText&, const Value& value, int steps) const override {
        return isText() ? value : readEditMask(countedAs(kind_), kind_)->stepped({}, value, steps);
    }
    Value read(const std::u32string& text, const Value& before) const override { return value(text, before); }
    std::optional<MaskedText> strayed(const MaskedText&, std::u32string_view) const override {
        return std::nullopt;
    }
    std::optional<std::size_t> firstPlace(const std::u32string&) const override { return std::nullopt; }
    bool takesWholeValues() const override { return !isText(); }

  private:
    bool isText() const { return kind_ == MaskKind::String; }

    MaskKind kind_;
};

}  // namespace

std::unique_ptr<const EditMask> freeEntry(MaskKind kind) {
    return std::make_unique<FreeEntry>(kind);
}

}  // namespace zve
