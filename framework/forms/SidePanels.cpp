#include "SidePanels.h"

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

// TFLP_Default

TFLP_Default::TFLP_Default(QWidget *owner) : QWidget(owner), FIcon(new QLabel), FTitle(MakeHeading({}))
{
    const int line = fontMetrics().height();
    auto *const content = new QWidget;
    auto *const column = new QVBoxLayout(content);
    column->setContentsMargins(line / 2, line / 2, line / 2, line / 2);
    auto *const title = new QHBoxLayout;
    title->addWidget(FIcon);
    title->addWidget(FTitle, 1);
    column->addLayout(title);
    FTitle->setWordWrap(true);

    auto *const area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setWidget(content);
    MakeColumn(this)->addWidget(area);
    FTasks = AddSection(QStringLiteral("Zadania..."));
    FDetails = AddSection(QStringLiteral("Szczegóły"));
    FExtras = AddSection(QStringLiteral("Dodatkowe"));
    column->addStretch();
    setMinimumWidth(line * 12);
}

void TFLP_Default::SetTitle(const QIcon &icon, const QString &text)
{
    const int size = fontMetrics().height() * 2;
    FIcon->setPixmap(icon.pixmap(size, size));
    FIcon->setVisible(!icon.isNull());
    FTitle->setText(text);
}

/// In sight once there is something in it.
QBoxLayout *TFLP_Default::AddSection(const QString &caption)
{
    auto *const section = new QWidget;
    QVBoxLayout *const column = MakeColumn(section);
    column->setContentsMargins(0, fontMetrics().height() / 2, 0, 0);
    column->addWidget(MakeHeading(caption));
    section->hide();
    findChild<QScrollArea *>()->widget()->layout()->addWidget(section);
    return column;
}

void TFLP_Default::AddButtons(QBoxLayout *section, const QList<QAction *> &actions)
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
    section->parentWidget()->show();
}

void TFLP_Default::AddDetail(QWidget *detail)
{
    FDetails->addWidget(detail);
    FDetails->parentWidget()->show();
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
    auto *const frame = new QWidget;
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

void TFRDP::contextMenuEvent(QContextMenuEvent *event)
{
    if (FPanels.size() < 2)
        return;
    QMenu menu;
    const auto add = [&](const QString &caption, TPresentMode mode) {
        QAction *const action = menu.addAction(caption, this, [this, mode] { SetPresentMode(mode); });
        action->setCheckable(true);
        action->setChecked(mode == FMode);
    };
    add(QStringLiteral("Pokazuj sąsiadująco"), SideBySide);
    add(QStringLiteral("Pokazuj w zakładkach"), InTabs);
    menu.exec(event->globalPos());
}
