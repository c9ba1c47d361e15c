#pragma once

#include <QWidget>

class QListWidget;
class TPersistentDataSetBrowseShell;

/// The slide "Widoki filtrowane...": the filters that the user has saved under a name, one double click away.
class TFLP_Filters : public QWidget
{
    Q_OBJECT
public:
    explicit TFLP_Filters(TPersistentDataSetBrowseShell &shell, QWidget *owner = nullptr);

    /// Reads the names again.
    void Refresh();

protected:
    void showEvent(QShowEvent *event) override;

private:
    /// The list is read with the filters chosen; the user may change them first.
    void Apply(bool edit);

    TPersistentDataSetBrowseShell &FShell;
    QListWidget *FViews;
};
