#pragma once

#include "C_Slowniki.h"
#include "E_EditRecord.h"
#include "F_DBCSlowniki.h"
#include "shell/places/TDBPlaces.h"

/// All that a dictionary's description says of its place.
TPlace PlaceOf(const TDictionary &dictionary, const TWindowOverShell<TFDBChild> &list,
               const TWindowOverShell<TEData> &card);

/// The place of the dictionary whose shell is made with these arguments: it stands in the menu "Słowniki", with the
/// window and the editor that all dictionaries have unless others are named.
///
///     places.Add(DictionaryPlace(Districts()));
///     places.Add(DictionaryPlace<TShlWaluty, TLWalutyKursy, TESimple>());
template <class TShell = TShlSlownik, class TWindow = TFDBCSlowniki, class TEditor = TEEditRecord, class... A>
TPlace DictionaryPlace(const A &...arguments)
{
    return PlaceOf(TShell(arguments...).Dictionary(), ListOf<TWindow, TShell>(arguments...),
                   CardOf<TEditor, TShell>(arguments...));
}
