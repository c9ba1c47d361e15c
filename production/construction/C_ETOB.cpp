#include "C_ETOB.h"

#include "D_TOB.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "platform/data/EachRow.h"
#include "platform/data/TDataSource.h"

static void PutAmount(TField *field, const TDecimal &value)
{
    field->SetValue(QVariant::fromValue(value));
}

/// What so much of the material weighs.
static QVariant MassFactorOf(const QVariant &assortment)
{
    return QVariant::fromValue(
        SqlWork->GetFloatValue({"SELECT w_teor FROM erp_asort_types WHERE GUID = ?", assortment}, 1));
}

// One object

TShellETOBPersist_::TShellETOBPersist_(TTobView view) : TShellTOBPersist_(view)
{
    Permissions |= spDelete;
}

void TShellETOBPersist_::AfterOpenHook()
{
    TShellTOBPersist_::AfterOpenHook();
    const auto follow = [this](const char *fields, void (TShellETOBPersist_::*action)()) {
        for (TField *const field : GetDataSet()->FieldList(fields))
            field->OnChange = [this, action](TField *) {
                if (FWriting)
                    return;
                const QScopedValueRollback writing(FWriting, true);
                (this->*action)();
            };
    };
    follow("Ilosc;Ilosc_J;pow_pokr_J;Wymiar_X;Wymiar_Y;Wymiar_Z;wsp_mas;wsp_kor_masy;wsp_pow;wsp_komas",
           &TShellETOBPersist_::RecalcQuantities);
    follow("Asortyment", &TShellETOBPersist_::ApplyAssortment);
    follow("ParamA;ParamB;Atest_ID", &TShellETOBPersist_::ReadMaterialNames);
    follow("SymbolTowrNg", &TShellETOBPersist_::FindGoodsCard);

    for (TField *const field : GetDataSet()->FieldList(
             "Ilosc_J;pow_pokr_J;Wymiar_X;Wymiar_Y;Wymiar_Z;wsp_mas;wsp_kor_masy;wsp_pow;wsp_komas"))
        field->OnValidate = [](TField *amount) {
            if (amount->AsDecimal() < 0)
                throw EDatabaseError("Ta wartość nie może być ujemna.");
        };
    FieldByName("Ilosc_J")->OnValidate = [this, check = FieldByName("Ilosc_J")->OnValidate](TField *mass) {
        check(mass);
        if (!FWriting) // what follows from the dimensions takes its place at once
            FIsMassTyped = !mass->AsDecimal().IsZero();
    };
    FieldByName("Ilosc_J")->OnChange = [this, follow = FieldByName("Ilosc_J")->OnChange](TField *mass) {
        // Who takes his own mass back wants that of the material.
        if (!FWriting && mass->AsDecimal().IsZero() && FieldByName("wsp_mas")->AsDecimal().IsZero()) {
            const QScopedValueRollback writing(FWriting, true);
            FieldByName("wsp_mas")->SetValue(MassFactorOf(FieldByName("Asortyment")->Value()));
        }
        follow(mass);
    };
    FieldByName("Ilosc")->OnValidate = [this](TField *quantity) {
        CheckPieces(FieldByName("Def_Obj")->AsInteger(), quantity->AsDecimal());
    };
    LetMostAllowancesFollow(*GetDataSet(), [this] { return !FWriting; });
    FieldByName("SymbolTowrNg")->OnSetText = [this](TField *, const QString &text) {
        const QString goods = text.trimmed().isEmpty() ? QString() : TypedGoods(text);
        FieldByName("SymbolTowrNg")
            ->SetValue("" + SqlWork->GetStringValue({"SELECT symbol FROM TowrNg WHERE GUID = ?", goods}));
    };
    for (TField *const day : GetDataSet()->FieldList("date_loco;DeadLine"))
        day->OnSetText = SetPlannedDay;
    // The symbol of a detail is its position, until somebody gives it another.
    FieldByName("Nr_Poz")->OnSetText = [this](TField *position, const QString &text) {
        TField *const symbol = FieldByName("Symbol");
        const bool follows = symbol->AsString().isEmpty() || symbol->AsString() == position->AsString();
        position->SetValue(text);
        if (follows)
            symbol->SetValue(text);
    };
}

