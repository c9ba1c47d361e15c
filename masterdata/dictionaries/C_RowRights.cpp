#include "C_RowRights.h"

#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/props/IUser.h"
#include "platform/data/EachRow.h"
#include "shell/user/TUprawnieniaList.h"

static TDictionary WithLevels(TDictionary dictionary, const QList<TShlRowRights::TRight> &rights)
{
    const QStringList levels{"Nieaktywna",          "Tylko oglądanie", "Wprowadzanie",
                             "Edycja poz.własnych", "Edycja",          "Usuwanie"};
    for (const TShlRowRights::TRight &right : rights) {
        *dictionary.Columns.Add() = Col(right.Field, "Upraw. " + right.Caption.section(" - ", 1), 18)
                                        .Calculated(ftInteger)
                                        .ReadOnly()
                                        .OneOf(levels);
    }
    return dictionary;
}

TShlRowRights::TShlRowRights(const TDictionary &dictionary, const QList<TRight> &rights, QObject *owner)
    : TShlSlownik(WithLevels(dictionary, rights), owner), FRights(rights), FAll(new TBroxSQLClientDataSet(this))
{
}

int TShlRowRights::RightNumber(const TDataSet &row) const
{
    return row[KeyFieldName]->AsInteger();
}

int TShlRowRights::Level(const TRight &right, int number) const
{
    const QString place = right.Place.arg(number);
    if (!User)
        return rlNone;
    return User->GetLevel(User->HasPlace(place) || right.General.isEmpty() ? place : right.General);
}

bool TShlRowRights::HasRight(const TDataSet &row, int right) const
{
    const int number = RightNumber(row);
    if (right != AnyRight)
        return Level(FRights[right], number) > rlNone;
    return std::any_of(FRights.begin(), FRights.end(), [&](const TRight &one) { return Level(one, number) > rlNone; });
}

TClientDataSet &TShlRowRights::All()
{
    if (!FAll->Active()) {
        FAll->SetCommandText(DefaultSQL);
        FAll->Open();
        FAll->SetIndexFieldNames(KeyFieldName);
    }
    return *FAll;
}

QList<int> TShlRowRights::Allowed(int right)
{
    QList<int> keys;
    ReadEachRow(All(), [&] {
        if (HasRight(*FAll, right))
            keys += (*FAll)[KeyFieldName]->AsInteger();
    });
    return keys;
}

bool TShlRowRights::IsAllowed(int key, int right)
{
    return All().Locate(KeyFieldName, key) && HasRight(*FAll, right);
}

TSqlText TShlRowRights::Condition(const QString &column, int right)
{
    QVariantList keys;
    for (const int key : Allowed(right))
        keys += key;
    return TSqlText::Name(column) + " IN (" + TSqlText::List(keys) + ")";
}

void TShlRowRights::CalcFieldsHook()
{
    TShlSlownik::CalcFieldsHook();
    const int number = RightNumber(*GetDataSet());
    for (const TRight &right : FRights)
        FieldByName(right.Field)->SetValue(Level(right, number));
}

void TShlRowRights::AfterOpenHook()
{
    TShlSlownik::AfterOpenHook();
    FAll->Close(); // others may have added rows
}

/// A new row comes with its rights, so that administrators can give them.
void TShlRowRights::ApplyRecord()
{
    TShlSlownik::ApplyRecord();
    FAll->Close();
    for (const QVariant &key : ChangedKeys().Inserted) {
        if (!All().Locate(KeyFieldName, key))
            continue;
        const int number = RightNumber(*FAll);
        for (const TRight &right : FRights)
            EnsurePlace(right.Place.arg(number), right.Caption.arg(number));
    }
}

void TShlRowRights::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == RECORDSCHANGED && p1.toInt() == PlaceId)
        FAll->Close();
    if (message == UPDATEUPRAWNIENIA && IsActive() && OpenMode() == omList && !IsEditing() && GetChangeCount() == 0)
        CloseReopenKeepPosition(); // with the levels of today
    TShlSlownik::Notify(message, p1, p2);
}
