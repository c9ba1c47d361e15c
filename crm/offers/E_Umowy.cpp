#include "E_Umowy.h"

#include "C_EventOrders.h"
#include "crm/contracts/FR_ZlecInfo.h"
#include "crm/contracts/FR_ZlecKontrakt.h"
#include "crm/printing/R_CRMPresentRep.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/reports/IApplicationMailSender.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "shell/places/DBGuiSupport.h"

static const TSetting<bool> ShowsLastComments("Mail", "Komentarze przy edycji oferty", false);
static const TSetting<bool> MailsByProgram("Mail", "Oferta_mail_Mapi", false);

static const TLookupSql Warranties("SELECT idn, nazwa, czas FROM gwarancje ORDER BY nazwa", "idn", "nazwa;czas");

static const char *const DocumentRight = "CRM_PREVIEW_UMOWA_XML_DOC",
                         *const VersionRight = "CRM_PREVIEW_UMOWA_XML_DOCVER", *const OrderRight = "CRM_OFERTY_EDITZAM";
/// An offer of goods and prices alone.
static const TAgreement NothingAgreed{"0", {}};

/// How the card looks for a kind of event.
struct TEUmowy::TLayout
{
    TKindKey Kind;
    TEventWords Words;
    const char *Agreements = nullptr; // the page of what was agreed; those without one have none
    const char *CostOrder = nullptr;  // the page of the row of zlec
};

const TEUmowy::TLayout &TEUmowy::Layout() const
{
    static const TLayout layouts[]{{OfferKind,
                                    {"Nr oferty:", "Opis oferty", {"Pocz.oferty:", "Ważna do:", "Realizacja:"}},
                                    "Uzgodnienia dodatkowe"},
                                   {{rzAgreement, 0}, {.Times = {"Wchodzi w...", "Obowiąz. do"}}, "Załączone umowy"},
                                   {{rzAgreement, 2}, {.Times = {"Ważny od", "Ważny do"}}, "Załączone certyfikaty"},
                                   {OrderKind,
                                    {.Number = "Nr zlecenia:", .Times = {"Ważne od", "Ważne do"}},
                                    "Uzgodnienia dodatkowe",
                                    "Dane zlecenia"},
                                   {SubOrderKind,
                                    {.Number = "Nr zlecenia:", .Times = {"Ważne od", "Ważne do"}},
                                    "Uzgodnienia dodatkowe",
                                    "Dane zlecenia"},
                                   {ContractKind,
                                    {.Number = "Nr kontraktu:", .Times = {"Ważny od", "Ważny do"}},
                                    "Uzgodnienia dodatkowe",
                                    "Dane kontraktu"}};
    static const TLayout other{};
    const auto *const found = std::ranges::find(layouts, FEvent.GetKind(), &TLayout::Kind);
    return found == std::end(layouts) ? other : *found;
}

TEUmowy::TEUmowy(TShlEUmowy &event) : TECommisionCard("EUmowy", event), FEvent(event)
{
    for (const TGUIPresentType prints : {vptPrint, vptPreview})
        EnablePresent(prints, event.HasRecords() && !AgreementForm(event.GetKind()).isEmpty());
    AddOfferCommands();
}

