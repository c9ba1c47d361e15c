#include "TERadioChoiceDB.h"

#include "TGridList.h"

TERadioChoiceDB::TERadioChoiceDB(const QString &caption, TDataSet *dataSet, const QString &fields)
    : TEOkCancelDlg(QStringLiteral("Wybierz jedną z opcji...")), FSource(nullptr, dataSet)
{
    setObjectName(QStringLiteral("TERadioChoiceDB"));
    auto *const rows = new TGridList;
    rows->SetOptions({});
    rows->SetIndicators({});
    std::vector<TFormElement> columns;
    for (const QString &name : fields.split(u';', Qt::SkipEmptyParts))
        if (!name.trimmed().isEmpty())
            columns.push_back(Field(name.trimmed()));
    rows->SetColumns(columns);
    rows->SetAutoFitColWidths(true);
    rows->SetDataSource(&FSource);
    rows->setMinimumSize(fontMetrics().averageCharWidth() * 50, fontMetrics().lineSpacing() * 12);
    connect(rows, &QAbstractItemView::doubleClicked, this, [this] { Accept(); });
    SetForm(Form{Text(caption).Heading(), Control(rows)});
    rows->setFocus();
}

bool ExecuteRadioChoiceDB(const QString &caption, TDataSet *dataSet, const QString &fields)
{
    return dataSet && dataSet->Active() && TERadioChoiceDB(caption, dataSet, fields).Execute();
}
