#include "C_BufferSave.h"

#include <QCryptographicHash>

#include "C_BufferCalls.h"
#include "C_OpngE.h"
#include "E_NiedoboryDlg.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/stock/D_OperDelta.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

static constexpr int SavedEvent = 5;

TBufferSave::TBufferSave(TShellOpngE &header)
    : FDocument(header.KeyValueAsString()), FHeader(&header), FAsks(header.Interactive)
{
}

bool TBufferSave::Run()
{
    if (!Check())
        return false;
    Apply();
    return true;
}

bool TBufferSave::Check()
{
    if (FHeader && !CheckKindRight((*FHeader)["rodzaj"]->AsInteger(), roNew))
        return false; // it had been lent
    if (FAsks && FHeader && !AcceptsTypedRate(*FHeader->GetDataSet())) {
        FRefusedField = "kurs";
        return false;
    }
    if (FHeader)
        FHeader->SendRows();
    CompletePositions();
    if (FHeader)
        FHeader->CheckRules();
    return PassesChecks(FAsks ? "Calosc" : "") && (!FAsks || (AcceptsStock(!FHeader, true) && AcceptsContractor()));
}

/// The window shows what the server has changed.
void TBufferSave::Follow()
{
    if (FHeader)
        FHeader->RefreshAll();
}

/// Positions that are to go or to come before a save. Nobody is there to say that what he typed may go, or be counted
/// anew, in a program that asks nothing.
bool TBufferSave::CompletePositions()
{
    bool changed = false;
    for (const TServerMessage &message :
         ReadMessages({"CALL opng_E_Let('CheckBeforeApply', ?, 'PozycjeZerowe', '1')", FDocument}))
        if (message.How == u"Ask" &&
            (FAsks ? message.Show(!message.Effect.startsWith(u"Delete") && message.Effect != u"StanPoRuchach")
                   : message.Effect == u"DeletePozycjeZerowe" || message.Effect == u"PrzypiszKaucje")) {
            TShellOpngE::Let(message.Effect, FDocument);
            changed = true;
        }
    if (changed)
        Follow();
    return changed;
}

bool TBufferSave::PassesChecks(const QString &about)
{
    return AcceptChecks(ReadMessages(TShellOpngE::LetCall("CheckBeforeApply", FDocument, about, "1")), FDocument, FAsks,
                        FAgreed, FRefusedField);
}

bool AcceptChecks(const QList<TServerMessage> &messages, const QString &document, bool asks, QString &agreed,
                  QString &refusedField)
{
    bool allowed = true;
    agreed.clear();
    refusedField.clear();
    for (const TServerMessage &message : messages) {
        if (message.Effect == u"Stop" || (asks && message.Effect == u"Clerk")) {
            message.Show();
            allowed = false;
        } else if (asks && (message.How != u"Ask" || allowed)) {
            const bool exceedsOrder = message.Effect == u"ZmZrealizowane";
            allowed = message.Show(!exceedsOrder && message.Effect != u"Doubt") && allowed;
            if (exceedsOrder)
                agreed += QCryptographicHash::hash(message.Text.toUtf8(), QCryptographicHash::Md5).toHex() + ',';
            if (allowed && message.Effect == u"Log" && EventLog)
                EventLog->WriteText(siSprzedaz, SavedEvent,
                                    "Zapisanie dokumentu ze zdublowanym numerem (po akceptacji użytkownika)", "opng",
                                    document);
        }
        if (!allowed && refusedField.isEmpty())
            refusedField = message.Field;
    }
    return allowed;
}

EAbort RefusalAt(const QString &refusedField, TDataSet &positions, const char *quantity)
{
    const int number = refusedField.toInt();
    return number > 0 && positions.Locate("LP", number) ? EAbort(*positions[quantity]) : EAbort(refusedField);
}

// Stock: the checks have left what there is too little of

