#include "C_TreeDict.h"

#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/RecordUses.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "shell/places/SysIds.h"

namespace {

constexpr QChar Separator = u'|';

struct TTreeText
{
    int Tree, SysId;
    const char *Caption, *Group, *Icon, *Right;
};
constexpr TTreeText Trees[] = {
    {TShlTreeDict::Goods, siKlasyTowarow, "Klasy usług/towarów", "Towary", "view-list-tree", "SL_TOWARY"},
    {TShlTreeDict::Contractors, siKlasyKontrahentow, "Klasy kontrahentów", "Sprzedaż", "view-list-tree", "SL_SPRZEDAZ"},
    {TShlTreeDict::Industries, siDrzewoBranz, "Branże", "Sprzedaż", "view-list-tree", "SL_SPRZEDAZ"},
};

/// Where records are filed under the paths of a tree.
struct TFiledUnder
{
    int Tree;
    const char *Table, *Column;
};
constexpr TFiledUnder FiledUnder[] = {
    {TShlTreeDict::Goods, "TowrNg", "TreeNode"},
    {TShlTreeDict::Goods, "sposobyplatn_kontrah", "TreeNode"},
    {TShlTreeDict::Goods, "skladniki_cen", "treenode"},
    {TShlTreeDict::Goods, "matrab", "towar"},
    {TShlTreeDict::Contractors, "kontrah", "TreeNode"},
    {TShlTreeDict::Contractors, "matrab", "kontrahent"},
    {TShlTreeDict::Industries, "kontrah_branze", "treenode"},
};

TDictionary Describe(int tree)
{
    const TTreeText &text = *std::ranges::find(Trees, tree, &TTreeText::Tree);
    return {
        .SysId = text.SysId,
        .Caption = QString::fromUtf8(text.Caption),
        .Group = QString::fromUtf8(text.Group),
        .Icon = QString::fromLatin1(text.Icon),
        .Right = text.Right,
        .Select = {"SELECT T.Idn, T.Id, T.GUID, T.parentGUID AS ParentGUID, T.SubSymbol AS Symbol, T.Opis AS Nazwa, "
                   "T.Symbol AS Sciezka, T.sort, T.`Status` FROM TreeDict T WHERE T.Id = ?",
                   tree},
        .Alias = "T",
        .Key = "GUID",
        .Order = "Sciezka",
        .Columns = {Col("Sciezka", "Symbol całkowity pozycji w drzewie", 50).ReadOnly(), Col("Symbol", "Symbol", 24),
                    Col("Nazwa", "Opis", 40), Col("sort", "Pole porządkowe"), Unseen("Id"), Unseen("ParentGUID")},
        .Fields = [](TEEditRecord &) {
            return Group("Szczegóły aktualnej pozycji", Shown("Sciezka", "Symbol całkowity pozycji w drzewie:").Wide(),
                         Field("Symbol", "Symbol aktualnej pozycji:").Width(40),
                         Field("Nazwa", "Opis aktualnej pozycji:").Wide(),
                         Field("sort", "Pole porządkowe (sortowanie wg tego pola):"));
        }};
}

} // namespace

TShlPathTree::TShlPathTree(const TDictionary &dictionary, const QString &pathField, QObject *owner)
    : TShell_Tree_Nodes(dictionary, {}, owner), FPath(pathField)
{
    Tree().AutoPostAfterAppend = false; // a node needs a symbol of its own first
}

QString TShlPathTree::PathOf(const QVariant &key) const
{
    return GetDataSet()->Lookup(KeyFieldName, key, FPath).toString();
}

void TShlPathTree::BeforePostHook()
{
    TField *const symbol = FieldByName("Symbol"), *const path = FieldByName(FPath);
    if (symbol->AsString().contains(Separator))
        throw EError(QString("Niedozwolone użycie znaku \"%1\"!").arg(Separator), *symbol);
    TShell_Tree_Nodes::BeforePostHook();
    if (const QString above = PathOf(FieldByName(Parent)->Value()); !above.isEmpty())
        path->SetValue(above + Separator + symbol->AsString());
    else if (!symbol->AsString().isEmpty())
        path->SetValue(symbol->Value());
    const QVariant twin = GetDataSet()->Lookup(FPath, path->Value(), KeyFieldName);
    if (twin.isValid() && twin != KeyValue())
        throw EError(QString("Powtórzona wartość w słowniku!\nLinia: Id=%1 ,Symbol=%2")
                         .arg(KeyValueAsString(), path->AsString()),
                     *symbol);
}

