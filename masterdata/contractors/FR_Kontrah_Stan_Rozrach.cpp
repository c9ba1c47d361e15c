#include "FR_Kontrah_Stan_Rozrach.h"

#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/kinds/C_SeenDocuments.h"

TFRKontrah_Stan_Rozrach::TFRKontrah_Stan_Rozrach(QWidget *owner)
    : QWidget(owner), FSummaryList(new TFGridList), FDocumentList(new TFGridList)
{
    FSummary.KeyFieldName = "r_info";
    FSummary.FieldDefs() = {Col("r_info", "Opis", 22), Col("r_Value", "Wartość", 18).Align(taRightJustify),
                            Col("r_Descr", "Uwagi", 30)};
    FDocuments.FieldDefs() = {
        Col("RodzajStr", "D o k u m e n t y|Dok.", 8),
        Col("NrDokFin", "D o k u m e n t y|Nr dok.", 17),
        Col("Datawystaw", "D o k u m e n t y|Data wystaw"),
        Col("DataPlatnosci", "D o k u m e n t y|Data płatn."),
        Money("CKwota", "R o z l i c z e n i e|Kwota").ZeroAs(" ").Sum(),
        Money("CRozliczone", "R o z l i c z e n i e|Rozliczono").ZeroAs(" ").Sum(),
        Money("CPozostalo", "R o z l i c z e n i e|Pozostało do zap.").ZeroAs(" ").Sum(),
        Col("Dni", "R o z l i c z e n i e|Opóź.Dni", 8),
        Col("NazwaPlatnosci", "U w a g i |Nazwa płatności", 15),
        Col("Opis", "U w a g i |Opis", 24),
        Col("DataSprzed", "U w a g i |Data sprzed.").Hidden(),
    };
    FSummaryList->SetShell(&FSummary);
    FDocumentList->SetShell(&FDocuments);
    FDocumentList->SetStoredId("FRKontrah_Stan_Rozrach");
    FDocumentList->GL()->SetEmptyText("Wszystkie dokumenty są rozliczone.");
    FDocumentList->OnGetCellParams = [this](TCellParams &cell) {
        if (cell.Field->FieldName() == "NrDokFin")
            cell.Bold = true;
        else if (FDocuments["Dni"]->AsInteger() > 0 && FDocuments["CPozostalo"]->AsDecimal() > 0)
            cell.Color = QColor(Qt::red).darker(130);
    };
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(FSummaryList, 1);
    column->addWidget(FDocumentList, 2);
}

TFRKontrah_Stan_Rozrach::~TFRKontrah_Stan_Rozrach()
{
    delete FSummaryList; // before their rows
    delete FDocumentList;
}

void TFRKontrah_Stan_Rozrach::SetContractor(const QString &guid)
{
    if (std::exchange(FContractor, guid) == guid)
        return;
    FSummary.DefaultSQL = {"CALL kelt_rozrach_tools('SELECT_SHORT_INFO', ?, '', '', '', '')", guid};
    FDocuments.DefaultSQL = {"CALL kelt_rozrach_tools('SELECT_NIEROZLICZONE_DOC', ?, ?, '', '', '')", guid,
                             VisibleSettlements("R")};
    FSummary.Reopen();
    FDocuments.Reopen();
}
