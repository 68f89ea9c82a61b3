// Databases behind a server: how a session with one begins, and how the program lives while one is at work.
#pragma once

#include "connection.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <future>
#include <mutex>
#include <thread>

// Takes what a connection needs, and what its owner wants of it. Options that the driver would ignore are an
// error.
KX_DBERROR kxdbSetServerOptions(KX_DBCONNECTION& connection, const KX_DBLOGIN& login);
// An error: it can't be used.
KX_DBERROR kxdbBeginSession(KX_DBCONNECTION& connection);

// Whether the error tells that the server is gone, or has given up the session.
bool kxdbIsLoss(const KX_DBCONNECTION& connection, const KX_DBERROR& error);
// Whether an idle session has ended meanwhile; that costs nothing as long as the server is silent.
bool kxdbWentAway(const KX_DBCONNECTION& connection);
// Begins another session with the same server, for whoever has ended what the one before had under way.
bool kxdbReconnect(KX_DBCONNECTION& connection);

// False: `goOn` gave up first.
template <typename Result>
bool kxdbWaitFor(const std::future<Result>& done, const std::function<bool()>& goOn) {
    constexpr std::chrono::milliseconds kBetweenQuestions{5};
    while (done.wait_for(kBetweenQuestions) != std::future_status::ready)
        if (!goOn()) return false;
    return true;
}

// Servers answer only once they are done. Another thread does that work, while this one asks `isOver` again
// and again; true ends the work, and the session with a server that doesn't answer to that either.
bool kxdbWaitAside(const KX_DBCONNECTION& connection, std::future<bool> done,
                   const std::function<bool()>& isOver);
// The same for what nobody can end. The session goes when the server takes too long: it rolls back by itself.
bool kxdbFinishAside(const KX_DBCONNECTION& connection, std::future<bool> done,
                     const std::function<void()>& meanwhile);

// The other thread for many statements: to begin one for each would take longer than most of them.
class KX_DBHELPER {
  public:
    ~KX_DBHELPER();
    std::future<bool> start(const std::function<bool()>& work);  // once the last one is done

  private:
    void run();

    std::mutex mutex_;
    std::condition_variable changed_;
    std::packaged_task<bool()> waiting_;
    bool isEnding_ = false;
    std::thread thread_;
};

// Writes, and lets the program live meanwhile.
struct KX_DBWRITER {
    std::function<bool()> goOn;
    bool isAtWork = false;                // nobody else may call the database
    std::atomic<bool> isStopped = false;  // `goOn` said so once
    bool isEnded = false;                 // somebody else has rolled back
    KX_DBHELPER helper{};
    std::chrono::milliseconds lockTimeout{0};
    std::chrono::steady_clock::time_point lockedSince{};

    bool ask();
    const char* whyOver() const;  // null: he may go on
};