void TShellETOBPersist_::SetValues(const QVariantMap &values)
{
    const QScopedValueRollback writing(FWriting, true);
    for (const auto &[name, value] : values.asKeyValueRange())
        FieldByName(name)->SetValue(value);
}

void TShellETOBPersist_::RecalcQuantities()
{
    const TDataSet &row = *GetDataSet();
    const auto amount = [&](const char *name) { return row[name]->AsDecimal(); };
    const TDimensions dimensions = DimensionsOf(row);
    const int kind = row["Def_Obj"]->AsInteger();
    if (kind == tobDetail || kind == tobElement)
        row["Wymiar_XYZ"]->SetValue(dimensions.Text());
    if (kind == tobDetail) {
        PutAmount(row["Objetosc"], dimensions.Size());
        PutAmount(row["Ilosc_J"],
                  DetailMass(dimensions.Size(), amount("wsp_mas"), amount("wsp_kor_masy"), amount("Ilosc_J")));
        PutAmount(row["pow_pokr_J"], TobProduct(dimensions.Size(), amount("wsp_pow")));
    }
    if (kind <= 0)
        return;
    const TDataSet &all = GetCloneSource() ? *GetCloneSource()->GetDataSet() : row;
    const QVariant pieces = all.Lookup("GUID", row["ParentGUID"]->Value(), "Ilosc_Seria");
    PutAmount(row["Ilosc_Seria"], TobProduct(pieces.isValid() ? pieces.value<TDecimal>() : 1, amount("Ilosc")));
    PutAmount(row["Ilosc_C"], TobProduct(amount("Ilosc"), amount("Ilosc_J")));
    PutAmount(row["ilosc_C_total"], TobProduct(amount("Ilosc_Seria"), amount("Ilosc_J")));
    PutAmount(row["pow_pokr_C"], TobProduct(amount("Ilosc_Seria"), amount("pow_pokr_J")));
    PutAmount(row["Masa_Komas"], TobProduct(amount("Ilosc_J"), amount("wsp_komas")));
}

/// A grade stays as long as the new material comes in it. Behind one without grades a new detail has that of those
/// before.
void TShellETOBPersist_::ApplyAssortment()
{
    const QString grade = FieldByName("ParamA")->AsString();
    if (!grade.isEmpty() || GetDataSet()->UpdateStatus() != usInserted)
        FGrade = grade;
    const auto kept = [](const char *dictionary, const QString &value) {
        return "IFNULL((SELECT `Value` FROM slowniki_pierwotne WHERE Slownik_GUID = " + TSqlText(dictionary) +
               TSqlText(" AND `Value` = ? LIMIT 1), '')", value);
    };
    const QVariantList values = SqlWork->GetRowValues(
        "SELECT jednostka, w_teor, w_komas, w_pow, Nazwa, ParamInt1, " + kept("A.ParamA_Slownik_GUID", FGrade) + ", " +
        kept("A.ParamB_Slownik_GUID", FieldByName("ParamB")->AsString()) +
        TSqlText(" FROM erp_asort_types A WHERE A.GUID = ?", FieldByName("Asortyment")->AsString()));
    if (values.isEmpty())
        FieldByName("Asortyment_Nazwa")->Clear();
    else
        GetDataSet()->SetFieldValues(
            "Jednostka;wsp_mas;wsp_komas;wsp_pow;Asortyment_Nazwa;wyroznik_grubosc;ParamA;ParamB", values);
    ReadMaterialNames();
    RecalcQuantities();
}

/// Another material has another goods card too.
void TShellETOBPersist_::ReadMaterialNames()
{
    const TDataSet &row = *GetDataSet();
    const auto nameOf = [&](const char *dictionary, const char *field) {
        return TSqlText("IFNULL((SELECT DisplayValue FROM slowniki_pierwotne WHERE `Value` = ? AND Slownik_GUID = ",
                        row[field]->AsString()) +
               dictionary + TSqlText("), ?)", row[field]->AsString());
    };
    const TSqlText names =
        TSqlText::Joined({nameOf("A.ParamA_Slownik_GUID", "ParamA"), nameOf("A.ParamB_Slownik_GUID", "ParamB"),
                          nameOf("'ATESTY_STALI'", "Atest_ID")},
                         ", ");
    GetDataSet()->SetFieldValues(
        "ParamA_Str;ParamB_Str;Atest_ID_Str",
        SqlWork->GetRowValues(
            "SELECT " + names +
            TSqlText(" FROM (SELECT 1) one LEFT JOIN erp_asort_types A ON A.GUID = ?", row["Asortyment"]->AsString())));
    const auto isOther = [](const TField *field) { return field->AsString() != field->OldValue().toString(); };
    if (isOther(row["Asortyment"]) || isOther(row["ParamA"]))
        GetDataSet()->SetFieldValues("GUIDTowrNg;SymbolTowrNg", QVariantList{"", ""});
}

