#pragma once

#include <QDialog>

#include "framework/data/SqlWork.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "support/TTestUser.h"

/// Rows in memory with the columns of one of the company's tables. Values are written "ilosc=3 cenanet=10.50".
class TTestTable
{
public:
    explicit TTestTable(const char *table, const QStringList &rows = {})
        : FRows(SqlWork->OpenClientDataSet("SELECT * FROM " + TSqlText::Name(table) + " LIMIT 0"))
    {
        for (const QString &row : rows)
            Add(row);
    }

    TClientDataSet &operator*() const { return *FRows; }
    TClientDataSet *operator->() const { return FRows.get(); }

    void Add(const QString &values)
    {
        FRows->Append();
        Set(*FRows, values);
    }
    void Set(const QString &values) { Set(*FRows, values); }
    void Expect(const QString &values) const { Expect(*FRows, values); }

    // For the current row of any dataset
    static void Set(TDataSet &rows, const QString &values)
    {
        if (!rows.IsEditing())
            rows.Edit();
        for (const QString &pair : values.split(' ', Qt::SkipEmptyParts))
            rows[pair.section('=', 0, 0)]->SetValue(pair.section('=', 1));
        rows.Post();
    }
    static void Expect(const TDataSet &rows, const QString &values)
    {
        for (const QString &pair : values.split(' ', Qt::SkipEmptyParts)) {
            const TField *const field = rows[pair.section('=', 0, 0)];
            const QString text =
                field->IsNumeric() ? field->AsDecimal().Trimmed().ToString() : PlainText(field->Value());
            const auto number = field->IsNumeric() ? TDecimal::Parse(pair.section('=', 1)) : std::nullopt;
            EXPECT_TRUE(text == (number ? number->Trimmed().ToString() : pair.section('=', 1)))
                << qPrintable(pair + ", but it is " + text);
        }
    }

private:
    std::unique_ptr<TClientDataSet> FRows;
};

/// The user will be shown a message with that text in it, and presses a button.
inline void ExpectTold(TTestUser &person, const QString &text, const QString &button = "OK")
{
    person.Expect([=](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
        TTestUser::Press(dialog, button);
    });
}
