#include "E_Karty_Pracy_Wizard.h"

#include "C_KartyPracy.h"
#include "R_KartyPracy.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/filters/TFilterItem.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormValue.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/technology/C_DefTOPOper.h"
#include "production/technology/FR_WizardRows.h"
#include "production/transfers/C_PrzekazyMW.h"

namespace {

/// Lines of a transfer that are still to be taken over, and how much of each arrived.
class TFRTransferLines : public TFRWizardRows
{
public:
    TFRTransferLines();
    void EnterQuantity();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    static TDecimal RestOf(const TDataSet &line)
    {
        return line["ilosc"]->AsDecimal() - line["zrealizowano"]->AsDecimal();
    }
    static void Set(TField *taken, const TDecimal &quantity);
    void Take(const TDecimal &quantity);
};

TFRTransferLines::TFRTransferLines()
    : TFRWizardRows("EKarty_Pracy_Pozycje", "GUID",
                    {Col("symbolTob", "Symbol", 16).ReadOnly(), Col("nazwaTOB", "Nazwa", 36).ReadOnly(),
                     Quantity("ilosc", "Ilość", 8).ReadOnly(),
                     Quantity("realizuj", "Realizuj", 8).OnSetText([](TField *taken, const QString &text) {
                         Set(taken, ReadTyped(text, ekNumber).value<TDecimal>());
                     }),
                     Quantity("zrealizowano", "Zrealizowano", 10).ReadOnly()})
{
    SetEditable(true);
    GL()->DisableDownKeyAppend = true;
    Keep("realizuj");
    OnGetCellParams = [](TCellParams &cell) {
        cell.Bold = !(*cell.Field->DataSet())["realizuj"]->AsDecimal().IsZero();
    };
    GL()->installEventFilter(this);
}

void TFRTransferLines::Set(TField *taken, const TDecimal &quantity)
{
    if (quantity < 0)
        throw EError("Przyjąć można tylko dodatnią ilość.");
    taken->SetValue(QVariant::fromValue(qMin(quantity, RestOf(*taken->DataSet()))));
}

void TFRTransferLines::Take(const TDecimal &quantity)
{
    Rows.EditIfNeeded();
    Set(Rows["realizuj"], quantity);
    Rows.Post();
}

void TFRTransferLines::EnterQuantity()
{
    if (!IsRowMeant())
        return;
    TDecimal quantity = Rows["realizuj"]->AsDecimal();
    if (quantity.IsZero())
        quantity = RestOf(*Rows.GetDataSet());
    if (DBScreenApp->EditFloat(quantity, "Wprowadz wartość: " + Rows["symbolTob"]->AsString()))
        Take(quantity);
}

/// The space bar takes over all that is left, or nothing, and goes on to the next line.
bool TFRTransferLines::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != GL() || event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Space)
        return TFRWizardRows::eventFilter(watched, event);
    TApplication::Safely([this] {
        if (Rows.HasRecords())
            ChangeAndGoOn(*Rows.GetDataSet(), [this] {
                Take(Rows["realizuj"]->AsDecimal().IsZero() ? RestOf(*Rows.GetDataSet()) : TDecimal());
            });
    });
    return true;
}

class TEKarty_Pracy_Wizard : public TEWizardPersist
{
public:
    TEKarty_Pracy_Wizard(const QString &caseGUID, TWorkCardOperation operation);

    QString CaseGUID;

protected:
    bool BeforeExecute() override;
    bool ApplyResult() override;

private:
    enum TChoice { chSettle, chDeviation, chPrint, chTransfer };

    bool Is(TWorkCardOperation operation) const { return FOperation == operation; }
    bool IsChoice(TChoice choice) const { return Is(woChosenByUser) && FChoice == choice; }
    bool IsOfCard() const { return Is(woChosenByUser) && FChoice != chTransfer; }

    void AddFirstPages();
    void AddDepartmentPages();
    void AddTransferPages();
    void AddSettlementPage();
    void ShowCaption();

    bool OrderChosen();
    bool DepartmentChosen();
    void ReadCards();
    void ReadTransfers();
    void ReadLines();
    void BeginSettlement();
    void HoursTyped();
    void PercentTyped();
    void CheckDay() const;

