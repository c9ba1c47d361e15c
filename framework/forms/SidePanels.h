#pragma once

#include <QWidget>

class QAction;
class QBoxLayout;
class QButtonGroup;
class QLabel;
class QSplitter;
class QStackedWidget;
class QTabWidget;
class QVBoxLayout;

/// The panel on the left of a window: one slide at a time, switched by the buttons at its bottom.
class TSlideCollection : public QWidget
{
public:
    explicit TSlideCollection(QWidget *owner = nullptr);

    /// The first one is in front until another is activated.
    void AddSlide(QWidget *slide, const QString &caption);
    void ActivateSlide(const QString &caption);
    bool IsEmpty() const;

    /// As wide as a short sentence, whatever its slides would like.
    QSize sizeHint() const override;

private:
    QStackedWidget *FSlides;
    QButtonGroup *FButtons;
    QBoxLayout *FColumn;
};

/// A slide of sections with a heading, each in sight once there is something in it.
class TSectionsSlide : public QWidget
{
public:
    explicit TSectionsSlide(QWidget *owner = nullptr);

    void SetTitle(const QIcon &icon, const QString &text);

protected:
    QBoxLayout *AddSection(const QString &caption);
    /// Commands to click.
    static void AddButtons(QBoxLayout *section, const QList<QAction *> &actions);
    static void AddContent(QBoxLayout *section, QWidget *content);

private:
    QLabel *FIcon, *FTitle;
    QVBoxLayout *FColumn;
};

/// The slide "Zadania i szczegóły": what the list is, and its main commands.
class TFLP_Default : public TSectionsSlide
{
public:
    void AddTaskButtons(const QList<QAction *> &actions) { AddButtons(FTasks, actions); }
    void AddExtraButtons(const QList<QAction *> &actions) { AddButtons(FExtras, actions); }
    /// Data of the current record or whatever else belongs there.
    void AddDetail(QWidget *detail) { AddContent(FDetails, detail); }

private:
    QBoxLayout *const FTasks = AddSection("Zadania...");
    QBoxLayout *const FDetails = AddSection("Szczegóły");
    QBoxLayout *const FExtras = AddSection("Dodatkowe");
};

/// The slide "Zestawienia": what can be worked out from the list's records.
class TFLP_Zestawienia : public TSectionsSlide
{
public:
    void AddStatementButtons(const QList<QAction *> &actions) { AddButtons(FStatements, actions); }

private:
    QBoxLayout *const FStatements = AddSection("Zestawienia");
};

/// The panel beside a list with what belongs to its current record. Parts stand side by side or in tabs, and the panel
/// at any edge of the list, as the user likes it.
class TFRDP : public QWidget
{
    Q_OBJECT
public:
    explicit TFRDP(QWidget *owner = nullptr);

    void AddPanel(QWidget *panel, const QString &caption);
    bool IsEmpty() const { return FPanels.isEmpty(); }

    enum TPresentMode { SideBySide, InTabs };
    TPresentMode PresentMode() const { return FMode; }
    void SetPresentMode(TPresentMode mode);
    /// The edge where the panel stands in a splitter with the list.
    Qt::Edge DockedAt() const { return FEdge; }
    void DockAt(Qt::Edge edge);

protected:
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    struct TPanel
    {
        QWidget *Panel, *Frame;
        QString Caption;
    };

    void TakeAllRoom();
    void Place(const TPanel &panel);
    void SetShown(const TPanel &panel, bool shown);
    bool IsShown(const TPanel &panel) const;

    QList<TPanel> FPanels;
    QSplitter *FSide;
    QTabWidget *FTabs;
    TPresentMode FMode = SideBySide;
    Qt::Edge FEdge = Qt::BottomEdge;
};
