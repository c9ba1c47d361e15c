#include "C_KasaBank.h"

#include "documents/guards/C_DocumentLock.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/register/C_Operacje.h"
#include "documents/settlement/C_Settling.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"

TShellKasaBank::TShellKasaBank(TDocGroup group) : FGroup(group)
{
    const bool cash = group == dgCash;
    SetupShell(kmList, "O", "GUID");
    DeletedFieldName = "deleted";
    FieldDefs() = {
        Col("Biuro", cash ? "Kasa" : "Rachunek", 18).Frozen(),
        Col("nrraportu", "Raport", 11).Frozen(),
        Col("Dokument", "Dokument", 9),
        cash ? Col("Numer", "Numer", 15) : Unseen("Numer"),
        Col("datawystaw", "Data"),
        Col("kontrsymbol", "Kontrahent", 13),
        Col("opis", "Opis", 30),
        Money("wplata", cash ? "Przychód" : "Wpływ").ZeroAs(" "),
        Money("wyplata", "Rozchód").ZeroAs(" "),
        Money("Saldo", "Saldo"),
        Col("WalutaSymbol", "Waluta", 5),
        Money("CPozostaloWal", "Do rozliczenia").ZeroAs(" "),
        Col("kontrnazwa", "Nazwa kontrahenta", 30).Hidden(),
        Col("idnuser", "Wystawił", 12).Hidden(),
    };
    const TSqlText desks = cash ? "SELECT idn, nazwakasy AS nazwa FROM kasy ORDER BY idn"
                                : "SELECT Idn AS idn, NazwaKonta AS nazwa FROM banki ORDER BY Idn";
    DefineFilters(cash ? "cdsKasa" : "cdsBank",
                  {NumberFilter("O.nrkasy", cash ? "Kasa" : "Rachunek", desks),
                   Filter("O.nrraportu", "Raport").Flags({ffEqu, ffLike, ffLikeBegin}, ffEqu),
                   Filter("O.datawystaw", "Data").Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween),
                   Filter("O.kontrsymbol", "Kontrahent").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
                   Filter("O.opis", "Opis").Flags({ffLike, ffLikeBegin}, ffLike)});
}

QStringList TShellKasaBank::Views()
{
    return {"Otwarte raporty", "Wszystkie"};
}

TDesk TShellKasaBank::Desk() const
{
    return {FGroup, FieldByName("nrkasy")->AsInteger()};
}

/// The report that was begun last, of each desk. All reports, when others are asked for.
void TShellKasaBank::FindOpenReports()
{
    FOpenReports.reset();
    if (GetOpenParam() != kvOpenReports || ShowDeleted)
        return;
    FOpenReports.emplace();
    const auto desks = SqlWork->GetConnection()->Select("SELECT DISTINCT nrkasy FROM opng WHERE nrkasy <> 0");
    for (const TSqlResult::TRow row : desks->Rows()) {
        const int desk = desks->Value(row, 0).toInt();
        const QVariant report =
            SqlWork->GetValue({"SELECT nrraportu FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? "
                               "AND bilans ORDER BY idn DESC LIMIT 1",
                               int(FGroup), desk});
        if (report.isValid())
            FOpenReports->emplace_back(desk, report.toString());
    }
}

/// Named one by one they are found without reading through all that ever were.
TSqlText TShellKasaBank::InOpenReports(const QString &alias) const
{
    if (!FOpenReports)
        return "TRUE";
    QList<TSqlText> reports{"FALSE"};
    for (const auto &[desk, report] : *FOpenReports)
        reports += TSqlText::Name(alias + ".nrkasy") + TSqlText(" = ? AND ", desk) +
                   TSqlText::Name(alias + ".nrraportu") + TSqlText(" = ?", report);
    return "(" + TSqlText::Joined(reports, " OR ") + ")";
}

/// The balance is that of the whole report, whatever the list leaves out.
TSqlText TShellKasaBank::GetDefaultSQL()
{
    const TSqlText ofGroup = " FROM v_kasa_bank S WHERE " + KindsOfGroupsCondition({FGroup}, "S") + " AND ";
    return TSqlText("SELECT O.GUID, O.rodzaj, O.nrkasy, O.nrraportu, O.datawystaw, O.KontrGUID, O.kontrsymbol, "
                    "O.kontrnazwa, O.idnuser, O.deleted, ") +
           (FGroup == dgCash ? "(SELECT nazwakasy FROM kasy WHERE idn = O.nrkasy)"
                             : "(SELECT NazwaKonta FROM banki WHERE Idn = O.nrkasy)") +
           " AS Biuro, D.nazwa AS Dokument, IF(O.grupaoper = 6, O.nrdokkas, '') AS Numer, LEFT(O.opis, 250) AS opis, "
           "O.TempWn AS wplata, O.TempMa AS wyplata, B.Saldo, W.Symbol AS WalutaSymbol, "
           "IF(O.rozrachunek = 1, ABS(O.CKwotaWal) - ABS(O.CRozliczoneWal), 0) AS CPozostaloWal "
           "FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj LEFT JOIN waluty W ON W.IDN = O.Waluta "
           "LEFT JOIN (SELECT S.idn, S.bilans, SUM(S.wplata - S.wyplata) OVER (PARTITION BY S.nrkasy, S.nrraportu "
           "ORDER BY S.bilans DESC, S.datawystaw, S.idn) AS Saldo" +
           ofGroup + InOpenReports("S") +
           ") B ON B.idn = O.idn LEFT JOIN (SELECT S.nrkasy, S.nrraportu, MIN(S.idn) AS idn" + ofGroup +
           InOpenReports("S") +
           " AND S.bilans GROUP BY S.nrkasy, S.nrraportu) P ON P.nrkasy = O.nrkasy AND P.nrraportu = O.nrraportu "
           "ORDER BY O.nrkasy, P.idn, B.bilans DESC, O.datawystaw, O.idn";
}

