#pragma once

#include "R_STZTMGStatements.h"

/// Notes that correct what others have written: one for each contractor, about all of his documents that are checked in
/// a list.
class TRCorrectionNotes : public TRSTZTMGStatements
{
public:
    /// Asks for the texts. False when a note is missing in the end.
    bool Print(TPersistentDataSetBrowseShell *documents, const TPrintParams &params, TPresentMode mode);

protected:
    bool OpenPresentData() override;
    TMail NewMail() override;

private:
    QVariantList FDocuments;
};
