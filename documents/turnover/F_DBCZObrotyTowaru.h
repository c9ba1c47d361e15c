#pragma once

#include "framework/lists/TFDBChild.h"

class TShellZObrotyTowaru;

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
    TCommand GoesTo(const QString &caption, const QString &icon, int place, const QString &column);
    void ShowView();

    TShellZObrotyTowaru &FList;
    QComboBox *FViewChoice;
};
