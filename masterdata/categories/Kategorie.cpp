#include "Kategorie.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TJDBTreeView.h"
#include "masterdata/dictionaries/DictionaryColumns.h"
#include "masterdata/trees/E_TreeNodes.h"
#include "masterdata/trees/GUI_TreeDict.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"
#include "shell/places/SysIds.h"

static const QString Top = QStringLiteral("ALL"); // above the folders of every kind

static TDictionary Describe(const QString &kind)
{
    return {.SysId = siKategorie,
            .Caption = "Kategorie",
            .Select = {"SELECT * FROM kategorie_def WHERE Rodzaj_Kat = ?", kind},
            .Key = "GUID",
            .Order = "Path",
            .Columns = {Col("Symbol", "Symbol", 30), Col("Nazwa", "Nazwa", 40), Made(Col("Path", "Ścieżka", 50)),
                        Unseen("Rodzaj_Kat", qPrintable(u'\'' + kind + u'\'')), Unseen("ParentGUID")}};
}

TShellKategorie_def::TShellKategorie_def(const QString &kind, QObject *owner)
    : TShlPathTree(Describe(kind), QStringLiteral("Path"), owner)
{
}

void TShellKategorie_def::NewRecordHook()
{
    TShlPathTree::NewRecordHook();
    GetDataSet()->SetFieldValues("Symbol;Nazwa", QVariantList{"Nowa", ""});
}

void TShellKategorie_def::BeforePostHook()
{
    if (TField *const parent = FieldByName(Parent); parent->AsString().isEmpty())
        parent->SetValue(Top);
    TShlPathTree::BeforePostHook();
}

bool EditCategories(const QString &kind)
{
    TShellKategorie_def categories(kind);
    categories.Reopen();
    return TETreeNodes(categories).OpenRecord(categories);
}

bool ChooseCategory(const QString &kind, QVariant &key)
{
    TShellKategorie_def categories(kind);
    return ChooseNode(categories, key, QStringLiteral("Wybierz kategorię"));
}

static bool TickCategories(const QString &kind, QStringList &keys)
{
    const auto rows =
        SqlWork->OpenClientDataSet({"SELECT GUID, ParentGUID, FIND_IN_SET(GUID, ?) > 0 AS Checked, "
                                    "IF(Nazwa IN ('', Symbol), Symbol, CONCAT(Symbol, ' - ', Nazwa)) AS Nazwa "
                                    "FROM kategorie_def WHERE Rodzaj_Kat = ? ORDER BY Path",
                                    keys.join(u','), kind});
    rows->SetLogChanges(false);
    TDataSource source(nullptr, rows.get());
    auto *const tree = new TJDBTreeView;
    tree->SetDataSource(&source);
    tree->SetFields(QStringLiteral("GUID"), TShell_Tree_Nodes::Parent, {Field("Nazwa").Width(50)});
    tree->SetCheckField(QStringLiteral("Checked"));
    tree->setMinimumSize(tree->fontMetrics().averageCharWidth() * 60, tree->fontMetrics().height() * 24);
    tree->expandAll();
    TEOkCancelDlg dialog(QStringLiteral("Zaznacz kategorie"), Form{Control(tree)});
    dialog.setObjectName(QStringLiteral("EKategorieGUI"));
    if (dialog.exec() != mrOk)
        return false;
    keys.clear();
    for (rows->First(); !rows->Eof(); rows->Next())
        if ((*rows)["Checked"]->AsBoolean())
            keys += (*rows)["GUID"]->AsString();
    return true;
}

bool ChooseCheckedCategories(const QString &kind, QString &keys)
{
    QStringList chosen = keys.split(u';', Qt::SkipEmptyParts);
    if (!TickCategories(kind, chosen))
        return false;
    keys.clear();
    for (const QString &key : chosen)
        keys += key + u';';
    return true;
}

bool EditCategoryLinks(const QString &kind, const QString &linkKey)
{
    const QString before = SqlWork->GetStringValue({"SELECT GROUP_CONCAT(l.GUID_Kat) FROM kategorie_links l "
                                                    "JOIN kategorie_def d ON d.GUID = l.GUID_Kat "
                                                    "WHERE l.GUID_Link = ? AND d.Rodzaj_Kat = ?",
                                                    linkKey, kind});
    QStringList keys = before.split(u',', Qt::SkipEmptyParts);
    if (!TickCategories(kind, keys))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"DELETE l FROM kategorie_links l JOIN kategorie_def d ON d.GUID = l.GUID_Kat "
                      "WHERE l.GUID_Link = ? AND d.Rodzaj_Kat = ?",
                      linkKey, kind});
    for (const QString &key : keys)
        LinkCategory(key, linkKey);
    save.Commit();
    return true;
}

void LinkCategory(const QString &categoryKey, const QString &linkKey)
{
    SqlWork->ExecSQL({"INSERT INTO kategorie_links (GUID_Link, GUID_Kat) VALUES (?, ?) "
                      "ON DUPLICATE KEY UPDATE GUID_Kat = kategorie_links.GUID_Kat",
                      linkKey, categoryKey});
}

QString GetCategoryPath(const QString &keys)
{
    return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Path ORDER BY Path SEPARATOR '; ') FROM kategorie_def "
                                    "WHERE FIND_IN_SET(GUID, ?)",
                                    QString(keys).replace(u';', u',')});
}