/// Whoever types a symbol means those goods and no longer the former.
void TShellETOBPersist_::FindGoodsCard()
{
    FieldByName("GUIDTowrNg")
        ->SetValue(SqlWork->GetStringValue({"SELECT IFNULL(MIN(GUID), '') FROM TowrNg WHERE symbol = ? AND deleted = 0",
                                            FieldByName("SymbolTowrNg")->AsString()}));
}

void TShellETOBPersist_::SetTypedMass(const QString &field, const TDecimal &mass)
{
    EditIfNeeded();
    FieldByName("wsp_mas")->SetValue(0);
    PutAmount(FieldByName(field), mass);
    Post();
}

void TShellETOBPersist_::BeforePostHook()
{
    const QScopedValueRollback writing(FWriting, true);
    const TDataSet &row = *GetDataSet();
    const QString position = row["Nr_Poz"]->AsString();
    if (row["Def_Obj"]->AsInteger() == tobDetail && row["Symbol"]->AsString().isEmpty())
        row["Symbol"]->SetValue(position);
    // What has no name yet stands last.
    const QString order = position.isEmpty() ? row["Symbol"]->AsString() : position.rightJustified(12, u'0');
    row["SortKey"]->SetValue(order.isEmpty() ? "żżż" : order);
    RecalcQuantities();
}

// The tree

TShellETOB_::TShellETOB_() : TShellETOBPersist_(tvOutline)
{
    RightName = ConstructionRight;
    GetDataSet()->SetIndexFieldNames({});
    FSumming.setSingleShot(true);
    FSumming.callOnTimeout(this, [this] {
        if (IsActive() && GetDataSet()->LastChange().Number != FSummedChange)
            RecalcTree();
    });
    connect(DS(), &TDataSource::DataChange, this, [this] { FSumming.start(0); });
}

bool TShellETOB_::UndoLastChange()
{
    FSummedChange = -1; // the change before may belong to the same press
    return TShellETOBPersist_::UndoLastChange();
}

void TShellETOB_::BeforeEditEvents()
{
    if (User->GetLevel(RightName) >= rlEdit) {
        SqlWork->ExecSQL({"CALL TOB_AppendRootElement(?, ?)", CaseGUID(), M_Tesmar().ChooseRootKind(false)});
        RecalcAfterEdit(CaseGUID());
    }
    TShellETOBPersist_::BeforeEditEvents();
}

void TShellETOB_::AfterOpenHook()
{
    TShellETOBPersist_::AfterOpenHook();
    for (TField *const field : GetDataSet()->FieldList(
             "Ilosc_Seria;Ilosc_C;ilosc_C_total;Ilosc_C_Agg;Masa_Komas;Objetosc;Pow_Pokr;pow_pokr_C;"
             "Pow_Pokr_Agg;pow_pokr_C_Agg;pow_pokr_Elem;Rysunek_GUID;alocaltime"))
        field->SetProviderFlags({});
    // These are typed or computed, and the server may have computed them anew.
    for (TField *const field : GetDataSet()->FieldList("Ilosc_J;pow_pokr_J"))
        field->SetProviderFlags(pfInUpdate);
    FSummedChange = GetDataSet()->LastChange().Number;
}

void TShellETOB_::AddCloneHook(TClientDataSetBrowseShell &clone)
{
    FViews += &clone;
}

QVariant TShellETOB_::ValueOf(const QString &guid, const char *field) const
{
    return GetDataSet()->Lookup("GUID", guid, field);
}

QStringList TShellETOB_::KeysWhere(const char *field, const QString &value) const
{
    const TDataSet &rows = *GetDataSet();
    const TField *const compared = rows[field], *const key = rows["GUID"];
    QStringList keys;
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (rows.ValueAt(row, compared).toString() == value)
            keys += rows.ValueAt(row, key).toString();
    return keys;
}

// Adding and rearranging

