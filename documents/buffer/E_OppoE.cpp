#include "E_OppoE.h"

#include "D_OpngE.h"
#include "E_NewEgzemplarz.h"
#include "E_SelTowrInst.h"
#include "FR_GV_po_grup_e.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_SubOperPozycje.h"
#include "documents/positions/C_PositionChoices.h"
#include "documents/positions/C_PositionColumns.h"
#include "documents/positions/G_PositionKeys.h"
#include "documents/prices/C_PositionPrice.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/Formats.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

namespace {

/// The current position of the buffer. What is put into it goes to the server at once, so that the clerk sees name and
/// price of the goods before she types their quantity.
class TGUI_OppoE : public TGUI_EOppoZmpo
{
public:
    explicit TGUI_OppoE(TDOpngE &document)
        : TGUI_EOppoZmpo(*document.Header.GetDataSet(), *document.Positions.GetDataSet()), FRows(document.Positions)
    {
    }

    void SetGoods(const QVariant &goods) override
    {
        const bool isOther = goods.toString() != Value("idntowr");
        TGUI_EOppoZmpo::SetGoods(goods);
        DataSetPostIfEditing(&Position);
        if (isOther)
            ShowRemarksForSeller(goods);
    }

    /// A question behind the symbol would take the quantity that is being typed.
    void Finished() override { FRows.AskForPrices(); }

private:
    TShellOppoE &FRows;
};

} // namespace

void ShowOppoE(TDOpngE &module, const std::function<void()> &chooseContractor)
{
    const TDataSetFilterKeeper all(module.Positions.GetDataSet());
    TEOppoE(module, chooseContractor).OpenRecord(module.Positions);
}

TEOppoE::TEOppoE(TDOpngE &module, const std::function<void()> &chooseContractor)
    : TEPositions("EOppoE", std::make_unique<TGUI_OppoE>(module),
                  PositionFieldsOf(DocKinds(module.Header["rodzaj"]->AsInteger()))),
      FModule(module)
{
    // The server has it all by now.
    delete StandardCommands().Undo;
    delete StandardCommands().Cancel;
    AddGoodsCommands();
    AddPositionCommands();
    AddPriceCommands();
    AddTaggedCommands();
    AddRowCommands();
    AddPieceCommands();
    AddImportCommands();
    AddOrderCommands();
    AddViewCommands();
    TPersistForm::AddAction(
        {.Caption = "Wybierz kontrahenta",
         .Execute = [this, chooseContractor] { FKeys->FinishPosition(), chooseContractor(), ReadAgain(); },
         .Visible = [this] { return NeedsContractor(Kind()); },
         .Enabled = [this] { return CanModify(); }},
        Menu("Poz&ycje"));
}

bool TEOppoE::HasChanges() const
{
    return false;
}

// What is seen

void TEOppoE::Describe(TEditorPages &pages)
{
    TEPositions::Describe(pages);
    pages.Find(IsStockTaking() ? "Inwentaryzacja" : "2 Pozycje dokumentu")->P.Caption =
        IsStockTaking() ? "&3 Inwentaryzacja" : "  &1 Pozycje";
    if (Kind().StockDir != sdNone && !IsStockTaking())
        pages.Page(
            " &2 Egzemplarze",
            Column{Grid(FModule.Instances.DS(),
                        {Field("Opis", "Towar/Usługa").Width(40), Field("ilosc", "Ilość").Format(QuantityFormat),
                         Field("dataoper", "Data oper."), Field("magazyn", "Magazyn"),
                         Field("kod_kreskowy", "Kod kreskowy").Width(20), Field("nr_seryjny", "Nr seryjny").Width(20),
                         Field("uwagi", "Uwagi").Width(30), Field("NazwiskoImiona", "Nazwisko Imiona").Width(24)})
                       .ReadOnly()});
    if (FModule.Header.RecordValue("ZezwalajNaGrupowaniePozycji") != 0 && !IsReadOnly()) {
        FGroups = new TFRGV_po_grup_e(FModule.Header.KeyValueAsString(), SeesPricesOf(Kind()));
        FGroups->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        connect(FGroups, &TFRGV_po_grup_e::Changed, this, &TEOppoE::ReadAgain);
        pages.Page("&3 Grupowane", Control(FGroups));
    }
}

