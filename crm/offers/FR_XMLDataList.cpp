#include "FR_XMLDataList.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TEXML_Form_Editor.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

TFRXMLDataList::TFRXMLDataList(IXMLFormOwner &owner, const TForm &form) : FOwner(owner), FForm(form)
{
    Build();
}

TFRXMLDataList::TFRXMLDataList(IXMLFormOwner &owner, const TForm &form, TShlCrmDoc &documents)
    : FOwner(owner), FForm(form), FDocuments(&documents)
{
    Build();
}

TFRXMLDataList::~TFRXMLDataList()
{
    delete FGrid; // before its rows
}

void TFRXMLDataList::Build()
{
    setTitle(FForm.Title);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    for (TShellXMLDataPersist *const shell :
         {static_cast<TShellXMLDataPersist *>(&FVersions), static_cast<TShellXMLDataPersist *>(&FValues)})
        shell->Model = AgreementModel;
    FVersions.NamePrefix = FForm.Name;

    FGrid = new TGridList;
    FGrid->SetDataSource(Rows().DS());
    FGrid->SetReadOnly(true);
    FGrid->SetEmptyText("Brak dokumentów");
    FGrid->SetAutoFitColWidths(true);
    if (!IsAmongDocuments())
        FGrid->SetOptions({});
    auto *const bar = new QToolBar;
    bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    bar->setIconSize(QSize(1, 1) * style()->pixelMetric(QStyle::PM_SmallIconSize));
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(2, 2, 2, 2);
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(FGrid, 1);
    setFocusProxy(FGrid);

    const auto hasRows = [this] { return Rows().HasRecords(); };
    TActionCore *const edit = AddCommand({.Caption = "Edytuj",
                                          .Execute = [this] { ActionEdit(); },
                                          .Icon = "document-edit",
                                          .Enabled = [=, this] { return hasRows() && CanChange(); }});
    bar->addActions({AddCommand({.Caption = "Nowy dokument",
                                 .Execute = [this] { ActionNew(); },
                                 .Icon = "document-new",
                                 .Visible = [this] { return !IsAmongDocuments(); },
                                 .Enabled = [=, this] { return CanChange() && !(FForm.Single && hasRows()); }}),
                     edit,
                     AddCommand({.Caption = "Skopiuj",
                                 .Execute = [this] { ActionCopy(); },
                                 .Icon = "edit-copy",
                                 .Visible = [this] { return !FForm.Single; },
                                 .Enabled =
                                     [=, this] {
                                         return hasRows() && CanChange() &&
                                                (!IsAmongDocuments() || MayWithDocumentsOf("crm_commisions", daAdd));
                                     }}),
                     AddCommand({.Caption = "Podgląd dokumentu",
                                 .Execute = [this] { Present(pkPreview); },
                                 .Icon = "document-print-preview",
                                 .Enabled = hasRows})});
    FGrid->setContextMenuPolicy(Qt::ActionsContextMenu);
    connect(FGrid, &QAbstractItemView::doubleClicked, edit, [edit] {
        edit->Refresh();
        edit->trigger();
    });
}

TActionCore *TFRXMLDataList::AddCommand(const TCommand &command)
{
    auto *const action = new TActionCore(this, command);
    action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    FGrid->addAction(action);
    return action;
}

TClientDataSetBrowseShell &TFRXMLDataList::Rows() const
{
    if (FDocuments)
        return *FDocuments;
    return FVersions;
}

void TFRXMLDataList::SetEventGUID(const QString &event)
{
    FEvent = FVersions.Parent_GUID = FValues.Parent_GUID = event;
    Reload();
}

void TFRXMLDataList::Reload()
{
    if (FDocuments)
        return FDocuments->Reload();
    FVersions.Reopen();
    FVersions.Last();
}

int TFRXMLDataList::Count() const
{
    return Rows().IsActive() ? Rows().GetDataSet()->RecordCount() : 0;
}

