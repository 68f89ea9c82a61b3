// Databases behind a server: how a session with one begins, and how the program lives while one is at work.
#pragma once

#include "connection.h"

#include <atomic>
#include <chrono>
#include <future>

// Takes what a connection needs, and what its owner wants of it. Options that the driver would ignore are an
// error.
KX_DBERROR kxdbSetServerOptions(KX_DBCONNECTION& connection, const KX_DBLOGIN& login);
// An error: it can't be used.
KX_DBERROR kxdbBeginSession(KX_DBCONNECTION& connection);

// Whether the error tells that the server is gone, or has given up the session.
bool kxdbIsLoss(const KX_DBCONNECTION& connection, const KX_DBERROR& error);
// Whether an idle session has ended meanwhile; that costs nothing as long as the server is silent.
bool kxdbWentAway(KX_DBCONNECTION& connection);
// Ends what the server is at for the session, which can't say so itself.
std::future<KX_DBERROR> kxdbInterrupt(const KX_DBCONNECTION& connection);

// Writes, and lets the program live meanwhile.
struct KX_DBWRITER {
    std::function<bool()> goOn;
    std::atomic<bool> isStopped = false;  // `goOn` said so once
    bool isEnded = false;                 // somebody else has rolled back
    std::chrono::milliseconds lockTimeout{0};
    std::chrono::steady_clock::time_point lockedSince{};

    bool ask();
    const char* whyOver() const;  // null: he may go on
};
