#include "TTranslateEditorForm.h"

#include <QVariantList>

#include "framework/props/JClasses.h"
#include "framework/props/Values.h"

static TChoices Languages()
{
    TChoices languages;
    TDataSet *const rows = AppLanguages->GetLanguages();
    for (int row = 0; rows && row < rows->RecordCount(); ++row)
        languages +=
            {rows->ValueAt(row, rows->FieldByName("lang_id")), rows->DisplayTextAt(row, rows->FieldByName("name")), {}};
    return languages;
}

/// One text; a translation that is there already is changed.
static bool TranslateOne(TClientDataSet &translations, const QString &text)
{
    QString phrase = text, translation, context;
    const TChoices languages = Languages();
    QString language = languages.isEmpty() ? QString() : languages.first().Value.toString();
    const auto find = [&] {
        return translations.Locate("to_lang;context;fromstr", QVariantList{language, context, phrase},
                                   loCaseInsensitive);
    };
    const auto fill = [&] { translation = find() ? translations["tostr"]->AsString() : QString(); };
    fill();
    TFormDialog dialog(QStringLiteral("Tłumaczenie ..."));
    dialog.SetForm(Form{
        Input(phrase, "Wyrażenie...").Wide().Width(40).Required().OnChange(fill),
        Input(language, "Tłumacz na język...").Choices(languages).Required().OnChange(fill),
        Input(context, "Kontekst").Width(20).OnChange(fill),
        Input(translation, "Tłumaczenie...").Wide().Width(40).Required(),
    });
    dialog.AddButton("Tłumacz", mrOk);
    dialog.AddButton("Anuluj", mrCancel);
    if (dialog.exec() != mrOk)
        return false;
    if (find()) {
        translations.Edit();
    } else {
        translations.Append();
        translations.SetFieldValues("GUID;context;from_lang;to_lang;fromstr",
                                    QVariantList{NewGUIDString(), context, "pl", language, phrase});
    }
    translations["tostr"]->SetValue(translation);
    translations.Post();
    return true;
}

TTranslateEditorForm::TTranslateEditorForm(TClientDataSet &translations, bool keysFirst)
    : TEOkCancelDlg(QStringLiteral("Tłumaczenie ...")), FAll(translations), FPage(keysFirst)
{
    setObjectName(QStringLiteral("TranslateEditorForm"));
    const TChoices languages = Languages();
    const QString other = languages.isEmpty() ? QString() : languages.first().Value.toString();
    Share(FTranslations, QStringLiteral("from_lang = 'pl' AND to_lang <> 'pl'"), other);
    Share(FKeyWords, QStringLiteral("from_lang = 'pl' AND to_lang = 'pl'"), QStringLiteral("pl"));
    const auto add = [](TRows &rows) { return Button("Dodaj...", [&rows] { rows.DataSet.Append(); }); };
    SetForm(Pages{
        Page("Tłumaczenia",
             Grid(&FTranslations.Source,
                  {Field("fromstr", "Wyrażenie do tłumaczenia").Width(34),
                   Field("to_lang", "na język ...").Choices(languages).Width(12),
                   Field("context", "kontekst").Width(12), Field("tostr", "...tłumaczenie").Width(34)})
                 .Lines(14),
             add(FTranslations)),
        Page("Słowa kluczowe",
             Grid(&FKeyWords.Source,
                  {Field("fromstr", "Szukane wyrażenie (klucz)").Width(34), Field("context", "kontekst").Width(12),
                   Field("tostr", "...wartość klucza").Width(34)})
                 .Lines(14),
             add(FKeyWords),
             Button("Tłumacz wartość klucza",
                    [this] {
                        FKeyWords.DataSet.CheckBrowseMode();
                        if (!FKeyWords.DataSet.IsEmpty())
                            TranslateOne(FAll, FKeyWords.DataSet["tostr"]->AsString());
                    })),
    }
                .Current(FPage));
}

void TTranslateEditorForm::Share(TRows &rows, const QString &filter, const QString &targetLanguage)
{
    rows.DataSet.CloneCursor(&FAll, true);
    rows.DataSet.SetFilter(filter);
    rows.DataSet.SetFiltered(true);
    rows.DataSet.SetIndexFieldNames(QStringLiteral("fromstr"));
    connect(&rows.DataSet, &TDataSet::NewRecord, this, [targetLanguage](TDataSet *row) {
        row->SetFieldValues("GUID;from_lang;to_lang", QVariantList{NewGUIDString(), "pl", targetLanguage});
    });
}

bool TTranslateEditorForm::CanAccept()
{
    FTranslations.DataSet.CheckBrowseMode();
    FKeyWords.DataSet.CheckBrowseMode();
    if (FAll.Provider())
        FAll.ApplyUpdates();
    return true;
}

bool EditTranslations(const QString &mode, const QString &text)
{
    auto *const translations = qobject_cast<TClientDataSet *>(AppLanguages->GetDataSet());
    if (!translations)
        return false;
    if (mode == u"New") {
        const bool isDone = TranslateOne(*translations, text);
        if (isDone && translations->Provider())
            translations->ApplyUpdates();
        return isDone;
    }
    TTranslateEditorForm dialog(*translations, mode == u"Keys");
    if (dialog.Execute())
        return true;
    if (translations->Provider())
        translations->CancelUpdates();
    return false;
}
