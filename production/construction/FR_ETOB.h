#pragma once

#include <memory>

#include "platform/data/TDataSource.h"
#include "platform/forms/Form.h"

class TClientDataSet;
class TFormView;
class TFRTOBEdit;

/// The properties of the object that a designer works on, as a part of his editor's form: pages for a detail, and
/// others for everything else.
class TFRETOB : public QObject
{
    Q_OBJECT

public:
    explicit TFRETOB(TFRTOBEdit &lists);
    ~TFRETOB() override;

    TFormElement Describe();
    // In the form that was made of it
    /// Shows what the current object's kind has.
    void ApplyKind(TFormView &form);
    /// Leads to its first field.
    void Edit(TFormView &form);

    void ChooseAssortment();

    // What the editor does for its buttons
    std::function<void()> SetGoodsSymbol, ComputeAggregates;

private:
    int DefObj() const;
    std::function<bool()> Is(int kind) const;
    TFormElement OfDetail(const TFormElement &part);
    TFormElement OfOthers(const TFormElement &part);
    TFormElement Allowances();
    TFormElement DetailProperties();
    TFormElement ObjectProperties();
    TFormElement Parameter(const QString &name, const QString &caption, TClientDataSet &values);
    TFormElement UnitMass(const QString &field, const QString &caption);
    TFormElement Stage();
    void OpenParamsAB();
    void AskUnitMass(const QString &field);

    TFRTOBEdit &FLists;
    TDataSource DS_Detal, DS_Others;
    const std::unique_ptr<TClientDataSet> FParamsA, FParamsB;
    QString FAssortment; // whose parameters they are
    bool FBySymbol = false;
};

/// Coats of paint of an element, or of a whole object, whose number an element takes unless it has its own.
TFormElement LayersOfElement();
TFormElement LayersOfWhole();
