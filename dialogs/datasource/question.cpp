#include "dialogs/datasource/question.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "database/native_handle.h"
#include "dialogs/datasource/question_library.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

constexpr std::string_view kSection = "database";
constexpr std::string_view kDictionary = "lexicon";

std::string NamedLibrary(KX_APPRECORD* app) {
    return kxsysProfileGetString(app, kSection, "QuestionLibrary", "");
}

std::shared_ptr<const EWIZ_LIBRARY> Library(KX_APPRECORD* app) {
    static std::string path;
    static std::shared_ptr<const EWIZ_LIBRARY> library;
    const std::string named = NamedLibrary(app);
    if (library && named == path) return library;
    library = EwizLoad(named);
    path = named;
    return library;
}

void Tell(HWND owner, const std::string& text) {
    MessageBox(owner, text, LoadString(zvResources(), texts::kQuestions), MB_ICONEXCLAMATION);
}

// ---- The library at work on a connection ----

struct Session {
    explicit Session(std::shared_ptr<const EWIZ_LIBRARY> used) : library(std::move(used)) {}
    Session(const Session&) = delete;
    ~Session() { close(); }

    bool open(void* usedDatabase, HWND owner) {
        database = usedDatabase;
        // No driver tells the environment of its connections. A library that needs one refuses here.
        return !library->allocEnvironment(&environment, nullptr) && environment &&
               !library->allocConnection(environment, &connection, database, owner) && connection;
    }
    void close() {
        if (EWIZ_LIBRARY::Handle const ended = std::exchange(connection, nullptr))
            library->freeConnection(ended);
        if (EWIZ_LIBRARY::Handle const ended = std::exchange(environment, nullptr))
            library->freeEnvironment(ended);
    }

    std::shared_ptr<const EWIZ_LIBRARY> library;
    void* database = nullptr;
    EWIZ_LIBRARY::Handle environment = nullptr;
    EWIZ_LIBRARY::Handle connection = nullptr;
};
using SessionPointer = std::shared_ptr<Session>;

// ---- Its dictionary ----

bool LoadDictionary(const Session& session, const std::string& path) {
    constexpr std::size_t kLongest = 245;
    // What follows a semicolon would be another setting.
    if (path.empty() || path.size() > kLongest || path.find(';') != std::string::npos) return false;
    return !session.library->loadDictionary(session.connection, ("DCT=" + path + ';').c_str());
}

// Where it lies; empty when there is none.
std::string MakeDictionary(const Session& session, HWND owner, const std::string& folder) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = "New Dictionary";
    request.lpstrFilter = "All Files\t*\t";
    request.lpstrInitialDir = folder;
    request.Flags = OFN_OVERWRITEPROMPT;
    if (!GetSaveFileName(&request) || !LoadDictionary(session, request.lpstrFile)) return {};
    EWIZ_ANSWER described(EWIZ_LIBRARY::kName);
    return session.library->describeDatabase(session.connection, described.data(), owner) ? std::string()
                                                                                          : request.lpstrFile;
}

bool AskDictionary(KX_APPRECORD* app, const Session& session, HWND owner) {
    const EWIZ_LIBRARY& library = *session.library;
    EWIZ_ANSWER name(EWIZ_LIBRARY::kName), folder(EWIZ_LIBRARY::kName), path(EWIZ_LIBRARY::kName);
    if (library.askDictionary(session.connection, name.data(), folder.data(), EWIZ_LIBRARY::kName, owner) ||
        !name.isWhole() || !folder.isWhole())
        return false;
    std::string chosen = name.text();
    if (chosen.empty())
        chosen = MakeDictionary(session, owner, folder.text());
    else if (!LoadDictionary(session, chosen))
        return false;
    if (chosen.empty()) return false;
    // It may have been chosen by a name that says nothing the next time.
    const bool isKnown = !library.dictionaryPath(session.connection, path.data(), EWIZ_LIBRARY::kName) &&
                         path.isWhole() && !path.text().empty();
    kxsysProfileSetString(app, kSection, kDictionary, isKnown ? path.text() : chosen);
    return true;
}

