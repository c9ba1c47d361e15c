#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What stands in the user's calendar between two days, by his own links or those of his groups; also what began before
/// or ends after them. It follows what is saved anywhere in the program.
class TShellTerminy : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTerminy();

    // In force from the next opening
    QDate From = QDate::currentDate(), To = QDate::currentDate();

protected:
    TSqlText GetDefaultSQL() override;
    void CalcFieldsHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// How many events stand there on each day that has any.
QHash<QDate, int> CountTerms(QDate from, QDate to);
