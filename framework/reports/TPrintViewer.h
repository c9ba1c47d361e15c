#pragma once

#include <QDialog>

#include <functional>
#include <memory>

class QComboBox;
class QLabel;
class QLineEdit;
class QToolBar;
class TPreparedPages;
class TReport;
class TReportPreview;

/// A printout on the screen: to be read, searched, printed and saved. Shows the first page while the others are made.
class TPrintViewer : public QDialog
{
public:
    explicit TPrintViewer(const QString &printer = {});

    /// Fills the report and shows it until the user has seen enough. False when there was nothing to show; errors of
    /// the filling are raised here.
    bool Show(TReport &report, const std::function<void()> &fill);
    /// Shows pages that are there already.
    bool Show(const std::shared_ptr<TPreparedPages> &pages);
    /// How often it was printed from here.
    int PrintedCount() const { return FPrinted; }
    /// What it was saved in from here.
    const QStringList &Files() const { return FFiles; }

    void reject() override;

private:
    void AddActions();
    QAction *Add(const QString &text, const char *icon, const QKeySequence &key, void (TPrintViewer::*action)());
    void AddZoom();
    void AddSearch();
    void ShowPage();
    void Ready();
    void ShowObject(const QString &object, const QString &text);

    void Print();
    void Save();
    void SavePictures();
    void NextPage();
    void PreviousPage();
    void Enlarge();
    void Reduce();
    QString FileNameFor(const QString &ending) const;

    const QString FPrinter;
    QToolBar *FBar;
    TReportPreview *FPreview;
    QComboBox *FZoom;
    QLineEdit *FSought;
    QLabel *FPage;
    QList<QAction *> FWhenReady;
    int FPrinted = 0;
    QStringList FFiles;
};