void TShellETOB_::RememberDetailDefaults(const QString &detailGUID)
{
    static const QStringList material{
        "Asortyment",   "Asortyment_Nazwa", "ParamA",           "ParamA_Str", "ParamB",    "ParamB_Str", "Atest_ID",
        "Atest_ID_Str", "Jednostka",        "wyroznik_grubosc", "wsp_mas",    "wsp_komas", "wsp_pow"};
    if (ValueOf(detailGUID, "Def_Obj") != int(tobDetail) || ValueOf(detailGUID, "Asortyment").toString().isEmpty())
        return;
    const QVariantList values = GetDataSet()->Lookup("GUID", detailGUID, material.join(u';')).toList();
    for (int field = 0; field < material.size(); ++field)
        FDetailDefaults[material[field]] = values[field];
    // That one's mass was typed; the next one's is computed again.
    if (FDetailDefaults["wsp_mas"].value<TDecimal>().IsZero())
        FDetailDefaults["wsp_mas"] = MassFactorOf(FDetailDefaults["Asortyment"]);
}

QString TShellETOB_::AppendNode(const QString &parentGUID, QVariantMap values)
{
    const QString guid = NewGUIDString();
    const int kind = values["Def_Obj"].toInt();
    values.insert({{"GUID", guid},
                   {"Case_GUID", CaseGUID()},
                   {"ParentGUID", parentGUID},
                   {"ParentGUID_tech", parentGUID},
                   {"Rysunek_GUID", kind == tobDrawing ? guid : FindDrawing(*GetDataSet(), parentGUID, false)},
                   {"ElementyParent", kind == tobDetail ? ValueOf(parentGUID, "Symbol") : QVariant()},
                   {"Kind", M_Tesmar().KindOf(kind).Kind},
                   {"Img_Idx", M_Tesmar().GetKindImageIndex(kind)}});
    auto undo = qScopeGuard([this] { GetDataSet()->Cancel(); });
    GetDataSet()->Append();
    SetValues(values);
    GetDataSet()->Post();
    undo.dismiss();
    return guid;
}

/// The last detail of a known material. Details without a position have just been added, and stand last.
QString TShellETOB_::LastDetailBelow(const QString &parentGUID) const
{
    const TDataSet &rows = *GetDataSet();
    const TField *const kind = rows["Def_Obj"], *const parent = rows["ParentGUID"],
                        *const material = rows["Asortyment"], *const order = rows["SortKey"];
    QString last, lastOrder;
    for (int row = 0; row < rows.RecordCount(); ++row) {
        const QString here = rows.ValueAt(row, order).toString();
        if (rows.ValueAt(row, kind) == int(tobDetail) && rows.ValueAt(row, parent) == parentGUID &&
            !rows.ValueAt(row, material).toString().isEmpty() && here >= lastOrder) {
            last = rows.ValueAt(row, rows["GUID"]).toString();
            lastOrder = here;
        }
    }
    return last;
}

QString TShellETOB_::AddNodes(const QString &parentGUID, int kind, int count, const QString &besideGUID)
{
    PostIfEditing();
    QVariantMap values{{"Def_Obj", kind}, {"Ilosc", 1},   {"wsp_mas", 1}, {"wsp_kor_masy", 1},
                       {"wsp_komas", 1},  {"wsp_pow", 1}, {"ver", "1.0"}};
    if (kind == tobElement)
        values.insert({{"ilosc_j_iscustom", 1}, {"pow_pokr_J_auto", 1}});
    if (kind == tobDetail) {
        RememberDetailDefaults(LastDetailBelow(parentGUID));
        RememberDetailDefaults(besideGUID); // unless it has no material yet
        if (FDetailDefaults.isEmpty())
            RememberDetailDefaults(GetDataSet()->Lookup("Def_Obj", int(tobDetail), "GUID").toString());
        values.insert(FDetailDefaults);
    }
    const QString first = AppendNode(parentGUID, values);
    while (--count > 0)
        AppendNode(parentGUID, values);
    return first;
}

void TShellETOB_::ChangeNode(const QString &guid, const QVariantMap &values)
{
    GotoRow(*GetDataSet(), "GUID", guid);
    GetDataSet()->Edit();
    SetValues(values);
    GetDataSet()->Post();
}

