// The entry field with a mask: texts, numbers, dates and times are typed through a picture, and spin buttons
// lead through a range or a code table. It tells its parent of changes and the focus as an "EDIT" does.
#pragma once

#include <string>
#include <string_view>

#include "win32/types.h"

inline constexpr std::string_view KXEDIT_CLASS = "KXEDIT90";

enum KX_MASKKIND { MASK_STRING = 1, MASK_NUMBER, MASK_DATE, MASK_TIME, MASK_DATETIME, MASK_DECIMAL };

// A full field gives the focus to the next; an owner that answers its Tab key moves on by itself.
inline constexpr unsigned KXEM_AUTOSKIP = 0x01;
inline constexpr unsigned KXEM_SPIN = 0x02;
inline constexpr unsigned KXEM_READONLY = 0x04;  // only the spin buttons change it
inline constexpr unsigned KXEM_CODETABLE = 0x08;
inline constexpr unsigned KXEM_BARE =
    0x20;  // whoever made the field draws its spin buttons and minds the range

struct KX_EDITMASKSPIN {
    std::string range;  // "least~most", with one or two "~" or a TAB; either side may be missing
    int increment = 1;
    std::string codeTable;  // "shown TAB data/" for each entry
};

// CreateWindowEx's parameter; without one the field takes any text.
struct KX_EDITMASKCREATE {
    std::string mask;
    KX_MASKKIND kind = MASK_STRING;
    KX_EDITMASKSPIN spin = {};
    unsigned style = 0;  // KXEM_…
};

// A mask that nobody could type into is refused: the field keeps the one it has.
bool kxvmEditMaskSet(HWND field, std::string_view mask, KX_MASKKIND kind);
// The value as a person of the user's country writes it; with a code table, the data of an entry. Empty
// clears.
bool kxvmEditMaskSetValue(HWND field, std::string_view value);
// What the field shows; empty while nothing is typed.
std::string kxvmEditMaskGetText(HWND field);
// Independent of the user's country: 1234.5, 2024-01-31, a code table's data. Empty for no value.
std::string kxvmEditMaskGetValue(HWND field);

void kxvmEditMaskSetSkip(HWND field, bool skips);  // see KXEM_AUTOSKIP
void kxvmEditMaskSpinOn(HWND field);
void kxvmEditMaskSpinOff(HWND field);
void kxvmEditMaskStep(HWND field, int steps);  // as its buttons do
// Whether the person has just typed or pasted a number, or a whole date or time, and neither counted nor
// placed the caret since.
bool kxvmEditMaskIsBeingWritten(HWND field);
// `style` counts for KXEM_READONLY and KXEM_CODETABLE. A range that makes no sense is refused and nothing
// changes.
bool kxvmEditMaskSetSpin(HWND field, const KX_EDITMASKSPIN& spin, unsigned style);

// Whether two bounds of the field's kind make a range.
bool kxvmEditMaskCheckRange(HWND field, std::string_view least, std::string_view most);

// ---- Only hosts call this ----
// Whether the text is a value of the field's kind.
bool kxvmEditMaskParseValue(HWND field, std::string_view text);
