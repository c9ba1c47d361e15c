#include "C_ViewButton.h"

#include <QMenu>
#include <QToolButton>

QToolButton *NewViewButton(const QString &caption, const QList<QAction *> &actions)
{
    auto *const button = new QToolButton;
    button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    button->setPopupMode(QToolButton::InstantPopup);
    button->setAutoRaise(true);
    button->setToolTip(caption);
    auto *const menu = new QMenu(button);
    menu->addActions(actions);
    button->setMenu(menu);
    const auto show = [button](const QAction &action) {
        button->setText(action.text().remove(" · "));
        button->setIcon(action.icon());
    };
    for (const QAction *const action : actions) {
        QObject::connect(action, &QAction::toggled, button, [show, action](bool on) {
            if (on)
                show(*action);
        });
        if (action->isChecked())
            show(*action);
    }
    return button;
}
