#include "server.h"

#include "database/patience.h"
#include "database/time_zone.h"
#include "server_rows.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QTimeZone>
#include <QVersionNumber>

#include <poll.h>

#include <algorithm>
#include <array>

namespace {

struct Server {
    const char* driver;
    const char* options;      // of the connection; %1: seconds
    const char* lockTimeout;  // %1: seconds
    const char* setting;      // another one
    const char* zone;         // %1: the name of the time zone here
    const char* distance;     // the same for a server that doesn't know it; %1: how far it is from Greenwich
    const char* seconds;      // since 1970; %1: a moment in the session's own zone
    const char* session;      // its number, who owns what is named without an owner, and how it reads texts
    const char* interrupt;
    const char* words;  // that are no names without quotes
};
constexpr Server kServers[] = {
    // An empty choice of ciphers is what makes MariaDB's driver encrypt at all, where the server can. Without
    // the other options both would wait for minutes, and MariaDB would count only the rows that are different
    // now instead of those that it found. Unless it is told to be strict, it may save another value where one
    // doesn't fit; what else it did then, kxvmDbFilledIn tells.
    {"QPSQL", "connect_timeout=%1", "SET lock_timeout = '%1s'", "SET bytea_output = hex",
     "SET TIME ZONE '%1'", "SET TIME ZONE INTERVAL '%1' HOUR TO MINUTE",
     "SELECT CAST(extract(epoch FROM timestamptz '%1') AS bigint)",
     "SELECT pg_backend_pid(), current_schema(), current_setting('standard_conforming_strings')",
     "SELECT pg_cancel_backend(%1)", "SELECT word FROM pg_get_keywords() WHERE catcode IN ('R', 'T')"},
    {"QMYSQL", "MYSQL_OPT_CONNECT_TIMEOUT=%1;CLIENT_FOUND_ROWS=1;SSL_CIPHER=",
     "SET innodb_lock_wait_timeout = %1", "SET sql_mode = concat(@@sql_mode, ',STRICT_ALL_TABLES')",
     "SET time_zone = '%1'", "SET time_zone = '%1'", "SELECT CAST(unix_timestamp('%1') AS signed)",
     "SELECT CONNECTION_ID(), DATABASE(), @@sql_mode, @@version", "KILL QUERY %1",
     "SELECT word FROM information_schema.keywords WHERE reserved"},
};

// MariaDB's driver takes others without a word.
const QStringList kMySqlOptions{"CLIENT_COMPRESS",
                                "CLIENT_FOUND_ROWS",
                                "CLIENT_IGNORE_SPACE",
                                "CLIENT_INTERACTIVE",
                                "CLIENT_NO_SCHEMA",
                                "CLIENT_ODBC",
                                "CLIENT_SSL",
                                "MYSQL_OPT_CONNECT_TIMEOUT",
                                "MYSQL_OPT_READ_TIMEOUT",
                                "MYSQL_OPT_RECONNECT",
                                "MYSQL_OPT_WRITE_TIMEOUT",
                                "SSL_CA",
                                "SSL_CAPATH",
                                "SSL_CERT",
                                "SSL_CIPHER",
                                "SSL_KEY",
                                "UNIX_SOCKET"};

const Server* ServerOf(const QSqlDatabase& database) {
    for (const Server& server : kServers)
        if (database.driverName() == QLatin1String(server.driver)) return &server;
    return nullptr;
}

// Whether the session's own zone has the same time as the one here, in winter and in summer.
bool HasTimeOfHere(QSqlQuery& query, const Server& server) {
    return std::ranges::all_of(std::array{1, 7}, [&](int month) {
        const QDateTime noon(QDate(QDate::currentDate().year(), month, 1), QTime(12, 0));
        return query.exec(QString(server.seconds).arg(noon.toString(QStringLiteral("yyyy-MM-dd HH:mm")))) &&
               query.next() && query.value(0).toLongLong() == noon.toSecsSinceEpoch();
    });
}

// MariaDB often knows no zones by their names, and some are newer than their server. The present distance
// then does for zones without a summer time. Empty: all moments are right.
std::string UseTimeZone(QSqlQuery& query, const Server& server) {
    const QString zone = QString::fromLatin1(QTimeZone::systemTimeZoneId());
    if (query.exec(QString(server.zone).arg(zone)) || HasTimeOfHere(query, server)) return {};
    const int seconds = QDateTime::currentDateTime().offsetFromUtc();
    const QString distance = QTime(0, 0).addSecs(std::abs(seconds)).toString(QStringLiteral("HH:mm"));
    query.exec(QString(server.distance).arg((seconds < 0 ? '-' : '+') + distance));
    if (HasTimeOfHere(query, server)) return {};
    return "The server doesn't know the time zone " + zone.toStdString() +
           ": it lacks its time zone tables, or they are older. Dates with times that it keeps for all zones "
           "can show and be saved an hour off in the other half of the year.";
}

}  // namespace

