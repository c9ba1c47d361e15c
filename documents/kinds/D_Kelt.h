#pragma once

#include <QObject>

#include "shell/start/TModule.h"

class TClientDataSet;

/// The types into which the company divides a kind of documents, for the dialogs of a new document and for printouts.
class TM_Kelt : public QObject
{
    Q_OBJECT
public:
    TM_Kelt();
    ~TM_Kelt() override;

    // Packets for a dataset of the caller's own; "nazwaopis" is the text to choose by.
    QByteArray GetKindsData();

    // Empty for a type that is unknown or disabled.
    QString GetKindTypeName(int kind, int type);
    QString GetKindTypeDescription(int kind, int type);

private:
    TClientDataSet &KindTypes();

    std::unique_ptr<TClientDataSet> FKindTypes;
};

extern TModule<TM_Kelt> M_Kelt;