void TEOppoE::AfterFormShow()
{
    TEPositions::AfterFormShow();
    auto *const pages = View()->findChild<QTabWidget *>();
    connect(pages, &QTabWidget::currentChanged, this, [this, pages] {
        const auto isShown = [pages](const QWidget *part) {
            return part && pages->currentWidget()->isAncestorOf(part);
        };
        TApplication::Safely([&] {
            if (isShown(FGroups))
                FKeys->FinishPosition(), FGroups->Reload();
            else if (!isShown(Tables().first())) // but the pieces, at which few look
                FKeys->FinishPosition(), FModule.Instances.ReopenKeepGuid();
        });
    });
}

void TEOppoE::ReadAgain()
{
    FModule.Header.RefreshAll();
    FModule.Positions.ReopenKeepGuid();
    FModule.Instances.ReopenKeepGuid();
}

// The table

void TEOppoE::SetUpGrid()
{
    TEPositions::SetUpGrid();
    const auto times = [this](const char *factor, const QString &text) {
        const auto units = ReadTyped(text, ekNumber).value<TDecimal>(), inOne = (*this)[factor]->AsDecimal();
        SetValue("ilosc", QVariant::fromValue(((inOne > 0 ? inOne : 1) * (units == 0 ? 1 : units)).Rounded(4)));
    };
    TakeQuantitiesOf("IleOpakowan", [=](const QString &text) { times("ilewopakowaniu", text); });
    TakeQuantitiesOf("IloscJednPom", [=](const QString &text) { times("przelicznik_jedn_pom", text); });
}

void TEOppoE::FollowPosts()
{
    connect(&FModule.Positions, &TShellBufferRows::Answered, this, &TEOppoE::PositionPosted);
}

/// Only the price can be changed of a position that another document has brought.
void TEOppoE::LockColumns()
{
    TEPositions::LockColumns();
    static const QStringList ofPrice{"idnvat",  "rabat",      "cenanet", "CenaNetWalzRab", "cenabrt", "wartnetWal",
                                     "wartbrt", "towrnazwa2", "lp"};
    if (FPosition.Value("FullEditing") != u"0")
        return;
    for (const TField *const field : DataSet()->Fields())
        if (!ofPrice.contains(field->FieldName(), Qt::CaseInsensitive))
            GL().DisableColumnEdit(field->FieldName(), true);
}

void TEOppoE::Paint(TCellParams &cell) const
{
    TEPositions::Paint(cell);
    const TDataSet &row = *DataSet();
    if (!row["GUID_dostawy"]->AsString().isEmpty() || row["iloscdo"]->AsDecimal() != 0)
        cell.StrikeOut = false;
    if (row["FullEditing"]->AsInteger() == 0)
        cell.Color = QColor(Qt::darkBlue);
}

// Rows

bool TEOppoE::ConfirmDeletion() const
{
    return GL().SelectedCount() > 1 || !Shell()->CheckedRows().isEmpty() || // which are asked about all at once
           DBScreenApp->AskYesNo(QString("Czy chcesz usunąć pozycję %1?\n\n%2 %3")
                                     .arg(QString::number(DataSet()->RecNo()), FPosition.Value("towrsymb"),
                                          FPosition.Value("towrnazwa")));
}

void TEOppoE::DeletePosition()
{
    DataSetCancelIfEditing(DataSet());
    DataSet()->Delete();
}

void TEOppoE::DeleteZeroPositions()
{
    RunForTagged("DeleteAllIloscIsZero");
}

