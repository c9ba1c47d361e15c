#include "C_OpngE.h"

#include <QScopedValueRollback>

#include "E_NiedoboryDlg.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/stock/D_OperDelta.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "framework/props/TSetting.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

namespace {

struct TServerMessage
{
    QString Text, How, Effect;

    bool Refuses() const { return Effect == u"Stop" || Effect == u"ReadOnly"; }
    /// A question is answered, and true otherwise.
    bool Show(bool defaultYes = true) const
    {
        if (How == u"Ask")
            return DBScreenApp->AskYesNo(Text, defaultYes);
        if (How == u"Msg")
            DBScreenApp->ShowInfo(Text);
        else if (How == u"Warning")
            DBScreenApp->ShowWarning(Text);
        else if (How == u"Error")
            DBScreenApp->ShowError(Text);
        return true;
    }
};

QList<TServerMessage> ReadMessages(const TSqlText &call)
{
    QList<TServerMessage> messages;
    TSaveScope save(*SqlWork->GetConnection()); // to be asked may change the buffer
    for (const auto rows = SqlWork->OpenQuery(call); !rows->Eof(); rows->Next())
        messages += {(*rows)["msg"]->AsString(), (*rows)["MsgDlg"]->AsString(), (*rows)["Effect"]->AsString()};
    save.Commit();
    return messages;
}

QList<TServerMessage> WaitingMessages(const QString &document, const char *event)
{
    return ReadMessages({"CALL _ng_e_rec_msg_select('', ?, ?, '')", document, event});
}

void Init(const QString &action, const QString &document, const QString &values = {}, const QString &corrected = {})
{
    TShellOpngE::Change({"CALL Opng_E_init(?, ?, ?, ?, ?)", action, document, User->GetUserGUID(), values, corrected});
}

/// The buffer's rows become the document in one save.
void SaveBuffer(const QString &document)
{
    TSaveScope save(*SqlWork->GetConnection());
    TShellOpngE::Let("Apply", document, {}, "1");
    if (EventLog)
        EventLog->WriteText(siSprzedaz, 5, "Zapis dokumentu", "opng", document);
    save.Commit();
}

/// Positions that are to go or to come before a save; true when there were some.
bool CompletePositions(const QString &document)
{
    bool changed = false;
    for (const TServerMessage &message :
         ReadMessages({"CALL opng_E_Let('CheckBeforeApply', ?, 'PozycjeZerowe', '1')", document}))
        if (message.How == u"Ask" && message.Show(!message.Effect.startsWith(u"Delete"))) {
            TShellOpngE::Let(message.Effect, document);
            changed = true;
        }
    return changed;
}

bool PassesChecks(const QString &document)
{
    bool allowed = true;
    for (const TServerMessage &message : ReadMessages({"CALL opng_E_Let('CheckBeforeApply', ?, '', '1')", document}))
        if (message.How != u"Ask" || allowed)
            allowed = message.Show() && allowed && (message.How == u"Ask" || message.Effect != u"Stop");
    return allowed;
}

/// Whether there is a shortage that the company or the clerk does not accept. Silent: it is only shown.
bool IsBlockedByShortage(const QString &document, bool silent, bool &repair)
{
    TShellOpngE::Change(
        {"CALL oper_Delta_Tools('OP.Check.`oppo_e`.`oppo`.Before.Apply', ?, '', '', '', '', '')", document});
    const auto rows =
        SqlWork->OpenClientDataSet("CALL oper_Delta_Tools('OP.delta.Check.SELECT.Braki', '', '', '', '', '', '')");
    if (rows->IsEmpty())
        return false;
    const bool blocks = (*rows)["Blokuj"]->AsInteger() != 0;
    if (blocks)
        DBScreenApp->ShowWarning("Stwierdzono niedobory\nDokument nie może być zapisany");
    else if (!silent)
        DBScreenApp->ShowInfo("Stwierdzono niedobory");
    const bool agreed = ShowShortagesDialog(*rows, silent) || silent;
    repair = agreed && !silent && blocks;
    return blocks || !agreed;
}

bool IsBlockedOnItsDay()
{
    int level = StockOnDateMode();
    if (level < 1)
        return false;
    QString text = SqlWork->GetStringValue(
        "CALL oper_Delta_Tools('OP.delta.Check.SELECT.Braki.Na.Dzien', '', 'Get.Msg', '', '', '', '')");
    if (text.isEmpty())
        return false;
    for (const auto &[prefix, means] : {std::pair("ERROR", 2), {"ALERT", 1}})
        if (text.startsWith(prefix))
            level = means, text.remove(0, 5);
    DBScreenApp->ShowStrings("Uwaga", text.split('\n'));
    return level != 1 || !DBScreenApp->AskYesNo("Istnieją braki na dzień! Czy mimo to zapisać?", false);
}

/// The same checks as when its clerk saves it. False leaves the buffer to be edited.
bool SaveLeftOver(const QString &document)
{
    Init("EDIT", document);
    bool repair = false;
    if (IsBlockedByShortage(document, true, repair) || IsBlockedOnItsDay())
        return false;
    CompletePositions(document);
    if (!PassesChecks(document))
        return false;
    const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM opng_e WHERE GUID = ?", document});
    if (header->IsEmpty() || !TShellOpngE::HasItsContractor(*header) || !TShellOpngE::IsWithinLimits(*header))
        return false;
    try {
        SaveBuffer(document);
        return true;
    } catch (const EDatabaseError &error) {
        DBScreenApp->ShowError(error.Message());
        return false;
    }
}

} // namespace

