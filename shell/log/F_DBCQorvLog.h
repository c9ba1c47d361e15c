#pragma once

#include "framework/lists/TFDBChild.h"

/// The activity log, with what was changed in a record.
class TFDBCQorvLog : public TFDBChild
{
    Q_OBJECT
public:
    TFDBCQorvLog();

protected:
    void InitView() override;

private:
    bool IsEntryOfChanges() const;
    void ShowChanges();
};

/// What was done with one record of a place; everything without a key.
void ShowLog(int place, const QString &guid);
