#include "E_KontraktyZlecenia.h"
#include "E_ZleceniaKosztoweWizard.h"
#include "F_DBCKontraktyZlecenia.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "reports/print/TRDefaultPresentRep.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TDBPlacesKontraktyZlecenia : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// For a new one the key is that of its parent, and the extra value a code of TCostOrderKind.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode != omNew)
            return TDBPlaces::ModifyItem(key, mode, extra);
        return !NewCostOrder(extra.toString(), KeyOrCurrent(key).toString()).isEmpty();
    }

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        return CheckCommisionAccessWithMessage(KeyOrCurrent(key).toString()) &&
               TDBPlaces::PrepareEdit(record, key, mode);
    }
};

class TFDBCZlec : public TFDBChild
{
public:
    explicit TFDBCZlec(TShellZlec &list) : TFDBChild("FDBCZlec", siZlec, &list)
    {
        SetViews(TShellZlec::ViewNames);
        PropsContainer.ItemByName("Views")->IndexA = TShellZlec::zvActive;
        findChild<QComboBox *>("Views")->setCurrentIndex(TShellZlec::zvActive);
    }

protected:
    void LoadReportMenu() override
    {
        if (SeesCosts())
            PresenterItems().AddReport({.Caption = "Zestawienie zlecenia kosztowego", .Number = StatementOfCurrent});
    }

    void PresentReport(int number, TPrintKind kind) override
    {
        if (number != StatementOfCurrent)
            return TFDBChild::PresentReport(number, kind);
        if (Shell()->HasRecords())
            RDefaultPresentRep->PresentObject("SL_ZLEC_KOSZTOWE", Shell()->KeyValue(), {}, {}, {},
                                              TPresentMode(PrintKindToReportMode(kind)));
    }

private:
    enum { StatementOfCurrent = 1 };
};

class TFDBCKontrakty : public TFDBChild
{
public:
    explicit TFDBCKontrakty(TShellKontrakty &list) : TFDBChild("FDBCKontrakty", siKontrakty, &list) {}
};

} // namespace

static TAreaPlaces ContractPlaces([](TAreaPlaces &places) {
    const QString number = "SELECT nr_zlecenia FROM zlec WHERE GUID = ?";
    places.Add<TDBPlacesKontraktyZlecenia>({.SysId = siKontraktyZlecenia,
                                            .Caption = "Kontrakty zlecenia",
                                            .Icon = "view-list-tree",
                                            .Right = ContractsRight,
                                            .Menu = amProdukcja,
                                            .Turn = 10,
                                            .InPane = true,
                                            .List = ListOf<TFDBCKontraktyZlecenia, TShellKontraktyZlecenia>(),
                                            .Card = CardOf<TEKontraktyZlecenia, TShellEKontraktyZlecenia>(),
                                            .Names = {number},
                                            .SearchFields = "NrWewn;Temat"});
    places.Add({.SysId = siZlec,
                .Caption = "Zlecenia kosztowe",
                .Icon = "view-task",
                .Right = "PoziomSlownikZlecKoszt",
                .Menu = amProdukcja,
                .Turn = 12,
                .List = ListOf<TFDBCZlec, TShellZlec>(),
                .Card = CardOf<TEZlec, TShellEZlec>(),
                .Names = {number},
                .SearchFields = "nr_zlecenia;opis"});
    places.Add({.SysId = siKontrakty,
                .Caption = "Kontrakty",
                .Icon = "document-sign",
                .Right = "PoziomSlownikZlecKoszt",
                .Menu = amProdukcja,
                .Turn = 11,
                .List = ListOf<TFDBCKontrakty, TShellKontrakty>(),
                .Card = CardOf<TEZlec, TShellEKontrakty>(),
                .Names = {"SELECT nr_kontraktu FROM kontrakty WHERE GUID = ?"},
                .SearchFields = "nr_zlecenia;UwagiStr"});
});
