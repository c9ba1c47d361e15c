#include "C_Umowy.h"

#include "C_EventOrders.h"
#include "crm/contracts/E_ZleceniaKosztoweWizard.h"
#include "crm/model/C_EventCommands.h"
#include "documents/header/C_HeaderTexts.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

// The order document of an offer

TShlOfferHeader::TShlOfferHeader()
{
    SetupShell(kmList, "Z", "GUID");
}

void TShlOfferHeader::SetEventGUID(const QString &event)
{
    FEvent = event;
    Reopen();
}

TSqlText TShlOfferHeader::GetDefaultSQL()
{
    return {"SELECT Z.* FROM v_crm_offers Z WHERE Z.commisionGUID = ?", FEvent};
}

TShlOfferPositions::TShlOfferPositions()
{
    SetupShell(kmList, "P", "GUID");
    FieldDefs() = {Col("towrsymb", "Symbol", 14),
                   Col("towrnazwa", "Nazwa towaru", 40),
                   Quantity("ilosc", "Ilość"),
                   Col("JednostkaStr", "J.m.", 6),
                   Price("cenanet", "Cena netto"),
                   Col("rabat", "Rabat").Format("0.##\"%\";-0.##\"%\";\"\""),
                   Money("wartnet", "Wartość netto").Sum(),
                   Col("terminrealizacji", "Termin").Format("yyyy-mm-dd"),
                   Quantity("Dostepne", "Dostępne"),
                   Quantity("RzeczywiscieZrealizowano", "Zrealizowano"),
                   Col("pozostalodni", "Pozostało dni").Hidden(),
                   Quantity("W_Magazynie", "W magazynie").Hidden(),
                   Quantity("zarezerwowano", "Zarezerwowano").Hidden(),
                   Quantity("DoRealizacji", "Do realizacji").Hidden(),
                   Col("uwagi", "Uwagi", 30).Hidden(),
                   Col("wersja", "Wersja").Hidden()};
}

void TShlOfferPositions::SetOrderGUID(const QString &order)
{
    FOrder = order;
    Reopen();
}

void TShlOfferPositions::ShowVersion(int version)
{
    GetDataSet()->SetFilter(QString("wersja = %1").arg(version));
    GetDataSet()->SetFiltered(true);
}

TSqlText TShlOfferPositions::GetDefaultSQL()
{
    return {"SELECT P.GUID, P.idnNG, P.rodzaj, P.Lp, P.idntowr, P.towrsymb, P.towrnazwa, "
            "P.usluga, P.ilosc, P.zrealizowano, P.ilosc - P.zrealizowano AS DoRealizacji, "
            "IFNULL(T.ilosc, 0) AS W_Magazynie, IFNULL(T.zarezerwowano, 0) AS zarezerwowano, "
            "IFNULL(T.ilosc - T.zarezerwowano * (1 - P.reserve), 0) AS Dostepne, P.reserve, P.rabat, "
            "P.cenanet, P.WartnetWal AS wartnet, P.kurs, P.idnvat, P.zlecono, P.MagTyp, P.terminrealizacji, "
            "DATEDIFF(P.terminrealizacji, CURRENT_DATE) AS pozostalodni, J.Nazwa AS JednostkaStr, P.uwagi, P.wersja, "
            "IFNULL((SELECT SUM(o.ilosc) FROM oppo o WHERE o.GUIDzm = P.GUID), 0) AS RzeczywiscieZrealizowano "
            "FROM zmpo P LEFT JOIN TowrPo T ON T.idntowr = P.idntowr AND T.magazyn = P.idnmagazyn "
            "LEFT JOIN Jednostki J ON J.idn = P.jednostka "
            "WHERE P.idntowr <> '' AND P.idnNG = ? ORDER BY P.wersja, P.Lp, P.idn",
            FOrder};
}

// The event

TShlEUmowy::TShlEUmowy(TKindKey defaultKind) : TShellEKontraktyZlecenia(defaultKind) {}

