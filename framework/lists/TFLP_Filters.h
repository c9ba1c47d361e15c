#pragma once

#include <QWidget>

class QListWidget;
class TFGridList;
class TPersistentDataSetBrowseShell;

/// The slide "Widoki filtrowane...": the views of a list that the user has saved under a name, one double click away.
/// Each is what the list was filtered by and how it was arranged: its columns, order and groups.
class TFLP_Filters : public QWidget
{
    Q_OBJECT
public:
    TFLP_Filters(TPersistentDataSetBrowseShell &shell, TFGridList &list, QWidget *owner = nullptr);

    /// Reads the names again.
    void Refresh();
    /// What the list shows now, under a name that the user gives it.
    void SaveAs();

protected:
    void showEvent(QShowEvent *event) override;

private:
    /// The list is read with the filters chosen; the user may change them first.
    void Apply(bool edit);

    TPersistentDataSetBrowseShell &FShell;
    TFGridList &FList;
    QListWidget *FViews;
};
