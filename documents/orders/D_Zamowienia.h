#pragma once

#include "C_NgPoZamow.h"
#include "documents/engine/D_Dokument.h"
#include "platform/data/TDataSource.h"

/// One order whose fields follow one another, as those of a TDSprzedaz do:
///
///     TDZamowienia order;
///     if (order.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = customer, .SourceWarehouse = 1})) {
///         order.AddPosition(gate, 2);
///         order.GetDocObject().ApplyChanges();
///     }
class TDZamowienia : public TDDokument
{
    Q_OBJECT
public:
    TDZamowienia();

    TINgPoCOMZamowienia &GetDocObject() { return FOrder; }
    TShlZmPo &Positions() { return FOrder.Positions; }

    // False when it may not be; the user has been told.
    bool NewDocument(const TNgTransact &start, IDocumentSource *source = nullptr);
    bool OpenDocument(const QString &guid) { return FOrder.ActivateByState(omEdit, guid); }

private:
    void WireHeader();
    void WirePositions();
    void HandDownToPositions(const TField &changed, const char *field);
    void ChooseWarehouse();

    TINgPoCOMZamowienia FOrder;
    TDataSource FHeader{nullptr, FOrder.GetDataSet()};
    QMap<QString, QVariant> FFormer; // of the header, until all has followed a change
};