    void Settle();
    void TakeOverTransfer();

    const TWorkCardOperation FOperation;
    int FChoice = chSettle;
    QString FOrderLabel;
    TFRWizardRows *const FOrders, *const FCards, *const FDepartments, *const FClosed, *const FTransfers;
    TFRTransferLines *const FLines = new TFRTransferLines;

    bool FIsLate = false;
    TDecimal FLeft, FHours, FPercent, FPoolChange, FPool, FDone;
    QString FCentre;
    QString FBegun; // the card whose hours these are
    QDate FDay = QDate::currentDate();
    int FMonth = FDay.month(), FYear = FDay.year();
    const TSessionTables FSessionTables{"temp_karty_pracy"};
};

TEKarty_Pracy_Wizard::TEKarty_Pracy_Wizard(const QString &caseGUID, TWorkCardOperation operation)
    : TEWizardPersist("EKarty_Pracy_Wizard", "Karty pracy"), CaseGUID(caseGUID), FOperation(operation),
      FOrders(new TFRWizardRows("EKarty_Pracy_Zlecenia", "GUID",
                                {Col("nr", "Nr", 14).Hidden(), Col("NrWewn", "Nr wewn", 14),
                                 Col("nr_zlecenia", "Nr zlecenia", 14).Hidden(), Col("Temat", "Temat", 40),
                                 Col("CRM_Opis", "Opis crm", 24), Col("Zlec_Opis", "Opis zlec", 24).Hidden()})),
      FCards(new TFRWizardRows("EKarty_Pracy_Karty", "GUID",
                               {Col("idn", "Id", 7), Col("nrwewn", "Nr wewn", 20), Col("Gniazdo", "Miejsce", 26),
                                Col("Temat", "Temat", 30), Quantity("Duration", "Założone godz techn.", 10),
                                Quantity("Work_Duration", "Wykonane godz techn.", 10),
                                Percent("Progress", "Realizacja")})),
      FDepartments(new TFRWizardRows("EKarty_Pracy_Wydzialy", "Wydzial_GUID",
                                     {Col("Wydzial", "Wydział", 24), Col("Gniazda", "Gniazda", 18),
                                      Col("GniazdaKarty", "Gniazda z kartami", 18), Col("Operacje", "Operacje", 22),
                                      Col("OperacjeKarty", "Operacje z kartami", 22)})),
      FClosed(new TFRWizardRows("EKarty_Pracy_ZWydzialu", "GUID",
                                {Col("Symbol", "Symbol", 8), Col("Nazwa", "Nazwa", 30),
                                 Col("Date_close", "Ost. dzień", 11).Format("yyyy-mm-dd")})),
      FTransfers(new TFRWizardRows("EKarty_Pracy_Przekazy", "GUID",
                                   {Col("idn", "Id", 7), Col("nrwewn", "Nr przesuniecia", 12), Col("TypObj", "Typ", 8),
                                    Col("Temat", "Temat", 26), Col("data", "Data", 11).Format("yyyy-mm-dd"),
                                    Quantity("Masa", "Masa"), Col("div_from_Nazwa", "Z wydziału", 11),
                                    Col("div_to_Nazwa", "Do wydziału", 11), Col("Opis", "Opis", 20)},
                                   operation == woConfirmTransfers ? TFRWizardRows::TickedRows : TFRWizardRows::OneRow))
{
    FCards->GL()->SetEmptyText("Zlecenie nie ma otwartych kart pracy.");
    FClosed->GL()->SetEmptyText("Żaden wydział nie zamknął tego zlecenia.");
    FTransfers->GL()->SetEmptyText("Zlecenie nie ma przekazów do zatwierdzenia.");
    FTransfers->Rows.TableAlias = "c";
    FTransfers->Rows.DefineFilters(
        "FCListaPrzekazowMW",
        {Filter("c.Data", "Data").Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}),
         Filter("pw.DivisionGUIDFrom", "Z wydziału").LookUp("GUID", "Symbol;Nazwa", Departments).Flags({ffEqu, ffIN}),
         Filter("pw.DivisionGUIDTo", "Do wydziału").LookUp("GUID", "Symbol;Nazwa", Departments).Flags({ffEqu, ffIN})});
    AddFirstPages();
    AddDepartmentPages();
    AddTransferPages();
    AddSettlementPage();
    ShowCaption();
}

