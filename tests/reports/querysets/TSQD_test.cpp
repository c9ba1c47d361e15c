#include <QTemporaryDir>

#include "reports/querysets/TSQD.h"

#include "framework/data/SqlWork.h"
#include "framework/filters/TEFilters.h"
#include "reports/querysets/TSqdbExecutorPresenter.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

namespace {

void Write(const QString &name, const QByteArray &text)
{
    QFile file(name);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(text);
}

} // namespace

TEST(TSQD, AsksReadsAndCleansUp)
{
    TTestLogin login;
    const QTemporaryDir folder;
    TSQD query;
    query.Properties.Title = "Sprzedaż";
    query.Properties.SQLInit = {"CREATE TEMPORARY TABLE t_sqd (kto TEXT, rok INT, ile DECIMAL(9,2));",
                                "INSERT INTO t_sqd VALUES ('Ewa', 2025, 1.5), ('Jan', 2026, 2), ('Ewa', 2026, #ile#)"};
    query.Properties.SQL = {"SELECT * FROM t_sqd WHERE ile > :od"};
    query.Properties.SQLFinal = {"DROP TEMPORARY TABLE t_sqd"};
    query.ParamsHash.Add()->Name = "ile"; // ":od" is found in the query
    query.ParamsHash[0].DisplayLabel = "Ile:";
    query.SaveToFile(folder.filePath("a.SQD"));

    TSqdbExecutorPresenter saved(folder.filePath("a.SQD"));
    TTestUser user;
    const auto answer = [&](const char *button) {
        user.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Ile:"));
            TTestUser::Type(dialog, "1");
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Type(dialog, "4");
            TTestUser::Press(dialog, button);
        });
    };
    answer("Anuluj");
    saved.Shell.Reopen();
    EXPECT_FALSE(saved.Shell.IsActive());
    for (int time = 0; time < 2; ++time) { // the table of the first time is gone
        answer("OK");
        saved.Shell.RunAgain();
        EXPECT_EQ(saved.Rows.RecordCount(), 3);
    }
}

TEST(TSQD, OlderFilesKeepTheirPolishLetters)
{
    const QTemporaryDir folder;
    const QString name = folder.filePath("a.SQD");
    Write(name, "<?xml version=\"1.0\" encoding=\"iso-8859-1\"?>\r\n<FORM><TSQD><Properties>"
                "<Title>&#x8c;ruby i k&#xb9;towniki</Title><SQL>\"SELECT 1\"</SQL></Properties></TSQD></FORM>");
    TSQD query;
    query.LoadFromFile(name);
    EXPECT_EQ(query.Properties.Title, "Śruby i kątowniki");
    Write(name, "<FORM><TSQD><Prop");
    EXPECT_THROW(query.LoadFromFile(name), EError);
    EXPECT_EQ(query.Properties.Title, "Śruby i kątowniki");
}

TEST(TSQD, FiltersComeFromTheFile)
{
    TTestLogin login;
    const QTemporaryDir folder;
    const QString name = folder.filePath("a.SQD");
    Write(name, R"(<?xml version="1.0" encoding="iso-8859-1"?>
<FORM><TSQD>
<Properties><Title>Towary</Title><SQL>"SELECT symbol, #rok# rok FROM TowrNg t"</SQL></Properties>
<ParamsHash><CollectionItems.>
<TSQBParamPersist><Name>rok</Name><FilterName>Rok</FilterName></TSQBParamPersist>
</CollectionItems.></ParamsHash>
<FilterConteners><Filters><CollectionItems.>
<TFilterItem><Active>True</Active><ValueDown>BL</ValueDown><FieldName>symbol</FieldName><AliasName>t</AliasName>
<DisplayLabel>Symbol</DisplayLabel><AvaibleFlags>ffEqu,ffLikeBegin</AvaibleFlags><Flag>ffLikeBegin</Flag></TFilterItem>
<TFilterItem><Name>Rok</Name><FieldName>rok</FieldName><DisplayLabel>Za rok</DisplayLabel>
<FieldType>ftInteger</FieldType><KindFilter>kfParam</KindFilter></TFilterItem>
<TFilterItem><Name>Numer</Name><Active>True</Active><ValueDown>-0003</ValueDown><FieldName>symbol</FieldName>
<DisplayLabel>Numer</DisplayLabel><Flag>ffLike</Flag><AvaibleFlags>ffLike</AvaibleFlags>
<KindFilter>kfLocal</KindFilter></TFilterItem>
</CollectionItems.></Filters></FilterConteners>
</TSQD></FORM>)");
    TCustomFiltersEditor editor;
    FiltersEditor = &editor;
    TSqdbExecutorPresenter saved(name);
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Za rok"));
        EXPECT_FALSE(TTestUser::Sees(dialog, "Symbol"));
        TTestUser::Type(dialog, "2026");
        TTestUser::Press(dialog, "OK");
    });
    saved.Shell.Reopen();
    FiltersEditor = nullptr;
    ASSERT_EQ(saved.Rows.RecordCount(), 5);
    EXPECT_EQ(saved.Rows["symbol"]->AsString(), "BLA-0003");
    EXPECT_EQ(saved.Rows["rok"]->AsInteger(), 2026);

    saved.Filters.Filters[0].ValueDown = "PR";
    saved.SaveToFile(name);
    TSQD again;
    again.LoadFromFile(name);
    EXPECT_EQ(again.FilterConteners.Conditions().GetDescriptionText("\n"),
              " • Symbol zaczyna się na \"PR\"\n • Za rok = \"2026\"\n • Numer zawiera się w \"-0003\"");
}

