#pragma once

#include <QWidget>

#include "C_SearchHR.h"
#include "framework/forms/TActionCore.h"

class QMenu;
class QToolBar;
class TFormView;
class TFRFilterLocaleDS;
class TGridList;

/// The list in which persons and groups are looked for: by their contractor, by a phrase, or by typing into it.
class TFRHR_Choice : public QWidget
{
    Q_OBJECT
public:
    /// Whose: as the filter text of TShell_Search_HR.
    explicit TFRHR_Choice(const QString &whose = TShell_Search_HR::Everybody);
    ~TFRHR_Choice() override;

    TShell_Search_HR &List() { return FList; }
    TGridList *GL() const { return FGrid; }
    /// The menu of the list.
    QMenu *Menu() const { return FMenu; }
    /// Shows that person, also when the phrase or the contractor leaves him out.
    void ShowPerson(const QString &key);
    /// What F3 does while typing into the list searches the server; without it the phrase gets the focus.
    std::function<void()> OnSearch;
    /// Where those found still have to be put somewhere: Enter does it with the only one found, else it leads from the
    /// phrase to the list, and does it there. False when there is nothing to do, and Enter may end the window.
    std::function<bool()> OnEnter;
    /// Whom the list has come to by itself. Empty once somebody has been looked for or pointed at.
    QString Proposed;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QToolBar *NewCommands();
    void SetWhose(const QString &whose);
    void ChooseContractor();
    void SearchSimilar(const QString &firstText);
    void EditPerson(TOpenMode mode);
    void NewRepresentative();

    TShell_Search_HR FList;
    TShell_HR_Filter_Kontrah FContractors;
    QString FWhose;
    bool FTypingSearches = true;
    TFormView *FFilter;
    TFRFilterLocaleDS *FPhrase;
    TGridList *FGrid;
    QMenu *FMenu;
};
