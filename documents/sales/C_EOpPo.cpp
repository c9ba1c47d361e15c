#include "C_EOpPo.h"

#include <QVariantList>

#include "documents/buffer/C_BufferCalls.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_NgPo.h"
#include "documents/engine/C_PozycjeRules.h"
#include "documents/values/C_PositionRules.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

TShlEOpPo::TShlEOpPo(TINgPoCOM &header) : TShlPo(header)
{
    SetupShell(kmList, "O", "GUID");
    DefaultSQL =
        "SELECT 0 AS poletechniczne, 0 AS LocalDeleted, CAST(0 AS DECIMAL(18,6)) AS IloscMax, O.*, "
        "Z.zrealizowano AS zm_zrealizowano, Z.ilosc AS zm_ilosc, Z.CenaNetWalzRab AS zm_cena, "
        "T.wyroznik, T.kod_kreskowy, "
        "CONCAT(T.lokalizacja1, ' ', T.lokalizacja2, ' ', T.lokalizacja3, ' ', T.lokalizacja4) AS lokalizacja, "
        "IFNULL(en.tostr, '') AS transl_en, P.opis AS przelicznik FROM oppo O "
        "LEFT JOIN TowrNg T ON O.idntowr = T.GUID LEFT JOIN zmpo Z ON Z.GUID = O.GUIDzm "
        "LEFT JOIN lang_translations en ON en.object_name = 'TowrNg' AND en.object_key = T.GUID "
        "AND en.to_lang = 'en' "
        "LEFT JOIN przeliczniki P ON P.GUID = O.id_przelicznika LEFT JOIN opng N ON N.GUID = O.idnoper "
        "ORDER BY N.idn, O.LP, O.idn"; // delivery note by delivery note
}

/// An invoice made from delivery notes shows theirs with its own. Those that it gives back are hidden until it is
/// saved.
TSqlText TShlEOpPo::PrepareBaseSQL()
{
    const bool fromNotes = Header.IsInvoiceFromWZ();
    MasterLinkField = fromNotes ? "idnoperfin" : "idnoper";
    GetDataSet()->SetFilter(fromNotes ? QString("idnoperfin = '%1'").arg(Header.GetHeaderGUID()) : QString());
    GetDataSet()->SetFiltered(fromNotes);
    return TShlPo::PrepareBaseSQL();
}

bool TShlEOpPo::IsOwn() const
{
    return !Header.IsInvoiceFromWZ() || FieldByName("idnoper")->AsString() == Header.GetHeaderGUID();
}

void TShlEOpPo::CreateExtraFields()
{
    FUnits = Lookups::Units;
    AddCalcField("JednostkaStr", ftString, "J.m.");
    AddCalcField("Calc_CenaZakupu", ftFMTBcd, "Cena zakupu")->SetDisplayFormat(PriceFormat);
    // Other documents change these while this one is open.
    LeaveToServer("wartmag;cenamag;ilosczreal;wydano;wydanie_rezerwacja;usedbylififo;wartpozost;iloscpozost;localtime");
    TShlPo::CreateExtraFields();
}

void TShlEOpPo::CalcFieldsHook()
{
    TShlPo::CalcFieldsHook();
    const TDataSet &row = *GetDataSet();
    row["JednostkaStr"]->SetValue(LookupText(FUnits, row["Jednostka"]->Value()));
    if (const TDecimal quantity = row["ilosc"]->AsDecimal(); quantity != 0)
        row["Calc_CenaZakupu"]->SetValue(QVariant::fromValue(row["wartnet"]->AsDecimal().DividedBy(quantity, 4)));
}

// One position

void TShlEOpPo::NewRecord()
{
    TShlPo::NewRecord();
    for (TField *const value :
         GetDataSet()->FieldList("wartnet;wartnetWal;wartvat;wartbrt;wartbrtWal;cenabrt;iloscdo;wydano"))
        value->SetValue(0);
    Set("Grupuj", 1);
    Set("GUIDzm", "");
    Set("St_Zakup", Kind().Kind == dkZakupInwestycyjny ? 1 : Kind().Kind == dkSprzedazSrodka ? 2 : 0);
    Set("Tymczasowa", Header["Tymczasowa"]->Value());
    PlaceInWarehouses();
}

