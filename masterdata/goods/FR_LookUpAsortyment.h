#pragma once

#include <QString>

struct TAsortymentChoice
{
    QString AsortymentGUID, ParamA, ParamB, DictionaryA, DictionaryB;
};

/// An item of the assortment and its parameters, for those who know the codes and type them in one line. Begins with
/// those given.
bool ChooseAsortymentBySymbol(TAsortymentChoice &choice);
/// Has the user choose from the folders of the assortment, step by step.
bool ChooseAsortymentForCard(TAsortymentChoice &choice);
