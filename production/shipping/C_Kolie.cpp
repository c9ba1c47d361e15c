#include "C_Kolie.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "production/construction/C_TOBColumns.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "shell/places/SysIds.h"

// The list

TShellkolie::TShellkolie()
{
    SetupShell(kmList, "k", "GUID");
    FieldDefs() = {Col("Nr_kolii", "Nr kolii", 8),
                   Col("TypKoliiLK", "Typ kolii", 15),
                   Col("data_utworzenia", "Data utworzenia", 17).Format("ddd dd-mm-yyyy"),
                   Col("opis", "Opis", 24),
                   Quantity("IloscPoz", "Ilość pozycji", 8),
                   Quantity("Ilosc", "Ilość", 8).Sum(),
                   Col("masa_nominalna", "Masa nominalna", 13).Format(MassFormat).Sum(),
                   Col("masa_realna", "Masa rzeczywista", 13).Format(MassFormat).Sum(),
                   Col("Spedycja", "Spedycja", 12),
                   Col("nr_tr", "Nr sped.", 12),
                   Col("nr_wz", "Nr WZ", 12),
                   Col("uwagi", "Uwagi", 20),
                   Unseen("TypKolii"),
                   Unseen("GUID_WZ")};
}

TSqlText TShellkolie::GetDefaultSQL()
{
    return {"SELECT k.*, IF(k.TypKolii = 0, 'Kolia', 'Kolia dodatkowa') AS TypKoliiLK, "
            "(SELECT COUNT(*) FROM pr_kolie_po n WHERE n.GUID_Ng = k.GUID) AS IloscPoz, "
            "(SELECT IF(C.nrwewn = '', C.idn, C.nrwewn) FROM crm_commisions C WHERE C.GUID = sped.GUID) AS Spedycja, "
            "IFNULL(sped.nr_tr, '') AS nr_tr, IFNULL(sped.nr_wz, '') AS nr_wz "
            "FROM pr_kolie_ng k LEFT JOIN spedycje sped ON sped.GUID = k.GUID_WZ AND k.GUID_WZ <> '' "
            "WHERE k.case_GUID = ? ORDER BY NATURAL_SORT_KEY(k.Nr_kolii)",
            Context};
}

bool TShellkolie::ChooseOrder()
{
    QVariant key = Context;
    if (!ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"))
        return false;
    Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", key});
    Reopen();
    return true;
}

int TShellkolie::AskFilters()
{
    if (!Context.toString().isEmpty())
        return TClientDataSetBrowseShell::AskFilters();
    ChooseOrder();
    return -1; // it has been read, or is not wanted
}

/// A shipment tells its number in the parcels that it carries.
void TShellkolie::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == siSpedycja)
        RefreshAllRows();
    else
        TClientDataSetBrowseShell::RecordsChanged(place, keys);
}

// What can be packed

