#include "FR_geo_int.h"

#include "E_GeoSearch.h"
#include "framework/data/Columns.h"
#include "framework/data/GeoCoordinates.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TESearchSimilar.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlResult.h"
#include "platform/forms/TFormView.h"

TFRgeo_int::TFRgeo_int(QWidget *owner) : QWidget(owner), FSource(nullptr, FShell.GetDataSet())
{
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    FCountries.SetCommandText("CALL geo_GetLookups('COUNTRY', '', '', '', '')");
    auto *const rows = static_cast<TJClientDataSet *>(FShell.GetDataSet());
    const auto coordinate = [](const char *name, bool longitude) {
        return Col(name)
            .OnGetText([longitude](TField *field, QString &text, bool) {
                const TDecimal degrees = field->AsDecimal();
                text = degrees.IsZero() ? QString() : FormatGeoCoordinate(longitude, gfDegreesAndDecimal, degrees);
            })
            .OnSetText([longitude](TField *field, const QString &text) {
                const auto degrees = text.trimmed().isEmpty() ? TDecimal(0) : ParseGeoCoordinate(text, longitude);
                if (!degrees)
                    throw EDatabaseError(QString("„%1” to nie współrzędna, na przykład 52,5347°.").arg(text));
                field->SetValue(QVariant::fromValue(*degrees));
                (*field->DataSet())["geo_accuracy"]->SetValue(0); // typed, not measured
            });
    };
    rows->FieldDefs = {coordinate("longitude", true), coordinate("latitude", false), OtherColumns()};

    const auto add = [this](const char *key, void (TFRgeo_int::*act)(), const std::function<bool()> &enabled = {}) {
        const auto execute = [this, act] {
            if (FView->TakeOver())
                (this->*act)();
        };
        new TActionCore(this, {.Key = key, .Execute = execute, .Enabled = enabled});
    };
    add("F3", &TFRgeo_int::SearchByZipCode);
    add("F4", &TFRgeo_int::ChoosePlace, [this] { return IsDomestic(); });
    add("F5", &TFRgeo_int::ChangeCountry);
}

TFRgeo_int::~TFRgeo_int()
{
    delete FView; // its conditions ask about the address
}

QString TFRgeo_int::Value(const char *field) const
{
    return FShell.HasRecords() || FShell.IsEditing() ? FShell[field]->AsString() : QString();
}

void TFRgeo_int::SetValue(const char *field, const QVariant &value)
{
    FShell.EditIfNeeded();
    FShell[field]->SetValue(value);
}

bool TFRgeo_int::IsDomestic() const
{
    const QString country = Value("IDCountry");
    return country.isEmpty() || country == u"PL";
}

void TFRgeo_int::LoadAddress(const QString &guid)
{
    FShell.OpenForKey(guid, omEdit);
    FForced = !Value("ulica_not_GUS").isEmpty();
    if (Value("objTable") == u"kontrah" && Value("AdrTyp").isEmpty())
        SetValue("AdrTyp", ";F;");
    KeepZipCode();
    delete FView;
    FView = new TFormView(Describe(), nullptr, ValuesOf(&FSource));
    layout()->addWidget(FView);
    FView->FocusFirst();
}

bool TFRgeo_int::SaveAddress()
{
    if (!FView->TakeOver() || !FShell.ApplyChanges())
        return false;
    if (FShell["provisional"]->AsBoolean())
        TShellE_geo_int_adr_link::FinishAddressLink(true, Value("GUID"));
    return true;
}

// The form

TLookupList TFRgeo_int::Places(TBroxSQLClientDataSet &rows)
{
    rows.SetCommandText("CALL Search_Miejsca('', '', '-', '', '', '', '', '')"); // none yet
    const auto search = [this, &rows](const QString &typed) {
        rows.Close();
        rows.SetCommandText({"CALL Search_Miejsca('', ?, '', '', '', '', ?, '')", typed, Value("IDCountry")});
        rows.Open();
    };
    const auto textOf = [](const QVariant &id) {
        return SqlWork->GetStringValue({"SELECT Nazwa FROM geo_int_miejsca WHERE ID = ?", id});
    };
    return {&rows, "ID", "Nazwa;Info", search, textOf};
}

