#include "G_ManyPositions.h"

#include "C_PositionChoices.h"
#include "E_GetEditVariant.h"
#include "G_OppoZmpo.h"
#include "documents/engine/C_NgPo.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/forms/TextFiles.h"
#include "masterdata/discounts/C_CsvImport.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/Formats.h"
#include "shell/places/SysIds.h"

QList<TDecimal> SplitIntoParts(const TDecimal &whole, int count, int places)
{
    if (count < 2 || whole <= 0)
        return {};
    TDecimal part = RoundToDecimals(places, Quotient(whole, count));
    if (whole - part * (count - 1) <= 0) // rounded up, it would leave nothing
        part -= TDecimal::FromUnits(1, places);
    if (part <= 0)
        return {};
    QList<TDecimal> parts(count, part);
    parts[0] = whole - part * (count - 1);
    return parts;
}

TShlPo &TGUI_ManyPositions::Positions() const
{
    return *FDocument.GetPoShell();
}

QSet<QString> TGUI_ManyPositions::TaggedKeys() const
{
    QSet<QString> keys;
    for (const QVariant &key : MeantKeysOf(Positions()))
        keys += key.toString();
    return keys;
}

// Values of the ticked positions

void TGUI_ManyPositions::ForTagged(const QString &busy, const QString &field, const std::function<void()> &change)
{
    const QSet<QString> tagged = TaggedKeys();
    if (tagged.isEmpty())
        return DBScreenApp->ShowInfo("Żadna pozycja nie jest zaznaczona.");
    DBScreenApp->ProgressWait(busy);
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    Positions().ForEachPosition([&] {
        if (tagged.contains(FPosition.Value("GUID")) && !FPosition.IsFixed(field))
            change();
    });
}

void TGUI_ManyPositions::SetForTagged(const QString &busy, const QString &field, const QVariant &value)
{
    ForTagged(busy, field, [&] { Positions().Set(field, value); });
}

/// As if each were typed, so that nobody gives more than he may.
void TGUI_ManyPositions::TypeDiscounts(const TDiscountChange &change)
{
    const TDataSet &position = *Positions().GetDataSet();
    const auto given = ChooseDiscount(change, position);
    if (!given)
        return;
    ForTagged("Ustawiam rabat...Proszę czekać", "rabat", [&] {
        DataSetEditIfNeeded(Positions().GetDataSet());
        TField &discount = *Positions()["rabat"];
        const TDecimal wanted = RoundTo2(change.Changed(position, *given)); // documents know no smaller parts
        if (discount.AsDecimal() == wanted)
            return;
        discount.SetText(FormatNumber("0.##", wanted));
        if (discount.AsDecimal() != wanted) // refused, and he has been told why
            throw EAbort();
    });
}

void TGUI_ManyPositions::SetVat()
{
    if (const auto rate = ChooseVatRate())
        SetForTagged("Ustawiam stawkę VAT ...Proszę czekać", "idnvat", *rate);
}

void TGUI_ManyPositions::SetPriceClass()
{
    const auto chosen = ChoosePriceClass();
    if (!chosen)
        return;
    int without = 0;
    ForTagged("Ustawiam klasę cenową...Proszę czekać", "cenanet", [&] {
        Positions().Set("idncennik", *chosen);
        without += !FPosition.TakePriceOfClass();
    });
    TellWithoutPrice(without);
}

void TGUI_ManyPositions::SetRecalcMode(bool all)
{
    const auto mode = ChooseRecalcMode(Positions()["Rodzaj_Przeliczenia"]->AsInteger(), FPosition.Kind());
    if (!mode)
        return;
    FPosition.CountsAsChosen = true;
    const QString busy = "Ustawiam rodzaj przeliczania...Proszę czekać";
    if (!all)
        return SetForTagged(busy, "Rodzaj_Przeliczenia", *mode);
    Positions().ForEachPosition([&] {
        if (!FPosition.IsInvoiced())
            Positions().Set("Rodzaj_Przeliczenia", *mode);
    });
}

void TGUI_ManyPositions::SetSymbols()
{
    if (const auto kind = ChooseKindOfSymbols(Positions()["TypSymbolow"]->AsInteger()))
        ForTagged("Zmieniam symbole... Proszę czekać", "towrsymb", [&] {
            Positions().Set("TypSymbolow", *kind);
            FDocument.Pozycje().RecalcByRodzajPrzeliczenia();
        });
}

