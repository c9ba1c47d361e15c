#include "C_CrmVariables.h"

#include "crm/model/D_ModelCRM.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Dates.h"
#include "framework/props/IUser.h"
#include "framework/props/Texts.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "printing/documents/C_DocumentAccounts.h"
#include "printing/documents/C_DocumentVariables.h"

static QVariant FieldOf(const TClientDataSet *rows, const QString &name)
{
    const TField *const field = rows && rows->Active() && !rows->IsEmpty() ? rows->FindField(name) : nullptr;
    return field ? field->Value() : QVariant();
}

QVariant TPrintedEvents::FormValue(const QString &field) const
{
    return FieldOf(Agreed, field);
}

/// What its goods come to, if that is not what its header says.
TDecimal TPrintedEvents::Worth() const
{
    const QVariant ofGoods = Goods && !Goods->IsEmpty() ? Goods->Aggregate("Sum(wartnetwal)") : QVariant();
    return ToDecimal(ofGoods).value_or(ToDecimal(FieldOf(Offer, "NettoWal")).value_or(0));
}

QString WarrantyText(const QString &warranty, const QString &extension)
{
    const QString text = warranty.isEmpty()
                             ? QString("-")
                             : SqlWork->GetStringValue({"SELECT TRIM(CONCAT(nazwa, ' ', czas)) FROM gwarancje "
                                                        "WHERE nazwa = ? OR CONCAT(idn) = ? LIMIT 1",
                                                        warranty, warranty},
                                                       "-");
    return extension.isEmpty() ? text : QString("%1 (%2)").arg(text, extension);
}

QString GetReporterContact(const QString &event, int medium)
{
    return SqlWork->GetStringValue(
        {"SELECT PIM_Contact_Of(osoba, ?) AS adres FROM crm_usr_links WHERE poziom = ? AND commisionGUID = ? "
         "HAVING adres <> '' ORDER BY idn LIMIT 1",
         medium, int(plClient), event});
}

