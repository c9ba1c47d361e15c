#include "C_TOP.h"

#include "C_DefTOPOper.h"
#include "framework/data/ChosenColumns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"
#include "production/construction/C_TOB.h"
#include "shell/start/TDVerolan.h"

static constexpr char HoursFormat[] = "#,##0.000#";
static const QStringList HourFactors{"pr_ilosc_mul", "pr_ilosc_in", "pr_ilosc_seria", "pr_ilosc_add"};

/// What people read for the codes of an operation zp.
static constexpr char OperationNames[] =
    "GetJednostkaStr(zp.jednostka) AS JednostkaStr, GetJednostkaStr(zp.pr_jednostka_in) AS pr_jednostka_inStr, "
    "GetJednostki2Str(zp.jednostka, zp.pr_jednostka_in, '') AS pr_jednostka_MulStr, "
    "pr_TOB_Get_Top_oper_def_type_Jednostka(zp.pr_Top_oper_def_type, zp.jednostka) AS oper_def_type_Jednostka, "
    "(SELECT Nazwa FROM v_area_nodes WHERE GUID = zp.areaGUID) AS AreaNazwa, "
    "(SELECT MIN(DisplayValue) FROM v_resource_type WHERE `Value` = zp.Res_Type) AS Res_TypeStr";

/// Shown with the unit that another field names; the value that says nothing has a text of its own.
static TColumnDef WithUnit(TColumnDef column, const char *format, const char *unit, int usual, const char *usualText)
{
    return column.OnGetText([=](TField *field, QString &text, bool display) {
        const TDecimal value = field->AsDecimal();
        text = field->IsNull()  ? QString()
               : !display       ? FormatNumber("0.######", value)
               : value == usual ? usualText
                                : (FormatNumber(format, value) + " " + (*field->DataSet())[unit]->AsString()).trimmed();
    });
}

static TFieldDefsCollection OperationColumns()
{
    // On whatever element it is pasted, an operation is for that one's pieces, and behind its others.
    TFieldDefsCollection columns{
        Col("lp_int", "#", 4).Hidden().Required().NotCopied(),
        Col("lp_vc", "LP", 4).NotCopied(),
        ChosenFrom(Col("rcpoGUID", "Operacja", 22), Lookups::OperationDefinitions),
        Col("towrsymb", "Symbol", 8).Hidden().ReadOnly(),
        WithUnit(Quantity("pr_ilosc_in", "Czas jedn.", 12), HoursFormat, "pr_jednostka_inStr", 0, "-")
            .Rule("pr_ilosc_in >= 0", "Ilość zadana nie może być ujemna."),
        Quantity("pr_ilosc_seria", "Seria", 5).NotCopied(),
        WithUnit(Quantity("pr_ilosc_mul", "x wsk.", 12), "#,##0.###", "pr_jednostka_MulStr", 1, "1")
            .Rule("pr_ilosc_mul >= 0", "Wskaźnik nie może być ujemny."),
        Quantity("pr_ilosc_add", "TPZ", 6)
            .Format("#,##0.000;-#,##0.000;\"(brak)\"")
            .Rule("pr_ilosc_add >= 0", "TPZ nie może być ujemny."),
        WithUnit(Quantity("ilosc", "Czas całk.", 12), HoursFormat, "JednostkaStr", 0, "-").ReadOnly().Sum(),
        Col("JednostkaStr", "Jednostka", 8).Hidden().ReadOnly(),
        Price("cenanet", "Cena", 7).ReadOnly(),
        Money("wartnet", "Kwota", 9).ReadOnly().Sum(),
        ChosenFrom(Col("areaGUID", "Miejsce/gniazdo", 12), Lookups::WorkCentres),
        Col("towrnazwa", "Opis", 18),
        Col("uwagi", "Uwagi", 12),
        Col("Id_KaPr", "Id karty pr.", 10).Format("0;-0;\"\"").ReadOnly(),
        YesNo("pr_podtyp_oper", "Zbiorcza"),
        Col("pr_Top_oper_def_type", "Typ oper.", 6).Hidden().ReadOnly(),
        Col("oper_def_type_Jednostka", "Grupa typ/jedn.", 16).Hidden().ReadOnly(),
        Col("Res_TypeStr", "Typ zasobu", 14).Hidden().ReadOnly(),
        Col("Res_Type", "ID Typu zas.", 6).Hidden().ReadOnly(),
        Col("AreaNazwa", "Nazwa gniazda", 20).Hidden().ReadOnly(),
        Unseen("Commision_GUID").ReadOnly(),
        Col("ver", "Wersja", 6).Hidden().ReadOnly(),
        Col("typ_zmiany", "Typ zmiany", 6).Hidden().ReadOnly(),
        Col("nr_zmiany", "Nr zmiany", 10).Hidden().ReadOnly()};
    // Enter leads from the operation to its time and on to the next operation; the rest is changed below the table.
    for (const char *name : {"lp_int", "lp_vc", "pr_ilosc_seria", "areaGUID", "towrnazwa", "uwagi", "pr_podtyp_oper"})
        columns[QString(name)].ExtOptions.Focusing = false;
    // Only coating has a rate of its own, and papers have the same figures for all operations.
    columns["pr_ilosc_mul"].ExtOptions.CanWait = true;
    return columns;
}

