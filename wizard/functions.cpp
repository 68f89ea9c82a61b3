#include "wizard/functions.h"

#include <algorithm>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "generate/script_file.h"
#include "wizard/wizard.h"

namespace {

std::optional<std::intptr_t> NumberIn(const KX_CALLVALUE& value) {
    if (const auto* number = std::get_if<std::intptr_t>(&value)) return *number;
    if (const auto* truth = std::get_if<bool>(&value)) return *truth;
    return std::nullopt;
}

// Nothing when the script gives another kind of value.
template <class Type>
std::optional<Type> Argument(const KX_CALLVALUE& value) {
    if constexpr (std::is_same_v<Type, std::string>) {
        if (std::holds_alternative<KX_NULLTEXT>(value)) return std::string();
        const auto* text = std::get_if<std::string>(&value);
        return text ? std::optional(*text) : std::nullopt;
    } else {
        const std::optional<std::intptr_t> number = NumberIn(value);
        if (!number) return std::nullopt;
        if constexpr (std::is_pointer_v<Type>)
            return reinterpret_cast<Type>(*number);
        else
            return static_cast<Type>(*number);
    }
}

// A function as scripts see it: the arguments are checked against its own.
template <auto kFunction>
struct Checked;
template <class Result, class... Types, Result (*kFunction)(Types...)>
struct Checked<kFunction> {
    static bool call(KX_CALL& call) {
        return call.arguments.size() == sizeof...(Types) && pass(call, std::index_sequence_for<Types...>());
    }

  private:
    template <std::size_t... kPlaces>
    static bool pass(KX_CALL& call, std::index_sequence<kPlaces...>) {
        const std::tuple<std::optional<std::remove_cvref_t<Types>>...> taken{
            Argument<std::remove_cvref_t<Types>>(call.arguments[kPlaces])...};
        if (!(std::get<kPlaces>(taken).has_value() && ...)) return false;
        if constexpr (std::is_void_v<Result>)
            kFunction(*std::get<kPlaces>(taken)...);
        else
            call.result = kFunction(*std::get<kPlaces>(taken)...);
        return true;
    }
};

struct Function {
    std::string_view name;
    bool (*call)(KX_CALL& call);
};
constexpr Function kFunctions[] = {
    {"kxpzv_zv_painter", Checked<kxpzv_zv_painter>::call},
    {"kxpzv_zv_painter_ole", Checked<kxpzv_zv_painter_ole>::call},
    {"kxpzv_zv_painter_crosstab", Checked<kxpzv_zv_painter_crosstab>::call},
    {"kxpzv_zv_painter_graph", Checked<kxpzv_zv_painter_graph>::call},
    {"kxpzv_zv_painter_composite", Checked<kxpzv_zv_painter_composite>::call},
    {"kxpzv_sql_select", Checked<kxpzv_sql_select>::call},
    {"kxpzv_get_select_stmt", Checked<kxpzv_get_select_stmt>::call},
    {"kxpzv_init_opendatasource", Checked<kxpzv_init_opendatasource>::call},
    {"kxpzv_storedproc_init", Checked<kxpzv_storedproc_init>::call},
    {"kxpzv_zv_proclist", Checked<kxpzv_zv_proclist>::call},
    {"kxpzv_get_execsyn", Checked<kxpzv_get_execsyn>::call},
    {"kxpzv_zv_getspsource", Checked<kxpzv_zv_getspsource>::call},
    {"kxpzv_quick_select", Checked<kxpzv_quick_select>::call},
    {"kxpzv_zv_get_query", Checked<kxpzv_zv_get_query>::call},
    {"kxpzv_zv_validate_query", Checked<kxpzv_zv_validate_query>::call},
    {"kxpzv_zv_query2kxselect", Checked<kxpzv_zv_query2kxselect>::call},
    {"kxpzv_zv_getspcolnames", Checked<kxpzv_zv_getspcolnames>::call},
    {"kxpzv_zv_setmanual", Checked<kxpzv_zv_setmanual>::call},
    {"kxpzv_zv_canidentifysystemprocs", Checked<kxpzv_zv_canidentifysystemprocs>::call},
    {"kxpzv_getzvsyntax", Checked<kxpzv_getzvsyntax>::call},
    {"kxpzv_getzvlist", Checked<kxpzv_getzvlist>::call},
    {"kxpzv_validatenestzv", Checked<kxpzv_validatenestzv>::call},
    {"kxpzv_zv_getstyle", Checked<kxpzv_zv_getstyle>::call},
    {"kxpzv_zv_getsyscolornumber", Checked<kxpzv_zv_getsyscolornumber>::call},
    {"kxpzv_zv_getcolors", Checked<kxpzv_zv_getcolors>::call},
    {"kxpzv_zv_getcoloroption", Checked<kxpzv_zv_getcoloroption>::call},
    {"kxpzv_zv_saveoptions", Checked<kxpzv_zv_saveoptions>::call},
    {"kxpzv_zv_getoptions", Checked<kxpzv_zv_getoptions>::call},
    {"kxpzv_zv_isquon", Checked<kxpzv_zv_isquon>::call},
    {"kxpzv_zv_getlabelinifile", Checked<kxpzv_zv_getlabelinifile>::call},
    {"kxpzv_zv_getlabelinfo", Checked<kxpzv_zv_getlabelinfo>::call},
    {"kxpzv_zv_getpredefinedlabels", Checked<kxpzv_zv_getpredefinedlabels>::call},
    {"kxzv_gen_jsfile", kxzv_gen_jsfile},
};

}  // namespace

bool wizard::Call(std::string_view name, KX_CALL& call) {
    const auto function = std::ranges::find(kFunctions, name, &Function::name);
    return function != std::end(kFunctions) && function->call(call);
}
