#include "C_TOBColumns.h"

#include "C_TOB.h"
#include "D_TOB.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"

TColumnDef Millimetres(const QString &name, const QString &label)
{
    TColumnDef column = Col(name, label, 10);
    column.Item.NumericCalculator = {.MultiplyFormat = TNumericEditCalculator::mfMetr,
                                     .DefaultCalcOutUnit = "mm",
                                     .DefaultCalcInUnit = "mm",
                                     .CalcShrink = false};
    return column;
}

/// Kept as a fraction.
static TColumnDef CoatedShare()
{
    return Col("pow_pokr_proc", "Proc. pokr. pow. ", 7)
        .OnGetText([](TField *field, QString &text, bool display) {
            text = FormatNumber("0.##", field->AsDecimal() * 100) + (display ? "%" : "");
        })
        .OnSetText([](TField *field, const QString &text) {
            const auto share = text.isEmpty() ? TDecimal() : ParseNumber(QString(text).remove(u'%'));
            if (!share || *share < 0 || *share > 100)
                throw EDatabaseError("Podaj liczbę od 0 do 100.");
            field->SetValue(QVariant::fromValue(share->DividedBy(100, 6)));
        });
}

static TColumnDef KindOfObject()
{
    QStringList names, numbers;
    for (const TObjectKind &kind : M_Tesmar().Kinds()) {
        names += kind.Nazwa;
        numbers += QString::number(kind.IDN);
    }
    return Col("Def_Obj", "Obiekt...", 13).OneOf(names, numbers).Align(taLeftJustify).ReadOnly();
}

static QList<TFieldDefsItem> AllTobColumns()
{
    const auto mass = [](const char *name, const char *label) { return Col(name, label, 11).Format(MassFormat); };
    const auto area = [](const char *name, const char *label) { return Col(name, label, 11).Format(AreaFormat); };
    const auto factor = [](const char *name, const char *label) { return Col(name, label, 8).Format("0.######"); };
    return {KindOfObject(),
            Col("Symbol", "Symbol", 18),
            Col("Nazwa", "Nazwa", 24),
            Col("Nr_Poz", "Poz. na rysunku", 7),
            Col("Ilosc", "Ilość sztuk tego elementu", 12).Format("###,##0.###;-###,##0.###;\"\""),
            Col("Ilosc_Seria", "Seria (szt.)", 9).Format("#,##0.###\" szt.\";-#,##0.###\" szt.\";\"brak\""),
            Col("Asortyment_Nazwa", "Asortyment", 18),
            Col("ParamA_Str", "Gatunek", 9),
            Col("ParamB_Str", "Parametr B", 12),
            Col("Atest_ID_Str", "Atest", 20),
            Col("wyroznik", "Wyróżnik", 8),
            Col("wyroznik_grubosc", "Czyszczenie").OneOf({"LS", "LAP", "nie podlega"}),
            Col("SymbolTowrNg", "Symbol towaru", 18),
            Col("Wymiar_XYZ", "Wymiary", 18),
            Millimetres("Wymiar_X", "Długość"),
            Millimetres("Wymiar_Y", "Szerokość"),
            Millimetres("Wymiar_Z", "Wysokość"),
            Millimetres("Wymiar_X_Brutto", "Brutto|Długość"),
            Millimetres("Wymiar_Y_Brutto", "Brutto|Szerokość"),
            Millimetres("Wymiar_Z_Brutto", "Brutto|Wysokość"),
            mass("Ilosc_J_Brutto", "Brutto|Masa"),
            Millimetres("naddatek_minX", "Naddatek długości|min"),
            Millimetres("naddatek_maxX", "Naddatek długości|max"),
            Millimetres("naddatek_minY", "Naddatek szerokości|min"),
            Millimetres("naddatek_maxY", "Naddatek szerokości|max"),
            Millimetres("naddatek_minZ", "Naddatek wysokości|min"),
            Millimetres("naddatek_maxZ", "Naddatek wysokości|max"),
            Col("Objetosc", "Objętość", 12).OnGetText([](TField *field, QString &text, bool) {
                text = DimensionsOf(*field->DataSet()).SizeText();
            }),
            factor("wsp_mas", "Współczynnik|masy"),
            factor("wsp_kor_masy", "Współczynnik|korekty masy"),
            factor("wsp_pow", "Współczynnik|powierzchni"),
            factor("wsp_komas", "Współczynnik|komasacji"),
            mass("Ilosc_J", "Masa jedn."),
            mass("Ilosc_C", "Masa całkowita"),
            mass("ilosc_C_total", "Masa całk.w zlec."),
            mass("Ilosc_C_Agg", "Masa sum.całkowita"),
            mass("Masa_Komas", "Masa komas."),
            area("Pow_Pokr", "Powierz.pokr."),
            area("pow_pokr_J", "Pow.pokr.jedn."),
            area("pow_pokr_C", "Pow.pokr.całk."),
            area("Pow_Pokr_Agg", "Pokrycie sum."),
            area("pow_pokr_C_Agg", "Pokrycie wylicz."),
            CoatedShare(),
            Col("ilosc_warstw", "Ilość warstw", 6),
            YesNo("ilosc_j_iscustom", "Masa custom"),
            YesNo("no_technology", "Nie podlega technologii"),
            Col("GUID_serii", "Seria", 9).OnGetText([](TField *field, QString &text, bool) {
                const bool isDetail = (*field->DataSet())["Def_Obj"]->AsInteger() == tobDetail;
                text = !isDetail ? "" : field->AsString().isEmpty() ? "Brak" : "Jest w serii";
            }),
            Col("ElementyParent", "Elementy", 14),
            Col("marszruta", "Marszruta", 18),
            Col("status_tob_str", "Status konstrukcji", 11),
            Col("status_top_str", "Status technologii", 11),
            Col("osobastr", "Autor rysunku", 16),
            Col("CzyZakoliowany", "Kolia", 11),
            Col("ver", "Wersja", 6),
            Col("nr_zmiany", "Nr zmiany", 10),
            Col("Typ_Zmiany", "Typ zmiany", 6),
            Col("shape", "Kształt", 6),
            Col("etap", "Etap", 14),
            Money("budzet", "Budżet").Needs(CostRights),
            Money("Budzet_na_t", "Budżet na tonę").Needs(CostRights),
            Col("date_loco", "Czas dostarczenia"),
            Col("DeadLine", "Ost. czas dostarczenia"),
            Col("Uwagi", "Uwagi", 20),
            Col("uwagi_techn", "Uwagi technologiczne", 20)};
}

