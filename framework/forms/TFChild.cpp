#include "TFChild.h"

#include <QStatusBar>

#include "SidePanels.h"
#include "TParentAppForm.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "platform/forms/TModalResult.h"

TFChild::TFChild(const QString &name) : TFormMerge(name)
{
    auto *const central = new QWidget;
    auto *const whole = new QVBoxLayout(central);
    whole->setContentsMargins(0, 0, 0, 0);
    whole->setSpacing(0);

    FSlides = new TSlideCollection;
    FSlides->hide();
    SetSidePanel(FSlides);
    FDetails = new TFRDP;
    FDetails->hide();

    auto *const middle = new QWidget;
    FColumn = new QVBoxLayout(middle);
    FColumn->setContentsMargins(0, 0, 0, 0);
    FColumn->setSpacing(0);
    FCaption = new QWidget;
    FCaptionIcon = new QLabel;
    FCaptionText = new QLabel;
    QFont bold = font();
    bold.setBold(true);
    FCaptionText->setFont(bold);
    auto *const caption = new QHBoxLayout(FCaption);
    caption->setContentsMargins(fontMetrics().height() / 2, 2, 2, 2);
    caption->addWidget(FCaptionIcon);
    caption->addWidget(FCaptionText, 1);
    FCaption->hide();
    FDown = new QSplitter(Qt::Vertical);
    FDown->addWidget(FDetails);
    FColumn->addWidget(FCaption);
    FColumn->addWidget(FDown, 1);

    FAcross = new QSplitter;
    FAcross->addWidget(FSlides);
    FAcross->addWidget(middle);
    FAcross->setStretchFactor(1, 1);
    for (QSplitter *const splitter : {FAcross, FDown})
        splitter->setChildrenCollapsible(false);
    whole->addWidget(FAcross, 1);
    FButtons = new QWidget;
    whole->addWidget(FButtons);
    setCentralWidget(central);

    BuildButtons();
    BuildToolBar();
    BuildMenus();
    BuildStatusBar();
    FReports.OnExecuteItem = [this](int number, TPrintKind kind) { PresentReport(number, kind); };
}

TFChild::~TFChild() = default;

void TFChild::SetStoredId(const QString &id)
{
    TFormMerge::SetStoredId(id);
    StoredContainer.Stored_IdStored = id;
    PropsContainer.Stored_IdStored = id;
}

// Parts

void TFChild::SetClient(QWidget *client)
{
    FDown->insertWidget(0, client);
    FDown->setStretchFactor(0, 3);
    FDown->setStretchFactor(1, 1);
}

void TFChild::SetBanner(QWidget *banner)
{
    banner->hide();
    FColumn->insertWidget(1, banner);
}

void TFChild::AddSlide(QWidget *slide, const QString &caption)
{
    if (FSlides->IsEmpty())
        SetSidePanelVisible(true);
    FSlides->AddSlide(slide, caption);
}

void TFChild::SetNavigationPanel(QWidget *panel)
{
    auto *const home = new QWidget;
    (new QVBoxLayout(home))->setContentsMargins(0, 0, 0, 0);
    FAcross->insertWidget(1, home);
    SetDockedPanel(panel, home);
}

void TFChild::AddDetail(QWidget *detail, const QString &caption)
{
    FDetails->AddPanel(detail, caption);
    FDetails->show();
}

void TFChild::ShowCaption()
{
    FCaption->setVisible(IsMerged() && !windowTitle().isEmpty());
    const int size = fontMetrics().height();
    FCaptionIcon->setPixmap(windowIcon().pixmap(size, size));
    FCaptionIcon->setVisible(!windowIcon().isNull());
    FCaptionText->setText(windowTitle());
}

void TFChild::changeEvent(QEvent *event)
{
    TFormMerge::changeEvent(event);
    if (event->type() == QEvent::WindowTitleChange || event->type() == QEvent::WindowIconChange)
        ShowCaption();
}

// Commands

void TFChild::Fill(QWidget *place, std::initializer_list<QAction *> actions)
{
    for (QAction *const action : actions) {
        if (action) {
            place->addAction(action);
            continue;
        }
        auto *const separator = new QAction(place);
        separator->setSeparator(true);
        place->addAction(separator);
    }
}

