#include "Kategorie.h"

#include <QPushButton>
#include <QShortcut>
#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/props/IUser.h"
#include "framework/props/JPlaces.h"
#include "masterdata/trees/E_TreeNodes.h"
#include "platform/data/EachRow.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/TFormDialog.h"
#include "shell/places/SysIds.h"

static const QString Top = "ALL"; // above the folders of every kind

static constexpr TPlaceRight CategoriesRight = "SL_OGOLNE";

static TDictionary Describe(const QString &kind)
{
    return {.SysId = siKategorie,
            .Caption = "Kategorie",
            .Right = CategoriesRight,
            .Select = {"SELECT * FROM kategorie_def WHERE Rodzaj_Kat = ?", kind},
            .Key = "GUID",
            .Order = "Path",
            .Columns = {Col("Symbol", "Symbol", 30), Col("Nazwa", "Nazwa", 40), Col("Path", "Ścieżka", 50).ReadOnly(),
                        Unseen("Rodzaj_Kat").Default(qPrintable(u'\'' + kind + u'\'')), Unseen("ParentGUID")}};
}

TShellKategorie_def::TShellKategorie_def(const QString &kind, QObject *owner)
    : TShlPathTree(Describe(kind), "Path", owner)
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

namespace {

class TEKategorieGUI : public TETreeNodes
{
public:
    explicit TEKategorieGUI(TShellKategorie_def &categories) : TETreeNodes(categories)
    {
        NameCommands("Dodaj kolejny element", "Dodaj kolejny element potomny", "Usuń element");
        AddAction({.Caption = "Zmień nazwę elementu",
                   .Key = "F2",
                   .Execute = [this] { GoToSymbol(); },
                   .Icon = "edit-rename",
                   .Enabled = [this] { return CanModify() && !DataSet()->IsEmpty(); }});
    }
};

} // namespace

bool EditCategories(const QString &kind, const QVariant &key)
{
    TShellKategorie_def categories(kind);
    if (!CheckOperation(roOther, CategoriesRight.Level(), CategoriesRight.Name()))
        return false;
    categories.Reopen();
    categories.LocateKey(key);
    const bool confirmed = TEKategorieGUI(categories).OpenRecord(categories);
    TPlaces::Broadcast(CATEGORIESCHANGED); // it can save before it is left
    return confirmed;
}

/// In the tree of that kind: begins with those keys ticked, and gives the ones chosen.
static bool ChooseCategories(const QString &kind, QStringList &keys)
{
    std::unique_ptr<TClientDataSet> rows;
    TDataSource source;
    TFormDialog dialog("Zaznacz kategorie");
    dialog.setObjectName("EKategorieGUI");
    auto *const tree = new TJDBTreeView;
    const auto read = [&](const QVariant &current) {
        auto fresh =
            SqlWork->OpenClientDataSet({"SELECT GUID, ParentGUID, FIND_IN_SET(GUID, ?) > 0 AS Checked, "
                                        "IF(Nazwa IN ('', Symbol), Symbol, CONCAT(Symbol, ' - ', Nazwa)) AS Nazwa "
                                        "FROM kategorie_def WHERE Rodzaj_Kat = ? ORDER BY Path",
                                        keys.join(u','), kind});
        fresh->SetLogChanges(false);
        fresh->Locate("GUID", current);
        source.SetDataSet(fresh.get());
        rows = std::move(fresh);
        tree->expandAll();
    };
    const auto takeTicked = [&] {
        keys.clear();
        ReadEachRow(*rows, [&] {
            if ((*rows)["Checked"]->AsBoolean())
                keys += (*rows)["GUID"]->AsString();
        });
    };
    read(keys.value(0));
    tree->SetDataSource(&source);
    tree->SetFields("GUID", TShell_Tree_Nodes::Parent, {Field("Nazwa").Width(50)});
    tree->SetCheckField("Checked");
    tree->setMinimumSize(tree->fontMetrics().averageCharWidth() * 60, tree->fontMetrics().height() * 24);
    tree->expandAll();
    dialog.SetForm(Form{Control(tree)});
    dialog.AddButton("Wybierz", mrOk);
    dialog.AddButton("Anuluj", mrCancel);
    QPushButton *const edit = dialog.AddSideButton("&Edytuj kategorie", [&] {
        const QVariant current = rows->IsEmpty() ? QVariant() : (*rows)["GUID"]->Value();
        takeTicked();
        EditCategories(kind, current);
        read(current);
    });
    edit->setEnabled(CategoriesRight.Level() >= rlCreate);
    QObject::connect(new QShortcut(QKeySequence("Ctrl+E"), &dialog), &QShortcut::activated, edit, &QPushButton::click);
    if (dialog.exec() != mrOk)
        return false;
    takeTicked();
    return true;
}

bool ChooseCheckedCategories(const QString &kind, QString &keys)
{
    QStringList chosen = keys.split(u';', Qt::SkipEmptyParts);
    if (!ChooseCategories(kind, chosen))
        return false;
    keys.clear();
    for (const QString &key : chosen)
        keys += key + u';';
    return true;
}

QString GetCategoryPath(const QString &keys)
{
    return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Path ORDER BY Path SEPARATOR '; ') FROM kategorie_def "
                                    "WHERE FIND_IN_SET(GUID, ?)",
                                    QString(keys).replace(u';', u',')});
}
