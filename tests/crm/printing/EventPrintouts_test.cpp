// Events on paper: who gets them, and what stands there.

#include <QProcess>

#include <QTemporaryDir>

#include "../events/TTestEvents.h"
#include "crm/events/C_CommisionRegisters.h"
#include "crm/printing/R_CRMPresentRep.h"
#include "documents/orders/D_Zamowienia.h"
#include "framework/filters/TFilterConteners.h"
#include "support/TTestPost.h"

namespace {

class TEventPrintouts : public TTestEvents
{
protected:
    /// The text of the PDF, empty when nothing was printed. With TEST_PICTURES set to a folder the file stays there.
    template <class Subject>
    QString Pdf(const QString &scenario, const Subject &subject, const QString &name, const QVariant &optionA = {},
                const QVariant &optionB = {})
    {
        const QString pictures = qEnvironmentVariable("TEST_PICTURES");
        const QString folder = pictures.isEmpty() ? Folder.path() : pictures;
        const QString params =
            "PrintMode=PDF;PrintWithNoDialogs=1;ExportFilename=" + name + ";OutputPath=" + folder + ";" + MoreParams;
        bool printed;
        if constexpr (std::is_pointer_v<Subject>)
            printed = RCRMPresentRep->PresentShell(scenario, subject, params, optionA, optionB);
        else
            printed = RCRMPresentRep->PresentObject(scenario, subject, params, optionA, optionB);
        if (!printed)
            return {};
        QProcess reader;
        reader.start("pdftotext", {"-layout", folder + '/' + QDir(folder).entryList({name + "*.pdf"}).value(0), "-"});
        reader.waitForFinished();
        const QString text = QString::fromUtf8(reader.readAllStandardOutput()).simplified();
        EXPECT_FALSE(text.contains("V_") || text.contains("frx") || text.contains("FRD")) << qPrintable(text);
        return text;
    }
    static QString OfferInState(int status)
    {
        return SqlWork->GetStringValue(
            {"SELECT GUID FROM crm_commisions WHERE Rodzaj = 11 AND PodRodzaj = 1 AND `Status` = ?", status});
    }
    void Refuses(const QString &words)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, words)) << qPrintable(words);
            TTestUser::Press(dialog, "OK");
        });
    }

    QTemporaryDir Folder;
    QString MoreParams;
};

TEST_F(TEventPrintouts, AnOfferSaysWhatWasAgreed)
{
    const QString offer = OfferInState(csInProgress), text = Pdf({}, offer, "oferta");
    for (const QString &words :
         {Saved(offer, "nrwewn").toString(), Saved(offer, "Temat").toString(), QString("Mostbud"), QString("6 tygodni"),
          QString("Konstrukcje stalowe 36 miesięcy (od dnia odbioru)"), QString("Odbiór własny|na koszt odbiorcy")})
        EXPECT_TRUE(text.contains(QRegularExpression(QRegularExpression::escape(words).replace("\\|", "|"))))
            << qPrintable(words + '\n' + text);
    SqlWork->ExecSQL({"UPDATE zmng SET lang_id = 'en' WHERE GUID = ?", offer});
    const QString abroad = Pdf({}, offer, "offer");
    EXPECT_TRUE(abroad.contains("Valid until") && abroad.contains("Total net value")) << qPrintable(abroad);
    // Goods and prices are an offer, too. What the clerk has noted for himself stays with him.
    const QString simple = OfferInState(csReported);
    SqlWork->ExecSQL({"UPDATE zmng SET uwagi = 'klient się targuje' WHERE GUID = ?", simple});
    const QString alone = Pdf({}, simple, "bez_uzgodnien");
    EXPECT_TRUE(alone.contains("823,50") && !alone.contains("targuje")) << qPrintable(alone);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT uwagi FROM v_print_zmng WHERE GUID = ?", simple}), "");
}

TEST_F(TEventPrintouts, AFormerVersionHasTheTermsOfThen)
{
    const QString offer = OfferInState(csReported), cash = "Gotówka";
    EXPECT_FALSE(Pdf({}, offer, "wyslana").contains(cash));
    TDZamowienia order;
    ASSERT_TRUE(order.OpenDocument(offer));
    order.GetDocObject().Set("sposobplatn",
                             SqlWork->GetIntegerValue({"SELECT idn FROM platnosc WHERE nazwa = ?", cash}));
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    SqlWork->ExecSQL({"UPDATE zmng SET waluta = (SELECT IDN FROM waluty WHERE Symbol = 'EUR') WHERE GUID = ?", offer});
    const QString present = Pdf({}, offer, "nowa");
    EXPECT_TRUE(present.contains(cash) && present.contains("EUR")) << qPrintable(present);
    MoreParams = "Wersja=0";
    const QString former = Pdf({}, offer, "dawna");
    EXPECT_TRUE(former.contains("823,50") && !former.contains(cash) && !former.contains("EUR")) << qPrintable(former);
}

