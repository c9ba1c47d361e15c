#include "F_DBCHR.h"

#include "C_HR.h"
#include "C_Osoby.h"
#include "GUI_HR.h"
#include "framework/data/JDB.h"
#include "framework/data/TLookupSql.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/contacts/FR_DetalPim.h"
#include "masterdata/organisation/C_Resources.h"
#include "masterdata/search/C_SearchHR.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedWork.h"

TFDBCHR::TFDBCHR(TShellHR &list) : TFDBChild("FDBCHR", siHR, &list), FList(list)
{
    AddDetail(new TFRDetalPim(list.Kontakty), "Kontakty");
    FGL()->OnGetCellParams = [&list](TCellParams &cell) {
        const bool isGroup = list["rodzaj"]->AsInteger() == 0;
        cell.Bold = isGroup;
        if (list["niewidoczna_w_HR"]->AsBoolean())
            cell.Color = QColor(128, 128, 128);
        if (cell.Field->FieldName() == QLatin1String("NazwiskoImie"))
            cell.Icon = QIcon::fromTheme(isGroup ? "system-users" : "user-identity");
    };
    if (list.Context.toString().isEmpty())
        AddContractorChoice();
    FGL()->GL()->Search().SimilarSQL = SimilarPersonsSQL;
    AddCommands();
    AcceptDrops([this](const TDropped &dropped) {
        if (GetPresentVisible(vprNew))
            Dropped(dropped.Files, dropped.Text);
    });
}

void TFDBCHR::AddContractorChoice()
{
    FWhose = FList.GetFilterText().isEmpty() ? TShellHR::AllPersons : FList.GetFilterText();
    TFormElement choice = Input(FWhose).As(ekLookup).Width(24).Hint("Czyje osoby pokazać").OnChange([this] {
        FList.SetFilterText(FWhose);
        ShowWhose();
        if (!GoneTo())
            FocusView();
    });
    choice.P.List = TLookupSql(TShellHR::ContractorListSQL(), "GUID", "Symbol;Nazwa").Searched();
    auto *const view = new TFormView(Form{choice});
    view->setObjectName("LKnic");
    view->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Maximum);
    QAction *const first = ToolBar()->actions().value(0);
    ToolBar()->insertWidget(first, view);
    ToolBar()->insertSeparator(first);
}

void TFDBCHR::AddCommands()
{
    const auto hasPerson = [this] { return FList.HasRecords(); };
    AddAction(
        {.Caption = "Nowa grupa korespondencji",
         .Key = "Ctrl+Shift+G",
         .Execute =
             [this] {
                 if (TPlaces::Place(siGrupyHR)->ModifyItem({}, omNew))
                     FList.RefreshChanged();
             },
         .Icon = "resource-group-new",
         .Visible = [] { return TPlaces::CanOpen(siGrupyHR) && TPlaces::Place(siGrupyHR)->GetLevel() >= rlCreate; }});
    AddAction({.Caption = "Dokumenty załączone",
               .Key = "Ctrl+O",
               .Execute = [this] { ShowAttachments("osoby", FList.KeyValueAsString()); },
               .Icon = "mail-attachment",
               .Visible = CanSeeAttachments,
               .Enabled = hasPerson});
    if (!TPlaces::Find(siResources))
        return;
    for (const bool value : {true, false})
        AddAction({.Caption = value ? "Wprowadź jako zasób" : "Odznacz zasób",
                   .Needs = {"HR_KD_NDE", rlEdit},
                   .Execute = [this, value] { SetReserved("osoby", FList.ChosenKeys(), value); },
                   .Enabled = hasPerson,
                   .ForMany = true},
                  "Zasoby");
}

void TFDBCHR::InitView()
{
    TFDBChild::InitView();
    ShowWhose();
}

void TFDBCHR::ShowWhose()
{
    const QString name = TPlaces::Place(siKontrahent)->GetDisplayText(FList.ContractorKey());
    if (!name.isEmpty() || !IsModal()) // a chooser keeps what it was asked
        SetCaptionSuffix(name.isEmpty() ? "Dotyczy kontrahentów" : "Osoby (grupy) dla :  " + name);
}

void TFDBCHR::DoNew()
{
    TPlaces::Place(siHR)->ModifyItem({}, omNew, FList.ContractorKey());
}

// What is dropped

static QString LastVCardOf(const QStringList &files)
{
    const QStringList cards = files.filter(QRegularExpression("\\.vcf$", QRegularExpression::CaseInsensitiveOption));
    return cards.value(cards.size() - 1);
}

void TFDBCHR::Dropped(const QStringList &files, const QString &text)
{
    const QString file = LastVCardOf(files);
    if (!files.isEmpty() && file.isEmpty() && FList.HasRecords() && CanSeeAttachments())
        return AttachFiles("osoby", FList.KeyValueAsString(), files);
    const std::optional<TVCardRec> card = file.isEmpty() ? ReadVCard(text.toUtf8()) : LoadVCardFromFile(file);
    if (!card)
        return DBScreenApp->ShowMessage("Nie jest to plik formatu VCF");
    QStringList ways{"Import karty VCF jako nowa osoba"};
    if (FList.HasRecords() && FList["rodzaj"]->AsInteger() != 0)
        ways += "Import karty VCF do osoby " + FList["NazwiskoImie"]->AsString();
    auto &place = static_cast<TDBPlacesHR &>(*TPlaces::Place(siHR));
    const int way = DBScreenApp->ChooseRadio("Czy chcesz importować kartę VCF?", ways);
    if (way == 0)
        place.ImportVCard(*card, {}, omNew, FList.ContractorKey());
    else if (way == 1)
        place.ImportVCard(*card, FList.KeyValue(), omEdit);
}
