#pragma once

#include "VCard.h"
#include "shell/places/TDBPlaces.h"

/// The place of persons and their groups. A new person comes through the wizard, and has his card shown after it.
class TDBPlacesHR : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    /// Opens a person's card, beginning with what a visiting card says.
    bool ImportVCard(const TVCardRec &card, const QVariant &key, TOpenMode mode, const QVariant &extra = {});

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override;
    bool EditItem(TClientDataSetBrowseShell &record) override;

private:
    std::optional<TVCardRec> FImported;
    bool FAfterWizard = false;
};
