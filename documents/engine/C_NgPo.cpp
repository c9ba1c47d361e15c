#include "C_NgPo.h"

#include "C_DocTexts.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/header/C_HeaderRules.h"
#include "documents/header/C_HeaderTexts.h"
#include "documents/settlement/C_Settling.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Dates.h"
#include "framework/props/IUser.h"
#include "masterdata/currencies/C_ExchangeRates.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/settings/C_OPNGInfo.h"

static const TSetting<int> DefaultSymbolType("OPNGINFOPATH", "Domyslny typ symbolow towarowych", 0);
static const TSetting<bool> SalesStartFromGross("E_Sprzedaz", "Przeliczenie_B_N", false);
static const TSetting<bool> WarnsOfOnlyServices("E_Sprzedaz", "Ostrzegac_gdy_tylko_uslugi", false);

const QString &TMadeOfSame::Ask(const TSqlText &question)
{
    Question = question;
    return Answer = SqlWork->GetStringValue(question);
}

static QString MadeSince(const TMadeOfSame &made)
{
    if (made.Question.IsEmpty())
        return {};
    QStringList since = SqlWork->GetStringValue(made.Question).split(", ", Qt::SkipEmptyParts);
    since.removeIf([known = made.Answer.split(", ")](const QString &number) { return known.contains(number); });
    return since.join(", ");
}

static const char MadeElsewhere[] = "To samo jest już na dokumencie, który w tym czasie wystawiono na innym "
                                    "stanowisku: %1.\n";

void TMadeOfSame::AskAgain() const
{
    if (const QString since = MadeSince(*this); !since.isEmpty())
        throw EError(QString(MadeElsewhere).arg(since) +
                     "Jeśli ten dokument mimo to jest potrzebny, zapisz go ponownie.");
}

/// Whoever has changed his own by what the colleague has made may go on with it.
static bool AcceptsMadeSince(TMadeOfSame &made)
{
    const QString since = MadeSince(made);
    if (since.isEmpty())
        return true;
    if (!DBScreenApp->AskYesNo(QString(MadeElsewhere).arg(since) + "Czy mimo to zapisać dokument?", false))
        return false;
    made.Answer += ", " + since;
    return true;
}

TINgPoCOM::TINgPoCOM()
{
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
}

bool TINgPoCOM::ActivateByState(TOpenMode mode, const QVariant &key)
{
    IDocumentSource *const source = std::exchange(FSource, nullptr);
    CloseAll();
    if (mode != omNew && key.toString().isEmpty())
        return false;
    QScopeGuard close([this] { CloseAll(); });
    SetReadOnly(false);
    SymbolType = DefaultSymbolType();
    // Before it is read, so that what is read stays true.
    const bool locked = mode == omEdit && FLock.Take(GetMainTableName(), key.toString());
    if (!OpenForKey(key, mode))
        return false;
    if (!HasRecords()) {
        DBScreenApp->ShowWarning("Tego dokumentu już nie ma: ktoś go usunął.");
        return false;
    }
    if (!CheckCanEdit(locked))
        return false;
    ProtectAmounts(*GetDataSet(), Kind());
    for (TDBAppShellModify *const detail : OnlyBegins ? QList<TDBAppShellModify *>() : Details()) {
        detail->OpenForKey({}, omEdit);
        detail->SetReadOnly(ReadOnly());
    }
    if (const TClientDataSet *const positions = GetPoDataSet(); positions && !positions->IsEmpty())
        SymbolType = positions->ValueAt(positions->RecordCount() - 1, (*positions)["TypSymbolow"]).toInt();
    Kontrah = {};
    // Into one that may only be looked at nothing is taken over. The user was told.
    if (!AfterActivate() || (source && (ReadOnly() || !source->FillDocument(mode, *this))))
        return false;
    FMadeOfSame = source && mode == omNew ? source->MadeOfSame : TMadeOfSame();
    close.dismiss();
    return true;
}