TShellOpngE::TShellOpngE() : FRecord(SqlWork->NewClientDataSet())
{
    SetupShell(kmRecord, "n", "GUID");
    DefaultSQL = "SELECT n.*, _varText(_ExtFlags('GET.Content', n.ExtFlags_Inf, 'Err', '', '')) AS c_valid_err, "
                 "_varText(_ExtFlags('GET.Content', n.ExtFlags_Inf, 'War', '', '')) AS c_valid_msg, "
                 "ABS(CRozliczoneWal) AS CRozliczoneWalAbs, w.Symbol AS WalutaSymbol "
                 "FROM opng_e n LEFT JOIN waluty w ON w.IDN = n.Waluta";
    connect(GetDataSet(), &TDataSet::BeforeEdit, this, [this] {
        if (std::exchange(FIsStale, false))
            GetDataSet()->RefreshRecord();
    });
    OnChange("KontrGUID", [this](TField *) { FKontrah.KontrGUIDChange(*GetDataSet(), false); });
}

TShellOpngE::~TShellOpngE() = default;

// Calls

bool TShellOpngE::InitBuffer(const QString &document, const QString &mode, const QString &values,
                             const QString &corrected)
{
    Init("Check.before.handle", document);
    bool isTaken = false;
    if (const auto messages = WaitingMessages(document, "handle.init"); !messages.isEmpty()) {
        const TServerMessage &message = messages.first();
        if (message.How != u"Ask") {
            message.Show();
            if (message.Refuses())
                return true;
        } else if (!message.Show()) {
            // Nobody could open the document any more while the changes are neither saved nor given up.
            if (message.Effect == u"Clear" ||
                !DBScreenApp->AskYesNo("Czy usunąć te zmiany i otworzyć dokument bez nich?", false))
                return true;
            Let("Clear", document, {}, "1");
        } else if (message.Effect == u"Clear") {
            Let("Clear", document, {}, "1");
        } else if (message.Effect == u"Stop") {
            isTaken = true;
            SaveLeftOver(document);
        }
    }
    if (!isTaken)
        Init(mode, document, values, corrected);
    const auto messages = WaitingMessages(document, "handle.init");
    if (messages.isEmpty())
        return false;
    if (messages.first().How != u"Ask")
        messages.first().Show();
    return messages.first().Refuses();
}

