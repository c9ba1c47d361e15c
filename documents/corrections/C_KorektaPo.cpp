#include "C_KorektaPo.h"

#include <QScopedValueRollback>

#include "documents/engine/C_NgPo.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_RowChanges.h"
#include "documents/vat/C_ShellVatTable.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

namespace {

/// A correction holds the difference of these, and of the others what they are from then on.
constexpr const char *Amounts[]{"ilosc", "wartnet", "wartnetWal", "wartvat", "wartbrt", "wartbrtWal"};
constexpr const char *Terms[]{"cenanet", "cenabrt", "rabat",     "idnvat",     "CenaNetWalzRab", "CcenanetPL",
                              "kurs",    "pkwiu",   "towrnazwa", "towrnazwa2", "uwagi",          "uwagi2"};

constexpr std::pair<const char *, const char *> Differences[]{
    {"iloscDiff", "ilosc"},     {"wartnetDiff", "wartnet"}, {"wartnetWalDiff", "wartnetWal"},
    {"wartvatDiff", "wartvat"}, {"wartbrtDiff", "wartbrt"}, {"cenabrtDiff", "cenabrt"}};

QString Before(const char *name)
{
    return QString(name) + "_Bylo";
}

} // namespace

TShellKorektaPo::TShellKorektaPo(TINgPoCOM &correction) : FCorrection(correction)
{
    SetupShell(kmList, "O", "GUID");
    Permissions = spEdit;
    OnChange("ilosc", [this](TField *) { QuantityChanged(); });
    OnChange("Rodzaj_Przeliczenia", [this](TField *) {
        if (!FFilling)
            KeepDiscount(*GetDataSet());
    });
    OnChange("ilosc;cenanet;cenabrt;rabat;idnvat;kurs;wartnetWal;wartvat;wartbrt;Rodzaj_Przeliczenia",
             [this](TField *) { Recalc(); });
}

// Reading

/// The positions of older documents may be archived by year.
static TSqlText CorrectedPositions(const TINgPoCOM &correction)
{
    const int year = correction["RokKorekty"]->AsInteger();
    return TSqlText::Name(year ? QString("oppo%1").arg(year) : "oppo");
}

/// By position: what the corrections before this one add up to, and the last of them.
TSqlText TShellKorektaPo::StateBefore() const
{
    QList<TSqlText> sums;
    for (const char *const name : Amounts)
        sums += "SUM(K." + TSqlText::Name(name) + ") AS " + TSqlText::Name(name);
    const QVariant own = FCorrection["GUID"]->Value(), corrected = FCorrection["KorektaGUID"]->Value();
    return "SELECT K.guidkorpo, MAX(K.idn) AS ostatnia, " + TSqlText::Joined(sums, ", ") + " FROM " +
           CorrectedPositions(FCorrection) +
           TSqlText(" P STRAIGHT_JOIN v_korekty_pozycji K ON K.guidkorpo = P.GUID "
                    "WHERE (P.idnoperfin = ? OR P.idnoper = ?) AND K.idnoper <> ? "
                    "AND K.idn < IFNULL((SELECT MIN(idn) FROM oppo WHERE idnoper = ?), 2147483647) "
                    "GROUP BY K.guidkorpo",
                    corrected, corrected, own, own);
}