TShellETOPZmPo::TShellETOPZmPo(TDBAppShellModify &object) : FObject(object)
{
    SetupShell(kmList, "zp", "GUID");
    DefaultSQL = "SELECT zp.*, " + TSqlText(OperationNames) +
                 ", COALESCE((SELECT idn FROM crm_commisions WHERE GUID = zp.Commision_GUID), "
                 "(SELECT idn FROM pr_krpo WHERE GUID = zp.pr_krpo_GUID), 0) AS Id_KaPr, "
                 "pr_TOP_First(zp.GUID) AS First "
                 "FROM zmpo zp WHERE zp.rodzaj = 73 AND zp.Res_Type = 'W'";
    FieldDefs() = OperationColumns();
    GetDataSet()->SetIndexFieldNames("JednostkaStr;lp_vc");
    Permissions = spEdit | spInsert | spDelete;
    MasterLinkField = "TobGUID";
    LinkToMasterInSQL = true;
    SetMasterShell(&object);
    FollowChanges();
}

void TShellETOPZmPo::FollowChanges()
{
    TFieldDefsCollection &columns = FieldDefs();
    columns["lp_int"].OnChange = [this](TField *number) {
        FieldByName("lp_vc")->SetValue(OperationNumberText(FieldByName("lp_vc")->AsString(), number->AsInteger()));
        if (!FIsRenumbering && !IsLocked() && !IsOfDefinition({}) && !IsOfDefinition(MarkingDefinition) &&
            OtherRows().isEmpty()) // others of that number have theirs
            FieldByName("pr_ilosc_seria")->SetValue(QVariant::fromValue(PiecesLeft(true)));
    };
    columns["rcpoGUID"].OnChange = [this](TField *) { DefinitionChosen(); };
    for (const QString &factor : HourFactors)
        columns[factor].OnChange = [this](TField *) { Compute(); };
    columns["rcpoGUID"].OnValidate = [this](TField *chosen) {
        if (chosen->AsString() != FDefinition && SqlWork->RecordExists("rcpo", "GUID", "deleted", chosen->Value()))
            throw EDatabaseError("Ta definicja operacji jest nieaktywna.");
    };
    connect(GetDataSet(), &TDataSet::BeforeEdit, this, [this] { FDefinition = FieldByName("rcpoGUID")->AsString(); });
}

TDecimal TShellETOPZmPo::Pieces() const
{
    const TDecimal pieces = FObject["Ilosc_Seria"]->AsDecimal();
    return pieces.IsZero() ? 1 : pieces;
}

/// An operation of an object may have several rows of one number: what stands on cards, and what came later. Each is
/// for what the others leave; where they leave nothing, it is a part of a quantity that was planned for all pieces.
/// Instead of an operation that stands on a card, another one may have been chosen for the later pieces.
TDecimal TShellETOPZmPo::PiecesLeft(bool insteadOfOthers) const
{
    const auto at = [this](int row, const char *field) { return GetDataSet()->ValueAt(row, FieldByName(field)); };
    const auto isHere = [&](int row, const char *field) { return at(row, field) == FieldByName(field)->Value(); };
    TDecimal left = Pieces();
    for (int row = 0; row < GetDataSet()->RecordCount(); ++row) {
        const bool isOnCard =
            !at(row, "Commision_GUID").toString().isEmpty() || !at(row, "pr_krpo_GUID").toString().isEmpty();
        if (!isHere(row, "GUID") && isHere(row, "lp_int") && (isHere(row, "rcpoGUID") || (insteadOfOthers && isOnCard)))
            left -= at(row, "pr_ilosc_seria").value<TDecimal>();
    }
    return left > 0 ? left : Pieces();
}

