#include <QStringEncoder>
#include <QTemporaryDir>
#include <QVariantList>

#include "ReportPages.h"

#include <platform/reports/EReportError.h>
#include <platform/reports/ReportExport.h>

#include <sys/resource.h>

#include <csignal>

namespace {

/// A template whose page holds these bands, on a sheet of 100 × 100 mm without margins.
QByteArray Template(const char *bands, const char *before = "")
{
    return QByteArray("<Report Title='Próba'>") + before +
           "<Page PaperWidth='100' PaperHeight='100' LeftMargin='0' RightMargin='0' TopMargin='0' BottomMargin='0'>" +
           bands + "</Page></Report>";
}

QString Sources()
{
    return QCoreApplication::applicationDirPath() + "/../include/platform/platform/reports/";
}

/// What a text of a template becomes.
QString Printed(TReport &report, const char *text, const char *before = "")
{
    report.LoadFromText(
        Template((QByteArray("<Data Height='10'><Memo Width='100' Height='10'><![CDATA[") + text + "]]></Memo></Data>")
                     .constData(),
                 before));
    report.Prepare();
    return PageText(*report.Pages(), 0);
}

QString ErrorOf(const std::function<void()> &work)
{
    try {
        work();
    } catch (const EError &error) {
        return error.Message();
    }
    return QStringLiteral("(nic)");
}

} // namespace

TEST(TReport, APriceListOutlivesItsDataAndItsTemplate)
{
    const QString folder = Sources() + "example/";
    auto report = std::make_unique<TReport>();
    report->LoadFromFile(folder + "Cennik.fr3");
    report->OnFindFile = [&folder](const QString &name) { return folder + QFileInfo(name).fileName(); };
    report->OnGetValue = [](const QString &name, QVariant &value) {
        if (name == "V_NazwaFirmy")
            value = "Fabryka Stolarki Sosna";
    };

    TRows goods({{"grupa", ftString},
                 {"symbol", ftString},
                 {"nazwa", ftString},
                 {"jm", ftString},
                 {"cena", ftFMTBcd},
                 {"vat", ftString},
                 {"ean", ftString}});
    for (int i = 0; i < 30; ++i)
        goods.Add({i < 19 ? "Drzwi" : "Okna", QString("T%1").arg(i), QString("Wyrób nr %1").arg(i), "szt.",
                   QVariant::fromValue(TDecimal::FromUnits(10000 + i, 2)), "23%",
                   i % 2 ? "5901234123457" : "96385074"});
    TDBReportDataSet data("frDBCennik", &goods);
    report->AddDataSet(&data);
    goods.SetRecNo(7);
    report->Prepare();
    EXPECT_EQ(goods.RecNo(), 7) << "who looks at the rows stands where he stood";

    // Whatever happens to all this, the pages are there until somebody has printed them.
    const std::shared_ptr<TPreparedPages> pages = report->Pages();
    report.reset();
    goods.Close();

    EXPECT_EQ(pages->Problems, QStringList());
    ASSERT_EQ(pages->PageCount(), 2);
    const QString first = PageText(*pages, 0), second = PageText(*pages, 1);
    EXPECT_TRUE(first.startsWith("Cennik\nFabryka Stolarki Sosna · ceny netto w PLN")) << first.toStdString();
    EXPECT_TRUE(first.contains("T0|Wyrób nr 0|szt.|23%|100,00")) << first.toStdString();
    EXPECT_TRUE(first.endsWith("Fabryka Stolarki Sosna|Strona 1 z 2"));
    EXPECT_TRUE(second.startsWith("Drzwi\nSymbol|Nazwa|J.m.|VAT|Cena|Kod kreskowy")) << second.toStdString();
    EXPECT_TRUE(second.contains("Pozycji: 19, średnia cena 100,09 PLN\nOkna\n")) << second.toStdString();

    const QTemporaryDir folderOfPdf;
    ExportPdf(*pages, folderOfPdf.filePath("cennik.pdf"));
    EXPECT_GT(QFileInfo(folderOfPdf.filePath("cennik.pdf")).size(), 20000);
}