void TShlEOpPo::CopyMasterKey()
{
    if (!FieldByName("idnoper")->AsString().isEmpty() && !IsOwn())
        return; // it stays on its delivery note
    Set("idnoper", Header.GetHeaderGUID());
    if (FieldByName("IdnWZ")->AsString().isEmpty())
        Set("idnoperfin", Header.GetHeaderGUID());
}

void TShlEOpPo::PlaceInWarehouses()
{
    // One that realises an order moves the goods where they were ordered, one that corrects another where that did.
    const auto names = [this](const char *field) { return !FieldByName(field)->AsString().isEmpty(); };
    const bool hasOwn = (names("GUIDzm") || names("GUID_ZmPo_MM") || names("guidkorpo")) &&
                        (FieldByName("zmagazynu")->AsInteger() != 0 || FieldByName("domagazynu")->AsInteger() != 0);
    const TShlOperacje &given = hasOwn ? static_cast<TShlOperacje &>(*this) : Header;
    const TPositionPlace place =
        PlaceOfPosition({Header.Kind().Kind, given["zmagazynu"]->AsInteger(), given["domagazynu"]->AsInteger()},
                        FieldByName("ilosc")->AsDecimal(), FieldByName("wartnet")->AsDecimal());
    Set("rodzaj", place.Kind);
    Set("zmagazynu", place.Source);
    Set("domagazynu", place.Target);
}

void TShlEOpPo::BeforePostHook()
{
    TShlPo::BeforePostHook();
    // What comes back is taken off what was delivered, also on an invoice for both. A service on a collective
    // correction may be an additional charge.
    const TDocKindRec &kind = IsOwn() ? Header.Kind() : DocKinds(FieldByName("rodzaj")->AsInteger());
    if (kind.TakesBack() && (kind.IsNote() || FieldByName("usluga")->AsInteger() <= 0)) {
        for (const char *const field : {"wartnetWal", "wartvat", "wartbrt", "ilosc"}) // one of the values may be given
            Set(field, -FieldByName(field)->AsDecimal().Abs());
    } else if (!IsOwn() && FieldByName("ilosc")->AsDecimal() < 0 && FieldByName("guidkorpo")->AsString().isEmpty())
        throw EError("Wydanie nie może mieć ujemnej ilości. Zwrot towaru wymaga korekty albo dokumentu zwrotu.");
    if (!Header.IsCorrection())
        Set("kurs", Header["kurs"]->Value());
    if (!IsOwn())
        return; // the rest is the delivery note's
    if (Header.IsInvoiceFromWZ() && FieldByName("usluga")->AsInteger() <= 0)
        throw EError(OnlyServicesBesideNotes);
    PlaceInWarehouses();
    for (const char *const field : {"datasprzed", "datawystaw", "datawplywu", "Tymczasowa"})
        Set(field, Header[field]->Value());
    if (!Header.IsCorrection())
        Set("kontridn", Header["kontridn"]->AsInteger());
}

void TShlEOpPo::BeforeDeleteHook()
{
    Header.Pozycje().CheckNotInvoiced();
}

