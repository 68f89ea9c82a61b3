// What the program does while a server is at work, and how long it waits for one.
#pragma once

#include <chrono>
#include <functional>

// Each wait begins with a call of `begin`. Its answer is asked again and again while it lasts, also before
// it; false ends it.
void kxvmDbWhileServersWork(std::function<std::function<bool()>()> begin);

inline constexpr int kDbSecondsToConnect = 10;
inline constexpr int kDbSecondsForLocks = 5;  // that others hold; as long as SQLite waits for them
// For work that was stopped, until the session is given up. What stands in an open transaction would be lost
// with it.
inline constexpr std::chrono::seconds kDbPatienceToStop{2}, kDbPatienceToStopTransaction{10};
inline constexpr std::chrono::seconds kDbPatienceToSave{10};  // or to roll back
inline constexpr std::chrono::seconds kDbPatienceToClose{1};