TShellTOBDoKoliowania::TShellTOBDoKoliowania()
{
    SetupShell(kmList, "tob", "GUID");
    Permissions = {};
    DefaultSQL =
        "SELECT tob.GUID, tob.Symbol, zl.nrwewn AS nr_podzlec, tob.Rysunek_Symbol, tob.Element_Symbol, tob.Nazwa, "
        "tob.Def_Obj, tob.Ilosc_Seria, tob.Ilosc_J, tob.ilosc_C_total AS Ilosc_C_Total, tob.date_loco, "
        "tob.Wymiar_XYZ, size.longest AS Wymiar_Max, pr_GetWymiarGrupa(size.longest, 0, 0) AS Wymiar_Grupa, "
        "pr_Ilosc_w_Koliach(tob.GUID) AS IloscWKoliach, "
        "tob.Ilosc_Seria - pr_Ilosc_w_Koliach(tob.GUID) AS IloscDoKoliowania "
        "FROM temp_pr_tob_view tob JOIN crm_commisions zl ON zl.GUID = tob.Case_GUID "
        // An element is as long as its longest detail.
        "LEFT JOIN (SELECT IF(Def_Obj = 3, ParentGUID, GUID) AS GUID, "
        "MAX(pr_GetWymiarMax(Wymiar_X, Wymiar_Y, Wymiar_Z)) AS longest FROM temp_pr_tob_view "
        "GROUP BY 1 UNION ALL SELECT GUID, pr_GetWymiarMax(Wymiar_X, Wymiar_Y, Wymiar_Z) "
        "FROM temp_pr_tob_view WHERE Def_Obj = 3) size ON size.GUID = tob.GUID "
        "WHERE tob.Def_Obj IN (2, 3, -3) "
        "ORDER BY zl.nrwewn, tob.Rysunek_Symbol, tob.Def_Obj, NATURAL_SORT_KEY(tob.Symbol)";
    FieldDefs() = {Col("Symbol", "Symbol obiektu", 9),
                   Col("nr_podzlec", "Numer podzlec.", 10),
                   Col("Rysunek_Symbol", "Rysunek", 8),
                   Col("Element_Symbol", "Element", 8).Hidden(),
                   Col("Def_Obj", "Typ", 4).OneOf({"E", "D", "PZ"}, {"2", "3", "-3"}),
                   Quantity("IloscDoKoliowania", "Do kolio- wania", 6),
                   Quantity("IloscWKoliach", "Zakolio- wanych", 7),
                   Quantity("Ilosc_Seria", "Ilość", 6),
                   Col("Nazwa", "Nazwa", 20),
                   Col("Wymiar_XYZ", "Wymiary", 14).Hidden(),
                   Col("Wymiar_Max", "Wymiar Maks.", 8).Format("0.0 \"m\";;\"\""),
                   Col("Wymiar_Grupa", "Grupa", 6).Hidden(),
                   Col("date_loco", "Loco klienta", 11).OnGetText([](TField *date, QString &text, bool) {
                       text = date->IsNull() ? "domyślnie" : FormatDateTime("d mmm yyyy", date->AsDateTime());
                   }),
                   Unseen("Ilosc_J")};
}

TDecimal TShellTOBDoKoliowania::FreePieces(const QString &objectGUID) const
{
    return ToDecimal(GetDataSet()->Lookup("GUID", objectGUID, "IloscDoKoliowania")).value_or(0);
}

void TShellTOBDoKoliowania::Pack(const QString &objectGUID, const TDecimal &pieces)
{
    TClientDataSet &objects = *GetDataSet();
    const TDataSetPosition position(&objects);
    if (pieces.IsZero() || !LocateKey(objectGUID))
        return;
    objects.MarkRow("IloscWKoliach", QVariant::fromValue(objects["IloscWKoliach"]->AsDecimal() + pieces));
    objects.MarkRow("IloscDoKoliowania", QVariant::fromValue(objects["IloscDoKoliowania"]->AsDecimal() - pieces));
}

// What a parcel holds

/// Who begins a row with its name would type the pieces into it, and the kilograms into the pieces.
static void CheckOrdinal(const QString &text)
{
    static const QRegularExpression ordinal("^(\\d\\S*|[A-Z]\\.?|[IVX]+\\.?)?$",
                                            QRegularExpression::CaseInsensitiveOption);
    if (!ordinal.match(text.trimmed()).hasMatch())
        throw EDatabaseError(QString("\"%1\" to nie Lp: to numer wiersza, np. 1 albo 2a.").arg(text));
}

