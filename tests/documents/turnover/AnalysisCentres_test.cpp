#include <QComboBox>
#include <QTabWidget>

#include "documents/turnover/C_SalesStatement.h"
#include "support/TTestDocuments.h"
#include "support/Waits.h"

namespace {

class AnalysisCentres : public TTestDocuments
{
protected:
    /// Looks at every page and each of its views.
    static void Visit(QDialog &centre)
    {
        auto *const pages = centre.findChild<QTabWidget *>();
        for (int page = 0; page < pages->count(); ++page) {
            pages->setCurrentIndex(page);
            for (QTabBar *const views : pages->currentWidget()->findChildren<QTabBar *>())
                for (int view = 0; view < views->count(); ++view)
                    views->setCurrentIndex(view);
        }
    }
};

} // namespace

TEST_F(AnalysisCentres, ShowOneContractorInEveryRoleAndOneGoodsItem)
{
    const QString buyer = Contractor("HALMET"), payer = Contractor("KOMPOL");
    SqlWork->ExecSQL({"UPDATE opng SET platnikGUID = ? WHERE KontrGUID = ? AND grupaoper = 0", payer, buyer});
    const QString paid =
        SqlWork->GetStringValue({"SELECT COUNT(*) FROM opng WHERE platnikGUID = ? AND KontrGUID = ? AND "
                                 "grupaoper = 0",
                                 payer, buyer});
    ASSERT_NE(paid, "0");
    Person.Expect([&](QDialog &centre) {
        EXPECT_TRUE(centre.windowTitle().startsWith("Centrum zestawień kontrahenta"));
        Visit(centre);
        TTestUser::Press(centre, "OK");
    });
    EXPECT_TRUE(ShowContractorCentre(payer, QDate::currentDate().year()));

    TSalesSubject subject{.Key = payer, .Period = -1};
    TShlSalesStatement sales(subject, sfSales);
    const auto net = [&](TSalesRole role) {
        subject.Role = role;
        sales.Show({.Statement = "select_sprzedaz_wg_towarow"});
        return sales.GetDataSet()->Aggregate("Sum(WartNet)").value<TDecimal>();
    };
    EXPECT_EQ(net(srPayer) - net(srBuyer),
              SqlWork->GetFloatValue({"SELECT SUM(netto) FROM v_sprzedaz_kontrah WHERE KontrGUID = ?", buyer}));

    Person.Expect([](QDialog &centre) {
        Visit(centre);
        TTestUser::Press(centre, "Anuluj");
    });
    EXPECT_FALSE(ShowGoodsCentre(SqlWork->GetStringValue("SELECT MAX(idntowr) FROM v_sprzedaz_pozycje")));
}
