#include "VCard.h"

#include <QFile>
#include <QStringDecoder>

#include "framework/forms/TextFiles.h"
#include "platform/data/EError.h"

namespace {

constexpr int LongestVCardLine = 75;

// Writing

bool IsPlainByte(char byte)
{
    return byte >= ' ' && byte <= '~';
}

/// Lines are broken between letters only: some readers decode each line by itself.
QByteArray QuotedLine(QByteArray line, const QString &value)
{
    QByteArray text;
    const QList<uint> letters = value.toUcs4();
    for (qsizetype at = 0; at < letters.size(); ++at) {
        const char32_t letter = letters[at];
        QByteArray bytes = letter == U'\n' ? "\r\n" : QString::fromUcs4(&letter, 1).toUtf8();
        // A blank is lost at the end of a line, and taken for folding at its beginning.
        const bool looseBlank = letter == U' ' && (at + 1 == letters.size() || line.size() >= LongestVCardLine);
        if (!IsPlainByte(bytes[0]) || letter == U'=' || looseBlank)
            bytes = '=' + bytes.toHex('=').toUpper();
        if (line.size() + bytes.size() > LongestVCardLine)
            text += std::exchange(line, {}) + "=\r\n";
        line += bytes;
    }
    return text + line + "\r\n";
}

/// Nothing for a property without a value.
QByteArray PropertyLine(const QByteArray &name, QStringList parts)
{
    if (parts.join(QString()).isEmpty())
        return {};
    if (parts.size() > 1)
        parts.replaceInStrings(";", "\\;");
    const QString value = parts.join(u';').remove(u'\r');
    const QByteArray line = name + ':' + value.toUtf8();
    if (line.size() <= LongestVCardLine && std::all_of(line.begin(), line.end(), IsPlainByte))
        return line + "\r\n";
    return QuotedLine(name + ";CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:", value);
}

QByteArray AddressLine(const QByteArray &name, const TADRRec &address, const QString &company)
{
    return address.IsEmpty() ? QByteArray()
                             : PropertyLine(name, {address.PoBox, company, address.Adres, address.Miejscowosc,
                                                   address.WojewodztwoNazwa, address.KodPocztowy, address.KrajNazwa});
}

QByteArray ContactProperty(const TVCardContact &contact, bool firstMail)
{
    const QByteArray where = contact.Private ? "HOME" : "WORK";
    switch (contact.Medium) {
    case TVCardContact::Telephone:
        return "TEL;" + where + ";VOICE";
    case TVCardContact::Fax:
        return "TEL;" + where + ";FAX";
    case TVCardContact::Mobile:
        return "TEL;CELL;VOICE";
    case TVCardContact::Mail:
        return firstMail ? "EMAIL;PREF;INTERNET" : "EMAIL;INTERNET";
    default:
        return "URL;" + where;
    }
}

// Reading

struct TVCardLine
{
    QString Name;
    QStringList Marks; // the words of its parameters, in capitals
    QString Value;
    bool Escapes; // of the later versions: a backslash before any sign

    bool Is(const char *mark) const { return Marks.contains(QLatin1String(mark)); }

