#pragma once

#include <QRegularExpression>
#include <QString>
#include <QVariant>
#include <QVariantList>

#include <functional>

// What business does with texts beyond QString's own operations.

/// Both with the separator between; the one that is not empty when only one is.
QString ConcatWithSeparator(const QString &a, const QString &b, const QString &separator);

/// What a question is about, a line each: the first names, and how many others there are.
QString NamesInLines(qsizetype count, const std::function<QString(qsizetype)> &nameOf);

/// Without the characters of the set.
QString DeleteCharSet(QString text, QStringView set);
QString ReplaceCharSet(QString text, QStringView set, QChar replacement);
/// Only "0" to "9".
QString DigitsOnly(QString text);
QString CapitalizeFirst(QString text);
bool CharsAllIn(QStringView text, QStringView allowed);

// Columns of records for devices and files: cut or filled to exactly that width.
/// The first characters, filled on the right.
QString FixedWidthLeft(const QString &text, int width, QChar fill = u' ');
/// The last characters, filled on the left.
QString FixedWidthRight(const QString &text, int width, QChar fill = u' ');
/// Filled on the left unless it is empty.
QString PadLeftNonEmpty(const QString &text, int width, QChar fill);

/// Whether the whole text fits a pattern, without regard to case: "*" any characters, "?" one, "[a-z_]" one of a set,
/// "[!a-z]" or "[^a-z]" one outside it. A pattern with a damaged set fits nothing.
bool IsMatch(const QString &pattern, const QString &text);
/// A pattern with wildcards, to be tried on many texts.
QRegularExpression WildcardExpression(const QString &pattern);

/// Letters that older files give by their numbers in the Polish code page, as if those were characters: "¹" means "ą".
QString FromPolishCodePage(QString text);

/// What a new password lacks, one message a line; empty when it will do. A negative length limits nothing.
QString CheckPasswordPolicy(const QString &password, int minLength, int maxLength = -1);

/// A document's number by its mask: "%NNNN/%MM/%YY" gives "0042/03/26". The letters of the placeholders are given in
/// the order of their values (documents use "NDMYAWOVGFU"). The fourth is the year, of which the last digits are taken;
/// the fifth, seventh, eighth, tenth and eleventh are texts; the others numbers, filled with zeros.
QString FormatNumberingMask(const QString &mask, const QString &placeholders, const QVariantList &values);

/// Rich text of stored notes and histories as HTML: paragraphs, bold, underlined, bullets.
QString RtfToSimpleHtml(const QString &rtf);