void TShellOpngE::Change(const TSqlText &call)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(call);
    save.Commit();
}

void TShellOpngE::Let(const QString &action, const QString &document, const QString &value, const QString &option)
{
    Change({"CALL opng_E_Let(?, ?, ?, ?)", action, document, value, option});
}

int TShellOpngE::RecordValue(const char *field) const
{
    return FRecord->Active() && !FRecord->IsEmpty() ? (*FRecord)[field]->AsInteger() : 0;
}

void TShellOpngE::LoadRecordRights()
{
    FRecord->Close();
    FRecord->SetCommandText({"CALL _ng_e_rec_do('select', ?, '', '')", KeyValue()});
    FRecord->Open();
}

int TShellOpngE::CheckEventMessages(const QString &document, const QString &event)
{
    int strongest = 0;
    for (const TServerMessage &message : ReadMessages({"CALL _ng_e_rec_msg_select('', ?, ?, '')", document, event})) {
        const bool yes = message.Show();
        strongest = std::max(strongest, message.How == u"Ask"        ? int(!yes)
                                        : message.Effect == u"CLOSE" ? 2
                                                                     : int(message.Refuses()));
    }
    return strongest;
}

bool TShellOpngE::CheckNewKontrahent(const QString &document, const QString &contractor, int kind)
{
    bool refused = false;
    for (const TServerMessage &message :
         ReadMessages({"CALL _ng_e_rec_do('check.kontrahent.new', ?, ?, '')", document, contractor}))
        refused = refused || !message.Show() || message.Effect == u"Stop";
    if (!KindUsesCredit(kind))
        return refused;
    const int payment = SqlWork->GetIntegerValue({"SELECT sposplat FROM kontrah WHERE GUID = ?", contractor});
    refused = refused || !CheckContractorLimits(contractor, document, 0, IsPaidLater(payment));
    CheckAdvances(contractor);
    return refused;
}

// Opening

/// Stop ends it, ReadOnly lets the user look.
void TShellOpngE::ObeyMessages(const QString &event)
{
    for (const TServerMessage &message : WaitingMessages(KeyValue().toString(), qPrintable(event))) {
        if (message.How != u"Ask")
            message.Show();
        if (message.Effect == u"Stop")
            Cancelled = true;
        else if (message.Effect == u"ReadOnly")
            SetReadOnly(true);
    }
}

void TShellOpngE::BeforeEditEvents()
{
    SetReadOnly(false);
    TShlOperacje::BeforeEditEvents();
}

void TShellOpngE::AfterEditEvents()
{
    if (!HasRecords()) {
        Cancelled = true;
        return;
    }
    TSaveScope save(*SqlWork->GetConnection());
    for (const char *const step : {"before.run", "", "after.run"})
        SqlWork->ExecSQL({"CALL Opng_E_Run(?, ?, '', '', '')", step, KeyValue()});
    save.Commit();
    ObeyMessages("handle.BEFORE");
    ObeyMessages("handle.AFTER");
    GetDataSet()->RefreshRecord();
    LoadRecordRights();
    if (Cancelled)
        CancelChanges();
}

void TShellOpngE::CreateExtraFields()
{
    LeaveToServer("localtime;ExtFlags_Inf");
    TShlOperacje::CreateExtraFields();
}

// Editing

void TShellOpngE::ApplyRecord()
{
    if (GetDataSet()->ChangeCount() == 0)
        return;
    const auto isAnother = [this](const char *field) {
        return CompareValues(FieldByName(field)->OldValue(), FieldByName(field)->Value()) != 0;
    };
    const bool hasOtherRate = isAnother("kurs"), hasOtherKind = Kind().Kind == dkWZ && isAnother("rodzaj2");
    SqlWork->ExecSQL({"CALL _ng_e_rec_do('Need.Update', ?, '', '')", KeyValue()});
    TShlOperacje::ApplyRecord();
    if (hasOtherKind)
        Let("Change.rodzaj2", KeyValue().toString());
    Let(hasOtherRate ? "Update.kurs.z.zaglowka.i.przelicz" : "Post", KeyValue().toString());
}

