#include "C_PrzekazyMW.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSetProvider.h"
#include "production/construction/C_TOBColumns.h"
#include "shell/places/SysIds.h"

void ChangeTransfer(const QString &action, const QString &guid)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_PMW_Tool(?, ?)", action, guid});
    save.Commit();
    TransfersChanged();
}

void TransfersChanged()
{
    TPlaces::Broadcast(RECORDSCHANGED, int(siPrzekazyMW), QVariantList());
}

void LeaveOutReadOnly(TFieldDefsCollection &columns)
{
    for (const auto &column : columns)
        column->ExtOptions.Focusing = !column->ReadOnly;
}

// The list

TShellPrzekazyMW::TShellPrzekazyMW()
{
    SetupShell(kmList, "C", "GUID");
    DeletedFieldName = "deleted";
    FieldDefs() = {Col("nrwewn", "Nr przekazu", 12),
                   Col("Data", "Data", 10).Format("yyyy-mm-dd"),
                   Col("Temat", "Temat", 34),
                   Col("NrPodzlec", "Podzlecenie", 12),
                   Quantity("pr_ilosc", "Sztuk", 8),
                   Col("Masa", "Masa", 12).Format(MassFormat),
                   Col("NameStatus", "Status", 14),
                   Col("idn", "Id", 8),
                   Col("PriorytetLK", "Priorytet", 10).Hidden(),
                   Col("Opis", "Opis", 20).Hidden()};
}

TSqlText TShellPrzekazyMW::GetDefaultSQL()
{
    const TSqlText all =
        "SELECT C.GUID, C.idn, C.nrwewn, C.Data, C.Temat, C.Opis, C.`Status`, C.PodRodzaj, C.case_guid, "
        "C.pr_ilosc, C.deleted, P.nrwewn AS NrPodzlec, S.statusName AS NameStatus, "
        "SE.sevName AS PriorytetLK, "
        "(SELECT SUM(masa) FROM pr_przesuniecie_mw WHERE GUID_Ng = C.GUID) AS Masa "
        "FROM crm_commisions C LEFT JOIN crm_commisions P ON P.GUID = C.case_guid "
        "LEFT JOIN `status` S ON S.statusID = C.`Status` LEFT JOIN severity SE ON SE.sevID = C.Priorytet "
        "WHERE C.Rodzaj = 14 AND C.PodRodzaj IN (4, 8, 9) ORDER BY C.Data DESC, C.idn DESC";
    return Context.isNull() ? all : AddSQLWhere(all, {"C.case_guid = ?", Context});
}

bool TShellPrzekazyMW::SetDeletedFlag(const QVariant &key, bool deleted)
{
    ChangeTransfer(deleted ? "DELETE" : "RESTORE", (key.isValid() ? key : KeyValue()).toString());
    return true;
}

/// Whoever makes a transfer by a routine names no keys.
void TShellPrzekazyMW::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == siPrzekazyMW && keys.isEmpty())
        RefreshAllRows();
    else
        TClientDataSetBrowseShell::RecordsChanged(place, keys);
}

// One transfer

TShellE_PrzekazyMW::TShellE_PrzekazyMW()
{
    SetupShell(kmRecord, "C", "GUID");
    Permissions = spEdit;
    RightName = TransfersRight;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL =
        "SELECT C.GUID, C.nrwewn, C.Temat, C.PodRodzaj, C.case_guid, C.`Status`, w.GUID AS GUID_MW, w.masa, w.opis "
        "FROM crm_commisions C LEFT JOIN pr_przesuniecie_mw w ON w.GUID_Ng = C.GUID AND C.PodRodzaj = 9 "
        "WHERE C.Rodzaj = 14 AND C.PodRodzaj IN (4, 8, 9) AND C.deleted = 0";
    FieldDefs() = {Col("masa", "Masa koryg").Format(MassFormat), Col("opis", "Opis korekty"), OtherColumns()};
}

