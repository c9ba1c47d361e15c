#include "C_RachBankowe.h"

#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/Texts.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/PlainDictionaries.h"
#include "platform/data/EError.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

/// What was found out about an account holds for its number and owner alone.
static void ForgetCheck(TField *changed)
{
    TDataSet &account = *changed->DataSet();
    const TField &number = *account["NrRachunku"], &owner = *account["KontrGUID"],
                 &checked = *account["data_weryfikacji"], &result = *account["status_weryfikacji"];
    const bool isAsChecked = BareAccountNumber(number.AsString()) == BareAccountNumber(number.OldValue().toString()) &&
                             owner.Value() == owner.OldValue();
    account.SetFieldValues("data_weryfikacji;status_weryfikacji",
                           isAsChecked ? QVariantList{checked.OldValue(), result.OldValue()} : QVariantList{{}, ""});
}

static void SetName(TField *name, const QString &text)
{
    if (!SortCodeOf(text).isEmpty())
        throw EError("To numer rachunku, a nie jego nazwa.");
    name->SetValue(text);
}

/// Account numbers of other countries have letters, too, but fewer than digits.
static void SetNumber(TField *number, const QString &text)
{
    const auto letters = std::ranges::count_if(text, [](QChar sign) { return sign.isLetter(); }),
               digits = std::ranges::count_if(text, [](QChar sign) { return sign.isDigit(); });
    if (letters > digits)
        throw EError("To nazwa rachunku, a nie jego numer.");
    number->SetValue(text);
}

/// However it was typed, it is looked for by its digits.
static void ShowNumber(TField *, QString &text, bool display)
{
    if (display)
        text.remove(u' ');
}

static TDictionary ContractorsAccounts()
{
    return {.SysId = siRachBankowe,
            .Caption = "Rachunki bankowe kontrahentów",
            .Group = "Finanse",
            .Icon = "view-financial-account-checking",
            .Right = "K_RACHUNKI_BN",
            .Select = "SELECT R.*, K.Symbol AS KontrahSymbol, CONCAT_WS(' ', B.nazwa, B.oddzial) AS BankNazwa, "
                      "B.miasto AS BankMiasto, W.Symbol AS walutaStr, "
                      "(SELECT COUNT(*) FROM opng D WHERE D.IdnRachunku = R.idn) AS ExistInDoc FROM rachbankowe R "
                      "LEFT JOIN kontrah K ON K.GUID = R.KontrGUID LEFT JOIN bankidef B ON R.BankGUID = B.GUID "
                      "LEFT JOIN waluty W ON R.waluta = W.IDN",
            .Alias = "R",
            .Order = "KontrahSymbol;NrRachunku",
            .Active = "R.nieaktywny = 0",
            .Columns = {Col("KontrahSymbol", "Kontrahent", 20),
                        Col("NazwaKonta", "Nazwa Rachunku", 20).OnSetText(SetName),
                        Col("NrRachunku", "Nr Rachunku", 34)
                            .Required()
                            .OnGetText(ShowNumber)
                            .OnSetText(SetNumber)
                            .OnChange(ForgetCheck),
                        Col("BankNazwa", "Nazwa Banku", 30), Col("BankMiasto", "Bank w...", 16),
                        Col("walutaStr", "Symb waluty").ReadOnly(),
                        Col("rodzaj", "Rodzaj", 14).OneOf(PaymentKinds()).Default("1"),
                        Col("status_weryfikacji", "Status weryfikacji", 20).ReadOnly(),
                        Col("data_weryfikacji", "Data weryfikacji").ReadOnly(), YesNo("nieaktywny", "Nieaktywny"),
                        Unseen("waluta").Default("0"), Unseen("BankGUID"), Unseen("KontrGUID").OnChange(ForgetCheck)},
            .Cells = [](TCellParams &cell, const TDataSet &row) {
                if (row["data_weryfikacji"]->IsNull())
                    cell.Background = Qt::yellow;
                else if (!row["status_weryfikacji"]->AsString().startsWith(u"OK"))
                    cell.Background = Qt::red;
                cell.StrikeOut = row["nieaktywny"]->AsBoolean();
            }};
}

// Numbers

QString BareAccountNumber(const QString &number)
{
    const QString bare = QString(number).remove(u' ').toUpper();
    return bare.startsWith(u"PL") ? bare.mid(2) : bare;
}

bool IsAccountNumberValid(const QString &number)
{
    const QString bare = BareAccountNumber(number);
    if (bare.isEmpty())
        return false;
    return !bare.front().isDigit() || SqlWork->GetIntegerValue({"SELECT isValidIBAN(?) AS ok", ("PL" + bare).left(50)});
}

QString SortCodeOf(const QString &number)
{
    static const QRegularExpression polish("^\\d\\d(\\d{8})\\d{16}$");
    return polish.match(BareAccountNumber(number)).captured(1);
}

// The rows

TShlRachBankowe::TShlRachBankowe() : TShlSlownik(ContractorsAccounts()) {}

TSqlText TShlRachBankowe::PrepareBaseSQL()
{
    return AddSQLWhere(TShlSlownik::PrepareBaseSQL(),
                       Context.isValid() ? TSqlText("R.KontrGUID = ?", Context) : VisibleContractors("K"));
}

void TShlRachBankowe::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    FieldByName("KontrGUID")->SetValue(Context);
}

bool TShlRachBankowe::IsSettled() const
{
    return FieldByName("ExistInDoc")->AsInteger() > 0;
}

