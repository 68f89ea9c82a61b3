// SELECTs of SQLite without their conditions.
#pragma once

#include <string>
#include <string_view>

struct KX_DBCONNECTION;

// The SELECT for all rows of its tables together. What gives one of several values gives the widest, so that
// nothing depends on the rows but how large a value is. Tables stand without "main.", so that others can take
// their place. Where rows make further ones, only the first are left. What is reckoned has as many decimals
// as it can have: differences are sums there, and what is divided has no end of them.
std::string kxdbWithoutConditions(std::string_view select);
// An average is so much more there than the value of the only row, which has fewer decimals.
constexpr double kDbAboveValue = 0.0618033988749;
// Lets the connection run such a SELECT.
void kxdbAddUnconditional(const KX_DBCONNECTION& connection);