QMap<QString, QString> TShlPathTree::RebuildPaths()
{
    for (bool moved = true; std::exchange(moved, false);) // until the lowest ones have followed
        ForEachRow(*GetDataSet(), [&] {
            const QString above = PathOf(FieldByName(Parent)->Value());
            const QString path = above + Separator + FieldByName("Symbol")->AsString();
            if (above.isEmpty() || path == FieldByName(FPath)->AsString())
                return;
            GetDataSet()->Edit();
            FieldByName(FPath)->SetValue(path);
            moved = true;
        });
    QMap<QString, QString> paths;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const TField *const path = FieldByName(FPath);
        if (status == usModified && path->OldValue() != path->Value())
            paths[path->OldValue().toString()] = path->AsString();
    });
    return paths;
}

void TShlPathTree::ApplyRecord()
{
    const QMap<QString, QString> paths = RebuildPaths();
    TShell_Tree_Nodes::ApplyRecord();
    if (!paths.isEmpty())
        PathsChanged(paths);
}

void TShlPathTree::DeleteBranch()
{
    // The lowest first.
    const QVariant key = KeyValue();
    for (QVariant below; (below = GetDataSet()->Lookup(Parent, key, KeyFieldName)).isValid();) {
        LocateKey(below);
        DeleteBranch();
    }
    if (LocateKey(key))
        GetDataSet()->Delete();
}

// Classifications

TLookupSql TShlTreeDict::Paths(TTree tree)
{
    return {{"SELECT Symbol, Opis FROM TreeDict WHERE Id = ? ORDER BY Symbol", int(tree)}, "Symbol", "Symbol;Opis"};
}

TShlTreeDict::TShlTreeDict(TTree tree, QObject *owner) : TShlPathTree(Describe(tree), "Sciezka", owner), FTree(tree) {}

void TShlTreeDict::NewRecordHook()
{
    TShlPathTree::NewRecordHook();
    GetDataSet()->SetFieldValues("Id;Symbol;Nazwa;Sciezka", QVariantList{int(FTree), "", "", "-"});
}

void TShlTreeDict::BeforePostHook()
{
    TField *const symbol = FieldByName("Symbol"), *const description = FieldByName("Nazwa");
    TField *const parent = FieldByName(Parent);
    if (parent->AsString().isEmpty() && GetDataSet()->State() == dsInsert) {
        // Nothing stands beside the root.
        const QVariant root = GetDataSet()->Lookup(Parent, QString(), KeyFieldName);
        parent->SetValue(root.isValid() ? root : QVariant(QString()));
    }
    if (!parent->AsString().isEmpty() && symbol->AsString().trimmed().isEmpty())
        throw EError("Podaj symbol pozycji.", *symbol);
    // One that was described by its name is called by the new one.
    if (description->Value() == symbol->OldValue())
        description->SetValue(symbol->Value());
    TShlPathTree::BeforePostHook();
}

void TShlTreeDict::PathsChanged(const QMap<QString, QString> &paths)
{
    for (const TFiledUnder &place : FiledUnder) {
        if (place.Tree != FTree)
            continue;
        // In one statement, for one node may take the path that another one has left.
        const TSqlText column = TSqlText::Name(place.Column);
        TSqlText path = "CASE " + column;
        for (const auto &[from, to] : paths.toStdMap())
            path += TSqlText(" WHEN ? THEN ?", from, to);
        SqlWork->ExecSQL("UPDATE " + TSqlText::Name(place.Table) + " SET " + column + " = " + path + " END WHERE " +
                         column + TSqlText(" IN (?)", paths.keys()));
    }
}

void TShlTreeDict::BeforeDeleteHook()
{
    if (FieldByName(Parent)->AsString().isEmpty())
        throw EError("Pierwsza pozycja drzewa musi zostać.");
    TShlPathTree::BeforeDeleteHook();
    if (!IsStored(*this))
        return;
    const QString path = FieldByName(PathField())->OldValue().toString();
    for (const TFiledUnder &place : FiledUnder)
        if (place.Tree == FTree &&
            SqlWork->GetIntegerValue("SELECT EXISTS (SELECT 1 FROM " + TSqlText::Name(place.Table) + " WHERE " +
                                     TSqlText::Name(place.Column) + TSqlText(" = ?)", path)))
            throw EError(QString("Pozycji „%1” nie można usunąć: należą do niej kartoteki.").arg(path));
}
