#pragma once

#include <QElapsedTimer>

#include "C_Case_Zlecenia.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/lists/TFDBChild.h"
#include "production/statements/C_PrintZest.h"

/// The shop floor of one sub-order: its records, and all that is done with them.
class TFDBCCase_Zlecenia : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCCase_Zlecenia(TShellCase_zlecenia &list);

protected:
    void InitView() override;
    void DoEdit() override;
    void DoDelete() override;
    bool GetPresentVisible(TGUIPresentType type) const override;

private:
    /// With its button in the tool bar.
    QAction *AddCommandMenu(const QString &caption, const QList<TCommand> &commands);
    void AddWorkCardCommands();
    void AddTransferCommands();
    void AddShippingCommands();
    void AddOrderCommands();
    void AddStatusSelector();
    void AddPapers(const QString &caption, TPrintKind kind);
    TZestOrder StatementOrder() const;

    void ShowCase();
    void ShowButtons();
    void RunForCase(const std::function<void(QString &caseGUID)> &run);
    void CreateShipment();
    /// The rows that a command is about, of those that it suits.
    QList<int> ChosenThat(const std::function<bool()> &suits) const;
    void PrintChosen(const std::function<bool()> &suits, const std::function<void(const QString &key)> &print);
    bool AskWhetherToDelete(const QVariantList &shipments, bool hasBegun) const;
    static bool DeleteWorkCards(const QVariantList &numbers, bool areBegun);

    TShellCase_zlecenia &FList;
    TZlecTIP FOrder;
    QString FShownCase;
    int FShownView = -1;
    bool FAsked = false;
    QElapsedTimer FDeleted; // the last time
    QAction *FWorkCards = nullptr, *FTransfers = nullptr, *FShipping = nullptr;
};
