#include "C_NgPoSprzed.h"

#include "documents/buffer/C_BufferCalls.h"
#include "documents/buffer/C_BufferSave.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/returns/C_Zwroty.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/data/TDataSetProvider.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> BuysForNothing("OPNGINFOPATH\\Ceny_i_Rabaty", "Akceptuj ceny zerowe dok.zakupu", false);
static const TSetting<bool> SellsForNothing("OPNGINFOPATH\\Ceny_i_Rabaty", "Akceptuj ceny zerowe dok.sprzed", false);

TINgPoCOMSprzed::TINgPoCOMSprzed()
{
    PlaceId = LogId = siSprzedaz;
    WriteChangeLog = true;
    CheckByRules(GetNgDataSet(), "O_n_");
    CheckByRules(GetPoDataSet(), "O_p_", GetNgDataSet());
    VatTable.AttachVatDataSets(GetNgDataSet(), GetPoDataSet());
}

bool TINgPoCOMSprzed::AfterActivate()
{
    if (OnlyBegins)
        return CheckWarehouses() && TINgPoCOMDokumenty::AfterActivate();
    VatTable.FollowsPositions = HasPositions(Kind());
    ReadChanges();
    VatTable.LoadFromHeader();
    FFingerprint = IsNew() || ReadOnly() ? QString() : StoredFingerprint();
    return CheckWarehouses() && TINgPoCOMDokumenty::AfterActivate();
}

void TINgPoCOMSprzed::ReadChanges()
{
    FChanges.reset();
    if (FieldByName("KorektaGUID")->AsString().isEmpty() || !HasPositions(Kind()))
        return;
    FChanges = std::make_unique<TShellKorektaPo>(*this);
    FChanges->ReadCorrected();
    VatTable.ChangesDataSet = FChanges->GetDataSet();
    VatTable.Corrected = FChanges->Corrected();
}

void TINgPoCOMSprzed::BeginCorrection()
{
    ReadChanges();
    if (FChanges)
        FChanges->AddMissingPositions();
}

void TINgPoCOMSprzed::CancelChanges()
{
    TINgPoCOMDokumenty::CancelChanges();
    if (!HasRecords())
        return;
    VatTable.LoadFromHeader();
    if (FChanges)
        FChanges->MergeDifferences();
}

// The save

static const char ChangedByOthers[] = "Ten dokument zmieniono w tym czasie w innym oknie lub na innym stanowisku.\n"
                                      "Zamknij go bez zapisywania i otwórz ponownie.";

static bool RefuseSave(const QString &why)
{
    DBScreenApp->ShowError(why);
    return false;
}

/// Of all that stock and sums follow from, as the server has it now.
QString TINgPoCOMSprzed::StoredFingerprint() const
{
    return SqlWork->GetStringValue(
        {"SELECT CONCAT_WS(' ', N.deleted, N.zaksiegowana, N.paragon_printed, N.Tymczasowa, N.zmagazynu, N.domagazynu, "
         "N.datawplywu, "
         "N.Waluta, N.kurs, N.netto, N.vat, N.brutto, (SELECT SUM(CRC32(CONCAT_WS(' ', P.GUID, P.idntowr, P.rodzaj, "
         "P.ilosc, "
         "P.zmagazynu, P.domagazynu, P.wartnet, P.IdnVat, P.GUID_dostawy, P.GUIDzm, P.IdnWZ))) "
         "FROM oppo P WHERE P.idnoper = N.GUID)) FROM opng N WHERE N.GUID = ?",
         GetHeaderGUID()});
}

/// The lock does not keep out a second window of this workstation, nor others while the connection was lost. Stock
/// moves by differences to what was read, so a save over theirs would leave it wrong for good.
bool TINgPoCOMSprzed::CheckUnchangedByOthers() const
{
    return IsNew() || StoredFingerprint() == FFingerprint || RefuseSave(ChangedByOthers);
}

bool TINgPoCOMSprzed::CanApply()
{
    if (!TINgPoCOMDokumenty::CanApply() || !CheckUnchangedByOthers() || !CheckWarehouses())
        return false;
    Positions.CompleteAllPositions();
    RemoveEmptyPositions(*GetNgDataSet(), *GetPoDataSet());
    Positions.SyncDepositPositions();
    RecalcHeaderTotals();
    CompleteHeader();
    return CheckHeader() && CheckPositionValues() && CheckNotesOpen() && CheckLimits() && ComputeStockDelta();
}

