#pragma once

#include "TSqdbExecutorPresenter.h"
#include "framework/lists/TFDBChild.h"

class QTabWidget;
class TFRPivot10;

/// The result of a saved query: as a list with everything that lists can, and looked at across when the query says how.
class TFDBCSQDBExecute : public TFDBChild
{
    Q_OBJECT
public:
    TFDBCSQDBExecute(TSqdbExecutorPresenter &query, bool mayOpenOthers);

    /// Another saved query that the user wants to see instead.
    const QString &NextFile() const { return FNextFile; }

    void ExecutePresent(TGUIPresentType type) override;

protected:
    void InitView() override;
    void UpdateCaption() override;

private:
    void Rename(TGUIPresentType type, const QString &caption, const QString &hint, const QString &key);
    void ShowPivot();
    void OpenFile();
    void SaveFile();

    TSqdbExecutorPresenter &FQuery;
    QString FNextFile;
    QTabWidget *FPages = nullptr;
    TFRPivot10 *FPivot = nullptr;
};

/// Opens a saved query in a window of its own, from which others may be opened. Such files hold SQL: whoever has only
/// been offered this one stays with it.
void ExecuteQuerySetWindow(const QString &fileName, bool mayOpenOthers = false);
/// Asks for the file of one; false when none was chosen.
bool ChooseQuerySetFile(QString &fileName);
