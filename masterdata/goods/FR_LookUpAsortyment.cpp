#include "FR_LookUpAsortyment.h"

#include "E_TowaryWizard.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/editors/TEWizardPersist.h"

namespace {

class TEAsortymentBySymbol : public TEWizardPersist
{
public:
    explicit TEAsortymentBySymbol(const TAsortymentChoice &first)
        : TEWizardPersist("ETowaryWizardSymbol", "Kreator kart towarowych, usługowych etc..."), Choice(first)
    {
        FItems.Reopen();
        FollowItem();
        TFormElement item = Input(Choice.AsortymentGUID, "Kod grupy+numer").As(ekLookup).Width(16).Required();
        item.P.List = {FItems.GetDataSet(), "GUID", "Towr_Symb;Symbol;Nazwa"};
        AddPage({"Kod asortymentu", "Wybierz kod asortymentu",
                 Form{Group("Podaj kod asortymentu:",
                            Row{item.OnChange([this] { FollowItem(); }), Param(Choice.ParamA, "Gat.stali", FParamA),
                                Param(Choice.ParamB, "Param.B", FParamB)},
                            Text([this] { return FItemName; }))}});
    }

    TAsortymentChoice Choice;

private:
    TFormElement Param(QString &value, const QString &caption, TShlAsortymentParam &values)
    {
        TFormElement field = Input(value, caption).As(ekLookup).Width(16);
        field.P.List = {values.GetDataSet(), "Value", "DisplayValue;Value"};
        return field.Visible([this, &values] { return Choice.AsortymentGUID.isEmpty() || values.HasRecords(); });
    }

    /// Parameters that the item does not have go.
    void FollowItem()
    {
        const auto get = [this](const char *field) {
            return FItems.GetDataSet()->Lookup("GUID", Choice.AsortymentGUID, field).toString();
        };
        FItemName = get("Nazwa");
        FParamA.ShowDictionary(Choice.DictionaryA = get("ParamA_Slownik_GUID"));
        FParamB.ShowDictionary(Choice.DictionaryB = get("ParamB_Slownik_GUID"));
        if (!FParamA.LocateKey(Choice.ParamA))
            Choice.ParamA.clear();
        if (!FParamB.LocateKey(Choice.ParamB))
            Choice.ParamB.clear();
    }

    TFlatCDSShell FItems{"SELECT GUID, Towr_Symb, Symbol, Nazwa, ParamA_Slownik_GUID, ParamB_Slownik_GUID "
                         "FROM erp_asort_types WHERE IS_Folder = 0 ORDER BY Towr_Symb"};
    TShlAsortymentParam FParamA, FParamB;
    QString FItemName;
};

} // namespace

bool ChooseAsortymentBySymbol(TAsortymentChoice &choice)
{
    TEAsortymentBySymbol wizard(choice);
    if (!wizard.Execute())
        return false;
    choice = wizard.Choice;
    return true;
}
