#pragma once

#include <QWidget>

#include "crm/events/C_CommisionQueries.h"

class TFRGridView;

/// What stands under an event, by kind: others are added, removed or made there, each at once. It reads only what
/// somebody sees.
class TFRCrmTreeETab : public QWidget
{
    Q_OBJECT
public:
    TFRCrmTreeETab();
    ~TFRCrmTreeETab() override;

    /// One that is saved already.
    void SetEventGUID(const QString &event);
    /// For TBxMasterDataListener.
    void SetMasterKey(const QString &key, bool masterEmpty) { SetEventGUID(masterEmpty ? QString() : key); }

    std::function<bool()> MayChange = MayAddToEvents;

protected:
    void showEvent(QShowEvent *event) override;

private:
    bool CanChange() const;
    void AddFromSearch();
    void RemoveCurrent();

    TShellCRMDetal FEvents;
    TFRGridView *const FList;
    QString FEvent;
    bool FStale = false;
};

/// The tree of subordinate events as a dialog. True for OK, but all changes are saved already.
bool ShowSubordinateEventsDialog(const QString &event);
