#include "C_OpngE.h"

#include "C_BufferCalls.h"
#include "C_BufferSave.h"
#include "C_OppoE.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/guards/C_EditGuards.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

/// With what the server has to say to it. "Filled" completes the row that a new one begins with.
static QList<TServerMessage> Init(const QString &action, const QString &document, const QString &values = {},
                                  const QString &corrected = {}, const TSqlText &filled = {})
{
    const TSqlText init("CALL Opng_E_init(?, ?, ?, ?, ?); ", action, document, User->GetUserGUID(), values, corrected);
    return ReadMessages(init + (filled.IsEmpty() ? filled : filled + "; ") + WaitingMessages(document, "handle.init"));
}

TShellOpngE::TShellOpngE() : FRecord(SqlWork->NewClientDataSet())
{
    SetupShell(kmRecord, "n", "GUID");
    CheckByRules(GetDataSet(), "O_n_");
    DefaultSQL = "SELECT n.*, _varText(_ExtFlags('GET.Content', n.ExtFlags_Inf, 'Err', '', '')) AS c_valid_err, "
                 "_varText(_ExtFlags('GET.Content', n.ExtFlags_Inf, 'War', '', '')) AS c_valid_msg, "
                 "ABS(CRozliczoneWal) AS CRozliczoneWalAbs, w.Symbol AS WalutaSymbol "
                 "FROM opng_e n LEFT JOIN waluty w ON w.IDN = n.Waluta";
    connect(GetDataSet(), &TDataSet::BeforeEdit, this, &TShellOpngE::ReadIfStale);
    FHeaderRules = std::make_unique<THeaderRules>(*this);
    OnChange("KontrGUID", [this](TField *) { FKontrah.KontrGUIDChange(*GetDataSet(), false); });
}

TShellOpngE::~TShellOpngE() = default;

// Calls

bool TShellOpngE::InitBuffer(const QString &document, const QString &mode, const QString &values,
                             const QString &corrected, const TSqlText &filled)
{
    bool isLeftOver = false;
    const bool isKnown = mode != u"NEW"; // nobody else can have opened a new one
    if (const auto messages = isKnown ? Init("Check.before.handle", document) : QList<TServerMessage>();
        !messages.isEmpty()) {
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
        } else {
            isLeftOver = message.Effect == u"Stop";
        }
    }
    if (const auto messages = Init(mode, document, values, corrected, filled); !messages.isEmpty()) {
        if (messages.first().How != u"Ask")
            messages.first().Show();
        if (messages.first().Refuses())
            return true;
    }
    if (isLeftOver) // refused, it stays to be edited
        TApplication::Safely([&] { TBufferSave(document).Run(); });
    return false;
}

void TShellOpngE::Change(const TSqlText &statements)
{
    ChangeBuffer(statements);
}

TSqlText TShellOpngE::LetCall(const QString &action, const QString &document, const QString &value,
                              const QString &option)
{
    return {"CALL opng_E_Let(?, ?, ?, ?)", action, document, value, option};
}

void TShellOpngE::Let(const QString &action, const QString &document, const QString &value, const QString &option)
{
    Change(LetCall(action, document, value, option));
}

int TShellOpngE::RecordValue(const char *field) const
{
    return FRecord->Active() && !FRecord->IsEmpty() ? (*FRecord)[field]->AsInteger() : 0;
}

TSqlText TShellOpngE::RecordCall() const
{
    return {"CALL _ng_e_rec_do('select', ?, '', '')", KeyValue()};
}

void TShellOpngE::LoadRecordRights()
{
    FRecord->Close();
    FRecord->SetCommandText(RecordCall());
    FRecord->Open();
}

bool TShellOpngE::IsNew() const
{
    return FRecord->Active() && !FRecord->IsEmpty() && (*FRecord)["handle_oper"]->AsString() == u"INSERT";
}

int TShellOpngE::CheckEventMessages(const QString &document, const QString &event)
{
    int strongest = 0;
    for (const TServerMessage &message : ReadMessages(WaitingMessages(document, event))) {
        const bool yes = message.Show();
        strongest = std::max(strongest, message.How == u"Ask"        ? int(!yes)
                                        : message.Effect == u"CLOSE" ? 2
                                                                     : int(message.Refuses()));
    }
    return strongest;
}

bool TShellOpngE::CheckNewKontrahent(const QString &document, const QString &contractor, int kind, bool &paysLater)
{
    bool refused = false;
    for (const TServerMessage &message :
         ReadMessages({"CALL _ng_e_rec_do('check.kontrahent.new', ?, ?, '')", document, contractor}))
        refused = refused || !message.Show() || message.Effect == u"Stop";
    if (!KindUsesCredit(kind))
        return refused;
    refused = refused || !MayBeginDocument(contractor, document, paysLater);
    ShowRemark(CheckAdvances(contractor), mkWarning);
    return refused;
}

