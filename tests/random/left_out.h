// Commands that random programs don't give: they print, leave the program or wait for another one.
#pragma once

#include <set>

inline const std::set<unsigned> kLeftOut = {1452, 2308, 3009, 3121, 167,  3139, 3140, 1438, 3122,
                                            1322, 3112, 3155, 3158, 3106, 1994, 1998, 1996};
