#include "E_KRzRozlicz.h"

#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TypedWork.h"
#include "production/technology/C_DefTOPOper.h"
#include "production/workcards/C_KartyPracy.h"
#include "shell/places/TDBPlaces.h"

QString KRzStateText(bool closed, const QDate &lastDay, const QString &status)
{
    return closed ? QString("Karta jest już nierealizowalna (\"%1\")").arg(lastDay.toString("dd.MM.yyyy"))
                  : QString("Karta posiada status \"%1\" ").arg(status);
}

namespace {

const QString AllAssortments = "0", NoAssortment = "<Nieokreślony>";

static const QStringList WhatIsLeft{"SeriaToDo", "TimeToDoRest"};

class TEKRzRozlicz : public TFormDialog
{
public:
    TEKRzRozlicz(TShellKRzRozlicz &rows, TKRzSign sign, TKRzLevel level);

protected:
    bool CanAccept() override;
    void AfterLastField() override;
    void reject() override;
    void showEvent(QShowEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void ReadHeader();
    TFormElement Header();
    static QString NoLongerNeeded();
    TFormElement List();
    TFormElement Settlement();
    TFormElement Pool();
    void AddCommands();
    void AddCommand(TCommand command, bool isForAll = false);
    TChoices Assortments() const;
    void FilterAssortment();
    void RowChanged();

    void SettleAndGoOn(const std::function<void()> &settle);
    void SettleRow();
    void SettleByTime();
    void SettleAll();
    void Undo();
    void BeginAnew();
    void GoToFirstField();
    void GoToField(const QString &field);
    void GoOnInTable();

    TShellKRzRozlicz &FRows;
    const TKRzSign FSign;
    const TKRzLevel FLevel;
    const bool FMany;
    std::unique_ptr<TSQLDataSet> FHeader;
    bool FClosed = false; // for this user
    bool FWarned = false; // of a locked row
    bool FIsCut = false;  // what he has just typed
    QString FAssortment = AllAssortments;
    QToolBar *const FBar = new QToolBar;
    TFGridList *const FList = new TFGridList;
    QPushButton *FApply = nullptr;
};

TEKRzRozlicz::TEKRzRozlicz(TShellKRzRozlicz &rows, TKRzSign sign, TKRzLevel level)
    : TFormDialog(sign == ksSettle       ? "Realizuj serie i czas pozycji karty"
                  : level == klPositions ? "Korekta puli czasu realizacji pozycji karty"
                                         : "Korekta puli czasu realizacji karty"),
      FRows(rows), FSign(sign), FLevel(level), FMany(rows.GetDataSet()->RecordCount() > 1)
{
    setObjectName(FMany ? "EKRzRozlicz" : "EKRzRozlicz_1");
    ReadHeader();
    AddCommands();
    SetForm(Form{Header(), List(), FSign == ksSettle ? Settlement() : Pool()}, ValuesOf(FRows.DS()));
    View()->EnterMovesOn = true; // hours, brigade and place follow the pieces
    for (const char *const given : {"DateDone", "New_WorkgroupGUID"})
        if (QWidget *const field = View()->ControlOf(given))
            field->setProperty(Signs::ForAll, FMany);
    FApply = AddButton("Zatwierdź", mrOk);
    AddButton("Anuluj", mrCancel);
    connect(FRows.DS(), &TDataSource::DataChange, this, [this] {
        FIsCut = false;
        RowChanged();
    });
    RowChanged();
}

void TEKRzRozlicz::ReadHeader()
{
    FHeader =
        SqlWork->OpenQuery({"CALL pr_kr_Tool('EDIT_krng', ?, '', 0, '', '', '', 'x')", FRows["KrNgGUID"]->AsString()});
    FClosed = (*FHeader)["Div_CurrDayIsNotValid"]->AsInteger() == 1 && !User->HasRight("PrzetwarzanieZamkKart");
}

TFormElement TEKRzRozlicz::Header()
{
    const TSQLDataSet &card = *FHeader;
    const bool closed = card["Div_CurrDayIsNotValid"]->AsInteger() == 1;
    auto *const state =
        new QLabel("Karta realizacji pracy Nr:" + card["NrWewn"]->AsString() + " - " +
                   KRzStateText(closed, card["Div_Date_LastDay"]->AsDate(), card["StatusStr"]->AsString()));
    QFont bold = state->font();
    bold.setBold(true);
    state->setFont(bold);
    if (closed)
        state->setStyleSheet("background: red; color: white; padding: 2px");
    QStringList facts;
    const std::pair<const char *, QString> shown[] = {
        {"Gniazdo: ", card["Gniazdo"]->AsString()},
        {"Brygada: ", card["Brygada"]->AsString()},
        {"Wydział: ", card["Wydzial"]->AsString()},
        {"Realizacja: ", FormatNumber("##0.##", card["progress100"]->AsDecimal()) + "%"},
        {"Data wyst.: ", card["DataWyst"]->AsDate().toString("dd.MM.yyyy")}};
    for (const auto &[caption, value] : shown)
        if (!value.isEmpty())
            facts += QString::fromUtf8(caption) + value;
    const QString more = NoLongerNeeded();
    return Column{Control(new TFRZlecInfo(FRows["PodzlecGUID"]->AsString())), Control(state),
                  Text(card["Opis"]->AsString()), Text(facts.join("     ")),
                  more.isEmpty() ? Column{} : Column{Text(more).Heading()}};
}

/// What the designer has taken away since the card was issued, as he was told himself.
QString TEKRzRozlicz::NoLongerNeeded()
{
    constexpr int mostLines = 4;
    QStringList lines = SqlWork
                            ->GetStringValue("SELECT GROUP_CONCAT(pr_TOB_More_On_Cards(TobGUID) SEPARATOR '\n') "
                                             "FROM (SELECT DISTINCT kp_TobGUID AS TobGUID FROM t_edit_pr_krpo_r) o")
                            .split(u'\n', Qt::SkipEmptyParts);
    if (const auto others = lines.size() - mostLines; others > 0)
        lines = lines.first(mostLines) << QString("i jeszcze %1").arg(others);
    return lines.join('\n');
}

TFormElement TEKRzRozlicz::List()
{
    if (!FMany) {
        const auto name = [this](const char *field) { return FRows[field]->AsString(); };
        QStringList what{name("kp_Rys_SymbolNazwa"), name("kp_Elem_SymbolNazwa"), name("kp_Tob_SymbolNazwa")};
        what.removeAll(QString());
        what.removeDuplicates(); // a card of elements names them twice
        delete FBar;
        delete FList;
        return what.isEmpty() ? Column{} : Column{Text(what.join(" / ")).Heading()}; // none for a whole card
    }
    FList->SetShell(&FRows);
    FList->setMinimumSize(fontMetrics().height() * 64, fontMetrics().height() * 14);
    FList->GL()->SetIndicators({});
    FList->GL()->DisableDownKeyAppend = true;
    FList->GL()->SetOption(dgEditing, !FClosed);
    FList->GL()->Paper.EnterStays = true; // nobody books a card because he has pressed it once more
    if (FSign == ksSettle) {
        FList->GL()->PassesStruckOut = true;
        FList->GL()->Paper.WaitsFor = WhatIsLeft;                        // on the paper are only those,
        FList->GL()->Paper.Followed = {"New_SeriaDone", "New_TimeDone"}; // with their time
        FList->GL()->Paper.FollowedUpTo = "TimeToDoRest";
    }
    FList->SetStoredId(FSign == ksSettle ? "EKRzRozlicz_Rozlicz" : "EKRzRozlicz_Pula");
    FList->OnGetCellParams = [this](TCellParams &cell) {
        if (FRows["kp_Status"]->AsInteger() >= SettledPosition) {
            cell.StrikeOut = true;
            cell.Background = palette().color(QPalette::Button);
        } else if (FRows["kp_SeriaDone"]->AsDecimal() + FRows["New_SeriaDone"]->AsDecimal() >=
                   FRows["kp_Seria"]->AsDecimal()) {
            cell.StrikeOut = true;
            cell.Background = QColor(0xE9, 0xE7, 0xE2);
        }
    };
    FList->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    return Column{Control(FBar),
                  Column{Input(FAssortment, "Pokaż asortyment:   ").Choices(Assortments()).Width(30).OnChange([this] {
                      FilterAssortment();
                  })},
                  Column{Control(FList).Wide()}};
}

TFormElement TEKRzRozlicz::Settlement()
{
    const auto takes = [this] { return !FClosed && FRows.IsOpen(); };
    TFormElement day = Field("DateDone", "&Data realizcji:").Required().Enabled(takes),
                 brigade = Lookup("New_WorkgroupGUID", "Brygada:", Lookups::Brigades).Width(24).Enabled(takes),
                 centre = Lookup("New_AreaGUID", "Gniazdo:", Lookups::WorkCentres).Width(24).Required().Enabled(takes);
    day.P.CanWait = brigade.P.CanWait = centre.P.CanWait = FMany; // behind the hours stands the next position
    return Group{"Rozlicz serie i czas",
                 Row{Shown("SeriaToDo", "Do wykonania:").Width(9), Shown("TimeToDo", "Godz. pozost.:").Width(9),
                     Shown("TimeToDoRest", "Reszta Godz.:").Width(9)},
                 Row{Field("New_SeriaDone", "Realiz. &seria:")
                         .Width(9)
                         .Enabled(takes)
                         .Button(
                             "100%", [this] { SettleRow(); }, "Realizuj 100% (F4)"),
                     Field("New_TimeDone", "Podaj &czas pracy:").Width(9).Enabled(takes), day.OnChange([this] {
                         WorkDayTyped(FRows["DateDone"]->AsDate(), (*FHeader)["DataWyst"]->AsDate());
                         if (FMany)
                             FRows.DayGiven();
                     })},
                 Row{brigade.OnChange([this] {
                         if (FMany)
                             FRows.DoerGiven("New_WorkgroupGUID");
                     }),
                     centre.OnChange([this] {
                         if (FMany)
                             FRows.DoerGiven("New_AreaGUID");
                     })},
                 Text([this] { return FRows.Cuts(); }).Heading()};
}

TFormElement TEKRzRozlicz::Pool()
{
    const auto takes = [this] { return !FClosed && FRows.IsOpen(); };
    return Group{"Koryguj pulę czasową",
                 Row{Shown("kp_TimeCaps", "Czas technol. dokum:").Width(9),
                     Shown("kp_TimeDone", "Przepracowano").Width(9),
                     Shown("TimeCapsALL", "Czas całk. karty:").Width(9)},
                 Field("New_TimeCaps", "Zmień pulę czasu techn. +/-:").Width(9).Enabled(takes)};
}

// Commands

void TEKRzRozlicz::AddCommand(TCommand command, bool isForAll)
{
    if (isForAll && !FMany)
        return;
    command.Execute = [this, execute = command.Execute] {
        if (EndSearches(*this))
            execute();
    };
    auto *const action = new TActionCore(this, command);
    if (!command.Key.isEmpty())
        action->setIconText(command.Caption + " (" + command.Key + ")");
    addAction(action);
    FBar->addAction(action);
}

void TEKRzRozlicz::AddCommands()
{
    FBar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    addAction(new TActionCore(this, {"Zatwierdź", "Ctrl+F10", {}, [this] { FApply->click(); }}));
    const auto takes = [this] { return !FClosed && !FRows.IsLocked(); };
    const auto changed = [this] { return FRows.GetChangeCount() > 0 || FRows.IsEditing(); };
    if (FSign == ksSettle) {
        AddCommand({.Caption = "Realizuj 100%", .Key = "F4", .Execute = [this] { SettleRow(); }, .Enabled = takes});
        AddCommand({.Caption = "Realizuj jako czas pracy lub proc. serii",
                    .Key = "F5",
                    .Execute = [this] { SettleByTime(); },
                    .Enabled = takes});
        AddCommand(
            {.Caption = "Realizuj pozostałość czasu", .Execute = [this] { FRows.RealizujReszte(); }, .Enabled = takes});
        AddCommand({.Caption = "Wszystkie realizuj 100%",
                    .Key = "Ctrl+F4",
                    .Execute = [this] { SettleAll(); },
                    .Enabled = takes},
                   true);
        AddCommand({.Caption = "Dla wszystkich realizuj pozostałość czasu",
                    .Execute = [this] { FRows.RealizujReszteAll(); },
                    .Enabled = takes},
                   true);
    }
    AddCommand({.Caption = "Cofnij",
                .Key = "Alt+Backspace",
                .Execute = [this] { Undo(); },
                .Icon = "edit-undo",
                .Enabled = changed});
    AddCommand({.Caption = "Cofnij wszystkie zmiany", .Execute = [this] { BeginAnew(); }, .Enabled = changed});
}

/// To the next row that has something left, as Enter does. It begins with its pieces, wherever the keyboard stood.
void TEKRzRozlicz::SettleAndGoOn(const std::function<void()> &settle)
{
    TDataSet &rows = *FRows.GetDataSet();
    ChangeAndGoOn(rows, settle);
    const auto isDone = [&] {
        return std::ranges::none_of(WhatIsLeft, [&](const QString &name) { return rows[name]->AsDecimal() > 0; });
    };
    const int below = rows.RecNo();
    while (isDone())
        if (rows.MoveBy(1) == 0) {
            rows.SetRecNo(below);
            break;
        }
    if (FMany && FList->isAncestorOf(focusWidget()))
        FList->GL()->FocusFieldColumn("New_SeriaDone");
    else if (FMany)
        View()->GoTo(QString("New_SeriaDone"));
}

void TEKRzRozlicz::SettleRow()
{
    SettleAndGoOn([this] { FRows.Realizuj100(); });
}

void TEKRzRozlicz::SettleByTime()
{
    QString typed = "0";
    const auto canBeRead = [](const QVariant &value) { PiecesTyped({}, value.toString()); };
    if (!FRows.IsOpen() ||
        !TEOkCancelDlg("Realizuj jako czas lub % serii",
                       Form{Text("Wprowadz wartość:"), Input(typed).Wide().Width(40).Check(canBeRead)})
             .Execute())
        return;
    SettleAndGoOn([&] { FRows.RealizujByCzas(typed); });
}

void TEKRzRozlicz::SettleAll()
{
    FRows.PostIfEditing();
    const QVariant area = FRows["New_AreaGUID"]->Value(), workgroup = FRows["New_WorkgroupGUID"]->Value();
    const QVariant day = FRows["DateDone"]->Value();
    const QString question = QString(" Czy rozliczyć wszystkie karty realizacji na 100% ? \n"
                                     " Aktualnie ustawione parametry to: \n Gniazdo: '%1' \n Brygada: '%2' \n"
                                     " Data realizcji '%3' ")
                                 .arg(LookupText(Lookups::WorkCentres, area), LookupText(Lookups::Brigades, workgroup),
                                      FRows["DateDone"]->AsDate().toString("dd.MM.yyyy"));
    if (DBScreenApp->AskYesNo(question))
        FRows.Realizuj100All(area, workgroup, day);
}

// Rows

TChoices TEKRzRozlicz::Assortments() const
{
    TChoices choices{{AllAssortments, "Wszystkie", {}}};
    const TDataSet &rows = *FRows.GetDataSet();
    QStringList names;
    for (int row = 0; row < rows.RecordCount(); ++row)
        names += rows.ValueAt(row, rows["AsortymentNazwa"]).toString();
    names.removeDuplicates();
    names.sort();
    for (const QString &name : std::as_const(names))
        choices += {name, name.isEmpty() ? NoAssortment : name, {}};
    return choices;
}

void TEKRzRozlicz::FilterAssortment()
{
    FRows.PostIfEditing();
    const bool all = FAssortment == AllAssortments;
    FRows.GetDataSet()->SetFilter(
        all ? QString() : QString("AsortymentNazwa = '%1'").arg(QString(FAssortment).replace(u'\'', "''")));
    FRows.GetDataSet()->SetFiltered(!all);
    FRows.First();
}

void TEKRzRozlicz::RowChanged()
{
    FApply->setEnabled(!FClosed && !FRows.IsLocked());
    if (FRows.IsLocked() && !std::exchange(FWarned, true))
        Later(this, [] { DBScreenApp->ShowWarning("Został przekroczony czas do rozliczenia KRZ!"); });
}

/// What is typed next takes the place of what was taken back.
void TEKRzRozlicz::Undo()
{
    const QStringList fields = FRows.GetDataSet()->LastChangedFields();
    FRows.UndoLastChange();
    if (!FMany)
        return View()->GoTo(fields.value(0));
    if (fields.contains("DateDone") && !fields.contains("New_SeriaDone"))
        return View()->GoTo(QString("DateDone"));
    FList->GL()->setFocus();
    FList->GL()->FocusFirstOf(fields);
}

void TEKRzRozlicz::BeginAnew()
{
    setFocus(); // what stands in an open cell goes as well
    FRows.CutsTold();
    FRows.CancelChanges();
    FRows.GoToFirstOpen();
    GoToFirstField();
}

void TEKRzRozlicz::showEvent(QShowEvent *event)
{
    TFormDialog::showEvent(event);
    GoToFirstField();
}

void TEKRzRozlicz::GoToFirstField()
{
    GoToField(FSign == ksSettle ? "New_SeriaDone" : "New_TimeCaps");
}

void TEKRzRozlicz::GoToField(const QString &field)
{
    if (!FMany || field == "DateDone") // which is typed below the table
        return View()->GoTo(field);
    FList->GL()->setFocus();
    FList->GL()->FocusFieldColumn(field);
}

/// One more Enter books a single position. Of several the next one follows; behind the day of all he goes on where he
/// has left them for it.
void TEKRzRozlicz::AfterLastField()
{
    if (FMany && FSign == ksSettle)
        GoOnInTable();
    else
        FApply->setFocus();
}

void TEKRzRozlicz::GoOnInTable()
{
    const TDataSet &rows = *FRows.GetDataSet();
    const int row = rows.RecNo();
    const bool isDone = FRows.AreHoursTyped() || View()->ControlOf("New_TimeDone")->hasFocus();
    FList->GL()->setFocus();
    if (isDone) {
        FList->GL()->FocusFieldColumn("New_TimeDone");
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(FList->GL(), &enter);
        if (rows.RecNo() == row)
            return;
    }
    GoToField(FRows["New_SeriaDone"]->AsDecimal().IsZero() ? "New_SeriaDone" : "New_TimeDone");
}

/// Rows of other assortments are booked too. What fails leaves the window as it is.
bool TEKRzRozlicz::CanAccept()
{
    FRows.PostIfEditing();
    if (const QString cuts = FRows.Cuts(true); !cuts.isEmpty()) {
        DBScreenApp->ShowWarning(cuts + "\nSprawdź ilość i zatwierdź ponownie.");
        // What is typed or scanned now takes its place.
        if (const QString field = FRows.GoToCut(); !field.isEmpty()) {
            GoToField(field);
            if (QAbstractItemView *const table = FList->GL(); FMany) // Escape gives up the cell, and not the window
                table->edit(table->currentIndex());
        }
        FRows.CutsTold();
        FIsCut = !FMany;
        return false;
    }
    if (!DBScreenApp->AskDespite("rozliczono", FRows.SettledMeanwhile()))
        return false;
    FRows.GetDataSet()->SetFiltered(false);
    FAssortment = AllAssortments; // as the list shows if the save fails
    View()->Refresh();
    try {
        return FRows.ApplyChanges();
    } catch (const EError &refusal) { // of a field and the position that it is about
        FRows.Locate("kp_IDN", refusal.Field.section(u' ', 1).toInt());
        GoToField(refusal.Field.section(u' ', 0, 0));
        throw;
    }
}

/// Escape gives up the figure, and only then the window.
void TEKRzRozlicz::keyPressEvent(QKeyEvent *event)
{
    const bool givesUp = FIsCut && event->key() == Qt::Key_Escape;
    givesUp ? Undo() : TFormDialog::keyPressEvent(event);
}

void TEKRzRozlicz::reject()
{
    setProperty(Signs::Typed, FRows.GetChangeCount() > 0 || FRows.IsEditing()); // also what a command has settled
    TFormDialog::reject();
}

} // namespace

bool ShowKRzRozlicz(const QString &key, TKRzSign sign, TKRzLevel level, bool ask)
{
    QString id = key;
    for (;;) {
        if (ask && !DBScreenApp->InputQuery("Karta lub pozycja karty rozliczeń", "Wprowadz Id:", id))
            return false;
        id = id.trimmed().toUpper();
        TShellKRzRozlicz rows;
        bool booked = false;
        if (!rows.Prepare(id, sign, level)) {
            DBScreenApp->ShowWarning("Nie odnaleziono pozycji lub karty rozliczeń");
        } else {
            const QVariant card = rows["KrNgGUID"]->Value();
            booked = TEKRzRozlicz(rows, sign, level).exec() == mrOk;
            if (booked)
                TPlaces::Place(siKRz)->RefreshRows({card});
        }
        if (!ask)
            return booked;
    }
}
