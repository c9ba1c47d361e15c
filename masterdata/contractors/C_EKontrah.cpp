#include "C_EKontrah.h"

#include "C_AccountRights.h"
#include "C_Kontrahent.h"
#include "C_Nip24.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/Identifiers.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/D_98_Decl.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/SysIds.h"
#include "shell/start/TOwnerApp.h"

static const TSetting<bool> NewContractorIsOfOwnGroup("Kontrah", "Inicjuj_grupe_upr_kontrah", true);
static const TSetting<int> DefaultPayment("OPNGINFOPATH", "Kontrahent domyslny sposob platnosci", 1);
static const TSetting<int> NewContractorIsCustomer("OPNGINFOPATH", "Kontrahent domyslnie jest odbiorca", 1);
static const TSetting<int> NewContractorIsInactive("OPNGINFOPATH", "Kontrahent domyslnie jest nieaktywny", 0);
static const TSetting<int> NewContractorsBank("Kontrah", "Domyslny_bank_dla_nowego_kontrahenta", 0);
static const TSetting<TDecimal> SmallestTransfer("Kontrah", "Minimalna_kwota_przelewu", 0);
static const TSetting<bool> RefusesTwinContractors("Kontrahent", "kontr_blokada_powtorzenia_symbolu", false);
static const TSetting<bool> RefreshesLastContact("OPNGINFOPATH", "Aktualizuj ostkontakt przed wejsciem", false);
/// 1 refuses a contractor without contacts, more only warns.
static const TSetting<int> ContactsCheck("", "sprawdzaj_kontakty_kontrah", 0);
static const TSetting<QString> ContactsThatCount("", "sprawdzaj_kontakty_kontrah_rodzaj", "rodzaj = 0");

QString BareNip(const QString &nip)
{
    static const QRegularExpression leftOut("[\\s-]|^\\s*PL(?=[\\s\\d-]+$)", QRegularExpression::CaseInsensitiveOption);
    return QString(nip).remove(leftOut);
}

std::optional<TDecimal> MarginOf(const TDecimal &profit, const TDecimal &turnover)
{
    if (turnover.IsZero())
        return {};
    return (profit * TDecimal(100)).DividedBy(turnover, 2);
}

/// Typed without its dash it wouldn't be found in the register of places. Other countries have codes of five digits,
/// too.
static void SetZipCode(TField *code, const QString &text)
{
    static const QRegularExpression digits("^\\d{5}$");
    const bool isPolish = (*code->DataSet())["IsoCountryCode"]->AsString() == u"PL" && text.contains(digits);
    code->SetValue(isPolish ? PolishZipCode(text) : text);
}

/// The country is typed behind the codes.
static void FitZipCodes(TField *country)
{
    static const QRegularExpression polish("^(\\d{2})-(\\d{3})$");
    for (const char *const name : {"zipcode", "W_ZipCode", "skrytka_kod_pocztowy"}) {
        TField *const code = (*country->DataSet())[name];
        SetZipCode(code, code->AsString().replace(polish, "\\1\\2"));
    }
}

