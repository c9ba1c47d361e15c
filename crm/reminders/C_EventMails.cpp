#include "C_EventMails.h"

#include "crm/attachments/C_DocumentStore.h"
#include "crm/events/C_Commisions.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "integration/mail/C_CRM2Historia.h"
#include "masterdata/contacts/C_PhoneNumber.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> HasTelephoneLine("", "Podlaczona_linia_tel", false);

// Letters

static QString HtmlOf(const QString &text)
{
    static const QRegularExpression lineEnd("\r\n|\r|\n");
    return text.toHtmlEscaped().replace(lineEnd, "<br>");
}

/// The oldest entry first. People outside the company read what the log calls public.
static QString BuildCommisionMailHistory(const QString &event, TMailReader reader)
{
    QString history;
    const auto log =
        SqlWork->OpenQuery({"SELECT CL.modify_date, CL.jest, O.Imiona, O.Nazwisko "
                            "FROM crm_log CL LEFT JOIN osoby O ON O.GUID = CL.osobaGUID "
                            "WHERE CL.commissionguid = ? AND CL.zmiana_dotyczy IN ('TIME_SHEET', 'ADD_COMMENT') "
                            "AND CL.log_private = 0 AND (CL.publiczny = 1 OR ?) ORDER BY CL.modify_date",
                            event, int(reader == mrColleague)});
    for (; !log->Eof(); log->Next())
        history += "[" + HtmlOf((*log)["Imiona"]->AsString() + ' ' + (*log)["Nazwisko"]->AsString()) + "] " +
                   (*log)["modify_date"]->AsDateTime().toString("yyyy-MM-dd HH:mm") + "<br>" +
                   HtmlOf((*log)["jest"]->AsString()) + "<br><hr size=1><br>";
    return history;
}

QString LetterAsHtml(const QString &letter)
{
    return !letter.startsWith("{\\rtf") && Qt::mightBeRichText(letter) ? letter : RtfToSimpleHtml(letter);
}

QString BuildCommisionMailSubject(const QString &topic, const QString &prefix)
{
    return (prefix.trimmed() + " \"" + topic + '"').trimmed();
}

QString BuildCommisionMailBody(const QString &event, TMailReader reader)
{
    const auto row = SqlWork->OpenQuery({"SELECT C.idn, C.Rodzaj, C.PodRodzaj, C.nrwewn, C.Temat, C.Opis, "
                                         "C.conclusion, (SELECT GROUP_CONCAT(DISTINCT kontrNazwa SEPARATOR ' ') "
                                         "FROM v_crm_clients WHERE commisionGUID = C.GUID) AS klient "
                                         "FROM crm_commisions C "
                                         "WHERE C.GUID = ?",
                                         event});
    if (row->IsEmpty())
        throw EError("Tego zdarzenia już nie ma.");
    const auto text = [&](const char *column) { return (*row)[column]->AsString(); };
    const int kind = (*row)["Rodzaj"]->AsInteger();
    QString description = HtmlOf(text("Opis"));
    if (text("conclusion").size() > 1)
        description += "<br><b>Wnioski:</b><br>" + HtmlOf(text("conclusion"));
    const QString number = QString("%1 (Id: %2)").arg(text("nrwewn"), text("idn")).trimmed();
    const QString page =
        "<html><head><title>Temat:</title></head><body bgcolor=\"#FFFFFF\"><p><font size=\"2\" face=\"Tahoma\">"
        "<strong><u>%1</u></strong><br><strong>Nr:</strong> %2<br><strong>Nazwa klienta:</strong> %3<br>"
        "<strong>%4</strong> %5<br><strong>Opis:</strong></font><br><table border=\"1\" cellspacing=\"0\" "
        "width=\"500\" bgcolor=\"#EEEEEE\"><tr><td><font size=\"1\" face=\"Tahoma\">%6</font></td></tr></table><br>"
        "<font size=\"2\" face=\"Tahoma\"><strong>Historia:</strong></font><br><font size=\"1\" face=\"Tahoma\" "
        "style=\"font-size: 8pt;\">%7<br></font></p></body></html>";
    return page.arg(HtmlOf(M_CRM->GetKindName({kind, (*row)["PodRodzaj"]->AsInteger()})), HtmlOf(number),
                    HtmlOf(text("klient")), HtmlOf(KindDefinition(kind).TopicLabel), HtmlOf(text("Temat")), description,
                    BuildCommisionMailHistory(event, reader));
}

bool SendCommisionMail(const QString &event)
{
    if (!ApplicationMailSender || !CheckCommisionAccessWithMessage(event))
        return false;
    const QString topic = SqlWork->GetStringValue({"SELECT Temat FROM crm_commisions WHERE GUID = ?", event});
    QString body = BuildCommisionMailBody(event, mrAnybody);
    // The answer stands above, in a paragraph of its own.
    body.insert(body.indexOf("<p>"), "<p style=\"-qt-paragraph-type:empty;\"><br></p>");
    return ApplicationMailSender->SendDirect({.Subject = BuildCommisionMailSubject(topic),
                                              .Body = body,
                                              .SendMode = smEachHisOwn,
                                              .AddressSourceKind = "A",
                                              .AddressSources = {event},
                                              .ChooseRecipients = true,
                                              .EditMessage = true,
                                              .FromCompany = true});
}

