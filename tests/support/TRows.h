#pragma once

#include <platform/data/TClientDataSet.h>

/// Rows made without any database.
class TRows : public TClientDataSet
{
public:
    TRows(std::initializer_list<std::pair<const char *, TFieldType>> fields, const QList<QVariantList> &rows = {})
    {
        for (const auto &[name, type] : fields) {
            auto *field = new TField(type, this);
            field->SetFieldName(name);
            field->SetSize(type == ftFMTBcd ? 2 : 0);
            field->SetDataSet(this);
        }
        CreateDataSet();
        for (const QVariantList &row : rows)
            Add(row);
    }

    void Add(const QVariantList &row)
    {
        Append();
        for (qsizetype i = 0; i < row.size(); ++i)
            Fields()[i]->SetValue(row[i]);
        Post();
    }
};
