#include "FR_PositionsPreview.h"

#include "documents/engine/C_KindRules.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"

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
    : FPositions(nullptr, &rows), FOpen(open)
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
    // Where differences are kept, most of them are nothing.
    const bool isCrossedOut =
        !IsCorrectionDocument(header) && DocKinds(header["rodzaj"]->AsInteger()).SubType != dtStockTaking;
    // Of a production order the products, among their materials.
    const TField *const direction =
        header["rodzaj"]->AsInteger() == dkZlecenieProdukcyjne ? rows.FindField("MagTyp") : nullptr;
    Model()->OnGetCellParams = [=, &rows](TCellParams &cell) {
        cell.Bold = direction && direction->AsInteger() == mtReceipt;
        cell.StrikeOut = isCrossedOut && rows[names.Quantity]->AsDecimal() == 0;
    };
    SetOption(dgFooter, true);
    SetFooterRowCount(1);
    OnFooterText = [&header, &rows, net = names.Net](TField *column, int) {
        return column == rows.FindField(net) ? FormatNumber(MoneyFormat, header["nettoWal"]->AsDecimal()) : QString();
    };
    installEventFilter(this);
    viewport()->installEventFilter(this);
}

/// It begins the name of the first goods: their window gets it before whatever is typed while it opens.
void TFPositionsPreview::OpenWith(const QString &letter)
{
    Later(this, [this, letter] {
        const QWidget *const opened = QApplication::activeModalWidget();
        QWidget *const table = opened && opened != window() ? opened->focusWidget() : nullptr;
        QKeyEvent key(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, letter);
        if (qobject_cast<TGridList *>(table)) // and no question
            QCoreApplication::sendEvent(table, &key);
    });
    FOpen();
}

bool TFPositionsPreview::eventFilter(QObject *watched, QEvent *event)
{
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    const bool isText = key && UseOf(*key) == kuText && key->key() != Qt::Key_Space &&
                        !(key->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    if (isText && DataSet()->IsEmpty()) {
        OpenWith(key->text());
        return true;
    }
    if (event->type() != QEvent::MouseButtonDblClick && !(key && IsPlainEnter(*key)))
        return TGridList::eventFilter(watched, event);
    Later(this, FOpen);
    return true;
}
