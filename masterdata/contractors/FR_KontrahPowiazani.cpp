#include "E_Kontrahent.h"
#include "FR_KontrahDetail.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

namespace {

class TFRKontrahPowiazani : public TFRKontrahDetail
{
public:
    explicit TFRKontrahPowiazani(TEKontrahent &card)
        : TFRKontrahDetail(card, "KontrahPowiazani",
                           RowsOf(card, "CALL erp_kontrah_self_links_tools('select.relacje', ?, '', '', '', '')",
                                  "kontrGUID_A;Rel;kontrGUID_B", {Col("opis", "Opis", 80)}))
    {
        AddCommand(vprNew, "Dodaj", [this] { Add(); });
        AddCommand(vptDelete, "Usuń", [this] { Remove(); });
    }

private:
    void Add()
    {
        const auto kinds =
            SqlWork->OpenClientDataSet("SELECT LP, ID_rel, Opis FROM kontrah_self_links_def ORDER BY LP");
        kinds->FieldByName("ID_rel")->SetVisible(false);
        kinds->FieldByName("Opis")->SetDisplayWidth(50);
        QVariant other;
        if (!EDBChoiceExecuteDataSet("Wybierz: ", *kinds) ||
            !TPlaces::Place(siKontrahent)->Choose(other, kinds->FieldByName("Opis")->AsString()))
            return;
        DBScreenApp->ShowWarning(
            SqlWork->GetStringValue({"CALL erp_kontrah_self_links_tools('insert.relacje', ?, ?, ?, '', '')", other,
                                     kinds->FieldByName("ID_rel")->Value(), ContractorKey()}));
        Reload();
    }

    void Remove()
    {
        const QVariantList relations = List->AskAboutChosen("Czy napewno usunąć?");
        if (relations.isEmpty())
            return;
        TSaveScope save(*SqlWork->GetConnection());
        for (const QVariant &relation : relations)
            SqlWork->ExecSQL(TSqlText(QString("CALL erp_kontrah_self_links_tools('delete.relacje', ?, ?, ?, '', '')"),
                                      relation.toList()));
        save.Commit();
        Reload();
    }
};

} // namespace

TFRKontrahDetail *NewKontrahRelations(TEKontrahent &card)
{
    return new TFRKontrahPowiazani(card);
}
