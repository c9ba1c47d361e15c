#include "C_OppoE.h"

#include <QScopedValueRollback>

#include "C_BufferCalls.h"
#include "documents/engine/C_SubOperPozycje.h"
#include "documents/prices/C_PositionPrice.h"
#include "documents/values/C_PositionFields.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/NextNumber.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/props/Values.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/prices/D_VatRates.h"
#include "platform/data/EachRow.h"
#include "platform/data/TDataSource.h"

TShellBufferRows::TShellBufferRows(TShellOpngE &header) : Header(header)
{
    LinkToMasterInSQL = true;
    SetMasterShell(&header);
}

void TShellBufferRows::AfterAttach()
{
    TShlOperacje::AfterAttach();
    FKeepSoon.setSingleShot(true);
    FKeepSoon.callOnTimeout(this, [this] {
        if (IsActive() && GetDataSet()->State() == dsEdit && !ReadOnly())
            Keep();
    });
    connect(DS(), &TDataSource::DataChange, this, [this](const TField *changed) {
        constexpr int pause = 300;
        if (changed)
            FKeepSoon.start(pause);
    });
    connect(GetDataSet(), &TDataSet::AfterCancel, this, [this] {
        if (!FKept.isEmpty())
            Keep();
        FKept.clear();
    });
}

void TShellBufferRows::Keep()
{
    ChangeBuffer(TSqlText("CALL _ng_e_rec_do('Need.Update', ?, '', ''); ", Header.KeyValueAsString()) +
                 TypedRow(*GetDataSet(), GetMainTableName(), FKept) + "DO 0");
}

void TShellBufferRows::ReopenKeepGuid()
{
    if (IsActive())
        RefreshAllRows();
    else
        OpenForKey({}, omEdit);
}

void TShellBufferRows::ReadAnswer(const QVariantList &)
{
    ReopenKeepGuid();
    Header.GetDataSet()->RefreshRecord();
}

TSqlText TShellBufferRows::Recompute() const
{
    return TShellOpngE::LetCall("PO.AfterPost", Header.KeyValueAsString());
}

void TShellBufferRows::AfterPostHook()
{
    TShlOperacje::AfterPostHook();
    Send();
}

void TShellBufferRows::Send()
{
    TClientDataSet &rows = *GetDataSet();
    if (!IsActive() || (rows.ChangeCount() == 0 && FKept.isEmpty()) || ReadOnly())
        return;
    QVariantList keys;
    TSqlText change;
    if (!FKept.isEmpty()) {
        keys += rows["GUID"]->Value();
        change = TypedRow(rows, GetMainTableName(), FKept);
    }
    rows.ForEachChange([&](TUpdateStatus) { keys += rows["GUID"]->Value(); });
    change += UnsentRows(rows, GetMainTableName()) + Recompute() + "; " + Header.RecordCall();
    Header.TakeRecord(SendUnsent(rows, Header.KeyValueAsString(), change));
    FKept.clear();
    ReadAnswer(keys);
    Q_EMIT Answered();
}

// Positions

