#pragma once

#include "C_Slowniki.h"

/// A dictionary whose rows have rights of their own: issues from a warehouse, receipts of a cash desk. What the user
/// may do is known whether the list is open or not.
class TShlRowRights : public TShlSlownik
{
    Q_OBJECT
public:
    struct TRight
    {
        QString Place;   // "magazyny|%1|rozchod", with the row's number
        QString General; // counts for rows about which nothing is said; none: what holds for every place
        QString Caption; // "Magazyny %1 - rozchód"
        QString Field;   // shows the user's level in the list
    };
    /// Any of the row's rights.
    static constexpr int AnyRight = -1;

    TShlRowRights(const TDictionary &dictionary, const QList<TRight> &rights, QObject *owner = nullptr);

    /// The keys of the rows that the user may use.
    QList<int> Allowed(int right = AnyRight);
    bool IsAllowed(int key, int right = AnyRight);
    /// Holds for what belongs to those rows, and for nothing when there are none.
    TSqlText Condition(const QString &column, int right = AnyRight);

protected:
    /// All rows, whatever the list shows; they are read once.
    TClientDataSet &All();
    /// The number that the rights of the current row go by.
    virtual int RightNumber(const TDataSet &row) const;
    bool HasRight(const TDataSet &row, int right) const;

    void CalcFieldsHook() override;
    void AfterOpenHook() override;
    void ApplyRecord() override;
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

private:
    int Level(const TRight &right, int number) const;

    const QList<TRight> FRights;
    TClientDataSet *FAll;
};