/// Positions of delivery notes stay with them: they are written, and move their stock, before the invoice is summed.
void TINgPoCOMSprzed::PrepareAttached(const QStringList &notes)
{
    QList<TSqlText> places;
    for (const QString &note : notes)
        places += {"CALL Opng_E_init('HOLD', ?, '', '', '')", note};
    if (!places.isEmpty())
        ChangeBuffer(TSqlText::Joined(places, "; "));
    // Many short statements: none of them is slow enough to bring up the window by itself.
    if (Interactive && Positions.GetChangeCount() > 200) {
        DBScreenApp->ProgressWait("Zapis na serwerze");
        DBScreenApp->ProgressText("Zapisywanie zmian na serwerze");
        TSaveScope::AfterEnd([] { DBScreenApp->ProgressEnd(); });
    }
    FStockDelta->Write();
    // Its goods are locked now, so that nobody can put it on an invoice or correct it behind this save.
    CheckFingerprint();
    Positions.CheckNotCorrected();
    Positions.CheckAttached();
}

void TINgPoCOMSprzed::CheckFingerprint() const
{
    if (!IsNew() && StoredFingerprint() != FFingerprint)
        throw EError(ChangedByOthers);
}

/// What has changed is written to the server's copy of the document, and that is saved there: one set of rules moves
/// its stock, checks it and numbers it, whichever editor it was typed in.
void TINgPoCOMSprzed::ApplyRecord()
{
    const QString guid = GetHeaderGUID();
    const QStringList invoiced = Positions.ChangedDocuments();
    const bool takesReturns = IsNew() && Kind().Kind == dkZwrot;
    if (IsInvoiceFromWZ())
        PrepareAttached(invoiced);
    else
        CheckFingerprint();
    SqlWork->ExecSQL({"CALL Opng_E_init('LEND', ?, '', '', '')", guid});
    {
        TDataSetProvider &header = *GetNgDataSet()->Provider();
        header.SetTableName("opng_e");
        ApplyDetailsWithMaster = IsInvoiceFromWZ();
        const auto back = qScopeGuard([&] { header.SetTableName({}), ApplyDetailsWithMaster = true; });
        TINgPoCOM::ApplyRecord();
    }
    if (!IsInvoiceFromWZ())
        LendRows(*GetPoDataSet(), "oppo_e", "oppo");
    VatTable.SendRows();
    SqlWork->ExecSQL({"CALL opng_E_Let('Apply', ?, '', '1')", guid});
    if (FChanges)
        FChanges->CheckStillTrue(); // its goods are locked now
    for (const QString &note : invoiced)
        SqlWork->ExecSQL({"CALL opng_E_Let('SumNote', ?, '', '')", note});
    if (takesReturns)
        TShellZwroty::StrikeOut(guid);
}

void TINgPoCOMSprzed::AfterApplyChanges()
{
    if (LastApplyOK()) {
        if (FieldByName("idn")->AsInteger() <= 0) // the buffer has no numbers to give
            GetNgDataSet()->MarkRow("idn", SqlWork->GetValue({"SELECT idn FROM opng WHERE GUID = ?", KeyValue()}));
        ReadSaved();
        VatTable.LoadFromHeader();
        ReadChanges();
        FFingerprint = StoredFingerprint();
    }
    TINgPoCOMDokumenty::AfterApplyChanges();
    if (LastApplyOK() && Interactive && FStockDelta && FStockDelta->HasChanges())
        AskPurchasePriceUpdate(*GetNgDataSet());
    FStockDelta.reset();
}

bool TINgPoCOMSprzed::ComputeStockDelta()
{
    Positions.CompleteAllPositions();
    if (FStockDelta.emplace(*GetNgDataSet(), *GetPoDataSet()).CheckDocumentGoods(Interactive))
        return true;
    RecalcHeaderTotals();
    return false;
}

bool TINgPoCOMSprzed::CheckWarehouses() const
{
    const int source = FieldByName("zmagazynu")->AsInteger(), target = FieldByName("domagazynu")->AsInteger();
    const bool transfer = Kind().StockDir == sdTransfer;
    if (IsTradeOrWarehouse(Kind()) && (transfer ? source == 0 || target == 0 : source == 0 && target == 0)) {
        DBScreenApp->ShowMessage("Magazyny nie zostały zdeklarowane!");
        return false;
    }
    return !transfer || CheckTransferWarehouses(source, target);
}

/// Its fields and numbers, by the rules of the server's own editor.
bool TINgPoCOMSprzed::CheckHeader()
{
    const QString guid = GetHeaderGUID();
    return AcceptChecks(TryBuffer(TSqlText("CALL Opng_E_init('LEND', ?, '', 'Naglowek', ''); ", guid) +
                                  UnsentRows(*GetNgDataSet(), "opng_e", "opng") + VatTable.Rows() +
                                  TSqlText("; CALL opng_E_Let('CheckBeforeApply', ?, 'Naglowek', '')", guid)),
                        guid, Interactive);
}

static bool AcceptsZeroPrices(const TDocKindRec &kind)
{
    if (kind.SubType == dtCorrection || kind.SubType == dtStockTaking || kind.Kind == dkMM)
        return true;
    if (kind.Group == dgPurchases || kind.IsOneOf({dkPZ, dkMinusPZ}))
        return BuysForNothing();
    return (kind.Group == dgSales || kind.Kind == dkWZ) && SellsForNothing();
}