TShlEKontrah::TShlEKontrah()
{
    SetupShell(kmRecord, "K", "GUID");
    CheckByRules(GetDataSet(), "K_");
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    FieldDefs() = {
        Col("nazwa", "Nazwa").OnGetText([](TField *field, QString &text, bool display) {
            text = display && field->AsString().isEmpty() ? "(nowy kontrahent)" : field->AsString();
        }),
        Col("ilosc_kopii", "Liczba kopii").OnGetText([](TField *field, QString &text, bool display) {
            const int copies = field->AsInteger();
            text = !display || copies > 0 ? field->AsString() : copies == 0 ? "Domyślna" : "Nie drukuj";
        }),
        Col("AdresKor", "Adres koresp.").Size(200).Calculated(ftString),
        Col("Marza_90", "Marża 90").Size(30).Calculated(ftString),
        Col("Marza_365", "Marża 365").Size(30).Calculated(ftString),
        Col("rabat", "Rabat").Rule("rabat <= 100", DiscountTooHigh),
        Col("doc_datawaznosci", "Dokumenty ważne do").OnSetText(SetPlannedDay),
        Col("data_waznosci_upowaznienia", "Upoważnienie ważne do").OnSetText(SetPlannedDay),
        Col("data_waznosci_umowy_do", "Data zakończ. umowy").OnSetText(SetEndOf("data_waznosci_umowy")),
        Col("zipcode", "Kod pocztowy").OnSetText(SetZipCode),
        Col("W_ZipCode", "Kod pocztowy").OnSetText(SetZipCode),
        Col("skrytka_kod_pocztowy", "Kod pocztowy").OnSetText(SetZipCode),
        Col("IsoCountryCode", "Kraj").OnChange(FitZipCodes),
        Unseen("passwd"),
        Unseen("IsSeen"),
        OtherColumns(),
    };
    FieldDefs()["passwd"].ExtOptions.NeverVisible = true;
    FieldDefs().Protect({"kredyt", "kredyt_tymczasowy", "limitUbezpieczyciela1", "limitUbezpieczyciela2", "faktoring",
                         "obrot_90", "obrot_365", "obrot_ost_365"},
                        TurnoverRights);
    FieldDefs().Protect({"bankkonto"}, AccountRights);
    FieldDefs().Protect({"zysk_90", "zysk_365", "Marza_90", "Marza_365"}, TurnoverProfitRights);
}

TSqlText TShlEKontrah::GetDefaultSQL()
{
    return "SELECT K.*, IFNULL(I.druk_KP_z_WZ_FV, 0) AS druk_KP_z_WZ_FV, IFNULL(I.kor_interval, 0) AS kor_interval, (" +
           VisibleContractors("K") + ") AS IsSeen FROM kontrah K LEFT JOIN kelt_kontrah_info I ON I.KontrGUID = K.GUID";
}

void TShlEKontrah::BeforeOpenForKey(const QVariant &key)
{
    TDBAppShellModify::BeforeOpenForKey(key);
    FDiscountsOf.clear();
    if (OpenMode() == omEdit && RefreshesLastContact())
        SqlWork->ExecSQL({"CALL kelt_kontrahInfos('UaktualnijOstatniKontakt', ?, '', '')", key});
}

bool TShlEKontrah::IsNew() const
{
    return GetDataSet()->State() == dsInsert || GetDataSet()->UpdateStatus() == usInserted;
}

void TShlEKontrah::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const QDate today = QDate::currentDate();
    const bool ownGroup = NewContractorIsOfOwnGroup();
    const std::pair<const char *, QVariant> values[] = {
        {"zalozona", today},
        {"ostkontakt", today},
        {"data_waznosci_umowy", today},
        {"podzialnip", 2},
        {"oddzial", OwnerApp.BranchNo},
        {"klasacenowa", qMax(1, DefaultPriceClass())},
        {"klasarabatowa", 0},
        {"seryjnyzm", 0},
        {"WydrukWZpostac", 0},
        {"druk_KP_z_WZ_FV", 0},
        {"kor_interval", 0},
        {"TypSymbolow", 0},
        {"sposplat", DefaultPayment()},
        {"odbiorca", NewContractorSupplies ? 0 : NewContractorIsCustomer()},
        {"dostawca", int(NewContractorSupplies)},
        {"status", NewContractorIsInactive()},
        {"uzasadnienie_blokady", "(brak)"},
        {"zatrudnienie", "?"},
        {"nr_umowy", "."},
        {"odpowiada", User->GetLogin()},
        {"vat", 1},
        {"rodzaj2", 1},
        {"lang_id", "pl"},
        {"IsoCountryCode", "PL"},
        {"ugrpGUID", ownGroup && !User->GetGroupGUID().isEmpty() ? User->GetGroupGUID() : "ALL"},
        {"DomyslnyBank", NewContractorsBank()},
        {"limit_min_przelew", QVariant::fromValue(SmallestTransfer())},
    };
    for (const auto &[field, value] : values)
        FieldByName(QString::fromLatin1(field))->SetValue(value);
}

