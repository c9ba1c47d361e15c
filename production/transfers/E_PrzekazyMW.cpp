#include "E_PrzekazyMW.h"

#include "framework/grids/TGridList.h"

TEPrzekazyMW::TEPrzekazyMW(TShellE_PrzekazyMW &transfer) : TEData("EPrzekazyMW"), FTransfer(transfer)
{
    CanAppend = false;
    EnablePresent(vprNew, false);
}

void TEPrzekazyMW::PrepareRecord(const QVariant &key, TEditMode mode)
{
    TEData::PrepareRecord(key, mode);
    if (FOrder)
        FOrder->ShowKey(FTransfer["case_guid"]->AsString());
}

void TEPrzekazyMW::Describe(TEditorPages &pages)
{
    FOrder = new TFRZlecInfo(FTransfer["case_guid"]->AsString());
    pages.Head = {
        Control(FOrder), Text([this] {
                             return FTransfer.HasRecords() ? "Nr " + FTransfer["nrwewn"]->AsString() + "   " +
                                                                 FTransfer["Temat"]->AsString()
                                                           : QString();
                         }).Heading(),
        Text("Przekaz jest już zatwierdzony i nie można go zmienić. To, co wraca, przekaż z powrotem.").Visible([this] {
            return FTransfer.IsConfirmed();
        })};
    if (FTransfer.IsMassCorrection())
        pages.Page("Edycja przekazów", Field("masa", "Masa koryg:").Width(16), Field("opis", "Opis korekty:").Lines(4));
    else
        pages.Page("Edycja przekazów", Grid(FTransfer.Lines.DS()));
}

/// A correction has fields, and all others lines.
bool TEPrzekazyMW::CanShow(const TDataSet &list, int place) const
{
    const TField *const kind = list.FindField("PodRodzaj");
    return !kind || (list.ValueAt(place, kind).toInt() == tkMassCorrection) == FTransfer.IsMassCorrection();
}

void TEPrzekazyMW::AfterFormShow()
{
    TEData::AfterFormShow();
    for (TCardTable *const lines : Tables()) {
        lines->OnGetCellParams = [this](TCellParams &cell) {
            if (cell.Field->FieldName() == "Ilosc_zmien")
                cell.Background = QColor(0, 255, 255, 70);
            cell.StrikeOut = FTransfer.Lines["Ilosc_Curr"]->AsDecimal().IsZero();
        };
        lines->GL()->setFocus();
        lines->GL()->FocusFieldColumn("Ilosc_zmien");
    }
}
