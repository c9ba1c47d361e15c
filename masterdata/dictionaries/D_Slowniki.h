#pragma once

#include "C_Magazyny.h"
#include "shell/start/TModule.h"

/// What others ask of dictionaries.
class TDSlowniki : public QObject
{
    Q_OBJECT
public:
    TDSlowniki();

    // Dictionaries of which others ask more than their rows
    TShlMagazyny ShlMagazyny;
    TShlKasy ShlKasy;

    // Questions about single rows
    /// Whether documents in that status of "OperStatus", "zamwstatus" or "ZmZPStatus" may still be changed.
    bool IsStatusEditable(const QString &statuses, const QVariant &status);
    /// The brands of a good, with ";" between them; false when the user changed his mind.
    bool ChooseBrands(QString &brands);

    // What the tax file knows documents by: "value", its "DisplayValue", and "checked" for a mark
    /// The groups of goods and services.
    static std::unique_ptr<TClientDataSet> OpenJPKGTU();
    /// The marks that documents of a group may carry; all with -1.
    static std::unique_ptr<TClientDataSet> OpenJPKFlags(int group);
};

extern TModule<TDSlowniki> DSlowniki;
