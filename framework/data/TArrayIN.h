#pragma once

#include <QSet>
#include <QStringList>
#include <QVariant>
#include <QVariantList>

#include "framework/props/TCollection.h"
#include "platform/data/TSqlText.h"

class TClientDataSet;
class TDataSet;

/// One value of a list, with the caption it was chosen by.
class TVarItem
{
    Q_GADGET
    Q_PROPERTY(QVariant Value MEMBER Value)
    Q_PROPERTY(QString VarLabel MEMBER VarLabel)
    Q_PROPERTY(int VarType MEMBER VarType)
    Q_PROPERTY(QString VarItemList MEMBER VarItemList)
    Q_PROPERTY(QString VarItemValues MEMBER VarItemValues)
public:
    QVariant Value;
    QString VarLabel;
    int VarType = 0; // 0: the value tells
    // For editors that offer a choice
    QString VarItemList;
    QString VarItemValues;
};

/// Distinct values in the order they came: the keys of checked rows, the values of an IN condition. Values are equal
/// when they are written alike, without regard to case: 5, 5.00 and "5".
class TArrayIN : public TCollectionOf<TVarItem>
{
public:
    bool Contains(const QVariant &value) const;
    /// The place of the value, or -1.
    int IndexOf(const QVariant &value) const;
    /// No value for a place that is not there.
    QVariant GetValue(int index) const;
    QVariantList Values() const;

    /// Null when there is nothing to add: no value, or one that is there already.
    TVarItem *AddValue(const QVariant &value);
    void AddValues(const QVariantList &values);
    void RemoveValues(const QVariantList &values);
    void RemoveValue(const QVariant &value) { RemoveValues({value}); }
    void ToggleValue(const QVariant &value);
    /// Takes out empty texts and items without a value.
    void RemoveEmptyArrayValues();
    void AddFromText(const QString &text, const QString &separator = QStringLiteral("\n"));

    /// A field's values in the rows a dataset shows.
    void AddFieldValues(const TDataSet &dataSet, const QString &fieldName);
    /// Adds the field's values in the rows of these bookmarks, and in the current one when asked for.
    void AddFromBookmarks(TDataSet &dataSet, const QString &fieldName, bool withCurrent, const QStringList &bookmarks);
    void RemoveFromBookmarks(TDataSet &dataSet, const QString &fieldName, bool withCurrent,
                             const QStringList &bookmarks);

    /// For "field IN (...)"; nothing when the list is empty.
    TSqlText GetSQLList() const;

private:
    const QSet<QString> &Keys() const;

    mutable QSet<QString> FKeys; // of as many items as FKeyed says
    mutable int FKeyed = 0;
};

enum TChangedValues { cvOld = 1, cvCurrent = 2, cvBoth = 3 };
/// A field's values before and after the changes not yet applied, of deleted rows too; without onlyChanged also those
/// of unchanged rows. A missing number counts as 0, as the server stores it.
void AddChangedFieldValues(TArrayIN &list, TClientDataSet &dataSet, const QString &fieldName, bool onlyChanged,
                           TChangedValues which);
/// Deletes the rows that have one of the values in their key field.
void DeleteArrayValuesFromDataSet(const TArrayIN &list, TDataSet &dataSet, const QString &keyField);
