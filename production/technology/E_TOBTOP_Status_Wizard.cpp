#include "E_TOBTOP_Status_Wizard.h"

#include "C_TOP.h"
#include "FR_WizardRows.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "platform/data/TSQLDataSet.h"
#include "production/construction/C_TOBRules.h"

namespace {

class TETOBTOP_Status_Wizard : public TEWizardPersist
{
public:
    TETOBTOP_Status_Wizard(const QString &guid, TStatusMode mode);

protected:
    bool ApplyResult() override;

private:
    enum TStep { Begin, ListOperations, ChooseOperation, SetStatus };
    TSqlText Call(TStep step, const QString &operation = {}) const;
    TChoices Statuses() const;

    const QString FGUID;
    const TStatusMode FMode;
    int FScope = 0, FStatus = 0, FOnlyChosen = 0;
    bool FRecursive = true;
    TFRWizardRows *const FOperations;
    const TSessionTables FSessionTables{"t_status_operations"};
};

TETOBTOP_Status_Wizard::TETOBTOP_Status_Wizard(const QString &guid, TStatusMode mode)
    : TEWizardPersist("ETOBTOP_Status_Wizard", "Zmiana statusu w TOB/TOP wizard."), FGUID(guid), FMode(mode),
      FOperations(new TFRWizardRows(
          "ETOBTOP_Status_Oper", "GUID",
          {Col("towrsymb", "Symbol", 10), Col("towrnazwa", "Operacja", 34), Col("Obiekty", "Obiektów", 8)},
          TFRWizardRows::TickedRows))
{
    FStatus = SqlWork->GetIntegerValue({mode == smTechnology ? "SELECT Status_Top FROM pr_tob WHERE GUID = ?"
                                                             : "SELECT Status_Tob FROM pr_tob WHERE GUID = ?",
                                        guid});
    const TChoices scopes{{0, "Dla wszystkich", {}},
                          {int(tobElement), "Tylko dla Elementów", {}},
                          {int(tobDetail), "Tylko dla Detali", {}}};
    const TChoices operations{{0, "Wszystkie operacje", {}}, {1, "Wybrane operacje", {}}};
    const QString object =
        SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', Symbol, Nazwa) FROM pr_tob WHERE GUID = ?", guid});
    AddPage({"Zmiana statusu dla", object, Form{Input(FScope).Choices(scopes).As(ekList)}});
    AddPage({"Wybór statusu", object, Form{Input(FStatus).Choices(Statuses()).As(ekList)}});
    AddPage({.Title = "Dla operacji",
             .SubTitle = object,
             .Form = Form{Input(FOnlyChosen).Choices(operations).As(ekList)},
             .Enabled = [this] { return FMode == smTechnology; }});
    AddPage({.Title = "Wybór operacji z listy",
             .SubTitle = "Status dostaną obiekty, które mają którąś z zaznaczonych operacji.",
             .Form = Form{Control(FOperations), Input(FRecursive, "Wszystkie podległe")},
             .Enabled = [this] { return FOnlyChosen == 1; },
             .Enter = [this] { FOperations->Read(Call(ListOperations)); }});
}

TChoices TETOBTOP_Status_Wizard::Statuses() const
{
    TChoices statuses;
    const auto rows = SqlWork->OpenQuery({"SELECT CAST(`Value` AS INT) AS Status, DisplayValue FROM slowniki_pierwotne "
                                          "WHERE Slownik_GUID = ? ORDER BY 1",
                                          FMode == smTechnology ? "PROD_STATUSY_TOP" : "PROD_STATUSY_TOB"});
    for (; !rows->Eof(); rows->Next())
        statuses += {(*rows)["Status"]->AsInteger(), (*rows)["DisplayValue"]->AsString(), {}};
    return statuses;
}

TSqlText TETOBTOP_Status_Wizard::Call(TStep step, const QString &operation) const
{
    return {"CALL pr_TOBTOP_Status_Wizard(?, ?, ?, ?, ?, ?, ?)",
            int(step),
            FGUID,
            FScope,
            int(FMode),
            FStatus,
            int(FRecursive || !FOnlyChosen),
            operation};
}

/// Every attempt begins anew on the server: one that has failed leaves no operations chosen.
bool TETOBTOP_Status_Wizard::ApplyResult()
{
    if (FOnlyChosen && !FOperations->HasTicks("Nie wybrano żadnej operacji."))
        return false;
    QList<TSqlText> calls{Call(Begin)};
    for (const QVariant &operation : FOnlyChosen ? FOperations->TickedKeys() : QVariantList())
        calls += Call(ChooseOperation, operation.toString());
    SaveTechnology(calls << Call(SetStatus));
    return true;
}

} // namespace

bool ExecuteStatusWizard(const QString &guid, TStatusMode mode)
{
    return TETOBTOP_Status_Wizard(guid, mode).Execute();
}