void TEKarty_Pracy_Wizard::ShowCaption()
{
    static const QMap<int, QString> titles{{-1, "Wybór ręczny rodzaju rozliczenia"},
                                           {0, "Rozliczenie kart pracy"},
                                           {1, "Rejestracja odstępstw"},
                                           {2, "Drukowanie istniejących kart pracy"},
                                           {3, "Przekazy między wydziałowe"},
                                           {5, "Zamknięcie zlecenia na wydziale"},
                                           {6, "Zatwierdzenie przekazu między wydziałowego"},
                                           {8, "Ponowne otwieranie zlecenia na wydziale"}};
    const int operation = Is(woChosenByUser) && !FOrderLabel.isEmpty() ? FChoice : int(FOperation);
    setWindowTitle(titles[operation] + (FOrderLabel.isEmpty() ? "" : " - " + FOrderLabel));
}

void TEKarty_Pracy_Wizard::AddFirstPages()
{
    AddPage({.Title = "Wybór wykonywanej operacji",
             .Form = Form{Input(FChoice).As(ekList).Choices({{chSettle, "Rozliczenie karty pracy"},
                                                             {chDeviation, "Rejestracja odstępstw"},
                                                             {chPrint, "Drukowanie isniejących kart pracy"},
                                                             {chTransfer, "Przekaz międzywydziałowy"}})},
             .Enabled = [this] { return Is(woChosenByUser); },
             .Next =
                 [this] {
                     return FChoice != chTransfer ||
                            CheckOperation(roNew, User->GetLevel(TransfersRight), TransfersRight);
                 }});
    AddPage({.Title = "Wybór zlecenia", .Form = Form{Control(FOrders)}, .Next = [this] { return OrderChosen(); }});
    AddPage({.Title = "Wybór karty pracy",
             .Form = Form{Control(FCards)},
             .Enabled = [this] { return IsOfCard(); },
             .Enter = [this] { ReadCards(); },
             .Next = [this] { return FCards->HasChoice("Zlecenie nie ma otwartych kart pracy."); }});
}

void TEKarty_Pracy_Wizard::AddDepartmentPages()
{
    AddPage({.Title = "Wydziały",
             .Form = Form{Control(FDepartments)},
             .Enabled = [this] { return Is(woCloseAtDepartment); },
             .Next = [this] { return DepartmentChosen(); }});
    AddPage({.Title = "Z wydziału",
             .Form = Form{Control(FClosed)},
             .Enabled = [this] { return Is(woReopenAtDepartment); },
             .Next = [this] { return FClosed->HasChoice("Żaden wydział nie zamknął tego zlecenia."); }});
}

void TEKarty_Pracy_Wizard::AddTransferPages()
{
    AddPage({.Title = "Lista przekazów międzywydziałowych",
             .Form = Form{Control(FTransfers)},
             .Enabled = [this] { return Is(woConfirmTransfers) || IsChoice(chTransfer); },
             .Enter = [this] { ReadTransfers(); },
             .Next =
                 [this] {
                     return Is(woConfirmTransfers) ? FTransfers->HasTicks("Zaznacz przekazy, które dotarły.")
                                                   : FTransfers->HasChoice("Wybierz przekaz.");
                 }});
    AddPage(
        {.Title = "Rozliczenie przekazów międzywydziałowych",
         .SubTitle = "Spacja przyjmuje całą pozycję.",
         .Form = Form{Control(FLines), Row{Button("F6    Wprowadzenie ilości", [this] { FLines->EnterQuantity(); })}},
         .Enabled = [this] { return IsChoice(chTransfer); },
         .Enter =
             [this] {
                 ReadLines();
                 FLines->GL()->FocusFieldColumn("realizuj");
             },
         .Next =
             [this] {
                 FLines->Rows.PostIfEditing();
                 return true;
             }});
    new TActionCore(this, {.Caption = "Wprowadzenie ilości",
                           .Key = "F6",
                           .Execute = [this] { FLines->EnterQuantity(); },
                           .Enabled = [this] { return FLines->isVisible(); }});
}

