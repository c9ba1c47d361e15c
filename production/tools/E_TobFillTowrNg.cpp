#include "E_TobFillTowrNg.h"

#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "platform/forms/Later.h"
#include "production/construction/C_TOBColumns.h"
#include "production/technology/FR_WizardRows.h"

TETobFillTowrNg::TETobFillTowrNg(TShellTOBFillTowrNg &groups)
    : TEData("ETobFillTowrNg"), FGroups(groups),
      FNone(NewGroupList(0, "FilterTag = 0", "Do każdego asortymentu jest karta towaru")),
      FSeveral(NewGroupList(1, "FilterTag > 1", "Nie ma z czego wybierać")),
      FOne(NewGroupList(2, "FilterTag = 1", "Żaden asortyment nie ma jeszcze towaru")),
      FDetails(
          new TFRWizardRows("GL_EFGLTOBFillTowrNgDetal", "GUID",
                            {Col("Rysunek_Symbol", "Rysunek", 10), Col("Element_Symbol", "Element", 10),
                             Col("Nr_Poz", "Poz.", 5), Col("Nazwa", "Nazwa", 26), Col("Wymiar_XYZ", "Wymiary", 18),
                             Quantity("Ilosc_Seria", "Sztuk"), Col("ilosc_C_total", "Masa", 12).Format(MassFormat)}))
{
    CanAppend = false;
    EnablePresent(vprNew, false);
    EnablePresent(vptPrint);
    EnablePresent(vptPreview);
    QAction *const choose =
        AddAction({.Caption = "Wybierz towar",
                   .Key = "F4",
                   .Execute = [this] { ChooseGoods(); },
                   .Icon = "edit-find",
                   .Enabled = [this] { return CanModify() && FSeveral->isVisible() && FSeveral->HasData(); }});
    connect(FSeveral->GL(), &QAbstractItemView::doubleClicked, choose, &QAction::trigger);
    AddAction({.Caption = "Nalicz od poczatku",
               .Execute = [this] { FGroups.ResetGoodsAssignment(); },
               .Icon = "view-refresh",
               .Enabled = [this] { return CanModify(); }});
    connect(FNone->DS(), &TDataSource::DataChange, FDetails, [this] { Later(FDetails, [this] { LoadDetails(); }); });
}

TFRWizardRows *TETobFillTowrNg::NewGroupList(int number, const QString &filter, const QString &emptyText)
{
    const auto on = [number](int page, TColumnDef column) { return page == number ? column : column.Hidden(); };
    auto *const list = new TFRWizardRows(
        QString("GL_EFGLTOBFillTowrNg%1").arg(number), "GUID",
        {Col("Asortyment_Nazwa", "Asortyment", 22), Col("ParamA_Str", "Gatunek", 10), Col("Pozycji", "Pozycji", 7),
         Col("Masa", "Masa", 13).Format(MassFormat).Sum(), on(1, Col("matching", "Pasujących towarów", 12)),
         on(2, Col("SymbolTowrNg", "Symbol towaru", 14)), on(2, Col("NazwaTowrNg", "Nazwa towaru", 40))});
    list->Rows.SetCloneSource(&FGroups);
    list->GetDataSet()->SetFilter(filter);
    list->GetDataSet()->SetFiltered(true);
    list->GL()->SetEmptyText(emptyText);
    return list;
}

void TETobFillTowrNg::Describe(TEditorPages &pages)
{
    pages.Head = {Control(new TFRZlecInfo(FGroups.Context.toString()))};
    pages.Page("   &1 Brak towarów", Control(FNone), Group{"  Detale   ", Control(FDetails)});
    pages.Page("  &2 Więcej niż 1 towar", Control(FSeveral));
    pages.Page("   &3 Dokłądnie 1 towar", Control(FOne));
    LoadDetails();
}

void TETobFillTowrNg::LoadDetails()
{
    const auto ofGroup = [this](const char *field) {
        return FNone->HasData() ? FNone->Rows[field]->Value() : QVariant();
    };
    FDetails->Read({"SELECT * FROM temp_pr_tob WHERE Kind = 'D' AND Asortyment = ? AND ParamA = ? "
                    "ORDER BY Rysunek_Symbol, Element_Symbol, LPAD(Nr_Poz, 12, '0')",
                    ofGroup("Asortyment"), ofGroup("ParamA")});
}

void TETobFillTowrNg::ChooseGoods()
{
    TClientDataSetBrowseShell cards;
    cards.SetupShell(kmList, {}, "GUID");
    cards.FieldDefs() = {Col("symbol", "Symbol", 14), Col("nazwa", "Nazwa", 50)};
    cards.DefaultSQL = {
        "SELECT symbol, nazwa, GUID FROM TowrNg WHERE AsortymentGUID = ? AND ParamA = ? AND deleted = 0 "
        "ORDER BY symbol",
        FSeveral->Rows["Asortyment"]->Value(), FSeveral->Rows["ParamA"]->Value()};
    cards.Reopen();
    if (EDBChoiceExecute("Wybór towaru", cards) && cards.HasRecords())
        FGroups.AssignGoods(FSeveral->Key(), cards.KeyValueAsString());
}

void TETobFillTowrNg::DoPresent(int kind)
{
    FNone->PrintDataSet("Brakujące towary", TPrintKind(kind));
}

bool TETobFillTowrNg::GetPresentEnabled(TGUIPresentType type) const
{
    return type == vptPrint || type == vptPreview ? FNone->isVisible() && FNone->HasData()
                                                  : TEData::GetPresentEnabled(type);
}