void TShlEOpPo::TakeBooks()
{
    const QVariant goods = FieldByName("idntowr")->Value(), key = FieldByName("GUID")->Value();
    if (Header.Kind().Kind != dkInwentaryzacja || goods.toString().isEmpty())
        return;
    bool isCounted = false; // by another position
    ReadEachPosition([&] {
        isCounted = isCounted || (FieldByName("idntowr")->Value() == goods && FieldByName("GUID")->Value() != key);
    });
    const QVariant warehouse = Header[Header["zmagazynu"]->AsInteger() != 0 ? "zmagazynu" : "domagazynu"]->Value();
    const QVariantList books = SqlWork->GetRowValues(
        {"SELECT IF(?, 0, _Books_On(GUID, ?, ?, ?)), IF(?, cenaewid, _Cost_Of_Goods(GUID, cenazkpnet)) FROM TowrNg "
         "WHERE GUID = ?",
         int(isCounted), warehouse, Header["datawplywu"]->Value(), Header.GetHeaderGUID(),
         int(EvidencePriceOnStockTaking()), goods});
    const QVariant found = FieldByName("iloscjest")->Value();
    Set("cenanet", books.value(1));
    Set("iloscbylo", books.value(0));
    Set("iloscjest", found);
}

void TShlEOpPo::SyncStockTakingQuantities(const TField &changed)
{
    if (Header.Kind().SubType == dtStockTaking)
        FollowCountedQuantity(*GetDataSet(), changed);
}

// All positions

TSqlText TShlEOpPo::UnsentToBuffer() const
{
    std::map<std::array<TDecimal, 3>, QVariantList> orders;
    ReadEachPosition([&] {
        if (!FieldByName("zm_zrealizowano")->IsNull())
            orders[{FieldByName("zm_zrealizowano")->AsDecimal(), FieldByName("zm_ilosc")->AsDecimal(),
                    FieldByName("zm_cena")->AsDecimal()}] += FieldByName("GUID")->Value();
    });
    TSqlText statements = UnsentRows(*GetDataSet(), "oppo_e", "oppo");
    for (const auto &[ordered, positions] : orders)
        statements += TSqlText("UPDATE oppo_e FORCE INDEX (GUID) SET zm_zrealizowano = ?, zm_ilosc = ?, zm_cena = ? "
                               "WHERE GUID IN (?); ",
                               ordered[0], ordered[1], ordered[2], positions);
    return statements;
}

// Positions of warehouse documents on an invoice. Each is one row of theirs: it keeps its goods and its moves, and says
// whose it is. Whoever was first has it, as a save compares what it changes.

/// What each position of delivery notes bears of their duty; those of newer ones have it among their costs.
static QHash<QString, TDecimal> DutyOfNotes(const QStringList &documents)
{
    QHash<QString, TDecimal> duties;
    const auto rows = SqlWork->OpenQuery(
        {"SELECT P.GUID, _Costs_Within(P.idnoper, P.Rodzaj_Przeliczenia, P.wartnet, P.wartnetWal, P.kurs, "
         "P.koszt_nabycia, P.WartClo) - P.koszt_nabycia AS clo FROM opng N JOIN oppo P ON P.idnoper = N.GUID "
         "WHERE N.GUID IN (?) AND N.wartclo <> 0",
         QVariantList(documents.begin(), documents.end())});
    for (; !rows->Eof(); rows->Next())
        duties[(*rows)["GUID"]->AsString()] = (*rows)["clo"]->AsDecimal();
    return duties;
}

void TShlEOpPo::AttachDocuments(const QStringList &documents)
{
    if (documents.isEmpty())
        return;
    TClientDataSet &rows = *GetDataSet();
    PostIfEditing();
    rows.SetFiltered(false); // they do not belong to it yet
    const auto show = qScopeGuard([&] { rows.SetFiltered(true); });
    rows.AppendRows(AddSQLWhere(DefaultSQL, {"O.idnoper IN (?) AND O.idnWZ = ''",
                                             QVariantList(documents.begin(), documents.end())}),
                    "GUID");
    const QHash<QString, TDecimal> duties = Kind().Buys() ? DutyOfNotes(documents) : QHash<QString, TDecimal>();
    ForEachPosition([&] {
        if (!FieldByName("IdnWZ")->AsString().isEmpty() || !documents.contains(FieldByName("idnoper")->AsString()))
            return;
        Set("IdnWZ", Header.GetHeaderGUID());
        Set("idnoperfin", Header.GetHeaderGUID());
        // It stays in the value of the goods, also when their price changes. But no supplier charges it, or its tax.
        if (const auto duty = duties.constFind(FieldByName("GUID")->AsString()); duty != duties.cend()) {
            PutAmount(rows, "WartClo", 0);
            PutAmount(rows, "koszt_nabycia", rows["koszt_nabycia"]->AsDecimal() + *duty);
        }
        if (Header.Kind().IsImport())
            AdjustPositionVat(*Header.GetDataSet(), rows); // a foreign supplier charges none
    });
    if (IsExportKind(Header.Kind().Kind))
        SetZeroVatForExport(*Header.GetDataSet(), rows);
}

