#pragma once

#include <QWidget>

#include "crm/links/C_CommisionLinkLists.h"

class TFRGridView;

/// The links of one event, added and removed in memory: whoever owns the shell saves it. It reads only what somebody
/// sees.
class TFRComsLink : public QWidget
{
    Q_OBJECT
public:
    explicit TFRComsLink(TEcrm_commision_linkShell &links);
    ~TFRComsLink() override;

    std::function<bool()> MayChange = MayAddToEvents;

protected:
    void showEvent(QShowEvent *event) override;

private:
    void AddChosen();

    TEcrm_commision_linkShell &FLinks;
    TFRGridView *const FList;
};

/// What the event is a part of ("Podłączne do..."), to be changed and saved; or what stands under it, where each change
/// is saved at once. True for OK.
bool ExecuteLinkDialog(TEcrm_commision_linkShell::TDirection direction, const QString &event);
