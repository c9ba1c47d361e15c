#include "C_PlacesRozrachunki.h"

#include "C_Rozrachunki.h"
#include "D_Rozrachunki.h"
#include "E_Rozrachunki.h"
#include "finance/cash/C_PlacesKasa.h"
#include "finance/cash/D_KasaBank.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"

TDBPlacesRozrachunki *DBPlacesRozrachunki()
{
    return static_cast<TDBPlacesRozrachunki *>(TPlaces::Place(siRozrachunki));
}

/// Whose document it is; siNone when nobody edits such.
static int PlaceOfGroup(TDocGroup group)
{
    switch (group) {
    case dgSales:
    case dgPurchases:
    case dgOtherSales:
    case dgOtherPurchases:
    case dgInternal:
        return siSprzedaz;
    case dgCash:
        return siKasa;
    case dgBank:
        return siBank;
    case dgSettlements:
        return siRozrachunki;
    default:
        return siNone;
    }
}

static int PlaceOfDocument(const QVariant &key)
{
    const QVariant kind = SqlWork->GetValue({"SELECT rodzaj FROM opng WHERE GUID = ?", key});
    return kind.isNull() ? int(siNone) : PlaceOfGroup(KindGroup(kind.toInt()));
}

bool TDBPlacesRozrachunki::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    if (mode == omDelete || !CheckOperation(roOther, GetLevel(), "opng|rodzaj|RO|visible"))
        return false;
    const QVariant document = mode == omNew ? QVariant() : KeyOrCurrent(key);
    const int owner = mode == omNew ? int(siRozrachunki) : PlaceOfDocument(document);
    const bool changed = owner == siRozrachunki
                             ? ModifyOwn(document, mode)
                             : owner != siNone && TPlaces::Place(owner)->ModifyItem(document, mode, extra);
    RefreshChanged();
    return changed;
}

void TDBPlacesRozrachunki::ViewItem(const QVariant &key)
{
    ModifyItem(key, omOther);
}

bool TDBPlacesRozrachunki::ModifyOwn(const QVariant &key, TOpenMode mode)
{
    constexpr int kinds[]{43, 44, 55, 56};
    TINgPoCOMRozrachunki document;
    if (mode == omNew) {
        QStringList names;
        for (const int kind : kinds)
            names += DocKinds(kind).Name;
        const int chosen = DBScreenApp->ChooseRadio("Nowy dokument rozrachunkowy", names);
        if (chosen < 0)
            return false;
        document.NewDoc = {.Kind = kinds[chosen]};
    }
    return document.ActivateByState(mode, key) && TERozrachunki(document).OpenRecord(document);
}

// For contractors and documents

bool TDBPlacesRozrachunki::Browse(const QVariant &contractor)
{
    if (contractor.isNull() || GetLevel() > rlNone)
        return TDBPlaces::Browse(contractor);
    DBScreenApp->ShowMessage("Brak uprawnień do przeglądania zaległości.\r\nUprawnienie: \"opng|rodzaj|RO|visible\"");
    return false;
}

bool TDBPlacesRozrachunki::ShowCashForInvoices(const QVariant &contractor, const QVariantList &ticked)
{
    TFlatCDSShell invoices(
        TSqlText(
            "SELECT O.GUID, O.GUID IN (?) AS Checked, D.nazwa AS Dokument, O.Numer, O.datawystaw, O.dataplatnosci, "
            "O.CPozostaloWal, W.Symbol AS WalutaSymbol FROM v_rozrachunki_otwarte O "
            "JOIN operdoc D ON D.rodzaj = O.rodzaj LEFT JOIN waluty W ON W.IDN = O.Waluta_rozliczen "
            "WHERE O.platnikGUID = ? AND O.CPozostaloWal > 0 AND ",
            ticked, contractor) +
        VisibleSettlements("O") + " ORDER BY O.dataplatnosci, O.idn");
    invoices.CheckFieldName = "Checked";
    invoices.FieldDefs() = {Unseen("Checked"),
                            Col("Dokument", "Dokument", 9),
                            Col("Numer", "Numer", 18),
                            Col("datawystaw", "Wystawiony"),
                            Col("dataplatnosci", "Termin"),
                            Money("CPozostaloWal", "Do zapłaty"),
                            Col("WalutaSymbol", "Waluta", 6)};
    invoices.Reopen();
    if (!invoices.HasRecords()) {
        DBScreenApp->ShowMessage("Ten kontrahent nie ma nierozliczonych należności.");
        return false;
    }
    if (!EDBChoiceExecuteChecked("Kreowanie operacji KP jako spłaty faktur", invoices,
                                 {.Size = QSize(800, 380), .NeedsTick = true}))
        return false;
    QStringList chosen;
    for (const QVariant &key : CheckedKeysOf(invoices))
        chosen += key.toString();
    TDecimal shown;
    ReadEachRow(*invoices.GetDataSet(), [&] {
        if (chosen.contains(invoices.KeyValueAsString()))
            shown += invoices["CPozostaloWal"]->AsDecimal();
    });
    const auto payment = DKasaBank->BeginPayment(chosen, dgCash);
    if (!payment)
        return false;
    const TDecimal open = (*payment)["zaplacono"]->AsDecimal();
    if (open != shown) // what lies on the counter is for all of them
        throw EError(QString("Ktoś inny rozliczył w tym czasie część tych faktur: było %1, a jest %2 do zapłaty.\n"
                             "Wybierz je jeszcze raz.")
                         .arg(FormatNumber(MoneyFormat, shown), FormatNumber(MoneyFormat, open)));
    return static_cast<TDBPlacesKasa *>(TPlaces::Place(siKasa))->Edit(*payment);
}

/// The list begins with somebody who has never got one. Who has paid from his own pocket hasn't either.
static bool MayHoldAdvance(const QVariant &holder)
{
    return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM v_rozrachunki_otwarte WHERE platnikGUID = ? "
                                     "AND grupaoper IN (?, ?) AND CPozostalo > 0",
                                     holder, int(dgCash), int(dgBank)}) > 0 ||
           DBScreenApp->AskYesNo(
               QString("%1 nie ma nierozliczonej zaliczki.\nCzy mimo to właśnie ta osoba zapłaciła za "
                       "ten dokument?")
                   .arg(TPlaces::Place(siKontrahent)->GetDisplayText(holder)),
               false);
}

bool TDBPlacesRozrachunki::SettleAdvance(const QString &invoice)
{
    return TDRozrachunki::SettleAdvance(invoice, [](QVariant &holder) {
        return TPlaces::Place(siKontrahent)->Choose(holder, "Wybierz zaliczkobiorce ") && MayHoldAdvance(holder);
    });
}
