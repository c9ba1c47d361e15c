#include "FR_Dokumenty.h"

#include <QListWidget>
#include <QStackedWidget>

#include "D_Dokumenty.h"
#include "DocumentCommands.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFGridList.h"
#include "platform/data/EError.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

TFRDokumenty::TFRDokumenty()
    : TPersistForm("FR_Dokumenty"), FGrid(new TFGridList), FIcons(new QListWidget), FPages(new QStackedWidget),
      FTools(addToolBar("Dokumenty ..."))
{
    FGrid->SetShell(&FList);
    FGrid->SetStoredId("FR_Dokumenty");
    FGrid->LoadLayout();
    ShowDocumentLooks(*FGrid, FList);
    FPages->addWidget(FGrid);
    FPages->addWidget(FIcons);
    for (QAbstractScrollArea *const view : std::initializer_list<QAbstractScrollArea *>{FGrid->GL(), FIcons}) {
        view->installEventFilter(this);
        view->viewport()->installEventFilter(this);
    }
    setCentralWidget(new QWidget);
    auto *const column = new QVBoxLayout(centralWidget());
    column->addWidget(FPages, 1);
    column->addWidget(NewInfoPanel());
    FTools->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    FTools->setMovable(false);
    setContextMenuPolicy(Qt::NoContextMenu);
    AddCommands();
    AddViews();
    AcceptDrops([this](const TDropped &dropped) {
        if (!ReadOnly && FList.IsActive())
            AttachDropped(FList, dropped);
    });
}

TFRDokumenty::~TFRDokumenty()
{
    delete centralWidget(); // before the rows that it shows
}

void TFRDokumenty::Activate(const TDocumentLink &link)
{
    FList.Context = link.AsContext();
    FList.Reopen();
    FPages->currentWidget() == FGrid ? FGrid->GL()->setFocus() : FIcons->setFocus();
}

bool TFRDokumenty::eventFilter(QObject *watched, QEvent *event)
{
    if (!FGrid->GL()->IsOpenedBy(*event) && event->type() != QEvent::MouseButtonDblClick)
        return TPersistForm::eventFilter(watched, event);
    FOpen->trigger();
    return true;
}

void TFRDokumenty::AddCommands()
{
    const auto modifying = [this](const char *caption, const char *key, const char *icon, TOpenMode mode,
                                  TDocumentAction needs) {
        return TCommand{.Caption = caption,
                        .Key = key,
                        .Execute = [=, this] { Modify(mode); },
                        .Icon = icon,
                        .Enabled = [=, this] { return !ReadOnly && FList.IsActive() && FList.May(needs); }};
    };
    QList<TCommand> commands = DocumentCommands(FList, [this] { return ReadOnly; });
    commands.insert(1, modifying("Dodaj dokument", "Ctrl+N", "document-new", omNew, daAdd));
    commands.insert(2, modifying("Edytuj", "Ctrl+Return", "document-edit", omEdit, daEdit));
    commands.insert(3, modifying("Usuń", "Ctrl+D", "edit-delete", omDelete, daDelete));
    QList<QAction *> actions;
    for (const TCommand &command : commands)
        actions += new TActionCore(this, command);
    FOpen = actions.first();
    FTools->addActions(actions.mid(0, actions.size() - 1));
    FGrid->AddMenuActions(actions);
    FIcons->addActions(actions);
    FIcons->setContextMenuPolicy(Qt::ActionsContextMenu);
}

void TFRDokumenty::Modify(TOpenMode mode)
{
    bool may = true; // those that are only linked here belong to other records
    if (mode == omDelete)
        for (const int row : FList.ChosenRows())
            FList.GetDataSet()->ReadRow(row, [&] { may = may && FList.May(daDelete); });
    if (!may)
        throw EError(NoRightToAttachments);
    const QVariantList chosen = mode == omDelete ? FList.ChosenKeys() : QVariantList{FList.KeyValue()};
    for (const QVariant &document : mode == omNew ? QVariantList{QVariant()} : chosen)
        if (!TPlaces::Place(siDokumenty)->ModifyItem(document, mode, FList.Context))
            return;
}

void TFRDokumenty::AddViews()
{
    FTools->addSeparator();
    const std::tuple<TView, const char *, const char *> views[]{{vsReport, "Szczegóły", "view-list-details"},
                                                                {vsIcon, "&Duże ikony", "view-list-icons"},
                                                                {vsSmallIcon, "Małe ikony", "view-grid"},
                                                                {vsList, "Lista", "view-list-text"}};
    for (const auto &[view, caption, icon] : views) {
        QAction *const action = AddAction({.Caption = caption,
                                           .Execute = [this, view = view] { SetView(view); },
                                           .Icon = icon,
                                           .Checked = [this, view = view] { return FView == view; }},
                                          FTools);
        action->setPriority(QAction::LowPriority); // its picture alone
    }
    FIcons->setResizeMode(QListView::Adjust);
    connect(FIcons, &QListWidget::currentItemChanged, this, [this](const QListWidgetItem *item) {
        if (item)
            FList.LocateKey(item->data(Qt::UserRole));
    });
    connect(FList.DS(), &TDataSource::DataChange, FIcons, [this] { FillIcons(); });
}

