#include "C_KRz.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/workcards/C_KartyPracy.h"

static TColumnDef Hours(const QString &name, const QString &label, int width = 10)
{
    return Quantity(name, label, width).Format("#,##0.## h").ZeroAs("-");
}

static TColumnDef Share(const QString &name, const QString &label)
{
    return Percent(name, label).Format("##0.##\"%\"").ZeroAs("(brak)");
}

/// Typed in; a field in which nothing stands yet is empty.
static TColumnDef Entered(const QString &name, const QString &label)
{
    return Quantity(name, label, 8).OnGetText([](TField *field, QString &text, bool) {
        text = field->AsDecimal().IsZero() ? QString() : FormatNumber("0.####", field->AsDecimal());
    });
}

/// Pieces or hours are about to be settled on the current row.
static bool IsSettled(const TDataSet &rows)
{
    return !rows["New_SeriaDone"]->AsDecimal().IsZero() || !rows["New_TimeDone"]->AsDecimal().IsZero();
}

static TColumnDef LabourValue()
{
    return Money("wartosc", "Robocizna").ZeroAs("").Sum();
}

TShellKRzPo::TShellKRzPo(TClientDataSetBrowseShell *cards)
{
    SetupShell(kmList, "p", "GUID");
    SetMasterShell(cards);
    Permissions = {};
    FieldDefs() = {Col("IDN", "ID", 9),
                   Col("Tob_Def_Obj_Nazwa", "Poz. dokum.", 10),
                   Col("TobSymbolNazwa", "TOB", 26),
                   Col("StatusStr", "Status", 12),
                   Quantity("Seria", "Seria", 7),
                   Quantity("SeriaDone", "Wykonano", 9),
                   Share("Progress100", "Postęp %"),
                   Hours("TimeCaps", "Czas - tech.").Sum(),
                   Hours("TimeDone", "Czas wyk.").Sum(),
                   Share("TimeDoneProc100", "Proc. czasu wyk."),
                   Col("Marszruta_G", "Marszruta", 18),
                   Col("AsortymentNazwa", "Asortyment", 16),
                   Col("Gat_Stali", "Gat.Stali", 9),
                   Col("Atest", "Atest", 10),
                   Col("Gniazdo", "Gniazdo", 18).Hidden(),
                   Col("Brygada", "Brygada", 18).Hidden(),
                   LabourValue().Hidden(),
                   Col("lp_int", "Lp", 4).Hidden(),
                   Col("tob_symbol", "Symbol", 10).Hidden(),
                   Col("tob_nazwa", "Nazwa", 20).Hidden(),
                   Hours("R_TimeCaps", "Czas").Hidden(),
                   Unseen("Log_info")};
    FieldDefs()["Tob_Def_Obj_Nazwa"].ExtOptions.IncSearch = false; // but the symbol
}

TSqlText TShellKRzPo::GetDefaultSQL()
{
    return {"CALL pr_kr_Tool('DEATAL_krng', ?, '', 0, '', '', '', '')", GetMasterShell()->KeyValueAsString()};
}