bool TINgPoCOMSprzed::CheckPositionValues()
{
    if (!AcceptsZeroPrices(Kind()) && Pozycje().CheckZeroPrices())
        return false;
    if (const QString refusal = Positions.FindWrongSign(); !refusal.isEmpty())
        return RefuseSave(refusal);
    if (Positions.ChangesInvoicedPosition())
        return RefuseSave("Pozycji dok. mag. zafakturowanej nie można edytować");
    if (const TField &gross = *FieldByName("brutto");
        IsInvoiceFromWZ() && gross.AsDecimal() < 0 && (IsNew() || gross.OldValue().value<TDecimal>() >= 0))
        return RefuseSave("Zwroty na tej fakturze są warte więcej niż dostawy.\nDołącz do niej dostawy albo skoryguj "
                          "fakturę, na której towar był sprzedany.");
    if (IsNew() && Kind().Group == dgSales && !IsInvoiceFromWZ() &&
        (!Positions.HasRecords() || (FieldByName("brutto")->AsDecimal() == 0 && !IsCorrection())))
        return RefuseSave("Nie można zapisywać dokumentu sprzedaży nie posiadającego pozycji!");
    if (Interactive && IsNew() && FChanges && FChanges->LeavesAll() &&
        !DBScreenApp->AskYesNo("Ta korekta nie zmienia żadnej pozycji.\nCzy mimo to ją zapisać?", false))
        return false;
    if (Interactive && Pozycje().DutyDeviationTooLarge())
        DBScreenApp->ShowMessage("Odchylenie wartości cła w pozycjach od wartości cła deklarowanego jest zbyt duże!");
    return true;
}

/// Only a document that adds to what somebody owes.
bool TINgPoCOMSprzed::CheckLimits()
{
    const TField &gross = *FieldByName("brutto"), &contractor = *FieldByName("KontrGUID");
    const bool grows = IsNew() || gross.AsDecimal() > gross.OldValue().value<TDecimal>() ||
                       contractor.Value() != contractor.OldValue();
    return !Interactive || !grows ||
           CheckLimitsOfDocument(*GetNgDataSet(), Positions.AttachedDocuments(), Positions.IssuesMore());
}

/// Other quantities on an invoice, and other values of what was bought, are those of its delivery notes, with their
/// days and statuses.
bool TINgPoCOMSprzed::CheckNotesOpen() const
{
    bool warned = false;
    const QStringList moved = Positions.ChangedDocuments(true);
    return std::ranges::all_of(moved, [&](const QString &note) {
        const auto header = SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", note});
        return CheckBoundaryDate(*header, warned) &&
               (DSlowniki->IsStatusEditable("OperStatus", (*header)["status"]->Value()) ||
                RefuseSave(QString("Dokument magazynowy %1 ma status, który nie pozwala już zmienić jego pozycji.")
                               .arg((*header)["nrdokmag"]->AsString())));
    });
}

void TINgPoCOMSprzed::CompleteHeader()
{
    if (!IsInvoiceFromWZ())
        Positions.RenumberLp();
    Positions.UpdateGtuCodes();
    UpdatePositionCounts();
    if (HasPositions(Kind()))
        Set("waga", Positions.HasRecords() ? GetPoDataSet()->Aggregate("Sum(waga)") : 0);
    PostIfEditing();
}

// Totals

void TINgPoCOMSprzed::RecalcHeaderTotals()
{
    if (ReadOnly())
        return;
    if (HasPositions(Kind())) {
        Positions.CompleteAllPositions();
        Pozycje().SpreadPurchaseCosts();
    }
    VatTable.RecalcFromPositions(Interactive);
}

// What editors ask of it

void TINgPoCOMSprzed::ChangeWarehouse(bool issuing)
{
    QVariant warehouse = FieldByName(issuing ? "zmagazynu" : "domagazynu")->Value();
    if (warehouse.toInt() != 0 && TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn "))
        SetWarehouse(issuing, warehouse.toInt());
}

void TINgPoCOMSprzed::SetWarehouse(bool issuing, int warehouse)
{
    const QString field = issuing ? "zmagazynu" : "domagazynu";
    CheckNewWarehouse(*GetDataSet(), issuing, warehouse);
    Set(field, warehouse);
    if (IsInvoiceFromWZ())
        return;
    Positions.ForEachPosition([&] {
        // The delivery that it named lies in the former one.
        if (issuing && Positions[field]->AsInteger() != warehouse)
            Positions.Set("GUID_dostawy", "");
        Positions.Set(field, warehouse);
    });
}

bool HasCorrectedPositions(const QString &document)
{
    return SqlWork->GetIntegerValue(
        {"SELECT EXISTS (SELECT 1 FROM oppo o STRAIGHT_JOIN oppo k FORCE INDEX (guidkorpo) "
         "ON k.guidkorpo = o.GUID WHERE k.rodzaj NOT IN (64, 65, 66, 70) AND o.idnoperfin = ?)",
         document});
}
