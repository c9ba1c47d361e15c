#include "E_Kp_OBUN_Hurt_Wizard.h"

#include "C_KartyPracy.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/construction/C_TOB.h"
#include "production/technology/FR_WizardRows.h"

namespace {

/// What is ticked lives on the server: every step hands it over and shows the answer.
class TEKp_OBUN_Hurt_Wizard : public TEWizardPersist
{
public:
    TEKp_OBUN_Hurt_Wizard(const QString &caseGUID, int method, bool asksMethod);

protected:
    bool BeforeExecute() override;

private:
    enum TStepOfServer {
        ssOrders,
        ssTickOrder,
        ssDepartments,
        ssTickDepartment,
        ssCards,
        ssTickCard,
        ssCreate,
        ssCreated
    };

    void AddPages();
    bool IsClassic() const { return FMethod == cmClassic; }
    /// There is no way back behind cards that have been made.
    bool IsOpen() const { return FCreated->Keys().isEmpty(); }
    TSqlText Call(TStepOfServer step, const QString &key = {}, bool tick = false) const;
    /// One call for each row.
    void SendTicks(TStepOfServer step, const TFRWizardRows &rows, const QVariantList &ticked);

    bool OrderChosen();
    bool PeriodChosen();
    bool OrdersChosen();
    bool DepartmentsChosen();
    bool CardsChosen();

