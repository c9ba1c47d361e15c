#include "E_Oppo_grup_wizard.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TFieldRef.h"

namespace {

class TEOppo_grup_wizard : public TEOkCancelDlg
{
public:
    TEOppo_grup_wizard(const QString &document, const QString &group, bool isOrder)
        : TEOkCancelDlg("Grupowanie pozycji dokumentu"), FDocument(document), FGroup(group),
          FRoutine(isOrder ? "zmpo_grp_tools" : "oppo_grp_tools")
    {
        Call("NEW.WIZ.Init");
        FLeader.KeyFieldName = FCandidates.KeyFieldName = "guid";
        FCandidates.FieldDefs() = {
            YesNo("checked", "Wybierz", 8).ImmediatePost().OnValidate([this](TField *) { CheckMayJoin(); }),
            Col("towrsymb", "Symbol", 15).ReadOnly(),
            Col("towrnazwa", "Nazwa", 40).ReadOnly(),
            Quantity("Ilosc", "Ilość").ReadOnly(),
            Col("JednostkaStr", "Jednostka", 8).ReadOnly(),
            Col("vatStr", "Vat", 6).ReadOnly(),
            Col("nrdokmag", "Nr dok mag", 16).ReadOnly(),
            Col("data_wz", "Data WZ", 10).ReadOnly()};
        FLeader.Reopen();
        FCandidates.Reopen();
        SetForm(Form{Column{Field("towrsymb", "&Symbol zgrupowanego towaru:"),
                            Field("towrnazwa", "&Nazwa zgrupowanego towaru:").Wide(),
                            Row{Field("ilosc", "&Ilość po zgrupowaniu:"),
                                Lookup("jednostka", "&Jednostka po zgrupowaniu:", Lookups::Units)}},
                     Grid(FCandidates.DS()).Lines(12)},
                ValuesOf(FLeader.DS()));
        auto *const list = findChild<TGridList *>();
        list->SetOption(dgNewItemRow, false);
        list->AllowDelete = false;
        list->DisableDownKeyAppend = true;
        list->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 125);
        connect(FCandidates.GetDataSet(), &TDataSet::AfterPost, this, [this] { SumEqualGoods(); });
        AddSideButton("Zaznacz wszystkie", [this] { MarkAll(true); });
        AddSideButton("Odznacz wszystkie", [this] { MarkAll(false); });
    }

protected:
    bool ApplyResult() override
    {
        FLeader.PostIfEditing();
        FCandidates.PostIfEditing();
        TSaveScope save(*SqlWork->GetConnection());
        const TDataSet &leader = *FLeader.GetDataSet();
        SqlWork->ExecSQL({"UPDATE t_xxpo_grp_n SET towrsymb = ?, towrnazwa = ?, ilosc = ?, jednostka = ?",
                          leader["towrsymb"]->AsString(), leader["towrnazwa"]->AsString(), leader["ilosc"]->AsDecimal(),
                          leader["jednostka"]->AsInteger()});
        QVariantList chosen{QString()};
        ReadEachRow(*FCandidates.GetDataSet(), [&] {
            if (FCandidates["checked"]->AsInteger() != 0)
                chosen += FCandidates["guid"]->Value();
        });
        SqlWork->ExecSQL({"UPDATE t_xxpo_grp_p SET checked = guid IN (?)", chosen});
        Call("NEW.WIZ.Apply");
        save.Commit();
        return true;
    }
    void CancelResult() override { Call("NEW.WIZ.Cancel"); }

private:
    void Call(const char *action)
    {
        SqlWork->ExecSQL("CALL " + TSqlText::Name(FRoutine) + TSqlText("(?, ?, ?, '', '')", action, FDocument, FGroup));
    }
    bool MayJoin() const
    {
        return FCandidates["OK_idnvat"]->AsInteger() == 1 && FCandidates["IS_BigBrother"]->AsInteger() == 0;
    }
    void CheckMayJoin() const
    {
        if (FCandidates["IS_BigBrother"]->AsInteger() == 1)
            throw EError("Od tej pozycji grupa ma swoje dane.");
        if (!MayJoin())
            throw EError("W grupie mogą być tylko pozycje o tej samej stawce VAT.");
    }
    /// Goods of one kind are as many as the positions have together; how many sets different ones make only the clerk
    /// knows.
    void SumEqualGoods()
    {
        const TDataSet &rows = *FCandidates.GetDataSet();
        QSet<QString> kinds;
        TDecimal sum;
        for (int row = 0; row < rows.RecordCount(); ++row)
            if (rows.ValueAt(row, rows["checked"]).toInt() != 0) {
                kinds += rows.ValueAt(row, rows["towrsymb"]).toString() + '|' +
                         rows.ValueAt(row, rows["JednostkaStr"]).toString();
                sum += ToDecimal(rows.ValueAt(row, rows["Ilosc"])).value_or(0);
            }
        if (kinds.size() == 1)
            TFieldRef(FLeader["ilosc"]).Assign(QVariant::fromValue(sum));
    }
    void MarkAll(bool marked)
    {
        ForEachRow(*FCandidates.GetDataSet(), [&] {
            if (!MayJoin() || (FCandidates["checked"]->AsInteger() != 0) == marked)
                return;
            FCandidates.EditIfNeeded();
            FCandidates["checked"]->SetValue(int(marked));
        });
    }

    const QString FDocument, FGroup, FRoutine;
    TFlatCDSShell FLeader{"SELECT * FROM t_xxpo_grp_n"};
    TFlatCDSShell FCandidates{"SELECT * FROM t_xxpo_grp_p ORDER BY IS_BigBrother DESC, towrsymb"};
    const TSessionTables FSessionTables{"t_xxpo_grp_n", "t_xxpo_grp_p"};
};

} // namespace

bool EditPositionGroup(const QString &document, const QString &group, TFRGV_po_grup_e::TOwner owner)
{
    return TEOppo_grup_wizard(document, group, owner == TFRGV_po_grup_e::ofOrder).Execute();
}
