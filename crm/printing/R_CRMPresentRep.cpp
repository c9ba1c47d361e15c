#include "R_CRMPresentRep.h"

#include "crm/events/C_Commisions.h"
#include "crm/log/C_ComsLog.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/offers/C_Agreements.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/editors/TXMLForm.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/reports/IApplicationMailSender.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/data/TSQLDataSet.h"
#include "reports/print/TRAutoPresentRep.h"

static const TSetting<bool> OffersFromServer("Wydruki", "CALL_OF_PR", false);
static const TMemoSetting OfferMailBody("Mail", "Oferta_mail_body",
                                        "Prosimy zapoznać się z załącznikiem / Please check the enclosure\r");
static const TSetting<QString> OfferMailSubject("Mail", "Oferta_mail_subject", "Oferta [nrzamw] z [datawystaw]");

static const char *const CrmFamily = "CRM";

TModule<TRCRMPresentRep> RCRMPresentRep{ssModules};

TRCRMPresentRep::TRCRMPresentRep()
{
    TRAutoPresentRep::SetPresenter(CrmFamily, this);
}

// Which printout

/// What a scenario is about, and where its rows come from. Those that the company has added print a single event.
struct TRCRMPresentRep::TPaper
{
    const char *Scenario;
    bool OfOneEvent;
    bool (TRCRMPresentRep::*Open)();
    const char *Title = nullptr; // what its head says; without one what the event is
};

const TRCRMPresentRep::TPaper *TRCRMPresentRep::PaperOf(const QString &scenario)
{
    static constexpr TPaper papers[]{
        {"CRM_PRN_OFERTA", true, &TRCRMPresentRep::OpenOffer},
        {"CRM_PRN_OFERTA_NEW", true, &TRCRMPresentRep::OpenOffer},
        {"CRM_PRN_ZLECENIE", true, &TRCRMPresentRep::OpenAgreement},
        {"CRM_PRN_KONTRAKT_ZLECENIE", true, &TRCRMPresentRep::OpenAgreement},
        {"CRM_PRN_MULTIORDER", false, &TRCRMPresentRep::OpenCards, "Zdarzenia"},
        {"CRM_PRN_REKLAMACJA", true, &TRCRMPresentRep::OpenComplaint, "Reklamacja"},
        {"CRM_REKLAMACJA", true, &TRCRMPresentRep::OpenComplaint, "Reklamacja od odbiorcy"},
        {"CRM_REKLAMACJADOST", true, &TRCRMPresentRep::OpenComplaint, "Reklamacja do dostawcy"},
        {"CRM_RAP_PLAN_TYG", true, &TRCRMPresentRep::OpenPlan, "Plan tygodnia"},
        {"CRM_KARTZA_ZADANIA", true, &TRCRMPresentRep::OpenTaskCard, "Karta zadania"},
        {"CRM_LISTAOFERT", false, &TRCRMPresentRep::OpenOfferList, "Lista ofert"},
        {"CRMWniosWystPolWyjSluzb", false, &TRCRMPresentRep::OpenTripRequest, "Wniosek o polecenie wyjazdu"}};
    static constexpr TPaper card{"CRM_PRN_SINGLEORDER", true, &TRCRMPresentRep::OpenCard};
    const auto *const found =
        std::ranges::find_if(papers, [&](const TPaper &paper) { return scenario == QLatin1String(paper.Scenario); });
    return found == std::end(papers) ? &card : found;
}

QString TRCRMPresentRep::UsualScenario(const QString &event)
{
    const QVariantList row = SqlWork->GetRowValues(
        {"SELECT Rodzaj, PodRodzaj, view_type, (SELECT COUNT(*) FROM xml_form_values WHERE Model = ? "
         "AND Parent_GUID = C.GUID AND IsDef = 0) FROM crm_commisions C WHERE C.GUID = ?",
         AgreementModel, event});
    if (row.isEmpty())
        return {};
    constexpr int complaint = 2;
    const TKindKey kind{row[0].toInt(), row[1].toInt()};
    if (kind == OfferKind)
        return row[3].toInt() < 2 ? "CRM_PRN_OFERTA" : "CRM_PRN_OFERTA_NEW";
    if (kind == ContractKind)
        return "CRM_PRN_KONTRAKT_ZLECENIE";
    if (kind.Kind == rzOrder)
        return "CRM_PRN_ZLECENIE";
    return row[2].toInt() == complaint ? "CRM_PRN_REKLAMACJA" : "CRM_PRN_SINGLEORDER";
}

