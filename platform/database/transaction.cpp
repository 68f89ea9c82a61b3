#include "connection.h"
#include "database/writing.h"
#include "only_reads.h"
#include "server.h"

#include <QCoreApplication>
#include <QRegularExpression>
#include <QSqlDriver>
#include <QSqlError>
#include <QUrl>

#include <atomic>
#include <future>

std::string kxvmDbNameOf(const KX_DBLOGIN& login) {
    if (login.host.empty()) return login.database;
    return login.database + " on " + login.host + (login.port ? ':' + std::to_string(login.port) : "");
}

KX_TRANSACTION::KX_TRANSACTION() = default;
KX_TRANSACTION::KX_TRANSACTION(KX_TRANSACTION&&) noexcept = default;

KX_TRANSACTION& KX_TRANSACTION::operator=(KX_TRANSACTION&& other) noexcept {
    if (this != &other) {
        kxvmDbDisconnect(*this);
        errorCode = other.errorCode;
        errorText = std::move(other.errorText);
        login = std::move(other.login);
        defaultOwner = std::move(other.defaultOwner);
        columns = std::move(other.columns);
        rowsAffected = other.rowsAffected;
        catalogues = std::move(other.catalogues);
        connection = std::move(other.connection);
    }
    return *this;
}

KX_TRANSACTION::~KX_TRANSACTION() {
    kxvmDbDisconnect(*this);
}

void kxdbClearError(KX_TRANSACTION& transaction) {
    transaction.errorCode = 0;
    transaction.errorText.clear();
}

namespace {

// MariaDB's driver takes each byte of a message for a letter.
QString WithItsLetters(const QString& text) {
    const QByteArray bytes = text.toLatin1();
    const QString letters = QString::fromUtf8(bytes);
    const bool wasBytes =
        QString::fromLatin1(bytes) == text && !letters.contains(QChar::ReplacementCharacter);
    return wasBytes ? letters : text;
}

}  // namespace

KX_DBERROR kxdbErrorOf(const QSqlError& error) {
    const int code = error.nativeErrorCode().toInt();
    // Where only the driver refuses, SQLite knows of no error.
    const bool isDriversOwn =
        error.databaseText().isEmpty() || error.databaseText() == QLatin1String("not an error");
    QString text = isDriversOwn ? error.driverText() : error.databaseText();
    // Nobody wants to read where in the driver's own statement it is, nor the code again; dialogs know no
    // tabs.
    static const QRegularExpression unwanted(
        QStringLiteral("^ERROR: +|\\nLINE \\d+: .*\\n *\\^|\\n?\\(\\w{5}\\)$|(?<=\\n)\\t+"));
    text.remove(unwanted);
    text = WithItsLetters(text.trimmed());
    return {code ? code : -1, text.isEmpty() ? "The database gives no reason." : text.toStdString()};
}

bool kxdbFail(KX_TRANSACTION& transaction, KX_DBERROR error) {
    KX_DBCONNECTION* const connection = transaction.connection.get();
    const bool isLoss = connection && connection->session && kxdbIsLoss(*connection, error);
    if (isLoss) connection->isLost = true;
    if (connection && (connection->isStopped || (connection->writer && connection->writer->isStopped)))
        return kxdbFail(transaction, kDbStopped);
    transaction.errorCode = error.code;
    transaction.errorText = isLoss ? kDbLost : std::move(error.text);
    return false;
}

bool kxdbFail(KX_TRANSACTION& transaction, const QSqlError& error) {
    return kxdbFail(transaction, kxdbErrorOf(error));
}

