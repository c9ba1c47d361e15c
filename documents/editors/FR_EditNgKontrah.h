#pragma once

#include <QPointer>

#include "FR_DocumentAddresses.h"

class QLabel;
class TFormView;

/// The party of a document or an order: the contractor with his tax number and terms, payer, agent, bank account,
/// addresses, and the person whom it is for. It has no data of its own: it describes fields of the header, for the
/// form of the window that edits that header. What a contractor brings with him is the document's business.
class TFEditNgKontrah : public QObject
{
public:
    /// The check of the tax number is recorded under the host's number too.
    TFEditNgKontrah(TDataSource &header, int hostSysId);

    // What the host says before it asks for the description
    QString KontrahField = "KontrGUID", PlatnikField = "platnikGUID", AkwizytorField = "AkwizytorGUID";
    bool ShowsPlatnik = false, ShowsAkwizytor = false, ShowsOdbior = false, ShowsFinancialKind = false;
    bool IsRequired = false; // without him the document isn't saved
    std::function<bool()> CanChange = [] { return true; };
    /// The user has named him, and the document has accepted him.
    std::function<void()> KontrahChosen = [] {};
    /// "Nabywca", "Dostawca"
    QString Role = "Kontrahent";

    /// Finds him by typing and tells who he is: for the first page.
    TFormElement KontrahRow();
    TFormElement Describe();
    /// The form that was made of it.
    void ShowIn(TFormView &view);
    void ShowAddresses(const QString &objectGUID, const QString &objectKind);
    TDocumentAddresses Addresses;

    // True when the user chose one
    bool ChooseKontrah();
    bool ChoosePlatnik();
    bool ChooseAkwizytor();

    /// Asks the service that knows VAT payers. The contractor's card and the header learn the answer.
    void VerifyVatPayer();

private:
    TDataSet &Header() const;
    QString Value(const QString &field) const;
    void Write(const QString &field, const QVariant &value);
    /// With a search of the contractors' place.
    bool Choose(const QString &field, const std::function<bool(QVariant &key)> &search);

    TFormElement KontrahLookup();
    TFormElement ContractorBox();
    TFormElement TermsBox();
    TFormElement AccountBox();

    void AfterKontrahChoice();
    void HeaderChanged(const TField *field);
    /// Whose accounts the document may name.
    QString Payer() const;
    bool HasAccountBox() const;
    void ChooseAccount();
    void ShowAccount();
    void ShowBlocked();
    QString AssignedPerson();
    void AssignPerson();

    TDataSource &FHeader;
    const int FHostSysId;
    QPointer<TFormView> FView;
    QPointer<QLabel> FAccountLabel;
    // What was last shown; the server is asked only about others
    QString FContractor, FPayer, FPerson, FPersonName;
    int FAccount = 0;
};
