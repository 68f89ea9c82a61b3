// Where a random program's rows are.
#pragma once

#include <regex>
#include <stdexcept>

#include "database/database.h"
#include "round.h"
#include "tests/content.h"
#include "tests/control/running.h"
#include "tests/samples.h"
#include "tests/servers/servers.h"

// The samples' own database, or one of the servers that KX_TEST_SERVERS names, with the same rows.
class Place {
  public:
    explicit Place(const Round& round) : server_(serverFor(round.seed())) {
        if (server_) fill();
    }
    bool isServer() const { return server_.has_value(); }
    bool isPostgres() const { return server_ && server_->isPostgres(); }
    void connect(KX_TRANSACTION& db) const {
        const bool isDone = server_ ? kxvmDbConnect(db, server_->login, server_->password)
                                    : kxvmDbConnect(db, {.database = SampleDatabase()});
        if (!isDone) throw std::runtime_error("no connection: " + db.errorText);
    }
    static void run(KX_TRANSACTION& db, const string& sql, const KX_DBROW& values = {}) {
        if (!kxvmDbPrepare(db, sql) || !kxvmDbExecute(db, values))
            throw std::runtime_error(sql + ": " + db.errorText);
    }

  private:
    void fill() const {
        KX_TRANSACTION db, samples;
        connect(db);
        if (!kxvmDbColumnList(db, {"sales_order_item", ""}).empty()) return;
        kxvmDbConnect(samples, {.database = SampleDatabase()});
        string schema = ContentOf("samples/schema.sql");
        schema = std::regex_replace(schema,
                                    std::regex("--[^\n]*|REFERENCES \\w+ \\(\\w+\\)|DEFERRABLE[^\n,]*"), "");
        if (isPostgres()) schema = std::regex_replace(schema, std::regex("BLOB"), "BYTEA");
        static const std::regex create("CREATE TABLE (\\w+)[^;]*");
        for (std::sregex_iterator found(schema.begin(), schema.end(), create), end; found != end; ++found) {
            run(db, found->str());
            copy(samples, db, (*found)[1]);
        }
    }
    static void copy(KX_TRANSACTION& from, KX_TRANSACTION& to, const string& table) {
        run(from, "SELECT * FROM " + table);
        kxvmDbBeginTrans(to);
        for (KX_DBROW row; kxvmDbFetch(from, row);) {
            string places;
            for (size_t at = 0; at < row.size(); ++at) places += at ? ", ?" : "?";
            run(to, "INSERT INTO " + table + " VALUES (" + places + ")", row);
        }
        kxvmDbCommit(to);
    }

    std::optional<Server> server_;
};

// An object with rows of the place. The connection may have been used before.
struct Shown : Running {
    Shown(const string& source, KX_TRANSACTION& rows) : Running(source, {300, 200}) {
        zveSetTransObject(control, &rows);
    }
};
