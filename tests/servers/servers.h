// The servers that KX_TEST_SERVERS names.
#pragma once

#include <cstdlib>
#include <optional>
#include <random>
#include <sstream>
#include <string>
#include <vector>

#include "database/database.h"

struct Server {
    KX_DBLOGIN login;
    std::string password;
    bool isPostgres() const { return login.kind == "QPSQL"; }
};

inline void PrintTo(const Server& server, std::ostream* out) {
    *out << server.login.kind;
}

inline std::vector<Server> servers() {
    const char* const named = std::getenv("KX_TEST_SERVERS");
    std::vector<Server> found;
    std::istringstream all(named ? named : "");
    for (std::string one; std::getline(all, one, ';');) {
        Server& server = found.emplace_back();
        KX_DBLOGIN& login = server.login;
        std::istringstream(one) >> login.kind >> login.host >> login.port >> login.user >> server.password >>
            login.database;
    }
    if (found.empty()) found.push_back({.login = {.kind = "none"}, .password = {}});
    return found;
}

// Where a random program has its rows: on one of them, or in a file, which nothing stands for.
inline std::optional<Server> serverFor(unsigned seed) {
    const std::vector<Server> named = servers();
    const std::size_t count = named[0].login.kind == "none" ? 0 : named.size();
    // Programs take every third seed for one thing.
    const std::size_t at = std::mt19937(seed)() % (count + 1);
    return at ? std::optional(named[at - 1]) : std::nullopt;
}
