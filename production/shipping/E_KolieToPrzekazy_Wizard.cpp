#include "E_KolieToPrzekazy_Wizard.h"

#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "production/construction/C_TOBColumns.h"
#include "production/technology/FR_WizardRows.h"
#include "production/transfers/C_PrzekazyMW.h"

namespace {

class TEKolieToPrzekazy_Wizard : public TEWizardPersist
{
public:
    TEKolieToPrzekazy_Wizard();

private:
    TSqlText Step(const QString &name, const QString &key = "", const QString &tick = "", const QString &number = "",
                  const QString &date = "") const;
    static TFRWizardRows *NewElementList();
    static TFRWizardRows *NewTransferList();
    void ReadElements();
    void ReadTransfers();
    bool ApplyResult() override;

    TFRWizardRows *const FOrders =
        new TFRWizardRows("EKolieToPrzekazy_Zlec", "GUID", {Col("nrwewn", "Nr wewn", 14), Col("temat", "Temat", 50)});
    TFRWizardRows *const FParcels = new TFRWizardRows(
        "EKolieToPrzekazy_Kolie", "KoliaGUID",
        {Col("Nr_kolii", "Nr kolii", 10), Col("NrZlec", "Nr zlec", 14),
         Col("data_utworzenia", "Data utworzenia", 12).Format("yyyy-mm-dd"),
         Col("Ile_Roznych_elem", "Ile elementów", 10), Col("Ile_Roznych_Podzlecen", "Ile podzleceń", 10)},
        TFRWizardRows::TickedRows);
    TFRWizardRows *const FElements = NewElementList();
    TFRWizardRows *const FTransfers = NewTransferList();
    const TSessionTables FSessionTables{"t_kolie_do_przekazow", "t_elementy_kolii"};
};

TEKolieToPrzekazy_Wizard::TEKolieToPrzekazy_Wizard() : TEWizardPersist("EKolieToPrzekazy_Wizard", "Przekazy do kolii")
{
    FOrders->GL()->SetEmptyText("W żadnym zleceniu nie ma kolii do przekazania");
    FOrders->Read(Step("FROM_MULTI_KOLIE_ZLEC"));
    FParcels->TickIn("checked");
    FElements->Keep("New_Ile_Przekazac", "Nr_kolii;Elem_Symbol;DivisionGUIDFrom");
    FTransfers->Keep("New_NrWewn;New_DataPrzekazu", "Nr_podzlec;Z_Wydzialu");
    AddPage({.Title = "Wybór zlecenia", .Form = Form{Control(FOrders)}, .Next = [this] {
                 FParcels->Read(Step("FROM_MULTI_KOLIE_INIT"));
                 return FOrders->HasChoice("W żadnym zleceniu nie ma kolii do przekazania.");
             }});
    AddPage({.Title = "Kolie do przekazów", .Form = Form{Control(FParcels)}, .Next = [this] {
                 if (!FParcels->HasTicks("Zaznacz kolie, których zawartość ma być przekazana."))
                     return false;
                 ReadElements();
                 return true;
             }});
    AddPage({.Title = "Elementy wybranych kolii", .Form = Form{Control(FElements)}, .Next = [this] {
                 ReadTransfers();
                 if (!FTransfers->Rows.HasRecords())
                     throw EError("Wpisz, ile przekazać.", *FElements->Rows["New_Ile_Przekazac"]);
                 return true;
             }});
    AddPage({.Title = "Przekazy do utworzenia",
             .SubTitle = "Przekazy bez numeru nie zostaną utworzone.",
             .Form = Form{Control(FTransfers)}});
}

TSqlText TEKolieToPrzekazy_Wizard::Step(const QString &name, const QString &key, const QString &tick,
                                        const QString &number, const QString &date) const
{
    return {"CALL pr_przesunieciaMW_Wizard(?, ?, ?, ?, ?, ?, '', '')", name, FOrders->Key(), key, tick, number, date};
}

static void MarkAsOpen(TFRWizardRows &list, const QStringList &fields)
{
    LeaveOutReadOnly(list.Rows.FieldDefs());
    list.SetEditable(true);
    list.GL()->DisableDownKeyAppend = true;
    list.OnGetCellParams = [fields](TCellParams &cell) {
        if (fields.contains(cell.Field->FieldName()))
            cell.Background = QColor(0, 255, 255, 70);
    };
}

TFRWizardRows *TEKolieToPrzekazy_Wizard::NewElementList()
{
    auto *const list = new TFRWizardRows(
        "EKolieToPrzekazy_Elementy", "ID",
        {Col("Nr_kolii", "Nr kolii", 8).ReadOnly(), Col("Elem_Symbol", "Symbol elem", 10).ReadOnly(),
         Quantity("Seria", "Seria", 7).ReadOnly(), Quantity("Ile_w_Kolii", "Ile w kolii", 8).ReadOnly(),
         Quantity("Ile_Przekazano_Z_Kolii", "Ile przekazano z kolii", 9).ReadOnly(),
         Quantity("Ile_Przekazac_Z_Kolii", "Ile przekazać z kolii", 9).ReadOnly(),
         Quantity("Ile_Przekazano_ALL", "Przekazano wszystkich", 10).ReadOnly(),
         Quantity("Ile_Przekazac_Pula", "Pula", 7).ReadOnly(), Quantity("New_Ile_Przekazac", "Ile przekazać", 9),
         Col("DivisionGUIDFrom", "Z wydziału", 8).ReadOnly(),
         Col("TobMasa", "Masa", 10).Format(MassFormat).ReadOnly()});
    list->Rows.FieldDefs()["New_Ile_Przekazac"].OnValidate = [](TField *pieces) {
        const TDecimal typed = pieces->AsDecimal(), left = (*pieces->DataSet())["Ile_Przekazac_Z_Kolii"]->AsDecimal();
        if (typed < 0 || typed > left || typed != typed.Rounded(0))
            throw EDatabaseError("Z tej kolii można przekazać od 0 do " + left.Trimmed().ToString() + " szt.");
    };
    MarkAsOpen(*list, {"New_Ile_Przekazac"});
    return list;
}

TFRWizardRows *TEKolieToPrzekazy_Wizard::NewTransferList()
{
    auto *const list = new TFRWizardRows(
        "EKolieToPrzekazy_Przekazy", "GUID_PMW",
        {Col("Nr_podzlec", "Numer podzlecenia", 14).ReadOnly(), Col("Z_Wydzialu", "Z wydziału", 8).ReadOnly(),
         Col("New_NrWewn", "Numer przekazu", 16), Col("New_DataPrzekazu", "Data przekazu", 12).Format("yyyy-mm-dd"),
         Quantity("Ile_Roznych_Elem", "Ilość elementów", 9).ReadOnly(),
         Quantity("Ile_w_Koliach", "Ilość w koliach", 9).ReadOnly(),
         Quantity("New_Ile_Przekazac", "Ilość do przekazania", 10).ReadOnly()});
    MarkAsOpen(*list, {"New_NrWewn", "New_DataPrzekazu"});
    list->GL()->Paper.LeadsDown = true; // a number such as 6/12 may be a date
    return list;
}

void TEKolieToPrzekazy_Wizard::ReadElements()
{
    const TDataSet &parcels = *FParcels->GetDataSet();
    for (int row = 0; row < parcels.RecordCount(); ++row)
        SqlWork->ExecSQL(Step("FROM_MULTI_KOLIE_CHECK", parcels.ValueAt(row, parcels["KoliaGUID"]).toString(),
                              QString::number(FParcels->Rows.IsCheckedAt(row))));
    SqlWork->ExecSQL(Step("FROM_MULTI_KOLIE_BUILD"));
    FElements->Read("SELECT * FROM `t_elementy_kolii` ORDER BY Elem_Symbol, Nr_kolii");
}

void TEKolieToPrzekazy_Wizard::ReadTransfers()
{
    FElements->Rows.PostIfEditing();
    const TDataSet &elements = *FElements->GetDataSet();
    for (int row = 0; row < elements.RecordCount(); ++row)
        SqlWork->ExecSQL({"UPDATE t_elementy_kolii SET New_Ile_Przekazac = ? WHERE ID = ?",
                          elements.ValueAt(row, elements["New_Ile_Przekazac"]), elements.ValueAt(row, elements["ID"])});
    FTransfers->Read(Step("FROM_MULTI_KOLIE_SELECT_PMWNG"));
}

/// All of them, or none.
bool TEKolieToPrzekazy_Wizard::ApplyResult()
{
    FTransfers->Rows.PostIfEditing();
    const TDataSet &transfers = *FTransfers->GetDataSet();
    QStringList left;
    int made = 0;
    TSaveScope save(*SqlWork->GetConnection());
    for (int row = 0; row < transfers.RecordCount(); ++row) {
        const auto of = [&](const char *field) { return transfers.ValueAt(row, transfers[field]); };
        const QString number = of("New_NrWewn").toString().trimmed();
        if (number.isEmpty()) {
            left += of("Nr_podzlec").toString() + " z wydziału " + of("Z_Wydzialu").toString();
            continue;
        }
        if (!of("New_DataPrzekazu").toDate().isValid()) {
            FTransfers->LocateKey(of("GUID_PMW"));
            throw EError("Podaj datę przekazu " + number + ".", *transfers["New_DataPrzekazu"]);
        }
        SqlWork->ExecSQL(Step("FROM_MULTI_KOLIE_DONE", of("GUID_PMW").toString(), "", number,
                              of("New_DataPrzekazu").toDate().toString(Qt::ISODate)));
        ++made;
    }
    if (made == 0)
        throw EError("Żaden przekaz nie ma numeru. Wpisz numery przekazów, które mają być utworzone.",
                     *transfers["New_NrWewn"]);
    save.Commit();
    TransfersChanged();
    DBScreenApp->ShowInfo("Stworzono przekazy" +
                          (left.isEmpty() ? "" : "\n\nBez numeru, więc nie utworzono:\n" + left.join(u'\n')));
    return true;
}

} // namespace

bool ExecuteKolieToPrzekazyWizard()
{
    return CheckOperation(roNew, User->GetLevel(TransfersRight), TransfersRight) &&
           TEKolieToPrzekazy_Wizard().Execute();
}
