#pragma once

#include <QMap>
#include <QObject>

#include "C_DocKinds.h"
#include "documents/numbering/D_NumDok.h"
#include "shell/start/TModule.h"

class TClientDataSet;

/// The kinds of documents as the company has set them. They are read when first needed; later changes take effect at
/// the next start.
class TD98_Decl : public QObject
{
    Q_OBJECT
public:
    TD98_Decl();
    ~TD98_Decl() override;

    const QMap<int, TDocKindRec> &Kinds();
    /// The order in which the positions of a group's documents are numbered.
    TPositionOrder SortMode(TDocGroup group) const;

    /// Gives a saved record without a number one from the kind's own internal counter, as agreements get theirs. The
    /// server's row alone is written. The sequence number, or NotNumbered.
    int NumberField(TField *number, const TNumberedTable &table, int kind, int warehouse, bool take = true);

private:
    TClientDataSet &Operdoc();

    std::unique_ptr<TClientDataSet> FOperdoc;
    QMap<int, TDocKindRec> FKinds;
};

extern TModule<TD98_Decl> D98_Decl;