TShellEKoliePo::TShellEKoliePo(TDBAppShellModify &parcel, TShellTOBDoKoliowania &objects) : FObjects(objects)
{
    SetupShell(kmList, "kpo", "GUID");
    DefaultSQL =
        "SELECT kpo.*, kpo.Ile_Tob AS Last_Ile_Tob, IFNULL(tob.Symbol, '') AS symbol, IFNULL(tob.Nazwa, '') AS nazwa, "
        "IFNULL(ptob.Symbol, '') AS Rysunek_Symbol, IFNULL(crm.nrwewn, '') AS nr_podzlec FROM pr_kolie_po kpo "
        "LEFT JOIN pr_tob tob ON tob.GUID = kpo.TobGUID LEFT JOIN pr_tob ptob ON ptob.GUID = tob.Rysunek_GUID "
        "LEFT JOIN crm_commisions crm ON crm.GUID = tob.Case_GUID "
        "ORDER BY NATURAL_SORT_KEY(kpo.Lp), crm.nrwewn, ptob.Symbol, NATURAL_SORT_KEY(tob.Symbol)";
    FieldDefs() = {Col("Lp", "Lp", 4),
                   Col("nr_podzlec", "Nr podzlec.", 10).ReadOnly(),
                   Col("Rysunek_Symbol", "Rysunek", 8).ReadOnly(),
                   Col("symbol", "Symbol", 9).ReadOnly(),
                   Col("nazwa", "Nazwa", 18).ReadOnly(),
                   Quantity("Ile_Tob", "Ilość", 7).ZeroAs("(brak)"),
                   Col("masa_nominalna", "Masa", 11).Format(MassFormat).Sum(),
                   Col("uwagi", "Opis", 16),
                   Col("kolia_dodatkowa_zlec", "Dodatk. zlec.", 12),
                   Col("kolia_dodatkowa_rys", "Dodatk. rys.", 12),
                   Unseen("TobGUID").NotCopied(), // its pieces are packed only once
                   Unseen("Last_Ile_Tob").NotCopied()};
    FieldDefs()["Lp"].OnValidate = [](TField *number) { CheckOrdinal(number->AsString()); };
    FieldDefs()["Ile_Tob"].OnValidate = [this](TField *pieces) { CheckPieces(pieces->AsDecimal()); };
    FieldDefs()["Ile_Tob"].OnChange = [this](TField *) { FollowPieces(); };
    LeaveOutReadOnly(FieldDefs());
    MasterLinkField = "GUID_Ng";
    LinkToMasterInSQL = true;
    SetMasterShell(&parcel);
}

/// A drawing that was changed meanwhile is no reason to refuse a save: the server weighs what is packed.
void TShellEKoliePo::CreateExtraFields()
{
    TDBAppShellModify::CreateExtraFields();
    FieldByName("masa_nominalna")->SetProviderFlags(pfInUpdate);
}

void TShellEKoliePo::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    FieldByName("GUID")->SetValue(NewGUIDString());
}

/// The pieces that the row has taken so far.
TDecimal TShellEKoliePo::Booked() const
{
    return FieldByName("Last_Ile_Tob")->AsDecimal();
}

void TShellEKoliePo::CheckPieces(const TDecimal &pieces) const
{
    if (pieces < 0)
        throw EDatabaseError("Ilość w kolii nie może być ujemna.");
    const QString object = FieldByName("TobGUID")->AsString();
    const TDecimal most = Booked() + (object.isEmpty() ? TDecimal() : FObjects.FreePieces(object));
    if (!object.isEmpty() && pieces != pieces.Rounded(0))
        throw EDatabaseError("Do kolii wkłada się całe sztuki.");
    if (!object.isEmpty() && pieces > most)
        throw EDatabaseError("Do kolii można włożyć najwyżej " + FormatNumber(QuantityFormat, most) + " szt.");
}

/// The pieces weigh what theirs do.
void TShellEKoliePo::FollowPieces()
{
    const QString object = FieldByName("TobGUID")->AsString();
    if (object.isEmpty())
        return;
    const TDecimal ofOne = ToDecimal(FObjects.GetDataSet()->Lookup("GUID", object, "Ilosc_J")).value_or(0);
    FieldByName("masa_nominalna")
        ->SetValue(QVariant::fromValue((FieldByName("Ile_Tob")->AsDecimal() * ofOne).Rounded(6)));
}

/// Only now are the pieces taken from those that are left: a row given up takes none.
void TShellEKoliePo::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    const TDecimal pieces = FieldByName("Ile_Tob")->AsDecimal();
    FObjects.Pack(FieldByName("TobGUID")->AsString(), pieces - Booked());
    FieldByName("Last_Ile_Tob")->SetValue(QVariant::fromValue(pieces));
}

void TShellEKoliePo::BeforeDeleteHook()
{
    TDBAppShellModify::BeforeDeleteHook();
    FObjects.Pack(FieldByName("TobGUID")->AsString(), -Booked());
}

/// The pieces that the rows have taken, by their objects.
QMap<QString, TDecimal> TShellEKoliePo::Packed() const
{
    QMap<QString, TDecimal> packed;
    const TDataSet &rows = *GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        packed[rows.ValueAt(row, rows["TobGUID"]).toString()] +=
            rows.ValueAt(row, rows["Last_Ile_Tob"]).value<TDecimal>();
    return packed;
}

