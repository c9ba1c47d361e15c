#include "E_KontrahRozrachInfo.h"

#include "C_ZObrotyTowaru.h"
#include "documents/guards/C_CreditLimits.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/contractors/FR_Kontrah_Stan_Rozrach.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"

namespace {

QString LimitText(const TDecimal &amount)
{
    return FormatNumber("###,###,##0.00", amount);
}

bool SeesLimits()
{
    return HasRights(TurnoverRights);
}

QString InZloty(const TDecimal &amount)
{
    return SeesLimits() ? " (" + FormatNumber(MoneyFormat, amount) + " zł)" : QString();
}

/// Whatever of his limits is exceeded, in the order of factoring, credit and days.
QStringList ExceededLimits(const TCreditState &state)
{
    if (state.NoLimit)
        return {};
    QStringList lines;
    if (state.OpenFactoring > state.FactoringLimit)
        lines += QString("Faktoring kontrahenta%1 przekracza limit%2")
                     .arg(InZloty(state.OpenFactoring), InZloty(state.FactoringLimit));
    if (state.OpenCredit > state.CreditLimit)
        lines += QString("Kredyt kontrahenta%1 przekracza limit%2 ")
                     .arg(InZloty(state.OpenCredit), InZloty(state.CreditLimit));
    if (state.OverdueDays > state.OverdueLimit)
        lines += QString("Kontrahent ma nierozliczone faktury powyżej %1 dni").arg(state.OverdueLimit);
    return lines;
}

TFormElement Told(const QString &caption, const QString &text)
{
    TFormElement told(feField, {}, caption);
    told.P.Get = [text] { return text; };
    return told.As(ekShown).ReadOnly();
}

/// What was bought from him and sold to him; read when somebody looks.
class TContractorOperations : public QWidget
{
public:
    explicit TContractorOperations(const QString &contractor) : FContractor(contractor), FList(new TFGridList)
    {
        FTurnover.FollowColumnsOf(*FList);
        FList->SetShell(&FTurnover);
        FList->SetStoredId("EKontrahZestaw");
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        auto *const column = new QVBoxLayout(this);
        column->setContentsMargins({});
        column->addWidget(FList);
    }
    ~TContractorOperations() override
    {
        delete FList; // before its rows
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        QWidget::showEvent(event);
        if (!FTurnover.IsActive())
            TApplication::Safely([this] { FTurnover.FilterByContractor(FContractor); });
    }

private:
    const QString FContractor;
    TShellZObrotyTowaru FTurnover;
    TFGridList *const FList;
};

} // namespace

bool ShowContractorSettlementWarning(const QString &guid, const QString &caption)
{
    const auto row = SqlWork->OpenQuery({"SELECT nazwa, symbol, CONCAT_WS(' ', NULLIF(ulica, ''), NULLIF(NazwaMiasta, "
                                         "''), NULLIF(zipcode, '')) AS adres, "
                                         "uwagi FROM kontrah WHERE GUID = ?",
                                         guid});
    const TDataSet &contractor = *row;
    const TCreditState state = GetContractorCreditState(guid);
    Group settlements{
        "Rozliczenia:   ",
        Row{Column{Told("Należności (kredyt):", LimitText(state.OpenCredit)),
                   Told("Limit (kredyt):", LimitText(state.CreditLimit)),
                   Told("Pozost. limit (kredyt):", LimitText(state.CreditLimit - state.OpenCredit)),
                   Told("Dni:", QString::number(std::max(state.OverdueDays, 0)))},
            Column{Told("Należności (faktoring):", LimitText(state.OpenFactoring)),
                   Told("Limit (faktoring):", LimitText(state.FactoringLimit)),
                   Told("Pozost. limit (faktoring):", LimitText(state.FactoringLimit - state.OpenFactoring))}}
            .Visible(SeesLimits)};
    for (const QString &line : ExceededLimits(state))
        settlements.Children.push_back(Text(line).Heading());
    // It comes while goods are typed already: they wait for the answer, as behind his remarks.
    TMessageDialog question(caption + u' ' + contractor["symbol"]->AsString(), {}, mkInfo);
    question.setProperty(Signs::Remark, true);
    question.setWindowTitle(caption);
    question.SetForm(
        Form{Group{"Kontrahent:   ", Told("Kontrahent:", contractor["nazwa"]->AsString()),
                   Told("Symbol:", contractor["symbol"]->AsString()), Told("Adres:", contractor["adres"]->AsString()),
                   Told("Uwagi:", contractor["uwagi"]->AsString())},
             settlements});
    question.AddAnswer("Anuluj", mrCancel);
    return question.Ask() == mrOk;
}

bool ShowContractorSummary(const QString &guid)
{
    const auto row =
        SqlWork->OpenQuery({"SELECT nazwa, Symbol, obrot_90, zysk_90, obrot_365, zysk_365, "
                            "ROUND(100 * zysk_90 / NULLIF(obrot_90, 0), 2) AS marza_90, "
                            "ROUND(100 * zysk_365 / NULLIF(obrot_365, 0), 2) AS marza_365, opozn_sr90, opozn_sr365 "
                            "FROM kontrah "
                            "WHERE GUID = ?",
                            guid});
    const TDataSet &contractor = *row;
    const auto amount = [&](const char *field, const char *format = MoneyFormat) {
        return contractor[field]->IsNull() ? QString("-") : FormatNumber(format, contractor[field]->AsDecimal());
    };
    const bool seesProfit = User->HasRight("Pole_Zysk_visible") && User->HasRight("GlobWidocznoscCenZakupu");
    const auto ofPeriod = [&](const QString &days) {
        Column figures{Told("Obrót " + days, amount(qPrintable("obrot_" + days))).Visible(SeesLimits)};
        if (seesProfit) {
            figures.Children.push_back(Told("Zysk " + days, amount(qPrintable("zysk_" + days))));
            figures.Children.push_back(Told("Marża " + days, amount(qPrintable("marza_" + days), PercentFormat)));
        }
        return figures;
    };
    auto *const settlements = new TFRKontrah_Stan_Rozrach;
    settlements->SetContractor(guid);
    const QStringList exceeded = ExceededLimits(GetContractorCreditState(guid));
    Pages pages{
        Page("Dane ogólne", Told("Nazwa", contractor["nazwa"]->AsString()),
             Told("Symbol", contractor["Symbol"]->AsString()),
             Row{Group{"Sprzedaż/Zysk", Row{ofPeriod("90"), ofPeriod("365")}},
                 Group{"Średnie (ważone) opóźnienie w płatnościach", Told("90 dni:", amount("opozn_sr90", "0.#")),
                       Told("365 dni:", amount("opozn_sr365", "0.#"))}},
             Text(exceeded.join('\n'))),
        Page("Rozliczenia", Control(settlements))};
    if (User->HasRight("Obroty_Kontrahenta"))
        pages.Children.push_back(Page("Dotychczasowe operacje...", Control(new TContractorOperations(guid))));
    return TEOkCancelDlg(QString("Informacja o ...\"%1\"").arg(contractor["nazwa"]->AsString()), Form{pages}).Execute();
}
