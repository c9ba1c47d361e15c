#pragma once

#include <QWidget>

#include "framework/data/TFilterEditManager.h"
#include "platform/data/TDataSource.h"

class QLabel;
class TGridList;

/// A phrase box above a list: while somebody types, the list keeps the rows in which the phrase stands. What was found
/// can also be shown right below the box.
class TFRFilterLocaleDS : public QWidget
{
    Q_OBJECT
public:
    explicit TFRFilterLocaleDS(QWidget *owner = nullptr);
    ~TFRFilterLocaleDS() override;

    /// "&Podaj frazę (nazwisko, imię, nip, e-mail etc."
    void SetCaption(const QString &text);
    /// The phrase is looked for in these fields: names with ";" between.
    void SetShell(TPersistentDataSetShell *shell, const QString &searchedFields);
    /// Shows what was found below the box, the main field first.
    void ShowResults(const QString &mainFieldName);

    const QString &GetPhrase() const { return FFilter.Phrase(); }
    /// At once; an empty one shows all rows.
    void SetPhrase(const QString &phrase);
    void FocusEdit();

Q_SIGNALS:
    void PhraseChanged();

private:
    TFilterEditManager FFilter;
    TDataSource FSource;
    QLabel *FCaption, *FFound;
    QLineEdit *FEdit;
    TGridList *FResults;
};
