#include "SidePanels.h"

#include <QButtonGroup>

/// A heading over a part of a panel.
static QLabel *MakeHeading(const QString &caption)
{
    auto *const heading = new QLabel(caption);
    QFont font = heading->font();
    font.setBold(true);
    heading->setFont(font);
    return heading;
}

static QVBoxLayout *MakeColumn(QWidget *owner)
{
    auto *const column = new QVBoxLayout(owner);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    return column;
}

// TSlideCollection

TSlideCollection::TSlideCollection(QWidget *owner)
    : QWidget(owner), FSlides(new QStackedWidget), FButtons(new QButtonGroup(this)), FColumn(MakeColumn(this))
{
    FColumn->addWidget(FSlides, 1);
    connect(FButtons, &QButtonGroup::idClicked, FSlides, &QStackedWidget::setCurrentIndex);
}

bool TSlideCollection::IsEmpty() const
{
    return FSlides->count() == 0;
}

QSize TSlideCollection::sizeHint() const
{
    return {fontMetrics().height() * 13, QWidget::sizeHint().height()};
}

void TSlideCollection::AddSlide(QWidget *slide, const QString &caption)
{
    const int place = FSlides->addWidget(slide);
    auto *const button = new QToolButton;
    button->setText(caption);
    button->setCheckable(true);
    button->setAutoRaise(true);
    button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    button->setChecked(place == 0);
    FButtons->addButton(button, place);
    FColumn->addWidget(button);
    for (QAbstractButton *const one : FButtons->buttons())
        one->setVisible(FSlides->count() > 1);
}

void TSlideCollection::ActivateSlide(const QString &caption)
{
    for (QAbstractButton *const button : FButtons->buttons())
        if (button->text() == caption)
            button->click();
}

// Slides of sections

TSectionsSlide::TSectionsSlide(QWidget *owner) : QWidget(owner), FIcon(new QLabel), FTitle(MakeHeading({}))
{
    const int line = fontMetrics().height();
    auto *const content = new QWidget;
    auto *const whole = new QVBoxLayout(content);
    whole->setContentsMargins(line / 2, line / 2, line / 2, line / 2);
    auto *const title = new QHBoxLayout;
    title->addWidget(FIcon);
    title->addWidget(FTitle, 1);
    whole->addLayout(title);
    FTitle->setWordWrap(true);
    whole->addLayout(FColumn = new QVBoxLayout);
    whole->addStretch();

    auto *const area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setWidget(content);
    MakeColumn(this)->addWidget(area);
    setMinimumWidth(line * 12);
}

void TSectionsSlide::SetTitle(const QIcon &icon, const QString &text)
{
    const int size = fontMetrics().height() * 2;
    FIcon->setPixmap(icon.pixmap(size, size));
    FIcon->setVisible(!icon.isNull());
    FTitle->setText(text);
}

QBoxLayout *TSectionsSlide::AddSection(const QString &caption)
{
    auto *const section = new QWidget, *const content = new QWidget;
    QVBoxLayout *const column = MakeColumn(section);
    column->setContentsMargins(0, fontMetrics().height() / 2, 0, 0);
    auto *const heading = new QToolButton; // folds what is below it
    QFont font = heading->font();
    font.setBold(true);
    heading->setFont(font);
    heading->setText(caption);
    heading->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    heading->setArrowType(Qt::DownArrow);
    heading->setAutoRaise(true);
    connect(heading, &QToolButton::clicked, content, [heading, content] {
        content->setVisible(content->isHidden());
        heading->setArrowType(content->isHidden() ? Qt::RightArrow : Qt::DownArrow);
    });
    column->addWidget(heading);
    column->addWidget(content);
    section->hide();
    FColumn->addWidget(section);
    return MakeColumn(content);
}

/// A section comes in sight with the first thing in it.
static void ShowAround(const QBoxLayout *content)
{
    content->parentWidget()->parentWidget()->show();
}

void TSectionsSlide::AddButtons(QBoxLayout *section, const QList<QAction *> &actions)
{
    for (QAction *const action : actions) {
        auto *const button = new QToolButton;
        button->setDefaultAction(action);
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        button->setAutoRaise(true);
        section->addWidget(button);
        // A button does not go with its action by itself.
        const auto follow = [button, action] { button->setVisible(action->isVisible()); };
        connect(action, &QAction::visibleChanged, button, follow);
        follow();
    }
    ShowAround(section);
}

void TSectionsSlide::AddContent(QBoxLayout *section, QWidget *content)
{
    section->addWidget(content);
    ShowAround(section);
}

// TFRDP

TFRDP::TFRDP(QWidget *owner) : QWidget(owner), FSide(new QSplitter), FTabs(new QTabWidget)
{
    QVBoxLayout *const column = MakeColumn(this);
    column->addWidget(FSide);
    column->addWidget(FTabs);
    FSide->setChildrenCollapsible(false);
    FTabs->setDocumentMode(true);
    FTabs->hide();
}

