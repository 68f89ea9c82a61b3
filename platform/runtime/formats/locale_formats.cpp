#include "runtime/formats/locale_formats.h"

#include <QLocale>
#include <QRegularExpression>

#include "engine/format/display_format.h"

namespace {

// The engine writes months small, knows no time zones, and tells the halves of a day by a pair.
QString PictureOf(const QString& format) {
    static const QRegularExpression zone(QStringLiteral("[\\s\\x{202f}\\x{a0}]*t+|\\(t+\\)"));
    QString picture = format.toLower();
    picture.remove(zone);
    picture.replace(QRegularExpression(QStringLiteral("a+p?")), QStringLiteral("AM/PM"));
    return picture.trimmed();
}

QString DatePicture(const QLocale& locale, QLocale::FormatType length) {
    // Two digits would leave the century to a guess.
    static const QRegularExpression shortYear(QStringLiteral("(?<!y)yy?(?!y)"));
    return PictureOf(locale.dateFormat(length)).replace(shortYear, QStringLiteral("yyyy"));
}

QString CurrencyPicture(const QLocale& locale) {
    static const QRegularExpression number(QStringLiteral("\\d\\D*\\d+"));
    const QString amount = locale.toCurrencyString(1.25, QString(), 2);
    const QRegularExpressionMatch digits = number.match(amount);
    const auto quoted = [](const QString& text) {
        return text.isEmpty() ? text : QStringLiteral("\"%1\"").arg(text);
    };
    return quoted(amount.left(digits.capturedStart())) + QStringLiteral("#,##0.00") +
           quoted(amount.mid(digits.capturedEnd()));
}

// The engine takes one plain character; countries with a narrow blank or a raised stroke get the usual one.
char PlainCharacter(const QString& text, char otherwise) {
    return text.size() == 1 && text[0].unicode() < 0x80 ? text[0].toLatin1() : otherwise;
}

}  // namespace

void kxvmUseLocaleFormats(std::string_view name) {
    const QLocale locale =
        name.empty() ? QLocale::system() : QLocale(QString::fromUtf8(name.data(), qsizetype(name.size())));
    // No country has been chosen.
    if (locale.language() == QLocale::C) return;
    zve::FormatSettings settings;
    settings.shortDate = DatePicture(locale, QLocale::ShortFormat).toStdString();
    settings.longDate = DatePicture(locale, QLocale::LongFormat).toStdString();
    settings.time = PictureOf(locale.timeFormat(QLocale::LongFormat)).toStdString();
    settings.currency = CurrencyPicture(locale).toStdString();
    settings.decimalPoint = PlainCharacter(locale.decimalPoint(), '.');
    settings.thousandsSeparator = PlainCharacter(locale.groupSeparator(), ' ');
    zve::setFormatSettings(std::move(settings));
}
