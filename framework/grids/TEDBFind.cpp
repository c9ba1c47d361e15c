#include "TEDBFind.h"

#include "TESearchIncr.h"
#include "TGridList.h"
#include "TSearchText.h"
#include "TSrchEdit.h"
#include "framework/props/TSetting.h"
#include "platform/data/FieldLabels.h"

static const TSetting<bool> SearchesTheOlderWay("", "Szukanie_inkrementalne_po_staremu", false);

TEDBFind::TEDBFind(TDataSet *dataSet, const QString &fieldName, const QString &firstText, bool compact)
    : TEOkCancelDlg("Szukanie elementu w kartotece"), FSource(nullptr, dataSet),
      FSortField(TDBSortAgent(dataSet).GetSortField()), FRows(new TGridList), FWithList(!compact)
{
    auto *const text = new TSearchText({}, FRows);
    FSearch = new TSrchEdit(text, &FSource);
    const TField *const field = dataSet->FindField((fieldName.isEmpty() ? FSortField : fieldName).section(u';', 0, 0));
    SearchBy(field ? *field : *dataSet->Fields().first());
    FRows->SetAutoFitColWidths(true);
    FRows->SetDataSource(&FSource);
    FRows->setMinimumSize(fontMetrics().averageCharWidth() * 60, fontMetrics().lineSpacing() * 12);
    MarkBlocked();
    connect(FRows, &QAbstractItemView::doubleClicked, this, [this] { Accept(); });

    const auto found = [this] { return FSource.DataSet()->FieldByName(FSearch->SrchFieldName)->DisplayText(); };
    Pages pages{
        Page("Szukaj pozycji", Text("Szukaj pośród ... Kliknij wybraną pozycję, a następnie naciśnij OK"),
             Control(FRows), Text(found)),
        Page("Ustawienia", ColumnChoice()),
    };
    SetForm(Form{
        Control(text->NewCaption()),
        Control(text),
        Column{pages.Current(FPage)}.Visible([this] { return FWithList; }),
        Row{Input(FSearch->CaseSensitive, "&Uwzględniaj wielkość liter").OnChange([this] { FSearch->Search(); }),
            Input(FWithList, "&Pokaż listę")},
    });
    connect(&FSource, &TDataSource::DataChange, View(), &TFormView::Refresh);
    FSearch->Type(firstText);
}

TFormElement TEDBFind::ColumnChoice()
{
    auto *const columns = new QListWidget;
    QList<const TField *> fields;
    for (const TField *const field : FSource.DataSet()->Fields()) {
        if (!field->Visible() || field->IsBlob() || field->FieldKind() == fkCalculated)
            continue;
        fields += field;
        columns->addItem(LabelInText(*field));
        if (field->FieldName() == FSearch->SrchFieldName)
            columns->setCurrentRow(columns->count() - 1);
    }
    return Column{
        Text("Lista kolumn (pól) w kartotece:"),
        Control(columns),
        Text("Wybierz z listy tę kolumnę kartoteki, której elementy należy przeszukać, a następnie kliknij "
             "\"Powróć do ...\" aby kontynuować przeszukiwanie."),
        Button("<   Powróć do szukania",
               [this, columns, fields] {
                   if (const TField *const field = fields.value(columns->currentRow()))
                       SearchBy(*field);
                   findChild<QTabWidget *>()->setCurrentIndex(0);
                   FSearch->SetText({});
                   static_cast<QWidget *>(FSearch->parent())->setFocus();
               }),
    };
}

/// Beside it stands the column that the user knows the rows by.
void TEDBFind::SearchBy(const TField &field)
{
    FSearch->SrchFieldName = field.FieldName();
    TDBSortAgent(FSource.DataSet()).SortByField(field.FieldName(), TDBSortAgent::Ascending);
    std::vector<TFormElement> columns{Field(field.FieldName())};
    if (const TField *const sorted = FSource.DataSet()->FindField(FSortField); sorted && sorted != &field)
        columns.insert(columns.begin(), Field(FSortField));
    FRows->SetColumns(columns);
}

/// Contractors to whom nothing may be sold.
void TEDBFind::MarkBlocked()
{
    const TField *const blocked = FSource.DataSet()->FindField("Blokujsprzedaz");
    if (blocked && blocked->OriginTable() == "kontrah")
        FRows->Model()->OnGetCellParams = [blocked](TCellParams &cell) {
            if (blocked->DataSet()->ValueAt(cell.Row, blocked).toBool())
                cell.Color = Qt::red;
        };
}

bool TEDBFind::ApplyResult()
{
    FSearch->Finish();
    return true;
}

bool EDBFindFind(TDataSet *dataSet, const QString &fieldName, const QString &firstText, std::optional<QPoint> place,
                 bool compact)
{
    if (!dataSet || !dataSet->Active() || dataSet->IsEmpty())
        return false;
    TEDBFind dialog(dataSet, fieldName, firstText, compact);
    if (place)
        dialog.move(*place);
    return dialog.Execute();
}

bool FindOrSearch(TDataSet *dataSet, const QString &fieldName, const QString &firstText, std::optional<QPoint> place)
{
    const bool older = SearchesTheOlderWay();
    return older ? EDBFindFind(dataSet, fieldName, firstText, place, place.has_value())
                 : ExecuteSearchIncr(dataSet, fieldName, firstText);
}
