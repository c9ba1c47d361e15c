#include "E_Simple.h"

#include "C_Slowniki.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormView.h"

TESimple::TESimple(TShlSlownik &dictionary)
    : TEData(QString("ESimple%1").arg(dictionary.Dictionary().SysId)), FDictionary(dictionary)
{
    HasOwnRows = true;
    SetSysId(dictionary.Dictionary().SysId);
    EnablePresent(vptDelete);
}

void TESimple::Describe(TEditorPages &pages)
{
    pages.Page("  &1 Dane ogólne  ", Grid(DS()));
}

void TESimple::AfterFormShow()
{
    TEData::AfterFormShow();
    if (FDictionary.Dictionary().Cells)
        Tables().first()->OnGetCellParams = [this](TCellParams &cell) {
            FDictionary.Dictionary().Cells(cell, *DataSet());
        };
}

void TESimple::DoNew()
{
    if (View()->TakeOver())
        Shell()->Append();
}

void TESimple::DoDelete()
{
    Shell()->ConfirmDelete();
}
