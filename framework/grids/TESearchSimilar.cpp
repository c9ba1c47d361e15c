#include "TESearchSimilar.h"

#include "TGridList.h"
#include "TSearchText.h"
#include "framework/data/SqlWork.h"

TESearchSimilar::TESearchSimilar(const QString &keyFieldName, const TFieldDefsCollection &columns, const TQuery &query,
                                 const QString &firstText)
    : TEOkCancelDlg(QStringLiteral("Szukanie elementu ...")), FKeyFieldName(keyFieldName), FColumns(columns),
      FQuery(query), FRows(new TGridList), FText(new TSearchText(firstText, FRows))
{
    setObjectName(QStringLiteral("TESearchSimilar"));
    FRows->SetInactiveText(QStringLiteral("Wpisz co najmniej %1 znaki.").arg(MinLength + 1));
    FRows->SetEmptyText(QStringLiteral("Nie ma takich pozycji."));
    FRows->SetDataSource(&FSource);
    FRows->setMinimumSize(fontMetrics().averageCharWidth() * 70, fontMetrics().lineSpacing() * 14);
    // The server is asked once the typing pauses.
    constexpr int pause = 250;
    FPause.callOnTimeout(this, [this] { Ask(); });
    connect(FText, &QLineEdit::textEdited, this, [this] { FPause.start(pause); });
    connect(FRows, &QAbstractItemView::doubleClicked, this, [this] { Accept(); });
    SetForm(Form{Control(FText->NewCaption()), Control(FText), Control(FRows)});
    Ask();
}

void TESearchSimilar::Ask()
{
    const QString text = FText->text().trimmed();
    if (text.size() <= MinLength) {
        FSource.SetDataSet(nullptr);
        FRecords.reset();
        return;
    }
    std::unique_ptr<TClientDataSet> found = SqlWork->OpenClientDataSet(FQuery(text));
    FColumns.CompleteDataSet(*found);
    FSource.SetDataSet(found.get());
    FRecords = std::move(found);
}

QVariant TESearchSimilar::Key() const
{
    return FRecords && !FRecords->IsEmpty() ? FRecords->FieldValues(FKeyFieldName) : QVariant();
}

bool ExecuteSearchSimilar(QVariant &key, const QString &keyFieldName, const TFieldDefsCollection &columns,
                          const TESearchSimilar::TQuery &query, const QString &firstText)
{
    TESearchSimilar dialog(keyFieldName, columns, query, firstText);
    if (!dialog.Execute() || !dialog.Key().isValid())
        return false;
    key = dialog.Key();
    return true;
}