void TGUI_ManyPositions::SetCategory(int column)
{
    const QString field = QString("kat%1").arg(column);
    if (const auto value = ChooseCategory(column, Positions()[field]->Value(), FPosition.Header))
        SetForTagged("Ustawiam kategorię kolumnową... Proszę czekać", field, *value);
}

void TGUI_ManyPositions::SetWarehouse(const QString &field, const QString &caption)
{
    if (QVariant warehouse = Positions()[field]->Value(); TPlaces::Place(siMagazyny)->Choose(warehouse, caption))
        ForTagged("Ustawiam magazyn...Proszę czekać", field, [&] { MoveOrdered(field, warehouse); });
}

/// What is ordered in another warehouse leaves from there, too, unless one was chosen for that.
void TGUI_ManyPositions::MoveOrdered(const QString &field, const QVariant &warehouse)
{
    const bool both = field == u"idnmagazyn" && FPosition.Kind().Kind != dkZamowienieWewnetrzne &&
                      Positions()["magazynwys"]->Value() == Positions()["idnmagazyn"]->Value();
    Positions().Set(field, warehouse);
    if (both)
        Positions().Set("magazynwys", warehouse);
}

QList<TCommand> TGUI_ManyPositions::Categories()
{
    QList<TCommand> commands;
    for (int column = 0; column < 10; ++column)
        if (const QString name = CategoryName(column); !name.isEmpty())
            commands += {.Caption = name, .Execute = [=, this] { SetCategory(column); }};
    return commands;
}

QList<TCommand> TGUI_ManyPositions::OfTagged()
{
    const auto ofOrders = [this] { return FPosition.IsOrder(); };
    const auto setDuty = [this] {
        if (TDecimal duty = Positions()["stawkacla"]->AsDecimal();
            DBScreenApp->EditFloat(duty, "Ustaw stawkę celną dla zaznaczonych"))
            SetForTagged("Ustawiam stawki celne...Proszę czekać", "stawkacla", QVariant::fromValue(duty));
    };
    const auto setDueDate = [this] {
        if (QDate day = FDocument["terminrealizacji"]->AsDate();
            DBScreenApp->EditPlannedDate("Podaj termin ralizacji", day))
            SetForTagged("Ustawiam termin realizacji...Proszę czekać", "terminrealizacji", day.startOfDay());
    };
    const auto reserve = [this] {
        if (QVariant reserved = Positions()["reserve"]->AsInteger() != 0;
            GetEditVariant("Ustaw rewzerwację:", "Rezerwuj", evYesNo, reserved))
            SetForTagged("Ustawiam rezerwację...Proszę czekać", "reserve", int(reserved.toBool()));
    };
    const auto warehouse = [this] { SetWarehouse("idnmagazyn", "Wybierz magazyn"); };
    const auto dispatch = [this] { SetWarehouse("magazynwys", "Wybierz magazyn wys."); };
    QList<TCommand> commands;
    for (const TDiscountChange &change : DiscountChanges)
        commands += {.Caption = change.Caption, .Execute = [&change, this] { TypeDiscounts(change); }};
    return commands +
           QList<TCommand>{
               {.Caption = "Ustaw VAT ", .Execute = [this] { SetVat(); }},
               {.Caption = "Ustaw klase cenową", .Execute = [this] { SetPriceClass(); }},
               {.Caption = "Ustaw stawkę celną dla zaznaczonych",
                .Execute = setDuty,
                .Visible =
                    [this] {
                        const TDocKindRec &kind = FDocument.Kind();
                        return kind.IsImport() || (kind.Abroad && kind.IsOrderOf(dpSupplier));
                    }},
               {.Caption = "Zmiana przypisanego symbolu", .Execute = [this] { SetSymbols(); }},
               {.Caption = "Ustaw dla zaznaczonych \"Rodzaj przeliczenia\"",
                .Execute = [this] { SetRecalcMode(false); }},
               {.Caption = "Ustaw dla wszystkich \"Rodzaj przeliczenia\"", .Execute = [this] { SetRecalcMode(true); }},
               {.Caption = "Ustaw datę realizacji dla zaznaczonych", .Execute = setDueDate, .Visible = ofOrders},
               {.Caption = "Ustaw rezerwacje", .Execute = reserve, .Visible = ofOrders},
               {.Caption = "Ustaw magazyn", .Execute = warehouse, .Visible = ofOrders},
               {.Caption = "Ustaw magazyn wysyłkowy", .Execute = dispatch, .Visible = ofOrders}};
}