void TEUmowy::AddOfferCommands()
{
    const auto isOffer = [this] { return FEvent.IsOffer(); };
    const auto isSaved = [this] {
        return FEvent.HasRecords() && !HasChanges();
    }; // what is stored and printed is the database's
    AddAction({.Caption = "Część handlowa",
               .Key = "F7",
               .Needs = {OrderRight},
               .Execute = [this] { EditOffer(); },
               .Icon = "view-list-details",
               .Visible = isOffer,
               .Enabled = [this] { return CanModify(); }});
    AddAction({.Caption = "Uzgodnienia dodatkowe",
               .Execute = [this] { EditAgreements(); },
               .Icon = "document-edit",
               .Visible = isOffer,
               .Enabled = [this] { return CanModify(); }});
    for (const auto &[subKind, caption] : {std::pair(0, "Nowa umowa"), {2, "Nowy plik certyfikatu"}})
        AddAction({.Caption = caption,
                   .Needs = {"CRM_NEW_UMOWA_XML_DOC"},
                   .Execute = [this] { AttachFile(); },
                   .Icon = "document-new",
                   .Visible =
                       [this, subKind = subKind] {
                           return FEvent.HasRecords() && FEvent.GetKind() == TKindKey{rzAgreement, subKind} &&
                                  MayWithDocumentsOf("crm_commisions", daAdd);
                       },
                   .Enabled = isSaved});
    AddAction({.Caption = "Podgląd dokumentu",
               .Needs = {DocumentRight},
               .Execute = [this] { DoPresent(pkPreview); },
               .Icon = "document-print-preview",
               .Visible = isOffer,
               .Enabled = isSaved});
    AddAction({.Caption = "Podgląd wersji...",
               .Needs = {VersionRight},
               .Execute = [this] { PreviewVersion(); },
               .Icon = "view-history",
               .Visible = isOffer,
               .Enabled = isSaved});
    AddAction({.Caption = "Wyślij ofertę email",
               .Execute = [this] { DoPresent(pkSendMail); },
               .Icon = "mail-send",
               .Visible = [isOffer] { return isOffer() && ApplicationMailSender; },
               .Enabled = isSaved});
}

// The pages

void TEUmowy::Describe(TEditorPages &pages)
{
    const TLayout &layout = Layout();
    pages.Head = HeadForm();
    if (layout.CostOrder)
        pages.Page(layout.CostOrder, CostOrderForm());
    pages.Page("  &1 Dane ogólne  ", GeneralForm(layout.Words, {ViewTypeField()}));
    if (FEvent.IsOffer())
        pages.Page("Pozycje oferty", OfferForm());
    if (layout.Agreements)
        pages.Page(layout.Agreements, AgreementsForm());
    DescribePersons(pages, "Osoby związane");
    DescribeLog(pages);
    DescribeExtras(pages);
}

/// Number and subject of a contract or an order are those of its row of zlec.
TFormElement TEUmowy::CostOrderForm()
{
    if (FEvent.GetKind() == ContractKind)
        return TFRKontrakty(FEvent.Kontrakt);
    if (FEvent.GetKind() != SubOrderKind)
        return TFRZlecenie(FEvent.Zlecenie);
    return Column{Control(new TFRZlecInfo(FEvent.GetKeyValue())), TFRZlecenie(FEvent.Zlecenie)};
}

QString TEUmowy::OfferText() const
{
    const TShlOfferHeader &offer = FEvent.Oferta;
    if (!offer.HasRecords())
        return "Oferta nie ma jeszcze części handlowej.";
    const auto text = [&](const char *field) { return offer[field]->AsString(); };
    QStringList lines{
        QString("Oferta Nr %1  wystawiona dnia: %2  wersja: %3")
            .arg(text("nrzamw"), offer["datawystaw"]->AsDate().toString(Qt::ISODate), text("wersja")),
        QString("Kontrahent: %1, \"%2\"").arg(text("kontrsymbol"), text("Kontrahent")),
        QString("Adres: %1,  NIP: %2,  Rabat: %3%")
            .arg(text("kontradres"), text("kontrnip"), FormatNumber("0.##", offer["kontrrabat"]->AsDecimal())),
        "Płatność: " + text("PlatnoscStr")};
    if (!text("odp_za_zam").isEmpty())
        lines += "Odpowiedzialny: " + text("odp_za_zam");
    return lines.join('\n');
}

static QString VersionText(int version, int present)
{
    return version == present ? QString("Aktualna (%1.0)").arg(version)
           : version > 0      ? QString("Wersja %1.0").arg(version)
                              : QString("Pierwotna (0.0)");
}

void TEUmowy::ChooseVersion()
{
    const int present = FEvent.OfferVersion();
    QStringList versions;
    for (int version = present; version >= 0; --version)
        versions += VersionText(version, present);
    const int chosen = DBScreenApp->ChooseRadio("Wybierz wersję", versions, present - FVersion);
    if (chosen < 0)
        return;
    FVersion = present - chosen;
    FEvent.Pozycje.ShowVersion(FVersion);
}

