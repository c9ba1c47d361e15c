#include "E_AgregatorWizard.h"

#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TEAgregatorWizard : public TEWizardPersist
{
public:
    explicit TEAgregatorWizard(TAggregatorMode mode);

    /// True also when the user closed the last page with Escape.
    bool HasRun() const { return !FMessage.isEmpty(); }

private:
    enum { SetsRate = 1 }; // the operation that asks for it

    bool BeforeExecute() override;
    bool MonthChosen();
    bool OperationChosen();
    bool Run();
    int Operation() const { return FOperations->Rows.HasRecords() ? FOperations->Rows["ID_Oper"]->AsInteger() : 0; }
    QString Month() const { return FMonths->Rows.HasRecords() ? FMonths->Rows["RokMcStr"]->AsString() : QString(); }
    TSqlText Call(const char *action, int operation = 0) const;

    const TAggregatorMode FMode;
    TDecimal FRate;
    QString FMessage;
    TFRWizardRows *const FMonths = new TFRWizardRows("EAgregator_Miesiace", "RokMc",
                                                     {Col("Grupa_Rok", "Rok", 10).Hidden(), Col("McStr", "Miesiąc", 14),
                                                      Col("Msg_CurrentState", "Stan", 34),
                                                      Col("localtime", "Zmieniono", 12).Format("dd.mm.yyyy")});
    TFRWizardRows *const FOperations = new TFRWizardRows(
        "EAgregator_Operacje", "ID_Oper", {Col("Msg_Group", "Grupa", 20).Hidden(), Col("Msg_Oper", "Operacja", 50)});
    TFRWizardRows *const FLog = new TFRWizardRows("EAgregator_Log", {},
                                                  {Col("czas", "Czas", 17).Format("dd.mm.yyyy hh:nn"),
                                                   Col("useridn", "Id użytkownika", 16), Col("info", "Opis", 46)});
};

TEAgregatorWizard::TEAgregatorWizard(TAggregatorMode mode)
    : TEWizardPersist("EAgregatorWizard", "Kreator ..."), FMode(mode)
{
    const auto changes = [this] { return FMode == amChangeState && FMessage.isEmpty(); };
    FMonths->GL()->SetEmptyText("<Brak pozycji>");
    FLog->GL()->SetEmptyText("W tym miesiącu niczego jeszcze nie zrobiono.");
    FMonths->setMinimumHeight(fontMetrics().height() * 24); // so high that the next page shows all operations
    FOperations->setMinimumHeight(fontMetrics().height() * 16);
    for (TFRWizardRows *const list : {FMonths, FOperations})
        list->GL()->SetOption(dgExpandGroups, true); // a closed one would stand for the row that is proposed
    FLog->setMinimumHeight(fontMetrics().height() * 5);
    FOperations->OnGetCellParams = [](TCellParams &cell) {
        if ((*cell.Field->DataSet())["InvalidUpr"]->AsInteger() != 0)
            cell.Color = Qt::gray;
    };
    AddPage({.Title = "Wybór miesiąca",
             .SubTitle = "Wybierz miesiąc w danym roku",
             .Form = Form{Control(FMonths)},
             .Enabled = [this] { return FMessage.isEmpty(); },
             .Next = [this] { return MonthChosen(); },
             .Works = mode == amSumUp});
    AddPage({.Title = "Wybór operacji",
             .SubTitle = "Lista możliwych czyności",
             .Form = Form{Text([this] {
                              return FMonths->Rows.HasRecords()
                                         ? Month() + ": " + FMonths->Rows["Msg_CurrentState"]->AsString()
                                         : QString();
                          }).Heading(),
                          Control(FOperations), Text("Log operacji"), Control(FLog)},
             .Enabled = changes,
             .Next = [this] { return OperationChosen(); },
             .Works = true});
    AddPage({.Title = "Wprowadź stawkę",
             .Form = Form{Input(FRate, "Minimalna stawka miesięczna w złotych: ").Format("###,##0.00").Width(12)},
             .Enabled = [this, changes] { return changes() && Operation() == SetsRate; },
             .Next = [this] { return Run(); },
             .Works = true});
    AddPage({.Title = "Zakończenie",
             .SubTitle = mode == amSumUp ? "" : "Ustawiono statusy",
             .Form = Form{Text([this] { return Month(); }).Heading(), Text([this] { return FMessage; })}});
}

