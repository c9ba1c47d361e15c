#include "C_EKontrah.h"
#include "C_KontrahSettings.h"
#include "E_Kontrahent.h"
#include "FR_KontrahDetail.h"
#include "ICrm.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEXML_Form_Editor.h"
#include "framework/editors/TXMLForm.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"
#include "reports/print/TRAutoPresentRep.h"

namespace {

const char *const AgreedTermsForm = "Forms_KUWH.xml";

class TFRKontrahDokumenty : public TFRKontrahDetail, private IXMLFormProvider
{
public:
    explicit TFRKontrahDokumenty(TEKontrahent &card)
        : TFRKontrahDetail(card, "Dokumenty",
                           RowsOf(card,
                                  "SELECT GUID, Nazwa, Wersja, `user`, CAST(aLocalTime AS DATETIME) AS zapisano "
                                  "FROM dokumenty WHERE Tabela = 'kontrah' AND Klucz = ? AND typ = 2 ORDER BY idn DESC",
                                  "GUID",
                                  {Col("Nazwa", "Nazwa", 50), Col("Wersja", "Wersja", 7), Col("user", "Autor", 16),
                                   Col("zapisano", "Zapisano")}))
    {
        const auto hasRows = [this] { return Rows->HasRecords(); };
        AddCommand(vprNew, "Nowy dokument...", [this] { Add(); });
        AddCommand(vptEdit, "Edytuj dokument", [this] { Edit(); });
        AddCommand({.Caption = "Zapisz jako...",
                    .Execute = [this] { SaveAs(); },
                    .Icon = "document-save-as",
                    .Enabled = [=, this] { return hasRows() && Card.CanModify(); }});
        AddCommand({.Caption = "Podgląd wydruku...",
                    .Execute =
                        [this] {
                            if (!Card.CanModify() || Card.SaveBeforeDetails())
                                RAutoPresentRep->PresentObject("KontrahPresent_KUWH", ContractorKey());
                        },
                    .Icon = "document-print-preview"});
    }

private:
    static bool AskName(QString &name)
    {
        name = "Dokument...";
        return DBScreenApp->InputQuery("Podaj nazwę dokumentu", "Nazwa:", name);
    }

    QString CurrentPacket() const
    {
        return QString::fromUtf8(
            SqlWork->GetValue({"SELECT dokument FROM dokumenty WHERE GUID = ?", Rows->KeyValue()}).toByteArray());
    }

    void EditPacket(const QString &packet, const std::function<void(const QString &packet)> &store)
    {
        TXMLForm form;
        form.Provider = this;
        form.LoadFromFile(AgreedTermsForm);
        if (form.Fields.empty())
            throw EError(QString("Brak definicji formularza %1 w katalogu wydruków.").arg(AgreedTermsForm));
        if (!packet.isEmpty())
            form.SetDataPacket(packet);
        EditXMLForm(form, [&] { store(form.GetDataPacket()); });
    }

    /// Should that fail, it is stored all the same, and must not be once more.
    void ShowStored(const QVariant &key)
    {
        TApplication::Safely([&] { Reload(key); });
    }

    void Append(const QString &name, const QString &packet)
    {
        ShowStored(Crm->StoreTerms(ContractorKey(), name, packet.toUtf8()));
    }

    void Add()
    {
        if (QString name; AskName(name))
            EditPacket({}, [&](const QString &packet) { Append(name, packet); });
    }

    void Edit()
    {
        const QString read = CurrentPacket();
        EditPacket(read, [&](const QString &packet) {
            if (DBScreenApp->AskYesNo("Czy zapisać jako nowa wersja ?"))
                return Append((*Rows)["Nazwa"]->AsString(), packet);
            AskToOverwrite(AgreedTermsForm, read, CurrentPacket());
            SqlWork->ExecSQL({"UPDATE dokumenty SET dokument = ? WHERE GUID = ?", packet, Rows->KeyValue()});
            ShowStored(Rows->KeyValue());
        });
    }

    void SaveAs()
    {
        if (QString name; AskName(name))
            Append(name, CurrentPacket());
    }

    /// What the card says already need not be typed again.
    void InitRecord(TDataSet &terms, bool isNew) override
    {
        if (!isNew)
            return;
        const auto ofCard = [this](const char *name) { return Card.Contractor()[name]->Value(); };
        const QString number = ofCard("nr_umowy").toString();
        const QDate today = QDate::currentDate();
        const std::pair<const char *, QVariant> proposals[] = {
            {"Nr_KUWH", number == u"." ? QString() : number}, // the dot stands for none
            {"DataWystaw", today},
            {"DataWaznosci", today.addDays(365)},
            {"Kredyt_Kupiecki", ofCard("kredyt")},
            {"Platnosc", SqlWork->GetValue("SELECT " + PaymentName("platnosc") +
                                           TSqlText(" FROM platnosc WHERE idn = ?", ofCard("sposplat")))},
            {"OsobaZam", ofCard("odp_za_zam")},
            {"Warunki_transportu", UsualTransportTerms().replace("\r\n", "\n").replace(u'\r', u'\n')},
            {"Uwagi", UsualTermsRemarks()},
            {"Zabezpieczenia", ofCard("zabezpieczenia")},
            {"Warunki_Cenowe", " "},
            {"Uzgodnienia_Dod", ofCard("uzgodnienia_dodatkowe")},
            {"Reprezentuje", User->GetFullName()},
        };
        terms.Edit();
        for (const auto &[name, value] : proposals)
            if (TField *const field = terms.FindField(name); field && field->AsString().isEmpty())
                field->SetValue(value);
    }

    void ProvideLookup(TRepFieldPropsItem &field) override
    {
        if (field.LookUpSource == u"cdsPlatnosc")
            field.LookUpDataSet = TLookupList(Lookups::PaymentMethods).DataSet;
    }
};

} // namespace

TFRKontrahDetail *NewKontrahDocuments(TEKontrahent &card)
{
    return new TFRKontrahDokumenty(card);
}