/// Whether there are some that the company or the clerk does not accept.
bool TBufferSave::FindShortages(bool silent, bool &repair)
{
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
    if (!agreed) {
        FRefusedField = (*rows)["LP"]->AsString();
        for (int row = 0; row < rows->RecordCount(); ++row)
            FShortPositions += rows->ValueAt(row, (*rows)["pozycja"]);
    }
    return blocks || !agreed;
}

/// What others have issued or received stays so for whoever may do neither in that warehouse.
static bool MayMoveGoods()
{
    for (const auto moved = SqlWork->OpenQuery("SELECT DISTINCT m.IdnMagazynu, m.Opis FROM t_buffer_delta d "
                                               "JOIN Magazyny m ON m.IdnMagazynu = d.magazyn WHERE d.ilosc <> 0");
         !moved->Eof(); moved->Next())
        if (!DSlowniki->ShlMagazyny.IsAllowed((*moved)["IdnMagazynu"]->AsInteger())) {
            DBScreenApp->ShowMessage("Nie posiadasz uprawnień do wydawania ani przyjmowania towarów w magazynie " +
                                     (*moved)["Opis"]->AsString() + '.');
            return false;
        }
    return true;
}

bool AcceptMoves(const QString &document, bool saves)
{
    if (!MayMoveGoods())
        return false;
    int level = StockOnDateMode();
    if (level < 1)
        return true;
    QString text = SqlWork->GetStringValue(
        "CALL oper_Delta_Tools('OP.delta.Check.SELECT.Braki.Na.Dzien', '', 'Get.Msg', '', '', '', '')");
    if (text.isEmpty())
        return true;
    for (const auto &[prefix, means] : {std::pair("ERROR", 2), {"ALERT", 1}})
        if (text.startsWith(prefix))
            level = means, text.remove(0, 5);
    DBScreenApp->ShowStrings("Uwaga", text.split('\n'));
    if (level != 1 || !DBScreenApp->AskYesNo("Istnieją braki na dzień! Czy mimo to zapisać?", false))
        return false;
    if (saves && EventLog)
        EventLog->WriteText(siSprzedaz, SavedEvent, "Zapis z komunikatem: " + text, "opng", document);
    return true;
}

bool TBufferSave::AcceptsStock(bool silent, bool saves)
{
    bool repair = false;
    bool blocked = FindShortages(silent, repair);
    if (repair) {
        ChangeBuffer({"CALL oper_Delta_Tools('OP.Check.`oppo_e`.Probuj.naprawic', ?, '', '', '', '', ''); "
                      "CALL oper_Delta_Tools('OP.Check.`oppo_e`.`oppo`.Before.Apply', ?, '', '', '', '', '')",
                      FDocument, FDocument});
        Follow();
        blocked = FindShortages(true, repair);
        if (!blocked) { // the customer gets less than was typed: that is looked at before it is saved
            DBScreenApp->ShowInfo("Ilości poprawiono do stanu magazynu. Sprawdź je i zapisz dokument.");
            return false;
        }
    }
    return !blocked && AcceptMoves(FDocument, saves); // a shortage refuses whatever is said of the day
}

bool TBufferSave::CheckStockShortages(bool silent)
{
    return PassesChecks("Stan") && AcceptsStock(silent, false);
}

// The contractor

bool AcceptContractor(const TDataSet &header, const TOwed &before, const QStringList &notes, bool issuesMore)
{
    static const TSetting<bool> demanded("E_Sprzedaz", "KontrolaPrzypisaniaKontrahentaDoOperacji", true);
    const bool needsOne = QSet{dgSales, dgPurchases, dgOtherPurchases, dgCash, dgBank, dgSettlements}.contains(
        KindGroup(header["rodzaj"]->AsInteger()));
    if (needsOne && demanded() && header["kontrsymbol"]->AsString().isEmpty()) {
        DBScreenApp->ShowMessage("Kontrahent musi być określony dla tej operacji");
        return false;
    }
    const bool grows =
        header["brutto"]->AsDecimal() > before.Gross || header["KontrGUID"]->AsString() != before.Contractor;
    return !grows || CheckLimitsOfDocument(header, notes, issuesMore);
}

