#include "TGridSwitches.h"

#include "platform/forms/TApplication.h"
#include "platform/forms/TDBGridMT.h"

namespace {

struct TGridSwitch
{
    const char *Name; // in stored layouts
    TDBGridOption Option;
    const char *Caption;
};

constexpr TGridSwitch GridSwitches[] = {
    {"Header", dgTitles, "Nagłówki kolumn"},
    {"FilterRow", dgFilterRow, "Wiersz filtra"},
    {"Footer", dgFooter, "Podsumowanie"},
    {"GroupFooters", dgGroupFooters, "Podsumowanie grup"},
    {"ExpandGroups", dgExpandGroups, "Zawsze rozwijaj pozycje grup"},
    {"Navigator", dgNavigator, "Nawigator"},
};
constexpr char FrozenColsName[] = "FrozenCols";

} // namespace

TGridSwitches::TGridSwitches(TDBGridMT *grid) : QObject(grid), FGrid(grid)
{
    for (const TGridSwitch &known : GridSwitches) {
        auto *const action = new QAction(known.Caption, this);
        action->setCheckable(true);
        connect(action, &QAction::triggered, this,
                [this, &known](bool on) { TApplication::Safely([&] { Choose(known.Name, on); }); });
        FActions += action;
    }
    connect(grid, &TDBGridMT::OptionsChanged, this, &TGridSwitches::Show);
    Show();
}

void TGridSwitches::Show()
{
    for (int i = 0; i < FActions.size(); ++i)
        FActions[i]->setChecked(FGrid->Options().testFlag(GridSwitches[i].Option));
}

void TGridSwitches::ShowFilterRow()
{
    if (!FGrid->Options().testFlag(dgFilterRow))
        Choose("FilterRow", true);
}

void TGridSwitches::Freeze(int columns)
{
    Choose(FrozenColsName, columns);
}

void TGridSwitches::Choose(const QString &name, int value)
{
    Set(name, value);
    Q_EMIT Changed();
}

void TGridSwitches::Set(const QString &name, int value)
{
    FChosen[name] = value;
    if (name == FrozenColsName) {
        FOwn.insert(name, FOwn.value(name, FGrid->ChosenFrozenCols()));
        FGrid->SetFrozenCols(value);
    }
    for (const TGridSwitch &known : GridSwitches)
        if (name == known.Name) {
            FOwn.insert(name, FOwn.value(name, FGrid->Options().testFlag(known.Option)));
            FGrid->SetOption(known.Option, value);
        }
}

QString TGridSwitches::Text() const
{
    QStringList pairs;
    for (const auto &[name, value] : FChosen.asKeyValueRange())
        pairs += QString("%1=%2").arg(name).arg(value);
    return pairs.join(u';');
}

void TGridSwitches::SetText(const QString &text)
{
    if (text == Text())
        return;
    const QMap<QString, int> own = FOwn;
    for (const auto &[name, value] : own.asKeyValueRange())
        Set(name, value);
    FChosen.clear();
    FOwn.clear();
    for (const QString &pair : text.split(u';', Qt::SkipEmptyParts))
        Set(pair.section(u'=', 0, 0), pair.section(u'=', 1).toInt());
}
