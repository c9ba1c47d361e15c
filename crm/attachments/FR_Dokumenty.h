#pragma once

#include "C_Dokumenty.h"
#include "framework/forms/TPersistForm.h"

class QListWidget;
class QStackedWidget;
class TFGridList;

/// The documents of one record, as a table or as pictures, with all that can be done with them. It stands on a page of
/// a card, or by itself as a window.
class TFRDokumenty : public TPersistForm
{
public:
    TFRDokumenty();
    ~TFRDokumenty() override;

    /// Shows those of that record.
    void Activate(const TDocumentLink &link);
    bool ReadOnly = false;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum TView { vsReport, vsIcon, vsSmallIcon, vsList };

    void AddCommands();
    void AddViews();
    void Modify(TOpenMode mode);
    void SetView(TView view);
    void FillIcons();
    QWidget *NewInfoPanel();

    TShlDokumenty FList;
    TFGridList *FGrid;
    QListWidget *FIcons;
    QStackedWidget *FPages;
    QToolBar *FTools;
    QAction *FOpen = nullptr;
    TView FView = vsReport;
};

/// The frame as a window. Directly: views the record's one document, or that which the user chooses.
void ShowLinkedDocuments(const TDocumentLink &link, bool readOnly = false, bool directly = false);