bool TRCRMPresentRep::Execute()
{
    FOffered = 0;
    FAgreedAs.clear();
    const QString event = GetObjectKeyText();
    if (!TRPresentRepPersist::Execute())
        return false;
    if (FAgreedAs.isEmpty() || GetPresentState() == psPrepared)
        return true;
    TSaveScope save(*SqlWork->GetConnection());
    AddLogEntry(event, {SentEntry, QString("%1.%2").arg(FOffered).arg(FAgreedAs), {}, {}});
    if (IsOffer())
        SqlWork->ExecSQL({"CALL zmng_Offer_Sent(?, ?)", event, FOffered});
    save.Commit();
    return true;
}

bool TRCRMPresentRep::ResolveScenario()
{
    const QString key = GetObjectKeyText();
    if (Scenario.isEmpty())
        Scenario = GroupKey = UsualScenario(key);
    return TRPresentRepPersist::ResolveScenario() &&
           (!PaperOf(Scenario)->OfOneEvent || CheckCommisionAccessWithMessage(key));
}

/// Whoever prints may bring a template of his own.
std::optional<TPrintScenario> TRCRMPresentRep::LoadScenario()
{
    auto scenario = TRPresentRepPersist::LoadScenario();
    const QString own = Params["plik"];
    if (scenario && !own.isEmpty() && !scenario->Sections.isEmpty())
        scenario->Sections.front().FileName = QFileInfo(own).fileName();
    return scenario;
}

bool TRCRMPresentRep::BuildCollector()
{
    FEvents = {};
    FEvents.Scenario = Scenario;
    FEvents.Document.Scenario = Scenario;
    FEvents.Document.Params = Params;
    ExternalShell.TableName = "crm_commisions";
    const TPaper &paper = *PaperOf(Scenario);
    if (!TRPresentRepPersist::BuildCollector() || !(this->*paper.Open)())
        return false;
    NameInHead(paper.Title);
    // Statements of the company's own sections may ask for the kind of delivery.
    if (!Collector.Items.empty())
        for (const QString call : {"CALL1", "CALL2", "CALL3"}) {
            TPrintParams &params = Collector.Items.front().Params;
            params.Set(call, params[call].replace("[ParamA]", FEvents.Document.Values["ParamA"].toString()));
        }
    OpenCalls({"frDBCRMCallValue", "frDBCRMCallValue2", "frDBCRMCallValue3"});
    FLanguage.Speak(FEvents.Document.Language());
    return true;
}

/// The head of a page is that of documents.
void TRCRMPresentRep::NameInHead(const char *title)
{
    const TClientDataSet &event = *FEvents.Rows;
    TPrintedDocument::TCopy &head = FEvents.Document.Copy;
    if (title)
        head.Title = title;
    else if (head.Title.isEmpty())
        head.Title = M_CRM->GetKindName({event["Rodzaj"]->AsInteger(), event["PodRodzaj"]->AsInteger()});
    if (head.Number.isEmpty() && PaperOf(Scenario)->OfOneEvent && event.FindField("nrwewn"))
        head.Number = event["nrwewn"]->AsString();
}

void TRCRMPresentRep::FinishPresent()
{
    FLanguage.End();
    TRPresentRepPersist::FinishPresent();
}

void TRCRMPresentRep::GetVariable(const QString &name, QVariant &value)
{
    if (name.startsWith(u'<'))
        return;
    TRPresentRepPersist::GetVariable(name, value);
    GetEventVariable(FEvents, name, value);
    if (name != u"V_Opis_oferty")
        FLanguage.Translate(value);
}

bool TRCRMPresentRep::HasRows(const TClientDataSet &rows) const
{
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Brak danych do wydruku.");
    return !rows.IsEmpty();
}

