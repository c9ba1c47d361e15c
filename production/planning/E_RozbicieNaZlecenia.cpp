#include "E_RozbicieNaZlecenia.h"

#include "C_PlannerProd.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormDialog.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TERozbicieNaZlecenia : public TFormDialog
{
public:
    explicit TERozbicieNaZlecenia(TShellEPlanProdPo &positions);

    void Apply();

private:
    /// What is made for another warehouse stays as it is: nobody sees here which part is for which.
    QVariantList Split() const { return FPositions.OpenPositions(FGoods, FRecipe, FWarehouse); }
    TDecimal Sum() const { return ToDecimal(FParts->Rows.GetDataSet()->Aggregate("Sum(ilosc)")).value_or(0); }
    void Add();
    bool CanAccept() override;

    TShellEPlanProdPo &FPositions;
    const QString FGoods, FRecipe;
    const int FWarehouse;
    TDecimal FBefore;
    QVariantMap FNewPart;
    TFRWizardRows *const FParts = new TFRWizardRows(
        "ERozbicieNaZlecenia", "GUID",
        {Col("wyroznik_zlecenia", "Wyróżnik zlecenia", 18),
         Quantity("ilosc", "Ilość").Rule("ilosc >= 0", "Ilość nie może być ujemna.").Sum(),
         Col("terminrealizacji", "Termin realizacji", 14).OnSetText(SetPlannedDay), Col("komentarz", "Opis", 34)});
};

TERozbicieNaZlecenia::TERozbicieNaZlecenia(TShellEPlanProdPo &positions)
    : TFormDialog("Rozbicie na różne zlecenia"), FPositions(positions), FGoods(positions["idnTowr"]->AsString()),
      FRecipe(positions["RecepturaGUID"]->AsString()), FWarehouse(positions["domagazynu"]->AsInteger())
{
    setObjectName("ERozbicieNaZlecenia");
    const TDataSet &rows = *positions.GetDataSet();
    const QVariantList split = Split();
    QList<TSqlText> parts;
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (const QVariant key = rows.ValueAt(row, rows["GUID"]); split.contains(key))
            parts += TSqlText("SELECT CAST(? AS char(38)) AS GUID, "
                              "CAST(? AS char(64)) AS wyroznik_zlecenia, CAST(? AS decimal(18,6)) AS ilosc, "
                              "CAST(? AS date) AS terminrealizacji, CAST(? AS char(255)) AS komentarz",
                              key, rows.ValueAt(row, rows["wyroznik_zlecenia"]), rows.ValueAt(row, rows["ilosc"]),
                              rows.ValueAt(row, rows["terminrealizacji"]), rows.ValueAt(row, rows["komentarz"]));
    FNewPart = {{"ilosc", 0},
                {"terminrealizacji", positions["terminrealizacji"]->Value()},
                {"wyroznik_zlecenia", ""},
                {"komentarz", "(brak)"}};
    QObject::connect(FParts->Rows.GetDataSet(), &TDataSet::NewRecord, this, [this](TDataSet *part) {
        for (const auto &[name, value] : FNewPart.asKeyValueRange())
            (*part)[name]->SetValue(value);
        (*part)["GUID"]->SetValue("");
    });
    FParts->Rows.Permissions = spEdit | spInsert | spDelete;
    FParts->SetEditable(true);
    FParts->Read(TSqlText::Joined(parts, " UNION ALL "));
    FBefore = Sum();
    SetForm(Form{
        Text(positions["towrsymb"]->AsString() + " " + positions["towrnazwa"]->AsString()).Heading(),
        Text("Do magazynu: " + LookupText(Lookups::Warehouses, FWarehouse)).Visible([this] { return FWarehouse > 0; }),
        Control(FParts), Text([this] {
            return QString("Suma ilości: %1      Początkowa ilość: %2")
                .arg(FormatNumber(QuantityFormat, Sum()), FormatNumber(QuantityFormat, FBefore));
        })});
    AddSideButton(
        "Wstaw", [this] { Add(); }, "list-add");
    AddSideButton(
        "Usuń",
        [this] {
            if (FParts->Rows.HasRecords())
                FParts->Rows.GetDataSet()->Delete();
        },
        "list-remove");
    AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
}

void TERozbicieNaZlecenia::Add()
{
    TClientDataSetBrowseShell &parts = FParts->Rows;
    parts.PostIfEditing();
    parts.Append();
    parts.Post();
    FParts->GL()->setFocus(); // to go on typing there
    FParts->GL()->FocusFieldColumn("wyroznik_zlecenia");
}

bool TERozbicieNaZlecenia::CanAccept()
{
    FParts->Rows.PostIfEditing();
    return AcceptsShares(Sum(), FBefore);
}

void TERozbicieNaZlecenia::Apply()
{
    const TDataSet &parts = *FParts->Rows.GetDataSet();
    QVariantList gone = Split();
    const QVariant pattern = gone.value(0);
    for (int row = 0; row < parts.RecordCount(); ++row) {
        const auto value = [&](const char *name) { return parts.ValueAt(row, parts[name]); };
        if (ToDecimal(value("ilosc")).value_or(0) <= 0)
            continue;
        if (value("GUID").toString().isEmpty()) {
            QVariantMap values{{"ilosc_pre", value("ilosc")}};
            for (const auto &[name, unused] : FNewPart.asKeyValueRange())
                values[name] = value(name.toLatin1());
            FPositions.AppendLike(pattern, values);
            continue;
        }
        gone.removeOne(value("GUID"));
        GotoRow(*FPositions.GetDataSet(), "GUID", value("GUID"));
        for (const auto &[name, unused] : FNewPart.asKeyValueRange())
            if (FPositions[name]->Value() != value(name.toLatin1())) {
                FPositions.EditIfNeeded();
                FPositions[name]->SetValue(value(name.toLatin1()));
            }
        FPositions.PostIfEditing();
    }
    for (const QVariant &position : std::as_const(gone))
        FPositions.SetQuantity(position, 0);
}

} // namespace

bool AcceptsShares(const TDecimal &shared, const TDecimal &before)
{
    const QString question = "Czy chcesz uwzględnić dokonane zmiany ?";
    if (shared <= before)
        return DBScreenApp->AskYesNo(question);
    return DBScreenApp->AskYesNo(QString("Suma ilości %1 jest większa od sumy początkowej %2\n")
                                     .arg(FormatNumber(QuantityFormat, shared), FormatNumber(QuantityFormat, before)) +
                                 question);
}

bool SplitIntoOrders(TShellEPlanProdPo &positions)
{
    positions.PostIfEditing();
    TERozbicieNaZlecenia dialog(positions);
    if (dialog.exec() != mrOk)
        return false;
    dialog.Apply();
    return true;
}