TFormElement TEUmowy::OfferForm()
{
    auto *const goods = new TGridList;
    goods->SetDataSource(FEvent.Pozycje.DS());
    goods->SetReadOnly(true);
    goods->SetEmptyText("Oferta nie ma jeszcze pozycji");
    goods->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    connect(goods, &QAbstractItemView::doubleClicked, this, [this] {
        if (CanModify() && User->HasRight(OrderRight))
            EditOffer();
    });
    return Column{
        Text([this] { return OfferText(); }),
        Row{Button("Edycja pozycji oferty", [this] { EditOffer(); })
                .Visible([] { return User->HasRight(OrderRight); })
                .Enabled([this] { return CanModify(); }),
            Button("Wybierz wersję", [this] { ChooseVersion(); }).Visible([this] { return FEvent.OfferVersion() > 0; }),
            Text([this] { return VersionText(FVersion, FEvent.OfferVersion()); }).Visible([this] {
                return FEvent.OfferVersion() > 0;
            })},
        Control(goods),
        Text([this] { return FEvent.Pozycje.HasRecords() ? FEvent.Pozycje["uwagi"]->AsString() : QString(); })};
}

TFormElement TEUmowy::AgreementsForm()
{
    const TLayout &layout = Layout();
    const QString form = AgreementForm(layout.Kind);
    const bool hasVersions = layout.Kind == OfferKind;
    FDocuments =
        new TFRXMLDataList(*this, {.File = form, .Title = layout.Agreements, .Single = false}, FEvent.Dokumenty);
    const auto mayChange = [this] { return CanModify(); };
    FDocuments->MayChange = mayChange;
    if (form.isEmpty())
        return Column{Control(FDocuments)};
    FAgreements = new TFRXMLDataList(
        *this,
        {.File = form, .Title = "Uzgodnienia", .Name = hasVersions ? "Oferta" : "Dokument", .Single = !hasVersions});
    FAgreements->MayChange = mayChange;
    return Column{Control(FAgreements), Control(FDocuments)};
}

void TEUmowy::ShowAgreements()
{
    FVersion = FEvent.OfferVersion();
    for (TFRXMLDataList *const list : {FDocuments, FAgreements})
        if (list)
            list->SetEventGUID(FEvent.GetKeyValue());
}

bool TEUmowy::CanShow(const TDataSet &list, int place) const
{
    const TField *const kind = list.FindField("Rodzaj"), *const subKind = list.FindField("PodRodzaj");
    return kind && subKind && FEvent.HasRecords() &&
           TKindKey{list.ValueAt(place, kind).toInt(), list.ValueAt(place, subKind).toInt()} == FEvent.GetKind();
}

void TEUmowy::Navigate(TNavigate where)
{
    const QVariant shown = FEvent.KeyValue();
    TECommisionCard::Navigate(where);
    if (FEvent.KeyValue() != shown)
        ShowAgreements();
}

void TEUmowy::AfterFormShow()
{
    TECommisionCard::AfterFormShow();
    ShowAgreements();
    if (ShowsLastComments() && FEvent.IsOffer())
        Later(this, [this] { ShowLastComments(); });
}

/// Other people's private ones are not among them.
void TEUmowy::ShowLastComments() const
{
    const QString comments =
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(jest ORDER BY modify_date DESC SEPARATOR '\n---\n') FROM crm_log "
                                 "WHERE zmiana_dotyczy IN ('TIME_SHEET', 'ADD_COMMENT') AND commissionguid = ? "
                                 "AND (log_private = 0 OR osobaguid = ?)",
                                 FEvent.GetKeyValue(), User->GetUserGUID()});
    if (!comments.isEmpty())
        DBScreenApp->ShowText("Ostatnie komentarze...", comments);
}

// Goods and terms

void TEUmowy::EditOffer()
{
    if (!ApplyUpdates() || !EditEventOrder(FEvent.GetKeyValue()))
        return;
    ReckonEventMoney(FEvent.GetKeyValue()); // it is worth its goods
    RefreshRecord();
    FEvent.LoadOrder();
    FVersion = FEvent.OfferVersion();
    View()->Refresh();
}

void TEUmowy::AttachFile()
{
    if (QString path; DBScreenApp->OpenFileDialog(path, {}, "Wszystkie pliki|*"))
        FEvent.Dokumenty.AddFile(path);
}

