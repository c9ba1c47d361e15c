#include "C_NgPoSprzed.h"

#include "documents/buffer/C_BufferCalls.h"
#include "documents/buffer/C_BufferSave.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/returns/C_Zwroty.h"
#include "documents/stock/D_OperDelta.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/props/JClasses.h"
#include "platform/data/TDataSetProvider.h"
#include "shell/places/SysIds.h"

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

/// A digest of all that stock and sums follow from, as the server has it now.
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
    const bool unchanged = IsNew() || StoredFingerprint() == FFingerprint;
    if (!unchanged)
        DBScreenApp->ShowError(ChangedByOthers);
    return unchanged;
}

bool TINgPoCOMSprzed::CanApply()
{
    if (!TINgPoCOMDokumenty::CanApply() || !CheckUnchangedByOthers())
        return false;
    Positions.CompleteAllPositions();
    RemoveEmptyPositions(*GetNgDataSet(), *GetPoDataSet());
    Positions.SyncDepositPositions();
    RecalcHeaderTotals();
    CompleteHeader();
    // The paper that left with the goods tells another quantity.
    if (const QString changed = Interactive ? Positions.ChangedQuantities() : QString();
        !changed.isEmpty() &&
        !DBScreenApp->AskYesNo("Zmieni się też ilość na dokumencie magazynowym i stan magazynu:\n" + changed +
                                   "\nCzy tak zapisać?",
                               false))
        return false;
    return PassesServersChecks(Interactive ? "Calosc" : "") &&
           (!Interactive || (AcceptsStock(true) && AcceptsContractor()));
}

/// The server gets a copy of the stored document, and of the delivery notes that an invoice changes.
TSqlText TINgPoCOMSprzed::LendCalls() const
{
    const QString guid = GetHeaderGUID();
    TSqlText calls("CALL Opng_E_init('LEND', ?, '', '', ''); ", guid);
    for (const QString &note : Positions.ChangedDocuments())
        calls += TSqlText("CALL Opng_E_init('LEND', ?, '', ?, ''); ", note, guid);
    return calls;
}

/// The document is lent to the server, which says by the rules of its own editor what stands against it, and keeps
/// nothing.
bool TINgPoCOMSprzed::PassesServersChecks(const QString &about)
{
    const QString guid = GetHeaderGUID();
    QString refused;
    const bool accepted = AcceptChecks(
        TryBuffer(LendCalls() + UnsentRows(*GetNgDataSet(), "opng_e", "opng") + Positions.UnsentToBuffer() +
                  VatTable.Rows() + TSqlText("; CALL opng_E_Let('CheckBeforeApply', ?, ?, '')", guid, about)),
        guid, Interactive, FAgreed, refused);
    if (Interactive && !refused.isEmpty())
        throw RefusalAt(refused, *GetPoDataSet());
    return accepted;
}

