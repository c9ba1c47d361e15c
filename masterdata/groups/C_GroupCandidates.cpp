#include "C_GroupCandidates.h"

#include "C_GrupyHR.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EachRow.h"

TKeysOfFile ReadKeysOfFile(const QString &text)
{
    QStringList lines = QString(text).remove(u'\r').split(u'\n', Qt::SkipEmptyParts);
    if (lines.isEmpty())
        return {};
    const QStringList names = lines.takeFirst().toLower().split(u'\t');
    TKeysOfFile file{.ArePersons = names.contains("osobaguid")};
    const qsizetype column = std::max<qsizetype>(0, names.indexOf(file.ArePersons ? "osobaguid" : "kontrguid"));
    constexpr int longestKey = 38;
    for (const QString &line : std::as_const(lines))
        if (const QString key = line.split(u'\t').value(column); !key.isEmpty() && key.size() <= longestKey)
            file.Keys += key;
    return file;
}

TShellGrupyHRKontrah::TShellGrupyHRKontrah()
{
    SetupShell(kmList, "K", "GUID");
    FieldDefs() = {Col("Symbol", "Symbol", 16), Col("nazwa", "Nazwa kontrahenta", 44),
                   Col("NazwaMiasta", "Miasto", 18)};
    GetDataSet()->SetIndexFieldNames("Symbol");
}

void TShellGrupyHRKontrah::OpenListed(const QVariantList &contractorKeys)
{
    OpenWhere({"K.GUID IN (?)", contractorKeys});
}

void TShellGrupyHRKontrah::OpenWhere(const TSqlText &condition)
{
    UncheckAll();
    DefaultSQL = "SELECT K.GUID, K.Symbol, K.nazwa, K.NazwaMiasta FROM kontrah K WHERE K.deleted = 0 AND " +
                 VisibleContractors("K") + " AND " + condition;
    Reopen();
}

TShellGrupyHROsob::TShellGrupyHROsob()
{
    SetupShell(kmList, {}, "GUID");
    FieldDefs() = {Col("NazwiskoImiona", "Nazwisko imiona", 26),     Col("idnuser", "NIK", 12),
                   Col("Kontrahent_Symbol", "Symb.Kontr.", 12),      Col("dzial", "Dział", 12),
                   Col("Kontrahent_Nazwa", "Nazwa kontrahenta", 30), Col("priorytet", "Priorytet")};
    FFilter.SetShell(this);
}

void TShellGrupyHROsob::OpenOfContractors(const QVariantList &contractorKeys)
{
    QList<int> unticked;
    for (int row = 0; IsActive() && row < GetDataSet()->RecordCount(); ++row)
        if (!IsCheckedAt(row))
            unticked += row;
    const QVariantList refused = KeysAt(unticked);
    FillGroupKeyList("crm_hr_GrupyHrKontrah", contractorKeys);
    OpenBy("CALL crm_hr_GrupyHr_Get_Osoby_Kontrahenta");
    ForEachRow(*GetDataSet(), [&] {
        if (refused.contains(KeyValue()))
            UncheckCurrent();
    });
}

void TShellGrupyHROsob::OpenListed(const QVariantList &personKeys)
{
    FillGroupKeyList("crm_hr_GrupyHrOsoby", personKeys);
    OpenBy("CALL crm_hr_GrupyHr_Get_Osoby");
}

void TShellGrupyHROsob::OpenBy(const TSqlText &sql)
{
    Close();
    DefaultSQL = sql;
    Reopen();
    ApplyFilter();
}

void TShellGrupyHROsob::ApplyFilter()
{
    UncheckAll();
    QList<TSqlText> conditions;
    if (OnlyCorrespondence)
        conditions += "(korespondencja = 1)";
    if (OnlyTopPriority)
        conditions += "(priorytet = 0)";
    FFilter.SetFilterText(TSqlText::Joined(conditions, " AND "));
    FFilter.SetActive(!conditions.isEmpty());
    FFilter.ApplyToShell();
    CheckAll();
}
