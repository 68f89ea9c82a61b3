#include "kept_statement.h"

#include "connection.h"
#include "database/words.h"
#include "server_rows.h"

#include <QSqlError>

#include <algorithm>

KX_DBKEPT::KX_DBKEPT(KX_DBKEPTNAMES& names, KX_DBDIALECT dialect) : dialect_(dialect) {
    const auto isFree = [](const auto& name) { return name.use_count() == 1; };
    const auto found = std::ranges::find_if(names.all, isFree);
    if (found != names.all.end())
        name_ = *found;
    else
        name_ = names.all.emplace_back(
            std::make_shared<KX_DBKEPTNAMES::Name>("kx_" + std::to_string(names.all.size())));
}

bool KX_DBKEPT::keep(QSqlQuery& query, const std::string& sql, KX_DBERROR& error) {
    if (dialect_.kind != KX_DBDIALECT::POSTGRES) {
        const std::string text = kxdbLiteral(sql, dialect_);
        if (query.exec(QString::fromStdString("PREPARE " + name_->text + " FROM " + text))) return true;
        error = kxdbErrorOf(query.lastError());
        return false;
    }
    // PostgreSQL has a name given up before it gets another statement.
    if (name_->isTaken && !query.exec(QString::fromStdString("DEALLOCATE " + name_->text))) {
        error = kxdbErrorOf(query.lastError());
        return false;
    }
    const auto number = [](std::size_t place) { return '$' + std::to_string(place + 1); };
    error = kxdbPrepareNatively(*query.driver(), name_->text, kxdbWithValues(sql, dialect_, number));
    name_->isTaken = !error.code;
    types_.clear();
    return name_->isTaken;
}

bool KX_DBKEPT::isMoney(const QSqlQuery& query, std::size_t place) {
    constexpr unsigned kMoney = 790;
    if (types_.empty()) types_ = kxdbValueTypes(*query.driver(), name_->text);
    return place < types_.size() && types_[place] == kMoney;
}

// PostgreSQL reads an amount as its own country writes it: to a Dutch server "12.50" is 1250.
std::string KX_DBKEPT::written(const QSqlQuery& query, const KX_DBROW& values, std::size_t place) {
    std::string literal = kxdbLiteral(values[place], dialect_);
    const bool isDecimal = dialect_.kind == KX_DBDIALECT::POSTGRES && literal.find('.') != literal.npos &&
                           literal.find_first_not_of("'-0123456789.") == literal.npos;
    return isDecimal && isMoney(query, place) ? literal + "::numeric::money" : literal;
}

bool KX_DBKEPT::run(QSqlQuery& query, const KX_DBROW& values) {
    const bool hasVariables = dialect_.kind != KX_DBDIALECT::POSTGRES;
    std::string settings, list;
    for (std::size_t i = 0; i < values.size(); ++i) {
        const std::string value = written(query, values, i), name = kxdbVariable(i);
        settings += (i ? ", " : "SET ") + name + " = " + value;
        list += (i ? ", " : "") + (hasVariables ? name : value);
    }
    if (hasVariables && !values.empty() && !query.exec(QString::fromStdString(settings))) return false;
    if (!list.empty()) list = hasVariables ? " USING " + list : '(' + list + ')';
    return query.exec(QString::fromStdString("EXECUTE " + name_->text + list));
}

std::string kxdbVariable(std::size_t place) {
    return "@kx_value" + std::to_string(place);
}

std::string kxdbWithValues(std::string_view sql, KX_DBDIALECT dialect,
                           const std::function<std::string(std::size_t place)>& write) {
    std::string text;
    std::size_t place = 0, copied = 0;
    for (const std::string_view word : kxdbWords(sql, dialect)) {
        if (word != "?" && word != "??") continue;
        const auto at = static_cast<std::size_t>(word.data() - sql.data());
        text.append(sql.substr(copied, at - copied)) += word == "?" ? write(place++) : "?";
        copied = at + word.size();
    }
    return text.append(sql.substr(copied));
}
