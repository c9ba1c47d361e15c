#include "D_OperDelta.h"

#include <QScreen>

#include "framework/data/TJClientDataSet.h"
#include "framework/lists/TEDBChoice.h"
#include "platform/data/EachRow.h"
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

bool ShowStockRows(const QString &caption, TClientDataSet &goods)
{
    constexpr std::tuple<const char *, const char *, int> columns[]{{"LP", "L.p.", 4},
                                                                    {"Symbol", "Symbol towaru", 16},
                                                                    {"Nazwa", "Nazwa towaru", 30},
                                                                    {"Magazyn", "Magazyn", 8},
                                                                    {"Oddaje", "Oddaje (+)", 11},
                                                                    {"Zabieram", "Zabieram (-)", 11},
                                                                    {"Wypadkowa", "Wynik (+/-)", 11},
                                                                    {"ilosc", "MAG Ilość", 11},
                                                                    {"zarezerwowano", "MAG Rezerwacja", 14},
                                                                    {"MyReserve", "Moja Rezerw.", 11},
                                                                    {"Dostepne", "Dostępne", 11},
                                                                    {"DostepneWypadkowa", "Ostatecznie", 11}};
    for (const auto &[name, label, width] : columns) {
        TField &field = *goods[name];
        field.SetDisplayLabel(label);
        field.SetDisplayWidth(width);
        if (field.DataType() == ftFMTBcd)
            field.SetDisplayFormat(ExactQuantityFormat);
    }
    goods.SetReadOnly(true);
    TChoiceLook look;
    look.Size = QSize(1180, 400).boundedTo(QGuiApplication::primaryScreen()->availableSize() * 0.85);
    look.OnGetCellParams = [&](TCellParams &cell) {
        const auto isBelowZero = [&](const char *name) {
            return goods.ValueAt(cell.Row, goods[name]).value<TDecimal>() < 0;
        };
        if (isBelowZero("Wypadkowa") && isBelowZero("DostepneWypadkowa"))
            cell.Background = Qt::red, cell.Color = Qt::white;
    };
    return EDBChoiceExecuteDataSet(caption, goods, look);
}

/// The operations that take too much, each with what is proposed to be done about it.
class TETowaryDelta : public TFormDialog
{
public:
    TETowaryDelta(TDataSet &operations, TClientDataSet &goods, bool mayAccept) : TFormDialog(ShortagesCaption)
    {
        bool canMend = false;
        ReadEachRow(operations, [&] {
            Add(operations);
            canMend = canMend || operations["reakcja"]->AsInteger() != 0;
        });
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
                      : canMend ? "Z takim niedoborem dokumentu nie można zapisać. Czy poprawić te pozycje tak, jak "
                                  "mówi kolumna \"Co się stanie\"?"
                                : "Z takim niedoborem dokumentu nie można zapisać. Popraw te pozycje.")},
            ValuesOf(&FSource));
        View()->setMinimumWidth(std::min(1080, screen()->availableSize().width() * 85 / 100));
        AddSideButton("Stany magazynowe...", [&goods] { ShowStockRows("Stany magazynowe", goods); });
        if (mayAccept || canMend)
            AddButton(mayAccept ? "Akceptuj" : "&Tak", mrOk);
        AddButton(mayAccept ? "Nie akceptuję niedoboru"
                  : canMend ? "&Nie - sam(a) poprawię błędne pozycje"
                            : "OK",
                  mrCancel);
    }

private:
    void Add(const TDataSet &row)
    {
        static const QStringList reactions{"Dane do poprawienia ręcznie", "Pozycja powróci do dawnych wartości",
                                           "Dane do poprawienia"};
        const TDecimal before = row["bylo_ilosc"]->AsDecimal(), now = row["jest_ilosc"]->AsDecimal(),
                       left = row["zostaje"]->AsDecimal(), reserved = row["zarezerwowano"]->AsDecimal();
        const QString nameBefore = row["bylo_nazwa"]->AsString(), nameNow = row["jest_nazwa"]->AsString();
        const auto told = [](const QString &text, const TDecimal &quantity, const QString &name) {
            return text.arg(FormatNumber(ExactQuantityFormat, quantity), name);
        };
        const bool isNew = before.IsZero(), isGone = now.IsZero(), ofNewValues = row["znak"]->AsInteger() > 0;
        const QString status = isGone ? "Usunięta pozycja" : isNew ? "Nowa pozycja" : "Modyfikowana pozycja";
        const QString description =
            !ofNewValues ? isGone ? "Usuwana pozycja spowodowała zabranie towaru z magazynu w zbyt dużej ilości"
                                  : "Modyfikowana ilość towaru jest za mała"
            : isNew      ? "Nowa pozycja (za duży rozchód z magazynu)"
                         : "Modyfikacja pozycji (za duży rozchód z magazynu)";
        FRows.Add(row["LP"]->AsInteger(), row[ofNewValues ? "jest_symbol" : "bylo_symbol"]->AsString(), description,
                  ofNewValues ? now : before, -left, reactions[row["reakcja"]->AsInteger()], status,
                  told("Było %1 towaru \"%2\"", before, nameBefore), told("Zmieniono %1 towaru \"%2\"", now, nameNow),
                  ofNewValues ? nameNow : nameBefore, left, left - reserved, reserved);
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

bool ShowShortageDialog(TDataSet &operations, TClientDataSet &goods, bool mayAccept)
{
    return TETowaryDelta(operations, goods, mayAccept).exec() == mrOk;
}

bool ShowNotebookDialog(TClientDataSet &goods)
{
    return ShowStockRows(ShortagesCaption, goods);
}