// Fewer positions, or more

TDecimal TGUI_ManyPositions::BoundQuantity() const
{
    const TField *const issued = Positions().FindField("wydano");
    return std::max(issued ? issued->AsDecimal() : TDecimal(),
                    FPosition.IsOrder() ? Positions()["zrealizowano"]->AsDecimal() : TDecimal());
}

void TGUI_ManyPositions::DeleteTagged(bool tagged)
{
    if (Positions().CheckedRows().isEmpty())
        return DBScreenApp->ShowInfo("Żadna pozycja nie jest zaznaczona.");
    const QVariantList doomed = tagged ? MeantKeysOf(Positions()) : UntickedKeysOf(Positions());
    int kept = 0;
    {
        DBScreenApp->ProgressWait("Usuwam pozycje...Proszę czekać");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        Positions().ForEachPosition([&] {
            if (!doomed.contains(FPosition.Value("GUID")))
                return;
            if (BoundQuantity() > 0 || FPosition.IsInvoiced())
                ++kept;
            else
                FDocument.Pozycje().RepostCurrentPosition();
        });
    }
    TellKeptPositions(kept);
}

void TGUI_ManyPositions::RenumberAsShown()
{
    Positions().RenumberAsShown();
}

TRecalcMode TGUI_ManyPositions::RecalcMode() const
{
    return RecalcModeOf(Positions()["Rodzaj_Przeliczenia"]->AsInteger());
}

/// The first one is what the others leave.
static QList<TDecimal> SharesOf(const TDecimal &whole, const QList<TDecimal> &parts)
{
    const TDecimal all = std::accumulate(parts.begin(), parts.end(), TDecimal());
    QList<TDecimal> shares{whole};
    for (const TDecimal &part : parts.mid(1)) {
        shares += RoundTo2(Quotient(whole * part, all));
        shares[0] -= shares.last();
    }
    return shares;
}

void TGUI_ManyPositions::Divide(const QString &field, const QList<TDecimal> &parts)
{
    TShlPo &position = Positions();
    // A value that was typed in is that of all of them.
    QList<std::pair<QString, QList<TDecimal>>> divided{{field, parts}};
    const TRecalcMode mode = RecalcMode();
    QStringList given{GivenFigure(mode)};
    if (mode == rmNetValueAndVat)
        given += {"wartvat", "wartbrtWal"};
    for (const QString &value : std::as_const(given))
        if (value.startsWith(u"wart") && value != field)
            divided += {value, SharesOf(position[value]->AsDecimal(), parts)};
    const auto take = [&](int part) {
        for (const auto &[name, values] : std::as_const(divided))
            position.Set(name, values[part]);
        if (field == u"ilosc" && position.FindField("iloscdo") && position["iloscdo"]->AsDecimal() != 0)
            position.Set("iloscdo", parts[part]);
        position.PostIfEditing();
    };
    {
        const TDataSetPosition source(position.GetDataSet());
        const QString bookmark = position.GetDataSet()->Bookmark();
        for (int part = 1; part < parts.size(); ++part) {
            position.AppendPart();
            take(part);
            position.GetDataSet()->GotoBookmark(bookmark);
        }
        take(0);
    }
    RenumberAsShown();
}

/// What it cost to bring the goods, when it is a part of the value that was typed.
static TDecimal CostsInValue(const TDataSet &row)
{
    return row["Rodzaj_Przeliczenia"]->AsInteger() == rmGrossValue
               ? AmountOrZero(row, "koszt_nabycia") + AmountOrZero(row, "WartClo")
               : 0;
}

/// Parts share the supplier's value. The costs are shared out to them anew.
static void PostWithoutCosts(TShlPo &position)
{
    const TDataSet &row = *position.GetDataSet();
    if (const TDecimal costs = CostsInValue(row); costs != 0) {
        position.Set("wartbrt", row["wartbrt"]->AsDecimal() - costs);
        position.Post();
    }
}

