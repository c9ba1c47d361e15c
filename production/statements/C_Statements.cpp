#include "C_Statements.h"

#include "platform/data/EError.h"

QString TStatementColumn::Format() const
{
    const char *const formats[]{"", "#,##0.###", "#,##0.00", "#,##0.0000", "yyyy-mm-dd", ""};
    return formats[Kind];
}

namespace StatementColumns {

using C = TStatementColumn;
using TColumns = QList<TStatementColumn>;

C ByHand(const char *field, const char *title)
{
    return {field, title, 10, C::Blank};
}

// Objects
const C Drawing{"rysunek", "Rysunek", 12}, Symbol{"symbol", "Symbol", 9}, Name{"Nazwa", "Nazwa", 22},
    Position{"nr_poz", "Poz.", 5}, InElement{"Parent_Symbol", "Element", 9}, Remarks{"uwagi", "Uwagi", 12},
    Route{"marszruta", "Marszruta", 20};
// Materials
const C Assortment{"Asortyment_Nazwa", "Asortyment", 20}, Dimensions{"Wymiar_XYZ", "Wymiary", 17},
    Grade{"gat_stali", "Gatunek", 9}, Certificate{"Atest", "Atest", 21};
// Amounts
const C Pieces{"Ilosc", "Szt.", 6, C::Pieces, C::Total}, AllPieces{"razem_sztuk", "Razem szt.", 7, C::Pieces, C::Total},
    UnitMass{"Ilosc_J", "Masa jedn. [kg]", 9, C::Amount}, Mass{"Ilosc_C", "Masa całk. [kg]", 11, C::Amount, C::Total},
    MassToDraw{"Masa_C_Komas", "Masa do pobrania [kg]", 11, C::Amount, C::Total},
    Area{"Pow_Pokr", "Powierz. [m2]", 9, C::Amount, C::Total};
// Operations
const C Department{"wydzial", "Wydział", 8}, Centre{"gniazdo", "Gniazdo", 8}, Step{"lp", "Lp", 4, C::Pieces},
    Operation{"operacja", "Operacja", 8}, Work{"opis", "Opis operacji", 24}, Series{"sztuk", "Szt.", 6, C::Pieces},
    Operations{"operacji", "Liczba operacji", 8, C::Pieces, C::Total},
    UnitTime{"czas_jedn", "Czas jedn. [h]", 8, C::Factor}, SetUp{"tpz", "Tpz [h]", 8, C::Amount, C::Total},
    Hours{"czas_laczny", "Czas łączny [h]", 9, C::Amount, C::Total},
    Rate{"cena_RGB", "Stawka godz. [zł]", 8, C::Amount}, Value{"wartosc", "Wartość [zł]", 11, C::Amount, C::Total},
    Share{"udzial", "Udział [%]", 7, C::Amount}, HoursOfTonne{"godz_na_t", "Godzin na tonę", 8, C::Amount};

const TColumns Shipped{{"parent_symbol", "Rysunek", 12}, Symbol, Name, Pieces, UnitMass, Mass};
const TColumns Materials{Position,
                         Name,
                         Assortment,
                         Dimensions,
                         Grade,
                         Certificate,
                         {"wsp_kor_masy", "Wsp. kor.", 6, C::Amount},
                         UnitMass,
                         {"Ilosc", "Szt. w elem.", 6, C::Pieces, C::GroupSum},
                         {"Ilosc_C", "Masa w elem. [kg]", 10, C::Amount, C::GroupSum},
                         {"Masa_zlec", "Masa w zlec. [kg]", 11, C::Amount, C::Total},
                         Remarks};
const TColumns Consolidated{Drawing, Position, Name, Dimensions, AllPieces, UnitMass, Mass, MassToDraw, Area, Remarks};
const TColumns Limit{Drawing,   InElement, Position,   Dimensions, {"Ilosc", "Szt. w elem.", 6, C::Pieces},
                     AllPieces, Mass,      MassToDraw, Area,       ByHand("wydano", "Wydano"),
                     Remarks};
const TColumns OfObject{Step, Department, Centre, Operation, Work, Series, UnitTime, SetUp, Hours};
const TColumns Load{Operation, Work, Operations, SetUp, Hours};
const TColumns LoadOfCentres{Centre, {"nazwa_gniazda", "Nazwa gniazda", 28}, Operations, SetUp, Hours, Share};
const TColumns Labour{Operation, Work, Operations, SetUp, Hours, HoursOfTonne, Rate, Value};
const TColumns Cut{Drawing,
                   Position,
                   Name,
                   Dimensions,
                   {"Wymiar_Brutto", "Z naddatkami", 17},
                   AllPieces,
                   Mass,
                   MassToDraw,
                   ByHand("wydano", "Wydano")};
const TColumns Welded{Position,   Name,  Assortment,
                      Dimensions, Grade, {"Ilosc", "Szt. w elem.", 6, C::Pieces},
                      AllPieces,  Mass,  ByHand("wydano", "Pobrano")};
const TStatementTable Budget{"ZZ1_2",
                             {{"pozycja", "Pozycja", 40}, {"wynik", "Wartość", 14, C::Amount}, {"jm", "J.m.", 6}},
                             false,
                             "Budżet zlecenia"};

constexpr bool ByGroups = true;

QList<TStatement> OfConstruction()
{
    constexpr std::array ofMaterial{saDrawing, saElement, saAssortment}, ofOrders{saNone, saNone, saCondition};
    return {
        {"PR_TOB_W1S",
         "W1s - Wykaz elementów wysyłkowych zlecenia (z powierzchniami)",
         {"W1s", Shipped + TColumns{{"pow_pokr_J", "Pow. jedn. [m2]", 9, C::Amount},
                                    {"pow_pokr_C", "Pow. całk. [m2]", 9, C::Amount, C::Total}}}},
        {"PR_TOB_W1U", "W1u - Wykaz elementów wysyłkowych zlecenia", {"W1u", Shipped}},
        {"PR_TOB_W1U_KOO", "W1u KOO - Wykaz elementów wysyłkowych zlecenia KOO", {"W1U_KOO", Shipped}},
        {"PR_TOB_W2", "W2 - Wykazy materiałowe zlecenia", {"W2", Materials, ByGroups}, ofMaterial},
        {"PR_TOB_WNoSort",
         "W2 bez sortowania - Wykazy materiałowe zlecenia (lista elementów i ich detali bez sortowania)",
         {"W2NoSort", Materials, ByGroups},
         ofMaterial},
        {"PR_TOB_W3",
         "W3 - Wykazy rysunków",
         {.Code = "W3",
          .Columns = {{"Symbol", "Rysunek", 12},
                      Name,
                      {"ver", "Wersja", 6},
                      {"elementow", "Elementów", 9, C::Pieces, C::Total},
                      Mass,
                      Area,
                      {"technolog", "Technolog", 18}},
          .Counted = "Rysunków: "}},
        {"PR_TOB_W4",
         "W4 - Raport kontrolny porównujący masy elementów z masami wprowadzonych detali",
         {.Code = "W4",
          .Columns = {Drawing,
                      Symbol,
                      Name,
                      Pieces,
                      {"Ilosc_J", "Cięż.1 elem.", 11, C::Amount},
                      {"Ilosc_C", "Cięż.zest.elem.", 13, C::Amount, C::Total},
                      {"Ilosc_C_Detali", "Wyk.Cięż.1 elem.", 12, C::Amount},
                      {"MasaNaWykazie", "Wyk.Cięż.zest.elem.", 16, C::Amount, C::Total},
                      {"ilosc_pozycji_detali", "Pozycji detali", 8, C::Pieces, C::Total},
                      {"Wspl_Ilosci_J", "Stosunek mas", 9, C::Factor}},
          .MarkedIf = "niezgodne"}},
        {.Id = "PR_TOB_W5S",
         .Caption = "W5s - Arkusz komasacyjny zlecenia",
         .Table = {"W5s", Consolidated, ByGroups},
         .VariantId = "PR_TOB_W5smtx",
         .VariantCaption = "W5s mtx - Zapotrzebowania materiałowe mtx - szczegółowy"},
        {"PR_TOB_W5U",
         "W5u - Zapotrzebowanie materiałowe zlecenia",
         {"W5u",
          {{"SymbolTowrNg", "Symbol towaru", 18},
           Assortment,
           Grade,
           Certificate,
           {"wsp_mas", "Jedn. przeliczeniowa", 13, C::Factor},
           {"Ilosc_C", "Masa wg.poz.mat.", 12, C::Amount, C::Total},
           MassToDraw,
           Area}}},
        {.Id = "PR_TOB_W6",
         .Caption = "W6 - Limit materiałowy",
         .Table = {"W6", Limit, ByGroups},
         .Arguments = ofMaterial,
         .VariantId = "PR_TOB_W6mtx",
         .VariantCaption = "W6 mtx - Limit materiałowy mtx"},
        {"PR_TOB_W7",
         "W7 - Wykaz elementów złącznych",
         {"W7", {Drawing, Position, Name, AllPieces, UnitMass, Mass, Remarks}, ByGroups}},
        {.Id = "PR_TOB_S1",
         .Caption = "S1 - Harmonogramy realizacji elementów",
         .Table = {"S1",
                   {Symbol,
                    Name,
                    Pieces,
                    Mass,
                    {"termin", "Termin", 10, C::Date},
                    ByHand("obrobka", "Obróbka"),
                    ByHand("spawanie", "Spawanie"),
                    ByHand("malowanie", "Malowanie"),
                    ByHand("wysylka", "Wysyłka")},
                   ByGroups},
         .VariantId = "PR_TOB_S1mtx",
         .VariantCaption = "S1 mtx - Harmonogramy realizacji elementów mtx"},
        {.Id = "PR_TOB_S2",
         .Caption = "S2 - Wykaz technologiczny wykaz technologiczny z pokazaniem serii detali grupowanych wg rysunków "
                    "i pozycji",
         .Table = {"S2",
                   {Position,
                    Name,
                    Assortment,
                    Dimensions,
                    {"elementy", "W elementach (szt.)", 26},
                    {"seria", "Seria", 8},
                    AllPieces,
                    Mass,
                    Route},
                   ByGroups},
         .VariantId = "PR_TOB_S2mtx",
         .VariantCaption = "S2 mtx - Wykaz technologiczny wykaz technologiczny z pokazaniem serii detali grupowanych "
                           "wg rysunków i pozycji mtx"},
        {.Id = "PR_TOB_S3",
         .Caption = "S3 - Karty kontrolne obróbki detali wykaz materiałowy z marszrutami technologicznymi",
         .Table = {"S3",
                   {Position,
                    Assortment,
                    Dimensions,
                    Grade,
                    AllPieces,
                    Route,
                    {"operacje", "Operacje", 14},
                    ByHand("wytop", "Nr wytopu"),
                    ByHand("wykonal", "Wykonał"),
                    ByHand("kontrola", "Kontrola")},
                   ByGroups},
         .VariantId = "PR_TOB_S3mtx",
         .VariantCaption =
             "S3 mtx - Karty kontrolne obróbki detali wykaz materiałowy z marszrutami technologicznymi mtx"},
        {"PR_TOB_S4",
         "S4 - Podział elementów zlecenia wg grup ciężarowych",
         {"S4",
          {Drawing, Symbol, Name, Pieces, UnitMass, Mass, {"udzial", "Udział [%]", 7, C::Amount, C::GroupSum}},
          ByGroups}},
        {"PR_TOB_S5",
         "S5 - Lista elementów - operacje technologiczno montażowe",
         {"S5", {Symbol, Name, Pieces, Mass, Route, {"operacje", "Operacje (godzin)", 44}, Hours}, ByGroups}},
        {"R_TOB_W1u_SUM",
         "W1u (z grupowaniem) - Wykaz elementów wysyłkowych zlecenia",
         {"W1u_SUM", Shipped, ByGroups},
         ofOrders},
        {"R_TOB_W5s_SUM",
         "W5s (z grupowaniem) - Arkusz komasacyjny zlecenia",
         {"W5s_SUM", TColumns{{"zlecenie", "Zlecenie", 11}} + Consolidated, ByGroups},
         ofOrders},
        {"R_TOB_W6_SUM",
         "W6 (z grupowaniem) - Limit materiałowy",
         {"W6_SUM", TColumns{{"zlecenie", "Zlecenie", 11}} + Limit, ByGroups},
         ofOrders},
    };
}

QList<TStatement> OfTechnology()
{
    constexpr std::array ofObjects{saDrawings, saElements, saNone};
    const TColumns onDetail{Drawing, Position, Dimensions, Centre, Operation, Series, UnitTime, SetUp, Hours};
    const TColumns ofCard{Step, Department, Centre, Operation, Work, Series, SetUp, Hours, Value};
    return {
        {.Id = "PR_TOP_E1",
         .Caption = "E1 - Lista elementów z operacjami technologicznymi",
         .Table = {"E1", OfObject, ByGroups},
         .Arguments = {saAllObjects, saDrawings, saElements},
         .VariantId = "PR_TOP_E1mtx",
         .VariantCaption = "E1 mtx - Lista elementów z operacjami technologicznymi"},
        {"PR_TOP_E1A",
         "E1A - Lista elementów z operacjami technologicznymi",
         {"E1A", TColumns{Symbol, Name, UnitMass} + OfObject, ByGroups},
         {saAllObjects, saDrawings, saElements}},
        {"PR_TOP_E1_1",
         "E1.1 - Tylko elementy. Lista elementów z operacjami technologicznymi",
         {"E1", OfObject, ByGroups},
         {saOnlyElements, saDrawings, saElements}},
        {"PR_TOP_E1_2",
         "E1.2 - Tylko podzespoły. Lista elementów z operacjami technologicznymi",
         {"E1", OfObject, ByGroups},
         {saOnlySubAssemblies, saDrawings}},
        {"PR_TOP_E2A",
         "E2A - Zestawienie obciążeń gniazd wydziału W-2",
         {"E2A_1", Load, ByGroups},
         {},
         {"E2A_2", LoadOfCentres, false, "Razem według gniazd"}},
        {"PR_TOP_E2B",
         "E2B - Obciążenie wydziału W-2 (elem/podz/detal)",
         {"E2B_1", TColumns{Centre} + Load, ByGroups},
         {},
         {"E2B_2",
          {{"rodzaj", "Rodzaj obiektu", 30}, Operations, SetUp, Hours, Share},
          false,
          "Razem według rodzajów obiektów"}},
        {"PR_TOP_E2C", "E2C - Obciążenie gniazd zlecenia wg rysunków (W-2)", {"E2C", LoadOfCentres, ByGroups}},
        {"PR_TOP_E3", "E3 - Bezpośrednia robocizna elementów zlecenia", {"E3", TColumns{Centre} + Labour, ByGroups}},
        {.Id = "PR_TOP_D1",
         .Caption = "D1 - Listing detali zlecenia (seria!) z operacjami technologicznymi",
         .Table = {"D1", OfObject, ByGroups},
         .Arguments = ofObjects,
         .VariantId = "PR_TOP_D1mtx",
         .VariantCaption = "D1 mtx - Listing detali zlecenia (seria!) z operacjami technologicznymi"},
        {"PR_TOP_D2", "D2 - Bezpośrednia robocizna detali zlecenia", {"D2", Labour, ByGroups}},
        {"PR_TOP_D3A",
         "D3A - Zestawienie obciążenia stanowisk W-1 (sort wg asortymentów)",
         {"D3A", onDetail, ByGroups},
         {saOperation, saDrawings, saAssortment}},
        {"PR_TOP_D3B",
         "D3B - Zestawienie obciążenia stanowisk W-1 (sort wg rysunków)",
         {"D3B_1", TColumns{Position, Assortment} + onDetail.mid(2), ByGroups},
         {},
         {"D3B_2", LoadOfCentres, false, "Razem według gniazd"}},
        {.Id = "PR_TOP_D3C",
         .Caption = "D3C - Zestawienie obciążenia stanowisk W-1 (asortyment-gniazdo)",
         .Table = {"D3C", LoadOfCentres, ByGroups},
         .InMenu = false},
        {"PR_TOP_D4",
         "D4 - Lista detali z obróbką na CA/CP (dane dla programu ASTER)",
         {"D4",
          {Drawing, Position, Name, Dimensions, {"shape", "Kształt", 7}, AllPieces, UnitMass, Mass, Remarks},
          ByGroups}},
        {"PR_TOP_D5",
         "D5 - Limit uzupełniający - cięcie materiałów (wybór gniazda)",
         {"D5", Cut, ByGroups},
         {saCentre}},
        {"PR_TOP_D6",
         "D6 - Limit uzupełniający - cięcie materiałów (wybór operacji)",
         {"D6", Cut, ByGroups},
         {saOperation}},
        {"PR_TOP_D7", "D7 - Limit uzupełniający - blachy prostokątne", {"D7", Cut, ByGroups}},
        {"PR_TOP_D8", "D8 - Lista operacji na asortymentach", {"D8", TColumns{Centre} + Load, ByGroups}},
        {"PR_TOP_D9", "D9 - Lista detali do spawania (gniazdo LST1) ", {"D9", Welded, ByGroups}, ofObjects},
        {"PR_TOP_D9A", "D9 - Lista detali do spawania (gniazdo LST2) ", {"D9A", Welded, ByGroups}, ofObjects},
        {"PR_TOP_D9B", "D9 - Lista detali do spawania (gniazdo LEA) ", {"D9B", Welded, ByGroups}, ofObjects},
        {"PR_TOP_ZZ1",
         "ZZ1 - Zest. godzin techn. i budżetu zlecenia ",
         {"ZZ1", TColumns{Centre} + Labour, ByGroups},
         ofObjects,
         Budget},
        {.Id = "PR_TOP_OBUN",
         .Caption = " Karty OBUN ",
         .Table = {"OBUN", ofCard, ByGroups},
         .Arguments = {saCard},
         .VariantId = "PR_TOP_OBUN2",
         .VariantCaption = " Karta odstępstw konstrukcyjnych ",
         .InMenu = false},
        {"PR_TOP_ZZ1GR",
         "ZZ1 - Zest. godzin techn. i budżetu zlecenia - zbiorczy",
         {"ZZ1GR",
          {Department, {"nazwa_wydzialu", "Nazwa wydziału", 24}, Operations, SetUp, Hours, HoursOfTonne, Share, Value}},
         ofObjects,
         Budget},
    };
}

} // namespace StatementColumns

const QList<TStatement> &ConstructionStatementList()
{
    static const QList<TStatement> statements = StatementColumns::OfConstruction();
    return statements;
}

const QList<TStatement> &TechnologyStatementList()
{
    static const QList<TStatement> statements = StatementColumns::OfTechnology();
    return statements;
}

const TStatement &StatementById(const QString &id)
{
    for (const QList<TStatement> *const statements :
         {&ConstructionStatementList(), &TechnologyStatementList(), &ShopFloorStatementList()})
        for (const TStatement &statement : *statements)
            if (statement.Id == id || statement.VariantId == id)
                return statement;
    throw EError(QString("Nie ma zestawienia %1.").arg(id));
}
