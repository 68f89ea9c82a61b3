#include "lasting.h"

#include "ascii/ascii.h"

#include <algorithm>

namespace {

using Words = std::vector<std::string_view>;

std::string_view WordAt(const Words& words, std::size_t place) {
    return place < words.size() ? words[place] : std::string_view();
}

// MariaDB can write files from a SELECT, and no rollback takes back what a sequence has counted. What it runs
// of a comment depends on its version.
bool ChangesForGoodInMariaDb(const Words& words) {
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view next = WordAt(words, i + 1);
        const bool counts = (kxdbIsOneOf(words[i], {"nextval", "setval"}) && next == "(") ||
                            (kxdbIsSameWord(words[i], "next") && kxdbIsSameWord(next, "value"));
        if (counts || words[i].starts_with("/*") || kxdbIsOneOf(words[i], {"outfile", "dumpfile"}))
            return true;
    }
    return false;
}

// How the names of PostgreSQL's functions begin that write files, speak with other servers, or rule over the
// server itself: its log, its copies, the work of others. Behind a whole name stands its bracket.
constexpr std::string_view kLasting[] = {
    "dblink(",
    "dblink_connect",
    "dblink_exec(",
    "dblink_open(",
    "dblink_send_query(",
    "lo_export",
    "pg_backup_start",
    "pg_backup_stop",
    "pg_cancel_backend",
    "pg_copy_logical_replication_slot",
    "pg_copy_physical_replication_slot",
    "pg_create_logical_replication_slot",
    "pg_create_physical_replication_slot",
    "pg_create_restore_point",
    "pg_drop_replication_slot",
    "pg_file_",
    "pg_log_backend_memory_contexts",
    "pg_logical_emit_message",
    "pg_logical_slot_get_",
    "pg_promote",
    "pg_reload_conf",
    "pg_replication_origin_",
    "pg_replication_slot_advance",
    "pg_rotate_logfile",
    "pg_start_backup",
    "pg_stat_reset",
    "pg_stat_statements_reset",
    "pg_stop_backup",
    "pg_switch_",
    "pg_sync_replication_slots",
    "pg_terminate_backend",
    "pg_wal_replay_",
};

std::string_view WithoutQuotes(std::string_view name) {
    return name.size() > 1 && name[0] == '"' ? name.substr(1, name.size() - 2) : name;
}

// U&"\006co_export"(…): nobody writes a function so who has nothing to hide.
bool IsHiddenCall(const Words& words, std::size_t place) {
    const bool isSpelled = words[place][0] == '"' && place > 1 && words[place - 1] == "&" &&
                           kxdbIsSameWord(words[place - 2], "u");
    const bool hasSign = kxdbIsSameWord(WordAt(words, place + 1), "uescape");
    return isSpelled && WordAt(words, place + (hasSign ? 3 : 1)) == "(";
}

// The text between '…' or $tag$…$tag$.
std::optional<std::string> TextIn(std::string_view word, KX_DBDIALECT dialect) {
    if (word[0] != '$' || word.size() < 4) return kxdbTextIn(word, dialect);
    const std::size_t tag = word.find('$', 1) + 1;
    return std::string(word.substr(tag, word.size() - 2 * tag));
}

bool ChangesForGoodInPostgres(const Words& words, KX_DBDIALECT dialect);

// Some functions run the SELECT that a text says. It has to stand there: what is put together first can't be
// read here.
bool MayRunText(const Words& words, std::size_t place, KX_DBDIALECT dialect) {
    for (; place < words.size() && words[place] != ")"; ++place) {
        const std::string_view word = words[place];
        const auto text = TextIn(word, dialect);
        const bool hasEscapes = kxdbIsSameWord(words[place - 1], "e") && word.find('\\') != word.npos;
        const bool isOther =
            ascii::isDigit(word[0]) || kxdbIsOneOf(word, {",", ":", "e", "text", "true", "false", "null"});
        if (text ? hasEscapes || ChangesForGoodInPostgres(kxdbWords(*text, dialect), dialect) : !isOther)
            return false;
    }
    return true;
}

bool ChangesForGoodInPostgres(const Words& words, KX_DBDIALECT dialect) {
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (IsHiddenCall(words, i)) return true;
        if (WordAt(words, i + 1) != "(") continue;
        const std::string_view function = WithoutQuotes(words[i]);
        const bool runsText =
            kxdbIsOneOf(function, {"connectby", "crosstab", "crosstab2", "crosstab3", "crosstab4",
                                   "query_to_xml", "query_to_xml_and_xmlschema", "query_to_xmlschema",
                                   "ts_rewrite", "ts_stat", "xpath_table"});
        if (kxdbIsLasting(function, dialect) || (runsText && !MayRunText(words, i + 2, dialect))) return true;
    }
    return false;
}

}  // namespace

bool kxdbIsLasting(std::string_view function, KX_DBDIALECT dialect) {
    const std::string call = std::string(function) + '(';
    return dialect.kind == KX_DBDIALECT::POSTGRES &&
           std::ranges::any_of(kLasting, [&](std::string_view beginning) {
               return kxdbIsSameWord(std::string_view(call).substr(0, beginning.size()), beginning);
           });
}

bool kxdbChangesForGood(const Words& words, KX_DBDIALECT dialect) {
    if (dialect.kind == KX_DBDIALECT::MYSQL) return ChangesForGoodInMariaDb(words);
    return dialect.kind == KX_DBDIALECT::POSTGRES && ChangesForGoodInPostgres(words, dialect);
}

const char* kxdbUnlocking(const Words& words, KX_DBDIALECT dialect) {
    const auto names = [&](std::string_view lock) {
        return std::ranges::any_of(words, [&](std::string_view word) {
            return kxdbIsSameWord(WithoutQuotes(word).substr(0, lock.size()), lock);
        });
    };
    if (dialect.kind == KX_DBDIALECT::MYSQL) return names("get_lock") ? "DO RELEASE_ALL_LOCKS()" : nullptr;
    const bool locks = dialect.kind == KX_DBDIALECT::POSTGRES &&
                       (names("pg_advisory_lock") || names("pg_try_advisory_lock"));
    return locks ? "SELECT pg_advisory_unlock_all()" : nullptr;
}
