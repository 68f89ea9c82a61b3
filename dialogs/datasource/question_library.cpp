#include "dialogs/datasource/question_library.h"

#include <type_traits>

#include "runtime/files/code_library.h"
#include "runtime/xml/encoding.h"

std::shared_ptr<const EWIZ_LIBRARY> EwizLoad(const std::string& path) {
    EWIZ_LIBRARY library{.code = kxvmLoadLibrary(path)};
    if (!library.code) return nullptr;
    bool isWhole = true;
    const auto find = [&](const char* name) {
        void* const function = kxvmLibraryFunction(library.code, name);
        isWhole = isWhole && function;
        return function;
    };
    const auto bind = [&](const char* name, auto& function) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(find(name));
    };
    bind("EWAllocEnv", library.allocEnvironment);
    bind("EWAllocConnect", library.allocConnection);
    bind("EWEnglishToSQL", library.translate);
    bind("EWInvokeQueryBuilderDlg", library.askQuestion);
    bind("EWFreeConnect", library.freeConnection);
    bind("EWFreeEnv", library.freeEnvironment);
    bind("EWInvokeEditor", library.editDictionary);
    bind("EWInvokeConnDlg", library.describeDatabase);
    bind("EWAskDictName", library.askDictionary);
    bind("EWLoadDict", library.loadDictionary);
    bind("EWGetDictPath", library.dictionaryPath);
    // Nobody calls these, but a library without them is another one.
    for (const char* name : {"EWInvokeSetDateDlg", "EWInvokeMapDlg", "EWSaveDict"}) find(name);
    return isWhole ? std::make_shared<const EWIZ_LIBRARY>(std::move(library)) : nullptr;
}

std::string EWIZ_ANSWER::text() const {
    return kxxml::asUtf8(std::string_view(bytes_).substr(0, bytes_.find('\0')));
}
