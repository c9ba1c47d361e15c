#include "C_HeaderTexts.h"

#include "documents/engine/C_DocTexts.h"
#include "framework/props/TSetting.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TField.h"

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