// The form

TXMLForm TFRXMLDataList::LoadForm()
{
    TXMLForm form;
    form.Provider = &FOwner;
    form.LoadFromFile(FForm.File);
    if (form.Fields.empty())
        throw EError(QString("Brak definicji formularza %1 w katalogu wydruków.").arg(FForm.File));
    return form;
}

/// Filled in as it is stored now.
TXMLForm TFRXMLDataList::ReadForm(const QString &version)
{
    TXMLForm form = LoadForm();
    if (IsAmongDocuments()) {
        form.SetDataPacket(FDocuments->Packet());
    } else {
        FValues.OpenVersion(version);
        form.ImportValues(*FValues.GetDataSet());
    }
    return form;
}

/// All its fields, or none.
void TFRXMLDataList::StoreVersion(const TXMLForm &form, const QString &version)
{
    FValues.OpenVersion(version);
    form.ExportValues(*FValues.GetDataSet());
    if (!FValues.ApplyChanges())
        throw EAbort();
    TApplication::Safely([&] { // what cannot be shown is stored all the same
        Reload();
        FVersions.Locate("Ver", version);
    });
}

void TFRXMLDataList::NewOrEdit()
{
    if (Count() == 0 && !IsAmongDocuments())
        ActionNew();
    else if (Count() > 0)
        ActionEdit();
}

void TFRXMLDataList::ActionNew()
{
    if (!FOwner.SaveCard())
        return;
    TXMLForm form = LoadForm();
    EditXMLForm(form, [&] {
        FValues.Ver.clear();
        FValues.LastVersion();
        FValues.NextVersion();
        StoreVersion(form, FValues.Ver);
    });
}

void TFRXMLDataList::ActionEdit()
{
    if (IsAmongDocuments() && !FDocuments->IsForm()) {
        if (TPlaces::Place(siDokumenty)->ModifyItem(FDocuments->KeyValue(), omEdit))
            FDocuments->RefreshCurrent();
        return;
    }
    const QString version = IsAmongDocuments() ? QString() : FVersions["Ver"]->AsString();
    TXMLForm form = ReadForm(version);
    const QString read = form.GetDataPacket();
    EditXMLForm(form, [&] {
        const bool isNew = !FForm.Single && DBScreenApp->AskYesNo("Czy zapisać jako nowa wersja ?");
        if (!isNew)
            AskToOverwrite(FForm.File, read, ReadForm(version).GetDataPacket());
        if (IsAmongDocuments())
            return isNew ? FDocuments->AddPacket((*FDocuments)["Nazwa"]->AsString(), form.GetDataPacket())
                         : FDocuments->ReplacePacket(form.GetDataPacket());
        if (isNew) {
            FValues.LastVersion();
            FValues.NextVersion();
        }
        StoreVersion(form, isNew ? FValues.Ver : version);
    });
}

void TFRXMLDataList::ActionCopy()
{
    if (!IsAmongDocuments()) {
        FValues.CloneVersion(FVersions["Ver"]->AsString());
        return Reload();
    }
    if (QString name = "Dokument..."; DBScreenApp->InputQuery("Podaj nazwę dokumentu", "Nazwa:", name))
        FDocuments->AddCopy(name);
}

void TFRXMLDataList::Present(TPrintKind kind)
{
    if (Count() == 0) {
        DBScreenApp->ShowMessage("Brak uzgodnień dodatkowych !\rWydruk anulowany");
        return;
    }
    if (!IsAmongDocuments()) {
        if (const auto agreement = ReadAgreement(FEvent, FVersions["Ver"]->AsString()))
            FOwner.Present(kind, *agreement);
    } else if (FDocuments->IsForm()) {
        FOwner.Present(kind, {(*FDocuments)["Wersja"]->AsString(), FDocuments->Packet()});
    } else {
        TPlaces::Place(siDokumenty)->ViewItem(FDocuments->KeyValue());
    }
}
