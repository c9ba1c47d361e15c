#include "C_TreeNodes.h"

#include "framework/data/TJClientDataSet.h"
#include "platform/data/EError.h"

TShell_Tree_Nodes::TShell_Tree_Nodes(const TDictionary &dictionary, const QString &copiedFields, QObject *owner)
    : TShlSlownik(dictionary, owner)
{
    Tree().IDField = KeyFieldName;
    Tree().ParentIDField = Parent;
    Tree().ID_is_AutoUniqueString = true;
    Tree().CopyingFields = copiedFields;
}

TDBTreeController &TShell_Tree_Nodes::Tree()
{
    return static_cast<TJClientDataSet *>(GetDataSet())->TreeController;
}

/// The key has been given by then.
void TShell_Tree_Nodes::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    for (const auto &[name, mark] : {std::pair("Symbol", "(nowy)"), std::pair("Nazwa", "?")}) {
        TField *const field = FieldByName(name);
        field->SetValue(field->AsString().left(field->Size() - int(qstrlen(mark))) + mark);
    }
}

void TShell_Tree_Nodes::BeforePostHook()
{
    TShlSlownik::BeforePostHook();
    if (FieldByName("Nazwa")->AsString().trimmed().isEmpty())
        FieldByName("Nazwa")->SetValue(FieldByName("Symbol")->Value());
    CheckCircle();
}

void TShell_Tree_Nodes::CheckCircle()
{
    const QVariant key = KeyValue();
    QSet<QString> seen;
    for (QVariant above = FieldByName(Parent)->Value(); !above.toString().isEmpty() && !seen.contains(above.toString());
         above = GetDataSet()->Lookup(KeyFieldName, above, Parent)) {
        if (above == key)
            throw EError(QStringLiteral("Pozycja nie może podlegać sama sobie ani swojej podpozycji."));
        seen += above.toString();
    }
}

bool TShell_Tree_Nodes::HasChildren(const QVariant &key) const
{
    return GetDataSet()->Lookup(Parent, key, KeyFieldName).isValid();
}

void TShell_Tree_Nodes::CheckNoChildren(const QVariant &key) const
{
    if (HasChildren(key))
        throw EError(QStringLiteral("Pozycja ta ma własne podpozycje i nie można jej usunąć!"));
}

void TShell_Tree_Nodes::BeforeDeleteHook()
{
    CheckNoChildren(KeyValue());
    TShlSlownik::BeforeDeleteHook();
}

bool TShell_Tree_Nodes::CanMarkDeleted(const QVariant &key, bool deleted)
{
    if (deleted)
        CheckNoChildren(key);
    return TShlSlownik::CanMarkDeleted(key, deleted);
}
