#include "C_KindLists.h"

#include <QTreeWidget>

#include "D_98_Decl.h"

static void AddKindItem(QTreeWidget &list, const QStringList &texts, int number, const char *icon)
{
    auto *const item = new QTreeWidgetItem(&list, texts);
    item->setData(0, Qt::UserRole, number);
    item->setIcon(0, QIcon::fromTheme(icon));
}

void FillGroupList(QTreeWidget &list, const TDocGroups &groups)
{
    static constexpr const char *icons[dgNone + 1]{"document-export", "document-import",
                                                   "package",         "document-send",
                                                   "mail-receive",    "document-properties",
                                                   "wallet-open",     "view-task",
                                                   "run-build",       "view-bank",
                                                   "view-statistics", "view-financial-transfer-reconcile",
                                                   "configure",       "accessories-calculator",
                                                   "mail-message",    "go-home",
                                                   "document-sign",   "folder"};
    list.clear();
    for (int group = 0; group <= dgNone; ++group)
        if (groups.contains(TDocGroup(group)))
            AddKindItem(list, {DocKindGroupNames[group]}, group, icons[group]);
}

/// What tells it from another one of the same name.
static QString PurposeOf(const TDocKindRec &kind)
{
    return kind.Abroad ? " (za granicę)" : kind.CurrencyMode == cmNeverAsked ? " (tylko w złotych)" : QString();
}

void FillKindListOfSet(QTreeWidget &list, const QSet<int> &kinds)
{
    const int line = list.indexOfTopLevelItem(list.currentItem());
    list.clear();
    list.setColumnCount(2);
    QList<const TDocKindRec *> offered;
    QStringList names;
    for (const TDocKindRec &kind : D98_Decl->Kinds())
        if (kind.Listed && kinds.contains(kind.Kind)) {
            offered += &kind;
            names += kind.Name;
        }
    for (const TDocKindRec *const kind : std::as_const(offered))
        AddKindItem(list, {kind->Name + (names.count(kind->Name) > 1 ? PurposeOf(*kind) : QString()), kind->Symbol},
                    kind->Kind, "document-new");
    list.setCurrentItem(list.topLevelItem(line >= 0 && line < list.topLevelItemCount() ? line : 0));
}

void SelectKindItem(QTreeWidget &list, int kind)
{
    int line = list.topLevelItemCount() - 1;
    while (line > 0 && list.topLevelItem(line)->data(0, Qt::UserRole) != kind)
        --line;
    list.setCurrentItem(list.topLevelItem(line));
}
