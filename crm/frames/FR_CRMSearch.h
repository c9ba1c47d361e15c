#pragma once

#include <QWidget>

#include "crm/events/C_CommisionQueries.h"
#include "framework/data/TLocalFilterPersist.h"

class QCheckBox;
class QComboBox;
class TFRCrmGV;
class TFRGridView;
struct TKindBrowser;

/// Finds the events that the user sees, by the words in them and by conditions, and shows those of one kind and status.
class TFRCRMSearch : public QWidget
{
    Q_OBJECT
public:
    /// With a caption for the way back it is a page of a window, whose F5 reads its list.
    explicit TFRCRMSearch(const QString &back = {});
    ~TFRCRMSearch() override;

    QString GetPhrase() const;
    /// Empty words need a condition.
    void Search(const QString &words);
    TFRGridView *Found() const;
    void SetCheckColumnVisible(bool visible);
    QStringList CheckedEvents() const;
    /// Empty for none.
    QString CurrentEvent() const;

Q_SIGNALS:
    /// To where the user came from.
    void Back();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void BuildTools(const QString &back);
    QWidget *BuildFilters();
    void Read();
    void ShowFound();
    void SetFilteringOn(bool on);
    void EditFilters();
    void UpdateFilterCaption();
    void ShowKind(const TKindBrowser &kind);
    void ShowResult();

    TShlCRMSearch FRows;
    TFilterConteners &FConditions{*FRows.GetFilters()}; // its filters while they are switched on
    TLocalFilterPersist FKind;
    QString FKindName;
    int FFound = 0; // of all kinds
    QComboBox *const FPhrase;
    QLabel *const FResult;
    QCheckBox *const FFiltered;
    QLabel *const FFilters;
    TFRCrmGV *FList;
};