bool TShellETOB_::CanStandBelow(const QString &guid, const QString &parentGUID) const
{
    const TObjectKind kind = M_Tesmar().KindOf(ValueOf(guid, "Def_Obj").toInt());
    return kind.IDN > 0 && kind.Parent_Obj != 0 && kind.Parent_Obj == ValueOf(parentGUID, "Def_Obj").toInt();
}

void TShellETOB_::MoveNode(const QString &guid, const QString &parentGUID)
{
    PostIfEditing();
    if (ValueOf(guid, "ParentGUID") != parentGUID)
        ChangeNode(guid, {{"ParentGUID", parentGUID}, {"ParentGUID_tech", parentGUID}});
}

QString TShellETOB_::CopyNode(const QString &guid, const QString &parentGUID)
{
    static const QStringList ownValues{"idn",         "GUID_serii", "GUID_serii_byla", "koliaGUID",
                                       "Status",      "Status_Tob", "status_tob_str",  "CzyZakoliowany",
                                       "marszruta",   "Status_Top", "status_top_str",  "Typ_Zmiany",
                                       "Numery_Kart", "alocaltime", "nr_zmiany"};
    PostIfEditing();
    GotoRow(*GetDataSet(), "GUID", guid);
    QVariantMap values;
    for (const TField *const field : GetDataSet()->Fields())
        if (!ownValues.contains(field->FieldName()))
            values[field->FieldName()] = field->Value();
    values["Clone_From_GUID"] = guid;
    values["ver"] = "1.0"; // a revision is its model's
    const QString copy = AppendNode(parentGUID, values);
    for (const QString &child : KeysWhere("ParentGUID", guid))
        if (ValueOf(child, "Def_Obj").toInt() > 0)
            CopyNode(child, copy);
    return copy;
}

void TShellETOB_::SetTechnologicalParent(const QString &guid, const QString &parentGUID)
{
    PostIfEditing();
    const bool intoSubAssembly =
        ValueOf(guid, "Def_Obj") == int(tobElement) && ValueOf(parentGUID, "Def_Obj") == int(tobSubAssembly);
    if ((!intoSubAssembly && !CanStandBelow(guid, parentGUID)) ||
        (ValueOf(guid, "Def_Obj") != int(tobDrawing) &&
         FindDrawing(*GetDataSet(), guid, false) != FindDrawing(*GetDataSet(), parentGUID, false)))
        throw EError("Element przenosi się do podzespołu albo pod rysunek, a detal do elementu, zawsze w tym samym "
                     "rysunku.");
    ChangeNode(guid, {{"ParentGUID_tech", parentGUID}});
}

// Deleting

bool TShellETOB_::CanDeleteNode(const QString &guid)
{
    PostIfEditing();
    if (!LocateKey(guid))
        return false;
    QStringList reasons;
    const bool mayGo = GetDataSet()->UpdateStatus() == usInserted || CheckEnableDelete(guid, reasons);
    DBScreenApp->ShowWarning(reasons.join(u'\n'));
    if (!mayGo)
        return false;
    if (KeysWhere("ParentGUID", guid).isEmpty())
        return true;
    DBScreenApp->ShowWarning("Nie można usunąć niepustego katalogu obiektów!");
    return false;
}

void TShellETOB_::DeleteNode(const QString &guid)
{
    for (const QString &detail : KeysWhere("GUID_serii", guid))
        ChangeNode(detail, {{"GUID_serii", ""}});
    for (const QString &member : KeysWhere("ParentGUID_tech", guid))
        ChangeNode(member, {{"ParentGUID_tech", ValueOf(member, "ParentGUID")}});
    if (LocateKey(guid))
        GetDataSet()->Delete();
}

// Sums