void TShellOpngE::AfterPostHook()
{
    TShlOperacje::AfterPostHook();
    if (GetDataSet()->ChangeCount() > 0 && ApplyChanges())
        RefreshAll();
}

void TShellOpngE::CancelChanges()
{
    TShlOperacje::CancelChanges();
    if (HasRecords())
        Let("Cancel", KeyValue().toString());
}

void TShellOpngE::RefreshAll()
{
    if (!HasRecords())
        return;
    FIsStale = false;
    LoadRecordRights(); // whoever hears of the new record asks for them
    RefreshRecord();
}

void TShellOpngE::ChangeWarehouse(bool source)
{
    QVariant warehouse = FieldByName(source ? "zmagazynu" : "domagazynu")->Value();
    if (warehouse.toInt() == 0 || !TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn "))
        return;
    CheckNewWarehouse(*GetDataSet(), source, warehouse.toInt());
    PostIfEditing();
    Let(source ? "Change.Magazyny.ZMagazynu" : "Change.Magazyny.DoMagazynu", KeyValue().toString(),
        warehouse.toString());
    RefreshAll();
}

// Saving

bool TShellOpngE::CheckBeforeApply()
{
    PostIfEditing();
    const QString document = KeyValue().toString();
    if (CompletePositions(document))
        RefreshAll();
    return PassesChecks(document);
}

bool TShellOpngE::HasItsContractor(const TDataSet &header)
{
    static const TSetting<bool> demanded("E_Sprzedaz", "KontrolaPrzypisaniaKontrahentaDoOperacji", true);
    const bool needsOne = QSet{dgSales, dgPurchases, dgOtherPurchases, dgCash, dgBank, dgSettlements}.contains(
        KindGroup(header["rodzaj"]->AsInteger()));
    if (!needsOne || !demanded() || !header["kontrsymbol"]->AsString().isEmpty())
        return true;
    DBScreenApp->ShowMessage("Kontrahent musi być określony dla tej operacji");
    return false;
}

bool TShellOpngE::IsWithinLimits(const TDataSet &header)
{
    const QVariantList stored =
        SqlWork->GetRowValues({"SELECT brutto, KontrGUID FROM opng WHERE GUID = ?", header["GUID"]->Value()});
    const bool grows = stored.isEmpty() || header["brutto"]->AsDecimal() > stored[0].value<TDecimal>() ||
                       header["KontrGUID"]->AsString() != stored[1].toString();
    return !grows || CheckLimitsOfDocument(header);
}

bool TShellOpngE::CheckStockShortages(bool silent)
{
    PostIfEditing();
    const QString document = KeyValue().toString();
    bool repair = false;
    bool blocked = IsBlockedByShortage(document, silent, repair);
    if (repair) {
        Change({"CALL oper_Delta_Tools('OP.Check.`oppo_e`.Probuj.naprawic', ?, '', '', '', '', '')", document});
        RefreshAll();
        blocked = IsBlockedByShortage(document, true, repair);
    }
    return !blocked && !IsBlockedOnItsDay(); // a shortage refuses whatever is said of the day
}

void TShellOpngE::ApplyBuffer()
{
    PostIfEditing();
    const QString document = KeyValue().toString();
    SaveBuffer(document);
    RefreshAll();
    // It is saved, whatever becomes of the lists and prices.
    TApplication::Safely([&] { TPlaces::Broadcast(RECORDSCHANGED, int(siSprzedaz), QVariantList{document}); });
    if (Interactive && AsksForPurchasePricesOf(FieldByName("rodzaj")->AsInteger()))
        TApplication::Safely([&] { RewritePurchasePrices(document); });
}

void TShellOpngE::ClearBuffer()
{
    if (const QString document = KeyValue().toString(); !document.isEmpty())
        Let("Clear", document, {}, "1");
}