void TFRDokumenty::SetView(TView view)
{
    FView = view;
    const int line = fontMetrics().height();
    FIcons->setViewMode(view == vsIcon ? QListView::IconMode : QListView::ListMode);
    FIcons->setMovement(QListView::Static);
    FIcons->setWordWrap(view == vsIcon);
    FIcons->setWrapping(true);
    FIcons->setFlow(view == vsList ? QListView::TopToBottom : QListView::LeftToRight);
    FIcons->setIconSize(QSize(line, line) * (view == vsIcon ? 3 : 1));
    FIcons->setGridSize(view == vsIcon ? QSize(line * 9, line * 6) : QSize(line * 16, line * 3 / 2));
    FillIcons();
    FPages->setCurrentIndex(view == vsReport ? 0 : 1);
    view == vsReport ? FGrid->GL()->setFocus() : FIcons->setFocus();
}

/// The items stay, for one of them may be under the mouse.
void TFRDokumenty::FillIcons()
{
    if (FView == vsReport)
        return;
    const QSignalBlocker quiet(FIcons);
    const TDataSet &rows = *FList.GetDataSet();
    const int count = FList.IsActive() ? rows.RecordCount() : 0;
    while (FIcons->count() > count)
        delete FIcons->takeItem(count);
    for (int row = 0; row < count; ++row)
        rows.ReadRow(row, [&] {
            QListWidgetItem *const item = row < FIcons->count() ? FIcons->item(row) : new QListWidgetItem(FIcons);
            item->setText(rows["Nazwa"]->AsString());
            item->setIcon(IconOfDocument(FList));
            item->setData(Qt::UserRole, rows["GUID"]->Value());
        });
    FIcons->setCurrentRow(count ? rows.RecNo() - 1 : -1);
}

QWidget *TFRDokumenty::NewInfoPanel()
{
    auto *const panel = new QWidget;
    auto *const picture = new QLabel, *const left = new QLabel, *const right = new QLabel;
    auto *const row = new QHBoxLayout(panel);
    row->addWidget(picture);
    row->addWidget(left, 1);
    row->addWidget(right);
    left->setTextFormat(Qt::RichText);
    right->setTextFormat(Qt::RichText);
    left->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    const auto show = [=, this] {
        panel->setVisible(FList.HasRecords());
        if (!FList.HasRecords())
            return;
        const auto text = [this](const char *field) {
            return FList[field]->DisplayText().simplified().toHtmlEscaped();
        };
        picture->setPixmap(IconOfDocument(FList).pixmap(fontMetrics().height() * 3));
        left->setText(QString("<b>%1</b> &nbsp; %2 (%3)<br>URL: %4<br>Opis: %5")
                          .arg(text("Nazwa"), text("OpisBloba"), text("Link"), text("URL"), text("doc_opis")));
        right->setText(QString("Wersja: %1 &nbsp; Rozmiar: %2<br>Zmodyfikowany: %3<br>Kategoria: %4")
                           .arg(text("Wersja"), text("Rozmiar"), text("Zmieniony"), text("RodzajDok")));
    };
    connect(FList.DS(), &TDataSource::DataChange, panel, show);
    return panel;
}

static void OpenDirectly(const TDocumentLink &link)
{
    TShlDokumenty list;
    list.Context = link.AsContext();
    list.Reopen();
    if (!list.HasRecords())
        throw EError("Brak załącznika?");
    if (list.GetDataSet()->RecordCount() == 1 || EDBChoiceExecute("Wybierz dokument", list))
        DDokumenty->OpenDocument(list.KeyValueAsString(), false);
}

void ShowLinkedDocuments(const TDocumentLink &link, bool readOnly, bool directly)
{
    if (directly)
        return OpenDirectly(link);
    TFRDokumenty window;
    window.ReadOnly = readOnly;
    window.SetSysId(siDokumenty);
    window.SetCaptionSuffix(link.Caption());
    window.AddAction({"Zamknij", "Esc", {}, [&window] { window.close(); }, "window-close"},
                     window.findChild<QToolBar *>({}, Qt::FindDirectChildrenOnly));
    window.resize(QSize(68, 28) * window.fontMetrics().height());
    window.Activate(link);
    window.ShowModal();
}