bool TShlEKontrah::BeginCopy(bool withDiscounts)
{
    const QString original = KeyValueAsString();
    TClientDataSet model;
    CloneFieldStructure(GetDataSet(), &model);
    model.CreateDataSet();
    CopyCurrentRecord(GetDataSet(), &model, {}, true);
    if (!OpenForKeyWithDetails({}, omNew))
        return false;
    // Not what tells one contractor from another, nor what he has done so far.
    CopyCurrentRecord(
        &model, GetDataSet(),
        "GUID;idn;zalozona;nip;regon;kontofk;kontofk2;platnikGUID;passwd;validvat_date;localtime;obrot_365;obrot_90;"
        "zysk_365;zysk_90;obrot_ost_365;liczba_wizyt_365;liczba_wizyt_90;opozn_sr365;opozn_sr90");
    if (withDiscounts)
        FDiscountsOf = original;
    return true;
}

void TShlEKontrah::FindVoivodeship()
{
    const int found = VoivodeshipOf(FieldByName("NazwaMiasta")->AsString(), FieldByName("zipcode")->AsString());
    if (found <= 0)
        return;
    EditIfNeeded();
    FieldByName("wojewodztwo")->SetValue(found);
}

void TShlEKontrah::CalcFieldsHook()
{
    TDBAppShellModify::CalcFieldsHook();
    QStringList address;
    for (const TField *const part : GetDataSet()->FieldList("W_ulica;W_ZipCode;W_NazwaMiasta"))
        address += part->AsString();
    FieldByName("AdresKor")->SetValue(address.join(u' ').simplified());
    for (const QString days : {"90", "365"}) {
        const auto margin =
            MarginOf(FieldByName("zysk_" + days)->AsDecimal(), FieldByName("obrot_" + days)->AsDecimal());
        FieldByName("Marza_" + days)->SetValue(margin ? margin->ToString().replace(u'.', u',') + " %" : QString());
    }
}

void TShlEKontrah::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    TField *const nip = FieldByName("nip");
    nip->SetValue(BareNip(nip->AsString()));
    // Who has no other payer pays himself.
    if (TField *const payer = FieldByName("platnikGUID"); payer->AsString().isEmpty())
        payer->SetValue(KeyValue());
}

bool TShlEKontrah::IsOwnRecord()
{
    return IsUsersOwn(FieldByName("odpowiada")->AsString());
}

// Others like him

struct TShlEKontrah::TTwin
{
    QString Trait, Finding; // the columns that are equal, and how the user is told
    QString Symbol, Name, Town, Group;
    bool IsSeen;
};

/// The first one for each thing that the company has compared.
QList<TShlEKontrah::TTwin> TShlEKontrah::FindTwins() const
{
    static const struct
    {
        TSetting<bool> IsChecked;
        const char *Finding;
        const char *Columns;
    } traits[] = {
        {{"Kontrahent", "kontola_powtorzenia_NIPu", true}, "Istnieje kontrahent o podanym numerze NIP \"%1\"", "nip"},
        {{"Kontrahent", "kontola_powtorzenia_symbolu", true}, "Istnieje kontrahent o podanym symbolu \"%1\"", "Symbol"},
        {{"Kontrahent", "kontola_powtorzenia_nazwy", true}, "Istnieje kontrahent o podanej nazwie: \"%1\"", "nazwa"},
        {{"Kontrahent", "kontola_powtorzenia_adresu", true},
         "Istnieje kontrahent o podanym adresie:  \"%1\"",
         "ulica;zipcode;NazwaMiasta"},
    };
    QList<TSqlText> questions;
    for (const auto &trait : traits) {
        const QString columns = QString::fromLatin1(trait.Columns);
        TSqlText same;
        QStringList texts;
        for (const QString &column : columns.split(u';')) {
            texts += FieldByName(column)->AsString();
            same += column == u"nip" ? TSqlText(" AND _Bare_Nip(K.nip) = _Bare_Nip(?)", texts.last())
                                     : " AND " + TSqlText::Name("K." + column) + TSqlText(" = ?", texts.last());
        }
        // A town alone is no address, and a sign or two stand for "no number".
        if (!trait.IsChecked() || texts.first().size() <= (columns == u"nip" ? 2 : 0))
            continue;
        questions += TSqlText("(SELECT ?, ?, K.Symbol, K.nazwa, K.NazwaMiasta, O.Nazwisko, (", columns,
                              QString::fromUtf8(trait.Finding).arg(texts.join(u' ').simplified())) +
                     VisibleContractors("K") +
                     TSqlText(") AS seen FROM kontrah K LEFT JOIN osoby O ON O.GUID = K.ugrpGUID "
                              "WHERE K.GUID <> ? AND K.deleted = 0",
                              KeyValue()) +
                     same + " ORDER BY seen DESC LIMIT 1)";
    }
    if (questions.isEmpty())
        return {};
    QList<TTwin> twins;
    const auto rows = SqlWork->GetConnection()->Select(TSqlText::Joined(questions, " UNION ALL "));
    for (const TSqlResult::TRow row : rows->Rows()) {
        const auto text = [&](int column) { return rows->Value(row, column).toString(); };
        twins += {text(0), text(1), text(2), text(3), text(4), text(5), rows->Value(row, 6).toBool()};
    }
    return twins;
}

