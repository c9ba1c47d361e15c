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

    bool HasSaved() const { return FSaved; }

protected:
    bool ApplyResult() override
    {
        Save();
        return true;
    }

private:
    void Save()
    {
        if (FTable.ApplyTyped())
            FSaved = true, FTable.Load();
    }

    TShellVatE FTable;
    TFRVat *FVat = nullptr;
    bool FSaved = false;
};

} // namespace

bool EditNgEVatTable(TDataSet &header)
{
    TENgEVatDlg dialog(header);
    dialog.Execute();
    return dialog.HasSaved(); // what was saved on the way stays
}
