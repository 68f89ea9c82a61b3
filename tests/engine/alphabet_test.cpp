#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/format/display_format.h"
#include "engine/property/letters.h"

namespace {

TEST(Alphabet, HasEachLetterInItsPlace) {
    const struct {
        const char* locale;
        std::vector<std::string> sorted;
    } cases[] = {
        {"", {"",       "10",     "Adam",   "apple",  "Apple pie", "de Vries", "Eaton", "e\u0301cran",
              "Écran",  "Émile",  "Emilia", "Émilia", "Müller",    "Mullers",  "Œuvre", "Oz",
              "resume", "résumé", "Ёлка",   "Жуков"}},
        {"sv_SE", {"Adam", "Olsson", "Zorn", "Åberg", "Ärlig", "Öberg", "Östen"}},
        {"da_DK", {"Adam", "Zorn", "Ærø", "Østergaard", "Aabenraa", "Åge", "Aalborg"}},
        {"cs_CZ", {"Cihla", "Cukr", "Čapek", "Dvořák", "Hrad", "Chalupa", "Ivan", "Rak", "Řehák", "Žák"}},
        {"pl_PL", {"Azor", "Ąbc", "Luty", "Łoś", "Maj", "Zupa", "Źdźbło", "Żaba"}},
        {"tr_TR", {"Cuma", "Çelik", "Hasan", "Irmak", "İnci", "Jale", "Oya", "Özgür", "Uğur", "Ümit"}},
        {"hu_HU", {"Cukor", "Cseh", "Dóra", "Nagy", "Nyár", "Sós", "Szabó", "Tamás", "Zoltán", "Zsolt"}},
        {"et_EE", {"saar", "šokk", "Zoo", "žanr", "tamm", "vesi", "õun", "äär"}},
        {"fa_IR", {"بابک", "پرویز", "تهران", "چمن", "حسن", "ژاله", "کامران", "گلی", "وحید", "هادی", "یوسف"}},
        {"ar_EG", {"إبراهيم", "أحمد", "أسامة", "باسم", "هدى", "وليد"}},
        {"ja_JP", {"いとう", "カトウ", "がもう", "きむら", "はしもと", "ばば", "はやし"}},
        {"th_TH", {"กมล", "เกษม", "ขวัญ", "เดช", "ธนา", "เ", "เ็"}},
        {"uk_UA", {"Гнат", "Ґалаґан", "Дмитро", "Ева", "Єва", "Іван", "Їжак", "Йосип"}},
    };
    for (const auto& [locale, sorted] : cases) {
        zve::setFormatSettings({.locale = locale});
        for (std::size_t left = 0; left < sorted.size(); ++left)
            for (std::size_t right = 0; right < sorted.size(); ++right)
                EXPECT_EQ(zve::compareInAlphabet(sorted[left], sorted[right]), left <=> right)
                    << locale << ' ' << sorted[left] << ' ' << sorted[right];
    }
    zve::setFormatSettings({});
}

TEST(Alphabet, LeavesOutAccentsHoweverTheyAreWritten) {
    for (const auto& [text, plain] : {std::pair("Núria Gómez", "Nuria Gomez"),
                                      {"Nu\u0301ria Gómez", "Nuria Gomez"},
                                      {"Straße Łódź Ærø", "Strasse Lodz AEro"},
                                      {"Жуков é\u0323", "Жуков e"},
                                      {"Ünal \xFF", "Unal \uFFFD"}})
        EXPECT_EQ(zve::withoutAccents(text), plain);
}

}  // namespace