bool TShellE_PrzekazyMW::IsMassCorrection() const
{
    return HasRecords() && FieldByName("PodRodzaj")->AsInteger() == tkMassCorrection;
}

bool TShellE_PrzekazyMW::IsConfirmed() const
{
    constexpr int confirmed = 3;
    return HasRecords() && FieldByName("Status")->AsInteger() == confirmed && !IsMassCorrection();
}

void TShellE_PrzekazyMW::BeforeOpenDetails()
{
    TDBAppShellModify::BeforeOpenDetails();
    SetReadOnly(IsConfirmed());
}

/// The routine writes what it is given.
void TShellE_PrzekazyMW::CheckMassIsUnchanged()
{
    const TField &mass = *FieldByName("masa"), &text = *FieldByName("opis");
    const TSqlText line("FROM pr_przesuniecie_mw WHERE GUID = ?", FieldByName("GUID_MW")->Value());
    const TDecimal massNow = SqlWork->GetFloatValue("SELECT masa " + line);
    const QString textNow = SqlWork->GetStringValue("SELECT opis " + line);
    if (massNow != mass.OldValue().value<TDecimal>() || textNow != text.OldValue().toString())
        throw EUpdateConflict(QString("Ktoś inny zmienił tę korektę po jej odczytaniu. Zmian nie zapisano.\n"
                                      "Teraz jest w niej %1 kg, opis „%2”.")
                                  .arg(FormatNumber(MassFormat, massNow), textNow));
}

void TShellE_PrzekazyMW::ApplyRecord()
{
    if (IsMassCorrection()) {
        CheckMassIsUnchanged();
        SqlWork->ExecSQL({"CALL pr_PMW_Change_Line(?, 0, ?, ?)", FieldByName("GUID_MW")->Value(),
                          FieldByName("masa")->AsDecimal(), FieldByName("opis")->AsString()});
    } else
        TDBAppShellModify::ApplyRecord();
}

void TShellE_PrzekazyMW::ApplyEnded(bool ok)
{
    if (ok)
        GetDataSet()->MergeChangeLog();
    TDBAppShellModify::ApplyEnded(ok);
}

// Its lines

TShellPozycjePrzekazuMW::TShellPozycjePrzekazuMW(TDBAppShellModify &transfer)
{
    SetupShell(kmList, "mw", "GUID");
    DefaultSQL = "SELECT mw.GUID, mw.GUID_Ng, t.Rysunek_Symbol AS SymbolRysunku, t.Element_Symbol AS symbol, "
                 "IF(t.Def_Obj = 3, t.Symbol, 'brak') AS SymbolDetalu, t.Nazwa, t.Ilosc_Seria AS Ilosc_C, "
                 "(SELECT SUM(m.ilosc) FROM v_pr_made m WHERE m.tobGUID = mw.tobGUID "
                 "AND m.divGUID = mw.DivisionGUIDFrom) + _PMW_Gone_Otherwise(mw.tobGUID, mw.DivisionGUIDFrom) "
                 "AS Ilosc_przekaz_All, mw.ilosc AS Ilosc_przekazana, "
                 "CAST(0 AS decimal(18,6)) AS Ilosc_zmien, mw.masa AS masa_przekazana, t.Ilosc_J AS masa_jedn "
                 "FROM pr_przesuniecie_mw mw JOIN v_pr_tob t ON t.GUID = mw.tobGUID";
    FieldDefs() = {Col("SymbolRysunku", "Rysunek", 10).ReadOnly(),
                   Col("symbol", "Element", 12).ReadOnly(),
                   Col("SymbolDetalu", "Detal", 6).ReadOnly(),
                   Col("Nazwa", "Nazwa", 24).ReadOnly(),
                   Quantity("Ilosc_C", "Ilość całkowita", 9).ReadOnly(),
                   Quantity("Ilosc_przekaz_All", "Ilość przekazana", 10).ReadOnly(),
                   Quantity("Ilosc_przekazana", "Ilość na przekazie", 10).ReadOnly(),
                   Quantity("Ilosc_zmien", "Zmiana", 8),
                   Quantity("Ilosc_Curr", "Ilość po zmianie", 10).Calculated(ftFMTBcd).ReadOnly(),
                   Col("masa", "Masa", 12).Format(MassFormat).Calculated(ftFMTBcd).ReadOnly().Sum(),
                   Unseen("masa_przekazana")};
    FieldDefs()["Ilosc_zmien"].OnValidate = [this](TField *change) { CheckChange(change->AsDecimal()); };
    LeaveOutReadOnly(FieldDefs());
    Permissions = spEdit;
    MasterLinkField = "GUID_Ng";
    LinkToMasterInSQL = true;
    SetMasterShell(&transfer);
}

