#pragma once

#include <QElapsedTimer>

#include "framework/forms/TFChild.h"

/// The foreman's desk: large buttons for what he does all day. He picks a sub-order once and goes on with it. A card
/// that he scans while the desk is in front is settled at once.
class TFCMistrzowka : public TFChild
{
    Q_OBJECT
public:
    TFCMistrzowka();

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void AddTransfers(class TDeskPanels &panels);
    void AddCards(TDeskPanels &panels);
    void AddShipping(TDeskPanels &panels);
    void AddStatements(TDeskPanels &panels);

    /// False when he chose none.
    bool ChooseCase();
    std::function<void()> ForCase(std::function<void(QString &caseGUID)> run, bool ask = true);
    QList<TCommand> TransferPrints(TPrintKind kind);

    QString FCaseGUID; // the one chosen last
    QString FScanned;
    QElapsedTimer FSinceKey;
};