TSqlText TShellKorektaPo::GetDefaultSQL()
{
    QList<TSqlText> columns;
    const auto add = [&](const char *name, const TSqlText &value) {
        columns << value + " AS " + TSqlText::Name(name) << value + " AS " + TSqlText::Name(Before(name));
    };
    const auto onPaper = [](const char *name) {
        const bool holdsCosts = QLatin1String(name) == u"wartnet" || QLatin1String(name) == u"wartbrt";
        return "O." + TSqlText::Name(name) +
               (holdsCosts ? " - _Costs_Within(O.idnoper, O.Rodzaj_Przeliczenia, O.wartnet, "
                             "O.wartnetWal, O.kurs, O.koszt_nabycia, O.WartClo)"
                           : "");
    };
    for (const char *const name : Amounts)
        add(name, onPaper(name) + " + IFNULL(S." + TSqlText::Name(name) + ", 0)");
    for (const char *const name : Terms)
        add(name, "IF(L.idn IS NULL, O." + TSqlText::Name(name) + ", L." + TSqlText::Name(name) + ")");
    const QVariant own = FCorrection["GUID"]->Value();
    // Goods go back the way they came, each its own, unless somebody has chosen another warehouse for the correction.
    for (const auto &[name, of] : {std::pair{"zmagazynu", "domagazynu"}, {"domagazynu", "zmagazynu"}})
        columns << TSqlText("IF((N.zmagazynu, N.domagazynu) = (?, ?), ", FCorrection["domagazynu"]->AsInteger(),
                            FCorrection["zmagazynu"]->AsInteger()) +
                       "O." + TSqlText::Name(of) + ", 0) AS " + TSqlText::Name(name);
    // A stored one shows the positions that it has.
    const bool isStored = !FCorrection.IsNew();
    return "SELECT O.GUID, O.LP, O.rodzaj, O.idntowr, O.towrsymb, O.usluga, O.Jednostka, "
           "O.Rodzaj_Przeliczenia, O.Rodzaj_Przeliczenia AS Rodzaj_Przeliczenia_Bylo, O.idncennik, "
           "O.TypSymbolow, O.ilewopakowaniu, O.przelicznik_jedn_pom, O.waga_jedn, O.oplata_produktowa, "
           "O.opakowanie_zwrotne, O.wspolplatnosc, O.GUID_dostawy, O.termin_waznosci, O.nrseryjny, "
           "O.info, O.info2, O.info3, O.info4, O.kat0, O.kat1, O.kat2, O.kat3, O.kat4, O.kat5, O.kat6, "
           "O.kat7, O.kat8, O.kat9, O.ilosc AS iloscorg, O.ilosc + (SELECT IFNULL(SUM(A.ilosc), 0) "
           "FROM oppo A WHERE A.guidkorpo = O.GUID AND A.GUID_dostawy = O.GUID_dostawy AND " +
           TSqlText("A.idnoper <> ?", own) +
           ") AS zdostawy, (SELECT IFNULL(-SUM(A.ilosc), 0) FROM v_korekty_pozycji A WHERE A.guidkorpo = O.GUID AND " +
           TSqlText("A.idnoper <> ?", own) + ") AS bylowszystkich, " + TSqlText::Joined(columns, ", ") + " FROM " +
           CorrectedPositions(FCorrection) +
           " O LEFT JOIN opng N ON N.GUID = " + TSqlText::Value(FCorrection["KorektaGUID"]->Value()) + " LEFT JOIN (" +
           StateBefore() +
           ") S ON S.guidkorpo = O.GUID LEFT JOIN oppo L ON L.idn = S.ostatnia LEFT JOIN opng W ON W.GUID = O.idnoper "
           "WHERE " +
           (isStored ? TSqlText("O.GUID IN (SELECT guidkorpo FROM oppo WHERE idnoper = ?)", own)
                     : TSqlText("O.idnoperfin = ? AND O.guidkorpo = ''", FCorrection["KorektaGUID"]->Value())) +
           " ORDER BY W.datawystaw, W.idn, O.LP, O.idn"; // as the paper has them, note by note
}

void TShellKorektaPo::ReadCorrected()
{
    if (FCorrection["KorektaGUID"]->AsString().isEmpty())
        throw EError("Nie można otworzyć korekty - brak jej pozycji!");
    const QScopedValueRollback filling(FFilling, true);
    Reopen();
    GetDataSet()->SetLogChanges(false);
    FCorrected = SumPositions(
        *SqlWork->OpenQuery({"CALL kelt_oppo_corr('suma.przed.korekta', ?, ?, ?, '')", FCorrection["GUID"]->Value(),
                             FCorrection["KorektaGUID"]->Value(), FCorrection["RokKorekty"]->AsInteger()}));
    MergeDifferences();
}

void TShellKorektaPo::CreateExtraFields()
{
    for (const auto &[name, of] : Differences)
        AddCalcField(name, ftFMTBcd);
    TShlOperacje::CreateExtraFields();
}

