#pragma once

#include <memory>

#include "platform/forms/TFormDialog.h"

class TClientDataSet;
class TDProfile;
class TDataSource;
class TGridList;
class TProfileStored;

/// The stored profiles of one window as templates: the user's own, and those of others when he wants to see them. His
/// own can be renamed and deleted; somebody else's becomes his own when he takes it.
class TEProfile : public TFormDialog
{
public:
    TEProfile(const TDProfile &profiles, const TProfileStored &object, bool manage);
    ~TEProfile() override;

    /// The key of the user's profile chosen, or of the copy made for him; empty for none.
    QString Choose();

protected:
    bool CanAccept() override;

private:
    void Read(const QString &current = {});
    void ShowChangeable();
    void Rename();
    void Delete();
    QString TakeOver();

    const TDProfile &FProfiles;
    const TProfileStored &FObject;
    const bool FManage;
    std::unique_ptr<TClientDataSet> FRows;
    const std::unique_ptr<TDataSource> FSource;
    TGridList *const FGrid;
    QAction *const FRename, *const FDelete;
    bool FAll = false;
    QString FChosenIdn;
};
