#include "TPickList.h"

#include <QHeaderView>
#include <QToolTip>

#include "framework/data/SqlWork.h"
#include "masterdata/kinds/C_KindLists.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TFormView.h"

TPickList::TPickList(const QString &name, const QStringList &titles)
{
    setObjectName(name);
    setHeaderLabels(titles);
    setRootIsDecorated(false);
    setAllColumnsShowFocus(true);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    sortByColumn(-1, Qt::AscendingOrder); // as filled, until a title is clicked
    setSortingEnabled(true);
    connect(this, &QTreeWidget::itemPressed, this, [this] { FMissed = false; });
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

/// The first column counts before the others.
void TPickList::keyboardSearch(const QString &letters)
{
    const auto find = [this](const QString &typed, int from) {
        for (int column = 0; column < columnCount(); ++column)
            for (int line = from; line < from + Count(); ++line)
                if (topLevelItem(line % Count())->text(column).startsWith(typed, Qt::CaseInsensitive))
                    return line % Count();
        return -1;
    };
    const int line = FTyping.Find(letters, qMax(0, indexOfTopLevelItem(currentItem())), find);
    FMissed = line < 0;
    setCurrentItem(topLevelItem(FMissed ? FTyping.BegunAt() : line)); // not what its first letters have found
    if (FMissed)
        TellMissed();
}

void TPickList::TellMissed()
{
    QToolTip::showText(mapToGlobal(visualItemRect(currentItem()).bottomLeft()), "Nie ma na liście: " + FTyping.Typed(),
                       this);
}

/// The current line is not what was typed. The Enter that belongs to the letters doesn't take it; whoever has seen why
/// may press it again.
void TPickList::keyPressEvent(QKeyEvent *event)
{
    if (std::exchange(FMissed, false) && IsPlainEnter(*event))
        TellMissed();
    else
        QTreeWidget::keyPressEvent(event);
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