/// Whoever works with events need not be one who keeps contracts and orders.
void TShlEUmowy::BeforeOpenForKey(const QVariant &key)
{
    TShellEKontraktyZlecenia::BeforeOpenForKey(key);
    const auto kind = GetEventKind(key.toString());
    RightName = kind && IsCostOrderKind(*kind) ? ContractsRight : "";
}

void TShlEUmowy::AfterEditEvents()
{
    TShellEKontraktyZlecenia::AfterEditEvents();
    if (Cancelled || !HasRecords())
        return;
    Dokumenty.SetEventGUID(GetKeyValue());
    if (IsOffer() && OpenMode() != omNew)
        LoadOrder();
}

/// Opened only to be looked at, the event shows what it holds itself.
void TShlEUmowy::TakeFromOrder(const char *field, const QVariant &value)
{
    TField *const own = FieldByName(field);
    if (OpenMode() != omEdit || ReadOnly() || own->Value() == value)
        return;
    EditIfNeeded();
    own->SetValue(value);
}

void TShlEUmowy::LoadOrder()
{
    Oferta.SetEventGUID(GetKeyValue());
    Pozycje.SetOrderGUID(Oferta.HasRecords() ? Oferta.KeyValue().toString() : QString());
    Pozycje.ShowVersion(OfferVersion());
    if (!Oferta.HasRecords())
        return;
    const QString number = Oferta["nrzamw"]->AsString();
    if (number.compare(FieldByName("nrwewn")->AsString(), Qt::CaseInsensitive) != 0) {
        TakeFromOrder("nrwewn", InternalNumberInCapitals() ? number.toUpper() : number);
        if (!Oferta["terminrealizacji"]->IsNull())
            TakeFromOrder("DeadLine", Oferta["terminrealizacji"]->Value());
    }
    if (const QString remarks = Oferta["uwagi"]->AsString(); !remarks.isEmpty())
        TakeFromOrder("Opis", remarks);
}

void TShlEUmowy::ApplyRecord()
{
    const auto isChanged = [this](const char *name) {
        return FieldByName(name)->Value().toString() != FieldByName(name)->OldValue().toString();
    };
    const bool hasOrder = IsOffer() && Oferta.HasRecords();
    const QVariant order = hasOrder ? Oferta.KeyValue() : QVariant();
    const QVariant due = hasOrder && isChanged("DeadLine") ? FieldByName("DeadLine")->Value() : QVariant();
    const QString remarks = RemarksOf(FieldByName("Opis")->AsString());
    const QString former = hasOrder ? Oferta["uwagi"]->AsString() : QString();
    // Remarks that a colleague has deleted there do not come back with whatever else is saved here.
    const bool isDescribedAnew = hasOrder && former != remarks && isChanged("Opis");
    TShellEKontraktyZlecenia::ApplyRecord();
    if (due.isNull() && !isDescribedAnew)
        return;
    if (!due.isNull())
        SqlWork->ExecSQL({"UPDATE zmng SET terminrealizacji = ? WHERE GUID = ?", due, order});
    if (isDescribedAnew && SqlWork->ExecSQL({"UPDATE zmng SET uwagi = ? WHERE GUID = ? AND IFNULL(uwagi, '') = ?",
                                             remarks, order, former}) == 0)
        throw EError("Ktoś inny zmienił w tym czasie uwagi tej oferty. Otwórz ją ponownie, aby je zobaczyć.");
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), [order, isDescribedAnew, card = QPointer(this)] {
        if (isDescribedAnew && card && card->Oferta.IsActive())
            card->Oferta.Reopen();
        TPlaces::Broadcast(RECORDSCHANGED, int(siZamowienia), QVariantList{order});
    });
}

void TShlEUmowy::AfterCloseHook()
{
    TShellEKontraktyZlecenia::AfterCloseHook();
    Oferta.Close();
    Pozycje.Close();
    Dokumenty.Close();
}
