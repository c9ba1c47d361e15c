#include "FR_TOB_Info.h"

#include "framework/data/Columns.h"
#include "platform/forms/TFormView.h"

static TFormElement InfoOfObject(TClientDataSetBrowseShell &card, TClientDataSetBrowseShell &parents)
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
    return Form{Row{facts, Column{Shown("marszruta", " Marszruta").Width(20),
                                  Field("uwagi_techn", " Uwagi technologiczne").Lines(2).Width(20).ReadOnly(),
                                  Group{" Obiekt występuje w ...", Grid(parents.DS()).Lines(2).ReadOnly()}.Visible(
                                      [&parents] { return parents.HasRecords(); })}}};
}

TFRTOB_Info::TFRTOB_Info()
{
    FCard.SetupShell(kmList, {}, {});
    FParents.SetupShell(kmList, {}, {});
    FParents.FieldDefs() = {Col("symbol", "Symbol", 10), Quantity("Ilosc_seria", "Seria", 6),
                            Col("Nazwa", "Nazwa", 20)};
    LoadInfo();
    FView = new TFormView(InfoOfObject(FCard, FParents), nullptr, ValuesOf(FCard.DS()));
    FView->SetReadOnly(true);
    auto *const layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(FView);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);
}

TFRTOB_Info::~TFRTOB_Info()
{
    delete FView; // its conditions ask about the object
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
    FCard.Reopen();
}
