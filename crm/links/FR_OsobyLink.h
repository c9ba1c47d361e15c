#pragma once

#include <QGroupBox>

#include "framework/data/TClientDataSetBrowseShell.h"

class TGridList;
class TUser_linksShellPersist;

/// The persons of the current event on one level, for a card: it shows and changes the rows of the event's own shell of
/// links, which the event saves.
///
///     Control(new TFROsobyLink(event.Persons, plResponsible))
class TFROsobyLink : public QGroupBox
{
    Q_OBJECT
public:
    /// The creator is only shown.
    TFROsobyLink(TUser_linksShellPersist &links, int level);

    /// Has the user choose all persons of this level.
    void ActionAddExecute();

protected:
    void showEvent(QShowEvent *event) override;

private:
    void AddCommands(QToolBar &bar);
    void FollowEvent();
    bool MayEdit() const;
    bool IsGroup() const;
    /// Puts the shell of links on the row that is current here.
    bool GoToLink();
    void ChangePerson();
    void OpenGroup();
    void DeletePerson();
    void EditRate();
    void ToggleCalendar();

    TUser_linksShellPersist &FLinks;
    const int FLevel;
    TClientDataSetBrowseShell FShown;
    TGridList *FGrid;
};

/// Has the user change the persons of all levels of a saved event, and saves them. False when he may not, or when the
/// event is gone.
bool EditEventPersons(const QString &event, const QString &title = {}, bool checkAccess = true);
