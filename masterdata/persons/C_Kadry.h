#pragma once

#include "framework/data/TDBAppShellModify.h"

// What is kept about an employee beside his card. Both are details of a shell that stands on the person, and are
// saved with it.

/// A row for each measure of the body that the company asks for, with his value if he has one.
class TShellAntropometryczne : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellAntropometryczne(TDBAppShellModify *person);

protected:
    TSqlText GetDefaultSQL() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;
};

/// For printouts: three measures in a line, in columns.
QString AnthropometricSummary(const QString &personKey);

/// The leaves that he plans.
class TShellEPlanUrlopow : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellEPlanUrlopow(TDBAppShellModify *person);

protected:
    void AfterOpenHook() override;

private:
    void DatesChanged();
};

/// One of the two who stand in for him plans a leave in these days.
bool LeaveOverlapsSubstitutes(const QString &employeeKey, QDate from, QDate to);