/// The rows of the same operation, which on the server may stand in several.
QList<int> TShellETOPZmPo::OtherRows() const
{
    const TDataSet &rows = *GetDataSet();
    const QVariant operation = FieldByName("First")->Value(), key = FieldByName("GUID")->Value();
    QList<int> others = HiddenRows(rows);
    for (int row = 0; row < rows.RecordCount(); ++row)
        others += row;
    others.removeIf([&](int row) {
        return operation.isNull() || rows.ValueAt(row, FieldByName("First")) != operation ||
               rows.ValueAt(row, FieldByName("GUID")) == key;
    });
    return others;
}

bool TShellETOPZmPo::IsLocked() const
{
    return !CardText().isEmpty();
}

bool TShellETOPZmPo::IsOfDefinition(const QString &guid) const
{
    return HasRecords() && FieldByName("rcpoGUID")->AsString() == guid;
}

TOperationInput TShellETOPZmPo::Input() const
{
    return HasRecords() ? OperationInputOf(FieldByName("pr_jednostka_MulStr")->AsString()) : oiTime;
}

QString TShellETOPZmPo::CardText() const
{
    const auto isSet = [this](const char *field) { return HasRecords() && !FieldByName(field)->AsString().isEmpty(); };
    const QString card = isSet("Commision_GUID") ? "Karta pracy nr: "
                         : isSet("pr_krpo_GUID") ? "Karta realizacji nr: "
                                                 : "";
    return card.isEmpty() ? card : card + FieldByName("Id_KaPr")->AsString();
}

// A new operation, and its definition

int TShellETOPZmPo::MaxOperationNumber() const
{
    int highest = 0;
    for (int row = 0; row < GetDataSet()->RecordCount(); ++row)
        highest = qMax(highest, GetDataSet()->ValueAt(row, FieldByName("lp_int")).toInt());
    return highest;
}

void TShellETOPZmPo::BeforeInsertHook()
{
    TDBAppShellModify::BeforeInsertHook();
    FAddedMeanwhile.RowBegins();
}

void TShellETOPZmPo::NewRecordHook()
{
    constexpr int movesNoStock = 4;
    TDBAppShellModify::NewRecordHook();
    FDefinition.clear();
    GetDataSet()->SetFieldValues("GUID;rodzaj;MagTyp;wydzial;idnNG;Res_Type;idnvat;lp_int",
                                 QVariantList{NewGUIDString(), int(dkZlecenieProdukcyjne), movesNoStock, 1,
                                              GetCaseGUID(), "W", DVerolan->DefaultVatId(),
                                              NextOperationNumber(MaxOperationNumber())});
    GetDataSet()->SetFieldValues("cenanet;pr_podtyp_oper;pr_ilosc_add;pr_ilosc_mul;pr_ilosc_in;pr_ilosc_seria",
                                 QVariantList{0, 0, 0, 1, 1, QVariant::fromValue(Pieces())});
}

/// Work on a free centre is made by the shop floor, never chosen.
void TShellETOPZmPo::DefinitionChosen()
{
    const QString chosen = FieldByName("rcpoGUID")->AsString();
    if (chosen == FDefinition)
        return;
    if (chosen.isEmpty() || chosen == FreeCentreDefinition || IsLocked())
        return FieldByName("rcpoGUID")->SetValue(FDefinition);
    FDefinition = chosen;
    CopyOperationDefinition(chosen);
}

