#pragma once

#include <QWidget>

#include "C_CRMSearch.h"
#include "crm/model/D_ModelCRM.h"

class TFRGridView;

/// Looks for events by a phrase, and shows those of some kinds and states.
class TFCRMSearch : public QWidget
{
    Q_OBJECT
public:
    TFCRMSearch();

    QString GetPhrase() const;
    void SetPhrase(const QString &phrase);
    /// "Szukaj..."
    void Search();

    TFRGridView *Found() const { return FFound; }

Q_SIGNALS:
    /// Back to where the user came from.
    void Back();

private:
    void ChooseKind(const TKindBrowser &kind);
    void ChooseView(TStatusView view);
    void ShowResult();

    TShlSearch FEvents;
    QComboBox *const FPhrase;
    QLabel *const FResult;
    TFRGridView *const FFound;
    std::optional<TKindBrowser> FKind; // none: all
};
