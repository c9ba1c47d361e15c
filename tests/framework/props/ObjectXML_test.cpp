#include "framework/props/ObjectXML.h"

#include "StoredTypes.h"

TEST(ObjectXML, WritesElementsByPropertyAndClass)
{
    TTestLayout layout, other;
    layout.Title = "a < b";
    layout.Zoom = 1.5;
    layout.Limit = *TDecimal::Parse(u"12.50");
    layout.Order = TTestLayout::soAscending;
    layout.Options = TTestLayout::loColors | TTestLayout::loSums;
    layout.SQL = {"SELECT a,  b", "", "FROM t"};
    layout.Style.Size = 12;
    layout.Columns.Add()->Value = 2.5;
    layout.Columns.Add();
    const QString xml = ObjectToXML(&layout);
    EXPECT_EQ(xml.toStdString(), R"(<?xml version="1.0"?>
<FORM>
  <TTestLayout>
    <Title>a &amp;lt; b</Title>
    <Zoom>1.5</Zoom>
    <Limit>12.50</Limit>
    <Order>soAscending</Order>
    <Options>loColors,loSums</Options>
    <SQL>&quot;SELECT a,  b&quot;,,&quot;FROM t&quot;</SQL>
    <Style>
      <Size>12</Size>
    </Style>
    <Columns>
      <CollectionItems.>
        <TTestColumn>
          <Value>2.5C</Value>
        </TTestColumn>
        <TTestColumn/>
      </CollectionItems.>
    </Columns>
  </TTestLayout>
</FORM>
)");
    XMLToObject(&other, xml);
    EXPECT_EQ(ObjectToXML(&other), xml);
    EXPECT_EQ(other.Columns.Count(), 2);
}

TEST(ObjectXML, EveryTextReadsBackExactly)
{
    for (const QString &text : TroublesomeTexts) {
        TTestLayout layout, other;
        layout.Title = text;
        layout.SQL = {text, "", text};
        layout.Columns.Add()->Value = text;
        const QString stored = ObjectToXML(&layout);
        XMLToObject(&other, QString::fromUtf8(stored.toUtf8()));
        EXPECT_EQ(other.Title, text) << stored.toStdString();
        EXPECT_EQ(other.SQL, layout.SQL) << stored.toStdString();
        EXPECT_EQ(other.Columns[0].Value, QVariant(text)) << stored.toStdString();
    }
}

TEST(ObjectXML, ATextThatLooksLikeANumberOrADateIsMarked)
{
    const std::pair<const char *, const char *> cases[] = {
        {"12.5C", "$T12.5C"}, {"45000D", "$T45000D"}, {"$Tak", "$T$Tak"}, {"ABC", "ABC"}, {"5", "5"}, {"C", "C"}};
    for (const auto &[text, stored] : cases) {
        TTestLayout layout, other;
        layout.Columns.Add()->Value = QString(text);
        const QString xml = ObjectToXML(&layout);
        EXPECT_TRUE(xml.contains(QStringLiteral("<Value>%1</Value>").arg(stored))) << xml.toStdString();
        XMLToObject(&other, xml);
        EXPECT_EQ(other.Columns[0].Value, QVariant(text));
    }
}

TEST(ObjectXML, ReadsOlderFiles)
{
    TTestLayout layout;
    XMLToObject(&layout, R"(<?xml version="1.0" encoding="iso-8859-1"?>
<FORM><TTestLayout>
<Title>Zestawienie&#xb9;$32i &amp;lt;b&amp;gt;</Title><Gone>1</Gone>
<SQL>"select '&#xf3;'",,x</SQL>
<Columns><CollectionItems.><TTestColumn><Value>45000.5D</Value></TTestColumn></CollectionItems.></Columns>
</TTestLayout></FORM>)");
    EXPECT_EQ(layout.Title, "Zestawienieą  i <b>");
    EXPECT_EQ(layout.SQL, QStringList({"select 'ó'", "", "x"}));
    EXPECT_EQ(layout.Columns[0].Value, QVariant(QDateTime(QDate(2023, 3, 15), QTime(12, 0))));
}

TEST(ObjectXML, LeavesTheObjectAloneWhenTheTextIsNotForIt)
{
    TTestLayout layout;
    XMLToObject(&layout, "<FORM><TOther><Title>x</Title></TOther></FORM>");
    EXPECT_THROW(XMLToObject(&layout, "<FORM><TTestLayout><Title>x</Title>"), EObjectReaderWriterError);
    EXPECT_THROW(XMLToObject(&layout, ""), EObjectReaderWriterError);
    EXPECT_EQ(layout.Title, "Towary");
}
