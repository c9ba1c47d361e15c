#include "E_Rozlicz.h"

#include "D_Rozlicz.h"
#include "documents/header/C_HeaderTexts.h"
#include "documents/values/C_RowChanges.h"
#include "finance/settlements/C_Rozrachunki.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TViewSearch.h"

TERozlicz::TERozlicz(const TINgPoCOMDokumenty &document)
    : TEOkCancelDlg(SettleDialogCaption(*document.GetNgDataSet())), FDocument(document.GetHeaderGUID()),
      FCurrency(SqlWork->GetStringValue(
          {"SELECT Symbol FROM waluty WHERE IDN = ?", document["Waluta_rozliczen"]->AsInteger()}))
{
    DefineRows(document);
    FRows.Reopen();
    FAvailable = document["CKwotaWal"]->AsDecimal().Abs() - document["CRozliczoneWal"]->AsDecimal().Abs() + Sum("Bylo");
    SetForm(Form{Text([this] { return RemainderText(); }).Heading(), Grid(FRows.DS()).Lines(12)});
    auto *const list = findChild<TGridList *>();
    list->SetEmptyText("Ten płatnik nie ma otwartych dokumentów po drugiej stronie, w tej samej walucie.\n"
                       "Faktura w innej walucie znajdzie się tutaj, gdy w jej karcie wybierzesz "
                       "\"Dokument | Zmień walutę rozliczeń\".");
    list->SetOption(dgNewItemRow, false);
    list->SetOption(dgFooter, true);
    list->SetFooterRowCount(1);
    list->SetAutoFitColWidths(true);
    list->OnFooterText = [this](TField *column, int) {
        return column->FieldName() == "Rozlicz" ? FormatNumber(MoneyFormat, Sum("Rozlicz")) : QString();
    };
    list->SetIndicators(inOrdinal | inCheck);
    list->Model()->IsChecked = [this](int row) {
        return !FRows.GetDataSet()->ValueAt(row, FRows["Rozlicz"]).value<TDecimal>().IsZero();
    };
    list->Model()->SetChecked = [this](int, bool checked) { Choose(checked); };
    list->Search().ListFieldName = "Numer";
    connect(FRows.GetDataSet(), &TDataSet::AfterPost, this, [this] { View()->Refresh(); });
    list->AllowDelete = false;
    list->DisableDownKeyAppend = true;
    list->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 125);
    // The number that stands on the bank's statement finds its document, and Enter settles that. So does Space, and
    // takes nothing back. Where too much is settled, that is to be lowered.
    if (Remains() >= 0) {
        list->findChild<TViewSearch *>()->OnTaken = [this] { Choose(true); };
        FRows.Locate("Rozlicz", 0);
    }
    AddSideButton(
        "Od najstarszych", [this] { PayOldestFirst(); }, "view-sort-ascending");
    AddSideButton(
        "Cofnij wszystkie", [this] { TakeAllBack(); }, "edit-undo");
}

void TERozlicz::DefineRows(const TINgPoCOMDokumenty &document)
{
    const TDecimal amount = document["CKwotaWal"]->AsDecimal();
    const int side = document["CWN"]->AsInteger() != 0 ? amount.Sign() : -amount.Sign();
    const QStringList parties = SqlWork
                                    ->GetStringValue({"SELECT _Settling_Parties(?, ?)",
                                                      document["platnikGUID"]->Value(), document["KontrGUID"]->Value()})
                                    .split(',');
    FRows.DefaultSQL =
        TSqlText(
            "SELECT O.GUID, D.nazwa AS Dokument, O.Numer, O.datawystaw, "
            "O.dataplatnosci, ABS(O.CKwotaWal) AS Kwota, ABS(O.CPozostaloWal) + IFNULL(S.kwota, 0) AS Otwarte, "
            "IFNULL(S.kwota, 0) AS Bylo, IFNULL(S.kwota, 0) AS Rozlicz, LEFT(O.opis, 250) AS opis "
            "FROM v_rozrachunki O JOIN operdoc D ON D.rodzaj = O.rodzaj "
            "LEFT JOIN (SELECT idnoper, ABS(SUM(kwotawal)) AS kwota FROM rozrach "
            "WHERE idnoper2 = ? GROUP BY idnoper) S ON S.idnoper = O.GUID "
            "WHERE (O.platnikGUID IN (?) OR O.KontrGUID IN (?)) AND O.Waluta_rozliczen = ? AND O.deleted = 0 AND SIGN(O.CKwotaWal) = ? "
            "AND (S.kwota IS NOT NULL OR EXISTS (SELECT 1 FROM v_rozrachunki_otwarte WHERE GUID = O.GUID)) AND ",
            FDocument, parties, parties, document["Waluta_rozliczen"]->AsInteger(), -side) +
        VisibleSettlements("O") + " ORDER BY S.kwota IS NULL, O.dataplatnosci, O.idn";
    FRows.FieldDefs() = {
        Money("Rozlicz", "Rozliczam").OnValidate([this](TField *amount) {
            const TDecimal most = FRows["Otwarte"]->AsDecimal();
            if (amount->AsDecimal() < 0 || amount->AsDecimal() > most)
                throw EError("Z tego dokumentu można rozliczyć najwyżej " + FormatNumber(MoneyFormat, most) + ".");
        }),
        Col("Dokument", "Dokument", 10).ReadOnly(),
        Col("Numer", "Numer", 18).ReadOnly(),
        Col("datawystaw", "Wystawiony").ReadOnly(),
        Col("dataplatnosci", "Termin").ReadOnly(),
        Money("Kwota", "Kwota").ReadOnly(),
        Money("Otwarte", "Do rozliczenia").ReadOnly(),
        Col("opis", "Opis", 24).ReadOnly(),
    };
}