// Offers, orders and contracts

/// From whoever prints, else what is stored with the event.
bool TRCRMPresentRep::ReadAgreed()
{
    const QString key = GetObjectKeyText(), version = Params["WersjaDok"];
    std::optional<TAgreement> agreement;
    if (const QString given = DialogOptionB.toString(); given.contains("<DATAPACKET"))
        agreement = {version, given};
    else
        agreement = ReadAgreement(key, version);
    if (!agreement && !IsOffer()) {
        DBScreenApp->ShowMessage("Brak uzgodnień dodatkowych !\rWydruk anulowany");
        return false;
    }
    const TClientDataSet &event = *FEvents.Rows;
    TXMLForm form;
    form.LoadFromFile(AgreementForm({event["Rodzaj"]->AsInteger(), event["PodRodzaj"]->AsInteger()}));
    FAgreed = std::make_unique<TClientDataSet>();
    if (agreement)
        form.SetDataPacket(agreement->Packet);
    form.LoadIntoDataSet(*FAgreed);
    if (!agreement) // an offer of goods and prices alone has the terms that the form begins with
        form.InitRecords(*FAgreed);
    AddReportData("FRDOC", FAgreed.get());
    FEvents.Agreed = FAgreed.get();
    FAgreedAs = agreement ? agreement->Version : "0";
    FEvents.Version = (agreement ? agreement->Version : QString()).rightJustified(2, '0');
    return true;
}

bool TRCRMPresentRep::OpenOffer()
{
    const QString key = GetObjectKeyText(), version = Params["Wersja"];
    FEvents.Rows = &OpenReportData("frxDBUniversalOneCRM",
                                   {"CALL fr_kelt_OP('OF_NG_CRM', ?, ?, '', 0, '', '', '', '')", key, Scenario});
    FEvents.Offer =
        &OpenReportData("frxDBUniversalTwoCRM", {"SELECT * FROM v_crm_offers WHERE commisionGUID = ?", key});
    if (!HasRows(*FEvents.Offer) || !ReadAgreed())
        return false;
    FEvents.IsPresentVersion = version.isEmpty() || version == (*FEvents.Offer)["wersja"]->AsString();
    const QString printed = FEvents.IsPresentVersion ? (*FEvents.Offer)["wersja"]->AsString() : version;
    FEvents.Version.prepend(printed + '.');
    FOffered = printed.toInt();

    FEvents.Goods =
        &OpenReportData("FRDSZMPo", {"CALL fr_kelt_OF('OfertaZM.CRM', ?, ?, ?, '', '')", key, printed, Scenario});
    AddReportData("FRCRMPoCall", FEvents.Goods);
    OpenReportData(
        "FRDSVatTable",
        {"SELECT t.*, t.Netto + t.Vat AS Brutto, t.Netto + t.Vat AS CBrutto FROM (SELECT v.ID AS IdVat, "
         "_Print_Rate(v.ID, v.shortname) AS Name, v.`Value` AS Stawka, SUM(P.wartnetwal) AS Netto, "
         "ROUND(SUM(P.wartnetwal) * v.`Value`, 2) AS Vat "
         "FROM v_crm_offer_positions P JOIN v_erp_vat v ON v.ID = P.idnvat WHERE P.idnNG = ? AND P.wersja = ? "
         "GROUP BY v.ID ORDER BY v.IdOrder) t WHERE t.Netto + t.Vat <> 0",
         key, printed.toInt()});

    TPrintedDocument &document = FEvents.Document;
    document.Kind = dkOferta;
    document.IsOrder = true;
    document.Header = &OpenReportData("frDBNg", {"SELECT * FROM v_print_zmng WHERE GUID = ?", key});
    document.Positions = FEvents.Goods;
    if (!FEvents.IsPresentVersion)
        TakeTermsOfVersion();
    document.Copy.Title = document.Title();
    document.Copy.Number = (*FEvents.Offer)["nrzamw"]->AsString();
    const int delivery = (*FEvents.Offer)["koszt_dostawy"]->AsInteger() + 1;
    document.Values["ParamA"] = delivery;
    OpenReportData("frxDBCallCRM", {"CALL erp_descr_tools('DESCR_SELECT_DESCR', ?, 0, 0, '1', '', ?, '')", key,
                                    QString::number(delivery)});
    if (OffersFromServer())
        OpenOffersOwnSets();
    return true;
}

