#pragma once

#include "framework/data/TFieldDefsCollection.h"

// Columns of dictionaries in few words:
//
//     .Columns = {Needed("nazwa", "Nazwa", 40), WithDefault(Col("dni", "Dni"), "1"), YesNo("nieaktywna", "Nieaktywna")}

inline TFieldDefsItem Col(const char *name, const char *label, int width = 0)
{
    return {.FieldName = QString::fromUtf8(name), .DisplayLabel = QString::fromUtf8(label), .DisplayWidth = width};
}

/// No row goes without it.
inline TFieldDefsItem Needed(const char *name, const char *label, int width = 0)
{
    TFieldDefsItem column = Col(name, label, width);
    column.Required = true;
    return column;
}

/// Made by the SELECT, and never written.
inline TFieldDefsItem Made(TFieldDefsItem column)
{
    column.ReadOnly = true;
    return column;
}

/// Of new rows, as SQL writes it.
inline TFieldDefsItem WithDefault(TFieldDefsItem column, const char *value)
{
    column.DefaultExpression = QString::fromUtf8(value);
    return column;
}

/// Part of the row, but nothing for people.
inline TFieldDefsItem Unseen(const char *name, const char *value = "")
{
    TFieldDefsItem column = WithDefault(Col(name, ""), value);
    column.ExtOptions.IsSystemField = true;
    return column;
}

/// The numbers from 0 on stand for these texts.
inline TFieldDefsItem OneOf(TFieldDefsItem column, const QStringList &texts)
{
    QStringList values;
    for (int value = 0; value < texts.size(); ++value)
        values += QString::number(value);
    column.EditorOptions = {ekChoice, texts, values};
    column.Alignment = taLeftJustify;
    return column;
}

inline TFieldDefsItem YesNo(const char *name, const char *label)
{
    TFieldDefsItem column = OneOf(Col(name, label), {"Nie", "Tak"});
    column.EditorOptions.EditorProps = ekCheck;
    return column;
}
