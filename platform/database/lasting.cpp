#include "lasting.h"

#include "ascii/ascii.h"

#include <algorithm>
#include <span>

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
        const bool writes = kxdbIsSameWord(words[i], "into") && kxdbIsOneOf(next, {"outfile", "dumpfile"});
        if (counts || writes || words[i].starts_with("/*")) return true;
    }
    return false;
}

// How the names of PostgreSQL's functions begin that write files, speak with other servers, or rule over the
// server itself: its log, its copies, the work of others. One changes how the rest of the SELECT is read.
// Behind a whole name stands its bracket.
constexpr std::string_view kLasting[] = {
    "dblink(",
    "dblink_connect",
    "dblink_exec(",
    "dblink_open(",
    "dblink_send_query(",
    "heap_force_",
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
    "pg_file_rename",
    "pg_file_sync",
    "pg_file_unlink",
    "pg_file_write",
    "pg_log_backend_memory_contexts",
    "pg_logical_emit_message",
    "pg_logical_slot_get_",
    "pg_promote",
    "pg_reload_conf",
    "pg_replication_origin_advance",
    "pg_replication_origin_create",
    "pg_replication_origin_drop",
    "pg_replication_origin_session_",
    "pg_replication_origin_xact_",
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
    "set_config(",
};

// U&"\006co_export"
bool IsSpelled(const Words& words, std::size_t place, KX_DBDIALECT dialect) {
    return kxdbIsQuotedName(words[place], dialect) && place > 1 && words[place - 1] == "&" &&
           kxdbIsSameWord(words[place - 2], "u") && words[place - 2].data() + 2 == words[place].data();
}

// Nobody writes a function so who has nothing to hide.
bool IsHiddenCall(const Words& words, std::size_t place, KX_DBDIALECT dialect) {
    const bool hasSign = kxdbIsSameWord(WordAt(words, place + 1), "uescape");
    return IsSpelled(words, place, dialect) && WordAt(words, place + (hasSign ? 3 : 1)) == "(";
}

// The text between '…' or $tag$…$tag$.
std::optional<std::string> TextIn(std::string_view word, KX_DBDIALECT dialect) {
    if (word[0] != '$' || word.size() < 4) return kxdbTextIn(word, dialect);
    const std::size_t tag = word.find('$', 1) + 1;
    return std::string(word.substr(tag, word.size() - 2 * tag));
}

// Functions that run what a text says.
struct Runner {
    std::string_view name;
    bool joins = false;    // it puts the statement together from several texts
    int aside = -1;        // the place of one that never comes into it
    bool isAlone = false;  // one text is all that it wants
};
constexpr Runner kRunners[] = {
    {"connectby", true},
    {.name = "crosstab", .isAlone = true},
    {.name = "crosstab2", .isAlone = true},
    {.name = "crosstab3", .isAlone = true},
    {.name = "crosstab4", .isAlone = true},
    {"query_to_xml"},
    {"query_to_xml_and_xmlschema"},
    {"query_to_xmlschema"},
    {"ts_rewrite"},
    {.name = "ts_stat", .isAlone = true},
    {"xpath_table", true, 3},
};

const Runner* RunnerOf(std::string_view function) {
    const auto found = std::ranges::find_if(
        kRunners, [&](const Runner& each) { return kxdbIsSameWord(each.name, function); });
    return found == std::end(kRunners) ? nullptr : found;
}

KX_DBHARM HarmInPostgres(const Words& words, KX_DBDIALECT dialect);

KX_DBHARM HarmInRunText(const std::string& text, bool isPiece, KX_DBDIALECT dialect) {
    constexpr std::string_view kEnd = " kx_end";
    const std::string read = isPiece ? text + std::string(kEnd) : text;
    const Words words = kxdbWords(read, dialect);
    // A comment or a text that is still open would change how the next piece is read.
    if (isPiece && words.back() != kEnd.substr(1)) return KX_DBHARM::HIDDEN;
    const auto isEnd = [](std::string_view word) { return word == ";"; };
    const bool isSeveral = !std::all_of(std::ranges::find_if(words, isEnd), words.end(), isEnd);
    const bool isSetting =
        words.size() > 1 && kxdbIsSameWord(words[0], "set") && kxdbIsWordCharacter(words[1][0]);
    return isSeveral || isSetting ? KX_DBHARM::LASTING : HarmInPostgres(words, dialect);
}

// Each argument has to stand there as a whole: what is put together first can't be read here.
KX_DBHARM HarmInArguments(std::span<const std::string_view> words, const Runner& runner,
                          KX_DBDIALECT dialect) {
    for (int place = 0; !words.empty() && words.front() != ")"; ++place) {
        const std::string_view word = words.front();
        const auto text = TextIn(word, dialect);
        // PostgreSQL knows more meanings of a backslash than are read here.
        const bool isClear = text ? !dialect.hasEscapes || word.find('\\') == word.npos
                                  : ascii::isDigit(word[0]) || kxdbIsOneOf(word, {"true", "false", "null"});
        const bool isCast =
            words.size() > 3 && words[1] == ":" && words[2] == ":" &&
            kxdbIsOneOf(words[3], {"text", "varchar", "tsquery", "int", "integer", "bool", "boolean"});
        words = words.subspan(isCast ? 4 : 1);
        const bool isWhole = !words.empty() && (words.front() == "," || words.front() == ")");
        if (!isClear || !isWhole) return KX_DBHARM::HIDDEN;
        if (words.front() == ",") words = words.subspan(1);
        if (!text || place == runner.aside) continue;
        const KX_DBHARM harm = HarmInRunText(*text, runner.joins, dialect);
        if (harm != KX_DBHARM::NONE) return harm;
    }
    return KX_DBHARM::NONE;
}

