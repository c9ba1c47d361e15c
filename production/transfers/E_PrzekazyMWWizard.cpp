#include "E_PrzekazyMWWizard.h"

#include <QPlainTextEdit>

#include "C_PrzekazyMW.h"
#include "R_ShopFloorPapers.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormValue.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/construction/C_TOBColumns.h"
#include "production/technology/FR_WizardRows.h"

namespace {

/// A table that gives way to what is said of the details below it.
class TPositions : public TFRWizardRows
{
public:
    using TFRWizardRows::TFRWizardRows;
    QSize sizeHint() const override { return minimumSize(); }
};

class TEPrzekazyMWWizard : public TEWizardPersist
{
public:
    TEPrzekazyMWWizard(const QString &caseGUID, bool isMassCorrection);

    QString CaseGUID() const { return FOrders->Key(); }

private:
    enum TWhat { wElements = 2, wDetails, wDetailsOfCentre, wDetailsOfLastOperation };

    void AddDepartmentPages();
    void AddWhatPage();
    void ReadChoices();
    void AddChoicePages();
    void AddPositionsPage();
    static TFRWizardRows *NewPositions();

    void ReadDestinations();
    void PreparePositions(bool showAll = false);
    void SendPositions() const;
    void TypeQuantity();
    static TDecimal Allowed(const TDataSet &positions, const TDecimal &typed);
    void Tick(bool ticked);
    static TDecimal QuantityOf(const TDataSet &positions);

    bool BeforeExecute() override;
    bool ApplyResult() override;
    void PrintTransfer(const QString &guid) const;

    const QString FStartCase;
    const bool FCorrects;
    int FWhat = wElements;
    bool FAnyAssortment = false;
    QString FNumber, FReason, FDestinationsOf;
    QDate FDate = QDate::currentDate();
    TDecimal FMass;