TEST(TSQD, ReadsTheOlderForm)
{
    const QTemporaryDir folder;
    Write(folder.filePath("a.SQB"), "object SQB1: TSQB\r\n"
                                    "  Title = 'Sprzeda\xbf'\r\n"
                                    "  SQL.Strings = (\r\n    'SELECT kto, ile, dnia'\r\n    'FROM t')\r\n"
                                    "  FilterConteners.Filters = <\r\n    item\r\n      FieldName = 'kto'\r\n"
                                    "      AvaibleFlags = [ffEqu, ffIN]\r\n    end>\r\n"
                                    "  PivotCollection = <\r\n"
                                    "    item\r\n      FieldName = 'kto'\r\n      Group = 2\r\n    end\r\n"
                                    "    item\r\n      FieldName = 'dnia'\r\n      DimType = dtDate\r\n"
                                    "      SQLDateRangeType = sdrtMonth\r\n      DimGroup = jdgCol\r\n"
                                    "      Group = 2\r\n    end\r\n"
                                    "    item\r\n      FieldName = 'ile'\r\n      Precision = 3\r\n"
                                    "      TousandSep = False\r\n      PostFix = ' kg'\r\n"
                                    "      Dimention = False\r\n    end>\r\n"
                                    "  Params = <\r\n    item\r\n      Name = 'od'\r\n    end>\r\n"
                                    "  Fields = <\r\n    item\r\n      FieldName = 'ile'\r\n"
                                    "      DisplayLabel = 'Ile'\r\n    end>\r\n"
                                    "  AggFields = <\r\n    item\r\n      LinkedFieldName = 'ile'\r\n"
                                    "      AggExpression = 'SUM(ile)'\r\n    end\r\n    item\r\n"
                                    "      LinkedFieldName = 'nic'\r\n    end>\r\nend\r\n");
    TSQD query;
    query.LoadFromFile(folder.filePath("a.SQB"));
    query.SaveToFile(folder.filePath("a.SQD"));
    query.LoadFromFile(folder.filePath("a.SQD"));
    EXPECT_EQ(query.Properties.Title, "Sprzedaż");
    EXPECT_EQ(query.Properties.SQL, QStringList({"SELECT kto, ile, dnia", "FROM t"}));
    EXPECT_FALSE(query.Properties.ShowParams);
    EXPECT_EQ(query.FilterConteners.Conditions()[0].AvaibleFlags, QList<TFilterFlag>({ffEqu, ffIN}));
    EXPECT_EQ(query.Params[0].Name, "od");
    ASSERT_EQ(query.FieldDefsCollection.Count(), 1);
    EXPECT_EQ(query.FieldDefsCollection["ile"].SummaryOptions.AggExpression, "SUM(ile)");
    ASSERT_EQ(query.ViewDimCollection.Count(), 3);
    EXPECT_FALSE(query.ViewDimCollection[0].Include);
    EXPECT_EQ(query.ViewDimCollection[1].SQLDateRangeType, spMonth);
    EXPECT_EQ(query.ViewDimCollection[1].ViewDimPane, TViewDimItem::dvpCol);
    EXPECT_EQ(query.ViewDimCollection[2].ViewDimPane, TViewDimItem::dvpSum);
    EXPECT_EQ(query.ViewDimCollection[2].DisplayFormat, "0.000 kg");
}
