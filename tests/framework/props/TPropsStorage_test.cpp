#include "framework/props/TPropsStorage.h"

#include "StoredTypes.h"

TEST(TPropsStorage, KeepsChosenPropertiesUnderTheNamesOfTheirComponents)
{
    TTestLayout layout;
    layout.SQL = {"SELECT 1", " FROM t"};
    layout.Zoom = 0.5;
    layout.Options = TTestLayout::loColors | TTestLayout::loSums;
    layout.Style.Bold = true;
    layout.Columns.Add()->Width = 7;
    layout.Columns.Add();
    QLabel label("Szukaj");
    label.setObjectName("Label1");
    QObject nameless;

    TPropsStorage storage;
    EXPECT_EQ(storage.Text(), "");
    for (const char *const property : {"Title", "Zoom", "options", "SQL", "Style", "Columns", "NoSuchProperty"})
        storage.Add(&layout, property);
    storage.Add(&label, "text");
    storage.Add(&nameless, "objectName");
    const QString text = storage.Text();
    EXPECT_EQ(text.toStdString(), "[StoredSection]\r\n"
                                  "Layout1_Title=Towary\r\n"
                                  "Layout1_Zoom=0.5\r\n"
                                  "Layout1_Options=[loColors,loSums]\r\n"
                                  "Layout1_StyleSize=10\r\n"
                                  "Layout1_StyleBold=True\r\n"
                                  "Layout1_Columns.Count=2\r\n"
                                  "Label1_text=Szukaj\r\n"
                                  "\r\n"
                                  "[StoredSection.Layout1_SQL]\r\n"
                                  "Count=2\r\n"
                                  "Item0=SELECT 1\r\n"
                                  "Item1#=' FROM t'\r\n"
                                  "\r\n"
                                  "[StoredSection.Layout1_Columns]\r\n"
                                  "Item0_Width=7\r\n"
                                  "\r\n");

    const QStringList lines = layout.SQL;
    layout.Zoom = 3;
    layout.SQL.clear();
    layout.Options = {};
    layout.Style = {};
    layout.Columns.Clear();
    label.setText("x");
    storage.Load(text);
    EXPECT_EQ(storage.Text(), text);
    EXPECT_EQ(layout.SQL, lines);
    EXPECT_EQ(layout.Columns[0].Width, 7);
}

TEST(TPropsStorage, EveryTextReadsBackExactly)
{
    for (const QString &text : TroublesomeTexts) {
        TTestLayout layout, other;
        TPropsStorage storage, reader;
        for (const char *const property : {"Title", "SQL", "Columns"}) {
            storage.Add(&layout, property);
            reader.Add(&other, property);
        }
        layout.Title = text;
        layout.SQL = {text, "", text};
        layout.Columns.Add()->Value = text;
        reader.Load(QString::fromUtf8(storage.Text().toUtf8()));
        EXPECT_EQ(other.Title, text) << storage.Text().toStdString();
        EXPECT_EQ(other.SQL, layout.SQL) << storage.Text().toStdString();
        EXPECT_EQ(other.Columns[0].Value, QVariant(text)) << storage.Text().toStdString();
    }
}

TEST(TPropsStorage, WhatTheTextLacksOrHasDamagedStaysAsItIs)
{
    TTestLayout layout;
    layout.SQL = {"SELECT 1"};
    layout.Columns.Add();
    TPropsStorage storage;
    for (const char *const property : {"Title", "Height", "Options", "SQL", "Columns"})
        storage.Add(&layout, property);
    storage.Load("[StoredSection]\nLayout1_Height=abc\n layout1_options = [ loSums, loGone loLines ]\n"
                 "Layout2_Title=inny\n[Other]\nLayout1_Title=inny\n");
    EXPECT_EQ(layout.Title, "Towary");
    EXPECT_EQ(layout.Height, 100);
    EXPECT_EQ(layout.Options, TTestLayout::loSums | TTestLayout::loLines);
    EXPECT_EQ(layout.SQL, QStringList("SELECT 1"));
    EXPECT_EQ(layout.Columns.Count(), 1);
}
