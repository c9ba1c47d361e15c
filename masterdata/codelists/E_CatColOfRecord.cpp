#include "E_CatColOfRecord.h"

#include "C_SlownPierw.h"
#include "D_SlownPierw.h"
#include "E_SlownPierw.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/IUser.h"
#include "platform/data/TDataSource.h"
#include "shell/places/SysIds.h"

namespace {

class TECatColOfRecord : public TEOkCancelDlg
{
public:
    TECatColOfRecord(int type, TDataSet &record, const QString &fields)
        : TEOkCancelDlg("Edycja kategorii"), FType(type), FFields(fields.split(u';')), FIsOfCard(record.IsEditing()),
          FSource(nullptr, &record)
    {
        for (const QString &field : FFields)
            FBefore += record[field]->Value();
        ShowColumns();
        // New names and values are there when the list closes.
        if (TPlaces::CanOpen(siKatColsName))
            AddSideButton("&Edycja kategorii", [this] {
                TPlaces::Place(siKatColsName)->Browse();
                ShowColumns();
            });
        if (User->GetLevel("Definicja_KatCol_modyfi") >= rlEdit && !TShellESlownPierwDef::OnlyLooks())
            AddSideButton("Edycja &nazw kategorii", [this] {
                if (EditSlownikDef(siKatColsName, {"IsCatCol = 1 AND Typ = ?", FType}))
                    ShowColumns();
            });
    }

protected:
    bool CanAccept() override // what can't be saved stays on the screen
    {
        if (!FIsOfCard)
            DataSetPostIfEditing(FSource.DataSet());
        return true;
    }
    void CancelResult() override
    {
        if (!FIsOfCard)
            return DataSetCancelIfEditing(FSource.DataSet());
        for (int column = 0; column < FFields.size(); ++column)
            (*FSource.DataSet())[FFields[column]]->SetValue(FBefore[column]);
    }

private:
    void ShowColumns()
    {
        Form columns{};
        for (int column = 0; column < FFields.size(); ++column)
            if (const QString name = DSlownPierw->GetCatColName(FType, column); !name.isEmpty())
                columns.Children.push_back(
                    Lookup(FFields[column], name + u':', DSlownPierw->CatColValues(FType, column)).Width(50));
        if (columns.Children.empty())
            columns.Children.push_back(
                Text("Firma nie używa jeszcze żadnej kategorii. Nazwij ją przyciskiem \"Edycja nazw kategorii\", "
                     "a jej wartości wprowadź przyciskiem \"Edycja kategorii\"."));
        SetForm(columns, ValuesOf(&FSource));
    }

    const int FType;
    const QStringList FFields;
    const bool FIsOfCard; // which is being edited, and saved or given up as a whole
    QVariantList FBefore;
    TDataSource FSource;
};

} // namespace

bool EditRecordCatCols(int type, TDataSet &record, const QString &fields)
{
    return TECatColOfRecord(type, record, fields).Execute();
}
