// Servers answer only once they are done. Another thread does all work with them, while this one lets the
// program live.
#pragma once

#include "database/cursor.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

struct KX_DBCONNECTION;

// The other thread of a connection. It does one work after the other, for to begin a thread for each would
// take longer than most of them.
class KX_DBHELPER {
  public:
    ~KX_DBHELPER();
    std::future<bool> start(std::function<bool()> work);
    bool isItself() const { return std::this_thread::get_id() == id_; }

  private:
    void run();

    std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<std::packaged_task<bool()>> waiting_;
    bool isEnding_ = false;
    std::thread thread_;
    std::atomic<std::thread::id> id_;
};

// False: `goOn` gave up first.
template <typename Result>
bool kxdbWaitFor(const std::future<Result>& done, const std::function<bool()>& goOn) {
    constexpr std::chrono::milliseconds kBetweenQuestions{5};
    while (done.wait_for(kBetweenQuestions) != std::future_status::ready)
        if (!goOn()) return false;
    return true;
}

// Asked while a server works for somebody who doesn't say himself what to do meanwhile.
std::function<bool()> kxdbPatience();

// When `goOn` gives up, the work is ended, and the session with a server that doesn't answer to that either.
bool kxdbWaitAside(KX_DBCONNECTION& connection, const std::future<bool>& done,
                   const std::function<bool()>& goOn);
// The same for what has to come to its end: the session goes when the server takes too long, or `goOn` gives
// up. The server then rolls back by itself.
void kxdbFinishAside(KX_DBCONNECTION& connection, const std::future<bool>& done,
                     const std::function<bool()>& goOn);
// The same for the session's end, for which nobody waits long.
void kxdbEndAside(KX_DBCONNECTION& connection, const std::future<bool>& done);

// Whatever waits for the server's answer gets an error now.
void kxdbHangUp(KX_DBCONNECTION& connection);

// Nothing stops a driver that is looking for its server. Who doesn't want to wait leaves it alone; it ends
// with the program at the latest.
void kxdbLeaveAlone(std::future<KX_DBERROR> search);