QStringList TShlEKontrah::FindSimilar() const
{
    QStringList lines;
    for (const TTwin &twin : FindTwins())
        if (twin.IsSeen)
            lines += QString("%1 (%2)").arg(twin.Symbol, QString(twin.Name + " " + twin.Town).trimmed());
    lines.removeDuplicates();
    return lines;
}

QString TShlEKontrah::FindDeletedTwin() const
{
    return SqlWork->GetStringValue(TSqlText("SELECT K.GUID "
                                            "FROM kontrah K "
                                            "WHERE _Bare_Nip(K.nip) = _Bare_Nip(?) AND K.nip <> '' "
                                            "AND K.deleted <> 0 AND K.GUID <> ? AND (",
                                            FieldByName("nip")->AsString(), KeyValue()) +
                                   VisibleContractors("K") + ") LIMIT 1");
}

// Saving

/// About a contractor whom he may not see the user learns only the group, whose members he can ask.
bool TShlEKontrah::CheckDuplicates()
{
    QStringList lines, groups;
    const QList<TTwin> twins = FindTwins();
    for (const TTwin &twin : twins) {
        QString finding = twin.Finding;
        if (twin.IsSeen)
            finding += QString("\nDane kontrahenta\nSymbol: %1\nNazwa: %2").arg(twin.Symbol, twin.Name);
        if (twin.Trait == u"Symbol" && RefusesTwinContractors()) {
            DBScreenApp->ShowMessage(finding + " - brak pozwolenia na zapis!");
            return RefuseFor("Symbol");
        }
        lines += finding;
        if (!twin.Group.isEmpty() && !groups.contains(twin.Group))
            groups += twin.Group;
    }
    if (!groups.isEmpty())
        lines += "\nGrupa uprawnionych: " + groups.join(", ");
    return lines.isEmpty() || DBScreenApp->AskYesNo(lines.join(u'\n') + "\nCzy mimo to zapisać dane?", false) ||
           RefuseFor(twins.first().Trait.section(u';', 0, 0));
}

bool TShlEKontrah::CheckContacts()
{
    if (!ChecksContacts || ContactsCheck() <= 0 || !Kontakty.IsActive())
        return true;
    TClientDataSet counted;
    counted.CloneCursor(Kontakty.GetDataSet(), true);
    counted.SetFilter(ContactsThatCount());
    counted.SetFiltered(true);
    if (!counted.IsEmpty())
        return true;
    DBScreenApp->ShowError("Brak uzupełnionych kontaktów");
    return ContactsCheck() > 1;
}

bool TShlEKontrah::CanApply()
{
    if (!TDBAppShellModify::CanApply())
        return false;
    return !HasRecords() || GetChangeCount() == 0 ||
           (CheckContacts() && (GetDataSet()->ChangeCount() == 0 || CheckDuplicates()));
}

