// Databases behind a server: how a session with one begins, and how the program lives while one is at work.
#pragma once

#include "connection.h"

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
bool kxdbWentAway(const KX_DBCONNECTION& connection);
// Another session with the same server. What the one before had under way is over.
bool kxdbReconnect(KX_DBCONNECTION& connection);

// False: `goOn` gave up first.
template <typename Result>
bool kxdbWaitFor(const std::future<Result>& done, const std::function<bool()>& goOn) {
    constexpr std::chrono::milliseconds kBetweenQuestions{5};
    while (done.wait_for(kBetweenQuestions) != std::future_status::ready)
        if (!goOn()) return false;
    return true;
}

// Servers answer only once they are done. Another thread waits for that, while this one asks `isOver` again
// and again; true ends the work.
bool kxdbExecAside(const KX_DBCONNECTION& connection, const std::function<bool()>& exec,
                   const std::function<bool()>& isOver);
