#include "engine/source/compiled.h"

#include <cstdint>

#include "engine/source/sealed.h"

namespace zve {
namespace {

// Numbers stand for properties, so a table that was changed means other objects.
constexpr std::uint64_t kTableMark = [] {
    std::uint64_t mark = digestOf({});
    for (const std::string_view name : PROPERTY_NAMES) mark = digestOf(name, mark);
    return mark;
}();
constexpr std::string_view kBeginning = "zvo1";

class Store {
  public:
    explicit Store(const Object& object) : bytes_(kBeginning) {
        number(kTableMark);
        text(object.release);
        text(object.savedRows);
        elements(object.elements);
    }
    std::string take() { return std::move(bytes_); }

  private:
    // Seven bits to a byte; all but the last have the eighth.
    void number(std::uint64_t value) {
        for (; value > 0x7F; value >>= 7) bytes_ += static_cast<char>(value | 0x80);
        bytes_ += static_cast<char>(value);
    }
    void text(std::string_view value) {
        number(value.size());
        bytes_ += value;
    }
    void elements(const std::vector<Element>& all) {
        number(all.size());
        for (const Element& element : all) {
            number(std::uint64_t(element.section));
            number(static_cast<std::uint32_t>(element.level));
            text(element.keyword);
            number(element.place);
            number(element.attributes.size());
            for (const Attribute& attribute : element.attributes) {
                number(attribute.property.row);
                if (!attribute.property.known()) text(attribute.name());
                number(attribute.index);
                number(std::uint64_t(attribute.form));
                text(attribute.value);
                text(attribute.expression);
            }
            elements(element.children);
        }
    }

    std::string bytes_;
};

class Load {
  public:
    explicit Load(std::string_view bytes) : rest_(bytes) {}

    bool isCompiledHere() {
        if (!rest_.starts_with(kBeginning)) return false;
        rest_.remove_prefix(kBeginning.size());
        return number() == kTableMark && isWhole_;
    }
    bool object(Object& object) {
        constexpr int kDeepest = 2;  // the columns of a table
        if (!isCompiledHere()) return false;
        object.release = text();
        object.savedRows = text();
        elements(object.elements, kDeepest);
        return isWhole_ && rest_.empty() && object.first(Section::OBJECT);
    }

  private:
    std::uint64_t number() {
        std::uint64_t value = 0;
        for (unsigned shift = 0; shift < 64 && !rest_.empty(); shift += 7) {
            const auto byte = static_cast<unsigned char>(rest_.front());
            rest_.remove_prefix(1);
            value |= std::uint64_t(byte & 0x7F) << shift;
            if (byte <= 0x7F) return value;
        }
        isWhole_ = false;
        return 0;
    }
    // What would be out of range means damage.
    std::uint64_t numberTo(std::uint64_t most) {
        const std::uint64_t value = number();
        if (value <= most) return value;
        isWhole_ = false;
        return 0;
    }
    // Everything that is counted takes up a byte at least.
    std::size_t count() { return numberTo(rest_.size()); }
    std::string text() {
        const std::size_t size = count();
        if (size > rest_.size()) isWhole_ = false;
        std::string value(rest_.substr(0, size));
        rest_.remove_prefix(value.size());
        return value;
    }
    Attribute attribute() {
        constexpr std::uint16_t kUnknown = PropertyId().row;
        Attribute attribute;
        attribute.property = PropertyId(std::uint16_t(numberTo(kUnknown)));
        if (!attribute.property.known())
            attribute.foreignName = std::make_shared<const std::string>(text());
        else if (attribute.property.row >= PROPERTY_ROW_COUNT)
            isWhole_ = false;
        attribute.index = std::uint16_t(numberTo(0xFFFF));
        attribute.form = Form(numberTo(std::uint64_t(Form::LOOSE)));
        attribute.value = text();
        attribute.expression = text();
        return attribute;
    }
    void elements(std::vector<Element>& all, int deepest) {
        const std::size_t size = count();
        if (size > 0 && deepest == 0) isWhole_ = false;
        for (std::size_t i = 0; i < size && isWhole_; ++i) {
            Element& element = all.emplace_back(Section(numberTo(std::uint64_t(Section::UNKNOWN))));
            element.level = static_cast<int>(numberTo(0xFFFFFFFF));
            element.keyword = text();
            element.place = number();
            const std::size_t attributes = count();
            for (std::size_t j = 0; j < attributes && isWhole_; ++j)
                element.attributes.push_back(attribute());
            elements(element.children, deepest - 1);
        }
    }

    std::string_view rest_;
    bool isWhole_ = true;
};

}  // namespace

std::string storeCompiled(const Object& object) {
    return Store(object).take();
}

bool isCompiledHere(std::string_view bytes) {
    return Load(bytes).isCompiledHere();
}

bool loadCompiled(std::string_view bytes, Object& object) {
    return Load(bytes).object(object);
}

}  // namespace zve