TEST_F(TEventPrintouts, AnOfferGoesOutByMail)
{
    TTestPost post;
    const QString offer = OfferInState(csInProgress);
    ASSERT_TRUE(RCRMPresentRep->PresentObject({}, offer, {}, {}, {}, pmMail));
    ASSERT_EQ(post.Sent.size(), 1);
    const TMail &mail = post.Sent.first();
    EXPECT_TRUE(mail.Subject.startsWith("Oferta " + Saved(offer, "nrwewn").toString() + " z 20"))
        << qPrintable(mail.Subject);
    EXPECT_TRUE(mail.Body.startsWith("Prosimy zapoznać się"));
    EXPECT_TRUE(QFileInfo(mail.Attachments.value(0)).fileName().startsWith("OF_OF_00002_20"))
        << qPrintable(mail.Attachments.join(' '));
}

TEST_F(TEventPrintouts, ArePrivateWhereTheScreenIs)
{
    const QString event = Event({rzTask}, {}, {{"Temat", "Pomiar hali"}, {"Opis", "Zabrać dalmierz"}});
    AddLogEntry(event, {"ADD_COMMENT", {}, "Klucze u portiera", {}});
    AddLogEntry(event, {"ADD_COMMENT", {}, "Dla klientów", lfPublic});
    AddLogEntry(event, {"ADD_COMMENT", {}, "Obcy sekret", lfPrivate});
    SqlWork->ExecSQL(
        {"UPDATE crm_log SET osobaguid = ? WHERE log_private = 1 AND commissionguid = ?", Colleague(), event});

    const QString text = Pdf({}, event, "karta");
    EXPECT_TRUE(text.contains("Zabrać dalmierz") && text.contains("Klucze u portiera") &&
                text.contains("Dodano komentarz"))
        << qPrintable(text);
    EXPECT_FALSE(text.contains("sekret"));
    EXPECT_FALSE(Pdf("CRM_PRN_SINGLEORDER", event, "karta", "PUBLICONLY").contains("portiera"));
    EXPECT_FALSE(Pdf("CRM_PRN_SINGLEORDER", event, "karta", {}, "CREATE=Utworzono;CHANGE_TITLE").contains("portiera"));
    EXPECT_FALSE(Pdf("CRM_PRN_REKLAMACJA", event, "reklamacja").contains("sekret"));

    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), event});
    Refuses("Nie masz uprawnień do tego rekordu.");
    EXPECT_EQ(Pdf("CRM_PRN_SINGLEORDER", event, "karta"), "");
}

TEST_F(TEventPrintouts, EachCardOfAListHasItsOwnPersonsAndLog)
{
    const QString first = Event({rzMeeting}, {}, {{"Temat", "Narada A"}}),
                  second = Event({rzMeeting}, {}, {{"Temat", "Narada B"}});
    AddCommisionUserLink(second, Colleague("mistrz"), plPerformer);
    AddLogEntry(first, {"ADD_COMMENT", {}, "tylko przy A", {}});
    TShlComsPersist list({rzMeeting});
    list.Reopen();
    MoreParams = "plik=R_CRMZadanieLog.fr3";
    QString text = Pdf("CRM_PRN_MULTIORDER", static_cast<TPersistentDataSetBrowseShell *>(&list), "lista");
    text.remove(0, std::min(text.indexOf("Narada A"), text.indexOf("Narada B"))); // what the sample company has
    const qsizetype a = text.indexOf("Narada A"), b = text.indexOf("Narada B");
    ASSERT_TRUE(a >= 0 && b >= 0) << qPrintable(text);
    const auto isOf = [&](const char *words, qsizetype own, qsizetype other) {
        const qsizetype place = text.indexOf(words);
        return place >= own && (other < own || place < other);
    };
    EXPECT_TRUE(isOf("Wójcik", b, a)) << qPrintable(text);
    EXPECT_TRUE(isOf("tylko przy A", a, b)) << qPrintable(text);
}

