#include "FR_PositionsPreview.h"

#include <QClipboard>

#include "documents/engine/C_KindRules.h"
#include "framework/data/Columns.h"
#include "framework/grids/RowsClipboard.h"
#include "framework/grids/TGridSearch.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TViewSearch.h"

/// Shown where positions move goods through other warehouses than their document names: where they were ordered.
static TFormElement Warehouse(const TDataSet &header, const TDataSet &rows, const char *name, const QString &caption)
{
    const auto isOther = [&header, &rows, name] {
        const TField *const warehouse = rows.FindField(name); // orders and corrections have none
        for (int row = 0; warehouse && row < rows.RecordCount(); ++row)
            if (const int here = rows.ValueAt(row, warehouse).toInt(); here != 0 && here != header[name]->AsInteger())
                return true;
        return false;
    };
    return Lookup(name, caption, Lookups::Warehouses).Width(12).Optional().Visible(isOther);
}

TFPositionsPreview::TFPositionsPreview(const TDataSet &header, TDataSet &rows, bool withPrices,
                                       const std::function<void()> &open, const TFieldNames &names)
    : FPositions(nullptr, &rows), FOpen(open),
      FIsTyped(!IsCorrectionDocument(header) && DocKinds(header["rodzaj"]->AsInteger()).SubType != dtStockTaking)
{
    for (const auto &[field, format] :
         {std::pair{names.Quantity, QuantityFormat}, {names.Price, PriceFormat}, {names.Net, MoneyFormat}})
        rows[field]->SetDisplayFormat(format);
    const auto priced = [withPrices] { return withPrices; };
    setObjectName("GL");
    SetDataSource(&FPositions);
    SetColumns({Field(names.Symbol, "Symbol").Width(16), Field(names.Name, "Nazwa").Width(24),
                Field(names.Quantity, "Ilość").Width(7), Warehouse(header, rows, "zmagazynu", "Z magazynu"),
                Warehouse(header, rows, "domagazynu", "Do magazynu"),
                Field(names.Price, "Cena").Width(9).Visible(priced),
                Field(names.Net, "Netto").Width(10).Visible(priced)});
    SetAutoFitColWidths(true);
    SetEmptyText("Dokument nie ma jeszcze pozycji. Naciśnij F12, aby je wpisać.");
    // Of a production order the products, among their materials.
    const TField *const direction =
        header["rodzaj"]->AsInteger() == dkZlecenieProdukcyjne ? rows.FindField("MagTyp") : nullptr;
    Model()->OnGetCellParams = [=, this, &rows](TCellParams &cell) {
        cell.Bold = direction && direction->AsInteger() == mtReceipt;
        cell.StrikeOut = FIsTyped && rows[names.Quantity]->AsDecimal() == 0;
    };
    SetOption(dgFooter, true);
    SetFooterRowCount(1);
    OnFooterText = [&header, &rows, net = names.Net](TField *column, int) {
        return column == rows.FindField(net) ? FormatNumber(MoneyFormat, header["nettoWal"]->AsDecimal()) : QString();
    };
    installEventFilter(this);
    viewport()->installEventFilter(this);
}

/// In the window of the positions; none when that asks something first.
static TGridList *OpenedTable(const QWidget &from)
{
    const QWidget *const opened = QApplication::activeModalWidget();
    return opened && opened != from.window() ? qobject_cast<TGridList *>(opened->focusWidget()) : nullptr;
}

void TFPositionsPreview::BeginAnew()
{
    if (FGoesOn)
        Later(this, [this] {
            if (TGridList *const table = OpenedTable(*this)) {
                table->DataSet()->First();
                table->TypeDown();
            }
        });
}

