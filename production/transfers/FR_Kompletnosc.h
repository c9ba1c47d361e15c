#pragma once

#include "production/technology/FR_WizardRows.h"

// The lists of the completeness control.

/// What each object of a sub-order passes on its way, in a band of columns for every department that has a part in it.
class TFRRealizacjaPrzekazow : public TFRWizardRows
{
public:
    TFRRealizacjaPrzekazow();
    void ReadCase(const QString &caseGUID);
};

/// Elements and, beside them, the details of the current one, as far as W-1 has made and handed them on.
class TFRKompletacja : public QWidget
{
    Q_OBJECT
public:
    TFRKompletacja();
    ~TFRKompletacja() override;
    /// Modes of pr_Kompletacja_GetView.
    void ReadCase(const QString &caseGUID, int mode);

    TFRWizardRows *const Elements, *const Details;
};

/// Details of a sub-order by what W-1 has done with them.
TFRWizardRows *NewDetailList(const QString &storedId, bool withElement);

/// Elements by departments and whether these have handed them on; asks which department, order or sub-order.
class TShellPrzekazyElem : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    enum TState { Done, NotDone, All };
    TShellPrzekazyElem();
    /// Proposes the sub-order.
    void Read(TState state, bool ask, const QString &caseGUID);

protected:
    TSqlText GetPreOpenSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override { return sql; } // the filters are arguments of the call

private:
    QString ValueOf(const QString &filter, const QString &otherwise) const;

    TState FState = Done;
};

/// A base, so that the rows outlive the grid that shows them.
struct TElementTransferRows
{
    TShellPrzekazyElem Rows;
};

class TFRPrzekazyElem : public TElementTransferRows, public TFRGridView
{
public:
    TFRPrzekazyElem();
};
