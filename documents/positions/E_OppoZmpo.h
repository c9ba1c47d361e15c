#pragma once

#include "E_Positions.h"
#include "G_ManyPositions.h"

/// The window in which the positions of a document or an order are typed. It only sets fields: the document works out
/// what follows from them, and the editor of its header saves it.
class TEOppoZmpo : public TEPositions
{
    Q_OBJECT
public:
    /// The columns are names with ";" between.
    TEOppoZmpo(TINgPoCOM &document, const QString &columns);

    /// Since the window was opened.
    bool HasChanges() const override;
    /// Takes back just those changes.
    void CancelUpdates() override;

protected:
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void SetUpGrid() override;
    void DeletePosition() override;
    void DeleteZeroPositions() override;
    void CheckDeficit() override;
    int CountForgottenPositions() const override;

private:
    void AddDocumentCommands();
    void AddManyCommands();
    /// Commands about orders, and about who has ordered.
    void AddOrderersCommands();
    void ChooseContractor();
    void OnServer(const std::function<void()> &work);
    void MergePositions();
    void GroupPositions();

    TINgPoCOM &FDocument;
    TGUI_ManyPositions FMany;
    qint64 FOpenedAt = 0;
};

/// Until the user returns to the header.
void ShowOppoZmpo(TINgPoCOM &document, const QString &columns);
