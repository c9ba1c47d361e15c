#pragma once

#include "documents/editors/FR_EditNgKontrah.h"
#include "framework/editors/TEData.h"

class TINgPoCOMKwota;

/// The editor of a document that is only an amount, with what it is settled against.
class TEKwota : public TEData
{
    Q_OBJECT
public:
    /// The document is open.
    TEKwota(const QString &name, int place, TINgPoCOMKwota &document);
    ~TEKwota() override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &, TEditMode) override {}
    void UpdateCaption() override;
    void AfterFormShow() override;

    /// What else such a document has, beside its amount and its contractor.
    virtual TFormElement Particulars() = 0;
    virtual bool HasContractor() const { return true; }

    TINgPoCOMKwota &Document;
    TFEditNgKontrah Party;

private:
    QString HeadText() const;
    QString SettledText() const;
    /// What is left to settle; below 0 when it is worth less than is settled.
    TDecimal Open() const;
    void Settle();
};
