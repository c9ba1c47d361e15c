#pragma once

#include "platform/forms/TFormDialog.h"

class QAction;
class QListWidget;
class QMenu;

/// The reports of a window's print menu to choose from; sub-menus are walked into and back.
class TEChoicePrintReport : public TFormDialog
{
public:
    TEChoicePrintReport(QMenu *menu, const QString &caption, const QIcon &icon);

    /// Gives the data of the action chosen.
    bool Choose(int &tag);

protected:
    /// "Dalej >" opens a sub-menu, only a report closes the window.
    bool CanAccept() override;

private:
    void List(QMenu *menu);
    QAction *Current() const;
    void ShowButtons();

    QListWidget *FList;
    QPushButton *FNext, *FBack;
    QList<QMenu *> FPath;
};
