#include "E_PokryciaAntykorozyjneWizard.h"

#include "C_KartyPracy.h"
#include "R_KartyPracy.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Signs.h"
#include "production/technology/FR_WizardRows.h"
#include "production/transfers/C_PrzekazyMW.h"

namespace {

class TEPokryciaAntykorozyjneWizard : public TEWizardPersist
{
public:
    TEPokryciaAntykorozyjneWizard();

    QString Number;
    QDate Day = QDate::currentDate();

protected:
    bool BeforeExecute() override;

private:
    enum TCoatingStep { csOrders, csTickOrder, csElements, csTickElement, csCard, csQuantity };
    static TSqlText Call(TCoatingStep step, const QVariant &key = "", const QVariant &value = 0)
    {
        return {"CALL pr_PokryciaAntykorozyjne(?, ?, ?)", int(step), key, value};
    }

    bool OrdersChosen();
    bool ElementsChosen();
    void ChangeQuantity();

    TFRWizardRows *const FOrders, *const FElements;
    const TSessionTables FSessionTables{"t_coating_orders", "t_coating_elements"};
};

TEPokryciaAntykorozyjneWizard::TEPokryciaAntykorozyjneWizard()
    : TEWizardPersist("EPokryciaAntykorozyjneWizard", "Pokrycia antykorozyjne wizard"),
      FOrders(new TFRWizardRows(
          "EPokryciaAntykorozyjne_Zlecenia", "GUIDPodZlec",
          {Col("NrPodzlec", "Nr podzlecenia", 14), Col("NazwaPodZlec", "Nazwa", 40), Col("OpisPodZlec", "Opis", 30)},
          TFRWizardRows::TickedRows)),
      FElements(new TFRWizardRows(
          "EPokryciaAntykorozyjne_Elementy", "TobGUID",
          {Col("nrPodzlec", "Nr podzlecenia", 14), Col("RysunekSymbolNazwa", "Rysunek", 26),
           Col("ElemSymbol", "Element", 10), Col("ElemNazwa", "Nazwa", 30), Quantity("ElemIlosc", "Ilość", 8),
           Quantity("Przekazano_Na_W3", "Przekazano na W-3", 12), Col("NazwaPodzlec", "Podzlecenie", 24).Hidden()},
          TFRWizardRows::TickedRows))
{
    FOrders->GL()->SetEmptyText("Żadne zlecenie w realizacji nie ma elementów do pokrycia.");
    FElements->NotSought({"nrPodzlec", "RysunekSymbolNazwa"});
    AddPage({.Title = "Podzlecenia", .Form = Form{Control(FOrders)}, .Next = [this] { return OrdersChosen(); }});
    AddPage({.Title = "Lista elementów do wyboru",
             .Form = Form{Control(FElements), Row{Button("F6   Wprowadzenie ilości", [this] { ChangeQuantity(); })}},
             .Next = [this] { return ElementsChosen(); }});
    AddPage({.Title = "Informacje dodatkowe",
             .Form = Form{Input(Number, "Numer karty antykorozyjnej : ").Width(20), Input(Day, "Data :").Required()}});
    auto *const quantity = new TActionCore(this, {.Caption = "Wprowadzenie ilości",
                                                  .Key = "F6",
                                                  .Execute = [this] { ChangeQuantity(); },
                                                  .Enabled = [this] { return FElements->isVisible(); }});
    FElements->AddMenuActions({quantity});
}

bool TEPokryciaAntykorozyjneWizard::BeforeExecute()
{
    FOrders->Read(Call(csOrders));
    FOrders->TickIn("checked");
    FElements->Keep("checked;Przekazano_Na_W3");
    return true;
}

bool TEPokryciaAntykorozyjneWizard::OrdersChosen()
{
    if (!FOrders->HasTicks("Zaznacz podzlecenia."))
        return false;
    const QVariantList ticked = FOrders->TickedKeys();
    for (const QVariant &key : FOrders->Keys())
        SqlWork->ExecSQL(Call(csTickOrder, key, int(ticked.contains(key))));
    FElements->Read(Call(csElements));
    FElements->TickIn("checked");
    return true;
}

bool TEPokryciaAntykorozyjneWizard::ElementsChosen()
{
    if (!FElements->HasTicks("Zaznacz przekazane elementy."))
        return false;
    const QVariantList ticked = FElements->TickedKeys();
    const TDataSet &elements = *FElements->GetDataSet();
    QStringList missing; // the paper lists only what was handed over
    QVariant first;
    for (int row = 0; row < elements.RecordCount(); ++row) {
        const QVariant key = elements.ValueAt(row, elements["TobGUID"]);
        SqlWork->ExecSQL(Call(csTickElement, key, int(ticked.contains(key))));
        SqlWork->ExecSQL(Call(csQuantity, key, elements.ValueAt(row, elements["Przekazano_Na_W3"])));
        if (ticked.contains(key) && elements.ValueAt(row, elements["Przekazano_Na_W3"]).toInt() == 0) {
            if (missing.isEmpty())
                first = key;
            missing += elements.ValueAt(row, elements["ElemSymbol"]).toString();
        }
    }
    if (missing.isEmpty())
        return true;
    FElements->LocateKey(first);
    throw EError("Podaj, ile sztuk przekazano na W-3 (F6), albo usuń zaznaczenie:\n" + missing.join(", "),
                 *elements["Przekazano_Na_W3"]);
}

void TEPokryciaAntykorozyjneWizard::ChangeQuantity()
{
    if (!FElements->IsRowMeant())
        return;
    TClientDataSetBrowseShell &elements = FElements->Rows;
    int pieces = elements["Przekazano_Na_W3"]->AsInteger();
    if (!AskPieces(pieces, elements["ElemIlosc"]->AsDecimal(), "Wprowadz wartość", elements["ElemSymbol"]->AsString(),
                   elements["ElemNazwa"]->AsString()))
        return;
    if (pieces < 0)
        throw EError("Ilość nie może być ujemna.");
    elements.EditIfNeeded();
    elements["Przekazano_Na_W3"]->SetValue(pieces);
    elements["checked"]->SetValue(1);
    elements.Post();
    FElements->GL()->setProperty(Signs::Typed, true); // whoever closes the window may ask
}

} // namespace

bool CoatingWizard()
{
    if (!CheckOperation(roNew, User->GetLevel(TransfersRight), TransfersRight))
        return false;
    TEPokryciaAntykorozyjneWizard wizard;
    if (!wizard.Execute())
        return false;
    RKartyPracyPresentRep->PresentObject("PR_ZABANTYKOR", {}, {}, wizard.Day.toString("yyyy-MM-dd"), wizard.Number,
                                         pmPreview);
    return true;
}
