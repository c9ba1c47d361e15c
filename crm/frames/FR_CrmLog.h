#pragma once

#include <QSplitter>

#include "crm/events/C_Commisions.h"
#include "crm/log/C_ComsLog.h"

class QTextBrowser;
class TFRGridView;

/// The log of one event, with the whole text of the current entry beside it. Hours of work are noted here. It reads
/// only what somebody sees.
class TFRCrmLog : public QSplitter
{
    Q_OBJECT
public:
    /// The user's columns are kept under that name.
    explicit TFRCrmLog(const QString &storedId);
    ~TFRCrmLog() override;

    /// For TBxMasterDataListener.
    void SetMasterKey(const QString &key, bool masterEmpty);

    TDataSource *DS() const;
    /// From now on also while another page lies over it, for those who tell how many entries there are.
    void ReadUnseen();
    /// Add entries and change them.
    std::function<bool()> MayChange = MayAddToEvents;
    /// Takes the hours of all time sheets into the event. Without it that is not offered.
    std::function<void()> TimeSheetTarget;

protected:
    void showEvent(QShowEvent *event) override;

private:
    void DescribeColumns();
    QList<QAction *> ChangeCommands();
    QAction *FilterMenu();
    void Read();
    bool CanChange() const;
    bool IsTimeSheet() const;
    void SwitchPublic();
    void AddTimeSheet();
    void EditTimeSheetText();

    TShellCRMLog FEntries;
    TFRGridView *const FList;
    QTextBrowser *const FInfo;
    QString FEvent;
    bool FStale = true, FReadsUnseen = false;
};

/// The log for the current row of a list or a card of events.
class TFRLogTasks : public TFRCrmLog
{
    Q_OBJECT
public:
    TFRLogTasks(const QString &storedId, TDataSource *events);
};

/// The current entry of a log as HTML; empty when there is none.
QString DescribeLogEntry(const TDataSet &log);
