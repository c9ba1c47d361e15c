#include "FR_EventList.h"

#include <QToolBar>

#include "crm/events/C_CommisionLooks.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"

QList<QAction *> FillEventFrame(QWidget &frame, TFRGridView &list, const QList<TCommand> &commands, int onBar)
{
    QList<QAction *> actions;
    for (const TCommand &command : commands) {
        auto *const action = new TActionCore(&frame, command);
        action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        actions += action;
    }
    list.AddMenuActions(actions);
    list.OnGetCellParams = [](TCellParams &cell) {
        PaintCommisionCell(cell, cell.Field->DataSet()->FindField("RodzajNazwa") ? "RodzajNazwa" : "Rodzaj");
    };

    auto *const bar = new QToolBar;
    bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    bar->setIconSize(QSize(1, 1) * frame.fontMetrics().height());
    bar->addActions(actions.mid(0, onBar));
    auto *const column = new QVBoxLayout(&frame);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(&list);
    frame.setFocusProxy(&list);
    frame.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    frame.setMinimumHeight(frame.fontMetrics().height() * 9);
    return actions;
}
