#include "AreaCommands.h"

static QList<const TAreaCommands *> &KnownCommands()
{
    static QList<const TAreaCommands *> known;
    return known;
}

TAreaCommands::TAreaCommands(TAppMenu menu, std::function<void(QMenu &)> fill) : Menu(menu), Fill(std::move(fill))
{
    KnownCommands() += this;
}

const QList<const TAreaCommands *> &TAreaCommands::All()
{
    return KnownCommands();
}
