#include "E_PimAdr.h"

#include "framework/data/Columns.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Signs.h"

static const QStringList MediaTabs{"PHONE", "INTERNET", "OTHER"};
enum { PhoneTab, InternetTab };

TEPimAdr::TEPimAdr(TShellEPimExt &contacts, const QString &recordMode)
    : TEOkCancelDlg("Kontakty"), FContacts(contacts), FBeginning(contacts.GetDataSet()->SavePoint()),
      FOwnerName(contacts.OwnerName()), FExamples("SELECT * FROM v_pim_media_examples ORDER BY ID_Example"),
      FOwnerTabs(new QTabBar), FMediaTabs(new QTabBar), FGrid(new TGridList)
{
    setObjectName("EPimAdr");
    FExamples.KeyFieldName = "Descryption_Example";
    FExamples.FieldDefs() = {Col("Descryption_Example", "Opis", 40)};
    FExamples.Reopen();

    FGrid->SetDataSource(contacts.DS());
    FGrid->SetOption(dgEditing, true);
    FGrid->SetReadOnly(contacts.ReadOnly());
    FGrid->WindowAsks = true;
    FGrid->DisableDownKeyAppend = true;
    FGrid->SetEmptyText("(Brak zasobów)");
    FGrid->setMinimumSize(fontMetrics().height() * 54, fontMetrics().height() * 14);
    FGrid->SetAutoFitColWidths(true);

    const QVariant first = contacts.KeyValue();
    AddTabs(recordMode);
    SetForm(Form{Text([this] { return Title(); }).Heading(),
                 Control(FOwnerTabs).Visible([this] { return FContacts.OwnerKind == okOsoba; }), Control(FMediaTabs),
                 Control(FGrid)});
    AddCommands();
    ApplyTabs();
    if (first.isValid())
        contacts.LocateKey(first);
    QTimer::singleShot(0, FGrid, [this] { FGrid->setFocus(); });
}

TEPimAdr::~TEPimAdr()
{
    FGrid->SetDataSource(nullptr);
}

void TEPimAdr::AddTabs(const QString &recordMode)
{
    const auto current = [this](const char *field) {
        return FContacts.HasRecords() ? FContacts[field]->AsString() : QString();
    };
    const QString mode = recordMode.isEmpty() ? current("RecordMode") : recordMode;
    FOwnerTabs->addTab(QIcon::fromTheme("user-home"), "&Osobiste");
    if (mode == "OK" || !FContacts.Employer().isEmpty())
        FOwnerTabs->addTab(QIcon::fromTheme("view-pim-contacts"), "&Służbowe");
    FOwnerTabs->setCurrentIndex(mode == "OK");
    FMediaTabs->addTab(ContactIcon(mdTelefon), "&Telefony");
    FMediaTabs->addTab(ContactIcon(mdWWW), "&Internet");
    FMediaTabs->addTab(ContactIcon(-1), "&Pozostałe");
    if (mode == current("RecordMode"))
        FMediaTabs->setCurrentIndex(qMax(0, MediaTabs.indexOf(current("ex_media_TAB"))));
    for (QTabBar *const tabs : {FOwnerTabs, FMediaTabs}) {
        tabs->setExpanding(false);
        connect(tabs, &QTabBar::currentChanged, this, [this] { ApplyTabs(); });
    }
}

void TEPimAdr::AddCommands()
{
    new TActionCore(this, {"Odśwież", "F5", {}, [this] { FinishRow(), FContacts.RefreshAllRows(); }});
    if (FContacts.ReadOnly())
        return;
    new TActionCore(this, {"Dodaj kontakt", "Ins", {}, [this] { AddContact(); }}); // as in tables
    for (const TCommand &command :
         {TCommand{"Dodaj inny kontakt", "Ctrl+N", {}, [this] { AddContact(); }, "list-add"},
          TCommand{"Usuń kontakt", "Ctrl+D", {}, [this] { DeleteContact(); }, "list-remove"}}) {
        new TActionCore(this, command);
        AddSideButton(command.Caption, command.Execute, command.Icon)->setToolTip(command.Key);
    }
}