TSqlText TEAgregatorWizard::Call(const char *action, int operation) const
{
    const bool hasMonth = FMonths->Rows.HasRecords();
    return {"CALL pr_agregator_tools(?, ?, ?, ?, '', ?, ?, '', ?)",
            QString(action),
            operation,
            hasMonth ? FMonths->Rows["rok"]->AsInteger() : 0,
            hasMonth ? FMonths->Rows["Mc"]->AsInteger() : 0,
            QString(hasMonth && FMode == amChangeState ? "1" : ""),
            operation == SetsRate ? FRate.ToString() : QString(),
            User->GetUserGUID()};
}

bool TEAgregatorWizard::BeforeExecute()
{
    bool may = false;
    for (int right = 0; right <= 6; ++right)
        may = may || User->GetLevel(QString("Agregator_%1").arg(right)) > rlNone;
    if (!may) {
        DBScreenApp->ShowError("Nie masz uprawnień do agregatora");
        return false;
    }
    FMonths->Read(Call("SELECT_YEAR_MONTH_CHOICE"));
    FMonths->GL()->SetGroups({"Grupa_Rok"});
    return true;
}

bool TEAgregatorWizard::MonthChosen()
{
    if (!FMonths->HasChoice("Wybierz miesiąc w danym roku"))
        return false;
    if (FMode == amSumUp)
        return Run();
    FOperations->Read(Call("WIZ_INIT"));
    FOperations->GL()->SetGroups({"Msg_Group"});
    // Each step is called as the status to which it leads.
    if (!FOperations->Rows.Locate("InvalidUpr;ID_Oper",
                                  QVariantList{0, FOperations->Rows["Status_Current"]->AsInteger() + 1}))
        FOperations->Rows.Locate("InvalidUpr", 0);
    FRate = FOperations->Rows["stawka"]->AsDecimal();
    FLog->Read(Call("WIZ_GETLOG"));
    return true;
}

bool TEAgregatorWizard::OperationChosen()
{
    if (!FOperations->HasChoice("Wybierz operację."))
        return false;
    if (FOperations->Rows["InvalidUpr"]->AsInteger() != 0) {
        if (const QString right = QString("Agregator_%1").arg(Operation()); User->HasRight(right))
            DBScreenApp->ShowWarning("Tej operacji nie można teraz wykonać.");
        else
            ShowPermissionMessage(rlNone, right);
        return false;
    }
    return Operation() == SetsRate || Run();
}

/// What was done stays done: there is no way back from the last page.
bool TEAgregatorWizard::Run()
{
    if (!FMessage.isEmpty())
        return true;
    TSaveScope save(*SqlWork->GetConnection());
    if (FMode == amSumUp) {
        SqlWork->ExecSQL(Call("AGREGATOR_EXECUTE"));
        save.Commit();
        FMessage = QString("Pomyślnie zakończono operację na %1. ").arg(Month());
    } else {
        SqlWork->ExecSQL(Call("SET_STATUS", Operation()));
        save.Commit();
        FMessage = QString("Pomyślnie zakończono operacje. Aktulany status: \"%1\".")
                       .arg(SqlWork->GetStringValue(Call("WIZ_FINISH", Operation())));
    }
    return true;
}

} // namespace

bool ExecuteAggregatorWizard(TAggregatorMode mode)
{
    TEAgregatorWizard wizard(mode);
    wizard.Execute();
    return wizard.HasRun();
}
