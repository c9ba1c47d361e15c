#pragma once

#include <QTreeWidgetItem>

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormDialog.h"

class QTreeWidget;
class TXMLForm;
struct TSectionItem;

/// Fills in a document described in XML: a page for each section, and on the left all of them by name.
class TEXML_Form_Editor : public TFormDialog
{
    Q_OBJECT
public:
    explicit TEXML_Form_Editor(TXMLForm &form);
    /// True when the user has accepted; the form holds the values then.
    bool Execute();

private:
    TFormElement Describe(const TSectionItem &section);
    TFormElement DescribeRow(const TSectionItem &section, const QList<int> &editors);
    QString FirstToFillIn(const TSectionItem &section) const;
    void ListSections(const std::vector<TSectionItem> &sections, QTreeWidgetItem *parent, int page);
    void GoTo(const QTreeWidgetItem &item);
    bool CanAccept() override;
    void showEvent(QShowEvent *event) override;

    TXMLForm &FForm;
    TClientDataSet FValues;
    TDataSource FSource;
    QTreeWidget *FTree;
    int FPage = 0;
};

/// A form that `store` could not save is there again, with everything that was entered. False when the user gave it up.
bool EditXMLForm(TXMLForm &form, const std::function<void()> &store);
/// For `store`, before it overwrites: what a colleague has changed since the form was read goes only on the user's
/// word. Both as data packets of the form in that file.
void AskToOverwrite(const QString &file, const QString &read, const QString &now);
