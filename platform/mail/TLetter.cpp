#include "TLetter.h"

#include <QMimeDatabase>
#include <QUuid>

#include "platform/data/EError.h"

bool IsHtmlPage(const QString &text)
{
    static const QRegularExpression beginning(R"(\A\s*(<!DOCTYPE html[^>]*>\s*)?<html[\s>])",
                                              QRegularExpression::CaseInsensitiveOption);
    return beginning.match(text).hasMatch();
}

QStringList SplitMailAddresses(const QString &text)
{
    static const QRegularExpression address(R"((?:"[^"\r\n]*"|[^,;\r\n])+)");
    QStringList addresses;
    for (const QRegularExpressionMatch &found : address.globalMatch(text))
        addresses += found.captured().trimmed();
    addresses.removeAll(QString());
    return addresses;
}

QByteArray BareMailAddress(const QString &address)
{
    static const QRegularExpression named(R"(\A(?:"[^"\r\n]*"\s*|[^<>@"\r\n]*)<([^<>]*)>\z)");
    static const QRegularExpression bare(
        R"(\A([A-Za-z0-9.!#$%&'*+/=?^_`{|}~-]+)@([^\s@<>(),;:"\\]+\.[^\s@<>(),;:"\\]+)\z)");
    const QString text = address.trimmed();
    const QRegularExpressionMatch name = named.match(text);
    const QRegularExpressionMatch parts = bare.match(name.hasMatch() ? name.captured(1) : text);
    const QByteArray domain = QUrl::toAce(parts.captured(2));
    if (domain.isEmpty())
        throw EError(QString("„%1” nie jest adresem e-mail.").arg(address.simplified()));
    return parts.captured(1).toLatin1() + '@' + domain;
}

static QByteArrayList BareAddresses(const QStringList &addresses)
{
    QByteArrayList bare;
    for (const QString &address : addresses)
        if (const QByteArray one = BareMailAddress(address); !bare.contains(one))
            bare += one;
    return bare;
}

QByteArrayList EnvelopeOf(const TLetter &letter)
{
    return BareAddresses(letter.To + letter.Cc + letter.Bcc);
}

/// In short words, none of which ends within a character.
static QByteArray HeadText(const QString &text)
{
    constexpr int bytesInWord = 39;
    const QByteArray utf8 = text.simplified().toUtf8();
    QByteArrayList words;
    for (qsizetype from = 0, to; from < utf8.size(); from = to) {
        for (to = qMin(from + bytesInWord, utf8.size()); to < utf8.size() && (utf8[to] & 0xC0) == 0x80;)
            --to;
        words += "=?UTF-8?B?" + utf8.mid(from, to - from).toBase64() + "?=";
    }
    return words.join("\r\n ");
}

static QByteArray InBase64Lines(const QByteArray &content)
{
    constexpr int bytesInLine = 57;
    QByteArray lines;
    lines.reserve(content.size() / bytesInLine * 78 + 78);
    for (qsizetype from = 0; from < content.size(); from += bytesInLine)
        lines.append(content.mid(from, bytesInLine).toBase64()).append("\r\n");
    return "Content-Transfer-Encoding: base64\r\n\r\n" + lines;
}

static QByteArray HeadOf(const TLetter &letter)
{
    QByteArray head;
    const auto add = [&head](const QByteArray &name, const QByteArray &value) {
        if (!value.isEmpty())
            head += name + ": " + value + "\r\n";
    };
    const QByteArray from = BareMailAddress(letter.From);
    add("Date", QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1());
    add("Message-ID", '<' + QUuid::createUuid().toByteArray(QUuid::Id128) + from.mid(from.indexOf('@')) + '>');
    add("From", (HeadText(letter.FromName) + " <" + from + '>').trimmed());
    add("To", letter.To.isEmpty() ? "undisclosed-recipients:;" : BareAddresses(letter.To).join(",\r\n "));
    add("Cc", BareAddresses(letter.Cc).join(",\r\n "));
    add("Subject", HeadText(letter.Subject));
    add("Disposition-Notification-To", letter.AsksReadReceipt ? from : "");
    add("Return-Receipt-To", letter.AsksDeliveryReceipt ? from : "");
    add("MIME-Version", "1.0");
    return head;
}

static QByteArray TextPart(QString text)
{
    static const QRegularExpression lineEnd("\r\n|\r|\n");
    const QByteArray type = IsHtmlPage(text) ? "text/html" : "text/plain";
    return "Content-Type: " + type + "; charset=UTF-8\r\n" + InBase64Lines(text.replace(lineEnd, "\r\n").toUtf8());
}

static QByteArray FilePart(const TLetter::TFile &file)
{
    const QString type = QMimeDatabase().mimeTypeForFile(file.Name, QMimeDatabase::MatchExtension).name();
    // A part of these kinds would have to be readable as it stands.
    const bool isContainer = type.startsWith(u"message/") || type.startsWith(u"multipart/");
    return "Content-Type: " + (isContainer ? "application/octet-stream" : type.toLatin1()) +
           "\r\nContent-Disposition: attachment;\r\n filename*=UTF-8''" + QUrl::toPercentEncoding(file.Name) + "\r\n" +
           InBase64Lines(file.Content);
}

QByteArray ComposeLetter(const TLetter &letter)
{
    if (letter.Files.isEmpty())
        return HeadOf(letter) + TextPart(letter.Body);
    const QByteArray boundary = "=_part"; // no line of base64 begins with it
    QByteArray text = HeadOf(letter) + "Content-Type: multipart/mixed; boundary=\"" + boundary + "\"\r\n\r\n";
    text += "--" + boundary + "\r\n" + TextPart(letter.Body);
    for (const TLetter::TFile &file : letter.Files)
        text += "--" + boundary + "\r\n" + FilePart(file);
    return text + "--" + boundary + "--\r\n";
}
