#include "E_Kontrahent.h"

#include "C_EKontrah.h"
#include "C_PlacesKontrahent.h"
#include "E_SposobyPlatnKontrahWizard.h"
#include "FR_KontrahDetail.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/codelists/E_CatColOfRecord.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/organisation/E_AreaGUIDLoc.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/EError.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static const TSetting<QString> FoldersOfContractors("Katalogi", "KatalogiKontrahentow", "");

TEKontrahent::TEKontrahent(TShlEKontrah &record, const QString &name) : TEData(name), FRecord(record)
{
    SetSysId(siKontrahent);
    SetDisplayField("nazwa");
    OfferApplyAndInsert();
    AcceptDrops([this](const TDropped &dropped) {
        if (CanSeeAttachments() && !dropped.Files.isEmpty() && (!FRecord.IsNew() || SaveBeforeDetails()))
            AttachFiles("kontrah", FRecord.KeyValueAsString(), dropped.Files);
    });
    connect(record.GetDataSet(), &TDataSet::AfterOpen, this, [this] { FSimilar.clear(); });
    for (const char *const key : {"Ctrl+Return", "Ctrl+Enter"})
        TPersistForm::AddAction({.Caption = "Edytuj...",
                                 .Key = key,
                                 .Execute = [this] { DetailInSight()->Execute(vptEdit); },
                                 .Enabled = [this] { return DetailInSight(); }});
}

void TEKontrahent::AfterFormShow()
{
    TEData::AfterFormShow();
    View()->Refresh(); // for the texts that wait for their page
}

// The rest of his folder

bool TEKontrahent::SaveBeforeDetails(const QString &question)
{
    if (!HasChanges() && !FRecord.IsNew())
        return true;
    return DBScreenApp->AskYesNo(!question.isEmpty()
                                     ? question
                                     : "Musisz zapisać dane na serwerze przed edycją danych podrzędnych!\n"
                                       "Czy chcesz teraz zapisać te dane?") &&
           ApplyUpdates();
}

void TEKontrahent::AddFolderCommands()
{
    const auto add = [this](const char *caption, const char *icon, int place, const std::function<void()> &open) {
        AddAction({.Caption = caption, .Execute = open, .Icon = icon, .Visible = [place] {
                       return TPlaces::CanOpen(place);
                   }});
    };
    add("&Rachunki bankowe", "view-financial-account-checking", siRachBankowe, [this] {
        if (!FRecord.IsNew() ||
            SaveBeforeDetails("Aby edytować rachunki kontrahenta należy zapisać tworzoną kartę kontrahenta.\n"
                              "Czy zapisać dane?"))
            TPlaces::Place(siRachBankowe)->ExecuteCommand(FRecord.KeyValue(), 0);
    });
    // These show what they have of the contractor who is their context.
    for (const auto &[caption, icon, place] : {std::tuple("&Branże", "view-list-tree", siBranze),
                                               {"&Zgłoszenia", "view-task", siZgloszenia},
                                               {"R&ozrachunki", "view-financial-list", siRozrachunki},
                                               {"O&ferty", "view-list-text", siOferty}})
        add(caption, icon, place, [this, place = place] {
            if (!FRecord.IsNew() || SaveBeforeDetails())
                TPlaces::Place(place)->Browse(FRecord.KeyValue());
        });
    AddAction({.Caption = "Załączniki",
               .Key = "Ctrl+O",
               .Needs = {"K_DOK_KONTRAHENTA"},
               .Execute =
                   [this] {
                       if (!FRecord.IsNew() || SaveBeforeDetails())
                           ShowAttachments("kontrah", FRecord.KeyValueAsString());
                   },
               .Icon = "mail-attachment",
               .Visible = CanSeeAttachments});
    AddAction({.Caption = "Szczególne sposoby płatności",
               .Needs = {"SzczegolneSposobyPlatnosci"},
               .Execute =
                   [this] {
                       if (!FRecord.IsNew() || SaveBeforeDetails())
                           EditContractorPaymentMethods(FRecord.KeyValueAsString(), FRecord["nazwa"]->AsString());
                   },
               .Icon = "view-financial-list",
               .Enabled = [this] { return CanModify(); }});
    AddAction({.Caption = "Ka&tegorie kolumnowe",
               .Needs = {"Kontrahent-modyfikacja_kategorii_kolumnowych"},
               .Execute =
                   [this] {
                       if (View()->TakeOver())
                           EditRecordCatCols(0, *DataSet());
                   },
               .Icon = "tag",
               .Enabled = [this] { return CanModify(); }});
    AddAction({.Caption = "Folder kontrahenta",
               .Execute = [this] { OpenFolder(); },
               .Icon = "folder",
               .Visible = [] { return !FoldersOfContractors().isEmpty(); },
               .Enabled = [this] { return !FRecord.IsNew(); }});
}

void TEKontrahent::AddPersonsCommands()
{
    const auto reload = [this] {
        for (TFRKontrahDetail *const list : std::as_const(FDetails))
            list->Reload();
    };
    AddAction({.Caption = "&Osoby (grupy)",
               .Execute =
                   [=, this] {
                       if (SaveBeforeDetails())
                           TPlaces::Place(siHR)->Browse(FRecord.KeyValue());
                       reload();
                   },
               .Icon = "group",
               .Visible = [] { return TPlaces::CanOpen(siHR); }});
    TPersistForm::AddAction({.Caption = "Załóż domyślną osobę dla tego kontrahenta",
                             .Execute =
                                 [=, this] {
                                     if (!SaveBeforeDetails())
                                         return;
                                     if (const QString person = CreateRepresentative(FRecord.KeyValueAsString());
                                         !person.isEmpty())
                                         TPlaces::Place(siHR)->ModifyItem(person, omEdit);
                                     else
                                         DBScreenApp->ShowMessage("Ten kontrahent ma już aktywną osobę.");
                                     reload();
                                 },
                             .Visible = [] { return TPlaces::Place(siHR)->GetLevel() >= rlCreate; },
                             .Enabled = [this] { return CanModify(); }},
                            Menu("&Dane"));
}

