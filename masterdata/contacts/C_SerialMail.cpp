#include "C_SerialMail.h"

#include "C_PhoneNumber.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"

static QStringList TickedValues(const TDataSet &list, const QString &column)
{
    QStringList values;
    for (int row = 0; row < list.RecordCount(); ++row)
        if (list.ValueAt(row, list["checked"]).toInt() > 0)
            values += list.ValueAt(row, list[column]).toString();
    values.removeDuplicates();
    return values;
}

static bool MailtoBcc(const QString &subject, const QString &body, const QStringList &addresses)
{
    constexpr int longestLink = 100'000; // a program's argument cannot be much longer
    QByteArrayList encoded;
    for (const QString &address : addresses)
        encoded += QUrl::toPercentEncoding(address, "@");
    const QByteArray link = "mailto:?bcc=" + encoded.join(',') + "&Subject=" + QUrl::toPercentEncoding(subject) +
                            "&Body=" + QUrl::toPercentEncoding(body);
    if (link.size() > longestLink)
        throw EError("Za dużo adresów na jedną wiadomość. Zaznacz ich mniej albo zapisz je w pliku.");
    return OpenLink(QUrl::fromEncoded(link));
}

static void NoteMailSent(const QStringList &contractors)
{
    const QString note =
        QString("Wysłano e-mail dnia: %1").arg(QDateTime::currentDateTime().toString("yyyy-MM-dd 'o' HH:mm"));
    SqlWork->ExecSQL({"UPDATE kontrah SET uwagi = CONCAT_WS('\n', NULLIF(uwagi, ''), ?) WHERE GUID IN (?)", note,
                      QVariant(contractors).toList()});
}

bool SendSerialMail(const QString &subject, const QString &body, const TDataSet *list, TSerialMailMode mode)
{
    const QStringList addresses = list ? TickedValues(*list, "adres") : QStringList();
    if (addresses.isEmpty()) {
        DBScreenApp->ShowMessage("Brak listy adresów");
        return false;
    }
    if (mode == smSaveToFile) {
        if (QString file; DBScreenApp->SaveFileDialog(file, "txt", "Pliki tekstowe|*.txt"))
            WriteTextFile(file, addresses.join('\n') + '\n');
        return false;
    }
    if (!MailtoBcc(subject, body, addresses))
        return false;
    NoteMailSent(TickedValues(*list, "GUID"));
    return true;
}
