#pragma once

#include "C_CrmVariables.h"
#include "printing/documents/C_SpokenLanguage.h"
#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints events: offers with their goods and what was agreed, orders and contracts, cards and lists of events,
/// complaints, task cards, the plan of a week, requests for business trips. Whoever has an event's key asks
///
///     RCRMPresentRep->PresentObject({}, offer, {}, {}, {}, pmMail);
///
/// and gets the usual printout of its kind. RAutoPresentRep does the same but for offers, which it takes for the order
/// documents that they are, too.
/// Nobody gets an event on paper that he does not see on the screen, nor another's private comments.
class TRCRMPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    TRCRMPresentRep();

    static QString UsualScenario(const QString &event);
    /// The entry in the log of an event whose offer or agreement has been printed, mailed or exported, with its
    /// version: that of the goods, a dot, and that of what was agreed. Goods so offered are kept.
    static inline const QString SentEntry = "DOC_VER_PRINTED";

protected:
    bool Execute() override;
    bool ResolveScenario() override;
    std::optional<TPrintScenario> LoadScenario() override;
    bool BuildCollector() override;
    void SetExportBaseNames() override;
    void GetVariable(const QString &name, QVariant &value) override;
    TMail NewMail() override;
    void FinishPresent() override;

private:
    struct TPaper;
    static const TPaper *PaperOf(const QString &scenario);

    // The rows. Each is false when there is nothing to print, and the user knows why.
    bool OpenOffer();
    bool OpenAgreement();
    bool OpenCard();
    bool OpenCards();
    bool OpenComplaint();
    bool OpenPlan();
    bool OpenTaskCard();
    bool OpenOfferList();
    bool OpenTripRequest();

    bool ReadAgreed();
    void TakeTermsOfVersion();
    void OpenOffersOwnSets();
    void NameInHead(const char *title);
    void OpenEvents(const QStringList &keys);
    void OpenPersons();
    bool HasRows(const TClientDataSet &rows) const;
    bool IsOffer() const { return Scenario.startsWith("CRM_PRN_OFERTA"); }

    TPrintedEvents FEvents;
    std::unique_ptr<TClientDataSet> FAgreed;
    int FOffered = 0;  // the version of the goods
    QString FAgreedAs; // that of what was agreed; empty for other papers
    TSpokenLanguage FLanguage;
};

extern TModule<TRCRMPresentRep> RCRMPresentRep;
