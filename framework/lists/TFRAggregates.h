#pragma once

#include <QTimer>
#include <QWidget>

#include "framework/data/TAggCollection.h"
#include "platform/data/TDataSource.h"

class QLabel;
class QTableWidget;
class TClientDataSetBrowseShell;

/// The sums of a list: of all its rows, and of those that are checked. They follow the list while people go on working
/// in it, and rows can be checked from here.
class TFRAggregates : public QWidget, private TDataLink
{
    Q_OBJECT
public:
    explicit TFRAggregates(TClientDataSetBrowseShell &shell, QWidget *owner = nullptr);
    ~TFRAggregates() override;

    /// A line for each sum: "Wartość - suma: 1 200,00 | zazn.: 300,00".
    QString AllText() const;

private:
    void DataSetChanged() override { FLater.start(); }
    void ActiveChanged() override { FLater.start(); }
    void LayoutChanged() override { FLater.start(); }
    void DataSetScrolled(int) override {}
    void Notified(int) override { FLater.start(); }

    void AddCommands();
    void ReadLinks();
    void ReadHidden();
    void ShowSums();
    QString RowText(int row) const;

    TClientDataSetBrowseShell &FShell;
    TDataSource FSource;
    TAggCollection FSums;
    QTableWidget *FTable;
    QLabel *FCounts;
    QTimer FLater;
    bool FShowHidden = false, FSortByNames = false;
};

/// In a window of its own that stays above the list's. It belongs to that window.
QWidget *ShowSumsWindow(TClientDataSetBrowseShell *shell, QWidget *window);
