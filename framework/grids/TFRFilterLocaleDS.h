#pragma once

#include <QWidget>

#include "framework/data/TFilterEditManager.h"
#include "platform/data/TDataSource.h"

class QLabel;
class QListWidget;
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

    enum TResultForm {
        rfNone,
        rfGrid,  // the rows themselves: one of them is always current
        rfLookup // a line for each, telling where the phrase stands; none counts until the user chooses it
    };
    /// How what was found is shown below the box, the main field first.
    void SetResultForm(TResultForm form);
    void SetMainFieldName(const QString &name) { FMainFieldName = name; }
    /// Fields whose values in the current or chosen row are told below the results: names with ";" between.
    void SetDisplayedFields(const QString &names) { FDisplayedFields = names; }
    /// Invalid while nothing is chosen. The chosen row is also the current one.
    QVariant ChosenKey() const;

    const QString &GetPhrase() const { return FFilter.Phrase(); }
    /// At once; an empty one shows all rows.
    void SetPhrase(const QString &phrase);
    void FocusEdit();

Q_SIGNALS:
    void PhraseChanged();
    void ChoiceChanged();

private:
    void FillLookup();
    QString LookupText(int row) const;
    void Choose();
    void ShowValues();

    TFilterEditManager FFilter;
    TDataSource FSource;
    QLabel *FCaption, *FFound;
    QLineEdit *FEdit;
    TGridList *FResults;
    QListWidget *FLookup;
    TResultForm FForm = rfNone;
    QString FMainFieldName, FDisplayedFields;
};