TShellKRz::TShellKRz()
{
    SetupShell(kmList, "kn", "GUID");
    DefaultSQL =
        "SELECT kn.*, ROUND(100 * kn.Progress, 2) AS progress100, ROUND(100 * kn.TimeDoneProc, 2) AS TimeDoneProc100, "
        "(SELECT COUNT(*) FROM pr_krpo kp WHERE kp.krngGUID = kn.GUID) AS C_Pozycji, "
        "(SELECT SUM(kp.TimeCaps) FROM pr_krpo kp WHERE kp.krngGUID = kn.GUID) AS TimeCaps, "
        "(SELECT SUM(kp.TimeDone) FROM pr_krpo kp WHERE kp.krngGUID = kn.GUID) AS TimeDone, "
        "(SELECT COUNT(*) FROM pr_krpo_r kpr WHERE kpr.krngGUID = kn.GUID AND kpr.logtype = 'PRINT') AS PrintCount "
        "FROM v_pr_krng kn WHERE kn.Gniazdo_Usuniete = 0";
    FieldDefs() = {Col("NrWewn", "Nr karty", 11),
                   Col("NrPodZlec", "Nr podzlec.", 11),
                   Col("NazwaPodZlec", "Nazwa podzlec.", 24),
                   Col("Gniazdo", "Gniazdo", 20),
                   Col("Opis", "Opis", 26),
                   Col("StatusStr", "Status", 12),
                   Share("progress100", "Postęp"),
                   Quantity("C_Pozycji", "Ilość poz.", 7),
                   Hours("TimeCaps", "Czas - tech.").Sum(),
                   Hours("TimeDone", "Czas wyk.").Sum(),
                   Share("TimeDoneProc100", "Proc. czasu wyk."),
                   Col("DataWyst", "Data wystaw.", 18),
                   Col("Brygada", "Brygada", 20),
                   LabourValue(),
                   Col("PrintCount", "Wydrukowano", 8),
                   Col("TypKarty", "Typ karty", 5),
                   Col("Wydzial", "Wydział", 18),
                   Col("NawaWydzial", "Nawa/wydział", 18).Hidden(),
                   Col("idn", "Id karty", 7).Hidden(),
                   Unseen("Status"),
                   Unseen("Div_CurrDayIsNotValid"),
                   Unseen("PodZlecGUID"),
                   Unseen("AreaGUID")};
    GetDataSet()->SetIndexFieldNames("NrWewn");
    DefineConditions();
}

/// Whoever works in a production department begins with its cards, and everybody with those that are not finished.
void TShellKRz::DefineConditions()
{
    const TSqlText workCentres = "SELECT GUID, Symbol, Nazwa FROM v_area_nodes WHERE `Type` = 'G' ORDER BY Symbol";
    const TSqlText statuses = "SELECT CAST(`Value` AS INT) AS idn, DisplayValue AS Nazwa FROM slowniki_pierwotne "
                              "WHERE Slownik_GUID = 'PR_STATUS_KRz' ORDER BY 1";
    const TFilterItem department = BeginningWithOwn(Filter("kn.GUID_Wydzialu", "Wydział")
                                                        .Flags({TFilterItem::ffEqu, TFilterItem::ffIN})
                                                        .LookUp("GUID", "Symbol;Nazwa", Departments));
    TFilterItem status = Filter("kn.Status", "Status")
                             .Type(ftInteger)
                             .Flags({TFilterItem::ffEqu, TFilterItem::ffIN}, TFilterItem::ffIN)
                             .LookUp("idn", "Nazwa", statuses)
                             .On();
    status.ValueArrayIN.AddValues({0, 1});
    DefineFilters(
        "FCKRz", {Filter("kn.NrPodZlec", "Podzlecenie")
                      .LookUp("NrWewn", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf("P"))
                      .Flags({TFilterItem::ffEqu, TFilterItem::ffIN, TFilterItem::ffLike, TFilterItem::ffLikeBegin}),
                  department,
                  Filter("kn.AreaGUID", "Gniazdo")
                      .Flags({TFilterItem::ffEqu, TFilterItem::ffIN})
                      .LookUp("GUID", "Symbol;Nazwa", workCentres),
                  Filter("DATE(kn.DataWyst)", "Data wystawienia")
                      .Type(ftDate)
                      .Flags({TFilterItem::ffEqu, TFilterItem::ffLess, TFilterItem::ffGreater, TFilterItem::ffBetween}),
                  status,
                  Filter("NOT EXISTS (SELECT 1 FROM pr_krpo_r kpr WHERE kpr.krngGUID = kn.GUID "
                         "AND kpr.logtype = 'PRINT')",
                         "Tylko niewydrukowane")
                      .Named("PrintCount")
                      .Flags({TFilterItem::ffLogic})});
}