TEST(TReport, TheReferenceForAuthorsNamesEverything)
{
    QFile file(Sources() + "README.md");
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString reference = QString::fromUtf8(file.readAll());
    for (const QMetaObject *type :
         {&TReport::staticMetaObject, &TReportVariable::staticMetaObject, &TReportPage::staticMetaObject,
          &TReportBand::staticMetaObject, &TReportView::staticMetaObject, &TMemoView::staticMetaObject,
          &TTextLook::staticMetaObject, &TLookCondition::staticMetaObject, &TLineView::staticMetaObject,
          &TPictureView::staticMetaObject, &TBarcodeView::staticMetaObject, &TChartView::staticMetaObject,
          &TChartSeries::staticMetaObject}) {
        for (int i = 0; i < type->propertyCount(); ++i) {
            const QString name = type->property(i).name();
            EXPECT_TRUE(name == "objectName" || reference.contains(QRegularExpression("\\b" + name + "\\b")))
                << type->className() << "." << name.toStdString();
        }
        for (int i = type->enumeratorOffset(); i < type->enumeratorCount(); ++i)
            for (int key = 0; key < type->enumerator(i).keyCount(); ++key)
                EXPECT_TRUE(reference.contains(type->enumerator(i).key(key)) || type->enumerator(i).isFlag())
                    << type->className() << "." << type->enumerator(i).key(key);
    }
}

TEST(TReport, RowsTakeTheirHeadingsAndTotalsAlongToTheNextPage)
{
    // Nine lines fit on a page. The total would stand alone on a page of its own.
    TRows rows({{"kwota", ftFMTBcd}});
    for (int i = 1; i <= 14; ++i)
        rows.Add({i});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <DataHeader Height='10' Repeat='yes'><Memo Width='50' Height='10'>Kwota</Memo></DataHeader>
        <Data Name='MasterData1' DataSet='ds' Height='10'><Memo Width='50' Height='10'>[ds."kwota"]</Memo></Data>
        <DataFooter Height='10'><Memo Width='50' Height='10'>Razem [SUM(&lt;ds."kwota">)]</Memo></DataFooter>
        <ColumnFooter Height='10'>
          <Memo Width='50' Height='10'>folio [SUM(&lt;ds."kwota">,MasterData1,1)]</Memo>
          <Memo Left='50' Width='50' Height='10'>narastająco [SUM(&lt;ds."kwota">,MasterData1,2)]</Memo>
        </ColumnFooter>)"));
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()),
              (QStringList{"Kwota\n1\n2\n3\n4\n5\n6\n7\n8\nfolio 36|narastająco 36",
                           "Kwota\n9\n10\n11\n12\n13\n14\nRazem 105\nfolio 69|narastająco 105"}));

    // Two rows more, and the last one moves together with the total.
    rows.Add({15});
    rows.Add({16});
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()).constLast(), "Kwota\n16\nRazem 136\nfolio 16|narastająco 136");
}

TEST(TReport, SignaturesNeverStandAlone)
{
    TRows rows({{"kwota", ftInteger}});
    for (int i = 1; i <= 9; ++i)
        rows.Add({i});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <Data DataSet='ds' Height='10'><Memo Width='50' Height='10'>[ds."kwota"]</Memo></Data>
        <Data Rows='1' Height='5'><Memo Width='50' Height='5'>Uwagi</Memo></Data>
        <ReportSummary Height='10' AtBottom='yes'><Memo Width='50' Height='10'>Podpis</Memo></ReportSummary>)"));
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()), (QStringList{"1\n2\n3\n4\n5\n6\n7\n8", "9\nUwagi\nPodpis"}));
}

TEST(TReport, AGroupStaysTogetherWhenItFitsOnAPage)
{
    TRows rows({{"grupa", ftString}, {"n", ftInteger}});
    for (int i = 0; i < 12; ++i)
        rows.Add({i < 5 ? "A" : "B", i});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <GroupHeader Condition='ds."grupa"' Height='10' KeepTogether='yes'><Memo Width='50' Height='10'>[ds."grupa"]</Memo></GroupHeader>
        <Data DataSet='ds' Height='10'><Memo Width='50' Height='10'>[LINE]/[LINE#]</Memo></Data>
        <GroupFooter Height='10'><Memo Width='50' Height='10'>[ds."grupa"]: [COUNT(&lt;ds."n">)]</Memo></GroupFooter>)"));
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()),
              (QStringList{"A\n1/1\n2/2\n3/3\n4/4\n5/5\nA: 5", "B\n1/6\n2/7\n3/8\n4/9\n5/10\n6/11\n7/12\nB: 7"}));
}