bool kxdbFail(KX_TRANSACTION& transaction, const char* text) {
    transaction.errorCode = -1;
    transaction.errorText = text;
    return false;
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
    for (KX_DBCURSOR* cursor : connection.cursors) kxdbDrop(connection, kxdbTakeRead(*cursor));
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

bool kxdbRollBack(KX_DBCONNECTION& connection) {
    connection.rollbackWaits = false;
    connection.read.finish();
    kxdbEndCursors(connection);
    if (!std::exchange(connection.inTransaction, false)) return true;
    const bool rolledBack = kxdbFinish(connection, [&] { return connection.database.rollback(); });
    kxdbTellEnded(connection, false);
    return rolledBack;
}

void kxdbTellEnded(KX_DBCONNECTION& connection, bool committed) {
    for (const auto& tell : std::exchange(connection.whenEnded, {})) tell(committed);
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

bool kxvmDbBeginTrans(KX_TRANSACTION& transaction) {
    if (!kxdbStartAnew(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    if (connection.inTransaction) return kxdbFail(transaction, "A transaction is already open.");
    if (connection.embedded()) {
        // Takes the write lock now, while waiting for another program is still possible.
        QSqlQuery begin(connection.database);
        if (!kxdbWork(connection, [&] { return begin.exec(QStringLiteral("BEGIN IMMEDIATE")); }))
            return kxdbFail(transaction, begin.lastError());
    } else if (!kxdbWork(connection, [&] { return connection.database.transaction(); })) {
        return kxdbFail(transaction, connection.database.lastError());
    }
    connection.inTransaction = true;
    connection.routines.clear();
    connection.arguments.clear();
    return true;
}

bool kxvmDbCommit(KX_TRANSACTION& transaction) {
    if (!kxdbStart(transaction)) {
        if (transaction.connection && transaction.connection->isLost) kxvmDbRollback(transaction);
        return false;
    }
    KX_DBCONNECTION& connection = *transaction.connection;
    connection.read.finish();
    if (!connection.inTransaction) return true;
    if (kxdbWorkUnsettled(connection, [&] { return connection.database.commit(); })) {
        connection.inTransaction = false;
        const auto kept = transaction.connection;  // whoever is told may disconnect
        kxdbTellEnded(*kept, true);
        kxdbSettle(*kept);  // a rollback that was asked for meanwhile comes too late
        return true;
    }
    kxdbFail(transaction, connection.database.lastError());
    if (connection.isLost) {
        transaction.errorCode = KXDB_UNSURE;
        transaction.errorText =
            "The connection was lost while the database was saving. Nobody knows whether it has saved: "
            "look at the rows in the database before you save them again.";
        kxvmDbRollback(transaction);
        return false;
    }
    // PostgreSQL only undoes it when a statement had failed before, and gives no reason but its brackets.
    constexpr qsizetype kBrackets = 2;
    if (connection.database.lastError().databaseText().size() <= kBrackets)
        transaction.errorText =
            "The database has undone the transaction, because a statement in it had failed.";
    kxvmDbRollback(transaction);
    return false;
}

bool kxvmDbRollback(KX_TRANSACTION& transaction) {
    if (!transaction.connection) return kxdbStart(transaction);
    const auto kept = transaction.connection;  // whoever is told of the end may disconnect
    KX_DBCONNECTION& connection = *kept;
    if (connection.isAtWork()) {
        kxdbEndCursors(connection);
        return connection.rollbackWaits = true;
    }
    if (kxdbRollBack(connection)) return true;
    // After some errors, a full disk for one, SQLite has already rolled back by itself.
    return transaction.errorCode != 0 || kxdbFail(transaction, connection.database.lastError());
}

bool kxvmDbIsAtWork(const KX_TRANSACTION& transaction) {
    return transaction.connection && transaction.connection->isAtWork();
}

bool kxvmDbInTransaction(const KX_TRANSACTION& transaction) {
    return transaction.connection && transaction.connection->inTransaction;
}

bool kxvmDbIsLost(const KX_TRANSACTION& transaction) {
    return transaction.connection && transaction.connection->isLost;
}

bool kxvmDbGaveNoAnswer(const KX_TRANSACTION& transaction) {
    return transaction.errorCode &&
           (!transaction.connection || transaction.connection->isLost || transaction.connection->isStopped);
}

void kxvmDbWhenEnded(KX_TRANSACTION& transaction, std::function<void(bool committed)> ended) {
    if (kxvmDbInTransaction(transaction))
        transaction.connection->whenEnded.push_back(std::move(ended));
    else
        ended(true);
}

std::string kxvmDbAnswering(const KX_TRANSACTION& transaction, const std::string& quotedColumn) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    return connection.embedded() || connection.isKind("QPSQL") ? " RETURNING " + quotedColumn : std::string();
}

KX_DBVALUE kxvmDbInsertedId(KX_TRANSACTION& transaction) {
    if (!transaction.connection) return {};
    KX_DBREAD& read = transaction.connection->read;
    if (!read.query().isSelect()) {
        const QVariant id = read.query().lastInsertId();
        return id.isValid() ? KX_DBVALUE(std::int64_t(id.toLongLong())) : KX_DBVALUE();
    }
    KX_DBROW row(1);
    kxvmDbFetch(transaction, row);
    read.finish();
    return row.front();
}
