#include "E_CalcRabatWstecz.h"

#include <QAbstractNativeEventFilter>
#include <QMouseEvent>
#include <QWindow>

#include "framework/data/Columns.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/Formats.h"
#include "platform/forms/DroppedDown.h"
#include "platform/forms/Later.h"
#include "platform/forms/TDBGridMT.h"

std::optional<TDecimal> BackwardDiscount(const TDecimal &inputPrice, const TDecimal &targetPrice)
{
    constexpr int places = 2; // as positions have it
    if (inputPrice == 0)
        return {};
    return ((inputPrice - targetPrice) * 100).DividedBy(inputPrice, places);
}

namespace {

void ClickAt(QPoint place)
{
    QMouseEvent press(QEvent::MouseButtonPress, place, place, Qt::LeftButton, Qt::LeftButton, {});
    PassOn(press);
    if (const QWidget *const below = QApplication::widgetAt(place)) {
        QWindow *const window = below->window()->windowHandle();
        QMouseEvent release(QEvent::MouseButtonRelease, window->mapFromGlobal(place), place, Qt::LeftButton, {}, {});
        QCoreApplication::sendEvent(window, &release);
    }
}

class TECalcRabatWstecz : public TEOkCancelDlg, QAbstractNativeEventFilter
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
        for (QLineEdit *const line : findChildren<QLineEdit *>()) {
            line->installEventFilter(this);
            connect(line, &QLineEdit::textEdited, this, [this](const QString &text) {
                FTarget = ParseNumber(text).value_or(FTarget);
                View()->Refresh();
            });
        }
        qApp->installNativeEventFilter(this);
    }

    Qt::Key Onward = Qt::Key_Return;

    std::optional<TDecimal> Discount() const { return BackwardDiscount(FInput, FTarget); }

    void setVisible(bool visible) override
    {
        if (visible)
            LeaveColumnFree();
        TEOkCancelDlg::setVisible(visible); // marks the price
        if (auto *const price = qobject_cast<QLineEdit *>(focusWidget()); price && !FTyped.isEmpty())
            price->insert(std::exchange(FTyped, {})); // before the keys that wait for the window
    }

protected:
    /// He types in a column.
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        const bool leads =
            key && !key->modifiers() && QList<int>{Qt::Key_Down, Qt::Key_Up, Qt::Key_Tab}.contains(key->key());
        if (leads)
            End(Qt::Key(key->key()));
        return leads || TEOkCancelDlg::eventFilter(watched, event);
    }

    /// Who clicks beside it has done with the price, and means what is there. Qt keeps such clicks from everybody.
    bool nativeEventFilter(const QByteArray &type, void *message, qintptr *) override
    {
        struct TNativeClick
        {
            quint8 Kind, Extension;
            quint16 Sequence;
            quint32 Length;
            quint16 Event, Device;
            quint32 Time, Button;
        };
        constexpr int ofExtension = 35, pressed = 4;
        const auto &click = *static_cast<const TNativeClick *>(message);
        const QPoint place = QCursor::pos();
        if (type == "xcb_generic_event_t" && click.Kind == ofExtension && click.Event == pressed && click.Button == 1 &&
            isVisible() && !frameGeometry().contains(place))
            Later(this, [this, place] {
                End(Qt::Key_unknown);
                Later(qApp, [place] { ClickAt(place); });
            });
        return false;
    }

private:
    /// He types down it, and clicks there.
    void LeaveColumnFree()
    {
        const auto *const grid = qobject_cast<TDBGridMT *>(QApplication::focusWidget());
        if (!grid)
            return;
        const QRect cell = grid->GetCurrentCellRect().translated(grid->viewport()->mapToGlobal(QPoint())),
                    screen = grid->screen()->availableGeometry();
        adjustSize();
        constexpr int frame = 12;
        const int left = cell.left() - frame - width(), right = cell.right() + frame;
        move(right + width() <= screen.right() || left < screen.left() ? right : left,
             std::min(cell.bottom(), screen.bottom() - height() - 3 * frame));
    }
    void End(Qt::Key key)
    {
        Onward = key;
        Accept();
    }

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

std::optional<Qt::Key> CalcBackwardDiscount(TDecimal &discount, const QString &currencySymbol,
                                            const TDecimal &targetPrice, const TDecimal &rate,
                                            const TDecimal &inputPrice, const QString &typed)
{
    TECalcRabatWstecz dialog(currencySymbol, targetPrice, rate, inputPrice, typed);
    if (!dialog.Execute() || !dialog.Discount())
        return std::nullopt;
    discount = *dialog.Discount();
    return dialog.Onward;
}