/// A former version says what was offered then.
void TRCRMPresentRep::TakeTermsOfVersion()
{
    const auto terms = SqlWork->OpenQuery(
        {"SELECT PlatnoscStr, terminrealizacji, WalutaStr FROM zmng_wersje WHERE GUID = ? AND wersja = ?",
         GetObjectKeyText(), FOffered});
    if (terms->IsEmpty())
        return;
    for (TClientDataSet *const header : {FEvents.Offer, FEvents.Document.Header}) {
        CopyCurrentRecord(terms.get(), header);
        header->Post();
    }
}

/// For companies whose templates take everything from the server.
void TRCRMPresentRep::OpenOffersOwnSets()
{
    for (const auto &[name, action] : {std::pair("frZMNgCRMCall", "OF_NG_DEFAULT"),
                                       {"frZMPoCRMCall", "OF_PO_DEFAULT"},
                                       {"frZMNgVATCRMCall", "OF_NG_VAT"},
                                       {"frZMNgCRMCRMCall", "OF_NG_CRM"},
                                       {"frZMNgSpec1CRMCall", "OF_NG_SPEC1"},
                                       {"frZMNgSpec2CRMCall", "OF_NG_SPEC2"},
                                       {"frZMNgSpec3CRMCall", "OF_NG_SPEC3"}})
        OpenReportData(name, {"CALL fr_kelt_OP(?, ?, ?, '', 0, '', '', '', '')", action, GetObjectKeyText(), Scenario});
}

/// An order or a contract. Whatever was not agreed is left out.
bool TRCRMPresentRep::OpenAgreement()
{
    FEvents.Rows = &OpenReportData(
        "frxDBUniversalOneCRM",
        {"SELECT C.*, IFNULL(K.nazwa, '') AS zlec_kontrnazwa, "
         "IFNULL(CONCAT(K.ulica, '\n', K.zipcode, ' ', K.NazwaMiasta), '') AS zlec_kontradres, "
         "IFNULL(K.nip, '') AS zlec_kontrnip, IFNULL(R.nr_zlecenia, '') AS nr_kontraktu FROM v_crm_events C "
         "LEFT JOIN zlec z ON z.GUID = C.GUID LEFT JOIN kontrah K ON K.GUID = z.kontrguid "
         "LEFT JOIN zlec R ON R.GUID = NULLIF(z.KontraktGUID, '') WHERE C.GUID = ?",
         GetObjectKeyText()});
    SetPrintCheckedGUID({GetObjectKeyText()});
    OpenPersons();
    return ReadAgreed();
}

void TRCRMPresentRep::SetExportBaseNames()
{
    if (IsOffer() && !OutputBaseName.isEmpty() && OutputBaseName.endsWith("/Dokument")) {
        static const QRegularExpression signs(R"([\\/:.,*?"<>|\x00-\x1f])");
        OutputBaseName.chop(int(strlen("Dokument")));
        OutputBaseName += "OF_" + QString(FEvents.Document.Copy.Number).replace(signs, "_");
    }
    TRPresentRepPersist::SetExportBaseNames();
}

/// To the persons of the event, of whom the user chooses.
TMail TRCRMPresentRep::NewMail()
{
    TMail mail = TRPresentRepPersist::NewMail();
    mail.AddressSourceKind = "A";
    mail.AddressSources = {GetObjectKeyText()};
    if (!IsOffer())
        return mail;
    const auto fill = [this](QString text) {
        const QDate issued = (*FEvents.Offer)["datawystaw"]->AsDate();
        return text.replace("[nrzamw]", FEvents.Document.Copy.Number)
            .replace("[datawystaw]", issued.isValid() ? issued.toString(Qt::ISODate) : "b/d")
            .replace('\r', '\n');
    };
    mail.Subject = fill(OfferMailSubject());
    mail.Body = fill(OfferMailBody());
    mail.AddressSourceKind = "K";
    mail.AddressSources = {(*FEvents.Offer)["kontrGUID"]->AsString()};
    mail.ChooseRecipients = true;
    return mail;
}