int TEOppoE::CountForgottenPositions() const
{
    int count = 0;
    const TDataSet &rows = *DataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        count += ToDecimal(rows.ValueAt(row, rows["ilosc"])).value_or(0) == 0 &&
                 ToDecimal(rows.ValueAt(row, rows["iloscdo"])).value_or(0) != 0;
    return count;
}

void TEOppoE::CheckDeficit()
{
    if (FModule.Header.CheckStockShortages(false))
        DBScreenApp->ShowInfo("Stany magazynowe pozwalają zapisać ten dokument.");
    FModule.Positions.ReopenKeepGuid();
}

// Many positions

void TEOppoE::RunForTagged(const QString &action, const QString &value, const QString &target)
{
    RunFor(MeantKeysOf(FModule.Positions), action, value, target);
}

void TEOppoE::RunFor(const QVariantList &ticked, const QString &action, const QString &value, const QString &target)
{
    if (ticked.isEmpty() && target != u"1" && action != u"DeleteAllIloscIsZero")
        return DBScreenApp->ShowInfo("Żadna pozycja nie jest zaznaczona.");
    const QString document = FModule.Header.KeyValueAsString();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"UPDATE oppo_e SET tag = IFNULL(GUID IN (?), 0) WHERE idnoper = ?", ticked, document});
    SqlWork->ExecSQL({"CALL _po_e_dla_zaznaczonych(?, 'OP', ?, ?, ?, '', '')", action, document, value, target});
    save.Commit();
    ReadAgain();
    FModule.Positions.AskForPrices();
}

void TEOppoE::ChangeDiscounts(const TDiscountChange &change)
{
    const auto given = ChooseDiscount(change, *DataSet());
    if (!given)
        return;
    const TDataSet &rows = *DataSet();
    for (const int row : FModule.Positions.CheckedRows()) { // nobody gives more than he may type
        TDecimal wanted;
        std::optional<TPriceQuestion> question;
        rows.ReadRow(row, [&] {
            wanted = change.Changed(rows, *given);
            if (wanted != rows["rabat"]->AsDecimal())
                question = PriceQuestionOf(rows, FPosition.Header);
        });
        if (const QString refusal = question ? DiscountRefusal(*question, wanted) : QString(); !refusal.isEmpty())
            return DBScreenApp->ShowMessage(refusal);
    }
    RunForTagged(change.Action, given->ToString());
}

void TEOppoE::SetPriceClass()
{
    const auto chosen = ChoosePriceClass();
    if (!chosen)
        return;
    int without = 0;
    for (const int row : FModule.Positions.CheckedRows())
        DataSet()->ReadRow(row,
                           [&] { without += !FPosition.IsInvoiced() && FPosition.LacksPriceOfClass(chosen->toInt()); });
    RunForTagged("ZmianaIdnCennika", chosen->toString());
    TellWithoutPrice(without);
}

void TEOppoE::SetCategory(int column)
{
    if (const auto value = ChooseCategory(column, (*this)[QString("kat%1").arg(column)]->Value(), FPosition.Header))
        RunForTagged("Katcole", value->toString(), QString("kat%1").arg(column));
}