bool TShlRachBankowe::FindBank()
{
    const QString code = SortCodeOf(FieldByName("NrRachunku")->AsString());
    const QVariantList bank =
        SqlWork->GetRowValues({"SELECT GUID, TRIM(CONCAT(nazwa, ' ', oddzial)), miasto FROM bankidef "
                               "WHERE idnbanku = ? AND idnbanku <> '' LIMIT 1",
                               code});
    if (bank.isEmpty())
        return false;
    EditIfNeeded();
    GetDataSet()->SetFieldValues("BankGUID;BankNazwa;BankMiasto", bank);
    return true;
}

void TShlRachBankowe::BeforeDeleteHook()
{
    if (IsSettled())
        throw EError(QString("Rachunek używany (w %1 dok). Nie można usunąć rachunku.")
                         .arg(FieldByName("ExistInDoc")->AsInteger()));
    TShlSlownik::BeforeDeleteHook();
}

// Saving

bool TShlRachBankowe::CanApply()
{
    if (!TShlSlownik::CanApply())
        return false;
    QVariantList typed;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const TField *const number = FieldByName("NrRachunku");
        if (status == usInserted || (status == usModified && number->OldValue() != number->Value()))
            typed += KeyValue();
    });
    QVariant refused;
    {
        const TDataSetPosition position(GetDataSet());
        const auto one = std::ranges::find_if(typed, [&](const QVariant &key) { return LocateKey(key) && !Accepts(); });
        if (one == typed.end())
            return true;
        refused = *one;
    }
    LocateKey(refused); // there it is mended
    return RefuseFor("NrRachunku");
}

/// The current row's number and its owner, as he has been asked about them.
bool TShlRachBankowe::Accepts()
{
    if (!SettleOwner()) {
        DBScreenApp->ShowError(
            QString("Przed zapisem popraw konto \"%1\" !").arg(FieldByName("NrRachunku")->AsString()));
        return false;
    }
    const QString doubt = DoubtAboutNumber();
    return doubt.isEmpty() || DBScreenApp->AskYesNo(doubt + "\nCzy mimo to zapisać ten rachunek?", false);
}

/// What is wrong with the current row's number, though it may be stored so; empty when nothing is.
QString TShlRachBankowe::DoubtAboutNumber() const
{
    const QString number = FieldByName("NrRachunku")->AsString();
    if (!IsAccountNumberValid(number))
        return QString("Uwaga - błędna suma kontrolna rachunku %1 ").arg(number);
    const bool lacksBank = !SortCodeOf(number).isEmpty() && FieldByName("BankGUID")->AsString().isEmpty();
    return lacksBank ? QString("Brak banku o podanym NKB: %1 (rachunek %2).").arg(SortCodeOf(number), number)
                     : QString();
}

/// False when the current row's number is another contractor's and stays his alone.
bool TShlRachBankowe::SettleOwner()
{
    const QString number = FieldByName("NrRachunku")->AsString(), present = FieldByName("KontrGUID")->AsString();
    const QString bare = BareAccountNumber(number);
    const QVariantList other = SqlWork->GetRowValues(
        "SELECT R.idn, R.KontrGUID, CONCAT(K.Symbol, ' - ', K.nazwa, ' NIP:', K.nip) AS wlasciciel, " +
        ("(" + VisibleContractors("K") + ")") +
        TSqlText(" FROM rachbankowe R LEFT JOIN kontrah K ON K.GUID = R.KontrGUID "
                 "WHERE REPLACE(R.NrRachunku, ' ', '') IN (?, ?) AND R.KontrGUID <> ? AND R.idn <> ? LIMIT 1",
                 bare, "PL" + bare, present, KeyValue()));
    if (other.isEmpty())
        return true;
    const QString former = other[1].toString();
    const QString question = "Rachunek %1 jest już używany przez innego kontrahenta %2.\n"
                             "Czy chcesz przepiąć rachunek do tego kontrahenta?";
    if (!other[3].toBool()) // not the user's to take it from
        return false;
    if (DBScreenApp->AskYesNo(question.arg(number, other[2].toString()), false)) {
        TakeOver(other[0]);
        FNotes[bare] = {"Zmiana kontrahenta w rachunku bankowym", former, present};
        return true;
    }
    if (!User->IsAdminModeActive() || !DBScreenApp->AskYesNo("Czy dodać rachunek bankowy innego kontrahenta?", false))
        return false;
    FNotes[bare] = {"Wymuszony zapis rachunku bankowego innego kontrahenta", former, present};
    return true;
}

/// The other's row comes in place of the current one, and is saved with the rest.
void TShlRachBankowe::TakeOver(const QVariant &account)
{
    if (Dictionary().Right.Level() < rlEdit) {
        ShowPermissionMessage(rlEdit, RightName);
        throw EAbort();
    }
    const QVariant owner = FieldByName("KontrGUID")->Value();
    GetDataSet()->Delete();
    GetDataSet()->RefreshRows(AddSQLWhere(DefaultSQL, TSqlText("R.idn = ?", account)), KeyFieldName, {account});
    if (!LocateKey(account))
        throw EError("Tego rachunku już nie ma: ktoś go usunął.");
    EditIfNeeded();
    FieldByName("KontrGUID")->SetValue(owner);
    Post();
}

void TShlRachBankowe::ApplyRecord()
{
    // What was agreed to and then taken back is no news.
    QList<TOwnerNote> notes;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const auto note = FNotes.constFind(BareAccountNumber(FieldByName("NrRachunku")->AsString()));
        if (status != usDeleted && note != FNotes.cend())
            notes += *note;
    });
    TShlSlownik::ApplyRecord();
    for (const TOwnerNote &note : std::as_const(notes))
        for (const QString &contractor : {note.Former, note.Present})
            EventLog->WriteText(siRachBankowe, 3, note.Text, "rachbankowe", contractor);
}

void TShlRachBankowe::ApplyEnded(bool ok)
{
    TShlSlownik::ApplyEnded(ok);
    if (ok)
        FNotes.clear();
}