TFieldDefsCollection TobColumns(TTobView view)
{
    static const char *const shown[] = {
        "Symbol Nazwa Def_Obj Ilosc Ilosc_Seria Ilosc_J ilosc_C_total pow_pokr_C status_tob_str status_top_str",
        "Symbol Nazwa Ilosc_Seria Asortyment_Nazwa Wymiar_XYZ ilosc_C_total GUID_serii marszruta "
        "status_top_str",
        "Symbol Nazwa",
        "Nr_Poz Ilosc Asortyment_Nazwa ParamA_Str Wymiar_XYZ Ilosc_J Ilosc_C Atest_ID_Str Nazwa wyroznik Uwagi",
        "Def_Obj Ilosc Symbol Nazwa Ilosc_J Ilosc_C Ilosc_C_Agg Pow_Pokr_Agg Uwagi"};
    TFieldDefsCollection columns;
    const QStringList names = QString(shown[view]).split(u' ');
    for (const QString &name : names)
        columns[name]; // takes its place
    for (TFieldDefsItem column : AllTobColumns()) {
        column.Visible = names.contains(column.FieldName);
        columns[column.FieldName] = column;
    }
    // It only orders the rows: typed letters look for a symbol or a position.
    columns["SortKey"] = Col("SortKey", "Symbol/pozycja").Hidden();
    columns["SortKey"].ExtOptions.NeverVisible = true;
    // In a tree a sum would count each mass again on every level.
    if (view == tvDetails || view == tvOthers) {
        for (const char *const name : {"Ilosc", "Ilosc_C", "Ilosc_C_Agg", "Pow_Pokr_Agg"})
            columns[name].SummaryOptions.FooterKind = jskSum;
        columns["Ilosc"].SummaryOptions.FooterFormat = "###,##0.###\" szt\"";
    }
    if (view == tvDetails) {
        columns["Symbol"].DisplayLabel = "Symbol detalu";
        columns["Ilosc"].DisplayLabel = "Ilość w elem.";
        columns["Ilosc"].DisplayWidth = 7;
        columns["Ilosc_J"].DisplayWidth = 17;
        columns["Ilosc_J"].DisplayLabel = "Masa jednostkowa detalu";
    }
    return columns;
}
