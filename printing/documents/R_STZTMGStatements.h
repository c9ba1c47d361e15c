#pragma once

#include "C_PrintedDocument.h"
#include "platform/data/TClientDataSet.h"
#include "reports/print/TRPresentRepPersist.h"

/// Printouts around documents that are about no single one: books, declarations, lists made from many orders, labels.
class TRSTZTMGStatements : public TRPresentRepPersist
{
protected:
    bool Execute() override;
    void GetVariable(const QString &name, QVariant &value) override;

    /// Nothing for documents and orders, whose rows are opened otherwise; false when there is nothing to print, and the
    /// user knows why.
    std::optional<bool> OpenStatement();

    bool OpenHeader(const TSqlText &sql);
    TClientDataSet &OpenUniversal(const TSqlText &sql);
    TClientDataSet &OpenCallValue(int number, const TSqlText &sql);
    void ShowUnder(const QStringList &names, TClientDataSet &rows);
    static void HideCosts(TClientDataSet &positions);

    TPrintedDocument FDocument;
    std::map<QString, std::unique_ptr<TClientDataSet>> FOnDemand;

private:
    bool OpenShownRows();
    bool OpenDeclaration();
    void TellMonth(QDate month);
    bool OpenBook();
    bool OpenYearlyBook();
    void ListOrders();
    bool OpenOrdersList();
    bool OpenDriversStatement();
    bool OpenAgentsList();
    bool OpenFundGroups();
    bool OpenFundInformation();

    QVariantList FReliefs; // that the buyer will know of once the printout is out
};