void TShellETOB_::RecalcTree()
{
    const TDataSet &objects = *GetDataSet();
    const QList<TField *> fields = objects.FieldList(
        "GUID;ParentGUID;Def_Obj;Ilosc;Ilosc_J;pow_pokr_J;ilosc_j_iscustom;pow_pokr_J_auto;Ilosc_C_Agg");
    QList<TTobNode> nodes;
    QList<int> rows;
    for (int row = 0; row < objects.RecordCount(); ++row) {
        enum { guid, parent, kind, quantity, mass, area, mayType, areaFollows, massBelow };
        const auto value = [&](int field) { return objects.ValueAt(row, fields[field]); };
        const auto amount = [&](int field) { return value(field).value<TDecimal>(); };
        if (value(kind).toInt() <= 0)
            continue;
        const bool isDetail = value(kind) == int(tobDetail), isElement = value(kind) == int(tobElement);
        nodes += {.GUID = value(guid).toString(),
                  .ParentGUID = value(parent).toString(),
                  .Quantity = amount(quantity),
                  .UnitMass = amount(mass),
                  .UnitArea = amount(area),
                  .OwnMass =
                      isDetail || (isElement && HasTypedMass(value(mayType).toBool(), amount(mass), amount(massBelow))),
                  .OwnArea = isDetail || (isElement && !value(areaFollows).toBool())};
        rows += row;
    }
    SumTree(nodes);
    ShowSums(nodes, rows);
    FSummedChange = GetDataSet()->LastChange().Number;
}

/// Sums are marked in the rows as if they had been read so: there is nothing in them to save or to undo.
void TShellETOB_::ShowSums(const QList<TTobNode> &nodes, const QList<int> &rows)
{
    TClientDataSet &objects = *GetDataSet();
    const QList<TField *> fields = objects.FieldList("Ilosc_Seria;Ilosc_J;Ilosc_C;ilosc_C_total;Ilosc_C_Agg;Pow_Pokr;"
                                                     "pow_pokr_J;pow_pokr_C;Pow_Pokr_Agg;pow_pokr_C_Agg");
    const TField *const kind = objects["Def_Obj"];
    QList<std::tuple<QString, TField *, TDecimal>> marks; // by bookmark: a mark may move its row
    for (int index = 0; index < nodes.size(); ++index) {
        const TTobNode &node = nodes[index];
        const bool isDetail = objects.ValueAt(rows[index], kind) == int(tobDetail);
        const TDecimal mass = TobProduct(node.Pieces, node.UnitMass), area = TobProduct(node.Pieces, node.UnitArea);
        const TDecimal sums[] = {node.Pieces,
                                 node.UnitMass,
                                 TobProduct(node.Quantity, node.UnitMass),
                                 mass,
                                 isDetail ? mass : node.MassBelow,
                                 node.UnitArea,
                                 node.UnitArea,
                                 area,
                                 node.AreaBelow,
                                 isDetail ? area : TobProduct(node.Pieces, node.AreaBelow)};
        for (int field = 0; field < fields.size(); ++field)
            if (objects.ValueAt(rows[index], fields[field]).value<TDecimal>() != sums[field])
                marks += {objects.BookmarkAt(rows[index]), fields[field], sums[field]};
    }
    if (marks.isEmpty())
        return;
    FViews.removeAll(nullptr);
    for (const auto &view : std::as_const(FViews))
        view->GetDataSet()->DisableControls();
    const auto shown = qScopeGuard([this] {
        for (const auto &view : std::as_const(FViews))
            view->GetDataSet()->EnableControls();
    });
    const TDataSetPosition position(&objects);
    for (const auto &[row, field, sum] : std::as_const(marks)) {
        objects.GotoBookmark(row);
        objects.MarkRow(field->FieldName(), QVariant::fromValue(sum));
    }
}

// Saving

/// All dimensions count for a mass, also the width of a profile that is weighed by the metre.
bool TShellETOB_::AgreesToOddSizes()
{
    const TDataSet &row = *GetDataSet();
    const TLookupList units = Lookups::Units;
    QStringList odd;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const auto changed = [&](const char *name) { return row[name]->Value() != row[name]->OldValue(); };
        const QString unit = LookupText(units, row["Jednostka"]->Value());
        if (status != usDeleted && row["Def_Obj"]->AsInteger() == tobDetail && !row["wsp_mas"]->AsDecimal().IsZero() &&
            std::ranges::any_of(QList{"Asortyment", "Wymiar_X", "Wymiar_Y", "Wymiar_Z"}, changed) &&
            DimensionsOf(row).AreOddFor(unit))
            odd += QString("%1: %2 (%3), %4")
                       .arg(row["Nr_Poz"]->AsString(), row["Asortyment_Nazwa"]->AsString(), unit,
                            DimensionsOf(row).Text());
    });
    return odd.isEmpty() ||
           DBScreenApp->AskYesNo(
               "Wymiary tych detali nie pasują do jednostki materiału, więc ich masa będzie zła:\n\n" +
                   NamesInLines(odd.size(), [&](qsizetype i) { return odd[i]; }) + "\n\nCzy mimo to zapisać?",
               false);
}

