#include "DeskPanels.h"

#include <QGroupBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QMenu>
#include <QToolButton>

#include "integration/erp/D_Xpertis.h"

TDeskButton XpertisImportButton()
{
    return {{.Caption = "Import godzin pracy Xpertis",
             .Needs = Right{"Tesmar_ZNVXpertis"},
             .Execute = ShowXpertisImport,
             .Icon = "document-import",
             .Visible = TDXpertis::HasRegistrations}};
}

TDeskPanels::TDeskPanels(TPersistForm &desk) : FDesk(desk)
{
    auto *const panels = new QWidget;
    FColumn = new QVBoxLayout(panels);
    FColumn->addStretch();
    setWidget(panels);
    setWidgetResizable(true);
    setFrameShape(NoFrame);
}

void TDeskPanels::AddPanel(const QString &caption, const QList<TDeskButton> &buttons)
{
    constexpr int room = 8;
    FButtonsInLine += int(buttons.size());
    if (!FLine || FButtonsInLine > room) {
        FLine = new QHBoxLayout;
        FLine->addStretch();
        FColumn->insertLayout(FColumn->count() - 1, FLine);
        FButtonsInLine = int(buttons.size());
    }
    auto *const panel = new QGroupBox(caption);
    QFont bold = font();
    bold.setBold(true);
    panel->setFont(bold);
    panel->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Preferred);
    auto *const lines = new QVBoxLayout(panel);
    const auto showWithButtons = [panel] {
        const QList<QToolButton *> all = panel->findChildren<QToolButton *>();
        panel->setVisible(std::ranges::any_of(all, [](const QToolButton *button) { return !button->isHidden(); }));
    };
    // As many lines as it takes, of the same length.
    const int count = int(buttons.size()), lineCount = (count + room - 1) / room;
    for (int first = 0; first < count; first += (count + lineCount - 1) / lineCount) {
        auto *const line = new QHBoxLayout;
        for (const TDeskButton &one : buttons.mid(first, (count + lineCount - 1) / lineCount)) {
            QToolButton *const button = NewButton(one);
            line->addWidget(button);
            connect(button->defaultAction(), &QAction::changed, panel, showWithButtons);
        }
        line->addStretch();
        lines->addLayout(line);
    }
    FLine->insertWidget(FLine->count() - 1, panel);
    showWithButtons();
}

/// On two lines when it is long.
static QString OnTwoLines(const QString &caption)
{
    constexpr int narrow = 16;
    if (caption.size() <= narrow)
        return caption;
    const int middle = int(caption.size()) / 2;
    const int before = int(caption.lastIndexOf(u' ', middle)), after = int(caption.indexOf(u' ', middle));
    const int gap = before < 0 || (after >= 0 && after - middle < middle - before) ? after : before;
    return gap < 0 ? caption : QString(caption).replace(gap, 1, u'\n');
}

QToolButton *TDeskPanels::NewButton(const TDeskButton &button)
{
    TActionCore *const action = FDesk.AddAction(button.Command);
    action->setIconText(OnTwoLines(button.Command.Caption));
    auto *const control = new QToolButton;
    control->setFont(font());
    control->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    control->setIconSize(QSize(2, 2) * fontMetrics().height());
    control->setMinimumSize(fontMetrics().averageCharWidth() * 16, fontMetrics().height() * 5);
    control->setFocusPolicy(Qt::StrongFocus);
    control->setDefaultAction(action);
    if (!button.Menu.isEmpty()) {
        auto *const menu = new QMenu(control);
        for (const TCommand &command : button.Menu)
            if (command.Caption.isEmpty())
                menu->addSeparator();
            else
                menu->addAction(new TActionCore(&FDesk, command));
        action->setMenu(menu);
        control->setPopupMode(QToolButton::InstantPopup);
    }
    const auto follow = [control, action] { control->setVisible(action->isVisible()); };
    connect(action, &QAction::changed, control, follow);
    control->installEventFilter(this);
    FButtons += control;
    follow();
    return control;
}

void TDeskPanels::showEvent(QShowEvent *event)
{
    QScrollArea::showEvent(event);
    for (QToolButton *const button : FButtons)
        if (button->isVisible() && button->isEnabled())
            return button->setFocus();
}

bool TDeskPanels::eventFilter(QObject *watched, QEvent *event)
{
    auto *const button = qobject_cast<QToolButton *>(watched);
    if (!button || event->type() != QEvent::KeyPress)
        return QScrollArea::eventFilter(watched, event);
    const int key = static_cast<QKeyEvent *>(event)->key();
    switch (key) {
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_Up:
    case Qt::Key_Down:
        Walk(*button, key);
        return true;
    default:
        return QScrollArea::eventFilter(watched, event);
    }
}

/// To the nearest button on that side.
void TDeskPanels::Walk(QToolButton &from, int key)
{
    const auto centre = [this](const QToolButton &button) { return button.mapTo(widget(), button.rect().center()); };
    QToolButton *nearest = nullptr;
    int distance = INT_MAX;
    for (QToolButton *const button : FButtons) {
        const QPoint way = centre(*button) - centre(from);
        const int ahead = key == Qt::Key_Left    ? -way.x()
                          : key == Qt::Key_Right ? way.x()
                          : key == Qt::Key_Up    ? -way.y()
                                                 : way.y();
        const bool along = key == Qt::Key_Left || key == Qt::Key_Right;
        const int aside = qAbs(along ? way.y() : way.x());
        if (button == &from || !button->isVisible() || !button->isEnabled() || ahead <= 0 ||
            (along && aside > from.height() / 2))
            continue;
        if (const int far = ahead + aside; far < distance) {
            distance = far;
            nearest = button;
        }
    }
    if (nearest) {
        nearest->setFocus();
        ensureWidgetVisible(nearest);
    }
}