    /// Cut at semicolons when it has parts.
    QStringList Parts(bool cut = true) const
    {
        QStringList parts{QString()};
        for (qsizetype at = 0; at < Value.size(); ++at) {
            if (Value[at] == u'\\' && at + 1 < Value.size() && (Escapes || Value[at + 1] == u';')) {
                const QChar sign = Value[++at];
                parts.last() += sign.toLower() == u'n' ? u'\n' : sign;
            } else if (Value[at] == u';' && cut) {
                parts += QString();
            } else if (Value[at] != u'\r') {
                parts.last() += Value[at];
            }
        }
        for (QString &part : parts)
            part = part.trimmed();
        return parts;
    }
    QString Text() const { return Parts(false).first(); }
};

bool IsQuoted(const QByteArray &line)
{
    return line.left(line.indexOf(':')).toUpper().contains("QUOTED-PRINTABLE");
}

/// Done on bytes, for a fold may cut a letter in two.
QByteArrayList Unfolded(QByteArray text)
{
    QByteArrayList lines;
    for (const QByteArray &line : text.replace("\r\n", "\n").replace('\r', '\n').split('\n')) {
        if (!lines.isEmpty() && lines.last().endsWith('=') && IsQuoted(lines.last()))
            lines.last() = lines.last().chopped(1) + line;
        else if (!lines.isEmpty() && (line.startsWith(' ') || line.startsWith('\t')))
            lines.last() += line.mid(1);
        else if (!line.isEmpty())
            lines += line;
    }
    return lines;
}

/// A text that names no character set and is no UTF-8 comes from an older Polish program.
QString Decoded(const QByteArray &bytes, const QString &charset)
{
    QStringDecoder named(charset.isEmpty() ? "UTF-8" : qPrintable(charset));
    if (named.isValid())
        if (const QString text = named(bytes); !named.hasError())
            return text;
    return QStringDecoder("windows-1250")(bytes);
}

TVCardLine ParseLine(const QByteArray &line, bool escapes)
{
    // A parameter in quotes may hold a colon.
    static const QRegularExpression head("^(?:[\\w-]+\\.)?([\\w-]+)((?:[^:\"]|\"[^\"]*\")*):");
    static const QRegularExpression charset("CHARSET=([\\w-]+)"), between("[;,=\"]");
    const QRegularExpressionMatch found = head.match(QString::fromLatin1(line));
    const QString parameters = found.captured(2).toUpper();
    QByteArray value = line.mid(found.capturedLength());
    if (IsQuoted(line))
        value = QByteArray::fromPercentEncoding(value, '=');
    return {found.captured(1).toUpper(), parameters.split(between, Qt::SkipEmptyParts),
            Decoded(value, charset.match(parameters).captured(1)), escapes};
}

QDate ReadBirthday(const TVCardLine &line)
{
    const QString text = line.Text();
    if (text.isEmpty() || text.startsWith(u"--"))
        return {}; // without a year
    const QDate date = QDate::fromString(QString(text).remove(u'-').remove(u' ').left(8), "yyyyMMdd");
    if (!date.isValid())
        throw EError(QString("Nie można odczytać daty urodzenia z karty VCF: \"%1\".").arg(text));
    return date;
}

std::optional<int> ReadSex(const TVCardLine &line)
{
    const QString sex = line.Parts().first().toUpper();
    return sex == u"1" || sex == u"F" ? std::optional(0) : sex == u"2" || sex == u"M" ? std::optional(1) : std::nullopt;
}

void ReadContact(const TVCardLine &line, TVCardRec &card)
{
    using enum TVCardContact::TMedium;
    const auto medium = line.Name == u"EMAIL" ? Mail
                        : line.Name == u"URL" ? Web
                        : line.Is("FAX")      ? Fax
                        : line.Is("CELL")     ? Mobile
                                              : Telephone;
    QString address = line.Text();
    if (address.startsWith(u"tel:", Qt::CaseInsensitive))
        address.remove(0, 4);
    if (address.isEmpty())
        return;
    const auto ofItsKind = std::find_if(card.Contacts.begin(), card.Contacts.end(),
                                        [&](const TVCardContact &other) { return other.Medium == medium; });
    card.Contacts.insert(line.Is("PREF") ? ofItsKind : card.Contacts.end(), {medium, address, line.Is("HOME")});
}

void ReadProperty(const TVCardLine &line, TVCardRec &card)
{
    TIdentPersn &person = card.Person;
    const QStringList parts = line.Parts();
    const auto fill = [&](std::initializer_list<QString *> fields) {
        int part = 0;
        for (QString *const field : fields)
            if (const QString text = parts.value(part++).simplified(); field && !text.isEmpty())
                *field = text;
    };
    if (line.Name == u"N") {
        fill({&person.Nazwisko, &person.Imie1, &person.Imie2, &person.Tytul});
    } else if (line.Name == u"ORG") {
        fill({&person.Firma, &person.NazwaDzialu});
    } else if (line.Name == u"ADR") {
        TADRRec &to = line.Is("WORK") ? card.WorkAddress : card.HomeAddress;
        if (to.IsEmpty())
            fill(
                {&to.PoBox, nullptr, &to.Adres, &to.Miejscowosc, &to.WojewodztwoNazwa, &to.KodPocztowy, &to.KrajNazwa});
    } else if (line.Name == u"NICKNAME") {
        person.IdnUser = line.Text();
    } else if (line.Name == u"TITLE" || line.Name == u"ROLE") {
        if (!line.Text().isEmpty() && (line.Name == u"TITLE" || person.Stanowisko.isEmpty()))
            person.Stanowisko = line.Text();
    } else if (line.Name == u"NOTE") {
        card.Note = line.Text();
    } else if (line.Name == u"BDAY") {
        person.DataUrodzenia = ReadBirthday(line);
    } else if (line.Name == u"X-WAB-GENDER" || line.Name == u"GENDER") {
        person.Plec = ReadSex(line);
    } else if (line.Name == u"TEL" || line.Name == u"EMAIL" || line.Name == u"URL") {
        ReadContact(line, card);
    }
}

} // namespace

