#pragma once

#include <QString>

/// A shell whose rows hold what belongs to one of them alone, beside its key: what has come of it, and the order, note,
/// delivery or piece that it stands for. No copy of a row takes that along.
class IOwnColumns
{
public:
    virtual ~IOwnColumns() = default;
    /// Names with ";" between; the SELECT may lack some.
    virtual QString OwnColumns() const = 0;
};
