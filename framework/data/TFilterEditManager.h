#pragma once

#include <QPointer>

#include "TLocalFilterPersist.h"
#include "platform/forms/TPause.h"

class QAbstractItemView;
class QLineEdit;

/// Leaves of a shell's list the rows in which a phrase stands, while somebody types it.
class TFilterEditManager : public TLocalFilterPersist
{
    Q_OBJECT
public:
    explicit TFilterEditManager(QObject *owner = nullptr);

    /// Where the phrase is looked for: names with ";" between.
    QString SearchedFields;
    /// The phrase is typed there; the arrows move about in the list of what was found, when there is one.
    void SetEditControl(QLineEdit *edit, QAbstractItemView *found = nullptr);
    /// Another list takes the place of that of what was found.
    void SetResultControl(QAbstractItemView *found);
    /// The list of what was found is there only when there is any, and as high as it needs to be.
    bool AutoSizeGrid = false;

    const QString &Phrase() const { return FPhrase; }
    /// Looks for the phrase at once; typing waits for a pause. Less than two characters show all rows again.
    void ApplyPhrase(const QString &phrase);
    /// "Znaleziono 12", empty without a phrase.
    QString LabelFrazaInfo_Caption() const;

Q_SIGNALS:
    void BeforeFilter();
    void AfterFilter();

private:
    int Found() const;
    void FitFoundList() const;

    QString FPhrase;
    TPause FTimer;
    QPointer<QLineEdit> FEdit;
    QPointer<QAbstractItemView> FFoundList;
    QPointer<QObject> FKeys;
};
