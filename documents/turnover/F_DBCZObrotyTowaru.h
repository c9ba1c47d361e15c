#pragma once

#include "framework/lists/TFDBChild.h"

class TShellZObrotyTowaru;

/// To the record whose key the current row has in that column. What the command leads to is in the main window, so a
/// window in front of that one closes.
TCommand GoesFrom(TFDBChild &window, const QString &caption, const QString &icon, int place, const QString &column);

/// The goods turnover, with the positions that the current one has to do with below it.
class TFDBCZObrotyTowaru : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCZObrotyTowaru(TShellZObrotyTowaru &list);

    void HideViews();

protected:
    void InitView() override;
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;

private:
    void AddPositionCommands();
    void ShowView();

    TShellZObrotyTowaru &FList;
    QComboBox *FViewChoice;
    bool FIsOtherView = false; // that is being chosen
};
