#include "C_VatE.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TClientDataSet.h"

TShellVatE::TShellVatE(TDataSet &header, QObject *owner) : TVatRows(owner)
{
    FHeader = &header;
    GetDataSet()->SetOnFilterRecord([this](TDataSet *) { return IsRowShown(); });
}

void TShellVatE::Load()
{
    const QVariant current = KeyValue();
    DefaultSQL = {"SELECT V.IdVat, R.shortname AS vat_shortName, V.Netto, V.Vat, V.Brutto, V.NettoWal, V.VatWal, "
                  "V.BruttoWal, V.Fixed FROM opng_vat_e V JOIN v_erp_vat R ON R.ID = V.IdVat WHERE V.IdnOper = ? "
                  "ORDER BY R.IdOrder",
                  (*FHeader)["GUID"]->AsString()};
    Close();
    Reopen();
    GetDataSet()->SetFiltered(true);
    if (!current.isNull())
        LocateKey(current);
    Q_EMIT TableChanged();
}

bool TShellVatE::IsRowShown() const
{
    return FOffersAllRates || CurrentRow() != TVatRow{.Entry = CurrentRow().Entry};
}

void TShellVatE::OfferAllRates(bool offer)
{
    FOffersAllRates = offer;
    if (IsActive())
        ReapplyFilter(GetDataSet());
    First();
}

bool TShellVatE::ApplyTyped()
{
    PostIfEditing();
    if (GetDataSet()->ChangeCount() == 0)
        return false;
    const QString document = (*FHeader)["GUID"]->AsString();
    TSaveScope save(*SqlWork->GetConnection());
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        QList<TSqlText> values{TSqlText("Fixed = ?", FieldByName("Fixed")->AsInteger())};
        for (const TVatColumn &column : VatColumns)
            values += TSqlText::Name(column.Field) + TSqlText(" = ?", FieldByName(column.Field)->Value());
        SqlWork->ExecSQL("UPDATE opng_vat_e SET " + TSqlText::Joined(values, ", ") +
                         TSqlText(" WHERE IdnOper = ? AND IdVat = ?", document, KeyValue()));
    });
    SqlWork->ExecSQL({"CALL _ng_E_LetPost('vat.to.ng', 'OP', ?, '', '')", document});
    save.Commit();
    GetDataSet()->MergeChangeLog();
    return true;
}

void TShellVatE::FollowPositionsAgain()
{
    CancelIfEditing();
    GetDataSet()->CancelUpdates();
    const QString document = (*FHeader)["GUID"]->AsString();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"UPDATE opng_vat_e SET Fixed = 0 WHERE IdnOper = ?", document});
    SqlWork->ExecSQL({"CALL _ng_E_LetPost('vat.to.ng', 'OP', ?, '', '')", document});
    save.Commit();
    if (auto *const header = qobject_cast<TClientDataSet *>(FHeader); header && !header->IsEditing())
        header->RefreshRecord(); // else it is read again once it is posted
    Load();
}