void TEKarty_Pracy_Wizard::AddSettlementPage()
{
    const auto chosen = [this](TChoice choice) { return [this, choice] { return IsChoice(choice); }; };
    const auto hours = [](TDecimal &value, const char *caption) {
        return Input(value, caption).Width(10).Format("#,##0.##").ReadOnly();
    };
    TFormElement centre = Input(FCentre, "Miejsce").As(ekLookup).Width(34).Required();
    centre.P.List = Lookups::WorkCentres;
    TChoices months;
    for (int month = 1; month <= 12; ++month) {
        QString name = QLocale().standaloneMonthName(month);
        name[0] = name[0].toUpper();
        months += {month, name};
    }
    const Column worked{
        Row{Input(FHours, "Czas pracy").Width(10).Format("TH#n").OnChange([this] { HoursTyped(); }),
            Input(FPercent, "%").Width(8).OnChange([this] { PercentTyped(); })},
        centre, Row{hours(FPool, "Założone godz techn."), hours(FDone, "Wykonane godz techn."), hours(FLeft, "=")},
        Row{Input(FDay, "Data rozliczenia").Named(WorkDayField).Required().OnChange([this] { CheckDay(); })}};
    const Column late{Text("Termin ostatecznego zakończenia zadania został przekrocznony.").Heading(),
                      Text("Przycisk zakończ spowoduje rozliczenie kart na gnieździe \"Bez przydziału\"."),
                      Text("Przycisk anuluj spowoduje opuszczenie kreatora i nierozliczenie karty")};
    AddPage({.Title = "Rozliczenie karty pracy",
             .Form = Form{TFormElement(late).Visible([this] { return IsChoice(chSettle) && FIsLate; }),
                          TFormElement(worked).Visible([this] { return IsChoice(chSettle) && !FIsLate; }),
                          Column{Input(FPoolChange, "Zmiana godz techn. +/-").Width(10).Format("TH#n"),
                                 Row{hours(FPool, "Założone godz techn."), hours(FDone, "Wykonane godz techn.")}}
                              .Visible(chosen(chDeviation)),
                          Column{Row{Button("Drukuj", [this] { PrintWorkCard(FCards->Key(), pkPrint); }),
                                     Button("Podgląd", [this] { PrintWorkCard(FCards->Key(), pkPreview); })}}
                              .Visible(chosen(chPrint)),
                          Column{Text([this] {
                                     return QString("Zamknięcie zlecenia na wydziale \"%1\"")
                                         .arg(FDepartments->Rows.HasRecords()
                                                  ? FDepartments->Rows["Wydzial"]->AsString()
                                                  : "");
                                 }).Heading(),
                                 Row{Input(FMonth, "Wybierz miesiąc i rok.").Choices(months),
                                     Input(FYear).As(ekSpin).Range(2000, 2100)}}
                              .Visible([this] { return Is(woCloseAtDepartment); })},
             .Enabled = [this] { return IsOfCard() || Is(woCloseAtDepartment); },
             .Enter = [this] { BeginSettlement(); }});
}

bool TEKarty_Pracy_Wizard::BeforeExecute()
{
    FOrders->Rows.GetDataSet()->SetIndexFieldNames("NrWewn");
    FOrders->Read(TShellKontraktyZleceniaChoice::SQLOf("P"));
    FOrders->LocateKey(CaseGUID);
    return true;
}

bool TEKarty_Pracy_Wizard::OrderChosen()
{
    if (!FOrders->HasChoice("Wybierz zlecenie."))
        return false;
    CaseGUID = FOrders->Key();
    FOrderLabel =
        QString("Zlecenie: %1-%2 ").arg(FOrders->Rows["NrWewn"]->AsString(), FOrders->Rows["Temat"]->AsString());
    ShowCaption();
    if (Is(woCloseAtDepartment)) {
        FDepartments->Read({"CALL pr_KartyPracy_Wydzialy_z_TOP(?, TRUE)", CaseGUID},
                           [this] { FDepartments->LocateKey(OwnDepartment()); });
    }
    if (Is(woReopenAtDepartment))
        FClosed->Read({"SELECT d.GUID, d.Symbol, d.Nazwa, l.Date_close "
                       "FROM v_pr_division d JOIN crm_div_links l ON l.divGUID = d.GUID "
                       "WHERE l.commisionGUID = ? AND l.`Status` > 0 ORDER BY d.Symbol",
                       CaseGUID});
    return true;
}

