#include "E_Kwota.h"

#include "D_Rozlicz.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/header/C_DocumentCurrency.h"
#include "framework/data/Columns.h"
#include "framework/props/JClasses.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"

TEKwota::TEKwota(const QString &name, int place, TINgPoCOMKwota &document)
    : TEData(name), Document(document), Party(*DS(), place)
{
    SetSysId(place);
    CanAppend = false; // its list makes new ones: their kind has to be chosen
    Party.CanChange = [this] { return CanModify(); };
    if (const QString role = ContractorRole(document.Kind()); !role.isEmpty())
        Party.Role = role;
    AddAction({.Caption = "&Rozlicz...",
               .Key = "F8",
               .Execute = [this] { Settle(); },
               .Icon = "view-financial-transfer-reconcile",
               .Visible = [this] { return HasContractor() && TDRozlicz::MaySettle(); },
               .Enabled = [this] { return Document["rozrachunek"]->AsInteger() != 0; }});
}

TEKwota::~TEKwota()
{
    DS()->disconnect(&Party);
}

void TEKwota::UpdateCaption()
{
    TEData::UpdateCaption();
    const TDocKindRec &kind = Document.Kind();
    setWindowTitle(kind.Name.isEmpty() ? kind.Symbol : kind.Symbol + " - " + kind.Name);
}

void TEKwota::Describe(TEditorPages &pages)
{
    pages.Head = {Text([this] { return HeadText(); }).Heading()};
    const QString amount = Document.AmountField();
    Group sum{"Kwota", Row{Field(amount, "Kwota:").Format(MoneyFormat).Width(14).Required(), Shown("WalutaSymbol")},
              Field("kurs", "Kurs:").Format("0.0000##").Width(8).Check(CheckRate).Visible([this] {
                  return Document["Waluta"]->AsInteger() != 0;
              })};
    if (!HasContractor()) {
        pages.Page(" &1 Dokument ", Row{Particulars(), sum}, Field("opis", "&Opis:").As(ekText).Wide());
        return;
    }
    pages.Page(" &1 Dokument ", Row{Particulars(), sum}, Party.KontrahRow(), Field("opis", "&Opis:").As(ekText).Wide(),
               Group{"Rozliczenia", Text([this] { return SettledText(); }),
                     Grid(Document.Settlements.DS()).Lines(4).ReadOnly()});
}

QString TEKwota::HeadText() const
{
    if (!Document.IsActive())
        return {};
    const TDocKindRec &kind = Document.Kind();
    QStringList parts{(kind.Name.isEmpty() ? kind.Symbol : kind.Name) + " " +
                          (Document.IsNew() ? "(nowy dokument)" : DocumentNumberOf(*Document.GetNgDataSet())),
                      Document["kontrnazwa"]->AsString()};
    parts.removeAll({});
    return parts.join("  ·  ");
}

QString TEKwota::SettledText() const
{
    if (!Document.IsActive() || Document["rozrachunek"]->AsInteger() == 0)
        return "Nie podlega rozliczeniom: dokument nie ma kontrahenta.";
    if (!Document.Settles.isEmpty())
        return QString("Przy zapisie rozliczy wybrane dokumenty (%1).").arg(Document.Settles.size());
    return "Pozostaje do rozliczenia: " + FormatNumber(MoneyFormat, Open()) + " " +
           Document["WalutaSymbol"]->AsString();
}

TDecimal TEKwota::Open() const
{
    return Document[Document.AmountField()]->AsDecimal().Abs() - Document["CRozliczoneWal"]->AsDecimal().Abs();
}

void TEKwota::AfterFormShow()
{
    TEData::AfterFormShow();
    Party.ShowIn(*View());
}

/// The server settles what it knows. Only what is worth less than it has settled waits until some of that is taken
/// back.
void TEKwota::Settle()
{
    const auto save = [this] { return (!Document.IsNew() && !HasChanges()) || ApplyUpdates(); };
    const auto settle = [this] {
        const bool hasSettled = RozliczeniaGUI->SelectAndSettle(Document);
        if (!hasSettled) // there may have been nothing: what he types on is for no field here
            View()->HoldTyping(true);
        return hasSettled;
    };
    if (!View()->TakeOver())
        return;
    if (Document["KontrGUID"]->AsString().isEmpty()) {
        DBScreenApp->ShowWarning("Najpierw wybierz kontrahenta: bez niego nie ma czego rozliczyć.");
        return View()->GoTo(Party.KontrahField);
    }
    const bool isTooMuch = Open() < 0;
    if (isTooMuch)
        Document.PostIfEditing(); // its amount to settle follows
    if (isTooMuch ? !settle() || !save() : !save() || !settle())
        return;
    RefreshRecord();
    View()->Refresh();
}
