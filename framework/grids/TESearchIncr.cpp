#include "TESearchIncr.h"

#include "TGridList.h"
#include "TSearchText.h"
#include "TSrchEdit.h"
#include "framework/data/SeenFields.h"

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
      FStart(dataSet->Bookmark())
{
    setObjectName(QStringLiteral("TESearchIncr"));
    const QString name = fieldName.isEmpty() ? TDBSortAgent(dataSet).GetSortField() : fieldName;
    const TField *field = dataSet->FindField(name.section(u';', 0, 0));
    for (const TField *const other : dataSet->Fields())
        if (!field || !MayBeSeen(*field))
            field = other;
    // Letters lead to a row at once where the rows stand in their order.
    TDBSortAgent(dataSet).SortByField(field->FieldName(), TDBSortAgent::NotSorted);
    auto *const rows = new TGridList;
    rows->SetColumns(ColumnsFor(*dataSet, *field));
    rows->SetDataSource(&FSource);
    rows->setMinimumSize(fontMetrics().averageCharWidth() * 70, fontMetrics().lineSpacing() * 14);
    connect(rows, &QAbstractItemView::doubleClicked, this, [this] { Accept(); });

    auto *const text = new TSearchText({}, rows);
    FSearch = new TSrchEdit(text, &FSource);
    FSearch->SrchFieldName = field->FieldName();
    auto *const caseSensitive = new QCheckBox(QStringLiteral("&Uwzględniaj wielkość liter"));
    connect(caseSensitive, &QCheckBox::toggled, this, [this](bool on) {
        FSearch->CaseSensitive = on;
        FSearch->Search();
    });
    SetForm(Form{Control(text->NewCaption()), Control(text), Control(rows), Control(caseSensitive)});
    text->setFocus(); // else it would be selected, and the next letter replace the first
    FSearch->Type(firstText);
}

bool TESearchIncr::ApplyResult()
{
    FSearch->Finish();
    return true;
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