TLookupList TFRgeo_int::Streets()
{
    FStreets.SetCommandText("CALL Search_Ulice('search', '', '', '-', '', '')"); // none yet
    const auto search = [this](const QString &typed) {
        FStreets.Close();
        FStreets.SetCommandText({"CALL Search_Ulice('search', ?, ?, '', '', '')", typed, Value("geo_int_miejsca_ID")});
        FStreets.Open();
    };
    const auto textOf = [](const QVariant &id) {
        return SqlWork->GetStringValue({"SELECT DisplayValue FROM geo_int_adresy WHERE ID = ?", id});
    };
    return {&FStreets, "ID_Adresu", "DisplayValue;Info", search, textOf};
}

/// One check box for each kind that such records may have.
TFormElement TFRgeo_int::KindsOfAddress()
{
    const auto kinds = SqlWork->GetConnection()->Select({"CALL geo_AdrTypePrepareItems('', ?)", Value("objTable")});
    Row checks{};
    for (int row = 0; row < kinds->RowCount(); ++row) {
        const QString kind = kinds->Value(row, "Value").toString();
        TFormElement check = Field({}, kinds->Value(row, "DisplayValue").toString()).As(ekCheck);
        // Kept as ";F;K;", but old rows may hold a bare "F".
        const auto checked = [this] { return Value("AdrTyp").split(u';', Qt::SkipEmptyParts); };
        check.P.Get = [checked, kind] { return QVariant(checked().contains(kind)); };
        check.P.Set = [this, checked, kind](const QVariant &on) {
            QStringList kinds = checked();
            kinds.removeAll(kind);
            if (on.toBool())
                kinds += kind;
            SetValue("AdrTyp", kinds.isEmpty() ? ";" : u';' + kinds.join(u';') + u';');
        };
        checks.Children.push_back(check);
    }
    return Group(" Typ adresu ", checks).Visible([any = kinds->RowCount() > 0] { return any; });
}

TFormElement TFRgeo_int::Describe()
{
    const auto inRegister = [this] { return IsDomestic() && !FForced; };
    const auto asText = [this] { return !IsDomestic() || FForced; };
    const auto domestic = [this] { return IsDomestic(); };
    const auto place = [this](const QString &choose) {
        return Lookup("geo_int_miejsca_ID", "Miejscowość:", Places(FPlaces))
            .Hint("Miejscowość (miasto, wieś, przysiółek etc.)")
            .Wide()
            .OnChange([this] { PlaceChanged(); })
            .Choose([this] { ChoosePlace(); }, choose);
    };
    const QString street = "Adres (Miasto, ulica/plac/aleja/kolonia etc. lub sama miejscowość gdy brak ulic)";
    return Form{
        Group(" Adres ", place("Znajdź miasto (F4)").Visible(domestic),
              place("Edytuj miejscowość").Visible([this] { return !IsDomestic(); }),
              Lookup("geo_int_adresy_ID", "Ulica:", Streets()).Hint(street).Wide().Visible(inRegister).OnChange([this] {
                  StreetChanged();
              }),
              Field("ulica_not_GUS", "Ulica:").Hint(street).Wide().Visible(asText),
              Row{Field("NrPos", "Nr budynku, kl.:").Width(8), Field("NrLoc", "Nr lokalu:").Width(8),
                  Input(FForced, "Wymuś adres").Hint("Ulicy nie ma w rejestrze").Visible(domestic).OnChange([this] {
                      // What he has typed and not found stays.
                      const auto *const sought = qobject_cast<QLineEdit *>(FView->ControlOf("geo_int_adresy_ID"));
                      SetValue("ulica_not_GUS", FForced && sought ? sought->text().trimmed() : QString());
                      if (FForced)
                          SetValue("geo_int_adresy_ID", QString());
                      FView->Refresh();
                  })},
              Row{Field("ZipCode", "Kod pocz.:")
                      .Width(8)
                      .OnChange([this] { KeepZipCode(); })
                      .Choose([this] { SearchByZipCode(); }, "Znajdź adres wg kodu (F3)"),
                  Lookup("Post_ID", "Poczta:", Places(FPosts))
                      .Wide()
                      .Button("Usuń pocztę", [this] { SetValue("Post_ID", QString()); })},
              Field("AdrDescr", "Dodatkowy opis:").Wide(),
              Lookup("IDCountry", "Kraj:", {&FCountries, "code", "FullName;code"})
                  .OnChange([this] { CountryChanged(); })
                  .Choose([this] { ChangeCountry(); }, "Zmień kraj (F5)")),
        Text([this] { return AddressText("adres.poczt.and.info"); }).Heading(),
        Text([this] { return AddressText("adres.miekscowosc.info"); }), KindsOfAddress(),
        Group(" Współrzędne geograficzne ",
              Row{Field("longitude", "Długość geogr.:").As(ekText).Width(26),
                  Field("latitude", "Szerokość geogr.:").As(ekText).Width(26),
                  Shown("geo_accuracy", "Dokładność:").Format("####0.##")},
              Button("Pokaż na mapie ...", [this] { ShowOnMap(); }).Visible([] {
                  return !GeoMaps::Services().isEmpty();
              }))};
}

