// Statements that a server keeps for whoever reads. It has checked the very text that runs, takes no second
// one behind it, and gets the values apart.
#pragma once

#include "database/cursor.h"
#include "database/dialect.h"
#include "singles.h"

#include <QSqlQuery>

#include <map>

// The names under which a session keeps them. One that nobody uses is used again.
struct KX_DBKEPTNAMES {
    struct Name {
        std::string text;
        bool isTaken = false;  // by a statement on the server
    };
    std::vector<std::shared_ptr<Name>> all;
    std::map<std::string, KX_DBSINGLES> singles;  // by the statement in which they are, or aren't
};
using KX_DBKEEPER = std::shared_ptr<KX_DBKEPTNAMES>;

class KX_DBKEPT {
  public:
    KX_DBKEPT(KX_DBKEPTNAMES& names, KX_DBDIALECT dialect);

    // In the statement values stand as "?". The query is one of the session's.
    bool keep(QSqlQuery& query, const std::string& sql, KX_DBERROR& error);
    bool run(QSqlQuery& query, const KX_DBROW& values);
    // One of the values as it stands in a statement that runs by itself.
    std::string written(const QSqlQuery& query, const KX_DBROW& values, std::size_t place);

  private:
    bool isMoney(const QSqlQuery& query, std::size_t place);

    KX_DBDIALECT dialect_;
    std::shared_ptr<KX_DBKEPTNAMES::Name> name_;
    std::vector<unsigned> types_;  // see kxdbValueTypes; asked for when needed
};

// The variable in which MariaDB takes a value, and leaves what a procedure answers.
std::string kxdbVariable(std::size_t place);

// The statement with other texts where its values stand.
std::string kxdbWithValues(std::string_view sql, KX_DBDIALECT dialect,
                           const std::function<std::string(std::size_t place)>& write);
