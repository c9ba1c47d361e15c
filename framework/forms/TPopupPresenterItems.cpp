#include "TPopupPresenterItems.h"

#include "framework/props/JClasses.h"

void TPopupPresenterItems::AddReport(const TReportItem &item)
{
    TReportItem added = item;
    for (const TReportItem &known : std::as_const(FItems))
        if (known.Number == item.Number)
            added.Kinds &= ~known.Kinds;
    if (added.Kinds)
        FItems += added;
}

bool TPopupPresenterItems::HasItems(int parent) const
{
    return std::any_of(FItems.cbegin(), FItems.cend(),
                       [parent](const TReportItem &one) { return one.Parent == parent; });
}

QList<const TReportItem *> TPopupPresenterItems::Leaves(TPrintKind kind) const
{
    QList<const TReportItem *> leaves;
    for (const TReportItem &item : FItems)
        if (item.Visible && item.Kinds & kind && !HasItems(item.Number))
            leaves += &item;
    return leaves;
}

int TPopupPresenterItems::CountVisible(TPrintKind kind) const
{
    return Leaves(kind).size();
}

void TPopupPresenterItems::FillLevel(TPrintKind kind, QMenu *menu, int parent) const
{
    for (const TReportItem &item : FItems) {
        if (item.Parent != parent || !item.Visible || !(item.Kinds & kind))
            continue;
        if (HasItems(item.Number)) {
            FillLevel(kind, menu->addMenu(item.Caption), item.Number);
            continue;
        }
        QAction *const action = menu->addAction(item.Caption);
        action->setData(item.Number);
        action->setToolTip(item.Description);
        if (item.Default)
            menu->setDefaultAction(action);
        connect(action, &QAction::triggered, this, [this, kind, number = item.Number] { OnExecuteItem(number, kind); });
    }
}

void TPopupPresenterItems::FillMenu(TPrintKind kind, QMenu *menu) const
{
    menu->clear();
    FillLevel(kind, menu, -1);
}

bool TPopupPresenterItems::ChooseAndExecute(TPrintKind kind, const QString &windowCaption, const QIcon &icon) const
{
    const QList<const TReportItem *> reports = Leaves(kind);
    if (reports.isEmpty())
        return false;
    const auto isDefault = [](const TReportItem *report) { return report->Default; };
    const auto first = std::find_if(reports.cbegin(), reports.cend(), isDefault);
    int number = (first == reports.cend() ? reports.first() : *first)->Number;
    if (reports.size() > 1 && AskWhenSeveral) {
        static const QHash<TPrintKind, QString> captions = {
            {pkPrint, QStringLiteral("Wybór raportu do wydruku... ")},
            {pkPreview, QStringLiteral("Wybór raportu do podglądu wydruku ... ")},
            {pkSendMail, QStringLiteral("Wybór raportu do wysyłki e-mail ... ")}};
        QMenu menu;
        FillMenu(kind, &menu);
        if (!DBScreenApp || !DBScreenApp->ChooseReportFromMenu(number, &menu, captions[kind] + windowCaption, icon))
            return true; // the user knows why nothing happens
    }
    OnExecuteItem(number, kind);
    return true;
}
