#pragma once

#include "C_Umowy.h"
#include "FR_XMLDataList.h"
#include "crm/editors/E_CommisionCard.h"

/// The card of offers, agreements and certificates, and of orders and contracts: the event with the document that goes
/// along, and what was agreed.
class TEUmowy : public TECommisionCard, private IXMLFormOwner
{
    Q_OBJECT
public:
    explicit TEUmowy(TShlEUmowy &event);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    /// The pages are those of a kind.
    bool CanShow(const TDataSet &list, int place) const override;
    void Navigate(TNavigate where) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoPresent(int kind) override;

private:
    struct TLayout;
    const TLayout &Layout() const;

    void ShowAgreements();

    // Pages
    TFormElement OfferForm();
    TFormElement CostOrderForm();
    TFormElement AgreementsForm();
    QString OfferText() const;
    void ChooseVersion();

    // Commands
    void AddOfferCommands();
    void EditOffer();
    void EditAgreements();
    void AttachFile();
    TFRXMLDataList *ChooseAgreements() const;
    void PreviewVersion();
    void ShowLastComments() const;

    // IXMLFormOwner
    void InitRecord(TDataSet &record, bool isNew) override;
    void ProvideLookup(TRepFieldPropsItem &field) override;
    void Present(TPrintKind kind, const TAgreement &agreement) override;
    bool SaveCard() override { return !HasChanges() || ApplyUpdates(); }
    void PrintVersion(TPrintKind kind, int version, const TAgreement &agreement);

    TShlEUmowy &FEvent;
    TFRXMLDataList *FAgreements = nullptr, *FDocuments = nullptr;
    int FVersion = 0; // of the offer's goods, in sight
};
