#include "E_NgEVatDlg.h"

#include "C_VatE.h"
#include "documents/vat/FR_Vat.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"

namespace {

class TENgEVatDlg : public TEOkCancelDlg
{
public:
    explicit TENgEVatDlg(TDataSet &header) : TEOkCancelDlg("Edycja tabelki vat"), FTable(header)
    {
        setObjectName("ENgEVatDlg");
        FTable.Load();
        FVat = new TFRVat(FTable);
        FVat->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        SetForm(Form{Control(FVat).Wide()});
        const auto hasChanges = [this] { return FTable.GetChangeCount() > 0 || FTable.IsEditing(); };
        new TActionCore(
            this,
            {.Caption = "Zapisz <Ctrl+S>", .Key = "Ctrl+S", .Execute = [this] { Save(); }, .Enabled = hasChanges});
        AddSideButton(
            "Zapisz <Ctrl+S>", [this] { Save(); }, "document-save");
    }

protected:
    bool BeforeExecute() override { return FVat->BeginTyping(), true; }
    bool CanAccept() override // what can't be saved stays on the screen
    {
        Save();
        return true;
    }

private:
    void Save()
    {
        if (FTable.ApplyTyped())
            FTable.Load();
    }

    TShellVatE FTable;
    TFRVat *FVat = nullptr;
};

} // namespace

void EditNgEVatTable(TDataSet &header)
{
    TENgEVatDlg(header).Execute();
}