TEST(TReport, AGroupLongerThanAPageBeginsWhereItStands)
{
    TRows rows({{"grupa", ftString}});
    for (int i = 0; i < 15; ++i)
        rows.Add({i < 3 ? "A" : i < 12 ? "B" : "C"});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <GroupHeader Condition='ds."grupa"' Height='10' KeepTogether='yes' Repeat='yes'><Memo Width='50' Height='10'>[ds."grupa"]</Memo></GroupHeader>
        <Data Name='D' DataSet='ds' Height='10'><Memo Width='50' Height='10'>[LINE#]</Memo></Data>
        <GroupFooter Height='10'><Memo Width='50' Height='10'>[COUNT(D)]</Memo></GroupFooter>
        <ColumnFooter Height='10'><Memo Width='50' Height='10'>=[COUNT(D)]</Memo></ColumnFooter>)"));
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()),
              (QStringList{"A\n1\n2\n3\n3\nB\n4\n5\n6\n=6", "B\n7\n8\n9\n10\n11\n12\n9\n=6", "C\n13\n14\n15\n3\n=3"}));
}

TEST(TReport, AShortTableStaysTogether)
{
    TRows rows({{"n", ftInteger}}, {{1}, {2}, {3}, {4}, {5}, {6}, {7}}), rates({{"vat", ftInteger}}, {{8}, {23}});
    TDBReportDataSet data("ds", &rows), vat("vat", &rates);
    TReport report;
    report.AddDataSet(&data);
    report.AddDataSet(&vat);
    report.LoadFromText(Template(R"(
        <Data DataSet='ds' Height='10'><Memo Width='50' Height='10'>[ds."n"]</Memo></Data>
        <DataHeader Height='10' KeepTogether='yes'><Memo Width='50' Height='10'>VAT</Memo></DataHeader>
        <Data DataSet='vat' Height='10'><Memo Width='50' Height='10'>[vat."vat"]</Memo></Data>
        <DataFooter Height='10'><Memo Width='50' Height='10'>[SUM(vat."vat")]</Memo></DataFooter>)"));
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()), (QStringList{"1\n2\n3\n4\n5\n6\n7", "VAT\n8\n23\n31"}));
}

TEST(TReport, WhatIsCarriedOverIsTheSameOnBothPages)
{
    TRows rows({{"n", ftInteger}});
    for (int i = 1; i <= 20; ++i)
        rows.Add({i});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <PageHeader Height='10'><Memo Width='50' Height='10'>[SUM(ds."n", D, 2)]</Memo></PageHeader>
        <Data Name='D' DataSet='ds' Height='10'/>
        <PageFooter Height='10'><Memo Width='50' Height='10'>[SUM(ds."n", D, 2)]</Memo></PageFooter>)"));
    report.Prepare();
    QString carried = "0";
    for (const QString &page : PageTexts(*report.Pages())) {
        EXPECT_EQ(page.section('\n', 0, 0), carried);
        carried = page.section('\n', -1);
    }
    EXPECT_EQ(carried, "210");
}