QString TEPimAdr::RecordMode() const
{
    return FContacts.OwnerKind == okKontrahent ? "KK" : FOwnerTabs->currentIndex() == 0 ? "OO" : "OK";
}

QString TEPimAdr::Title() const
{
    const QString mode = RecordMode();
    const QString title = mode == "KK" ? "Kontakty firmowe" : mode == "OO" ? "Kontakty osobiste" : "Kontakty służbowe";
    return FOwnerName.isEmpty() ? title : title + "  -  " + FOwnerName;
}

void TEPimAdr::ApplyTabs()
{
    try {
        FinishRow();
    } catch (...) { // back to the contact that is refused
        const QSignalBlocker owner(FOwnerTabs), media(FMediaTabs);
        FOwnerTabs->setCurrentIndex(FContacts["RecordMode"]->AsString() == "OK");
        FMediaTabs->setCurrentIndex(MediaTabs.indexOf(FContacts["ex_media_TAB"]->AsString()));
        throw;
    }
    FContacts.ApplyViewFilter(RecordMode(), MediaTabs[FMediaTabs->currentIndex()]);
    FGrid->SetColumns(Columns());
    View()->Refresh();
}

std::vector<TFormElement> TEPimAdr::Columns() const
{
    const int tab = FMediaTabs->currentIndex();
    QStringList descriptions;
    const TDataSet &examples = *FExamples.GetDataSet();
    for (int row = 0; row < examples.RecordCount(); ++row)
        if (examples.ValueAt(row, examples["ex_media_TAB"]) == MediaTabs[tab])
            descriptions += examples.ValueAt(row, examples["Descryption_Example"]).toString();

    std::vector<TFormElement> columns{Field("typ_medium").ReadOnly()};
    if (tab == PhoneTab)
        columns.insert(columns.end(), {Field("ex_Numer_Edit", "Numer").Width(20), Field("ex_Numer_Ext")});
    else
        columns.push_back(Field("adres", tab == InternetTab ? "Adres" : "Numer, Adres").Width(30));
    columns.insert(columns.end(), {Field("opis").Choices(descriptions).As(ekCombo).Width(20), Field("priorytet"),
                                   Field("nieaktywny")});
    if (tab == InternetTab)
        columns.push_back(Field("newsletter"));
    if (RecordMode() == "OK")
        columns.push_back(Field("K_Nazwa").ReadOnly());
    return columns;
}

void TEPimAdr::FinishRow()
{
    FContacts.GetDataSet()->UpdateRecord();
    FGrid->setFocus();
    FContacts.GetDataSet()->CheckBrowseMode();
}

void TEPimAdr::AddContact()
{
    FinishRow();
    if (!EDBChoiceExecute("Wybierz nowy kontakt ...", FExamples, {.Size = QSize(420, 340)}))
        return;
    const int tab = MediaTabs.indexOf(FExamples["ex_media_TAB"]->AsString());
    FMediaTabs->setCurrentIndex(tab < 0 ? MediaTabs.size() - 1 : tab);
    FContacts.AddFromExample(*FExamples.GetDataSet());
    FGrid->FocusFieldColumn(tab == PhoneTab ? "ex_Numer_Edit" : "adres");
}

void TEPimAdr::DeleteContact()
{
    FGrid->setFocus(); // one that is still being typed can go, too
    if (!FContacts.HasRecords())
        return;
    const QString contact = FContacts["typ_medium"]->DisplayText() + ' ' + FContacts["adres"]->DisplayText();
    if (DBScreenApp->AskYesNo(QString("%1\nCzy chcesz usunąć informacje kontaktowe:\n\"%2\"?")
                                  .arg(FOwnerName, contact.trimmed())
                                  .trimmed()))
        FContacts.Delete();
}

bool TEPimAdr::CanAccept()
{
    FinishRow();
    return FContacts.GetMasterShell() || FContacts.GetChangeCount() == 0 || FContacts.ApplyChanges();
}

void TEPimAdr::reject()
{
    TClientDataSet &rows = *FContacts.GetDataSet();
    rows.UpdateRecord();
    setProperty(Signs::Typed, rows.Modified() || rows.SavePoint() != FBeginning);
    TEOkCancelDlg::reject();
}