namespace {

using TEvents = const TPrintedEvents &;
using TEventValue = std::function<QVariant(TEvents)>;

TEventValue OfForm(const char *field, const QString &otherwise = {})
{
    return [=](TEvents e) -> QVariant {
        const QString text = PlainText(e.FormValue(field));
        return text.isEmpty() ? otherwise : text;
    };
}
TEventValue OfOffer(const char *field)
{
    return [field](TEvents e) { return FieldOf(e.Offer, field); };
}

/// Whose offer it is, whoever prints it.
QVariant Author(TEvents e)
{
    return OfForm("Wystawil", User->GetFullName())(e);
}

/// Without a form of its own an offer says what its order document says.
QVariant Payment(TEvents e)
{
    const QString agreed = PlainText(e.FormValue("Platnosc"));
    return agreed.isEmpty() ? PlainText(FieldOf(e.Offer, "PlatnoscStr")) : agreed;
}

QVariant Delivery(TEvents e)
{
    const QVariant kind = e.FormValue("Typ_Dostawy");
    const QString text = kind.isNull() ? QString() : LookupText(Lookups::Forwardings, kind);
    return text.isEmpty() ? " " : text;
}

QVariant Currency(TEvents e)
{
    return ' ' + FieldOf(e.Offer, "WalutaStr").toString();
}

QVariant KindOfEvent(TEvents e)
{
    return e.Rows && !e.Rows->IsEmpty()
               ? M_CRM->GetKindName({(*e.Rows)["Rodzaj"]->AsInteger(), (*e.Rows)["PodRodzaj"]->AsInteger()})
               : QVariant();
}

struct TEventVariable
{
    const char *Name;
    TEventValue Value;
};

/// What every printout of events may ask for.
const std::vector<TEventVariable> CommonVariables{
    {"V_ZglaszajacyTelefon",
     [](TEvents e) -> QVariant { return GetReporterContact(FieldOf(e.Rows, "GUID").toString(), 0); }},
    {"V_UwagiCFG1", [](TEvents) -> QVariant { return OPNGInfo.Uwagi1(); }},
    {"V_UwagiCFG2", [](TEvents) -> QVariant { return OPNGInfo.Uwagi2(); }},
    {"V_CommsName", KindOfEvent},
    {"V_WarPlat", Payment},
    {"V_Gwarancja",
     [](TEvents e) -> QVariant {
         return WarrantyText(PlainText(e.FormValue("Gwarancja")), PlainText(e.FormValue("GwarancjaExt")));
     }},
    {"V_Typ_Dostawy", Delivery},
};

const std::vector<TEventVariable> OfferVariables{
    {"V_NazwaBanku", [](TEvents e) -> QVariant { return BankAccountsOf(e.Document); }},
    {"V_KontaBankowe", [](TEvents) -> QVariant { return QString(); }}, // they stand with the bank's name
    {"V_NrWewn", OfOffer("nrzamw")},
    {"datawystaw", OfOffer("datawystaw")},
    {"V_Kontrahent", OfOffer("Kontrahent")},
    {"V_Kontradres", OfOffer("kontradres")},
    {"V_NIP", OfOffer("kontrnip")},
    {"V_PlatnikKraj", OfOffer("platnik_kraj")},
    {"V_PlatnikNazwa", OfOffer("platnik_nazwa")},
    {"V_PlatnikNazwaMiasta", OfOffer("platnik_NazwaMiasta")},
    {"V_PlatnikUlica", OfOffer("platnik_ulica")},
    {"V_PlatnikZipcode", OfOffer("platnik_zipcode")},
    {"V_PlatnikNIP", OfOffer("platnik_nip")},
    {"V_Netto", [](TEvents e) { return QVariant::fromValue(e.Worth()); }},
    {"V_Slownie", [](TEvents e) -> QVariant { return e.Document.InWords(e.Worth()); }},
    {"V_WalutaStr", Currency},
    {"V_Waluta", [](TEvents e) { return e.Document.Value("Waluta"); }},
    {"V_Dotyczy", [](TEvents e) { return FieldOf(e.Rows, "Temat"); }},
    {"V_Wersja", [](TEvents e) -> QVariant { return e.Version; }},
    {"V_AktualnaWersja", [](TEvents e) -> QVariant { return e.IsPresentVersion; }},
    {"V_TerminRealizacji",
     [](TEvents e) -> QVariant {
         const QString agreed = e.FormValue("TerminRealizacji").toString();
         return agreed.isEmpty() ? e.Document.Value("terminrealizacji").toDate().toString(Qt::ISODate) : agreed;
     }},
    {"V_TerminWaznosci", [](TEvents e) -> QVariant { return FormatDatePolish(FieldOf(e.Rows, "EndTime").toDate()); }},
    {"V_TerminWaznosciKrotki",
     [](TEvents e) -> QVariant { return FieldOf(e.Rows, "EndTime").toDate().toString(Qt::ISODate); }},
    {"V_Attach", OfForm("Attach")},
    {"V_Dodatkowe", OfForm("Dodatkowe")},
    {"V_Text_Ext1", OfForm("Text_Ext1")},
    {"V_Text_Ext2", OfForm("Text_Ext2")},
    {"V_Text_Ext3", OfForm("Text_Ext3")},
    {"V_Wystawil", Author},
    {"V_Opis_oferty", OfForm("Opis_oferty")},
    {"V_AdresatOferty", OfForm("AdresatOferty", " ")},
    {"V_Stanowisko",
     [](TEvents e) {
         return OfForm("Stanowisko", SqlWork->GetStringValue({"SELECT MAX(stanowisko) "
                                                              "FROM osoby "
                                                              "WHERE rodzaj = 1 "
                                                              "AND TRIM(CONCAT(Imie1, ' ', Nazwisko)) = ?",
                                                              Author(e)}))(e);
     }},
    {"V_Tel", OfForm("Tel")},
    {"V_Kom", OfForm("TelKom")},
    {"V_TelKom", OfForm("TelKom")},
    {"V_Fax", OfForm("Fax")},
    {"V_EMail", OfForm("EMail")},
};

bool Answer(const std::vector<TEventVariable> &variables, TEvents events, const QString &name, QVariant &value)
{
    for (const TEventVariable &variable : variables) {
        if (name != QLatin1String(variable.Name))
            continue;
        if (const QVariant answer = variable.Value(events); answer.isValid())
            value = answer;
        return true;
    }
    return false;
}

} // namespace

void GetEventVariable(const TPrintedEvents &events, const QString &name, QVariant &value)
{
    // Of the form itself, for companies that have other fields in it
    if (name.contains(u"XML_")) {
        value = events.FormValue(name.mid(3));
        return;
    }
    if (Answer(CommonVariables, events, name, value) || (events.Offer && Answer(OfferVariables, events, name, value)))
        return;
    GetDocumentVariable(events.Document, name, value);
}
