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

int TChoiceOsoby::IndexOfLevel(int level) const
{
    int index = Count() - 1;
    while (index >= 0 && FItems[index].Level != level)
        --index;
    return index;
}

TOsobaPoziomItem *TChoiceOsoby::FindLevel(int level)
{
    const int index = IndexOfLevel(level);
    return index < 0 ? nullptr : &FItems[index];
}

void TChoiceOsoby::SetAllChecked(bool checked)
{
    for (TOsobaPoziomItem &item : FItems)
        item.Checked = checked;
}
