#include "runtime/formats/locale_formats.h"

#include <QLocale>
#include <QRegularExpression>
#include <array>

#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"

namespace {

// One field of a locale's pattern in the engine's letters, which knows no time zones and tells the halves of
// a day by a pair.
QString EngineField(const QString& field) {
    const QChar letter = field[0];
    if (letter == u't') return {};
    if (letter == u'a' || letter == u'A' || letter == u'B') return QStringLiteral("AM/PM");
    // Two digits would leave the century to a guess.
    if (letter == u'y') return QStringLiteral("yyyy");
    return field.toLower();
}

// The engine takes these for themselves without quotes.
bool IsPlainSign(QChar letter) {
    return QStringLiteral(" .,/:-").contains(letter);
}

// Marks of direction would turn the parts of a date round that is written in plain digits.
QString WithoutMarks(QString pattern) {
    return pattern.removeIf([](QChar letter) { return letter.category() == QChar::Other_Format; });
}

QString WithoutZone(QString pattern) {
    static const QRegularExpression zone(QStringLiteral("[(\\[]t+[)\\]]|,? ?t+$"));
    return pattern.remove(zone).trimmed();
}

QString EnginePicture(const QString& localePattern) {
    const QString pattern = WithoutZone(WithoutMarks(localePattern));
    QString picture, literal;
    const auto endLiteral = [&] {
        if (!literal.isEmpty()) picture += QStringLiteral("\"%1\"").arg(literal);
        literal.clear();
    };
    bool isQuoted = false;
    for (qsizetype at = 0; at < pattern.size(); ++at) {
        const QChar letter = pattern[at];
        if (letter == u'\'') {
            isQuoted = !isQuoted;
        } else if (isQuoted || !QStringLiteral("dMyhHmszaABt").contains(letter)) {
            if (IsPlainSign(letter)) endLiteral();
            (IsPlainSign(letter) ? picture : literal) += letter;
        } else {
            endLiteral();
            qsizetype end = at + 1;
            while (end < pattern.size() && pattern[end] == letter) ++end;
            if (letter.toLower() == u'a' && end < pattern.size() && pattern[end].toLower() == u'p') ++end;
            picture += EngineField(pattern.mid(at, end - at));
            at = end - 1;
        }
    }
    endLiteral();
    return picture.trimmed();
}

// Where the country puts the sign beside the amount.
QString CurrencyPicture(const QLocale& locale) {
    constexpr double kAmount = 1.25;
    const QString shown = locale.toCurrencyString(kAmount, QString(), 2);
    const QString amount = locale.toString(kAmount, 'f', 2);
    const qsizetype begin = shown.indexOf(amount);
    const auto quoted = [](const QString& text) {
        return text.isEmpty() ? text : QStringLiteral("\"%1\"").arg(text);
    };
    return quoted(shown.left(begin)) + QStringLiteral("#,##0.00") + quoted(shown.mid(begin + amount.size()));
}

template <std::size_t Count, typename Name>
std::array<std::string, Count> Names(const Name& name) {
    std::array<std::string, Count> names;
    for (std::size_t i = 0; i < Count; ++i) names[i] = name(static_cast<int>(i)).toStdString();
    return names;
}

zve::DateNames DateNames(const QLocale& locale) {
    const auto months = [&](auto name, QLocale::FormatType format) {
        return Names<12>([&](int month) { return (locale.*name)(month + 1, format); });
    };
    // A week of the locale's begins on Monday and ends with Sunday as the seventh day.
    const auto days = [&](QLocale::FormatType format) {
        return Names<7>([&](int day) { return locale.dayName(day ? day : 7, format); });
    };
    zve::DateNames names;
    names.months = months(&QLocale::monthName, QLocale::LongFormat);
    names.shortMonths = months(&QLocale::monthName, QLocale::ShortFormat);
    names.monthsAlone = months(&QLocale::standaloneMonthName, QLocale::LongFormat);
    names.days = days(QLocale::LongFormat);
    names.shortDays = days(QLocale::ShortFormat);
    // English ones are written in the letters of the picture.
    if (locale.amText().compare(QStringLiteral("am"), Qt::CaseInsensitive) != 0)
        names.halves = {locale.amText().toStdString(), locale.pmText().toStdString()};
    return names;
}

// The engine takes one plain character; countries with a narrow blank or a raised stroke get the usual one.
char PlainCharacter(const QString& text, char otherwise) {
    const std::string plain = zve::withPlainSigns(text.toStdString());
    return plain.size() == 1 ? plain[0] : otherwise;
}

}  // namespace

void kxvmUseLocaleFormats(std::string_view name) {
    const QLocale locale =
        name.empty() ? QLocale::system() : QLocale(QString::fromUtf8(name.data(), qsizetype(name.size())));
    // No country has been chosen.
    if (locale.language() == QLocale::C) return;
    zve::setFormatSettings({});  // what signs of other scripts stand for, wherever the program was before
    zve::FormatSettings settings;
    settings.shortDate = EnginePicture(locale.dateFormat(QLocale::ShortFormat)).toStdString();
    settings.longDate = EnginePicture(locale.dateFormat(QLocale::LongFormat)).toStdString();
    settings.time = EnginePicture(locale.timeFormat(QLocale::LongFormat)).toStdString();
    settings.currency = CurrencyPicture(locale).toStdString();
    settings.decimalPoint = PlainCharacter(locale.decimalPoint(), '.');
    settings.thousandsSeparator = PlainCharacter(locale.groupSeparator(), ' ');
    settings.names = DateNames(locale);
    settings.locale = locale.name().toStdString();
    zve::setFormatSettings(std::move(settings));
}