void TShlEOpPo::DetachDocuments(const QStringList &documents)
{
    TClientDataSet &rows = *GetDataSet();
    PostIfEditing();
    rows.SetFiltered(false);
    const auto show = qScopeGuard([&] { rows.SetFiltered(true); });
    ForEachPosition([&] {
        if (!documents.contains(FieldByName("idnoper")->AsString()))
            return;
        rows.RevertRecord();
        if (FieldByName("IdnWZ")->AsString().isEmpty())
            return;
        Set("IdnWZ", "");
        Set("idnoperfin", FieldByName("idnoper")->Value());
    });
}

QStringList TShlEOpPo::AttachedDocuments() const
{
    QStringList documents;
    if (Header.IsInvoiceFromWZ())
        ReadEachPosition([&] { documents += FieldByName("idnoper")->AsString(); });
    documents.removeAll(Header.GetHeaderGUID());
    documents.removeDuplicates();
    return documents;
}

void TShlEOpPo::PriceReturned()
{
    static const char *const figures[] = {"idnvat", "rabat", "cenanet"};
    QHash<QString, QVariantList> priced;
    ReadEachPosition([&] {
        QVariantList price;
        bool isOther = false;
        for (const char *const name : figures) {
            price += FieldByName(name)->Value();
            isOther = isOther || FieldByName(name)->OldValue() != price.last();
        }
        if (isOther && !IsOwn())
            priced[FieldByName("GUID")->AsString()] = price;
    });
    if (!priced.isEmpty())
        ForEachPosition([&] {
            const QVariantList price = priced.value(FieldByName("guidkorpo")->AsString());
            for (int i = 0; i < price.size(); ++i)
                if (FieldByName(figures[i])->Value() != price[i])
                    Set(figures[i], price[i]);
        });
}

void TShlEOpPo::CheckAttached() const
{
    if (!Header.IsInvoiceFromWZ())
        return;
    QVariantList keys, taken;
    TDecimal quantity, net, gross;
    const auto asRead = [this](const char *name) { return FieldByName(name)->OldValue().value<TDecimal>(); };
    ReadEachPosition([&] {
        if (IsOwn())
            return;
        keys += FieldByName("GUID")->Value();
        if (FieldByName("IdnWZ")->OldValue().toString().isEmpty())
            taken += FieldByName("idnoper")->Value();
        quantity += asRead("ilosc");
        net += asRead("wartnet");
        gross += asRead("wartbrt");
    });
    if (const QVariantList other =
            SqlWork->GetRowValues({"SELECT N.nrdokmag, F.nrdokfin FROM oppo P JOIN opng N ON N.GUID = P.idnoper "
                                   "JOIN opng F ON F.GUID = P.idnWZ WHERE P.GUID IN (?) AND P.idnWZ <> ? LIMIT 1",
                                   keys, Header.GetHeaderGUID()});
        !other.isEmpty())
        throw EError(QString("Dokument %1 ma już fakturę %2: wystawiono ją w tym czasie na innym stanowisku.")
                         .arg(other[0].toString(), other[1].toString()));
    const QVariantList stored = SqlWork->GetRowValues(
        {"SELECT IFNULL(SUM(ilosc), 0), IFNULL(SUM(wartnet), 0), IFNULL(SUM(wartbrt), 0) FROM oppo WHERE GUID IN (?)",
         keys});
    if (stored[0].value<TDecimal>() != quantity || stored[1].value<TDecimal>() != net ||
        stored[2].value<TDecimal>() != gross ||
        SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM opng N JOIN oppo P ON P.idnoper = N.GUID "
                                  "WHERE N.KorektaGUID IN (?) AND N.deleted = 0 AND P.idnWZ = '' "
                                  "AND P.GUID NOT IN (?))",
                                  taken, keys}))
        throw EError(
            "Dokument magazynowy do tej faktury zmieniono w tym czasie na innym stanowisku.\nZacznij fakturę od "
            "nowa.");
}