/// What a row takes or gives back by that is packed or free again.
bool TShellEKoliePo::UndoLastChange()
{
    QMap<QString, TDecimal> change = Packed();
    for (TDecimal &pieces : change)
        pieces = -pieces;
    const bool undone = TDBAppShellModify::UndoLastChange();
    for (const auto &[object, pieces] : Packed().asKeyValueRange())
        change[object] += pieces;
    for (const auto &[object, pieces] : change.asKeyValueRange())
        FObjects.Pack(object, pieces);
    return undone;
}

/// An object whose pieces were all taken out is no longer here.
bool TShellEKoliePo::CanApply()
{
    ForEachRow(*GetDataSet(), [this] {
        if (!FieldByName("TobGUID")->AsString().isEmpty() && FieldByName("Ile_Tob")->AsDecimal().IsZero())
            Delete();
    });
    return TDBAppShellModify::CanApply();
}

void TShellEKoliePo::AddObject(const QString &objectGUID)
{
    const TDecimal left = FObjects.FreePieces(objectGUID);
    if (left <= 0 || GetDataSet()->Lookup("TobGUID", objectGUID, "GUID").isValid())
        return;
    const QVariantList names =
        FObjects.GetDataSet()->Lookup("GUID", objectGUID, "Symbol;Nazwa;Rysunek_Symbol;nr_podzlec").toList();
    GetDataSet()->Append(); // by this command alone
    GetDataSet()->SetFieldValues("TobGUID;Last_Ile_Tob", QVariantList{objectGUID, 0});
    GetDataSet()->SetFieldValues("symbol;nazwa;Rysunek_Symbol;nr_podzlec", names);
    FieldByName("Ile_Tob")->SetValue(QVariant::fromValue(left));
    Post();
}

void TShellEKoliePo::PackChanges()
{
    GetDataSet()->ForEachChange([this](TUpdateStatus status) {
        const TDecimal packed = status == usDeleted ? TDecimal() : Booked();
        FObjects.Pack(FieldByName("TobGUID")->AsString(),
                      packed - FieldByName("Last_Ile_Tob")->OldValue().value<TDecimal>());
    });
}

// One parcel

TShellEKolieNg::TShellEKolieNg()
{
    SetupShell(kmRecord, "kng", "GUID");
    RightName = ParcelsRight;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL = "SELECT kng.*, IFNULL(sped.nr_tr, '') AS nr_tr, IFNULL(sped.nr_wz, '') AS nr_wz FROM pr_kolie_ng kng "
                 "LEFT JOIN spedycje sped ON sped.GUID = kng.GUID_WZ AND kng.GUID_WZ <> ''";
    FieldDefs() = {Col("Nr_kolii", "Nr kolii").Required(),
                   Col("data_utworzenia", "Data utworzenia").Format("yyyy-mm-dd"),
                   Quantity("Ilosc", "Ilość całk.").ReadOnly(),
                   Col("masa_nominalna", "Masa nominalna").Format(MassFormat).ReadOnly(),
                   Quantity("masa_realna", "Masa rzeczywista").Rule("masa_realna >= 0", "Masa nie może być ujemna."),
                   Col("nr_tr", "Nr sped.").ReadOnly(),
                   Col("nr_wz", "Nr WZ").ReadOnly(),
                   OtherColumns()};
}

static QString NextParcelNumber(const QVariant &order)
{
    return PlainText(SqlWork->GetValue(
        {"SELECT IFNULL(MAX(0 + REGEXP_SUBSTR(Nr_kolii, '^[0-9]{1,9}')), 0) + 1 FROM pr_kolie_ng WHERE case_GUID = ?",
         order}));
}

void TShellEKolieNg::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    FProposedNumber = NextParcelNumber(Context);
    GetDataSet()->SetFieldValues("case_GUID;data_utworzenia;Nr_kolii;TypKolii",
                                 QVariantList{Context, QDate::currentDate(), FProposedNumber, int(ParcelType)});
}

void TShellEKolieNg::BeforeOpenDetails()
{
    TDBAppShellModify::BeforeOpenDetails();
    SetReadOnly(IsShipped());
    Objects.Context = OrderGUID();
    Objects.Reopen();
    Content.Permissions = IsAdditional() ? spEdit | spInsert | spDelete : spEdit | spDelete;
}

