#include "E_RachBankowe.h"

#include "C_RachBankowe.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/PlainDictionaries.h"
#include "platform/forms/Later.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static const char AllBanks[] = "{5DBFF4A0-AE77-11D5-BBF3-00304F0596A6}";

TERachBankowe::TERachBankowe(TShlRachBankowe &accounts) : TEData("ERachBankowe"), FAccounts(accounts), FBank(AllBanks)
{
    HasOwnRows = true;
    SetSysId(siRachBankowe);
    if (!accounts.Context.isValid())
        SetDisplayField("NazwaKonta");
    EnablePresent(vptDelete);
    AddAction({.Caption = "Pokaż banki",
               .Execute =
                   [this] {
                       FShowsBanks = !FShowsBanks;
                       FBank = AllBanks;
                       ShowAccountsOfBank();
                   },
               .Icon = "view-filter",
               .Checked = [this] { return FShowsBanks; }});
    TPersistForm::AddAction({.Caption = "Pokaż log dla tego rachunku",
                             .Execute = [this] { EventLog->ShowLog(siRachBankowe, (*this)["KontrGUID"]->AsString()); },
                             .Icon = "view-history",
                             .Enabled = [this] { return FAccounts.HasRecords(); }},
                            Menu("&Dane"));
}

TFormElement TERachBankowe::BankFilter()
{
    TFormElement filter = Input(FBank, "Rachunki w banku:").As(ekLookup);
    filter.P.List =
        TLookupSql({"SELECT ? AS GUID, CONCAT(' <Wszystkie banki> (', COUNT(*), ') ') AS nazwa, '' AS oddzial "
                    "FROM bankidef UNION ALL SELECT GUID, nazwa, oddzial FROM bankidef ORDER BY nazwa",
                    QString(AllBanks)},
                   "GUID", "nazwa;oddzial");
    return filter.Wide().Visible([this] { return FShowsBanks; }).OnChange([this] { ShowAccountsOfBank(); });
}

void TERachBankowe::ShowAccountsOfBank()
{
    TClientDataSet &rows = *FAccounts.GetDataSet();
    rows.SetFilter(QString("(BankGUID = '%1')").arg(QString(FBank).replace("'", "''")));
    rows.SetFiltered(!FBank.isEmpty() && FBank != AllBanks);
    View()->Refresh();
}

void TERachBankowe::Describe(TEditorPages &pages)
{
    const auto open = [this] { return !FAccounts.IsSettled(); };
    TChoices kinds;
    for (const QString &kind : PaymentKinds())
        kinds += {int(kinds.size()), kind};
    std::vector columns{Field("NazwaKonta", "Nazwa rach.").Width(22), Field("NrRachunku", "Rachunek").Width(34),
                        Field("BankNazwa", "Bank").Width(24), Field("BankMiasto", "Bank w...").Width(14)};
    Group account("Rachunek");
    if (!FAccounts.Context.isValid()) {
        columns.insert(columns.begin(), Field("KontrahSymbol", "Kontrahent").Width(16));
        account.Children.push_back(Lookup("KontrGUID", "Kontrahent:", Lookups::Contractors())
                                       .Wide()
                                       .Required()
                                       .Enabled(open)
                                       .Choose(FromPlace(siKontrahent, "KontrGUID", "Wybierz kontrahenta")));
    }
    account.Children.insert(
        account.Children.end(),
        {Field("NazwaKonta", "Nazwa rach.").Width(40).Enabled(open),
         Field("NrRachunku", "Rachunek").Width(40).Enabled(open).OnChange([this] { NumberEntered(); }),
         // The number of a Polish account names its bank.
         Lookup("BankGUID", "Bank", Lookups::BankDefinitions)
             .Wide()
             .Enabled([this, open] { return open() && SortCodeOf((*this)["NrRachunku"]->AsString()).isEmpty(); })
             .Choose(FromPlace(siBankiDef, "BankGUID", "Wybierz bank"), "Banki"),
         Row{Field("rodzaj", "Rodzaj").Choices(kinds).Enabled(open), Field("SWIFT", "SWIFT:").Width(14).UpperCase(),
             Lookup("waluta", "Waluta:", Lookups::Currencies).Width(6), Field("nieaktywny", "Nieaktywny").As(ekCheck)},
         Row{Shown("data_weryfikacji", "Data weryfikacji:"), Shown("status_weryfikacji", "Status weryfikacji:")}});
    const QString owner = TPlaces::Place(siKontrahent)->GetDisplayText(FAccounts.Context);
    pages.Page("Edycja rachunków bankowych", Text(owner).Heading().Visible([owner] { return !owner.isEmpty(); }),
               BankFilter(), Grid(DS(), columns).ReadOnly(), account);
}

