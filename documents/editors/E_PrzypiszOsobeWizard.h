#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "framework/editors/TEWizardPersist.h"

/// Chooses whom of a contractor's people a document is for: a person, a group of them, or a member of a group.
class TEWyborOsoby : public TEWizardPersist
{
public:
    /// The key is empty when he has nobody.
    static bool Run(const QString &contractor, QString &chosen);

private:
    explicit TEWyborOsoby(const QString &contractor);
    ~TEWyborOsoby() override;

    QWidget *ListOf(TFlatCDSShell &people, const QString &whenEmpty);
    bool IsOnGroupWithMembers() const;
    void ReadMembers();

    TFlatCDSShell FPeople, FMembers;
};