TShellEKRzNg::TShellEKRzNg()
{
    SetupShell(kmRecord, "n", "GUID");
    DefaultSQL = "SELECT n.* FROM t_pr_krng n";
    Permissions = {};
    OpenDetailsWithMaster = true;
}

void TShellEKRzNg::BeforeOpenForKey(const QVariant &key)
{
    TDBAppShellModify::BeforeOpenForKey(key);
    FKey = key;
}

// Settlement

TShellKRzRozlicz::TShellKRzRozlicz()
{
    SetupShell(kmList, "r", "ID");
    DefaultSQL = "SELECT r.* FROM t_edit_pr_krpo_r r ORDER BY r.ID";
    Permissions = spEdit;
    FieldDefs() = {Col("kp_IDN", "ID", 8).ReadOnly(),
                   Col("kp_Tob_SymbolNazwa", "Poz. dokum. konstr.", 22).ReadOnly(),
                   Col("kp_Elem_SymbolNazwa", "Element", 18).ReadOnly(),
                   Col("kp_Rys_SymbolNazwa", "Rysunek", 16).ReadOnly(),
                   Quantity("kp_Seria", "Seria", 6).ReadOnly(),
                   Quantity("kp_SeriaDone", "Wykonano", 9).ReadOnly(),
                   Quantity("SeriaToDo", "Do wykonania", 10).ReadOnly(),
                   Entered("New_SeriaDone", "Realiz. seria"),
                   Entered("New_TimeDone", "Czas pracy").Format("TH#n"),
                   Col("DateDone", "Data realizacji", 10).OnGetText([](TField *day, QString &text, bool display) {
                       if (display && !IsSettled(*day->DataSet()))
                           text = "-";
                   }),
                   Entered("New_TimeCaps", "Zmiana puli").Format("TH#n"),
                   Hours("kp_TimeCaps", "Godz.Techn.").ReadOnly(),
                   Hours("kp_TimeDone", "Przepracowano").ReadOnly(),
                   Share("kp_TimeDoneProc100", "Techn/Praca").ReadOnly().Hidden(),
                   Hours("TimeCapsALL", "Pula Godz.Techn.").ReadOnly(),
                   Hours("TimeDoneALL", "Suma przeprac.").ReadOnly(),
                   Hours("TimeCapsALLTob", "Pula Godz.poz.").ReadOnly().Hidden(),
                   Hours("TimeDoneALLTob", "Suma przeprac.poz.").ReadOnly().Hidden(),
                   Col("kp_StatusStr", "Status", 12).ReadOnly(),
                   Share("kp_Progress100", "Postęp").ReadOnly().Hidden(),
                   Col("AsortymentNazwa", "Asortyment", 16).ReadOnly(),
                   Col("gat_stali", "Gat. stali", 9).ReadOnly(),
                   Col("atest", "Atest", 10).ReadOnly().Hidden(),
                   Col("kp_Marszruta_G", "Marszruta gniazd", 18).ReadOnly().Hidden(),
                   Quantity("Waga", "Waga").Format("0.00##").ReadOnly().Hidden(),
                   Hours("TimeToDo", "Godz. pozost.").ReadOnly().Hidden(),
                   Hours("TimeToDoRest", "Reszta Godz.").ReadOnly().Hidden(),
                   Unseen("ModifyStatus"),
                   Unseen("New_AreaGUID"),
                   Unseen("New_WorkgroupGUID")};
    FieldDefs()["DateDone"].ExtOptions.Focusing = false; // typed below the table
    FieldDefs()["DateDone"].Version = "2026-12-31";      // layouts kept before that day have it hidden
    FieldDefs()["New_SeriaDone"].OnSetText = [this](TField *pieces, const QString &text) {
        CheckPart(text);
        pieces->SetValue(text);
    };
    FieldDefs()["New_SeriaDone"].OnChange = [this](TField *) { PiecesChanged(); };
    FieldDefs()["New_TimeDone"].OnChange = [this](TField *) { HoursChanged(); };
    FieldDefs()["New_WorkgroupGUID"].OnChange = [this](TField *brigade) { BrigadeChosen(*brigade); };
}