/// Under names that every mail program takes, none of them twice.
static QStringList WriteDocuments(const QString &event)
{
    const QString folder = GetTempSubFolder("Mail");
    ClearTempSubFolder("Mail");
    QStringList paths;
    const auto documents =
        SqlWork->OpenQuery("SELECT dokumenty.Nazwa, dokumenty.URL, dokumenty.dokument "
                           "FROM dokumenty "
                           "WHERE dokumenty.dokument IS NOT NULL AND dokumenty.Tabela = 'crm_commisions' AND " +
                           TSqlText("dokumenty.Klucz = ? AND ", event) + VisibleAttachments("dokumenty"));
    for (; !documents->Eof(); documents->Next()) {
        const QString url = (*documents)["URL"]->AsString().section(QRegularExpression(R"([/\\])"), -1);
        const QFileInfo name(CleanFileName(url.isEmpty() ? (*documents)["Nazwa"]->AsString() : url));
        QString path = QDir(folder).filePath(name.fileName());
        for (int number = 2; paths.contains(path, Qt::CaseInsensitive); ++number)
            path = QDir(folder).filePath(QString("%1 (%2)").arg(name.completeBaseName()).arg(number) +
                                         (name.suffix().isEmpty() ? QString() : '.' + name.suffix()));
        const QByteArray content = (*documents)["dokument"]->Value().toByteArray();
        QFile file(path);
        if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.flush())
            throw EError("Nie można zapisać załącznika " + path + ": " + file.errorString());
        paths += path;
    }
    return paths;
}

TMail PrepareCommisionMail(const QString &event, const QString &prefix, bool usePublicText, bool attachDocuments)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT Temat, IFNULL(www_tag_text, '') FROM crm_commisions WHERE GUID = ?", event});
    if (row.isEmpty())
        throw EError("Tego zdarzenia już nie ma.");
    TMail mail{.Subject = BuildCommisionMailSubject(row[0].toString(), prefix), .SendMode = smEachHisOwn};
    mail.Body = usePublicText ? "<html><body>" + LetterAsHtml(row[1].toString()) + "</body></html>"
                              : BuildCommisionMailBody(event, mrAnybody);
    if (attachDocuments)
        mail.Attachments = WriteDocuments(event);
    mail.LogSource = AddContactLogHeader({}, event, mail.Subject);
    return mail;
}

// Contacts

std::optional<TEventContact> ChooseEventContact(const QString &event)
{
    TFlatCDSShell contacts(
        TSqlText("SELECT K.GUID, CONCAT(O.Nazwisko, ' ', O.Imiona, "
                 "IF(K.osobaGUID = '', CONCAT(' - kontakt firmowy ', P.kontrSymbol), '')) AS NazwiskoImie, "
                 "PIM_PhoneNumber('FMT1', K.adres, K.typ_medium) AS numer, K.adres, "
                 "K.typ_medium, O.GUID AS OsobaGUID, P.kontrGUID AS KontrGUID "
                 "FROM v_crm_persons P JOIN osoby O ON O.GUID = P.osoba "
                 "JOIN kontakty K ON K.osobaGUID = P.osoba OR (K.osobaGUID = '' AND K.kontrGUID = P.kontrGUID) "
                 "WHERE P.commisionGUID = ? AND K.typ_medium IN (?, ?, ?) "
                 "AND K.nieaktywny = 0 AND K.adres <> '' AND P.kontrGUID IS NOT NULL AND ",
                 event, int(mdTelefon), int(mdKomorka), int(mdEmail)) +
        ReachableHolders("O") +
        TSqlText(" GROUP BY O.GUID, K.adres ORDER BY NazwiskoImie, K.typ_medium = ?", int(mdEmail)));
    contacts.FieldDefs() = {Col("NazwiskoImie", "Nazwisko i imiona", 30), Col("numer", "Telefon/E-mail", 24)};
    contacts.Reopen();
    if (!contacts.HasRecords()) {
        DBScreenApp->ShowMessage("Brak numeru.");
        return {};
    }
    if (!EDBChoiceExecute("Wybierz ", contacts))
        return {};
    return TEventContact{contacts["OsobaGUID"]->AsString(), contacts["KontrGUID"]->AsString(),
                         contacts["NazwiskoImie"]->AsString(), contacts["adres"]->AsString(),
                         contacts["typ_medium"]->AsInteger()};
}

bool CallEventContact(const QString &event)
{
    const auto contact = ChooseEventContact(event);
    if (!contact)
        return false;
    if (contact->Medium == mdEmail)
        return OpenMailTo(contact->Address);
    if (HasTelephoneLine())
        return DialNumber(contact->Address);
    ShowPhoneNumber(contact->KontrGUID, ShownAddress(contact->Address, contact->Medium), contact->Name);
    return true;
}
