// The words of SQL.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "database/dialect.h"

// Words, numbers, quoted texts and single signs, without comments. All are pieces of the text itself.
// Of what only looks like a comment, and is run, each word is there behind its "/*!".
std::vector<std::string_view> kxdbWords(std::string_view sql, KX_DBDIALECT dialect = {});
bool kxdbIsSameWord(std::string_view left, std::string_view right);  // of SQL, whatever their case
bool kxdbIsOneOf(std::string_view word, std::initializer_list<std::string_view> words);
bool kxdbBeginsRead(const std::vector<std::string_view>& words);  // a SELECT, or what else gives rows
bool kxdbIsWordCharacter(char c);
// The text that a quoted word stands for; nothing for any other word.
std::optional<std::string> kxdbTextIn(std::string_view word, KX_DBDIALECT dialect = {});
bool kxdbIsQuotedName(std::string_view word, KX_DBDIALECT dialect = {});
// The name that a word means, with or without quotes.
std::string kxdbNameIn(std::string_view word, KX_DBDIALECT dialect = {});
