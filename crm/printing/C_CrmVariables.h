#pragma once

#include "printing/documents/C_PrintedDocument.h"

/// Events while they are being printed: their rows, and of an offer also its order document and what was agreed.
/// Templates ask for it by names: see VARIABLES.md beside this file. The datasets belong to the presenter.
struct TPrintedEvents
{
    QString Scenario;
    TClientDataSet *Rows = nullptr;   // the events themselves
    TClientDataSet *Offer = nullptr;  // a row of v_crm_offers
    TClientDataSet *Goods = nullptr;  // those of the version that is printed
    TPrintedDocument Document;        // what documents say of the offer
    TClientDataSet *Agreed = nullptr; // one row, a column for each field of the form
    QString Version;                  // "2.01": of the goods and of what was agreed
    bool IsPresentVersion = true;

    /// Null when there is no such field.
    QVariant FormValue(const QString &field) const;
    /// What the offer is worth, in its currency.
    TDecimal Worth() const;
};

/// The value stays when events do not know the name, or have nothing to say about it now.
void GetEventVariable(const TPrintedEvents &events, const QString &name, QVariant &value);
/// "Konstrukcje stalowe 36 miesięcy (z montażem)"; "-" for what is not in the list of warranties.
QString WarrantyText(const QString &warranty, const QString &extension);
/// How to reach who has reported an event: the medium as contacts have it, 0 for a telephone.
QString GetReporterContact(const QString &event, int medium);