QStringList TShlEOpPo::ChangedDocuments() const
{
    QStringList documents;
    if (Header.IsInvoiceFromWZ())
        GetDataSet()->ForEachChange([&](TUpdateStatus) { documents += FieldByName("idnoper")->AsString(); });
    documents.removeAll(Header.GetHeaderGUID());
    documents.removeDuplicates();
    documents.sort();
    return documents;
}

QString TShlEOpPo::ChangedQuantities() const
{
    QStringList lines;
    ReadEachPosition([&] {
        const TField &quantity = *FieldByName("ilosc");
        const auto before = quantity.OldValue().value<TDecimal>();
        if (Header.IsInvoiceFromWZ() && !IsOwn() && quantity.AsDecimal() != before)
            lines += QString("%1: %2, %3 → %4")
                         .arg(SqlWork->GetStringValue(
                                  {"SELECT nrdokmag FROM opng WHERE GUID = ?", FieldByName("idnoper")->Value()}),
                              FieldByName("towrsymb")->AsString(), FormatNumber(QuantityFormat, before),
                              FormatNumber(QuantityFormat, quantity.AsDecimal()));
    });
    return lines.join('\n');
}

bool TShlEOpPo::IssuesMore() const
{
    bool more = false;
    ReadEachPosition([&] {
        const TField &quantity = *FieldByName("ilosc");
        more =
            more || (Header.IsCorrection() ? quantity.AsDecimal() > 0
                                           : !IsOwn() && quantity.AsDecimal() > quantity.OldValue().value<TDecimal>());
    });
    return more;
}

QVariantList TShlEOpPo::GoodsKeys() const
{
    QVariantList keys;
    ReadEachPosition([&] { keys += FieldByName("idntowr")->Value(); });
    return keys;
}

void TShlEOpPo::SyncDepositPositions()
{
    const TDocKindRec &kind = Header.Kind();
    if ((kind.Group != dgSales && kind.Kind != dkWZ) || kind.StockDir != sdIssue || Header.IsInvoiceFromWZ())
        return;
    const auto deposits =
        SqlWork->OpenQuery({"SELECT GUID, KaucjaGUID FROM TowrNg WHERE KaucjaGUID <> '' AND GUID IN (?)", GoodsKeys()});
    const auto isDeposit = [this] { return FieldByName("usluga")->AsInteger() == 2; };
    std::map<QString, TDecimal> due, charged;
    ReadEachPosition([&] {
        const QString goods = FieldByName("idntowr")->AsString();
        if (isDeposit())
            charged[goods] += FieldByName("ilosc")->AsDecimal();
        else if (const QVariant deposit = deposits->Lookup("GUID", goods, "KaucjaGUID"); deposit.isValid())
            due[deposit.toString()] += FieldByName("ilosc")->AsDecimal();
    });
    if (due == charged ||
        (Header.Interactive &&
         !DBScreenApp->AskYesNo("Czy automatycznie przypisać kaucje do towarów w zestawie sprzedaży?")))
        return;
    DeletePositions(isDeposit);
    for (const auto &[deposit, quantity] : due) {
        Append();
        Set("idntowr", deposit);
        Set("ilosc", quantity);
        Set("rabat", 0);
        Post();
    }
}
