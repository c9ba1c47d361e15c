#pragma once

#include <deque>

#include "framework/data/TArrayIN.h"

/// The persons chosen for one level, such as those responsible or those only informed: a drawer of the choice.
struct TOsobaPoziomItem
{
    TArrayIN Keys;
    QString Caption;
    bool Visible = true;
    bool Checked = false;
    int Level = 0;
};

/// Chosen persons by level, on their way between a choice and whoever asked for it. Items stay where they are.
class TChoiceOsoby
{
public:
    /// Stands behind the caption of the choice.
    QString Title;

    TOsobaPoziomItem &Add() { return FItems.emplace_back(); }
    TOsobaPoziomItem &AddLevel(int level);
    /// 1 to 4.
    void AddStandardLevels();

    int Count() const { return int(FItems.size()); }
    TOsobaPoziomItem &GetItem(int index) { return FItems.at(index); }
    auto begin() { return FItems.begin(); }
    auto end() { return FItems.end(); }
    void SetAllChecked(bool checked);

private:
    std::deque<TOsobaPoziomItem> FItems;
};