/// A number that isn't possible is asked for again: typed behind the question, the next one would change the positions.
void TGUI_ManyPositions::SplitPosition()
{
    if (!FPosition.MayChange("ilosc"))
        return;
    for (int count = 1; DBScreenApp->EditInteger(count, "Na ile pozycji:") && count > 1;) {
        Positions().PostIfEditing();
        const TDataSet &row = *Positions().GetDataSet();
        const bool byPrice = row["usluga"]->AsInteger() > 0 && row["ilosc"]->AsDecimal() == 1;
        const QString field = byPrice ? GivenFigure(RecalcMode()) : "ilosc";
        const TDecimal whole = row[field]->AsDecimal() - (field == u"wartbrt" ? CostsInValue(row) : 0);
        const QList<TDecimal> parts = SplitIntoParts(whole, count, byPrice ? 2 : 0);
        if (parts.isEmpty()) {
            DBScreenApp->ShowWarning(QString("Tej pozycji nie można podzielić na %1.").arg(count));
        } else if (!byPrice && parts.first() < BoundQuantity()) {
            DBScreenApp->ShowWarning("Z tej pozycji wydano już więcej, niż by w niej zostało.");
        } else {
            PostWithoutCosts(Positions());
            return Divide(field, parts);
        }
    }
}

void TGUI_ManyPositions::ExtractQuantity()
{
    if (!FPosition.MayChange("ilosc"))
        return;
    for (TDecimal extracted = 1; DBScreenApp->EditFloat(extracted, "Jaką ilość wydzielić:") && extracted > 0;) {
        Positions().PostIfEditing();
        const TDecimal rest = Positions()["ilosc"]->AsDecimal() - extracted;
        if (rest < 0) {
            DBScreenApp->ShowWarning("Pozycja nie ma takiej ilości.");
        } else if (rest < BoundQuantity()) {
            DBScreenApp->ShowWarning("Z tej pozycji wydano już więcej, niż by w niej zostało.");
        } else {
            PostWithoutCosts(Positions());
            return Divide("ilosc", {rest, extracted});
        }
    }
}

// Import

void TGUI_ManyPositions::ImportFromCsv()
{
    Positions().CancelIfEditing();
    QString file;
    if (!DBScreenApp->OpenFileDialog(file, "CSV", "CSV format (*.CSV)|*.CSV"))
        return;
    const QList<QStringList> lines = ParseCsv(ReadTextFile(file), u';').mid(1); // the first one names the columns
    if (lines.isEmpty())
        return DBScreenApp->ShowInfo("Plik nie zawiera pozycji.");
    TFProgressWizard &progress = ProgressWizard();
    progress.Start("Import pliku CSV", {}, int(lines.size()));
    for (int row = 0; row < lines.size(); ++row) {
        const QStringList &line = lines[row];
        progress.StepBy(1);
        progress.SetProgressText(
            QString("Postęp %1 z %2 %3%").arg(row + 1).arg(lines.size()).arg((row + 1) * 100 / lines.size()));
        const QString symbol = line.value(0).trimmed();
        const QString goods =
            SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE deleted = 0 AND symbol = ? LIMIT 1", symbol});
        const auto quantity = ParseNumber(line.value(1).trimmed());
        if (goods.isEmpty() || symbol.isEmpty()) {
            progress.AddError(QString("Nie znaleziono towaru o symbolu \"%1\" ").arg(symbol));
            continue;
        }
        if (!quantity) {
            progress.AddError(QString("Towar \"%1\": \"%2\" to nie ilość.").arg(symbol, line.value(1)));
            continue;
        }
        try {
            TShlPo &position = Positions();
            position.Append();
            position.Set("idntowr", goods);
            position.Set("ilosc", *quantity);
            if (const int warehouse = line.value(2).trimmed().toInt(); warehouse != 0)
                if (FPosition.IsOrder())
                    MoveOrdered("idnmagazyn", warehouse);
            const std::pair<const char *, int> notes[]{{"info", 3}, {"info4", 4}, {"uwagi", 5}};
            for (const auto &[field, column] : notes)
                if (!line.value(column).isEmpty())
                    position.Set(field, line.value(column));
            position.Post();
            progress.AddLine(QString("Wprowadzono towar o symbolu \"%1\" ").arg(symbol));
        } catch (const std::exception &) {
            progress.AddExceptionError(symbol);
            Positions().CancelIfEditing();
        }
    }
    progress.Finish();
}
