#include "control/edit/cell_editor.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/format/written_value.h"
#include "engine/rows/column.h"
#include "runtime/edit_mask/masked_field.h"
#include "runtime/edit_mask/paste_value.h"

namespace control {
namespace {

// Without the places behind it where nothing was typed.
std::string Said(std::string text) {
    constexpr std::string_view kUntyped = "\u2007";
    while (text.ends_with(kUntyped)) text.resize(text.size() - kUntyped.size());
    return text;
}

class MaskEditor final : public CellEditor {
  public:
    MaskEditor(CellKind kind, HWND field) : CellEditor(std::move(kind), field) {}

    std::string text() const override { return kxvmEditMaskGetText(window()); }
    void setText(const std::string& text) override { SetWindowText(window(), text); }
    Typed read() const override {
        const std::string plain = kxvmEditMaskGetValue(window());
        const bool isEmpty = text().empty();
        if (isEmpty && kind().terms.required) return {{}, MustHaveValue(kind().name)};
        if (plain.empty() && !isEmpty) return {{}, kind().hasNoRoomFor(Said(text()))};
        if (plain.empty()) return {};
        if (kind().terms.usesCodes)
            return kind().read(zve::Code{.display = text(), .data = plain, .hasData = true});
        zve::Value value = valueOf(plain);
        if (zve::isNull(value)) return {{}, CannotBe(Said(text()), kind().name)};
        const std::string problem = kind().outOfRange(value);
        return {std::move(value), problem};
    }
    std::string textOf(const zve::Value& value) const override {
        if (kind().terms.usesCodes) return kind().textOf(value);
        const auto mask = zve::readEditMask(kind().terms.mask, zve::maskKindOf(kind().type));
        return mask ? zve::maskedText(*mask, value) : zve::plainText(value);
    }
    bool paste(const zve::Value& value) override {
        const bool takesParts = kind().type == zve::Type::String && !kind().terms.usesCodes;
        return (!takesParts || isWhollySelected()) && kxvmEditMaskPasteValue(window(), written(value));
    }
    // Whoever types down a column leaves each value as he does without spin buttons.
    bool keeps(int key) const override {
        const bool counts = kind().terms.spins && (key == VK_UP || key == VK_DOWN);
        return key == VK_HOME || key == VK_END || (counts && !kxvmEditMaskIsBeingWritten(window()));
    }
    void step(int steps) override { kxvmEditMaskStep(window(), steps); }

  protected:
    void begin(const zve::Value& value) override { kxvmEditMaskSetValue(window(), written(value)); }

  private:
    // Null for a fraction where the column has whole numbers only.
    zve::Value valueOf(const std::string& plain) const {
        const zve::Type type = kind().type;
        return zve::isNumeric(type) ? zve::exactly(zve::numberFromPlainText(plain), type)
                                    : kind().valueOf(plain);
    }
    // As the field takes it; of a code table that is the text of the entry's value.
    std::string written(const zve::Value& value) const {
        const int entry = kind().terms.usesCodes && kind().codes ? kind().codes->find(value) : -1;
        if (entry >= 0) {
            const zve::Code& code = kind().codes->entries()[static_cast<std::size_t>(entry)];
            return code.stored();
        }
        const bool isNumber = zve::isNumeric(kind().type) && !kind().terms.usesCodes;
        return isNumber ? zve::displayText(value) : zve::plainText(value);
    }
};

unsigned StyleOf(const Terms& terms) {
    unsigned style = KXEM_BARE;
    if (terms.skips) style |= KXEM_AUTOSKIP;
    if (terms.spins) style |= KXEM_SPIN;
    if (terms.onlySpins) style |= KXEM_READONLY;
    if (terms.usesCodes) style |= KXEM_CODETABLE;
    return style;
}

}  // namespace

std::unique_ptr<CellEditor> MakeMaskEditor(HWND control, CellKind kind, const Seat& seat) {
    const Terms& terms = kind.terms;
    KX_EDITMASKCREATE request{terms.mask,
                              static_cast<KX_MASKKIND>(zve::maskKindOf(kind.type)),
                              {terms.spinRange, terms.spinIncrement, terms.usesCodes ? terms.codeTable : ""},
                              StyleOf(terms)};
    const DWORD alignment = seat.textFlags & DT_RIGHT    ? ES_RIGHT
                            : seat.textFlags & DT_CENTER ? ES_CENTER
                                                         : ES_LEFT;
    const HWND field = CreateWindowEx(0, KXEDIT_CLASS, "", WS_CHILD | alignment, 0, 0, 0, 0, control,
                                      ChildId(0), nullptr, &request);
    return field ? std::make_unique<MaskEditor>(std::move(kind), field) : nullptr;
}

}  // namespace control