TEST_F(TEventPrintouts, TheOtherPapersHaveTheirRows)
{
    const QString plan = Event({rzPlan}, {}, {{"Temat", "Tydzień montażu"}});
    const QString task = Event({rzTask}, plan, {{"Temat", "Ustawić słupy"}, {"StartTime", At("2027-03-08 08:00")}});
    AddTimeSheet(task, User->GetUserGUID(), At("2027-03-08 16:00"), 4, "Praca na wysokości");
    EXPECT_TRUE(Pdf("CRM_RAP_PLAN_TYG", plan, "plan").contains("Ustawić słupy"));
    EXPECT_TRUE(Pdf("CRM_KARTZA_ZADANIA", task, "zadanie").contains("Praca na wysokości"));

    TShlComsPersist offers({rzAgreement});
    offers.Reopen();
    EXPECT_TRUE(Pdf("CRM_LISTAOFERT", static_cast<TPersistentDataSetBrowseShell *>(&offers), "oferty")
                    .contains(Saved(OfferInState(csDone), "nrwewn").toString()));

    Event({rzVisit}, {}, {{"Temat", "Odbiór hali"}});
    TShlZgloszenia visits;
    Refuses("Brak danych do wydruku.");
    EXPECT_EQ(Pdf("CRMWniosWystPolWyjSluzb", static_cast<TPersistentDataSetBrowseShell *>(&visits), "wyjazd"), "");
    TFilterItem &creator = *visits.GetFilters()->Filters.FindByName("kreator");
    creator.Active = true;
    creator.ValueDown = User->GetUserGUID();
    visits.Reopen();
    EXPECT_TRUE(Pdf("CRMWniosWystPolWyjSluzb", static_cast<TPersistentDataSetBrowseShell *>(&visits), "wyjazd")
                    .contains("Odbiór hali"));
    // A colleague's request beside one's own; what the list leaves out is not asked for.
    const QString colleagues = Event({rzVisit}, {}, {{"Temat", "Przegląd suwnicy"}});
    SqlWork->ExecSQL(
        {"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ? AND poziom = 0", Colleague(), colleagues});
    SqlWork->ExecSQL(
        {"INSERT INTO crm_usr_links (commisionGUID, osoba, poziom) VALUES (?, ?, 3)", colleagues, User->GetUserGUID()});
    Event({rzVisit}, {}, {{"Temat", "Targi"}, {"StartTime", At("2027-03-08 08:00")}});
    creator.Flag = ffIN;
    creator.ValueArrayIN.AddValues({User->GetUserGUID(), Colleague()});
    TFilterItem &start = *visits.GetFilters()->Filters.FindByField("StartTime");
    start.Active = true;
    start.Flag = ffLess;
    start.ValueDown = QDate(2027, 3, 1);
    visits.Reopen();
    const QString trips =
        Pdf("CRMWniosWystPolWyjSluzb", static_cast<TPersistentDataSetBrowseShell *>(&visits), "wyjazdy");
    EXPECT_TRUE(trips.contains("Odbiór hali") && trips.contains("Przegląd suwnicy") && !trips.contains("Targi") &&
                trips.count("służbowego dla") == 2)
        << qPrintable(trips);

    const QString order = SqlWork->GetStringValue("SELECT GUID FROM zlec WHERE nr_zlecenia = 'Z-101/2'");
    Refuses("Brak uzgodnień dodatkowych");
    EXPECT_EQ(Pdf({}, order, "zlecenie"), "");
    const QString packet =
        "<DATAPACKET Version=\"2.0\"><METADATA><FIELDS><FIELD attrname=\"Inwestor\" fieldtype=\"string\" "
        "WIDTH=\"255\"/></FIELDS><PARAMS/></METADATA><ROWDATA><ROW Inwestor=\"Wielbud Inwestycje\"/>"
        "</ROWDATA></DATAPACKET>";
    EXPECT_TRUE(Pdf({}, order, "zlecenie", {}, packet).contains("Wielbud Inwestycje"));
    EXPECT_TRUE(
        Pdf({}, SqlWork->GetStringValue("SELECT GUID FROM zlec WHERE nr_zlecenia = 'K-102'"), "kontrakt", {}, packet)
            .contains("Wielbud Inwestycje"));
    // What the agreements leave open is that of the order.
    EXPECT_TRUE(Pdf("CRM_PRN_KONTRAKT_ZLECENIE",
                    SqlWork->GetStringValue("SELECT GUID FROM zlec WHERE nr_zlecenia = 'K-101'"), "bez inwestora")
                    .contains("Wielbud Generalne Wykonawstwo"));
}

} // namespace