bool TShellKorektaPo::IsChanged() const
{
    return std::ranges::any_of(
        QStringList{"ilosc", "cenanet", "rabat", "idnvat", "wartnetWal", "kurs", "wartbrt", "cenabrt"},
        [this](const QString &name) { return (*this)[name]->AsDecimal() != (*this)[name + "_Bylo"]->AsDecimal(); });
}

void TShellKorektaPo::CalcFieldsHook()
{
    const bool changed = IsChanged();
    for (const auto &[name, of] : Differences)
        (*this)[name]->SetValue(
            QVariant::fromValue(changed ? (*this)[of]->AsDecimal() - (*this)[Before(of)]->AsDecimal() : TDecimal()));
}

void TShellKorektaPo::MergeDifferences()
{
    const QScopedValueRollback filling(FFilling, true);
    const TDataSet &positions = *FCorrection.GetPoDataSet();
    const auto stored = [&](const char *name) { return positions.Lookup("guidkorpo", (*this)["GUID"]->Value(), name); };
    ChangeEveryRow(*GetDataSet(), [&] {
        WriteUnheard([&] {
            const bool corrected = stored("GUID").isValid();
            for (const char *const name : Amounts) {
                const TDecimal difference = corrected ? stored(name).value<TDecimal>() : 0;
                Set(name, (*this)[Before(name)]->AsDecimal() + difference);
            }
            for (const char *const name : Terms)
                Set(name, corrected ? stored(name) : (*this)[Before(name)]->Value());
        });
    });
}

void TShellKorektaPo::CheckStillTrue()
{
    const auto now = SqlWork->OpenQuery(GetDefaultSQL());
    for (int row = 0; row < GetDataSet()->RecordCount(); ++row)
        GetDataSet()->ReadRow(row, [&] {
            bool same = now->Locate("GUID", (*this)["GUID"]->Value());
            for (const char *const name :
                 {"ilosc_Bylo", "cenanet_Bylo", "wartnet_Bylo", "wartbrt_Bylo", "idnvat_Bylo", "bylowszystkich"})
                same = same && (*now)[name]->AsDecimal() == (*this)[name]->AsDecimal();
            if (!same)
                throw EError(
                    "Korygowany dokument zmieniono w tym czasie na innym stanowisku.\nZacznij korektę od nowa.");
        });
}

// What is typed

/// A given value is that of the former quantity, and keeps its price.
void TShellKorektaPo::QuantityChanged()
{
    const TDecimal before = (*this)["ilosc_Bylo"]->AsDecimal(), now = (*this)["ilosc"]->AsDecimal();
    const auto follow = [&](const char *name) {
        if (!before.IsZero())
            Set(name, RoundTo2(Quotient((*this)[Before(name)]->AsDecimal() * now, before)));
    };
    switch ((*this)["Rodzaj_Przeliczenia"]->AsInteger()) {
    case rmNetValueAndVat:
        follow("wartvat");
        [[fallthrough]];
    case rmNetValue:
    case rmNetValueDiscount:
        return follow("wartnetWal");
    case rmGrossValue:
        return follow("wartbrt");
    }
}

void TShellKorektaPo::Recalc()
{
    if (!FFilling)
        RecalcPositionFields(TPositionFields::Short(*GetDataSet()), true, FCorrection.IsForeignCurrency());
}

QString TShellKorektaPo::Refusal() const
{
    const TDecimal original = (*this)["iloscorg"]->AsDecimal(), corrected = (*this)["bylowszystkich"]->AsDecimal(),
                   change = (*this)["ilosc"]->AsDecimal() - (*this)["ilosc_Bylo"]->AsDecimal(),
                   left = original - corrected;
    const auto number = [](const TDecimal &quantity) { return FormatNumber("###,###,##0.00", quantity); };
    if (change < 0 && left + change < 0)
        return QString("Korygowana wartość ilości została przekroczona:\noryginalnie było: %1\ndotychczas "
                       "skorygowano: %2\nmożesz skorygować: %3\nkorygujesz: %4")
            .arg(number(original), number(corrected), number(left), number(change));
    // Such a correction moves goods one way only.
    if (FCorrection.Kind().Group == dgWarehouse && (*this)["ilosc"]->AsDecimal() > (*this)["ilosc_Bylo"]->AsDecimal())
        return "Korekta dokumentu magazynowego może tylko zmniejszyć ilość.\nNa dodatkowy towar wystaw nowy dokument.";
    return {};
}

