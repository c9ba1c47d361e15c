#pragma once

#include "FR_Email.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

class QLabel;
class QLineEdit;
class TGridList;

/// Addresses to tick. Of a person only the first is shown until the user asks for all; what he types narrows the list.
class TEEmailAdressChoice : public TEOkCancelDlg
{
public:
    TEEmailAdressChoice(const TEmailAddresses &addresses, const QString &caption, const QString &contractorGUID);
    ~TEEmailAdressChoice() override;

    const TEmailAddresses &Addresses() const { return FAddresses; }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool CanAccept() override;

private:
    void CreateRows();
    void Add(const TEmailAddress &address);
    void BuildGrid();
    QLabel *NewSummary();
    TChoices Contractors() const;
    TEmailAddress &AddressAt(int row);
    bool IsShown() const;
    void Refilter();
    void AskForAddress();
    void OfferToKeep(const QString &email, const QString &contractorGUID);

    TEmailAddresses FAddresses;
    const QString FContractorGUID;
    TClientDataSet FRows; // LP is the place among the addresses
    TDataSource FSource;
    TGridList *const FGrid;
    QLineEdit *const FPhrase;
    QString FShownContractor = "ALL";
    bool FShowDuplicates = false;
};
