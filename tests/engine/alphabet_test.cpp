#include "engine/format/alphabet.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

TEST(Alphabet, HasEachLetterInItsPlace) {
    const std::vector<std::string> sorted = {"",         "10",     "Adam",        "apple",   "Apple pie",
                                             "de Vries", "Eaton",  "e\u0301cran", "Écran",   "Émile",
                                             "Emilia",   "Émilia", "Müller",      "Mullers", "Œuvre",
                                             "Oz",       "resume", "résumé",      "Ёлка",    "Жуков"};
    for (std::size_t left = 0; left < sorted.size(); ++left)
        for (std::size_t right = 0; right < sorted.size(); ++right)
            EXPECT_EQ(zve::compareInAlphabet(sorted[left], sorted[right]), left <=> right)
                << sorted[left] << ' ' << sorted[right];
}

}  // namespace
