#include "C_TreeNodes.h"

#include "framework/data/SqlWork.h"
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

[[noreturn]] static void RaiseCircle()
{
    throw EError("Pozycja nie może podlegać sama sobie ani swojej podpozycji.");
}

void TShell_Tree_Nodes::CheckCircle()
{
    const QVariant key = KeyValue();
    QSet<QString> seen;
    for (QVariant above = FieldByName(Parent)->Value(); !above.toString().isEmpty() && !seen.contains(above.toString());
         above = GetDataSet()->Lookup(KeyFieldName, above, Parent)) {
        if (above == key)
            RaiseCircle();
        seen += above.toString();
    }
}

bool TShell_Tree_Nodes::HasChildren(const QVariant &key) const
{
    return GetDataSet()->Lookup(Parent, key, KeyFieldName).isValid();
}

/// What others have moved since the tree was read counts too: nodes in a circle would be seen by nobody.
void TShell_Tree_Nodes::ApplyRecord()
{
    TShlSlownik::ApplyRecord();
    const TSqlText table = TSqlText::Name(GetMainTableName()), key = TSqlText::Name(KeyFieldName);
    for (const QVariant &node : ChangedKeys().Modified)
        if (SqlWork->GetIntegerValue("WITH RECURSIVE above (node) AS (SELECT ParentGUID FROM " + table + " WHERE " +
                                     key + TSqlText(" = ? UNION SELECT t.ParentGUID FROM ", node) + table +
                                     " t JOIN above a ON t." + key +
                                     TSqlText(" = a.node) SELECT COUNT(*) FROM above WHERE node = ?", node)) > 0)
            RaiseCircle();
}

QString TShell_Tree_Nodes::WhyNotDelete(const QVariant &key) const
{
    return HasChildren(key) ? "Pozycja ta ma własne podpozycje i nie można jej usunąć!" : QString();
}

void TShell_Tree_Nodes::CheckDelete(const QVariant &key) const
{
    if (const QString reason = WhyNotDelete(key); !reason.isEmpty())
        throw EError(reason);
}

void TShell_Tree_Nodes::BeforeDeleteHook()
{
    CheckDelete(KeyValue());
    TShlSlownik::BeforeDeleteHook();
}

bool TShell_Tree_Nodes::CanMarkDeleted(const QVariant &key, bool deleted)
{
    if (deleted)
        CheckDelete(key);
    return TShlSlownik::CanMarkDeleted(key, deleted);
}