bool TINgPoCOM::CheckCanEdit(bool locked)
{
    const TOpenMode mode = OpenMode();
    const TRightOperation operation = mode == omNew ? roNew : mode == omEdit ? roEdit : roOther;
    TRecordAccess access = AccessByRights(Kind().Kind, operation, [this] { return IsOwnRecord(); });
    FWarnedOfClosedPeriod = false;
    if (access == raFull && mode == omEdit)
        access = AccessToDocument(*GetDataSet(), &FWarnedOfClosedPeriod);
    if (access == raRefused)
        return false;
    SetReadOnly(access == raReadOnly || operation == roOther);
    if (ReadOnly()) {
        FLock.Release();
    } else if (OnlyBegins) {
        return true;
    } else if (mode == omNew ? !FLock.Take(GetMainTableName(), GetHeaderGUID()) : !locked) {
        ShowDocumentInUse(TDocumentLock::Holder(GetMainTableName(), GetHeaderGUID()));
        return false;
    }
    return true;
}

bool TINgPoCOM::IsOwnRecord()
{
    return IsUsersOwn(FieldByName("idnuser")->AsString());
}

bool TINgPoCOM::CanApply()
{
    // A right that an administrator has lent may have ended since the document was opened.
    if (!TShlOperacje::CanApply() || !CheckKindRight(Kind().Kind, roNew) ||
        !CheckBoundaryDate(*GetDataSet(), FWarnedOfClosedPeriod) ||
        (IsNew() && Interactive && !AcceptsMadeSince(FMadeOfSame)))
        return false;
    const TField &rate = *FieldByName("kurs");
    if (Interactive && (IsNew() || rate.Value() != rate.OldValue()) && !AcceptsTypedRate(*GetDataSet()))
        return RefuseFor("kurs");
    if (FLock.Renew())
        return true;
    ShowDocumentInUse(TDocumentLock::Holder(GetMainTableName(), GetHeaderGUID()));
    return false;
}

/// A correction names whom its document names. Positions wait until their goods are locked.
void TINgPoCOM::AddNamed()
{
    if (!IsCorrection())
        TClientDataSetBrowseShell::AddNamed();
}

void TINgPoCOM::ApplyRecord()
{
    if (IsNew())
        FMadeOfSame.AskAgain();
    TShlOperacje::ApplyRecord();
}

bool TINgPoCOM::CheckPermission(TAccessKind kind, const QVariant &, TDBAppShellModify &, TOpenMode)
{
    if (kind == acClose)
        FLock.Release();
    return true;
}

bool TINgPoCOM::IsForeignCurrency() const
{
    return HasCurrency(Kind()) && FieldByName("Waluta")->AsInteger() > 1;
}

bool TINgPoCOM::IsCorrection() const
{
    return Kind().Group != dgOrders && IsCorrectionDocument(*GetDataSet());
}

bool TINgPoCOM::IsInvoiceFromWZ() const
{
    const TField *const flag = FindField("fvrudowz");
    return flag && flag->AsInteger() != 0;
}

static bool StartsFromGross(const TDocKindRec &kind)
{
    return (OPNGInfo.DrukarkaFiskalna() && kind.Retail) ||
           (SalesStartFromGross() && (kind.Group == dgSales || kind.Kind == dkWZ)) || OPNGInfo.CenyBruttoWCenniku();
}

void TINgPoCOM::NewRecord()
{
    const QVariantList ofKind = SqlWork->GetRowValues(
        {"SELECT IF(?, wzordekr_a, wzordekr), RodzajDowodu, lang_id FROM operdoc WHERE rodzaj = ?", int(NewDoc.FromWZ),
         NewDoc.Kind});
    const std::pair<const char *, QVariant> values[]{
        {"rodzaj", NewDoc.Kind},
        {"rodzaj_typ", NewDoc.KindType},
        {"wzordekr", NewDoc.WzorDekr.isEmpty() ? ofKind.value(0) : NewDoc.WzorDekr},
        {"RodzajDowodu", NewDoc.RodzajDowodu.isEmpty() ? ofKind.value(1) : NewDoc.RodzajDowodu},
        {"lang_id", ofKind.value(2)},
        {"kolumnaKPR", DocKinds(NewDoc.Kind).KPR},
        {"Tymczasowa", NewDoc.Temporary.value_or(DefaultTemporaryOfKind(NewDoc.Kind))},
        {"Przeliczenie_B_N", int(StartsFromGross(DocKinds(NewDoc.Kind)))},
        {"ugrpGUID", User->GetGroupGUID().isEmpty() ? "ALL" : User->GetGroupGUID()}};
    for (const auto &[field, value] : values)
        SetIfThere(field, value);
    for (int column = 0; column < 5; ++column)
        Set(QString("KatCol%1").arg(column), -1);
}

