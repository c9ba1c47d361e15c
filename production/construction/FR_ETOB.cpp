#include "FR_ETOB.h"

#include "D_TOB.h"
#include "FR_TOBEdit.h"
#include "FR_TOB_AggValues.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/FR_LookUpAsortyment.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/forms/FormOver.h"
#include "platform/forms/TFormView.h"

static const TSetting<bool> ShowsAllowances("Tesmar", "Only_TEST_AR", false);

static TFormElement Layers(const QString &unset, const QString &none)
{
    TChoices choices{{QVariant(), unset}, {0, none}, {1, "1 warstwa"}};
    for (int count = 2; count <= 10; ++count)
        choices += {count, QString(count < 5 ? "%1 warstwy" : "%1 warstw").arg(count)};
    return Field("ilosc_warstw", "Ilość warstw").Choices(choices);
}

TFormElement LayersOfElement()
{
    return Layers("Domyślna z obiektu", "Bez pokrycia");
}

TFormElement LayersOfWhole()
{
    return Layers("Brak (nie określono)", "Brak");
}

TFRETOB::TFRETOB(TFRTOBEdit &lists)
    : FLists(lists), FParamsA(SqlWork->NewClientDataSet()), FParamsB(SqlWork->NewClientDataSet())
{
    DS_Detal.SetDataSet(lists.Details().GetDataSet());
    DS_Others.SetDataSet(lists.Tree().GetDataSet());
    OpenParamsAB();
    connect(&DS_Detal, &TDataSource::DataChange, this, [this] { OpenParamsAB(); });
    connect(&lists, &TFRTOBEdit::CurrentChanged, this, [this] {
        TShellETOB_Clone_ &active = FLists.ActiveShell();
        DS_Others.SetDataSet((&active == &FLists.Details() ? FLists.Tree() : active).GetDataSet());
    });
}

TFRETOB::~TFRETOB() = default;

int TFRETOB::DefObj() const
{
    return FLists.ActiveShell().DefObj();
}

std::function<bool()> TFRETOB::Is(int kind) const
{
    return [this, kind] { return DefObj() == kind; };
}

TFormElement TFRETOB::OfDetail(const TFormElement &part)
{
    return Over(&DS_Detal, part).Visible(Is(tobDetail));
}

TFormElement TFRETOB::OfOthers(const TFormElement &part)
{
    return Over(&DS_Others, part).Visible([this] { return DefObj() != tobDetail; });
}

TFormElement TFRETOB::Describe()
{
    const TFormElement remarks = Field("Uwagi", "Uwagi:").Lines(3), route = Shown("marszruta", "Marszruta:").Wide();
    const Row delivery{Field("date_loco", "Czas dostarczenia:"), Field("DeadLine", "Ost. czas dostarczenia:"),
                       Field("need_pack", "Wymaga pakowania:").As(ekCheck), Shown("CzyZakoliowany")};
    const Group changes{" Dokonane zmiany: ", Row{Shown("ver", "Wersja:"), Shown("nr_zmiany", "Nr zmiany:"),
                                                  Shown("Typ_Zmiany", "Typ zmiany:")}};
    Pages pages{Page{"&1 Właściwości obiektu", OfOthers(ObjectProperties()), OfDetail(DetailProperties())},
                Page{"&2 Uwagi", Row{OfOthers(Column{remarks, route, delivery}), OfDetail(Column{remarks, route})}},
                Page{"&3 Pozostałe", OfOthers(changes), OfDetail(changes)}};
    if (ShowsAllowances())
        pages.Children.push_back(Allowances());
    return pages;
}

/// For companies that calculate with gross sizes.
TFormElement TFRETOB::Allowances()
{
    const Row gross{Field("Wymiar_X_Brutto", "Wymiary brutto:                 Dług."),
                    Field("Wymiar_Y_Brutto", "Szer."), Field("Wymiar_Z_Brutto", "Wys.")};
    const TFormElement budget = Field("Budzet_na_t", "Budżet na tone:").Visible(SeesCosts);
    return Page{"&4 Wymiary nadd.",
                OfDetail(Column{
                    Row{Field("naddatek_minX", "Naddatek długości min:"), Field("naddatek_maxX", "max:")},
                    Row{Field("naddatek_minY", "Naddatek szerokości min:"), Field("naddatek_maxY", "max:")}, gross,
                    Row{UnitMass("Ilosc_J_Brutto", "Masa brutto:"), Field("shape", "Kształt:").Width(8).MaxLength(5)},
                    Row{Stage(), budget}}),
                OfOthers(Column{gross, budget, Field("Uwagi_Kosztowe", "Uwagi kosztowe:").Lines(2)})};
}