/// Null when there are none, or the user would not say which.
TFRXMLDataList *TEUmowy::ChooseAgreements() const
{
    const auto has = [](const TFRXMLDataList *list) { return list && list->Count() > 0; };
    if (!has(FDocuments) || !has(FAgreements))
        return has(FDocuments) ? FDocuments : FAgreements;
    const int chosen = DBScreenApp->ChooseRadio("Drukować z ...", {FDocuments->title(), FAgreements->title()}, 1);
    return chosen < 0 ? nullptr : chosen == 0 ? FDocuments : FAgreements;
}

void TEUmowy::EditAgreements()
{
    if (TFRXMLDataList *const list = ChooseAgreements())
        list->NewOrEdit();
}

// On paper

/// Printouts show what is in the database.
bool TEUmowy::GetPresentEnabled(TGUIPresentType type) const
{
    return TECommisionCard::GetPresentEnabled(type) && ((type != vptPrint && type != vptPreview) || !HasChanges());
}

void TEUmowy::DoPresent(int kind)
{
    TFRXMLDataList *const list = ChooseAgreements();
    if (FEvent.IsOffer() && list && list->Count() == 0)
        Present(TPrintKind(kind), NothingAgreed);
    else if (list)
        list->Present(TPrintKind(kind));
}

void TEUmowy::Present(TPrintKind kind, const TAgreement &agreement)
{
    PrintVersion(kind, FEvent.Pozycje.HasRecords() ? FVersion : FEvent.OfferVersion(), agreement);
}

void TEUmowy::PrintVersion(TPrintKind kind, int version, const TAgreement &agreement)
{
    const QString event = FEvent.GetKeyValue();
    RCRMPresentRep->PresentObject(
        TRCRMPresentRep::UsualScenario(event), event,
        QString("Wersja=%1;WersjaDok=%2;UseMapi=%3").arg(version).arg(agreement.Version).arg(int(MailsByProgram())), {},
        agreement.Packet, TPresentMode(PrintKindToReportMode(kind)));
}

void TEUmowy::PreviewVersion()
{
    TClientDataSetBrowseShell versions;
    versions.SetupShell(kmList, "L", "GUID");
    versions.DefaultSQL = {"SELECT L.GUID, CONCAT(O.Nazwisko, ' ', O.Imiona) AS NazwiskoImie, L.modify_date, "
                           "LEFT(L.bylo, 20) AS Wersja FROM crm_log L LEFT JOIN osoby O ON O.GUID = L.osobaguid "
                           "WHERE L.commissionguid = ? AND L.zmiana_dotyczy = ? ORDER BY L.modify_date DESC",
                           FEvent.GetKeyValue(), TRCRMPresentRep::SentEntry};
    versions.FieldDefs() = {Col("NazwiskoImie", "Wydrukował...", 30),
                            Col("modify_date", "Wydrukowano", 26).Format("ddd yyyy-mm-dd\" godz.\"hh:nn"),
                            Col("Wersja", "Wersja", 10)};
    versions.Reopen();
    if (!versions.HasRecords())
        return DBScreenApp->ShowWarning("Brak drukowanych wcześniej wersji!");
    QVariant key = versions.KeyValue();
    if (!DBGuiSupport::ChooseKeyInShell(&versions, key, "Wybierz wersję") || !versions.LocateKey(key))
        return;
    const QString text = versions["Wersja"]->AsString();
    static const QRegularExpression form("^(\\d{1,9})\\.(\\d+)$");
    const QRegularExpressionMatch parts = form.match(text);
    const auto agreement = !parts.hasMatch() ? std::optional<TAgreement>()
                           : parts.captured(2) == NothingAgreed.Version
                               ? NothingAgreed
                               : ReadAgreement(FEvent.GetKeyValue(), parts.captured(2));
    if (!agreement || parts.captured(1).toInt() > FEvent.OfferVersion())
        return DBScreenApp->ShowWarning(QString("Brak wersji wersji \"%1\"!").arg(text));
    PrintVersion(pkPreview, parts.captured(1).toInt(), *agreement);
}

// The form of what was agreed