void TEOppoE::AddTaggedCommands()
{
    QMenu *const menu = Menu("&Dla zaznacz.");
    const auto chosen = [this](const QString &action, const auto &choice, bool all = false) {
        if (choice)
            RunForTagged(action, QVariant(*choice).toString(), all ? "1" : "");
    };
    const auto mode = [=, this](bool all) {
        FPosition.CountsAsChosen = true;
        chosen("rodzaj_przeliczenia", ChooseRecalcMode((*this)["Rodzaj_Przeliczenia"]->AsInteger(), Kind()), all);
    };
    const auto setDuty = [this] {
        if (TDecimal duty = (*this)["stawkacla"]->AsDecimal();
            DBScreenApp->EditFloat(duty, "Ustaw stawkę celną dla zaznaczonych"))
            RunForTagged("StawkaCelna", duty.ToString());
    };
    for (const TDiscountChange &change : DiscountChanges)
        AddForAll({.Caption = change.Caption, .Execute = [&change, this] { ChangeDiscounts(change); }}, menu);
    for (const TCommand &command : std::initializer_list<TCommand>{
             {.Caption = "Ustaw VAT ", .Execute = [=] { chosen("SetVatForTag", ChooseVatRate()); }},
             {.Caption = "Ustaw klase cenową", .Execute = [this] { SetPriceClass(); }},
             {.Caption = "Ustaw stawkę celną dla zaznaczonych",
             .Execute = setDuty,
             .Visible = [this] { return Kind().IsImport(); }},
             {.Caption = "Zmiana przypisanego symbolu",
             .Execute = [=,
                        this] { chosen("ZmianaSymbolu", ChooseKindOfSymbols((*this)["TypSymbolow"]->AsInteger())); }},
             {.Caption = "Ustaw dla zaznaczonych \"Rodzaj przeliczenia\"", .Execute = [=] { mode(false); }},
             {.Caption = "Ustaw dla wszystkich \"Rodzaj przeliczenia\"", .Execute = [=] { mode(true); }},
             {.Caption = "Nalicz cene i rabat", .Execute = [this] { RunForTagged("Nalicz_Ceny_i_Rabat"); }}})
        AddForAll(command, menu);
    QMenu *categories = nullptr;
    for (int column = 0; column < 10; ++column)
        if (const QString name = CategoryName(column); !name.isEmpty()) {
            if (!categories)
                categories = menu->addMenu("Ustaw kategorię kolumnową");
            AddForAll({.Caption = name, .Execute = [=, this] { SetCategory(column); }}, categories);
        }
    menu->addSeparator();
    const auto isFree = [this] { return !FPosition.IsIssued(); };
    AddForAll({.Caption = "Usuń Zaznaczone", .Execute = [this] { DeleteTagged(true); }, .Visible = isFree}, menu);
    AddForAll({.Caption = "Usuń Niezaznaczone", .Execute = [this] { DeleteTagged(false); }, .Visible = isFree}, menu);
}

void TEOppoE::DeleteTagged(bool tagged)
{
    const QVariantList doomed = tagged ? MeantKeysOf(FModule.Positions) : UntickedKeysOf(FModule.Positions);
    if (doomed.isEmpty() && !FModule.Positions.CheckedRows().isEmpty())
        return;
    RunFor(doomed, "delete.for.tag");
    const QVariantList left = ShownKeysOf(FModule.Positions);
    TellKeptPositions(int(std::ranges::count_if(doomed, [&](const QVariant &key) { return left.contains(key); })));
}

void TEOppoE::AddRowCommands()
{
    QMenu *const menu = Menu("Poz&ycje");
    menu->addSeparator();
    const auto editSecondName = [this] {
        if (QString name = FPosition.Value("towrnazwa2"); DBScreenApp->EditMemo(name, "Podaj drugą nazwę towaru")) {
            SetValue("towrnazwa2", name.replace(QRegularExpression("\r?\n"), " "));
            DataSet()->Post();
        }
    };
    TPersistForm::AddAction(OfPosition({.Caption = "Edytuj wartość pola towrnazwa2", .Execute = editSecondName}), menu);
    AddForAll({.Caption = "Rozbij na pozycje",
               .Execute = [this] { SplitPosition(); },
               .Visible = [this] { return !IsStockTaking(); }},
              menu);
    AddForAll({.Caption = "Ustaw lp wg aktualnego sortowania pozycji", .Execute = [this] { NumberAsShown(); }}, menu);
}

