#include "E_CalcRabatWstecz.h"

#include "framework/data/Columns.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/Formats.h"

std::optional<TDecimal> BackwardDiscount(const TDecimal &inputPrice, const TDecimal &targetPrice)
{
    constexpr int places = 2; // as positions have it
    if (inputPrice == 0)
        return {};
    return ((inputPrice - targetPrice) * 100).DividedBy(inputPrice, places);
}

namespace {

class TECalcRabatWstecz : public TEOkCancelDlg
{
public:
    TECalcRabatWstecz(const QString &currency, const TDecimal &target, const TDecimal &rate, const TDecimal &input,
                      const QString &typed)
        : TEOkCancelDlg("Oblicz rabat wstecz"), FInput(input), FTarget(target), FRate(rate), FTyped(typed)
    {
        SetForm(Form{Row{Input(FInput, "Cena wejściowa:").As(ekShown).ReadOnly().Format(PriceFormat), Text(currency)},
                     Input(FRate, "Kurs:").As(ekShown).ReadOnly().Format(PriceFormat),
                     Input(FTarget, "&Cena po rabacie:").Format(PriceFormat),
                     Text([this] { return Result(); }).Heading()});
        for (QLineEdit *const line : findChildren<QLineEdit *>())
            connect(line, &QLineEdit::textEdited, this, [this](const QString &text) {
                FTarget = ParseNumber(text).value_or(FTarget);
                View()->Refresh();
            });
    }

    std::optional<TDecimal> Discount() const { return BackwardDiscount(FInput, FTarget); }

    void setVisible(bool visible) override
    {
        TEOkCancelDlg::setVisible(visible); // marks the price
        if (auto *const price = qobject_cast<QLineEdit *>(focusWidget()); price && !FTyped.isEmpty())
            price->insert(std::exchange(FTyped, {})); // before the keys that wait for the window
    }

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (event->key() == Qt::Key_Down && !event->modifiers()) // he types down the column
            return Accept();
        TEOkCancelDlg::keyPressEvent(event);
    }

private:
    QString Result() const
    {
        const auto discount = Discount();
        if (!discount)
            return "Pozycja nie ma ceny, od której można liczyć rabat.";
        return "Rabat: " + FormatNumber(PercentFormat, *discount) +
               "\nCena obliczona: " + FormatNumber(MoneyFormat, (FInput * (100 - *discount)).DividedBy(100, 2));
    }

    TDecimal FInput, FTarget, FRate;
    QString FTyped; // the key that has opened it
};

} // namespace

bool CalcBackwardDiscount(TDecimal &discount, const QString &currencySymbol, const TDecimal &targetPrice,
                          const TDecimal &rate, const TDecimal &inputPrice, const QString &typed)
{
    TECalcRabatWstecz dialog(currencySymbol, targetPrice, rate, inputPrice, typed);
    if (!dialog.Execute() || !dialog.Discount())
        return false;
    discount = *dialog.Discount();
    return true;
}
