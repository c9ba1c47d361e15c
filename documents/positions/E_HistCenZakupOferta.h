#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "platform/forms/TFormDialog.h"

class TFGridList;

/// At which prices some goods were bought, and offered by suppliers, with their people beside it.
class TEHistCenZakupOferta : public TFormDialog
{
public:
    TEHistCenZakupOferta(const QString &goods, const QString &contractor);
    ~TEHistCenZakupOferta() override;

    const TDataSet &Chosen() const { return *FHistory.GetDataSet(); }

private:
    QWidget *ListOf(TFlatCDSShell &rows);
    void ReadHistory();
    void ShowOfSupplier();
    void ShowContacts();
    QString SupplierText() const;
    void ChangeOffer();

    const QString FGoods;
    QString FContactsOf;
    TFlatCDSShell FHistory, FSuppliers, FContacts;
    QList<TFGridList *> FLists;
};

/// The contractor and the price change to those that the user chose; false when he chose none.
bool ShowPriceHistory(const QString &goods, QString &contractor, TDecimal &price);