void TShlEKontrah::ApplyRecord()
{
    const bool changed = HasRecords() && GetDataSet()->ChangeCount() > 0, isNew = changed && IsNew();
    const auto differs = [this](const char *name) {
        const TField &field = *FieldByName(name);
        return field.AsInteger() != field.OldValue().toInt();
    };
    const bool otherInfo = changed && (differs("druk_KP_z_WZ_FV") || differs("kor_interval"));
    TDBAppShellModify::ApplyRecord();
    if (isNew && !FDiscountsOf.isEmpty())
        SqlWork->ExecSQL({"CALL _Contractor_Copy_Discounts(?, ?)", FDiscountsOf, KeyValue()});
    if (changed)
        SqlWork->ExecSQL(
            {"CALL kelt_kontrah_info_tools('refresh.zam.kontrah.zam_interval', ?, '', '', '', '')", KeyValue()});
    if (otherInfo) // the row is there by now
        SqlWork->ExecSQL({"UPDATE kelt_kontrah_info SET druk_KP_z_WZ_FV = ?, kor_interval = ? WHERE KontrGUID = ?",
                          FieldByName("druk_KP_z_WZ_FV")->AsInteger(), FieldByName("kor_interval")->AsInteger(),
                          KeyValue()});
    if (changed && !FieldByName("data_waznosci_umowy")->IsNull())
        D98_Decl->NumberField(*FieldByName("nr_umowy"), "kontrah", dkUmowa);
}

// The service that knows companies

QString TShlEKontrah::AskedNip() const
{
    const QString nip = BareNip(FieldByName("nip")->AsString());
    if (nip.size() <= 1)
        throw EError("Brak Nip-u!");
    return nip;
}

static EError IncompleteAnswer()
{
    return EError("Problem z połączeniem się z serwerem.\nOdpowiedź jest niepełna; karta pozostaje bez zmian.");
}

void TShlEKontrah::FillFromRegister()
{
    const auto answer = AskCompanyService(RegisterAddress(), AskedNip());
    if (!answer)
        return;
    const auto entry = ReadRegisterEntry(*answer);
    if (!entry)
        throw IncompleteAnswer();
    constexpr int longestSymbol = 38;
    EditIfNeeded();
    for (const auto &[name, text] : {std::pair("nazwa", entry->Name),
                                     {"Symbol", entry->Symbol.left(longestSymbol)},
                                     {"zipcode", entry->ZipCode},
                                     {"NazwaMiasta", entry->Town},
                                     {"ulica", entry->Street}})
        if (TField *const field = FieldByName(name); !text.isEmpty())
            field->SetValue(text.left(field->Size()));
    FindVoivodeship();
}

void TShlEKontrah::FetchFullRegisterData()
{
    if (IsNew() || GetDataSet()->Modified() || GetChangeCount() > 0)
        return DBScreenApp->ShowWarning(
            "Przed pobraniem danych z serwera, zapisz lub anuluj dokonane wcześniej zmiany.");
    const auto answer = AskCompanyService(FullRegisterAddress(), AskedNip());
    if (!answer)
        return;
    constexpr int longestEmptyAnswer = 38;
    if (answer->size() <= longestEmptyAnswer)
        throw IncompleteAnswer();
    CancelIfEditing();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        {"CALL kontrah_nip24_tools('CLIENT.NIP.PUT.NIP24.amd.ADR', '', '', ?, '', ?)", KeyValue(), *answer});
    save.Commit();
    RefreshRecord();
    TPlaces::Broadcast(RECORDSCHANGED, int(siKontrahent), QVariantList{KeyValue()});
}

void TShlEKontrah::VerifyVatPayer()
{
    const auto status = AskVatStatus(AskedNip());
    if (!status)
        return;
    EditIfNeeded();
    GetDataSet()->SetFieldValues("vat;validvat_date", QVariantList{int(status->IsPayer), QDate::currentDate()});
    constexpr int checked = 300;
    EventLog->WriteText(siKontrahent, checked, status->Report.join("; "), "kontrah", KeyValueAsString());
    DBScreenApp->ShowMessage(status->Report.join(u'\n'));
}
