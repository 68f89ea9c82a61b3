// The program: zevoform [--picture FILE] [OBJECT]. An object is a file or an entry written as library(entry).
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <string>

#include "database/database.h"
#include "host/host.h"
#include "painter/entry.h"
#include "resources/resources.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"
#include "win32/testing.h"

namespace {

struct Request {
    std::string object = kxvmLibJoinName(SAMPLES, "employee_list");
    std::string picture;
};

Request ReadArguments(int count, char** arguments) {
    Request request;
    for (int i = 1; i < count; ++i) {
        if (std::strcmp(arguments[i], "--picture") == 0 && i + 1 < count)
            request.picture = arguments[++i];
        else
            request.object = arguments[i];
    }
    return request;
}

bool SavePicture(HWND window, const std::string& path) {
    PumpMessages();
    if (SaveWindowPicture(window, path)) return true;
    std::fprintf(stderr, "Cannot write the picture %s\n", path.c_str());
    return false;
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    const Request request = ReadArguments(argc, argv);
    kxvmUseLocaleFormats();
    PZV_Startup();
    kxvmLibListSet({SAMPLES});
    kxdtsSetStandardLogin({.database = std::filesystem::path(SAMPLES).replace_extension("db")});
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    kxsysOpenObject(app, request.object);
    const int result =
        request.picture.empty() ? RunMessageLoop() : !SavePicture(app->frameWindow, request.picture);
    kxsysEndFrame();
    return result;
}