TEST(TReport, APageAddsUpItsOwnRowsHoweverItWasBroken)
{
    TRows rows({{"n", ftInteger}, {"opis", ftString}});
    for (int i = 1; i <= 60; ++i)
        rows.Add({i, i % 7 == 0 ? QString("długi opis ").repeated(i / 2) : QString()});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    for (const char *keep : {"no", "yes"})
        for (const char *group : {"1", "Floor(ds.&quot;n&quot; / 4)", "Floor(ds.&quot;n&quot; / 25)"}) {
            report.LoadFromText(Template(qUtf8Printable(QStringLiteral(R"(
                <GroupHeader Condition='%1' KeepTogether='%2' Height='9'/>
                <DataHeader Height='6' Repeat='yes'/>
                <Data DataSet='ds' Height='7'>
                  <Memo Width='20' Height='7'>[ds."n"]</Memo>
                  <Memo Left='20' Width='60' Height='7' WordWrap='yes' Grow='yes'>[ds."opis"]</Memo>
                </Data>
                <GroupFooter Height='8'/>
                <ColumnFooter Height='8'><Memo Width='40' Height='8'>=[SUM(ds."n")]</Memo></ColumnFooter>)")
                                                            .arg(group, keep))));
            report.Prepare();
            int all = 0;
            for (const QString &page : PageTexts(*report.Pages())) {
                int sum = 0;
                for (const QString &line : page.split(u'\n'))
                    sum += line.section(u'|', 0, 0).toInt();
                EXPECT_TRUE(page.endsWith(QStringLiteral("=%1").arg(sum))) << group << keep << page.toStdString();
                all += sum;
            }
            EXPECT_EQ(all, 60 * 61 / 2);
        }
}