/// What was typed stays.
void TShellETOPZmPo::CopyOperationDefinition(const QString &guid)
{
    const auto definition = SqlWork->OpenQuery(
        {"SELECT P.IdnTowr AS idntowr, P.towrsymb, COALESCE(NULLIF(T.nazwa, ''), P.opis) AS towrnazwa, "
         "IFNULL(T.Vat, ?) AS idnvat, IFNULL(T.Usluga, 0) AS usluga, IFNULL(T.ilewopakowaniu, 0) AS ilewopakowaniu, "
         "IFNULL(T.katcol0, 0) AS kat5, IFNULL(T.katcol1, 0) AS kat6, IFNULL(T.katcol2, 0) AS kat7, "
         "IFNULL(T.katcol3, 0) AS kat8, IFNULL(T.katcol4, 0) AS kat9, P.pr_podtyp_oper, P.areaGUID, P.jednostka, "
         "P.pr_jednostka_in, P.Top_oper_def_type AS pr_Top_oper_def_type, P.cena_kalulacyjna AS cenanet, "
         "P.Ilosc AS pr_ilosc_mul, P.TPZ AS pr_ilosc_add, ? AS pr_ilosc_seria "
         "FROM rcpo P LEFT JOIN TowrNg T ON T.GUID = P.IdnTowr AND P.IdnTowr <> '' WHERE P.GUID = ?",
         DVerolan->DefaultVatId(), PiecesLeft(true), guid});
    if (definition->IsEmpty())
        throw EError("Tej definicji operacji już nie ma: ktoś ją usunął.");
    for (const TField *const field : definition->Fields())
        if (TField &own = *FieldByName(field->FieldName()); !own.IsTyped())
            own.SetValue(field->Value());
    ReadNames();
    Compute();
}

void TShellETOPZmPo::ReadNames()
{
    const TSqlText codes(
        "SELECT ? AS jednostka, ? AS pr_jednostka_in, ? AS pr_Top_oper_def_type, ? AS areaGUID, ? AS Res_Type",
        FieldByName("jednostka")->AsInteger(), FieldByName("pr_jednostka_in")->AsInteger(),
        FieldByName("pr_Top_oper_def_type")->AsString(), FieldByName("areaGUID")->AsString(),
        FieldByName("Res_Type")->AsString());
    const auto names = SqlWork->OpenQuery("SELECT " + TSqlText(OperationNames) + " FROM (" + codes + ") zp");
    for (const TField *const name : names->Fields())
        FieldByName(name->FieldName())->SetValue(name->Value());
}

void TShellETOPZmPo::Compute()
{
    const auto of = [this](const char *field) { return FieldByName(field)->AsDecimal().Rounded(6); };
    const TDecimal hours =
        OperationHours(of("pr_ilosc_mul"), of("pr_ilosc_in"), of("pr_ilosc_seria"), of("pr_ilosc_add"));
    FieldByName("ilosc")->SetValue(QVariant::fromValue(hours));
    FieldByName("wartnet")->SetValue(QVariant::fromValue<TDecimal>(OperationValue(hours, of("cenanet"))));
}

// Posting and saving

void TShellETOPZmPo::WarnOfCard() const
{
    DBScreenApp->ShowWarning(
        QString("Nie można usunąć operacji włączonej do Karty Pracy (nr: %1)!!! Jeśli Karta ta nie "
                "jest jeszcze zrealizowana można ją usunąć co umożliwi usuwanie operacji")
            .arg(FieldByName("Id_KaPr")->AsInteger()));
}

/// Whether the hours of the current operation have changed, or who works them.
bool TShellETOPZmPo::AreHoursChanged() const
{
    const auto isChanged = [this](const QString &name) {
        return CompareValues(FieldByName(name)->Value(), FieldByName(name)->OldValue()) != 0;
    };
    return isChanged("areaGUID") || std::ranges::any_of(HourFactors, isChanged);
}

bool TShellETOPZmPo::CanPost()
{
    const bool isSaved = GetDataSet()->UpdateStatus() != usInserted && GetDataSet()->State() != dsInsert;
    if (!IsLocked() || !isSaved || !AreHoursChanged())
        return true;
    WarnOfCard();
    return false;
}

void TShellETOPZmPo::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    if (GetDataSet()->State() == dsInsert && IsOfDefinition({}))
        throw EDatabaseError("Wybierz operację z listy.", *FieldByName("rcpoGUID"));
    for (const QString &factor : HourFactors)
        if (FieldByName(factor)->IsNull())
            FieldByName(factor)->SetValue(0);
    Compute();
}

