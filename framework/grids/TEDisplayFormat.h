#pragma once

#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

/// Ready-made display formats by kinds of values. Number formats can be put together from their parts; any can be
/// written by hand.
class TDisplayFormats : public TClientDataSet
{
public:
    TDisplayFormats();

    /// What the user may put together from places, thousands, texts before and behind.
    bool IsComposed() const;
    /// Sample values in the current row's format.
    QStringList Examples() const;

protected:
    void DoBeforePost() override;
    void DoOnCalcFields() override;

private:
    void Compose();

    bool FWrittenByHand = false;
};

/// "Edycja formatu danych": how the values of a column are to be shown.
class TEDisplayFormat : public TEOkCancelDlg
{
public:
    TEDisplayFormat();
    QString DisplayFormat() const { return FFormats[QStringLiteral("DisplayFormat")]->AsString(); }

private:
    void ShowKind();

    TClientDataSet FKinds;
    TDisplayFormats FFormats;
    TDataSource FKindSource, FFormatSource;
};

/// False, and the format as it was, when the user changed his mind.
bool EditDisplayFormat(QString &format);
