#include "C_HeaderTexts.h"

#include "documents/engine/C_DocTexts.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/D_Slowniki.h"

static const TSetting<QString> StandingAuthorisation("Wydruki", "Tekst upowaznienia stalego",
                                                     "Upoważnienie stałe nr %d");

QString SettleDialogCaption(const TDataSet &header)
{
    return QString("Rozliczenie dok.%1 Nr:'%2' (%3)")
        .arg(RodzajSymbol(header["rodzaj"]->AsInteger()), DocumentNumberOf(header), header["kontrnazwa"]->AsString());
}

void AuthorisationText(TField *field, QString &text, bool display)
{
    if (field->AsInteger() < 1)
        text.clear();
    else
        text = display ? StandingAuthorisation().replace("%d", field->AsString()) : field->AsString();
}

static QString SymbolInDictionary(TClientDataSetBrowseShell &dictionary, const char *keyField, int key)
{
    dictionary.OpenIfClosed();
    return dictionary.GetDataSet()->Lookup(keyField, key, "symbol").toString();
}

QString WarehouseSymbol(int warehouse)
{
    return SymbolInDictionary(DSlowniki->ShlMagazyny, "IdnMagazynu", warehouse);
}

QString KasaSymbol(int cashDesk)
{
    return SymbolInDictionary(DSlowniki->ShlKasy, "Idn", cashDesk);
}