void TFRETOB::ApplyKind(TFormView &form)
{
    static const QHash<int, QString> captions{{tobDetail, "&1 Właściwości detalu"},
                                              {tobElement, "&1 Właściwości elementu"},
                                              {tobDrawing, "&1 Właściwości rysunku"}};
    form.Refresh();
    QWidget *above = form.ControlOf("Nr_Poz");
    while (!qobject_cast<QTabWidget *>(above))
        above = above->parentWidget();
    auto *const pages = static_cast<QTabWidget *>(above);
    pages->setTabText(0, captions.value(DefObj(), "&1 Właściwości obiektu"));
    // Whatever the kind, so that the lists above stand still.
    pages->setFixedHeight(form.ControlOf("Nr_Poz")->sizeHint().height() * 19 / 2);
}

/// In the order of a drawing's list of parts; what differs from one detail to the next comes first.
TFormElement TFRETOB::DetailProperties()
{
    return Column{Row{Field("Nr_Poz", "Poz. na rysunku:").Width(22), Field("Ilosc", "Ilość:").Width(7),
                      Field("Wymiar_X", "Długość:"), Field("Wymiar_Y", "Szerokość:"), Field("Wymiar_Z", "Wysokość:"),
                      Shown("Objetosc").Width(11)},
                  Row{Lookup("Asortyment", "Asortyment:", Lookups::Assortments)
                          .Width(22)
                          .Choose([this] { ChooseAssortment(); }, "Wybierz asortyment"),
                      Parameter("ParamA", " Gat.: ", *FParamsA), Parameter("ParamB", "Param. B:", *FParamsB),
                      Lookup("Atest_ID", "Atest:", Lookups::Dictionary("ATESTY_STALI")).Width(20)},
                  Row{Field("Nazwa", "Nazwa:").Width(26), Field("Symbol", "Symbol:").Width(10),
                      Field("wyroznik", "Wyróżnik:").Width(6),
                      Field("SymbolTowrNg", "Towar:")
                          .Width(18)
                          .Button(
                              "Ustaw...", [this] { SetGoodsSymbol(); }, "Ustaw symbol towr. asortymentu")},
                  Row{UnitMass("Ilosc_J", "Masa jedn.:"), Field("wsp_mas", "Wsp. masy:"),
                      Field("wsp_kor_masy", "korekty:"), Field("wsp_pow", "powierzchni:"),
                      Field("wsp_komas", "komasacji:")},
                  Row{Field("wyroznik_grubosc", "Czyszczenie:")
                          .Choices(TChoices{{0, "LS"}, {1, "LAP"}, {2, "nie podlega"}, {-2, ""}}),
                      Field("no_technology", "Nie podlega technologii").As(ekCheck),
                      Input(FBySymbol, "Asortyment wg symbolu"), Shown("Masa_Komas", "Masa komas.:")},
                  TOB_AggValues([] { return int(tobDetail); })};
}

TFormElement TFRETOB::ObjectProperties()
{
    const auto flag = [this](const char *name, bool set) {
        return [this, name, set] { return (*DS_Others.DataSet())[name]->AsBoolean() == set; };
    };
    const auto names = [](const char *symbol, const char *name) {
        return Row{Field("Symbol", symbol).Width(18), Field("Nazwa", name).Width(40)};
    };
    const auto isOther = [this] { return DefObj() != tobElement && DefObj() != tobDrawing; };
    return Column{names("Symbol elementu:", "Nazwa elementu:").Visible(Is(tobElement)),
                  names("Symbol rysunku:", "Oznaczenie rysunku:").Visible(Is(tobDrawing)),
                  names("Symbol:", "Nazwa:").Visible(isOther),
                  Row{Field("Ilosc", "Ilość:").Width(7),
                      Field("Ilosc_J", "Masa jedn.:").Enabled(flag("ilosc_j_iscustom", true)),
                      Field("ilosc_j_iscustom", "Masa jedn. do edycji").As(ekCheck),
                      Field("pow_pokr_J", "Pow. pokrycia:").Enabled(flag("pow_pokr_J_auto", false)),
                      Field("pow_pokr_J_auto", "Pobierz z detali").As(ekCheck)}
                      .Visible(Is(tobElement)),
                  Row{Field("Wymiar_X", "Długość:"), Field("Wymiar_Y", "Szerokość:"), Field("Wymiar_Z", "Wysokość:"),
                      Shown("Wymiar_XYZ").Width(28)}
                      .Caption("Wymiary transportowe ")
                      .Visible(Is(tobElement)),
                  Row{LayersOfElement(), Field("pow_pokr_proc", "Proc. pokr. pow. ")}.Visible(Is(tobElement)),
                  Row{LayersOfWhole()}.Visible(Is(tobWhole)),
                  Row{Stage(), Field("no_technology", "Nie podlega technologii").As(ekCheck),
                      Button("Nalicz wartości elementów z detali", [this] { ComputeAggregates(); }).Enabled([this] {
                          return !FLists.Tree().GetCloneSource()->ReadOnly();
                      })},
                  TOB_AggValues([this] { return DefObj(); })};
}

