#pragma once

#include "C_Kadry.h"
#include "masterdata/contacts/C_PimAdr.h"

/// A person as his card edits him, with what belongs to him. A new one is for the contractor whose key is the Context.
/// For a user who may not see personal data the record has no such fields.
class TShellEHR : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEHR();

    /// The company's settings say how surnames are written.
    static bool SurnamesInCapitals();

    TShellEPimExt Kontakty{this, "osobaGUID"};
    // Null without the right to personal data
    TShellAntropometryczne *Measures = nullptr;
    TShellEPlanUrlopow *Leaves = nullptr;

protected:
    TSqlText GetDefaultSQL() override;
    void AfterOpenHook() override;
    void NewRecordHook() override;
    void CalcFieldsHook() override;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    void DefinePersonalFields();
    bool IsChanged(const char *field) const;
    void SetZipCode(const QString &prefix, QString text);
    void FindVoivodeship(const QString &prefix);
    void RebuildAddresses();
    void PeselChanged();
    void BirthDateChanged();
    bool IsPeselBegunOnly() const;
    void CheckNickname() const;
    bool CheckPESELField() const;
    bool IsPESELFree() const;
    bool WantsContactsMoved() const;

    const bool FPersonal;
    bool FMovesContacts = false;
};