TEST(TReport, DetailsFollowTheirMaster)
{
    TRows orders({{"id", ftInteger}, {"nr", ftString}}, {{1, "ZM/1"}, {2, "ZM/2"}, {3, "ZM/3"}});
    TRows lines({{"id", ftInteger}, {"towar", ftString}}, {{3, "klamka"}, {1, "drzwi"}, {3, "zawias"}, {1, "próg"}});
    TRows notes({{"uwaga", ftString}}, {{""}});
    TDBReportDataSet ng("frDBNg", &orders), po("frDBPo", &lines), extra("frDBUwagi", &notes);
    // Rows may also be brought while the report runs.
    const auto refill = [&] {
        notes.EmptyDataSet();
        if (orders["id"]->AsInteger() == 2)
            notes.Add({"pilne"});
    };
    ng.OnFirst = ng.OnNext = refill;
    TReport report;
    for (TReportDataSet *dataSet : {&ng, &po, &extra})
        report.AddDataSet(dataSet);
    report.LoadFromText(Template(R"(
        <Data DataSet='frDBNg' Height='5'><Memo Width='50' Height='5'>[frDBNg."nr"]</Memo>
          <DataHeader Height='5'><Memo Left='10' Width='40' Height='5'>Towary</Memo></DataHeader>
          <Data DataSet='frDBPo' Link='id=frDBNg.id' Height='5'><Memo Left='10' Width='40' Height='5'>[frDBPo."towar"]</Memo></Data>
          <Data DataSet='frDBUwagi' Height='5'><Memo Left='10' Width='40' Height='5'>[frDBUwagi."uwaga"]</Memo></Data>
        </Data>)"));
    report.Prepare();
    EXPECT_EQ(PageText(*report.Pages(), 0), "ZM/1\nTowary\ndrzwi\npróg\nZM/2\npilne\nZM/3\nTowary\nklamka\nzawias");
}

TEST(TReport, TextsAreFilledIn)
{
    TRows rows({{"cena", ftFMTBcd}, {"data", ftDate}}, {{Money("1234.5"), QDate(2026, 12, 26)}});
    rows["cena"]->SetDisplayFormat("#,##0.00 zł");
    TDBReportDataSet data("ds", &rows);
    data.MoveTo(0);
    TReport report;
    report.AddDataSet(&data);
    report.AddFunction("function Get_Slownie(aCurrency: Currency): String");
    report.OnUserFunction = [](const QString &name, const QVariantList &arguments) -> QVariant {
        return name + " " + arguments.value(0).value<TDecimal>().ToString();
    };
    report.OnGetValue = [](const QString &name, QVariant &value) {
        if (name == "V_Pusta")
            value = QString();
        else if (name == "V_Liczba")
            value = 7;
    };
    const char *const variables =
        "<Variable Name='V_Waluta' Default='PLN'/><Variable Name='V_Razy2' Value='V_Liczba*2'/>";
    const struct
    {
        const char *Text, *Result;
    } cases[] = {
        {R"(Cena [ds."cena"])", "Cena 1 234,50 zł"},
        {R"([<ds."cena"> * 2])", "2469"},
        {R"([Format(ds."cena", '0.0')] z [Format(<ds."data">, 'd mmmm yyyy')])", "1234,5 z 26 grudnia 2026"},
        {"[V_Liczba] [V_Razy2] [V_Waluta] [V_Pusta].", "7 14 PLN ."},
        {"[IIF(<V_Liczba> < 10, 'mało', 'dużo [i więcej]')]", "mało"},
        {"[Get_Slownie(2.50)]", "Get_Slownie 2.50"},
        {"Strona [Page] z [TotalPages]", "Strona 1 z 1"},
        {"Zwykły [ ] nawias [", "Zwykły [ ] nawias ["},
        {"[V_Nieznana] i [V_Nieznana] i [ds.\"brak\"]", "[V_Nieznana] i [V_Nieznana] i [ds.brak]"},
    };
    for (const auto &[text, result] : cases)
        EXPECT_EQ(Printed(report, text, variables), result) << text;
    EXPECT_EQ(report.Pages()->Problems, (QStringList{"Nikt nie zna nazwy V_Nieznana, o którą pyta szablon.",
                                                     "Zestaw danych ds nie ma pola brak."}));
}

TEST(TReport, AnUnreadableTemplateSaysWhereAndLeavesTheOldOne)
{
    TReport report;
    report.LoadFromText(Template("<Data Height='10'><Memo Name='M1' Width='10' Height='5'>dobry</Memo></Data>"));
    const struct
    {
        QByteArray Xml;
        const char *Message;
    } cases[] = {
        {"to nie XML", "wiersz 1"},
        {"<Raport/>", "To nie jest szablon wydruku."},
        {Template("<Data>\n<Mem/></Data>"), "wiersz 2: Element Mem nie może stać w tym miejscu."},
        {Template("<Data Wysokość='3'/>"), "Element Data nie ma właściwości Wysokość."},
        {Template("<Data Height='dużo'/>"), "Właściwość Height nie może mieć wartości „dużo”."},
        {Template("<Data><Memo HAlign='Środek'/></Data>"), "HAlign"},
        {Template("<Data><Memo Style='Brak'/></Data>"), "Nie ma stylu Brak."},
        {Template("<Data>"), "wiersz 1"},
    };
    for (const auto &[xml, message] : cases)
        EXPECT_TRUE(ErrorOf([&] { report.LoadFromText(xml); }).contains(message))
            << ErrorOf([&] { report.LoadFromText(xml); }).toStdString();
    EXPECT_TRUE(ErrorOf([&] { report.LoadFromFile("/nie/ma.fr3"); }).contains("/nie/ma.fr3"));
    EXPECT_TRUE(report.Find<TMemoView>("M1"));

    report.LoadFromText(Template("<Data Height='5'><Memo Width='9' Height='5'>[1 + ]</Memo></Data>"));
    EXPECT_TRUE(ErrorOf([&] { report.Prepare(); }).contains("Błędne wyrażenie w szablonie wydruku: 1 +"));
}

TEST(TReport, WhatDoesNotFitIsNotLost)
{
    TReport report;
    QStringList words;
    for (int i = 0; i < 1500; ++i)
        words += QString::number(i);
    report.OnGetValue = [&words](const QString &, QVariant &value) { value = words.join(u' '); };
    report.LoadFromText(
        Template("<Data Height='5'><Memo Width='100' Height='5' WordWrap='yes' Grow='yes'>[V_Opis]</Memo></Data>"));
    report.Prepare();
    EXPECT_GT(report.Pages()->PageCount(), 1);
    EXPECT_EQ(PageTexts(*report.Pages()).join(u' ').split(u' ', Qt::SkipEmptyParts), words);

    // Columns that reach beyond the sheet make everything smaller.
    report.LoadFromText(Template("<Data Height='5'><Memo Left='150' Width='50' Height='5'>ostatnia</Memo></Data>"));
    report.Prepare();
    const TPreparedPage page = report.Pages()->Page(0);
    EXPECT_NEAR(page.Items.at(0).Right() * page.Scale, page.Width, 1);

    report.LoadFromText("<Report><Page LeftMargin='110' RightMargin='100'><Data Height='5'/></Page></Report>");
    EXPECT_TRUE(ErrorOf([&] { report.Prepare(); }).contains("nie zostawiają miejsca na treść"));
}

TEST(TReport, AnEmptyListSaysSo)
{
    TRows rows({{"a", ftString}});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <DataHeader Height='5'><Memo Width='50' Height='5'>Nazwa</Memo></DataHeader>
        <Data DataSet='ds' Height='5'><Memo Width='50' Height='5'>[ds."a"]</Memo></Data>
        <NoData Height='5'><Memo Width='50' Height='5'>Brak towarów</Memo></NoData>
        <DataFooter Height='5'><Memo Width='50' Height='5'>Razem [COUNT(&lt;ds."a">)]</Memo></DataFooter>)"));
    report.Prepare();
    EXPECT_EQ(PageText(*report.Pages(), 0), "Nazwa\nBrak towarów\nRazem 0");
}

