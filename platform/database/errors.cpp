// What people read when a database refuses something.
#include "connection.h"
#include "server.h"

#include <QRegularExpression>
#include <QSqlError>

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

// Somebody else holds the rows for too long, or waits for ours: databases tell that to their experts.
bool IsLocked(const QString& code) {
    const bool isSqlite = QStringList{"5", "261", "517", "773"}.contains(code);  // busy, for any reason
    return isSqlite || QStringList{"55P03", "40P01", "1205", "1213"}.contains(code);
}

}  // namespace

KX_DBERROR kxdbErrorOf(const QSqlError& error) {
    const int code = error.nativeErrorCode().toInt();
    if (IsLocked(error.nativeErrorCode()))
        return {code ? code : -1, "Somebody else is changing the same data. Try again in a moment."};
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
