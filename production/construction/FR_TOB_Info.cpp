#include "FR_TOB_Info.h"

#include "framework/data/Columns.h"
#include "platform/forms/TFormView.h"

static TFormElement InfoOfObject(TClientDataSetBrowseShell &card)
{
    const auto is = [&card](const QStringList &kinds) {
        return [&card, kinds] { return card.HasRecords() && kinds.contains(card["Kind"]->AsString()); };
    };
    const auto mass = [](const char *name, const char *caption) {
        return Shown(name, caption).Width(11).Format("#,##0.####\" kg\";-#,##0.####\" kg\";\"-\"");
    };
    const auto length = [](const char *name, const char *caption) {
        return Shown(name, caption).Width(9).Format("#,##0.####\" mm\";-#,##0.####\" mm\";\"\"");
    };
    const TFormElement pieces = Shown("Ilosc_Seria", "Seria (sztuk)").Width(6).Format("#,##0.###");
    const Column facts{
        Shown("Nazwa_obj").Wide(),
        Row{Shown("nr_obiektu", "Nr obiektu").Width(12), Shown("ObiektNazwa", "Obiekt").Width(26),
            Shown("nr_rys", "Nr rysunku").Width(10).Visible(is({"D", "SE", "E", "PZ"}))},
        Column{Row{Shown("Nr_Poz", "Nr poz.w rys").Width(6), pieces, mass("Ilosc_J", "Masa pozycji"),
                   mass("Ilosc_C", "  całk.")},
               Row{Shown("Asortyment_Nazwa", "Asortyment").Width(18), Shown("ParamA_Str").Width(8),
                   Shown("Atest").Width(18), Shown("Jednostka", "Jedn. miary").Width(4)},
               Row{length("Wymiar_X", "Dług. + nadd."), length("naddatek_minX", "  min"),
                   length("naddatek_maxX", "  max")},
               Row{length("Wymiar_Y", "Szer. + nadd."), length("naddatek_minY", "  min"),
                   length("naddatek_maxY", "  max"), Shown("shape", "Kształt").Width(5)}}
            .Visible(is({"D", "SE"})),
        Row{pieces, mass("Ilosc_J", "Masa"), length("Wymiar_X", "Dług."), length("Wymiar_Y", "Szerokość")}.Visible(
            is({"E", "PZ"}))};
    const Column remarks{
        Text([&card] { return " Marszruta: " + (card.HasRecords() ? card["marszruta"]->AsString() : ""); }),
        Text(" Uwagi technologiczne"), Field("uwagi_techn").Lines(2).Width(20).ReadOnly()};
    return Form{Row{facts, remarks}};
}

TFRTOB_Info::TFRTOB_Info()
{
    FCard.SetupShell(kmList, {}, {});
    FParents.SetupShell(kmList, {}, {});
    FParents.FieldDefs() = {Col("symbol", "Symbol", 7), Quantity("Ilosc_seria", "Seria", 5), Col("Nazwa", "Nazwa", 16)};
    LoadInfo();
    FView = new TFormView(InfoOfObject(FCard), nullptr, ValuesOf(FCard.DS()));
    FView->SetReadOnly(true);
    auto *const layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(FView, 3);
    auto *const parents = new TFormView(Form{Text(" Obiekt występuje w ..."), Grid(FParents.DS()).Lines(2).ReadOnly()});
    layout->addWidget(parents, 1);
    connect(&FParents, &TClientDataSetBrowseShell::Reopened, parents,
            [this, parents] { parents->setVisible(FParents.HasRecords()); });
    // As high for every kind, so that what is below stands still.
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setMinimumWidth(fontMetrics().averageCharWidth() * 172);
    setFixedHeight(fontMetrics().height() * 15 / 2);
}

TFRTOB_Info::~TFRTOB_Info()
{
    qDeleteAll(findChildren<TFormView *>(Qt::FindDirectChildrenOnly)); // before the rows that they show
}

void TFRTOB_Info::SetObject(const QString &guid)
{
    if (std::exchange(FGUID, guid) != guid)
        LoadInfo();
}

void TFRTOB_Info::LoadInfo()
{
    FParents.DefaultSQL = {"CALL pr_TOB_GetMyParents(?)", FGUID};
    FParents.Reopen();
    FCard.DefaultSQL = {"CALL pr_InfoAboutTOB(?)", FGUID};
    FCard.Close(); // with what was typed
    FCard.Reopen();
}

void TFRTOB_Info::ShowTyped(const TField &field)
{
    const bool isLength = field.FieldName().startsWith("naddatek");
    FCard.GetDataSet()->Edit();
    FCard[field.FieldName()]->SetValue(isLength ? QVariant::fromValue(field.AsDecimal() * 1000) : field.Value());
    FCard.GetDataSet()->Post();
}
