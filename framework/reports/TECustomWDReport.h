#pragma once

#include "framework/forms/TEOkCancelDlg.h"

class QListWidget;
class TColumnList;

/// How a list is to be printed: its page, what is counted and summed, its look.
class TECustomWDReport : public TEOkCancelDlg
{
public:
    /// Titles that lists of the place had before are proposed.
    TECustomWDReport(TColumnList &list, int sysId);

private:
    TFormElement GeneralPage(int sysId);
    TFormElement PaperFields();
    TFormElement SumsPage();
    TFormElement StylePage();
    void ListStyles();
    void ShowStyle();
    void EditStyle();
    void CopyStyle();
    void DeleteStyle();

    TColumnList &FList;
    QListWidget *FStyles;
    QLabel *FSample;
    bool FOwnPaper = false; // chosen as such, although its size may still be a known one
};
