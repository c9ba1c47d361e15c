#include "C_Shortages.h"

#include <QScreen>

#include "framework/data/TJClientDataSet.h"
#include "framework/lists/TEDBChoice.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TDataSetModel.h"

namespace {

const char ShortagesCaption[] = "Braki lub niezgodności ilościowe towarów";
// A quantity that is missing is never rounded away.
const char ExactQuantityFormat[] = "###,##0.00####";

/// Rows that are only shown.
class TShownStockRows : public TJClientDataSet
{
public:
    struct TColumn
    {
        const char *Name, *Label;
        TFieldType Type = ftFMTBcd;
        int Width = 11;
    };

    explicit TShownStockRows(std::initializer_list<TColumn> columns)
    {
        for (const TColumn &column : columns) {
            auto *const field = new TField(column.Type, this);
            field->SetFieldName(column.Name);
            field->SetDisplayLabel(column.Label);
            field->SetDisplayWidth(column.Width);
            field->SetDisplayFormat(column.Type == ftFMTBcd ? ExactQuantityFormat : "");
            field->SetDataSet(this);
        }
        CreateDataSet();
    }

    template <class... V>
    void Add(const V &...values)
    {
        Append();
        int column = 0;
        (Fields()[column++]->SetValue(QVariant::fromValue(values)), ...);
        Post();
    }
};

bool ShowStockRows(const QString &caption, const QList<TNotebookRow> &notebook)
{
    TShownStockRows rows({{"LP", "L.p.", ftInteger, 4},
                          {"Symbol", "Symbol towaru", ftString, 16},
                          {"Nazwa", "Nazwa towaru", ftString, 30},
                          {"Magazyn", "Magazyn", ftInteger, 8},
                          {"Oddaje", "Oddaje (+)"},
                          {"Zabieram", "Zabieram (-)"},
                          {"Wypadkowa", "Wynik (+/-)"},
                          {"ilosc", "MAG Ilość"},
                          {"zarezerwowano", "MAG Rezerwacja", ftFMTBcd, 14},
                          {"MyReserve", "Moja Rezerw."},
                          {"Dostepne", "Dostępne"},
                          {"DostepneWypadkowa", "Ostatecznie"}});
    for (const TNotebookRow &row : notebook)
        rows.Add(rows.RecordCount() + 1, row.Goods.Symbol, row.Goods.Name, row.Warehouse, row.Gives, row.Takes,
                 row.Gives - row.Takes, row.Stock.Quantity, row.Stock.Reserved, row.MyReserve, row.Available(),
                 row.Finally());
    rows.First();
    rows.SetReadOnly(true);
    TChoiceLook look;
    look.Size = QSize(1180, 400).boundedTo(QGuiApplication::primaryScreen()->availableSize() * 0.85);
    look.OnGetCellParams = [&](TCellParams &cell) {
        if (notebook[rows.ValueAt(cell.Row, rows["LP"]).toInt() - 1].IsShort())
            cell.Background = Qt::red, cell.Color = Qt::white;
    };
    return EDBChoiceExecuteDataSet(caption, rows, look);
}

/// The operations that take too much, each with what is proposed to be done about it.
class TETowaryDelta : public TFormDialog
{
public:
    TETowaryDelta(const QList<TShortageRow> &report, const QList<TNotebookRow> &stock, bool mayAccept)
        : TFormDialog(ShortagesCaption)
    {
        for (const TShortageRow &row : report)
            Add(row);
        FRows.First();
        SetForm(
            Form{Grid(&FSource, {Field("LP"), Field("SymbolTowaru"), Field("AtomDescr"), Field("ErrIlosc"),
                                 Field("Przekroczono"), Field("ErrReaction")})
                     .Lines(6)
                     .ReadOnly(),
                 Row{Group{"Szczegóły", Shown("UpdateStatus"), Shown("OldTowrOpis"), Shown("NewTowrOpis"),
                           Shown("ErrNazwaTowaru", "Niedobór dla towaru:"), Shown("ErrIlosc", "Ilość:")},
                     Group{"Status po wadliwej operacji...", Text("Stan niedoboru w magazynie po operacji:"),
                           Shown("CurrIlosc", "Ilość w mag.:"), Shown("CurrDostepne", "Dostępne:"),
                           Shown("CurrReserve", "Rezerwacja:")}},
                 Text(mayAccept ? "Czy zapisać dokument mimo niedoboru?"
                                : "Z takim niedoborem dokumentu nie można zapisać. Czy poprawić te pozycje tak, jak "
                                  "mówi kolumna \"Co się stanie\"?")},
            ValuesOf(&FSource));
        View()->setMinimumWidth(std::min(1080, screen()->availableSize().width() * 85 / 100));
        AddSideButton("Stany magazynowe...", [&stock] { ShowStockRows("Stany magazynowe", stock); });
        AddButton(mayAccept ? "Akceptuj" : "&Tak", mrOk);
        AddButton(mayAccept ? "Nie akceptuję niedoboru" : "&Nie - sam(a) poprawię błędne pozycje", mrCancel);
    }

private:
    void Add(const TShortageRow &row)
    {
        static const QStringList reactions{"Dane do poprawienia ręcznie", "Pozycja powróci do dawnych wartości",
                                           "Dane do poprawienia"};
        const auto told = [](const QString &text, const TPositionLabel &label) {
            return text.arg(FormatNumber(ExactQuantityFormat, label.Quantity), label.Name);
        };
        const QString status = row.New.Quantity.IsZero()   ? "Usunięta pozycja"
                               : row.Old.Quantity.IsZero() ? "Nowa pozycja"
                                                           : "Modyfikowana pozycja";
        FRows.Add(row.Lp, row.Faulty().Symbol, row.Description, row.Faulty().Quantity, -row.Left.Quantity,
                  reactions[row.Reaction], status, told("Było %1 towaru \"%2\"", row.Old),
                  told("Zmieniono %1 towaru \"%2\"", row.New), row.Faulty().Name, row.Left.Quantity,
                  row.Left.Quantity - row.Left.Reserved, row.Left.Reserved);
    }

    TShownStockRows FRows{{{"LP", "L.p.", ftInteger, 4},
                           {"SymbolTowaru", "Symbol", ftString, 16},
                           {"AtomDescr", "Opis błędnej operacji", ftString, 52},
                           {"ErrIlosc", "Błędna ilość"},
                           {"Przekroczono", "Przekrocz."},
                           {"ErrReaction", "Co się stanie", ftString, 36},
                           {"UpdateStatus", "Status", ftString, 60},
                           {"OldTowrOpis", "Przed zmianą", ftString, 60},
                           {"NewTowrOpis", "Po zmianie", ftString, 60},
                           {"ErrNazwaTowaru", "Nazwa Towaru", ftString, 60},
                           {"CurrIlosc", "Ilość w mag."},
                           {"CurrDostepne", "Dostępne"},
                           {"CurrReserve", "Rezerwacja"}}};
    TDataSource FSource{nullptr, &FRows};
};

} // namespace

bool ShowShortageDialog(const QList<TShortageRow> &report, const QList<TNotebookRow> &stock, bool mayAccept)
{
    return TETowaryDelta(report, stock, mayAccept).exec() == mrOk;
}

bool ShowNotebookDialog(const QList<TNotebookRow> &notebook)
{
    return ShowStockRows(ShortagesCaption, notebook);
}