/// Each offers the dictionary that the detail's assortment has for it.
void TFRETOB::OpenParamsAB()
{
    const TShellETOB_Clone_ &detail = FLists.Details();
    const QString assortment = detail.HasRecords() ? detail["Asortyment"]->AsString() : QString();
    if (std::exchange(FAssortment, assortment) == assortment && FParamsA->Active())
        return;
    for (const auto &[dictionary, values] :
         {std::pair{"ParamA_Slownik_GUID", FParamsA.get()}, std::pair{"ParamB_Slownik_GUID", FParamsB.get()}}) {
        values->Close();
        values->SetCommandText("SELECT S.`Value`, S.DisplayValue FROM erp_asort_types A "
                               "JOIN slowniki_pierwotne S ON S.Slownik_GUID = A." +
                               TSqlText(dictionary) +
                               TSqlText(" WHERE A.GUID = ? ORDER BY S.lp, S.DisplayValue", assortment));
        values->Open();
    }
}

TFormElement TFRETOB::Parameter(const QString &name, const QString &caption, TClientDataSet &values)
{
    const auto textOf = [this, name](const QVariant &) { return FLists.Details()[name + "_Str"]->AsString(); };
    return Lookup(name, caption, {.DataSet = &values, .Key = "Value", .Shown = "DisplayValue", .TextOf = textOf})
        .Width(10);
}

TFormElement TFRETOB::Stage()
{
    const auto stages = [this] {
        const TDataSet &objects = *FLists.Tree().GetCloneSource()->GetDataSet();
        const TField *const stage = objects["etap"];
        QStringList used;
        for (int row = 0; row < objects.RecordCount(); ++row)
            if (const QString text = objects.ValueAt(row, stage).toString(); !text.isEmpty() && !used.contains(text))
                used += text;
        used.sort();
        return used;
    };
    return Field("etap", "Etap:").Width(20).Remembers(stages, [](const QString &, bool) {});
}

TFormElement TFRETOB::UnitMass(const QString &field, const QString &caption)
{
    const auto check = [this, field](const QVariant &) {
        if (field == "Ilosc_J" && FLists.Details().TakeMassTyped() &&
            !FLists.Details()["wsp_mas"]->AsDecimal().IsZero())
            throw EError("Masa wynika z wymiarów. Własną podaje się klawiszem F4.");
    };
    return Field(field, caption).Check(check).Choose([this, field] { AskUnitMass(field); }, "Podaj masę jednostkową");
}

void TFRETOB::AskUnitMass(const QString &field)
{
    TShellETOB_Clone_ &detail = FLists.Details();
    TDecimal mass = detail[field]->AsDecimal();
    if (DBScreenApp->EditFloat(mass, "Podaj masę jednostkową") &&
        (detail["wsp_mas"]->AsDecimal().IsZero() ||
         DBScreenApp->AskYesNo("Czy wpisać masę jednostkową i nie uwzględniać wsp.masy ?")))
        detail.SetTypedMass(field, mass);
}

void TFRETOB::ChooseAssortment()
{
    TShellETOB_Clone_ &detail = FLists.Details();
    TAsortymentChoice choice{detail["Asortyment"]->AsString(), detail["ParamA"]->AsString(),
                             detail["ParamB"]->AsString()};
    if (!(FBySymbol ? ChooseAsortymentBySymbol(choice) : ChooseAsortymentForCard(choice)))
        return;
    detail.EditIfNeeded();
    detail.GetDataSet()->SetFieldValues("Asortyment;ParamA;ParamB",
                                        QVariantList{choice.AsortymentGUID, choice.ParamA, choice.ParamB});
    detail.Post();
}

void TFRETOB::Edit(TFormView &form)
{
    ApplyKind(form);
    // Each kind has a symbol under a caption of its own.
    const int symbol = DefObj() == tobElement ? 0 : DefObj() == tobDrawing ? 1 : 2;
    auto *const line = qobject_cast<QLineEdit *>(
        DefObj() == tobDetail ? form.ControlOf("Nr_Poz") : form.findChildren<QLineEdit *>("Symbol").value(symbol));
    form.GoTo(line);
    line->selectAll();
}