void TERachBankowe::AfterFormShow()
{
    TEData::AfterFormShow();
    Tables().first()->OnGetCellParams = [this](TCellParams &cell) { FAccounts.Dictionary().Cells(cell, *DataSet()); };
    if (FAccounts.Context.isValid() && DataSet()->State() == dsInsert)
        View()->GoTo("NazwaKonta");
}

bool TERachBankowe::GetPresentEnabled(TGUIPresentType type) const
{
    const int needed = type == vprNew ? rlCreate : type == vptDelete ? rlDelete : rlView;
    return TEData::GetPresentEnabled(type) && FAccounts.Dictionary().Right.Level() >= needed;
}

void TERachBankowe::DoNew()
{
    if (!GiveWayToNew())
        return;
    FAccounts.Append();
    if (FAccounts.GetDataSet()->Filtered())
        SetValue("BankGUID", FBank);
    View()->GoTo(FAccounts.Context.isValid() ? "NazwaKonta" : "KontrGUID");
}

void TERachBankowe::DoDelete()
{
    FAccounts.ConfirmDelete();
}

void TERachBankowe::NumberEntered()
{
    const QString number = (*this)["NrRachunku"]->AsString();
    if (number.isEmpty())
        return;
    if (number.compare((*this)["NrRachunku"]->OldValue().toString(), Qt::CaseInsensitive) == 0) {
        if (!SortCodeOf(number).isEmpty()) // another one in between may have brought its own bank
            for (const char *const bank : {"BankGUID", "BankNazwa", "BankMiasto"})
                SetValue(bank, (*this)[bank]->OldValue());
        return;
    }
    const bool isValid = IsAccountNumberValid(number);
    if (isValid && SortCodeOf(number).isEmpty())
        return ShowRemark("Uwaga - krajowy numer rachunku powinien mieć 26 cyfr\n"
                          "(Dla rachunków zagranicznych możliwy dłuższy numer)",
                          mkWarning);
    if (!isValid)
        DBScreenApp->ShowError("Uwaga - błędna suma kontrolna rachunku!");
    if (!isValid || !(FAccounts.FindBank() || ChooseMissingBank()))
        Later(this, [this, account = FAccounts.KeyValue()] { // Enter has led on, or a click to another one
            FAccounts.LocateKey(account);
            View()->GoTo("NrRachunku");
        });
}

/// Offers the list of banks, where the user may enter the missing one. A bank of another code may change the number,
/// whose check digits then have their say. False when none was chosen.
bool TERachBankowe::ChooseMissingBank()
{
    DBScreenApp->ShowError("Brak banku o podanym NKB. Prosze go wprowadzić i poprawić nr rachunku!");
    const auto bank =
        TPlaces::CanOpen(siBankiDef) ? TPlaces::Place(siBankiDef)->ChooseRecord({.Caption = "Wybierz bank"}) : nullptr;
    if (!bank)
        return false;
    const QString number = (*this)["NrRachunku"]->AsString(), code = (*bank)["idnbanku"]->AsString();
    const bool changesNumber = code.size() == 8 && code != SortCodeOf(number);
    const QString question = changesNumber
                                 ? "%1 ma NKB %2, a wpisany rachunek %3.\nCzy zmienić numer rachunku?"
                                 : "%1 nie ma podanego NKB%2, a wpisany rachunek ma %3.\nCzy to jego rachunek?";
    // The list came by itself, and letters that were meant for the card may have chosen there.
    if (code != SortCodeOf(number) &&
        !DBScreenApp->AskYesNo(question.arg((*bank)["nazwa"]->AsString(), code, SortCodeOf(number)), false))
        return false;
    SetValue("BankGUID", bank->KeyValue());
    if (changesNumber)
        SetValue("NrRachunku", BareAccountNumber(number).replace(2, 8, code));
    FAccounts.FindBank();
    return true;
}
