#pragma once

#include <QWidget>

#include "crm/events/C_CommisionQueries.h"
#include "framework/data/TLocalFilterPersist.h"

class QComboBox;
class TFRCrmGV;
struct TKindBrowser;

/// Finds the events that the user sees, by the words in them and by conditions, and shows those of one kind and status.
class TFRCRMSearch : public QWidget
{
    Q_OBJECT
public:
    TFRCRMSearch();
    ~TFRCRMSearch() override;

    /// Empty words need a condition.
    void Search(const QString &words);
    void SetCheckColumnVisible(bool visible);
    QStringList CheckedEvents() const;
    /// Empty for none.
    QString CurrentEvent() const;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void BuildTools();
    void Read(bool askFilters);
    void ShowKind(const TKindBrowser &kind);
    void ShowResult();

    TShlCRMSearch FRows;
    TLocalFilterPersist FKind;
    QString FKindName;
    int FFound = 0; // of all kinds
    QComboBox *const FPhrase;
    QLabel *const FResult;
    TFRCrmGV *FList;
};
