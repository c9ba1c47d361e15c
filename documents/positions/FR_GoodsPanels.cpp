#include "FR_GoodsPanels.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "platform/data/Formats.h"

TFGLGoods::~TFGLGoods()
{
    SaveLayout();
    SetShell(nullptr);
}

void TFGLGoods::Show(std::unique_ptr<TClientDataSetBrowseShell> rows, const QString &storedId)
{
    FRows = std::move(rows);
    SetShell(FRows.get());
    SetStoredId(storedId);
    LoadLayout();
    GL()->setFocusPolicy(Qt::ClickFocus);
    GL()->SetInactiveText("Pozycja nie ma jeszcze towaru");
    setMinimumHeight(fontMetrics().height() * 7);
}

void TFGLGoods::SetMasterKey(const QString &goods, bool masterEmpty)
{
    const QString shown = masterEmpty ? QString() : goods;
    if (shown == FGoods)
        return;
    FGoods = shown;
    FStale = true;
    if (isVisible())
        Read();
}

void TFGLGoods::Read()
{
    FStale = false;
    FGoods.isEmpty() ? FRows->Close() : FRows->Reopen();
}

void TFGLGoods::showEvent(QShowEvent *event)
{
    TFGridList::showEvent(event);
    if (FStale)
        Read();
}

TFGLTowrPo::TFGLTowrPo(int warehouse) : FWarehouse(warehouse)
{
    Show(std::make_unique<TOfGoods<TTowaryPoBrowse>>("P.idntowr", FGoods), "FRDP_TowrPoPoz");
    GL()->SetEmptyText("Tego towaru nie ma w żadnym magazynie");
    OnGetCellParams = [this](TCellParams &cell) { Paint(cell); };
}

void TFGLTowrPo::Paint(TCellParams &cell) const
{
    static const QHash<QString, QString> pictures{{"zarezerwowano", "object-locked"},
                                                  {"zamowiono", "go-down"},
                                                  {"zamowiono_OO", "go-up"},
                                                  {"Braki", "dialog-warning"}};
    const TDataSet &stock = *GetDataSet();
    const QString name = cell.Field->FieldName();
    if (pictures.contains(name) && cell.Field->AsDecimal() > 0)
        cell.Icon = QIcon::fromTheme(pictures[name]);
    cell.Bold = name == u"Opis" ? stock["Braki"]->AsDecimal() > 0
                                : name == u"ilosc" && stock["magazyn"]->AsInteger() == FWarehouse;
}

void TFGLTowrPo::ShowPackaging(bool withSupplierInfo)
{
    FWithSupplierInfo = withSupplierInfo;
    FPackaging = new QLabel;
    FPackaging->setTextFormat(Qt::PlainText);
    FPackaging->setWordWrap(true);
    layout()->addWidget(FPackaging);
}

void TFGLTowrPo::Read()
{
    TFGLGoods::Read();
    if (!FPackaging)
        return;
    if (FGoods.isEmpty())
        return FPackaging->clear();
    const QVariantList goods = SqlWork->GetRowValues(
        {"SELECT ilewopakowaniu_zbiorczym_d, opakowanie_zbiorcze_d, Info_dla_ZMDD FROM TowrNg WHERE GUID = ?", FGoods});
    FPackaging->setText(
        QString("Opakowanie zbiorcze: %1, w opakowaniu: %2")
            .arg(FormatVariant(QuantityFormat, goods.value(1)), FormatVariant(QuantityFormat, goods.value(0))) +
        (FWithSupplierInfo ? "\n" + goods.value(2).toString() : QString()));
}

TFGLTowrCennik::TFGLTowrCennik()
{
    Show(std::make_unique<TOfGoods<TShlPriceOverview>>("C.idntowr", FGoods), "FGLTowrCennikPoz");
    GL()->SetEmptyText("Ten towar nie ma cen w cenniku");
    OnGetCellParams = [](TCellParams &cell) {
        if (cell.Field->FieldName() == u"KlasaStr")
            cell.Icon = QIcon::fromTheme("view-financial-list");
    };
}