void TFChild::BuildMenus()
{
    QAction *const leftPanel = AddAction({.Caption = "Pokaż lewy panel",
                                          .Execute = [this] { SetSidePanelVisible(!IsSidePanelVisible()); },
                                          .Icon = "view-sidetree",
                                          .Visible = [this] { return !FSlides->IsEmpty(); },
                                          .Checked = [this] { return !FSlides->isHidden(); }});
    QAction *const bottomPanel = AddAction({.Caption = "Pokaż dolny panel",
                                            .Execute = [this] { FDetails->setVisible(FDetails->isHidden()); },
                                            .Icon = "view-split-top-bottom",
                                            .Visible = [this] { return !FDetails->IsEmpty(); },
                                            .Checked = [this] { return !FDetails->isHidden(); }});
    QAction *const systemTree =
        AddAction({.Caption = "Pokaż drzewo systemu",
                   .Execute =
                       [this] {
                           TParentAppForm *const main = TParentAppForm::Of(this);
                           main->SetSidePanelVisible(!main->IsSidePanelVisible());
                       },
                   .Visible =
                       [this] {
                           const TParentAppForm *const main = TParentAppForm::Of(this);
                           return IsMerged() && main && main->MaySwitchSidePanel();
                       },
                   .Checked = [this] { return TParentAppForm::Of(this)->IsSidePanelVisible(); }});
    QAction *const close = AddAction({.Caption = "Zam&knij",
                                      .Key = "Ctrl+F10",
                                      .Execute = [this] { CloseWith(mrCancel); },
                                      .Icon = "window-close",
                                      // Where something is chosen the key chooses it.
                                      .Visible = [this] { return !IsMerged() && !FCancel->isVisible(); }});

    Fill(Menu("&Plik"), {Standard(vprNew), Standard(vptEdit), Standard(vptDelete), Standard(vptCopy), nullptr,
                         Standard(vptLoad), Standard(vptSave), Standard(vptSaveAs), nullptr, Standard(vptPrint),
                         Standard(vptPreview), Standard(vptSendMail), nullptr, close});
    Fill(Menu("&Edycja"), {Standard(gtEditCopy), Standard(gtEditCut), Standard(gtEditPaste), Standard(gtEditSelectAll),
                           nullptr, FindAction(this), FindNextAction(this), nullptr, Standard(gtCheck),
                           Standard(gtUnCheck), Standard(gtCheckAll), Standard(gtUnCheckAll)});
    Fill(Menu("&Widok"),
         {Standard(gtRefreshF5), Standard(gtRefreshAll), Standard(gtShowFilters), nullptr, Standard(gtSortAZ),
          Standard(gtSortZA), Standard(gtEditorSort), nullptr, Standard(gtEditorColumns), Standard(gtEditorDostosuj),
          Standard(gtShowPulpit), nullptr, Standard(gtEditorProperties), leftPanel, bottomPanel, systemTree});
    Fill(Menu("&Opcje"), {Standard(vptOptions), Standard(vptTools)});
}

void TFChild::BuildToolBar()
{
    FToolBar = addToolBar(QStringLiteral("Pasek narzędzi"));
    FToolBar->setObjectName(QStringLiteral("ToolBarMain"));
    FToolBar->setMovable(false);
    Fill(FToolBar, {Standard(vprNew), Standard(vptEdit), Standard(vptDelete)});
    // The first command of a list is read, not guessed.
    if (auto *const first = qobject_cast<QToolButton *>(FToolBar->widgetForAction(Standard(vprNew))))
        first->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    AddReportButton(vptPrint, pkPrint);
    AddReportButton(vptPreview, pkPreview);
    AddReportButton(vptSendMail, pkSendMail);
    Fill(FToolBar,
         {nullptr, Standard(gtRefreshF5), Standard(gtShowFilters), FindAction(this), Standard(gtSortAZ),
          Standard(gtSortZA), nullptr, Standard(gtEditCopy), Standard(gtExport), Standard(gtEditorProperties)});
}

void TFChild::BuildStatusBar()
{
    const int line = fontMetrics().height();
    for (QLabel *&text : FStatus) {
        text = new QLabel;
        statusBar()->addWidget(text, &text == &FStatus[spInfo] ? 1 : 0);
        text->setContentsMargins(0, 0, line, 0);
    }
}

void TFChild::SetStatusText(TStatusPanel panel, const QString &text)
{
    FStatus[panel]->setText(text);
}

