#include <cstdlib>

#include "ascii/ascii.h"
#include "host/propertyview.h"

HRESULT IMT_VariableQuery::GetValueAsLong(long* value) {
    std::string text;
    const HRESULT result = GetValue(&text);
    if (result == S_OK) *value = std::strtol(text.c_str(), nullptr, 10);
    return result;
}

HRESULT IMT_VariableQuery::GetValueAsBool(bool* value) {
    std::string text;
    if (const HRESULT result = GetValue(&text); result != S_OK) return result;
    const bool isTrue = ascii::sameName(text, "true");
    if (!isTrue && !ascii::sameName(text, "false")) return E_FAIL;
    *value = isTrue;
    return S_OK;
}
