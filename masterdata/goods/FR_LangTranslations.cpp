#include "FR_LangTranslations.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"

TShellLangTranslations::TShellLangTranslations(const QString &objectName, const QString &objectKey)
    : FObjectName(objectName), FObjectKey(objectKey)
{
    SetupShell(kmList, "T", "GUID");
    Permissions |= spDelete;
    DefaultSQL = {"SELECT T.GUID, T.context, T.from_lang, T.fromstr, T.object_key, T.object_name, T.to_lang, T.tostr, "
                  "L.name FROM lang_translations T JOIN languages L ON L.lang_id = T.to_lang "
                  "WHERE T.object_name = ? AND T.object_key = ? ORDER BY L.name",
                  objectName, objectKey};
    FieldDefs() = {Col("name", "Język", 14), Col("tostr", "Tłumaczenie", 70)};
}

void TShellLangTranslations::AddLanguage(const QString &id, const QString &name)
{
    PostIfEditing();
    if (Locate("to_lang", id))
        throw EError(QString("Powtórzone tłumaczenie dla języka: \"%1\"").arg(name));
    Append();
    GetDataSet()->SetFieldValues(
        "GUID;from_lang;to_lang;name;object_name;object_key;fromstr;context",
        QVariantList{NewKeyValue(), "pl", id, name, FObjectName, FObjectKey, FObjectKey, FObjectKey});
    Post();
}

namespace {

class TLangTranslationsModalForm : public TEOkCancelDlg
{
public:
    explicit TLangTranslationsModalForm(TShellLangTranslations &rows) : TEOkCancelDlg("Tłumaczenie"), FRows(rows)
    {
        const auto changed = [this] { return FRows.IsEditing() || FRows.GetChangeCount() > 0; };
        const auto hasRows = [this] { return FRows.HasRecords(); };
        SetForm(Form{Grid(rows.DS()).ReadOnly().Lines(6), Field("tostr", "&Tłumaczenie:").Wide().Enabled(hasRows),
                     Row{Button("Dodaj", [this] { Add(); }), Button("Usuń", [this] { Delete(); }).Enabled(hasRows),
                         Button("Zastosuj", [this] { CanAccept(); }).Enabled(changed),
                         Button("Anuluj zmiany", [this] { FRows.CancelIfEditing(), FRows.CancelChanges(); })
                             .Enabled(changed)}},
                ValuesOf(rows.DS()));
        OnKey("Ctrl+N", [this] { Add(); });
        OnKey("Ctrl+D", [this] { Delete(); });
        OnKey("Ctrl+F9", [this] { CanAccept(); });
    }

private:
    void OnKey(const char *key, const std::function<void()> &action)
    {
        addAction(QString(), QKeySequence(key), this, [this, action] {
            TApplication::Safely(action);
            View()->Refresh();
        });
    }

    void Add()
    {
        if (!View()->TakeOver())
            return;
        QStringList ids, names;
        const auto languages =
            SqlWork->OpenClientDataSet("SELECT lang_id, name FROM languages WHERE active <> 0 ORDER BY name");
        for (; !languages->Eof(); languages->Next()) {
            ids += languages->FieldByName("lang_id")->AsString();
            names += languages->FieldByName("name")->AsString();
        }
        const int chosen = DBScreenApp->ChooseRadio("Wybór języka", names);
        if (chosen < 0 || chosen >= ids.size())
            return;
        FRows.AddLanguage(ids[chosen], names[chosen]);
        View()->Refresh();
        View()->GoTo("tostr");
    }

    void Delete()
    {
        if (FRows.HasRecords() && View()->TakeOver() && FRows.ConfirmDelete("Czy usunąć tą pozycję?"))
            FRows.ApplyChanges();
    }

    bool CanAccept() override
    {
        if (!View()->TakeOver())
            return false;
        FRows.PostIfEditing();
        return FRows.ApplyChanges();
    }

    TShellLangTranslations &FRows;
};

} // namespace

bool EditObjectTranslations(const QString &objectName, const QString &objectKey)
{
    TShellLangTranslations rows(objectName, objectKey);
    rows.Reopen();
    return TLangTranslationsModalForm(rows).Execute();
}
