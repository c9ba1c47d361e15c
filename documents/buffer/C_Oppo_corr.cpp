#include "C_Oppo_corr.h"

#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/Columns.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "platform/data/Formats.h"

TShellOppo_corr::TShellOppo_corr(TShellOpngE &header) : TShellBufferRows(header)
{
    SetupShell(kmList, "c", "GUID");
    DefaultSQL =
        "SELECT c.*, bv.shortname AS b_VatStr, jv.shortname AS j_VatStr, (SELECT IFNULL(SUM(k.ilosc), 0) "
        "FROM v_korekty_pozycji k WHERE k.guidkorpo = c.GUID_orig AND k.idnoper <> c.IdnOper_corr) AS skorygowano, "
        "IFNULL(o.ilosc, c.b_ilosc) AS ilosc_orig, "
        "EXISTS (SELECT 1 FROM oppo_instancje i WHERE i.guid_oppo = c.GUID_orig) AS ma_egzemplarze "
        "FROM oppo_corr_e c LEFT JOIN v_erp_vat bv ON bv.ID = c.b_idnvat "
        "LEFT JOIN v_erp_vat jv ON jv.ID = c.j_idnvat LEFT JOIN oppo o ON o.GUID = c.GUID_orig ORDER BY c.lp, c.GUID";
    MasterLinkField = "IdnOper_corr";
    Permissions = spEdit;
    OnChange("j_Rodzaj_Przeliczenia", [this](TField *) { KeepDiscount(*GetDataSet(), "j_"); });
}

void TShellOppo_corr::CreateExtraFields()
{
    for (TField *const field : GetDataSet()->Fields())
        if (field->FieldName().startsWith("d_") || field->FieldName().startsWith("b_"))
            field->SetProviderFlags({});
    LeaveToServer("Changed");
    TShellBufferRows::CreateExtraFields();
}

QString TShellOppo_corr::EditableFigure() const
{
    if (!HasRecords() || FieldByName("deleted")->AsInteger() != 0)
        return {};
    switch (FieldByName("j_Rodzaj_Przeliczenia")->AsInteger()) {
    case rmNetPrice:
    case rmNetValueDiscount:
    case rmNetPriceViaGross:
        return "j_cenanet";
    case rmNetValue:
        return "j_wartnetWal";
    case rmGrossValue:
        return "j_wartbrt";
    case rmGrossPrice:
        return "j_cenabrt";
    default:
        return {};
    }
}

bool TShellOppo_corr::IssuesMore() const
{
    const TDecimal change =
        HasRecords() ? FieldByName("j_ilosc")->AsDecimal() - FieldByName("b_ilosc")->AsDecimal() : 0;
    const int direction = Header.RecordValue("TwTyp");
    return (direction == sdReceipt && change > 0) || (direction == sdIssue && change < 0);
}

/// No more can be taken back than there was.
bool TShellOppo_corr::CanPost()
{
    const TDecimal original = FieldByName("ilosc_orig")->AsDecimal(),
                   corrected = -FieldByName("skorygowano")->AsDecimal(),
                   change = FieldByName("j_ilosc")->AsDecimal() - FieldByName("b_ilosc")->AsDecimal(),
                   left = original - corrected;
    if (change >= 0 || left + change >= 0)
        return true;
    const auto number = [](const TDecimal &quantity) { return FormatNumber("###,###,##0.00", quantity); };
    GetDataSet()->Cancel();
    DBScreenApp->ShowWarning(
        QString("Korygowana wartość ilości została przekroczona:\noryginalnie było: %1\ndotychczas "
                "skorygowano: %2\nmożesz skorygować: %3\nkorygujesz: %4")
            .arg(number(original), number(corrected), number(left), number(change)));
    throw EAbort(*FieldByName("j_ilosc"));
}

TSqlText TShellOppo_corr::Recompute() const
{
    return {"CALL opng_E_LetPostCorr('Update.all.oppo_corr_e.rows', ?, '', '')", Header.KeyValue()};
}

bool TShellOppo_corr::Remove()
{
    PostIfEditing();
    if (!HasRecords())
        return false;
    if (FieldByName("Changed")->AsInteger() == 1) {
        DBScreenApp->ShowWarning("Nie można usunąć pozycji skorygowanej.");
        return false;
    }
    Set("deleted", 1);
    Post();
    return true;
}

void TShellOppo_corr::ResetToOriginal(bool lock)
{
    CancelIfEditing();
    if (!HasRecords())
        return;
    TShellOpngE::Change(
        {"CALL opng_E_LetPostCorr('Reset.to.oryginal.1.oppo_corr_e.row', ?, ?, '')", KeyValue(), lock ? "1" : ""});
    ReopenKeepGuid();
    Header.GetDataSet()->RefreshRecord();
}

void TShellOppo_corr::RecalcAll()
{
    PostIfEditing();
    TShellOpngE::Change(Recompute());
    ReopenKeepGuid();
    Header.GetDataSet()->RefreshRecord();
}

void TShellOppo_corr::AskForReturnedPieces(const QVariant &row)
{
    const TDecimal left =
        SqlWork->GetFloatValue({"SELECT j_ilosc FROM oppo_corr_e WHERE GUID = ? AND d_ilosc < 0", row});
    if (left.IsZero()) // all of them come back, or none
        return;
    TFlatCDSShell pieces(
        {"SELECT e.GUID IS NOT NULL AS checked, o.GUID, t.kod_kreskowy, t.nr_seryjny, t.uwagi FROM oppo_corr_e c "
         "JOIN oppo_instancje o ON o.guid_oppo = c.GUID_orig JOIN towrng_instancje t ON t.GUID = o.guid_instancji "
         "LEFT JOIN oppo_instancje_e e ON e.guid_oppo = c.GUID AND e.guid_instancji = o.guid_instancji "
         "WHERE c.GUID = ? AND (t.lastOplustGUID = o.GUID OR e.GUID IS NOT NULL) ORDER BY o.dataoper, o.GUID",
         row});
    pieces.CheckFieldName = "checked";
    pieces.FieldDefs() = {Col("kod_kreskowy", "Kod kreskowy", 20), Col("nr_seryjny", "Nr seryjny", 20),
                          Col("uwagi", "Uwagi", 30)};
    pieces.Reopen();
    const int all = pieces.GetDataSet()->RecordCount();
    const int back = all - std::min(int(left.ToDouble()), all);
    if (back == 0 || back == all || pieces.CheckedRows().size() == back)
        return;
    do {
        if (!EDBChoiceExecuteChecked(QString("Które egzemplarze wracają? Zaznacz: %1").arg(back), pieces))
            return;
    } while (pieces.CheckedRows().size() != back);
    TShellOpngE::Change(
        {"CALL _ng_e_rec_do('Need.Update', ?, '', ''); DELETE FROM oppo_instancje_e WHERE guid_oppo = ?; "
         "INSERT INTO oppo_instancje_e (GUID, guid_oppo, guid_instancji, ilosc, areaGUID, rodzaj, idnoper, dataoper) "
         "SELECT _New_GUID(), ?, guid_instancji, 1, areaGUID, ?, ?, NOW() FROM oppo_instancje WHERE GUID IN (?)",
         Header.KeyValue(), row, row, Header["rodzaj"]->Value(), Header.KeyValue(), CheckedKeysOf(pieces)});
}