TEST(TReport, ConditionsStylesAndOwnAttributesMakeTheLook)
{
    TRows rows({{"saldo", ftFMTBcd}}, {{Money("5")}, {Money("-5")}});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <Data DataSet='ds' Height='5'><Memo Width='50' Height='5' Style='Kwota' FontSize='9'>[ds."saldo"]
          <When Test='ds.saldo &lt; 0' TextColor='red' Bold='yes'/></Memo></Data>)",
                                 "<Style Name='Kwota' TextColor='green'/>" // as of a part that is included
                                 "<Style Name='Kwota' FontSize='7' Italic='yes'/>"));
    report.Prepare();
    const std::vector<TPageItem> items = report.Pages()->Page(0).Items;
    const TPrintedLook plain = report.Pages()->Look(items.at(0).Look), owing = report.Pages()->Look(items.at(1).Look);
    EXPECT_TRUE(plain.Italic && owing.Italic);
    EXPECT_EQ(plain.FontSize, 9);
    EXPECT_EQ(plain.TextColor, QColor(Qt::black));
    EXPECT_EQ(owing.TextColor, QColor(Qt::red));
    EXPECT_TRUE(owing.Bold && !plain.Bold);
}

TEST(TReport, SubreportsAndChartsBelongToTheirBand)
{
    TRows rates({{"stawka", ftInteger}, {"kwota", ftInteger}}, {{23, 100}, {8, 50}, {5, 10}});
    TDBReportDataSet data("frDBVat", &rates);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <Data Height='20'>
          <Memo Width='30' Height='5'>Podatek</Memo>
          <Subreport Left='40' Width='60' Height='5'>
            <Data DataSet='frDBVat' Height='10'><Memo Width='20' Height='5'>[frDBVat."stawka"]%</Memo></Data>
          </Subreport>
          <Chart Top='6' Width='40' Height='12' DataSet='frDBVat' Category='frDBVat.stawka'><Series Value='frDBVat.kwota'/></Chart>
        </Data>
        <ReportSummary Height='5'><Memo Width='50' Height='5'>Koniec</Memo></ReportSummary>)"));
    report.Prepare();
    EXPECT_EQ(report.Pages()->Problems, QStringList());
    EXPECT_EQ(PageText(*report.Pages(), 0), "Podatek|23%\n8%\n5%\nKoniec");
    const std::vector<TPageItem> items = report.Pages()->Page(0).Items;
    EXPECT_NEAR(items.back().Y, 32 * ReportMm, 0.1); // three rows, and the free space that the band had below all
    EXPECT_TRUE(std::any_of(items.begin(), items.end(),
                            [](const TPageItem &item) { return item.Kind == TPageItem::TKind::Drawing; }));
}

