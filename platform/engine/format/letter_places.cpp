#include "engine/format/letter_places.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>

#include "ascii/ascii.h"

namespace zve {
namespace {

struct Accented {
    char32_t letter;
    std::u32string_view forms;
};
constexpr Accented kAccented[] = {
    {U'a', U"àáâãäåæāăąǎǟǡǣǻǽȁȃȧḁạảấầẩẫậắằẳẵặ"},
    {U'b', U"ḃḅḇ"},
    {U'c', U"çćĉċčḉ"},
    {U'd', U"ðďđḋḍḏḑḓ"},
    {U'e', U"èéêëēĕėęěȅȇȩḕḗḙḛḝẹẻẽếềểễệ"},
    {U'f', U"ḟ"},
    {U'g', U"ĝğġģǧǵḡ"},
    {U'h', U"ĥħȟḣḥḧḩḫẖ"},
    {U'i', U"ìíîïĩīĭįıĳǐȉȋḭḯỉị"},
    {U'j', U"ĵǰ"},
    {U'k', U"ķĸǩḱḳḵ"},
    {U'l', U"ĺļľŀłḷḹḻḽ"},
    {U'm', U"ḿṁṃ"},
    {U'n', U"ñńņňŉŋǹṅṇṉṋ"},
    {U'o', U"òóôõöøōŏőœơǒǫǭǿȍȏȫȭȯȱṍṏṑṓọỏốồổỗộớờởỡợ"},
    {U'p', U"ṕṗ"},
    {U'r', U"ŕŗřȑȓṙṛṝṟ"},
    {U's', U"ßśŝşšșṡṣṥṧṩ"},
    {U't', U"þţťŧțṫṭṯṱẗ"},
    {U'u', U"ùúûüũūŭůűųưǔǖǘǚǜȕȗṳṵṷṹṻụủứừửữự"},
    {U'v', U"ṽṿ"},
    {U'w', U"ŵẁẃẅẇẉẘ"},
    {U'x', U"ẋẍ"},
    {U'y', U"ýÿŷȳẏẙỳỵỷỹ"},
    {U'z', U"źżžẑẓẕ"},
    {U'α', U"ά"},
    {U'ε', U"έ"},
    {U'η', U"ή"},
    {U'ι', U"ΐίϊ"},
    {U'ο', U"ό"},
    {U'υ', U"ΰϋύ"},
    {U'ω', U"ώ"},
    {U'е', U"ѐё"},
    {U'σ', U"ς"},
    {U'כ', U"ך"},
    {U'מ', U"ם"},
    {U'נ', U"ן"},
    {U'פ', U"ף"},
    {U'צ', U"ץ"},
    {U'ا', U"آأإٱ"},
    {U'ه', U"ةہ"},
    {U'و', U"ؤ"},
    {U'ي', U"ئىی"},
    {U'ك', U"ک"},
    {U'あ', U"ぁ"},
    {U'い', U"ぃ"},
    {U'う', U"ぅゔ"},
    {U'え', U"ぇ"},
    {U'お', U"ぉ"},
    {U'か', U"がゕ"},
    {U'き', U"ぎ"},
    {U'く', U"ぐ"},
    {U'け', U"げゖ"},
    {U'こ', U"ご"},
    {U'さ', U"ざ"},
    {U'し', U"じ"},
    {U'す', U"ず"},
    {U'せ', U"ぜ"},
    {U'そ', U"ぞ"},
    {U'た', U"だ"},
    {U'ち', U"ぢ"},
    {U'つ', U"づっ"},
    {U'て', U"で"},
    {U'と', U"ど"},
    {U'は', U"ばぱ"},
    {U'ひ', U"びぴ"},
    {U'ふ', U"ぶぷ"},
    {U'へ', U"べぺ"},
    {U'ほ', U"ぼぽ"},
    {U'や', U"ゃ"},
    {U'ゆ', U"ゅ"},
    {U'よ', U"ょ"},
    {U'わ', U"ゎ"},
};

// Accents, vowels and tones that are written at a letter, and what lengthens it.
constexpr struct {
    char32_t first, last;
} kMarks[] = {{0x300, 0x36F}, {0x591, 0x5C7},   {0x640, 0x640},   {0x64B, 0x65F},  {0x670, 0x670},
              {0xE47, 0xE4E}, {0x200B, 0x200F}, {0x3099, 0x309A}, {0x30FC, 0x30FC}};

// Each letter is followed by those that stand between it and the next one of computers; a comma joins those
// that share a place.
constexpr std::u32string_view kEverywhere = U"г ґ;д ђ;е є;и і ї ј;л љ;н њ;т ћ;у ў;ب پ;ج چ;ز ژ;ك گ";
constexpr struct {
    std::string_view languages;
    std::u32string_view order;
} kAlphabets[] = {
    {"sv fi", U"z å ä,æ ö,ø"},
    {"da nb nn no", U"z æ,ä ø,ö å,aa"},
    {"is fo", U"a á;d ð;e é;i í;o ó;u ú;y ý;z þ æ ö,ø å"},
    {"es gl eu", U"n ñ"},
    {"pl", U"a ą;c ć;e ę;l ł;n ń;o ó;s ś;z ź ż"},
    {"cs", U"c č;h ch;r ř;s š;z ž"},
    {"sk", U"a ä;c č;h ch;o ô;s š;z ž"},
    {"hu", U"c cs;d dz;g gy;l ly;n ny;o ö,ő;s sz;t ty;u ü,ű;z zs"},
    {"tr az", U"c ç;g ğ;h ı,I;o ö;s ş;u ü"},
    {"ro", U"a ă â;i î;s ș,ş;t ț,ţ"},
    {"hr bs sl", U"c č ć;d đ;l lj;n nj;s š;z ž"},
    {"et", U"s š z ž;w õ ä ö ü"},
    {"lv", U"c č;g ģ;k ķ;l ļ;n ņ;s š;z ž"},
    {"lt", U"c č;i,y;s š;z ž"},
    {"sq", U"c ç;d dh;e ë;g gj;l ll;n nj;r rr;s sh;t th;x xh;z zh"},
    {"vi", U"a ă,ằ,ắ,ẳ,ẵ,ặ â,ầ,ấ,ẩ,ẫ,ậ;d đ;e ê,ề,ế,ể,ễ,ệ;o ô,ồ,ố,ổ,ỗ,ộ ơ,ờ,ớ,ở,ỡ,ợ;u ư,ừ,ứ,ử,ữ,ự"},
    {"fa", U"و ه"},
};

char32_t smallLetter(char32_t letter, locale_t locale) {
    constexpr char32_t kFirst = 0x30A1, kLast = 0x30F6, kDistance = 0x60;
    if (letter >= kFirst && letter <= kLast) return letter - kDistance;  // the other way to write Japanese
    return locale ? static_cast<char32_t>(towlower_l(static_cast<wint_t>(letter), locale)) : letter;
}

std::u32string_view takeUntil(std::u32string_view& text, char32_t end) {
    const std::u32string_view taken = text.substr(0, text.find(end));
    text.remove_prefix(std::min(taken.size() + 1, text.size()));
    return taken;
}

}  // namespace

LetterPlaces::LetterPlaces(std::string_view language) {
    const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    Places small{};
    for (char32_t letter = 0; letter < small.size(); ++letter)
        small[letter] = std::min<char32_t>(smallLetter(letter, locale), small.size() - 1);
    if (locale) freelocale(locale);
    for (char32_t letter = 0; letter < places_.size(); ++letter) places_[letter] = letter << kRoom;
    for (const auto& [letter, forms] : kAccented)
        for (const char32_t form : forms) places_[form] = letter << kRoom;

    Places own{};
    put(kEverywhere, own);
    for (const auto& [languages, order] : kAlphabets)
        if (!language.empty() && languages.find(language) != languages.npos) put(order, own);
    for (char32_t letter = 0; letter < own.size(); ++letter)
        if (own[letter]) places_[letter] = own[letter];
    const Places ofSmall = places_;
    for (char32_t letter = 0; letter < places_.size(); ++letter)
        if (!own[letter]) places_[letter] = ofSmall[small[letter]];
    for (const auto& [first, last] : kMarks)
        std::fill(places_.begin() + first, places_.begin() + last + 1, 0);
    for (char32_t letter = 0; letter < isPlain_.size(); ++letter)
        isPlain_[letter] =
            places_[letter] == small[letter] << kRoom &&
            std::ranges::find(pairs_, static_cast<char>(small[letter]), &Pair::first) == pairs_.end();
}

void LetterPlaces::put(std::u32string_view order, Places& own) {
    while (!order.empty()) {
        std::u32string_view letters = takeUntil(order, U';');
        for (std::uint32_t place = places_[letters.front()]; !letters.empty(); ++place)
            putItem(takeUntil(letters, U' '), place, own);
    }
}

void LetterPlaces::putItem(std::u32string_view item, std::uint32_t place, Places& own) {
    while (!item.empty()) {
        const std::u32string_view letter = takeUntil(item, U',');
        if (letter.size() == 1)
            own[letter.front()] = place;
        else
            pairs_.push_back({static_cast<char>(letter[0]), static_cast<char>(letter[1]), place});
    }
}

std::uint32_t LetterPlaces::ofPair(char first, char second) const {
    const auto found = std::ranges::find_if(pairs_, [&](const Pair& pair) {
        return pair.first == ascii::toLower(first) && pair.second == ascii::toLower(second);
    });
    return found == pairs_.end() ? 0 : found->place;
}

}  // namespace zve