bool TShellKRzRozlicz::Prepare(const QString &key, TKRzSign sign, TKRzLevel level)
{
    FKey = key;
    FSign = sign;
    FLevel = level;
    for (const char *column : {"New_SeriaDone", "New_TimeDone", "DateDone"})
        FieldDefs()[column].ExtOptions.NeverVisible = sign == ksPool;
    FieldDefs()["New_TimeCaps"].ExtOptions.NeverVisible = sign == ksSettle;
    Close();
    Reopen();
    GoToFirstOpen();
    return HasRecords();
}

void TShellKRzRozlicz::GoToFirstOpen()
{
    LocateRow(*GetDataSet(), [this] { return IsOpen() && FieldByName("SeriaToDo")->AsDecimal() > 0; });
}

TSqlText TShellKRzRozlicz::GetPreOpenSQL()
{
    const QDate day = FSign == ksSettle ? WorkDay.Propose({}) : QDate(); // none is the server's today
    return {"CALL pr_kr_Wizard('ROZLICZ_krpo_INIT', ?, 0, '*', ?, ?, ?)", FKey, day.toString(Qt::ISODate),
            FSign == ksPool ? "+" : "-", FLevel == klCard ? "Ng" : "Po"};
}

bool TShellKRzRozlicz::IsOpen() const
{
    return HasRecords() && FieldByName("kp_Status")->AsInteger() < SettledPosition && !IsLocked();
}

TSettledPosition TShellKRzRozlicz::Position() const
{
    const auto value = [this](const char *name) { return FieldByName(name)->AsDecimal(); };
    return {value("kp_Seria"), value("kp_SeriaDone"), value("kp_TimeCaps"), value("kp_TimeDone"), value("TimeToDo")};
}

/// Of most things no part is ever done, and he may have typed hours down the pieces.
void TShellKRzRozlicz::CheckPart(const QString &text) const
{
    const auto isPart = [](const TDecimal &pieces) { return pieces != pieces.Rounded(0); };
    const auto typed = ParseNumber(text);
    if (typed && isPart(*typed) && !isPart(Position().SeriesDone) &&
        !DBScreenApp->AskYesNo(QString("%1: %2 to ilość sztuk, a nie czas pracy.\nCzy rozliczyć część sztuki?")
                                   .arg(FieldByName("kp_Tob_SymbolNazwa")->AsString(), text.trimmed()),
                               false))
        throw EAbort();
}

/// Hours that were typed stay beside other pieces, unless they were all that is left.
void TShellKRzRozlicz::PiecesChanged()
{
    TField *const pieces = FieldByName("New_SeriaDone");
    const TDecimal typed = pieces->AsDecimal();
    const TSettlement settled = SettlePieces(Position(), typed);
    if (settled.Pieces != typed) {
        pieces->SetValue(QVariant::fromValue(settled.Pieces)); // comes here again
        return NoteCut(*pieces,
                       QString("%1: można rozliczyć %2 szt., a nie %3.")
                           .arg(FieldByName("kp_Tob_SymbolNazwa")->AsString(),
                                FormatNumber(QuantityFormat, settled.Pieces), FormatNumber(QuantityFormat, typed)));
    }
    NoteCut(*pieces, {});
    TField *const hours = FieldByName("New_TimeDone");
    const int row = FieldByName("ID")->AsInteger();
    const TSettledPosition position = Position();
    const TDecimal back = -position.HoursDone.Rounded(2), all = typed < 0 ? back : position.Pool.Rounded(2) + back,
                   former = hours->AsDecimal(), given = FTypedHours.value(row);
    const bool wereTyped = !given.IsZero() && (former == given || former == all);
    if (wereTyped && given.Sign() == typed.Sign() && given.Abs().Rounded(2) < all.Abs())
        return hours->SetValue(QVariant::fromValue(given));
    hours->SetValue(QVariant::fromValue(settled.Hours));
    FTypedHours.remove(row);
    if (wereTyped && former != settled.Hours)
        NoteCut(*hours,
                QString("%1: z ilością zmienił się wpisany czas pracy, z %2 h na %3 h.")
                    .arg(FieldByName("kp_Tob_SymbolNazwa")->AsString(), FormatNumber("0.00", former),
                         FormatNumber("0.00", settled.Hours)),
                !typed.IsZero());
}

