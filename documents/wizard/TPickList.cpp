#include "TPickList.h"

#include <QHeaderView>

#include "framework/data/SqlWork.h"
#include "masterdata/kinds/C_KindLists.h"
#include "platform/data/TSQLDataSet.h"

TPickList::TPickList(const QString &name, const QStringList &titles)
{
    setObjectName(name);
    setHeaderLabels(titles);
    setRootIsDecorated(false);
    setAllColumnsShowFocus(true);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    sortByColumn(-1, Qt::AscendingOrder); // as filled, until a title is clicked
    setSortingEnabled(true);
}

QSize TPickList::minimumSizeHint() const
{
    return {fontMetrics().averageCharWidth() * 64, fontMetrics().height() * 13};
}

void TPickList::SetLines(const QList<TLine> &lines, const QString &icon, int wanted)
{
    clear();
    for (const TLine &line : lines) {
        auto *const item = new QTreeWidgetItem(this, line.Texts);
        item->setData(0, Qt::UserRole, line.Key);
        item->setIcon(0, QIcon::fromTheme(icon));
    }
    Choose(wanted);
}

void TPickList::Choose(int key)
{
    if (Count() > 0)
        SelectKindItem(*this, key);
}

QList<TPickList::TLine> TPickList::LinesOf(const TSqlText &sql)
{
    QList<TLine> lines;
    for (const auto rows = SqlWork->OpenQuery(sql); !rows->Eof(); rows->Next()) {
        TLine line{rows->Fields()[0]->AsInteger(), {}};
        for (int column = 1; column < int(rows->Fields().size()); ++column)
            line.Texts += rows->Fields()[column]->DisplayText();
        lines += line;
    }
    return lines;
}
