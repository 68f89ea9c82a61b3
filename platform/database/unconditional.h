// SELECTs of SQLite without their conditions.
#pragma once

#include <string>
#include <string_view>

struct KX_DBCONNECTION;

// The SELECT for all rows of its tables together. What gives one of several values gives the widest, so that
// nothing depends on the rows but how large a value is. Tables stand without "main.", so that others can take
// their place. Where rows make further ones, only the first are left.
std::string kxdbWithoutConditions(std::string_view select);
// An average is so much more there than the value of the only row, which has fewer decimals.
constexpr double kDbAboveValue = 0.0625;
// Lets the connection run such a SELECT.
void kxdbAddWidest(const KX_DBCONNECTION& connection);