/// What has changed is written to the server's copies, and they are saved there: one set of rules moves the stock,
/// checks and numbers, whichever editor the document was typed in.
void TINgPoCOMSprzed::ApplyRecord()
{
    const QString guid = GetHeaderGUID();
    const bool isNew = IsNew();
    FPositionsChanged = Positions.GetChangeCount() > 0;
    // Many short statements: none of them is slow enough to bring up the window by itself.
    if (Interactive && Positions.GetChangeCount() > 200) {
        DBScreenApp->ProgressWait("Zapis na serwerze");
        DBScreenApp->ProgressText("Zapisywanie zmian na serwerze");
        TSaveScope::AfterEnd([] { DBScreenApp->ProgressEnd(); });
    }
    // Its goods are locked now, so that nobody can put it on an invoice or correct it behind this save.
    ChangeBuffer(LendCalls() + TSqlText("CALL opng_E_Let('Lock', ?, '', '')", guid));
    if (!IsNew() && StoredFingerprint() != FFingerprint)
        throw EError(ChangedByOthers);
    if (IsInvoiceFromWZ())
        Positions.CheckAttached();
    {
        TDataSetProvider &header = *GetNgDataSet()->Provider();
        header.SetTableName("opng_e");
        ApplyDetailsWithMaster = false;
        const auto back = qScopeGuard([&] { header.SetTableName({}), ApplyDetailsWithMaster = true; });
        TINgPoCOM::ApplyRecord();
    }
    LendRows(*GetPoDataSet(), Positions.UnsentToBuffer());
    VatTable.SendRows();
    SqlWork->ExecSQL({"CALL opng_E_Let('Apply', ?, ?, '1')", guid, FAgreed});
    if (FChanges)
        FChanges->CheckStillTrue();
    if (isNew && Kind().Kind == dkZwrot)
        TShellZwroty::StrikeOut(guid);
    if (isNew && Interactive)
        HoldToLimits(guid);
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
        if (const QStringList notes = Positions.AttachedDocuments();
            !notes.isEmpty()) // their profit is the invoice's now
            TPlaces::Broadcast(RECORDSCHANGED, int(siSprzedaz), QVariantList(notes.begin(), notes.end()));
    }
    TINgPoCOMDokumenty::AfterApplyChanges();
    if (LastApplyOK() && Interactive && FPositionsChanged)
        AskPurchasePriceUpdate(*GetNgDataSet());
}

bool TINgPoCOMSprzed::ComputeStockDelta()
{
    Positions.CompleteAllPositions();
    return PassesServersChecks("Stan") && AcceptsStock(false);
}

/// The server's checks have left what there is too little of.
bool TINgPoCOMSprzed::AcceptsStock(bool saves)
{
    if (AcceptShortages(*GetPoDataSet()) && AcceptMoves(GetHeaderGUID(), saves))
        return true;
    RecalcHeaderTotals();
    return false;
}

bool TINgPoCOMSprzed::CheckWarehouses() const
{
    const int source = FieldByName("zmagazynu")->AsInteger(), target = FieldByName("domagazynu")->AsInteger();
    const bool transfer = Kind().StockDir == sdTransfer;
    QString refusal;
    if (IsTradeOrWarehouse(Kind()) && (transfer ? source == 0 || target == 0 : source == 0 && target == 0))
        refusal = "Magazyny nie zostały zdeklarowane!";
    else if (transfer)
        refusal = TransferRefusal(source, target);
    DBScreenApp->ShowMessage(refusal);
    return refusal.isEmpty();
}

bool TINgPoCOMSprzed::AcceptsContractor() const
{
    const TOwed before = IsNew() ? TOwed()
                                 : TOwed{FieldByName("brutto")->OldValue().value<TDecimal>(),
                                         FieldByName("KontrGUID")->OldValue().toString()};
    return AcceptContractor(*GetNgDataSet(), before, Positions.AttachedDocuments(), Positions.IssuesMore());
}

void TINgPoCOMSprzed::CompleteHeader()
{
    if (!IsInvoiceFromWZ())
        Positions.RenumberLp();
    UpdatePositionCounts();
    PostIfEditing();
}

// Totals

void TINgPoCOMSprzed::RecalcHeaderTotals()
{
    if (ReadOnly())
        return;
    if (HasPositions(Kind())) {
        if (IsInvoiceFromWZ())
            Positions.PriceReturned();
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
        if (issuing && Positions[field]->AsInteger() != warehouse) {
            Positions.Set("GUID_dostawy", "");
            Positions.SetIfThere("termin_waznosci", QVariant());
        }
        Positions.Set(field, warehouse);
    });
}

bool HasCorrectedPositions(const QString &document)
{
    return SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM oppo o STRAIGHT_JOIN v_korekty_pozycji k "
                                     "ON k.guidkorpo = o.GUID AND k.idnoperfin <> o.idnoperfin WHERE o.idnoperfin = ?)",
                                     document});
}