QString TFRgeo_int::AddressText(const char *mode)
{
    const TSqlText question("SELECT f_geo_ConcatAddr_for_ID(?, ?, ?, ?, ?, ?, ?, '', ?)", mode,
                            Value("geo_int_miejsca_ID"), Value("geo_int_adresy_ID"), Value("ZipCode"), Value("NrPos"),
                            Value("NrLoc"), Value("AdrDescr"), Value("ulica_not_GUS"));
    // The form asks after every change.
    QString &text = FTexts[question.ToString()];
    if (text.isNull())
        text = SqlWork->GetStringValue(question) + "";
    return text;
}

// What follows from what

/// The street is looked for in the new place.
void TFRgeo_int::PlaceChanged()
{
    const QString street = Value("geo_int_adresy_ID");
    if (!street.isEmpty())
        SetValue(
            "geo_int_adresy_ID",
            SqlWork->GetStringValue({"SELECT n.ID FROM geo_int_adresy o JOIN geo_int_adresy n ON n.Nazwa = o.Nazwa "
                                     "WHERE o.ID = ? AND n.ID_Miejsca = ? LIMIT 1",
                                     street, Value("geo_int_miejsca_ID")}));
    FindZipCode();
    FView->Refresh();
}

/// One of another place brings that along.
void TFRgeo_int::StreetChanged()
{
    const QString place =
        SqlWork->GetStringValue({"SELECT ID_Miejsca FROM geo_int_adresy WHERE ID = ?", Value("geo_int_adresy_ID")});
    if (!place.isEmpty() && place != Value("geo_int_miejsca_ID"))
        SetValue("geo_int_miejsca_ID", place);
    FindZipCode();
    FView->Refresh();
}

void TFRgeo_int::KeepZipCode()
{
    FZipCodes[{Value("geo_int_miejsca_ID"), Value("geo_int_adresy_ID")}] = Value("ZipCode");
}

void TFRgeo_int::FindZipCode()
{
    QString code = FZipCodes.value({Value("geo_int_miejsca_ID"), Value("geo_int_adresy_ID")});
    if (code.isEmpty())
        code = SqlWork->GetStringValue({"CALL Search_ZipCode('Find_ZipCode_By_Miasto_Ulica', '', ?, ?)",
                                        Value("geo_int_miejsca_ID"), Value("geo_int_adresy_ID")});
    if (!code.isEmpty())
        SetValue("ZipCode", code);
}