// Departments

bool TEKarty_Pracy_Wizard::DepartmentChosen()
{
    if (!FDepartments->HasChoice(FOrderLabel + NoDepartments))
        return false;
    SqlWork->ExecSQL({"CALL pr_KartyPracy_CreateTemp_karty_pracy(?)", CaseGUID});
    return true;
}

// A card

/// Begins with those of the user's own department.
void TEKarty_Pracy_Wizard::ReadCards()
{
    FCards->Read({"SELECT C.GUID, C.idn, C.nrwewn, C.Temat, C.Duration, C.Work_Duration, C.Progress, C.EndTime, "
                  "C.Data, CONCAT_WS(' - ', g.Symbol, g.Nazwa) AS Gniazdo, g.divGUID "
                  "FROM v_pr_work_cards C LEFT JOIN v_pr_centre g ON g.GUID = C.areaGUID "
                  "WHERE C.deleted = 0 AND C.Progress < 100 AND C.Duration > C.Work_Duration AND C.case_guid = ? "
                  "ORDER BY C.nrwewn",
                  CaseGUID},
                 [this] { FCards->Rows.Locate("divGUID", OwnDepartment()); });
}

/// What was typed for a card outlasts a look at the steps before. Somebody may have booked some of its hours meanwhile.
void TEKarty_Pracy_Wizard::BeginSettlement()
{
    if (Is(woCloseAtDepartment))
        return;
    constexpr int toBeChecked = 7;
    const auto card = SqlWork->OpenQuery({"SELECT Duration, Work_Duration, areaGUID, "
                                          "`Status` = ? AND CURRENT_DATE > CAST(DeadLine AS date) AS IsLate "
                                          "FROM crm_commisions WHERE GUID = ?",
                                          toBeChecked, FCards->Key()});
    FIsLate = FChoice == chSettle && (*card)["IsLate"]->AsBoolean();
    FPool = (*card)["Duration"]->AsDecimal();
    FDone = (*card)["Work_Duration"]->AsDecimal();
    const bool isAll = FHours == std::exchange(FLeft, FPool - FDone);
    const bool isOther = std::exchange(FBegun, FCards->Key()) != FCards->Key();
    if (isAll || isOther)
        FHours = FLeft;
    HoursTyped();
    if (!isOther)
        return;
    FPoolChange = 0;
    FCentre = (*card)["areaGUID"]->AsString();
    if (FChoice == chSettle && !FIsLate) // else he doesn't see it
        FDay = WorkDay.Propose(FDay);
}

void TEKarty_Pracy_Wizard::HoursTyped()
{
    if (!FLeft.IsZero())
        FPercent = WorkedPercent(FHours, FLeft);
}

void TEKarty_Pracy_Wizard::PercentTyped()
{
    FHours = WorkedHours(FPercent, FLeft);
}

void TEKarty_Pracy_Wizard::CheckDay() const
{
    const QDate end = FCards->Rows["EndTime"]->AsDateTime().date();
    if (end.isValid() && FDay > end)
        ShowRemark("Data rozliczenia jest większa od daty zakończenia z karty pracy", mkWarning);
    WorkDayTyped(FDay, FCards->Rows["Data"]->AsDate());
}

void TEKarty_Pracy_Wizard::Settle()
{
    const bool ofHours = FChoice == chSettle;
    BookOnWorkCard({.CardGUID = FCards->Key(),
                    .Hours = ofHours ? FHours : TDecimal(),
                    .PoolChange = ofHours ? TDecimal() : FPoolChange,
                    .AreaGUID = ofHours && FIsLate ? QString(UnassignedCentre) : FCentre,
                    .Day = WorkDay.Meant(FDay)});
}

// Transfers. Deleted ones and those that have been confirmed are nobody's business any more.