TPositionChecks TINgPoCOM::CheckPositions(TPositionChecks checks)
{
    if (!HasPositions(Kind()) || !GetPoShell() || !GetPoShell()->IsActive())
        return {};
    const TPositionChecks failed = GetPoShell()->CheckPositionFlags(checks);
    QStringList lines;
    if (failed & pcOnlyServices && WarnsOfOnlyServices())
        lines += "Pozycje dokumentu zawierają wyłącznie usługi";
    if (failed & pcNoPositions)
        lines += "Brak pozycji w dokumencie";
    if (failed & pcAllZero)
        lines += "Wszystkie pozycje w dokumencie mają ilość zerową";
    if (!lines.isEmpty())
        DBScreenApp->ShowWarning("UWAGA\nOstrzeżenie dotyczy pozycji dokumentu:\n" + lines.join('\n'));
    return failed;
}

int TINgPoCOM::CountZeroQuantityWithDelivery() const
{
    int count = 0;
    if (const TShlPo *const row = GetPoShell(); row && row->IsActive())
        row->ReadEachPosition(
            [&] { count += (*row)["ilosc"]->AsDecimal() == 0 && (*row)["iloscdo"]->AsDecimal() != 0; });
    return count;
}

void TINgPoCOM::UpdatePositionCounts()
{
    const int count = GetPoDataSet()->RecordCount();
    Set("ilepoz", count);
    if (const TField *const realised = FindField("ilepozzreal"))
        Set("ilepozzreal", std::min(realised->AsInteger(), count));
}

void TINgPoCOM::ReadSaved()
{
    QStringList drawn;
    for (const char *const name : {"nrdokfin", "nrdokmag", "nrdokkas", "nrwewn", "nrzamw"})
        if (const TField *const number = FindField(name); number && number->AsString().isEmpty())
            drawn += name;
    RefreshRecord();
    TSaveScope::AfterRollback(*SqlWork->GetConnection(), [drawn, rows = QPointer(GetDataSet())] {
        if (rows && rows->Active())
            for (const QString &name : drawn)
                rows->MarkRow(name, "");
    });
}

// Documents

TINgPoCOMDokumenty::TINgPoCOMDokumenty()
{
    SetupShell(kmRecord, "N", "GUID");
    DefaultSQL = "SELECT N.*, ABS(N.CRozliczoneWal) AS CRozliczoneWalAbs FROM opng N";
    OnChange("rozrachunek", [this](TField *) { GuardSettlementSwitch(*this); });
}

void TINgPoCOMDokumenty::NewRecord()
{
    TINgPoCOM::NewRecord();
    const TDocKindRec &kind = Kind();
    const std::pair<const char *, QVariant> values[]{
        {"idnuser", User->GetLogin()},
        {"CreatorGUID", User->GetUserGUID()},
        {"Create_At", QDateTime::currentDateTime()},
        {"grupaoper", int(kind.Group)},
        {"RV_Id", kind.VatRegister},
        {"rozrachunek", int(kind.SettlementKind != seNone)},
        {"zmagazynu", NewDoc.SourceWarehouse},
        {"domagazynu", NewDoc.TargetWarehouse},
        {"fvrudowz", int(NewDoc.FromWZ)},
        {"nrkasy", NewDoc.CashDesk},
        {"rodzaj2", int(dkFaktura)},
        {"kontrklasacenowa", 1},
        {"dotyczy", kind.Kind == dkFaktura ? OPNGInfo.PoleDotyczyNaFV() : ""},
        {"nrwewn", kind.Kind == dkZakupKancelarii ? "KANCELARIA" : ""}};
    for (const auto &[field, value] : values)
        Set(field, value);
    for (TField *const field : GetDataSet()->FieldList("ilepoz;deleted;rozliczone;zaplacono;brutto;netto;vat;status;"
                                                       "idn_tab_kurs;transza_zamow;split_payment;paragon_printed"))
        field->SetValue(0);
    InitHeaderDates();
    InitHeaderRate();
}

void TINgPoCOMDokumenty::InitHeaderDates()
{
    const QDate day = NewDoc.Date.isValid() ? NewDoc.Date : QDate::currentDate();
    for (TField *const date : GetDataSet()->FieldList("datawaluty;datawystaw;datasprzed;datawplywu;dataplatnosci"))
        date->SetValue(day);
    if (Kind().Taxed && !(IsPurchase(Kind()) && PurchasesStartWithoutVatDate()))
        Set("data_vat", day);
    SetExpectedPaymentDate(*GetDataSet(), "datawplywu");
}

