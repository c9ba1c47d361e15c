#pragma once

#include <QMap>
#include <QObject>

#include "C_DocKinds.h"
#include "shell/start/TModule.h"

class TClientDataSet;
class TField;

/// The kinds of documents as the company has set them. They are read when first needed; later changes take effect at
/// the next start.
class TD98_Decl : public QObject
{
    Q_OBJECT
public:
    TD98_Decl();
    ~TD98_Decl() override;

    const QMap<int, TDocKindRec> &Kinds();

    /// Gives a saved record without a number one by the kind's internal mask, as agreements get theirs. The server's
    /// row alone is written.
    void NumberField(const TField &number, const QString &table, int kind);

private:
    TClientDataSet &Operdoc();

    std::unique_ptr<TClientDataSet> FOperdoc;
    QMap<int, TDocKindRec> FKinds;
};

extern TModule<TD98_Decl> D98_Decl;