TShellOppoE::TShellOppoE(TShellOpngE &header) : TShellBufferRows(header)
{
    SetupShell(kmList, "p", "GUID");
    CheckByRules(GetDataSet(), "O_p_", header.GetDataSet());
    DefaultSQL = "SELECT p.*, p.LP AS lp_old, j.nazwa AS JednostkaStr, t.pkwiu AS t_pkwiu, t.pcn AS t_pcn, "
                 "t.jpkgtu AS t_jpkgtu, _Cost_Of_Goods(t.GUID, t.cenazkpnet) AS t_cenazkpnet, "
                 "t.cena_minimalna AS t_cena_minimalna, CONCAT_WS(' ', t.lokalizacja1, t.lokalizacja2, t.lokalizacja3, "
                 "t.lokalizacja4) AS lokalizacja, d.idn AS kod_partii, dn.nrdokmag AS nrDostawy FROM oppo_e p "
                 "LEFT JOIN TowrNg t ON t.GUID = p.idntowr LEFT JOIN jednostki j ON j.idn = p.Jednostka "
                 "LEFT JOIN oppo d ON d.GUID = p.GUID_dostawy LEFT JOIN opng dn ON dn.GUID = d.idnoper "
                 "ORDER BY p.LP, p.idn = 0, p.idn";
    MasterLinkField = "idnoper";
    Permissions |= spDelete;
    for (const char *const figure : {"cenanet", "wartnetWal", "wartvat", "wartbrt", "cenabrt"})
        OnChange(figure, [this](TField *field) { FigureTyped(*field); });
    OnChange("ilosc;iloscjest;iloscbylo", [this](TField *field) {
        if (Header.Kind().SubType == dtStockTaking)
            FollowCountedQuantity(*GetDataSet(), *field);
    });
    OnChange("Rodzaj_Przeliczenia", [this](TField *) {
        if (!FReckons)
            KeepDiscount(*GetDataSet());
    });
    OnChange("ilosc;cenanet;cenabrt;rabat;idnvat;wartnetWal;wartvat;wartbrt;Rodzaj_Przeliczenia",
             [this](TField *) { Reckon(); });
    OnChange("TypSymbolow", [this](TField *) { TakeSymbolOfGoods(*GetDataSet(), *Header.GetDataSet()); });
    // A deleted row is gone from the server at once too.
    connect(GetDataSet(), &TDataSet::AfterDelete, this, [this] { TShellBufferRows::AfterPostHook(); });
}

void TShellOppoE::CreateExtraFields()
{
    LeaveToServer("localtime;przeliczono;dane_towaru;wartmag;cenamag;ilosczreal;wydano;wydanie_rezerwacja;usedbylififo;"
                  "wartpozost;iloscpozost");
    FieldByName("cenanet")->OnSetText = std::bind_front(&TShellOppoE::NetPriceTyped, this);
    FieldByName("rabat")->OnSetText = std::bind_front(&TShellOppoE::DiscountTyped, this);
    FieldByName("cenabrt")->OnSetText = std::bind_front(&TShellOppoE::GrossPriceTyped, this);
    TShellBufferRows::CreateExtraFields();
    ProtectPrices(*GetDataSet(), Header.Kind());
}

/// The others follow from it: the position's mode is one that begins with it.
void TShellOppoE::FigureTyped(const TField &figure)
{
    if (FReckons)
        return;
    if (&figure == FieldByName("wartbrt"))
        ForgetCosts(*GetDataSet());
    const QScopedValueRollback busy(FReckons, true); // that follows with the figure itself
    const TRecalcMode mode = RecalcModeOf(FieldByName("Rodzaj_Przeliczenia")->AsInteger());
    if (const TRecalcMode typed = ModeOfTyped(figure.FieldName(), mode); typed != mode)
        Set("Rodzaj_Przeliczenia", int(typed));
}

/// Shows while the clerk types what the server will answer to the posted position.
void TShellOppoE::Reckon()
{
    if (FReckons)
        return;
    const QScopedValueRollback busy(FReckons, true);
    RecalcPositionFields(TPositionFields::Full(*GetDataSet()), false, Header["Waluta"]->AsInteger() > 1);
    FollowQuantity(*GetDataSet());
}

void TShellOppoE::NetPriceTyped(TField *price, const QString &text)
{
    if (!MayTypeNetPrice())
        return;
    Set("cenanet", NumberTypedInto(*price, text));
    Set("warunki_ceny", 0); // nobody asks for another one
}

void TShellOppoE::DiscountTyped(TField *discount, const QString &text)
{
    const TDecimal typed = DiscountTypedInto(*discount, text, *GetDataSet(), *Header.GetDataSet());
    FigureTyped(*discount);
    Set("rabat", typed);
}