bool HasDictionary(KX_APPRECORD* app, const Session& session, HWND owner) {
    const std::string known = kxsysProfileGetString(app, kSection, kDictionary, "");
    std::error_code error;
    return (std::filesystem::is_regular_file(known, error) && LoadDictionary(session, known)) ||
           AskDictionary(app, session, owner);
}

// ---- Beginning ----

// One serves as long as the connection does, so that the person chooses a dictionary only once.
SessionPointer Connect(KX_APPRECORD* app, HWND owner, unsigned& refusal) {
    static std::weak_ptr<Session> last;
    const auto refuse = [&](unsigned text) {
        refusal = text;
        return nullptr;
    };
    const std::shared_ptr<const EWIZ_LIBRARY> library = Library(app);
    if (!library) return refuse(texts::kQuestionsNotInstalled);
    void* const database = app->transaction ? kxvmDbNativeHandle(*app->transaction) : nullptr;
    if (!database) return refuse(texts::kConnectionRefused);
    if (const SessionPointer open = last.lock();
        open && open->connection && open->database == database && open->library == library)
        return open;
    const auto session = std::make_shared<Session>(library);
    if (!session->open(database, owner)) return refuse(texts::kConnectionRefused);
    kxvmDbWhenClosing(*app->transaction, [session] { session->close(); });
    if (!HasDictionary(app, *session, owner)) {
        session->close();
        return refuse(texts::kNoDictionary);
    }
    last = session;
    return session;
}

// ---- Questions ----

// The room for it has an end, and an object may bring any question.
std::string Beginning(std::string question) {
    std::size_t end = std::min(question.size(), static_cast<std::size_t>(EWIZ_LIBRARY::kText - 1));
    const auto isInsideCharacter = [&] {
        return end < question.size() && (static_cast<unsigned char>(question[end]) & 0xC0) == 0x80;
    };
    while (isInsideCharacter()) --end;
    return question.substr(0, end);
}

}  // namespace

bool EwizIsNamed(KX_APPRECORD* app) {
    return !NamedLibrary(app).empty();
}

bool EwizIsInstalled(KX_APPRECORD* app) {
    return Library(app) != nullptr;
}

unsigned EwizRefusal(KX_APPRECORD* app, HWND owner) {
    unsigned refusal = 0;
    Connect(app, owner, refusal);
    return refusal;
}

std::optional<std::string> EwizGetSQL(KX_APPRECORD* app, HWND owner, std::string& question) {
    unsigned refusal = 0;
    const SessionPointer session = Connect(app, owner, refusal);
    std::string asked = question;
    // What it shows can end the connection.
    while (session && session->connection) {
        const EWIZ_LIBRARY& library = *session->library;
        EWIZ_ANSWER entered(EWIZ_LIBRARY::kText), sql(EWIZ_LIBRARY::kText), understood(EWIZ_LIBRARY::kText);
        if (library.askQuestion(session->connection, Beginning(asked).c_str(), entered.data(),
                                EWIZ_LIBRARY::kText, owner) ||
            !session->connection)
            break;
        asked = Beginning(entered.text());
        const EWIZ_LIBRARY::Status status =
            library.translate(session->connection, asked.c_str(), sql.data(), EWIZ_LIBRARY::kText,
                              understood.data(), EWIZ_LIBRARY::kText, owner);
        const std::string text = sql.text();
        // Without its end a SELECT could mean something else.
        if (status == EWIZ_LIBRARY::kSuccess && !text.empty() && sql.isWhole()) {
            question = understood.isWhole() && !understood.text().empty() ? understood.text() : asked;
            return text;
        }
        if (status == EWIZ_LIBRARY::kSuccess)
            Tell(owner, LoadString(zvResources(), texts::kQuestionNotAnswered));
        else if (!text.empty())
            Tell(owner, text);
        if (status == EWIZ_LIBRARY::kGivenUp) break;
    }
    return std::nullopt;
}

bool EwizEditDictionary(KX_APPRECORD* app, HWND owner) {
    unsigned refusal = 0;
    const SessionPointer session = Connect(app, owner, refusal);
    return session && !session->library->editDictionary(session->connection, "*", "Tables", 0, owner);
}
