#include "C_ImportFromKasa.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

static TDictionary CashRegisters()
{
    return {.SysId = siKasyFiskalne,
            .Caption = "Kasy fiskalne",
            .Group = "Sprzedaż",
            .Icon = "view-financial-account-cash",
            .Right = "SL_SPRZEDAZ",
            .Select =
                "SELECT K.*, C.nazwa AS KlasaLK FROM kasyfiskalne K LEFT JOIN klasycen C ON C.idn = K.Klasa_Cenowa "
                "AND K.Klasa_Cenowa <> 0",
            .Alias = "K",
            .Order = "nazwa",
            .Columns = {Col("idn", "Nr").ReadOnly(), Col("nazwa", "Nazwa", 30).Required(),
                        Col("typ_interfejsu", "Program", 14).OneOf({"LSH457", "Posnet Combo"}).Default("0"),
                        Col("nr_com", "Port").Default("1"), Col("nr_tem", "Nr na linii").Default("1"),
                        Col("KlasaLK", "Klasa cen", 20).ReadOnly(), Unseen("Klasa_Cenowa").Default("0"),
                        Col("lan_info", "Adres w sieci", 20), Col("max_dl_nazwy_tow", "Dł. nazwy").Default("0")},
            .Fields = [](TEEditRecord &card) {
                return Form{
                    Field("nazwa", "Nazwa:").Width(40).Required(),
                    card.FieldOf("typ_interfejsu"),
                    Row{Field("nr_com", "Port szeregowy:"),
                        Field("nr_tem", "Nr na linii:").Hint("Numer, pod którym kasa odpowiada na tym porcie")},
                    Lookup("Klasa_Cenowa", "Klasa cen:", Lookups::PriceClasses).Hint("Ceny, po których kasa sprzedaje"),
                    Field("max_dl_nazwy_tow", "Najdłuższa nazwa towaru:")
                        .Hint("W znakach; 0: tyle, ile przyjmie program kasy"),
                    Field("lan_info", "Adres w sieci:").Width(40)};
            }};
}

namespace {

/// Goods are sent to the shops' cash registers from their list.
class TDBPlacesKasyFiskalne : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    void ExecuteCommand(const QVariant &goods, int) override { ExportGoodsToKasa(goods.toList()); }
};

} // namespace

static TAreaPlaces CashRegisterPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKasyFiskalne>(DictionaryPlace(CashRegisters()));
});