// Opening

void TShellOpngE::BeforeOpenForKey(const QVariant &key)
{
    TShlOperacje::BeforeOpenForKey(key);
    FDocument = key.toString();
}

/// The server brings the buffer up to date, and may have something to say: Stop ends it, ReadOnly lets the user look.
void TShellOpngE::BeforeEditEvents()
{
    SetReadOnly(false);
    TShlOperacje::BeforeEditEvents();
    TSqlText steps;
    for (const char *const step : {"before.run", "", "after.run"})
        steps += TSqlText("CALL Opng_E_Run(?, ?, '', '', ''); ", step, FDocument);
    for (const TServerMessage &message : ReadMessages(steps + LetCall("Post", FDocument) + "; " +
                                                      WaitingMessages(FDocument, "handle.BEFORE,handle.AFTER"))) {
        if (message.How != u"Ask")
            message.Show();
        if (message.Effect == u"Stop")
            Cancelled = true;
        else if (message.Effect == u"ReadOnly")
            SetReadOnly(true);
    }
}

void TShellOpngE::AfterEditEvents()
{
    if (!HasRecords()) {
        Cancelled = true;
        return;
    }
    ProtectAmounts(*GetDataSet(), Kind());
    LoadRecordRights();
}

void TShellOpngE::CreateExtraFields()
{
    LeaveToServer("localtime;ExtFlags_Inf");
    TShlOperacje::CreateExtraFields();
}

// Editing

void TShellOpngE::AfterPostHook()
{
    TShlOperacje::AfterPostHook();
    Send();
}

/// The positions take over what concerns them too.
void TShellOpngE::Send()
{
    if (GetDataSet()->ChangeCount() == 0 || ReadOnly())
        return;
    const auto isAnother = [this](const char *field) {
        return CompareValues(FieldByName(field)->OldValue(), FieldByName(field)->Value()) != 0;
    };
    const QString document = KeyValueAsString();
    TSqlText change = UnsentRows(*GetDataSet(), GetMainTableName());
    if (Kind().Kind == dkWZ && isAnother("rodzaj2"))
        change += LetCall("Change.rodzaj2", document) + "; ";
    change += LetCall(isAnother("kurs") ? "Update.kurs.z.zaglowka.i.przelicz" : "Post", document) + "; ";
    TakeRecord(SendUnsent(*GetDataSet(), document, change + RecordCall()));
    FIsStale = false;
    RefreshRecord();
}

void TShellOpngE::SendRows()
{
    PostIfEditing();
    Send();
    for (TDBAppShellModify *const detail : Details())
        if (auto *const rows = qobject_cast<TShellBufferRows *>(detail))
            rows->Send();
}

void TShellOpngE::CheckRules() const
{
    const auto check = [](TClientDataSet *rows) {
        const auto *const checked = qobject_cast<TJClientDataSet *>(rows);
        if (checked && checked->FieldValidator() && rows->Active())
            checked->FieldValidator()->ValidateBeforeApply(*rows, true);
    };
    check(GetDataSet());
    for (const TDBAppShellModify *const detail : Details())
        check(detail->GetDataSet());
}

void TShellOpngE::CancelChanges()
{
    TShlOperacje::CancelChanges();
    if (HasRecords())
        Let("Cancel", KeyValue().toString());
}

void TShellOpngE::RefreshAll(const TSqlText &call)
{
    if (!HasRecords())
        return;
    FIsStale = false;
    if (call.IsEmpty())
        LoadRecordRights(); // whoever hears of the new row asks for them
    else
        TakeRecord(ReadBuffer(call + "; " + RecordCall()));
    RefreshRecord();
}

void TShellOpngE::ReadIfStale()
{
    if (std::exchange(FIsStale, false))
        GetDataSet()->RefreshRecord();
}

void TShellOpngE::ChangeWarehouse(bool source)
{
    QVariant warehouse = FieldByName(source ? "zmagazynu" : "domagazynu")->Value();
    if (warehouse.toInt() != 0 && TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn "))
        SetWarehouse(source, warehouse.toInt());
}

void TShellOpngE::SetWarehouse(bool source, int warehouse)
{
    CheckNewWarehouse(*GetDataSet(), source, warehouse);
    PostIfEditing();
    RefreshAll(LetCall(source ? "Change.Magazyny.ZMagazynu" : "Change.Magazyny.DoMagazynu", KeyValueAsString(),
                       QString::number(warehouse)));
}

// Saving

bool TShellOpngE::CheckStockShortages(bool silent)
{
    SendRows();
    return TBufferSave(*this).CheckStockShortages(silent);
}

void TShellOpngE::ApplyBuffer()
{
    TBufferSave(*this).Apply();
    RefreshAll();
}

void TShellOpngE::ClearBuffer()
{
    if (const QString document = KeyValue().toString(); !document.isEmpty())
        Let("Clear", document, {}, "1");
}