KX_DBERROR kxdbSetServerOptions(KX_DBCONNECTION& connection, const KX_DBLOGIN& login) {
    const Server* const server = ServerOf(connection.database);
    QStringList options(server ? QString(server->options).arg(kDbSecondsToConnect) : QString());
    connection.mustEncrypt = login.encrypted;
    for (const QString& option : QString::fromStdString(login.options).split(';', Qt::SkipEmptyParts)) {
        if (connection.isKind("QMYSQL")) {
            const QString name = option.section('=', 0, 0).trimmed();
            if (!kMySqlOptions.contains(name))
                return {-1, "The connection has no option " + name.toStdString() + '.'};
            connection.mustEncrypt |= name.contains("SSL");
            if (name == "CLIENT_SSL") continue;  // the driver only warns of it
        }
        options += option;
    }
    // Before the password is sent. Who also wants to know the server says so by a stricter mode.
    if (login.encrypted && connection.isKind("QPSQL") && !options.join(';').contains("sslmode=verify-"))
        options += "sslmode=require";
    connection.database.setConnectOptions(options.join(';'));  // of two the last one counts
    return {};
}

KX_DBERROR kxdbBeginSession(KX_DBCONNECTION& connection) {
    const Server* const server = ServerOf(connection.database);
    if (!server) return {};
    if (connection.mustEncrypt && !kxdbIsEncrypted(*connection.database.driver()))
        return {-1, "The server doesn't encrypt connections."};
    if (connection.isKind("QMYSQL") && !kxdbAllowOneAtATime(*connection.database.driver()))
        return {-1, "The server takes several statements at once."};
    QSqlQuery query(connection.database);
    connection.zoneFault = UseTimeZone(query, *server);
    if (!query.exec(QString(server->lockTimeout).arg(kDbSecondsForLocks)) ||
        !query.exec(QLatin1String(server->setting)) || !query.exec(server->session) || !query.next())
        return kxdbErrorOf(query.lastError());
    connection.session = query.value(0).toLongLong();
    connection.defaultOwner = query.value(1).toString().toStdString();
    connection.dialect = kxdbDialectOf(connection, query.value(2).toString());
    const QString version = connection.isKind("QMYSQL") ? query.value(3).toString() : QString();
    connection.answersInserts =
        version.contains("MariaDB") && QVersionNumber::fromString(version) >= QVersionNumber(10, 5);
    if (!connection.words.empty()) return {};
    if (query.exec(server->words))
        while (query.next()) connection.words.push_back(query.value(0).toString().toStdString());
    else
        connection.words = kxdbReservedWords();
    return {};
}

bool kxdbIsLoss(const KX_DBCONNECTION& connection, const KX_DBERROR& error) {
    if (connection.embedded()) return false;
    constexpr int kMySqlLosses[] = {1053, 1927, 2006, 2013, 2026, 2055, 4031};
    return !connection.database.isOpen() ||
           (connection.isKind("QMYSQL") &&
            std::ranges::find(kMySqlLosses, error.code) != std::end(kMySqlLosses));
}

bool kxdbWentAway(KX_DBCONNECTION& connection) {
    const int socket = connection.session ? kxdbSocketOf(*connection.database.driver()) : -1;
    pollfd told{socket, POLLIN, 0};
    // Nobody asked it anything: it says good-bye, or has news that don't matter.
    return socket >= 0 && poll(&told, 1, 0) > 0 &&
           !kxdbWork(connection, [&] { return QSqlQuery(connection.database).exec("SELECT 1"); });
}

std::future<KX_DBERROR> kxdbInterrupt(const KX_DBCONNECTION& connection) {
    static int last = 0;
    const QString name = connection.database.connectionName() + "-interrupt" + QString::number(++last);
    const Server* const server = ServerOf(connection.database);
    const QString statement = server ? QString(server->interrupt).arg(connection.session) : QString();
    auto other = QSqlDatabase::cloneDatabase(connection.database, name);
    return std::async(std::launch::async, [other = std::move(other), statement]() mutable {
        if (!statement.isEmpty() && other.open()) QSqlQuery(other).exec(statement);
        const KX_DBERROR error = kxdbErrorOf(other.lastError());
        const QString name = other.connectionName();
        other = {};
        QSqlDatabase::removeDatabase(name);
        return error;
    });
}

std::string kxvmDbZoneFault(const KX_TRANSACTION& transaction) {
    return transaction.connection ? transaction.connection->zoneFault : std::string();
}
