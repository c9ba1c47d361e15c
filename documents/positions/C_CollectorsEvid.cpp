#include "C_CollectorsEvid.h"

#include "E_TowaryDoEdycji.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "platform/data/Formats.h"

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
    QList<TWantedGoods> wanted;
    for (const auto &[code, quantity] : collector.Records())
        if (const QString goods = GoodsOfCode(code); !goods.isEmpty())
            wanted += {goods, code, quantity};
        else
            errors += QString("Nie ma towaru o kodzie \"%1\".").arg(code);
    AddWantedGoods(wanted, positions, "Wstaw egzemplarze z kolektora danych", errors);
}
