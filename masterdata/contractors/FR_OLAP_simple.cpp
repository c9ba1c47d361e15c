#include "FR_OLAP_simple.h"

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"

TFROLAP_simple::TFROLAP_simple(const QString &functionId, QWidget *owner)
    : QWidget(owner), FFunctionId(functionId), FGrid(new TGridList)
{
    auto *const caption =
        new QLabel(SqlWork->GetRowValues({"CALL OLAP_Functions('', ?)", functionId}).value(1, "Nazwa...").toString());
    QFont bold = font();
    bold.setBold(true);
    caption->setFont(bold);
    FGrid->SetDataSource(&FSource);
    FGrid->SetIndicators({});
    FGrid->SetAutoFitColWidths(true);
    FGrid->SortWhenTitleClick = true;
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(caption);
    column->addWidget(FGrid);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

void TFROLAP_simple::SetKeyValue(const QString &key)
{
    if (std::exchange(FKeyValue, key) != key)
        Refresh();
}

void TFROLAP_simple::Refresh()
{
    constexpr int mostRows = 10;
    FRows.Close();
    FRows.SetCommandText({"CALL OLAP_showfunction(?, 0, ?, '', '')", FFunctionId, FKeyValue});
    FRows.Open();
    for (TField *const field : FRows.Fields()) {
        field->SetVisible(true);
        if (field->IsNumeric())
            field->SetDisplayFormat("###,##0.00;-###,##0.00;\" \"");
    }
    FGrid->setFixedHeight(FGrid->horizontalHeader()->sizeHint().height() + 2 * FGrid->frameWidth() +
                          FGrid->verticalHeader()->defaultSectionSize() * qBound(1, FRows.RecordCount(), mostRows));
}
