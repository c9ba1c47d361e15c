#pragma once

#include "framework/editors/TEData.h"

class TShellEHR;

/// The card of a person. A vCard dropped on it is imported.
class TEHR : public TEData
{
    Q_OBJECT
public:
    explicit TEHR(TShellEHR &record);

    void ImportVCard(const QString &fileName);
    void ExportVCard(const QString &fileName);

protected:
    void Describe(TEditorPages &pages) override;
    void UpdateCaption() override;
    /// Groups stand in the same list.
    bool CanShow(const TDataSet &list, int place) const override;

private:
    TFormElement AdditionalPage(bool personal);

    TShellEHR &FRecord;
    QString FFileName = "nowy.vcf";
};
