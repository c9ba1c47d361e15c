#include "C_CollectorsEvid.h"

#include "C_TypedGoods.h"
#include "documents/engine/C_ShlOperacje.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"

#include <QFileInfo>

static const TSetting<QString> CollectorFile("", "PlikKolektoraDanych", "TestCollector.txt");

TSLCollectorEvidDev CollectorDevice()
{
    return TSLCollectorEvidDev(CollectorFile());
}

bool TSLCollectorEvidDev::IsThere() const
{
    return QFileInfo(FFileName).isFile();
}

bool TSLCollectorEvidDev::Open()
{
    FNext = 0;
    FLines = IsThere() ? ReadTextFile(FFileName).split(QRegularExpression("\r?\n")) : QStringList();
    while (!FLines.isEmpty() && FLines.last().trimmed().isEmpty())
        FLines.removeLast();
    return IsThere();
}

bool TSLCollectorEvidDev::ReadRecord(QStringList &values)
{
    if (FNext >= FLines.size())
        return false;
    values = FLines[FNext++].split(u';');
    return true;
}

bool TCollectorEvidCodeQuantity::ReadAll()
{
    FRecords.clear();
    FErrors.clear();
    if (!FDevice.Open()) {
        DBScreenApp->ShowError("Brak kolektora danych");
        return false;
    }
    QStringList values;
    for (int line = 1; FDevice.ReadRecord(values); ++line)
        AppendRecord(values, line);
    FDevice.Close();
    return true;
}

void TCollectorEvidCodeQuantity::AppendRecord(const QStringList &values, int line)
{
    const QString code = values.value(CodeColumn).trimmed(), text = values.value(QuantityColumn).trimmed();
    const auto quantity = text.isEmpty() ? DefaultQuantity : ParseNumber(text);
    if (code.isEmpty() && text.isEmpty())
        return;
    if (code.isEmpty())
        FErrors += QString("Wiersz %1: brak kodu.").arg(line);
    else if (!quantity)
        FErrors += QString("Wiersz %1: \"%2\" to nie ilość (kod %3).").arg(line).arg(text, code);
    else
        FRecords += {code, quantity->Rounded(4)};
}

void AddCollected(const TCollectorEvidCodeQuantity &collector, TShlOperacje &positions)
{
    QStringList errors = collector.Errors();
    for (const auto &[code, quantity] : collector.Records()) {
        const QString goods = GoodsOfCode(code);
        if (goods.isEmpty()) {
            errors += QString("Nie ma towaru o kodzie \"%1\".").arg(code);
            continue;
        }
        const qint64 before = positions.GetDataSet()->SavePoint();
        try {
            positions.Append();
            positions.Set("idntowr", goods);
            positions.Set("ilosc", quantity);
            positions.Post();
        } catch (const EError &refusal) { // the others need not be collected again
            positions.CancelIfEditing();
            // A row that only the server refused would be sent again with each later one.
            positions.GetDataSet()->SetSavePoint(before);
            errors += QString("%1: %2").arg(code, refusal.Message().isEmpty() ? "nie wstawiono." : refusal.Message());
        }
    }
    if (!errors.isEmpty())
        DBScreenApp->ShowStrings("Wstaw egzemplarze z kolektora danych", errors);
}
