#include <QRandomGenerator>
#include <QVariantList>

#include <platform/data/EError.h>
#include <platform/data/TClientDataSet.h>
#include <platform/data/TDataSource.h>

namespace {

/// A list on the screen: keeps what it was told of, row by row.
struct TMirror : TDataLink
{
    void ActiveChanged() override { ReadAll(); }
    void DataSetChanged() override { ReadAll(); }
    void RowInserted(int place) override { Rows.insert(place, Read(place)); }
    void RowRemoved(int place) override { Rows.removeAt(place); }
    void RowChanged(int from, int to) override
    {
        Rows.removeAt(from);
        Rows.insert(to, Read(to));
    }
    void DataSetScrolled(int distance) override { Current += distance; }
    void RecordChanged(TField *) override { Rows[DataSet()->RecNo() - 1] = Read(DataSet()->RecNo() - 1); }
    void UpdateData() override
    {
        if (!Typed.isEmpty())
            DataSet()->FieldByName("nazwa")->SetText(std::exchange(Typed, {}));
    }

    QString Read(int place) const
    {
        return DataSet()->DisplayTextAt(place, DataSet()->FieldByName("nazwa")) + u' ' +
               DataSet()->DisplayTextAt(place, DataSet()->FieldByName("ile"));
    }
    QStringList ReadNow() const
    {
        QStringList rows;
        for (int place = 0; Active() && place < DataSet()->RecordCount(); ++place)
            rows += Read(place);
        return rows;
    }
    void ReadAll()
    {
        ++WholeReads;
        Rows = ReadNow();
        Current = Active() ? DataSet()->RecNo() - 1 : -1;
    }

    QStringList Rows;
    QString Typed;
    int Current = -1;
    int WholeReads = 0;
};

struct TStock : TClientDataSet
{
    TStock()
    {
        for (TField *field : std::initializer_list<TField *>{new TStringField, new TIntegerField}) {
            field->SetFieldName(field->DataType() == ftString ? "nazwa" : "ile");
            field->SetDataSet(this);
        }
        CreateDataSet();
    }
};

/// What a busy user does next.
void Work(TClientDataSet &list, int action, QRandomGenerator &chance)
{
    if (action < 30)
        list.MoveBy(chance.bounded(-5, 6));
    else if (action < 37)
        list.Delete();
    else if (action < 50)
        list.UndoLastChange(chance.bounded(2));
    else if (action < 53)
        list.RevertRecord();
    else {
        if (action < 70)
            list.Edit();
        else if (action < 85)
            list.Insert();
        else
            list.Append();
        if (action % 3)
            list.SetFieldValues("nazwa;ile",
                                QVariantList{QString(QChar('a' + chance.bounded(26))), chance.bounded(100)});
        if (action % 7 == 0)
            list.Cancel();
        else if (action % 7 < 6) // or the next step finds it being edited
            list.CheckBrowseMode();
    }
}

} // namespace

TEST(TDataSource, WhatIsShownFollowsTheRowsStepByStep)
{
    // Nobody can think of all the ways in which two windows over the same rows come in each other's way: chance can.
    QRandomGenerator chance(20261226);
    TStock stock;
    TClientDataSet clone;
    clone.CloneCursor(&stock);
    clone.SetIndexFieldNames("nazwa;ile");
    clone.SetFilter("ile > 20");
    clone.SetFiltered(true);
    TDataSource stockSource(nullptr, &stock), cloneSource(nullptr, &clone);
    TMirror mirrors[2];
    mirrors[0].SetDataSource(&stockSource);
    mirrors[1].SetDataSource(&cloneSource);
    mirrors[0].WholeReads = mirrors[1].WholeReads = 0;
    TAggregateField total;
    total.SetExpression("Sum(ile) + 1000 * Count(*)");
    total.SetDataSet(&clone);
    clone.SetAggregatesActive(true);

    for (int step = 0; step < 5000; ++step) {
        TClientDataSet &list = chance.bounded(2) ? static_cast<TClientDataSet &>(stock) : clone;
        const int action = chance.bounded(100);
        try {
            Work(list, action, chance);
        } catch (const EDatabaseError &) {
            list.Cancel(); // the other window has deleted the row being edited
        }
        for (const TMirror &mirror : mirrors) {
            ASSERT_EQ(mirror.Rows, mirror.ReadNow()) << step << " " << action;
            ASSERT_EQ(mirror.Current, mirror.DataSet()->RecNo() - 1) << step << " " << action;
        }
        if (step % 100 == 0) { // read anew, everything stands as it did
            clone.Cancel();
            const QStringList rows = mirrors[1].Rows;
            const QVariant sum = total.Value();
            clone.SetFiltered(false);
            clone.SetFiltered(true);
            ASSERT_EQ(mirrors[1].Rows, rows) << step;
            ASSERT_EQ(total.Value(), sum) << step;
        }
    }
    EXPECT_LT(mirrors[0].WholeReads, 100);
    EXPECT_GT(mirrors[1].Rows.size(), 10);
}

TEST(TDataSource, ControlsWriteWhatWasTypedBeforeTheRowIsLeft)
{
    TStock stock;
    TMirror edit;
    {
        TDataSource source(nullptr, &stock);
        edit.SetDataSource(&source);
        stock.Append();
        edit.Typed = "klej";
        stock.Post();
        EXPECT_EQ(edit.Rows, QStringList{"klej "});
        stock.Edit();
        edit.Typed = "farba";
        stock.First();
        EXPECT_EQ(stock["nazwa"]->AsString(), "farba");

        edit.WholeReads = 0;
        stock.DisableControls();
        stock.Append();
        stock.Close();
        stock.Open();
        EXPECT_EQ(edit.WholeReads, 0);
        stock.EnableControls();
        EXPECT_EQ(edit.WholeReads, 1);
        EXPECT_EQ(edit.Rows, QStringList{"farba "});
        stock.Close();
        EXPECT_TRUE(edit.Rows.isEmpty());
    }
    EXPECT_EQ(edit.DataSet(), nullptr);
}
