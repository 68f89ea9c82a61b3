// The program that a person starts.
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>
#include <vector>

#include "database/database.h"
#include "dialogs/columns/display_format.h"
#include "dialogs/columns/tool_function.h"
#include "host/host.h"
#include "painter/frame/entry.h"
#include "painter/frame/questions.h"
#include "resources/resources.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"
#include "views/preview/run_window.h"
#include "win32/testing.h"
#include "win32/testing_dialogs.h"

namespace {

constexpr const char* kSampleLibrary = "samples.kxl";
constexpr const char* kSampleDatabase = "samples.db";
constexpr const char* kOwnLibrary = "my_objects.kxl";

constexpr const char* kUsage =
    R"(Usage: zevoform [OPTION]... [OBJECT]
Paints a Zevoform object: a file, or an entry of a library written as library(entry).

  --run            runs the object with its rows instead
  --reporting      sets limits to what queries may bring
  --picture FILE   saves a picture of the window and ends
  --help           shows this text and ends
  --version        shows the version and ends
)";
constexpr const char* kVersion = "zevoform " VERSION "\n";

struct Request {
    std::string object;
    std::string picture;
    bool runs = false;
    bool reports = false;
    bool isFirst = false;  // nobody asked for the object: it shows what the program does
};

// These need no display.
bool AnswersAtOnce(int count, char** arguments) {
    for (int i = 1; i < count && std::strcmp(arguments[i], "--") != 0; ++i)
        for (const auto& [option, answer] : {std::pair("--help", kUsage), std::pair("--version", kVersion)})
            if (std::strcmp(arguments[i], option) == 0) return std::fputs(answer, stdout) >= 0;
    return false;
}

[[noreturn]] void Refuse(const std::string& problem) {
    std::fprintf(stderr, "zevoform: %s\nTry 'zevoform --help'.\n", problem.c_str());
    std::exit(2);
}

Request ReadArguments(const std::vector<std::string>& arguments) {
    Request request;
    bool areOptions = true;
    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        if (!areOptions || !argument->starts_with('-')) {
            if (!request.object.empty()) Refuse("only one object can be opened: '" + *argument + "'");
            request.object = *argument;
        } else if (*argument == "--") {
            areOptions = false;
        } else if (*argument == "--run") {
            request.runs = true;
        } else if (*argument == "--reporting") {
            request.reports = true;
        } else if (*argument == "--picture") {
            if (++argument == arguments.end()) Refuse("'--picture' needs a file");
            request.picture = *argument;
        } else {
            Refuse("unknown option '" + *argument + "'");
        }
    }
    return request;
}

void Open(KX_APPRECORD* app, const Request& request) {
    if (request.object.empty()) return;
    if (!request.runs && !request.isFirst) {
        kxsysOpenObject(app, request.object);
        return;
    }
    PZV_OPENREQUEST entry;
    entry.path = request.object;
    if (const auto name = kxvmLibSplitName(request.object)) {
        entry.path = name->library;
        entry.entryName = name->entry;
    }
    if (request.runs) {
        PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = entry}, app);
        return;
    }
    entry.objectKind = KXOBJECT_SHOWN;
    if (kxsysOpenObject(app, entry)) kxlibNoteRecentObject(request.object);
}

// Toolbars follow what they belong to with a short delay, and rows come when they can.
void LetWindowSettle(const KX_APPRECORD& app) {
    constexpr DWORD kEnough = 500;
    const DWORD start = GetTickCount();
    const std::uintptr_t waker = SetTimer(app.frameWindow, 1, kEnough, nullptr);
    PumpMessagesUntil([&] {
        return GetTickCount() - start >= kEnough && !(app.transaction && kxvmDbIsAtWork(*app.transaction));
    });
    KillTimer(app.frameWindow, waker);
}

// Nobody is there to answer: what message boxes say goes to the terminal.
bool OpenAndSavePicture(KX_APPRECORD* app, const Request& request) {
    const MessageBoxAnswers answers;
    const CancelledDialogs dialogs;
    Open(app, request);
    LetWindowSettle(*app);
    for (const ShownMessageBox& box : answers.shown()) std::fprintf(stderr, "%s\n", box.text.c_str());
    if (SaveWindowPicture(app->frameWindow, request.picture)) return answers.shown().empty();
    std::fprintf(stderr, "Cannot write the picture %s\n", request.picture.c_str());
    return false;
}

int OpenAndRun(KX_APPRECORD* app, const Request& request) {
    Open(app, request);
    return RunMessageLoop();
}

void Warn(const Request& request, const std::string& text) {
    if (request.picture.empty())
        MessageBox(nullptr, text, "Zevoform", MB_ICONEXCLAMATION);
    else
        std::fprintf(stderr, "%s\n", text.c_str());
}

// The person's own copies of the samples, and a library for the objects that he makes himself.
void OfferObjects(const Request& request) {
    const std::filesystem::path folder = GetDataFolder();
    const std::filesystem::path samples = SAMPLES;
    std::string reason;
    if (!kxvmKeepOwnCopies({samples / kSampleLibrary, samples / kSampleDatabase}, folder, &reason) ||
        !kxvmLibCreate(folder / kOwnLibrary, &reason))
        Warn(request, "Your objects can't be kept in '" + folder.string() + "'.\n" + reason);
    std::vector<std::string> libraries = kxlibJoinedLibraries();
    libraries.insert(libraries.begin(), {folder / kOwnLibrary, folder / kSampleLibrary});
    kxvmLibListSet(std::move(libraries));
    kxdtsSetStandardLogin({.database = folder / kSampleDatabase});
}

// Whoever works with a database of his own has no rows for the samples; others have deleted this one.
std::string FirstObject(KX_APPRECORD* app) {
    const std::filesystem::path folder = GetDataFolder();
    const bool hasRows = kxdtsUsualLogin(app).database == folder / kSampleDatabase;
    const auto library = kxvmLibListFind("employee_list.srz", {folder / kSampleLibrary});
    return hasRows && library ? kxvmLibJoinName(*library, "employee_list") : std::string();
}

}  // namespace

int main(int argc, char** argv) {
    if (AnswersAtOnce(argc, argv)) return EXIT_SUCCESS;
    const Win32Session session(argc, argv);
    Request request = ReadArguments({argv + 1, argv + argc});
    kxvmUseLocaleFormats();
    PZV_Startup();
    OfferObjects(request);
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create, {pzvNamedFormatDlg, pzvToolFunctionDlg});
    app->companionTool = request.reports;
    PZV_OfferQuestions(app);
    request.isFirst = request.object.empty();
    if (request.isFirst) request.object = FirstObject(app);
    const int result = request.picture.empty() ? OpenAndRun(app, request) : !OpenAndSavePicture(app, request);
    kxsysEndFrame();
    return result;
}
