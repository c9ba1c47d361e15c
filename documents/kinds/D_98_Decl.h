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

    /// A copy of the kinds of these groups that are in use.
    void FillKindDataSet(TClientDataSet &rows, const TDocGroups &groups);
    /// All kinds, under the dataset's own filter.
    void CloneOperdoc(TClientDataSet &rows);

    /// Gives a saved record without a number one from the kind's own internal counter, as agreements get theirs. The
    /// server's row alone is written. The sequence number, or NotNumbered.
    int NumberField(TField *number, const TNumberedTable &table, int kind, int warehouse, bool take = true);

private:
    TClientDataSet &Operdoc();

    std::unique_ptr<TClientDataSet> FOperdoc;
    QMap<int, TDocKindRec> FKinds;
};

extern TModule<TD98_Decl> D98_Decl;

/// Whether the current row of "operdoc" is a kind in use of one of these groups.
bool IsOfferedKind(const TDataSet &kinds, const TDocGroups &groups);

/// What a list of documents is narrowed to.
struct TOpTypFiltr
{
    enum TMode { AllKinds, OfChosenGroups, OneKind };

    explicit TOpTypFiltr(const TDocGroups &allowed) : AllowedGroups(allowed), AllGroups(allowed) {}
    bool FilterRecord(const TDataSet &documents) const;

    TMode Mode = AllKinds;
    int Kind = -1;
    TDocGroups ChosenGroups;
    TDocGroups AllowedGroups; // those that the list may show now
    TDocGroups AllGroups;     // and those it began with
};

/// For the kinds that such a list offers; without a filter all pass.
bool OperdocFilterRecord(const TDataSet &kinds, const TOpTypFiltr *filter);