void TFChild::BuildButtons()
{
    const int line = fontMetrics().height();
    auto *const row = new QHBoxLayout(FButtons);
    row->setContentsMargins(line / 2, line / 2, line / 2, line / 2);
    row->addStretch();
    const auto add = [&](const QString &caption, int result) {
        auto *const button = new QPushButton(caption);
        connect(button, &QPushButton::clicked, this, [this, result] {
            if (result != mrOk || CanAccept())
                CloseWith(result);
        });
        row->addWidget(button);
        return button;
    };
    FOk = add(QStringLiteral("OK"), mrOk);
    FOk->setDefault(true);
    FOk->setShortcut(QKeySequence("Ctrl+F10"));
    FCancel = add(QStringLiteral("Anuluj"), mrCancel);
    FCancel->setShortcut(Qt::Key_Escape);
    FButtons->hide();
}

void TFChild::MergedApplied()
{
    TFormMerge::MergedApplied();
    // What they offer stands in the main window's own menus, but for printing.
    Menu("&Opcje")->menuAction()->setVisible(false);
    Menu("&Plik")->menuAction()->setVisible(GetPresentVisible(vptPrint));
    ShowCaption();
}

// Reports

/// The drop-down of the button has the reports; the button itself asks when there are several.
void TFChild::AddReportButton(TGUIPresentType type, TPrintKind kind)
{
    QAction *const action = Standard(type);
    FToolBar->addAction(action);
    auto *const button = qobject_cast<QToolButton *>(FToolBar->widgetForAction(action));
    auto *const menu = new QMenu(button);
    connect(menu, &QMenu::aboutToShow, this, [this, menu, kind] { FReports.FillMenu(kind, menu); });
    button->setMenu(menu);
    FReportButtons += {button, kind};
}

void TFChild::UpdateReportButtons()
{
    for (const auto &[button, kind] : FReportButtons) {
        const bool several = FReports.CountVisible(kind) > 1;
        button->setPopupMode(several ? QToolButton::MenuButtonPopup : QToolButton::DelayedPopup);
    }
}

void TFChild::DoPresent(int kind)
{
    const auto printKind = TPrintKind(kind);
    if (!FReports.ChooseAndExecute(printKind, windowTitle(), windowIcon()) && DBScreenApp)
        DBScreenApp->ShowMessage(QStringLiteral("Brak wydruków ??? \nOdśwież profil i spróbuj ponownie..."));
}

void TFChild::PresentReport(int, TPrintKind) {}

// Settings

void TFChild::LoadStoredProps()
{
    if (!ProfileStore)
        return;
    ProfileStore->LoadStored(StoredContainer);
    ProfileStore->LoadStored(PropsContainer);
    for (QSplitter *const splitter : {FAcross, FDown}) {
        TPropsContainerItem *const item = PropsContainer.ItemByName(splitter == FAcross ? "LMP" : "FRDP");
        if (item->IsNew || item->TextA.isEmpty())
            continue;
        if (splitter == FDown) {
            FDetails->SetPresentMode(TFRDP::TPresentMode(item->IndexA));
            FDetails->DockAt(item->IndexB ? Qt::Edge(item->IndexB) : Qt::BottomEdge);
        }
        splitter->restoreState(QByteArray::fromBase64(item->TextA.toLatin1()));
        item->ApplyToControl(csVisible, splitter == FAcross ? static_cast<QWidget *>(FSlides) : FDetails);
    }
    SetSidePanelVisible(!FSlides->isHidden());
}

void TFChild::SaveStoredProps()
{
    if (!ProfileStore)
        return;
    for (QSplitter *const splitter : {FAcross, FDown}) {
        TPropsContainerItem *const item = PropsContainer.ItemByName(splitter == FAcross ? "LMP" : "FRDP");
        item->ReadFromControl(csVisible, splitter == FAcross ? static_cast<QWidget *>(FSlides) : FDetails);
        item->TextA = QString::fromLatin1(splitter->saveState().toBase64());
        if (splitter == FDown) {
            item->IndexA = FDetails->PresentMode();
            item->IndexB = FDetails->DockedAt();
        }
    }
    ProfileStore->SaveStored(StoredContainer);
    ProfileStore->SaveStored(PropsContainer);
}

void TFChild::showEvent(QShowEvent *event)
{
    if (!event->spontaneous()) {
        FButtons->setVisible(IsModal());
        if (!std::exchange(FShown, true)) {
            LoadReportMenu();
            UpdateReportButtons();
            LoadStoredProps();
        }
    }
    TFormMerge::showEvent(event);
}

void TFChild::hideEvent(QHideEvent *event)
{
    TFormMerge::hideEvent(event);
    if (!event->spontaneous())
        SaveStoredProps();
}