QByteArray WriteVCard(const TVCardRec &card)
{
    const TIdentPersn &person = card.Person;
    QByteArray text = "BEGIN:VCARD\r\nVERSION:2.1\r\n";
    text += PropertyLine("N", {person.Nazwisko, person.Imie1, person.Imie2, person.Tytul});
    text += PropertyLine("FN", {QStringList{person.Imie1, person.Imie2, person.Nazwisko}.join(u' ').simplified()});
    text += PropertyLine("NICKNAME", {person.IdnUser});
    text += PropertyLine("ORG", {person.Firma, person.NazwaDzialu});
    text += PropertyLine("TITLE", {person.Stanowisko});
    text += PropertyLine("NOTE", {card.Note});
    bool firstMail = true;
    for (const TVCardContact &contact : card.Contacts) {
        text += PropertyLine(ContactProperty(contact, firstMail), {contact.Address});
        firstMail = firstMail && contact.Medium != TVCardContact::Mail;
    }
    text += AddressLine("ADR;WORK", card.WorkAddress, person.Firma);
    text += PropertyLine("X-WAB-GENDER", {person.Plec ? QString::number(*person.Plec + 1) : QString()});
    text += AddressLine("ADR;HOME", card.HomeAddress, {});
    text += PropertyLine("ROLE", {person.Stanowisko});
    text += PropertyLine("BDAY", {person.DataUrodzenia.toString("yyyyMMdd")});
    return text + "END:VCARD\r\n";
}

std::optional<TVCardRec> ReadVCard(const QByteArray &text)
{
    const QByteArray utf8Mark = "\xEF\xBB\xBF";
    const QByteArrayList lines = Unfolded(text.startsWith(utf8Mark) ? text.mid(utf8Mark.size()) : text);
    if (!lines.value(0).toUpper().startsWith("BEGIN:VCARD"))
        return {};
    TVCardRec card;
    QString fullName;
    bool escapes = false;
    for (const QByteArray &bytes : lines) {
        const TVCardLine line = ParseLine(bytes, escapes);
        if (line.Name == u"END")
            break;
        if (line.Name == u"VERSION")
            escapes = line.Text() != u"2.1";
        else if (line.Name == u"FN")
            fullName = line.Text().simplified();
        else
            ReadProperty(line, card);
    }
    if (card.Person.Nazwisko.isEmpty() && card.Person.Imie1.isEmpty()) {
        card.Person.Nazwisko = fullName.section(u' ', -1);
        card.Person.Imie1 = fullName.section(u' ', 0, -2);
    }
    return card;
}

void SaveVCardToFile(const TVCardRec &card, const QString &fileName)
{
    WriteTextFile(fileName, QString::fromLatin1(WriteVCard(card)));
}

std::optional<TVCardRec> LoadVCardFromFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EError(QString("Nie można odczytać pliku \"%1\": %2.").arg(fileName, file.errorString()));
    constexpr int largestCard = 16 << 20; // with a photograph
    return ReadVCard(file.read(largestCard));
}
