// Stands in for the library that understands questions. It does what a test's script says, and watches that
// it is called as agreed. In the program, the variable QUESTION is what the person types.
#include <sqlite3.h>

#include <cstdint>
#include <cstdlib>
#include <cstring>

#include "tests/question_library/script.h"

namespace {

using Status = std::uint16_t;
// Success is 0. As a true comparison converts to 1, the functions below can return their checks
// directly as a status.
constexpr Status kFailed = 1;
// The sizes of the buffers that the caller has to pass exactly; with others the calls fail.
constexpr int kText = 16000;
constexpr int kName = 256;

// Made at the first use and then shared by the exported functions and the test.
QuestionScript& Script() {
    static QuestionScript script;
    return script;
}

void Note(std::string call) {
    Script().calls.push_back(std::move(call));
}

// The terminating zero needs room too: 255 characters fit into 256, but 256 don't. If the text
// doesn't fit, nothing is written.
bool Put(const std::string& text, char* room, int size) {
    if (text.size() >= static_cast<std::size_t>(size)) return false;
    std::memcpy(room, text.c_str(), text.size() + 1);
    return true;
}

// Hands out the scripted items in their order and, once they are used up, the given default.
template <class Item>
Item Take(std::deque<Item>& items, Item otherwise) {
    if (items.empty()) return otherwise;
    Item item = items.front();
    items.pop_front();
    return item;
}

// What the handles stand for; others would show at once.
int environment = 0, connection = 0;

}  // namespace

extern "C" {

QuestionScript* EWTestScript() {
    return &Script();
}

Status EWAllocEnv(void** made, void*) {
    // Counts the environments and connections that aren't freed yet, so it is back at 0 when the
    // caller has cleaned up.
    ++Script().open;
    *made = &environment;
    return 0;
}

Status EWAllocConnect(void* of, void** made, void* database, void*) {
    if (of != &environment || Script().refusesDatabase) return kFailed;
    // Runs a statement to see that the handle is a working SQLite database. On failure nothing is
    // counted or handed out.
    if (sqlite3_exec(static_cast<sqlite3*>(database), "SELECT 1", nullptr, nullptr, nullptr)) return kFailed;
    ++Script().open;
    *made = &connection;
    return 0;
}

Status EWFreeConnect(void* of) {
    // Subtracts 1 for the right handle and 0 for another, so a wrong one leaves the count too high
    // although the status is 0.
    Script().open -= of == &connection;
    return 0;
}

Status EWFreeEnv(void* of) {
    Script().open -= of == &environment;
    return 0;
}

Status EWAskDictName(void* of, char* name, char* folder, int size, void*) {
    Note("dictionary?");
    return of != &connection || size != kName || !Put(Script().dictionary, name, size) ||
           !Put("/tmp", folder, size);
}

Status EWLoadDict(void* of, const char* settings) {
    Note(settings);
    return of != &connection;
}

Status EWGetDictPath(void* of, char* path, int size) {
    // The last settings win, as the loop doesn't stop at a match. The prefix and the final
    // character are cut off: "DCT=/a/b;" has 9 characters, of which the 4 of "/a/b" remain.
    std::string loaded;
    for (const std::string& call : Script().calls)
        if (call.starts_with("DCT=")) loaded = call.substr(4, call.size() - 5);
    return of != &connection || size != kName || !Put(loaded, path, size);
}

Status EWInvokeConnDlg(void* of, char*, void*) {
    Note("tables?");
    return of != &connection;
}

Status EWInvokeQueryBuilderDlg(void* of, const char* start, char* question, int size, void*) {
    Note(start);
    const char* always = std::getenv("QUESTION");
    // Scripted questions come before the variable. If neither gives a text, the call fails.
    const std::string typed = Take(Script().typed, std::string(always ? always : ""));
    return of != &connection || size != kText || typed.empty() || !Put(typed, question, size);
}

Status EWEnglishToSQL(void* of, const char* question, char* sql, int sqlSize, char* understood,
                      int understoodSize, void*) {
    if (of != &connection || sqlSize != kText || understoodSize != kText) return kFailed;
    // Without a scripted answer the call succeeds with this statement and repeats the question as
    // what was understood.
    const QuestionScript::Answer answer =
        Take(Script().answers, {0, "SELECT emp_id, emp_name FROM employee", question});
    Put(answer.text, sql, sqlSize);
    // Spaces fill the buffer to its end and overwrite the terminating zero. After a text of 40
    // characters there are 15960 of them, so the caller must not read beyond the size.
    if (answer.isCut) std::memset(sql + answer.text.size(), ' ', sqlSize - answer.text.size());
    Put(answer.understood, understood, understoodSize);
    return static_cast<Status>(answer.status);
}

Status EWInvokeEditor(void* of, const char* names, const char* kind, int, void*) {
    Note(std::string(names) + ' ' + kind);
    return of != &connection;
}

// Like the two functions after it, this one leaves no note among the calls and just fails.
Status EWInvokeSetDateDlg() {
    return kFailed;
}
Status EWInvokeMapDlg() {
    return kFailed;
}
Status EWSaveDict() {
    return kFailed;
}
}