bool TBufferSave::AcceptsContractor() const
{
    const auto read =
        SqlWork->OpenClientDataSet({"SELECT e.*, IFNULL(o.brutto, 0) AS owed, IFNULL(o.KontrGUID, '') AS owes, "
                                    "e.KorektaGUID <> '' AND EXISTS (SELECT 1 FROM oppo_e p WHERE p.idnoper = e.GUID "
                                    "AND p.ilosc > 0) AS adds "
                                    "FROM opng_e e LEFT JOIN opng o ON o.GUID = e.GUID WHERE e.GUID = ?",
                                    FDocument});
    const TDataSet &header = *read;
    if (header.IsEmpty())
        return true; // somebody has taken it over, as the save will tell
    return AcceptContractor(header, {header["owed"]->AsDecimal(), header["owes"]->AsString()}, {},
                            header["adds"]->AsBoolean());
}

// The save itself

/// What it was and what it has become, as the log keeps it, in the words of its editor.
static QString DescribeChanges(TClientDataSet &before, const TDataSet &now, const TDataSet *edited)
{
    before.Edit();
    for (TField *const field : before.Fields()) {
        const TField *const known = edited ? edited->FindField(field->FieldName()) : nullptr;
        if (known && known->HasDisplayLabel())
            field->SetDisplayLabel(known->DisplayLabel());
        const QVariant value = now[field->FieldName()]->Value();
        if (field->FieldName() != u"localtime" && CompareValues(field->Value(), value) != 0)
            field->SetValue(value);
    }
    before.Post();
    for (const auto &[sum, name] : {std::pair{"netto", "Netto"}, {"vat", "VAT"}, {"brutto", "Brutto"}})
        before[sum]->SetDisplayLabel(name);
    ProtectAmounts(before, DocKinds(before["rodzaj"]->AsInteger()));
    return EventLog->DescribeChanges(before);
}

void TBufferSave::WriteLog(TClientDataSet *before) const
{
    QString text;
    if (before && !before->IsEmpty())
        text = DescribeChanges(*before, *SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", FDocument}),
                               FHeader ? FHeader->GetDataSet() : nullptr);
    EventLog->WriteText(siSprzedaz, SavedEvent, text.isEmpty() ? "Zapis dokumentu" : text, "opng", FDocument);
}

/// What was bought, and for how much.
static QString PurchasesIn(const QString &document)
{
    return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(idntowr, ' ', cenanet, ' ', kurs ORDER BY GUID) FROM oppo "
                                    "WHERE idnoper = ? OR idnoperfin = ?",
                                    document, document});
}

void TBufferSave::Apply()
{
    if (FHeader)
        FHeader->SendRows();
    const bool isNew = FHeader && FHeader->IsNew();
    const auto before = isNew ? nullptr : SqlWork->OpenClientDataSet({"SELECT * FROM opng WHERE GUID = ?", FDocument});
    const bool mayAsk = FHeader && FAsks && AsksForPurchasePricesOf(FHeader->Kind().Kind);
    const QString purchases = mayAsk ? PurchasesIn(FDocument) : QString();
    TSaveScope save(*SqlWork->GetConnection());
    TShellOpngE::Let("Apply", FDocument, FAgreed, "1");
    if (isNew && FAsks)
        HoldToLimits(FDocument);
    if (EventLog)
        WriteLog(before.get());
    save.Commit();
    // It is saved, whatever becomes of the lists and prices.
    TApplication::Safely([&] { TPlaces::Broadcast(RECORDSCHANGED, int(siSprzedaz), QVariantList{FDocument}); });
    if (mayAsk && PurchasesIn(FDocument) != purchases) // who mends a remark types on in the next document
        TApplication::Safely([&] { RewritePurchasePrices(FDocument); });
}