void TEUmowy::InitRecord(TDataSet &record, bool isNew)
{
    const auto ofEvent = [this](const char *field) { return FEvent[field]->Value(); };
    const auto contact = [](int medium) {
        return SqlWork->GetValue({"SELECT PIM_Contact_Of(?, ?)", User->GetUserGUID(), medium});
    };
    const QString deadline = FEvent["DeadLine"]->AsDate().toString(Qt::ISODate);
    // The clerk who took the enquiry may stand before them.
    const auto addressee = [&] {
        return SqlWork->GetValue({"SELECT TRIM(CONCAT(O.Imiona, ' ', O.Nazwisko)) "
                                  "FROM crm_usr_links L JOIN osoby O ON O.GUID = L.osoba "
                                  "WHERE L.commisionGUID = ? AND L.poziom = ? "
                                  "AND (O.reprezentant = 0 OR O.Imiona <> '') " // else he only stands for the customer
                                  "ORDER BY L.KontrGUID = ? DESC, L.idn LIMIT 1",
                                  FEvent.KeyValue(), int(plClient), GetCommisionContractor(FEvent.GetKeyValue())});
    };
    record.Edit();
    // What nobody types here, as the event says it now
    for (const auto &[name, value] : {std::pair("Nr_Oferty", ofEvent("nrwewn")),
                                      {"Nr_Zlec", ofEvent("nrwewn")},
                                      {"TerminWaznosci", QVariant(FEvent["EndTime"]->AsDate())},
                                      {"DataZlec", QVariant(FEvent["Data"]->AsDate())}})
        if (TField *const field = record.FindField(name))
            field->SetValue(value);
    if (!isNew)
        return;
    const auto propose = [&](const char *name, const auto &value) {
        if (TField *const field = record.FindField(name); field && field->AsString().isEmpty())
            field->SetValue(QVariant(value()));
    };
    propose("Dotyczy", [this] { return RemarksOf(FEvent["Opis"]->AsString()); });
    // As far as the company has them: a bare number would stand on the paper.
    propose("Gwarancja", [] { return SqlWork->GetValue("SELECT idn FROM gwarancje WHERE idn = 1"); });
    propose("Typ_Dostawy", [] { return SqlWork->GetValue("SELECT idn FROM spedycje WHERE idn = 2"); });
    propose("TerminRealizacji", [&] { return deadline; });
    if (const TField *const issuer = record.FindField("Wystawil"); issuer && issuer->AsString().isEmpty()) {
        for (const auto &[name, medium] : {std::pair("Tel", 0), {"Fax", 1}, {"TelKom", 2}, {"EMail", 3}})
            propose(name, [&, medium = medium] { return contact(medium); });
        propose("Stanowisko", [] {
            return SqlWork->GetValue({"SELECT stanowisko FROM osoby WHERE GUID = ?", User->GetUserGUID()});
        });
        propose("Wystawil", [] { return User->GetFullName(); });
    }
    propose("Text_Ext1", [] { return "na zamówieniu prosimy powołać się na numer niniejszej oferty"; });
    propose("Text_Ext2",
            [] { return "w przypadku jakichkolwiek pytań prosimy o kontakt z osobą, która sporządziła ofertę"; });
    propose("Text_Ext3", [] { return "koniec oferty"; });
    propose("Platnosc",
            [&] { return FEvent.Oferta.HasRecords() ? FEvent.Oferta["PlatnoscStr"]->Value() : QVariant(""); });
    propose("AdresatOferty", addressee);
    propose("Termin_Zalacznik", [] { return "Zgodnie z harmonogramem w załączeniu"; });
    propose("Inwestor", [this] { return ContractorNames(); });
    propose("Nazwa_Inwestycji", [this] { return RemarksOf(FEvent["Opis"]->AsString()).left(255); });
}

void TEUmowy::ProvideLookup(TRepFieldPropsItem &field)
{
    const QHash<QString, const TLookupSql *> lists{{"cdsgwarancja", &Warranties},
                                                   {"cdsdostawa", &Lookups::Forwardings},
                                                   {"cdsplatnosc", &Lookups::PaymentMethods}};
    if (const TLookupSql *const list = lists.value(field.LookUpSource.toLower()))
        field.LookUpDataSet = TLookupList(*list).DataSet;
}
