#include "E_HR.h"

#include "C_EHR.h"
#include "C_Osoby.h"
#include "FR_Osoba.h"
#include "PersonVCard.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/props/JClasses.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/contacts/FR_PimAdr.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

TEHR::TEHR(TShellEHR &record) : TEData("EHR"), FRecord(record)
{
    SetSysId(siHR);
    SetDisplayField("NazwiskoImie");
    CanAppend = false; // new persons come through the wizard
    AcceptDrops([this](const TDropped &dropped) {
        if (CanModify() && !dropped.Files.isEmpty())
            ImportVCard(dropped.Files.first());
    });

    const QString filter = "Pliki VCF|*.vcf|Wszystkie pliki|*.*";
    AddAction({.Caption = "Import karty VCF...",
               .Execute =
                   [this, filter] {
                       if (QString file; DBScreenApp->OpenFileDialog(file, "vcf", filter))
                           ImportVCard(FFileName = file);
                   },
               .Icon = "document-import",
               .Enabled = [this] { return CanModify(); }});
    AddAction({.Caption = "Eksport karty VCF...",
               .Execute =
                   [this, filter] {
                       if (DBScreenApp->SaveFileDialog(FFileName, "vcf", filter))
                           ExportVCard(FFileName);
                   },
               .Icon = "document-export"});
    AddAction({.Caption = "Załącznik",
               .Execute = [this] { AttachFiles("osoby", FRecord.KeyValueAsString()); },
               .Icon = "mail-attachment",
               .Visible = CanSeeAttachments});
}

void TEHR::Describe(TEditorPages &pages)
{
    const bool personal = FRecord.Measures != nullptr;
    const TFormElement duties =
        Group("Służbowe...",
              Field("idnuser", "NIK:").Wide().Enabled([this] { return (*this)["user_type"]->AsInteger() == 0; }),
              Lookup("stanowisko", "Stanowisko:", Lookups::ValuesUsed("stanowiska", "stanowisko")).AnyText().Wide(),
              Lookup("dzial", "Nazwa rob. działu", Lookups::Departments).Wide().Choose(FromPlace(siDzialy, "dzial")),
              Field("nazwa_dzialu", "Nazwa ofic. działu:").Wide());
    TFormElement &general = pages.Page("  &1 Dane ogólne  ", Row{TFRDaneHR(DS()), duties}, TFRKontrGUID(DS()));
    if (personal)
        general.Children.push_back(TFRIdentyfikacja());
    pages.Page(" Dodatkowe ", AdditionalPage(personal));
    if (!personal)
        return;
    pages.Page("Kontakty", ContactsForm(FRecord.Kontakty));
    pages.Page(" Dane adresowe ",
               Pages{Page(" Adres domowy ", TFRAdres(DS(), {"AZAM_", " Adres zamieszkania "})),
                     Page(" Adres zameldowania ", TFRAdres(DS(), {"AMEL_", "Adres zameldowania"})),
                     Page(" Adres korespondencji ", TFRAdres(DS(), {"AKOR_", " Adres do korespondencji "}))});
    pages.Page("Dokumenty tożsamości", TFRDokumentyOsoby());
    pages.Page("Cechy osób", Row{Group("Dane antropometryczne", TFROsobyInfo(*FRecord.Measures, false)),
                                 Group("Plan urlopów", Grid(FRecord.Leaves->DS()).Lines(6))});
}

TFormElement TEHR::AdditionalPage(bool personal)
{
    Group parameters(
        "Dodatkowe parametry", Field("korespondencja", "Korespondencja").As(ekCheck),
        Field("priorytet", "Priorytet:").Width(6).Enabled([this] { return (*this)["korespondencja"]->AsBoolean(); }),
        Field("reprezentant", "Reprezentant firmy").As(ekCheck));
    if (personal)
        parameters.Children.push_back(Field("stawka_h", "Stawka:").Format(MoneyFormat + QString("\" /h\"")));
    Form page{Row{Group("Karta", Field("nieaktywny", "Karta nieaktywna").As(ekCheck),
                        Field("pracownik", "Nasz pracownik").As(ekCheck),
                        Field("niewidoczna_w_HR", "Osoba niewidoczna w książce adresowej")
                            .As(ekCheck)
                            .Visible(MaySeeHiddenPersons)),
                  parameters}};
    if (personal)
        page.Children.push_back(Field("uwagi_poufne", "Zakres zadań:").Lines(4));
    return page;
}

bool TEHR::CanShow(const TDataSet &list, int place) const
{
    const TField *const kind = list.FindField("rodzaj");
    return !kind || list.ValueAt(place, kind).toInt() != 0;
}

void TEHR::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle("Dane osobowe");
}

void TEHR::ImportVCard(const QString &fileName)
{
    const std::optional<TVCardRec> card = LoadVCardFromFile(fileName);
    if (!card)
        DBScreenApp->ShowMessage("Nie jest to plik formatu VCF");
    else if (DBScreenApp->AskYesNo(
                 QString("Czy importować dane VCF?\n   %1 %2").arg(card->Person.Imie1, card->Person.Nazwisko)))
        VCardToPerson(*card, FRecord);
}

void TEHR::ExportVCard(const QString &fileName)
{
    if (View()->TakeOver())
        SaveVCardToFile(PersonToVCard(FRecord), fileName);
}
