#include "DocumentCommands.h"

#include "C_Dokumenty.h"
#include "D_Dokumenty.h"
#include "FR_FileCntr.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TPersistForm.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "shell/places/SysIds.h"

static void ChangeDocumentPersons(const TShlDokumenty &list)
{
    const QString key = list.KeyValueAsString();
    TDoc_linksShell links(key);
    TChoiceOsoby choice;
    choice.Title = list["Nazwa"]->AsString();
    choice.AddStandardLevels();
    links.LoadChoiceOsoby(choice);
    if (!ChoosePersons(choice))
        return;
    links.ApplyChoiceOsoby(choice);
    if (links.ApplyChanges())
        AttachmentsChanged({key});
}

QList<TCommand> DocumentCommands(TShlDokumenty &list, const std::function<bool()> &readOnly)
{
    const auto hasOne = [&list] { return list.HasRecords(); };
    return {{.Caption = "Otwórz",
             .Key = "Ctrl+O",
             .Execute = [&list, readOnly] { DDokumenty->OpenDocument(list.KeyValueAsString(), !readOnly()); },
             .Icon = "document-open",
             .Enabled = hasOne},
            {.Caption = "Podgląd",
             .Key = "Ctrl+Shift+O",
             .Execute = [&list] { DDokumenty->OpenDocument(list.KeyValueAsString(), false); },
             .Icon = "document-preview",
             .Enabled = hasOne},
            {.Caption = "Zapisz plik na dysku",
             .Key = "Ctrl+Shift+S",
             .Execute = [&list] { DDokumenty->SaveDocumentAs(list.KeyValueAsString()); },
             .Icon = "document-save-as",
             .Enabled = [&list] { return list.HasRecords() && list["Link"]->AsInteger() != skFileLink; }},
            {.Caption = "Zmień prawa dostępu",
             .Key = "F8",
             .Execute = [&list] { ChangeDocumentPersons(list); },
             .Icon = "user-group-properties",
             .Enabled = [&list, readOnly] { return !readOnly() && list.IsUsers() && list.May(daEdit); }},
            {.Caption = "Pokaż LOG systemowy dla tego dokumentu",
             .Execute = [&list] { EventLog->ShowLog(siZalaczniki, list["Klucz"]->AsString()); },
             .Icon = "view-history",
             .Visible = [] { return EventLog != nullptr; },
             .Enabled = hasOne}};
}

void AttachDropped(TShlDokumenty &list, const TDropped &dropped)
{
    if (!list.May(daAdd))
        throw EError(NoRightToAttachments);
    if (dropped.Files.isEmpty())
        return void(list.LocateKey(StoreDocument(list.Link(), DocumentOfText(dropped.Text))));
    QVariantMap context = list.Link().AsContext();
    context["Pliki"] = dropped.Files;
    TPlaces::Place(siDokumenty)->ModifyItem({}, omNew, context);
}

QIcon IconOfDocument(const TShlDokumenty &list)
{
    return GetExtensionIcon(list["Ext"]->AsString());
}

void ShowDocumentLooks(TFGridList &grid, TShlDokumenty &list)
{
    grid.GL()->SetEmptyText("Brak dokumentów. Przeciągnij tu plik albo tekst.");
    grid.OnGetCellParams = [&list](TCellParams &cell) {
        if (cell.Field->FieldName() == u"Nazwa")
            cell.Icon = IconOfDocument(list);
        if (!list["moj"]->AsBoolean())
            cell.Color = Qt::blue;
    };
}