TFormElement TEKontrahent::Detail(TFRKontrahDetail *list)
{
    FDetails += list;
    return Control(list);
}

TFRKontrahDetail *TEKontrahent::DetailInSight() const
{
    const auto found = std::ranges::find_if(FDetails, &QWidget::isVisible);
    const bool isInField = View()->LastTyped() && View()->LastTyped() == focusWidget(); // which is the contractor's
    return found == FDetails.end() || isInField ? nullptr : *found;
}

bool TEKontrahent::GetPresentVisible(TGUIPresentType type) const
{
    return ((type == vprNew || type == vptDelete) && DetailInSight()) || TEData::GetPresentVisible(type);
}

bool TEKontrahent::GetPresentEnabled(TGUIPresentType type) const
{
    const TFRKontrahDetail *const list = type == vprNew || type == vptDelete ? DetailInSight() : nullptr;
    return list ? list->Offers(type) : TEData::GetPresentEnabled(type);
}

void TEKontrahent::ExecutePresent(TGUIPresentType type)
{
    TFRKontrahDetail *const list = type == vprNew || type == vptDelete ? DetailInSight() : nullptr;
    list ? list->Execute(type) : TEData::ExecutePresent(type);
}

// One like him

void TEKontrahent::ApplyAndInsert()
{
    if (!ApplyUpdates() || DBScreenApp->MessageBoxKind("Czy chcesz wprowadzić nową pozycję ?", {}, mkGoOn) != mrYes)
        return;
    BeginCopy(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM matrab WHERE GuidK = ?", FRecord.KeyValue()}) > 0 &&
              DBScreenApp->AskYesNo("Czy chcesz skopiować matrycę rabatów?"));
}

void TEKontrahent::BeginCopy(bool withDiscounts)
{
    if (!FRecord.BeginCopy(withDiscounts))
        return;
    View()->Refresh();
    View()->GoTo("Symbol");
}

// While the user types

void TEKontrahent::LookForSimilar()
{
    FSimilar = FRecord.FindSimilar();
}

void TEKontrahent::NipEntered()
{
    SetValue("nip", BareNip((*this)["nip"]->AsString()));
    LookForSimilar();
    const QString twin = FRecord.FindDeletedTwin();
    if (twin.isEmpty() || TPlaces::Place(siKontrahent)->GetLevel() < rlEdit ||
        !DBScreenApp->AskYesNo("Kontrahent o podanym nip-ie znajduje się w koszu!\nCzy przywrócić kontrahenta?") ||
        !TPlaces::Shell(siKontrahent).SetDeletedFlag(twin, false))
        return;
    TPlaces::Place(siKontrahent)->RefreshRows({twin});
    DBScreenApp->ShowInfo("Kontrahent został przywrócony.");
    // The field is still busy with what was typed; a save that it belongs to must not go on.
    SetValue("nip", (*this)["nip"]->OldValue());
    FRecord.SetReadOnly(true);
    Later(this, [this] {
        TApplication::Safely([this] { CancelUpdates(); });
        close();
    });
}

QString TEKontrahent::Asked(const char *fieldOfPage, const TSqlText &question)
{
    const QWidget *const neighbour = View() ? View()->ControlOf(fieldOfPage) : nullptr;
    return neighbour && neighbour->isVisibleTo(View()) ? FAnswers(question) : QString();
}

// Buttons beside fields

std::function<void()> TEKontrahent::FromRole(const char *field, TChooseInRole choose, const QString &caption)
{
    return [=, this] {
        if (QVariant key = (*this)[field]->Value(); (DBPlacesKontrahent()->*choose)(key, caption))
            SetValue(field, key);
    };
}

void TEKontrahent::AddTaxRate()
{
    TDecimal rate;
    if (!DBScreenApp->EditFloat(rate, "Wprowadź brakującą stawkę") || rate < TDecimal(0) || rate > TDecimal(100))
        return;
    const QString text = rate.Trimmed().ToString();
    SqlWork->ExecSQL({"INSERT IGNORE INTO slowniki_pierwotne (Slownik_GUID, `Value`, DisplayValue) "
                      "VALUES ('StawkaPodatkuDzialGosp', ?, ?)",
                      text, QString(text).replace(u'.', u',') + "%"});
    RefreshLookups();
    SetValue("stawkaPodatkuDzialGosp", QVariant::fromValue(rate));
}

/// The server writes the main address into the contractor's own columns.
void TEKontrahent::EditAddress()
{
    if (!SaveBeforeDetails() || !EditContractorAddress(FRecord.KeyValueAsString()))
        return;
    TPlaces::Place(siKontrahent)->RefreshRows({FRecord.KeyValue()});
    RefreshRecord();
}

void TEKontrahent::OpenFolder()
{
    const QString folder = FoldersOfContractors() + (*this)["idn"]->AsString().rightJustified(8, u'0');
    if (!QFileInfo(folder).isDir() || !DBScreenApp->ShellOpen(folder))
        throw EError("Nie mogę otworzyć katalogu:\n" + folder);
}
