#include "C_ZlecKontrakt.h"

#include "C_Controlling.h"
#include "crm/events/C_CommisionKinds.h"
#include "crm/events/C_Commisions.h"
#include "crm/links/C_CommisionLinks.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/numbering/D_NumDok.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

static const TSetting<TDecimal> LabourRate("Controlling", "Controlling_stawka_RBH", 0);

constexpr int CostOrderNumbering = 101; // the kind of documents whose mask and counter they have

TLookupList Lookups::Contracts()
{
    return TLookupSql("SELECT GUID, nr_zlecenia, LEFT(uwagi, 100) AS opis FROM zlec WHERE Rodzaj = 1", "GUID",
                      "nr_zlecenia;opis")
        .Searched("deleted = 0");
}

// Lists

TShellZlecPersist::TShellZlecPersist(const QString &alias)
{
    SetupShell(kmList, alias, "GUID");
    DeletedFieldName = "deleted";
    TimeFieldName = "alocaltime";
}

bool TShellZlecPersist::SetDeletedFlag(const QVariant &key, bool deleted)
{
    return SetCommisionDeleted((key.isValid() ? key : KeyValue()).toString(), deleted);
}

void TShellZlecPersist::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == PlaceId || place == AnyCommisionPlace)
        RefreshRowsByKeys(keys);
}

TShellZlec::TShellZlec() : TShellZlecPersist("z")
{
    DefaultSQL =
        "SELECT z.GUID, z.nr_zlecenia, z.konto_zlecenia, z.opis, z.stawka_godz, z.konto_przeciw, "
        "z.konto_zus_zlecenia, z.konto_zus_przeciw, z.analityka, z.typ, z.kontrakt, z.kontrguid, z.wzordekrRW, "
        "z.wzordekrPW, z.wzordekrZW, z.alocaltime, z.KontraktGUID, kr.nr_zlecenia AS nr_kontraktu, "
        "z.data_zamkniecia, k.Nazwa As Kontrahent_Nazwa, z.rodzaj, z.rodzaj_kosztu, z.case_GUID, z.info1, "
        "z.info2, z.info3, z.nieaktywne FROM zlec z LEFT JOIN kontrah k ON k.GUID = z.KontrGUID "
        "LEFT JOIN zlec kr ON kr.GUID = z.KontraktGUID WHERE z.Rodzaj <> 1";
    FieldDefs() = {Col("nr_zlecenia", "Nr zlecenia", 16),
                   Col("opis", "Opis zlecenia", 40),
                   Col("Kontrahent_Nazwa", "Kontrahent", 36),
                   Col("nr_kontraktu", "Nr kontraktu", 14),
                   Col("data_zamkniecia", "Data zamknięcia"),
                   Col("nieaktywne", "Nieaktywne").OneOf({"NIE", "TAK"}),
                   Col("konto_zlecenia", "Nr konta", 14).Hidden(),
                   Col("stawka_godz", "Stawka godz.").Format("##0.00").Needs(CostRights).Hidden(),
                   Col("konto_przeciw", "Nr konta przeciw.", 14).Hidden(),
                   Col("konto_zus_zlecenia", "Nr konta ZUS", 14).Hidden(),
                   Col("konto_zus_przeciw", "Nr konta ZUS - przec. ", 14).Hidden(),
                   Col("rodzaj_kosztu", "Rodzaj kosztu").Hidden()};
    DefineFilters("cdsZlec", {Filter("z.nr_zlecenia", "Numer").Flags({ffEqu, ffLike, ffLikeBegin})});
    GetDataSet()->SetIndexFieldNames("nr_zlecenia");
    SetOpenParam(zvActive, false);
}

TSqlText TShellZlec::PrepareFilteredSQL(const TSqlText &sql)
{
    const TSqlText filtered = TShellZlecPersist::PrepareFilteredSQL(sql);
    if (GetOpenParam() != zvActive)
        return filtered;
    return AddSQLWhere(filtered, "(ifnull(z.data_zamkniecia, '2999-01-01') > now() ) AND z.nieaktywne = 0");
}

TShellKontrakty::TShellKontrakty() : TShellZlecPersist("kr")
{
    DefaultSQL = "SELECT kr.*, Left(kr.uwagi, 250) As UwagiStr, k.Nazwa As Kontrahent_Nazwa FROM zlec kr "
                 "LEFT JOIN kontrah k ON k.GUID = kr.KontrGUID WHERE kr.Rodzaj = 1";
    FieldDefs() = {Col("nr_zlecenia", "Nr kontraktu", 16), Col("UwagiStr", "Opis", 50),
                   Col("Kontrahent_Nazwa", "Kontrahent", 40), Col("opis", "Opis kontraktu", 40).Hidden()};
    GetDataSet()->SetIndexFieldNames("nr_zlecenia");
}

// One record

TShellEZlecPersist::TShellEZlecPersist(const QString &alias, const QString &subjectField) : SubjectField(subjectField)
{
    SetupShell(kmRecord, alias, "GUID");
}

