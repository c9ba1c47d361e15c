#pragma once

#include <QWidget>

class QAction;
class QBoxLayout;
class QButtonGroup;
class QLabel;
class QSplitter;
class QStackedWidget;
class QTabWidget;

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

/// The slide "Zadania i szczegóły": what the list is, and its main commands to click.
class TFLP_Default : public QWidget
{
public:
    explicit TFLP_Default(QWidget *owner = nullptr);

    void SetTitle(const QIcon &icon, const QString &text);
    void AddTaskButtons(const QList<QAction *> &actions) { AddButtons(FTasks, actions); }
    void AddExtraButtons(const QList<QAction *> &actions) { AddButtons(FExtras, actions); }
    /// Data of the current record or whatever else belongs there.
    void AddDetail(QWidget *detail);

private:
    QBoxLayout *AddSection(const QString &caption);
    void AddButtons(QBoxLayout *section, const QList<QAction *> &actions);

    QLabel *FIcon, *FTitle;
    QBoxLayout *FTasks, *FDetails, *FExtras;
};

/// The panel below a list with what belongs to its current record. Parts stand side by side or in tabs, as the user
/// likes it.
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

protected:
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    struct TPanel
    {
        QWidget *Panel, *Frame;
        QString Caption;
    };

    void Place(const TPanel &panel);

    QList<TPanel> FPanels;
    QSplitter *FSide;
    QTabWidget *FTabs;
    TPresentMode FMode = SideBySide;
};
