// The program: zevoform [--picture FILE] [--run] [--reporting] [OBJECT]. An object is a file or an entry
// written as library(entry); it is painted, or run with its rows. For reporting, the query governor sets
// limits.
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <string>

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

struct Request {
    std::string object = kxvmLibJoinName(SAMPLES, "employee_list");
    std::string picture;
    bool runs = false;
    bool reports = false;
};

Request ReadArguments(int count, char** arguments) {
    Request request;
    for (int i = 1; i < count; ++i) {
        if (std::strcmp(arguments[i], "--picture") == 0 && i + 1 < count)
            request.picture = arguments[++i];
        else if (std::strcmp(arguments[i], "--run") == 0)
            request.runs = true;
        else if (std::strcmp(arguments[i], "--reporting") == 0)
            request.reports = true;
        else
            request.object = arguments[i];
    }
    return request;
}

void Open(KX_APPRECORD* app, const Request& request) {
    if (!request.runs) {
        kxsysOpenObject(app, request.object);
        return;
    }
    PZV_OPENREQUEST entry;
    entry.path = request.object;
    if (const auto name = kxvmLibSplitName(request.object)) {
        entry.path = name->library;
        entry.entryName = name->entry;
    }
    PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = entry}, app);
}

// Nobody is there to answer: what message boxes say goes to the terminal.
bool OpenAndSavePicture(KX_APPRECORD* app, const Request& request) {
    const MessageBoxAnswers answers;
    const CancelledDialogs dialogs;
    Open(app, request);
    PumpMessages();
    for (const ShownMessageBox& box : answers.shown()) std::fprintf(stderr, "%s\n", box.text.c_str());
    if (SaveWindowPicture(app->frameWindow, request.picture)) return answers.shown().empty();
    std::fprintf(stderr, "Cannot write the picture %s\n", request.picture.c_str());
    return false;
}

int OpenAndRun(KX_APPRECORD* app, const Request& request) {
    Open(app, request);
    return RunMessageLoop();
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    const Request request = ReadArguments(argc, argv);
    kxvmUseLocaleFormats();
    PZV_Startup();
    kxvmLibListSet({SAMPLES});
    kxdtsSetStandardLogin({.database = std::filesystem::path(SAMPLES).replace_extension("db")});
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create, {pzvNamedFormatDlg, pzvToolFunctionDlg});
    app->fileFolder = SAMPLE_FILES;
    app->companionTool = request.reports;
    PZV_OfferQuestions(app);
    const int result = request.picture.empty() ? OpenAndRun(app, request) : !OpenAndSavePicture(app, request);
    kxsysEndFrame();
    return result;
}