/// Pieces that come later are planned by the number, so all rows of an operation keep the same.
void TShellETOPZmPo::AfterPostHook()
{
    TDBAppShellModify::AfterPostHook();
    const QVariant operation = FieldByName("First")->Value(), number = FieldByName("lp_int")->Value();
    const auto hasNumber = [&](int row) { return GetDataSet()->ValueAt(row, FieldByName("lp_int")) == number; };
    if (FIsRenumbering || std::ranges::all_of(OtherRows(), hasNumber))
        return;
    const QScopedValueRollback renumbering(FIsRenumbering, true);
    GetDataSet()->Notify(ShowHiddenRows);
    ForEachRow(*GetDataSet(), [&] {
        if (FieldByName("First")->Value() != operation || FieldByName("lp_int")->Value() == number)
            return;
        GetDataSet()->Edit();
        FieldByName("lp_int")->SetValue(number);
    });
}

void TShellETOPZmPo::BeforeDeleteHook()
{
    if (!IsLocked())
        return;
    WarnOfCard();
    throw EAbort();
}

/// While the editor was open, a designer may have deleted the object, or the shop floor taken onto a card an operation
/// that is changed or deleted here. Reading the rows again tells of the card, and keeps the change.
void TShellETOPZmPo::CheckStillFree()
{
    if (!SqlWork->GetValue({"SELECT 1 FROM pr_tob WHERE GUID = ? FOR UPDATE", GetTobGUID()}).isValid())
        throw EError("Tego obiektu już nie ma: ktoś go usunął.");
    QVariantList changed;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const auto old = [this](const char *field) { return FieldByName(field)->OldValue().toString(); };
        const bool wasFree = old("Commision_GUID").isEmpty() && old("pr_krpo_GUID").isEmpty();
        if (status != usInserted && (wasFree || status == usDeleted || AreHoursChanged()))
            changed += old("GUID");
    });
    const QVariant taken = SqlWork->GetValue("SELECT lp_vc FROM zmpo WHERE GUID IN (" + TSqlText::List(changed) +
                                             ") AND (Commision_GUID <> '' OR pr_krpo_GUID <> '') FOR UPDATE");
    if (taken.isValid())
        throw EError(QString("Operacja %1 trafiła tymczasem na kartę. Cofnij jej zmiany i odśwież dane (F5).")
                         .arg(taken.toString()));
}

/// Pieces that a designer has added since the editor was opened have the number that their operation had then.
void TShellETOPZmPo::RenumberUnseen()
{
    QVariantList changed;
    GetDataSet()->ForEachChange([&](TUpdateStatus) { changed += FieldByName("GUID")->Value(); });
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const TField *const number = FieldByName("lp_int");
        if (status == usModified && number->Value() != number->OldValue())
            SqlWork->ExecSQL({"UPDATE v_pr_operations SET lp_int = ?, lp_vc = ? "
                              "WHERE TobGUID = ? AND rcpoGUID = ? AND lp_int = ? AND GUID NOT IN (?)",
                              number->Value(), FieldByName("lp_vc")->Value(), GetTobGUID(),
                              FieldByName("rcpoGUID")->OldValue(), number->OldValue(), changed});
    });
}

void TShellETOPZmPo::ApplyRecord()
{
    CheckStillFree();
    const QString added = [this] {
        const QScopedValueRollback renumbering(FIsRenumbering, true);
        return FAddedMeanwhile.GiveWay();
    }();
    if (!added.isEmpty()) {
        ComputeChanged();
        throw EError(added);
    }
    RenumberUnseen();
    TDBAppShellModify::ApplyRecord();
    SqlWork->ExecSQL({"CALL pr_TOB_Ustaw_Marszruty(?, ?)", GetCaseGUID(), GetTobGUID()});
}

