#include "C_PlacesKasa.h"

#include "E_KasaBank.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/EDateRange.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/data/Formats.h"
#include "reports/print/TRAutoPresentRep.h"

/// Where he has typed the last new one. At first, and when the list leaves that desk out, where he is.
TDesk TDBPlacesKasa::DeskOfNext()
{
    if (!List().HasRecords())
        return FTyped;
    const TDataSet &rows = *List().GetDataSet();
    for (int place = 0; place < rows.RecordCount(); ++place)
        if (rows.ValueAt(place, List()["nrkasy"]) == FTyped.Number)
            return FTyped;
    return List().Desk();
}

/// On the day of the document to which the user has gone himself, as long as that report is open. Whoever has looked
/// something up, or mended it, goes on where he has typed. Whoever has gone to a row of another desk may mean that, and
/// has to say so.
bool TDBPlacesKasa::BeginDocument(std::unique_ptr<TINgPoCOMKasaBank> &document)
{
    const bool cash = FGroup == dgCash, hasCurrent = List().HasRecords();
    TDesk desk = DeskOfNext();
    if (DKasaBank->AllowedDesks(FGroup).isEmpty()) {
        DBScreenApp->ShowError(
            cash ? "Nie posiadasz uprawnień do żadnej kasy.\nTworzenie dokumentu zostało anulowane."
                 : "Nie posiadasz uprawnień do żadnego banku.\nTworzenie dokumentu zostało anulowane.");
        return false;
    }
    const bool isClear = !hasCurrent || List().Desk() == desk || List().KeyValue() == LookedUp;
    if (!DKasaBank->ChooseDesk(desk, cash ? "Wybierz kasę" : "Wybierz rachunek bankowy", {}, isClear))
        return false;
    QStringList kinds = cash ? QStringList{"KP - wpłata do kasy", "KW - wypłata z kasy"}
                             : QStringList{"Wpływ na rachunek", "Wypłata z rachunku"};
    if (DKasaBank->IsJustBegun({desk})) // what it held before the company came to this program
        kinds += "Bilans otwarcia";
    const int kind = DBScreenApp->ChooseRadio(cash ? "Nowy dokument kasowy" : "Nowa operacja bankowa", kinds);
    if (kind < 0)
        return false;
    const TRaport raport = kind == 2 ? DKasaBank->OpenRaport(desk) : DKasaBank->RaportOfDay(desk);
    if (kind == 2)
        return document->ActivateByState(omEdit, DKasaBank->OpeningOf(desk));
    const bool inRaport =
        hasCurrent && List().Desk().Number == desk.Number && List()["nrraportu"]->AsString() == raport.Number &&
        DocKinds(List()["rodzaj"]->AsInteger()).SettlementKind != seNone; // an opening balance, perhaps of a feast
    const QDate day = inRaport && List().KeyValue() != LookedUp   ? List()["datawystaw"]->AsDate()
                      : desk == FTyped && FTypedDay >= raport.Day ? FTypedDay
                      : inRaport                                  ? DKasaBank->LastDay(raport)
                                                                  : QDate::currentDate();
    document = std::make_unique<TINgPoCOMKasaBank>(raport);
    return document->NewPayment(kind == 0, {}, OpenDay(desk.Group, day));
}

bool TDBPlacesKasa::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &)
{
    if (mode == omDelete ||
        !CheckOperation(roOther, GetLevel(), FGroup == dgCash ? "opng|rodzaj|KS|visible" : "opng|rodzaj|BN|visible"))
        return false;
    auto document = std::make_unique<TINgPoCOMKasaBank>();
    return (mode == omNew ? BeginDocument(document) : document->ActivateByState(mode, KeyOrCurrent(key))) &&
           Edit(*document);
}

bool TDBPlacesKasa::Edit(TINgPoCOMKasaBank &document)
{
    const bool isNew = document.IsNew(), saved = TEKasaBank(document).OpenRecord(document);
    if (saved && isNew) {
        FTyped = document.Raport().Desk;
        FTypedDay = document["datawystaw"]->AsDate();
    }
    LookedUp = document.KeyValue();
    if (saved && List().IsActive())
        List().LocateKey(document.KeyValue());
    return saved;
}

void TDBPlacesKasa::ViewItem(const QVariant &key)
{
    ModifyItem(key, omOther);
}

bool TDBPlacesKasa::CloseRaport(const TDesk &desk)
{
    const int balance = FGroup == dgCash ? dkBilansKasy : 38;
    if (!CheckKindRight(balance, roNew))
        return false;
    const TRaport open = DKasaBank->OpenRaport(desk);
    const QDate today = QDate::currentDate();
    QDate day = today > open.Day ? today : DKasaBank->LastDay(open);
    QString next = NextRaportNumber(open.Number, day.year());
    const auto close = [&] {
        const QString doubt = DKasaBank->DoubtAboutNext(open, day);
        if (!doubt.isEmpty() && !DBScreenApp->AskYesNo(doubt, false))
            return false;
        DKasaBank->CloseRaportKasowy(open, next, day);
        return true;
    };
    if (!AskNextRaport(open.Number, FormatNumber(MoneyFormat, DKasaBank->Balance(open)), next, day, close))
        return false;
    FTyped = desk;
    FTypedDay = {};
    if (List().IsActive()) // the next document begins at the desk where the user is
        List().LocateKey(DKasaBank->OpeningOf(desk));
    return true;
}

void TDBPlacesKasa::PrintReport(const QVariant &document)
{
    RAutoPresentRep->PresentObject("RAPKAS", document);
}

bool TDBPlacesKasa::ShowCashStateWizard()
{
    const QString caption = "Rozliczenie kasy - zestawienie zbiorcze wpłat od handlowców";
    const QDate today = QDate::currentDate();
    int kind = 0;
    QDate from(today.year(), today.month(), 1), to = today;
    if (!EDateRangeExecute(caption, kind, from, to))
        return false;
    TFlatCDSShell sums(
        "SELECT O.AkwizytorGUID AS GUID, IFNULL(A.nazwa, '(bez handlowca)') AS handlowiec, K.nazwakasy, "
        "COUNT(*) AS wplat, SUM(O.zaplacono) AS kwota, W.Symbol AS waluta, SUM(O.CKwota) AS kwotapln FROM opng O "
        "JOIN kasy K ON K.idn = O.nrkasy JOIN waluty W ON W.IDN = K.waluta "
        "LEFT JOIN kontrah A ON A.GUID = O.AkwizytorGUID WHERE " +
        TSqlText("O.rodzaj = ? AND O.deleted = 0 AND O.datawystaw BETWEEN ? AND ? AND ", int(dkKP), from, to) +
        VisibleDocuments("O", {dgCash}) + " AND " + DSlowniki->ShlKasy.Condition("O.nrkasy") +
        " GROUP BY O.AkwizytorGUID, O.nrkasy ORDER BY handlowiec, O.nrkasy");
    sums.FieldDefs() = {Col("handlowiec", "Handlowiec", 30),
                        Col("nazwakasy", "Kasa", 18),
                        Col("wplat", "Wpłat", 7),
                        Money("kwota", "Kwota"),
                        Col("waluta", "Waluta", 6),
                        Money("kwotapln", "Kwota w PLN").Sum()};
    sums.Reopen();
    return EDBChoiceExecute(caption, sums, {.Size = QSize(780, 360)});
}
