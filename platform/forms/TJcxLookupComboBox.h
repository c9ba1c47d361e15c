#pragma once

#include <QCompleter>
#include <QTimer>

#include "TLineControl.h"

/// Chooses a row of a list by typing: the rest of the first text that fits appears behind the cursor, all that fit drop
/// down. Words may stand anywhere in the shown columns. F4 drops the whole list, Escape brings the old value back.
/// Where any text may stand, what is typed stays as it is until somebody goes to a row.
///
/// Lists that the database searches are asked a moment after the last key, from two characters on.
class TJcxLookupComboBox : public TLineControl
{
public:
    TJcxLookupComboBox(const TElementProps &field, QWidget *owner);
    ~TJcxLookupComboBox() override;

    void Show(const TFormValue &value) override;
    void Take(TFormValue &value) override;
    void Allow(bool enabled, bool change) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    class TRows;

    void Edited(const QString &text);
    void Filter(const QString &text);
    void Complete(const QString &typed);
    void Find();
    void Search();
    void DropDown();
    bool GiveUp();
    void TakeBack();
    bool LeadsDown(const QKeyEvent &key);
    bool IsInList() const;
    bool PressedInList(QKeyEvent &key);
    int WantedWidth() const;

    TLookupList FList;
    bool FAnyText;
    TRows *FRows;
    QCompleter *FCompleter;
    QAction *FDrop;
    QTimer FDelay;
    QString FBefore;        // the text typed last
    bool FIsLonger = false; // than the one before: nothing is completed where he deletes
    bool FAskedFor = false; // the list, since then
    bool FIsTold = false;   // why there is none
    std::optional<QVariant> FShown;
    QString FText;
};
