// Compares texts in the alphabets of all languages; they stand in the order that ICU gives them.
#include <unicode/localpointer.h>
#include <unicode/ucol.h>
#include <unicode/uloc.h>

#include "engine/format/display_format.h"
#include "engine/property/letters.h"
#include "round.h"

// Letters that some alphabet joins with their neighbours, accents, signs, and damaged characters.
const char* const kPieces[] = {
    "a",  "b",  "c", "d", "e",    "g", "h",    "i",        "I",      "ı",      "İ",      "j",  "k",  "l",
    "n",  "o",  "s", "S", "t",    "u", "w",    "x",        "y",      "z",      "A",      "C",  "H",  "ž",
    "é",  "ä",  "å", "ö", "ø",    "æ", "œ",    "ß",        "ł",      "ð",      "đ",      "ħ",  "ŋ",  "·",
    "'",  "’",  "-", "_", " ",    "1", "0",    ".",        ",",      "\u0301", "\u0308", "и",  "й",  "і",
    "ґ",  "ё",  "α", "ά", "ς",    "א", "ا",    "أ",        "ه",      "ة",      "\u0654", "東", "か", "が",
    "カ", "ー", "ก", "เ", "\xff", "q", "\xc3", "\xe6\x9d", "\u00ad", "\u200f"};

string randomText(Round& round, int most) {
    string text;
    for (int pieces = round.below(most + 1); pieces > 0; --pieces) text += round.oneOf(kPieces);
    return text;
}

void compareIn(const char* locale, Round& round) {
    round.tell(locale);
    zve::setFormatSettings({.locale = locale});
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUCollatorPointer alphabet(ucol_open(locale, &error));
    for (int pair = 0; pair < 1000; ++pair) {
        const string same = randomText(round, 4);
        const string left = same + randomText(round, 3), right = same + randomText(round, 3);
        const int order = ucol_strcollUTF8(alphabet.getAlias(), left.data(), int(left.size()), right.data(),
                                           int(right.size()), &error);
        if (zve::compareInAlphabet(left, right) != (order ? order <=> 0 : left <=> right))
            round.differs("another order", '"' + left + "\" and \"" + right + '"');
    }
}

int main(int count, char** words) {
    Round round(count, words);
    for (int step = 0; step < 50; ++step)
        if (round.next()) compareIn(uloc_getAvailable(round.below(uloc_countAvailable())), round);
    return round.hasDifference();
}
