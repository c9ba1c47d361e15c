#include "TArrayIN.h"

#include <QVariantList>

#include "JSql.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"

namespace {

bool HasValue(const QVariant &value)
{
    return value.isValid() && !value.isNull();
}

QString KeyOf(const QVariant &value)
{
    const auto number = ToDecimal(value);
    return number ? number->Trimmed().ToString() : PlainText(value).toCaseFolded();
}

/// Walks over the rows of bookmarks and comes back.
QVariantList ValuesAt(TDataSet &dataSet, const QString &fieldName, bool withCurrent, const QStringList &bookmarks)
{
    const TField *const field = dataSet.FieldByName(fieldName);
    QVariantList values;
    if (withCurrent && !dataSet.IsEmpty())
        values += field->Value();
    if (bookmarks.isEmpty())
        return values;
    const QString here = dataSet.Bookmark();
    dataSet.DisableControls();
    const auto back = qScopeGuard([&] {
        if (dataSet.BookmarkValid(here))
            dataSet.GotoBookmark(here);
        dataSet.EnableControls();
    });
    for (const QString &bookmark : bookmarks) {
        if (!dataSet.BookmarkValid(bookmark))
            continue;
        dataSet.GotoBookmark(bookmark);
        values += field->Value();
    }
    return values;
}

} // namespace

/// Items also come and go without this class, for example from stored settings.
const QSet<QString> &TArrayIN::Keys() const
{
    if (FKeyed != Count()) {
        FKeys.clear();
        for (const auto &item : FItems)
            FKeys += KeyOf(item->Value);
        FKeyed = Count();
    }
    return FKeys;
}

bool TArrayIN::Contains(const QVariant &value) const
{
    return HasValue(value) && Keys().contains(KeyOf(value));
}

int TArrayIN::IndexOf(const QVariant &value) const
{
    if (!Contains(value))
        return -1;
    const auto found =
        std::find_if(begin(), end(), [key = KeyOf(value)](const auto &item) { return KeyOf(item->Value) == key; });
    return int(found - begin());
}

QVariant TArrayIN::GetValue(int index) const
{
    return index >= 0 && index < Count() ? FItems[index]->Value : QVariant();
}

QVariantList TArrayIN::Values() const
{
    QVariantList values;
    for (const auto &item : FItems)
        values += item->Value;
    return values;
}

TVarItem *TArrayIN::AddValue(const QVariant &value)
{
    if (!HasValue(value) || Contains(value))
        return nullptr;
    TVarItem *const item = Add();
    item->Value = value;
    FKeys += KeyOf(value);
    ++FKeyed;
    return item;
}

void TArrayIN::AddValues(const QVariantList &values)
{
    for (const QVariant &value : values)
        AddValue(value);
}

void TArrayIN::RemoveValues(const QVariantList &values)
{
    QSet<QString> gone;
    for (const QVariant &value : values)
        gone += KeyOf(value);
    std::erase_if(FItems, [&](const auto &item) { return gone.contains(KeyOf(item->Value)); });
}

void TArrayIN::ToggleValue(const QVariant &value)
{
    if (!AddValue(value))
        RemoveValue(value);
}

void TArrayIN::RemoveEmptyArrayValues()
{
    std::erase_if(FItems, [](const auto &item) { return PlainText(item->Value).isEmpty(); });
}

void TArrayIN::AddFromText(const QString &text, const QString &separator)
{
    for (const QString &piece : text.split(separator, Qt::SkipEmptyParts))
        AddValue(piece.trimmed());
}

void TArrayIN::AddFieldValues(const TDataSet &dataSet, const QString &fieldName)
{
    const TField *const field = dataSet.FieldByName(fieldName);
    for (int row = 0; row < dataSet.RecordCount(); ++row)
        if (const QVariant value = dataSet.ValueAt(row, field); value != QVariant(QString()))
            AddValue(value);
}

void TArrayIN::AddFromBookmarks(TDataSet &dataSet, const QString &fieldName, bool withCurrent,
                                const QStringList &bookmarks)
{
    AddValues(ValuesAt(dataSet, fieldName, withCurrent, bookmarks));
}

void TArrayIN::RemoveFromBookmarks(TDataSet &dataSet, const QString &fieldName, bool withCurrent,
                                   const QStringList &bookmarks)
{
    RemoveValues(ValuesAt(dataSet, fieldName, withCurrent, bookmarks));
}

TSqlText TArrayIN::GetSQLList() const
{
    return Count() ? TSqlText::List(Values()) : TSqlText();
}

void AddChangedFieldValues(TArrayIN &list, TClientDataSet &dataSet, const QString &fieldName, bool onlyChanged,
                           TChangedValues which)
{
    const TField *const field = dataSet.FieldByName(fieldName);
    const auto take = [&](const QVariant &value) {
        if (value != QVariant(QString()))
            list.AddValue(value);
    };
    dataSet.ForEachChange([&](TUpdateStatus status) {
        if (which & cvOld && status != usInserted)
            take(GetFieldValueOrDefault(*field, false));
        if (which & cvCurrent && status != usDeleted)
            take(GetFieldValueOrDefault(*field, true));
    });
    for (int row = 0; !onlyChanged && row < dataSet.RecordCount(); ++row)
        if (dataSet.UpdateStatusAt(row) == usUnmodified)
            take(dataSet.ValueAt(row, field));
}

void DeleteArrayValuesFromDataSet(const TArrayIN &list, TDataSet &dataSet, const QString &keyField)
{
    dataSet.DisableControls();
    const auto enable = qScopeGuard([&] { dataSet.EnableControls(); });
    for (const auto &item : list)
        if (dataSet.Locate(keyField, item->Value))
            dataSet.Delete();
}
