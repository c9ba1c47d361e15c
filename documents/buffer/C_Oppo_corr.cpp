#include "C_Oppo_corr.h"

#include "documents/values/C_PositionValues.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/Formats.h"

TShellOppo_corr::TShellOppo_corr(TShellOpngE &header) : TShellBufferRows(header)
{
    SetupShell(kmList, "c", "GUID");
    DefaultSQL =
        "SELECT c.*, bv.shortname AS b_VatStr, jv.shortname AS j_VatStr, "
        "(SELECT IFNULL(SUM(k.ilosc), 0) FROM v_korekty_pozycji k WHERE k.guidkorpo = c.GUID_orig AND "
        "k.idnoper <> c.IdnOper_corr) AS skorygowano, IFNULL(o.ilosc, c.b_ilosc) AS ilosc_orig "
        "FROM oppo_corr_e c LEFT JOIN v_erp_vat bv ON bv.ID = c.b_idnvat LEFT JOIN v_erp_vat jv ON jv.ID = c.j_idnvat "
        "LEFT JOIN oppo o ON o.GUID = c.GUID_orig ORDER BY c.lp, c.GUID";
    MasterLinkField = "IdnOper_corr";
    Permissions = spEdit;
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
    return false;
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
