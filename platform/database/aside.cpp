#include "aside.h"

#include "connection.h"
#include "database/patience.h"
#include "server.h"
#include "server_rows.h"

#include <QCoreApplication>
#include <QSqlDriver>

#include <sys/socket.h>

namespace {

using Clock = std::chrono::steady_clock;

std::function<std::function<bool()>()>& BeginPatience() {
    static std::function<std::function<bool()>()> begin;
    return begin;
}

bool IsDone(const std::future<KX_DBERROR>& search) {
    return search.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::vector<std::future<KX_DBERROR>>& LeftAlone() {
    static std::vector<std::future<KX_DBERROR>> all;
    [[maybe_unused]] static const bool ends = (qAddPostRoutine([] { LeftAlone().clear(); }), true);
    return all;
}

}  // namespace

void kxvmDbWhileServersWork(std::function<std::function<bool()>()> begin) {
    BeginPatience() = std::move(begin);
}

std::function<bool()> kxdbPatience() {
    return BeginPatience() ? BeginPatience()() : [] { return true; };
}

void kxdbLeaveAlone(std::future<KX_DBERROR> search) {
    std::erase_if(LeftAlone(), IsDone);
    LeftAlone().push_back(std::move(search));
}

void kxdbHangUp(KX_DBCONNECTION& connection) {
    const int socket = kxdbSocketOf(*connection.database.driver());
    if (socket < 0) return;
    shutdown(socket, SHUT_RDWR);
    connection.isLost = true;
}

KX_DBHELPER::~KX_DBHELPER() {
    if (!thread_.joinable()) return;
    {
        const std::lock_guard lock(mutex_);
        isEnding_ = true;
    }
    changed_.notify_one();
    thread_.join();
}

std::future<bool> KX_DBHELPER::start(std::function<bool()> work) {
    std::packaged_task<bool()> task(std::move(work));
    std::future<bool> done = task.get_future();
    {
        const std::lock_guard lock(mutex_);
        waiting_.push_back(std::move(task));
    }
    changed_.notify_one();
    if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
    return done;
}

void KX_DBHELPER::run() {
    id_ = std::this_thread::get_id();
    for (std::unique_lock lock(mutex_);;) {
        changed_.wait(lock, [&] { return isEnding_ || !waiting_.empty(); });
        if (waiting_.empty()) return;
        std::packaged_task<bool()> task = std::move(waiting_.front());
        waiting_.pop_front();
        lock.unlock();
        task();
        task = {};
        lock.lock();
    }
}

// A late interruption would meet the next work: who can't wait for it ends the session.
bool kxdbWaitAside(KX_DBCONNECTION& connection, const std::future<bool>& done,
                   const std::function<bool()>& goOn) {
    if (kxdbWaitFor(done, goOn)) return true;
    // What stands in an open transaction would be lost with the session.
    const std::chrono::seconds patience{connection.inTransaction ? 10 : 2};
    const auto end = Clock::now() + patience;
    const auto isPatient = [&] { return goOn(), Clock::now() < end; };
    std::future<KX_DBERROR> interrupted = kxdbInterrupt(connection);
    if (!kxdbWaitFor(done, isPatient) || !kxdbWaitFor(interrupted, isPatient)) kxdbHangUp(connection);
    kxdbWaitFor(done, [&] { return goOn(), true; });
    if (!IsDone(interrupted)) kxdbLeaveAlone(std::move(interrupted));
    return false;
}

void kxdbEndAside(KX_DBCONNECTION& connection, const std::future<bool>& done) {
    constexpr std::chrono::seconds kPatience{1};
    if (done.wait_for(kPatience) == std::future_status::ready) return;
    kxdbHangUp(connection);
    done.wait();
}

void kxdbFinishAside(KX_DBCONNECTION& connection, const std::future<bool>& done,
                     const std::function<bool()>& goOn) {
    constexpr std::chrono::seconds kPatience{10};
    const auto end = Clock::now() + kPatience;
    if (kxdbWaitFor(done, [&] { return goOn() && Clock::now() < end; })) return;
    kxdbHangUp(connection);
    kxdbWaitFor(done, [&] { return goOn(), true; });
}