TEST(TReport, ChartsShowDataAsItStands)
{
    TRows rows({{"nazwa", ftString}}, {{"<i>A</i>"}});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(Template(R"(
        <Data Height='70'>
          <Chart Width='90' Height='60' DataSet='ds' Category='ds.nazwa'><Series Value='1'/></Chart>
        </Data>)"));
    report.Prepare();
    const QByteArray recorded = QStringEncoder(QStringEncoder::Utf16BE)(u"<i>A</i>");
    EXPECT_TRUE(report.Pages()->Page(0).Items.back().Drawing.contains(recorded));
}

TEST(TReport, LabelsStandSideBySide)
{
    TRows rows({{"n", ftInteger}}, {{1}, {2}, {3}, {4}, {5}});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(
        Template("<Data DataSet='ds' Columns='2' Height='40'><Memo Width='40' Height='10'>[ds.\"n\"]</Memo></Data>"));
    report.Prepare();
    EXPECT_EQ(PageTexts(*report.Pages()), (QStringList{"1|2\n3|4", "5"}));
}

TEST(TReport, ScriptsReachTheReportAndNothingElse)
{
    TReport report;
    report.AddFunction("Kurs");
    report.OnUserFunction = [](const QString &, const QVariantList &) -> QVariant {
        throw EReportError("Nie ma kursu waluty.");
    };
    report.OnGetValue = [](const QString &, QVariant &value) { value = 5; };
    const char *const script = R"(<Script><![CDATA[
        function Podwojone(x) { return 2 * x; }
        function Czerwony(pole) { pole.TextColor = 'red'; pole.Width = 20; pole.Text = 'nowy [V_A] ' + report.Value('V_B'); }
        function Świat() {
            return ['require', 'XMLHttpRequest', 'Qt', 'console', 'process'].filter(name => name in this).join() +
                   typeof report.deleteLater + typeof report.parent;
        }
        function Wieczna() { while (true); }
        function Waluta() { return Kurs('EUR'); }
        function Ostrożna() { try { return Kurs('EUR'); } catch (error) { return 'brak kursu'; } }
    ]]></Script>)";
    EXPECT_EQ(Printed(report, "[Podwojone(V_A)] [Świat()]", script), "10 undefinedundefined");

    report.LoadFromText(
        Template("<Data Height='5'><Memo Width='50' Height='5' BeforePrint='Czerwony'>stary</Memo></Data>", script));
    report.Prepare();
    const TPageItem item = report.Pages()->Page(0).Items.at(0);
    EXPECT_EQ(item.Text, "nowy 5 5");
    EXPECT_EQ(report.Pages()->Look(item.Look).TextColor, QColor(Qt::red));
    EXPECT_NEAR(item.Width, 20 * ReportMm, 0.01);

    // Each row begins with what the template says.
    TRows rows({{"n", ftInteger}}, {{1}, {2}, {3}});
    TDBReportDataSet data("ds", &rows);
    report.AddDataSet(&data);
    report.LoadFromText(Template(
        "<Data DataSet='ds' Height='5'><Memo Width='50' Height='5' BeforePrint='Drugi'>[ds.\"n\"]</Memo></Data>",
        "<Script>function Drugi(pole) { if (report.Value('ds', 'n') == 2) { pole.Text += '!'; pole.Color = 'red'; } }"
        "</Script>"));
    report.Prepare();
    EXPECT_EQ(PageText(*report.Pages(), 0), "1\n2!\n3");
    EXPECT_FALSE(report.Pages()->Look(report.Pages()->Page(0).Items.at(2).Look).Color.isValid());

    report.ScriptMilliseconds = 100;
    EXPECT_TRUE(ErrorOf([&] { Printed(report, "[Wieczna()]", script); }).contains("został przerwany"));
    EXPECT_EQ(ErrorOf([&] { Printed(report, "[Waluta()]", script); }), "Nie ma kursu waluty.");
    EXPECT_EQ(Printed(report, "[Ostrożna()]", script), "brak kursu");
}