TSqlText TShellKasaBank::PrepareBaseSQL()
{
    FindOpenReports();
    TSqlText sql = AddSQLWhere(TClientDataSetBrowseShell::PrepareBaseSQL(), VisibleDocuments("O", {FGroup}));
    if (FGroup == dgCash)
        sql = AddSQLWhere(sql, DSlowniki->ShlKasy.Condition("O.nrkasy"));
    return AddSQLWhere(sql, InOpenReports("O"));
}

/// A record that is read again may have begun a report.
TSqlText TShellKasaBank::GetSQLOfKeys(const QVariantList &keys)
{
    return AddSQLWhere(PrepareFilteredSQL(PrepareBaseSQL()), TSqlText("O.GUID IN (?)", keys));
}

static bool RefuseDeleting(const QString &why)
{
    DBScreenApp->ShowMessage(why);
    return false;
}

bool TShellKasaBank::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QString document = (key.isValid() ? key : KeyValue()).toString();
    const auto row = SqlWork->OpenQuery(
        {"SELECT O.*, (SELECT bilans FROM v_kasa_bank WHERE GUID = O.GUID) AND (SELECT COUNT(*) FROM v_kasa_bank R "
         "WHERE R.grupaoper = O.grupaoper AND R.nrkasy = O.nrkasy AND R.nrraportu = O.nrraportu) > 1 AS zaczyna "
         "FROM opng O "
         "WHERE O.GUID = ?",
         document});
    const TDataSet &header = *row;
    if (header.IsEmpty() || !CheckKindRight(header["rodzaj"]->AsInteger(), roDelete))
        return false;
    if (!deleted) // its amount is gone, and perhaps its report closed
        return RefuseDeleting("Usuniętego dokumentu nie można przywrócić. Wystaw nowy.");
    if (AccessToDocument(header) != raFull)
        return false;
    TDocumentLock lock;
    if (!lock.Take("opng", document))
        return RefuseDeleting("Nie mogę usunąć tego dokumentu, gdyż ktoś właśnie nad nim pracuje.");
    const TRaport raport = DKasaBank->RaportOf(document);
    if (!raport.IsOpen)
        return RefuseDeleting(QString("Raport %1 jest już zamknięty.").arg(raport.Number));
    if (!header["CRozliczone"]->AsDecimal().IsZero())
        return RefuseDeleting("Dokument jest rozliczony. Najpierw cofnij jego rozliczenie.");
    const QString before = header["zaczyna"]->AsBoolean() ? DKasaBank->RaportBefore(raport) : QString();
    if (header["zaczyna"]->AsBoolean()) {
        if (before.isEmpty())
            return RefuseDeleting("Raport ma dokumenty, więc jego stanu początkowego nie można usunąć.");
        if (!DBScreenApp->AskYesNo(QString("Raport %1 ma już dokumenty. Wrócą do raportu %2, który otworzy się na nowo."
                                           "\nCzy tak ma być?")
                                       .arg(raport.Number, before),
                                   false))
            return false;
    } else if (FGroup == dgCash) {
        const QString shortage =
            DKasaBank->CashShortage(raport, document, header["datawystaw"]->AsDate(), 0, "bez tego dokumentu");
        if (!shortage.isEmpty() && !DBScreenApp->AskYesNo(shortage + "\nCzy mimo to go usunąć?", false))
            return false;
    }
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL kelt_kasa_tools('CHECK', ?, ?, ?, ?, '')", document, int(raport.Desk.Group),
                      raport.Desk.Number, raport.Number});
    if (!before.isEmpty())
        SqlWork->ExecSQL({"CALL kelt_kasa_tools('BACK', ?, ?, ?, ?, '')", document, int(raport.Desk.Group),
                          raport.Desk.Number, before});
    SqlWork->ExecSQL(
        {"UPDATE opng SET zaplacono = 0, TempWn = 0, TempMa = 0, CKwota = 0, CKwotaWal = 0 WHERE GUID = ?", document});
    RecomputeSettled(document);
    const bool marked = TClientDataSetBrowseShell::SetDeletedFlag(document, deleted);
    if (marked)
        save.Commit();
    return marked;
}