/// Marking is planned for the pieces that are to be marked, which may be fewer.
bool TShellETOPZmPo::CheckLabourSeries()
{
    TDataSet &rows = *GetDataSet();
    const auto isAstray = [&] {
        const TDecimal pieces = rows["pr_ilosc_seria"]->AsDecimal();
        return !IsLocked() && !IsOfDefinition(MarkingDefinition) && pieces != PiecesLeft(false) &&
               pieces != PiecesLeft(true);
    };
    bool areAstray = false;
    ReadEachRow(*GetDataSet(), [&] { areAstray |= isAstray(); });
    if (!areAstray)
        return true; // a row may just be begun
    if (!DBScreenApp->AskYesNo("Zasoby \"pracy\" mają inną wartość pola \"seria\" niż obiekt "
                               "edytowany.\nCzy ustawić prawidłową wartość?"))
        return false;
    ForEachRow(*GetDataSet(), [&] {
        if (!isAstray())
            return;
        rows.Edit();
        rows["pr_ilosc_seria"]->SetValue(QVariant::fromValue(PiecesLeft(true)));
    });
    return true;
}

void TShellETOPZmPo::ComputeChanged()
{
    TClientDataSet &rows = *GetDataSet();
    ForEachRow(*GetDataSet(), [&] {
        if (rows.UpdateStatus() != usModified || IsLocked())
            return;
        rows.Edit();
        Compute();
    });
}

// The clipboard

void TShellETOPZmPo::CopyOperationsToClipboard(bool all)
{
    SqlWork->ExecSQL("CALL pr_Clone_TOP(0, '', '', '')");
    if (all)
        SqlWork->ExecSQL({"CALL pr_Clone_TOP(2, '', ?, '')", GetTobGUID()});
    else
        for (const QVariant &operation : ChosenKeys())
            SqlWork->ExecSQL({"CALL pr_Clone_TOP(1, ?, '', '')", operation});
}

int TShellETOPZmPo::PasteOperationsFromClipboard()
{
    static const QStringList ownOfRow{"idn", "idnNG", "localtime", "lp_int", "lp_vc", "rodzaj_typ"};
    const auto copied = SqlWork->OpenQuery({"CALL pr_Clone_TOP(4, '', '', ?)", GetTobGUID()});
    for (; !copied->Eof(); copied->Next()) {
        GetDataSet()->Append();
        FDefinition = (*copied)["rcpoGUID"]->AsString(); // the copy keeps its own norm and rate
        for (const TField *const field : copied->Fields())
            if (!ownOfRow.contains(field->FieldName()))
                FieldByName(field->FieldName())->SetValue(field->Value());
        FieldByName("lp_vc")->SetValue(
            OperationNumberText((*copied)["lp_vc"]->AsString(), FieldByName("lp_int")->AsInteger()));
        ReadNames();
        Post();
    }
    return copied->RecordCount();
}

// The object

TShellETOB_TOP::TShellETOB_TOP()
{
    SetupShell(kmRecord, "tob", "GUID");
    DefaultSQL = "SELECT tob.*, "
                 "(SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = 'PROD_STATUSY_TOP' "
                 "AND `Value` = CAST(tob.Status_Top AS CHAR)) AS status_top_str FROM pr_tob tob";
    const TFieldDefsCollection all = TobColumns(tvTechnology);
    for (const char *name : {"pow_pokr_J", "pow_pokr_C_Agg", "pow_pokr_proc"})
        FieldDefs()[QString(name)] = *all.FindFieldDef(name);
    for (const char *name : {"naddatek_minX", "naddatek_maxX", "naddatek_minY", "naddatek_maxY"})
        FieldDefs()[QString(name)] = Millimetres(name, "Naddatek");
    Permissions = spEdit;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
}

void TShellETOB_TOP::RefreshRecord()
{
    TDBAppShellModify::RefreshRecord();
    Operations.ComputeChanged();
}

void TShellETOB_TOP::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    LetMostAllowancesFollow(*GetDataSet());
}

void TShellETOB_TOP::ApplyRecord()
{
    const QString caseGUID = Operations.GetCaseGUID();
    const bool isChanged = GetDataSet()->ChangeCount() > 0;
    SqlWork->ExecSQL({"CALL pr_TOB_Lock(?)", caseGUID});
    TDBAppShellModify::ApplyRecord();
    if (isChanged)
        RecalcAfterEdit(caseGUID);
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), TobChanged);
}

void SaveTechnology(const QList<TSqlText> &statements)
{
    TSaveScope save(*SqlWork->GetConnection());
    for (const TSqlText &statement : statements)
        SqlWork->ExecSQL(statement);
    save.Commit();
    TobChanged();
}