/// The last piece takes what is left of the hours, and the last one taken back gives them all back. No other figure
/// would do, so he only reads of it, unless his is no such time at all.
void TShellKRzRozlicz::HoursChanged()
{
    const TSettledPosition position = Position();
    TField *const hours = FieldByName("New_TimeDone");
    const TDecimal pieces = FieldByName("New_SeriaDone")->AsDecimal(), typed = hours->AsDecimal(),
                   settled = SettleHours(position, pieces, typed);
    const int row = FieldByName("ID")->AsInteger();
    FTypedHours[row] = typed;
    if (typed == settled)
        return NoteCut(*hours, {});
    hours->SetValue(QVariant::fromValue(settled)); // comes here again
    FTypedHours[row] = typed;
    const TDecimal done = position.SeriesDone + pieces;
    const bool isLast = !pieces.IsZero() && done == position.Series, isFirst = !pieces.IsZero() && done.IsZero(),
               isFar = typed.Abs() > settled.Abs() * 2 + 1;
    NoteCut(*hours,
            QString(isLast ? "%1: z ostatnią sztuką rozlicza się całą resztę czasu, %2 h, a nie %3 h."
                           : "%1: można rozliczyć %2 h, a nie %3 h.")
                .arg(FieldByName("kp_Tob_SymbolNazwa")->AsString(), FormatNumber("0.00", settled),
                     FormatNumber("0.00", typed)),
            isFar || !(isLast || isFirst));
}

void TShellKRzRozlicz::NoteCut(const TField &field, const QString &text, bool isDoubtful)
{
    FCuts += {GetDataSet()->LastChange().Number, FieldByName("ID")->AsInteger(), field.FieldName(), text, isDoubtful};
}

/// In the order of the rows.
QList<TShellKRzRozlicz::TCut> TShellKRzRozlicz::StandingCuts(bool areDoubtful) const
{
    QMap<std::pair<int, QString>, TCut> last;
    for (const TCut &cut : FCuts)
        last[{cut.ID, cut.Field}] = cut;
    QList<TCut> cuts = last.values();
    cuts.removeIf([&](const TCut &cut) { return cut.Text.isEmpty() || (areDoubtful && !cut.IsDoubtful); });
    return cuts;
}

QString TShellKRzRozlicz::Cuts(bool areDoubtful) const
{
    QStringList lines;
    for (const TCut &cut : StandingCuts(areDoubtful))
        lines += cut.Text;
    return lines.join('\n');
}

QString TShellKRzRozlicz::GoToCut()
{
    for (const TCut &cut : StandingCuts(true))
        if (LocateKey(cut.ID))
            return cut.Field;
    return {};
}

/// What was cut by a change goes with it.
bool TShellKRzRozlicz::UndoLastChange()
{
    const TClientDataSet &rows = *GetDataSet();
    const qint64 number = rows.LastChange().Number;
    const bool undone = TClientDataSetBrowseShell::UndoLastChange();
    while (rows.LastChange().Number == number && TClientDataSetBrowseShell::UndoLastChange()) {
    }
    const qint64 last = rows.LastChange().Number;
    FCuts.removeIf([last](const TCut &cut) { return cut.Change > last; });
    return undone;
}