/// A new element is written with its mass: one that lagged behind its details would pass for a typed one.
bool TShellETOB_::CanApply()
{
    RecalcTree();
    return TShellETOBPersist_::CanApply() && (!Interactive || AgreesToOddSizes());
}

QStringList LinesToLookAt(const QString &caseGUID, const QStringList &known)
{
    QStringList lines =
        SqlWork->GetStringValue({"SELECT pr_TOB_To_Look_At(?)", caseGUID}).split(u'\n', Qt::SkipEmptyParts);
    const QSet<QString> old(known.begin(), known.end());
    lines.removeIf([&](const QString &line) { return old.contains(line); });
    return lines;
}

void ShowLinesToLookAt(QStringList lines)
{
    if (constexpr int most = 15; lines.size() > most)
        lines = lines.first(most) + QStringList{QString("i %1 innych").arg(lines.size() - most)};
    if (!lines.isEmpty())
        DBScreenApp->ShowWarning(
            "Zmiana dotyczy tego, co już przygotowano do produkcji. Sprawdź operacje i karty:\n\n" + lines.join(u'\n'));
}

void TShellETOB_::ApplyRecord()
{
    SqlWork->ExecSQL({"CALL pr_TOB_Lock(?)", CaseGUID()});
    const QStringList known = LinesToLookAt(CaseGUID());
    TShellETOBPersist_::ApplyRecord();
    const QVariant orphan =
        SqlWork->GetValue({"SELECT t.Symbol FROM pr_tob t LEFT JOIN pr_tob p ON p.GUID = t.ParentGUID "
                           "WHERE t.Case_GUID = ? AND t.ParentGUID <> '' AND p.GUID IS NULL LIMIT 1",
                           CaseGUID()});
    if (orphan.isValid())
        throw EDatabaseError(QString("Obiekt \"%1\" zostałby bez nadrzędnego: ktoś w tym czasie zmienił dokumentację.")
                                 .arg(orphan.toString()));
    RecalcAfterEdit(CaseGUID());
    SqlWork->ExecSQL("CALL _ToDo()");
    FToLookAt = LinesToLookAt(CaseGUID(), known);
}

void TShellETOB_::AfterApplyChanges()
{
    TShellETOBPersist_::AfterApplyChanges();
    if (!LastApplyOK())
        return;
    Reread();
    ShowLinesToLookAt(std::exchange(FToLookAt, {}));
}

void TShellETOB_::Reread()
{
    PostIfEditing();
    RefreshAllRows();
}

void TShellETOB_::RefreshRecord()
{
    OnRefresh ? OnRefresh() : Reread();
}

// Clones

TShellETOB_Clone_::TShellETOB_Clone_(TShellETOB_ &objects, TTobView view, TKindMode mode)
    : TShellETOBPersist_(view), FObjects(objects)
{
    if (mode != allKinds)
        FKinds += mode == onlyDetails ? "Def_Obj = 3" : "Def_Obj <> 3";
    if (view != tvTechnology)
        FKinds += "Def_Obj > 0";
    Context = objects.Context;
    FFilter.SetShell(this);
    ApplyCloneFilter({});
    SetCloneSource(&objects);
}

void TShellETOB_Clone_::SetParentFilter(const QString &parentGUID)
{
    ApplyCloneFilter({"ParentGUID = ?", parentGUID});
}

void TShellETOB_Clone_::SetDrawingFilter(const QString &drawingGUID)
{
    ApplyCloneFilter(drawingGUID.isEmpty() ? TSqlText() : TSqlText("Rysunek_GUID = ?", drawingGUID));
}

void TShellETOB_Clone_::ApplyCloneFilter(const TSqlText &among)
{
    const TSqlText condition = TSqlText::Joined(among.IsEmpty() ? FKinds : FKinds + QList{among}, " AND ");
    if (condition == FFilter.FilterText())
        return;
    PostIfEditing();
    FFilter.SetFilterText(condition);
    FFilter.SetActive(true);
    FFilter.ApplyToShell();
    First();
}

void TShellETOB_Clone_::AfterPostHook()
{
    TShellETOBPersist_::AfterPostHook();
    FObjects.RememberDetailDefaults(GUID());
}
