#pragma once

#include <set>

#include "framework/data/TClientDataSetBrowseShell.h"

/// The events that the user sees and could link to another, by what he knows of them.
class TShellChoiceLinkComms : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellChoiceLinkComms(const QString &excluded, const std::set<int> &kinds);

    // What is left empty narrows nothing.
    bool ByDate = true;
    QDate From = QDate::currentDate().addYears(-2), To = QDate::currentDate();
    QString Contractor, Number, Words;

protected:
    TSqlText GetDefaultSQL() override;

private:
    const QString FExcluded;
    const std::set<int> FKinds;
};