QVariant TShellEZlecPersist::NewKeyValue()
{
    return GetMasterShell() ? GetMasterShell()->KeyValue() : TDBAppShellModify::NewKeyValue();
}

/// The fields that the server gives to the row at once, as its event is saved first.
void TShellEZlecPersist::CreateExtraFields()
{
    TDBAppShellModify::CreateExtraFields();
    if (GetMasterShell())
        for (TField *const field : GetDataSet()->FieldList("nr_zlecenia;nazwa;" + SubjectField))
            field->SetProviderFlags(pfInUpdate);
}

/// A deleted order keeps its number, since it may come back. A locking read also sees what a colleague has saved since
/// this save began.
static bool HasOtherOrder(const QString &number, const QVariant &own)
{
    return SqlWork->GetIntegerValue(
        {"SELECT count(*) as ile FROM zlec WHERE nr_zlecenia = ? AND GUID <> ? FOR UPDATE", number, own});
}

void CheckOrderNumber(const QString &number, const QString &field, const QVariant &own)
{
    if (!number.isEmpty() && HasOtherOrder(number, own))
        throw EError(QString("Numer zlecenia \"%1\" już istnieje w bazie!").arg(number), field);
}

bool TShellEZlecPersist::IsNumberTaken(const QString &number) const
{
    return HasOtherOrder(number, KeyValue());
}

void TShellEZlecPersist::SettleNumber()
{
    LockCommisionTree();
    TField *const number = FieldByName("nr_zlecenia");
    if (!number->AsString().trimmed().isEmpty()) {
        if (IsFieldValueChanged(*GetDataSet(), "nr_zlecenia"))
            CheckOrderNumber(number->AsString(), number->FieldName(), KeyValue());
        return;
    }
    // Somebody may have typed a number that the counter reaches only now.
    QString drawn;
    do {
        const QString next = NumDokSupport->FormatNumber(CostOrderNumbering);
        if (next.isEmpty() || next == drawn)
            throw EError("Należy podać numer zlecenia!", "nr_zlecenia");
        drawn = next;
    } while (IsNumberTaken(drawn));
    EnterDrawnNumber(number, drawn);
    Post();
}

void TShellEZlecPersist::ApplyRecord()
{
    if (GetDataSet()->ChangeCount() > 0) {
        SettleNumber();
        // Printouts call it by its name, which is its subject until somebody gives it another.
        const TField *const subject = FieldByName(SubjectField);
        const QString name = FieldByName("nazwa")->AsString();
        EditIfNeeded();
        if (name.isEmpty() || name == subject->OldValue().toString().left(255))
            FieldByName("nazwa")->SetValue(subject->AsString().left(255));
        Post();
        if (GetDataSet()->UpdateStatus() == usInserted)
            CreateRepresentative(FieldByName("kontrguid")->AsString());
    }
    TDBAppShellModify::ApplyRecord();
}

void TShellEZlecPersist::ApplyEnded(bool ok)
{
    TDBAppShellModify::ApplyEnded(ok);
    if (ok && !GetMasterShell())
        CommisionsChanged({KeyValueAsString()});
}

QString AnalyticAccountOf(const QString &number)
{
    return number.size() > 5 ? number.left(5).insert(4, u'-') : QString();
}

TShellEZlec::TShellEZlec() : TShellEZlecPersist("z", "opis")
{
    DefaultSQL =
        "SELECT z.*, C.PodRodzaj FROM zlec z LEFT JOIN crm_commisions C ON C.GUID = z.GUID WHERE z.Rodzaj <> 1";
    LogId = siLogZlecen;
    const auto purchase = [this](TField *) { UpdatePurchaseCosts(); };
    const auto labour = [this](TField *) { UpdateLabourCharges(); };
    FieldDefs() = {Col("nr_zlecenia", "Nr zlecenia"),
                   Col("opis", "Opis zlecenia"),
                   Unseen("case_GUID").OnChange([this](TField *root) {
                       if (root->AsString() == GeneralWorkCase)
                           FieldByName("KontraktGUID")->SetValue("");
                   }),
                   Unseen("KontraktGUID").OnChange([this](TField *contract) {
                       if (!contract->AsString().isEmpty() && FieldByName("case_GUID")->AsString() == GeneralWorkCase)
                           FieldByName("case_GUID")->SetValue("");
                   }),
                   Unseen("p_materialy").OnChange(purchase),
                   Unseen("p_koszty_zakupu_proc").OnChange(purchase),
                   Unseen("p_robocizna").OnChange(labour),
                   Unseen("p_koszt_robocizny").OnChange(labour),
                   Unseen("p_ZUS_proc").OnChange(labour),
                   Unseen("p_ZFSS_proc").OnChange(labour),
                   Unseen("p_wycena_wg_kosztow").OnChange(labour)};
    FieldDefs().Protect(QString("stawka_godz p_materialy p_koszty_zakupu p_koszt_robocizny p_ZUS p_ZUS_wg_kosztow "
                                "p_ZFSS p_ZFSS_wg_kosztow p_obrobka_obca p_podroze_sluzb p_uslugi_trans p_uslugi_obce "
                                "p_clo p_kooperacja p_uslugi_spaw p_obrobka_mech p_odbiory p_ubezpieczenia "
                                "p_cena_sprzedazy wsk_marzy_wyk wsk_marzy_odch")
                            .split(u' '),
                        CostRights);
}