void TShellKRzRozlicz::GiveToOthers(const QString &fields)
{
    PostIfEditing();
    QVariantList given;
    for (const TField *const field : GetDataSet()->FieldList(fields))
        given += field->Value();
    TClientDataSet all;
    all.CloneCursor(GetDataSet(), true);
    ForEachRow(all, [&] {
        if (IsSettled(all))
            return;
        all.Edit();
        all.SetFieldValues(fields, given);
    });
}

void TShellKRzRozlicz::DayGiven()
{
    FGiven["DateDone"].prepend(FieldByName("DateDone")->Value());
    GiveToOthers("DateDone");
}

void TShellKRzRozlicz::DoerGiven(const QString &field)
{
    FGiven[field].prepend(FieldByName(field)->Value());
    PostIfEditing();
    bool isBegun = false;
    GetDataSet()->ForEachChange([&](TUpdateStatus) { isBegun |= IsSettled(*GetDataSet()); });
    if (!isBegun)
        GiveToOthers("New_WorkgroupGUID;New_AreaGUID");
}

/// A brigade works in its own work centre. Where the one before has led goes with it; what he chose himself stays.
void TShellKRzRozlicz::BrigadeChosen(const TField &brigade)
{
    // All rows of a card may get the same one at once.
    if (const QString chosen = brigade.AsString(); chosen != FBrigade) {
        FAreaOfBrigade = SqlWork->GetStringValue({"SELECT areaGUID FROM erp_workgroups WHERE GUID = ?", chosen});
        FBrigade = chosen;
    }
    TField *const area = FieldByName("New_AreaGUID");
    QString &ledTo = FAreasLedTo[FieldByName("ID")->AsInteger()];
    if (!FAreaOfBrigade.isEmpty())
        area->SetValue(FAreaOfBrigade);
    else if (area->AsString() == ledTo)
        area->SetValue(FieldByName("AreaGUID")->Value());
    ledTo = FAreaOfBrigade;
}

bool TShellKRzRozlicz::Enter(const QString &field, const QVariant &value)
{
    EditIfNeeded();
    FieldByName(field)->SetValue(value);
    Post();
    return true;
}

bool TShellKRzRozlicz::Realizuj100()
{
    return IsOpen() && Enter("New_SeriaDone", FieldByName("SeriaToDo")->Value());
}

bool TShellKRzRozlicz::RealizujReszte()
{
    return IsOpen() && Enter("New_TimeDone", FieldByName("TimeToDoRest")->Value());
}

bool TShellKRzRozlicz::RealizujByCzas(const QString &text)
{
    const auto pieces = IsOpen() ? PiecesTyped(Position(), text) : std::nullopt;
    return pieces && Enter("New_SeriaDone", QVariant::fromValue(*pieces));
}

void TShellKRzRozlicz::Realizuj100All(const QVariant &area, const QVariant &workgroup, const QVariant &day)
{
    ForEachRow(*GetDataSet(), [&] {
        if (!Realizuj100())
            return;
        EditIfNeeded();
        FieldByName("New_WorkgroupGUID")->SetValue(workgroup);
        FieldByName("New_AreaGUID")->SetValue(area);
        FieldByName("DateDone")->SetValue(day);
    });
}

void TShellKRzRozlicz::RealizujReszteAll()
{
    ForEachRow(*GetDataSet(), [this] { RealizujReszte(); });
}

void TShellKRzRozlicz::BeforePostHook()
{
    TClientDataSetBrowseShell::BeforePostHook();
    FieldByName("ModifyStatus")->SetValue(1);
}

QString TShellKRzRozlicz::SettledMeanwhile() const
{
    QVariantList changed;
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        if (IsSettled(*GetDataSet()))
            changed += FieldByName("KrPoGUID")->Value();
    });
    return SqlWork->GetStringValue(
        {"SELECT GROUP_CONCAT(t.kp_Tob_SymbolNazwa, ': ', _Pieces_Text(P.SeriaDone - t.kp_SeriaDone), ' szt., ', "
         "_Hours_Text(P.TimeDone - t.kp_TimeDone), ' godz.' ORDER BY t.ID SEPARATOR '\n') "
         "FROM t_edit_pr_krpo_r t JOIN pr_krpo P ON P.GUID = t.KrPoGUID "
         "WHERE P.GUID IN (?) AND (P.SeriaDone <> t.kp_SeriaDone OR P.TimeDone <> t.kp_TimeDone)",
         changed});
}