void TFRgeo_int::ChoosePlace()
{
    QString place = Value("geo_int_miejsca_ID");
    if (!(IsDomestic() ? SearchPlace(place) : EditForeignPlace(place, Value("IDCountry"))))
        return;
    SetValue("geo_int_miejsca_ID", place);
    PlaceChanged();
}

void TFRgeo_int::ChangeCountry()
{
    QString code = Value("IDCountry");
    if (!ChooseCountry(code) || code == Value("IDCountry"))
        return;
    SetValue("IDCountry", code);
    CountryChanged();
}

void TFRgeo_int::SearchByZipCode()
{
    const QString code = Value("ZipCode");
    // The search begins with the address itself when the code belongs to it.
    QString start =
        SqlWork->GetStringValue({"CALL Search_ZipCode('ZipCode_ID_Adr', ?, ?, '')", code, Value("geo_int_adresy_ID")});
    if (start.isEmpty())
        start = SqlWork->GetStringValue(
            {"CALL Search_ZipCode('ZipCode_ID_Miejsca', ?, ?, '')", code, Value("geo_int_miejsca_ID")});
    if (start.isEmpty())
        start = code.isEmpty() ? "80-" : code;
    QVariant key;
    const auto query = [](const QString &text) { return TSqlText("CALL Search_ZipCode('', ?, '', '')", text); };
    const TFieldDefsCollection columns{Col("SearchText", "Kod i miejscowość", 44), Col("Info", "Województwo", 22)};
    if (!ExecuteSearchSimilar(key, "ID", columns, query, start))
        return;
    const auto found = SqlWork->GetConnection()->Select({"CALL Search_ZipCode('ID', ?, '', '')", key});
    if (found->RowCount() == 0)
        return;
    const QString place = found->Value(0, "ID_Miejsca").toString(), street = found->Value(0, "ID_Adr").toString();
    SetValue("ZipCode", found->Value(0, "ZipCode"));
    const bool same = place == Value("geo_int_miejsca_ID") && street == Value("geo_int_adresy_ID");
    if (!place.isEmpty() && !same &&
        DBScreenApp->AskYesNo("Czy przepisać odpowiadający kodowi adres: \n\n" +
                              found->Value(0, "AddrText").toString())) {
        SetValue("geo_int_miejsca_ID", place);
        SetValue("geo_int_adresy_ID", street);
    }
    FView->Refresh();
}

void TFRgeo_int::ShowOnMap()
{
    const QStringList services = GeoMaps::Services();
    const int chosen = services.size() == 1 ? 0 : DBScreenApp->ChooseRadio("Wybierz", services);
    if (chosen < 0)
        return;
    const QString page = GeoMaps::GetMapURL(services[chosen], AddressText("adres.poczt.and.info"),
                                            FShell["latitude"]->AsDecimal(), FShell["longitude"]->AsDecimal());
    if (!page.isEmpty())
        DBScreenApp->ShellOpen(page);
}

bool EditAddress(QString &guid, const QString &objGUID, const QString &objTable)
{
    class TDialog : public TEOkCancelDlg
    {
    public:
        using TEOkCancelDlg::TEOkCancelDlg;
        TFRgeo_int *const Frame = new TFRgeo_int;

    protected:
        bool CanAccept() override { return Frame->SaveAddress(); }
    };
    const bool isNew = guid.isEmpty();
    const QString address = isNew ? TShellE_geo_int_adr_link::InsertAddressLink(objGUID, objTable) : guid;
    TDialog dialog("Adres...");
    dialog.setObjectName("EditAddress");
    dialog.Frame->LoadAddress(address);
    dialog.SetForm(Form{Control(dialog.Frame)});
    if (dialog.exec() != mrOk) {
        if (isNew)
            TShellE_geo_int_adr_link::FinishAddressLink(false, address);
        return false;
    }
    guid = address;
    return true;
}

void TFRgeo_int::CountryChanged()
{
    SetValue("geo_int_miejsca_ID", QString());
    SetValue("geo_int_adresy_ID", QString());
    FView->Refresh();
}