void TShellPozycjePrzekazuMW::CheckChange(const TDecimal &change) const
{
    const auto of = [this](const char *field) { return FieldByName(field)->AsDecimal(); };
    const TDecimal least = -of("Ilosc_przekazana"),
                   most = std::max(of("Ilosc_C") - of("Ilosc_przekaz_All"), TDecimal());
    if (change != change.Rounded(0) || change < least || change > most)
        throw EDatabaseError(QString("Błędnie wprowadzona wartość. Zmiana może wynosić od %1 do %2 szt.")
                                 .arg(FormatNumber(QuantityFormat, least), FormatNumber(QuantityFormat, most)));
}

void TShellPozycjePrzekazuMW::CalcFieldsHook()
{
    TDBAppShellModify::CalcFieldsHook();
    const auto of = [this](const char *field) { return FieldByName(field)->AsDecimal(); };
    const TDecimal change = of("Ilosc_zmien"), pieces = of("Ilosc_przekazana") + change;
    GetDataSet()->SetFieldValues(
        "Ilosc_Curr;masa", QVariantList{QVariant::fromValue(pieces),
                                        QVariant::fromValue(change.IsZero() ? of("masa_przekazana")
                                                                            : (pieces * of("masa_jedn")).Rounded(6))});
}

/// After a colleague's change the same one leads to other pieces than are shown.
QString TShellPozycjePrzekazuMW::ChangedMeanwhile() const
{
    QStringList lines;
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        const TDecimal before = FieldByName("Ilosc_przekazana")->AsDecimal(),
                       change = FieldByName("Ilosc_zmien")->AsDecimal(),
                       now = SqlWork->GetFloatValue({"SELECT ilosc FROM pr_przesuniecie_mw WHERE GUID = ?", KeyValue()},
                                                    before);
        if (!change.IsZero() && now != before)
            lines += QString("%1 %2: %3 szt. zamiast %4, po zapisaniu %5")
                         .arg(FieldByName("symbol")->AsString(), FieldByName("Nazwa")->AsString(),
                              FormatNumber(QuantityFormat, now), FormatNumber(QuantityFormat, before),
                              FormatNumber(QuantityFormat, now + change));
    });
    return lines.join(u'\n');
}

bool TShellPozycjePrzekazuMW::CanApply()
{
    return TDBAppShellModify::CanApply() && DBScreenApp->AskDespite("zmieniono", ChangedMeanwhile());
}

void TShellPozycjePrzekazuMW::ApplyRecord()
{
    GetDataSet()->ForEachChange([this](TUpdateStatus) {
        if (const TDecimal change = FieldByName("Ilosc_zmien")->AsDecimal(); !change.IsZero())
            SqlWork->ExecSQL({"CALL pr_PMW_Change_Line(?, ?, 0, '')", KeyValue(), change});
    });
}

void TShellPozycjePrzekazuMW::ApplyEnded(bool ok)
{
    if (ok) {
        GetDataSet()->MergeChangeLog();
        RefreshAllRows();
    }
    TDBAppShellModify::ApplyEnded(ok);
}
