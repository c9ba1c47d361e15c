#pragma once

#include "framework/props/JClasses.h"

class TClientDataSet;

/// Translations kept as rows: context, from_lang, to_lang, fromstr, tostr and a GUID.
class TAppLanguagesDBPersist : public TAppLanguagesPersist
{
public:
    TDataSet *GetDataSet() override;

protected:
    /// The open rows, or null while there is no database; asked again until they are there.
    virtual TClientDataSet *LoadTranslations() = 0;

    bool HasTranslation(const QString &text, const QString &language, int kind) override;
    QString GetTranslation(const QString &text, const QString &language, int kind) override;
    void UpdateTranslation(const QString &text, const QString &language, int kind, const QString &translation) override;
    void InsertTranslation(const QString &text, const QString &language, int kind, const QString &translation) override;

private:
    void Save();

    TClientDataSet *FTranslations = nullptr;
};
