#include "TFilterEditManager.h"

#include "TPersistentDataSetShell.h"
#include "framework/data/SeenFields.h"
#include "framework/filters/TFilterCollection.h"
#include "framework/grids/ListKeys.h"

using namespace std::chrono_literals;

TFilterEditManager::TFilterEditManager(QObject *owner) : TLocalFilterPersist(owner)
{
    FTimer.setInterval(300ms);
}

void TFilterEditManager::SetEditControl(QLineEdit *edit, QAbstractItemView *found)
{
    FEdit = edit;
    FTimer.callOnTimeout(edit, [this, edit] { ApplyPhrase(edit->text()); });
    connect(edit, &QLineEdit::textEdited, &FTimer, qOverload<>(&QTimer::start));
    SetResultControl(found);
}

void TFilterEditManager::SetResultControl(QAbstractItemView *found)
{
    delete FKeys;
    FFoundList = found;
    if (found && FEdit)
        FKeys = new TListKeys(FEdit, found);
}

/// The field's text contains the phrase; people write numbers as they see them.
static TSqlText Contains(const TField &field, QString phrase)
{
    static const QRegularExpression blanks(QStringLiteral("\\s"));
    if (field.IsNumeric())
        phrase = phrase.remove(blanks).replace(u',', u'.');
    return ContainsTyped(TSqlText::Name(field.FieldName()), phrase);
}

void TFilterEditManager::ApplyPhrase(const QString &phrase)
{
    FTimer.stop();
    FPhrase = phrase;
    if (!Shell() || !Shell()->IsActive())
        return;
    QList<TSqlText> conditions;
    for (const TField *const field : Shell()->GetDataSet()->FieldList(SearchedFields))
        if (!IsNeverVisible(*field))
            conditions += Contains(*field, phrase);
    SetFilterText(TSqlText::Joined(conditions, " OR "));
    SetActive(phrase.size() > 1);
    if (Active())
        Q_EMIT BeforeFilter();
    ApplyToShell();
    const QStringList fields = SearchedFields.split(u';', Qt::SkipEmptyParts);
    if (Active()) // a whole name counts for more than a part of one
        std::ranges::any_of(fields,
                            [&](const QString &field) { return Shell()->Locate(field, phrase, loCaseInsensitive); });
    Q_EMIT AfterFilter();
    FitFoundList();
}

int TFilterEditManager::Found() const
{
    return Active() && Shell() && Shell()->IsActive() ? Shell()->GetDataSet()->RecordCount() : 0;
}

QString TFilterEditManager::LabelFrazaInfo_Caption() const
{
    return Active() ? QStringLiteral("Znaleziono %1").arg(Found()) : QString();
}

void TFilterEditManager::FitFoundList() const
{
    if (!AutoSizeGrid || !FFoundList)
        return;
    const int rows = qBound(3, FFoundList->model()->rowCount(), 8);
    FFoundList->setFixedHeight(rows * FFoundList->sizeHintForRow(0) + 2 * FFoundList->frameWidth());
    FFoundList->setVisible(Found() > 0);
}