bool TShellKorektaPo::CanPost()
{
    const QString refusal = FFilling ? QString() : Refusal();
    if (refusal.isEmpty())
        return true;
    GetDataSet()->Cancel();
    if (!FCorrection.Interactive)
        throw EError(refusal);
    DBScreenApp->ShowWarning(refusal);
    throw EAbort(*(*this)["ilosc"]);
}

void TShellKorektaPo::AfterPostHook()
{
    if (!FFilling)
        WriteDifferences();
}

// The correction's own positions

bool TShellKorektaPo::FindPosition()
{
    return FCorrection.GetPoDataSet()->Locate("guidkorpo", (*this)["GUID"]->Value());
}

void TShellKorektaPo::NewPosition()
{
    TShlPo &position = *FCorrection.GetPoShell();
    position.Append();
    position.WriteUnheard([&] {
        CopyCurrentRecord(GetDataSet(), position.GetDataSet(), "idn;GUID;LP;rodzaj");
        position.Set("guidkorpo", (*this)["GUID"]->Value());
        for (const char *const name : Amounts)
            position.Set(name, 0);
    });
}

bool TShellKorektaPo::IssuesMore() const
{
    const int sign = ((*this)["ilosc"]->AsDecimal() - (*this)["ilosc_Bylo"]->AsDecimal()).Sign();
    const TStockDir direction = FCorrection.Kind().StockDir;
    return (*this)["usluga"]->AsInteger() == 0 &&
           ((sign > 0 && direction == sdReceipt) || (sign < 0 && direction == sdIssue));
}

QString TShellKorektaPo::Delivery()
{
    const TDataSetPosition place(FCorrection.GetPoDataSet());
    return FindPosition() ? (*FCorrection.GetPoDataSet())["GUID_dostawy"]->AsString() : QString();
}

void TShellKorektaPo::SetDelivery(const QString &delivery)
{
    TShlPo &position = *FCorrection.GetPoShell();
    const TDataSetPosition place(position.GetDataSet());
    if (!FindPosition())
        return;
    position.WriteUnheard([&] { position.Set("GUID_dostawy", delivery); });
    position.PostIfEditing();
}

void TShellKorektaPo::AddMissingPositions()
{
    ReadEachRow(*GetDataSet(), [this] {
        if (FindPosition())
            return;
        NewPosition();
        FCorrection.GetPoShell()->Post();
    });
}

void TShellKorektaPo::WriteDifferences()
{
    TShlPo &position = *FCorrection.GetPoShell();
    const TDataSetPosition place(position.GetDataSet());
    if (!FindPosition())
        NewPosition();
    position.WriteUnheard([&] {
        const bool changed = IsChanged();
        const int direction = position["ilosc"]->AsDecimal().Sign();
        for (const char *const name : Amounts)
            position.Set(name, changed ? (*this)[name]->AsDecimal() - (*this)[Before(name)]->AsDecimal() : TDecimal());
        for (const char *const name : Terms)
            position.Set(name, (*this)[name]->Value());
        position.Set("Rodzaj_Przeliczenia", (*this)["Rodzaj_Przeliczenia"]->Value());
        position.Set("waga", position["waga_jedn"]->AsDecimal() * position["ilosc"]->AsDecimal());
        // What is taken back goes to the delivery that it came from, if that gave so much; more goods may come from
        // any, until one is named.
        const TDecimal now = position["ilosc"]->AsDecimal();
        if (now < 0)
            position.Set("GUID_dostawy",
                         -now <= (*this)["zdostawy"]->AsDecimal() ? (*this)["GUID_dostawy"]->AsString() : QString(""));
        else if (now.Sign() != direction)
            position.Set("GUID_dostawy", "");
    });
    position.PostIfEditing();
}

void TShellKorektaPo::DropCorrection()
{
    TShlPo &position = *FCorrection.GetPoShell();
    position.PostIfEditing();
    if (FindPosition())
        position.GetDataSet()->Delete();
    GetDataSet()->Delete();
}
