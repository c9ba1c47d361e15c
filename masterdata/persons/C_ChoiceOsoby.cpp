#include "C_ChoiceOsoby.h"

TOsobaPoziomItem &TChoiceOsoby::AddLevel(int level)
{
    TOsobaPoziomItem &item = Add();
    item.Level = level;
    return item;
}

void TChoiceOsoby::AddStandardLevels()
{
    for (int level = 1; level <= 4; ++level)
        AddLevel(level);
}

void TChoiceOsoby::SetAllChecked(bool checked)
{
    for (TOsobaPoziomItem &item : FItems)
        item.Checked = checked;
}