// Cards of events

/// Codes of crm_log, with ";" between; what stands behind "=" is only their caption.
static QStringList LogKinds(const QVariant &wanted)
{
    static const QStringList usual{"CREATE",       "ADD_COMMENT",  "CHANGE_USERS", "CHANGE_STATUS",  "CHANGE_PROGRESS",
                                   "CHANGE_TITLE", "CHANGE_DESCR", "CHANGE_DATE",  "CHANGE_PRIORITY"};
    const QString text = wanted.toString();
    if (!text.contains(u';'))
        return usual;
    QStringList kinds;
    for (const QString &line : text.split(u';', Qt::SkipEmptyParts))
        kinds += line.section(u'=', 0, 0).trimmed();
    return kinds;
}

/// The persons of the events checked, a line for each level.
void TRCRMPresentRep::OpenPersons()
{
    OpenReportData(
        "frxDBOsoby",
        "SELECT l.commisionGUID, l.poziom, "
        "LEFT(GROUP_CONCAT(DISTINCT TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) SEPARATOR ', '), 250) AS osoba, "
        "CASE l.poziom WHEN 1 THEN 'odpowiedzialny' WHEN 2 THEN 'wykonawca' WHEN 3 THEN 'do wiadomości' "
        "WHEN 4 THEN 'zgłosił' ELSE 'stworzył' END AS typ, IFNULL(MIN(o.telefon), '') AS telefon "
        "FROM tmp_Prn_Chk_GUID t JOIN crm_usr_links l ON l.commisionGUID = t.GUID "
        // asked once for each person, not for each event
        "JOIN (SELECT GUID, Nazwisko, Imiona, PIM_Contact_Of(GUID, 0) AS telefon FROM osoby GROUP BY GUID) o "
        "ON o.GUID = l.osoba "
        "GROUP BY t.idn, l.poziom ORDER BY t.idn, l.poziom");
}

/// In the order of the keys, with the persons and the log of each as details. What the user does not see is left out.
void TRCRMPresentRep::OpenEvents(const QStringList &keys)
{
    SetPrintCheckedGUID(keys);
    FEvents.Rows = &OpenReportData(
        "frxDBPozycje", "SELECT C.* FROM tmp_Prn_Chk_GUID t JOIN v_crm_events C ON C.GUID = t.GUID WHERE " +
                            (User->IsAdminModeActive() ? NoTemplates() : VisibleCommisions()) + " ORDER BY t.idn");
    OpenPersons();
    const QStringList kinds = LogKinds(DialogOptionB);
    TClientDataSet &log = OpenReportData(
        "frxDBLog",
        {"SELECT c.*, CONCAT(o.Nazwisko, ' ', o.Imiona) AS osobaName, CAST('' AS CHAR(250)) AS DotyczyStr "
         "FROM tmp_Prn_Chk_GUID t JOIN crm_log c ON c.commissionguid = t.GUID "
         "LEFT JOIN osoby o ON o.GUID = c.osobaguid "
         "WHERE c.zmiana_dotyczy IN (?) AND (c.log_private = 0 OR c.osobaguid = ?) AND (c.publiczny = 1 OR ?) "
         "ORDER BY t.idn, c.modify_date, c.idn",
         QVariantList(kinds.begin(), kinds.end()), User->GetUserGUID(), int(DialogOptionA != QVariant("PUBLICONLY"))});
    ForEachRow(log, [&] {
        log.Edit();
        log["DotyczyStr"]->SetValue(GetLogActionCaption(log["zmiana_dotyczy"]->AsString()).trimmed());
    });
}

bool TRCRMPresentRep::OpenCard()
{
    OpenEvents({GetObjectKeyText()});
    return HasRows(*FEvents.Rows);
}

