#include "control/output/client_expression.h"

#include <algorithm>

#include "engine/access/scope.h"
#include "engine/expression/parser.h"

namespace control {
namespace {

// Those that the page's functions know by the same names.
constexpr std::string_view kFunctions[] = {
    "abs", "ceiling", "exp",   "int",  "isNull",    "isNumber", "left",     "leftTrim",
    "len", "log",     "lower", "mid",  "mod",       "number",   "pos",      "replace",
    "rgb", "right",   "round", "sqrt", "rightTrim", "trim",     "truncate", "upper"};

std::string_view NameOf(zve::Op op) {
    using enum zve::Op;
    switch (op) {
        case Plus:
            return "plus";
        case Minus:
            return "minus";
        case Multiply:
            return "times";
        case Divide:
            return "over";
        case Power:
            return "power";
        case Equal:
            return "isEqual";
        case NotEqual:
            return "isOther";
        case Less:
            return "isLess";
        case LessEqual:
            return "isAtMost";
        case Greater:
            return "isMore";
        case GreaterEqual:
            return "isAtLeast";
        case And:
            return "and";
        case Or:
            return "or";
        default:
            return {};
    }
}

struct Untranslatable {};

// Runs a program with texts in the place of values.
class Translation {
  public:
    Translation(const ZVE_OBJECT& object, const std::set<int>& knownColumns, int depth)
        : object_(object), knownColumns_(knownColumns), depth_(depth) {}

    std::string translate(std::string_view text) {
        zve::Lexer lexer(text);
        const zve::ObjectScope scope(object_);
        program_ = zve::Parser(lexer, scope).parse();
        if (lexer.current().kind != zve::Token::Kind::End || !program_.aggregates.empty())
            throw Untranslatable();
        return run(0, program_.code.size());
    }

  private:
    static constexpr int kDeepest = 20;
    static constexpr std::size_t kLongest = 4000;

    std::string run(std::size_t at, std::size_t end) {
        std::vector<std::string> stack;
        while (at < end && program_.code[at].op != zve::Op::End) at = step(at, stack);
        if (stack.size() != 1 || stack.back().size() > kLongest) throw Untranslatable();
        return stack.back();
    }

    // Where the next one is.
    std::size_t step(std::size_t at, std::vector<std::string>& stack) {
        const zve::Instruction& step = program_.code[at];
        switch (step.op) {
            case zve::Op::Constant:
                stack.push_back(constant(program_.constants[step.a]));
                break;
            case zve::Op::Reference:
                stack.push_back(reference(program_.references[step.a]));
                break;
            case zve::Op::Call:
                callFunction(zve::functions()[step.a].name, step.b, stack);
                break;
            case zve::Op::Convert:
                if (!zve::isNumeric(static_cast<zve::Type>(step.a)) || step.b >= stack.size())
                    throw Untranslatable();
                wrap("number", stack[stack.size() - 1 - step.b]);
                break;
            case zve::Op::Join:
                stack.push_back(std::to_string(step.a));
                call("join", 3, stack);
                break;
            case zve::Op::Negate:
                wrap("negative", stack.back());
                break;
            case zve::Op::Not:
                wrap("not", stack.back());
                break;
            case zve::Op::SkipIfFalse:
            case zve::Op::SkipIfTrue:
                break;
            case zve::Op::JumpUnlessTrue:
                return choose(at, stack);
            default:
                if (NameOf(step.op).empty()) throw Untranslatable();
                call(NameOf(step.op), 2, stack);
        }
        return at + 1;
    }

    // if(): the first result ends with a jump behind the second.
    std::size_t choose(std::size_t at, std::vector<std::string>& stack) {
        const std::size_t second = program_.code[at].a;
        const zve::Instruction& jump = program_.code[second - 1];
        if (jump.op != zve::Op::Jump || jump.a <= second) throw Untranslatable();
        const std::string first = run(at + 1, second - 1), other = run(second, jump.a);
        stack.back() = "(" + stack.back() + " === true ? " + first + " : " + other + ")";
        return jump.a;
    }

    static std::string constant(const zve::Value& value) {
        if (!zve::isNull(value) && !zve::toDouble(value) && !std::holds_alternative<std::string>(value))
            throw Untranslatable();
        return ScriptValue(value);
    }

    std::string reference(const zve::Reference& reference) const {
        const bool isPlain = zve::isNumeric(reference.type) || reference.type == zve::Type::String;
        if (!isPlain || reference.kind == zve::Reference::Kind::Argument || depth_ >= kDeepest)
            throw Untranslatable();
        if (reference.kind == zve::Reference::Kind::Column) {
            if (!knownColumns_.contains(reference.index)) throw Untranslatable();
            return "v[" + std::to_string(reference.index) + ']';
        }
        const zve::Element& computed = object_.object.elements[static_cast<std::size_t>(reference.index)];
        return Translation(object_, knownColumns_, depth_ + 1).translate(computed.value("expression"));
    }

    static void callFunction(std::string_view name, std::size_t count, std::vector<std::string>& stack) {
        if (name == "getText") return stack.push_back("typed");
        if (std::ranges::find(kFunctions, name) == std::end(kFunctions)) throw Untranslatable();
        call(name, count, stack);
    }
    static void call(std::string_view name, std::size_t count, std::vector<std::string>& stack) {
        if (stack.size() < count) throw Untranslatable();
        std::string text = "ZV." + std::string(name) + '(';
        for (std::size_t i = stack.size() - count; i < stack.size(); ++i)
            text += stack[i] + (i + 1 < stack.size() ? ", " : "");
        stack.resize(stack.size() - count);
        stack.push_back(text + ')');
    }

    static void wrap(std::string_view function, std::string& value) {
        value = "ZV." + std::string(function) + '(' + value + ')';
    }

    const ZVE_OBJECT& object_;
    const std::set<int>& knownColumns_;
    int depth_;
    zve::Program program_;
};

}  // namespace

std::string ScriptText(std::string_view text) {
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string script = "\"";
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte < ' ' || c == '"' || c == '\\' || c == '<' || c == '>' || c == '&')
            script.append("\\x").append({kDigits[byte >> 4], kDigits[byte & 15]});
        else
            script += c;
    }
    return script + '"';
}

std::string ScriptValue(const zve::Value& value) {
    if (zve::isNull(value)) return "null";
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
    return zve::toDouble(value) ? zve::plainText(value) : ScriptText(zve::plainText(value));
}

std::optional<std::string> ScriptOf(std::string_view expression, const ZVE_OBJECT& object,
                                    const std::set<int>& knownColumns) {
    if (zve::isCommentedOut(expression)) return std::nullopt;
    try {
        return Translation(object, knownColumns, 0).translate(expression);
    } catch (const Untranslatable&) {
        return std::nullopt;
    } catch (const zve::ExpressionError&) {
        return std::nullopt;
    }
}

}  // namespace control
