#include "C_DocTexts.h"

#include "C_KindRules.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TDataSet.h"

static const TDocKindRec &KindOfRow(const TDataSet &documents)
{
    return DocKinds(documents["rodzaj"]->AsInteger());
}

QString DocumentNumberOf(const TDataSet &documents)
{
    const TDocKindRec &kind = KindOfRow(documents);
    const QString field = kind.Group == dgOrders ? "nrzamw"
                          : kind.Group == dgBank ? "nrraportu"
                                                 : NumberFieldNameOfKind(kind.Kind);
    return documents[field]->AsString();
}

QString DocumentInfoText(const TDataSet &documents)
{
    const TDocKindRec &kind = KindOfRow(documents);
    return QString("Dok: %1 (%2)  %3  -  Nr: %4")
        .arg(kind.Symbol, DocKindGroupNames.value(kind.Group), kind.Name, DocumentNumberOf(documents));
}

QString ContractorInfoText(const TDataSet &documents)
{
    const TDocKindRec &kind = KindOfRow(documents);
    if (!HasContractor(kind) || documents["KontrGUID"]->AsString().isEmpty())
        return {};
    return QString("%1: (%2) \"%3\"")
        .arg(ContractorRole(kind), documents["kontrsymbol"]->AsString(), documents["kontrnazwa"]->AsString());
}

static QString OrderFlowText(const TDocKindRec &kind, const TNamedWarehouse &source, const TNamedWarehouse &target)
{
    const bool leaves = StockDirectionOfKind(kind) == mtIssue;
    QString text = QString("Na magazyn \"%1\"").arg(source.Name);
    if (leaves && source.Number != target.Number)
        text = QString(kind.Kind == dkZlecenieProdukcyjne    ? "Materiały i surowce z \"%1\", produkowany na \"%2\""
                       : kind.Kind == dkZamowienieWewnetrzne ? "Z magazynu \"%1\", wysyłany na \"%2\""
                                                             : "Na magazyn \"%1\", wysyłany z \"%2\"")
                   .arg(source.Name, target.Name);
    return text + QString(leaves ? " (%1 ->)" : " (-> %1)").arg(target.Number);
}

QString WarehouseFlowText(const TDocKindRec &kind, const TNamedWarehouse &source, const TNamedWarehouse &target)
{
    const QString from = QString::number(source.Number), to = QString::number(target.Number);
    switch (kind.StockDir) {
    case sdReceipt:
        return QString("Do magazynu \"%1\" (-> %2)").arg(target.Name, to);
    case sdIssue:
        return QString("Z magazynu \"%1\" (%2 ->)").arg(source.Name, from);
    case sdTransfer:
        return QString("Z magazynu \"%1\" do magazynu \"%2\" (%3 -> %4)").arg(source.Name, target.Name, from, to);
    case sdOrder:
        return OrderFlowText(kind, source, target);
    case sdNone:
        break;
    }
    return {};
}

static QString NameOfStatus(const char *dictionary, int status)
{
    const TLookupList names = Lookups::Dictionary(dictionary);
    names.DataSet->Open();
    return names.DataSet->Lookup(names.Key, QString::number(status), names.Shown.section(';', 0, 0)).toString();
}

QString DocumentStatusText(int status)
{
    if (const QString own = NameOfStatus("OperStatus", status); !own.isEmpty())
        return own;
    enum { sent = 1, realised = 2, cancelled = 4, issued = 8, packing = 16 };
    const QString text = status & cancelled                   ? "Anulowana"
                         : status & sent && status & realised ? "Zamknięta"
                         : status & sent                      ? "Wysłana"
                         : status & packing                   ? "Pakowanie"
                         : status == realised                 ? "Zrealizowana"
                                                              : "Aktywna";
    return status & issued ? text + " (wydano)" : text;
}

const QStringList SettlementGroupNames{"nieokreslony (nie rozrachunek)",   "należność (WN)",
                                       "korekta należności (-WN)",         "zobowiązanie (MA)",
                                       "korekta zobowiązania (-MA)",       "spłata nalezności (MA)",
                                       "spłata zobowiązania (WN)",         "korekta spłata nalezności (-MA)",
                                       "korekta spłata zobowiązania (-WN)"};

void GrupaRozracGetText(TField *group, QString &text, bool)
{
    text = SettlementGroupNames.value(group->AsInteger() % 128);
}

void ShowDocumentInUse(const QString &holder)
{
    DBScreenApp->ShowMessage("Dokument ten jest już używany przez innego użytkownika systemu" +
                             (holder.isEmpty() ? "" : ": " + holder));
}