/// Amounts, sides and accounts begin as the table has them.
void TShellEZlec::NewRecordHook()
{
    GetDataSet()->SetFieldValues("Rodzaj;rodzaj_kosztu;nieaktywne;opis", QVariantList{0, 0, 0, "(brak)"});
}

void TShellEZlec::UpdatePurchaseCosts()
{
    const TDecimal costs =
        PurchaseCosts(FieldByName("p_materialy")->AsDecimal(), FieldByName("p_koszty_zakupu_proc")->AsDecimal());
    FieldByName("p_koszty_zakupu")->SetValue(QVariant::fromValue(costs));
}

void TShellEZlec::UpdateLabourCharges()
{
    const TPlannedLabour labour{.ByCost = FieldByName("p_wycena_wg_kosztow")->AsBoolean(),
                                .Hours = FieldByName("p_robocizna")->AsDecimal(),
                                .HourlyRate = LabourRate(),
                                .Cost = FieldByName("p_koszt_robocizny")->AsDecimal()};
    for (const QString name : {"p_ZUS", "p_ZFSS"}) {
        const TLabourCharge charge = LabourCharge(labour, FieldByName(name + "_proc")->AsDecimal());
        FieldByName(name)->SetValue(QVariant::fromValue(charge.ByHours));
        FieldByName(name + "_wg_kosztow")->SetValue(QVariant::fromValue(charge.ByCost));
    }
}

void TShellEZlec::CompleteAccounting()
{
    constexpr int ofCase = 2;
    TField *const contract = FieldByName("KontraktGUID"), *const root = FieldByName("case_GUID");
    EditIfNeeded();
    if (FieldByName("rodzaj_kosztu")->AsInteger() == ofCase) {
        if (contract->AsString().isEmpty())
            contract->SetValue(root->AsString());
        if (root->AsString().isEmpty())
            root->SetValue(contract->AsString());
    }
    if (TField *const account = FieldByName("analityka"); account->AsString().isEmpty())
        account->SetValue(AnalyticAccountOf(FieldByName("nr_zlecenia")->AsString()));
    Post();
}

/// The event of an order stands under its contract, or under the case of general work.
static QString ParentOfOrder(const QVariant &contract, const QVariant &root)
{
    return contract.toString().isEmpty() && root.toString() == GeneralWorkCase ? root.toString() : contract.toString();
}

bool TShellEZlec::MovesItsEvent() const
{
    const TField &contract = *FieldByName("KontraktGUID"), &root = *FieldByName("case_GUID");
    return HasRecords() && GetDataSet()->UpdateStatus() == usModified &&
           ParentOfOrder(contract.OldValue(), root.OldValue()) != ParentOfOrder(contract.Value(), root.Value());
}

/// Somebody else's contract is seldom meant.
bool TShellEZlec::CanApply()
{
    PostIfEditing();
    const auto *const event = qobject_cast<const TDBAppShellModify *>(GetMasterShell());
    QString other;
    if (HasRecords() && (event ? event->Interactive : Interactive) &&
        (IsFieldValueChanged(*GetDataSet(), "KontraktGUID") || IsFieldValueChanged(*GetDataSet(), "kontrguid")))
        other = SqlWork->GetStringValue(
            {"SELECT k.Nazwa FROM zlec z JOIN kontrah k ON k.GUID = z.kontrguid WHERE z.GUID = ? AND ? NOT IN ('', k.GUID)",
             FieldByName("KontraktGUID")->Value(), FieldByName("kontrguid")->AsString()});
    if (!other.isEmpty() &&
        !DBScreenApp->AskYesNo("To kontrakt innego kontrahenta: " + other + ".\nCzy mimo to zapisać zlecenie?", false))
        return RefuseFor("KontraktGUID");
    return TShellEZlecPersist::CanApply();
}

void TShellEZlec::ApplyRecord()
{
    if (GetDataSet()->ChangeCount() > 0) {
        SettleNumber();
        CompleteAccounting();
    }
    const bool moves = MovesItsEvent();
    TShellEZlecPersist::ApplyRecord();
    if (moves)
        MoveCommisionLink(KeyValueAsString(),
                          ParentOfOrder(FieldByName("KontraktGUID")->Value(), FieldByName("case_GUID")->Value()));
}

TShellEKontrakty::TShellEKontrakty() : TShellEZlecPersist("kr", "uwagi")
{
    DefaultSQL = "SELECT kr.* FROM zlec kr WHERE kr.Rodzaj = 1";
    LogId = siKontrakty;
    FieldDefs() = {Col("nr_zlecenia", "Nr kontraktu"), Col("uwagi", "Opis")};
}

void TShellEKontrakty::NewRecordHook()
{
    FieldByName("Rodzaj")->SetValue(1);
}
