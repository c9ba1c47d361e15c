#include "TESearchIncr.h"

#include "TGridList.h"
#include "TSearchText.h"

/// What is searched first, then what tells one row from another.
static std::vector<TFormElement> ColumnsFor(const TDataSet &dataSet, const TField &searched)
{
    constexpr size_t most = 10;
    std::vector<TFormElement> columns{Field(searched.FieldName())};
    for (const TField *field : dataSet.Fields())
        if (field->Visible() && field != &searched && columns.size() < most)
            columns.push_back(Field(field->FieldName()));
    return columns;
}

TESearchIncr::TESearchIncr(TDataSet *dataSet, const QString &fieldName, const QString &firstText)
    : TEOkCancelDlg(QStringLiteral("Szukanie elementu w kartotece")), FSource(nullptr, dataSet),
      FStart(dataSet->Bookmark()), FRows(new TGridList), FText(new TSearchText(firstText, FRows)),
      FCaseSensitive(new QCheckBox(QStringLiteral("&Uwzględniaj wielkość liter")))
{
    setObjectName(QStringLiteral("TESearchIncr"));
    const QString name = fieldName.isEmpty() ? TDBSortAgent(dataSet).GetSortField() : fieldName;
    FField = dataSet->FindField(name.section(u';', 0, 0));
    if (!FField)
        FField = dataSet->Fields().value(0);
    // Letters lead to a row at once where the rows stand in their order.
    TDBSortAgent(dataSet).SortByField(FField->FieldName(), TDBSortAgent::NotSorted);
    FRows->SetColumns(ColumnsFor(*dataSet, *FField));
    FRows->SetDataSource(&FSource);
    FRows->setMinimumSize(fontMetrics().averageCharWidth() * 70, fontMetrics().lineSpacing() * 14);
    connect(FText, &QLineEdit::textEdited, this, [this] { Find(); });
    connect(FCaseSensitive, &QCheckBox::toggled, this, [this] { Find(); });
    connect(FRows, &QAbstractItemView::doubleClicked, this, [this] { Accept(); });
    SetForm(Form{Control(FText->NewCaption()), Control(FText), Control(FRows), Control(FCaseSensitive)});
    Find();
}

void TESearchIncr::Find()
{
    if (FText->text().isEmpty())
        return;
    const auto sensitivity = FCaseSensitive->isChecked() ? Qt::CaseSensitive : Qt::CaseInsensitive;
    const int place = FSource.DataSet()->FindTyped(FField, FText->text(), sensitivity);
    if (place >= 0)
        FSource.DataSet()->SetRecNo(place + 1);
    QPalette colours = palette();
    if (place < 0)
        colours.setColor(QPalette::Text, Qt::red);
    FText->setPalette(colours);
}

void TESearchIncr::CancelResult()
{
    if (FSource.DataSet()->BookmarkValid(FStart))
        FSource.DataSet()->GotoBookmark(FStart);
}

bool ExecuteSearchIncr(TDataSet *dataSet, const QString &fieldName, const QString &firstText)
{
    return dataSet && dataSet->Active() && !dataSet->IsEmpty() && TESearchIncr(dataSet, fieldName, firstText).Execute();
}