void TFRDP::AddPanel(QWidget *panel, const QString &caption)
{
    auto *const frame = new QWidget(this); // in tabs nothing else holds it
    QVBoxLayout *const column = MakeColumn(frame);
    QLabel *const heading = MakeHeading(caption);
    heading->setContentsMargins(fontMetrics().height() / 3, 1, 0, 1);
    column->addWidget(heading);
    FPanels += {panel, frame, caption};
    Place(FPanels.last());
}

void TFRDP::Place(const TPanel &panel)
{
    if (FMode == InTabs) {
        panel.Frame->hide();
        FTabs->addTab(panel.Panel, panel.Caption);
    } else {
        panel.Frame->layout()->addWidget(panel.Panel);
        FSide->addWidget(panel.Frame);
        panel.Panel->show();
        panel.Frame->show();
        FSide->setSizes(QList<int>(FSide->count(), 1000)); // equal shares, however wide a table would like to be
    }
}

void TFRDP::SetPresentMode(TPresentMode mode)
{
    if (mode == FMode)
        return;
    FMode = mode;
    for (const TPanel &panel : FPanels)
        Place(panel);
    FSide->setVisible(mode == SideBySide);
    FTabs->setVisible(mode == InTabs);
}

void TFRDP::DockAt(Qt::Edge edge)
{
    auto *const around = qobject_cast<QSplitter *>(parentWidget());
    if (!around)
        return;
    FEdge = edge;
    const bool isAcross = edge == Qt::LeftEdge || edge == Qt::RightEdge, isFirst = edge & (Qt::LeftEdge | Qt::TopEdge);
    around->insertWidget(isFirst ? 0 : around->count() - 1, this);
    around->setOrientation(isAcross ? Qt::Horizontal : Qt::Vertical);
    FSide->setOrientation(isAcross ? Qt::Vertical : Qt::Horizontal);
    const int room = isAcross ? around->width() : around->height();
    around->setSizes(isFirst ? QList{room / 3, room - room / 3} : QList{room - room / 3, room / 3});
}

/// The list keeps a few rows, as one cannot do without it.
void TFRDP::TakeAllRoom()
{
    if (auto *const around = qobject_cast<QSplitter *>(parentWidget())) {
        QList<int> sizes(around->count(), 0);
        sizes[around->indexOf(this)] = qMax(around->width(), around->height());
        around->setSizes(sizes);
    }
}

bool TFRDP::IsShown(const TPanel &panel) const
{
    return FMode == InTabs ? FTabs->isTabVisible(FTabs->indexOf(panel.Panel)) : !panel.Frame->isHidden();
}

void TFRDP::SetShown(const TPanel &panel, bool shown)
{
    if (FMode == InTabs)
        FTabs->setTabVisible(FTabs->indexOf(panel.Panel), shown);
    else
        panel.Frame->setVisible(shown);
}

void TFRDP::contextMenuEvent(QContextMenuEvent *event)
{
    QMenu menu;
    const auto add = [](QMenu &to, const QString &caption, bool checked, const std::function<void()> &act) {
        QAction *const action = to.addAction(caption);
        action->setCheckable(true);
        action->setChecked(checked);
        connect(action, &QAction::triggered, action, act);
    };
    if (FPanels.size() > 1) {
        for (const TPanel &panel : std::as_const(FPanels))
            add(menu, panel.Caption, IsShown(panel), [this, &panel] { SetShown(panel, !IsShown(panel)); });
        menu.addSeparator();
        add(menu, "Pokazuj sąsiadująco", FMode == SideBySide, [this] { SetPresentMode(SideBySide); });
        add(menu, "Pokazuj w zakładkach", FMode == InTabs, [this] { SetPresentMode(InTabs); });
    }
    if (FMode == InTabs) {
        QMenu &tabs = *menu.addMenu(QStringLiteral("Pozycje zakładek"));
        for (const auto &[caption, place] :
             {std::pair("U góry", QTabWidget::North), std::pair("Na dole", QTabWidget::South)})
            add(tabs, caption, FTabs->tabPosition() == place, [this, place = place] { FTabs->setTabPosition(place); });
    }
    QMenu &edges = *menu.addMenu(QStringLiteral("Rozmieść..."));
    for (const auto &[caption, edge] :
         {std::pair("Rozmieść do lewej strony", Qt::LeftEdge), std::pair("Rozmieść do prawej strony", Qt::RightEdge),
          std::pair("Rozmieść u góry", Qt::TopEdge), std::pair("Rozmieść na dole", Qt::BottomEdge)})
        add(edges, QString::fromUtf8(caption), edge == FEdge, [this, edge = edge] { DockAt(edge); });
    edges.addAction(QStringLiteral("Rozmieść na maksymalnym obszarze"), this, &TFRDP::TakeAllRoom);
    menu.addAction(QStringLiteral("Zamknij panel"), this, &QWidget::hide);
    menu.exec(event->globalPos());
}
