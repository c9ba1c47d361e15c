#include "E_ZleceniaKosztoweWizard.h"

#include "C_EKontraktyZlecenia.h"
#include "crm/model/C_EventCommands.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

namespace {

class TEZleceniaKosztoweWizard : public TEWizardPersist
{
public:
    TEZleceniaKosztoweWizard(const QString &code, const QString &parent);

    QString Key;

protected:
    bool BeforeExecute() override { return FAsksKind || TakeKind(); }
    bool ApplyResult() override;

private:
    bool TakeKind();
    TFormElement ContractorField();

    TNewCostOrder FOrder;
    const bool FAsksKind;
    QString FHeading, FProposed; // the contractor
};

TEZleceniaKosztoweWizard::TEZleceniaKosztoweWizard(const QString &code, const QString &parent)
    : TEWizardPersist("EZleceniaKosztoweWizard", "Zlecenia kosztowe"), FOrder{.Code = code.isEmpty() ? "K" : code,
                                                                              .Parent = parent},
      FAsksKind(code.isEmpty())
{
    TChoices kinds;
    for (const TCostOrderKind &kind : TCostOrderKind::All())
        kinds += {kind.Code, kind.Caption, {}};
    AddPage({.Title = "Rodzaj",
             .SubTitle = "Co ma powstać?",
             .Form = Form{Input(FOrder.Code).Choices(kinds).As(ekList)},
             .Enabled = [this] { return FAsksKind; },
             .Next = [this] { return TakeKind(); }});
    const TFormElement number = Input(FOrder.Number, "Numer:").Width(24).MaxLength(30).Named("nr_zlecenia");
    AddPage(
        {.Title = "Dane początkowe",
         .SubTitle = "Pusty numer zostanie nadany przy zapisie.",
         .Form = Form{Text([this] { return FHeading; }).Heading().Lines(2), number,
                      Input(FOrder.Subject, "Temat:").Width(56).MaxLength(255).Wide().Required(), ContractorField()},
         .Next = [this] {
             CheckOrderNumber(FOrder.Number.trimmed());
             return true;
         }});
}

TFormElement TEZleceniaKosztoweWizard::ContractorField()
{
    TFormElement field = Input(FOrder.Contractor, "Kontrahent:").As(ekLookup).Width(30);
    field.P.List = Lookups::Contractors();
    if (TPlaces::CanOpen(siKontrahent))
        field.Choose([this] {
            if (QVariant key = FOrder.Contractor; TPlaces::Place(siKontrahent)->Choose(key, "Wybór kontrahenta"))
                FOrder.Contractor = key.toString();
        });
    return field;
}

/// A part is for the contractor of the whole, until the user says otherwise.
bool TEZleceniaKosztoweWizard::TakeKind()
{
    const TCostOrderKind &kind = TCostOrderKind::Of(FOrder.Code);
    kind.CheckParent(FOrder.Parent);
    FHeading = kind.Caption;
    QString proposed;
    if (kind.Parent) {
        const QVariantList parent = SqlWork->GetRowValues(
            {"SELECT CONCAT(C.nrwewn, ' - ', C.Temat), z.kontrguid FROM crm_commisions C JOIN zlec z USING (GUID) "
             "WHERE GUID = ?",
             FOrder.Parent});
        FHeading += "\n" + parent.value(0).toString();
        proposed = parent.value(1).toString();
    }
    if (std::exchange(FProposed, proposed) == FOrder.Contractor)
        FOrder.Contractor = proposed;
    return true;
}

bool TEZleceniaKosztoweWizard::ApplyResult()
{
    Key = CreateCostOrder(FOrder);
    return true;
}

} // namespace

QString NewCostOrder(const QString &code, const QString &parent)
{
    const int level = User->GetLevel(ContractsRight);
    if (!CheckOperation(roNew, level, ContractsRight))
        return {};
    TEZleceniaKosztoweWizard wizard(code, parent);
    if (wizard.Execute() && level >= rlEdit)
        OpenEvent(wizard.Key);
    return wizard.Key;
}