TEST(TReport, ATemplateThatCannotEndIsStoppedAndNamed)
{
    const auto memo = [](const QByteArray &text, const QByteArray &before = {}, const QByteArray &more = {}) {
        return Template("<Data Height='5' " + more + "><Memo Width='50' Height='5'>" + text + "</Memo></Data>", before);
    };
    const auto script = [&](const QByteArray &text, const QByteArray &code, const QByteArray &more = {}) {
        return memo(text, "<Script><![CDATA[" + code + "]]></Script>", more);
    };
    QByteArray chain;
    for (int i = 0; i < 5000; ++i)
        chain += QString("<Variable Name='V%1' Value='V%2'/>").arg(i).arg(i + 1).toUtf8();
    const int deep = 100000;
    const std::pair<QByteArray, const char *> cases[] = {
        {memo("[A]", "<Variable Name='A' Value='A + 1'/>"), "Zmienna A jest zdefiniowana przez samą siebie"},
        {memo("[A]", "<Variable Name='A' Value='B'/><Variable Name='B' Value='A'/>"), "przez samą siebie"},
        {memo("[A]", "<Variable Name='A' Value='F()'/><Script>function F() { return report.Value('A'); }</Script>"),
         "przez samą siebie"},
        {memo("[V0]", chain), "zbyt głęboko"},
        {memo('[' + QByteArray(deep, '(') + '1' + QByteArray(deep, ')') + ']'), "zbyt głęboko"},
        {memo("[Line" + QByteArray("+Line").repeated(deep) + ']'), "zbyt długie"},
        {Template(QByteArray("<Data>").repeated(deep) + QByteArray("</Data>").repeated(deep)), "zbyt głęboko"},
        {Template("<Data Height='nan'/>"), "Height nie może mieć wartości „nan”"},
        {Template("<Data Height='1e30'/>"), "Height nie może"},
        {Template("<Data><Memo FontSize='inf'/></Data>"), "FontSize nie może"},
        {script("", "function F(band) { band.Height = 0 / 0; }", "BeforePrint='F'"), "Height nie może"},
        {Template("<DataHeader Height='60' Repeat='yes'/><DataHeader Height='40' Repeat='yes'/><Data Height='50'/>"),
         "nie zostawiają jej miejsca"},
        {script("[F()]", "function F() { throw 'Brak ceny'; }"), ": Brak ceny"},
        {script("", "function F() { throw null; }", "BeforePrint='F'"), ": null"},
        {script("[X]", "throw 'Na początku';"), ": Na początku"},
        {script("[F()]", "function F() {\n nikt(); }"), "wiersz 2: ReferenceError"},
        {script("[X]", "\nfunction ("), "wiersz 2: SyntaxError"},
        {script("[X]", "report.Value('Y'); throw 'Dalej';"), ": Dalej"},
        {script("[F()]", "function F() { return 1 + F(); }"), "RangeError"},
        {script("[X]", "Object.defineProperty(this, 'X', { get() { for (;;); } });"), "przerwany"},
        {script("[X()]", "Object.defineProperty(this, 'X', { get() { for (;;); } });"), "przerwany"},
        {script("[F()]", "function F() { return { get toString() { for (;;); } }; }"), "przerwany"},
        {script("[F()]", "function F() { throw { toString() { for (;;); } }; }"), "przerwany"},
    };
    const QTemporaryDir folder;
    for (const auto &[xml, message] : cases) {
        QFile file(folder.filePath("Zly.fr3"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(xml) && file.flush());
        TReport report;
        if (QByteArray(message) == "przerwany")
            report.ScriptMilliseconds = 100;
        const QString error = ErrorOf([&] {
            report.LoadFromFile(file.fileName());
            report.Prepare();
        });
        EXPECT_TRUE(error.contains("Zly.fr3") && error.contains(message)) << xml.left(200).toStdString() << '\n'
                                                                          << error.toStdString();
    }
}

TEST(TReport, PrintingCanBeCancelledAndADiskCanBeFull)
{
    TRows rows({{"n", ftInteger}});
    for (int i = 0; i < 3000; ++i)
        rows.Add({i});
    TDBReportDataSet data("ds", &rows);
    TReport report;
    report.AddDataSet(&data);
    report.LoadFromText(
        Template("<Data DataSet='ds' Height='10'><Memo Width='40' Height='10'>[ds.\"n\"]</Memo></Data>"));
    report.OnProgress = [](int) { return false; };
    EXPECT_THROW(report.Prepare(), EAbort);
    EXPECT_EQ(report.Pages()->PageCount(), 1);
    report.OnProgress = nullptr;

    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit small{10000, limit.rlim_max};
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    const QString error = ErrorOf([&] { report.Prepare(); });
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_TRUE(error.contains("Być może brakuje miejsca na dysku.")) << error.toStdString();

    report.Prepare();
    EXPECT_EQ(report.Pages()->PageCount(), 300);
}
