#include "F_GLDPPozycjeHarmonogramSplat.h"

#include <QLabel>

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "shell/places/SysIds.h"

TFGLDPPozycjeHarmonogramSplat::TFGLDPPozycjeHarmonogramSplat() : FHead(new QLabel), FList(new TFGridList)
{
    FPositions.SetupShell(kmList, "P", "idn");
    FPositions.FieldDefs() = {Col("towrsymb", "Pozycja", 16),
                              Col("towrnazwa", "Opis", 36),
                              Money("ilosc", "Ilość"),
                              Money("RzeczywiscieZrealizowano", "Zrealizowano (całkowicie)"),
                              Money("DoRealizacji", "Do realizacji"),
                              Col("terminrealizacji", "Termin realizacji").Format("yyyy-mm-dd"),
                              Col("pozostalodni", "Pozostało dni"),
                              Col("cenanet", "Cena Net."),
                              Col("rabat", "Rabat"),
                              Col("reserve", "Rezerwacja").Hidden()};
    FList->SetShell(&FPositions);
    FList->GL()->SetEmptyText("<Brak pozycji w dokumencie. Kliknij tutaj dwukrotnie aby edytować pozycje>");

    const auto hasOrders = [] { return TPlaces::CanOpen(siZamowienia); };
    FList->AddMenuActions(
        {new TActionCore(this,
                         {.Caption = "Edytuj szczegóły", .Execute = [this] { EditOrder(); }, .Visible = hasOrders}),
         new TActionCore(this, {.Caption = "Przejdź do dokumentu",
                                .Execute = [this] { TPlaces::Place(siZamowienia)->GoToItem(FOrder); },
                                .Visible = hasOrders}),
         new TActionCore(this,
                         {.Caption = "Przejdź do karty tego towaru",
                          .Execute = [this] { TPlaces::Place(siTowary)->GoToItem(FPositions["idntowr"]->Value()); },
                          .Visible = [] { return TPlaces::CanOpen(siTowary); },
                          .Enabled = [this] { return FPositions.HasRecords(); }})});
    FList->GL()->viewport()->installEventFilter(this);

    FHead->setTextFormat(Qt::RichText);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(FHead);
    column->addWidget(FList, 1);
}

TFGLDPPozycjeHarmonogramSplat::~TFGLDPPozycjeHarmonogramSplat()
{
    delete FList; // before its rows
}

/// A double click counts also where there is no row yet.
bool TFGLDPPozycjeHarmonogramSplat::eventFilter(QObject *, QEvent *event)
{
    if (event->type() != QEvent::MouseButtonDblClick)
        return false;
    EditOrder();
    return true;
}

void TFGLDPPozycjeHarmonogramSplat::SetOrder(const QString &key)
{
    if (std::exchange(FOrder, key) != key)
        Read();
}

void TFGLDPPozycjeHarmonogramSplat::Read()
{
    const QVariantList head = SqlWork->GetRowValues({"SELECT z.nrzamw, K.Nazwa As Kontrahent "
                                                     "FROM zmng z LEFT JOIN kontrah K ON z.kontrGUID = K.GUID "
                                                     "WHERE z.GUID = ?",
                                                     FOrder});
    FHead->setText(QString("Nr dokumentu raozliczeń: <b>%1</b> - Kontrahent: <b>%2</b>")
                       .arg(head.value(0).toString().toHtmlEscaped(), head.value(1).toString().toHtmlEscaped()));
    FPositions.DefaultSQL = {"SELECT P.idn, P.idntowr, P.towrsymb, P.towrnazwa, P.ilosc, "
                             "(P.Ilosc - P.zrealizowano) as DoRealizacji, P.reserve, "
                             "'?\?\?' AS cenanet, '?\?\?' AS rabat, P.terminrealizacji, "
                             "TO_DAYS(P.terminrealizacji) - TO_DAYS(NOW()) As pozostalodni, "
                             "(SELECT SUM(o.ilosc) FROM oppo o WHERE o.guidzm = P.guid) as RzeczywiscieZrealizowano "
                             "FROM zmpo P "
                             "WHERE P.idntowr <> '' AND P.idnNG = ? AND P.wersja = 0",
                             FOrder};
    FPositions.Reopen();
}

void TFGLDPPozycjeHarmonogramSplat::EditOrder()
{
    if (TPlaces::CanOpen(siZamowienia) && TPlaces::Place(siZamowienia)->ModifyItem(FOrder, omEdit))
        Read();
}
