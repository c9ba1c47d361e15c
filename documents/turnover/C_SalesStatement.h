#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// As what a contractor took part in the sales.
enum TSalesRole { srBuyer, srPayer, srAgent };

/// Whose sales a statement is about, and in which year: 0 is this year, -1 the last and this one.
struct TSalesSubject
{
    QString Key;
    bool IsGoods = false;
    int Period = 0;
    TSalesRole Role = srBuyer;
};

/// Which of the server's statements a page shows, and how its rows stand there.
struct TSalesView
{
    QString Caption, Statement;
    QString Period = {};     // the column that tells it
    QStringList Groups = {}; // from the outermost on
    bool GroupBox = false;
    bool Names = false;     // of the goods, their class or the buyer; otherwise they stand in the headings of groups
    QString Condition = {}; // on the sums
};

enum TSalesFigures { sfWithOrders, sfSales, sfCorrections, sfWeekdays };

/// The sales to a contractor or of a goods item, by the periods and rows of a view, with the customers' orders behind
/// them. Corrections count with their sign.
class TShlSalesStatement : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlSalesStatement(const TSalesSubject &subject, TSalesFigures figures);

    void Show(const TSalesView &view);
    /// The columns of the view, whatever the user did with them in another one.
    void ArrangeColumns();

protected:
    TSqlText GetDefaultSQL() override;

private:
    const TSalesSubject &FSubject; // changes while the pages stay
    const TSalesFigures FFigures;
    TSalesView FView;
};

/// The view of a subject's sales as a statement.
TSqlText SalesStatement(const TSalesSubject &subject, const TSalesView &view);
/// What is known of a contractor, in one row; profit only for those who may see it.
TSqlText AnalysedContractor(const QString &key);
/// The discounts that apply to him.
TSqlText DiscountsOfContractor(const QString &key);

// The analysis centres of one contractor and of one goods item. True when the user ended with OK.
bool ShowContractorCentre(const QString &contractor, int period = 0);
bool ShowGoodsCentre(const QString &goods, int period = 0);
