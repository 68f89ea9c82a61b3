// What the program does while a server is at work, and nobody who asked for it says so himself.
#pragma once

#include <functional>

// Each wait begins with a call of `begin`. Its answer is asked again and again while it lasts, also before
// it; false ends it.
void kxvmDbWhileServersWork(std::function<std::function<bool()>()> begin);