void TEOppoE::SplitPosition()
{
    if (!FPosition.MayChange("ilosc"))
        return;
    bool isDone = false;
    // Typed behind the question, another number would change the positions.
    for (int count = 1; !isDone && DBScreenApp->EditInteger(count, "Na ile pozycji:") && count > 1;)
        TApplication::Safely([&] {
            TShellOpngE::Change({"CALL oppo_E_Let_Insert('Multiplikuj', ?, '', '', ?, 0, '', '', '', '')",
                                 FPosition.Value("GUID"), count});
            isDone = true;
        });
    if (isDone)
        ReadAgain();
}

void TEOppoE::NumberAsShown()
{
    if (!DBScreenApp->AskYesNo("Czy na pewno chcesz ustawienie kolejności pozycji według aktualnego stanu ?"))
        return;
    const TDataSet &rows = *DataSet();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL _ng_e_rec_do('Need.Update', ?, '', '')", FModule.Header.KeyValue()});
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (rows.ValueAt(row, rows["lp"]).toInt() != row + 1)
            SqlWork->ExecSQL({"UPDATE oppo_e SET lp = ? WHERE GUID = ?", row + 1, rows.ValueAt(row, rows["GUID"])});
    save.Commit();
    FModule.Positions.ReopenKeepGuid();
}

// Numbered pieces

void TEOppoE::AddPieceCommands()
{
    QMenu *const menu = Menu("&Towar");
    const auto receives = [this] { return Kind().StockDir == sdReceipt && !IsStockTaking(); };
    const auto issues = [this] { return Kind().StockDir == sdIssue || Kind().StockDir == sdTransfer; };
    TPersistForm::AddAction(
        OfPosition({.Caption = "Dodaj egzemplarz", .Execute = [this] { MakePieces(); }, .Visible = receives}), menu);
    TPersistForm::AddAction(OfPosition({.Caption = "Dodaj instancje",
                                        .Key = "Ctrl+Shift+I",
                                        .Execute = [this] { ChoosePiece(); },
                                        .Visible = issues}),
                            menu);
    TPersistForm::AddAction({.Caption = "Usuń egzemplarz",
                             .Execute = [this] { RemovePieces(); },
                             .Visible = [=] { return receives() || issues(); },
                             .Enabled = [this] { return CanModify() && FModule.Instances.HasRecords(); }},
                            menu);
}

/// The pieces stand on a page of their own, which need not be in front.
void TEOppoE::RemovePieces()
{
    for (const QVariant &piece : Tables().last()->AskAboutChosen("Czy usunąć egzemplarz z dokumentu?", {}, true))
        if (FModule.Instances.LocateKey(piece))
            FModule.Instances.RemoveCurrent();
    ReadAgain();
}

void TEOppoE::MakePieces()
{
    FKeys->FinishPosition();
    if (QString goods = FPosition.Value("idntowr"); CreateInstances(FModule.Header.KeyValueAsString(), goods))
        ReadAgain();
}

void TEOppoE::ChoosePiece()
{
    FKeys->FinishPosition();
    const TShellOpngE &header = FModule.Header;
    const QString goods = FPosition.Value("idntowr"), position = FPosition.Value("GUID");
    QString piece, itsGoods;
    if (!ChooseInstance(goods, header["KontrGUID"]->AsString(), FPosition.Warehouse(), piece, itsGoods))
        return;
    if (itsGoods != goods)
        return DBScreenApp->ShowWarning("To egzemplarz innego towaru niż w tej pozycji.");
    const TDataSet &record = header.Record();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        {"INSERT IGNORE INTO oppo_instancje_e (GUID, guid_oppo, guid_instancji, ilosc, osobaguid, areaGUID, "
         "rodzaj, rodzaj_typ, idnoper, dataoper) VALUES (?, ?, ?, 1, ?, ?, ?, ?, ?, NOW())",
         NewGUIDString(), position, piece, record["OsobaGUID"]->Value(), record["AreaGUID"]->Value(),
         record["rodzaj"]->Value(), record["RodzajTyp"]->Value(), header.KeyValue()});
    TShellOpngE::Let("PrzeliczEgzemplarze", header.KeyValueAsString());
    save.Commit();
    ReadAgain();
}