    const QString FCaseGUID;
    const bool FAsksMethod;
    int FMethod;
    QString FWithoutDepartment;
    QDateTime FFrom = QDateTime::currentDateTime(), FTo = FFrom;
    TFRWizardRows *const FOrder, *const FOrders, *const FDepartments, *const FCards, *const FCreated;
    const TSessionTables FSessionTables{"t_kp_orders", "t_kp_departments", "t_kp_operations", "t_kp_cards"};
};

TFieldDefsCollection CandidateColumns()
{
    return {Col("nrwewn", "Nr zlec", 14),
            Col("temat", "Temat", 34),
            Col("StartTime", "Data otwarcia", 11).Format("yyyy-mm-dd"),
            Col("CloseTime", "Zamk. zlec", 11).Format("yyyy-mm-dd"),
            Col("IleOp", "Ile operacji", 9),
            Col("opis", "Opis", 30)};
}

TFieldDefsCollection DepartmentColumns()
{
    return {Col("Wydzial", "Wydział", 7),       Col("WydzialNazwa", "Nazwa", 14),
            Col("Gniazda", "Gniazda", 12),      Col("GniazdaKarty", "Gniazda z kartami", 10),
            Col("Operacje", "Operacje", 16),    Col("OperacjeKarty", "Operacje z kartami", 16),
            Col("Ile_Op", "Ile operacji", 7),   Col("Ile_Op_BezKart", "Bez kart", 6),
            Col("Ile_Op_ZKart", "Z kartami", 7)};
}

TFieldDefsCollection PreparedColumns()
{
    return {Col("NrPodzelc", "Nr zlec", 14),
            Col("wydzial", "Wydział", 7),
            Col("miejsce", "Miejsce", 24),
            Col("operacje", "Operacje", 16),
            Col("ileoperacji", "Ile operacji", 7),
            Quantity("pula_karty", "Pula godzin").Format("#,##0.00").Sum(),
            Money("wartosc_karty", "Wartość").Sum(),
            Col("extra_nr_karty", "Nr odstępstwa", 12),
            Col("temat", "Temat", 30)};
}

TFieldDefsCollection CreatedColumns()
{
    return {Col("idn", "Id", 7), Col("NrWewn", "Nr wewn", 22), Col("miejsce", "Miejsce", 30),
            Quantity("Duration", "Pula godzin").Format("#,##0.00").Sum(), YesNo("IsCreated", "Stworzona")};
}

void UnderlineDeviations(TFRWizardRows &rows)
{
    rows.OnGetCellParams = [](TCellParams &cell) { cell.Underline = (*cell.Field->DataSet())["IsOBUN"]->AsBoolean(); };
}

TEKp_OBUN_Hurt_Wizard::TEKp_OBUN_Hurt_Wizard(const QString &caseGUID, int method, bool asksMethod)
    : TEWizardPersist("EKp_OBUN_Hurt_Wizard", "Tworzenie kart pracy "), FCaseGUID(caseGUID), FAsksMethod(asksMethod),
      FMethod(method),
      FOrder(new TFRWizardRows("EKp_Hurt_Zlecenie", "GUID", {Col("NrWewn", "Nr wewn", 14), Col("Temat", "Temat", 44)})),
      FOrders(new TFRWizardRows("EKp_Hurt_Zlecenia", "GUID", CandidateColumns(), TFRWizardRows::TickedRows)),
      FDepartments(new TFRWizardRows("EKp_Hurt_Wydzialy", "Wydzial_GUID", DepartmentColumns())),
      FCards(new TFRWizardRows("EKp_Hurt_Karty", "ID", PreparedColumns(), TFRWizardRows::TickedRows)),
      FCreated(new TFRWizardRows("EKp_Hurt_Stworzone", "commision_guid", CreatedColumns()))
{
    FCards->Keep("Checked", "NrPodzelc;miejsce;operacje;extra_nr_karty");
    UnderlineDeviations(*FCards);
    UnderlineDeviations(*FCreated);
    FOrders->GL()->SetEmptyText("W tym okresie nie otwarto zlecenia, które ma operacje bez kart.");
    FDepartments->GL()->SetEmptyText("Zlecenie nie ma technologii na żadnym z wydziałów.");
    FCards->GL()->SetEmptyText("Wszystkie operacje mają już karty.");
    AddPages();
}

void TEKp_OBUN_Hurt_Wizard::AddPages()
{
    const auto isOpen = [this] { return IsOpen(); };
    const auto inBulk = [this] { return IsOpen() && !IsClassic(); };
    AddPage({.Title = "Wybór metody tworzenia kart pracy",
             .Form = Form{Input(FMethod).As(ekList).Choices({{cmClassic, "Klasyczny"},
                                                             {cmDeviationsInBulk, "Hurtowo karty OBUN"},
                                                             {cmTechnologyInBulk, "Hurtowo technologii"}})},
             .Enabled = [this] { return IsOpen() && FAsksMethod; }});
    AddPage({.Title = "Wybór zlecenia",
             .Form = Form{Control(FOrder)},
             .Enabled = [this] { return IsOpen() && IsClassic(); },
             .Next = [this] { return OrderChosen(); }});
    AddPage({.Title = "Zakres dat",
             .SubTitle = "Kiedy otwarto zlecenia",
             .Form = Form{Input(FFrom, "Data od:").As(ekDate).Required(), Input(FTo, "Data do:").As(ekDate).Required()},
             .Enabled = inBulk,
             .Next = [this] { return PeriodChosen(); }});
    AddPage({.Title = "Wybór podzleceń", .Form = Form{Control(FOrders)}, .Enabled = inBulk, .Next = [this] {
                 return OrdersChosen();
             }});
    AddPage({.Title = "Wybór wydziału",
             .Form = Form{Control(FDepartments), Text([this] { return FWithoutDepartment; })},
             .Enabled = isOpen,
             .Enter =
                 [this] {
                     FDepartments->TickIn(IsClassic() ? "" : "Checked");
                     FWithoutDepartment =
                         OperationsWithoutDepartment(IsClassic() ? FOrders->Keys() : FOrders->TickedKeys());
                 },
             .Next = [this] { return DepartmentsChosen(); }});
    AddPage({.Title = "Karty pracy przygotowane do stworzenia",
             .Form = Form{Control(FCards)},
             .Enabled = isOpen,
             .Next = [this] { return CardsChosen(); },
             .Works = true});
    AddPage({.Title = "Stworzone karty pracy", .Form = Form{Control(FCreated)}});
}

bool TEKp_OBUN_Hurt_Wizard::BeforeExecute()
{
    FOrder->Rows.GetDataSet()->SetIndexFieldNames("NrWewn");
    FOrder->Read(TShellKontraktyZleceniaChoice::SQLOf("P"));
    FOrder->LocateKey(FCaseGUID);
    return true;
}

TSqlText TEKp_OBUN_Hurt_Wizard::Call(TStepOfServer step, const QString &key, bool tick) const
{
    return {"CALL pr_KartyPracy_Wizard(?, ?, ?, ?, ?, ?, '')",
            int(step),
            int(FMethod == cmDeviationsInBulk),
            key,
            int(tick),
            FFrom.date(),
            FTo.date()};
}

void TEKp_OBUN_Hurt_Wizard::SendTicks(TStepOfServer step, const TFRWizardRows &rows, const QVariantList &ticked)
{
    for (const QVariant &key : rows.Keys())
        SqlWork->ExecSQL(Call(step, key.toString(), ticked.contains(key)));
}

bool TEKp_OBUN_Hurt_Wizard::OrderChosen()
{
    if (!FOrder->HasChoice("Wybierz zlecenie."))
        return false;
    FOrders->Read(Call(ssOrders, FOrder->Key()));
    FDepartments->Read(Call(ssDepartments), [this] { FDepartments->LocateKey(OwnDepartment()); });
    return true;
}

bool TEKp_OBUN_Hurt_Wizard::PeriodChosen()
{
    FOrders->Read(Call(ssOrders));
    FOrders->TickIn("Checked");
    return true;
}

bool TEKp_OBUN_Hurt_Wizard::OrdersChosen()
{
    if (!FOrders->HasTicks("Zaznacz podzlecenia."))
        return false;
    SendTicks(ssTickOrder, *FOrders, FOrders->TickedKeys());
    FDepartments->Read(Call(ssDepartments));
    return true;
}

/// One by one it is the department that the cursor stands on.
bool TEKp_OBUN_Hurt_Wizard::DepartmentsChosen()
{
    if (IsClassic() ? !FDepartments->HasChoice("Wybierz wydział.") : !FDepartments->HasTicks("Zaznacz wydziały."))
        return false;
    SendTicks(ssTickDepartment, *FDepartments,
              IsClassic() ? QVariantList{FDepartments->Key()} : FDepartments->TickedKeys());
    FCards->Read(Call(ssCards));
    FCards->TickIn("Checked");
    return true;
}

bool TEKp_OBUN_Hurt_Wizard::CardsChosen()
{
    if (!FCards->HasTicks("Zaznacz karty, które mają powstać."))
        return false;
    SendTicks(ssTickCard, *FCards, FCards->TickedKeys());
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(Call(ssCreate));
    save.Commit();
    FCreated->Read(Call(ssCreated));
    WorkCardsChanged(FCreated->Keys());
    TobChanged();
    return true;
}

} // namespace

bool ExecuteWorkCardsWizard(const QString &caseGUID, TCardsMethod method, bool asksMethod)
{
    return CheckOperation(roNew, User->GetLevel(WorkCardsRight), WorkCardsRight) &&
           TEKp_OBUN_Hurt_Wizard(caseGUID, method, asksMethod).Execute();
}