/// All that the list shows, as it shows it.
bool TRCRMPresentRep::OpenCards()
{
    QStringList keys;
    if (const TClientDataSet *const list = SourceShell ? SourceShell->GetDataSet() : nullptr)
        for (int row = 0; row < list->RecordCount(); ++row)
            keys += list->ValueAt(row, list->FieldByName("GUID")).toString();
    else
        keys += GetObjectKeyText();
    OpenEvents(keys);
    return HasRows(*FEvents.Rows);
}

bool TRCRMPresentRep::OpenComplaint()
{
    OpenEvents({GetObjectKeyText()});
    return HasRows(
        OpenReportData("frxDBUniversalOneCRM",
                       {"SELECT R.*, (SELECT GROUP_CONCAT(l.jest ORDER BY l.modify_date, l.idn SEPARATOR ' \n') "
                        "FROM crm_log l WHERE l.commissionguid = R.GUID AND l.zmiana_dotyczy = 'ADD_COMMENT' "
                        "AND (l.log_private = 0 OR l.osobaguid = ?)) AS przyczyny FROM v_print_complaints R "
                        "WHERE R.GUID = ?",
                        User->GetUserGUID(), GetObjectKeyText()}));
}

// What the server puts together

/// For its routines: those that the user is linked to, or all.
static QString SeenEvents()
{
    return User->IsAdminModeActive() ? "ALL" : "";
}

bool TRCRMPresentRep::OpenPlan()
{
    FEvents.Rows = &OpenReportData("frxDBUniversalOneCRM", {"CALL kelt_crm_pres('RaportTygodniowy', ?, ?, '', '')",
                                                            GetObjectKeyText(), SeenEvents()});
    return HasRows(*FEvents.Rows);
}

bool TRCRMPresentRep::OpenTaskCard()
{
    FEvents.Rows = &OpenReportData("frxDBUniversalOneCRM", {"CALL kelt_crm_pres('KartaZadania_Header', ?, ?, '', '')",
                                                            GetObjectKeyText(), SeenEvents()});
    OpenReportData("frxDBUniversalTwoCRM",
                   {"CALL kelt_crm_pres('KartaZadania_Pozycje', ?, ?, '', '')", GetObjectKeyText(), SeenEvents()});
    return HasRows(*FEvents.Rows);
}

bool TRCRMPresentRep::OpenOfferList()
{
    const TSqlText condition = SourceShell ? ExtractSQLClausePart(SourceShell->GetSQL()) : TSqlText();
    FEvents.Rows =
        &OpenReportData("frxDBUniversalOneCRM", {"CALL crm_pres_list('ListaZdarzenOferty', ?, ?, '', '', '', '')",
                                                 SeenEvents(), QVariant::fromValue(condition)});
    if (SourceShell && SourceShell->GetFilters() && SourceShell->GetFilters()->Filters.HasActive())
        FEvents.Document.Filter = SourceShell->GetFilterCaption();
    return HasRows(*FEvents.Rows);
}

/// The visits that the list shows, of the persons that it is filtered for.
bool TRCRMPresentRep::OpenTripRequest()
{
    const TFilterConteners *const filters = SourceShell ? SourceShell->GetFilters() : nullptr;
    const TFilterItem *const creator = filters ? filters->Filters.FindByName("kreator") : nullptr;
    const QVariantList chosen = !creator || !creator->Active ? QVariantList()
                                : creator->Flag == ffIN      ? creator->ValueArrayIN.Values()
                                                             : QVariantList{creator->ValueDown};
    const QString creators = QVariant(chosen).toStringList().join(u',');
    if (creators.isEmpty()) {
        DBScreenApp->ShowMessage("Brak danych do wydruku.");
        return false;
    }
    QSet<QString> shown;
    ReadEachRow(*SourceShell->GetDataSet(), [&] { shown += SourceShell->FieldByName("GUID")->AsString(); });
    TClientDataSet &visits =
        OpenReportData("frxDBUniversalOneCRM",
                       {"CALL crm_Presenter('WniosekWystawieniePolecWyjSluzb', ?, '', '', '', '', '')", creators});
    ForEachRow(visits, [&] {
        if (!shown.contains(visits["GUID"]->AsString()))
            visits.Delete();
    });
    FEvents.Rows = &visits;
    return HasRows(visits);
}
