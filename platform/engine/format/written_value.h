// What counts as a number, a date or a time where a person writes one: typed into a cell or a dialog,
// pasted, or looked for.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/format/value.h"

namespace zve {

// The value that is meant, or null when the text is none of the type: nothing is rounded, cut or left out.
// Numbers are written in the user's way, with or without the sign of a currency. Day and month stand as in
// the picture, else as the user writes them: a month that there isn't is never taken for the day.
Value writtenValue(std::string_view text, Type type, std::string_view picture = {});

// What somebody looks for who wrote that: a date of either century, or with the year at either end, where it
// doesn't say which.
std::vector<Value> soughtValues(std::string_view text, Type type, std::string_view picture = {});

// The text as dates are read, with plain signs: machines write "20261228" for 2026-12-28. Where the day or
// the month comes first, a century stands in place of the month, so that nobody's date becomes another one.
std::string writtenAsDate(std::string_view text);

// Whether a year that was made of two digits may as well be one of the century before.
bool isFarAhead(int year);
// Whether the date was read from a year of two digits that may as well be one of the century before.
bool isCenturyUnsure(std::string_view text, const Value& date);
// Whether a text that is refused lacks nothing but its century, or at least that.
bool needsWholeYear(std::string_view text, Type type, std::string_view picture = {});
// Whether digits alone may be a date whose year has two of them, at either end.
bool isShortDate(std::string_view digits);
constexpr std::string_view kNeedsWholeYear = " Write the year with four digits.";
// A sentence behind what refuses the text as a value of the type: what is wrong with that date. Empty where
// there is no more to say.
std::string_view faultOfDate(std::string_view text, Type type, std::string_view picture = {});

// The date that was typed over a former one: where people see that without its century, it keeps it as long
// as they leave the year. Null: they don't, or have its century before them.
Value inFormerCentury(std::string_view text, Type type, std::string_view picture, const Value& former,
                      std::string_view shown);

// A date without a time: among moments the whole day is meant.
std::optional<Date> writtenDay(std::string_view text, std::string_view picture = {});

// Without the sign of a currency, as in "-$5" and in "(5)" for sums that are missing.
std::string bareAmount(std::string_view written);

// For a column of real numbers. Null where a whole number, such as that of an account, would become another
// one.
Value realOf(const Value& number);
// For a column of any type of numbers. Null also for a fraction among whole ones.
Value exactly(const Value& number, Type type);

// What the decimal key of the keypad writes into such a value; 0: what the keyboard says.
char decimalKeySign(Type type);

// Some put them around what they look for, as SQL does.
std::string_view withoutQuotes(std::string_view text);

// The values of a list, which are separated by commas; by semicolons, where the person wants to. A text in
// quotes keeps them.
std::vector<std::string_view> writtenList(std::string_view text, Type type);
// Where fractions have a comma, "2,3" is one value or two. Empty: the list is clear; otherwise a sentence,
// with a blank before it, that says how to write either.
std::string faultOfList(std::string_view text, Type type);

// As expressions have the value in every country.
std::string inExpression(const Value& value, Type type);

// Reads a number as the user writes it; null when the text is no number. Exact where 18 digits suffice.
Value parseNumber(std::string_view text);

// Turns a text into a value of the type; null when it is none. Day, month and year may stand as in the
// picture, else as the user writes them.
Value parseValue(std::string_view text, Type type, std::string_view picture = {});

// A length of time, as MariaDB has in its columns of times: "123:59" are hours and minutes, and "-02:30:00"
// is less than none. Null: the text is something else.
Value writtenLength(std::string_view text);

// Objects store values as plain text, which means the same in every country. What a person wrote there by
// hand in the user's own way is read as well.
Value storedValue(std::string_view stored, Type type);
// From the stored text to what the user reads and types, and back. What is no value stays as it is.
std::string localText(std::string_view stored, Type type);
std::string storedText(std::string_view typed, Type type);
// The same for a number in a dialog, where "2,5" and "2.5" mean one thing unless the user parts thousands so.
std::string storedNumber(std::string_view typed);

}  // namespace zve
