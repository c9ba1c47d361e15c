#pragma once

#include <QObject>

#include "shell/start/TModule.h"

class TClientDataSet;

/// The types into which the company divides a kind of documents.
class TM_Kelt : public QObject
{
    Q_OBJECT
public:
    TM_Kelt();
    ~TM_Kelt() override;

    /// Empty for a type that is unknown or disabled.
    QString GetKindTypeDescription(int kind, int type);
    /// All in use, by kind and type.
    TClientDataSet &KindTypes();

private:
    std::unique_ptr<TClientDataSet> FKindTypes;
};

extern TModule<TM_Kelt> M_Kelt;