/// What was packed anew has not been weighed since, unless the new mass is typed, too, or only the list was wrong.
bool TShellEKolieNg::CanApply()
{
    PostIfEditing();
    bool isPackedAnew = false;
    Content.GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        isPackedAnew |= status != usModified || Content["Ile_Tob"]->Value() != Content["Ile_Tob"]->OldValue();
    });
    TField *const weighed = FieldByName("masa_realna");
    const bool isWeighed = weighed->AsDecimal() != FieldByName("masa_nominalna")->AsDecimal();
    const bool isOutdated = isPackedAnew && GetDataSet()->UpdateStatus() != usInserted &&
                            weighed->Value() == weighed->OldValue() && !weighed->AsDecimal().IsZero();
    const TModalResult keeps =
        isOutdated && Interactive && isWeighed
            ? DBScreenApp->MessageBoxKind(QString("Zmieniła się zawartość kolii, którą już zważono: %1 kg.")
                                              .arg(FormatNumber("#,##0.##", weighed->AsDecimal())),
                                          "Czy zostawić tę masę? Inaczej zastąpi ją masa nominalna.", mkYesNoCancel)
            : mrNo;
    if (keeps == mrCancel)
        return RefuseFor("masa_realna");
    if (isOutdated && keeps == mrNo) {
        EditIfNeeded();
        weighed->SetValue(0); // the server puts the nominal one there
        Post();
    }
    return TDBAppShellModify::CanApply();
}

/// The server counts again what is packed, and what follows for shipments and transfers.
void TShellEKolieNg::ApplyRecord()
{
    const QString order = OrderGUID();
    SqlWork->ExecSQL({"CALL pr_Kolie_Lock(?)", order});
    if (!SqlWork->GetStringValue({"SELECT GUID_WZ FROM pr_kolie_ng WHERE GUID = ?", KeyValue()}).isEmpty())
        throw EDatabaseError("Kolię załadowano tymczasem na spedycję: jej zawartości nie można już zmienić.");
    const TField *const number = FieldByName("Nr_kolii");
    const bool isTyped = GetDataSet()->UpdateStatus() == usInserted || number->Value() != number->OldValue();
    TDBAppShellModify::ApplyRecord();
    if (isTyped && SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM pr_kolie_ng WHERE case_GUID = ? AND Nr_kolii = ?",
                                             order, number->Value()}) > 1) {
        if (number->AsString() != FProposedNumber)
            throw EDatabaseError(
                QString("Kolia nr %1 już jest w tym zleceniu. Wpisz inny numer.").arg(number->AsString()), "Nr_kolii");
        FGivenNumber = NextParcelNumber(order);
        SqlWork->ExecSQL({"UPDATE pr_kolie_ng SET Nr_kolii = ? WHERE GUID = ?", FGivenNumber, KeyValue()});
    }
    SqlWork->ExecSQL({"CALL pr_Kolie_NaliczAgg_z_pozycji(?)", order});
    SqlWork->ExecSQL({"CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(1, ?)", order});
}

void TShellEKolieNg::RefreshRecord()
{
    TDBAppShellModify::RefreshRecord();
    RefreshObjects();
}

/// Other packers have taken of the same pieces.
void TShellEKolieNg::RefreshObjects()
{
    Objects.RefreshAllRows();
    Content.PackChanges();
}

/// Whoever is told that there are no more pieces sees how many are left.
void TShellEKolieNg::AfterApplyErrors(const EDatabaseError &error)
{
    TDBAppShellModify::AfterApplyErrors(error);
    RefreshObjects();
}

void TShellEKolieNg::ApplyEnded(bool ok)
{
    TDBAppShellModify::ApplyEnded(ok);
    const QString given = std::exchange(FGivenNumber, {});
    if (!ok)
        return;
    const QString proposed = std::exchange(FProposedNumber, {});
    if (HasRecords())
        TDBAppShellModify::RefreshRecord(); // the server has summed it up
    TransfersChanged();
    if (!given.isEmpty() && Interactive)
        DBScreenApp->ShowInfo(QString("Numer %1 ma już kolia, którą spakował w tym czasie ktoś inny.\n"
                                      "Ta kolia ma numer %2.")
                                  .arg(proposed, given));
}
