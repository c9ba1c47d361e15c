#include "EChoicePrintReport.h"

#include "platform/forms/TTypedList.h"

static QString CaptionOf(const QAction *action)
{
    return action->text().remove(QRegularExpression(QStringLiteral("&(?!&)"))).trimmed();
}

/// What the action does, when its author says more than its caption.
static QString HintOf(const QAction *action)
{
    return action->toolTip() == CaptionOf(action) ? action->statusTip() : action->toolTip();
}

TEChoicePrintReport::TEChoicePrintReport(QMenu *menu, const QString &caption, const QIcon &icon)
    : TFormDialog(caption.isEmpty() ? QStringLiteral("Wybór raportu ...") : caption), FList(new TTypedList<QListWidget>)
{
    const int line = fontMetrics().height();
    setObjectName(QStringLiteral("EChoicePrintReport"));
    setWindowIcon(QIcon::fromTheme(QStringLiteral("document-print")));
    auto *const picture = new QLabel;
    picture->setPixmap((icon.isNull() ? windowIcon() : icon).pixmap(line * 2, line * 2));
    FList->setIconSize({line * 2, line * 2});
    FList->setMinimumSize(line * 24, line * 12);
    SetForm(Form{
        Row{Control(picture), Column{Text([this] { return Current() ? CaptionOf(Current()) : QString(); }).Heading(),
                                     Text([this] { return Current() ? HintOf(Current()) : QString(); })}},
        Control(FList),
    });
    FBack = AddSideButton(QStringLiteral("< &Wróć"), [this] {
        FPath.removeLast();
        List(FPath.takeLast());
    });
    FNext = AddButton(QStringLiteral("Wybierz"), mrOk);
    AddButton(QStringLiteral("&Anuluj"), mrCancel);
    connect(FList, &QListWidget::currentRowChanged, this, [this] { ShowButtons(); });
    connect(FList, &QListWidget::itemDoubleClicked, this, [this] { Accept(); });
    List(menu);
}

bool TEChoicePrintReport::Choose(int &tag)
{
    if (exec() != mrOk)
        return false;
    tag = Current()->data().toInt();
    return true;
}

bool TEChoicePrintReport::CanAccept()
{
    QAction *const action = Current();
    if (action && action->menu())
        List(action->menu());
    return action && !action->menu();
}

void TEChoicePrintReport::List(QMenu *menu)
{
    FPath += menu;
    FList->clear();
    int proposed = 0;
    for (QAction *action : menu->actions()) {
        if (!action->isVisible() || !action->isEnabled() || action->isSeparator())
            continue;
        const char *const usual = action->menu() ? "document-open-folder" : "document-print";
        const QIcon icon = action->icon().isNull() ? QIcon::fromTheme(QString::fromLatin1(usual)) : action->icon();
        auto *const item = new QListWidgetItem(icon, CaptionOf(action), FList);
        item->setData(Qt::UserRole, QVariant::fromValue(action));
        if (action == menu->defaultAction())
            proposed = FList->row(item);
    }
    FList->setCurrentRow(proposed);
    FList->setFocus();
    ShowButtons();
}

QAction *TEChoicePrintReport::Current() const
{
    const QListWidgetItem *const item = FList->currentItem();
    return item ? item->data(Qt::UserRole).value<QAction *>() : nullptr;
}

void TEChoicePrintReport::ShowButtons()
{
    const QAction *const action = Current();
    FNext->setText(action && action->menu() ? QStringLiteral("Dalej >") : QStringLiteral("Wybierz"));
    FNext->setEnabled(action);
    FBack->setVisible(FPath.size() > 1);
    View()->Refresh();
}