/// On paper it may stand below the positions that it is about. Where it may be of one alone, only what none of them has
/// is doubtful; and so it is where the others have got theirs in the same way.
void TShellKRzRozlicz::AskAboutGiven(const QString &field, const QString &question, bool isOfOne)
{
    const QVariantList all = FGiven.take(field);
    if (all.isEmpty())
        return;
    const QVariant given = all.first();
    bool isThere = false, isUsed = false, hasOthers = false, hasUntyped = false;
    ReadEachRow(*GetDataSet(), [&] {
        const bool isGiven = FieldByName(field)->Value() == given, isSettled = IsSettled(*GetDataSet());
        isThere |= isGiven;
        isUsed |= isGiven && isSettled;
        hasOthers |= !isGiven && isSettled;
        hasUntyped |= isSettled && !all.contains(FieldByName(field)->Value());
    });
    if (!isThere || !hasOthers || (isUsed && (isOfOne || !hasUntyped)) || !DBScreenApp->AskYesNo(question, !isUsed))
        return;
    ForEachRow(*GetDataSet(), [&] {
        if (!IsSettled(*GetDataSet()))
            return;
        EditIfNeeded();
        FieldByName(field)->SetValue(given);
    });
}

bool TShellKRzRozlicz::CanApply()
{
    AskAboutGiven("DateDone",
                  QString("Część rozliczonych pozycji ma inny dzień pracy niż wpisany na końcu: %1.\n"
                          "Czy zapisać je wszystkie z tym dniem?")
                      .arg(FGiven.value("DateDone").value(0).toDate().toString("dd.MM.yyyy")),
                  false);
    for (const auto &[field, doer] : {std::pair("New_WorkgroupGUID", "Brygadę"), {"New_AreaGUID", "Gniazdo"}})
        AskAboutGiven(field,
                      QString("%1 wpisano przy pozycji, której nie rozliczono.\nCzy dotyczy tych, które rozliczono?")
                          .arg(QString::fromUtf8(doer)),
                      true);
    ForEachRow(*GetDataSet(), [this] {
        const QDate day = FieldByName("DateDone")->AsDate();
        const QString place = "DateDone " + FieldByName("kp_IDN")->AsString();
        if (const QDate meant = IsSettled(*GetDataSet()) ? WorkDay.Meant(day, place) : day; meant != day) {
            EditIfNeeded();
            FieldByName("DateDone")->SetValue(meant);
        }
    });
    return TClientDataSetBrowseShell::CanApply();
}

void TShellKRzRozlicz::ApplyRecord()
{
    TClientDataSetBrowseShell::ApplyRecord();
    SqlWork->ExecSQL("CALL pr_kr_Wizard('ROZLICZ_krpo_Apply', '', 0, '', '', '', '')");
}

QString FindKRzGUID(const QString &id)
{
    return SqlWork->GetStringValue(
        {"CALL pr_kr_Tool('FIND', ?, '', 0, '*', '', '', '1')", id.trimmed().toUpper().left(50)});
}

static QString AskedId;

QString TakeAskedKRzId()
{
    return std::exchange(AskedId, {});
}

std::optional<QString> FindKRzDialog()
{
    QString id;
    while (DBScreenApp->InputQuery("Karta lub pozycja karty rozliczeń", "Wprowadz Id:", id)) {
        if (const QString card = FindKRzGUID(id); !card.isEmpty()) {
            AskedId = id.trimmed();
            return card;
        }
        DBScreenApp->ShowWarning("Nie odnaleziono pozycji lub karty rozliczeń");
    }
    return {};
}
