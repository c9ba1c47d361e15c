#include "C_TOBFillTowrNg.h"

#include "framework/data/SqlWork.h"
#include "platform/data/EachRow.h"
#include "production/construction/C_TOB.h"

TShellTOBFillTowrNg::TShellTOBFillTowrNg()
{
    SetupShell(kmList, {}, "GUID");
    Permissions = spEdit;
    DefaultSQL =
        "SELECT g.*, IFNULL(c.symbol, '') AS SymbolTowrNg, IFNULL(c.Nazwa, '') AS NazwaTowrNg "
        "FROM (SELECT MIN(GUID) AS GUID, Asortyment, ParamA, Asortyment_Nazwa, ParamA_Str, COUNT(*) AS Pozycji, "
        "SUM(ilosc_C_total) AS Masa, MAX(GUIDTowrNg) AS GUIDTowrNg, MAX(IFNULL(tag, -1)) AS FilterTag, "
        "matching, only_match, MAX(GUIDTowrNg <> stored_card) AS Proposed "
        "FROM temp_pr_tob WHERE Kind = 'D' GROUP BY Asortyment, ParamA) g "
        "LEFT JOIN TowrNg c ON c.GUID = g.GUIDTowrNg ORDER BY g.Asortyment_Nazwa, g.ParamA";
}

void TShellTOBFillTowrNg::SetGoods(const QString &goodsGUID)
{
    const QVariantList card = SqlWork->GetRowValues({"SELECT symbol, Nazwa FROM TowrNg WHERE GUID = ?", goodsGUID});
    EditIfNeeded();
    FieldByName("GUIDTowrNg")->SetValue(goodsGUID);
    FieldByName("SymbolTowrNg")->SetValue(card.value(0).toString());
    FieldByName("NazwaTowrNg")->SetValue(card.value(1).toString());
    FieldByName("FilterTag")->SetValue(goodsGUID.isEmpty() ? FieldByName("matching")->AsInteger() : 1);
    FieldByName("Proposed")->SetValue(1);
    Post();
}

void TShellTOBFillTowrNg::AssignGoods(const QVariant &group, const QString &goodsGUID)
{
    GotoRow(*GetDataSet(), KeyFieldName, group);
    SetGoods(goodsGUID);
}

void TShellTOBFillTowrNg::ResetGoodsAssignment()
{
    ForEachRow(*GetDataSet(), [this] {
        if (FieldByName("FilterTag")->AsInteger() == 1)
            SetGoods(FieldByName("only_match")->AsString());
    });
    First();
}

int TShellTOBFillTowrNg::GetChangeCount() const
{
    int count = 0;
    for (int row = 0; IsActive() && row < GetDataSet()->RecordCount(); ++row)
        count += GetDataSet()->ValueAt(row, FieldByName("Proposed")).toInt();
    return count;
}

void TShellTOBFillTowrNg::CancelChanges()
{
    TClientDataSetBrowseShell::CancelChanges();
    if (HasRecords())
        GetDataSet()->MarkAllRows("Proposed", 0);
}

void TShellTOBFillTowrNg::ApplyRecord()
{
    GetDataSet()->ForEachChange([this](TUpdateStatus) {
        SqlWork->ExecSQL({"UPDATE temp_pr_tob SET GUIDTowrNg = ? WHERE Kind = 'D' AND Asortyment = ? AND ParamA = ?",
                          FieldByName("GUIDTowrNg")->AsString(), FieldByName("Asortyment")->AsString(),
                          FieldByName("ParamA")->AsString()});
    });
    SqlWork->ExecSQL({"CALL pr_TOB_FillTowrNg_Apply(?)", Context});
}

void TShellTOBFillTowrNg::ApplyEnded(bool ok)
{
    TClientDataSetBrowseShell::ApplyEnded(ok);
    if (!ok)
        return;
    GetDataSet()->MergeChangeLog();
    RefreshAllRows();
    TobChanged();
}