void TEKarty_Pracy_Wizard::ReadTransfers()
{
    FTransfers->Read({"SELECT 0 AS Checked, c.GUID, c.idn, c.nrwewn, c.Data AS data, c.Temat, c.Opis, "
                      "IF(c.PodRodzaj = 8, 'Element', 'Detal') AS TypObj, SUM(pw.masa) AS Masa, "
                      "div_from.Nazwa AS div_from_Nazwa, div_to.Nazwa AS div_to_Nazwa "
                      "FROM crm_commisions c LEFT JOIN pr_przesuniecie_mw pw ON pw.GUID_Ng = c.GUID "
                      "LEFT JOIN erp_division_schema div_from ON div_from.GUID = pw.DivisionGUIDFrom "
                      "LEFT JOIN erp_division_schema div_to ON div_to.GUID = pw.DivisionGUIDTo "
                      "WHERE c.Rodzaj = 14 AND c.PodRodzaj IN (4, 8) AND c.`Status` IN (1, 2, 9) "
                      "AND c.deleted = 0 AND c.case_guid = ? GROUP BY c.GUID ORDER BY c.nrwewn",
                      CaseGUID});
    if (Is(woConfirmTransfers))
        FTransfers->TickIn("Checked");
}

void TEKarty_Pracy_Wizard::ReadLines()
{
    FLines->Read(
        {"SELECT z.GUID, z.ilosc, z.zrealizowano, CAST(0 AS decimal(18,6)) AS realizuj, tob.Symbol AS symbolTob, "
         "tob.Nazwa AS nazwaTOB, tob.Def_Obj FROM v_pr_received z LEFT JOIN pr_tob tob ON tob.GUID = z.TobGUID "
         "WHERE z.Commision_GUID = ? AND z.ilosc > z.zrealizowano ORDER BY z.towrsymb",
         FTransfers->Key()});
}

void TEKarty_Pracy_Wizard::TakeOverTransfer()
{
    const QString transfer = FTransfers->Key();
    const TDataSet &lines = *FLines->GetDataSet();
    QList<std::pair<QVariant, QVariant>> taken;
    for (int row = 0; row < lines.RecordCount(); ++row)
        if (const QVariant quantity = lines.ValueAt(row, lines["realizuj"]); !quantity.value<TDecimal>().IsZero())
            taken += {lines.ValueAt(row, lines["GUID"]), quantity};
    if (taken.isEmpty())
        throw EError("Podaj, ile sztuk dotarło: spacja przyjmuje całą pozycję.");
    TSaveScope save(*SqlWork->GetConnection());
    const QString number = QString("%1-%2")
                               .arg(FTransfers->Rows["nrwewn"]->AsString())
                               .arg(SqlWork->GetIntegerValue("SELECT erp_GetNextNr_NumWewn_Simple(99, 1) AS Nr", -1));
    for (const auto &[line, quantity] : std::as_const(taken))
        SqlWork->ExecSQL({"CALL pr_Create_oppo_rozlicz_zmpo(?, ?, ?, ?)", line, transfer, number, quantity});
    SqlWork->ExecSQL({"CALL pr_KartaPracy_Log_Resume(?, FALSE)", transfer});
    save.Commit();
    TransfersChanged();
}

bool TEKarty_Pracy_Wizard::ApplyResult()
{
    if (Is(woCloseAtDepartment))
        CloseAtDepartment(CaseGUID, FDepartments->Key(), {FYear, FMonth, 1});
    else if (Is(woReopenAtDepartment))
        ReopenAtDepartment(CaseGUID, FClosed->Key());
    else if (Is(woConfirmTransfers))
        ConfirmTransfers(FTransfers->TickedKeys());
    else if (FChoice == chTransfer)
        TakeOverTransfer();
    else if (FChoice == chSettle && !MayBookHours(FCards->Key(), FHours)) {
        GoToPage(CurrentPage()); // with what is left now
        return false;
    } else if (FChoice != chPrint)
        Settle();
    return true;
}

} // namespace

bool ExecuteKartyPracyWizard(QString &caseGUID, TWorkCardOperation operation)
{
    const char *const right = operation == woConfirmTransfers ? TransfersRight : WorkCardsRight;
    if (!CheckOperation(roNew, User->GetLevel(right), right))
        return false;
    TEKarty_Pracy_Wizard wizard(caseGUID, operation);
    if (!wizard.Execute())
        return false;
    caseGUID = wizard.CaseGUID;
    return true;
}