TDecimal TERozlicz::Sum(const char *column) const
{
    return FRows.GetDataSet()->Aggregate(QString("Sum(%1)").arg(column)).value<TDecimal>();
}

TDecimal TERozlicz::Remains() const
{
    return FAvailable - Sum("Rozlicz");
}

QString TERozlicz::RemainderText() const
{
    const TDecimal remains = Remains();
    return QString(remains < 0 ? "Wybrano za dużo o %1 %2" : "Pozostaje do rozliczenia: %1 %2")
        .arg(FormatNumber(MoneyFormat, remains.Abs()), FCurrency);
}

/// The current document, as far as this one pays it, or not at all.
void TERozlicz::Choose(bool chosen)
{
    const TDecimal now = FRows["Rozlicz"]->AsDecimal();
    if (chosen == now.IsZero())
        PutAmount(*FRows.GetDataSet(), "Rozlicz", chosen ? std::min(FRows["Otwarte"]->AsDecimal(), Remains()) : 0);
    FRows.PostIfEditing();
    setProperty(Signs::Typed, true);
}

void TERozlicz::PayOldestFirst()
{
    FRows.PostIfEditing();
    ChangeEveryRow(*FRows.GetDataSet(), [this] {
        const TDecimal now = FRows["Rozlicz"]->AsDecimal(),
                       more = std::min(FRows["Otwarte"]->AsDecimal() - now, Remains());
        if (more > 0)
            PutAmount(*FRows.GetDataSet(), "Rozlicz", now + more);
    });
    View()->Refresh();
}

void TERozlicz::TakeAllBack()
{
    FRows.PostIfEditing();
    ChangeEveryRow(*FRows.GetDataSet(), [this] { PutAmount(*FRows.GetDataSet(), "Rozlicz", 0); });
    View()->Refresh();
}

/// With this document since its window was opened, for people to read.
QString TERozlicz::SettledMeanwhile() const
{
    QStringList others;
    for (const auto now = SqlWork->OpenQuery(FRows.DefaultSQL); !now->Eof(); now->Next()) {
        const QVariant before = FRows.GetDataSet()->Lookup("GUID", (*now)["GUID"]->Value(), "Bylo");
        const TDecimal more = (*now)["Bylo"]->AsDecimal() - ToDecimal(before).value_or(0);
        if (more != 0)
            others += (*now)["Numer"]->AsString() + ": " + FormatNumber(MoneyFormat, more) + " " + FCurrency;
    }
    return others.join(u'\n');
}

/// By a colleague, who has begun at the other end.
bool TERozlicz::IsSettled(const QList<TSettlement> &pairs) const
{
    const auto now = SqlWork->OpenClientDataSet(FRows.DefaultSQL);
    return std::ranges::all_of(pairs, [&](const TSettlement &one) {
        return ToDecimal(now->Lookup("GUID", one.Document, "Bylo")) == one.Amount;
    });
}

/// Written while the dialog is there: a refusal of the server leaves on the screen what was chosen.
bool TERozlicz::CanAccept()
{
    FRows.PostIfEditing();
    if (Remains() < 0) {
        DBScreenApp->ShowWarning(RemainderText() + ".");
        return false;
    }
    // Only the pairs that the user has changed.
    QList<TSettlement> settled;
    QStringList undone, open;
    ReadEachRow(*FRows.GetDataSet(), [&] {
        const TDecimal before = FRows["Bylo"]->AsDecimal(), now = FRows["Rozlicz"]->AsDecimal();
        if (now != before && !before.IsZero())
            undone += FRows.KeyValueAsString();
        if (now.IsZero() && !before.IsZero())
            open += FRows["Numer"]->AsString() + ": " + FormatNumber(MoneyFormat, before) + " " + FCurrency;
        if (now != before && !now.IsZero())
            settled += {FRows.KeyValueAsString(), now};
    });
    if (!open.isEmpty() && !DBScreenApp->AskYesNo("Czy cofnąć rozliczenie z:\n" + open.join(u'\n') + "\n?", false))
        return false;
    FHasChanged = !settled.isEmpty() || !undone.isEmpty();
    if (FHasChanged && undone.isEmpty() && IsSettled(settled)) {
        DBScreenApp->ShowInfo("To samo rozliczono w tym czasie na innym stanowisku.");
        return true;
    }
    if (FHasChanged && !DBScreenApp->AskDespite("rozliczono", SettledMeanwhile()))
        return false;
    if (FHasChanged)
        DRozlicz->Settle(FDocument, settled, undone);
    return true;
}