void TINgPoCOMDokumenty::InitHeaderRate()
{
    TDecimal rate = NewDoc.Rate == 0 ? 1 : NewDoc.Rate;
    if (NewDoc.Currency != 0 && rate == 1) {
        const QDate day = FieldByName("datawystaw")->AsDate();
        rate = GetExchangeRateBefore(NewDoc.Currency, 0, day);
        Set("tabela_kursow", GetRateTableNumberBefore(NewDoc.Currency, 0, day));
        Set("datawaluty", GetRateDateBefore(NewDoc.Currency, 0, day));
    }
    Set("Waluta", NewDoc.Currency);
    Set("Waluta_rozliczen", NewDoc.Currency);
    Set("kurs", rate);
    Set("kurs_rozliczen", rate);
}

bool TINgPoCOMDokumenty::AfterActivate()
{
    // Only now, with the positions open: much follows from the contractor.
    if (OpenMode() == omNew && !NewDoc.KontrGUID.isEmpty())
        Set("KontrGUID", NewDoc.KontrGUID);
    return Kontrah.ContractorAccepted;
}

void TINgPoCOMDokumenty::BeforePostHook()
{
    TINgPoCOM::BeforePostHook();
    for (TField *const date : GetDataSet()->FieldList("datawystaw;datasprzed;datawplywu"))
        SetTodayIfEmpty(date);
}

void TINgPoCOMDokumenty::ApplyRecord()
{
    if (const TField &day = *FieldByName("datawystaw"); !IsNew() && day.OldValue() != day.Value())
        HoldSettled(GetHeaderGUID());
    TINgPoCOM::ApplyRecord();
    RecomputeSettled(GetHeaderGUID());
}

// What is only shown

void TINgPoCOMDokumenty::CreateExtraFields()
{
    FCurrencies = Lookups::Currencies;
    FWarehouses = Lookups::Warehouses;
    for (const char *const name :
         {"WalutaSymbol", "PlatneDo", "KursDnia", "LabelInfo1", "LabelInfo2", "LabelInfo3", "LabelInfo4", "LabelInfo5"})
        AddCalcField(name, ftString);
    FieldByName("gruparozrach")->OnGetText = GrupaRozracGetText;
    FieldByName("kontrupowaznienie")->OnGetText = AuthorisationText;
    LeaveToServer(
        "LockFlag;ewidenc;netto_bez_zaliczki;CRozliczone;CRozliczoneWal;nierozliczony;datarozliczenia;localtime");
    TINgPoCOM::CreateExtraFields();
}

QString TINgPoCOMDokumenty::GetRateText() const
{
    if (!IsForeignCurrency())
        return {};
    return QString(IsExportKind(Kind().Kind) ? "%1 (rate: %2)" : "%1 (kurs: %2)")
        .arg(FieldByName("WalutaSymbol")->AsString(), FieldByName("kurs")->DisplayText());
}

void TINgPoCOMDokumenty::CalcFieldsHook()
{
    const TDataSet &row = *GetDataSet();
    const int source = row["zmagazynu"]->AsInteger(), target = row["domagazynu"]->AsInteger();
    const QString currency = LookupText(FCurrencies, row["Waluta"]->AsInteger());
    const TField &due = *row["dataplatnosci"];
    row["WalutaSymbol"]->SetValue(currency);
    row["PlatneDo"]->SetValue(
        IsExportKind(Kind().Kind) || due.IsNull() ? due.Text() : "płatne do " + FormatDatePolish(due.AsDate()));
    row["KursDnia"]->SetValue(
        QString("Kurs %1 z dnia %2: %3").arg(currency, row["datawaluty"]->Text(), row["kurs"]->DisplayText()));
    row["LabelInfo1"]->SetValue(DocumentInfoText(row));
    row["LabelInfo2"]->SetValue(WarehouseFlowText(Kind(), {source, LookupText(FWarehouses, source)},
                                                  {target, LookupText(FWarehouses, target)}));
    row["LabelInfo3"]->SetValue(row["idn"]->AsInteger() > 0 ? QString("Id: %1.").arg(row["idn"]->AsInteger())
                                                            : "Id: ?");
    row["LabelInfo4"]->SetValue(ContractorInfoText(row));
    row["LabelInfo5"]->SetValue(GetRateText());
}
