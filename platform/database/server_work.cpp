#include "server_work.h"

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
    const auto end =
        Clock::now() + (connection.inTransaction ? kDbPatienceToStopTransaction : kDbPatienceToStop);
    const auto isPatient = [&] { return goOn(), Clock::now() < end; };
    std::future<KX_DBERROR> interrupted = kxdbInterrupt(connection);
    if (!kxdbWaitFor(done, isPatient) || !kxdbWaitFor(interrupted, isPatient)) kxdbHangUp(connection);
    kxdbWaitFor(done, [&] { return goOn(), true; });
    if (!IsDone(interrupted)) kxdbLeaveAlone(std::move(interrupted));
    return false;
}

void kxdbEndAside(KX_DBCONNECTION& connection, const std::future<bool>& done) {
    if (done.wait_for(kDbPatienceToClose) == std::future_status::ready) return;
    kxdbHangUp(connection);
    done.wait();
}

void kxdbFinishAside(KX_DBCONNECTION& connection, const std::future<bool>& done,
                     const std::function<bool()>& goOn) {
    const auto end = Clock::now() + kDbPatienceToSave;
    if (kxdbWaitFor(done, [&] { return goOn() && Clock::now() < end; })) return;
    kxdbHangUp(connection);
    kxdbWaitFor(done, [&] { return goOn(), true; });
}

void kxdbSettle(KX_DBCONNECTION& connection) {
    connection.dropped.clear();
    if (!std::exchange(connection.rollbackWaits, false)) return;
    if (connection.writer) connection.writer->isEnded = true;
    kxdbRollBack(connection);
}

void kxdbDrop(KX_DBCONNECTION& connection, KX_DBREAD read) {
    const auto dropped = std::make_shared<KX_DBREAD>(std::move(read));
    connection.helper.start([dropped] {
        *dropped = {};
        return true;
    });
}

bool kxdbWork(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    const bool done = kxdbWorkUnsettled(connection, work);
    kxdbSettle(connection);
    return done;
}

bool kxdbWorkUnsettled(KX_DBCONNECTION& connection, const std::function<bool()>& work,
                       std::function<bool()> goOn) {
    if (connection.helper.isItself()) return work();
    KX_DBWRITER* const writer = connection.writer;
    const bool wasBusy = std::exchange(connection.isBusy, true);
    bool done = false;
    if (connection.embedded()) {
        done = work();
    } else {
        if (!goOn) goOn = writer ? [writer] { return writer->ask(); } : kxdbPatience();
        std::future<bool> answer = connection.helper.start(work);
        connection.isStopped = !kxdbWaitAside(connection, answer, goOn);
        done = answer.get();
    }
    connection.isBusy = wasBusy;
    return done;
}

bool kxdbTalk(KX_TRANSACTION& transaction, const std::function<bool(KX_TRANSACTION& own)>& talk) {
    KX_DBCONNECTION& connection = *transaction.connection;
    if (connection.embedded() || connection.helper.isItself()) return talk(transaction);
    KX_TRANSACTION own;
    own.defaultOwner = transaction.defaultOwner;
    own.connection = transaction.connection;
    const bool done = kxdbWork(connection, [&] { return talk(own); });
    own.connection.reset();  // or its end would disconnect
    if (own.errorCode) kxdbFail(transaction, {own.errorCode, own.errorText});
    return done;
}

bool kxdbFinish(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    if (connection.embedded() || connection.helper.isItself()) return work();
    KX_DBWRITER* const writer = connection.writer;
    const std::function<bool()> goOn = writer ? [writer] { return writer->ask(), true; } : kxdbPatience();
    connection.isBusy = true;
    std::future<bool> answer = connection.helper.start(work);
    kxdbFinishAside(connection, answer, goOn);
    const bool done = answer.get();
    connection.isBusy = false;
    connection.dropped.clear();
    connection.rollbackWaits = false;   // it was just done
    if (!done) kxdbHangUp(connection);  // or its locks would stay until somebody needs the session again
    return done;
}