    TFRWizardRows *const FOrders =
        new TFRWizardRows("EPrzekazyMW_Zlecenia", "GUID", {Col("NrWewn", "Nr", 14), Col("Temat", "Opis", 50)});
    TFRWizardRows *const FFrom =
        new TFRWizardRows("EPrzekazyMW_Z", "GUID", {Col("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 50)});
    TFRWizardRows *const FTo =
        new TFRWizardRows("EPrzekazyMW_Do", "GUID", {Col("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 50)});
    TFRWizardRows *const FCentres =
        new TFRWizardRows("EPrzekazyMW_Gniazda", "areaGUID",
                          {Col("Symbol", "Symbol", 10), Col("Nazwa", "Nazwa", 28),
                           Col("Wydzial_Symbol", "Symbol wydziału", 10), Col("Wydzial_Nazwa", "Nazwa wydziału", 20)});
    TFRWizardRows *const FAssortments = new TFRWizardRows(
        "EPrzekazyMW_Asortyment", "Asortyment",
        {Col("Symbol", "Symbol", 12), Col("Towr_Symb", "Towr symbol", 14), Col("Nazwa", "Nazwa", 30)});
    TFRWizardRows *const FOperations = new TFRWizardRows(
        "EPrzekazyMW_Operacje", "GUID", {Col("operacja", "Operacja", 14), Col("Kod_Oper", "Kod oper.", 50)});
    TFRWizardRows *const FPositions = NewPositions();
    const TSessionTables FSessionTables{"t_pr_przesunieciaMW"};
};

TEPrzekazyMWWizard::TEPrzekazyMWWizard(const QString &caseGUID, bool isMassCorrection)
    : TEWizardPersist("EPrzekazyMWWizard", "Przekazy między wydziałowe"), FStartCase(caseGUID),
      FCorrects(isMassCorrection)
{
    AddPage({.Title = "Wybór zlecenia", .Form = Form{Control(FOrders)}, .Next = [this] {
                 setWindowTitle("Tworzenie przesunięcia między wydziałowego - Zlecenie: " +
                                (FOrders->Rows.HasRecords()
                                     ? FOrders->Rows["NrWewn"]->AsString() + "-" + FOrders->Rows["Temat"]->AsString()
                                     : QString()));
                 return FOrders->HasChoice("Nie ma żadnego otwartego podzlecenia.");
             }});
    AddDepartmentPages();
    AddWhatPage();
    AddChoicePages();
    AddPositionsPage();
}

// The steps

void TEPrzekazyMWWizard::AddDepartmentPages()
{
    const auto hands = [this] { return !FCorrects; };
    AddPage({.Title = "Z wydziału", .Form = Form{Control(FFrom)}, .Enabled = hands, .Next = [this] {
                 ReadDestinations();
                 return true;
             }});
    AddPage({.Title = "Do wydziału", .Form = Form{Control(FTo)}, .Enabled = hands});
}

/// All departments but the one that hands on, beginning with the one behind it.
void TEPrzekazyMWWizard::ReadDestinations()
{
    if (std::exchange(FDestinationsOf, FFrom->Key()) == FFrom->Key())
        return; // he may only have looked back
    FTo->Read({"SELECT * FROM v_pr_division WHERE GUID = GUID_Wydzialu AND GUID <> ? ORDER BY Symbol", FFrom->Key()});
    const QString from = FFrom->Rows["Symbol"]->AsString();
    LocateRow(*FTo->Rows.GetDataSet(), [&] { return FTo->Rows["Symbol"]->AsString() > from; });
}

void TEPrzekazyMWWizard::AddWhatPage()
{
    const TChoices kinds{{wElements, "Element"},
                         {wDetails, "Detal"},
                         {wDetailsOfCentre, "Detale zbiorczo"},
                         {wDetailsOfLastOperation, "Detale ostatnia operacja"}};
    const TFormElement number = Input(FNumber, "Numer przekazu:").Width(20).MaxLength(50).Required();
    const TFormElement date = Input(FDate, "Data przekazu:").Required().Named("data"),
                       mass = Input(FMass, "Masa koryg:").Width(14).Format("0.######").Named("masa");
    const QString title = "Typ obiektu do przekazania";
    AddPage({.Title = title,
             .Form = Form{Input(FWhat, "Typ obiektu do przekazania:").Choices(kinds).As(ekList), number, date},
             .Enabled = [this] { return !FCorrects; },
             .Next =
                 [this] {
                     ReadChoices();
                     return true;
                 }});
    AddPage({.Title = title,
             .SubTitle = "Korekta mas",
             .Form = Form{number, date, mass, Input(FReason, "Opis korekty:").Lines(3).MaxLength(255)},
             .Enabled = [this] { return FCorrects; }});
}

/// What the next step has people choose from.
void TEPrzekazyMWWizard::ReadChoices()
{
    switch (FWhat) {
    case wDetailsOfCentre:
        FCentres->Read({"CALL pr_Get_View_By_CaseGUID_Gniazda(?, ?)", CaseGUID(), FFrom->Key()});
        return FAssortments->Read({"CALL pr_Get_View_By_CaseGUID_Asortymenty(?)", CaseGUID()});
    case wDetailsOfLastOperation:
        return FOperations->Read(
            {"SELECT DISTINCT rc.towrsymb AS operacja, LEFT(rc.opis, 100) AS Kod_Oper, rc.GUID "
             "FROM pr_tob tob JOIN v_pr_operations top ON top.TobGUID = tob.GUID "
             "JOIN rcpo rc ON rc.GUID = top.rcpoGUID WHERE rc.Res_Type = 'W' AND tob.Case_GUID = ? "
             "AND tob.Def_Obj IN (3, -2) ORDER BY operacja",
             CaseGUID()});
    default:
        return PreparePositions();
    }
}

void TEPrzekazyMWWizard::AddChoicePages()
{
    const auto prepare = [this] {
        PreparePositions();
        return true;
    };
    AddPage({.Title = "Detale zbiorczo",
             .SubTitle = "Wybór grupy i asortymentu",
             .Form = Form{Group{"  Gniazdo  ", Control(FCentres)},
                          Group{"  Asortyment  ", Input(FAnyAssortment, "Nie uwzględniaj asortymentu"),
                                Control(FAssortments).Visible([this] { return !FAnyAssortment; })}},
             .Enabled = [this] { return !FCorrects && FWhat == wDetailsOfCentre; },
             .Next = prepare});
    AddPage({.Title = "Wybór operacji",
             .Form = Form{Control(FOperations)},
             .Enabled = [this] { return !FCorrects && FWhat == wDetailsOfLastOperation; },
             .Next = prepare});
}

/// A tick alone stands for all that is left.
TDecimal TEPrzekazyMWWizard::QuantityOf(const TDataSet &positions)
{
    if (positions["checked"]->AsInteger() == 0)
        return 0;
    const TDecimal typed = positions["Ilosc_Wykonaj"]->AsDecimal();
    return typed.IsZero() ? positions["Ilosc_DoWykonania"]->AsDecimal() : typed;
}

TFRWizardRows *TEPrzekazyMWWizard::NewPositions()
{
    const auto quantity = [](TField *field, QString &text, bool) {
        const TDecimal pieces = QuantityOf(*field->DataSet());
        text = pieces.IsZero() ? QString() : FormatNumber(QuantityFormat, pieces);
    };
    const auto typed = [](TField *field, const QString &text) {
        TDataSet &positions = *field->DataSet();
        const TDecimal wanted = ReadTyped(text, ekNumber).value<TDecimal>(), pieces = Allowed(positions, wanted);
        if (pieces < wanted)
            throw EError("Można przekazać najwyżej " + FormatNumber(QuantityFormat, pieces) + " szt.");
        field->SetValue(QVariant::fromValue(pieces));
        positions["checked"]->SetValue(int(!pieces.IsZero()));
    };
    auto *const list = new TPositions(
        "EPrzekazyMW_Pozycje", "TobGUID",
        {Col("Rysunek_Symbol", "Rysunek", 8), Col("Element_Symbol", "Element", 8), Col("TobSymbol", "Detal/Element", 7),
         Col("TobNazwa", "Nazwa Tob", 18), Quantity("Ilosc", "Iloś sztuk tego elementu", 8),
         Quantity("Ilosc_Seria", "Ilość szt", 6), Quantity("Ilosc_Wykonana", "Przekazano", 7),
         Quantity("Ilosc_DoWykonania", "Do przekazania", 8),
         Quantity("Ilosc_Wykonaj", "Przekaż", 7).OnGetText(quantity).OnSetText(typed),
         Col("Asortyment_Nazwa", "Asortyment", 12), Col("Wymiar_XYZ_Str", "Wymiar", 12),
         Col("gat_stali", "Gat.stali", 7), Col("atest", "Atest", 8), Col("marszruta_op", "Marszruta", 14),
         Col("Ilosc_J", "Masa jed.", 9).Format("#,##0.000"), Col("krz_Ile_jeszcze_str", "% wykonania na gniazdach", 9),
         Col("krz_ZrobionoInfo", "Kompletacja na gniazdach", 18), Unseen("krz_detale_przekazane")},
        TFRWizardRows::TickedRows);
    for (const auto &column : list->Rows.FieldDefs())
        column->ReadOnly = column->FieldName != "Ilosc_Wykonaj";
    list->NotSought({"Rysunek_Symbol"});
    return list;
}

void TEPrzekazyMWWizard::AddPositionsPage()
{
    FPositions->SetEditable(true);
    FPositions->GL()->DisableDownKeyAppend = true;
    FPositions->GL()->SetEmptyText("Nie ma nic do przekazania");
    FPositions->TickIn("checked");
    // A new tick stands for all again, whatever was typed before.
    FPositions->GL()->Model()->SetChecked = [this](int, bool ticked) {
        FPositions->Rows.GetDataSet()->MarkRow("Ilosc_Wykonaj", 0);
        FPositions->Rows.GetDataSet()->MarkRow("checked", int(ticked));
    };
    FPositions->OnGetCellParams = [this](TCellParams &cell) {
        cell.Bold = cell.Field->FieldName() == "Ilosc_Wykonaj";
        if (FPositions->Rows.IsCheckedAt(cell.Row))
            cell.Background = palette().color(QPalette::Button);
    };
    const TCommand typeQuantity{"F6   Wprowadzenie ilości", "F6", {}, [this] { TypeQuantity(); }};
    const TCommand tickAll{"Zaznacz wszystkie <Shift+Ctrl+T>", "Shift+Ctrl+T", {}, [this] { Tick(true); }};
    const TCommand tickNone{"Odznacz wszystkie <Shift+Ctrl+U>", "Shift+Ctrl+U", {}, [this] { Tick(false); }};
    FPositions->AddMenuActions(
        {new TActionCore(this, typeQuantity), new TActionCore(this, tickAll), new TActionCore(this, tickNone)});
    auto *const handedOn = new QPlainTextEdit; // the details of the current element, often more than there is room for
    handedOn->setReadOnly(true);
    handedOn->setFocusPolicy(Qt::ClickFocus);
    handedOn->setFixedHeight(4 * fontMetrics().lineSpacing());
    handedOn->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed); // the table has the rest
    connect(FPositions->DS(), &TDataSource::DataChange, handedOn, [this, handedOn] {
        const bool known = FWhat == wElements && FPositions->Rows.HasRecords();
        const QString details = known ? FPositions->Rows["krz_detale_przekazane"]->AsString().simplified() : QString();
        handedOn->setPlainText("Detale przekazane: " + details);
        handedOn->setVisible(!details.isEmpty());
    });
    AddPage(
        {.Title = "Tworzenie dokumentu przekazu międzywydziałowego",
         .Form = Form{Text([this] {
                          return QString("Z wydziału \"%1\" do wydziału \"%2\"")
                              .arg(FFrom->Rows.HasRecords() ? FFrom->Rows["Symbol"]->AsString() : QString(),
                                   FTo->Rows.HasRecords() ? FTo->Rows["Symbol"]->AsString() : QString());
                      }),
                      Control(FPositions),
                      Row{Button(typeQuantity.Caption, typeQuantity.Execute),
                          Button("Zaznacz wszystkie", tickAll.Execute), Button("Odznacz wszystkie", tickNone.Execute),
                          Button("&Pokazuj wszystkie", [this] { PreparePositions(true); })},
                      Control(handedOn)},
         .Enabled = [this] { return !FCorrects; },
         .Next =
             [this] {
                 FPositions->Rows.PostIfEditing();
                 return FPositions->HasTicks("Zaznacz, co ma być przekazane.");
             }});
}

/// What was ticked before stays so, also for who has gone back a step.
void TEPrzekazyMWWizard::PreparePositions(bool showAll)
{
    TClientDataSet &positions = *FPositions->Rows.GetDataSet();
    QMap<QString, TDecimal> chosen;
    for (const int row : FPositions->Rows.CheckedRows())
        positions.ReadRow(row, [&] { chosen[positions["TobGUID"]->AsString()] = QuantityOf(positions); });
    const bool ofCentre = FWhat == wDetailsOfCentre;
    const QString none = "";
    SqlWork->ExecSQL({"CALL pr_PMW_Kreowanie_PrepareTemp(?, ?, ?, ?, ?, ?, ?, ?)", CaseGUID(),
                      FWhat == wElements ? 2 : 3, FFrom->Key(), FTo->Key(), int(showAll),
                      ofCentre ? FCentres->Key() : none, ofCentre && !FAnyAssortment ? FAssortments->Key() : none,
                      FWhat == wDetailsOfLastOperation ? FOperations->Key() : none});
    FPositions->Read("SELECT p.* FROM t_pr_przesunieciaMW p "
                     "ORDER BY Rysunek_Symbol, Element_Symbol, LPAD(TobSymbol, 20, ' ')");
    const TDataSetPosition position(&positions);
    for (const auto &[object, pieces] : chosen.asKeyValueRange())
        if (FPositions->LocateKey(object)) {
            const TDecimal taken = Allowed(positions, pieces);
            positions.MarkRow("Ilosc_Wykonaj", QVariant::fromValue(taken));
            positions.MarkRow("checked", int(!taken.IsZero()));
        }
}

/// No more than is left.
TDecimal TEPrzekazyMWWizard::Allowed(const TDataSet &positions, const TDecimal &typed)
{
    if (typed < 0 || typed != typed.Rounded(0))
        throw EError("Można przekazać tylko całe sztuki, i nie mniej niż 0.");
    return qMin(typed, qMax(positions["Ilosc_DoWykonania"]->AsDecimal(), TDecimal(0)));
}

void TEPrzekazyMWWizard::TypeQuantity()
{
    if (!FPositions->IsRowMeant())
        return;
    TClientDataSet &positions = *FPositions->Rows.GetDataSet();
    const TDecimal left = positions["Ilosc_DoWykonania"]->AsDecimal();
    const TDecimal chosen = QuantityOf(positions);
    int quantity = int((chosen.IsZero() ? left : chosen).ToInt64());
    if (!AskPieces(quantity, qMax(left, TDecimal()), "Wprowadź wartość", positions["TobSymbol"]->AsString(),
                   positions["TobNazwa"]->AsString()))
        return;
    const TDecimal taken = Allowed(positions, quantity);
    positions.MarkRow("Ilosc_Wykonaj", QVariant::fromValue(taken));
    positions.MarkRow("checked", int(!taken.IsZero()));
}

void TEPrzekazyMWWizard::Tick(bool ticked)
{
    if (!FPositions->Rows.HasRecords())
        return;
    if (!ticked) // what was typed for one that is ticked stays
        FPositions->Rows.GetDataSet()->MarkAllRows("Ilosc_Wykonaj", 0);
    ticked ? FPositions->Rows.CheckAll() : FPositions->Rows.UncheckAll();
}

// The work

bool TEPrzekazyMWWizard::BeforeExecute()
{
    FOrders->Read("SELECT C.GUID, C.NrWewn, C.Temat FROM v_crm_podzlecenia_open C JOIN (" +
                  TShellKontraktyZleceniaChoice::SQLOf("P") + ") P ON P.GUID = C.GUID ORDER BY C.NrWewn");
    if (!FStartCase.isEmpty() && !FOrders->LocateKey(FStartCase))
        DBScreenApp->ShowWarning("To podzlecenie jest zamknięte: niczego się już w nim nie przekazuje.\n"
                                 "Wybierz inne.");
    FFrom->Read(Departments);
    FFrom->LocateKey(OwnDepartment());
    return true;
}

void TEPrzekazyMWWizard::SendPositions() const
{
    if (FCorrects) {
        SqlWork->ExecSQL({"CALL pr_PMW_Kreowanie_PrepareTemp(?, 8, 'MWG', '', 1, '', '', '')", CaseGUID()});
        SqlWork->ExecSQL({"UPDATE t_pr_przesunieciaMW SET Ilosc_Wykonaj = ?, opis = ?", FMass, FReason});
        return;
    }
    SqlWork->ExecSQL("UPDATE t_pr_przesunieciaMW SET checked = 0, Ilosc_Wykonaj = 0");
    const TDataSet &positions = *FPositions->Rows.GetDataSet();
    for (const int row : FPositions->Rows.CheckedRows())
        positions.ReadRow(row, [&] {
            SqlWork->ExecSQL({"UPDATE t_pr_przesunieciaMW SET checked = 1, Ilosc_Wykonaj = ? WHERE TobGUID = ?",
                              QuantityOf(positions), positions["TobGUID"]->Value()});
        });
}

bool TEPrzekazyMWWizard::ApplyResult()
{
    const QString guid = NewGUIDString();
    TSaveScope save(*SqlWork->GetConnection());
    if (!SqlWork->GetIntegerValue(
            {"SELECT COUNT(*) FROM v_crm_podzlecenia_open WHERE GUID = ? LOCK IN SHARE MODE", CaseGUID()}))
        throw EError("To podzlecenie w tym czasie zamknięto: niczego się już w nim nie przekazuje.");
    SendPositions();
    SqlWork->ExecSQL({"CALL pr_PMW_Kreowanie_Create_Przez_From_Temp(?, ?, ?)", guid, FNumber.trimmed(),
                      FDate.toString(Qt::ISODate)});
    save.Commit();
    TransfersChanged();
    if (!FCorrects)
        PrintTransfer(guid);
    return true;
}

/// The transfer is there, however its paper fares.
void TEPrzekazyMWWizard::PrintTransfer(const QString &guid) const
{
    TApplication::Safely([&] {
        if (DBScreenApp->MessageBoxKind("Czy drukować przekaz ?", {}, mkOffer) == mrYes &&
            PresentShopFloorPaper(TransferPaper(FWhat == wElements ? 2 : 3), guid, pkPrint))
            ChangeTransfer("PRINTED", guid);
    });
}

bool Execute(QString &caseGUID, bool isMassCorrection)
{
    if (!CheckOperation(roNew, User->GetLevel(TransfersRight), TransfersRight))
        return false;
    TEPrzekazyMWWizard wizard(caseGUID, isMassCorrection);
    const bool done = wizard.Execute();
    if (done)
        caseGUID = wizard.CaseGUID();
    return done;
}

} // namespace

bool ExecutePrzekazyMWWizard(QString &caseGUID)
{
    return Execute(caseGUID, false);
}

bool ExecuteKorektaMasWizard(QString &caseGUID)
{
    return Execute(caseGUID, true);
}
