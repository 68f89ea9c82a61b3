#include "connection.h"

#include "only_reads.h"
#include "server.h"
#include "unconditional.h"

#include <QSqlError>
#include <QUrl>

#include <atomic>
#include <future>

std::string kxvmDbNameOf(const KX_DBLOGIN& login) {
    if (login.host.empty()) return login.database;
    return login.database + " on " + login.host + (login.port ? ':' + std::to_string(login.port) : "");
}

namespace {

QString NewConnectionName() {
    static std::atomic<int> last = 0;
    return QStringLiteral("kxvm%1").arg(++last);
}

// Without a mode SQLite makes an empty database of every mistyped file name.
QString EmbeddedFile(const KX_DBLOGIN& login) {
    const QUrl file = QUrl::fromLocalFile(QString::fromStdString(login.database));
    return file.toString(QUrl::FullyEncoded) + (login.create ? "?mode=rwc" : "?mode=rw");
}

// As "localhost" MariaDB is reached without a port: whichever server has the socket would answer.
std::string HostOf(const KX_DBCONNECTION& connection, const KX_DBLOGIN& login) {
    const bool isHere = login.host.empty() || login.host == "localhost";
    const bool hidesPort = connection.isKind("QMYSQL") && isHere && login.port &&
                           login.options.find("UNIX_SOCKET") == std::string::npos;
    return hidesPort ? "127.0.0.1" : login.host;
}

KX_DBERROR SetUp(KX_DBCONNECTION& connection, const KX_DBLOGIN& login) {
    QSqlDatabase& database = connection.database;
    database.setUserName(QString::fromStdString(login.user));
    if (connection.embedded()) connection.dialect.kind = KX_DBDIALECT::SQLITE;
    if (!connection.embedded()) {
        database.setDatabaseName(QString::fromStdString(login.database));
        database.setHostName(QString::fromStdString(HostOf(connection, login)));
        if (login.port) database.setPort(login.port);
        return kxdbSetServerOptions(connection, login);
    }
    database.setDatabaseName(EmbeddedFile(login));
    const QString options = QString::fromStdString(login.options);
    database.setConnectOptions(options + QLatin1String(options.isEmpty() ? "" : ";") + "QSQLITE_OPEN_URI");
    return {};
}

// SQLite first looks into its file when a statement needs it.
KX_DBERROR CheckFile(const KX_DBCONNECTION& connection) {
    kxdbRefuseHarm(connection);
    kxdbAddUnconditional(connection);
    QSqlQuery query(connection.database);
    for (const char* statement : {"PRAGMA schema_version", "PRAGMA foreign_keys = ON"})
        if (!query.exec(QLatin1String(statement))) return kxdbErrorOf(query.lastError());
    return {};
}

KX_DBERROR Open(KX_DBCONNECTION& connection) {
    if (!connection.database.open()) return kxdbErrorOf(connection.database.lastError());
    return connection.embedded() ? CheckFile(connection) : kxdbBeginSession(connection);
}

void HidePassword(std::string& text, const std::string& password) {
    if (password.empty()) return;
    for (auto at = text.find(password); at != std::string::npos; at = text.find(password, at + 3))
        text.replace(at, password.size(), "***");
}

KX_DBERROR OpenAside(const std::shared_ptr<KX_DBCONNECTION>& connection, const std::function<bool()>& goOn) {
    auto opened = std::async(std::launch::async, [connection] { return Open(*connection); });
    if (kxdbWaitFor(opened, goOn)) return opened.get();
    kxdbLeaveAlone(std::move(opened));
    return {-1, "The connection was cancelled."};
}

// Null: whoever uses the connection may go on.
const char* WhyNotWork(KX_DBCONNECTION& connection) {
    KX_DBWRITER* const writer = connection.writer;
    if (!writer) return connection.embedded() || kxdbPatience()() ? nullptr : kDbStopped;
    connection.isBusy = true;
    writer->ask();
    connection.isBusy = false;
    kxdbSettle(connection);
    return writer->whyOver();
}

// Begins another session with the same server. What the one before had under way has ended.
bool BeginAnew(KX_DBCONNECTION& connection) {
    kxdbEndCursors(connection);
    kxdbTellClosing(connection);
    kxdbHangUp(connection);
    connection.prepared = false;
    kxdbDrop(connection, std::exchange(connection.read, {}));
    for (KX_DBCURSOR* cursor : connection.cursors) kxdbDrop(connection, kxdbReleaseRead(*cursor));
    connection.helper.start([] { return true; }).wait();
    KX_DBWRITER* const writer = connection.writer;
    const auto next = std::make_shared<KX_DBCONNECTION>();
    next->database = QSqlDatabase::cloneDatabase(connection.database, NewConnectionName());
    next->mustEncrypt = connection.mustEncrypt;
    next->words = connection.words;
    connection.isBusy = true;
    const KX_DBERROR error = OpenAside(next, writer ? [writer] { return writer->ask(); } : kxdbPatience());
    connection.isBusy = false;
    if (error.code) return false;
    std::swap(connection.database, next->database);
    connection.session = next->session;
    connection.dialect = next->dialect;
    connection.keeper = next->keeper;
    connection.isLost = false;
    return true;
}

}  // namespace

