#include "TAppLanguagesDBPersist.h"

#include <QVariantList>

#include "framework/props/Values.h"
#include "platform/data/TClientDataSet.h"

TDataSet *TAppLanguagesDBPersist::GetDataSet()
{
    if (!FTranslations)
        FTranslations = LoadTranslations();
    return FTranslations;
}

/// As the rows hold texts.
static QString Stored(QString text)
{
    return text.replace(u'\'', u'`');
}

/// Goes to its row; one that differs only in capitals will do.
bool TAppLanguagesDBPersist::HasTranslation(const QString &text, const QString &language, int kind)
{
    if (!GetDataSet())
        return false;
    QStringList contexts{QString::number(kind)};
    if (kind == 0)
        contexts += QString(); // the general one has two names
    for (const TLocateOptions options : {TLocateOptions(), TLocateOptions(loCaseInsensitive)})
        for (const QString &context : std::as_const(contexts))
            if (FTranslations->Locate(QStringLiteral("to_lang;context;fromstr"),
                                      QVariantList{language, context, Stored(text)}, options))
                return true;
    return false;
}

QString TAppLanguagesDBPersist::GetTranslation(const QString &, const QString &, int)
{
    return FTranslations->FieldByName(QStringLiteral("tostr"))->AsString();
}

void TAppLanguagesDBPersist::UpdateTranslation(const QString &, const QString &, int, const QString &translation)
{
    FTranslations->Edit();
    FTranslations->FieldByName(QStringLiteral("tostr"))->SetValue(translation);
    Save();
}

void TAppLanguagesDBPersist::InsertTranslation(const QString &text, const QString &language, int kind,
                                               const QString &translation)
{
    if (!GetDataSet())
        return;
    FTranslations->Append();
    FTranslations->SetFieldValues(
        QStringLiteral("GUID;context;from_lang;to_lang;fromstr;tostr"),
        QVariantList{NewGUIDString(), QString::number(kind), SourceLanguage, language, Stored(text), translation});
    Save();
}

void TAppLanguagesDBPersist::Save()
{
    FTranslations->Post();
    if (FTranslations->Provider())
        FTranslations->ApplyUpdates();
}