/// What is typed here goes to the window of the positions, before whatever is typed while it opens: the first letter of
/// new goods, or their whole name, or a figure for the current row. Without any text it opens at the cell that was
/// meant.
void TFPositionsPreview::OpenWith(const QString &text, bool isNew, bool isWhole)
{
    Later(this, [=, this, field = GetCurrentFieldName(), isFigure = IsOnFigure(), typesDown = TakesFigures(),
                 corrected = DataSet()->FindField("guidkorpo") ? (*DataSet())["guidkorpo"]->Value() : QVariant(),
                 order = SortAgent().GetSortText()] {
        TGridList *const table = OpenedTable(*this);
        if (!table)
            return;
        const auto press = [](QWidget *where, Qt::Key key, const QString &text = {}) {
            QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
            QCoreApplication::sendEvent(where, &event);
        };
        // A correction shows differences here, and there what it corrects.
        const bool isHere = table->DataSet() == DataSet();
        if (!isHere && !corrected.toString().isEmpty())
            GotoRow(*table->DataSet(), "GUID", corrected);
        if (isNew && !DataSet()->IsEmpty())
            press(table, Qt::Key_Insert);
        else if (!isNew && isFigure) {
            const bool isPrice = field == u"CenaNetWalzRab" && (*DataSet())["rabat"]->AsDecimal().IsZero();
            QString column =
                isPrice ? QStringLiteral("cenanet") : QString(field).replace(QRegularExpression("^d_"), "j_");
            if (table->ColumnIndexOfField(column) < 0)
                column = "cenanet";
            if (field != u"ilosc")
                table->FocusFieldColumn(column);
            if (isHere && table->SortAgent().GetSortText() != order)
                table->SortAgent().ApplySortText(order); // the next row is the one that he sees here
            if (typesDown)
                table->TypeDown(); // as if he had clicked it there
        }
        if (text.isEmpty())
            return;
        press(table, Qt::Key_unknown, text);
        if (QWidget *const cell = table->window()->focusWidget();
            isWhole && cell != table) // else they were chosen in a window
            press(cell, Qt::Key_Return, QStringLiteral("\r"));
    });
    FIsOpen = true; // and a little longer than its window
    const auto closed = qScopeGuard([here = QPointer(this)] { here && (here->FIsOpen = false); });
    FOpen();
}

/// A quantity or price, and neither a bar code nor a symbol.
static bool IsFigure(const QString &text)
{
    constexpr int shortestCode = 8;
    return text.size() < shortestCode && ParseNumber(text);
}

bool TFPositionsPreview::IsOnFigure() const
{
    return HoldsNumbers(*Model(), currentIndex().column());
}

/// What is seen here is the price after the discount: only without any is it the one that is typed.
bool TFPositionsPreview::TakesFigures() const
{
    bool takes = FIsTyped && IsOnFigure();
    for (int row = 0; takes && GetCurrentFieldName() == u"CenaNetWalzRab" && row < DataSet()->RecordCount(); ++row)
        takes = DataSet()->ValueAt(row, (*DataSet())["rabat"]).value<TDecimal>().IsZero();
    return takes;
}

bool TFPositionsPreview::eventFilter(QObject *watched, QEvent *event)
{
    if ((event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride) && watched == this &&
        Holds(*static_cast<QKeyEvent *>(event)))
        return true;
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    if (key && IsPlainEnter(*key) && (FIsOpen || (FGoesOn && !FClosed.hasExpired(1000)))) { // one too many
        FClosed.start();
        return true;
    }
    const bool isPasted = key && key->matches(QKeySequence::Paste);
    if (isPasted && FIsTyped && HoldsRows(QApplication::clipboard()->mimeData())) { // positions of another document
        Later(this, [this] {
            if (TGridList *const table = OpenedTable(*this))
                table->PasteFromClipboard();
        });
        FOpen();
        return true;
    }
    const QString text = isPasted ? QApplication::clipboard()->text().trimmed() : key ? key->text() : QString();
    const bool isText =
        !text.isEmpty() && (isPasted || (UseOf(*key) == kuText && key->key() != Qt::Key_Space &&
                                         !(key->modifiers() & (Qt::ControlModifier | Qt::AltModifier))));
    const bool goesOn = (key && UseOf(*key) != kuModifier) || event->type() == QEvent::MouseButtonPress
                            ? std::exchange(FGoesOn, false)
                            : FGoesOn;
    const bool isNew =
        isText && (DataSet()->IsEmpty() || (FIsTyped && (goesOn || isPasted) && text.front().isLetter()));
    const bool isForRow = isText && !Search().IsOn() && !text.front().isLetter() && TakesFigures();
    if (isNew || isForRow) {
        OpenWith(text, isNew, false);
        return true;
    }
    if (isText && FIsTyped && IsOnFigure() && !Search().IsOn() && text.front().isDigit()) {
        HoldTyping("Tu widać cenę po rabacie. Zmienia się ją w pozycjach: F12.");
        return Holds(*static_cast<QKeyEvent *>(event));
    }
    const bool isTaken = key && (IsPlainEnter(*key) || (key->key() == Qt::Key_Tab && Search().IsLost()));
    if (event->type() != QEvent::MouseButtonDblClick && !isTaken)
        return TGridList::eventFilter(watched, event);
    if (!key || !Search().IsLost())
        Later(this, [this] { OpenWith({}, false, false); });
    else if (const QString goods = Search().Typed(); !FIsTyped || IsFigure(goods))
        return false; // the search says that it is nowhere
    else {
        Search().End();
        OpenWith(goods, true, true);
    }
    return true;
}