bool kxdbStart(KX_TRANSACTION& transaction) {
    kxdbClearError(transaction);
    if (!transaction.connection) return kxdbFail(transaction, "Not connected to a database.");
    KX_DBCONNECTION& connection = *transaction.connection;
    if (connection.helper.isItself()) return !connection.isLost || kxdbFail(transaction, kDbLost);
    if (connection.isAtWork()) return kxdbFail(transaction, kDbAtWork);
    connection.isStopped = false;
    if (const char* const reason = WhyNotWork(connection)) return kxdbFail(transaction, reason);
    // What a transaction has done is gone with the session: nothing may follow as if it were there.
    if (connection.isLost && (connection.inTransaction || !BeginAnew(connection)))
        return kxdbFail(transaction, kDbLost);
    return true;
}

bool kxdbStartAnew(KX_TRANSACTION& transaction) {
    KX_DBCONNECTION* const connection = transaction.connection.get();
    if (connection && !connection->isAtWork() && !connection->inTransaction && !connection->isLost &&
        kxdbWentAway(*connection))
        connection->isLost = true;
    return kxdbStart(transaction);
}

KX_DBCONNECTION::~KX_DBCONNECTION() {
    kxdbTellClosing(*this);
    const QString name = database.connectionName();
    const auto close = [this] {
        read = {};
        database.close();
        return true;
    };
    if (embedded())
        close();
    else
        kxdbEndAside(*this, helper.start(close));
    database = QSqlDatabase();
    QSqlDatabase::removeDatabase(name);
}

bool kxvmDbConnect(KX_TRANSACTION& transaction, const KX_DBLOGIN& login, const std::string& password,
                   const std::function<bool()>& goOn) {
    kxvmDbDisconnect(transaction);
    kxdbClearError(transaction);
    transaction.login = login;
    const QString kind = QString::fromStdString(login.kind);
    if (!QSqlDatabase::isDriverAvailable(kind))
        return kxdbFail(transaction, ("No driver for databases of kind " + login.kind + ".").c_str());
    // SQLite would take the options behind the name for a file's.
    if (kind == QLatin1String("QSQLITE") && login.database.empty())
        return kxdbFail(transaction, "No database file is named.");

    const auto connection = std::make_shared<KX_DBCONNECTION>();
    connection->database = QSqlDatabase::addDatabase(kind, NewConnectionName());
    connection->database.setPassword(QString::fromStdString(password));
    KX_DBERROR error = SetUp(*connection, login);
    if (!error.code)
        error = goOn && !connection->embedded() ? OpenAside(connection, goOn) : Open(*connection);
    if (error.code) {
        if (connection->embedded()) error.text += ": " + login.database;
        HidePassword(error.text, password);
        return kxdbFail(transaction, std::move(error));
    }
    transaction.defaultOwner = connection->defaultOwner;
    transaction.connection = connection;
    return true;
}

void kxvmDbDisconnect(KX_TRANSACTION& transaction) {
    if (!transaction.connection) return;
    kxvmDbRollback(transaction);
    transaction.connection.reset();
    transaction.catalogues.reset();
}
