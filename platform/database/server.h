// Databases behind a server: how a session with one begins, and how the program lives while one is at work.
#pragma once

#include "connection.h"

// What a connection needs, and what its owner wants of it.
QString kxdbServerOptions(const QSqlDatabase& database, const QString& own);
// Makes a new session ready. False: it can't be used, and `database` tells why.
bool kxdbBeginSession(KX_DBCONNECTION& connection);

// Whether the error tells that the server is gone, or has given up the session.
bool kxdbIsLoss(const KX_DBCONNECTION& connection, const KX_DBERROR& error);
// Whether an idle session has ended meanwhile; that costs nothing as long as the server is silent.
bool kxdbWentAway(const KX_DBCONNECTION& connection);
// Begins another session with the same server. What the one before had under way is over.
bool kxdbReconnect(KX_DBCONNECTION& connection);

// Servers answer only once they are done. Another thread waits for that, while this one asks `isOver` again
// and again; true ends the work.
bool kxdbExecAside(const KX_DBCONNECTION& connection, const std::function<bool()>& exec,
                   const std::function<bool()>& isOver);