/// The same price counts in another way when it stands before the discount now.
void TShellOppoE::GrossPriceTyped(TField *price, const QString &text)
{
    const TDecimal typed = NumberTypedInto(*price, text);
    FigureTyped(*price);
    Set("cenabrt", typed);
    Set("warunki_ceny", 0);
    Reckon();
}

void TShellOppoE::AskForPrices()
{
    const TDataSet &rows = *GetDataSet();
    QVariantList keys;
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (rows.ValueAt(row, rows["warunki_ceny"]).toInt() != 0)
            keys += rows.ValueAt(row, rows["GUID"]);
    const TDataSetPosition position(GetDataSet());
    for (const QVariant &key : std::as_const(keys)) {
        GotoRow(*GetDataSet(), "GUID", key);
        Set("warunki_ceny", 0);
        AskForSpecialPrice(*GetDataSet(), *Header.GetDataSet());
        Post();
    }
}

void TShellOppoE::NewRecord()
{
    TShellBufferRows::NewRecord();
    const std::pair<const char *, QVariant> values[]{
        {"GUID", NewGUIDString()},
        {"lp", NextNumber(*GetDataSet(), "lp")},
        {"rodzaj", Header["rodzaj"]->Value()},
        {"rodzaj_typ", Header["rodzaj_typ"]->Value()},
        {"idnoperfin", Header.KeyValue()},
        {"kurs", Header["kurs"]->Value()},
        {"Ilosc", 1},
        {"IdnVat", DefaultIdnVat},
        {"ilewopakowaniu", 1},
        {"IleOpakowan", 1},
        {"Grupuj", 1},
        {"FullEditing", 1},
        {"Rodzaj_Przeliczenia", int(DefaultRecalcMode(*Header.GetDataSet(), *GetDataSet()))}};
    for (const auto &[field, value] : values)
        Set(field, value);
}

void TShellOppoE::BeforePasteHook(QVariantMap &row)
{
    FitCopiedPosition(row, *GetDataSet(), *Header.GetDataSet());
}

/// One without goods is nothing yet.
bool TShellOppoE::CanPost()
{
    if (!FieldByName("idntowr")->AsString().isEmpty())
        return true;
    GetDataSet()->Cancel();
    return false;
}

/// Only the costs of a purchase are shared out among all positions.
void TShellOppoE::ReadAnswer(const QVariantList &keys)
{
    if (Header.Kind().Buys())
        ReopenKeepGuid();
    else
        RefreshRowsByKeys(keys);
    Header.ReadLater();
}

// Pieces

TShellInstancjeE::TShellInstancjeE(TShellOpngE &header) : TShellBufferRows(header)
{
    SetupShell(kmList, "e", "GUID");
    DefaultSQL = "SELECT e.*, CONCAT(p.towrsymb, ' ', p.towrnazwa) AS Grp, "
                 "CONCAT(p.towrsymb, ' ', p.towrnazwa) AS Opis, p.idntowr AS IdnTowr, i.kod_kreskowy, i.nr_seryjny, "
                 "i.magazyn, i.uwagi, i.osobaGUID_przypisana, TRIM(CONCAT(o.Nazwisko, ' ', o.Imie1)) AS NazwiskoImiona "
                 "FROM oppo_instancje_e e JOIN oppo_e p ON p.GUID = e.guid_oppo "
                 "JOIN towrng_instancje i ON i.guid = e.guid_instancji "
                 "LEFT JOIN osoby o ON o.GUID = i.osobaGUID_przypisana ORDER BY p.LP, i.kod_kreskowy";
    MasterLinkField = "idnoper";
    Permissions = {};
}

void TShellInstancjeE::RemoveCurrent()
{
    if (!HasRecords())
        return;
    TShellOpngE::Change({"CALL oppo_instancje_E_Let_Delete('', ?, '', '', '')", KeyValue()});
    Header.RefreshAll();
}
