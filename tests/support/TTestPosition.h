#pragma once

#include "documents/values/C_PositionFields.h"
#include "support/Decimals.h"
#include "support/TRows.h"

/// A new position of an invoice at 23 % VAT, in memory. It calculates after every change, as that of an editor does.
class TTestPosition : public TClientDataSet
{
public:
    TTestPosition()
    {
        Add(ftString, "idntowr TowrSymb");
        Add(ftInteger, "rodzaj Rodzaj_Przeliczenia idnvat idncennik");
        Add(ftFMTBcd, "ilosc wspolplatnosc rabat cenanet CCenaNetPL CenaNetWalzRab wartnet wartnetWal wartvat wartbrt "
                      "wartbrtWal cenabrt CWartRabat kurs koszt_nabycia wartclo oplata_produktowa");
        CreateDataSet();
        Append();
        Set("rodzaj=1 idnvat=15 kurs=1");
    }

    void CalculateOnChange()
    {
        for (TField *const field : Fields())
            field->OnChange = [this](TField *) { RecalcPositionFields(TPositionFields::Full(*this), false, false); };
    }

    // Both take "ilosc=3 cenanet=10.50".
    void Set(const QString &values)
    {
        for (const QString &pair : values.split(' ', Qt::SkipEmptyParts))
            FieldByName(pair.section('=', 0, 0))->SetValue(QVariant::fromValue(::D(pair.section('=', 1))));
    }
    void Expect(const QString &values) const
    {
        for (const QString &pair : values.split(' ', Qt::SkipEmptyParts)) {
            const TDecimal value = FieldByName(pair.section('=', 0, 0))->AsDecimal();
            EXPECT_TRUE(value == ::D(pair.section('=', 1))) << qPrintable(pair + ", but it is " + value.ToString());
        }
    }

private:
    void Add(TFieldType type, const QString &names)
    {
        for (const QString &name : names.split(' ')) {
            auto *const field = new TField(type, this);
            field->SetFieldName(name);
            field->SetSize(type == ftFMTBcd ? 6 : 0);
            field->SetDataSet(this);
        }
    }
};