KX_DBHARM HarmInPostgres(const Words& words, KX_DBDIALECT dialect) {
    if (!kxdbCallBehindDot(words, dialect).empty()) return KX_DBHARM::LASTING;
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (IsHiddenCall(words, i, dialect)) return KX_DBHARM::LASTING;
        if (WordAt(words, i + 1) != "(") continue;
        const std::string function = kxdbNameIn(words[i], dialect);
        if (kxdbIsLasting(function, dialect)) return KX_DBHARM::LASTING;
        const Runner* const runner = RunnerOf(function);
        const KX_DBHARM harm =
            runner ? HarmInArguments(std::span(words).subspan(i + 2), *runner, dialect) : KX_DBHARM::NONE;
        if (harm != KX_DBHARM::NONE) return harm;
    }
    return KX_DBHARM::NONE;
}

// Whether a table is named there, as in "FROM hr.crosstab".
bool IsTable(const Words& words, std::size_t place) {
    while (place > 1 && words[place - 1] == ".") place -= 2;
    struct Level {
        bool isRead;  // and no list of arguments, in which "FROM" means something else
        bool isInFrom = false, isNext = false;
    };
    std::vector<Level> levels{{true}};
    for (std::size_t i = 0; i < place; ++i) {
        const std::string_view word = words[i], before = i ? words[i - 1] : std::string_view();
        if (word == "(" || word == "[") {
            levels.push_back({kxdbIsOneOf(WordAt(words, i + 1), {"select", "with"})});
            continue;
        }
        if ((word == ")" || word == "]") && levels.size() > 1) levels.pop_back();
        auto& [isRead, isInFrom, isNext] = levels.back();
        // "AS from" and "t.from" are names, "IS DISTINCT FROM" compares.
        const bool begins =
            isRead && kxdbIsSameWord(word, "from") && !kxdbIsOneOf(before, {".", "as", "distinct"});
        const bool ends = kxdbIsOneOf(word, {"where", "group", "having", "window", "order", "limit", "offset",
                                             "fetch", "for", "union", "intersect", "except"});
        isInFrom = begins || (isInFrom && !ends);
        isNext = begins || (isInFrom && kxdbIsOneOf(word, {",", "join", "only"}));
    }
    return levels.back().isNext;
}

}  // namespace

bool kxdbIsLasting(std::string_view function, KX_DBDIALECT dialect) {
    const std::string call = std::string(function) + '(';
    return dialect.kind == KX_DBDIALECT::POSTGRES &&
           std::ranges::any_of(kLasting, [&](std::string_view beginning) {
               return kxdbIsSameWord(std::string_view(call).substr(0, beginning.size()), beginning);
           });
}

bool kxdbRunsText(std::string_view function, KX_DBDIALECT dialect) {
    return dialect.kind == KX_DBDIALECT::POSTGRES && RunnerOf(function);
}

std::string_view kxdbCallBehindDot(const Words& words, KX_DBDIALECT dialect) {
    for (std::size_t i = 1; dialect.kind == KX_DBDIALECT::POSTGRES && i < words.size(); ++i) {
        if (words[i - 1] != ".") continue;
        if (i + 2 < words.size() && IsSpelled(words, i + 2, dialect)) return words[i + 2];
        const std::string name = kxdbNameIn(words[i], dialect);
        const Runner* const runner = RunnerOf(name);
        const bool takesOne =
            runner ? runner->isAlone : kxdbIsLasting(name, dialect) && !kxdbIsSameWord(name, "set_config");
        if (takesOne && WordAt(words, i + 1) != "(" && !IsTable(words, i)) return words[i];
    }
    return {};
}

KX_DBHARM kxdbHarmIn(const Words& words, KX_DBDIALECT dialect) {
    if (dialect.kind == KX_DBDIALECT::POSTGRES) return HarmInPostgres(words, dialect);
    const bool isLasting = dialect.kind == KX_DBDIALECT::MYSQL && ChangesForGoodInMariaDb(words);
    return isLasting ? KX_DBHARM::LASTING : KX_DBHARM::NONE;
}

const char* kxdbUnlocking(const Words& words, KX_DBDIALECT dialect) {
    // Also within a text, which may be run.
    const auto names = [&](std::string_view lock) {
        return std::ranges::any_of(words, [&](std::string_view word) {
            return !std::ranges::search(word, lock, {}, ascii::toLower).empty();
        });
    };
    if (dialect.kind == KX_DBDIALECT::MYSQL) return names("get_lock") ? "DO RELEASE_ALL_LOCKS()" : nullptr;
    const bool locks = dialect.kind == KX_DBDIALECT::POSTGRES &&
                       (names("pg_advisory_lock") || names("pg_try_advisory_lock"));
    return locks ? "SELECT pg_advisory_unlock_all()" : nullptr;
}
