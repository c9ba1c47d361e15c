#pragma once

#include <QWidget>

#include "framework/data/TFlatCDSShell.h"

class TFGridList;

/// What is not settled between the company and a contractor: a short summary, and the documents.
class TFRKontrah_Stan_Rozrach : public QWidget
{
    Q_OBJECT
public:
    explicit TFRKontrah_Stan_Rozrach(QWidget *owner = nullptr);
    ~TFRKontrah_Stan_Rozrach() override;

    /// Reads them when he is another one.
    void SetContractor(const QString &guid);

private:
    TFlatCDSShell FSummary, FDocuments;
    TFGridList *const FSummaryList, *const FDocumentList;
    QString FContractor;
};
