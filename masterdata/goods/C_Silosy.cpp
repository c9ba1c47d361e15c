#include "C_Silosy.h"

#include <QLibrary>

#include "framework/data/Columns.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/kinds/C_DocKinds.h"

namespace {

/// Loaded for one call.
class TSiloLibrary
{
public:
    TSiloLibrary()
    {
        if (!FLibrary.load())
            FLibrary.setFileName("silosy");
    }
    ~TSiloLibrary() { FLibrary.unload(); }

    template <class TArgument>
    auto Function(const char *name)
    {
        if (!FLibrary.load())
            throw EError("Brak biblioteki silosy.dll !!!");
        const auto function = reinterpret_cast<void (*)(TArgument)>(FLibrary.resolve(name));
        if (!function)
            throw EError(QString("Biblioteka silosy.dll nie ma funkcji %1.").arg(name));
        return function;
    }

private:
    QLibrary FLibrary{QCoreApplication::applicationDirPath() + "/silosy"};
};

} // namespace

void ExportOrderedGoodsToSilo()
{
    QDate from = QDate::currentDate();
    if (!DBScreenApp->EditDate("Podaj datę startową zakresu dat...", from))
        return;
    QDate to = from;
    if (!DBScreenApp->EditDate("Podaj datę zakończenia zakresu dat...", to))
        return;
    TFlatCDSShell positions(
        {"SELECT 0 AS checked, o.datawystaw, t.nazwa, t.obcyGUID, t.GUID AS towrGUID, o.ilosc, o.GUID FROM oppo o "
         "JOIN opng n ON n.GUID = o.idnoper JOIN TowrNg t ON t.GUID = o.idntowr WHERE t.obcyGUID <> '' "
         "AND o.exported = 0 AND n.rodzaj IN (?, ?) AND n.deleted = 0 AND o.datawystaw BETWEEN ? AND ? "
         "ORDER BY o.datawystaw, t.nazwa",
         int(dkFakturaZakupu), int(dkRachunekZakupu), from, to});
    positions.CheckFieldName = "checked";
    positions.FieldDefs() = {Col("datawystaw", "Data", 16).Format("ddd yyyy-mm-dd"), Col("nazwa", "Towar", 40),
                             Col("obcyGUID", "Symbol zewn.", 16), Quantity("ilosc", "Ilość")};
    positions.Reopen();
    if (!positions.HasRecords())
        return DBScreenApp->ShowMessage("Brak pozycji zamówień możliwych\ndo zrealizowania.");
    if (!EDBChoiceExecuteChecked("Pozycje zamówień do eksportu", positions, {.NeedsTick = true}))
        return;
    const QVariantList ticked = CheckedKeysOf(positions);

    DBScreenApp->ProgressWait("Eksport");
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressText("Przygotowanie danych do eksportu...");
    const QByteArray packet = positions.GetDataSet()->XMLData().toUtf8();
    TSaveScope save(*SqlWork->GetConnection());
    if (SqlWork->ExecSQL({"UPDATE oppo SET exported = 1 WHERE GUID IN (?) AND exported = 0", ticked}) < ticked.size())
        throw EError("Część tych pozycji wysłano w tym czasie z innego stanowiska. Zacznij eksport od nowa.");
    TSiloLibrary().Function<const char *>("ImportToSilosy")(packet.constData());
    save.Commit();
}

void ImportFromSilo()
{
    TClientDataSet rows;
    {
        TSiloLibrary library;
        const char16_t *packet = nullptr;
        library.Function<const char16_t **>("ExportFromSilosy")(&packet);
        if (!packet || !*packet)
            return DBScreenApp->ShowMessage("Brak danych");
        rows.SetXMLData(QString::fromUtf16(packet));
    }
    EDBChoiceExecuteDataSet("Podgląd danych...", rows);
}
